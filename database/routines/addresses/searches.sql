-- The register of places and streets, searched while people type.

DELIMITER //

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

CREATE OR REPLACE PROCEDURE geo_GetLookups(p_action varchar(100), p_woj_id varchar(38), p_pow_id varchar(38),
                                           p_text varchar(255), p5 varchar(255))
BEGIN
  CASE p_action
  WHEN 'COUNTRY' THEN
    SELECT idn_kraju AS code, CodeISO, NAZWA AS FullName, Flag,
           CONCAT_WS(' ', idn_kraju, CodeISO, NAZWA, NAZWA_2) AS LkSearch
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
    -- The postal code of the street, else the place's own when it has one.
    SELECT ZipCode FROM geo_zipcode WHERE ID_Miejsca = p3 AND ID_Adr IN (p4, '') ORDER BY ID_Adr = '', ZipCode LIMIT 1;
  ELSE
    CALL _Raise_Unknown_Action('Search_ZipCode', p_mode);
  END CASE;
END //

DELIMITER ;
