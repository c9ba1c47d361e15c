-- Contracts, orders and sub-orders: each is an event and a row of zlec under one key, a sub-order also a header in
-- zmng.
-- The triggers of the two tables call each other. They write only where something differs, which ends the round.

DELIMITER //

-- For statements that go up or down the tree of events; v_crm_cost_orders has contracts beside orders.
CREATE OR REPLACE FUNCTION _Is_Contract(p_rodzaj int, p_podrodzaj int) RETURNS boolean DETERMINISTIC
  RETURN p_rodzaj = 0 AND p_podrodzaj = 1 //

-- Who sees a new contract or order: its author, his group, and the contractor's first representative.
CREATE OR REPLACE PROCEDURE crm_LinkZlecPersons(p_guid varchar(38), p_contractor_guid varchar(38))
BEGIN
  DECLARE v_added int;
  SET v_added = crm_Insert_crm_usr_links(p_guid, @session.CurrOsobaGUID, 0, 0),
      v_added = crm_Insert_crm_usr_links(p_guid, @session.CurrOsobaGUID, 2, 0),
      v_added = crm_Insert_crm_usr_links(p_guid, IFNULL(@session.CurrugrpGUID, 'ALL'), 3, 0);
  CALL _Event_Follow_Contractor(p_guid, p_contractor_guid, '');
END //

CREATE OR REPLACE PROCEDURE _Zlec_Make_Event(p_guid varchar(38), p_is_contract boolean, p_number varchar(64),
                                             p_subject text, p_parent_guid varchar(38),
                                             p_contractor_guid varchar(38))
BEGIN
  DECLARE v_end datetime DEFAULT CURRENT_DATE + INTERVAL 7 DAY;
  INSERT INTO crm_commisions
    SET GUID = p_guid, Rodzaj = IF(p_is_contract, 0, 12), PodRodzaj = p_is_contract, ParentGUID = p_parent_guid,
        nrwewn = p_number, Temat = LEFT(p_subject, 255), Opis = p_subject, Data = CURRENT_DATE,
        StartTime = CURRENT_DATE, EndTime = v_end, Duration = 164, DeadLine = v_end + INTERVAL 7 DAY,
        Work_StartTime = CURRENT_DATE, Work_EndTime = v_end, Work_Duration = 168;
  IF p_parent_guid <> '' THEN
    INSERT INTO crm_commision_link (Link_From, Link_To, Link_Typ) VALUES (p_guid, p_parent_guid, 1)
      ON DUPLICATE KEY UPDATE Link_Typ = 1;
  END IF;
  CALL crm_LinkZlecPersons(p_guid, p_contractor_guid);
  CALL _Events_Climb(p_guid);
END //

-- The operations of a sub-order's technology hang on an order header of its key.
CREATE OR REPLACE PROCEDURE _Zlec_Keep_Header(p_guid varchar(38))
  INSERT INTO zmng (GUID, rodzaj, nrzamw, kontrGUID, datawystaw, terminrealizacji)
    SELECT z.GUID, 73, z.nr_zlecenia, z.kontrguid, DATE(C.Data), C.DeadLine
    FROM zlec z JOIN v_crm_sub_orders C ON C.GUID = z.GUID
    WHERE z.GUID = p_guid
  ON DUPLICATE KEY UPDATE nrzamw = VALUES(nrzamw), kontrGUID = VALUES(kontrGUID) //

-- The orders from this event down belong to the nearest contract above them.
CREATE OR REPLACE PROCEDURE _Zlec_Follow_Contract(p_guid varchar(38))
  UPDATE zlec z
    JOIN (WITH RECURSIVE
            above AS (SELECT GUID, ParentGUID, _Is_Contract(Rodzaj, PodRodzaj) AS is_contract
                      FROM crm_commisions WHERE GUID = p_guid
                      UNION SELECT P.GUID, P.ParentGUID, _Is_Contract(P.Rodzaj, P.PodRodzaj)
                      FROM above JOIN crm_commisions P ON P.GUID = above.ParentGUID WHERE NOT above.is_contract),
            below AS (SELECT GUID FROM crm_commisions WHERE GUID = p_guid
                      UNION SELECT C.GUID FROM below JOIN crm_commisions C ON C.ParentGUID = below.GUID
                      WHERE NOT _Is_Contract(C.Rodzaj, C.PodRodzaj))
          SELECT GUID, (SELECT IFNULL(MAX(GUID), '') FROM above WHERE is_contract) AS contract FROM below) t
      ON t.GUID = z.GUID
  -- One of a contract is no account of general work any more.
  SET z.KontraktGUID = IF(z.Rodzaj = 1, '', t.contract),
      z.case_GUID = IF(t.contract <> '' AND z.rodzaj_kosztu <> 2, '', z.case_GUID) //

