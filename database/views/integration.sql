-- Finished registrations of the time clock that stand beside no work-execution card yet, with their card or why they
-- have none.
-- Without a barcode it is the only card that the sub-order has in that department.
-- After: production_execution
CREATE OR REPLACE VIEW v_xpertis_do_przeniesienia AS
  SELECT r.*, IFNULL(IF(r.KRZ = '', only_card.GUID, IFNULL(K.GUID, P.krngGUID)), '') AS kngGUID,
         CASE WHEN r.wSec <= 0 THEN 'koniec pracy nie jest po jej początku'
              WHEN r.PracGUID = '' THEN CONCAT('nie ma pracownika o numerze ewidencyjnym ', r.NrEwid)
              WHEN r.KRZ <> '' AND K.GUID IS NULL AND P.krngGUID IS NULL THEN CONCAT('nie ma karty o kodzie ', r.KRZ)
              WHEN r.KRZ = '' AND only_card.GUID IS NULL
                THEN 'nie podano karty, a podzlecenie nie ma na wydziale jednej karty'
              ELSE '' END AS powod
  FROM in_rejestracje r
    LEFT JOIN pr_krng K ON K.NrWewn = r.KRZ AND r.KRZ <> ''
    LEFT JOIN pr_krpo P ON P.IDN = IF(r.KRZ REGEXP '^[0-9]{1,9}$', CAST(r.KRZ AS int), 0)
    LEFT JOIN v_pr_division D ON D.GUID = r.divGUID
    LEFT JOIN (SELECT PodZlecGUID, GUID_Wydzialu, MIN(GUID) AS GUID FROM v_pr_krng WHERE `Status` < 4
               GROUP BY PodZlecGUID, GUID_Wydzialu HAVING COUNT(*) = 1) only_card
      ON only_card.PodZlecGUID = r.podzlecGUID AND only_card.GUID_Wydzialu = IFNULL(D.GUID_Wydzialu, r.divGUID)
        AND r.KRZ = ''
  WHERE r.przeniesiony = 0 AND r.dt1 IS NOT NULL AND r.dt2 IS NOT NULL;
