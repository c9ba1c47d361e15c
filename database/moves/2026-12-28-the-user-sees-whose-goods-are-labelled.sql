-- Where a company has the delivered statements.
UPDATE IReg SET ValueX = REPLACE(ValueX, ' AND O.usluga <= 0 ORDER BY', ' AND O.usluga <= 0 AND _Sees_Group(L.ugrpGUID) ORDER BY')
WHERE idkey IN ('SQL_NalepkiTowaroweOpNg', 'SQL_NalepkiTowaroweZmNg') AND ValueX LIKE 'SELECT L.*, O.ilosc, %';
