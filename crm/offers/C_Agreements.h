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
/// What was agreed in that version, else in the newest one; none when nothing has been agreed yet.
std::optional<TAgreement> ReadAgreement(const QString &event, const QString &version = {});
