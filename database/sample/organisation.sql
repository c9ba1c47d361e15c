-- How the company is organised, and what it calls things: departments, brigades, bonuses, days off, categories, features
-- and the assortment that goods are made from.
-- After: contractors, goods
INSERT INTO erp_division_schema (GUID, ParentGUID, `Type`, Symbol, Nazwa) VALUES
  ('ZARZAD', 'FIRMA', 'ZARZ', 'ZA', 'Zarząd'),
  ('HANDEL', 'FIRMA', 'HANDL', 'HA', 'Dział handlowy'),
  ('ZAOPATRZENIE', 'FIRMA', 'ZAOP', 'ZO', 'Zaopatrzenie'),
  ('KSIEGOWOSC', 'FIRMA', 'FK', 'FK', 'Księgowość')
ON DUPLICATE KEY UPDATE GUID = erp_division_schema.GUID;

INSERT INTO erp_workgroups (GUID, Symbol, Nazwa, areaGUID, GUID_division)
WITH brigades (nr, place, symbol, name) AS (VALUES
  (1, 'CNC', 'B-CNC', 'Brygada cięcia'),
  (2, 'SP1', 'B-SP1', 'Spawacze, zmiana I'),
  (3, 'SP2', 'B-SP2', 'Spawacze, zmiana II'),
  (4, 'MAL', 'B-MAL', 'Malarze')
)
SELECT CONCAT('{41000000-0000-4000-8000-', LPAD(nr, 12, '0'), '}'), b.symbol, name, a.GUID, a.divGUID
FROM brigades b JOIN v_pr_centre a ON a.Symbol = b.place
ON DUPLICATE KEY UPDATE GUID = erp_workgroups.GUID;

-- Work centres earn more in the months of the season.
INSERT INTO erp_area_nodes_ext (areaGUID, rok, miesiac, proc_premii)
  SELECT GUID, YEAR(CURRENT_DATE), m.seq, IF(`Type` = 'G', 10 + 5 * (m.seq BETWEEN 4 AND 10), 0)
  FROM erp_area_nodes JOIN seq_1_to_12 m WHERE `Type` IN ('W', 'G') AND GUID <> 'NoName'
ON DUPLICATE KEY UPDATE areaGUID = erp_area_nodes_ext.areaGUID;

-- Days that the company has declared free or worked; feasts are added by the program.
INSERT INTO kalendarz (data, roboczy, opis) VALUES
  ('2026-08-14', 0, 'Dzień wolny za święto w sobotę 15 sierpnia'),
  ('2026-12-28', 0, 'Dzień wolny za święto w sobotę 26 grudnia'),
  ('2026-11-28', 1, 'Inwentaryzacja')
ON DUPLICATE KEY UPDATE data = kalendarz.data;

-- Categories: what they are called, their values, and who has which.
UPDATE slowniki_pierwotne_def d
  JOIN (WITH names (GUID, name) AS (VALUES
    ('KatCol0_0', 'Trasa'), ('KatCol0_1', 'Segment klienta'), ('KatCol0_2', 'Kierowca'), ('KatCol0_3', 'Region'),
    ('KatCol1_0', 'Grupa materiałowa')
  ) SELECT * FROM names) n ON n.GUID = d.GUID
  SET d.Nazwa = n.name, d.uniqueValue = 1 WHERE d.Nazwa = '';

INSERT INTO katcols (typ, colnr, klucz, valuex, descr) VALUES
  (0, 1, 1, 'Gniezno i Poznań', 'Poniedziałek i czwartek'),
  (0, 1, 2, 'S5 i A1 na północ', 'Wtorek'),
  (0, 1, 3, 'A2 i S8', 'Środa'),
  (0, 1, 4, 'Przewoźnik', 'Poza trasami własnego samochodu'),
  (0, 2, 1, 'Generalny wykonawca', 'Hale i duże konstrukcje'),
  (0, 2, 2, 'Deweloper', 'Balustrady i schody w budynkach mieszkalnych'),
  (0, 2, 3, 'Warsztat', 'Kupuje materiał i usługi cięcia'),
  (0, 3, 1, 'Źrebiec, PGN 4K21', 'Wielkopolska'),
  (0, 3, 2, 'Dąbek, PGN 7H08', 'Północ'),
  (0, 3, 3, 'Przewoźnik krajowy', ''),
  (0, 3, 4, 'Spedytor międzynarodowy', ''),
  (0, 4, 1, 'Wielkopolska', ''),
  (0, 4, 2, 'Północ', 'Pomorskie, zachodniopomorskie, kujawsko-pomorskie, warmińsko-mazurskie'),
  (0, 4, 3, 'Południe i wschód', ''),
  (0, 4, 4, 'Zagranica', ''),
  (1, 1, 1, 'Stal czarna', ''),
  (1, 1, 2, 'Stal nierdzewna', ''),
  (1, 1, 3, 'Materiały pomocnicze', 'Złącza, farby, spawalnictwo'),
  (1, 1, 4, 'Wyroby własne', '')
ON DUPLICATE KEY UPDATE typ = katcols.typ;

UPDATE kontrah SET katcol1 = 1 + idn % 3,
    katcol2 = CASE WHEN IsoCountryCode <> 'PL' THEN 4 WHEN Wojewodztwo = 15 THEN 1
                   WHEN Wojewodztwo IN (2, 11, 14, 16) THEN 2 ELSE 3 END,
    katcol3 = katcol2, katcol0 = IF(katcol2 < 3 OR Wojewodztwo IN (5, 7), LEAST(katcol2, 3), 4)
  WHERE odbiorca = 1 AND katcol0 = 0 AND katcol1 = 0 AND katcol2 = 0;
