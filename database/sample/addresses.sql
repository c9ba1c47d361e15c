-- A small part of the official register: one commune, some streets and a postal code for each town of the sample.
CREATE OR REPLACE TEMPORARY TABLE towns AS
WITH towns (name, zip, WOJEW, gus) AS (VALUES
  ('Gniezno', '62-200', 15, '3003011'),
  ('Poznań', '60-461', 15, '3064011'),
  ('Bydgoszcz', '85-001', 2, '0461011'),
  ('Toruń', '87-100', 2, '0463011'),
  ('Gdańsk', '80-172', 11, '2261011'),
  ('Gdynia', '81-001', 11, '2262011'),
  ('Szczecin', '70-001', 16, '3262011'),
  ('Gorzów Wielkopolski', '66-400', 4, '0861011'),
  ('Zielona Góra', '65-001', 4, '0862011'),
  ('Wrocław', '50-001', 1, '0264011'),
  ('Opole', '45-001', 8, '1661011'),
  ('Katowice', '40-001', 12, '2469011'),
  ('Kraków', '30-716', 6, '1261011'),
  ('Rzeszów', '35-001', 9, '1863011'),
  ('Kielce', '25-001', 13, '2661011'),
  ('Lublin', '20-001', 3, '0663011'),
  ('Warszawa', '02-222', 7, '1465011'),
  ('Łódź', '90-001', 5, '1061011'),
  ('Białystok', '15-001', 10, '2061011'),
  ('Olsztyn', '10-001', 14, '2862011')
)
SELECT t.*, CONCAT('M', gus) AS ID, w.nazwa AS province FROM towns t JOIN wojewodztwa w ON w.idn = t.WOJEW;

INSERT INTO geo_int_adm_woj (ID, Nazwa, GUS_WOJ, Stan_Na)
  SELECT CONCAT('W', LPAD(2 * idn, 2, '0')), nazwa, LPAD(2 * idn, 2, '0'), '2026-01-01' FROM wojewodztwa
ON DUPLICATE KEY UPDATE ID = geo_int_adm_woj.ID;

INSERT INTO geo_int_adm_pow (ID, ID_WOJ, Nazwa, Nazwa_Dod, Typ_Pow, GUS_POW, Stan_Na)
  SELECT CONCAT('P', LEFT(gus, 4)), CONCAT('W', LEFT(gus, 2)), IF(SUBSTRING(gus, 3, 2) > 60, name, 'gnieźnieński'),
         IF(SUBSTRING(gus, 3, 2) > 60, 'miasto na prawach powiatu', 'powiat'), 1 + (SUBSTRING(gus, 3, 2) > 60), LEFT(gus, 4),
         '2026-01-01'
  FROM towns
ON DUPLICATE KEY UPDATE ID = geo_int_adm_pow.ID;

INSERT INTO geo_int_adm_gmi (ID, ID_Pow, Nazwa, Nazwa_Dod, Typ_GMI, GUS_KodTeryt, Stan_Na)
  SELECT CONCAT('G', gus), CONCAT('P', LEFT(gus, 4)), name, 'gmina miejska', 1, gus, '2026-01-01' FROM towns
ON DUPLICATE KEY UPDATE ID = geo_int_adm_gmi.ID;

INSERT INTO geo_int_miejsca (ID, ParentID, ParentIDMiasto, IDCountry, Nazwa, ID_GMI, gus_rm, GUS_SYM)
  SELECT ID, ID, ID, 'PL', name, CONCAT('G', gus), '96', gus FROM towns
ON DUPLICATE KEY UPDATE ID = geo_int_miejsca.ID;

INSERT INTO geo_int_adresy (ID, DisplayValue, ID_Miejsca, Cecha, Nazwa, Info)
WITH streets (nr, name) AS (VALUES
  (1, 'ul. Przemysłowa'),
  (2, 'ul. Fabryczna'),
  (3, 'ul. Kolejowa'),
  (4, 'ul. Ogrodowa'),
  (5, 'ul. Polna'),
  (6, 'ul. Długa'),
  (7, 'ul. Szkolna'),
  (8, 'ul. Żurawia'),
  (9, 'al. Niepodległości'),
  (10, 'pl. Świętojański')
)
SELECT CONCAT('U', t.gus, LPAD(s.nr, 2, '0')), s.name, t.ID, SUBSTRING_INDEX(s.name, ' ', 1),
       SUBSTRING(s.name, LOCATE(' ', s.name) + 1), t.name
FROM towns t, streets s
ON DUPLICATE KEY UPDATE ID = geo_int_adresy.ID;

INSERT INTO geo_zipcode (ZipCode, GUS_wojewodztwo, ID_Miejsca, AddrText, SearchText, Info)
  SELECT zip, province, ID, name, CONCAT(zip, ' ', name), province FROM towns t
  WHERE NOT EXISTS (SELECT 1 FROM geo_zipcode z WHERE z.ZipCode = t.zip);

INSERT INTO Miasta (NazwaMiasta, IDNKraju, PRE_KOD, WOJEW)
  SELECT name, 'PL', LEFT(zip, 2), province FROM towns
  UNION ALL VALUES ('Berlin', 'DE', '', ''), ('Hamburg', 'DE', '', ''), ('Praga', 'CZ', '', ''), ('Wilno', 'LT', '', '')
ON DUPLICATE KEY UPDATE NazwaMiasta = Miasta.NazwaMiasta;
