#pragma once

#include <QString>

/// Has the user say which designers and technologists answer for the documentation of a sub-order. Others who are
/// responsible for it stay so.
bool ExecuteResponsiblePersons(const QString &caseGUID);
