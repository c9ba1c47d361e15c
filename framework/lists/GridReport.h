#pragma once

#include "framework/forms/TPopupPresenterItems.h"

class TGridList;

/// The rows of a list on paper: its columns, order and sums as they are on the screen. Previews it or prints it.
void PrintGrid(const TGridList &grid, const QString &caption, TPrintKind kind);
