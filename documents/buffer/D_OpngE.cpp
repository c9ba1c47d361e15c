#include "D_OpngE.h"

#include "C_BufferCalls.h"
#include "C_BufferSave.h"
#include "documents/engine/C_KindRules.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/values/C_PositionValues.h"
#include "framework/data/JDB.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "platform/data/TSQLDataSet.h"

static const TSetting<bool> NewDocumentsInBuffer("OPNGINFOPATH", "Edycja dokumentow w buforze serwera", true);

bool EditsInBuffer(int kind)
{
    const TDocKindRec &rules = DocKinds(kind);
    return NewDocumentsInBuffer() &&
           TDocGroups{dgSales, dgPurchases, dgWarehouse, dgOtherSales, dgOtherPurchases}.contains(rules.Group) &&
           rules.Corrects && !rules.IsOneOf({dkZakupKancelarii, dkKorektaZbiorcza}); // a letter, and many documents
}

bool IsEditedInBuffer(const QString &document)
{
    const auto kinds = SqlWork->OpenQuery({"SELECT rodzaj, fvrudowz "
                                           "FROM opng "
                                           "WHERE GUID = ? OR GUID = (SELECT KorektaGUID "
                                           "FROM opng WHERE GUID = ? AND KorektaGUID <> '')",
                                           document, document});
    bool fits = !kinds->IsEmpty();
    for (; !kinds->Eof(); kinds->Next())
        fits = fits && (*kinds)["fvrudowz"]->AsInteger() == 0 && EditsInBuffer((*kinds)["rodzaj"]->AsInteger());
    return fits;
}

TDOpngE::TDOpngE()
{
    Header.OpenDetailsWithMaster = true;
}

TDOpngE::~TDOpngE() = default;

// Opening

bool TDOpngE::OpenBuffer(const QString &guid)
{
    if (!Header.OpenForKey(guid, omEdit)) {
        TShellOpngE::Let("Clear", guid);
        return false;
    }
    (IsCorrection() ? static_cast<TShellBufferRows &>(Corrections) : Positions).OpenForKey({}, omEdit);
    return true;
}

/// The columns of headers that are being edited, in small letters.
static QSet<QString> ReadBufferColumns()
{
    QSet<QString> names;
    const auto edited = SqlWork->OpenQuery("SELECT * FROM opng_e LIMIT 0");
    for (const TField *const field : edited->Fields())
        names += field->FieldName().toLower();
    return names;
}

/// All that the document's header has, but for what tells it from others, and columns that the company has added.
static TSqlText FillHeader(const TINgPoCOMSprzed &document)
{
    static const QStringList own{"idn", "guid", "rodzaj", "rodzaj_typ", "calc_ver", "localtime", "extflags_inf", "tag"};
    static const QSet<QString> edited = ReadBufferColumns();
    QList<TSqlText> values;
    for (const TField *const field : document.GetNgDataSet()->Fields())
        if (field->OriginTable() == u"opng" && !own.contains(field->FieldName().toLower()) &&
            edited.contains(field->FieldName().toLower()))
            values += TSqlText::Name(field->FieldName()) + " = " +
                      (field->IsNull() ? TSqlText("DEFAULT") : TSqlText::Value(field->Value()));
    return "UPDATE opng_e SET " + TSqlText::Joined(values, ", ") +
           TSqlText(" WHERE GUID = ?", document.GetHeaderGUID());
}

bool TDOpngE::NewDocument(const TNgTransact &start, IDocumentSource *source)
{
    TDSprzedaz classic;
    TINgPoCOMSprzed &document = classic.GetDocObject();
    document.OnlyBegins = !source;
    if (!classic.NewDocument(start, source))
        return false;
    document.PostIfEditing();
    const QString guid = document.GetHeaderGUID(), corrected = document["KorektaGUID"]->AsString();
    const QString values = QString("&rodzaj=%1&zmagazynu=%2&domagazynu=%3")
                               .arg(document["rodzaj"]->AsInteger())
                               .arg(document["zmagazynu"]->AsInteger())
                               .arg(document["domagazynu"]->AsInteger());
    TSqlText filled = FillHeader(document);
    if (source && corrected.isEmpty()) // the positions of a correction are made by the server
        filled = filled + "; " + document.Positions.UnsentToBuffer() + TShellOpngE::LetCall("TakeOver", guid);
    document.CloseAll(); // lets go of its lock
    return !TShellOpngE::InitBuffer(guid, "NEW", values, corrected, filled) && OpenBuffer(guid);
}

