#pragma once

/// What the workers' task cards tell of a day, to be looked at and corrected.
void ShowKartyZadaniowe();
/// The user may see it.
bool CanShowKartyZadaniowe();
