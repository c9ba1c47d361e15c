-- After: contractors, goods
-- The company merges double cards, and its first customer has terms of his own.
UPDATE IReg SET ValueB = 1 WHERE idkey = 'MenuScalenieKontrahVisible';

INSERT INTO matrab (GUID, GuidK, GuidT, cennik, procent, warunek)
  SELECT REPLACE(GUID, LEFT(GUID, 3), '{E1'), '{20000000-0000-4000-8000-000000000001}', GUID, 1, 3 + idn % 5,
         IF(idn % 2, 'odbiór własny', '')
  FROM (SELECT idn, GUID FROM TowrNg WHERE deleted = 0 AND usluga = 0 ORDER BY idn LIMIT 3) t
ON DUPLICATE KEY UPDATE GUID = matrab.GUID;

-- For measuring: a contractor to every four goods, like one of the sixty, with his telephone.
INSERT INTO kontrah (GUID, Symbol, nazwa, nip, regon, IsoCountryCode, forma_prawna, ulica, zipcode, NazwaMiasta,
                     wojewodztwo, Adres, odbiorca, dostawca, AkwizytorGUID, TreeNode, platnikGUID, klasacenowa,
                     klasarabatowa, sposplat, kredyt, limitopoznienia, odpowiada, zalozona, ostkontakt)
  SELECT n.GUID, CONCAT(k.Symbol, '-', n.seq), CONCAT(k.nazwa, ' oddział ', n.seq), k.nip, k.regon, k.IsoCountryCode,
         k.forma_prawna, k.ulica, k.zipcode, k.NazwaMiasta, k.wojewodztwo, k.Adres, k.odbiorca, k.dostawca,
         k.AkwizytorGUID, k.TreeNode, n.GUID, k.klasacenowa, k.klasarabatowa, k.sposplat, k.kredyt, k.limitopoznienia,
         k.odpowiada, k.zalozona, k.ostkontakt
  FROM (SELECT seq, CONCAT('{20000000-0000-4000-8001-', LPAD(seq, 12, '0'), '}') AS GUID
        FROM seq_1_to_1000000 WHERE seq <= @sample_scale DIV 4 - 60) n
    JOIN kontrah k ON k.GUID = CONCAT('{20000000-0000-4000-8000-', LPAD(1 + n.seq % 60, 12, '0'), '}')
ON DUPLICATE KEY UPDATE GUID = kontrah.GUID;

INSERT INTO kontakty (GUID, kontrGUID, typ_medium, adres, opis, priorytet)
  SELECT REPLACE(GUID, '{2', '{B'), GUID, 0, CONCAT('+48993', LPAD(idn, 6, '0')), 'Telefon', 5
  FROM kontrah WHERE GUID LIKE '{20000000-0000-4000-8001-%'
ON DUPLICATE KEY UPDATE GUID = kontakty.GUID;
