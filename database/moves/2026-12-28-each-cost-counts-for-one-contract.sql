-- All events are reckoned anew: what an order had made for another contract cost both, and so did what it had made for another order of its own.
CALL _All_Event_Money_Changed();
