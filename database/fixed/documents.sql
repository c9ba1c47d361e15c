-- Receipt and issue.
INSERT INTO mag_kierunek (znak) VALUES
  (1),
  (-1)
ON DUPLICATE KEY UPDATE znak = mag_kierunek.znak;

-- Counters of their own.
INSERT INTO auto_num_def (nazwa, rodzaj, mask, wg_roku, opis) VALUES
  ('NRFVWEWN', 0, '%NNNNNN/%YYYY', 1, 'Numery wewnętrzne faktur'),
  ('obj_counter_1', 0, '%N', 1, 'Licznik półautomatyczny 1'),
  ('obj_counter_2', 0, '%N', 1, 'Licznik półautomatyczny 2'),
  ('obj_counter_3', 0, '%N', 1, 'Licznik półautomatyczny 3'),
  ('obj_counter_4', 0, '%N', 1, 'Licznik półautomatyczny 4'),
  ('obj_counter_5', 0, '%N', 1, 'Licznik półautomatyczny 5'),
  ('oper_wewn', 61, '%NNNNNN/%YYYY', 1, 'Kancelaria'),
  ('oper_wewn', 104, '%NNNNNN/%YYYY', 1, 'Kancelaria - zakupy pozostałe')
ON DUPLICATE KEY UPDATE nazwa = auto_num_def.nazwa;

