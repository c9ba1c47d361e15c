-- The company's own words, as a maker of steel structures has them after some years.
INSERT INTO Jednostki (idn, Nazwa, Opis, precyzja, Nazwa1, EDI_index) VALUES
  (4, 't', 'tona', 3, 't', 'TNE'),
  (5, 'm2', 'metr kwadratowy', 2, 'm2', 'MTK'),
  (6, 'm3', 'metr sześcienny', 3, 'm3', 'MTQ'),
  (7, 'kpl', 'komplet', 0, 'set', 'SET'),
  (8, 'l', 'litr', 2, 'l', 'LTR'),
  (9, 'para', 'para', 0, 'pair', 'PR'),
  (10, 'ark', 'arkusz', 0, 'sheet', 'LEF'),
  (11, 'km', 'kilometr', 0, 'km', 'KMT')
ON DUPLICATE KEY UPDATE idn = Jednostki.idn;

INSERT INTO platnosc (idn, nazwa, dni, rodzaj) VALUES
  (5, 'Przedpłata', 0, 1),
  (6, 'Przelew', 7, 1),
  (7, 'Przelew', 21, 1),
  (8, 'Przelew', 30, 1),
  (9, 'Przelew', 45, 1),
  (10, 'Przelew', 60, 1),
  (11, 'Karta płatnicza', 0, 2),
  (12, 'Faktoring', 60, 3)
ON DUPLICATE KEY UPDATE idn = platnosc.idn;

INSERT INTO klasycen (idn, nazwa, ugrpGUID) VALUES
  (2, 'Cena hurtowa', 'ALL'),
  (3, 'Cena detaliczna', 'ALL'),
  (4, 'Cena dla stałych odbiorców', 'ALL')
ON DUPLICATE KEY UPDATE idn = klasycen.idn;

INSERT INTO Magazyny (IdnMagazynu, Opis, symbol, grupa, Status) VALUES
  (4, 'Magazyn farb i chemii', 'MF', 2, 0),
  (5, 'Magazyn części zamiennych', 'MC', 2, 0),
  (9, 'Magazyn przy ul. Polnej', 'MP', 2, 1)
ON DUPLICATE KEY UPDATE IdnMagazynu = Magazyny.IdnMagazynu;

INSERT INTO kasy (idn, nazwakasy, waluta, symbol) VALUES
  (2, 'Kasa walutowa', 978, '')
ON DUPLICATE KEY UPDATE idn = kasy.idn;

-- A warehouse and a cash desk come with their rights.
INSERT INTO uprawnienia_dict (miejsce, rodzaj, opis, ValueList)
WITH rights (name, caption) AS (
  SELECT CONCAT('magazyny|', IdnMagazynu, '|rozchod'), CONCAT('Magazyny ', IdnMagazynu, ' - rozchód') FROM Magazyny
  UNION ALL
  SELECT CONCAT('magazyny|', IdnMagazynu, '|przychod'), CONCAT('Magazyny ', IdnMagazynu, ' - przychód') FROM Magazyny
  UNION ALL
  SELECT CONCAT('kasy|', idn, '|KP'), CONCAT('Kasy ', idn, ' - KP') FROM kasy
  UNION ALL
  SELECT CONCAT('kasy|', idn, '|KW'), CONCAT('Kasy ', idn, ' - KW') FROM kasy
)
SELECT r.name, 0, r.caption, d.ValueList FROM rights r JOIN uprawnienia_dict d ON d.miejsce = 'magazyny|rozchod'
ON DUPLICATE KEY UPDATE miejsce = uprawnienia_dict.miejsce;

INSERT INTO banki (Idn, NazwaKonta, NazwaBanku, Konto, Waluta, SWIFT, drukowac) VALUES
  (2, 'Rachunek w euro', 'Bank Lechicki SA', '55999000120000550012347890', 978, 'BLEHPLPP', 1)
ON DUPLICATE KEY UPDATE Idn = banki.Idn;

