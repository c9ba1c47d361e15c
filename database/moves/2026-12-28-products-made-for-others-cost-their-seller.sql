-- All events are reckoned anew: hours cost nothing where the order had no rate, and a contract that sold what had been made for another one's
-- order was charged nothing for it.
CALL _All_Event_Money_Changed();
