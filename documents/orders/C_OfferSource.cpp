#include "C_OfferSource.h"

#include "D_Zamowienia.h"
#include "documents/guards/C_DocumentLock.h"
#include "documents/guards/C_DocumentStatus.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/values/C_PositionFields.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/JPlaces.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

TOfferSource::TOfferSource(const QString &offer)
    : FOffer(SqlWork->OpenQuery(
          {"SELECT * FROM zmng WHERE GUID = ? AND rodzaj = ? AND deleted = 0", offer, int(dkOferta)}))
{
    if (FOffer->IsEmpty())
        throw EError("Tej oferty już nie ma: ktoś ją usunął.");
}

TOfferSource::~TOfferSource() = default;

TNgTransact TOfferSource::Start() const
{
    const TDataSet &offer = *FOffer;
    return {.Kind = dkZamowienieOdbiorcy,
            .KontrGUID = offer["kontrGUID"]->AsString(),
            .Currency = offer["waluta"]->AsInteger(),
            .Rate = offer["kurs"]->AsDecimal(),
            .SourceWarehouse = offer["idnmagazyn"]->AsInteger(),
            .TargetWarehouse = offer["magazynwys"]->AsInteger()};
}

bool TOfferSource::FillDocument(TOpenMode mode, TINgPoCOM &document)
{
    if (mode != omNew)
        return true;
    const TDataSet &offer = *FOffer;
    KeepTypedBuyer(*document.GetNgDataSet(), offer);
    TakeRateOf(offer, *document.GetNgDataSet());
    for (const char *const field :
         {"platnikGUID", "akwizytorGUID", "sposobplatn", "spedycja", "warunki_dostawy", "zamawiajacy", "info1", "info2",
          "info3", "info4", "info5", "info6", "lang_id", "ugrpguid"})
        document.Set(field, offer[field]->Value());
    // Only those remarks that the customer may read.
    document.Set("uwagi",
                 SqlWork->GetStringValue({"SELECT uwagi FROM v_print_zmng WHERE GUID = ?", offer["GUID"]->AsString()}));
    document.Set("kontrrabat", offer["rabat"]->Value());
    const QString costOrder = offer["ZlecenieGUID"]->AsString();
    document.Set("ZlecenieGUID", costOrder.isEmpty() ? SqlWork->GetStringValue(
                                                           {"SELECT crm_GetCostOrder(?)", offer["GUID"]->AsString()})
                                                     : costOrder);
    if (offer["terminrealizacji"]->AsDate() >= QDate::currentDate())
        document.Set("terminrealizacji", offer["terminrealizacji"]->Value());
    CopyPositions(document);
    return true;
}

/// Nothing is priced anew.
void TOfferSource::CopyPositions(TINgPoCOM &document) const
{
    const TDataSet &offer = *FOffer;
    const auto offered =
        SqlWork->OpenClientDataSet({"SELECT * FROM zmpo WHERE idnNG = ? AND wersja = ? AND ilosc > 0 ORDER BY Lp, idn",
                                    offer["GUID"]->AsString(), offer["wersja"]->AsInteger()});
    if (offered->IsEmpty())
        throw EError(QString("Oferta %1 nie ma pozycji.").arg(offer["nrzamw"]->AsString()));
    TShlPo &positions = *document.GetPoShell();
    positions.WriteUnheard([&] {
        for (; !offered->Eof(); offered->Next()) {
            positions.Append();
            CopyCurrentRecord(offered.get(), positions.GetDataSet(), "idn;GUID;idnNG;rodzaj;wersja;localtime;status");
            PreferPrice(*positions.GetDataSet());
            InitOrderPositionFromHeader(*positions.GetDataSet(), *document.GetNgDataSet());
            positions.Set("reserve", document["rezerwacja"]->Value());
            if (const QVariant day = (*offered)["terminrealizacji"]->Value(); day.toDate() >= QDate::currentDate())
                positions.Set("terminrealizacji", day);
            positions.Post();
        }
    });
}

/// Locks the offer, so that two colleagues make one order. Answers its number.
static QString CheckMayBeOrdered(const QString &offer)
{
    const QVariantList row =
        SqlWork->GetRowValues({"SELECT nrzamw, status FROM zmng WHERE GUID = ? FOR UPDATE", offer});
    const QString number = row.value(0).toString();
    const QString made = SqlWork->GetStringValue({"SELECT N.nrzamw "
                                                  "FROM crm_obj_links L JOIN zmng N ON N.GUID = L.Klucz "
                                                  "WHERE L.commisionGUID = ? AND L.Tabela = 'zmng' "
                                                  "AND L.Klucz <> L.commisionGUID AND N.deleted = 0 LIMIT 1",
                                                  offer});
    if (!made.isEmpty())
        throw EError(QString("Z oferty %1 powstało już zamówienie %2.").arg(number, made));
    if (row.value(1).toInt() == CancelledDocumentStatus)
        throw EError(QString("Oferta %1 została anulowana.").arg(number));
    if (TDocumentLock lock; !lock.Take("zmng", offer))
        throw EError(QString("Ofertę %1 ktoś właśnie zmienia (%2).").arg(number, TDocumentLock::Holder("zmng", offer)));
    return number;
}

bool HasCustomerAccepted(const QString &offer)
{
    const QString number = CheckMayBeOrdered(offer); // a colleague may still be faster than the answer
    return DBScreenApp->AskYesNo(QString("Czy klient przyjął ofertę %1 i utworzyć z niej zamówienie?").arg(number));
}

QString OrderOffer(const QString &offer)
{
    TSaveScope save(*SqlWork->GetConnection());
    CheckMayBeOrdered(offer);
    TOfferSource source(offer);
    TDZamowienia order;
    if (!order.NewDocument(source.Start(), &source) || !order.GetDocObject().ApplyChanges())
        throw EAbort();
    const QString made = order.GetDocObject().GetHeaderGUID();
    for (const char *const purpose : {"Dost", "Odbior"}) // where the goods go, and where they are picked up
        SqlWork->ExecSQL({"CALL geo_int_adr_link_NED('REC.CLONE', (SELECT MIN(GUID) FROM geo_int_adr_link "
                          "WHERE objGUID = ? AND AdrTyp = ?), '', '', '', '', ?, 'zmng', ?, '', '')",
                          offer, purpose, made, purpose});
    SqlWork->ExecSQL({"INSERT IGNORE INTO crm_obj_links (commisionGUID, Tabela, pole_klucz, Klucz) "
                      "VALUES (?, 'zmng', 'GUID', ?)",
                      offer, made});
    SqlWork->ExecSQL({"UPDATE zmng SET status = ? WHERE GUID = ?", RealisedDocumentStatus, offer});
    TSaveScope::AfterCommit(*SqlWork->GetConnection(),
                            [offer] { TPlaces::Broadcast(RECORDSCHANGED, int(siZamowienia), QVariantList{offer}); });
    save.Commit();
    return made;
}
