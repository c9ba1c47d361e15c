#pragma once

class TShellEGrupyOsobHR;

/// Adds a whole set of persons to the members, without saving: those of some contractors, those listed in a file, or
/// those picked by hand. True when the user went to the end.
bool ExecuteGroupMembersWizard(TShellEGrupyOsobHR &members);