-- The nearest contract or order of which an event is a part, empty when there is none.
CREATE OR REPLACE FUNCTION crm_GetCostOrder(p_event varchar(38)) RETURNS varchar(38) READS SQL DATA
BEGIN
  DECLARE v_line text DEFAULT crm_GetAncestors(p_event);
  RETURN IFNULL((SELECT GUID FROM zlec WHERE FIND_IN_SET(GUID, v_line) AND GUID <> p_event AND deleted = 0
                 ORDER BY FIND_IN_SET(GUID, v_line) LIMIT 1), '');
END //

-- What has been done for an order; empty when nothing has.
CREATE OR REPLACE FUNCTION _Order_Done(p_guid varchar(38)) RETURNS text READS SQL DATA
  RETURN CONCAT_WS(', ',
    (SELECT CONCAT('rozliczone godziny: ', _Hours_Text(SUM(Godziny))) FROM v_pr_booked_work WHERE PodzlecGUID = p_guid
     HAVING SUM(Godziny) <> 0),
    (SELECT CONCAT('raporty brygad: ', COUNT(*)) FROM akord_drp_ng WHERE podzlecGUID = p_guid HAVING COUNT(*) > 0),
    (SELECT CONCAT('przekazy: ', COUNT(DISTINCT GUID_Ng)) FROM v_pr_moved WHERE caseguid = p_guid HAVING COUNT(*) > 0),
    (SELECT CONCAT('kolie: ', COUNT(DISTINCT p.GUID_Ng)) FROM pr_tob t JOIN pr_kolie_po p ON p.TobGUID = t.GUID
     WHERE t.Case_GUID = p_guid HAVING COUNT(*) > 0),
    (SELECT CONCAT('spedycje: ', COUNT(*)) FROM v_crm_shipments
     WHERE case_guid = p_guid AND template_osoba = '' AND deleted = 0 HAVING COUNT(*) > 0),
    (SELECT CONCAT('dokumenty magazynowe i handlowe: ', COUNT(*)) FROM opng
     WHERE zlecenieGUID = p_guid AND deleted = 0 AND Tymczasowa = 0 HAVING COUNT(*) > 0),
    -- what is made from them names it, too
    (SELECT CONCAT('zamówienia: ', COUNT(*)) FROM zmng WHERE ZlecenieGUID = p_guid AND deleted = 0 AND `status` <> 4
     HAVING COUNT(*) > 0)) //

-- What is only planned for it, and goes with it.
CREATE OR REPLACE FUNCTION _Order_Planned(p_guid varchar(38)) RETURNS text READS SQL DATA
  RETURN CONCAT_WS(', ',
    (SELECT CONCAT('rysunki: ', COUNT(*)) FROM pr_tob WHERE Case_GUID = p_guid AND Def_Obj = 1 HAVING COUNT(*) > 0),
    (SELECT CONCAT('godziny technologiczne: ', _Hours_Text(SUM(Godziny))) FROM v_pr_labour WHERE PodzlecGUID = p_guid
     HAVING SUM(Godziny) <> 0),
    (SELECT CONCAT('karty pracy: ', COUNT(*)) FROM v_pr_work_cards
     WHERE case_guid = p_guid AND deleted = 0 HAVING COUNT(*) > 0),
    (SELECT CONCAT('karty rozliczeń: ', COUNT(*)) FROM pr_krng WHERE PodZlecGUID = p_guid HAVING COUNT(*) > 0)) //

-- Whatever was done would belong to nobody.
CREATE OR REPLACE PROCEDURE _Order_Check_Delete(p_guid varchar(38), p_number varchar(64))
BEGIN
  DECLARE v_done text DEFAULT _Order_Done(p_guid);
  IF v_done <> '' THEN
    CALL _Raise(CONCAT('Zlecenia "', p_number, '" nie można usunąć, bo już je realizowano (', v_done, ').'));
  END IF;
END //

