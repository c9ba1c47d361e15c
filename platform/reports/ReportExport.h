#pragma once

#include <QList>
#include <QString>

#include <functional>

class QIODevice;
class TPreparedPages;

struct TExportOptions
{
    QList<int> Pages; // places from 0; empty for all
    /// Told of every page before it is written; false cancels, which raises EAbort.
    std::function<bool(int page)> OnProgress;
};

// Finished pages as files. A file appears only when it is complete: a full disk, or a cancelled export, leaves what was
// there before. What goes wrong raises EReportError.

void ExportPdf(const TPreparedPages &pages, const QString &fileName, const TExportOptions &options = {});
void ExportPdf(const TPreparedPages &pages, QIODevice &device, const TExportOptions &options = {});
/// One file with everything in it, pictures too.
void ExportHtml(const TPreparedPages &pages, const QString &fileName, const TExportOptions &options = {});
/// Tables and texts to go on writing in.
void ExportRtf(const TPreparedPages &pages, const QString &fileName, const TExportOptions &options = {});
/// The format follows the ending. One page gets the name itself; of several each has its number in it:
/// "faktura_Str_2.jpg". Returns all names.
QStringList ExportPictures(const TPreparedPages &pages, const QString &fileName, int dotsPerInch = 150,
                           const TExportOptions &options = {});
