#pragma once

#include <QString>

/// Finds contractors by a few words. True when the user went to the end; the key is empty when nothing was found.
bool SimilarKontrahExecute(QString &guid);
