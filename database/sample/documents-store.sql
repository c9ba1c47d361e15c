-- After: contractors, persons, users
INSERT INTO rodzaje_doc (idn, Opis) VALUES (2, 'Umowa'), (3, 'Rysunek'), (4, 'Atest'), (5, 'Korespondencja')
ON DUPLICATE KEY UPDATE idn = rodzaje_doc.idn;

INSERT INTO dokumenty (GUID, Tabela, poleklucz, Klucz, Nazwa, URL, Link, TypBloba, Rodzaj, Wersja, `user`, OsobaGUID, dokument)
WITH papers (number, name, url, storage, ending, kind, version, content) AS (VALUES
  (1, 'Ustalenia z narady.txt', 'Ustalenia_z_narady.txt', 1, '.txt', 2, 1, 'Dostawy na budowę tylko do godz. 14.\n'),
  (2, 'Ustalenia z narady.txt', 'Ustalenia_z_narady.txt', 1, '.txt', 2, 2,
   'Dostawy na budowę tylko do godz. 14.\nRozładunek żurawiem zapewnia zamawiający.\n'),
  (3, 'Kierownik budowy prosi o awizo dzień wcześniej', '', 2, '.txt', 5, 1,
   'Kierownik budowy prosi o awizo dzień wcześniej\nTelefonicznie, z numerem rejestracyjnym auta.'),
  (4, 'Strona inwestycji', 'https://www.wielbud.example/inwestycje', 0, '.html', 1, 1, NULL)
)
SELECT CONCAT('{E0000000-0000-4000-8000-00000000D00', p.number, '}'), 'kontrah', 'GUID', k.GUID, p.name, p.url, p.storage,
       t.Idn, p.kind, p.version, u.login, u.osobaGUID, p.content
FROM papers p JOIN typy_bloba t ON t.Ext = p.ending JOIN kontrah k ON k.Symbol = 'WIELBUD'
  JOIN _user_accounts u ON u.login = 'biuro'
ON DUPLICATE KEY UPDATE GUID = dokumenty.GUID;

INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, typ)
  SELECT d.GUID, IF(l.seq = 3, 'ALL', d.OsobaGUID), l.seq, 1001 FROM dokumenty d JOIN seq_0_to_3 l ON l.seq <> 2
  WHERE d.GUID LIKE '{E0000000-0000-4000-8000-00000000D00_}'
    AND NOT EXISTS (SELECT 1 FROM crm_usr_links WHERE commisionGUID = d.GUID);
