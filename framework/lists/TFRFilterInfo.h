#pragma once

#include <QFrame>
#include <QVariant>

class QLabel;
class QToolButton;
class TFGridList;
class TPersistentDataSetBrowseShell;

/// Whether somebody goes to a row of a list: by a click, a key or letters, and not because a tick has led on.
bool LeadsToRow(const QEvent &event);

/// The strip above a list that shows only some of its records: what they were chosen by, and the way back to all of
/// them. Without a filter it is not there.
class TFRFilterInfo : public QFrame
{
public:
    explicit TFRFilterInfo(TFGridList &list);

    /// The list has been read or narrowed anew.
    void Refresh();
    /// A record was saved: the list goes to it, or the strip says that it is not among those shown.
    void ShowSaved(const QVariant &key);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    TPersistentDataSetBrowseShell *Shell() const;
    QStringList Conditions() const;
    /// Another view has the record that was missing.
    bool ShowsOutside() const;
    void SwitchOff();

    TFGridList &FList;
    QLabel *FText, *FNotice;
    QToolButton *FEdit, *FOff;
    QVariant FOutside; // its key
};
