#pragma once

#include <QString>

class TDataSet;

enum TSerialMailMode { smSend, smSaveToFile };

/// One message to the ticked addresses of a list (`checked`, `adres`, and the contractor's `GUID`) as blind copies,
/// through the workstation's mail program; the contractors' remarks tell of it. Or those addresses in a text file.
/// True when the message was handed over.
bool SendSerialMail(const QString &subject, const QString &body, const TDataSet *list, TSerialMailMode mode);
