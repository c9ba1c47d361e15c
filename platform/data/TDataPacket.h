#pragma once

#include <QByteArray>
#include <QString>

#include <memory>

class TRowStore;

// The rows of a dataset with their changes not yet applied, as files and stored settings hold them.

QByteArray WriteBinaryPacket(const TRowStore &rows);
/// <?xml version="1.0" standalone="yes"?>  <DATAPACKET Version="2.0"><METADATA><FIELDS>...
QString WriteXmlPacket(const TRowStore &rows);
/// Reads either form; EDatabaseError when it is neither.
std::shared_ptr<TRowStore> ReadPacket(const QByteArray &packet);
