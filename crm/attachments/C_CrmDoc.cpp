#include "C_CrmDoc.h"

#include "C_Dokumenty.h"
#include "framework/data/Columns.h"
#include "platform/forms/TApplication.h"

TShlCrmDoc::TShlCrmDoc()
{
    SetupShell(kmList, "d", "GUID");
    FieldDefs() = {Col("Nazwa", "Nazwa dokumentu", 40), Col("Wersja", "Wersja", 7), Col("user", "Autor", 14),
                   Col("Zmieniony", "Data modyfikacji", 20).Format("ddd yyyy-mm-dd hh:nn"),
                   Col("Formularz", "Formularz").Hidden()};
}

TSqlText TShlCrmDoc::GetDefaultSQL()
{
    return TSqlText(
               "SELECT d.GUID, d.Nazwa, d.Wersja, d.`user`, CAST(d.aLocalTime AS DATETIME) AS Zmieniony, "
               "LOCATE('<DATAPACKET', LEFT(CONVERT(d.dokument USING utf8mb4), 15)) > 0 AS Formularz "
               "FROM dokumenty d WHERE d.Tabela = 'crm_commisions' AND d.Klucz = ? AND d.typ = ? AND d.Link = ? AND ",
               FEvent, FormFamily, int(skStoredFile)) +
           VisibleAttachments("d") + " ORDER BY d.Wersja, d.idn";
}

void TShlCrmDoc::Reload()
{
    Reopen();
    Last();
}

QString TShlCrmDoc::Packet() const
{
    return HasRecords() ? QString::fromUtf8(ReadDocumentContent(KeyValue().toString())) : QString();
}

void TShlCrmDoc::ReplacePacket(const QString &packet)
{
    WriteDocumentContent(KeyValue().toString(), packet.toUtf8());
    TApplication::Safely([this] { // what cannot be shown is stored all the same
        AttachmentsChanged({KeyValue()});
        RefreshCurrent();
    });
}

void TShlCrmDoc::AddPacket(const QString &name, const QString &packet)
{
    Add({.Name = name, .Content = packet.toUtf8()});
}

void TShlCrmDoc::AddFile(const QString &path)
{
    Add(DocumentOfFile(path));
}

void TShlCrmDoc::AddCopy(const QString &name)
{
    const QString ending = IsForm() ? QString() : ExtensionOf(FieldByName("Nazwa")->AsString());
    Add({.Name = name.endsWith(ending, Qt::CaseInsensitive) ? name : name + ending,
         .Content = ReadDocumentContent(KeyValue().toString())});
}

void TShlCrmDoc::Add(TNewDocument document)
{
    document.Family = FormFamily;
    const QString key = StoreDocument({"crm_commisions", FEvent}, document);
    TApplication::Safely([&] {
        Reopen();
        LocateKey(key);
    });
}
