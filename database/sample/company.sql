-- The company itself: a maker of steel structures.
UPDATE IReg r
  JOIN (WITH company (name, content) AS (VALUES
    ('Pelna_nazwa', 'Brzezina Konstrukcje Stalowe sp. z o.o.'),
    ('Nazwa_skrocona', 'Brzezina'),
    ('NIP', '7841122337'),
    ('REGON', '301122339'),
    ('Ulica', 'ul. Kolejowa'),
    ('Nr_domu', '14'),
    ('Kod_poczt', '62-200'),
    ('Telefon', '+48 99 555 01 40'),
    ('Numer_konta', '44999002560001234500006789'),
    ('Logo', 'brzezina.svg'),
    ('OurPhone', '+48 99 555 01 40'),
    ('OurMail', 'biuro@brzezina.example'),
    ('Address Info', 'ul. Kolejowa 14, 62-200 Gniezno')
  ) SELECT * FROM company) c ON r.idkey = c.name AND r.idpath LIKE '%DaneFirmy'
  SET r.ValueA = c.content
  WHERE r.ValueA IN ('', '(brak danych)');

UPDATE IReg r JOIN Miasta m ON m.NazwaMiasta = 'Gniezno'
  SET r.ValueI = IF(r.idkey = 'Wojewodztwo', 15, m.idn)
  WHERE r.idpath LIKE '%DaneFirmy' AND r.idkey IN ('Miasto', 'Poczta', 'Wojewodztwo') AND r.ValueI = 0;

-- What its customers read on every invoice.
UPDATE IReg SET ValueX = 'Za opóźnienie w zapłacie naliczamy odsetki ustawowe. Za dzień zapłaty uważa się dzień wpływu należności na konto bankowe lub do kasy firmy.'
  WHERE idkey = 'Uwagi1' AND idpath LIKE '%OPNGINFOPATH' AND ValueX LIKE 'Sprzedawca zastrzega sobie prawo naliczania%';
UPDATE IReg SET ValueA = 'Gniezno' WHERE idkey = 'Place' AND idpath = 'Ovra\\SYSTEM\\VEROLAN' AND ValueA = '';
UPDATE erp_area_nodes SET Nazwa = 'Brzezina' WHERE GUID = 'FIRMA' AND Nazwa = 'Firma';
UPDATE erp_division_schema SET Nazwa = 'Brzezina' WHERE GUID = 'FIRMA' AND Nazwa = 'Firma';
-- Customers may lower what they owe the fund for disabled workers.
UPDATE IReg SET ValueN = IF(idkey = 'Sprzedaz_ogolem_ulga_PFRON', 1480000, 21600)
  WHERE idpath LIKE '%ZFRON' AND idkey IN ('Sprzedaz_ogolem_ulga_PFRON', 'wskaznik_wynagrodzen_ulga_PFRON') AND ValueN = 1;
UPDATE banki SET NazwaBanku = 'Bank Spółdzielczy Złota Jesień', Konto = '44999002560001234500006789'
  WHERE Idn = 1 AND Konto = '';

INSERT INTO Magazyny (IdnMagazynu, Opis, symbol, grupa, param5) VALUES
  (2, 'Magazyn materiałów', 'MM', 2, ''),
  (3, 'Magazyn wyrobów gotowych', 'MW', 3, '')
ON DUPLICATE KEY UPDATE IdnMagazynu = Magazyny.IdnMagazynu;

-- The welding shop has two bays, one of them with a side of its own, the paint shop one. Who adds such a place seldom says of what kind it is.
UPDATE erp_division_schema d JOIN (SELECT 'W-1' AS GUID, 'Cięcie i obróbka' AS name UNION ALL SELECT 'W-2', 'Spawalnia' UNION ALL SELECT 'W-3', 'Malarnia') n USING (GUID)
  SET d.Nazwa = n.name WHERE d.Nazwa = CONCAT('Wydział ', d.GUID);
INSERT INTO erp_division_schema (GUID, ParentGUID, `Type`, Symbol, Nazwa) VALUES
  ('W-2/3', 'W-2', 'WPROD', 'Nawa 3', 'Nawa 3'),
  ('W-2/6', 'W-2', '-', 'Nawa 6', 'Nawa 6'),
  ('W-2/6/P', 'W-2/6', '-', 'Nawa 6P', 'Nawa 6, strona północna'),
  ('W-3/9', 'W-3', '-', 'Nawa 9', 'Nawa 9')
ON DUPLICATE KEY UPDATE GUID = erp_division_schema.GUID;

INSERT INTO erp_area_nodes (GUID, ParentGUID, Type, Symbol, Nazwa, Dzial, isRes)
WITH places (nr, above, kind, symbol, name, department) AS (VALUES
  (1, 0, 'W', 'W-1', 'Cięcie i obróbka', 'W-1'),
  (2, 0, 'W', 'W-2', 'Spawalnia', 'W-2'),
  (3, 0, 'W', 'W-3', 'Malarnia', 'W-3'),
  (4, 2, 'N', 'N3', 'Nawa 3', 'W-2/3'),
  (5, 2, 'N', 'N6', 'Nawa 6', 'W-2/6'),
  (11, 1, 'G', 'PIŁ', 'Piła taśmowa', 'W-1'),
  (12, 1, 'G', 'CNC', 'Wypalarka plazmowa', 'W-1'),
  (21, 4, 'G', 'SP1', 'Stanowisko spawalnicze 1', 'W-2/3'),
  (22, 5, 'G', 'SP2', 'Stanowisko spawalnicze 2', 'W-2/6/P'),
  (31, 3, 'G', 'MAL', 'Kabina lakiernicza', 'W-3/9')
)
SELECT CONCAT('{40000000-0000-4000-8000-', LPAD(nr, 12, '0'), '}'),
       IF(above = 0, 'FIRMA', CONCAT('{40000000-0000-4000-8000-', LPAD(above, 12, '0'), '}')), kind,
       symbol, name, department, kind = 'G'
FROM places
ON DUPLICATE KEY UPDATE GUID = erp_area_nodes.GUID;

-- The scale of income tax of 2026.
UPDATE IReg r JOIN (
  WITH scale (name, amount) AS (VALUES
    ('Kwota_wolna_od_podatku_roczna', 3600), ('I_prog_podatkowy', 120000), ('Podstawowa_zaliczka_na_podatek', 12), ('Procent_podatku_po_I_progu', 32)
  ) SELECT * FROM scale) s ON s.name = r.idkey
SET r.ValueN = s.amount WHERE r.idpath LIKE '%Progi_podatkowe_stawki_ZUS';
