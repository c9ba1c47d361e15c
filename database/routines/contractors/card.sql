-- What a contractor's card asks of the server.

DELIMITER //

-- "784-112-23-37", "7841122337" and "PL 7841122337" are one number.
CREATE OR REPLACE FUNCTION _Bare_Nip(p_number varchar(64)) RETURNS varchar(64) DETERMINISTIC NO SQL
  RETURN REGEXP_REPLACE(UPPER(p_number), '[ -]|^ *PL(?=[0-9 -]+$)', '') //

CREATE OR REPLACE PROCEDURE kelt_kontrah_info_tools(p_action varchar(100), p_kontr_guid varchar(38), p3 varchar(255),
                                                    p4 varchar(255), p5 varchar(255), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'refresh.zam.kontrah.zam_interval' THEN
    CALL _Contractor_Order_Rhythm(p_kontr_guid);
  ELSE
    CALL _Raise_Unknown_Action('kelt_kontrah_info_tools', p_action);
  END CASE;
END //

-- From the days of his last ten orders; production orders, offers and what was deleted are none.
CREATE OR REPLACE PROCEDURE _Contractor_Order_Rhythm(p_contractor varchar(38))
  INSERT INTO kelt_kontrah_info (KontrGUID, zam_prev_date, zam_interval, zam_next_date, zam_inactive)
    SELECT k.GUID, r.last, r.days, IF(r.days > 0, r.last + INTERVAL r.days DAY, NULL), k.dlmagazynu < 1
    FROM kontrah k,
      (SELECT MAX(day) AS last, IFNULL(ROUND(DATEDIFF(MAX(day), MIN(day)) / NULLIF(COUNT(*) - 1, 0)), 0) AS days
       FROM (SELECT datawystaw AS day FROM zmng
             WHERE kontrGUID = p_contractor AND rodzaj NOT IN (73, 87) AND deleted = 0 AND datawystaw IS NOT NULL
             ORDER BY datawystaw DESC LIMIT 10) o) r
    WHERE k.GUID = p_contractor
  ON DUPLICATE KEY UPDATE zam_prev_date = VALUES(zam_prev_date), zam_interval = VALUES(zam_interval),
                          zam_next_date = VALUES(zam_next_date), zam_inactive = VALUES(zam_inactive) //

-- Workstations: call
CREATE OR REPLACE PROCEDURE _Contractor_Copy_Discounts(p_from varchar(38), p_to varchar(38))
  INSERT INTO matrab (GUID, GuidK, towar, kontrahent, GuidT, cennik, procent, rabat_kwotowy, czy_rabat_kwotowy,
                      priorytet,
                      waznosc, grupaGUID, klasarabattowar, klasarabatkontrah, rodzaj_rabatu_dla_k, rodzaj_rabatu_dla_t,
                      warunek)
    SELECT _New_GUID(), p_to, towar, kontrahent, GuidT, cennik, procent, rabat_kwotowy,
           czy_rabat_kwotowy, priorytet, waznosc, grupaGUID, klasarabattowar, klasarabatkontrah, rodzaj_rabatu_dla_k,
           rodzaj_rabatu_dla_t, warunek
    FROM matrab WHERE GuidK = p_from AND p_from <> '' //

-- A relation reads "A, kind, B".
CREATE OR REPLACE PROCEDURE erp_kontrah_self_links_tools(p_action varchar(100), p_guid_a varchar(38), p_rel varchar(20),
                                                         p_guid_b varchar(38), p5 varchar(255), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'select.relacje' THEN
    SELECT CONCAT_WS(' ', IF(_Sees_Group(a.ugrpGUID), a.Symbol, '?'), '–', d.Opis, '–',
                     IF(_Sees_Group(b.ugrpGUID), b.Symbol, '?')) AS opis,
           l.kontrGUID_A, l.kontrGUID_B, l.Rel, l.Tylko_1_B, l.`Status`
      FROM kontrah_self_links l JOIN kontrah a ON a.GUID = l.kontrGUID_A JOIN kontrah b ON b.GUID = l.kontrGUID_B
        LEFT JOIN kontrah_self_links_def d ON d.ID_rel = l.Rel
      WHERE l.kontrGUID_A = p_guid_a OR l.kontrGUID_B = p_guid_a
      ORDER BY d.LP, opis;
  WHEN 'insert.relacje' THEN
    CALL _Contractors_Relate(p_guid_a, p_rel, p_guid_b);
  WHEN 'delete.relacje' THEN
    DELETE FROM kontrah_self_links WHERE kontrGUID_A = p_guid_a AND Rel = p_rel AND kontrGUID_B = p_guid_b;
  ELSE
    CALL _Raise_Unknown_Action('erp_kontrah_self_links_tools', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Contractors_Relate(p_a varchar(38), p_kind int, p_b varchar(38))
BEGIN
  DECLARE v_refusal varchar(255) DEFAULT CASE
    WHEN p_a = p_b THEN 'Kontrahent nie może być powiązany sam ze sobą.'
    WHEN EXISTS (SELECT 1 FROM kontrah_self_links
                 WHERE kontrGUID_A = p_a AND Rel = p_kind AND kontrGUID_B <> p_b AND Tylko_1_B = 1)
      THEN 'Wybrany kontrahent może mieć tylko jedno takie powiązanie i już je ma.'
    ELSE '' END;
  IF v_refusal = '' THEN
    INSERT INTO kontrah_self_links (kontrGUID_A, Rel, kontrGUID_B) VALUES (p_a, p_kind, p_b)
      ON DUPLICATE KEY UPDATE Rel = p_kind;
  END IF;
  SELECT v_refusal AS Msg;
END //

-- His first location, at the address of the company: the structured one, else that of his card.
CREATE OR REPLACE PROCEDURE Uzupelnij_Addr_Dostawy(p_new_guid varchar(38), p_kontr_guid varchar(38))
BEGIN
  INSERT INTO erp_area_nodes (GUID, `Type`, KontrGUID, Symbol, Nazwa, GLN)
    SELECT p_new_guid, 'LOC', GUID, Symbol, nazwa, GLN FROM kontrah WHERE GUID = p_kontr_guid;
  INSERT INTO geo_int_adr_link (GUID, objGUID, objTable, geo_int_miejsca_ID, geo_int_adresy_ID, ulica_not_GUS, NrPos,
                                NrLoc, ZipCode, Post_ID, AdrDescr, IDCountry, longitude, latitude)
    SELECT _New_GUID(), p_new_guid, 'erp_area_nodes',
           IFNULL(a.geo_int_miejsca_ID, _Place_Named(k.NazwaMiasta, k.zipcode)), IFNULL(a.geo_int_adresy_ID, ''),
           IFNULL(a.ulica_not_GUS, k.ulica), IFNULL(a.NrPos, ''), IFNULL(a.NrLoc, ''), IFNULL(a.ZipCode, k.zipcode),
           IFNULL(a.Post_ID, ''),
           IFNULL(a.AdrDescr, IF(_Place_Named(k.NazwaMiasta, k.zipcode) = '', k.NazwaMiasta, '')),
           IFNULL(a.IDCountry, k.IsoCountryCode), IFNULL(a.longitude, 0), IFNULL(a.latitude, 0)
    FROM kontrah k LEFT JOIN geo_int_adr_link a ON a.GUID = _Main_Address_Of(k.GUID)
    WHERE k.GUID = p_kontr_guid;
END //

-- Who pays for a contractor, often he himself. The limits are the payer's; what is owed for a contractor are the
-- payer's documents and those that he himself had to pay before.
CREATE OR REPLACE FUNCTION _Payer_Of(p_contractor varchar(38)) RETURNS varchar(38) DETERMINISTIC READS SQL DATA
  RETURN IFNULL((SELECT IF(platnikGUID <> '', platnikGUID, GUID) FROM kontrah WHERE GUID = p_contractor),
                p_contractor) //

-- The contractor's main address; of several, the one that says this.
CREATE OR REPLACE FUNCTION _Main_Address_Saying(p_contractor varchar(38), p_street varchar(255), p_zip varchar(16),
                                                p_town varchar(100),
                                                p_country varchar(8)) RETURNS varchar(38) READS SQL DATA
  RETURN (SELECT GUID FROM geo_int_adr_link
          WHERE objGUID = p_contractor AND objTable = 'kontrah' AND provisional = 0 AND AdrTyp REGEXP '^$|(^|;)F(;|$)'
          ORDER BY _Address_Says(GUID, p_street, p_zip, p_town, p_country) DESC, GUID LIMIT 1) //

CREATE OR REPLACE FUNCTION _Main_Address_Of(p_contractor varchar(38)) RETURNS varchar(38) DETERMINISTIC READS SQL DATA
  RETURN (SELECT _Main_Address_Saying(GUID, ulica, zipcode, NazwaMiasta, IsoCountryCode) FROM kontrah
          WHERE GUID = p_contractor) //

-- The number of an account as it is printed. What is neither Polish nor an IBAN stays as it was typed.
CREATE OR REPLACE FUNCTION _Account_In_Fours(p_number varchar(255)) RETURNS varchar(255) DETERMINISTIC
BEGIN
  DECLARE v_bare varchar(255) DEFAULT REPLACE(p_number, ' ', '');
  DECLARE v_head int DEFAULT CASE WHEN v_bare REGEXP '^[0-9]{26}$' THEN 2
                                  WHEN v_bare REGEXP '^[A-Z]{2}[0-9]{2}[0-9A-Z]{11,30}$' THEN 4 END;
  RETURN IFNULL(CONCAT(LEFT(v_bare, v_head), REGEXP_REPLACE(MID(v_bare, v_head + 1), '(.{1,4})', ' \\1')), p_number);
END //

-- The place of that name; of several the one with that postal code, else a town. Empty when there is none.
CREATE OR REPLACE FUNCTION _Place_Named(p_name varchar(255), p_zip varchar(16)) RETURNS varchar(38) READS SQL DATA
  RETURN IFNULL((SELECT m.ID FROM geo_int_miejsca m WHERE m.Nazwa = p_name
                 ORDER BY m.ID IN (SELECT ID_Miejsca FROM geo_zipcode WHERE ZipCode = p_zip) DESC, m.gus_rm = '96' DESC
                 LIMIT 1), '') //

-- Not every postal code is known; NULL when the town isn't, either.
CREATE OR REPLACE FUNCTION _Voivodeship_Of(p_town varchar(255), p_zip varchar(16)) RETURNS int READS SQL DATA
BEGIN
  DECLARE v_place varchar(38) DEFAULT _Place_Named(p_town, p_zip);
  RETURN IFNULL((SELECT wojew FROM kody_pocztowe WHERE kod = p_zip),
                (SELECT w.idn FROM v_geo_int_miejsca m JOIN wojewodztwa w ON w.nazwa = m.Woj_str WHERE m.ID = v_place));
END //

CREATE OR REPLACE PROCEDURE kontrah_nip24_tools(p_action varchar(100), p2 varchar(255), p3 varchar(255),
                                                p_kontr_guid varchar(38), p5 varchar(255), p_answer longtext)
BEGIN
  CASE p_action
  WHEN 'CLIENT.NIP.PUT.NIP24.amd.ADR' THEN
    CALL _Contractor_From_Register(p_kontr_guid, p_answer);
  ELSE
    CALL _Raise_Unknown_Action('kontrah_nip24_tools', p_action);
  END CASE;
END //

-- The answer is one JSON object: nip, name, regon, street, streetNumber, houseNumber (the flat), postCode, city.
CREATE OR REPLACE PROCEDURE _Contractor_From_Register(p_contractor varchar(38), p_answer longtext)
BEGIN
  DECLARE v_name, v_street, v_number, v_flat, v_zip, v_town varchar(255);
  DECLARE v_address varchar(38) DEFAULT IFNULL(_Main_Address_Of(p_contractor), _New_GUID());
  IF NOT JSON_VALID(p_answer) OR IFNULL(JSON_VALUE(p_answer, '$.name'), '') = '' THEN
    CALL _Raise('Odpowiedź serwisu z danymi firm jest niepełna; karta pozostaje bez zmian.');
  END IF;
  IF NOT EXISTS (SELECT 1 FROM kontrah WHERE GUID = p_contractor
                   AND _Bare_Nip(nip) = _Bare_Nip(JSON_VALUE(p_answer, '$.nip'))) THEN
    CALL _Raise('Odpowiedź serwisu dotyczy innego numeru NIP; karta pozostaje bez zmian.');
  END IF;
  SET v_name = JSON_VALUE(p_answer, '$.name'), v_street = IFNULL(JSON_VALUE(p_answer, '$.street'), ''),
      v_number = IFNULL(JSON_VALUE(p_answer, '$.streetNumber'), ''),
      v_flat = IFNULL(JSON_VALUE(p_answer, '$.houseNumber'), ''),
      v_zip = IFNULL(JSON_VALUE(p_answer, '$.postCode'), ''),
      v_town = IFNULL(JSON_VALUE(p_answer, '$.city'), '');
  UPDATE kontrah SET nazwa = v_name, regon = IFNULL(JSON_VALUE(p_answer, '$.regon'), regon) WHERE GUID = p_contractor;
  IF v_town <> '' THEN
    INSERT INTO geo_int_adr_link (GUID, objGUID, objTable, AdrTyp) VALUES (v_address, p_contractor, 'kontrah', ';F;')
      ON DUPLICATE KEY UPDATE GUID = v_address;
    UPDATE geo_int_adr_link
      SET geo_int_miejsca_ID = _Place_Named(v_town, v_zip), geo_int_adresy_ID = '', ulica_not_GUS = v_street,
          NrPos = v_number, NrLoc = v_flat, ZipCode = v_zip, Post_ID = '',
          AdrDescr = IF(geo_int_miejsca_ID = '', v_town, '')
      WHERE GUID = v_address;
    -- Also when the register of places does not know the town.
    UPDATE kontrah
      SET ulica = _ConcatSTR(IF(v_street = '', v_town, v_street), _ConcatSTR(v_number, v_flat, '/'), ' '),
          zipcode = v_zip,
          NazwaMiasta = v_town, wojewodztwo = IFNULL(_Voivodeship_Of(v_town, v_zip), wojewodztwo)
      WHERE GUID = p_contractor;
  END IF;
END //

DELIMITER ;
