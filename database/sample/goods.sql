-- Goods of the sample company, counted through families: size, variant and, where many are wanted for measuring, a
-- running dimension. @sample_scale tells how many; 300 is what a person sees.
SET @goods = GREATEST(300, @sample_scale);

CREATE OR REPLACE TEMPORARY TABLE families (PRIMARY KEY (nr)) AS
WITH families (class, prefix, name, sizes, variants, extra, first, step, unit, kind, price, supplier) AS (VALUES
  ('Materiały|Blachy', 'BLG', 'Blacha gorącowalcowana',
   '3 mm|4 mm|5 mm|6 mm|8 mm|10 mm|12 mm|15 mm|20 mm|25 mm', 'S235JR|S355J2+N|S355MC|S420ML',
   'arkusz 1500x% mm', 3000, 5, 2, 0, 4.10, 32),
  ('Materiały|Blachy', 'BLZ', 'Blacha zimnowalcowana',
   '0,8 mm|1 mm|1,2 mm|1,5 mm|2 mm|2,5 mm|3 mm', 'DC01|DC03|DC04',
   'arkusz 1250x% mm', 2000, 5, 2, 0, 4.85, 32),
  ('Materiały|Blachy', 'BLN', 'Blacha nierdzewna',
   '1 mm|1,5 mm|2 mm|3 mm|4 mm|5 mm', '1.4301 2B|1.4301 szlif|1.4404 2B',
   'arkusz 1000x% mm', 2000, 5, 2, 0, 16.90, 35),
  ('Materiały|Blachy', 'BLR', 'Blacha ryflowana łezka',
   '3/5 mm|4/6 mm|5/7 mm|6/8 mm', 'S235JR|aluminium 5754',
   'arkusz 1250x% mm', 2500, 5, 2, 0, 4.60, 32),
  ('Materiały|Kształtowniki', 'KTR', 'Kątownik równoramienny',
   '30x30x3|40x40x4|50x50x5|60x60x6|70x70x7|80x80x8|100x100x10', 'S235JR|S355J2',
   'długość % mm', 6000, 5, 14, 0, 9.20, 33),
  ('Materiały|Kształtowniki', 'KTN', 'Kątownik nierównoramienny',
   '60x40x5|80x60x7|100x50x8|120x80x10', 'S235JR|S355J2',
   'długość % mm', 6000, 5, 14, 0, 14.70, 33),
  ('Materiały|Kształtowniki', 'CEO', 'Ceownik UPN',
   '80|100|120|140|160|180|200|240', 'S235JR|S355J2',
   'długość % mm', 6000, 5, 14, 0, 41.00, 33),
  ('Materiały|Kształtowniki', 'IPE', 'Dwuteownik IPE',
   '100|120|140|160|180|200|220|240|270|300', 'S235JR|S355J2',
   'długość % mm', 12000, 5, 14, 0, 46.50, 33),
  ('Materiały|Kształtowniki', 'HEA', 'Dwuteownik szerokostopowy HEA',
   '100|120|140|160|180|200|220|240', 'S235JR|S355J2',
   'długość % mm', 12000, 5, 14, 0, 78.00, 33),
  ('Materiały|Kształtowniki', 'TEO', 'Teownik',
   '30x30x4|40x40x5|50x50x6', 'S235JR',
   'długość % mm', 6000, 5, 14, 0, 11.30, 33),
  ('Materiały|Rury i profile', 'PRK', 'Profil zamknięty kwadratowy',
   '20x20x2|30x30x2|40x40x3|50x50x3|60x60x4|80x80x4|100x100x5', 'S235JRH|S355J2H|ocynkowany',
   'długość % mm', 6000, 5, 14, 0, 12.40, 34),
  ('Materiały|Rury i profile', 'PRP', 'Profil zamknięty prostokątny',
   '40x20x2|50x30x3|60x40x3|80x40x3|100x50x4|120x60x4', 'S235JRH|S355J2H|ocynkowany',
   'długość % mm', 6000, 5, 14, 0, 15.80, 34),
  ('Materiały|Rury i profile', 'RBS', 'Rura bez szwu',
   '21,3x2,6|26,9x2,6|33,7x3,2|42,4x3,2|48,3x3,6|60,3x4', 'P235GH|P355N',
   'długość % mm', 6000, 5, 14, 0, 21.90, 34),
  ('Materiały|Rury i profile', 'RPO', 'Rura poręczowa',
   '33,7x2|42,4x2|48,3x2', '1.4301 szlif|1.4301 poler|ocynkowana',
   'długość % mm', 6000, 5, 14, 0, 38.50, 35),
  ('Materiały|Pręty', 'PRO', 'Pręt okrągły',
   'fi 8|fi 10|fi 12|fi 16|fi 20|fi 25|fi 30|fi 40', 'S235JR|C45|42CrMo4',
   'długość % mm', 3000, 5, 14, 0, 6.30, 31),
  ('Materiały|Pręty', 'PLA', 'Płaskownik',
   '20x4|30x5|40x5|50x6|60x8|80x10|100x10', 'S235JR|S355J2|1.4301',
   'długość % mm', 3000, 5, 14, 0, 7.90, 31),
  ('Materiały|Pręty', 'KRA', 'Krata pomostowa',
   '30x30/30x2|34x38/30x3|34x38/40x3', 'ocynkowana|czarna',
   'szerokość 1000 mm, długość % mm', 1000, 10, 1, 0, 189.00, 31),
  ('Złącza|Śruby', 'SRU', 'Śruba z łbem sześciokątnym',
   'M6x20|M8x30|M10x40|M12x50|M16x60|M20x80|M24x100', 'kl. 8.8 ocynk|kl. 10.9 czarna|A2|A4',
   'opakowanie % szt.', 50, 1, 1, 0, 0.42, 36),
  ('Złącza|Śruby', 'IMB', 'Śruba imbusowa',
   'M5x16|M6x20|M8x25|M10x30|M12x40', 'kl. 8.8 ocynk|kl. 12.9 czarna|A2',
   'opakowanie % szt.', 50, 1, 1, 0, 0.55, 37),
  ('Złącza|Nakrętki i podkładki', 'NAK', 'Nakrętka sześciokątna',
   'M6|M8|M10|M12|M16|M20|M24', 'kl. 8 ocynk|kl. 10 czarna|A2',
   'opakowanie % szt.', 100, 1, 1, 0, 0.12, 36),
  ('Złącza|Nakrętki i podkładki', 'POD', 'Podkładka okrągła',
   'M6|M8|M10|M12|M16|M20|M24', 'ocynk|A2|powiększona ocynk',
   'opakowanie % szt.', 100, 1, 1, 0, 0.06, 37),
  ('Złącza|Kotwy', 'KOT', 'Kotwa stalowa rozprężna',
   'M8x75|M10x95|M12x110|M16x145', 'ocynk|A4',
   'opakowanie % szt.', 10, 1, 1, 0, 2.35, 36),
  ('Spawalnictwo', 'DRU', 'Drut spawalniczy',
   '0,8 mm|1,0 mm|1,2 mm|1,6 mm', 'G3Si1|G4Si1|316LSi|AlMg5',
   'szpula, partia %', 1, 1, 2, 0, 9.80, 41),
  ('Spawalnictwo', 'ELE', 'Elektroda otulona',
   '2,5x350|3,2x350|4,0x450|5,0x450', 'rutylowa|zasadowa|nierdzewna',
   'paczka, partia %', 1, 1, 2, 0, 17.40, 41),
  ('Spawalnictwo', 'GAZ', 'Gaz osłonowy',
   'butla 8 l|butla 20 l|butla 50 l|wiązka 12x50 l', 'argon 4.5|mieszanka 18 % CO₂|dwutlenek węgla|acetylen',
   'partia %', 1, 1, 1, 0, 96.00, 40),
  ('Farby', 'FPR', 'Farba proszkowa poliestrowa',
   'połysk|półmat|mat|struktura drobna|struktura gruba', 'RAL 7016|RAL 7035|RAL 9005|RAL 9006|RAL 3020|RAL 5010|RAL 6005',
   'partia %', 1, 1, 2, 0, 28.60, 39),
  ('Farby', 'FEP', 'Farba epoksydowa gruntowa',
   '5 l|10 l|20 l', 'szara|czerwona tlenkowa|beżowa',
   'partia %', 1, 1, 20, 0, 168.00, 38),
  ('Farby', 'FPU', 'Farba poliuretanowa nawierzchniowa',
   '5 l|10 l|20 l', 'RAL 7016|RAL 7035|RAL 9005|RAL 1023',
   'partia %', 1, 1, 20, 0, 215.00, 38),
  ('Narzędzia', 'TAR', 'Tarcza do cięcia metalu',
   '115x1|125x1|125x1,6|180x2|230x2', 'stal|nierdzewna',
   'opakowanie % szt.', 10, 1, 1, 0, 3.10, 42),
  ('Narzędzia', 'WIE', 'Wiertło kręte',
   '3,0|4,2|5,0|6,8|8,5|10,2|12,0', 'HSS|HSS-Co|węglikowe',
   'długość % mm', 50, 1, 1, 0, 6.70, 42),
  ('Narzędzia', 'REK', 'Rękawice spawalnicze',
   'rozmiar 9|rozmiar 10|rozmiar 11', 'skóra bydlęca|skóra kozia',
   'opakowanie % szt.', 12, 1, 1, 0, 14.20, 43),
  ('Wyroby|Schody i balustrady', 'BAL', 'Balustrada stalowa',
   'prosta|skośna|łukowa', 'ocynkowana|malowana RAL 7016|nierdzewna',
   'długość % mm', 1000, 10, 14, 8, 420.00, 0),
  ('Wyroby|Schody i balustrady', 'SCH', 'Schody stalowe',
   'proste|zabiegowe|kręcone fi 1600|kręcone fi 2000', 'stopnie z kraty|stopnie z blachy ryflowanej|stopnie dębowe',
   'wysokość % mm', 2600, 10, 1, 8, 7400.00, 0),
  ('Wyroby|Konstrukcje', 'SLU', 'Słup hali',
   'HEA 160|HEA 200|HEA 240', 'ocynkowany|malowany C3|malowany C5',
   'wysokość % mm', 4000, 10, 1, 8, 1850.00, 0),
  ('Wyroby|Konstrukcje', 'WIA', 'Wiązar dachowy kratowy',
   'rozpiętość 12 m|rozpiętość 15 m|rozpiętość 18 m|rozpiętość 24 m', 'ocynkowany|malowany C3',
   'rozstaw % mm', 4000, 10, 1, 8, 5200.00, 0),
  ('Wyroby|Bramy i ogrodzenia', 'BRA', 'Brama przesuwna',
   'szerokość 4 m|szerokość 5 m|szerokość 6 m|szerokość 8 m',
   'wypełnienie pionowe|wypełnienie z blachy|wypełnienie z siatki',
   'wysokość % mm', 1500, 10, 1, 8, 5900.00, 0),
  ('Wyroby|Bramy i ogrodzenia', 'PRZ', 'Przęsło ogrodzeniowe',
   'długość 2 m|długość 2,5 m|długość 3 m', 'pionowe|poziome|łukowe',
   'wysokość % mm', 1200, 10, 1, 8, 610.00, 0),
  ('Półfabrykaty', 'BLA', 'Blacha węzłowa',
   '150x150|200x200|250x250|300x300', 'gr. 10 mm|gr. 12 mm|gr. 16 mm',
   'rozstaw otworów % mm', 60, 1, 1, 9, 24.00, 0),
  ('Półfabrykaty', 'STO', 'Stopa słupa',
   '300x300|350x350|400x400', 'gr. 20 mm|gr. 25 mm|gr. 30 mm',
   'rozstaw kotew % mm', 200, 1, 1, 9, 165.00, 0),
  ('Usługi', 'USL', 'Usługa',
   'cięcie plazmowe|cięcie laserowe|gięcie na prasie|spawanie MAG|spawanie TIG|śrutowanie|malowanie proszkowe|montaż u klienta',
   'normalna|pilna',
   'cennik nr %', 1, 1, 3, 1, 140.00, 0)
)
SELECT f.*, ROW_NUMBER() OVER (ORDER BY class, prefix) - 1 AS nr,
       1 + CHAR_LENGTH(sizes) - CHAR_LENGTH(REPLACE(sizes, '|', '')) AS size_count,
       1 + CHAR_LENGTH(variants) - CHAR_LENGTH(REPLACE(variants, '|', '')) AS variant_count
