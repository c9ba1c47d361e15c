-- The addresses of records.

DELIMITER //

-- A place is described by its commune, district and province, an address written as on an envelope.
CREATE OR REPLACE FUNCTION f_geo_ConcatAddr_for_ID(p_mode varchar(100), p_place_id varchar(38),
                                                   p_address_id varchar(38),
                                                   p_zip varchar(20), p_nr_pos varchar(20), p_nr_loc varchar(20),
                                                   p_descr varchar(255), p8 varchar(255), p_street varchar(255))
  RETURNS text READS SQL DATA
BEGIN
  DECLARE v_place, v_info, v_street text;
  SELECT MAX(Nazwa), MAX(info) INTO v_place, v_info FROM v_geo_int_miejsca WHERE ID = p_place_id;
  CASE p_mode
  WHEN 'adres.miekscowosc.info' THEN
    RETURN IFNULL(v_info, '');
  WHEN 'adres.poczt.and.info' THEN
    SET v_street = IFNULL((SELECT DisplayValue FROM geo_int_adresy WHERE ID = p_address_id), p_street);
    -- Villages without streets number their houses alone.
    RETURN CONCAT_WS(', ',
      NULLIF(_ConcatSTR(IF(v_street = '' AND p_nr_pos <> '', v_place, v_street), _ConcatSTR(p_nr_pos, p_nr_loc, '/'),
                        ' '),
             ''),
      NULLIF(p_descr, ''), NULLIF(_ConcatSTR(p_zip, v_place, ' '), ''));
  ELSE
    CALL _Raise_Unknown_Action('f_geo_ConcatAddr_for_ID', p_mode);
  END CASE;
END //

CREATE OR REPLACE TRIGGER geo_int_adr_link_before_insert BEFORE INSERT ON geo_int_adr_link FOR EACH ROW
  SET NEW.Adres = LEFT(f_geo_ConcatAddr_for_ID('adres.poczt.and.info', NEW.geo_int_miejsca_ID, NEW.geo_int_adresy_ID,
    NEW.ZipCode, NEW.NrPos, NEW.NrLoc, NEW.AdrDescr, '', NEW.ulica_not_GUS), 500) //

CREATE OR REPLACE TRIGGER geo_int_adr_link_before_update BEFORE UPDATE ON geo_int_adr_link FOR EACH ROW
  SET NEW.Adres = LEFT(f_geo_ConcatAddr_for_ID('adres.poczt.and.info', NEW.geo_int_miejsca_ID, NEW.geo_int_adresy_ID,
    NEW.ZipCode, NEW.NrPos, NEW.NrLoc, NEW.AdrDescr, '', NEW.ulica_not_GUS), 500) //

CREATE OR REPLACE PROCEDURE geo_AdrTypePrepareItems(p_mode varchar(20), p_object_table varchar(50))
  SELECT * FROM slowniki_pierwotne WHERE Slownik_GUID = 'ADR_TYPE' AND MasterKey = p_object_table
    ORDER BY lp, DisplayValue //

CREATE OR REPLACE PROCEDURE geo_int_adr_link_FR_Select(p_object_guid varchar(38), p2 varchar(255), p3 varchar(255),
                                                       p_flag varchar(5))
  SELECT a.*, m.nazwa AS Miejscowosc, u.DisplayValue AS Ulica, m.Gmi_Str, m.Pow_Str, m.Woj_str AS Woj_Str,
         k.NAZWA AS CountryStr
    FROM geo_int_adr_link a
      LEFT JOIN v_geo_int_miejsca m ON m.ID = a.geo_int_miejsca_ID
      LEFT JOIN geo_int_adresy u ON u.ID = a.geo_int_adresy_ID
      LEFT JOIN Kraje k ON k.idn_kraju = a.IDCountry
    WHERE (p_object_guid = 'ALL' OR a.objGUID = p_object_guid) AND (p2 = '' OR a.objTable = p2)
      AND (p3 = '' OR CONCAT(';', a.AdrTyp, ';') LIKE CONCAT('%;', p3, ';%')) AND (p_flag = '1' OR a.provisional = 0)
    ORDER BY a.AdrTyp, a.Adres //