-- What is below a deleted contract or order would count nowhere.
CREATE OR REPLACE PROCEDURE _Order_Check_Tree(p_guid varchar(38), p_parent varchar(38), p_deleted boolean)
BEGIN
  DECLARE v_other varchar(64);
  IF p_deleted THEN
    SELECT MIN(z.nr_zlecenia) INTO v_other FROM crm_commisions C JOIN zlec z ON z.GUID = C.GUID AND z.deleted = 0
      WHERE C.ParentGUID = p_guid LOCK IN SHARE MODE;
    IF v_other IS NOT NULL THEN
      CALL _Raise(CONCAT('Tej pozycji podlega zlecenie "', v_other, '". Najpierw usuń je albo przenieś.'));
    END IF;
  ELSE
    SELECT MIN(nr_zlecenia) INTO v_other FROM zlec WHERE GUID = p_parent AND deleted = 1 LOCK IN SHARE MODE;
    IF v_other IS NOT NULL THEN
      CALL _Raise(CONCAT('Ta pozycja podlega usuniętej pozycji "', v_other, '". Najpierw przywróć tamtą.'));
    END IF;
  END IF;
END //

-- An event has become a contract or an order, or has ceased to be one.
CREATE OR REPLACE PROCEDURE _Zlec_Follow_Kind(p_guid varchar(38), p_is_contract boolean, p_is_order boolean,
                                              p_number varchar(64), p_subject varchar(255), p_deleted boolean)
  IF p_is_contract OR p_is_order THEN
    INSERT INTO zlec (GUID, Rodzaj, nr_zlecenia, opis, uwagi, deleted)
      VALUES (p_guid, p_is_contract, p_number, p_subject, IF(p_is_contract, p_subject, NULL), p_deleted)
      ON DUPLICATE KEY UPDATE Rodzaj = p_is_contract, nr_zlecenia = p_number, deleted = p_deleted,
                              opis = IF(p_is_contract, opis, p_subject), uwagi = IF(p_is_contract, p_subject, uwagi);
    CALL _Zlec_Keep_Header(p_guid);
  ELSE
    CALL _Order_Check_Delete(p_guid, p_number);
    UPDATE zlec SET deleted = 1 WHERE GUID = p_guid;
  END IF //

-- A contract or an order is called by the same number and subject everywhere. Its name is its subject, until somebody
-- gives it another.
CREATE OR REPLACE PROCEDURE _Zlec_Follow_Event(p_guid varchar(38), p_is_contract boolean, p_number varchar(64),
                                               p_subject varchar(255),
                                               p_former_subject varchar(255))
  IF EXISTS (SELECT 1 FROM zlec WHERE GUID = p_guid
             AND (nr_zlecenia <> BINARY p_number
                  OR LEFT(IF(p_is_contract, IFNULL(uwagi, ''), opis), 255) <> BINARY p_subject)) THEN
    IF p_number <> ''
      AND EXISTS (SELECT 1 FROM zlec z JOIN zlec own ON own.GUID = p_guid AND own.nr_zlecenia <> p_number
                  WHERE z.nr_zlecenia = p_number AND z.GUID <> p_guid) THEN
      CALL _Raise(CONCAT('Numer zlecenia "', p_number, '" już istnieje w bazie!'));
    END IF;
    UPDATE zlec
      SET nr_zlecenia = p_number, opis = IF(p_is_contract, opis, p_subject),
          uwagi = IF(p_is_contract, p_subject, uwagi),
          nazwa = IF(nazwa IN ('', p_former_subject), p_subject, nazwa)
      WHERE GUID = p_guid;
  END IF //

-- The event of an order or an offer has another contractor's person on the client's side now, and the former one's no
-- more.
CREATE OR REPLACE PROCEDURE _Event_Follow_Contractor(p_guid varchar(38), p_contractor varchar(38), p_former varchar(38))
BEGIN
  DELETE l FROM crm_usr_links l LEFT JOIN osoby o ON o.GUID = l.osoba
    WHERE l.commisionGUID = p_guid AND l.poziom = 4 AND p_former <> '' AND p_former IN (l.KontrGUID, o.kontrGUID);
  IF NOT EXISTS (SELECT 1 FROM crm_usr_links WHERE commisionGUID = p_guid AND poziom = 4 AND KontrGUID = p_contractor)
    THEN
    DO crm_Insert_crm_usr_links(p_guid, (SELECT GUID FROM osoby
                                         WHERE kontrGUID = p_contractor AND kontrGUID <> '' AND deleted = 0
                                           AND nieaktywny = 0
                                         ORDER BY priorytet DESC, idn LIMIT 1), 4, 0);
  END IF;
