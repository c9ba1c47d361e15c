#include "C_Dokumenty.h"

#include "C_PrivatePapers.h"
#include "framework/data/Columns.h"
#include "framework/data/Confidential.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "masterdata/persons/C_Osoby.h"
#include "masterdata/stock/C_StockStatement.h"
#include "platform/data/TDataSetProvider.h"
#include "shell/places/SysIds.h"

const TLookupSql Lookups::DocumentKinds("SELECT idn, Opis, param1 FROM rodzaje_doc ORDER BY Opis", "idn",
                                        "Opis;param1");

static const TSetting<int> UsualMegabytes("", "Limit MB dla pliku dokumentu", 4);

void AttachmentsChanged(const QVariantList &keys)
{
    TPlaces::Broadcast(RECORDSCHANGED, int(siDokumenty), keys);
}

// The list

static void ShowKilobytes(TField *size, QString &text, bool)
{
    text = size->IsNull() ? "(pusty)" : QString("%L1 KB").arg(size->AsInteger());
}

TShlDokumenty::TShlDokumenty()
{
    SetupShell(kmList, "d", "GUID");
    PlaceId = siDokumenty;
    FieldDefs() = {Col("Nazwa", "Nazwa dokumentu", 36),
                   Col("Wersja", "Wersja", 6),
                   Col("Rozmiar", "Rozmiar", 10).OnGetText(ShowKilobytes),
                   Col("Zmieniony", "Data modyfikacji", 20).Format("ddd yyyy-mm-dd hh:nn"),
                   Col("RodzajDok", "Rodzaj dokumentu", 16),
                   Col("Dotyczy", "Dotyczy", 30).Optional(),
                   Col("OpisBloba", "Typ pliku", 20),
                   Col("Link", "Typ zasobu", 20).OneOf({"Łącze do pliku", "Dokument na serwerze", "Tekst", "E-Mail"}),
                   Col("user", "Użytkownik", 12),
                   Col("dataWaznosci", "Data ważności"),
                   Col("doc_opis", "Opis doc", 30),
                   Col("URL", "URL", 30).Hidden(),
                   Col("Ext", "Rozszerzenie").Hidden(),
                   Col("doc_status", "Status dok.").Hidden(),
                   Col("Tabela", "Tabela").Hidden()};
    const auto used = [](const char *column, const char *label) {
        const TSqlText name = TSqlText::Name(column);
        return Filter(QString("d.") + column, label)
            .LookUp(column, column, "SELECT DISTINCT " + name + " FROM dokumenty ORDER BY 1");
    };
    DefineFilters(
        "cdsDok",
        {Filter("d.Rodzaj", "Rodzaj").LookUp("idn", "Opis", "SELECT idn, Opis FROM rodzaje_doc").Flags({ffEqu, ffIN}),
         used("Tabela", "Tabela"), used("user", "Użytkownik"),
         PeriodFilter("d.aLocalTime", "Data modyfikacji", ffGreater)});
    GetFilters()->Title = "Filtr dokumentów";
}

/// Among all documents there are, it proposes those of the last days; of a record's own all.
void TShlDokumenty::ProposeFilterHook()
{
    GetFilters()->Filters.FindByField("aLocalTime")->Active = Link().Key.isEmpty();
}

/// What people call the record that a document belongs to. It stands here, as a function of the server would take
/// longer for a row than all the rest.
static const char OwnersCaption[] =
    "LEFT(IFNULL(CASE d.Tabela "
    "WHEN 'kontrah' THEN (SELECT CONCAT('Kontrahent ', Symbol) FROM kontrah WHERE GUID = d.Klucz) "
    "WHEN 'TowrNg' THEN (SELECT CONCAT('Towar ', Symbol) FROM TowrNg WHERE GUID = d.Klucz) "
    "WHEN 'osoby' THEN (SELECT CONCAT_WS(' ', 'Osoba', Nazwisko, Imie1) FROM osoby WHERE GUID = d.Klucz) "
    "WHEN 'opng' THEN (SELECT CONCAT_WS(' ', 'Dokument', NULLIF(IF(grupaoper = 2, nrdokmag, nrdokfin), '')) FROM opng "
    "WHERE GUID = d.Klucz) "
    "WHEN 'zmng' THEN (SELECT CONCAT('Zamówienie ', nrzamw) FROM zmng WHERE GUID = d.Klucz) "
    "WHEN 'pr_tob' THEN (SELECT CONCAT_WS(' ', 'Dokumentacja', Symbol, Nazwa) FROM pr_tob WHERE GUID = d.Klucz) "
    "WHEN 'crm_commisions' THEN (SELECT Temat FROM crm_commisions WHERE GUID = d.Klucz) END, d.Tabela), 255)";

