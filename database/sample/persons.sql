-- People of the company, and those of its customers and suppliers whom it talks to.
INSERT INTO dzialy (idn, opis) VALUES
  (1, 'Zarząd'), (2, 'Biuro'), (3, 'Księgowość'), (4, 'Technologia'), (5, 'Produkcja'), (6, 'Magazyn'), (7, 'Transport')
ON DUPLICATE KEY UPDATE idn = dzialy.idn;

CREATE OR REPLACE TEMPORARY TABLE staff AS
WITH staff (nr, login, name1, name2, surname, male, position, department, born, pesel, is_user) AS (VALUES
  (1, 'admin', 'Anna', '', 'Nowak', 0, 'Administrator systemu', 'Zarząd', '1984-03-12', '84031213743', 1),
  (2, 'biuro', 'Małgorzata', 'Ewa', 'Zielińska', 0, 'Specjalista do spraw sprzedaży', 'Biuro', '1990-07-24', '90072417486', 1),
  (3, 'mistrz', 'Piotr', '', 'Wójcik', 1, 'Mistrz wydziału W-1', 'Produkcja', '1975-11-02', '75110221133', 1),
  (4, 'lsliwa', 'Łukasz', '', 'Śliwa', 1, 'Spawacz', 'Produkcja', '1988-05-30', '88053024871', 0),
  (5, 'zcwik', 'Żaneta', '', 'Ćwik', 0, 'Technolog', 'Technologia', '1992-01-17', '92011728503', 1),
  (6, 'zablokowana', 'Grażyna', '', 'Łącka', 0, 'Referent do spraw zakupów', 'Biuro', '1969-09-08', '69090832249', 1),
  (7, 'nowy', 'Jakub', 'Jan', 'Sęk', 1, 'Magazynier', 'Magazyn', '2001-02-28', '01222835997', 1),
  (8, 'gosc', 'Dorota', '', 'Kępa', 0, 'Praktykantka', 'Biuro', '2004-06-15', '04261539620', 1),
  (9, 'tzrebiec', 'Tomasz', '', 'Źrebiec', 1, 'Kierowca', 'Transport', '1979-12-24', '79122443378', 0),
  (10, 'mdabek', 'Marek', '', 'Dąbek', 1, 'Kierowca', 'Transport', '1983-08-11', '83081147013', 0),
  (11, 'egasior', 'Ewa', '', 'Gąsior', 0, 'Konstruktor', 'Technologia', '1987-04-03', '87040350742', 0),
  (12, 'wzbik', 'Wojciech', '', 'Żbik', 1, 'Konstruktor', 'Technologia', '1981-10-19', '81101954492', 0),
  (13, 'hpajak', 'Henryk', '', 'Pająk', 1, 'Główny technolog', 'Technologia', '1966-03-01', '66030158139', 0),
  (14, 'kmazur', 'Krzysztof', 'Adam', 'Mazur', 1, 'Kierownik produkcji', 'Produkcja', '1972-06-06', '72060661875', 0),
  (15, 'swrona', 'Stanisław', '', 'Wrona', 1, 'Malarz', 'Produkcja', '1978-01-29', '78012965516', 0),
  (16, 'awrobel', 'Agnieszka', '', 'Wróbel', 0, 'Główna księgowa', 'Księgowość', '1974-02-14', '74021469243', 0),
  (17, 'rkowal', 'Robert', '', 'Kowal', 1, 'Ślusarz', 'Produkcja', '1995-09-21', '95092172997', 0),
  (18, 'piskra', 'Paweł', '', 'Iskra', 1, 'Spawacz', 'Produkcja', '1993-11-11', '93111176634', 0),
  (19, 'mjablonski', 'Michał', '', 'Jabłoński', 1, 'Operator wypalarki', 'Produkcja', '1998-05-05', '98050580377', 0),
  (20, 'kwrzos', 'Katarzyna', 'Zofia', 'Wrzos', 0, 'Prezes zarządu', 'Zarząd', '1971-07-07', '71070784004', 1)
)
SELECT s.*, CONCAT('{10000000-0000-4000-8000-', LPAD(nr, 12, '0'), '}') AS GUID FROM staff s;

INSERT INTO osoby (GUID, idnuser, rodzaj, user_type, administrator, Imie1, Imie2, Imiona, Nazwisko, plec, stanowisko,
                   nazwa_dzialu, dzial, DataUrodzenia, NrPesel, pracownik, ToPracownik, CzyObecniePracuje, isRes, stawka_h,
                   AZAM_KodPocztowy, AZAM_Miejscowosc, AZAM_Poczta, AZAM_Kraj, AZAM_Wojewodztwo, AZAM_Ulica, AZAM_NrDomu,
                   AZAM_Adres)
  SELECT s.GUID, s.login, 1, s.is_user, s.login = 'admin', s.name1, s.name2, TRIM(CONCAT(s.name1, ' ', s.name2)), s.surname,
         s.male, s.position, s.department, d.idn, s.born, s.pesel, 1, 1, 1, s.department = 'Produkcja',
         IF(s.department = 'Produkcja', 32 + s.nr % 7, 0), '62-200', 'Gniezno', 'Gniezno', 1, 15, 'ul. Ogrodowa', s.nr,
         CONCAT('ul. Ogrodowa ', s.nr, ', 62-200 Gniezno')
  FROM staff s JOIN dzialy d ON d.opis = s.department
