-- After: goods, recipes
-- A plan that makes fence panels for stock: one with its recipe, one without, in two warehouses.
INSERT INTO planprodng (GUID, Nazwa, datawystaw, terminrealizacji, zmagazynu, domagazynu, Wydzial) VALUES
  ('{95000000-0000-4000-8000-000000000001}', 'Przęsła na magazyn', CURRENT_DATE - INTERVAL 1 DAY, CURRENT_DATE + INTERVAL 5 DAY, 2, 3, 1)
ON DUPLICATE KEY UPDATE GUID = planprodng.GUID;

INSERT INTO planprodpo (GUID, idnNG, idnTowr, towrsymb, towrnazwa, jednostka, jednostka_prod, usluga, ilosc, ilosc_pre, zmagazynu, domagazynu, Wydzial, datawystaw,
                        terminrealizacji, RecepturaGUID, komentarz)
WITH positions (nr, symbol, quantity, warehouse, recipe, remark) AS (VALUES
  (1, 'PRZ-0001', 20, 3, '{91000000-0000-4000-8000-000000000002}', 'Zapas na sezon'), (2, 'PRZ-0001', 6, 5, '{91000000-0000-4000-8000-000000000002}', ''),
  (3, 'PRZ-0002', 12, 3, '', '')
)
SELECT CONCAT('{96000000-0000-4000-8000-', LPAD(p.nr, 12, '0'), '}'), N.GUID, T.GUID, T.symbol, T.Nazwa, T.jednostka, T.jednostka, T.usluga, p.quantity, p.quantity,
       N.zmagazynu, p.warehouse, N.Wydzial, N.datawystaw, N.terminrealizacji, p.recipe, p.remark
FROM positions p JOIN TowrNg T ON T.symbol = p.symbol JOIN planprodng N ON N.GUID = '{95000000-0000-4000-8000-000000000001}'
ON DUPLICATE KEY UPDATE GUID = planprodpo.GUID;
