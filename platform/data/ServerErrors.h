#pragma once

#include <QStringList>

/// The code of a server that accepts nothing but TLS; older servers lack it.
constexpr int TlsRequired = 3159;

/// What a clerk reads when the server refuses something. Our routines raise theirs in Polish (SQL state 45000).
/// Captions are what people call the columns that it is about; without them the server's names stand there.
QString ServerErrorText(int code, const QString &state, const QString &server, const QStringList &captions = {});
/// The column whose value was refused; empty when it is about none.
QString RefusedColumn(int code, const QString &server);
/// The unique key whose value is taken; empty for other errors.
QString RepeatedKey(int code, const QString &server);
/// The server could not be reached or is gone, rather than having refused.
bool MeansConnectionLost(int code);
