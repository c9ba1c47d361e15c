-- The construction of the hall in Gorzów: columns, roof girders, purlins. The last group of a key reads sub-order,
-- drawing, element and detail, two digits each.
-- After: contracts, dictionaries, persons

-- A plate is measured by length and width, and its factors are of a square metre; all else by its length alone.
INSERT INTO erp_asort_types (GUID, ParentGUID, IS_Folder, Symbol, Nazwa)
  VALUES ('{42000000-0000-4000-8000-000000000005}', '*', 1, 'WY', 'Wyroby hutnicze według wymiarów')
ON DUPLICATE KEY UPDATE GUID = erp_asort_types.GUID;

INSERT INTO erp_asort_types (GUID, ParentGUID, Symbol, Towr_Symb, Nazwa, ParamA_Slownik_GUID, jednostka, w_teor, w_pow,
                             w_komas, ParamInt1)
WITH sizes (nr, symbol, name, mass, area, cleaning) AS (VALUES
  (101, 'BL6', 'Blacha 6', 47.1, 2, 0), (102, 'BL8', 'Blacha 8', 62.8, 2, 0), (103, 'BL10', 'Blacha 10', 78.5, 2, 0),
  (104, 'BL12', 'Blacha 12', 94.2, 2, 0), (105, 'BL20', 'Blacha 20', 157, 2, 0), (106, 'BL25', 'Blacha 25', 196.25, 2, 0),
  (111, 'HEA160', 'HEA 160', 30.4, 0.906, 0), (112, 'HEA200', 'HEA 200', 42.3, 1.136, 0),
  (113, 'HEA300', 'HEA 300', 88.3, 1.717, 0), (114, 'IPE160', 'IPE 160', 15.8, 0.623, 0),
  (115, 'IPE200', 'IPE 200', 22.4, 0.768, 0), (116, 'UPN140', 'UPN 140', 16, 0.489, 0),
  (117, 'L60', 'Kątownik 60x60x6', 5.42, 0.233, 0), (118, 'L100', 'Kątownik 100x100x8', 12.2, 0.39, 0),
  (121, 'RK60', 'Profil 60x60x4', 6.71, 0.226, 1), (122, 'RK80', 'Profil 80x80x4', 9.22, 0.306, 1),
  (123, 'RK120', 'Profil 120x120x6', 20.7, 0.459, 1), (124, 'PR20', 'Pręt 20', 2.47, 0.063, 1))
SELECT CONCAT('{42000000-0000-4000-8000-', LPAD(nr, 12, '0'), '}'), '{42000000-0000-4000-8000-000000000005}', symbol,
       symbol, name, 'G_STALI', IF(nr < 110, 2, 14), mass, area, IF(nr < 110, 1.1, 1.04), cleaning
FROM sizes
ON DUPLICATE KEY UPDATE GUID = erp_asort_types.GUID;

CREATE OR REPLACE TEMPORARY TABLE hall_elements AS
WITH elements (nr, symbol, name, pieces, shape, length) AS (VALUES
  (30101, 'S-1', 'Słup główny w osi A', 7, 'column', 7850), (30102, 'S-2', 'Słup główny w osi E', 7, 'column', 7850),
  (30103, 'S-3', 'Słup pola stężonego', 4, 'column', 7850), (30104, 'S-4', 'Słup narożny', 4, 'column', 7620),
  (30201, 'SS-1', 'Słup szczytowy w osi B', 2, 'gable', 8240), (30202, 'SS-2', 'Słup szczytowy w osi C', 2, 'gable', 8720),
  (30203, 'SS-3', 'Słup szczytowy w osi D', 2, 'gable', 8240), (30204, 'SS-4', 'Słupek bramy', 4, 'gable', 4650),
  (30301, 'ST-1', 'Stężenie dolne', 8, 'brace', 6780), (30302, 'ST-2', 'Stężenie górne', 8, 'brace', 6540),
  (30303, 'ST-3', 'Stężenie szczytu', 4, 'brace', 7120), (30304, 'TR-1', 'Tężnik okapowy', 20, 'strut', 5760),
  (30305, 'TR-2', 'Tężnik pośredni', 4, 'strut', 5680),
  (40101, 'D-1L', 'Dźwigar, połowa lewa', 7, 'truss', 11960), (40102, 'D-1P', 'Dźwigar, połowa prawa', 7, 'truss', 11960),
  (40103, 'D-2L', 'Dźwigar pola stężonego, połowa lewa', 2, 'truss', 11960),
  (40104, 'D-2P', 'Dźwigar pola stężonego, połowa prawa', 2, 'truss', 11960),
  (40201, 'RS-1', 'Rygiel szczytowy skrajny', 4, 'beam', 6020), (40202, 'RS-2', 'Rygiel szczytowy środkowy', 4, 'beam', 5980),
  (40203, 'RS-3', 'Wymian pod centralę', 2, 'beam', 5840), (40204, 'RS-4', 'Wymian świetlika', 6, 'beam', 2940),
  (40301, 'SP-1', 'Stężenie połaciowe poprzeczne', 32, 'brace', 6480),
  (40302, 'SP-2', 'Stężenie połaciowe podłużne', 16, 'brace', 6420),
  (40303, 'TK-1', 'Tężnik kalenicowy', 10, 'strut', 5820), (40304, 'TK-2', 'Tężnik pasa dolnego', 20, 'strut', 5860),
  (50101, 'P-1', 'Płatew pośrednia', 64, 'purlin', 5990), (50102, 'P-2', 'Płatew skrajnego pola', 16, 'purlin', 6240),
  (50103, 'P-3', 'Płatew okapowa', 20, 'purlin', 5990), (50104, 'P-4', 'Płatew kalenicowa', 20, 'purlin', 5990),
  (50201, 'R-1', 'Rygiel ściany podłużnej', 54, 'rail', 5980), (50202, 'R-2', 'Rygiel ściany szczytowej', 20, 'rail', 5920),
  (50203, 'R-3', 'Rygiel podokienny', 12, 'rail', 5980), (50204, 'R-4', 'Nadproże bramy', 2, 'rail', 4200),
  (50205, 'R-5', 'Nadproże drzwi', 4, 'rail', 1300))
