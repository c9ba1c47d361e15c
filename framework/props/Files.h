#pragma once

#include <QStringList>

/// The path with a file name that every system and mail program takes: blanks and signs become "_".
QString SanitizeFileName(const QString &path);

/// The user's own folder of that name for temporary files, made when missing.
QString GetTempSubFolder(const QString &name);
/// Deletes the files in it.
void ClearTempSubFolder(const QString &name);
/// In all of them: whoever works here next has no business with what was only looked at or sent.
void ClearTempSubFolders();
/// Full paths of everything in the folder.
QStringList ListFolderFiles(const QString &folder);

/// The path of a report template, form or picture, by the name alone: from the folders of reports beside the program,
/// or the folder of delivered ones (New), which is copied to the reports then. A missing file gives a path where there
/// is nothing, and a message when asked for. Registering notes that a printout uses the file.
QString FindReportFile(const QString &name, bool showError, bool registerUse);

/// When the program brought a newer copy of a template (New), offers to put it in place of the one in use, which stays
/// beside it as "old_...". True when that was done.
bool UpdateTemplateFromNew(const QString &name);
