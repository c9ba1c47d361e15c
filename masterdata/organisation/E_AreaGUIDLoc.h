#pragma once

#include <QString>

// The addresses of a contractor. All are true when the user ended with OK; then everything is saved.

/// A place where he receives goods, with its address. Without a key it is a new one.
bool EditAreaLocation(const QString &contractorGUID, const QString &locationGUID = {});
/// Edits the contractor's own address; one of them, when he has several.
bool EditContractorAddress(const QString &contractorGUID);
