-- The statements of a sub-order's construction. Their rows come in the order in which they are printed, with the
-- heading of their group in "Grupa"; production/statements/C_Statements.cpp says which columns are shown and added up.

DELIMITER //

CREATE OR REPLACE FUNCTION _Statement_Amount(p_value decimal(24, 6), p_places int) RETURNS varchar(40) DETERMINISTIC
  RETURN REPLACE(REPLACE(FORMAT(p_value, p_places, 'en_US'), ',', ' '), '.', ',') //

-- In mm; empty where it is cut as it is drawn. An allowance is a range: the piece is cut with the most of it, and those
-- of a series with the most that one of them needs.
CREATE OR REPLACE FUNCTION _Size_To_Cut(p_object char(38)) RETURNS varchar(80) READS SQL DATA
  RETURN (SELECT IF((a.longer, a.wider) = (0, 0), '',
                    CONCAT_WS(' × ', _Statement_Amount((t.Wymiar_X + a.longer) * 1000, 0),
                              _Statement_Amount(NULLIF(t.Wymiar_Y + a.wider, 0) * 1000, 0)))
          FROM pr_tob t JOIN (SELECT MAX(GREATEST(naddatek_minX, naddatek_maxX)) AS longer,
                                     MAX(GREATEST(naddatek_minY, naddatek_maxY)) AS wider
                              FROM pr_tob WHERE GUID = p_object OR GUID_serii = p_object) a
          WHERE t.GUID = p_object) //

