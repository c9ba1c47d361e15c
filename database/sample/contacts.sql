-- After: contractors
-- Some customers have more than a telephone and a mailbox: a page, an address for invoices, a fax no longer used.
INSERT INTO kontakty (GUID, kontrGUID, typ_medium, adres, opis, priorytet, nieaktywny)
  WITH firsts AS (SELECT * FROM kontakty WHERE GUID REGEXP '^.[BC]0000000-0000-4000-8000-00000000000[5-9]' AND osobaGUID = '')
  SELECT REPLACE(kontrGUID, '{20', '{B1'), kontrGUID, 4, CONCAT('www.', SUBSTRING_INDEX(adres, '@', -1)), 'Strona WWW', 0, 0
  FROM firsts WHERE typ_medium = 3
  UNION ALL
  SELECT REPLACE(kontrGUID, '{20', '{B2'), kontrGUID, 3, CONCAT('faktury@', SUBSTRING_INDEX(adres, '@', -1)), 'e-faktura', 0, 0
  FROM firsts WHERE typ_medium = 3 AND kontrGUID LIKE '%8}'
  UNION ALL
  SELECT REPLACE(kontrGUID, '{20', '{B3'), kontrGUID, 1, CONCAT(adres, 'w20'), 'Faks', 0, 1
  FROM firsts WHERE typ_medium = 0 AND kontrGUID LIKE '%8}'
ON DUPLICATE KEY UPDATE GUID = kontakty.GUID;
