-- The bays of the workshop, and goods cards for what the hall in Gorzów is made of: most sizes have one, the common
-- plates two formats, and two sections none yet. The columns have got theirs.
-- After: company, construction, goods

INSERT INTO erp_area_nodes (GUID, ParentGUID, Type, Symbol, Nazwa, Dzial)
  SELECT CONCAT('{40000000-0000-4000-8000-00000000009', seq, '}'), '{40000000-0000-4000-8000-000000000002}', 'N',
         CONCAT('N', seq), CONCAT('Nawa ', seq), 'W-2'
  FROM seq_1_to_3
ON DUPLICATE KEY UPDATE GUID = erp_area_nodes.GUID;

INSERT INTO TowrNg (GUID, symbol, Nazwa, TreeNode, GrupaGUID, AsortymentGUID, ParamA, jednostka, vat, cenazkpnet, cenaewid,
                    sr_cena_zakupu, klasarabatowa, DefaultMag, data_zalozenia)
WITH materials AS (
  SELECT a.GUID, a.Symbol, a.Nazwa, a.jednostka, t.ParamA, a.Symbol LIKE 'BL%' AS is_plate,
         ROUND(IF(a.Symbol LIKE 'BL%', 4.35, 4.6 * a.w_teor), 2) AS price,
         CASE WHEN a.Symbol LIKE 'BL%' THEN 'Blachy' WHEN a.Symbol LIKE 'RK%' THEN 'Rury i profile'
              WHEN a.Symbol LIKE 'PR%' THEN 'Pręty' ELSE 'Kształtowniki' END AS class
  FROM pr_tob t JOIN erp_asort_types a ON a.GUID = t.Asortyment
  WHERE t.GUID LIKE '{74000000-%' AND t.Def_Obj = 3 AND a.Symbol NOT IN ('RK120', 'IPE160') GROUP BY a.GUID, t.ParamA)
SELECT CONCAT('{', LPAD(SUBSTRING(m.GUID, 35, 3) * 10 + f.seq, 8, '0'), '-0000-4000-8000-310000000000}'),
       CONCAT('H-', m.Symbol, '-', f.seq),
       CONCAT(m.Nazwa, ' ', m.ParamA, IF(m.is_plate, ELT(f.seq, ', arkusz 1500x3000 mm', ', arkusz 2000x6000 mm'), '')),
       CONCAT('*|Materiały|', m.class), CONCAT('T-Materiały|', m.class), m.GUID, m.ParamA, m.jednostka, 15, m.price,
       m.price, m.price, 2, 2, CURRENT_DATE - INTERVAL 40 DAY
FROM materials m JOIN seq_1_to_2 f ON f.seq = 1 OR m.Symbol IN ('BL10', 'BL12')
ON DUPLICATE KEY UPDATE GUID = TowrNg.GUID;

-- DISTINCT has the server look for them once, also among 200,000 goods.
UPDATE pr_tob t JOIN (SELECT DISTINCT GUID, symbol, AsortymentGUID, ParamA FROM TowrNg WHERE symbol LIKE 'H-%-1') c
    ON c.AsortymentGUID = t.Asortyment AND c.ParamA = t.ParamA
  SET t.GUIDTowrNg = c.GUID, t.SymbolTowrNg = c.symbol
  WHERE t.Case_GUID = '{60000000-0000-4000-8000-000000000003}' AND t.GUIDTowrNg = '';
