-- Two cards of one contractor become one. What cannot be done is told in @result, which is empty otherwise.

DELIMITER //

CREATE OR REPLACE PROCEDURE kelt_kontrah_tools(p_action varchar(100), p_source_guid varchar(38),
                                               p_target_guid varchar(38),
                                               p4 varchar(255), p5 varchar(255), p6 varchar(255), p7 varchar(255))
BEGIN
  CASE p_action
  WHEN 'INIT' THEN
    SET @result = '';
  WHEN 'SCAL.guid' THEN
    CALL _Contractor_Merge(p_source_guid, p_target_guid);
  ELSE
    CALL _Raise_Unknown_Action('kelt_kontrah_tools', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Contractor_Merge(p_source varchar(38), p_target varchar(38))
BEGIN
  DECLARE v_found int;
  CALL _Require_Transaction();
  SELECT COUNT(*) INTO v_found FROM kontrah
    WHERE GUID IN (p_source, p_target) AND deleted = 0 AND _Sees_Group(ugrpGUID) FOR UPDATE;
  SET @result = CASE WHEN p_source = p_target THEN 'Nie można scalić kontrahenta z nim samym.'
                     WHEN v_found < 2 THEN 'Jednego ze scalanych kontrahentów już nie ma. Niczego nie zmieniono.'
                     ELSE '' END;
  IF @result = '' THEN
    CALL _Contractor_Merge_Doubles(p_source, p_target);
    -- His people work for the one who stays, also by name.
    UPDATE osoby o JOIN kontrah s ON s.GUID = o.kontrGUID JOIN kontrah t ON t.GUID = p_target
      SET o.firma = LEFT(t.nazwa, 150) WHERE o.kontrGUID = p_source AND o.firma = LEFT(s.nazwa, 150);
    CALL _Contractor_Merge_References(p_source, p_target);
    DELETE FROM kontrah_self_links WHERE kontrGUID_A = p_target AND kontrGUID_B = p_target;
    -- Who was a supplier or a representative of somebody still is one.
    UPDATE kontrah t JOIN kontrah s ON s.GUID = p_source
      SET t.odbiorca = GREATEST(t.odbiorca, s.odbiorca), t.dostawca = GREATEST(t.dostawca, s.dostawca),
          t.Spedytor = GREATEST(t.Spedytor, s.Spedytor), t.akwizytor = GREATEST(t.akwizytor, s.akwizytor),
          t.grupakontrahentow = GREATEST(t.grupakontrahentow, s.grupakontrahentow),
          t.grupaGUID = IF(t.grupaGUID = t.GUID, '', t.grupaGUID), t.`localtime` = NOW(6)
      WHERE t.GUID = p_target;
    -- The only delivery address known is not lost.
    UPDATE kontrah t JOIN kontrah s ON s.GUID = p_source
      SET t.W_ulica = s.W_ulica, t.W_ZipCode = s.W_ZipCode, t.W_NazwaMiasta = s.W_NazwaMiasta,
          t.W_TelKontaktowy = IF(t.W_TelKontaktowy = '', s.W_TelKontaktowy, t.W_TelKontaktowy)
      WHERE t.GUID = p_target AND t.W_ulica = '' AND t.W_NazwaMiasta = '';
    -- Whoever types the tax number isn't offered the empty card.
    UPDATE kontrah SET deleted = 1, nip = '', platnikGUID = GUID WHERE GUID = p_source;
  END IF;
END //

-- What both have. The one who stays keeps his main address, and gets nothing twice.
CREATE OR REPLACE PROCEDURE _Contractor_Merge_Doubles(p_source varchar(38), p_target varchar(38))
BEGIN
  DELETE s FROM kontakty s
    JOIN kontakty t ON t.kontrGUID = p_target AND t.osobaGUID = s.osobaGUID AND t.typ_medium = s.typ_medium
      AND t.adres = s.adres AND t.nieaktywny = s.nieaktywny AND s.opis NOT LIKE '%faktur%'
    WHERE s.kontrGUID = p_source;
  DELETE s FROM geo_int_adr_link s
    JOIN geo_int_adr_link t ON t.objGUID = p_target
      AND (t.AdrTyp, t.geo_int_miejsca_ID, t.geo_int_adresy_ID, t.ulica_not_GUS, t.NrPos, t.NrLoc, t.ZipCode)
        = (s.AdrTyp, s.geo_int_miejsca_ID, s.geo_int_adresy_ID, s.ulica_not_GUS, s.NrPos, s.NrLoc, s.ZipCode)
    WHERE s.objGUID = p_source;
  -- An address of no kind counts as the main one too.
  UPDATE geo_int_adr_link s JOIN geo_int_adr_link t ON t.objGUID = p_target AND (t.AdrTyp LIKE '%F%' OR t.AdrTyp = '')
    SET s.AdrTyp = IF(s.AdrTyp = '', ';', REPLACE(s.AdrTyp, 'F;', ''))
    WHERE s.objGUID = p_source;
  UPDATE geo_int_adr_link s JOIN geo_int_adr_link t ON t.objGUID = p_target AND t.AdrTyp LIKE '%;K;%'
    SET s.AdrTyp = REPLACE(s.AdrTyp, ';K;', ';')
    WHERE s.objGUID = p_source;
  UPDATE notatnik_zwrotow t
    JOIN notatnik_zwrotow s ON s.KontrGUID = p_source AND s.Magazyn = t.Magazyn AND s.IdnTowr = t.IdnTowr
    SET t.Ilosc = t.Ilosc + s.Ilosc
    WHERE t.KontrGUID = p_target;
  -- Shares of industries may not pass 100 % together.
  IF (SELECT SUM(procent) FROM kontrah_branze WHERE kontrGUID IN (p_source, p_target)) > 100 THEN
    UPDATE kontrah_branze SET procent = 0 WHERE kontrGUID = p_source;
  END IF;
END //

-- Where a key allows a contractor only one such row, that of the one who stays holds. In a new document that somebody is just
-- typing he stands with his name, address and terms: the save says that he is gone, and another one brings his own.
CREATE OR REPLACE PROCEDURE _Contractor_Merge_References(p_source varchar(38), p_target varchar(38))
BEGIN
  DECLARE v_source_idn int DEFAULT (SELECT idn FROM kontrah WHERE GUID = p_source);
  DECLARE v_target_idn int DEFAULT (SELECT idn FROM kontrah WHERE GUID = p_target);
  DECLARE v_from, v_to varchar(38);
  -- Its names become part of a statement, so it must not be a workstation's temporary table.
  DROP TEMPORARY TABLE IF EXISTS _db_references;
  FOR r IN (SELECT CONCAT('`', d.table_name, '`') AS tbl, CONCAT('`', d.column_name, '`') AS col,
                   d.parent_column = 'idn' AS by_number,
                   d.table_name = 'opng_e' AND d.column_name IN ('KontrGUID', 'kontridn') AS begun,
                   MAX(u.COLUMN_NAME IS NOT NULL) AS in_key
            FROM _db_references d
              LEFT JOIN information_schema.STATISTICS u ON u.TABLE_SCHEMA = DATABASE() AND u.NON_UNIQUE = 0
                AND u.TABLE_NAME = d.table_name AND u.COLUMN_NAME = d.column_name
            WHERE d.parent_table = 'kontrah' GROUP BY d.table_name, d.column_name) DO
    SET v_from = IF(r.by_number, v_source_idn, p_source), v_to = IF(r.by_number, v_target_idn, p_target);
    EXECUTE IMMEDIATE CONCAT('UPDATE ', IF(r.in_key, 'IGNORE ', ''), r.tbl, ' SET ', r.col, ' = ? WHERE ', r.col,
                             ' = ?', IF(r.begun, ' AND GUID IN (SELECT GUID FROM opng)', ''))
      USING v_to, v_from;
    IF r.in_key THEN
      EXECUTE IMMEDIATE CONCAT('DELETE FROM ', r.tbl, ' WHERE ', r.col, ' = ?') USING v_from;
    END IF;
  END FOR;
END //

DELIMITER ;
