-- Hours of the shop floor as the outside ERP Xpertis has registered them. An import replaces its registers here (the
-- tables Q...), brings the copies of the registrations (in_rejestracje) up to date, and writes those that it can lay to
-- a worker and a work-execution card beside that card (pr_krwork). The foreman sees them there; what he has booked
-- stays the only source of hours.
--
-- The caller reads everything before he begins, and makes "Prepare.Import", the new rows and "Update.xpr" one
-- transaction.

DELIMITER //

CREATE OR REPLACE PROCEDURE xpertis2erp(p_action varchar(100), p2 varchar(255), p3 varchar(255), p4 varchar(255),
                                        p5 varchar(255),
                                        p_options varchar(255))
  CASE p_action
  WHEN 'Start.Import' THEN
    SELECT taken = 0 AS Err,
           IF(taken, '', 'Inne stanowisko importuje właśnie godziny z Xpertis. Spróbuj za chwilę.') AS Msg
    FROM (SELECT _Xpertis_Take_Turn('import') AS taken) turn;
  WHEN 'Prepare.Import' THEN
    CALL _Require_Transaction();
    CALL _Xpertis_Check_Turn('import');
    DELETE FROM QREJH;
    DELETE FROM QWYDZ;
    DELETE FROM QUD_SKL;
    DELETE FROM QP;
    DELETE FROM QOSOBA;
    DELETE FROM QZL;
    DELETE FROM QUSERS;
    DELETE FROM QH;
    DELETE FROM QRCP;
  WHEN 'Update.xpr' THEN CALL _Xpertis_Take_Registrations(p_options);
  WHEN 'Update.TESMAR' THEN CALL _Xpertis_Write_Work();
  WHEN 'End.Import' THEN DO RELEASE_LOCK(_Xpertis_Lock('import'));
  ELSE CALL _Raise_Unknown_Action('xpertis2erp', p_action);
  END CASE //

-- A registration that has changed is written beside its card anew. Assignments follow each other: the first one still
-- sees the old values. One of the days that were read, as many as p_days, which is not among them has been deleted in
-- Xpertis; where none was read at all, something is wrong there.
CREATE OR REPLACE PROCEDURE _Xpertis_Take_Registrations(p_days varchar(255))
BEGIN
  CALL _Require_Transaction();
  IF EXISTS (SELECT 1 FROM QREJH) THEN
    DELETE r, w FROM in_rejestracje r LEFT JOIN QREJH q ON q.REFERENCE = r.REFERENCE
        LEFT JOIN pr_krwork w ON w.RCP = r.REFERENCE
      WHERE q.REFERENCE IS NULL AND r.`DATA` > CURRENT_DATE - INTERVAL NULLIF(p_days, '') DAY;
  END IF;
  INSERT INTO in_rejestracje (REFERENCE, `DATA`, dt1, dt2, PracGUID, NrEwid, podzlecGUID, divGUID, kiosk, KRZ, rodzaj,
                              RCPAt, AUTO,
                              wSec)
    SELECT r.REFERENCE, r.`DATA`, r.CZAS_OD, r.CZAS_DO, IFNULL(w.GUID, ''), IFNULL(p.NR_EWID, ''), IFNULL(C.GUID, ''),
           IFNULL(d.GUID, ''), IFNULL(u.NAZWA, ''), TRIM(r.KARTA), r.RODZAJ, r.ZAPISANO, r.AUTOMAT,
           IFNULL(TIMESTAMPDIFF(SECOND, r.CZAS_OD, r.CZAS_DO), 0)
    FROM QREJH r
      LEFT JOIN QP p ON p.REFERENCE = r.P
      LEFT JOIN (SELECT NrEwidencyjny, MIN(GUID) AS GUID FROM Pracownicy WHERE NrEwidencyjny <> ''
                 GROUP BY NrEwidencyjny
                 HAVING COUNT(*) = 1) w ON w.NrEwidencyjny = p.NR_EWID
      LEFT JOIN QZL z ON z.REFERENCE = r.ZL
      LEFT JOIN (SELECT nrwewn, MIN(GUID) AS GUID FROM v_pr_orders WHERE IsSub GROUP BY nrwewn) C ON C.nrwewn = z.NUMER
      LEFT JOIN QUD_SKL s ON s.REFERENCE = r.QWYDZIAL
      LEFT JOIN (SELECT Symbol, MIN(GUID) AS GUID FROM erp_division_schema WHERE Symbol <> ''
                 GROUP BY Symbol) d ON d.Symbol = s.SYMBOL
      LEFT JOIN QUSERS u ON u.REFERENCE = r.KIOSK
  ON DUPLICATE KEY UPDATE
    przeniesiony = in_rejestracje.przeniesiony AND
      (in_rejestracje.dt1, in_rejestracje.dt2, in_rejestracje.RCPAt) <=> (VALUES(dt1), VALUES(dt2), VALUES(RCPAt)) AND
      (in_rejestracje.PracGUID, in_rejestracje.podzlecGUID, in_rejestracje.divGUID, in_rejestracje.KRZ,
       in_rejestracje.rodzaj,
       in_rejestracje.AUTO) = (VALUES(PracGUID), VALUES(podzlecGUID), VALUES(divGUID), VALUES(KRZ), VALUES(rodzaj),
                               VALUES(AUTO)),
    `DATA` = VALUES(`DATA`), dt1 = VALUES(dt1), dt2 = VALUES(dt2), PracGUID = VALUES(PracGUID), NrEwid = VALUES(NrEwid),
    podzlecGUID = VALUES(podzlecGUID), divGUID = VALUES(divGUID), kiosk = VALUES(kiosk), KRZ = VALUES(KRZ), rodzaj =
      VALUES(rodzaj),
    RCPAt = VALUES(RCPAt), AUTO = VALUES(AUTO), wSec = VALUES(wSec);
