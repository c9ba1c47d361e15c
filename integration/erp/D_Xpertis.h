#pragma once

#include <QVariantList>

#include <memory>

class TDataSet;
class TOutsideDatabase;

/// The outside ERP Xpertis keeps the materials and hours of production orders in some companies. It gets them by calls
/// that cannot be taken back. So every accepted call is remembered, and one whose answer never came is made again only
/// when the user has seen that Xpertis lacks it. database/routines/integration/xpertis_out.sql tells how.
class TDXpertis
{
public:
    TDXpertis();
    ~TDXpertis();

    /// The company's settings name its data sources.
    static bool IsUsed();
    static bool HasRegistrations();

    /// What the construction of a sub-order needs, as far as that has changed since the last time.
    void SendMaterials(const QString &caseGUID);
    /// What was booked on the work-execution cards of a sub-order; without one, of all.
    void SendHours(const QString &caseGUID);

private:
    struct TKind;
    void Send(const TKind &kind, const QString &caseGUID);
    void DecideUnanswered(const TKind &kind, const QString &caseGUID);
    void SendRows(const TKind &kind, const TDataSet &rows, int &accepted);
    bool Call(const TKind &kind, const QVariant &row, const QString &step, const QString &procedure,
              const QVariantList &values);

    std::unique_ptr<TOutsideDatabase> FErp;
};

/// The window that takes over the hours which Xpertis has registered on the shop floor.
void ShowXpertisImport();
