#include "FR_TowrNgPhoto.h"

#include <QScrollArea>
#include <QTemporaryDir>
#include <QToolBar>

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/editors/TEData.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/TrustedPrograms.h"
#include "platform/data/EError.h"
#include "platform/forms/TApplication.h"
#include "shell/places/SysIds.h"

static const TSetting<int> LargestPhoto("Binaria", "Limit_wielkosci_JPG_w_Towr", 150000);
static const TSetting<QString> PhotoEditor("Binaria", "Domyslny_edytor_graficzny", "");

TFRTowrNgPhoto::TFRTowrNgPhoto(TDataSource *record, std::function<bool()> canChange, const std::function<void()> &save)
    : FRecord(record), FCanChange(std::move(canChange)), FScroll(new QScrollArea), FImage(new QLabel)
{
    FLoad = AddCommand("Wczytaj zdjęcie", "document-open", [this] { Load(); });
    FClear = AddCommand("Wyczyść", "edit-clear", [this] { Store({}); });
    FEdit = AddCommand("Edytuj", "document-edit", [this] { Edit(); });
    FSave = AddCommand("Zapisz", "document-save", [this, save] { save(), Follow(); });
    FSave->setVisible(bool(save));
    if (save)
        FSave->setShortcut(QKeySequence("Ctrl+F9"));
    FFit = AddCommand("Dopasuj do okna", "zoom-fit-best", [this] { Draw(); });
    FFit->setCheckable(true);
    FFit->setChecked(true);
    setContextMenuPolicy(Qt::ActionsContextMenu);

    auto *const bar = new QToolBar;
    bar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    bar->addActions(actions());
    FImage->setAlignment(Qt::AlignCenter);
    FScroll->setWidget(FImage);
    FScroll->setWidgetResizable(true);
    FScroll->setMinimumSize(fontMetrics().averageCharWidth() * 90, fontMetrics().height() * 14);
    FScroll->installEventFilter(this);
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(bar);
    column->addWidget(FScroll, 1);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    connect(record, &TDataSource::DataChange, this, &TFRTowrNgPhoto::Follow);
}

QAction *TFRTowrNgPhoto::AddCommand(const QString &caption, const QString &icon, const std::function<void()> &execute)
{
    return addAction(QIcon::fromTheme(icon), caption, this, [execute] { TApplication::Safely(execute); });
}

bool TFRTowrNgPhoto::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Show)
        Follow();
    if (event->type() == QEvent::Show || event->type() == QEvent::Resize)
        Draw();
    else if (event->type() == QEvent::MouseButtonDblClick && FLoad->isEnabled())
        FLoad->trigger();
    return QWidget::eventFilter(watched, event);
}

void TFRTowrNgPhoto::Follow()
{
    const TDataSet *const row = FRecord->DataSet();
    if (!isVisible() || !row || !row->Active())
        return;
    const TField *const photo = row->FieldByName("Photo");
    if (const QByteArray bytes = photo->Value().toByteArray(); bytes != FBytes) {
        FBytes = bytes;
        FPicture.loadFromData(bytes);
        Draw();
    }
    FLoad->setEnabled(FCanChange());
    FClear->setEnabled(FCanChange() && !FBytes.isEmpty());
    FEdit->setEnabled(FClear->isEnabled());
    FFit->setEnabled(!FBytes.isEmpty());
    FSave->setEnabled(FBytes != photo->OldValue().toByteArray());
}

void TFRTowrNgPhoto::Draw()
{
    if (FBytes.isEmpty() || FPicture.isNull())
        return FImage->setText("(Kliknij dwa razy aby wstawić zdjęcie)");
    FImage->setPixmap(FFit->isChecked() ? FPicture.scaled(FScroll->maximumViewportSize(), Qt::KeepAspectRatio,
                                                          Qt::SmoothTransformation)
                                        : FPicture);
}

QString TFRTowrNgPhoto::Refusal(const QString &fileName)
{
    const QFileInfo file(fileName);
    if (!QStringList{"jpg", "jpeg", "jpe"}.contains(file.suffix(), Qt::CaseInsensitive))
        return "Wskazany plik nie jest plikiem JPG";
    if (file.size() > LargestPhoto())
        return QString("Wskazany plik jest za duży w stosunku do ustalonego limitu (%1 bajtów).\n"
                       "Prosimy wybrać mniejszy")
            .arg(LargestPhoto());
    return {};
}

void TFRTowrNgPhoto::Load()
{
    if (FRecord->DataSet()->IsEmpty())
        return DBScreenApp->ShowInfo("Karta nie istnieje, zapisz ją by móc dodać zdjęcie!");
    QString fileName;
    if (!DBScreenApp->OpenFileDialog(fileName, "jpg", "JPG format (*.jpg)|*.jpg;*.jpeg;*.jpe"))
        return;
    if (const QString refusal = Refusal(fileName); !refusal.isEmpty())
        return DBScreenApp->ShowInfo(refusal);
    Take(fileName);
}

void TFRTowrNgPhoto::Edit()
{
    const QTemporaryDir folder;
    QFile file(folder.filePath("KeltTMPJPG.jpg"));
    if (!folder.isValid() || !file.open(QIODevice::WriteOnly) || file.write(FBytes) != FBytes.size())
        throw EError("Nie można zapisać pliku " + file.fileName());
    file.close();
    if (!PhotoEditor().isEmpty()) {
        RequireTrust(PhotoEditor());
        if (DBScreenApp->RunAndWait(PhotoEditor(), {file.fileName()}) < 0)
            throw EError(QString("Uruchomienie programu %1 nie powiodło się !!!").arg(PhotoEditor()));
    } else if (!DBScreenApp->ShellOpen(file.fileName())) {
        throw EError("Uruchomienie programu graficznego nie powiodło się !!!");
    } else if (!DBScreenApp->AskYesNo("Zapisz zdjęcie w programie graficznym.\nCzy wczytać zmienione zdjęcie?")) {
        return; // the desktop does not tell when its program has ended
    }
    Take(file.fileName());
}

void TFRTowrNgPhoto::Take(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        throw EError("Nie można odczytać pliku " + fileName);
    const QByteArray bytes = file.readAll();
    if (QImage::fromData(bytes).isNull())
        throw EError("Wskazany plik nie jest plikiem JPG");
    Store(bytes);
}

void TFRTowrNgPhoto::Store(const QVariant &photo)
{
    FRecord->DataSet()->Edit();
    FRecord->DataSet()->FieldByName("Photo")->SetValue(photo);
    Follow();
}

bool ShowGoodsPhotoWindow(const QVariant &goodsKey)
{
    TClientDataSetBrowseShell photo;
    photo.SetupShell(kmList, "T", "GUID");
    photo.DefaultSQL = {"SELECT T.GUID, T.Photo FROM TowrNg T WHERE T.GUID = ?", goodsKey};
    photo.Reopen();
    const auto canChange = [] { return TPlaces::Place(siTowary)->GetLevel() >= rlEdit; };
    const auto save = [&] { photo.PostIfEditing(), photo.ApplyChanges(); };
    return TEOkCancelDlg("Zdjęcie", Group("Podgląd", Control(new TFRTowrNgPhoto(photo.DS(), canChange, save))))
        .Execute();
}
