#pragma once

#include "crm/events/C_CommisionKinds.h"

#include <optional>

// What was agreed with a client beside goods and prices: a form that the company has drawn, filled in for an offer, an
// order or a contract. Its versions stand in xml_form_values, or with the event's documents (TShlCrmDoc).

inline constexpr char AgreementModel[] = "ZLEC_VARNIKOL";
/// The file of the form for events of that kind; empty when they have none.
QString AgreementForm(TKindKey kind);

struct TAgreement
{
    QString Version;
    QString Packet; // the values, as TXMLForm takes them
};
/// That version, or the newest one. None when nothing has been agreed yet.
std::optional<TAgreement> ReadAgreement(const QString &event, const QString &version = {});
