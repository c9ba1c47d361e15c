#pragma once

#include <QPixmap>
#include <QWidget>

class QLabel;
class QScrollArea;
class TDataSource;

/// The photo of goods: the field "Photo" of the record, which is saved by whom it belongs to.
class TFRTowrNgPhoto : public QWidget
{
    Q_OBJECT
public:
    /// With a way to save, it offers that too.
    TFRTowrNgPhoto(TDataSource *record, std::function<bool()> canChange, const std::function<void()> &save = {});

    /// Why the file cannot be the photo of goods; empty when it can.
    static QString Refusal(const QString &fileName);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QAction *AddCommand(const QString &caption, const QString &icon, const std::function<void()> &execute);
    void Load();
    void Edit();
    void Take(const QString &fileName);
    void Store(const QVariant &photo);
    void Follow();
    void Draw();

    TDataSource *const FRecord;
    const std::function<bool()> FCanChange;
    QScrollArea *FScroll;
    QLabel *FImage;
    QAction *FLoad, *FClear, *FEdit, *FFit, *FSave;
    QByteArray FBytes;
    QPixmap FPicture;
};

/// True when it was closed with OK. What was not saved there with "Zapisz" is forgotten.
bool ShowGoodsPhotoWindow(const QVariant &goodsKey);