-- t_st_objects: the objects that a statement is about. The condition is SQL over "tob" and its sub-order "z".
CREATE OR REPLACE PROCEDURE _Statement_Objects(p_condition longtext)
  EXECUTE IMMEDIATE CONCAT("
    CREATE OR REPLACE TEMPORARY TABLE t_st_objects (PRIMARY KEY (GUID), KEY (ParentGUID), KEY (ParentGUID_tech), KEY (GUID_serii)) AS
    SELECT tob.idn, tob.GUID, tob.ParentGUID, tob.ParentGUID_tech, tob.GUID_serii, tob.Case_GUID, z.nrwewn AS zlecenie, tob.Def_Obj,
           tob.Def_ObjNazwa, tob.Symbol AS symbol, tob.Nazwa, tob.Nr_Poz AS nr_poz, LPAD(tob.Nr_Poz, 20, ' ') AS in_order, tob.ver,
           tob.Rysunek_GUID, tob.Rysunek_Symbol AS rysunek, TRIM(CONCAT(tob.Rysunek_Symbol, ' ', tob.Rysunek_Nazwa)) AS drawing,
           tob.Element_GUID, tob.Element_Symbol, tob.Asortyment, tob.Asortyment_Nazwa, tob.ParamA_Str AS gat_stali,
           tob.Atest_ID_Str AS Atest, tob.SymbolTowrNg, tob.Wymiar_XYZ, tob.Wymiar_X, tob.Wymiar_Y, tob.Wymiar_Z, tob.shape,
           CONCAT_WS(', ', NULLIF(tob.Asortyment_Nazwa, ''), NULLIF(tob.ParamA_Str, ''), NULLIF(tob.Atest_ID_Str, '')) AS material,
           tob.wsp_mas, tob.wsp_kor_masy, tob.Ilosc, tob.Ilosc_Seria AS pieces, tob.Ilosc_J, tob.Ilosc_C, tob.ilosc_C_total AS mass,
           tob.Ilosc_C_Agg, tob.Ilosc_Seria * tob.Masa_Komas AS mass_to_draw, tob.pow_pokr_J, tob.pow_pokr_C AS area, tob.Ilosc_Seria * tob.DoPokrycia_J AS area_to_coat,
           LEFT(IFNULL(tob.Uwagi, ''), 250) AS uwagi, tob.marszruta, tob.DeadLine, tob.OsobaGUID, tob.znacznik_tob,
           IF(tob.Budzet_na_t = 0, tob.budzet, ROUND(tob.Budzet_na_t * tob.ilosc_C_total / 1000, 4)) AS budzet
    FROM v_pr_tob tob JOIN crm_commisions z ON z.GUID = tob.Case_GUID WHERE ", p_condition) //

CREATE OR REPLACE FUNCTION _Statement_Of_Case(p_case varchar(38), p_marker varchar(20)) RETURNS text DETERMINISTIC
  RETURN CONCAT('tob.Case_GUID = ', QUOTE(p_case),
                IF(p_marker = '', '', CONCAT(' AND tob.znacznik_tob = ', QUOTE(p_marker)))) //

CREATE OR REPLACE PROCEDURE fr_pr_TOB(p_code varchar(20), p_case_guid varchar(38), p_drawing_guid varchar(38),
                                      p_element_guid varchar(38), p_filter longtext, p_marker varchar(20))
BEGIN
  IF RIGHT(p_code, 4) = '_SUM' THEN
    -- Without a word about numbers it is the one sub-order. The filter also says which ones the user sees.
    CALL _Statement_Objects(CONCAT(_Check_Condition(p_filter), ' AND ', IF(p_filter LIKE '%nrwewn%', 'z.deleted = 0',
      _Statement_Of_Case(p_case_guid, ''))));
  ELSE
    CALL _Statement_Objects(_Statement_Of_Case(p_case_guid, p_marker));
    DELETE FROM t_st_objects WHERE Def_Obj = 3
      AND NOT (p_drawing_guid IN ('', Rysunek_GUID) AND p_element_guid IN ('', Element_GUID)
               AND p_filter IN ('', Asortyment));
  END IF;
  CASE
  WHEN p_code IN ('W1s', 'W1u', 'W1U_KOO', 'W1u_SUM') THEN
    SELECT CONCAT('Zlecenie ', zlecenie) AS Grupa, rysunek AS parent_symbol, symbol, Nazwa, pieces AS Ilosc, Ilosc_J,
           mass AS Ilosc_C, pow_pokr_J, area AS pow_pokr_C
    FROM t_st_objects WHERE Def_Obj = 2 AND (p_code <> 'W1U_KOO' OR znacznik_tob = 1) -- made by a co-operator
    ORDER BY zlecenie, rysunek, NATURAL_SORT_KEY(symbol);
  WHEN p_code IN ('W2', 'W2NoSort') THEN CALL _Statement_Materials(p_code = 'W2');
  WHEN p_code = 'W3' THEN CALL _Statement_Drawings();
  WHEN p_code = 'W4' THEN CALL _Statement_Mass_Check();
  WHEN p_code IN ('W5s', 'W5s_SUM') THEN CALL _Statement_By_Material(FALSE);
  WHEN p_code IN ('W6', 'W6_SUM') THEN CALL _Statement_By_Material(TRUE);
  WHEN p_code = 'W7' THEN
    -- What is bought by the piece has no dimensions.
    DELETE FROM t_st_objects WHERE (Wymiar_X, Wymiar_Y, Wymiar_Z) <> (0, 0, 0) AND Asortyment NOT IN (
      SELECT a.GUID FROM erp_asort_types a JOIN erp_asort_types f ON f.GUID = a.ParentGUID
      WHERE f.Nazwa LIKE '%złączn%');
    CALL _Statement_By_Material(FALSE);
  WHEN p_code = 'W5u' THEN
    SELECT SymbolTowrNg, Asortyment_Nazwa, gat_stali, Atest, wsp_mas, SUM(mass) AS Ilosc_C,
           SUM(mass_to_draw) AS Masa_C_Komas, SUM(area) AS Pow_Pokr
    FROM t_st_objects WHERE Def_Obj = 3 GROUP BY material, SymbolTowrNg, wsp_mas
    ORDER BY NATURAL_SORT_KEY(material), SymbolTowrNg;
  WHEN p_code IN ('S1', 'S5') THEN CALL _Statement_Elements();
  WHEN p_code IN ('S2', 'S3') THEN CALL _Statement_Series();
  WHEN p_code = 'S4' THEN CALL _Statement_Weight_Classes();
  ELSE
    CALL _Raise_Unknown_Action('fr_pr_TOB', p_code);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Statement_Materials(p_sorted boolean)
  SELECT CONCAT(d.rysunek, ' / ', e.Symbol, ' ', e.Nazwa, '    Szt.elem.: ', _Statement_Amount(e.Ilosc_Seria, 0),
                '  Masa jedn.: ', _Statement_Amount(e.Ilosc_J, 2), ' kg  Masa cał.: ',
                _Statement_Amount(e.ilosc_C_total, 2),
                ' kg  Pow.pokr: ', _Statement_Amount(e.pow_pokr_C, 2), ' m2') AS Grupa,
         d.nr_poz, d.Nazwa, d.Asortyment_Nazwa, d.Wymiar_XYZ, d.gat_stali, d.Atest, d.wsp_kor_masy, d.Ilosc_J, d.Ilosc,
         d.Ilosc_C,
         d.mass AS Masa_zlec, d.uwagi
  FROM t_st_objects d JOIN pr_tob e ON e.GUID = d.ParentGUID WHERE d.Def_Obj = 3
  ORDER BY IF(p_sorted, CONCAT(d.rysunek, ' ', NATURAL_SORT_KEY(e.Symbol)), ''), e.idn, IF(p_sorted, d.in_order, ''),
    d.idn //

CREATE OR REPLACE PROCEDURE _Statement_Drawings()
  SELECT r.symbol AS Symbol, r.Nazwa, r.ver, IFNULL(SUM(e.pieces), 0) AS elementow, IFNULL(SUM(e.mass), 0) AS Ilosc_C,
         IFNULL(SUM(e.area), 0) AS Pow_Pokr, (SELECT CONCAT(Nazwisko, ' ', Imie1) FROM osoby
                                              WHERE GUID = r.OsobaGUID) AS technolog
  FROM t_st_objects r LEFT JOIN t_st_objects e ON e.ParentGUID = r.GUID AND e.Def_Obj = 2
  WHERE r.Def_Obj = 1 GROUP BY r.GUID ORDER BY NATURAL_SORT_KEY(r.symbol) //

-- The mass of each element beside that of its details; more than half a per cent apart is marked.
CREATE OR REPLACE PROCEDURE _Statement_Mass_Check()
  SELECT e.rysunek, e.symbol, e.Nazwa, e.pieces AS Ilosc, e.Ilosc_J, e.mass AS Ilosc_C,
         IFNULL(SUM(d.Ilosc_C), 0) AS Ilosc_C_Detali,
         IFNULL(SUM(d.ilosc_C_total), 0) AS MasaNaWykazie, COUNT(d.GUID) AS ilosc_pozycji_detali,
         e.Ilosc_J / NULLIF(SUM(d.Ilosc_C), 0) AS Wspl_Ilosci_J,
         IFNULL(ABS(e.Ilosc_J / NULLIF(SUM(d.Ilosc_C), 0) - 1) > 0.005, TRUE) AS niezgodne
  FROM t_st_objects e LEFT JOIN pr_tob d ON d.ParentGUID = e.GUID AND d.Def_Obj = 3
  WHERE e.Def_Obj = 2 GROUP BY e.GUID ORDER BY e.rysunek, NATURAL_SORT_KEY(e.symbol) //

-- Details by what they are made of, the longest first, as they are cut. Equal positions of a drawing are one row,
-- unless each element is to be seen.
CREATE OR REPLACE PROCEDURE _Statement_By_Material(p_by_element boolean)
  SELECT CONCAT(material, IF(wsp_mas = 0, '', CONCAT('    Przel.masy: ', _Statement_Amount(wsp_mas, 4)))) AS Grupa,
         zlecenie, rysunek,
         IF(p_by_element, Element_Symbol, '') AS Parent_Symbol, nr_poz, MIN(Nazwa) AS Nazwa, Asortyment_Nazwa,
         Wymiar_XYZ, shape, _Size_To_Cut(GUID) AS Wymiar_Brutto,
         MAX(Ilosc) AS Ilosc, SUM(pieces) AS razem_sztuk, Ilosc_J, SUM(mass) AS Ilosc_C,
         SUM(mass_to_draw) AS Masa_C_Komas,
         SUM(area) AS Pow_Pokr, LEFT(GROUP_CONCAT(DISTINCT NULLIF(uwagi, '') SEPARATOR '; '), 250) AS uwagi
  FROM t_st_objects WHERE Def_Obj = 3
  GROUP BY material, wsp_mas, Rysunek_GUID, IF(p_by_element, GUID, ''), nr_poz, Wymiar_XYZ, Wymiar_Brutto, shape,
    Ilosc_J
  ORDER BY NATURAL_SORT_KEY(material), wsp_mas, Wymiar_X DESC, Wymiar_Y DESC, zlecenie, rysunek, in_order,
    Parent_Symbol //

CREATE OR REPLACE PROCEDURE _Statement_Elements()
  SELECT e.drawing AS Grupa, e.symbol, e.Nazwa, e.pieces AS Ilosc, e.mass AS Ilosc_C, e.marszruta,
         DATE(COALESCE(e.DeadLine, (SELECT DeadLine FROM pr_tob WHERE GUID = e.Rysunek_GUID),
                       (SELECT EndTime FROM crm_commisions WHERE GUID = e.Case_GUID))) AS termin,
         LEFT(GROUP_CONCAT(o.towrsymb, ' (', _Statement_Amount(o.ilosc, 2), ')' ORDER BY o.lp_int SEPARATOR '; '),
              250) AS operacje,
         IFNULL(SUM(o.ilosc), 0) AS czas_laczny
  FROM t_st_objects e LEFT JOIN v_pr_operations o ON o.TobGUID = e.GUID
  WHERE e.Def_Obj = 2 GROUP BY e.GUID ORDER BY e.drawing, NATURAL_SORT_KEY(e.symbol) //

-- A series is one row, and so is a detail that belongs to none. Operations are those of the series.
CREATE OR REPLACE PROCEDURE _Statement_Series()
  SELECT d.drawing AS Grupa, d.nr_poz, d.Nazwa, d.Asortyment_Nazwa, d.Wymiar_XYZ, d.gat_stali,
         IF(d.GUID_serii = '', '', 'seria') AS seria,
         LEFT(GROUP_CONCAT(d.Element_Symbol, ' (', _Statement_Amount(d.pieces, 0), ')'
                           ORDER BY d.Element_Symbol SEPARATOR ', '), 250) AS elementy,
         SUM(d.pieces) AS razem_sztuk, SUM(d.mass) AS Ilosc_C, made.marszruta,
         (SELECT LEFT(GROUP_CONCAT(towrsymb ORDER BY lp_int SEPARATOR ', '), 250)
          FROM v_pr_operations WHERE TobGUID = made.GUID) AS operacje
  FROM t_st_objects d JOIN pr_tob made ON made.GUID = IF(d.GUID_serii = '', d.GUID, d.GUID_serii)
  WHERE d.Def_Obj = 3 GROUP BY made.GUID ORDER BY d.drawing, d.in_order, elementy //

-- By the mass of one piece: what a man carries, what needs a hoist, what a crane.
CREATE OR REPLACE PROCEDURE _Statement_Weight_Classes()
  SELECT ELT(1 + INTERVAL(Ilosc_J, 20, 50, 100, 500, 1000, 3000), 'I: poniżej 20 kg', 'II: od 20 do 50 kg',
             'III: od 50 do 100 kg',
             'IV: od 100 do 500 kg', 'V: od 500 do 1000 kg', 'VI: od 1000 do 3000 kg',
             'VII: 3000 kg i więcej') AS Grupa,
         rysunek, symbol, Nazwa, pieces AS Ilosc, Ilosc_J, mass AS Ilosc_C,
         100 * mass / NULLIF(SUM(mass) OVER (), 0) AS udzial
  FROM t_st_objects WHERE Def_Obj = 2 ORDER BY Ilosc_J, symbol //
