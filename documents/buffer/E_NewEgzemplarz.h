#pragma once

#include <QString>

/// Makes numbered pieces of goods, for a card that there is, for one like it or for a new one. They join the document
/// that somebody is editing in the server's buffer; without one they are booked in an operation of their own. True when
/// they were made: "goods" names their card then.
bool CreateInstances(const QString &document, QString &goods);