END //

-- What cannot be laid to anybody or anything yet is tried again by the next import.
CREATE OR REPLACE PROCEDURE _Xpertis_Write_Work()
BEGIN
  CALL _Require_Transaction();
  DELETE w FROM in_rejestracje r JOIN pr_krwork w ON w.RCP = r.REFERENCE WHERE r.przeniesiony = 0;
  INSERT INTO pr_krwork (GUID, kngGUID, KRZ, PracGUID, NrEwidencyjny, dt1, dt2, wSec, wMin, wHour, wTime, AreaGUID, RCP,
                         RCPAt, AUTO,
                         wSecCP, wMinCP, wTimeCP, wSecN50, wMinN50, wTimeN50, wSecN100, wMinN100, wTimeN100, wSecNOC,
                         wMinNOC, wTimeNOC,
                         wSecWOL, wMinWOL, wTimeWOL)
    SELECT _New_GUID(), r.kngGUID, K.NrWewn, r.PracGUID, r.NrEwid, r.dt1, r.dt2, r.wSec, r.wSec DIV 60,
           r.wSec DIV 3600, r.wSec / 3600, K.AreaGUID, r.REFERENCE, r.RCPAt, r.AUTO, CP, CP DIV 60, CP / 3600, N50,
           N50 DIV 60, N50 / 3600,
           N100, N100 DIV 60, N100 / 3600, NOC, NOC DIV 60, NOC / 3600, WOL, WOL DIV 60, WOL / 3600
    FROM (SELECT *, IF(rodzaj = 'CP', wSec, 0) AS CP, IF(rodzaj = 'N50', wSec, 0) AS N50,
                 IF(rodzaj = 'N100', wSec, 0) AS N100,
                 IF(rodzaj = 'NOC', wSec, 0) AS NOC, IF(rodzaj = 'WOL', wSec, 0) AS WOL
          FROM v_xpertis_do_przeniesienia WHERE powod = '') r
      JOIN pr_krng K ON K.GUID = r.kngGUID;
  UPDATE in_rejestracje r JOIN pr_krwork w ON w.RCP = r.REFERENCE SET r.przeniesiony = 1 WHERE r.przeniesiony = 0;
END //

DELIMITER ;
