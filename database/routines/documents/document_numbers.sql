-- Numbers of documents and orders. Whoever wants one draws it here.

DELIMITER //

-- A tag is "%" and a letter, repeated to its width. The mask may begin with a label for people: "[FV]%NNNN".
CREATE OR REPLACE FUNCTION _Number_Text(p_mask varchar(64), p_number int, p_warehouse int, p_year int, p_month int,
                                        p_symbol varchar(64),
                                        p_proof varchar(64), p_register varchar(64), p_target int,
                                        p_target_symbol varchar(64), p_user varchar(64))
  RETURNS varchar(100) DETERMINISTIC NO SQL
BEGIN
  DECLARE v_text, v_tag, v_value varchar(100) DEFAULT '';
  DECLARE v_width int;
  SET p_mask = REGEXP_REPLACE(p_mask, '^\\[[^\\]]*\\]', '');
  LOOP
    SET v_tag = REGEXP_SUBSTR(p_mask, '(?-i)%([NDMYAWOVGFU])\\1*'), v_width = CHAR_LENGTH(v_tag) - 1;
    IF v_tag = '' THEN
      RETURN CONCAT(v_text, p_mask);
    END IF;
    SET v_value = CASE SUBSTRING(v_tag, 2, 1) WHEN 'N' THEN p_number WHEN 'M' THEN p_warehouse WHEN 'W' THEN p_month
                                              WHEN 'G' THEN NULLIF(p_target, 0) WHEN 'D' THEN 0 END;
    SET v_text = CONCAT(v_text, LEFT(p_mask, LOCATE(v_tag, p_mask) - 1),
          CASE SUBSTRING(v_tag, 2, 1) WHEN 'Y' THEN RIGHT(p_year, v_width) WHEN 'A' THEN p_symbol WHEN 'O' THEN p_proof
            WHEN 'V' THEN p_register
                                      WHEN 'F' THEN p_target_symbol WHEN 'U' THEN p_user
                                      ELSE IFNULL(LPAD(v_value, GREATEST(v_width, CHAR_LENGTH(v_value)), '0'), '') END),
        p_mask = SUBSTRING(p_mask, LOCATE(v_tag, p_mask) + v_width + 1);
  END LOOP;
END //

-- A counter begins anew with the year when all kinds that it numbers show the year; else it goes on, as 0.
CREATE OR REPLACE FUNCTION _Counter_Year(p_series int, p_internal boolean, p_year int) RETURNS int READS SQL DATA
  RETURN IF(EXISTS (SELECT 1 FROM operdoc WHERE rodzaj_op_numeracji = p_series
                    AND IF(p_internal, mask_wewn, IF(numdok_automat, mask, '')) <> ''
                      AND NOT LOCATE('%Y', IF(p_internal, mask_wewn, mask))), 0, p_year) //

-- The counter that numbers a kind: that of its series, for a group of warehouses, a cash desk or the whole company.
CREATE OR REPLACE PROCEDURE _Number_Counter(p_kind int, p_warehouse int, p_internal boolean, INOUT p_year int,
                                            OUT p_series int, OUT p_scope int)
  SELECT s.rodzaj, IF(IF(p_internal, s.wspolna_wewn, s.wspolna), 1, IF(s.grupa = 6, p_warehouse,
           IFNULL((SELECT grupa FROM Magazyny WHERE IdnMagazynu = p_warehouse), p_warehouse))),
         _Counter_Year(s.rodzaj, p_internal, p_year)
    INTO p_series, p_scope, p_year FROM operdoc k JOIN operdoc s ON s.rodzaj = k.rodzaj_op_numeracji
      WHERE k.rodzaj = p_kind //