FROM families f;

-- The tree of classes: every path and the paths above it.
INSERT INTO TreeDict (Id, Symbol, SubSymbol, Opis, GUID, parentGUID)
WITH classes AS (SELECT class FROM families UNION SELECT SUBSTRING_INDEX(class, '|', 1) FROM families)
SELECT 300, CONCAT('*|', class), SUBSTRING_INDEX(class, '|', -1), SUBSTRING_INDEX(class, '|', -1), CONCAT('T-', class),
       IF(class LIKE '%|%', CONCAT('T-', SUBSTRING_INDEX(class, '|', 1)), '1')
FROM classes
ON DUPLICATE KEY UPDATE GUID = TreeDict.GUID;

CREATE OR REPLACE TEMPORARY TABLE goods AS
WITH counted AS (
  SELECT seq, f.*, seq DIV 40 % size_count AS size, seq DIV 40 DIV size_count % variant_count AS variant,
         seq DIV 40 DIV size_count DIV variant_count AS run
  FROM seq_0_to_999999 JOIN families f ON f.nr = seq % 40
  WHERE seq < @goods
)
SELECT seq AS nr, CONCAT('{', LPAD(seq + 1, 8, '0'), '-0000-4000-8000-300000000000}') AS GUID,
       CONCAT(prefix, '-', LPAD(seq DIV 40 + 1, 4, '0')) AS symbol, class, unit, kind, supplier,
       CONCAT_WS(' ', name, SUBSTRING_INDEX(SUBSTRING_INDEX(sizes, '|', size + 1), '|', -1),
                 CONCAT(SUBSTRING_INDEX(SUBSTRING_INDEX(variants, '|', variant + 1), '|', -1), IF(run = 0, '', ',')),
                 IF(run = 0, NULL, REPLACE(extra, '%', first + step * run))) AS name,
       ROUND(price * (1 + 0.35 * size) * (1 + 0.2 * variant) * (1 + 0.001 * run), 2) AS price,
       CONCAT('20', LPAD(seq + 1, 10, '0')) AS code,
       -- Some stock is missing, some is plentiful, always the same.
       IF(kind = 1, 0, CRC32(seq) % 7 * (CRC32(seq + 7) % 90 + 10)) AS stock
