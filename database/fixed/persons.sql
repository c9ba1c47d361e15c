-- Groups that the program itself asks for.
INSERT INTO osoby (GUID, rodzaj, user_type, idnuser, Nazwisko) VALUES
  ('ALL', 0, 1, 'ALL', 'Wszyscy'),
  ('KIEROWCY', 0, 1, 'KIEROWCY', 'Kierowcy'),
  ('OSOBY_ST', 0, 1, 'OSOBY_ST', 'Osoby odpowiedzialne za środki trwałe'),
  ('{E331D395-E4C7-4656-AB98-7D73DA2C8AFD}', 0, 1, 'TOP', 'Technolodzy'),
  ('{6B0D3C52-1F7E-4B0A-9C55-2D5F0E7A9B14}', 0, 1, 'TOB', 'Konstruktorzy')
ON DUPLICATE KEY UPDATE GUID = osoby.GUID;

-- Every group belongs to itself.
INSERT INTO grupy_osob (grupaGUID, osobaGUID) SELECT GUID, GUID FROM osoby WHERE rodzaj = 0
ON DUPLICATE KEY UPDATE grupaGUID = grupy_osob.grupaGUID;

INSERT INTO osoby_klasy_cech (idn, nazwa_klasy) VALUES
  (8, 'Wymiary'),
  (999, 'Techniczna')
ON DUPLICATE KEY UPDATE idn = osoby_klasy_cech.idn;

-- Measures by fixed numbers.
INSERT INTO osoby_cechy (idn, klasa_cech, wymagane, opis) VALUES
  (413, 8, 1, 'Wzrost'),
  (414, 8, 1, 'Obwód klatki piersiowej'),
  (415, 8, 1, 'Obwód pasa'),
  (416, 8, 1, 'Obwód bioder')
ON DUPLICATE KEY UPDATE idn = osoby_cechy.idn;
