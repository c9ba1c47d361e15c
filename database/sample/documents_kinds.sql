-- After: contracts_money, contractors_terms, documents_made, offers, orders_kinds, payments, prices, recipes
-- What doesn't happen every week: the other kinds of documents, and their corrections. They are written as a clerk writes them, into the
-- buffer, and saved by its rules; once, and only while the company has none.
SET @kinds = EXISTS (SELECT 1 FROM opng WHERE GUID LIKE '{D0%') AND NOT EXISTS (SELECT 1 FROM opng WHERE GUID LIKE '{D9%');
SELECT MAX(datawplywu) INTO @begin FROM opng WHERE rodzaj = 51; -- the only day for opening balances
SELECT GUID, idnuser INTO @session.CurrOsobaGUID, @session.CurrLogin FROM osoby WHERE rodzaj = 1 AND idnuser = 'biuro';

-- Some papers have three rates.
INSERT INTO TowrNg (GUID, symbol, Nazwa, usluga, jednostka, vat, data_zalozenia, idnuser, ugrpGUID, promocja_status) VALUES
  ('{94000000-0000-4000-8000-000000000007}', 'PORADNIK', 'Poradnik malowania proszkowego (książka)', 0, 1, 8, CURRENT_DATE, 'biuro', 'BIURO', 1),
  ('{94000000-0000-4000-8000-000000000008}', 'SZKOLENIE', 'Szkolenie zawodowe', 1, 1, 3, CURRENT_DATE, 'biuro', 'BIURO', 1)
ON DUPLICATE KEY UPDATE GUID = TowrNg.GUID;
-- Mesh is counted in metres and sold in rolls, on pallets that come back.
INSERT INTO TowrNg (GUID, symbol, Nazwa, usluga, jednostka, vat, data_zalozenia, idnuser, ugrpGUID, promocja_status, jednostka_pom, przelicznik_l, przelicznik_m,
                    opakowanie, ilewopakowaniu, opakowanie_d, opakowanie_zwrotne) VALUES
  ('{94000000-0000-4000-8000-000000000010}', 'SIATKA', 'Siatka ogrodzeniowa 1,5 m', 0, 14, 15, CURRENT_DATE, 'biuro', 'BIURO', 1, 20, 1, 25, 20, 25, 25, 0),
  ('{94000000-0000-4000-8000-000000000011}', 'PALETA', 'Paleta zwrotna', 0, 1, 15, CURRENT_DATE, 'biuro', 'BIURO', 1, 0, 1, 1, 1, 1, 1, 1)
ON DUPLICATE KEY UPDATE GUID = TowrNg.GUID;

