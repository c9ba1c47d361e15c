-- Corrections of services from other countries took back VAT that the supplier had never charged. What is settled stays.
UPDATE opng n JOIN opng c ON c.GUID = n.KorektaGUID AND c.rodzaj = 82
  SET n.CKwotaWal = IF(n.kurs = 1, n.netto, n.nettoWal), n.CKwota = ROUND(n.CKwotaWal * n.kurs, 2), n.`localtime` = n.`localtime`
  WHERE n.KorektaGUID <> '' AND n.kurs = n.kurs_rozliczen AND n.CRozliczoneWal = 0;
