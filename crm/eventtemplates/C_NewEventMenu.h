#pragma once

class QMenu;

/// How events are made from anywhere: each family of kinds by its wizard, notes, and those for which the user has a
/// template. Nothing for who may make none.
void FillNewEventMenu(QMenu &menu);