INSERT INTO rodzaje_dowodow (idn, symbol, nazwa) VALUES
  (1, 'FS', 'Faktura sprzedaży'), (2, 'FZ', 'Faktura zakupu'), (3, 'KP', 'Dowód wpłaty'), (4, 'KW', 'Dowód wypłaty'),
  (5, 'RK', 'Raport kasowy'), (6, 'WB', 'Wyciąg bankowy'), (7, 'PK', 'Polecenie księgowania'), (8, 'LP', 'Lista płac')
ON DUPLICATE KEY UPDATE idn = rodzaje_dowodow.idn;

INSERT INTO powody_korekty (idn, nazwa) VALUES
  (2, 'Zwrot towaru'), (3, 'Pomyłka w cenie'), (4, 'Pomyłka w ilości'), (5, 'Rabat po sprzedaży'), (6, 'Reklamacja'),
  (7, 'Błędna stawka VAT'), (8, 'Błędne dane nabywcy')
ON DUPLICATE KEY UPDATE idn = powody_korekty.idn;

INSERT INTO gwarancje (idn, nazwa, czas) VALUES
  (1, 'Konstrukcje stalowe', '36 miesięcy'), (2, 'Powłoki malarskie', '60 miesięcy'), (3, 'Powłoki ocynkowane', '10 lat'),
  (4, 'Napędy bram', '24 miesiące')
ON DUPLICATE KEY UPDATE idn = gwarancje.idn;

INSERT INTO marki (Idn, nazwa) VALUES
  (2, 'Stalwid'), (3, 'Gwintex'), (4, 'Farbolux'), (5, 'Spawmistrz')
ON DUPLICATE KEY UPDATE Idn = marki.Idn;

INSERT INTO symbole_produktow (idn, symbol, nazwa) VALUES
  (1, 'HAL', 'Hale'), (2, 'WIA', 'Wiaty'), (3, 'SCH', 'Schody i balustrady'), (4, 'BRA', 'Bramy i ogrodzenia'),
  (5, 'NIE', 'Konstrukcje nietypowe')
ON DUPLICATE KEY UPDATE idn = symbole_produktow.idn;

INSERT INTO wyrozniki (symbol, nazwa, app) VALUES
  ('NRZ', 'Narzędzia', 've'), ('POW', 'Materiał powierzony', 've')
ON DUPLICATE KEY UPDATE symbol = wyrozniki.symbol;

INSERT INTO klasyfikacja_adr (idn, opis, ilosc_max, podstawa, opis_UN) VALUES
  (1, 'Klasa 2 - gazy', 333, 'ADR 1.1.3.6', 'UN 1001 ACETYLEN ROZPUSZCZONY, 2.1'),
  (2, 'Klasa 3 - materiały ciekłe zapalne', 1000, 'ADR 1.1.3.6', 'UN 1263 FARBA, 3, III'),
  (3, 'Klasa 8 - materiały żrące', 333, 'ADR 1.1.3.6', 'UN 1789 KWAS CHLOROWODOROWY, 8, II')
ON DUPLICATE KEY UPDATE idn = klasyfikacja_adr.idn;

INSERT INTO erp_vehicles (GUID, Nr_rej, Opis, veh_YM, veh_type, eng_type, veh_caps) VALUES
  ('{45000000-0000-4000-8000-000000000001}', 'PGN 10234', 'Ciągnik z naczepą', '2019-05-01', 4, 0, 24000),
  ('{45000000-0000-4000-8000-000000000002}', 'PGN 20567', 'Samochód z żurawiem', '2016-09-01', 2, 0, 9000),
  ('{45000000-0000-4000-8000-000000000003}', 'PGN 30891', 'Furgon ekipy montażowej', '2021-03-01', 1, 0, 1400),
  ('{45000000-0000-4000-8000-000000000004}', 'PGN 41122', 'Samochód handlowca', '2022-11-01', 0, 3, 500)
ON DUPLICATE KEY UPDATE GUID = erp_vehicles.GUID;

INSERT INTO spedycje (GUID, RodzajSpedycji, TypTransportu, PlatnoscSpedycji, Opis) VALUES
  ('{46000000-0000-4000-8000-000000000001}', 1, 1, 1, 'Nasz transport, wliczony w cenę'),
  ('{46000000-0000-4000-8000-000000000002}', 1, 1, 2, 'Nasz transport, na koszt odbiorcy'),
  ('{46000000-0000-4000-8000-000000000003}', 2, 0, 0, 'Odbiór własny'),
  ('{46000000-0000-4000-8000-000000000004}', 3, 0, 2, 'Kurier')
