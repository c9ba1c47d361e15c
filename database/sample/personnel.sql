-- After: addresses, persons
-- What the personnel office keeps about the staff.
INSERT INTO stanowiska (GUID, stanowisko, KodZUS)
WITH positions (nr, name, code) AS (VALUES
  (1, 'Spawacz', '721204'), (2, 'Ślusarz', '722204'), (3, 'Malarz', '713203'), (4, 'Kierowca', '833203'),
  (5, 'Konstruktor', '214202'), (6, 'Technolog', '214407'), (7, 'Magazynier', '432103'),
  (8, 'Operator wypalarki', '722308'), (9, 'Kierownik produkcji', '132103')
)
SELECT CONCAT('{10000000-0000-4000-8001-', LPAD(nr, 12, '0'), '}'), name, code FROM positions
ON DUPLICATE KEY UPDATE GUID = stanowiska.GUID;

INSERT INTO klasy_stanowisk (GUID, nazwa_klasy) VALUES
  ('{10000000-0000-4000-8002-000000000001}', 'Czynniki szkodliwe'),
  ('{10000000-0000-4000-8002-000000000002}', 'Ochrona osobista')
ON DUPLICATE KEY UPDATE GUID = klasy_stanowisk.GUID;

INSERT INTO cechy_stanowisk (GUID, idn_klasy_cech, opis, content)
WITH features (nr, class, name, content) AS (VALUES
  (1, 1, 'Dymy spawalnicze', 'Pomiar stężenia raz w roku.'), (2, 1, 'Hałas', 'Powyżej 85 dB przy szlifowaniu.'),
  (3, 1, 'Opary rozpuszczalników', 'Praca tylko przy włączonej wentylacji.'),
  (4, 2, 'Przyłbica spawalnicza', 'Wymiana co 24 miesiące.')
)
SELECT CONCAT('{10000000-0000-4000-8003-00000000000', nr, '}'), CONCAT('{10000000-0000-4000-8002-00000000000', class, '}'),
       name, content FROM features
ON DUPLICATE KEY UPDATE GUID = cechy_stanowisk.GUID;

INSERT INTO klasyfikacja_stanowisk (idn, GUID_stanowiska, cecha, klasa_cech)
WITH pairs (nr, position, feature) AS (VALUES
  (1, 'Spawacz', 'Dymy spawalnicze'), (2, 'Spawacz', 'Przyłbica spawalnicza'), (3, 'Ślusarz', 'Hałas'),
  (4, 'Malarz', 'Opary rozpuszczalników')
)
SELECT p.nr, s.GUID, c.GUID, c.idn_klasy_cech
FROM pairs p JOIN stanowiska s ON s.stanowisko = p.position JOIN cechy_stanowisk c ON c.opis = p.feature
ON DUPLICATE KEY UPDATE idn = klasyfikacja_stanowisk.idn;

INSERT INTO kategorie_pracownikow (idn, symbol, nazwa) VALUES
  (1, 'U', 'Pracownicy umysłowi'), (2, 'F', 'Pracownicy fizyczni')
ON DUPLICATE KEY UPDATE idn = kategorie_pracownikow.idn;

UPDATE Pracownicy p JOIN osoby o USING (GUID) LEFT JOIN stanowiska s ON s.stanowisko = o.stanowisko
  SET p.stanowisko = IFNULL(s.GUID, ''), p.KategoriaPracownicza = IF(s.KodZUS >= '7', 2, 1)
  WHERE p.KategoriaPracownicza = 0;

INSERT INTO zawody (idn, stanowisko) VALUES
  (1, 'Spawacz'), (2, 'Ślusarz'), (3, 'Lakiernik'), (4, 'Kierowca samochodu ciężarowego'), (5, 'Operator maszyn')
ON DUPLICATE KEY UPDATE idn = zawody.idn;