-- A correction names the kind that it corrects: the newest of the firm that nothing has corrected yet.
CREATE OR REPLACE TEMPORARY TABLE rare (PRIMARY KEY (nr)) AS
WITH rare (nr, kind, corrects, firm, source, target, currency, term, number, words) AS (VALUES
  ( 1, 50,  0, 'FJELLBYGG', 3, 0, 978,  8, '',             'Konstrukcja hangaru'),
  ( 2, 90, 50, 'FJELLBYGG', 0, 3, 978,  8, '',             'Uszkodzenie w transporcie'),
  ( 3, 62,  0, 'FJELLBYGG', 0, 2, 978,  8, 'F-20817',      'Blachy nierdzewne z odprawą celną'),
  ( 4, 85, 80, 'STAHLWALD', 0, 3, 978,  8, '',             'Zwrot nadwyżki'),
  ( 5, 86, 81, 'VALGURAS',  2, 0, 978,  8, 'KR 118/2',     'Zwrot uszkodzonej blachy'),
  ( 6,  7,  5, 'HUTHURT',   2, 0,   0,  7, 'KOR 31/2',     'Zwrot nadwyżki'),
  ( 7,  6,  0, 'BHP-POL',   0, 2,   0,  2, 'R 14',         'Dostawca zwolniony z VAT'),
  ( 8,  8,  6, 'BHP-POL',   2, 0,   0,  2, 'R 14 K',       'Zły rozmiar'),
  ( 9, 17, 12, 'PROFILEX',  2, 0,   0,  0, '',             'Zwrot przed fakturą'),
  (10, 10,  0, 'LOGPARK',   2, 0,   0,  1, '',             'Dostawa na próbę'),
  (11, 16, 10, 'LOGPARK',   0, 2,   0,  1, '',             'Zwrot po próbie'),
  (12, 14, 11, '',          0, 2,   0,  0, '',             'Niewykorzystany materiał'),
  (13, 15, 13, '',          3, 0,   0,  0, '',             'Wyrób wrócił do poprawy'),
  (14,  1,  0, 'WODKAN',    3, 0,   0,  2, '',             'Zaliczka na bramy oczyszczalni'),
  (15,  1,  0, 'WODKAN',    3, 0,   0,  1, '',             'Bramy oczyszczalni'),
  (16, 23,  0, 'LASERCUT',  0, 0,   0,  7, 'FV 88/C',      'Cięcie laserowe'),
  (17, 25, 23, 'LASERCUT',  0, 0,   0,  7, 'KF 4/C',       'Policzono za dużo sztuk'),
  (18, 24,  0, 'BHP-POL',   0, 0,   0,  2, 'R 15',         'Szkolenie BHP'),
  (19, 75,  0, 'NARZĘDZIA', 0, 0,   0,  8, 'FS 512',       'Wiertarka kolumnowa'),
  (20, 92,  0, 'ŁAZIENKI',  0, 0,   0,  2, '',             'Używana gilotyna'),
  (21, 83,  0, 'SERWERY',   0, 0,   0,  0, '',             'Import usług'),
  (22, 16,  0, 'LOGPARK',   0, 2,   0,  1, '',             'Krata bez dowodu wydania'),
  (23, 17,  0, 'PROFILEX',  2, 0,   0,  0, '',             'Zwrot bez dowodu przyjęcia'),
  (24, 14,  0, '',          0, 2,   0,  0, '',             'Resztki z warsztatu'),
  (25, 15,  0, '',          3, 0,   0,  0, '',             'Brama do przeróbki'),
  (26, 70,  0, 'WODKAN',    0, 3,   0,  1, '',             'Zwrot od klienta'),
  (27,  2,  0, 'ŁAZIENKI',  2, 0,   0,  1, '',             'Rękawice dla odwiedzających'),
  (28,  4,  2, 'ŁAZIENKI',  0, 2,   0,  1, '',             'Zły rozmiar'),
  (29, 18,  0, '',          2, 0,   0,  0, '',             'Wydano do zestawu'),
  (30, 19,  0, '',          0, 2,   0,  0, '',             'Zestaw rozebrano'),
  (31, 69,  0, 'ŁAZIENKI',  3, 0,   0,  1, '',             'Wiata z wystawy'),
  (32, 29,  0, 'ŁAZIENKI',  0, 0,   0,  2, '',             'Najem placu'),
  (33, 51,  0, '',          0, 2,   0,  0, '',             'Profile z rozbiórki'),
  (34, 13,  0, '',          0, 3,   0,  0, '',             'Furtki na próbę'),
  (35,  5,  0, 'NARZĘDZIA', 0, 2,   0,  8, 'FS 530',       'Farba i poradniki'),
  (36,  1,  0, 'WODKAN',    2, 0,   0,  1, '',             'Malowanie bram: farba, poradnik i szkolenie'),
  (37,  1,  0, 'WODKAN',    2, 0,   0,  1, '',             'Czeka na zgodę klienta'),
  (38, 30,  0, 'ŁAZIENKI',  0, 0,   0,  2, '',             'Wynajem podnośnika'),
  (39, 82,  0, 'VALGURAS',  0, 0, 978,  8, 'KR 140',       'Cięcie u dostawcy'),
  (40, 102, 0, '',          0, 2,   0,  0, '',             'Przyjęto z budowy'),
  (41, 103, 0, '',          1, 0,   0,  0, '',             ''), -- nothing is in it yet
  (42, 103, 0, '',          2, 0,   0,  0, '',             'Wydano na budowę'),
  (43, 33,  0, '',          0, 0,   0,  0, '',             'Delegacja'),
  (44, 35, 33, '',          0, 0,   0,  0, '',             'Mniej kilometrów'),
  (45, 104, 0, 'SERWERY',   0, 0,   0,  7, 'FV 900',       'Wpłynęła pocztą'),
  (46, 64,  0, 'HUTHURT',   0, 2,   0,  0, '',             'Brakuje dwóch arkuszy'),
  (47, 26, 24, 'BHP-POL',   0, 0,   0,  2, 'R 15 K',       'Jedna osoba mniej'),
  (48, 31, 29, 'ŁAZIENKI',  0, 0,   0,  2, '',             'Krótszy najem'),
  (49, 32, 30, 'ŁAZIENKI',  0, 0,   0,  2, '',             'Krótszy wynajem'),
  (50, 84, 83, 'SERWERY',   0, 0,   0,  0, '',             'Niższa cena usługi'),
  (51, 78, 75, 'NARZĘDZIA', 0, 0,   0,  8, 'KF 512',       'Rabat'),
  (52, 62,  0, 'FJELLBYGG', 0, 2, 978,  8, 'F-20901',      'Blachy z przewozem i cłem'),
  (53, 86, 62, 'FJELLBYGG', 2, 0, 978,  8, 'F-20901/K',    'Zwrot jednego arkusza'),
  -- Of the first production order some is issued, and its gusset plates are made; the second is finished.
  (54, 11,  0, '',          2, 0,   0,  0, '',             'Profile i blacha na przęsła'),
  (55, 13,  0, '',          0, 2,   0,  0, '',             'Blachy węzłowe do przęseł'),
  (56, 11,  0, '',          2, 0,   0,  0, '',             'Blacha na zapas blach węzłowych'),
  (57, 13,  0, '',          0, 2,   0,  0, '',             'Blachy węzłowe na zapas'),
  (58,  5,  0, 'STALCENT',  0, 2,   0,  8, 'FS 77',        'Siatka na paletach'),
  (59,  1,  0, 'SPORTHAL',  2, 0,   0,  2, '',             'Siatka na boisko, płaci wykonawca'),
  (60, 16,  0, 'SPORTHAL',  0, 2,   0,  2, '',             'Oddane palety')
) SELECT r.*, CONCAT('{D9000000-0000-4000-8000-', LPAD(nr, 12, '0'), '}') AS GUID FROM rare r WHERE @kinds;