ON DUPLICATE KEY UPDATE GUID = spedycje.GUID;

INSERT INTO US (GUID, symbol, nazwa, KodPocztowy, miasto) VALUES
  ('{47000000-0000-4000-8000-000000000001}', 'GNIEZNO', 'Urząd Skarbowy w Gnieźnie', '62-200', 'Gniezno')
ON DUPLICATE KEY UPDATE GUID = US.GUID;

-- Interest for delay, as it was announced.
INSERT INTO tabodsetki (tabelaGUID, data, procent)
WITH rates (since, percent) AS (VALUES
  ('2016-01-01', 7), ('2020-03-18', 6.5), ('2020-04-09', 6), ('2020-05-29', 5.6), ('2021-10-07', 6),
  ('2021-11-04', 6.75), ('2021-12-09', 7.25), ('2022-01-05', 7.75), ('2022-02-09', 8.25), ('2022-03-09', 9),
  ('2022-04-07', 10), ('2022-05-06', 10.75), ('2022-06-09', 11.5), ('2022-07-08', 12), ('2022-09-08', 12.25),
  ('2023-09-07', 11.5), ('2023-10-05', 11.25), ('2025-05-08', 10.75), ('2025-07-03', 10.5), ('2025-09-04', 10.25),
  ('2025-10-09', 10), ('2025-11-06', 9.75), ('2025-12-04', 9.5)
)
SELECT '{ODSETKI}', since, percent FROM rates
ON DUPLICATE KEY UPDATE tabelaGUID = tabodsetki.tabelaGUID;
INSERT INTO tabodsetki (tabelaGUID, data, procent)
WITH rates (since, percent) AS (VALUES
  ('2016-01-01', 9.5), ('2020-01-01', 11.5), ('2020-07-01', 10.1), ('2022-01-01', 11.75), ('2022-07-01', 16),
  ('2023-01-01', 16.75), ('2024-01-01', 15.75), ('2025-07-01', 15.25), ('2026-01-01', 14)
)
SELECT '{ODSETKI KUPIECKIE}', since, percent FROM rates
ON DUPLICATE KEY UPDATE tabelaGUID = tabodsetki.tabelaGUID;

-- The company's words for customers, goods and tasks.
INSERT INTO slowniki_pierwotne (Slownik_GUID, `Value`, DisplayValue, lp) VALUES
  ('K_ZrodloPozyskania', '1', 'polecenie', '01'),
  ('K_ZrodloPozyskania', '2', 'targi', '02'),
  ('K_ZrodloPozyskania', '3', 'strona WWW', '03'),
  ('K_ZrodloPozyskania', '4', 'przetarg', '04'),
  ('TOWR_PROD_NIE_AKCEPTOWALNY', 'azbest', 'azbest', '01'),
  ('TOWR_PROD_NIE_AKCEPTOWALNY', 'farby z ołowiem', 'farby z ołowiem', '02'),
  ('TOWR_PROD_NIE_AKCEPTOWALNY', 'powłoki z chromem VI', 'powłoki z chromem VI', '03'),
  ('UBEZPIECZYCIELE', '1', 'Lechickie Towarzystwo Ubezpieczeń', '01'),
  ('UBEZPIECZYCIELE', '2', 'Polisa Gnieźnieńska SA', '02')
ON DUPLICATE KEY UPDATE Slownik_GUID = slowniki_pierwotne.Slownik_GUID;
INSERT INTO slowniki_pierwotne (Slownik_GUID, `Value`, DisplayValue, lp)
WITH words (list, word, ord) AS (VALUES
  ('CRM_KEYWORDS', 'dokumentacja', 1), ('CRM_KEYWORDS', 'montaż', 2), ('CRM_KEYWORDS', 'reklamacja', 3), ('CRM_KEYWORDS', 'termin', 4),
  ('KATEGORIE_KONTRAHENT', 'generalny wykonawca', 1), ('KATEGORIE_KONTRAHENT', 'inwestor', 2), ('KATEGORIE_KONTRAHENT', 'kooperant', 3),
  ('KATEGORIE_TOWARY', 'na zamówienie', 1), ('KATEGORIE_TOWARY', 'wyprzedaż', 2), ('KATEGORIE_TOWARY', 'z atestem', 3)
)
SELECT list, word, word, LPAD(ord, 2, '0') FROM words
ON DUPLICATE KEY UPDATE Slownik_GUID = slowniki_pierwotne.Slownik_GUID;