-- The next one of the kind's series. Those who wait for a new counter queue at a row that nobody else locks, the first
-- type of the kind: two who have read the kind itself in their save could not both go on. Looking for the counter locks
-- nothing, as a condition of IF would. One that no longer begins anew goes on behind those of all years.
CREATE OR REPLACE PROCEDURE _Number_Draw(p_kind int, p_warehouse int, p_internal boolean, p_year int, OUT p_number int)
BEGIN
  DECLARE v_series, v_scope, v_locked, v_found, v_last int;
  CALL _Number_Counter(p_kind, p_warehouse, p_internal, p_year, v_series, v_scope);
  IF p_internal THEN
    SELECT IFNULL(SUM(Rok = p_year), 0), IF(p_year = 0, IFNULL(MAX(Nr), 0), 0) INTO v_found, v_last FROM numwewn
      WHERE Rodzaj = v_series AND Magazyn = v_scope;
  ELSE
    SELECT IFNULL(SUM(Rok = p_year), 0), IF(p_year = 0, IFNULL(MAX(Nr), 0), 0) INTO v_found, v_last FROM numdok
      WHERE Rodzaj = v_series AND Magazyn = v_scope;
  END IF;
  IF NOT v_found THEN
    SELECT 1 INTO v_locked FROM operdoc_typy WHERE rodzaj = v_series AND typ = 0 FOR UPDATE;
  END IF;
  IF p_internal THEN
    INSERT INTO numwewn (Rodzaj, Magazyn, Rok, Nr) VALUES (v_series, v_scope, p_year, LAST_INSERT_ID(v_last + 1))
      ON DUPLICATE KEY UPDATE Nr = LAST_INSERT_ID(Nr + 1);
  ELSE
    INSERT INTO numdok (Rodzaj, Magazyn, Rok, Nr) VALUES (v_series, v_scope, p_year, LAST_INSERT_ID(v_last + 1))
      ON DUPLICATE KEY UPDATE Nr = LAST_INSERT_ID(Nr + 1);
  END IF;
  SET p_number = LAST_INSERT_ID();
END //

-- The column in which the company itself numbers documents of a kind. Suppliers and banks bring their own numbers, but
-- what was wrong with a delivery is the company's own paper.
CREATE OR REPLACE FUNCTION _Number_Column(p_kind int) RETURNS varchar(10) READS SQL DATA
  RETURN (SELECT CASE WHEN rodzaj = 64 THEN 'nrdokfin' WHEN grupa IN (1, 4, 9) THEN '' WHEN grupa = 2 THEN 'nrdokmag'
                      WHEN grupa = 6 THEN 'nrdokkas' WHEN grupa = 7 THEN 'nrzamw' ELSE 'nrdokfin' END
          FROM operdoc WHERE rodzaj = p_kind) //

-- The kind whose series gives a document its "nrdokmag"; below 0 none. An invoice that moves the goods itself is its
-- own delivery note.
CREATE OR REPLACE FUNCTION _Warehouse_Series(p_kind int) RETURNS int DETERMINISTIC READS SQL DATA
  RETURN (SELECT IF(grupa = 2 AND LinkedKind < 0, rodzaj, LinkedKind) FROM operdoc WHERE rodzaj = p_kind) //

-- Which year's series numbers a document. What others have issued is numbered when it comes, and a move of goods on the
-- day when they move.
CREATE OR REPLACE FUNCTION _Number_Day(p_group int, p_issued date, p_came date) RETURNS date DETERMINISTIC NO SQL
  RETURN IF(p_group IN (1, 4), p_came, p_issued) //

-- Another document, or another order, has the number in the series of that kind. What the program numbers has one for
-- good; where people write them, they may begin anew each year.
CREATE OR REPLACE FUNCTION _Number_Is_Taken(p_guid varchar(38), p_column varchar(10), p_number varchar(64), p_kind int,
                                            p_year int) RETURNS boolean
  READS SQL DATA