CREATE OR REPLACE TEMPORARY TABLE rare_lines AS
WITH rare_lines (nr, goods, quantity, price) AS (VALUES
  (1, 'SLU-0001', 4, 610.00), (1, 'WIA-0001', 2, 1640.00),
  (3, 'BLN-0001', 120, 3.75), (3, 'BLN-0003', 60, 6.40),
  (7, 'REK-0001', 40, 13.50), (10, 'KRA-0001', 6, 240.00),
  (14, 'Zaliczka', 1, 6000.00), (15, 'BRA-0001', 2, 7965.00), (15, 'Zaliczka', -1, 6000.00),
  (22, 'KRA-0001', 1, 240.00), (23, 'REK-0001', 2, 13.50), (24, 'BLN-0001', 3, 16.90), (25, 'BRA-0001', 1, 5900.00), (26, 'BRA-0001', -1, 7965.00),
  (33, 'ODZYSK', 480, 2.10), (34, 'FURTKA', 3, 195.00),
  (35, 'FPR-0001', 25, 28.60), (35, 'PORADNIK', 10, 38.00), (36, 'FPR-0001', 5, 39.00), (36, 'PORADNIK', 1, 52.00), (36, 'SZKOLENIE', 1, 600.00),
  (37, 'FPR-0001', 10, 39.00), (40, 'KRA-0001', 2, 189.00), (42, 'KRA-0001', 2, 189.00),
  (27, 'REK-0001', 4, 19.00), (29, 'REK-0001', 2, 13.50), (30, 'REK-0001', 1, 13.50), (31, 'WIA-0001', 1, 6900.00),
  -- What isn't goods has a table of VAT only.
  (16, '', 15, 3720.00), (17, '', 15, -310.00), (18, '', 5, 900.00), (19, '', 15, 12400.00), (20, '', 15, 3500.00), (21, '', 15, 1000.00), (32, '', 15, 800.00),
  (38, '', 5, 250.00), (39, '', 15, 400.00), (43, '', 5, 312.50), (44, '', 5, -12.50), (45, '', 15, 900.00), (47, '', 5, -90.00), (48, '', 15, -100.00),
  (49, '', 5, -50.00), (50, '', 15, -100.00), (51, '', 15, -400.00),
  (46, 'BLN-0001', -2, 16.90), (52, 'BLN-0001', 40, 3.75), (52, 'BLN-0003', 20, 6.40),
  (54, 'PRK-0003', 14.4, 21.08), (54, 'PRK-0001', 44.2, 12.40), (54, 'BLG-0006', 15.36, 11.28), (55, 'BLA-0001', 8, 23.9776),
  (56, 'BLG-0006', 38.4, 11.28), (56, 'ROB-CIECIE', 1.05, 58.00), (57, 'BLA-0001', 20, 23.9776),
  (58, 'SIATKA', 100, 9.20), (58, 'PALETA', 4, 0), (59, 'SIATKA', 50, 14.00), (59, 'PALETA', 2, 0), (60, 'PALETA', 1, 0)
) SELECT * FROM rare_lines;

