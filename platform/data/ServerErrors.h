#pragma once

#include <QString>

/// The code of a server that accepts nothing but TLS; older servers lack it.
constexpr int TlsRequired = 3159;

/// What a clerk reads when the server refuses something. Our routines raise theirs in Polish (SQL state 45000).
QString ServerErrorText(int code, const QString &state, const QString &server);
/// The server could not be reached or is gone, rather than having refused.
bool MeansConnectionLost(int code);
