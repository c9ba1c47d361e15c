#pragma once

/// Hands the contents of parcels over to the store of finished goods. True when transfers were made.
bool ExecuteKolieToPrzekazyWizard();