-- Kinds of documents and orders. Names, numbering and printing belong to the company, what a kind does to the program.
INSERT INTO operdoc (rodzaj, grupa, nazwa, opis, valid, RV_Id, rodzaj_op_numeracji, upr_optyp, upr_rodzaj, StockDir, SubType, SettlementKind, CorrectionKind, LinkedKind, CurrencyMode, WarehouseBasis, KPR) VALUES
  (0, 0, 'ST ZS', 'Paragon', 1, 2021, 0, 'opng|rodzaj|ST', 'opng|rodzaj|ST|ZS', 2, 0, 1, 4, 10, 1, 1, 7),
  (1, 0, 'ST FV', 'Faktura VAT', 1, 2021, 1, 'opng|rodzaj|ST', 'opng|rodzaj|ST|FV', 2, 0, 1, 3, 10, 1, 1, 7),
  (2, 0, 'ST RU', 'Rachunek uproszczony', 1, 2021, 2, 'opng|rodzaj|ST', 'opng|rodzaj|ST|RU', 2, 0, 1, 4, 10, 1, 1, 7),
  (3, 0, 'ST-FV', 'Faktura korygująca VAT', 1, 2021, 3, 'opng|rodzaj|ST', 'opng|rodzaj|ST|FV', 0, 1, 2, -1, 16, 1, 0, 7),
  (4, 0, 'ST-RU', 'Rachunek uproszczony korygujący', 1, 2021, 4, 'opng|rodzaj|ST', 'opng|rodzaj|ST|RU', 0, 1, 2, -1, 16, 1, 0, 7),
  (5, 1, 'ZT FV', 'Faktura VAT', 1, 2020, 5, 'opng|rodzaj|ZT', 'opng|rodzaj|ZT|FV', 0, 0, 3, 7, 12, 1, 1, 10),
  (6, 1, 'ZT RU', 'Rachunek uproszczony', 0, 2020, 6, 'opng|rodzaj|ZT', 'opng|rodzaj|ZT|RU', 0, 0, 3, 8, 12, 1, 1, 10),
  (7, 1, 'ZT-FV', 'Faktura korygująca VAT', 1, 2020, 7, 'opng|rodzaj|ZT', 'opng|rodzaj|ZT|FV', 2, 1, 4, -1, 17, 1, 0, 10),
  (8, 1, 'ZT-RU', 'Rachunek uproszczony korygujący', 0, 2020, 8, 'opng|rodzaj|ZT', 'opng|rodzaj|ZT|RU', 2, 1, 4, -1, 17, 1, 0, 10),
  (9, 2, 'MG MM', 'MM', 1, 0, 9, 'opng|rodzaj|MG', 'opng|rodzaj|MG|MM', 1, 0, 0, -1, -2, 0, 0, 0),
  (10, 2, 'MG WZ', 'WZ', 1, 0, 10, 'opng|rodzaj|MG', 'opng|rodzaj|MG|WZ', 2, 0, 0, 16, -1, 1, 0, 0),
  (11, 2, 'MG RW', 'RW', 1, 0, 11, 'opng|rodzaj|MG', 'opng|rodzaj|MG|RW', 2, 0, 0, 14, -2, 0, 0, 0),
  (12, 2, 'MG PZ', 'PZ', 1, 0, 12, 'opng|rodzaj|MG', 'opng|rodzaj|MG|PZ', 0, 0, 0, 17, -2, 1, 0, 0),
  (13, 2, 'MG PW', 'PW', 1, 0, 13, 'opng|rodzaj|MG', 'opng|rodzaj|MG|PW', 0, 0, 0, 15, -2, 0, 0, 0),
  (14, 2, 'MG-RW', '-RW', 1, 0, 14, 'opng|rodzaj|MG', 'opng|rodzaj|MG|RW', 0, 0, 0, -1, -2, 0, 0, 0),
  (15, 2, 'MG-PW', '-PW', 1, 0, 15, 'opng|rodzaj|MG', 'opng|rodzaj|MG|PW', 2, 0, 0, -1, -2, 0, 0, 0),
  (16, 2, 'MG-WZ', '-WZ', 1, 0, 16, 'opng|rodzaj|MG', 'opng|rodzaj|MG|WZ', 0, 0, 0, -1, -2, 0, 0, 0),
  (17, 2, 'MG-PZ', '-PZ', 1, 0, 17, 'opng|rodzaj|MG', 'opng|rodzaj|MG|PZ', 2, 0, 0, -1, -2, 0, 0, 0),
  (18, 2, 'MG KZ', 'KZ', 1, 0, 18, 'opng|rodzaj|MG', 'opng|rodzaj|MG|KZ', 2, 0, 0, -1, -2, 0, 0, 0),
  (19, 2, 'MG-KZ', '-KZ', 1, 0, 19, 'opng|rodzaj|MG', 'opng|rodzaj|MG|KZ', 0, 0, 0, -1, -2, 0, 0, 0),
  (20, 6, 'KS KP', 'KP', 1, 0, 20, 'opng|rodzaj|KS', 'opng|rodzaj|KS|KP', 4, 0, 5, -1, -1, 0, 0, 0),
  (21, 6, 'KS KW', 'KW', 1, 0, 21, 'opng|rodzaj|KS', 'opng|rodzaj|KS|KW', 4, 0, 6, -1, -1, 0, 0, 0),
  (22, 6, 'KS BO', 'Bilans otwarcia', 1, 0, 22, 'opng|rodzaj|KS', 'opng|rodzaj|KS|BO', 4, 0, 0, -1, -1, 0, 0, 0),
  (23, 4, 'ZP FV', 'Faktura VAT', 1, 2020, 23, 'opng|rodzaj|ZP', 'opng|rodzaj|ZP|FV', 4, 0, 3, 25, -1, 0, 0, 13),
  (24, 4, 'ZP RU', 'Rachunek uproszczony', 1, 0, 24, 'opng|rodzaj|ZP', 'opng|rodzaj|ZP|RU', 4, 0, 3, 26, -1, 0, 0, 13),
  (25, 4, 'ZP-FV', 'Faktura korygująca VAT', 1, 2020, 25, 'opng|rodzaj|ZP', 'opng|rodzaj|ZP|FV', 4, 1, 4, -1, -1, 0, 0, 13),
  (26, 4, 'ZP-RU', 'Rachunek uproszczony korygujący', 1, 2020, 26, 'opng|rodzaj|ZP', 'opng|rodzaj|ZP|RU', 4, 1, 4, -1, -1, 0, 0, 13),
  (27, 7, 'ZM OO', 'Zamówienie od odbiorcy', 1, 0, 27, 'zmng|poziom', 'zmng|rodzaj|OO', 3, 3, 0, -1, -1, 1, 0, 0),
  (28, 7, 'ZM DD', 'Zamówienie do dostawcy', 1, 0, 28, 'zmng|poziom', 'zmng|rodzaj|DD', 3, 3, 0, -1, -1, 1, 0, 0),
  (29, 3, 'SI FV', 'Faktura VAT', 1, 2021, 29, 'opng|rodzaj|SI', 'opng|rodzaj|SI|FV', 4, 0, 1, 31, -1, 0, 0, 7),
  (30, 3, 'SI RU', 'Rachunek uproszczony', 1, 2021, 30, 'opng|rodzaj|SI', 'opng|rodzaj|SI|RU', 4, 0, 1, 32, -1, 0, 0, 7),
  (31, 3, 'SI-FV', 'Faktura korygująca VAT', 1, 2021, 31, 'opng|rodzaj|SI', 'opng|rodzaj|SI|FV', 4, 1, 2, -1, -1, 0, 0, 7),
  (32, 3, 'SI-RU', 'Rachunek uproszczony korygujący', 1, 2021, 32, 'opng|rodzaj|SI', 'opng|rodzaj|SI|RU', 4, 1, 2, -1, -1, 0, 0, 7),
  (33, 5, 'WE DW', 'Dowód wewnętrzny', 1, 0, 33, 'opng|rodzaj|WE', 'opng|rodzaj|WE|DW', 4, 0, 0, -1, -1, 0, 0, 0),
  (34, 5, 'WE SM', '', 1, 0, 34, 'opng|rodzaj|WE', 'opng|rodzaj|WE|SM', 4, 4, 0, -1, -1, 0, 0, 0),
  (35, 5, 'WE-DW', 'Dowód wewnętrzny - korygujący', 1, 0, 35, 'opng|rodzaj|WE', 'opng|rodzaj|WE|DW', 4, 1, 0, -1, -1, 0, 0, 0),
  (36, 9, 'BN WN', 'Wpływ na rachunek', 1, 0, 36, 'opng|rodzaj|BN', 'opng|rodzaj|BN|WN', 4, 0, 5, -1, -1, 0, 0, 0),
  (37, 9, 'BN MA', 'Wypłata z rachunku', 1, 0, 37, 'opng|rodzaj|BN', 'opng|rodzaj|BN|MA', 4, 0, 6, -1, -1, 0, 0, 0),
  (38, 9, 'BN BO', 'Bilans otwarcia', 1, 0, 38, 'opng|rodzaj|BN', 'opng|rodzaj|BN|BO', 4, 0, 0, -1, -1, 0, 0, 0),
  (39, 2, 'MG IN', 'Inwentaryzacja', 1, 0, 39, 'opng|rodzaj|MG', 'opng|rodzaj|MG|IN', 2, 2, 0, -1, -1, 0, 0, 0),
  (40, 8, 'PR MO', 'Montaż', 1, 0, 40, 'opng|rodzaj|PR', 'opng|rodzaj|PR|MO', 4, 6, 0, -1, -1, 0, 0, 0),
  (41, 8, 'PR DE', 'Demontaż', 1, 0, 41, 'opng|rodzaj|PR', 'opng|rodzaj|PR|DE', 4, 6, 0, -1, -1, 0, 0, 0),
  (42, 10, 'KT KT', 'Kosztorys', 1, 0, 42, 'opng|rodzaj|KT', 'opng|rodzaj|KT|KT', 4, 5, 0, -1, -1, 0, 0, 0),
  (43, 11, 'RO WN', 'Należność', 1, 0, 43, 'opng|rodzaj|RO', 'opng|rodzaj|RO|WN', 4, 0, 1, -1, -1, 0, 0, 0),
  (44, 11, 'RO MA', 'Zobowiązanie', 1, 0, 44, 'opng|rodzaj|RO', 'opng|rodzaj|RO|MA', 4, 0, 3, -1, -1, 0, 0, 0),
  (45, 11, 'RO NO', 'Nota odsetkowa', 1, 0, 45, 'opng|rodzaj|RO', 'opng|rodzaj|RO|NO', 4, 4, 1, -1, -1, 0, 0, 0),
  (46, 12, 'SE PR', 'Przyjęcie biblioteczne', 1, 0, 46, 'opng|rodzaj|SE', 'opng|rodzaj|SE|PR', 0, 7, 0, -1, -2, 0, 0, 0),
  (47, 12, 'SE WY', 'Wydanie biblioteczne', 1, 0, 47, 'opng|rodzaj|SE', 'opng|rodzaj|SE|WY', 2, 7, 0, -1, -1, 0, 0, 0),
  (48, 11, 'RO-WN', 'Korekta należności', 1, 0, 48, 'opng|rodzaj|RO', 'opng|rodzaj|RO|WN', 4, 1, 2, -1, -1, 0, 0, 0),
  (49, 11, 'RO-MA', 'Korekta zobowiązania', 1, 0, 49, 'opng|rodzaj|RO', 'opng|rodzaj|RO|MA', 4, 1, 4, -1, -1, 0, 0, 0),
  (50, 0, 'ST FE', 'Faktura VAT', 1, 2022, 50, 'opng|rodzaj|ST', 'opng|rodzaj|ST|FE', 2, 0, 1, 90, 10, 2, 1, 7),
  (51, 2, 'MG BO', 'Bilans otwarcia', 1, 0, 51, 'opng|rodzaj|MG', 'opng|rodzaj|MG|BO', 0, 0, 0, -1, -1, 0, 0, 0),
  (52, 7, 'ZM EX', 'Zamówienie eksportowe', 1, 0, 52, 'zmng|poziom', 'zmng|rodzaj|EX', 3, 3, 0, -1, -1, 2, 0, 0),
  (53, 12, 'SE NA', '', 1, 0, 53, 'opng|rodzaj|SE', 'opng|rodzaj|SE|NA', 4, 7, 0, -1, -1, 0, 0, 0),
  (54, 12, 'SE LW', '', 1, 0, 54, 'opng|rodzaj|SE', 'opng|rodzaj|SE|LW', 4, 7, 0, -1, -1, 0, 0, 0),
  (55, 11, 'RO SN', 'Spłata należności', 1, 0, 55, 'opng|rodzaj|RO', 'opng|rodzaj|RO|SN', 4, 0, 5, -1, -1, 0, 0, 0),
  (56, 11, 'RO SZ', 'Spłata zobowiązania', 1, 0, 56, 'opng|rodzaj|RO', 'opng|rodzaj|RO|SZ', 4, 0, 6, -1, -1, 0, 0, 0),
  (57, 13, 'XX XX', '', 1, 0, 57, 'opng|rodzaj|KA', 'opng|rodzaj|KA|XX', 4, 8, 0, -1, -1, 0, 0, 0),
  (58, 13, 'XX XX', '', 1, 0, 58, 'opng|rodzaj|KA', 'opng|rodzaj|KA|XX', 4, 8, 0, -1, -1, 0, 0, 0),
  (59, 13, 'XX XX', '', 1, 0, 59, 'opng|rodzaj|KA', 'opng|rodzaj|KA|XX', 4, 8, 0, -1, -1, 0, 0, 0),
  (60, 2, 'MG PC', 'Przecena', 1, 0, 60, 'opng|rodzaj|MG', 'opng|rodzaj|MG|PC', 4, 9, 0, -1, -1, 0, 0, 0),
  (61, 5, 'NN NN', '', 1, 0, 61, 'opng|rodzaj|WE', 'opng|rodzaj|WE|NN', 4, 4, 0, -1, -1, 0, 0, 0),
  (62, 1, 'ZT IM', 'Faktura Importowa ', 1, 2025, 62, 'opng|rodzaj|ZT', 'opng|rodzaj|ZT|IM', 0, 0, 3, 86, 12, 2, 1, 10),
  (63, 9, 'BN BM', 'Bilans otwarcia MA', 1, 0, 63, 'opng|rodzaj|BN', 'opng|rodzaj|BN|BM', 4, 0, 0, -1, -1, 0, 0, 0),
  (64, 1, 'ZT DD', 'Protokół różnic w dostawie', 1, 0, 64, 'opng|rodzaj|ZT', 'opng|rodzaj|ZT|DD', 4, 1, 0, -1, -1, 0, 0, 0),
  (65, 1, 'ZT-DD', 'Protokół różnic w dostawie - niedobór', 0, 0, 65, 'opng|rodzaj|ZT', 'opng|rodzaj|ZT|DD', 2, 1, 0, -1, 64, 0, 0, 0),
  (66, 1, 'ZT+DD', 'Protokół różnic w dostawie - nadwyżka', 0, 0, 66, 'opng|rodzaj|ZT', 'opng|rodzaj|ZT|DD', 0, 1, 0, -1, 64, 0, 0, 0),
  (67, 2, 'MG+NW', 'Inwentaryzacja - nadwyżka', 1, 0, 67, 'opng|rodzaj|MG', 'opng|rodzaj|MG|NW', 0, 2, 0, -1, 39, 0, 0, 0),
  (68, 2, 'MG-ND', 'Inwentaryzacja - niedobór', 1, 0, 68, 'opng|rodzaj|MG', 'opng|rodzaj|MG|ND', 2, 2, 0, -1, 39, 0, 0, 0),
  (69, 0, 'ST SP', 'Faktura VAT', 1, 2021, 69, 'opng|rodzaj|ST', 'opng|rodzaj|ST|SP', 2, 0, 1, 3, 10, 0, 0, 7),
  (70, 2, 'MG ZW', 'Zwrot towaru', 1, 0, 70, 'opng|rodzaj|MG', 'opng|rodzaj|MG|ZW', 0, 0, 0, 3, -1, 0, 0, 0),
  (71, 14, 'ZG KC', 'Zgłoszenia do kancelarii', 1, 0, 71, '', '', 4, 0, 0, 3, -1, 0, 0, 0),
  (72, 14, 'ZG NM', 'Zgłoszenia pozostałe', 1, 0, 72, '', '', 4, 0, 0, 3, -1, 0, 0, 0),
  (73, 7, 'ZM ZP', 'Zlecenie produkcyjne', 1, 0, 73, 'zmng|poziom', 'zmng|rodzaj|ZP', 3, 3, 0, -1, -1, 0, 0, 0),
  (74, 7, 'ZM IM', 'Zamówienie importowe', 1, 0, 74, 'zmng|poziom', 'zmng|rodzaj|IM', 3, 3, 0, -1, -1, 2, 0, 0),
  (75, 4, 'ZP ZI', 'Zakup inwestycyjny', 1, 2020, 75, 'opng|rodzaj|ZP', 'opng|rodzaj|ZP|ZI', 4, 0, 3, 78, -1, 0, 0, 0),
  (76, 14, 'ZG RE', 'Zgłoszenie reklamacyjne', 1, 0, 76, '', '', 4, 0, 0, 3, -1, 0, 0, 0),
  (77, 15, 'TR ZW', 'Zmiana wartości środka trw.', 1, 0, 77, '', '', 4, 4, 0, 3, -1, 0, 0, 0),
  (78, 4, 'ZP-ZI', 'Faktura korygująca Zak.Inwest.', 1, 2020, 78, 'opng|rodzaj|ZP', 'opng|rodzaj|ZP|ZI', 4, 1, 4, -1, 17, 1, 0, 0),
  (79, 16, 'Umowa', 'Numeracja umów', 1, 0, 79, '', '', 4, 4, 0, 79, -1, 0, 0, 0),
  (80, 0, 'ST UE', 'Wewnątrzwspólnotowa dostawa towarów', 1, 2023, 80, 'opng|rodzaj|ST', 'opng|rodzaj|ST|UE', 2, 0, 1, 85, 10, 2, 1, 7),
  (81, 1, 'ZT UE', 'Wewnątrzwspólnotowe nabycie towarów', 1, 2024, 81, 'opng|rodzaj|ZT', 'opng|rodzaj|ZT|UE', 0, 0, 3, 86, 12, 2, 1, 10),
  (82, 4, 'ZP UE', 'Wewnątrzwspólnotowe nabycie usług', 1, 2024, 82, 'opng|rodzaj|ZP', 'opng|rodzaj|ZP|UE', 4, 0, 3, 25, -1, 2, 0, 13),
  (83, 3, 'SW FV', 'wewnętrzna faktura VAT', 1, 2029, 83, 'opng|rodzaj|SI', 'opng|rodzaj|SI|FV', 4, 0, 0, 84, -1, 0, 0, 0),
  (84, 3, 'SW-FV', 'wewnętrzna faktura korygująca VAT', 1, 2029, 84, 'opng|rodzaj|SI', 'opng|rodzaj|SI|FV', 4, 1, 0, -1, -1, 0, 0, 0),
  (85, 0, 'ST-UE', 'Wewnątrzwspólnotowa dostawa towarów - korekta', 1, 2023, 85, 'opng|rodzaj|ST', 'opng|rodzaj|ST|UE', 0, 1, 2, -1, 16, 2, 0, 7),
  (86, 1, 'ZT-UE', 'Wewnątrzwspólnotowe nabycie towarów - korekta', 1, 2024, 86, 'opng|rodzaj|ZT', 'opng|rodzaj|ZT|UE', 2, 1, 4, -1, 17, 2, 0, 10),
  (87, 7, 'ZM OF', 'Oferta', 1, 0, 87, 'zmng|poziom', 'zmng|rodzaj|OF', 3, 3, 0, -1, -1, 0, 0, 0),
  (88, 11, 'RO-SN', 'Korekta spłaty należności', 1, 0, 88, 'opng|rodzaj|RO', 'opng|rodzaj|RO|SN', 4, 1, 7, -1, -1, 0, 0, 0),
  (89, 11, 'RO-SZ', 'Korekta spłaty zobowiązania', 1, 0, 89, 'opng|rodzaj|RO', 'opng|rodzaj|RO|SZ', 4, 1, 8, -1, -1, 0, 0, 0),
  (90, 0, 'ST-FE', 'Korekta faktury eksportowej', 1, 2022, 85, 'opng|rodzaj|ST', 'opng|rodzaj|ST|FE', 0, 1, 2, -1, 16, 2, 0, 7),
  (91, 7, 'ZM WE', 'Zamówienie wewnętrzne', 1, 0, 91, 'zmng|poziom', 'zmng|rodzaj|WE', 3, 3, 0, -1, -1, 0, 0, 0),
  (92, 3, 'ST SP', 'Sprzedaż środka trw.', 1, 2021, 92, 'opng|rodzaj|SI', 'opng|rodzaj|SI|SP', 4, 4, 1, 3, -1, 0, 0, 8),
  (93, 15, 'ST LS', 'Likwidacja środka trw.', 1, 0, 93, '', '', 4, 4, 0, 3, -1, 0, 0, 0),
  (94, 15, 'ST ZA', 'Zmina miejsca środka trw.', 1, 0, 94, '', '', 4, 4, 0, 3, -1, 0, 0, 0),
  (95, 15, 'ST ZU', 'Zmina użytkownika środka trw.', 1, 0, 95, '', '', 4, 4, 0, 3, -1, 0, 0, 0),
  (96, 15, 'ST IN', 'Inwentaryzacja środka trw.', 1, 0, 96, '', '', 4, 4, 0, 3, -1, 0, 0, 0),
  (97, 12, 'SE KO', 'Operacja kontrolna', 1, 0, 97, 'opng|rodzaj|SE', 'opng|rodzaj|SE|KO', 4, 4, 0, -1, -1, 0, 0, 0),
  (98, 7, 'ZM PM', 'Przekaz międzywydziałowy', 1, 0, 98, 'zmng|poziom', 'zmng|rodzaj|PM', 4, 4, 0, -1, -1, 0, 0, 0),
  (99, 8, 'PR PM', 'Przekazanie na wydział', 1, 0, 40, 'opng|rodzaj|PR', 'opng|rodzaj|PR|PM', 4, 6, 0, -1, -1, 0, 0, 0),
  (100, 8, 'PR OD', 'Karta odstępstw', 1, 0, 100, 'opng|rodzaj|PR', 'opng|rodzaj|PR|OD', 4, 6, 0, -1, -1, 0, 0, 0),
  (101, 7, 'ZL KO', 'Zlecenie kosztowe', 1, 0, 101, 'zmng|poziom', 'zmng|rodzaj|KO', 4, 3, 0, -1, -1, 0, 0, 0),
  (102, 2, 'MM+MP', 'Przesunięcie magazynowe - przychód', 1, 0, 102, 'opng|rodzaj|MG', 'opng|rodzaj|MG|MP', 0, 0, 0, -1, -2, 0, 0, 0),
  (103, 2, 'MM-MR', 'Przesunięcie magazynowe - rozchód', 1, 0, 103, 'opng|rodzaj|MG', 'opng|rodzaj|MG|MR', 2, 0, 0, -1, -2, 0, 0, 0),
  (104, 4, 'ZP NN', 'Zakup KANCELARIA', 1, 0, 104, 'opng|rodzaj|ZP', 'opng|rodzaj|ZP|NN', 4, 0, 3, -1, -1, 1, 0, 0),
  (105, 0, 'ST-KZ', 'Faktura korygująca zbiorcza', 1, 2021, 105, 'opng|rodzaj|ST', 'opng|rodzaj|ST|KZ', 0, 0, 2, -1, 16, 1, 0, 7),
  (106, 7, 'ZM+ZP', 'Zlecenie produkcyjne +', 1, 0, 106, 'zmng|poziom', 'zmng|rodzaj|ZP', 3, 3, 0, -1, -1, 0, 0, 0),
  (107, 7, 'ZM-ZP', 'Zlecenie produkcyjne -', 1, 0, 107, 'zmng|poziom', 'zmng|rodzaj|ZP', 3, 3, 0, -1, -1, 0, 0, 0),
  (108, 7, 'ZM ZA', 'Zapotrzebowanie', 1, 0, 108, 'zmng|poziom', 'zmng|rodzaj|ZA', 3, 3, 0, -1, -1, 0, 0, 0),
  (109, 7, 'ZM PN', 'Planowanie sprzed.', 1, 0, 109, 'zmng|poziom', 'zmng|rodzaj|PN', 3, 3, 0, -1, -1, 0, 0, 0),
  (110, 7, 'ZA OF', 'Zapytanie ofertowe', 1, 0, 110, 'zmng|poziom', 'zmng|rodzaj|OF', 3, 3, 0, -1, -1, 0, 0, 0),
  (111, 17, 'KN IN', 'Inna korespondencja (KANCELARIA)', 1, 0, 111, 'opng|rodzaj|NN', 'opng|rodzaj|NN|IN', 4, 0, 0, -1, -1, 1, 0, 0)
