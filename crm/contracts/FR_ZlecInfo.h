#pragma once

#include <QWidget>

#include "C_ZlecTIP.h"

class QLabel;

/// The head of a shop-floor dialog: which order or sub-order it works on, and what that belongs to.
///
///     Form{Control(new TFRZlecInfo(key)), ...}
class TFRZlecInfo : public QWidget
{
    Q_OBJECT
public:
    explicit TFRZlecInfo(const QString &key = {}, QWidget *owner = nullptr);

    void ShowKey(const QString &key);

private:
    TZlecTIP FOrder;
    QLabel *const FLabel, *const FZlecenie, *const FKontrakt;
};
