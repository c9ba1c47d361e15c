#pragma once

/// "Liczniki aktywności osób": how many changes people have made to events, month by month. Only the events that the
/// user sees are counted, and no private comments.
void ExecuteLicznikiHR();
