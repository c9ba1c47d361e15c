#pragma once

#include "ReportExport.h"
#include "TPreparedPages.h"

// What the exports share.
namespace ReportExport {

[[noreturn]] void Fail(const QString &fileName, const QString &reason);
/// Writes a file that takes its name when it is complete.
void SaveFile(const QString &fileName, const std::function<void(QIODevice &device)> &write);
QList<int> Chosen(const TPreparedPages &pages, const TExportOptions &options);
void Announce(const TExportOptions &options, int page);
/// One item of a page as a picture, for formats that know no drawings.
QByteArray PngOf(const TPreparedPages &pages, const TPageItem &item);

} // namespace ReportExport