CREATE OR REPLACE PROCEDURE geo_int_adr_link_Insert(p_action varchar(100), p_guid varchar(38),
                                                    p_object_guid varchar(38),
                                                    p_object_table varchar(50), p5 int, p6 varchar(255),
                                                    p_country varchar(10), p8 varchar(255), p9 varchar(255))
BEGIN
  DECLARE v_street, v_zip, v_town, v_country varchar(255);
  CASE p_action
  WHEN 'init' THEN
    -- A contractor's first one begins as the address that was typed on his card.
    IF p_object_table = 'kontrah' AND NOT EXISTS (SELECT 1 FROM geo_int_adr_link WHERE objGUID = p_object_guid) THEN
      SELECT ulica, zipcode, NazwaMiasta, IsoCountryCode INTO v_street, v_zip, v_town, v_country
        FROM kontrah WHERE GUID = p_object_guid AND NazwaMiasta <> '';
    END IF;
    INSERT INTO geo_int_adr_link (GUID, objGUID, objTable, IDCountry, provisional)
      VALUES (p_guid, p_object_guid, p_object_table, IF(p_country = '', 'PL', p_country), 1);
    IF v_town <> '' THEN
      CALL _Address_From_Contractor(p_guid, v_street, v_zip, v_town, v_country);
    END IF;
  ELSE
    CALL _Raise_Unknown_Action('geo_int_adr_link_Insert', p_action);
  END CASE;
END //

-- Goods can be sent to whom nobody has given more than the address on his card.
CREATE OR REPLACE PROCEDURE _Need_Main_Address(p_contractor varchar(38))
BEGIN
  DECLARE v_address varchar(38) DEFAULT _New_GUID();
  IF EXISTS (SELECT 1 FROM kontrah WHERE GUID = p_contractor AND NazwaMiasta <> '')
     AND NOT EXISTS (SELECT 1 FROM geo_int_adr_link WHERE objGUID = p_contractor) THEN
    CALL geo_int_adr_link_Insert('init', v_address, p_contractor, 'kontrah', 0, '', '', '', '');
    UPDATE geo_int_adr_link SET provisional = 0, AdrTyp = ';F;' WHERE GUID = v_address;
  END IF;
END //

