-- The brigades, and what they have reported of their last three weeks. Two general accounts take the hours that belong to
-- no job. The month before is closed.
-- After: contracts, organisation, personnel
UPDATE Pracownicy p JOIN osoby o USING (GUID)
  JOIN (SELECT 'lsliwa' AS login, 2 AS brigade UNION ALL SELECT 'piskra', 2 UNION ALL SELECT 'rkowal', 3
        UNION ALL SELECT 'swrona', 4 UNION ALL SELECT 'mjablonski', 1
        UNION ALL SELECT 'jklon', 2) b ON b.login = o.idnuser
  SET p.GUID_workgroup = CONCAT('{41000000-0000-4000-8000-', LPAD(b.brigade, 12, '0'), '}')
  WHERE p.GUID_workgroup = '';

CREATE OR REPLACE TEMPORARY TABLE general_accounts AS
WITH accounts (nr, number, subject) AS (VALUES (91, 'O-001', 'Utrzymanie maszyn i urządzeń'), (92, 'O-002', 'Sprzątanie i postoje'))
SELECT a.*, CONCAT('{60000000-0000-4000-8000-', LPAD(nr, 12, '0'), '}') AS GUID FROM accounts a;

INSERT INTO crm_commisions (GUID, ParentGUID, Rodzaj, PodRodzaj, nrwewn, Temat, Data, StartTime, `Status`)
  SELECT GUID, '{FF4736A9-94B5-492B-BF8E-6690A9D05FCE}', 12, 0, number, subject, CURRENT_DATE - INTERVAL 300 DAY,
         CURRENT_DATE - INTERVAL 300 DAY, 2 FROM general_accounts
ON DUPLICATE KEY UPDATE GUID = crm_commisions.GUID;

INSERT INTO zlec (GUID, Rodzaj, nr_zlecenia, nazwa, opis, case_GUID)
  SELECT GUID, 0, number, subject, subject, '{FF4736A9-94B5-492B-BF8E-6690A9D05FCE}' FROM general_accounts
ON DUPLICATE KEY UPDATE GUID = zlec.GUID;

INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, stan)
  SELECT GUID, 'ALL', 3, 0 FROM general_accounts
ON DUPLICATE KEY UPDATE poziom = crm_usr_links.poziom;

DROP TEMPORARY TABLE general_accounts;

CALL _Events_Sum_Subtree('{FF4736A9-94B5-492B-BF8E-6690A9D05FCE}');

-- Every weekday each brigade works on its job; on Fridays an hour of it goes to the machines. "day" counts back from yesterday.
CREATE OR REPLACE TEMPORARY TABLE reported AS
WITH work (brigade, division, account, kind, minutes, night, half, twice, every) AS (VALUES
  (1, 'W-1', 'P-101/1/1', 0, 480, 0, 0, 0, 1), (2, 'W-2', 'P-101/1/1', 0, 480, 0, 90, 0, 1), (3, 'W-2', 'P-101/1/2', 0, 360, 120, 0, 30, 1),
  (4, 'W-3', 'P-102/1/2', 4, 480, 0, 0, 0, 1), (2, 'W-2', 'O-001', 1, 60, 0, 0, 0, 5), (4, 'W-3', 'O-002', 2, 90, 0, 0, 0, 5)
)
SELECT w.*, d.seq AS nr, CURRENT_DATE - INTERVAL d.seq DAY AS day, z.GUID AS podzlecGUID,
       CONCAT('{4D000000-0000-4000-8', LPAD(w.brigade * 10 + w.kind, 3, '0'), '-', LPAD(d.seq, 12, '0'), '}') AS GUID
FROM work w JOIN seq_1_to_45 d ON WEEKDAY(CURRENT_DATE - INTERVAL d.seq DAY) < 5
  AND (w.every = 1 OR WEEKDAY(CURRENT_DATE - INTERVAL d.seq DAY) = 4) AND (d.seq <= 21 OR w.brigade = 2)
  JOIN zlec z ON z.nr_zlecenia = w.account;

INSERT INTO akord_drp_ng (GUID, konto_zlecenia, data_wykonania, zamkniety, rodzaj, GUID_division, GUID_workgroup, podzlecGUID, uGrpGUID, idnuser)
  SELECT GUID, account, day, nr > 7, kind, division, CONCAT('{41000000-0000-4000-8000-', LPAD(brigade, 12, '0'), '}'), podzlecGUID, 'ALL', 'mistrz'
  FROM reported
ON DUPLICATE KEY UPDATE GUID = akord_drp_ng.GUID;

INSERT INTO akord_drp_po (GUID, GUID_ng, GUID_pracownika, godz, GodzNocne, godz150, godz200, idnuser)
  SELECT CONCAT('{4E', SUBSTRING(r.GUID, 4, 22), LPAD(r.nr * 100 + RIGHT(p.NrEwidencyjny, 2), 12, '0'), '}'), r.GUID, p.GUID, r.minutes, r.night, r.half, r.twice, 'mistrz'
  FROM reported r JOIN Pracownicy p ON p.GUID_workgroup = CONCAT('{41000000-0000-4000-8000-', LPAD(r.brigade, 12, '0'), '}')
    AND (p.CzyObecniePracuje = 1 OR r.day <= LAST_DAY(CURRENT_DATE - INTERVAL 1 MONTH))
ON DUPLICATE KEY UPDATE GUID = akord_drp_po.GUID;

DROP TEMPORARY TABLE reported;

-- The office has settled the month before, with a minimum rate.
DELIMITER //
BEGIN NOT ATOMIC
  DECLARE v_before date DEFAULT CURRENT_DATE - INTERVAL 1 MONTH;
  IF NOT EXISTS (SELECT 1 FROM pr_agregator WHERE rok = YEAR(v_before) AND mc = MONTH(v_before)) THEN
    SET @session.CurrOsobaGUID = (SELECT GUID FROM osoby WHERE idnuser = 'admin' AND rodzaj = 1);
    START TRANSACTION;
    FOR o IN (SELECT seq FROM seq_1_to_3) DO
      CALL pr_agregator_tools('SET_STATUS', o.seq, YEAR(v_before), MONTH(v_before), '', '1', IF(o.seq = 1, '4806.00', ''), '', '');
    END FOR;
    COMMIT;
    SET @session.CurrOsobaGUID = NULL;
  END IF;
END //
DELIMITER ;
