-- They cost nothing where the order had no rate. What a sold product costs followed the product instead of its delivery.
CALL _Events_Reckon_All();