TRecordAccess TDOpngE::OpenDocument(const QString &guid)
{
    if (const auto stored = SqlWork->OpenQuery({"SELECT * FROM opng WHERE GUID = ?", guid}); !stored->IsEmpty()) {
        const TDataSet &row = *stored;
        const auto isOwn = [&] { return IsUsersOwn(row["idnuser"]->AsString()); };
        TRecordAccess access = AccessByRights(row["rodzaj"]->AsInteger(), roEdit, isOwn);
        if (access == raFull)
            access = AccessToDocument(row);
        if (access != raFull)
            return access;
    }
    return !TShellOpngE::InitBuffer(guid, "EDIT") && OpenBuffer(guid) ? raFull : raRefused;
}

void TDOpngE::CountStock(QDate day, const TSqlText &goods)
{
    const int warehouse = Header["zmagazynu"]->AsInteger() + Header["domagazynu"]->AsInteger();
    DBScreenApp->ProgressWait("Uzupełnianie pozycji dokumentu");
    const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
    DBScreenApp->ProgressText("Tworzenie pozycji dok. inwent.");
    TShellOpngE::Change({"CALL opng_E_LetInsertInwentaryzacja('Inwentaryzacja', ?, ?, ?, 0, '', '', '', ?)",
                         Header.KeyValue(), day, warehouse, goods});
    Header.RefreshAll();
    Positions.ReopenKeepGuid();
}

void TDOpngE::Close()
{
    Header.CancelIfEditing();
    Header.ClearBuffer();
    Header.CloseAll();
}

// Without a window

void TDOpngE::AddPosition(const QString &goodsGUID, const TDecimal &quantity, const std::optional<TDecimal> &netPrice)
{
    Positions.Append();
    Positions.Set("idntowr", goodsGUID);
    Positions.Set("ilosc", quantity);
    Positions.Post();
    if (!netPrice)
        return;
    if (Positions["Rodzaj_Przeliczenia"]->AsInteger() != rmNetPriceViaGross)
        Positions.Set("Rodzaj_Przeliczenia", int(rmNetPrice));
    Positions.Set("rabat", 0);
    Positions.Set("cenanet", *netPrice);
    Positions.PostIfEditing(); // the server may have proposed it already
}

bool TDOpngE::ApplyChanges()
{
    if (!TBufferSave(Header).Run())
        return false;
    Header.RefreshAll();
    return true;
}

// Left behind

QStringList TDOpngE::AbandonedDocuments()
{
    QStringList documents;
    for (const auto rows = SqlWork->OpenQuery(
             {"SELECT r.GUID "
              "FROM _ng_e_rec r LEFT JOIN opng n ON n.GUID = r.GUID "
              "WHERE r.osobaGUID = ? AND r.Need_Update > 0 AND n.GUID IS NULL "
              "AND IS_USED_LOCK(MD5(UPPER(CONCAT_WS('.', DATABASE(), 'opng', r.GUID)))) IS NULL ORDER BY r.opened_at",
              User->GetUserGUID()});
         !rows->Eof(); rows->Next())
        documents += (*rows)["GUID"]->AsString();
    return documents;
}

QString TDOpngE::DescribeAbandoned(const QString &guid)
{
    return SqlWork->GetStringValue(
        {"SELECT CONCAT_WS(', ', CONCAT_WS(' ', k.opis, NULLIF(n.nrdokfin, '')), NULLIF(n.kontrnazwa, ''), "
         "CONCAT('pozycji: ', (SELECT COUNT(*) FROM oppo_e WHERE idnoper = n.GUID)), "
         "DATE_FORMAT(IFNULL(r.changed_at, r.opened_at), '%Y-%m-%d %H:%i')) "
         "FROM _ng_e_rec r JOIN opng_e n ON n.GUID = r.GUID JOIN operdoc k ON k.rodzaj = n.rodzaj WHERE r.GUID = ?",
         guid});
}
