-- The statements of a sub-order's technology; see fr_pr_TOB.sql. Which department cuts and which welds, and at which
-- work centres, the company's settings say.

DELIMITER //

CREATE OR REPLACE FUNCTION _Production_Setting(p_key varchar(255)) RETURNS varchar(255) DETERMINISTIC READS SQL DATA
  RETURN (SELECT REPLACE(ValueA, ', ', ',') FROM IReg
          WHERE idpath = 'Ovra\\SYSTEM\\VEROLAN\\Tesmar' AND idkey = p_key LIMIT 1) //

-- The list is empty for all, one symbol, or "&A&,&B&".
CREATE OR REPLACE FUNCTION _Statement_Names(p_list text, p_symbol varchar(150)) RETURNS boolean DETERMINISTIC
  RETURN p_list IN ('', p_symbol) OR LOCATE(CONCAT(',&', p_symbol, '&,'), CONCAT(',', p_list, ',')) > 0 //

-- Leaves the objects of those drawings and elements. A series or a sub-assembly stays when one of its members does.
CREATE OR REPLACE PROCEDURE _Statement_Keep(p_drawings text, p_elements text)
BEGIN
  DELETE FROM t_st_objects WHERE NOT _Statement_Names(p_drawings, rysunek)
                              OR Def_Obj NOT IN (-2, -3) AND NOT _Statement_Names(p_elements, Element_Symbol);
  IF p_elements <> '' THEN
    DELETE FROM t_st_objects WHERE Def_Obj IN (-2, -3) AND GUID NOT IN (SELECT GUID_serii FROM t_st_objects)
                                                       AND GUID NOT IN (SELECT ParentGUID_tech FROM t_st_objects);
  END IF;
END //

-- t_st_operations: those of the objects, or of them only those of one department. What they cost is NULL for who may
-- not know.
CREATE OR REPLACE PROCEDURE _Statement_Operations(p_department varchar(255))
BEGIN
  DECLARE v_costs boolean DEFAULT _Sees_Costs();
  CREATE OR REPLACE TEMPORARY TABLE t_st_operations (KEY (GUID)) AS
    SELECT t.*, t.Def_Obj IN (3, -2) AS on_detail, o.lp_int AS lp, o.towrsymb AS operacja, o.towrnazwa AS opis,
           o.areaGUID,
           IFNULL(g.Symbol, '') AS gniazdo, IFNULL(g.Nazwa, '') AS nazwa_gniazda, IFNULL(g.Wydzial, '') AS wydzial,
           IF(IFNULL(g.Wydzial, '') = '', 'Bez wydziału', g.NazwaWydzialu) AS nazwa_wydzialu, o.pr_ilosc_seria AS sztuk,
           o.pr_ilosc_mul * o.pr_ilosc_in AS czas_jedn,
           o.pr_ilosc_add AS tpz, o.ilosc AS czas_laczny, IF(v_costs, o.cenanet, NULL) AS cena_RGB,
           IF(v_costs, o.wartnet, NULL) AS wartosc
    FROM t_st_objects t JOIN v_pr_operations o ON o.TobGUID = t.GUID
      LEFT JOIN v_pr_centre g ON g.GUID = o.areaGUID
    WHERE p_department IS NULL OR g.Wydzial = p_department;
END //

CREATE OR REPLACE PROCEDURE fr_pr_TOP(p_code varchar(20), p_case_guid varchar(38), p3 text, p4 text, p5 text,
                                      p_marker varchar(20))
