#pragma once

/// Which elements of which sub-orders were handed over for anti-corrosion coating; shows their card afterwards. False
/// when the user gave up.
bool CoatingWizard();
