#pragma once

#include <QTabWidget>

class TDataSource;
class TFRCrmDetal;
class TFRCrmLog;

/// The current event of a list on three pages: what it is about, the events below it and its log.
class TFRDetalCrmAll : public QTabWidget
{
public:
    /// The user's columns are kept under that name.
    TFRDetalCrmAll(const QString &storedId, TDataSource &events);

    ~TFRDetalCrmAll() override;

    void SetDetailsVisible(bool visible);

private:
    TFRCrmDetal *const FDetails;
    TFRCrmLog *const FLog;
};
