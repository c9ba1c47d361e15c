#include "C_DocumentStore.h"

#include <QMimeDatabase>

#include "C_Dokumenty.h"
#include "C_PrivatePapers.h"
#include "crm/events/C_Commisions.h"
#include "crm/events/C_OwnGroups.h"
#include "crm/log/C_ComsLog.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Files.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "framework/props/Values.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/kinds/C_SeenDocuments.h"
#include "masterdata/persons/C_Osoby.h"
#include "shell/places/SysIds.h"

// Records

/// The places through which the records of tables are seen.
static const std::pair<const char *, int> PlacesOfTables[]{
    {"kontrah", siKontrahent},  {"TowrNg", siTowary}, {"osoby", siHR},   {"opng", siSprzedaz}, {"zmng", siZamowienia},
    {"place", siSkladnikiPlac}, {"pr_tob", siTOB},    {"pr_tob", siTOP}, {"rcng", siReceptury}};

TDocumentLink TDocumentLink::Of(const IDBExtRecord &record)
{
    return {record.GetTableName(), record.GetKeyValue(), record.GetKeyField().section(u',', 0, 0)};
}

TDocumentLink TDocumentLink::OfContext(const QVariant &context)
{
    return {context.toMap().value("Tabela").toString(), context.toMap().value("Klucz").toString()};
}

QString TDocumentLink::Caption() const
{
    for (const auto &[table, place] : PlacesOfTables)
        if (Table.compare(table, Qt::CaseInsensitive) == 0 && TPlaces::CanOpen(place))
            return TPlaces::Place(place)->GetDisplayText(Key);
    return Table == u"crm_commisions"
               ? SqlWork->GetStringValue({"SELECT Temat FROM crm_commisions WHERE GUID = ?", Key})
               : QString();
}

// Rights

bool MayWithDocumentsOf(const QString &table, TDocumentAction action)
{
    static const int usual[]{rlView, rlEditOwn, rlCreate, rlDelete}, ofContractors[]{1, 2, 3, 5};
    return User->GetLevel(AttachmentsRight) >= usual[action] &&
           (table != u"kontrah" || User->GetLevel("K_DOK_KONTRAHENTA") >= ofContractors[action]) &&
           (table != u"osoby" || MaySeePersonalData());
}

bool MayDeleteDocument(const TDataSet &document)
{
    const bool isUsers = document["OsobaGUID"]->AsString() == User->GetUserGUID();
    return MayWithDocumentsOf(document["Tabela"]->AsString(), isUsers ? daAdd : daDelete);
}

static TSqlText LinkedToUser(const QString &alias, int lastLevel)
{
    return "EXISTS (SELECT 1 FROM crm_usr_links dl WHERE dl.commisionGUID = " + TSqlText::Name(alias + ".GUID") +
           TSqlText(" AND dl.poziom <= ? AND dl.osoba IN (", lastLevel) + OwnGroups() + "))";
}

TSqlText VisibleAttachments(const QString &alias)
{
    if (User->IsAdminModeActive())
        return "TRUE";
    const auto column = [&](const char *name) { return TSqlText::Name(alias + u'.' + name); };
    QVariantList closed{"-"};
    for (const auto &[table, place] : PlacesOfTables)
        closed += table;
    for (const auto &[table, place] : PlacesOfTables)
        if (TPlaces::CanOpen(place) && MayWithDocumentsOf(table, daSee))
            closed.removeAll(QVariant(table));
    const auto when = [&](const char *table, const TSqlText &visible) {
        return TSqlText(" WHEN ? THEN EXISTS (SELECT 1 FROM ", table) + TSqlText::Name(table) +
               " owner WHERE owner.GUID = " + column("Klucz") + " AND " + visible + ")";
    };
    return "(" + LinkedToUser(alias, 4) +
           " OR NOT EXISTS (SELECT 1 FROM crm_usr_links WHERE commisionGUID = " + column("GUID") + ")) AND " +
           column("Tabela") + TSqlText(" NOT IN (?) AND CASE ", closed) + column("Tabela") +
           when("kontrah", VisibleContractors("owner")) + when("TowrNg", InUsersGroups("owner")) +
           when("osoby", VisiblePersons("owner")) + when("opng", VisibleDocuments("owner")) +
           when("zmng", VisibleOrders("owner")) + when("rcng", InUsersGroups("owner")) +
           when("crm_commisions", VisibleCommisions("owner")) + " ELSE TRUE END";
}

TSqlText OwnAttachments(const QString &alias)
{
    return User->IsAdminModeActive() ? "TRUE" : LinkedToUser(alias, 2);
}

// Names and types

