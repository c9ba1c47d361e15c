#pragma once

#include <QFrame>
#include <QTimer>

#include <functional>

#include "platform/data/TSqlText.h"

class QLabel;
class QLineEdit;
class QTreeWidget;

/// A search box that floats over a list, with what the server finds for the typed text below it. The server is asked a
/// moment after the last key. Enter or a click chooses a row. So does a click elsewhere, which then does what it is
/// meant for; Esc takes the box away.
class TFloatingSearch : public QFrame
{
    Q_OBJECT
public:
    /// The first column of its rows is the key; people read the others.
    using TQuery = std::function<TSqlText(const QString &text)>;
    using TOnSelect = std::function<void(const QVariant &key, bool byEnter)>;

    static constexpr int MinLength = 2;

    /// Returns at once; the box lives until it is closed.
    static void ShowOver(QWidget *control, const QString &firstText, const TQuery &query, const TOnSelect &onSelect);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    TFloatingSearch(QWidget *control, const TQuery &query, const TOnSelect &onSelect);

    void Typed();
    void Search();
    void Select(bool byEnter);
    void SelectTyped(bool byEnter);

    const TQuery FQuery;
    const TOnSelect FOnSelect;
    QLineEdit *const FText;
    QTreeWidget *const FFound;
    QLabel *const FHint;
    QTimer FDelay;
    QStringList FMissed; // texts that have found nobody
};
