#pragma once

#include <QVariant>

class QIcon;
class TClientDataSet;
class TClientDataSetBrowseShell;

/// Dialogs over records for code that has no window of its own: places, shells, data modules. All answer true when the
/// user chose something, which is the current row then.
namespace DBGuiSupport {

/// One row. What is to be found first can be given, and the size; 0 leaves it to the dialog.
bool ChooseFromShell(const QString &caption, TClientDataSetBrowseShell &shell, const QSize &size = {},
                     const QIcon &icon = {}, const QString &locateText = {});
bool ChooseFromDataSet(const QString &caption, TClientDataSet &dataSet, const QSize &size = {}, const QIcon &icon = {},
                       const QString &locateText = {});
/// Several rows: those the user has checked.
bool ChooseFromShellChecked(const QString &caption, TClientDataSetBrowseShell &shell, const QSize &size = {});

/// Begins with the row of that key, and gives the key of the row chosen.
bool ChooseKeyInShell(TClientDataSetBrowseShell &shell, QVariant &key, const QString &caption);

} // namespace DBGuiSupport