ON DUPLICATE KEY UPDATE GUID = osoby.GUID;

INSERT INTO Pracownicy (GUID, NrEwidencyjny, GUID_division, ToPracownik, CzyObecniePracuje, rodzaj_pracownika, aktywny)
  SELECT GUID, LPAD(nr, 4, '0'), IF(department = 'Produkcja', 'W-1', 'FIRMA'), 1, 1, 2 * (department = 'Produkcja'), 1
  FROM staff
ON DUPLICATE KEY UPDATE GUID = Pracownicy.GUID;

-- He has left, and his hours are in the month that is closed.
INSERT INTO osoby (GUID, idnuser, rodzaj, Imie1, Imiona, Nazwisko, plec, stanowisko, nazwa_dzialu, dzial, pracownik, ToPracownik, nieaktywny, stawka_h)
  SELECT '{10000000-0000-4000-8000-000000000040}', 'jklon', 1, 'Jerzy', 'Jerzy', 'Klon', 1, 'Spawacz', opis, idn, 1, 1, 1, 36 FROM dzialy WHERE opis = 'Produkcja'
ON DUPLICATE KEY UPDATE GUID = osoby.GUID;
INSERT INTO Pracownicy (GUID, NrEwidencyjny, GUID_division, ToPracownik, CzyObecniePracuje, rodzaj_pracownika, aktywny) VALUES
  ('{10000000-0000-4000-8000-000000000040}', '0040', 'W-1', 1, 0, 2, 1)
ON DUPLICATE KEY UPDATE GUID = Pracownicy.GUID;

INSERT INTO kontakty (GUID, osobaGUID, typ_medium, adres, opis, priorytet)
  SELECT REPLACE(GUID, '{1', '{D'), GUID, 2, CONCAT('+48998001', LPAD(nr, 3, '0')), 'Telefon komórkowy', 5 FROM staff
  UNION ALL SELECT REPLACE(GUID, '{1', '{E'), GUID, 3, CONCAT(login, '@brzezina.example'), 'E-mail', 5 FROM staff
ON DUPLICATE KEY UPDATE GUID = kontakty.GUID;

INSERT INTO osoby (GUID, idnuser, rodzaj, Imie1, Imiona, Nazwisko, plec, stanowisko, kontrGUID, firma, reprezentant,
                   priorytet)
WITH partners (nr, firm, name, surname, sex, position) AS (VALUES
  (21, 1, 'Zbigniew', 'Wiśnia', 'M', 'Kierownik budowy'),
  (22, 1, 'Monika', 'Żak', 'K', 'Dział zakupów'),
  (23, 2, 'Andrzej', 'Łoś', 'M', 'Kierownik kontraktu'),
  (24, 10, 'Barbara', 'Jaskółka', 'K', 'Inżynier budowy'),
  (25, 31, 'Sławomir', 'Bąk', 'M', 'Doradca klienta'),
  (26, 57, 'Jürgen', 'Weiß', 'M', 'Einkauf')
)
SELECT CONCAT('{10000000-0000-4000-8000-', LPAD(p.nr, 12, '0'), '}'), CONCAT('kontakt', p.nr), 1, p.name, p.name, p.surname,
       p.sex = 'M', p.position, k.GUID, k.nazwa, 1, 5
FROM partners p JOIN kontrah k ON k.GUID = CONCAT('{20000000-0000-4000-8000-', LPAD(p.firm, 12, '0'), '}')
ON DUPLICATE KEY UPDATE GUID = osoby.GUID;

-- Everybody belongs to everybody's group and to himself, and to the groups of his work.
INSERT INTO grupy_osob (grupaGUID, osobaGUID)
  SELECT 'ALL', GUID FROM osoby WHERE rodzaj = 1
  UNION SELECT GUID, GUID FROM osoby
  UNION SELECT g.GUID, s.GUID
  FROM staff s JOIN osoby g ON g.rodzaj = 0 AND g.idnuser = CASE
    WHEN s.position = 'Kierowca' THEN 'KIEROWCY'
    WHEN s.position = 'Konstruktor' THEN 'TOB'
    WHEN s.position LIKE '%technolog' THEN 'TOP'
    WHEN s.position = 'Prezes zarządu' THEN 'PODGLAD'
    WHEN s.department IN ('Biuro', 'Księgowość', 'Zarząd') AND s.login <> 'gosc' THEN 'BIURO'
    WHEN s.department IN ('Produkcja', 'Magazyn') THEN 'PRODUKCJA' END
  UNION SELECT 'TECHNOLOGIA', GUID FROM staff WHERE department = 'Technologia'
ON DUPLICATE KEY UPDATE grupaGUID = grupy_osob.grupaGUID;

DROP TEMPORARY TABLE staff;