ON DUPLICATE KEY UPDATE upr_optyp = VALUES(upr_optyp), upr_rodzaj = VALUES(upr_rodzaj), StockDir = VALUES(StockDir), SubType = VALUES(SubType), SettlementKind = VALUES(SettlementKind), CorrectionKind = VALUES(CorrectionKind), LinkedKind = VALUES(LinkedKind), CurrencyMode = VALUES(CurrencyMode), WarehouseBasis = VALUES(WarehouseBasis);
-- Kinds that have drawn no number yet begin with masks that differ. Each is given its own once: what the company chooses stays.
UPDATE operdoc d JOIN (
  WITH series (kind, prefix) AS (VALUES
    (0, 'PAR'), (1, 'FV'), (2, 'RU'), (3, 'FK'), (4, 'RUK'), (7, 'KZ'), (9, 'MM'), (10, 'WZ'), (11, 'RW'), (12, 'PZ'), (13, 'PW'), (14, '-RW'),
    (15, '-PW'), (16, '-WZ'), (17, '-PZ'), (18, 'MKZ'), (19, '-KZ'), (20, 'KP'), (21, 'KW'), (27, 'ZO'), (28, 'ZD'), (29, 'FI'), (30, 'RI'),
    (31, 'FIK'), (32, 'RIK'), (33, 'DW'), (35, 'DWK'), (39, 'IN'), (50, 'FE'), (51, 'BO'), (52, 'ZE'), (64, 'PRD'), (69, 'FSP'), (70, 'ZW'), (73, 'ZP'), (74, 'ZI'),
    (80, 'WDT'), (83, 'FW'), (84, 'FWK'), (85, 'WDTK'), (87, 'OF'), (90, 'FEK'), (91, 'ZW'), (92, 'SST'), (102, 'MMP'), (103, 'MMR'), (105, 'FKZ'), (108, 'ZA')
  ) SELECT * FROM series) s ON s.kind = d.rodzaj
