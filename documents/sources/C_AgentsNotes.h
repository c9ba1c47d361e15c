#pragma once

/// The user chooses a representative and a day, and sees the delivery notes that he has taken since then and that no
/// invoice has. Those that are ticked are invoiced. True when an invoice was saved.
bool SettleAgentsNotes();