END //

-- What a stage stands for isn't ordered any more. Its whole goes on as it was.
CREATE OR REPLACE PROCEDURE _Stage_Given_Up(p_guid varchar(38))
BEGIN
  UPDATE crm_commisions SET no_participate_in_calc_parent = 1 WHERE GUID = p_guid;
  CALL _Event_Set_Status(p_guid, 8, IFNULL(@session.CurrOsobaGUID, ''));
END //

-- An order is given up as a whole, and so is what stands for its positions.
CREATE OR REPLACE PROCEDURE _Stages_Given_Up(p_order varchar(38))
  FOR s IN (SELECT C.GUID FROM zmpo Z STRAIGHT_JOIN crm_commisions C ON C.GUID = Z.GUID
            WHERE Z.idnNG = p_order AND Z.rodzaj <> 73 AND C.`Status` NOT IN (3, 4, 8, 11)) DO
    CALL _Stage_Given_Up(s.GUID);
  END FOR //

-- An offer is open, realised (2) or given up (4) both among the orders and as an event.
CREATE OR REPLACE FUNCTION _Offer_Ended(p_event_status int) RETURNS int DETERMINISTIC NO SQL
  RETURN CASE WHEN p_event_status = 8 THEN 4 WHEN p_event_status IN (3, 4, 11) THEN 2 ELSE 0 END //

CREATE OR REPLACE PROCEDURE _Offer_Follow_Event(p_guid varchar(38), p_status int)
  IF EXISTS (SELECT 1 FROM zmng WHERE GUID = p_guid AND rodzaj = 87 AND `status` & 6 <> _Offer_Ended(p_status)) THEN
    UPDATE zmng SET `status` = _Offer_Ended(p_status) WHERE GUID = p_guid;
  END IF //

CREATE OR REPLACE PROCEDURE _Event_Follow_Offer(p_guid varchar(38), p_status int)
  IF EXISTS (SELECT 1 FROM crm_commisions WHERE GUID = p_guid AND _Offer_Ended(`Status`) <> p_status & 6) THEN
    IF p_status = 4 THEN
      CALL _Stages_Given_Up(p_guid);
    END IF;
    CALL _Event_Set_Status(p_guid, CASE p_status WHEN 4 THEN 8 WHEN 2 THEN 3 ELSE 1 END,
                           IFNULL(@session.CurrOsobaGUID, ''));
  END IF //

CREATE OR REPLACE TRIGGER zmng_of_event BEFORE INSERT ON zmng FOR EACH ROW
  IF NEW.rodzaj = 87 THEN
    SET NEW.`status` = NEW.`status`
      | IFNULL((SELECT _Offer_Ended(`Status`) FROM crm_commisions WHERE GUID = NEW.GUID), 0);
  END IF //

CREATE OR REPLACE TRIGGER zmng_event_sync AFTER UPDATE ON zmng FOR EACH ROW
BEGIN
  IF NEW.kontrGUID <> OLD.kontrGUID AND EXISTS (SELECT 1 FROM crm_commisions WHERE GUID = NEW.GUID AND Rodzaj <> 12)
    THEN
    CALL _Event_Follow_Contractor(NEW.GUID, NEW.kontrGUID, OLD.kontrGUID);
  END IF;
  -- Its event may be what is being written, with which its stages can't be.
  IF NEW.rodzaj = 87 AND NEW.`status` & 6 <> OLD.`status` & 6 THEN
    CALL _Event_Follow_Offer(NEW.GUID, NEW.`status`);
  ELSEIF NEW.deleted > OLD.deleted OR NEW.`status` = 4 AND OLD.`status` <> 4 THEN
    CALL _Stages_Given_Up(NEW.GUID);
  END IF;
END //

-- A stage that stands for a position of an order says what that says, until somebody changes the stage.
CREATE OR REPLACE PROCEDURE _Stage_Follow_Position(p_guid varchar(38), p_name varchar(255), p_former_name varchar(255),
                                                   p_remarks text, p_former_remarks text,
                                                   p_amount decimal(18, 4), p_former_amount decimal(18, 4),
                                                   p_due datetime)
