#pragma once

class TSQBParams;

/// Asks for what a saved query wants to know before it runs. True when there is nothing to ask; false when the user
/// thought better of it, and nothing has changed then.
bool ExecuteSQBParams(TSQBParams &params, TSQBParams &placeholders);
