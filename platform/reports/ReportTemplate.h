#pragma once

#include <QByteArray>

class TReport;

/// Fills an empty report from the XML of a template; EReportError names the line that cannot be read. The files that it
/// includes lie in the folder; without one there are none.
void ReadTemplate(const QByteArray &xml, const QString &folder, TReport &report);
