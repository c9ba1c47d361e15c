#pragma once

#include <QString>

/// The user puts together what to search for from the segments of names. Cancelled, it leaves the pattern empty.
bool ShowSimilarSegmentDialog(QString &pattern);
