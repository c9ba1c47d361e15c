#pragma once

#include "TFormControl.h"

class QMimeData;

/// A picture kept in a field: dropped or pasted there, or loaded from a file. It is kept as the file has it, and shown
/// as large as there is room.
class TPictureControl : public TFormControl
{
public:
    TPictureControl(const TElementProps &field, QWidget *owner);

    void Show(const TFormValue &value) override;
    void Take(TFormValue &value) override;
    void Allow(bool enabled, bool change) override;

protected:
    bool TakesFiles() const override { return true; }

private:
    class TFrame;

    void Change(const QByteArray &picture);
    void Load();
    void Save() const;
    void Clear() { Change({}); }
    void Paste(const QMimeData *data);
    void PasteClipboard();
    void OpenMenu(const QPoint &place);

    TFrame *FFrame;
    QByteArray FPicture;
    bool FCanChange = true;
};