FROM counted;

INSERT INTO TowrNg (GUID, symbol, Nazwa, TreeNode, GrupaGUID, jednostka, usluga, vat, cenazkpnet, cenaewid, sr_cena_zakupu,
                    cena_minimalna, min_stan_alert, default_na_zam, klasarabatowa, DostawcaGUID, DefaultMag, data_zalozenia, waga, Kod_kreskowy)
  SELECT GUID, symbol, name, CONCAT('*|', class), CONCAT('T-', class), unit, kind, 15, price, price, price,
         ROUND(price * 1.1, 2), IF(kind = 1, 0, 20), IF(kind = 1, 0, 25), 2,
         IF(supplier = 0, '', CONCAT('{20000000-0000-4000-8000-', LPAD(supplier, 12, '0'), '}')), IF(kind > 7, 3, 2),
         CURRENT_DATE - INTERVAL nr % 900 DAY,
         IFNULL(ELT(FIELD(LEFT(symbol, 3), 'SCH', 'SLU', 'WIA', 'BRA', 'TEO', 'KTN', 'RPO'), 640, 210, 480, 260, 3.8, 5.4, 2.1), 0),
         -- The shop sells gloves, which its cash register knows by short codes.
         IF(symbol LIKE 'REK-%', 501 + nr DIV 40,
            CONCAT(code, (10 - (2 + MID(code, 3, 1) + 3 * MID(code, 4, 1) + MID(code, 5, 1) + 3 * MID(code, 6, 1)
                                + MID(code, 7, 1) + 3 * MID(code, 8, 1) + MID(code, 9, 1) + 3 * MID(code, 10, 1)
                                + MID(code, 11, 1) + 3 * MID(code, 12, 1)) % 10) % 10))
  FROM goods