DELIMITER //
BEGIN NOT ATOMIC
  DECLARE v_corrected varchar(38);
  START TRANSACTION;
  FOR r IN (SELECT r.*, IFNULL(k.GUID, '') AS kontrGUID FROM rare r LEFT JOIN kontrah k ON k.Symbol = r.firm AND r.firm <> ''
            -- A new document begins as the newest, and whoever looks for an ordinary one takes a late one.
            ORDER BY r.nr NOT BETWEEN 58 AND 60, r.kind IN (102, 103), r.nr) DO
    SET v_corrected = IF(r.corrects = 0, '', (
      SELECT n.GUID FROM opng n WHERE n.rodzaj = r.corrects AND n.KontrGUID = r.kontrGUID AND n.FVRUdoWZ = 0
        AND NOT EXISTS (SELECT 1 FROM opng c WHERE c.KorektaGUID = n.GUID) AND NOT EXISTS (SELECT 1 FROM oppo p WHERE p.idnoper = n.GUID AND p.idnWZ <> '')
        ORDER BY n.datawplywu DESC, n.idn DESC LIMIT 1));
    CALL Opng_E_init('NEW', r.GUID, @session.CurrOsobaGUID, CONCAT('&rodzaj=', r.kind, '&zmagazynu=', r.source, '&domagazynu=', r.target,
                     '&Waluta=', r.currency, '&KontrGUID=', r.kontrGUID), v_corrected);
    UPDATE opng_e n LEFT JOIN kontrah k ON k.GUID = n.KontrGUID LEFT JOIN platnosc m ON m.idn = r.term
        LEFT JOIN kursy w ON w.idnwaluty = r.currency AND w.idn_tab_kurs = 0
          AND w.data = (SELECT MAX(data) FROM kursy WHERE idnwaluty = r.currency AND idn_tab_kurs = 0 AND data < CURRENT_DATE)
        LEFT JOIN opng c ON c.GUID = n.KorektaGUID
      SET n.platnikGUID = IFNULL(NULLIF(k.platnikGUID, ''), n.platnikGUID), n.AkwizytorGUID = IF(n.grupaoper = 0, IFNULL(k.AkwizytorGUID, ''), ''), n.kontridn = IFNULL(k.idn, 0), n.kontrsymbol = r.firm,
          n.kontrnazwa = IFNULL(k.nazwa, ''), n.kontradres = IFNULL(CONCAT(k.ulica, ', ', k.zipcode, ' ', k.NazwaMiasta), ''), n.kontrnip = IFNULL(k.nip, ''),
          n.kontrklasacenowa = 1, n.lang_id = IFNULL(k.lang_id, ''), n.sposobplatn = r.term, n.kurs = COALESCE(c.kurs, w.kurs, 1),
          n.kurs_rozliczen = COALESCE(c.kurs, w.kurs, 1), n.tabela_kursow = COALESCE(c.tabela_kursow, w.numer_tab_kurs, ''),
          n.datawaluty = COALESCE(c.datawaluty, w.data, CURRENT_DATE), n.RV_Id = IFNULL(c.RV_Id, n.RV_Id), n.data_vat = IF(n.RV_Id > 0 OR r.kind = 104, CURRENT_DATE, NULL),
          n.dataplatnosci = CURRENT_DATE + INTERVAL IFNULL(m.dni, 0) DAY, n.dataplatnosci_oczekiwana = CURRENT_DATE + INTERVAL IFNULL(m.dni, 0) DAY,
          n.nrdokfin = r.number, n.nrwewn = IF(r.kind = 104, 'KANCELARIA', ''), n.korektanrdokfin = IFNULL(c.nrdokfin, ''), n.korektadata = c.datawystaw, n.akorektaIdn = IFNULL(c.idn, 0),
          n.opis = IF(r.corrects = 0, NULLIF(r.words, ''), ''), n.korektatytulem = IF(r.corrects = 0, '', r.words),
          n.Tymczasowa = r.nr = 37, n.koszt_nabycia = IF(r.nr = 52, 350, 0), n.wartclo = IF(r.nr = 52, 120, 0),
          n.datawystaw = IF(r.kind = 51, @begin, n.datawystaw), n.datasprzed = IF(r.kind = 51, @begin, n.datasprzed),
          n.datawplywu = IF(r.kind = 51, @begin, n.datawplywu),
          -- An advance says what was ordered, here on the customer's own paper.
          n.uwagi = IF(r.nr = 14, 'Zamówienie 17/2026: brama przesuwna 4 m, 2 szt, 15 930,00 netto, VAT 3 663,90', NULL)
      WHERE n.GUID = r.GUID;
    INSERT INTO oppo_e (GUID, idnoper, idnoperfin, LP, rodzaj, idntowr, ilosc, kurs, cenanet, Rodzaj_Przeliczenia, FullEditing, Grupuj, IleOpakowan,
                        termin_waznosci, GUID_dostawy, GUIDzm)
      SELECT CONCAT('{DA000000-0000-4000-', LPAD(ROW_NUMBER() OVER (ORDER BY l.goods), 4, '0'), MID(r.GUID, 25, 14)), r.GUID, r.GUID,
             ROW_NUMBER() OVER (ORDER BY l.goods), r.kind, g.GUID, l.quantity, n.kurs, l.price, 0, 1, 1, 1,
             IF(r.nr = 35 AND l.goods = 'FPR-0001', CURRENT_DATE + INTERVAL 10 MONTH, NULL),
             IF(r.nr = 36 AND l.goods = 'FPR-0001', '{DA000000-0000-4000-0001-000000000035}', ''),
             IFNULL((SELECT z.GUID FROM zmpo z WHERE z.idnNG = CONCAT('{B3000000-0000-4000-8000-00000000000', ELT(r.nr - 53, 1, 1, 2, 2), '}')
                     AND z.idntowr = g.GUID AND z.MagTyp = IF(r.kind = 13, 0, 2)), '')
      FROM rare_lines l JOIN TowrNg g ON g.symbol = l.goods JOIN opng_e n ON n.GUID = r.GUID WHERE l.nr = r.nr;
    -- The customer has ordered one hangar.
    UPDATE oppo_e SET grp_GUID = '{DA000000-0000-4000-0001-000000000001}', grp_TowrSymb = 'HANGAR', grp_TowrNazwa = 'Hangar 12 × 20 m', grp_Ilosc = 1, grp_Jednostka = 1
      WHERE idnoper = r.GUID AND r.nr = 1;
    -- One piece of the first position comes back.
    UPDATE oppo_corr_e SET j_ilosc = j_ilosc - 1 WHERE IdnOper_corr = r.GUID ORDER BY lp LIMIT 1;
    UPDATE opng_vat_e v
        JOIN (SELECT l.quantity AS rate, l.price, ROUND(l.price * n.kurs, 2) AS net, e.`Value` AS part
              FROM rare_lines l JOIN erp_vat e ON e.country_code = 'PL' AND e.ID = l.quantity JOIN opng_e n ON n.GUID = r.GUID
              WHERE l.nr = r.nr AND l.goods = '') l ON l.rate = v.IdVat
      SET v.Fixed = 1, v.Netto = l.net, v.Vat = ROUND(l.net * l.part, 2), v.Brutto = l.net + ROUND(l.net * l.part, 2),
          v.NettoWal = l.price, v.VatWal = ROUND(l.price * l.part, 2), v.BruttoWal = l.price + ROUND(l.price * l.part, 2)
      WHERE v.IdnOper = r.GUID;
    IF ROW_COUNT() > 0 THEN
      CALL _ng_E_LetPost('vat.to.ng', 'OP', r.GUID, '', '');
    END IF;
    CALL opng_E_Let('Post', r.GUID, '', '');
    IF v_corrected <> '' THEN
      CALL opng_E_Let('DeletePozycjeNiekorygowane', r.GUID, '', '');
    END IF;
    CALL opng_E_Let('Apply', r.GUID, '', '');
    CALL opng_E_Let('Clear', r.GUID, '', '1');
  END FOR;
  COMMIT;