BEGIN
  CALL _Statement_Objects(_Statement_Of_Case(p_case_guid, p_marker));
  CASE
  WHEN p_code IN ('E1', 'E1A') THEN CALL _Statement_Keep(p4, p5);
  WHEN p_code = 'D3A' THEN CALL _Statement_Keep(p4, '');
  WHEN p_code REGEXP '^(D1|D9|ZZ1)' THEN CALL _Statement_Keep(p3, p4);
  ELSE DO 0;
  END CASE;
  CALL _Statement_Operations(CASE WHEN p_code LIKE 'E2%' THEN IFNULL(_Production_Setting('Wydzial_spawania'), '')
                                  WHEN p_code LIKE 'D3%' THEN IFNULL(_Production_Setting('Wydzial_obrobki'), '') END);
  DELETE FROM t_st_operations WHERE CASE
    WHEN p_code IN ('E1', 'E1A') THEN NOT (Def_Obj = 2 AND p3 <> '2' OR Def_Obj = -3 AND p3 <> '1')
    WHEN p_code = 'E3' THEN on_detail
    WHEN p_code IN ('D1', 'D2', 'D8') THEN NOT on_detail
    WHEN p_code = 'D3A' THEN p3 NOT IN ('', operacja) OR p5 NOT IN ('', Asortyment)
    WHEN p_code = 'D4' THEN NOT FIND_IN_SET(gniazdo, _Production_Setting('Gniazda_rozkroju'))
    WHEN p_code = 'D5' THEN p3 NOT IN ('', areaGUID)
    WHEN p_code = 'D6' THEN p3 NOT IN ('', operacja)
    WHEN p_code LIKE 'D9%'
      THEN gniazdo <> SUBSTRING_INDEX(SUBSTRING_INDEX(CONCAT(_Production_Setting('Gniazda_spawania'), ',-,-'), ',',
                                                                            FIELD(p_code, 'D9', 'D9A', 'D9B')), ',', -1)
    ELSE FALSE END;

  CASE
  WHEN p_code IN ('E1', 'E1A', 'D1', 'D3A', 'D3B_1') THEN CALL _Statement_Each_Operation(p_code);
  WHEN p_code IN ('E2A_1', 'E2A_2', 'E2B_1', 'E2B_2', 'E2C', 'E3', 'D2', 'D3B_2', 'D3C', 'D8', 'ZZ1', 'ZZ1GR') THEN
    CALL _Statement_Loads(p_code);
  WHEN p_code IN ('D4', 'D5', 'D6') THEN
    DELETE FROM t_st_objects WHERE IF(GUID_serii = '', GUID, GUID_serii) NOT IN (SELECT GUID FROM t_st_operations);
    CALL _Statement_By_Material(FALSE);
  WHEN p_code = 'D7' THEN
    DELETE FROM t_st_objects WHERE Wymiar_Y = 0 OR shape NOT IN ('', 'P');
    CALL _Statement_By_Material(FALSE);
  WHEN p_code IN ('D9', 'D9A', 'D9B') THEN CALL _Statement_Welded();
  WHEN p_code = 'ZZ1_2' THEN CALL _Statement_Budget(p3 = '' AND p4 = '' AND p_marker = '');
  WHEN p_code = 'OBUN' THEN CALL _Statement_Card(p3);
  ELSE
    CALL _Raise_Unknown_Action('fr_pr_TOP', p_code);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Statement_Each_Operation(p_code varchar(20))
  SELECT CASE p_code
           WHEN 'E1' THEN CONCAT(rysunek, ' / ', symbol, ' ', Nazwa, '    ', _Statement_Amount(pieces, 0), ' szt. po ',
                                 _Statement_Amount(Ilosc_J, 2), ' kg', IF(Def_Obj = -3, ' (podzespół)', ''))
           WHEN 'D1' THEN CONCAT(rysunek, ' / poz. ', nr_poz, ' ', Nazwa,
                                 IF(Def_Obj = -2, ' (seria)', CONCAT(' (', Element_Symbol, ')')),
                                 '    ', Asortyment_Nazwa, ', ', Wymiar_XYZ, ', ', _Statement_Amount(pieces, 0),
                                 ' szt.')
           WHEN 'D3A' THEN ifnullempty(material, 'Bez asortymentu')
           ELSE ifnullempty(drawing, 'Całe zlecenie') END AS Grupa,
         rysunek, symbol, Nazwa, nr_poz, Asortyment_Nazwa, Wymiar_XYZ, Ilosc_J, uwagi, lp, wydzial, gniazdo, operacja,
         opis, sztuk,
         czas_jedn, tpz, czas_laczny
  FROM t_st_operations
  ORDER BY IF(p_code = 'D3A', NATURAL_SORT_KEY(material), ''), rysunek, Rysunek_GUID, IF(on_detail, in_order, ''),
    NATURAL_SORT_KEY(symbol), GUID, lp //

-- Hours and their value, added up. A statement says what its groups are, and which of centre, operation and rate tell
-- its rows apart.
CREATE OR REPLACE PROCEDURE _Statement_Loads(p_code varchar(20))
BEGIN
  DECLARE v_by_centre boolean DEFAULT p_code NOT IN ('E2B_2', 'ZZ1GR');
  DECLARE v_by_operation boolean DEFAULT p_code IN ('E2A_1', 'E2B_1', 'E3', 'D2', 'D8', 'ZZ1');
  DECLARE v_by_rate boolean DEFAULT p_code IN ('E3', 'D2', 'ZZ1');
  DECLARE v_tonnes decimal(24, 9) DEFAULT (SELECT NULLIF(SUM(mass), 0) / 1000 FROM t_st_objects WHERE Def_Obj = 2);
  DECLARE v_hours decimal(24, 6) DEFAULT (SELECT NULLIF(SUM(czas_laczny), 0) FROM t_st_operations);
  SELECT CASE
           WHEN p_code IN ('E2A_1', 'D2') THEN TRIM(CONCAT(gniazdo, ' ', nazwa_gniazda))
           WHEN p_code IN ('E2B_1', 'E2B_2') THEN IF(on_detail, 'Detale i serie', Def_ObjNazwa)
           WHEN p_code = 'E2C' THEN ifnullempty(drawing, 'Całe zlecenie')
           WHEN p_code IN ('E3', 'ZZ1', 'ZZ1GR') THEN TRIM(CONCAT(wydzial, ' ', nazwa_wydzialu))
           WHEN p_code IN ('D3C', 'D8') THEN ifnullempty(Asortyment_Nazwa, 'Bez asortymentu')
           ELSE '' END AS Grupa,
         IF(on_detail, 'Detale i serie', Def_ObjNazwa) AS rodzaj, wydzial, nazwa_wydzialu, gniazdo, nazwa_gniazda,
         operacja,
         MIN(opis) AS opis, COUNT(*) AS operacji, SUM(tpz) AS tpz, SUM(czas_laczny) AS czas_laczny, cena_RGB,
         SUM(wartosc) AS wartosc,
         100 * SUM(czas_laczny) / v_hours AS udzial, SUM(czas_laczny) / v_tonnes AS godz_na_t
  FROM t_st_operations
  GROUP BY Grupa, IF(v_by_centre, areaGUID, ''), IF(v_by_operation, operacja, ''), IF(v_by_rate, cena_RGB, 0)
  ORDER BY NATURAL_SORT_KEY(Grupa), gniazdo, operacja, cena_RGB;