TSqlText TShlDokumenty::GetDefaultSQL()
{
    const TDocumentLink link = Link();
    const TSqlText own("d.Tabela = ? AND d.Klucz = ?", link.Table, link.Key);
    const TSqlText columns =
        "SELECT d.idn, d.GUID, d.Nazwa, d.Wersja, (1024 + d.bajty) DIV 1024 AS Rozmiar, "
        "CAST(d.aLocalTime AS DATETIME) AS Zmieniony, d.Rodzaj, R.Opis AS RodzajDok, tb.Opis AS OpisBloba, tb.Ext, "
        "d.Link, "
        "d.`user`, d.dataWaznosci, LEFT(d.doc_opis, 250) AS doc_opis, d.URL, d.doc_status, d.Tabela, d.Klucz, "
        "d.OsobaGUID, ";
    const TSqlText from = " FROM dokumenty d LEFT JOIN typy_bloba tb ON tb.Idn = d.TypBloba "
                          "LEFT JOIN rodzaje_doc R ON R.idn = d.Rodzaj WHERE " +
                          VisibleAttachments("d");
    if (link.Key.isEmpty())
        return columns + "1 AS moj, " + OwnersCaption + " AS Dotyczy" + from + " ORDER BY d.idn DESC";
    return columns + "(" + own + ") AS moj" + from +
           " AND d.idn IN (SELECT idn FROM (SELECT d.idn FROM dokumenty d WHERE " + own +
           TSqlText(" UNION SELECT o.idn FROM dokumenty_links l JOIN dokumenty o ON o.GUID = l.guid "
                    "WHERE l.objguid = ?) found) ORDER BY d.Nazwa, d.Wersja DESC",
                    link.Key);
}

/// Who has just stored a version opens that one next, and finds it above the older ones.
void TShlDokumenty::RecordsChanged(int place, const QVariantList &keys)
{
    if (place != siDokumenty || keys.isEmpty())
        return;
    Link().Key.isEmpty() ? RefreshRowsByKeys(keys) : ReopenKeepPosition();
    LocateKey(keys.last());
}

bool TShlDokumenty::May(TDocumentAction action) const
{
    if (action == daAdd)
        return MayWithDocumentsOf(Link().Table, action);
    if (action == daDelete)
        return HasRecords() && FieldByName("moj")->AsBoolean() && MayDeleteDocument(*GetDataSet());
    return HasRecords() && MayWithDocumentsOf(FieldByName("Tabela")->AsString(), action);
}

// Persons

TDoc_linksShell::TDoc_linksShell(const QString &document)
{
    LinkType = DocumentLinkType;
    SetEventGUID(document);
}

QString TDoc_linksShell::GetLevelName(int level) const
{
    return QStringList{"Inicjował", "Odpowiedzialni", "Zainteresowani", "Do wglądu", "Klient, zgłosił, postulował"}
        .value(level);
}

// One document

TShlEDokumenty::TShlEDokumenty()
{
    SetupShell(kmRecord, "d", "GUID");
    LogKeyFieldName = "Klucz";
    FieldDefs() = {Col("Nazwa", "Nazwa dokumentu").Required(),
                   Col("Rodzaj", "Rodzaj").Required(),
                   Col("URL", "Źródło dokumentu"),
                   Col("Wersja", "Wersja"),
                   Col("Link", "Typ zasobu"),
                   Col("doc_opis", "Opis doc"),
                   Col("doc_status", "Status dok."),
                   Col("dataWaznosci", "Data ważności").OnSetText(SetPlannedDay)};
}

TSqlText TShlEDokumenty::GetDefaultSQL()
{
    return "SELECT d.idn, d.GUID, d.Nazwa, d.Tabela, d.poleklucz, d.Klucz, d.URL, d.TypBloba, d.Rodzaj, d.Link, "
           "d.Wersja, "
           "d.`user`, d.OsobaGUID, d.doc_status, d.doc_opis, d.dataWaznosci, "
           "CONVERT(IF(d.Link > 1, d.dokument, NULL) USING utf8mb4) AS Tresc, " +
           OwnAttachments("d") + " AS CzyMoje FROM dokumenty d WHERE " + VisibleAttachments("d");
}

