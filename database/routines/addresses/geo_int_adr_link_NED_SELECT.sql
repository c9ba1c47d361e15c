-- The addresses of a record that serve one purpose.

DELIMITER //

CREATE OR REPLACE PROCEDURE geo_int_adr_link_NED_SELECT(p_action varchar(100), p_object_guid varchar(38),
                                                        p3 varchar(255),
                                                        p4 varchar(255), p5 varchar(255), p6 varchar(255),
                                                        p7 varchar(255), p8 varchar(255))
BEGIN
  IF p_action LIKE '%.Inny' THEN
    CALL _Need_Main_Address(p_object_guid);
  END IF;
  CASE p_action
  WHEN 'SELECT.Kontrah.ADR.K' THEN
    SELECT a.Adres, m.nazwa AS MiastoStr, a.ZipCode, k.NAZWA AS CountryStr, m.Woj_str AS WojStr
      FROM geo_int_adr_link a LEFT JOIN v_geo_int_miejsca m ON m.ID = a.geo_int_miejsca_ID
        LEFT JOIN Kraje k ON k.idn_kraju = a.IDCountry
      WHERE a.objGUID = p_object_guid AND a.objTable = 'kontrah' AND a.provisional = 0 AND a.AdrTyp LIKE '%;K;%';
  WHEN 'SELECT.adr_dostawy_for_kontrah' THEN CALL _Addresses_To_Choose(p_object_guid, 'D', 1);
  WHEN 'SELECT.adr_dostawy_for_kontrah.Inny' THEN CALL _Addresses_To_Choose(p_object_guid, 'D', 0);
  WHEN 'SELECT.adr_odbioru_for_kontrah' THEN CALL _Addresses_To_Choose(p_object_guid, 'O', 1);
  WHEN 'SELECT.adr_odbioru_for_kontrah.Inny' THEN CALL _Addresses_To_Choose(p_object_guid, 'O', 0);
  WHEN 'SELECT.ObjGUID.ADR.List' THEN
    SELECT GUID, IF(AdrTyp = 'Dost', 'Adres dostawy', 'Adres odbioru') AS inf, Adres AS adres_text, AdrTyp
      FROM geo_int_adr_link WHERE objGUID = p_object_guid AND AdrTyp IN ('Dost', 'Odbior') ORDER BY AdrTyp;
  ELSE
    CALL _Raise_Unknown_Action('geo_int_adr_link_NED_SELECT', p_action);
  END CASE;
END //

DELIMITER ;
