#pragma once

#include <QStringList>

#include <set>

/// Has the user search the events of those kinds and tick some. True for OK: the keys are those ticked then.
bool ExecuteChoiceLinkComms(const QString &excluded, const std::set<int> &kinds, QStringList &keys);
