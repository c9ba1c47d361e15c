#pragma once

#include <QWidget>

#include "crm/events/C_CommisionRegisters.h"

class TFRGridView;
struct TCommand;

/// The events of one contractor that the user sees, with what can be done about them. It reads only what somebody sees.
class TFRKontrahTasks : public QWidget
{
    Q_OBJECT
public:
    /// Follows the current contractor of a list or a card, if it is given one; without deferred at once.
    explicit TFRKontrahTasks(TDataSource *contractors = nullptr, bool deferred = true);
    ~TFRKontrahTasks() override;

    /// Without one it stays empty.
    void SetKontrGUID(const QString &contractor);
    /// Beside others it leaves them their room.
    QSize sizeHint() const override { return {fontMetrics().averageCharWidth() * 50, fontMetrics().height() * 12}; }
    void SetMasterKey(const QString &key, bool masterEmpty) { SetKontrGUID(masterEmpty ? QString() : key); }

protected:
    void showEvent(QShowEvent *event) override;

private:
    QList<TCommand> Commands();
    void CreateEvent();
    void Read();

    TShlZdarzeniaKontrahenta FEvents;
    TFRGridView *const FList;
    bool FStale = true;
};
