#include "E_Dokumenty.h"

#include <QFileDialog>

#include "C_Dokumenty.h"
#include "D_Dokumenty.h"
#include "FR_FileCntr.h"
#include "framework/props/JClasses.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

TEDokumenty::TEDokumenty(TShlEDokumenty &record) : TEData("EDokumenty"), FRecord(record)
{
    SetDisplayField("Nazwa");
    AcceptDrops([this](const TDropped &dropped) {
        if (CanModify() && FRecord.Storage() < skNote && !dropped.Files.isEmpty())
            TakeFiles(dropped.Files);
    });
}

void TEDokumenty::Describe(TEditorPages &pages)
{
    const auto isOne = [this] { return FRecord.Files().size() < 2; };
    const auto isText = [this] { return FRecord.Storage() >= skNote; };
    const auto remove = [this] {
        FRecord.RemoveFile(FFiles->CurrentFile());
        TakeFiles({});
    };
    FFiles = new TFRFileCntr;
    const QString record = FRecord.Link().Caption();
    pages.Page("Zapis dokumentów",
               Text(QString("Dokumenty dla \"%1\"").arg(record)).Visible([record] { return !record.isEmpty(); }),
               Source().Visible(std::not_fn(isText)),
               Row{Field("Nazwa", "Twoja nazwa:").Width(44).Wide().Required(),
                   Field("Wersja", "Wersja:").As(ekSpin).Range(0, 9999)}
                   .Visible(isOne),
               Lookup("Rodzaj", "Rodzaj zapisu:", Lookups::DocumentKinds)
                   .Wide()
                   .Required()
                   .Choose(FromPlace(siRodzDok, "Rodzaj")),
               Row{Field("dataWaznosci", "Data ważności:"),
                   Field("doc_status", "Status dokumentu:").As(ekSpin).Range(-1, 999)},
               Field("doc_opis", "Opis dokumentu:").Lines(3),
               Group("Pliki do zapisu... ", Control(FFiles), Row{Button("Pomiń ten plik", remove)})
                   .Visible(std::not_fn(isOne)),
               Field("Tresc", "Zawartość tekstowa:").Lines(12).Visible(isText));
}

TFormElement TEDokumenty::Source()
{
    return Group("Typ zapisu, dokument: ",
                 Field("URL", "Źródło dokumentu:")
                     .OnChange([this] { FRecord.NameAfter((*this)["URL"]->AsString()); })
                     .Width(44)
                     .Wide()
                     .Choose([this] { ChooseFiles(); }, "Wybierz plik"),
                 Row{Field("Link", "Zapis:")
                         .Choices({{skFileLink, "Przechowuj tylko łącze do dokumentu"},
                                   {skStoredFile, "Przechowuj dokument docelowy"}}),
                     Button("&Pokaż", [this] {
                         DDokumenty->OpenDocument(FRecord.KeyValueAsString(), false);
                     }).Visible([this] { return !FRecord.IsNew(); })});
}

void TEDokumenty::AfterFormShow()
{
    TEData::AfterFormShow();
    FFiles->ShowFiles(FRecord.Files());
}

void TEDokumenty::ChooseFiles()
{
    if (FRecord.IsNew())
        return TakeFiles(QFileDialog::getOpenFileNames(this, "Wybierz pliki"));
    if (QString path; DBScreenApp->OpenFileDialog(path, {}, "Wszystkie pliki|*"))
        TakeFiles({path});
}

void TEDokumenty::TakeFiles(const QStringList &paths)
{
    FRecord.IsNew() ? FRecord.AddFiles(paths) : FRecord.LoadFile(paths.first());
    FFiles->ShowFiles(FRecord.Files());
    View()->Refresh();
}
