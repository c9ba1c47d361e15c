-- Where a company has the delivered statements.
UPDATE IReg SET ValueX = REPLACE(ValueX, ' = %s ORDER BY', ' = %s AND O.usluga <= 0 ORDER BY')
WHERE idkey IN ('SQL_NalepkiTowaroweOpNg', 'SQL_NalepkiTowaroweZmNg') AND ValueX LIKE 'SELECT L.*, O.ilosc, %'
  AND ValueX REGEXP ' = %s ORDER BY O[.]LP *$';
