-- After: orders, organisation, prices, recipes
-- Orders as their windows leave them: what production makes by its recipes, with the half-products, and what the hall
-- needs. They are written once, and only while the company has none; documents_kinds.sql issues and receives.
SET @kinds = EXISTS (SELECT 1 FROM opng WHERE GUID LIKE '{D0%') AND NOT EXISTS (SELECT 1 FROM zmng WHERE GUID LIKE '{B3%');

CREATE OR REPLACE TEMPORARY TABLE new_orders AS
WITH new_orders (nr, kind, warehouse) AS (VALUES (1, 73, 2), (2, 73, 2), (3, 108, 2))
SELECT *, CONCAT('{B3000000-0000-4000-8000-', LPAD(nr, 12, '0'), '}') AS GUID, CURRENT_DATE + INTERVAL 5 DAY AS due FROM new_orders WHERE @kinds;

-- Two fence panels with their gusset plates, and plates for stock.
CREATE OR REPLACE TEMPORARY TABLE new_lines AS
WITH runs (nr, recipe, runs) AS (VALUES (1, 2, 2), (1, 1, 0.4), (2, 1, 1))
SELECT r.nr, r.recipe, P.lp, P.IdnTowr AS goods, ROUND(IF(P.IloscIsConst, P.Ilosc, P.Ilosc * r.runs + IF(P.przychod = 0, P.TPZ, 0)), 6) AS quantity, P.cena_kalulacyjna AS price,
       IF(P.przychod = 0, 2, 0) AS direction, IF(P.przychod = 0, P.idnng_merge, P.idnNG) AS made_by, P.idnNG, P.GUID AS item, P.TPZ AS set_up
FROM runs r JOIN rcpo P ON P.idnNG = CONCAT('{91000000-0000-4000-8000-', LPAD(r.recipe, 12, '0'), '}') AND P.pomin = 0 WHERE @kinds
UNION ALL SELECT 3, 0, 1, GUID, 20, cenazkpnet, 3, '', '', '', 0 FROM TowrNg WHERE symbol = 'REK-0001' AND @kinds;

DELIMITER //
BEGIN NOT ATOMIC
  START TRANSACTION;
  FOR o IN (SELECT * FROM new_orders ORDER BY nr) DO
    CALL zmng_tools('BEFORE.APPLY', o.GUID, '[]');
    INSERT INTO zmpo (GUID, idnNG, rodzaj, Lp, idntowr, towrsymb, towrnazwa, jednostka, usluga, ilosc, Ilosc_Pierwotna, reserve, MagTyp, idnmagazyn,
                      magazynwys, terminrealizacji, kurs, cenanet, CenaNetWalzRab, cenabrt, idnvat, WartnetWal, wartnet, wartvat, wartbrt, wartbrtWal,
                      kat5, ilewopakowaniu, pr_ilosc_in, pr_ilosc_seria, pr_ilosc_add, waga_jedn, waga, RecepturaGUID, RcNgGuid, rcpoGUID)
      SELECT CONCAT('{B4000000-0000-4000-', LPAD(l.place, 4, '0'), MID(o.GUID, 25, 14)), o.GUID, o.kind, l.place, g.GUID, g.symbol,
             IF(l.direction = 0, CONCAT_WS('-', g.Nazwa, NULLIF(R.nazwa, '')), g.Nazwa), g.jednostka, _Position_Type(g.usluga, g.symbol),
             l.quantity, l.quantity, l.direction = 2, l.direction, o.warehouse, o.warehouse, o.due, 1, l.price, l.price, ROUND(l.price * 1.23, 2), 15,
             l.net, l.net, ROUND(l.net * 0.23, 2), l.net + ROUND(l.net * 0.23, 2), l.net + ROUND(l.net * 0.23, 2), g.katcol0, 1, 1, 1, l.set_up,
             K.kg, K.kg * l.quantity, l.made_by, l.idnNG, l.item
      FROM (SELECT n.*, ROUND(price * quantity, 2) AS net, ROW_NUMBER() OVER (ORDER BY recipe DESC, direction, lp) AS place FROM new_lines n WHERE nr = o.nr) l
        JOIN TowrNg g ON g.GUID = l.goods JOIN v_towr_kg K ON K.GUID = g.GUID LEFT JOIN rcng R ON R.GUID = l.made_by
      ORDER BY l.place;
    -- A production order is worth what it makes.
    INSERT INTO zmng_vat (idnNG, IdVat, netto, vat, brutto)
      SELECT o.GUID, 15, SUM(wartnet), ROUND(SUM(wartnet) * 0.23, 2), SUM(wartnet) + ROUND(SUM(wartnet) * 0.23, 2) FROM zmpo WHERE idnNG = o.GUID AND MagTyp <> 2;
    INSERT INTO zmng (GUID, rodzaj, grupaoper, datawystaw, datawplywu, terminrealizacji, idnuser, idnmagazyn, magazynwys, rezerwacja, klasacenowa, rodzaj2,
                      kurs, lang_id, ilepoz, waga, netto, nettowal, vat, brutto, KatCol0, KatCol1, KatCol2, KatCol3, KatCol4)
      SELECT o.GUID, o.kind, 7, CURRENT_DATE, CURRENT_DATE, o.due, 'mistrz', o.warehouse, o.warehouse, o.kind = 73, 1, 1, 1, 'pl',
             (SELECT COUNT(*) FROM zmpo WHERE idnNG = o.GUID), (SELECT SUM(waga) FROM zmpo WHERE idnNG = o.GUID), netto, netto, vat, brutto, -1, -1, -1, -1, -1
      FROM zmng_vat WHERE idnNG = o.GUID;
    CALL kelt_ng_tools('ZMNG.after.apply', o.GUID, '', '', '', '', '');
  END FOR;
  COMMIT;
END //
DELIMITER ;
DROP TEMPORARY TABLE new_orders, new_lines;