END //
DELIMITER ;

-- What is owed without an invoice, and what is set off against it.
INSERT INTO opng (GUID, rodzaj, grupaoper, nrdokfin, datawystaw, datasprzed, datawplywu, datawaluty, dataplatnosci, dataplatnosci_oczekiwana, idnuser, CreatorGUID,
                  Create_At, opis, KontrGUID, platnikGUID, kontridn, kontrsymbol, kontrnazwa, kontradres, kontrnip, AkwizytorGUID, kontrklasacenowa, lang_id,
                  sposobplatn, rodzaj2, kurs, kurs_rozliczen, brutto, zaplacono, rozrachunek, gruparozrach, CWN, CKwota, CKwotaWal, nierozliczony,
                  kontrrabat, KatCol0, KatCol1, KatCol2, KatCol3, KatCol4)
WITH owed (nr, kind, firm, number, amount, words) AS (VALUES
  (1, 43, 'KOMPOL', 'NK 1', 450, 'Kara za opóźnienie odbioru'), (2, 55, 'KOMPOL', 'KOMP 1', 200, 'Kompensata'),
  (3, 44, 'LASERCUT', 'NO 7', 320, 'Kaucja za pojemniki'), (4, 56, 'LASERCUT', 'KOMP 2', 120, 'Kompensata')
)
SELECT CONCAT('{D9000000-0000-4000-8011-', LPAD(o.nr, 12, '0'), '}'), o.kind, 11, o.number, CURRENT_DATE, CURRENT_DATE, CURRENT_DATE, CURRENT_DATE,
       CURRENT_DATE, CURRENT_DATE, @session.CurrLogin, @session.CurrOsobaGUID, CURRENT_TIMESTAMP, o.words, k.GUID, k.platnikGUID, k.idn, k.Symbol, k.nazwa,
       CONCAT(k.ulica, ', ', k.zipcode, ' ', k.NazwaMiasta), k.nip, k.AkwizytorGUID, k.klasacenowa, k.lang_id, k.sposplat, 1, 1, 1, IF(o.kind < 55, o.amount, 0),
       IF(o.kind < 55, 0, o.amount), 1, d.SettlementKind, o.kind IN (43, 56), o.amount, o.amount, 2,
       k.rabat, k.katcol0, k.katcol1, k.katcol2, k.katcol3, k.katcol4
FROM owed o JOIN kontrah k ON k.Symbol = o.firm JOIN operdoc d ON d.rodzaj = o.kind WHERE @kinds;

DROP TEMPORARY TABLE rare, rare_lines;
SET @session.CurrOsobaGUID = NULL, @session.CurrLogin = NULL;
