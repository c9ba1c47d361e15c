-- Recipes of series products: a fence panel takes gusset plates that the company makes itself, and a fixed quantity for
-- setting up the coating. Labour and energy are cards of their own. Items are as the window leaves them, kept apart and of
-- no warehouse, but for the first and the third recipe. The second is made in two phases; the oven's gas costs something
-- in the fourth, and no order takes it. Nobody has calculated the last one, or ever bought its steel.
-- After: goods, prices, organisation
INSERT INTO TowrNg (GUID, symbol, Nazwa, usluga, jednostka, cenazkpnet, cenaewid, sr_cena_zakupu, vat) VALUES
  ('{94000000-0000-4000-8000-000000000001}', 'ROB-CIECIE', 'Robocizna: cięcie i wiercenie', 6, 3, 58, 58, 0, 15),
  ('{94000000-0000-4000-8000-000000000002}', 'ROB-SPAW', 'Robocizna: spawanie', 6, 3, 74, 74, 0, 15),
  ('{94000000-0000-4000-8000-000000000003}', 'ROB-MAL', 'Robocizna: malowanie proszkowe', 6, 3, 62, 62, 0, 15),
  ('{94000000-0000-4000-8000-000000000004}', 'EN-PIEC', 'Gaz i prąd pieca lakierniczego', 7, 3, 41.5, 41.5, 0, 15),
  ('{94000000-0000-4000-8000-000000000009}', 'ROB-MONTAŻ', 'Robocizna: montaż', 6, 3, 0, 0, 0, 15)
ON DUPLICATE KEY UPDATE GUID = TowrNg.GUID;
INSERT INTO TowrNg (GUID, symbol, Nazwa, nazwa_segment1, nazwa_segment2, nazwa_segment6, ParamB, usluga, jednostka, vat, data_zalozenia, idnuser, ugrpGUID, promocja_status) VALUES
  ('{94000000-0000-4000-8000-000000000005}', 'ODZYSK', 'Profil z odzysku', 'Profil', 'z odzysku', 'Atest 2.2', '2.2', 0, 2, 15, CURRENT_DATE, 'biuro', 'BIURO', 1),
  ('{94000000-0000-4000-8000-000000000006}', 'FURTKA', 'Furtka z profili z odzysku', '', '', '', '', 8, 1, 15, CURRENT_DATE, 'biuro', 'BIURO', 1)
ON DUPLICATE KEY UPDATE GUID = TowrNg.GUID;

INSERT INTO rcng (GUID, nazwa, numer_wewn, Opis, Data_Receptury, ilosc_produktu_ng, narzut_kosztow, czas_technologiczny, Zalecenia_techn) VALUES
  ('{91000000-0000-4000-8000-000000000001}', 'Blacha węzłowa 150x150', 'R-001', 'Wypalanie z arkusza, gratowanie, otwory fi 14', CURRENT_DATE - INTERVAL 90 DAY, 20, 5, 0.125,
   'Gratować obie strony; ; \nTolerancja otworów;+0,5;mm'),
  ('{91000000-0000-4000-8000-000000000002}', 'Przęsło ogrodzeniowe 2 m pionowe', 'R-002', 'Rama z profili 40x40, wypełnienie 20x20 co 110 mm', CURRENT_DATE - INTERVAL 60 DAY, 1, 8, 0.5,
   'Temperatura wygrzewania;190;°C\nCzas wygrzewania;15;min'),
  ('{91000000-0000-4000-8000-000000000003}', 'Przęsło ogrodzeniowe 2,5 m pionowe', 'R-003', 'Jak przęsło 2 m', CURRENT_DATE - INTERVAL 60 DAY, 1, 8, 0.5, NULL),
  ('{91000000-0000-4000-8000-000000000004}', 'Balustrada prosta ocynkowana', 'R-004', 'Odcinki po 6 m', CURRENT_DATE - INTERVAL 30 DAY, 6, 10, 1, NULL),
  ('{91000000-0000-4000-8000-000000000005}', '', 'R-005', '', CURRENT_DATE, 1, 0, 0, NULL)
ON DUPLICATE KEY UPDATE GUID = rcng.GUID;

INSERT INTO rcpo (GUID, idnNG, przychod, priorytet, lp, IdnTowr, towrsymb, jednostka, jednostka_prod, Ilosc, idnng_merge, typ_zasobu, IloscIsConst, TPZ,
                  NieKompensowac, Magazyn, cena_kalulacyjna, sr_cena_kalulacyjna, idnfazy, pomin)
