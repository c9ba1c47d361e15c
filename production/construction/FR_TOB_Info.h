#pragma once

#include <QWidget>

#include "framework/data/TClientDataSetBrowseShell.h"

class TFormView;

/// What a technologist reads of the object whose operations he writes: its card, route and remarks, and where it goes.
class TFRTOB_Info : public QWidget
{
    Q_OBJECT

public:
    TFRTOB_Info();
    ~TFRTOB_Info() override;

    /// Another one than before is read.
    void SetObject(const QString &guid);
    /// Shows the object anew, as it has changed.
    void LoadInfo();
    /// A field of the object that is not saved yet.
    void ShowTyped(const TField &field);

private:
    QString FGUID;
    TClientDataSetBrowseShell FCard, FParents;
    TFormView *FView = nullptr;
};