BEGIN
  DECLARE v_series, v_year int;
  DECLARE v_taken boolean DEFAULT FALSE;
  SELECT rodzaj_op_numeracji, IF(IF(p_column = 'nrwewn', mask_wewn, IF(numdok_automat, mask, '')) = '', p_year, NULL)
    INTO v_series, v_year FROM operdoc WHERE rodzaj = p_kind;
  CASE p_column
    WHEN 'nrdokmag' THEN
      SELECT EXISTS (SELECT 1 FROM opng n JOIN operdoc s ON s.rodzaj = _Warehouse_Series(n.rodzaj)
                     WHERE n.nrdokmag = p_number AND n.GUID <> p_guid AND n.deleted = 0 AND n.FVRUdoWZ = 0
                       AND s.rodzaj_op_numeracji = v_series
                       AND YEAR(n.datawplywu) = IFNULL(v_year, YEAR(n.datawplywu))) INTO v_taken;
    WHEN 'nrdokfin' THEN
      SELECT EXISTS (SELECT 1 FROM opng n JOIN operdoc s ON s.rodzaj = n.rodzaj
                     WHERE n.nrdokfin = p_number AND n.GUID <> p_guid AND n.deleted = 0
                       AND s.rodzaj_op_numeracji = v_series
                       AND YEAR(n.datawystaw) = IFNULL(v_year, YEAR(n.datawystaw))
                       AND _Number_Column(n.rodzaj) = 'nrdokfin') INTO v_taken;
    WHEN 'nrwewn' THEN
      SELECT EXISTS (SELECT 1 FROM opng n JOIN operdoc s ON s.rodzaj = n.rodzaj
                     WHERE n.nrwewn = p_number AND n.GUID <> p_guid AND n.deleted = 0
                       AND s.rodzaj_op_numeracji = v_series
                       AND (v_year IS NULL OR YEAR(_Number_Day(s.grupa, n.datawystaw, n.datawplywu)) = v_year))
        INTO v_taken;
    WHEN 'nrzamw' THEN
      SELECT EXISTS (SELECT 1 FROM zmng n JOIN operdoc s ON s.rodzaj = n.rodzaj
                     WHERE n.nrzamw = p_number AND n.GUID <> p_guid AND n.deleted = 0
                       AND s.rodzaj_op_numeracji = v_series) INTO v_taken;
    ELSE SET v_taken = FALSE;
  END CASE;
  RETURN v_taken;
END //

-- The warehouse of a cash document is its desk. p_back: a number that was drawn before the save, and is not needed
-- after all. It can go back while it is the last.
-- Workstations: call
CREATE OR REPLACE PROCEDURE AutoNum_GetNumberText_OperDoc(p1 varchar(255), OUT p_number int, OUT p_text varchar(100),
                                                          p_back varchar(255),
                                                          p_column varchar(30), p_rodzaj int, p7 int, p_zmagazynu int,
                                                          p_domagazynu int,
                                                          p_date varchar(30), p_rodzaj_dowodu varchar(50), p_rv_id int,
                                                          p_ugrp_guid varchar(38))
BEGIN
  DECLARE v_warehouse, v_series, v_scope, v_year, v_group int;
  DECLARE v_mask varchar(64);
  DECLARE v_day date DEFAULT IFNULL(NULLIF(p_date, ''), CURRENT_DATE);
  SELECT IF(p_column = 'nrwewn', mask_wewn, IF(numdok_automat, mask, '')), grupa,
         CASE WHEN StockDir = 0 THEN p_domagazynu WHEN StockDir IN (1, 2, 3) OR grupa = 6 THEN p_zmagazynu ELSE 0 END
    INTO v_mask, v_group, v_warehouse FROM operdoc WHERE rodzaj = p_rodzaj;
  SET p_number = 0, p_text = '', v_warehouse = IF(v_warehouse = 0, 1, v_warehouse), v_year = YEAR(v_day);
  IF p_rodzaj = 3 AND p_domagazynu <> 0 AND _Company_Number('E_Sprzedaz', 'Gdy_korekta_to_maska_nrdok_M_domagazynu', 1)
    THEN
    SET v_warehouse = p_domagazynu;
  END IF;
  IF v_mask <> '' THEN
    IF p_back = '' THEN
      CALL _Number_Draw(p_rodzaj, v_warehouse, p_column = 'nrwewn', v_year, p_number);
    ELSE
      CALL _Number_Counter(p_rodzaj, v_warehouse, FALSE, v_year, v_series, v_scope);
      SELECT IFNULL(MAX(Nr), 0) INTO p_number FROM numdok
        WHERE Rodzaj = v_series AND Magazyn = v_scope AND Rok = v_year;
    END IF;
    SET p_text = _Number_Text(v_mask, p_number, v_warehouse, YEAR(v_day), MONTH(v_day),
      IFNULL((SELECT symbol FROM Magazyny WHERE IdnMagazynu = v_warehouse AND v_group <> 6), ''), p_rodzaj_dowodu,
      IFNULL((SELECT symbol FROM rejestry_vat WHERE idn = p_rv_id), ''),
      p_domagazynu, IFNULL((SELECT symbol FROM Magazyny WHERE IdnMagazynu = p_domagazynu), ''),
      IFNULL((SELECT Nazwisko FROM osoby WHERE GUID = @session.CurrOsobaGUID), ''));
    IF p_back <> '' AND p_back = p_text THEN
      UPDATE numdok SET Nr = Nr - 1 WHERE Rodzaj = v_series AND Magazyn = v_scope AND Rok = v_year AND Nr = p_number;
    END IF;
  END IF;
