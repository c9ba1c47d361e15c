-- People of the company and its groups. Later rows of the sample refer to them by these keys.
INSERT INTO osoby (GUID, idnuser, rodzaj, user_type, administrator, Imie1, Imiona, Nazwisko, stanowisko, plec) VALUES
  ('{10000000-0000-4000-8000-000000000001}', 'anowak', 1, 1, 1, 'Anna', 'Anna', 'Nowak', 'Administrator systemu', 0),
  ('{10000000-0000-4000-8000-000000000002}', 'mzielinska', 1, 1, 0, 'Małgorzata', 'Małgorzata', 'Zielińska', 'Specjalista ds. sprzedaży', 0),
  ('{10000000-0000-4000-8000-000000000003}', 'pwojcik', 1, 1, 0, 'Piotr', 'Piotr', 'Wójcik', 'Mistrz wydziału W-1', 1),
  ('{10000000-0000-4000-8000-000000000004}', 'lsliwa', 1, 0, 0, 'Łukasz', 'Łukasz', 'Śliwa', 'Spawacz', 1),
  ('{10000000-0000-4000-8000-000000000005}', 'zcwik', 1, 0, 0, 'Żaneta', 'Żaneta', 'Ćwik', 'Technolog', 0)
ON DUPLICATE KEY UPDATE GUID = osoby.GUID;

INSERT INTO grupy_osob (grupaGUID, osobaGUID)
  SELECT 'ALL', GUID FROM osoby UNION SELECT GUID, GUID FROM osoby
ON DUPLICATE KEY UPDATE grupaGUID = grupy_osob.grupaGUID;