INSERT INTO tabeleodsetek (GUID, rodzaj, nazwa) VALUES
  ('{48000000-0000-4000-8000-000000000001}', 2, 'Maszyny, 14% rocznie')
ON DUPLICATE KEY UPDATE GUID = tabeleodsetek.GUID;
INSERT INTO tabodsetki (tabelaGUID, data, Miesiac, procent)
  SELECT '{48000000-0000-4000-8000-000000000001}', '2020-01-01', seq, IF(seq <= 8, 1.17, 1.16) FROM seq_1_to_12
ON DUPLICATE KEY UPDATE tabelaGUID = tabodsetki.tabelaGUID;

-- Rates of the last quarter, one for each working day; they sway around a usual one.
INSERT INTO kursy (idnwaluty, idn_tab_kurs, data, kurs, numer_tab_kurs)
WITH usual (currency, rate) AS (VALUES
  (978, 4.26), (840, 3.65), (826, 4.91), (756, 4.55), (203, 0.1745), (752, 0.389), (578, 0.362), (348, 0.0109)
), days AS (
  SELECT CURDATE() - INTERVAL seq DAY AS day FROM seq_1_to_90 WHERE WEEKDAY(CURDATE() - INTERVAL seq DAY) < 5
), rates AS (
  SELECT u.currency, d.day, ROUND(u.rate * (1 + 0.012 * SIN(TO_DAYS(d.day) / 9 + u.currency)), IF(u.currency = 348, 6, 4)) AS rate
  FROM usual u JOIN days d
)
SELECT currency, 0, day, rate, CONCAT(LPAD(5 * WEEK(day, 3) - 5 + WEEKDAY(day) + 1, 3, '0'), '/A/', YEAR(day))
FROM rates
ON DUPLICATE KEY UPDATE idnwaluty = kursy.idnwaluty;

-- How events are sorted, and how they come in.
INSERT INTO apps (appID, appName, appDesc) VALUES
  (1, 'Oferty', 'Zapytania i wyceny'),
  (2, 'Realizacja', 'Od umowy do odbioru'),
  (3, 'Serwis', 'Reklamacje i naprawy')
ON DUPLICATE KEY UPDATE appID = apps.appID;
INSERT INTO mods (modID, modName, modDesc, appID) VALUES
  (1, 'Konstrukcja', 'Rysunki i obliczenia', 2),
  (2, 'Warsztat', 'Cięcie, spawanie, malowanie', 2),
  (3, 'Montaż', 'Prace na budowie', 2)
ON DUPLICATE KEY UPDATE modID = mods.modID;
INSERT INTO versions (versionID, version, appID) VALUES
  (1, 'wstępna', 1),
  (2, 'końcowa', 1)
ON DUPLICATE KEY UPDATE versionID = versions.versionID;
INSERT INTO foundIn (foundInID, foundInName, foundInDesc) VALUES
  (1, 'Telefon', ''),
  (2, 'E-mail', ''),
  (3, 'Osobiście', 'W biurze lub na budowie'),
  (4, 'Pismo', 'List lub kurier')
ON DUPLICATE KEY UPDATE foundInID = foundIn.foundInID;
INSERT INTO `type` (TypeID, typeName, rodzaj, podrodzaj, typeDesc) VALUES
  (1, 'Zapytanie ofertowe', 2, 0, ''),
  (2, 'Reklamacja', 2, 2, 'Wada wyrobu lub dostawy'),
  (3, 'Zmiana w projekcie', 2, 0, 'Inwestor zmienia zakres')
ON DUPLICATE KEY UPDATE TypeID = `type`.TypeID;
