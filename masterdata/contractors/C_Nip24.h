#pragma once

#include <optional>

#include "framework/props/TSetting.h"

// The web service that knows companies by their tax numbers. Each of its addresses has "%s" for the number, for the
// owner of the database and for the session; without an address the service is not offered.

inline const TSetting<QString> RegisterAddress("", "urlNip24", "");
inline const TSetting<QString> FullRegisterAddress("", "urlNip24FullInfo", "");
inline const TSetting<QString> NipStatusAddress("", "urlNip24_NipStatus", "");
inline const TSetting<QString> VIESAddress("", "urlNip24_VIESData", "");

/// The service's answer; none when the user would not wait. Raises when there is no whole answer from a server that has
/// proved its name, and when the service tells of an error.
std::optional<QString> AskCompanyService(const QString &address, const QString &nip);

struct TRegisterEntry
{
    QString Name, Symbol, ZipCode, Town, Street;
};
/// None when the answer names no company.
std::optional<TRegisterEntry> ReadRegisterEntry(const QString &answer);

/// Else it is asked about in the Union's system.
bool IsPolishNip(const QString &nip);

struct TVatStatus
{
    bool IsPayer;
    QStringList Report;
};
/// Whether a company pays VAT. None when the user would not wait; raises when the answer lacks the verdict.
std::optional<TVatStatus> AskVatStatus(const QString &nip);
std::optional<TVatStatus> ReadVIESData(const QString &answer);