BEGIN
  UPDATE crm_commisions
    SET Temat = IF(Temat = p_former_name, p_name, Temat),
        Opis = IF(IFNULL(NULLIF(Opis, '.'), '') = p_former_remarks, p_remarks, Opis),
        Kwota = IF(Kwota = p_former_amount, p_amount, Kwota),
        StartTime = StartTime + INTERVAL IFNULL(TIMESTAMPDIFF(SECOND, EndTime, p_due), 0) SECOND,
        EndTime = IFNULL(p_due, EndTime)
    WHERE GUID = p_guid;
  IF p_due IS NOT NULL THEN
    CALL _Events_Climb(p_guid);
  END IF;
END //

CREATE OR REPLACE TRIGGER zmpo_stage_sync AFTER UPDATE ON zmpo FOR EACH ROW
  IF NEW.rodzaj <> 73
    AND NOT ((NEW.towrnazwa, NEW.WartnetWal) = (OLD.towrnazwa, OLD.WartnetWal) AND NEW.uwagi <=> OLD.uwagi
             AND NEW.terminrealizacji <=> OLD.terminrealizacji)
    AND EXISTS (SELECT 1 FROM crm_commisions WHERE GUID = NEW.GUID) THEN
    CALL _Stage_Follow_Position(NEW.GUID, LEFT(NEW.towrnazwa, 255), LEFT(OLD.towrnazwa, 255), IFNULL(NEW.uwagi, ''),
                                IFNULL(OLD.uwagi, ''), NEW.WartnetWal, OLD.WartnetWal,
                                IF(NEW.terminrealizacji <=> OLD.terminrealizacji, NULL, NEW.terminrealizacji));
  END IF //

-- Nobody waits any more for what has been taken off the order.
CREATE OR REPLACE TRIGGER zmpo_stage_gone AFTER DELETE ON zmpo FOR EACH ROW
  IF OLD.rodzaj <> 73 AND EXISTS (SELECT 1 FROM crm_commisions WHERE GUID = OLD.GUID AND `Status` NOT IN (3, 4, 8, 11))
    THEN
    CALL _Stage_Given_Up(OLD.GUID);
  END IF //

CREATE OR REPLACE TRIGGER zlec_event_sync AFTER INSERT ON zlec FOR EACH ROW
  IF EXISTS (SELECT 1 FROM crm_commisions WHERE GUID = NEW.GUID) THEN
    CALL _Zlec_Keep_Header(NEW.GUID);
  ELSE
    CALL _Zlec_Make_Event(NEW.GUID, NEW.Rodzaj = 1, NEW.nr_zlecenia,
                          IF(NEW.Rodzaj = 1, IFNULL(NEW.uwagi, ''), NEW.opis),
                          IF(NEW.KontraktGUID = '', NEW.case_GUID, NEW.KontraktGUID), NEW.kontrguid);
  END IF //

CREATE OR REPLACE TRIGGER zlec_after_update AFTER UPDATE ON zlec FOR EACH ROW
BEGIN
  DECLARE v_before text DEFAULT IF(OLD.Rodzaj = 1, IFNULL(OLD.uwagi, ''), OLD.opis);
  DECLARE v_subject text DEFAULT IF(NEW.Rodzaj = 1, IFNULL(NEW.uwagi, ''), NEW.opis);
  DECLARE v_renumbered boolean DEFAULT NEW.nr_zlecenia <> BINARY OLD.nr_zlecenia;
  IF (v_renumbered OR v_subject <> BINARY v_before) AND EXISTS (
       SELECT 1 FROM crm_commisions
       WHERE GUID = NEW.GUID AND (nrwewn <> BINARY NEW.nr_zlecenia OR Temat <> BINARY LEFT(v_subject, 255))) THEN
    -- A description that says more than the subject stays.
    UPDATE crm_commisions
      SET nrwewn = NEW.nr_zlecenia, Temat = LEFT(v_subject, 255), Opis = IF(Opis = v_before, v_subject, Opis)
      WHERE GUID = NEW.GUID;
  END IF;
  IF v_renumbered OR NEW.kontrguid <> OLD.kontrguid THEN
    CALL _Zlec_Keep_Header(NEW.GUID);
  END IF;
  IF NEW.kontrguid <> OLD.kontrguid THEN
    CALL _Event_Follow_Contractor(NEW.GUID, NEW.kontrguid, OLD.kontrguid);
  END IF;
  IF NEW.stawka_godz <> OLD.stawka_godz THEN
    CALL _Event_Money_Changed(NEW.GUID);
  END IF;
