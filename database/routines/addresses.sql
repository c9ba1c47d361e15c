-- Addresses as texts.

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

DELIMITER ;