WITH items (recipe, direction, nr, symbol, quantity, component, resource, fixed, setup) AS (VALUES
  (1, 1, 1, 'BLA-0001', 20, 0, 0, 0, 0), (1, 0, 1, 'BLG-0006', 38.4, 0, 0, 0, 0), (1, 0, 2, 'ROB-CIECIE', 0.8, 0, 6, 0, 0.25),
  (2, 1, 1, 'PRZ-0001', 1, 0, 0, 0, 0), (2, 0, 1, 'PRK-0003', 7.2, 0, 0, 0, 0), (2, 0, 2, 'PRK-0001', 22.1, 0, 0, 0, 0),
  (2, 0, 3, 'BLA-0001', 4, 1, 0, 0, 0), (2, 0, 4, 'FPR-0001', 1.35, 0, 0, 0, 0), (2, 0, 5, 'FPR-0006', 0.5, 0, 0, 1, 0),
  (2, 0, 6, 'ROB-SPAW', 1.4, 0, 6, 0, 0.3), (2, 0, 7, 'ROB-MAL', 0.35, 0, 6, 0, 0.1), (2, 0, 8, 'EN-PIEC', 0.3, 0, 7, 0, 0),
  (3, 1, 1, 'PRZ-0002', 1, 0, 0, 0, 0), (3, 0, 1, 'PRK-0003', 8.2, 0, 0, 0, 0), (3, 0, 2, 'PRK-0001', 27.6, 0, 0, 0, 0),
  (3, 0, 3, 'BLA-0001', 4, 1, 0, 0, 0), (3, 0, 4, 'FPR-0001', 1.7, 0, 0, 0, 0), (3, 0, 5, 'ROB-SPAW', 1.7, 0, 6, 0, 0.3),
  (3, 0, 6, 'ROB-MAL', 0.4, 0, 6, 0, 0.1),
  (4, 1, 1, 'BAL-0001', 6, 0, 0, 0, 0), (4, 0, 1, 'PRK-0003', 19, 0, 0, 0, 0), (4, 0, 2, 'PRO-0001', 34, 0, 0, 0, 0),
  (4, 0, 3, 'BLA-0001', 8, 1, 0, 0, 0), (4, 0, 4, 'ROB-SPAW', 5.5, 0, 6, 0, 0.5), (4, 0, 5, 'EN-PIEC', 0.2, 0, 7, 0, 0),
  (5, 1, 1, 'FURTKA', 1, 0, 0, 0, 0), (5, 0, 1, 'ODZYSK', 24, 0, 0, 0, 0), (5, 0, 2, 'BLA-0001', 2, 1, 0, 0, 0)
)
SELECT CONCAT('{92000000-0000-4000-8000-', LPAD(i.recipe * 1000 + i.direction * 100 + i.nr, 12, '0'), '}'),
       CONCAT('{91000000-0000-4000-8000-', LPAD(i.recipe, 12, '0'), '}'), i.direction, IF(i.direction = 1, -1, 1), i.nr, T.GUID, T.symbol, T.jednostka,
       T.jednostka, i.quantity, IF(i.component = 0, '', CONCAT('{91000000-0000-4000-8000-', LPAD(i.component, 12, '0'), '}')), i.resource, i.fixed, i.setup,
       i.recipe NOT IN (1, 3), CASE WHEN i.recipe NOT IN (1, 3) OR i.resource > 0 THEN 0 WHEN i.direction = 1 THEN 3 ELSE 2 END, T.cenazkpnet, T.sr_cena_zakupu,
       IF(i.recipe = 2 AND i.direction = 0, CONCAT('{93000000-0000-4000-8000-00000000000', IF(i.symbol IN ('FPR-0001', 'FPR-0006', 'ROB-MAL', 'EN-PIEC'), 2, 1), '}'), ''),
       (i.recipe, i.symbol) = (4, 'EN-PIEC')
FROM items i JOIN TowrNg T ON T.symbol = i.symbol
ON DUPLICATE KEY UPDATE GUID = rcpo.GUID;

INSERT INTO rcpofazy (GUID, idnng, nrfazy, nazwa, opis, zmagazynu, domagazynu, wydzial) VALUES
  ('{93000000-0000-4000-8000-000000000001}', '{91000000-0000-4000-8000-000000000002}', 1, 'Cięcie i spawanie', 'Przyrząd nr 4', 2, 3, 1),
  ('{93000000-0000-4000-8000-000000000002}', '{91000000-0000-4000-8000-000000000002}', 2, 'Malowanie proszkowe', NULL, 4, 3, 1)
ON DUPLICATE KEY UPDATE GUID = rcpofazy.GUID;

-- What the materials weigh and have cost the environment, from their makers' declarations.
UPDATE TowrNg T JOIN (WITH weights (symbol, kg) AS (VALUES ('BLA-0001', 1.77), ('PRK-0001', 1.12), ('PRK-0003', 3.41), ('PRO-0001', 0.395),
                                                          ('PRZ-0001', 57.8), ('PRZ-0002', 67.2), ('BAL-0001', 15.4)) SELECT * FROM weights) W
    ON W.symbol = T.symbol SET T.waga = W.kg WHERE T.waga = 0;
INSERT INTO erp_cechy_links (objGUID, objTable, Cecha_IDN, `Value`)
  WITH contents (goods, carbon, energy) AS (VALUES ('BLG-', 215, 2250), ('PRK-', 242, 2580), ('PRO-', 198, 2040), ('FPR-', 410, 8700))
  SELECT T.GUID, 'TowrNg', F.seq, IF(F.seq = 11, C.carbon, C.energy) FROM contents C JOIN TowrNg T ON T.symbol LIKE CONCAT(C.goods, '%')
    JOIN seq_11_to_12 F WHERE T.GUID IN (SELECT IdnTowr FROM rcpo WHERE przychod = 0 AND IsTop = 0)
ON DUPLICATE KEY UPDATE objGUID = erp_cechy_links.objGUID;

DELIMITER //
BEGIN NOT ATOMIC
  IF EXISTS (SELECT 1 FROM rcng WHERE GUID LIKE '{91%' AND wartosc_kalkulacyjna = 0 AND numer_wewn <> 'R-005') THEN
    START TRANSACTION;
    CALL pr_receptury_kalkulacja('KALKULACJA.INIT', '', '', '', '', '');
    INSERT INTO t_kalkulacja_receptur_N_IdnNG SELECT GUID FROM rcng WHERE GUID LIKE '{91%' AND numer_wewn <> 'R-005';
    CALL pr_receptury_kalkulacja('KALKULACJA.dla.N.RcNg', '', '', '', '', '');
    CALL pr_receptury_cechy_tools('calc', '{91000000-0000-4000-8000-000000000002}', '1', '', '', '');
    COMMIT;
  END IF;
END //
DELIMITER ;