UPDATE TowrNg SET katcol0 = CASE WHEN usluga > 7 THEN 4 WHEN Nazwa LIKE '%1.4%' OR Nazwa LIKE '%nierdzewn%' THEN 2
    WHEN TreeNode LIKE '*|Materiały%' THEN 1 ELSE 3 END
  WHERE katcol0 = 0 AND TreeNode LIKE '*|%' AND usluga <> 1;

-- Features of contractors, goods and offers.
INSERT INTO erp_cechy_def (idn, nazwa, kontekst_tabel, ma_DataOd, ma_DataDo, radio_button, EditValue, priorytet) VALUES
  (1, 'Certyfikaty', 'kontrah;', 1, 1, 0, 1, 1),
  (2, 'Sposób współpracy', 'kontrah;', 0, 0, 1, 0, 2),
  (3, 'Powłoka', 'TowrNg;towrng_instancje;', 0, 0, 1, 0, 1),
  (4, 'Parametry', 'TowrNg;towrng_instancje;', 0, 0, 0, 2, 2),
  (5, 'Ślad środowiskowy w 100 g', 'TowrNg;towrng_instancje;rcng;', 0, 0, 0, 2, 3),
  (6, 'Warunki dostawy', 'oferty;', 0, 0, 0, 1, 0)
ON DUPLICATE KEY UPDATE idn = erp_cechy_def.idn;

INSERT INTO erp_cechy (idn, IdnCechyDef, priorytet, opis) VALUES
  (1, 1, 1, 'EN 1090-2'), (2, 1, 2, 'ISO 9001'), (3, 1, 3, 'ISO 3834-2'),
  (4, 2, 1, 'umowa ramowa'), (5, 2, 2, 'pojedyncze zamówienia'),
  (6, 3, 1, 'bez powłoki'), (7, 3, 2, 'ocynk ogniowy'), (8, 3, 3, 'farba proszkowa'),
  (9, 4, 1, 'granica plastyczności [MPa]'), (10, 4, 2, 'udarność [J]'),
  (11, 5, 1, 'emisja CO2 [g]'), (12, 5, 2, 'energia wbudowana [kJ]'),
  (13, 6, 1, 'z transportem'), (14, 6, 2, 'termin dostawy')
ON DUPLICATE KEY UPDATE idn = erp_cechy.idn;

INSERT INTO erp_cechy_links (objGUID, objTable, Cecha_IDN, `Value`, DataOd, DataDo)
  SELECT GUID, 'kontrah', 1 + idn % 3, CONCAT('PL/', 1000 + idn), CURRENT_DATE - INTERVAL idn MONTH,
         CURRENT_DATE - INTERVAL idn MONTH + INTERVAL 3 YEAR
  FROM kontrah WHERE dostawca = 1 AND idn < 60
ON DUPLICATE KEY UPDATE objGUID = erp_cechy_links.objGUID;

-- The assortment: folders and items as new cards of goods need them, with grades of steel as their parameter.
INSERT INTO slowniki_pierwotne (Slownik_GUID, `Value`, DisplayValue, lp)
WITH grades (grade, ord) AS (VALUES
  ('S235JR', 1), ('S355J2', 2), ('S355MC', 3), ('S420ML', 4), ('1.4301', 5), ('1.4404', 6), ('C45', 7), ('42CrMo4', 8)
)
SELECT 'G_STALI', grade, grade, LPAD(ord, 2, '0') FROM grades
UNION ALL SELECT 'ATESTY_STALI', '2.2', 'Atest 2.2', '01'
UNION ALL SELECT 'ATESTY_STALI', '3.1', 'Świadectwo odbioru 3.1', '02'
ON DUPLICATE KEY UPDATE Slownik_GUID = slowniki_pierwotne.Slownik_GUID;

INSERT INTO erp_asort_types (GUID, ParentGUID, IS_Folder, Symbol, Nazwa, Towr_Symb, ParamA_Slownik_GUID,
                             ParamB_Slownik_GUID, jednostka, ParamInt1)
WITH assortment (nr, above, symbol, name, unit, cleaning) AS (VALUES
  (1, 0, 'BL', 'Blachy', 0, -2),
  (2, 0, 'KS', 'Kształtowniki', 0, -2),
  (3, 0, 'RP', 'Rury i profile', 0, -2),
  (4, 0, 'PR', 'Pręty', 0, -2),
  (11, 1, 'BLG', 'Blacha gorącowalcowana', 2, 0),
  (12, 1, 'BLZ', 'Blacha zimnowalcowana', 2, 2),
  (13, 1, 'BLR', 'Blacha ryflowana łezka', 2, 0),
  (21, 2, 'IPE', 'Dwuteownik IPE', 14, 0),
  (22, 2, 'HEA', 'Dwuteownik szerokostopowy HEA', 14, 0),
  (23, 2, 'CEO', 'Ceownik UPN', 14, 0),
  (24, 2, 'KTR', 'Kątownik równoramienny', 14, 0),
  (31, 3, 'PRK', 'Profil zamknięty kwadratowy', 14, 1),
  (32, 3, 'RBS', 'Rura bez szwu', 14, 1),
  (41, 4, 'PLA', 'Płaskownik', 14, 0),
  (42, 4, 'PRO', 'Pręt okrągły', 14, 1)
)
SELECT CONCAT('{42000000-0000-4000-8000-', LPAD(nr, 12, '0'), '}'),
       IF(above = 0, '*', CONCAT('{42000000-0000-4000-8000-', LPAD(above, 12, '0'), '}')), above = 0, symbol, name,
       symbol, IF(above = 0, '', 'G_STALI'), IF(above = 0, '', 'ATESTY_STALI'), unit, cleaning
FROM assortment
ON DUPLICATE KEY UPDATE GUID = erp_asort_types.GUID;
