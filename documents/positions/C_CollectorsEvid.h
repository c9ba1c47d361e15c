#pragma once

#include <QStringList>

#include "platform/data/TDecimal.h"

/// A hand-held terminal with which somebody has gathered codes of goods in a warehouse.
class TShlOperacje;

class ICollectorDevice
{
public:
    virtual ~ICollectorDevice() = default;

    /// Prepares it for reading from the first record; false when it is not there.
    virtual bool Open() = 0;
    virtual void Close() {}
    /// The values of the next record; false when there is none.
    virtual bool ReadRecord(QStringList &values) = 0;
};

/// One that leaves its records in a file: a code on a line, or a code, a quantity and other values with ";" between.
class TSLCollectorEvidDev : public ICollectorDevice
{
public:
    explicit TSLCollectorEvidDev(const QString &fileName) : FFileName(fileName) {}

    bool IsThere() const;
    bool Open() override;
    bool ReadRecord(QStringList &values) override;

private:
    const QString FFileName;
    QStringList FLines;
    qsizetype FNext = 0;
};

/// Reads a collector into codes and quantities.
class TCollectorEvidCodeQuantity
{
public:
    struct TRecord
    {
        QString Code;
        TDecimal Quantity;
    };

    explicit TCollectorEvidCodeQuantity(ICollectorDevice &device) : FDevice(device) {}

    int CodeColumn = 0, QuantityColumn = 1;
    TDecimal DefaultQuantity = 1; // of a record without one

    /// False when there is no collector, which the user is told.
    bool ReadAll();
    const QList<TRecord> &Records() const { return FRecords; }
    /// What could not be read, as people are told it.
    const QStringList &Errors() const { return FErrors; }

private:
    void AppendRecord(const QStringList &values, int line);

    ICollectorDevice &FDevice;
    QList<TRecord> FRecords;
    QStringList FErrors;
};

/// The company's.
TSLCollectorEvidDev CollectorDevice();

/// The codes read become positions; of those that no goods have the user is told.
void AddCollected(const TCollectorEvidCodeQuantity &collector, TShlOperacje &positions);
