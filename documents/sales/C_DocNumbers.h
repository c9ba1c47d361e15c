#pragma once

class TINgPoCOMDokumenty;

// The numbers of a sale, a purchase or a warehouse document.

/// Before the save: whether those that were typed are free. Tells or asks the user.
bool CheckNumbersUnique(TINgPoCOMDokumenty &document);