SELECT * FROM elements;

-- The members without a length are as long as their element, and have a position of their own in each.
CREATE OR REPLACE TEMPORARY TABLE hall_details AS
WITH details (shape, nr, position, name, pieces, assortment, length, width) AS (VALUES
  ('column', 1, 0, 'Trzon', 1, 113, 0, 0), ('column', 2, 11, 'Blacha podstawy', 1, 106, 560, 420),
  ('column', 3, 12, 'Blacha głowicy', 1, 105, 340, 320), ('column', 4, 13, 'Żebro podstawy', 4, 104, 200, 120),
  ('column', 5, 14, 'Żebro trzonu', 4, 103, 260, 140), ('column', 6, 15, 'Stolik rygla', 3, 118, 160, 0),
  ('column', 7, 16, 'Blacha węzłowa tężnika', 2, 103, 220, 160), ('column', 8, 17, 'Ostroga', 1, 111, 150, 0),
  ('column', 9, 18, 'Podkładka kotwy', 4, 105, 90, 90),
  ('gable', 1, 0, 'Trzon', 1, 112, 0, 0), ('gable', 2, 11, 'Blacha podstawy', 1, 105, 320, 280),
  ('gable', 3, 12, 'Blacha głowicy', 1, 104, 220, 200), ('gable', 4, 13, 'Żebro', 2, 102, 170, 95),
  ('gable', 5, 14, 'Stolik rygla', 6, 118, 160, 0), ('gable', 6, 15, 'Podkładka kotwy', 2, 104, 70, 70),
  ('brace', 1, 0, 'Pręt', 1, 124, 0, 0), ('brace', 2, 11, 'Blacha końcowa', 2, 103, 180, 80),
  ('brace', 3, 12, 'Nakładka', 4, 101, 100, 40),
  ('strut', 1, 0, 'Rura', 1, 122, 0, 0), ('strut', 2, 21, 'Zaślepka', 2, 102, 90, 90),
  ('strut', 3, 22, 'Blacha przyłączeniowa', 2, 103, 140, 90),
  ('truss', 1, 0, 'Pas górny', 1, 111, 0, 0), ('truss', 2, 11, 'Pas dolny', 1, 123, 10480, 0),
  ('truss', 3, 12, 'Krzyżulec podporowy', 1, 122, 1840, 0), ('truss', 4, 13, 'Krzyżulec', 3, 122, 1960, 0),
  ('truss', 5, 14, 'Krzyżulec', 2, 121, 2120, 0), ('truss', 6, 15, 'Krzyżulec', 2, 121, 2290, 0),
  ('truss', 7, 16, 'Słupek kalenicowy', 1, 121, 1880, 0), ('truss', 8, 17, 'Blacha czołowa pasa górnego', 1, 105, 280, 200),
  ('truss', 9, 18, 'Blacha czołowa pasa dolnego', 1, 106, 260, 260), ('truss', 10, 19, 'Blacha podporowa', 1, 105, 300, 240),
  ('truss', 11, 20, 'Żebro podporowe', 2, 104, 134, 75), ('truss', 12, 21, 'Stolik płatwi', 6, 118, 150, 0),
  ('truss', 13, 22, 'Blacha węzłowa stężenia', 4, 103, 200, 150),
  ('beam', 1, 0, 'Belka', 1, 115, 0, 0), ('beam', 2, 11, 'Blacha czołowa', 2, 104, 240, 120),
  ('beam', 3, 12, 'Żebro', 4, 102, 183, 45), ('beam', 4, 13, 'Stolik płatwi', 3, 118, 100, 0),
  ('purlin', 1, 0, 'Płatew', 1, 114, 0, 0), ('purlin', 2, 11, 'Nakładka styku', 2, 101, 300, 120),
  ('purlin', 3, 12, 'Uchwyt ściągu', 2, 117, 80, 0),
  ('rail', 1, 0, 'Rygiel', 1, 116, 0, 0), ('rail', 2, 11, 'Blacha końcowa', 2, 102, 140, 60),
  ('rail', 3, 12, 'Uchwyt wieszaka', 1, 117, 60, 0))
