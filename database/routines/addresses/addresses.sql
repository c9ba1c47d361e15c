-- The register of places and streets, searched while people type, and the addresses of records.

DELIMITER //

-- A place is described by its commune, district and province, an address written as on an envelope.
CREATE OR REPLACE FUNCTION f_geo_ConcatAddr_for_ID(p_mode varchar(100), p_place_id varchar(38), p_address_id varchar(38),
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
      NULLIF(_ConcatSTR(IF(v_street = '' AND p_nr_pos <> '', v_place, v_street), _ConcatSTR(p_nr_pos, p_nr_loc, '/'), ' '),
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

-- Searches

-- A typed text at the beginning of a name, for LIKE; its own wildcards stand for themselves.
CREATE OR REPLACE FUNCTION _Starts_With(p_text varchar(255)) RETURNS varchar(600) DETERMINISTIC NO SQL
  RETURN CONCAT(REPLACE(REPLACE(REPLACE(TRIM(p_text), '\\', '\\\\'), '%', '\\%'), '_', '\\_'), '%') //

-- Whether every typed word stands somewhere in the text.
CREATE OR REPLACE FUNCTION _Has_Words(p_text text, p_words varchar(255)) RETURNS boolean DETERMINISTIC NO SQL
BEGIN
  DECLARE v_rest varchar(255) DEFAULT TRIM(p_words);
  WHILE v_rest <> '' DO
    IF LOCATE(SUBSTRING_INDEX(v_rest, ' ', 1), p_text) = 0 THEN
      RETURN 0;
    END IF;
    SET v_rest = IF(LOCATE(' ', v_rest) = 0, '', TRIM(SUBSTRING(v_rest, LOCATE(' ', v_rest) + 1)));
  END WHILE;
  RETURN 1;
END //

CREATE OR REPLACE PROCEDURE geo_AdrTypePrepareItems(p_mode varchar(20), p_object_table varchar(50))
  SELECT * FROM slowniki_pierwotne WHERE Slownik_GUID = 'ADR_TYPE' AND MasterKey = p_object_table ORDER BY lp, DisplayValue //

CREATE OR REPLACE PROCEDURE geo_GetLookups(p_action varchar(100), p_woj_id varchar(38), p_pow_id varchar(38),
                                           p_text varchar(255), p5 varchar(255))
BEGIN
  CASE p_action
  WHEN 'COUNTRY' THEN
    SELECT idn_kraju AS code, CodeISO, NAZWA AS FullName, Flag, CONCAT_WS(' ', idn_kraju, CodeISO, NAZWA, NAZWA_2) AS LkSearch
      FROM Kraje ORDER BY idn_kraju <> 'PL', NAZWA;
  WHEN 'WOJ' THEN
    SELECT ID, Nazwa FROM geo_int_adm_woj ORDER BY Nazwa;
  WHEN 'POW' THEN
    SELECT p.ID, p.Nazwa, w.Nazwa AS Info, p.Nazwa_Dod, p.Typ_Pow, p.ID_WOJ, p.ID_WOJ AS Woj_ID, w.Nazwa AS Woj_Str,
           w.GUS_WOJ, p.GUS_POW, p.Stan_Na
      FROM geo_int_adm_pow p JOIN geo_int_adm_woj w ON w.ID = p.ID_WOJ
      WHERE (p_woj_id = '' OR p.ID_WOJ = p_woj_id) AND _Has_Words(p.Nazwa, p_text)
      ORDER BY p.Nazwa, w.Nazwa;
  WHEN 'GMI' THEN
    SELECT g.ID, g.Nazwa, CONCAT_WS(', ', g.Nazwa_Dod, p.Nazwa, w.Nazwa) AS Info, g.Nazwa_Dod, g.ID_Pow, p.ID AS Pow_ID,
           p.Nazwa AS Pow_Str, p.ID_WOJ AS ID_Woj, w.ID AS Woj_ID, w.Nazwa AS Woj_Str, g.Typ_GMI, w.GUS_WOJ, p.GUS_POW,
           g.GUS_KodTeryt AS GUS_GMI, g.Stan_Na
      FROM geo_int_adm_gmi g
        JOIN geo_int_adm_pow p ON p.ID = g.ID_Pow
        JOIN geo_int_adm_woj w ON w.ID = p.ID_WOJ
      WHERE (p_pow_id = '' OR g.ID_Pow = p_pow_id) AND _Has_Words(g.Nazwa, p_text)
      ORDER BY g.Nazwa, g.Typ_GMI;
  ELSE
    CALL _Raise_Unknown_Action('geo_GetLookups', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE geo_Search_Country(p_mode varchar(20), p_text varchar(255), p_code varchar(10))
  SELECT idn_kraju AS Code, CONCAT_WS(' ', idn_kraju, CodeISO, NAZWA, NAZWA_2) AS LkSearch, NAZWA AS FullName
    FROM Kraje
    WHERE IF(p_code <> '', idn_kraju = p_code, _Has_Words(CONCAT_WS(' ', idn_kraju, CodeISO, NAZWA, NAZWA_2), p_text))
    ORDER BY idn_kraju <> 'PL', NAZWA //

CREATE OR REPLACE PROCEDURE Search_Miejsca(p_mode varchar(20), p_text varchar(255), p_place_id varchar(38),
                                           p_gmi_id varchar(38), p_pow_id varchar(38), p_woj_id varchar(38),
                                           p_country varchar(20), p8 varchar(255))
BEGIN
  CASE p_mode
  WHEN '' THEN
    IF p_place_id <> '' THEN
      SELECT ID, nazwa AS Nazwa, Nazwa_Pelna AS Info FROM v_geo_int_miejsca WHERE ID = p_place_id;
    ELSE
      -- Towns come before villages of the same name.
      SELECT ID, nazwa AS Nazwa, Nazwa_Pelna AS Info FROM v_geo_int_miejsca
        WHERE nazwa LIKE _Starts_With(p_text) AND IDcountry = IF(p_country = '', 'PL', p_country)
        ORDER BY nazwa <> TRIM(p_text), gus_rm <> '96', nazwa LIMIT 20;
    END IF;
  WHEN 'ADM' THEN
    SELECT ID, nazwa AS Nazwa, Nazwa_Pelna AS Info, Gmi_Str, Pow_Str, Woj_str AS Woj_Str, Woj_ID AS ID_WOJ,
           Pow_ID AS ID_POW, ID_GMI
      FROM v_geo_int_miejsca
      WHERE IDcountry = 'PL' AND (p_gmi_id = '' OR ID_GMI = p_gmi_id) AND (p_pow_id = '' OR Pow_ID = p_pow_id)
        AND (p_woj_id = '' OR Woj_ID = p_woj_id) AND (p_text = '' OR nazwa LIKE _Starts_With(p_text))
      ORDER BY nazwa, Nazwa_Pelna LIMIT 1000;
  ELSE
    CALL _Raise_Unknown_Action('Search_Miejsca', p_mode);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE Search_Ulice(p_action varchar(100), p_text varchar(255), p_place_id varchar(38),
                                         p_address_id varchar(38), p5 varchar(255), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'search' THEN
    IF p_address_id <> '' THEN
      SELECT ID, ID AS ID_Adresu, ID_Miejsca AS ID_Miejsca_Src, DisplayValue, Info FROM geo_int_adresy
        WHERE ID = p_address_id;
    ELSEIF p_place_id <> '' THEN
      SELECT ID, ID AS ID_Adresu, ID_Miejsca AS ID_Miejsca_Src, DisplayValue, Info FROM geo_int_adresy
        WHERE ID_Miejsca = p_place_id AND _Has_Words(DisplayValue, p_text)
        ORDER BY Nazwa NOT LIKE _Starts_With(p_text), Nazwa LIMIT 20;
    ELSE
      SELECT ID, ID AS ID_Adresu, ID_Miejsca AS ID_Miejsca_Src, DisplayValue, Info FROM geo_int_adresy
        WHERE Nazwa LIKE _Starts_With(p_text) ORDER BY Nazwa, Info LIMIT 20;
    END IF;
  ELSE
    CALL _Raise_Unknown_Action('Search_Ulice', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE Search_ZipCode(p_mode varchar(100), p_text varchar(255), p3 varchar(38), p4 varchar(38))
BEGIN
  CASE p_mode
  WHEN '' THEN
    SELECT SearchText, Info, ID, ZipCode, ID_Miejsca, ID_Adr, AddrText FROM geo_zipcode
      WHERE SearchText LIKE _Starts_With(SUBSTRING_INDEX(TRIM(p_text), ' ', 1)) AND _Has_Words(SearchText, p_text)
      ORDER BY SearchText LIMIT 20;
  WHEN 'ID' THEN
    SELECT ID, ZipCode, ID_Miejsca, ID_Adr, AddrText, SearchText, Info FROM geo_zipcode WHERE ID = p_text;
  WHEN 'ZipCode_ID_Adr' THEN
    SELECT SearchText FROM geo_zipcode WHERE ZipCode = p_text AND ID_Adr = p3 LIMIT 1;
  WHEN 'ZipCode_ID_Miejsca' THEN
    SELECT SearchText FROM geo_zipcode WHERE ZipCode = p_text AND ID_Miejsca = p3 LIMIT 1;
  WHEN 'Find_ZipCode_By_Miasto_Ulica' THEN
    -- That of the street, else the place's own when it has one.
    SELECT ZipCode FROM geo_zipcode WHERE ID_Miejsca = p3 AND ID_Adr IN (p4, '') ORDER BY ID_Adr = '', ZipCode LIMIT 1;
  ELSE
    CALL _Raise_Unknown_Action('Search_ZipCode', p_mode);
  END CASE;
END //

-- Addresses of records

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

CREATE OR REPLACE PROCEDURE geo_int_adr_link_Insert(p_action varchar(100), p_guid varchar(38), p_object_guid varchar(38),
                                                    p_object_table varchar(50), p5 int, p6 varchar(255),
                                                    p_country varchar(10), p8 varchar(255), p9 varchar(255))
BEGIN
  CASE p_action
  WHEN 'init' THEN
    INSERT INTO geo_int_adr_link (GUID, objGUID, objTable, IDCountry, provisional)
      VALUES (p_guid, p_object_guid, p_object_table, IF(p_country = '', 'PL', p_country), 1);
  ELSE
    CALL _Raise_Unknown_Action('geo_int_adr_link_Insert', p_action);
  END CASE;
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

-- A contractor's card shows his main address as its own fields.
CREATE OR REPLACE PROCEDURE _Address_To_Contractor(p_contractor varchar(38), p_place_id varchar(38),
                                                   p_address_id varchar(38), p_street varchar(255), p_nr_pos varchar(64),
                                                   p_nr_loc varchar(64), p_zip varchar(16))
  UPDATE kontrah k JOIN v_geo_int_miejsca m ON m.ID = p_place_id
      LEFT JOIN geo_int_adresy u ON u.ID = p_address_id
      LEFT JOIN wojewodztwa w ON w.nazwa = m.Woj_str
    SET k.ulica = _ConcatSTR(IFNULL(u.DisplayValue, IF(p_street = '', m.nazwa, p_street)),
                             _ConcatSTR(p_nr_pos, p_nr_loc, '/'), ' '),
        k.NazwaMiasta = m.nazwa, k.zipcode = p_zip, k.wojewodztwo = IFNULL(w.idn, 0)
    WHERE k.GUID = p_contractor //

CREATE OR REPLACE TRIGGER geo_int_adr_link_after_update AFTER UPDATE ON geo_int_adr_link FOR EACH ROW
  IF NEW.objTable = 'kontrah' AND NEW.provisional = 0 AND NEW.AdrTyp REGEXP '(^|;)F(;|$)' THEN
    CALL _Address_To_Contractor(NEW.objGUID, NEW.geo_int_miejsca_ID, NEW.geo_int_adresy_ID, NEW.ulica_not_GUS,
                                NEW.NrPos, NEW.NrLoc, NEW.ZipCode);
  END IF //

DELIMITER ;