END //

-- A document that was begun and never saved. What somebody typed may be the number of another one.
CREATE OR REPLACE PROCEDURE _Number_Give_Back(p_guid varchar(38))
BEGIN
  DECLARE v_number int;
  DECLARE v_text varchar(100);
  FOR n IN (SELECT rodzaj, nrdokfin, zmagazynu, domagazynu, datawystaw, RodzajDowodu, RV_Id FROM opng_e
            WHERE GUID = p_guid AND nrdokfin <> '' AND _Number_Column(rodzaj) = 'nrdokfin'
              AND NOT EXISTS (SELECT 1 FROM opng WHERE GUID = p_guid)
                AND NOT _Number_Is_Taken(p_guid, 'nrdokfin', nrdokfin, rodzaj, YEAR(datawystaw))) DO
    CALL AutoNum_GetNumberText_OperDoc('', v_number, v_text, n.nrdokfin, 'nrdokfin', n.rodzaj, 0, n.zmagazynu,
                                       n.domagazynu, n.datawystaw, n.RodzajDowodu, n.RV_Id, '');
  END FOR;
END //

-- The first number that nobody else has. Whoever gets one keeps it.
CREATE OR REPLACE PROCEDURE _Number_Free(p_guid varchar(38), p_column varchar(10), p_kind int, p_source int,
                                         p_target int, p_day date, p_proof varchar(64),
                                         p_register int, OUT p_text varchar(100))
BEGIN
  DECLARE v_number int;
  DECLARE v_last varchar(100);
  SET p_text = '';
  REPEAT
    SET v_last = p_text;
    CALL AutoNum_GetNumberText_OperDoc('', v_number, p_text, '', p_column, p_kind, 0, p_source, p_target, p_day,
                                       p_proof, p_register, '');
    IF p_text <> '' AND p_text = v_last THEN
      CALL _Raise(CONCAT('Numer "', p_text, '" jest już zajęty, a maska tego rodzaju dokumentu nie daje innego.'));
    END IF;
  UNTIL p_text = '' OR NOT _Number_Is_Taken(p_guid, p_column, p_text, p_kind, YEAR(p_day)) END REPEAT;
END //