END //

-- What must lie at the welder's place for each element that is worked on there, itself or in its sub-assembly.
CREATE OR REPLACE PROCEDURE _Statement_Welded()
  SELECT CONCAT('Gniazdo ', (SELECT MIN(gniazdo) FROM t_st_operations), ': ', e.rysunek, ' / ', e.symbol, ' ', e.Nazwa,
                '    ',
                _Statement_Amount(e.pieces, 0), ' szt.') AS Grupa,
         d.nr_poz, d.Nazwa, d.Asortyment_Nazwa, d.Wymiar_XYZ, d.gat_stali, d.Ilosc, d.pieces AS razem_sztuk,
         d.mass AS Ilosc_C
  FROM t_st_objects e JOIN t_st_objects d ON d.ParentGUID = e.GUID AND d.Def_Obj = 3
  WHERE e.Def_Obj = 2 AND EXISTS (SELECT 1 FROM t_st_operations o WHERE o.GUID IN (e.GUID, d.GUID, d.GUID_serii)
                                                                     OR o.GUID = e.ParentGUID_tech AND o.Def_Obj = -3)
  ORDER BY e.rysunek, NATURAL_SORT_KEY(e.symbol), e.GUID, d.in_order //

-- The budget is that of the whole object, else of the drawings; a part of the sub-order has only the latter.
CREATE OR REPLACE PROCEDURE _Statement_Budget(p_whole boolean)
BEGIN
  DECLARE v_mass, v_area, v_hours, v_value, v_budget decimal(24, 6);
  SELECT IFNULL(SUM(IF(Def_Obj = 2, mass, 0)), 0), IFNULL(SUM(IF(Def_Obj = 2, area_to_coat, 0)), 0),
         COALESCE(NULLIF(SUM(IF(Def_Obj = 8 AND p_whole, budzet, 0)), 0), NULLIF(SUM(IF(Def_Obj = 1, budzet, 0)), 0))
    INTO v_mass, v_area, v_budget FROM t_st_objects;
  SELECT IFNULL(SUM(czas_laczny), 0), IFNULL(SUM(wartosc), 0) INTO v_hours, v_value FROM t_st_operations;
  IF NOT _Sees_Costs() THEN
    SET v_value = NULL, v_budget = NULL;
  END IF;
  WITH figures (lp, pozycja, wynik, jm) AS (
    SELECT 1, 'Masa elementów', v_mass, 'kg'
    UNION ALL SELECT 2, 'Powierzchnia do pokrycia', v_area, 'm2'
    UNION ALL SELECT 3, 'Godziny technologiczne', v_hours, 'h'
    UNION ALL SELECT 4, 'Pracochłonność tony', 1000 * v_hours / NULLIF(v_mass, 0), 'h/t'
    UNION ALL SELECT 5, 'Wartość robocizny', v_value, 'zł'
    UNION ALL SELECT 6, 'Robocizna na tonę', 1000 * v_value / NULLIF(v_mass, 0), 'zł/t'
    UNION ALL SELECT 7, 'Budżet', v_budget, 'zł'
    UNION ALL SELECT 8, IF(v_budget < v_value, 'Przekroczenie budżetu', 'Pozostaje z budżetu'), ABS(v_budget - v_value),
                     'zł')
  SELECT pozycja, wynik, jm FROM figures WHERE wynik IS NOT NULL ORDER BY lp;
END //

-- The work that a deviation card adds, below what the card says; a card without any still has its row.
CREATE OR REPLACE PROCEDURE _Statement_Card(p_card varchar(38))
  SELECT LEFT(CONCAT_WS('\n', CONCAT_WS(' ', NULLIF(c.nr_zmiany, ''), NULLIF(c.Symbol, ''), c.Nazwa),
                        CONCAT('Rysunek: ', NULLIF(c.ParamA, '')),
                        CONCAT('Zmiany konstrukcji: ', NULLIF(c.Uwagi, '')),
                        CONCAT('Zmiany materiału: ', NULLIF(c.uwagi_techn, ''))), 4000) AS Grupa,
         o.lp, o.wydzial, o.gniazdo, o.operacja, o.opis, o.sztuk, o.tpz, o.czas_laczny, o.wartosc
  FROM pr_tob c LEFT JOIN t_st_operations o ON c.GUID IN (o.GUID, o.ParentGUID)
  WHERE c.GUID = p_card ORDER BY o.GUID, o.lp //
