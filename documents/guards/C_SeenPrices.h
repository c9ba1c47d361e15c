#pragma once

struct TDocKindRec;

/// The user may know what goods cost the company.
bool SeesCosts();
/// Who may not is shown the amounts only of documents for customers, unless it is his job to type them.
bool SeesPricesOf(const TDocKindRec &kind);