-- Last in a save: everybody waits for the counters.
CREATE OR REPLACE PROCEDURE _Number_Saved_Document(p_guid varchar(38))
BEGIN
  DECLARE v_number int;
  DECLARE v_text varchar(100);
  FOR n IN (SELECT rodzaj, Tymczasowa, nrdokfin, nrwewn, nrdokmag, nrdokkas, nrkasy, FVRUdoWZ, lp_ks_podawcza_str,
                   zmagazynu, domagazynu, datawystaw, datawplywu,
                   _Number_Day(k.grupa, datawystaw, datawplywu) AS own_day,
                   o.RodzajDowodu, o.RV_Id, k.grupa, k.NumWewn_automat, _Number_Column(rodzaj) AS number_column,
                   _Warehouse_Series(rodzaj) AS warehouse_series
            FROM opng o JOIN operdoc k USING (rodzaj) WHERE o.GUID = p_guid) DO
    IF NOT (n.rodzaj = 12 AND n.Tymczasowa > 0 AND _Company_Number('', 'NieNadawajNumerowDlaTymczas', 0)) THEN
      IF n.number_column = 'nrdokfin' AND n.nrdokfin = '' THEN
        CALL _Number_Free(p_guid, 'nrdokfin', n.rodzaj, n.zmagazynu, n.domagazynu, n.datawystaw, n.RodzajDowodu,
                          n.RV_Id, v_text);
        UPDATE opng SET nrdokfin = v_text WHERE GUID = p_guid;
      ELSEIF n.number_column = 'nrdokkas' AND n.nrdokkas = '' THEN
        CALL _Number_Free(p_guid, 'nrdokkas', n.rodzaj, n.nrkasy, 0, n.datawystaw, n.RodzajDowodu, n.RV_Id, v_text);
        UPDATE opng SET nrdokkas = v_text WHERE GUID = p_guid;
      END IF;
      IF n.NumWewn_automat AND n.nrwewn = '' AND n.grupa IN (0, 1, 2, 4) THEN
        CALL _Number_Free(p_guid, 'nrwewn', n.rodzaj, n.zmagazynu, n.domagazynu, n.own_day, n.RodzajDowodu, n.RV_Id,
                          v_text);
        UPDATE opng SET nrwewn = v_text WHERE GUID = p_guid;
      END IF;
      -- The mail book counts what has come in.
      IF n.rodzaj IN (61, 104) AND n.lp_ks_podawcza_str = '' THEN
        CALL _Auto_Num_Draw('oper_wewn', n.rodzaj, n.RodzajDowodu, YEAR(n.datawplywu), MONTH(n.datawplywu), v_number,
                            v_text);
        UPDATE opng SET lp_ks_podawcza = v_number, lp_ks_podawcza_str = v_text WHERE GUID = p_guid;
      END IF;
      -- Services and advances leave no warehouse.
      IF n.nrdokmag = '' AND n.FVRUdoWZ = 0 AND n.warehouse_series >= 0
         AND (n.grupa = 2 OR EXISTS (SELECT 1 FROM oppo p WHERE p.idnoper = p_guid AND p.usluga NOT IN (1, 8))) THEN
        CALL _Number_Free(p_guid, 'nrdokmag', n.warehouse_series, n.zmagazynu, n.domagazynu, n.datawplywu,
                          n.RodzajDowodu, n.RV_Id, v_text);
        UPDATE opng SET nrdokmag = v_text WHERE GUID = p_guid;
      END IF;
    END IF;
  END FOR;
END //

CREATE OR REPLACE PROCEDURE _Number_Saved_Order(p_guid varchar(38))
BEGIN
  DECLARE v_text varchar(100);
  FOR n IN (SELECT rodzaj, idnmagazyn, datawystaw, RodzajDowodu FROM zmng WHERE GUID = p_guid AND nrzamw = '') DO
    CALL _Number_Free(p_guid, 'nrzamw', n.rodzaj, n.idnmagazyn, 0, n.datawystaw, n.RodzajDowodu, 0, v_text);
    UPDATE zmng SET nrzamw = v_text WHERE GUID = p_guid;
  END FOR;
END //

-- The clerk wants to know a number before he saves. Internal ones follow the last that was drawn so, in that year if
-- they show it, and pass over what was typed. They are of the year that numbers the document by itself, too.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _Number_Before_Save(p_guid varchar(38), p_column varchar(10), p_kind int, p_source int,
                                                p_target int, p_issued date,
                                                p_came date, p_proof varchar(64), p_register int, OUT p_number int,
                                                OUT p_text varchar(100))