TDocumentLink TShlEDokumenty::Link() const
{
    return {FieldByName("Tabela")->AsString(), FieldByName("Klucz")->AsString()};
}

void TShlEDokumenty::AfterEditEvents()
{
    TDBAppShellModify::AfterEditEvents();
    FFiles.clear();
    FProposed = HasRecords() ? QFileInfo(FieldByName("URL")->AsString()).fileName() : QString();
    FProposedVersion = HasRecords() ? FieldByName("Wersja")->AsInteger() : 0;
    if (OpenMode() == omEdit && HasRecords())
        SetReadOnly(!MayWithDocumentsOf(Link().Table, daEdit));
    if (HasRecords() && ArePrivateDocumentsOf(Link().Table))
        for (TField *const field : GetDataSet()->FieldList("Nazwa;URL;doc_opis;Tresc"))
            ProtectValue(*field, PersonalDataRights);
}

static void NeedRight(bool given)
{
    if (!given)
        throw EError(NoRightToAttachments);
}

void TShlEDokumenty::NewRecordHook()
{
    const TDocumentLink link = TDocumentLink::OfContext(Context);
    NeedRight(MayWithDocumentsOf(link.Table, daAdd));
    TDBAppShellModify::NewRecordHook();
    GetDataSet()->SetFieldValues("Tabela;poleklucz;Klucz;user;OsobaGUID;Rodzaj;Link;Wersja;doc_status;CzyMoje",
                                 QVariantList{link.Table, link.KeyField, link.Key, User->GetLogin(),
                                              User->GetUserGUID(), 1, int(skStoredFile), 1, int(dsOrdinary), 1});
}

void TShlEDokumenty::BeforeDeleteHook()
{
    NeedRight(MayDeleteDocument(*GetDataSet()));
    FDoomed = {Link(), KeyValueAsString(), FieldByName("Nazwa")->AsString()};
}

static bool IsFitToStore(const QString &path)
{
    QFile file(path);
    if (!QFileInfo(path).isFile() || !file.open(QIODevice::ReadOnly)) {
        DBScreenApp->ShowError(
            QString(file.exists() ? "Nie można odczytać pliku \"%1\"" : "Plik \"%1\" nie istnieje").arg(path));
        return false;
    }
    constexpr qint64 megabyte = 1'000'000;
    if (file.size() > UsualMegabytes() * megabyte)
        DBScreenApp->ShowMessage(QString("Plik %1 ma wielkość %2 MB (limit %3 MB)")
                                     .arg(path, QLocale().toString(double(file.size()) / megabyte, 'f', 2),
                                          QString::number(UsualMegabytes())));
    return true;
}

void TShlEDokumenty::AddFiles(const QStringList &paths)
{
    for (const QString &path : paths)
        if (!FFiles.contains(path) && IsFitToStore(path))
            FFiles += path;
    if (!FFiles.isEmpty() && FieldByName("URL")->AsString() != FFiles.first())
        NameAfter(FFiles.first());
}

void TShlEDokumenty::RemoveFile(const QString &path)
{
    if (FFiles.size() > 1 && FFiles.removeOne(path))
        AddFiles({});
}

void TShlEDokumenty::LoadFile(const QString &path)
{
    if (IsFitToStore(path))
        NameAfter(path);
}

void TShlEDokumenty::NameAfter(const QString &path)
{
    const QString now = FieldByName("Nazwa")->AsString();
    const bool isProposed = now.isEmpty() || now == FProposed || CleanFileName(now) == FProposed;
    FProposed = QFileInfo(path).fileName();
    const QString name = isProposed ? FProposed : now;
    EditIfNeeded();
    GetDataSet()->SetFieldValues("URL;Nazwa", QVariantList{path, name});
    if (!IsNew() || FieldByName("Wersja")->AsInteger() != FProposedVersion)
        return;
    FProposedVersion = NextDocumentVersion(Link(), name);
    FieldByName("Wersja")->SetValue(FProposedVersion);
}