ON DUPLICATE KEY UPDATE GUID = TowrNg.GUID;

-- Materials and products lie in their own warehouses, a part of them also in the main one.
INSERT INTO TowrPo (idntowr, magazyn, bo, ilosc, wartosc, stan_minimalny)
  SELECT GUID, IF(kind > 7, 3, 2), stock, stock, stock * price, 20 FROM goods WHERE kind <> 1
  UNION ALL SELECT GUID, 1, 10 + nr % 50, 10 + nr % 50, (10 + nr % 50) * price, 5 FROM goods WHERE kind <> 1 AND nr % 4 = 0
ON DUPLICATE KEY UPDATE idntowr = TowrPo.idntowr;

INSERT INTO cennik (guid, idntowr, klasa, czyzakup, cena, Brutto, vat)
  SELECT REPLACE(GUID, '-3', '-5'), GUID, 1, 0, ROUND(price * 1.35, 2), ROUND(ROUND(price * 1.35, 2) * 1.23, 2), 15
  FROM goods
  UNION ALL SELECT REPLACE(GUID, '-3', '-6'), GUID, 0, 1, price, ROUND(price * 1.23, 2), 15 FROM goods WHERE supplier > 0
ON DUPLICATE KEY UPDATE guid = cennik.guid;

DROP TEMPORARY TABLE goods, families;