BEGIN
  DECLARE v_by_evidence boolean DEFAULT _Company_Number('', 'nrwewn_polautomat_wg_rodzaju_dowodu', 0);
  DECLARE v_by_warehouse boolean DEFAULT _Company_Number('', 'nrwewn_polautomat_wg_magazynu', 0);
  DECLARE v_taken boolean;
  DECLARE v_last varchar(100);
  DECLARE v_mask varchar(64) DEFAULT (SELECT mask_wewn FROM operdoc WHERE rodzaj = p_kind);
  DECLARE v_day date DEFAULT IFNULL((SELECT _Number_Day(grupa, p_issued, p_came) FROM operdoc WHERE rodzaj = p_kind),
                                    CURRENT_DATE);
  DECLARE v_year int DEFAULT IF(LOCATE('%Y', v_mask), YEAR(v_day), NULL);
  SET p_text = '';
  CASE p_column
    WHEN 'NrFVWewn'
      THEN CALL _Auto_Num_Draw('NRFVWEWN', 0, '', YEAR(v_day), MONTH(v_day), p_number, p_text);
    WHEN 'nrdokfin'
      THEN CALL _Number_Free(p_guid, 'nrdokfin', p_kind, p_source, p_target, p_issued, p_proof, p_register, p_text);
    ELSE
      SELECT IFNULL(MAX(nrwewn_int), 0) INTO p_number FROM opng
        WHERE deleted = 0 AND IF(v_by_evidence, RodzajDowodu = p_proof, rodzaj = p_kind AND RV_Id = p_register)
          AND (v_year IS NULL OR YEAR(_Number_Day(grupaoper, datawystaw, datawplywu)) = v_year)
          AND (NOT v_by_warehouse OR domagazynu + zmagazynu = p_target + p_source);
      REPEAT
        SET p_number = p_number + 1, v_last = p_text,
            p_text = IF(v_mask = '', p_number,
                        _Number_Text(v_mask, p_number, IF(p_source = 0, p_target, p_source), YEAR(v_day), MONTH(v_day),
                                     '', p_proof, '', 0, '', ''));
        SELECT EXISTS (SELECT 1 FROM opng WHERE nrwewn = p_text AND deleted = 0 AND rodzaj = p_kind
                       AND RV_Id = p_register
                         AND (NOT v_by_warehouse OR domagazynu + zmagazynu = p_target + p_source)) INTO v_taken;
      UNTIL NOT v_taken OR p_text = v_last END REPEAT;
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Buffer_Draw_Number(p_guid varchar(38), p_column varchar(10))
BEGIN
  DECLARE v_number int;
  DECLARE v_text varchar(100);
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  FOR n IN (SELECT rodzaj, zmagazynu, domagazynu, datawystaw, datawplywu, RodzajDowodu, RV_Id FROM opng_e
            WHERE GUID = p_guid) DO
    CALL _Number_Before_Save(p_guid, p_column, n.rodzaj, n.zmagazynu, n.domagazynu, n.datawystaw, n.datawplywu,
                             n.RodzajDowodu, n.RV_Id, v_number, v_text);
    UPDATE opng_e
      SET NrFVWewn = IF(p_column = 'NrFVWewn', v_text, NrFVWewn),
          nrdokfin = IF(p_column = 'nrdokfin', v_text, nrdokfin),
          nrwewn = IF(p_column = 'nrwewn', v_text, nrwewn), nrwewn_int = IF(p_column = 'nrwewn', v_number, nrwewn_int)
      WHERE GUID = p_guid;
  END FOR;
END //

-- Workstations: call
CREATE OR REPLACE PROCEDURE erp_obj_counters_values_e_1_rec_tools(p_action varchar(100), p_kind varchar(10),
                                                                  p_doc_guid varchar(38), p_counter int,
                                                                  p5 varchar(255), p6 varchar(255), p7 varchar(255))
BEGIN
  DECLARE v_number int;
  DECLARE v_text varchar(100);
  DECLARE v_day date DEFAULT IFNULL((SELECT _Number_Day(k.grupa, n.datawystaw, n.datawplywu) FROM opng_e n
                                       JOIN operdoc k USING (rodzaj) WHERE n.GUID = p_doc_guid), CURRENT_DATE);
  IF p_action <> 'Set.semi.auto.number' OR p_counter NOT BETWEEN 1 AND 5 THEN
    CALL _Raise_Unknown_Action('erp_obj_counters_values_e_1_rec_tools', p_action);
  END IF;
  IF NOT EXISTS (SELECT 1 FROM erp_obj_counters_values_e
                 WHERE objTable = 'opng' AND objGUID = p_doc_guid AND nr = p_counter AND wartosc <> 0) THEN
    CALL _ng_e_rec_do('Need.Update', p_doc_guid, '', '');
    CALL _Auto_Num_Draw(CONCAT('obj_counter_', p_counter), 0, '', YEAR(v_day), MONTH(v_day), v_number, v_text);
    INSERT INTO erp_obj_counters_values_e (objTable, objGUID, nr, wartosc, wartosc_txt)
      VALUES ('opng', p_doc_guid, p_counter, v_number, v_text)
      ON DUPLICATE KEY UPDATE wartosc = v_number, wartosc_txt = v_text;
  END IF;
END //

DELIMITER ;