CREATE OR REPLACE PROCEDURE geo_int_adr_link_NEW(p_action varchar(100), p_guid varchar(38), p3 varchar(255),
                                                 p4 varchar(255), p5 varchar(255), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'After.OK' THEN
    UPDATE geo_int_adr_link SET provisional = 0 WHERE GUID = p_guid;
  WHEN 'After.Delete' THEN
    DELETE FROM geo_int_adr_link WHERE GUID = p_guid AND provisional = 1;
  ELSE
    CALL _Raise_Unknown_Action('geo_int_adr_link_NEW', p_action);
  END CASE;
END //

-- Street and numbers in one text. Villages without streets number their houses alone.
CREATE OR REPLACE FUNCTION _Street_Line(p_place varchar(255), p_address_id varchar(38), p_street varchar(255),
                                        p_nr_pos varchar(64), p_nr_loc varchar(64)) RETURNS text READS SQL DATA
  RETURN _ConcatSTR(IFNULL((SELECT DisplayValue FROM geo_int_adresy WHERE ID = p_address_id),
                           IF(p_street = '' AND p_nr_pos <> '', p_place, p_street)), _ConcatSTR(p_nr_pos, p_nr_loc,
                           '/'), ' ') //

-- A record's address of one kind, as the columns of a contractor.
CREATE OR REPLACE PROCEDURE p_geo_ConcatAddr_for_ID(p_mode varchar(100), p_object_guid varchar(38),
                                                    p_object_table varchar(50), p_adr_typ varchar(50), p5 varchar(255))
  SELECT _Street_Line(m.nazwa, a.geo_int_adresy_ID, a.ulica_not_GUS, a.NrPos, a.NrLoc) AS ulica, m.nazwa AS Miejscowosc,
         a.ZipCode AS kodpocztowy, IFNULL(w.idn, 0) AS wojewodztwo
    FROM geo_int_adr_link a JOIN v_geo_int_miejsca m ON m.ID = a.geo_int_miejsca_ID
      LEFT JOIN wojewodztwa w ON w.nazwa = m.Woj_str
    WHERE a.objGUID = p_object_guid AND a.objTable = p_object_table AND a.AdrTyp LIKE p_adr_typ AND a.provisional = 0
    LIMIT 1 //

-- The searches for streets and places go by indexes, and need nothing prepared.
CREATE OR REPLACE PROCEDURE geo_int_tools(p_action varchar(100), p2 varchar(255), p3 varchar(255), p4 varchar(255),
                                          p5 varchar(255), p6 varchar(255))
  IF p_action <> 'search.ulice.miejsca.initialize' THEN
    CALL _Raise_Unknown_Action('geo_int_tools', p_action);
  END IF //

-- "Długa 5 A lok. 3" as addresses have it: "Długa 5A/3".
CREATE OR REPLACE FUNCTION _Street_With_Numbers(p_typed varchar(255)) RETURNS varchar(255) DETERMINISTIC
  RETURN REGEXP_REPLACE(REGEXP_REPLACE(p_typed, ' ([0-9]+) ?([a-z]?)( ?/ ?| ?(m|lok)\\.? ?)([0-9]+) ?([a-z]?)$',
                                       ' \\1\\2/\\5\\6'), ' ([0-9]+) ([a-z])$', ' \\1\\2') //

-- A contractor's main address stands in the fields of his card, too, and people type it there. Whichever is written,
-- triggers give it to the other.
CREATE OR REPLACE FUNCTION _Address_Says(p_address varchar(38), p_street varchar(255), p_zip varchar(16),
                                         p_town varchar(100),
                                         p_country varchar(8)) RETURNS boolean READS SQL DATA
  RETURN EXISTS (SELECT 1 FROM geo_int_adr_link a LEFT JOIN v_geo_int_miejsca m ON m.ID = a.geo_int_miejsca_ID
                 WHERE a.GUID = p_address AND a.ZipCode = p_zip AND IFNULL(m.nazwa, a.AdrDescr) = p_town
                   AND _Street_With_Numbers(_Street_Line(p_town, a.geo_int_adresy_ID, a.ulica_not_GUS, a.NrPos,
                                                         a.NrLoc)) = _Street_With_Numbers(p_street)
                   AND a.IDCountry IN ('', p_country)) //

CREATE OR REPLACE PROCEDURE _Address_To_Contractor(p_contractor varchar(38), p_place_id varchar(38),
                                                   p_address_id varchar(38), p_street varchar(255),
                                                   p_nr_pos varchar(64),
                                                   p_nr_loc varchar(64), p_zip varchar(16), p_country varchar(8),
                                                   p_unlisted_place varchar(255))
  UPDATE kontrah k LEFT JOIN v_geo_int_miejsca m ON m.ID = p_place_id
      LEFT JOIN wojewodztwa w ON w.nazwa = m.Woj_str
    SET k.ulica = _Street_Line(IFNULL(m.nazwa, p_unlisted_place), p_address_id, p_street, p_nr_pos, p_nr_loc),
        k.NazwaMiasta = IFNULL(m.nazwa, k.NazwaMiasta), k.zipcode = p_zip,
        k.wojewodztwo = IF(m.ID IS NULL, k.wojewodztwo, IFNULL(w.idn, 0)),
        k.IsoCountryCode = IF(p_country = '', k.IsoCountryCode, p_country)
    WHERE k.GUID = p_contractor AND (m.ID IS NOT NULL OR k.NazwaMiasta = p_unlisted_place) //

CREATE OR REPLACE TRIGGER geo_int_adr_link_after_update AFTER UPDATE ON geo_int_adr_link FOR EACH ROW
  IF NEW.objTable = 'kontrah' AND NEW.provisional = 0 AND NEW.AdrTyp REGEXP '(^|;)F(;|$)'
     AND NOT EXISTS (SELECT 1 FROM kontrah WHERE GUID = NEW.objGUID
                       AND _Address_Says(NEW.GUID, ulica, zipcode, NazwaMiasta, IsoCountryCode)) THEN
    CALL _Address_To_Contractor(NEW.objGUID, NEW.geo_int_miejsca_ID, NEW.geo_int_adresy_ID, NEW.ulica_not_GUS,
                                NEW.NrPos, NEW.NrLoc, NEW.ZipCode, NEW.IDCountry, NEW.AdrDescr);
  END IF //

-- A street with its numbers is typed as one text. Where the former address lay on the map says nothing of the new one.
CREATE OR REPLACE PROCEDURE _Address_From_Contractor(p_address varchar(38), p_street varchar(255), p_zip varchar(16),
                                                     p_town varchar(100), p_country varchar(8))
BEGIN
  DECLARE v_place varchar(38) DEFAULT _Place_Named(p_town, p_zip);
  DECLARE v_line varchar(255) DEFAULT _Street_With_Numbers(p_street);
  DECLARE v_numbers varchar(255) DEFAULT REGEXP_SUBSTR(v_line, ' [0-9]+[a-zA-Z]?(/[0-9]+[a-zA-Z]?)?$');
  DECLARE v_street varchar(255) DEFAULT LEFT(v_line, CHAR_LENGTH(v_line) - CHAR_LENGTH(v_numbers));
  DECLARE v_known varchar(38) DEFAULT IFNULL((SELECT MIN(ID) FROM geo_int_adresy
                                              WHERE ID_Miejsca = v_place AND DisplayValue = v_street), '');
  UPDATE geo_int_adr_link
    SET geo_int_miejsca_ID = v_place, geo_int_adresy_ID = v_known, ulica_not_GUS = IF(v_known = '', v_street, ''),
        NrPos = SUBSTRING_INDEX(LTRIM(v_numbers), '/', 1),
        NrLoc = IF(v_numbers LIKE '%/%', SUBSTRING_INDEX(v_numbers, '/', -1), ''), ZipCode = p_zip, Post_ID = '',
        AdrDescr = IF(v_place = '', p_town, ''), IDCountry = p_country, longitude = 0, latitude = 0, geo_accuracy = 0
    WHERE GUID = p_address;
END //

-- A country that was missing and is filled in is no other address.
CREATE OR REPLACE TRIGGER kontrah_after_update AFTER UPDATE ON kontrah FOR EACH ROW
  IF (NEW.ulica, NEW.zipcode, NEW.NazwaMiasta, NEW.IsoCountryCode)
       <> (OLD.ulica, OLD.zipcode, OLD.NazwaMiasta, ifnullempty(OLD.IsoCountryCode, NEW.IsoCountryCode))
     AND NOT _Address_Says(_Main_Address_Of(NEW.GUID), NEW.ulica, NEW.zipcode, NEW.NazwaMiasta, NEW.IsoCountryCode) THEN
    CALL _Address_From_Contractor(
      _Main_Address_Saying(NEW.GUID, OLD.ulica, OLD.zipcode, OLD.NazwaMiasta, OLD.IsoCountryCode),
      NEW.ulica, NEW.zipcode, NEW.NazwaMiasta, NEW.IsoCountryCode);
  END IF //

DELIMITER ;
