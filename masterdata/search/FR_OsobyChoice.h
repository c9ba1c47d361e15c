#pragma once

#include <QGroupBox>

class QListWidget;
class QListWidgetItem;
class TArrayIN;
struct TOsobaPoziomItem;

/// A drawer: the persons, groups and special entries chosen for one level, each of them once.
class TFROsobyChoice : public QGroupBox
{
    Q_OBJECT
public:
    /// Add takes whoever is current in the list beside it; the key does that from everywhere in the window.
    TFROsobyChoice(const TOsobaPoziomItem &level, const QString &addKey, const std::function<void()> &add,
                   const QString &emptyText = {});

    /// False when that one is there already.
    bool AppendKey(const QString &key);
    void RemoveKey(const QString &key);
    void GetKeys(TArrayIN &keys) const;

Q_SIGNALS:
    void Changed();

private:
    void SetEntryFromKey(QListWidgetItem &entry, const QString &key);
    void EditCurrent();

    QListWidget *const FEntries;
};
