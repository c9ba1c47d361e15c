#pragma once

#include "framework/props/TSetting.h"

class TReport;

extern const TSetting<bool> LogoOnTheRight;
extern const TSetting<int> LogoWidth, LogoHeight; // in hundredths of a centimetre; 0 leaves it to the template

/// The file that the company has set for its printouts; empty when there is none.
QString PrintedLogo();
/// Gives the logo at the head of a template the company's size and side; what stands beside it makes room.
void PlaceLogo(TReport &report);