SELECT e.nr * 100 + d.nr AS nr, IF(d.position = 0, e.nr % 100, d.position) AS position, d.name, d.pieces, d.assortment,
       IF(d.length = 0, e.length, d.length) AS length, d.width
FROM hall_elements e JOIN details d USING (shape);

INSERT INTO pr_tob (GUID, ParentGUID, ParentGUID_tech, Case_GUID, Def_Obj, Img_Idx, Symbol, Nazwa, Nr_Poz, Ilosc,
                    pow_pokr_J_auto, pow_pokr_proc, Asortyment, ParamA, Atest_ID, Jednostka, wsp_mas, wsp_pow, wsp_komas,
                    wyroznik_grubosc, Wymiar_X, Wymiar_Y, naddatek_minX, naddatek_maxX, naddatek_minY, naddatek_maxY, shape, Wymiar_XYZ,
                    ilosc_warstw)
WITH drawings (nr, symbol, name) AS (VALUES
  (301, 'KS-01', 'Słupy główne'), (302, 'KS-02', 'Słupy ścian szczytowych'), (303, 'KS-03', 'Stężenia i tężniki ścian'),
  (401, 'KD-01', 'Dźwigary kratowe'), (402, 'KD-02', 'Rygle szczytowe i wymiany'), (403, 'KD-03', 'Stężenia dachu'),
  (501, 'KP-01', 'Płatwie'), (502, 'KP-02', 'Rygle ścienne')),
objects (nr, above, kind, symbol, name, pieces, assortment, length, width) AS (
  SELECT SUBSTRING(GUID, 36, 2) * 1000000, 0, 8, nrwewn, Temat, 1, 0, 0, 0 FROM crm_commisions
    WHERE nrwewn IN ('P-101/1/1', 'P-101/1/2', 'P-101/1/3') AND GUID LIKE '{60000000-%'
  UNION ALL SELECT nr * 10000, nr DIV 100 * 1000000, 1, symbol, name, 1, 0, 0, 0 FROM drawings
  UNION ALL SELECT nr * 100, nr DIV 100 * 10000, 2, symbol, name, pieces, 0, 0, 0 FROM hall_elements
  UNION ALL SELECT nr, nr DIV 100 * 100, 3, position, name, pieces, assortment, length, width FROM hall_details),
-- Base plates are milled. Bracings are galvanised elsewhere, and the feet of the gable columns stand in concrete.
keyed AS (SELECT *, IF(above = 0, '', CONCAT('{74000000-0000-4000-8000-', LPAD(above, 12, '0'), '}')) AS parent,
                 IF(name = 'Blacha podstawy', 0.005, 0) AS allowance, CASE WHEN kind = 8 THEN 3 WHEN nr = 3030000 THEN 0 END AS layers,
                 CASE WHEN kind <> 2 THEN 0 WHEN name LIKE 'Słup szczytowy%' THEN 0.9 ELSE 1 END AS coated FROM objects)
SELECT CONCAT('{74000000-0000-4000-8000-', LPAD(CAST(o.nr AS INT), 12, '0'), '}'), o.parent, o.parent,
       CONCAT('{60000000-0000-4000-8000-', LPAD(o.nr DIV 1000000, 12, '0'), '}'), o.kind, o.kind % 8, o.symbol, o.name,
       IF(o.kind = 3, o.symbol, ''), o.pieces, o.kind = 2, o.coated, IFNULL(a.GUID, ''),
       CASE WHEN o.kind <> 3 THEN '' WHEN o.assortment IN (101, 102, 116, 117, 118) THEN 'S235JR' ELSE 'S355J2' END,
       CASE WHEN o.kind <> 3 THEN '' WHEN o.assortment IN (101, 102, 116, 117, 118) THEN '2.2' ELSE '3.1' END,
       IFNULL(a.jednostka, 0), IFNULL(a.w_teor, 1), IFNULL(a.w_pow, 1), IFNULL(a.w_komas, 1), IFNULL(a.ParamInt1, 0),
       o.length / 1000, o.width / 1000, o.allowance, o.allowance, o.allowance, o.allowance, IF(o.width = 0, '', 'P'),
       IF(o.length = 0, '', CONCAT(REPLACE(FORMAT(o.length, 0), ',', ' '), ' mm',
                                   IF(o.width = 0, '', CONCAT(' × ', o.width, ' mm')))), o.layers
FROM keyed o LEFT JOIN erp_asort_types a
  ON o.kind = 3 AND a.GUID = CONCAT('{42000000-0000-4000-8000-', LPAD(o.assortment, 12, '0'), '}')
ORDER BY o.nr
ON DUPLICATE KEY UPDATE GUID = pr_tob.GUID;

CALL _TOB_Recalc('{60000000-0000-4000-8000-000000000003}');
CALL _TOB_Recalc('{60000000-0000-4000-8000-000000000004}');
CALL _TOB_Recalc('{60000000-0000-4000-8000-000000000005}');