QString ExtensionOf(const QString &nameOrAddress)
{
    static const QRegularExpression page("^(www\\.|https?://)", QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression ending("\\.[\\w+~-]{1,15}$", QRegularExpression::UseUnicodePropertiesOption);
    return nameOrAddress.contains(page) ? ".html" : ending.match(nameOrAddress).captured().toLower();
}

QString CleanFileName(const QString &name)
{
    constexpr int longest = 100;
    const QString clean =
        SanitizeFileName(QString(name).replace(u'/', u'_')).replace(QRegularExpression("^[.-]+|\\p{C}"), "_");
    const QString ending = clean.right(ExtensionOf("_" + clean).size());
    return clean.isEmpty() ? "Dokument" : clean.chopped(ending.size()).left(longest - ending.size()) + ending;
}

int GetBlobTypeForExt(const QString &extension)
{
    const TSqlText known("SELECT Idn FROM typy_bloba WHERE Ext = ?", extension.toLower());
    if (const int type = SqlWork->GetIntegerValue(known); type || extension.isEmpty())
        return type;
    const QMimeType type = QMimeDatabase().mimeTypeForFile("plik" + extension, QMimeDatabase::MatchExtension);
    SqlWork->ExecSQL({"INSERT IGNORE INTO typy_bloba (Ext, Opis) VALUES (?, ?)", extension.toLower(),
                      type.isDefault() ? "Plik " + extension.mid(1).toUpper() : type.comment()});
    return SqlWork->GetIntegerValue(known + " LOCK IN SHARE MODE");
}

// Storing

TNewDocument DocumentOfFile(const QString &path)
{
    QFile file(path);
    if (!QFileInfo(path).isFile())
        throw EError(QString("Plik \"%1\" nie istnieje").arg(path));
    const qint64 most = SqlWork->GetInt64Value("SELECT @@max_allowed_packet") / 2 - 100'000; // two letters a byte
    if (file.size() > most)
        throw EError(
            QString("Plik \"%1\" jest za duży: serwer przyjmuje najwyżej %2 MB.").arg(path).arg(most / 1'000'000));
    const QByteArray content = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    if (file.error() != QFile::NoError)
        throw EError(QString("Nie można odczytać pliku \"%1\": %2").arg(path, file.errorString()));
    return {.Name = QFileInfo(path).fileName(), .Content = content};
}

TNewDocument DocumentOfText(const QString &text)
{
    return {.Name = text.trimmed().section(QRegularExpression("[\r\n]"), 0, 0).left(100),
            .Content = text.toUtf8(),
            .Storage = text.startsWith(u"From:") || text.startsWith(u"Od:") ? skMail : skNote};
}

int NextDocumentVersion(const TDocumentLink &link, const QString &name, int family)
{
    // To lock rows the server reads their contents, which a mere proposal is not worth.
    const TSqlText lock = SqlWork->GetConnection()->InTransaction() ? " FOR UPDATE" : "";
    return SqlWork->GetIntegerValue(
        TSqlText("SELECT IFNULL(MAX(Wersja), 0) + 1 FROM dokumenty WHERE Tabela = ? AND Klucz = ? "
                 "AND typ = ? AND (Nazwa = ? OR typ = ?)",
                 link.Table, link.Key, family, name, FormFamily) +
        lock);
}

static QString ExtensionOf(const TNewDocument &document)
{
    // Signed scans stand among the forms, and stay what they are.
    if (document.Family == FormFamily && document.Content.left(100).contains("<DATAPACKET"))
        return ".xml";
    const QString endings[]{ExtensionOf(document.Url), ExtensionOf("_" + document.Name), ".txt", ".eml"};
    return endings[document.Storage];
}

QString StoreDocument(const TDocumentLink &link, const TNewDocument &document)
{
    TSaveScope save(*SqlWork->GetConnection());
    const QString key = NewGUIDString();
    SqlWork->ExecSQL({"INSERT INTO dokumenty SET GUID = ?, Tabela = ?, poleklucz = ?, Klucz = ?, Nazwa = ?, "
                      "URL = ?, Link = ?, TypBloba = ?, Rodzaj = ?, typ = ?, Wersja = ?, doc_status = ?, doc_opis = ?, "
                      "dataWaznosci = ?, `user` = ?, OsobaGUID = ?, dokument = ?",
                      key, link.Table, link.KeyField, link.Key, document.Name,
                      document.Storage == skStoredFile ? CleanFileName(document.Name) : document.Url,
                      int(document.Storage), GetBlobTypeForExt(ExtensionOf(document)), document.Kind, document.Family,
                      NextDocumentVersion(link, document.Name, document.Family), document.Status, document.Description,
                      document.Expiry, User->GetLogin(), User->GetUserGUID(),
                      document.Storage == skFileLink ? QVariant() : QVariant(document.Content)});
    LinkNewDocument(link, key);
    LogDocumentChange(link, document.Name, dcAdded);
    TSaveScope::AfterCommit(*SqlWork->GetConnection(), [key] { AttachmentsChanged({key}); });
    save.Commit();
    return key;
}

void LinkNewDocument(const TDocumentLink &link, const QString &key)
{
    AddCommisionUserLink(key, User->GetUserGUID(), 0, DocumentLinkType);
    AddCommisionUserLink(key, User->GetUserGUID(), 1, DocumentLinkType);
    if (link.Table != u"place") // what somebody earns is not for everybody
        AddCommisionUserLink(key, "ALL", 3, DocumentLinkType);
}

/// Who sees the record reads its log.
void LogDocumentChange(const TDocumentLink &link, const QString &name, TDocumentChange change)
{
    if (EventLog)
        EventLog->WriteText(siZalaczniki, change,
                            "Operacje na załącznikach" + (ArePrivateDocumentsOf(link.Table) ? QString() : ": " + name),
                            link.Table, link.Key);
    if (link.Table == u"crm_commisions")
        AddLogEntry(link.Key, change == dcDeleted ? TLogEntry{"DEL_DOC", name, {}} : TLogEntry{"ADD_DOC", {}, name});
}

QByteArray ReadDocumentContent(const QString &key)
{
    const QVariantList row = SqlWork->GetRowValues("SELECT d.dokument FROM dokumenty d WHERE " +
                                                   VisibleAttachments("d") + TSqlText(" AND d.GUID = ?", key));
    if (row.isEmpty())
        throw EError("Tego dokumentu już nie ma: ktoś go usunął.");
    return row.first().toByteArray();
}

void WriteDocumentContent(const QString &key, const QByteArray &content)
{
    SqlWork->ExecSQL(
        {"UPDATE dokumenty SET dokument = IF(Link = ?, NULL, ?) WHERE GUID = ?", int(skFileLink), content, key});
}