bool TShlEDokumenty::HasChanged(const char *field) const
{
    return IsNew() || FieldByName(field)->AsString() != FieldByName(field)->OldValue().toString();
}

std::optional<QByteArray> TShlEDokumenty::NewContent() const
{
    if (Storage() >= skNote)
        return HasChanged("Tresc") ? std::optional(FieldByName("Tresc")->AsString().toUtf8()) : std::nullopt;
    if (!HasChanged("URL") && !HasChanged("Link"))
        return {};
    const QString source = FieldByName("URL")->AsString();
    if (source.trimmed().isEmpty())
        throw EError("Wskaż plik albo wpisz adres dokumentu.");
    return Storage() == skFileLink ? QByteArray() : DocumentOfFile(source).Content;
}

bool TShlEDokumenty::CanApply()
{
    if (!TDBAppShellModify::CanApply())
        return false;
    FContent = HasRecords() ? NewContent() : std::nullopt;
    if (!FContent || IsNew() || Storage() != skFileLink || !HasChanged("Link"))
        return true;
    return DBScreenApp->AskYesNo(
        QString("Dokument zostanie usunięty z bazy i zostanie tylko łącze:\n%1\n\nCzy na pewno?")
            .arg(FieldByName("URL")->AsString()),
        false);
}

/// The row's save compares only the row; the text stands in the content.
void TShlEDokumenty::CheckNoteIsUnchanged() const
{
    const QString now = SqlWork->GetStringValue(
        {"SELECT CONVERT(dokument USING utf8mb4) FROM dokumenty WHERE GUID = ? FOR UPDATE", KeyValueAsString()});
    constexpr int most = 500;
    if (now != FieldByName("Tresc")->OldValue().toString())
        throw EUpdateConflict("Ktoś inny zmienił treść po jej otwarciu. Zmian nie zapisano. Teraz brzmi ona:\n" +
                              now.left(most) + (now.size() > most ? "..." : ""));
}

void TShlEDokumenty::ApplyRecord()
{
    if (!HasRecords()) {
        TDBAppShellModify::ApplyRecord();
        SqlWork->ExecSQL(
            {"DELETE FROM crm_usr_links WHERE commisionGUID = ? AND typ = ?", FDoomed.Key, DocumentLinkType});
        SqlWork->ExecSQL({"DELETE FROM dokumenty_links WHERE guid = ?", FDoomed.Key});
        return LogDocumentChange(FDoomed.Link, FDoomed.Name, dcDeleted);
    }
    const bool isNew = IsNew();
    const QString key = KeyValueAsString(), source = FieldByName("URL")->AsString();
    if (!isNew && FContent && Storage() >= skNote)
        CheckNoteIsUnchanged();
    TDBAppShellModify::ApplyRecord();
    if (FContent)
        WriteDocumentContent(key, *FContent);
    if (FContent && Storage() < skNote)
        SqlWork->ExecSQL({"UPDATE dokumenty SET TypBloba = ?, URL = ? WHERE GUID = ?",
                          GetBlobTypeForExt(ExtensionOf(source)),
                          Storage() == skFileLink ? source : CleanFileName(QFileInfo(source).fileName()), key});
    if (isNew)
        LinkNewDocument(Link(), key);
    LogDocumentChange(Link(), FieldByName("Nazwa")->AsString(), isNew ? dcAdded : dcChanged);
    StoreOtherFiles();
}

void TShlEDokumenty::StoreOtherFiles()
{
    for (const QString &path : FFiles.mid(1)) {
        TNewDocument document =
            Storage() == skFileLink
                ? TNewDocument{.Name = QFileInfo(path).fileName(), .Storage = skFileLink, .Url = path}
                : DocumentOfFile(path);
        document.Kind = FieldByName("Rodzaj")->AsInteger();
        document.Status = FieldByName("doc_status")->AsInteger();
        document.Description = FieldByName("doc_opis")->AsString();
        document.Expiry = FieldByName("dataWaznosci")->Value().toDate();
        StoreDocument(Link(), document);
    }
}

void TShlEDokumenty::ApplyEnded(bool ok)
{
    FContent.reset();
    if (ok)
        FFiles.clear();
    TDBAppShellModify::ApplyEnded(ok);
    if (ok && HasRecords())
        RefreshCurrent(); // its source is a bare name now
}
