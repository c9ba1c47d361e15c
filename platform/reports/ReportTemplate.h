#pragma once

#include <QByteArray>

class TReport;

/// Fills an empty report from the XML of a template; EReportError names the line that cannot be read.
void ReadTemplate(const QByteArray &xml, TReport &report);