UPDATE Pracownicy p JOIN stanowiska s ON s.GUID = p.stanowisko
  SET p.ZawodWykonGUS = ELT(FIND_IN_SET(s.stanowisko, 'Spawacz,Ślusarz,Malarz,Kierowca,Operator wypalarki'), 1, 2, 3, 4, 5)
  WHERE p.ZawodWykonGUS = 0
    AND s.stanowisko IN ('Spawacz', 'Ślusarz', 'Malarz', 'Kierowca', 'Operator wypalarki');

-- The two welders stand in for each other.
UPDATE Pracownicy p JOIN Pracownicy z ON z.stanowisko = p.stanowisko AND z.GUID <> p.GUID SET p.Zast1GUID = z.GUID
  WHERE p.stanowisko = '{10000000-0000-4000-8001-000000000001}' AND p.Zast1GUID = '';

INSERT INTO plan_urlopow (idn, GUID_Pracownika, UrlopOd, UrlopDo)
  SELECT 1, GUID, CURDATE() + INTERVAL 30 DAY, CURDATE() + INTERVAL 41 DAY FROM osoby WHERE idnuser = 'piskra'
ON DUPLICATE KEY UPDATE idn = plan_urlopow.idn;

INSERT INTO osoby_klasy_cech (idn, nazwa_klasy, ma_date1, ma_date2, tekst_data1, tekst_data2) VALUES
  (1, 'Uprawnienia', 1, 1, 'dzień egzaminu', 'koniec ważności'), (2, 'Języki obce', 0, 0, '', '')
ON DUPLICATE KEY UPDATE idn = osoby_klasy_cech.idn;

INSERT INTO osoby_cechy (idn, klasa_cech, opis) VALUES
  (1, 1, 'Spawanie metodą MAG (135)'), (2, 1, 'Obsługa suwnic'), (3, 1, 'Prawo jazdy C+E'), (4, 2, 'Język niemiecki')
ON DUPLICATE KEY UPDATE idn = osoby_cechy.idn;

INSERT INTO umiejetnosci (idn, GUID_Pracownika, IdnDetalu, Opis, TypSlownika, DataNadania, DataWaznosci)
WITH skills (nr, login, feature, remark, kind, granted, valid) AS (VALUES
  (1, 'lsliwa', 1, 'blachy i rury', 2, -700, 395), (2, 'piskra', 1, 'blachy', 2, -1075, 20),
  (3, 'rkowal', 2, 'z poziomu roboczego', 2, -300, NULL), (4, 'tzrebiec', 3, '', 2, -900, 925),
  (5, 'biuro', 4, 'poziom B2', 0, NULL, NULL), (6, 'lsliwa', 413, '182', 8, NULL, NULL),
  (7, 'lsliwa', 415, '94', 8, NULL, NULL)
)
SELECT s.nr, o.GUID, s.feature, s.remark, s.kind, CURDATE() + INTERVAL s.granted DAY, CURDATE() + INTERVAL s.valid DAY
FROM skills s JOIN osoby o ON o.idnuser = s.login AND o.rodzaj = 1
ON DUPLICATE KEY UPDATE idn = umiejetnosci.idn;

INSERT INTO gus_miejsca_zatr (GUID, symbol, nazwa, nazwa_skrocona, miasto, REGON, NIP, kod_kraju, ulica, nr_domu,
                              miejscowosc, kod_pocztowy, poczta, gminaGUID, powiatGUID, wojewodztwoGUID, SymbolTeryt)
  SELECT '{10000000-0000-4000-8004-000000000001}', 'GN', 'Zakład w Gnieźnie', 'Gniezno', 1, '301122339', '7841122337', 'PL',
         'Kolejowa', '14', m.idn, '62-200', 'Gniezno', g.ID, g.Pow_ID, g.Woj_ID, g.GUS_KodTeryt
  FROM Miasta m JOIN v_geo_int_adm_gmi g ON g.nazwa = m.NazwaMiasta WHERE m.NazwaMiasta = 'Gniezno' LIMIT 1
ON DUPLICATE KEY UPDATE GUID = gus_miejsca_zatr.GUID;
