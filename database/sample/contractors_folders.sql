-- After: contractors
-- What stands beside the cards of some contractors, and the few accounts of the bookkeeping that cards name.
INSERT INTO plankont (guid, symbol, symbol_fmt, ParentGUID, nazwa, analityka, poziom, dl_potomka, rozrach)
WITH accounts (top, below, name, divided) AS (VALUES
  ('100', '', 'Kasa', 0), ('130', '', 'Rachunki bankowe', 1), ('130', '01', 'Rachunek podstawowy', 0),
  ('130', '02', 'Rachunek walutowy', 0), ('201', '', 'Rozrachunki z odbiorcami', 1), ('201', '01', 'Odbiorcy krajowi', 0),
  ('201', '02', 'Odbiorcy zagraniczni', 0), ('202', '', 'Rozrachunki z dostawcami', 1),
  ('202', '01', 'Dostawcy krajowi', 0), ('202', '02', 'Dostawcy zagraniczni', 0), ('310', '', 'Materiały', 0),
  ('600', '', 'Wyroby gotowe', 0))
SELECT CONCAT('PK-', top, below), CONCAT_WS('|', '*', top, NULLIF(below, '')), CONCAT_WS('-', top, NULLIF(below, '')),
       IF(below = '', '*', CONCAT('*|', top)), name, below, 1 + (below <> ''), 2 * divided, top LIKE '2%'
FROM accounts
ON DUPLICATE KEY UPDATE guid = plankont.guid;

INSERT INTO kontrah_self_links (kontrGUID_A, Rel, kontrGUID_B) VALUES
  ('{20000000-0000-4000-8000-000000000021}', 1, '{20000000-0000-4000-8000-000000000001}'),
  ('{20000000-0000-4000-8000-000000000003}', 2, '{20000000-0000-4000-8000-000000000001}')
ON DUPLICATE KEY UPDATE Rel = kontrah_self_links.Rel;

INSERT INTO TreeDict (Id, Symbol, SubSymbol, Opis, GUID, parentGUID) VALUES
  (600, 'Wszystkie|Obiekty przemysłowe', 'Obiekty przemysłowe', 'Budowa hal i magazynów', 'B-hale', 'B1'),
  (600, 'Wszystkie|Mosty i drogi', 'Mosty i drogi', 'Budownictwo drogowe', 'B-mosty', 'B1'),
  (600, 'Wszystkie|Maszyny rolnicze', 'Maszyny rolnicze', 'Produkcja maszyn rolniczych', 'B-maszyny', 'B1')
ON DUPLICATE KEY UPDATE GUID = TreeDict.GUID;

INSERT INTO kontrah_branze (kontrGUID, treenode, procent) VALUES
  ('{20000000-0000-4000-8000-000000000001}', 'Wszystkie|Obiekty przemysłowe', 60),
  ('{20000000-0000-4000-8000-000000000001}', 'Wszystkie|Mosty i drogi', 0),
  ('{20000000-0000-4000-8000-000000000002}', 'Wszystkie|Obiekty przemysłowe', 100)
ON DUPLICATE KEY UPDATE kontrGUID = kontrah_branze.kontrGUID;