END //

CREATE OR REPLACE TRIGGER crm_commisions_zlec_sync AFTER UPDATE ON crm_commisions FOR EACH ROW
BEGIN
  DECLARE v_other_kind boolean DEFAULT (NEW.Rodzaj, NEW.PodRodzaj) <> (OLD.Rodzaj, OLD.PodRodzaj);
  DECLARE v_is_contract boolean DEFAULT _Is_Contract(NEW.Rodzaj, NEW.PodRodzaj);
  IF NEW.template_osoba = '' THEN
    IF v_other_kind THEN
      CALL _Zlec_Follow_Kind(NEW.GUID, v_is_contract, NEW.Rodzaj = 12, NEW.nrwewn, NEW.Temat, NEW.deleted);
    ELSEIF NEW.deleted <> OLD.deleted AND (v_is_contract OR NEW.Rodzaj = 12) THEN
      CALL _Order_Check_Tree(NEW.GUID, NEW.ParentGUID, NEW.deleted);
      IF NEW.deleted = 1 THEN
        CALL _Order_Check_Delete(NEW.GUID, NEW.nrwewn);
      END IF;
      UPDATE zlec SET deleted = NEW.deleted WHERE GUID = NEW.GUID;
    END IF;
    IF NOT v_other_kind AND (v_is_contract OR NEW.Rodzaj = 12)
      AND (BINARY NEW.nrwewn, BINARY NEW.Temat) <> (BINARY OLD.nrwewn, BINARY OLD.Temat) THEN
      CALL _Zlec_Follow_Event(NEW.GUID, v_is_contract, NEW.nrwewn, NEW.Temat, OLD.Temat);
    END IF;
    IF v_other_kind OR NEW.ParentGUID <> OLD.ParentGUID THEN
      CALL _Zlec_Follow_Contract(NEW.GUID);
      CALL _Event_Money_Moved(NEW.GUID);
    END IF;
    IF (NEW.Rodzaj, NEW.PodRodzaj) = (11, 1) AND _Offer_Ended(NEW.`Status`) <> _Offer_Ended(OLD.`Status`) THEN
      CALL _Offer_Follow_Event(NEW.GUID, NEW.`Status`);
    END IF;
  END IF;
END //

-- An event and all the live ones below it, for the page of the case.
CREATE OR REPLACE PROCEDURE crm_PrepareCaseRecords(p_case_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE temp_cases_main (GUID char(38) NOT NULL PRIMARY KEY, ParentGUID char(38) NOT NULL);
  INSERT INTO temp_cases_main
    WITH RECURSIVE tree AS (
      SELECT GUID, ParentGUID FROM crm_commisions WHERE GUID = p_case_guid AND template_osoba = '' AND deleted = 0
      UNION SELECT C.GUID, C.ParentGUID FROM tree JOIN crm_commisions C ON C.ParentGUID = tree.GUID
      WHERE C.template_osoba = '' AND C.deleted = 0)
    SELECT GUID, ParentGUID FROM tree;
END //

-- What windows of production say of the order or sub-order that they work on.
CREATE OR REPLACE PROCEDURE crm_GetInfoAboutZlec(p_guid varchar(38))
  SELECT C.GUID, C.nrwewn AS Nrwewn, C.Temat,
         CONCAT(IF(C.PodRodzaj = 1, 'Podzlecenie ', 'Zlecenie '), C.nrwewn, ' - ', C.Temat) AS Label,
         IFNULL(CONCAT('Zlecenie: ', Z.nrwewn, ' - ', Z.Temat), '') AS Zlecenie,
         IFNULL(CONCAT('Kontrakt: ', K.nrwewn, ' - ', K.Temat), '') AS Kontrakt
  FROM v_crm_orders C
    LEFT JOIN v_crm_orders Z ON Z.GUID = IF(C.PodRodzaj = 1, C.ParentGUID, C.GUID)
    LEFT JOIN zlec own ON own.GUID = C.GUID
    LEFT JOIN crm_commisions K ON K.GUID = own.KontraktGUID
  WHERE C.GUID = p_guid AND C.template_osoba = '' //

DELIMITER ;
