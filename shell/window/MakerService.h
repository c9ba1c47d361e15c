#pragma once

#include <QString>

#include <functional>

class QObject;

// What the maker of the program publishes about its versions, at the addresses in the company's settings. Answers come
// later, to whoever is still there; without an address, or without an answer, the text is empty.

using TRemoteAnswer = std::function<void(const QString &text)>;

/// What has changed in the program since that day, as HTML.
void GetVersionLog(const QString &since, QObject *asker, const TRemoteAnswer &answer);
/// A warning when the database is not of the version that the maker recommends, if the company wants to know.
void CheckSQLVersion(int local, QObject *asker, const TRemoteAnswer &answer);