SET d.mask = CONCAT(s.prefix, '/%NNNNN/%YYYY')
WHERE d.mask = '%NNNNNN/%YYYY' AND d.rodzaj_op_numeracji NOT IN (SELECT Rodzaj FROM numdok)
  AND d.rodzaj NOT IN (SELECT name FROM _db_loaded WHERE kind = 'mask');
REPLACE INTO _db_loaded (kind, name) SELECT 'mask', rodzaj FROM operdoc;

-- Corrections and stock-takings hold differences, whose sign says which way the goods go.
INSERT INTO operdoc (rodzaj, RaisesAs, LowersAs) VALUES
  (3, 1, 3), (4, 2, 4), (7, 5, 7), (8, 6, 8), (39, 67, 68), (64, 66, 65), (85, 80, 85), (86, 81, 86), (90, 50, 90), (105, 1, 105)
ON DUPLICATE KEY UPDATE RaisesAs = VALUES(RaisesAs), LowersAs = VALUES(LowersAs);

-- What documents and orders are in turnover, whoever asks. What comes back from a customer is taken off the issues, what goes back to a supplier
-- off the receipts.
UPDATE operdoc SET
  Side = CASE WHEN rodzaj IN (0, 1, 2, 3, 4, 10, 11, 14, 16, 18, 19, 27, 39, 47, 50, 52, 68, 69, 70, 73, 80, 85, 90, 103, 105) THEN 2
              WHEN rodzaj IN (5, 6, 7, 8, 12, 13, 15, 17, 28, 46, 51, 62, 64, 65, 66, 67, 74, 81, 86, 102) THEN 0
              WHEN rodzaj IN (9, 91) THEN 1 ELSE 4 END,
  TypedSign = IF(rodzaj IN (14, 15, 19, 68), -1, 1),
  Partner = CASE WHEN grupa IN (0, 3) OR rodzaj IN (10, 16, 70, 27, 52, 87) THEN 1 WHEN grupa IN (1, 4) OR rodzaj IN (12, 17, 28, 74, 110) THEN 2 ELSE 0 END,
  Positions = CASE WHEN grupa IN (0, 1, 2, 7, 12) OR rodzaj IN (75, 78, 92) THEN 1 WHEN rodzaj = 23 THEN 2 ELSE 0 END,
  Taxed = grupa IN (0, 1, 3, 4) AND rodzaj NOT IN (24, 26),
  Corrects = rodzaj NOT IN (64, 65, 66, 70),
  Abroad = rodzaj IN (50, 52, 62, 74, 80, 81, 82, 85, 86, 90),
  OfOrder = rodzaj IN (11, 12, 13, 14, 70),
  Retail = rodzaj IN (0, 2),
  OwnUse = rodzaj IN (11, 13, 14, 15),
  -- What comes back has the price at which it went, and a supplier is never paid the company's own prices.
  SalePrices = CASE WHEN StockDir = 3 THEN Partner = 1 WHEN rodzaj IN (11, 14, 15) THEN 2 WHEN StockDir = 0 THEN rodzaj IN (16, 70, 105)
                    ELSE grupa NOT IN (1, 4) AND rodzaj <> 17 END;

INSERT INTO operdoc_typy (rodzaj, typ, nazwa, opis) SELECT rodzaj, 0, nazwa, opis FROM operdoc
ON DUPLICATE KEY UPDATE typ = operdoc_typy.typ;
