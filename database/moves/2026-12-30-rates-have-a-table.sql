-- Documents take a rate without one for typed, and keep it when their day changes.
UPDATE kursy SET numer_tab_kurs = 'własna' WHERE numer_tab_kurs = '';
