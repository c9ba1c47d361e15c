-- After: contractors, contractors_terms, documents, goods
-- Orders in all states. The older ones stand behind invoices of customers and suppliers: some wholly delivered, some in
-- part; the newest wait. They are written once, and only while the company has none.
SET @orders = NOT EXISTS (SELECT 1 FROM zmng WHERE GUID LIKE '{D3%') AND EXISTS (SELECT 1 FROM opng WHERE GUID LIKE '{D0%');

-- What customers have ordered is kept for them.
UPDATE IReg SET ValueB = 1 WHERE idkey = 'Rezerwacja' AND @orders;

-- All positions. Those that an invoice has delivered name its position; "more" was ordered beyond that.
CREATE OR REPLACE TEMPORARY TABLE ordered (
  slot varchar(20), kind int, contractor char(38), warehouse int, day date, due date, goods char(38), delivered char(38),
  quantity decimal(18,6), more int, price decimal(18,6), discount decimal(18,4), vat int, currency int DEFAULT 0
);
INSERT INTO ordered (slot, kind, contractor, warehouse, day, due, goods, delivered, quantity, more, price, discount, vat)
  SELECT CONCAT('a', n.idn), IF(n.rodzaj = 1, 27, 28), n.KontrGUID, n.zmagazynu + n.domagazynu, n.datawystaw - INTERVAL 7 DAY,
         n.datawystaw, p.idntowr, p.GUID, ABS(p.ilosc),
         IF(n.datawystaw > CURRENT_DATE - INTERVAL 30 DAY AND p.LP = 1, 1 + CEILING(ABS(p.ilosc) / 3), 0), p.cenanet, p.rabat, p.IdnVat
  FROM opng n JOIN oppo p ON p.idnoper = n.GUID
  WHERE @orders AND n.GUID LIKE '{D0%' AND n.Waluta = 0 AND n.KontrGUID <> ''
    AND IF(n.datawystaw > CURRENT_DATE - INTERVAL 90 DAY,
           n.rodzaj = 1 AND n.zmagazynu = 3 AND n.idn % 3 = 0 OR n.rodzaj = 5 AND n.idn % 4 = 0,
           -- For measuring, two thirds of the years before that have been ordered.
           n.rodzaj IN (1, 5) AND n.idn % 3 > 0 AND n.datawystaw < CURRENT_DATE - INTERVAL 130 DAY);
-- Nothing of these has come or gone yet: products for customers, steel from suppliers, and both in euro.
INSERT INTO ordered
WITH waiting (nr, kind, firm, ago, days, places) AS (VALUES
  (1, 27, 2, 12, 9, '3 8'), (2, 27, 10, 8, 14, '1 5 11'), (3, 27, 16, 6, 10, '2'), (4, 27, 21, 4, 21, '4 9 13'),
  (5, 27, 9, 2, 12, '6 7'), (6, 27, 19, 1, 16, '10 12'), (7, 28, 31, 9, 7, '1 4'), (8, 28, 33, 5, 10, '2 3 6'),
  (9, 28, 34, 2, 8, '5'), (10, 91, 0, 1, 3, '2 4'), (11, 52, 62, 3, 30, '3'), (12, 74, 60, 3, 20, '2 5')
), wares AS (
  SELECT GUID, cenazkpnet AS cost, vat, usluga = 8 AS product, ROW_NUMBER() OVER (PARTITION BY usluga = 8 ORDER BY GUID) AS place
  FROM TowrNg WHERE GUID LIKE '{%-0000-4000-8000-300000000000}' AND GUID < '{00000300'
    AND (usluga = 8 OR usluga = 0 AND TreeNode LIKE '*|Materiały|%'))
SELECT CONCAT('b', w.nr), w.kind, IF(w.firm = 0, '', CONCAT('{20000000-0000-4000-8000-', LPAD(w.firm, 12, '0'), '}')),
       IF(w.kind IN (27, 52), 3, 2), d.day, d.day + INTERVAL w.days DAY, g.GUID, '',
       IF(w.kind IN (27, 52), 1 + (w.nr + g.place) % 4, 12 * (1 + (w.nr + g.place) % 5)), 0,
       ROUND(g.cost * IF(w.kind IN (27, 52), 1.35, 1) / IF(w.kind IN (52, 74), 4.3, 1), 2), IF(w.kind = 27 AND w.nr % 2 = 0, 3, 0),
       IF(w.kind = 52, 2, 15), IF(w.kind IN (52, 74), 978, 0)
FROM waiting w JOIN wares g ON g.product = (w.kind IN (27, 52)) AND FIND_IN_SET(g.place, REPLACE(w.places, ' ', ','))
  JOIN (SELECT seq, CURRENT_DATE - INTERVAL seq + GREATEST(WEEKDAY(CURRENT_DATE - INTERVAL seq DAY) - 4, 0) DAY AS day
        FROM seq_1_to_20) d ON d.seq = w.ago
WHERE @orders;

CREATE OR REPLACE TEMPORARY TABLE order_slots (PRIMARY KEY (slot)) AS
  SELECT s.*, ROW_NUMBER() OVER (ORDER BY currency, day, slot) AS nr,
         ROW_NUMBER() OVER (PARTITION BY kind ORDER BY day, slot) AS own_number,
         IFNULL(r.kurs, 1) AS rate, IFNULL(r.numer_tab_kurs, '') AS rate_table, r.data AS rate_day
  FROM (SELECT DISTINCT slot, kind, contractor, warehouse, day, due, currency FROM ordered) s
    LEFT JOIN kursy r ON s.currency <> 0 AND r.idnwaluty = s.currency AND r.idn_tab_kurs = 0
      AND r.data = (SELECT MAX(data) FROM kursy WHERE idnwaluty = s.currency AND idn_tab_kurs = 0 AND data < s.day);

INSERT INTO zmpo (GUID, idnNG, rodzaj, Lp, idntowr, towrsymb, towrnazwa, jednostka, usluga, ilosc, Ilosc_Pierwotna, zrealizowano,
                  reserve, MagTyp, idnmagazyn, magazynwys, terminrealizacji, kontrguid, idn_kontrah, idncennik, kurs, cenanet,
                  rabat, CenaNetWalzRab, cenabrt, idnvat, ilewopakowaniu, WartnetWal, wartnet, wartvat, wartbrt, wartbrtWal,
                  kat0, kat1, kat2, kat5)
  SELECT CONCAT('{D4000000-0000-4000-', LPAD(a.lp, 4, '0'), '-', LPAD(a.nr, 12, '0'), '}'),
         CONCAT('{D3000000-0000-4000-8000-', LPAD(a.nr, 12, '0'), '}'), a.kind, a.lp, a.goods, g.symbol, g.Nazwa, g.jednostka,
         IF(g.usluga = 1, 1, 0), a.quantity + a.more, a.quantity + a.more, IF(a.delivered = '', 0, a.quantity), a.kind NOT IN (28, 74),
         IF(a.kind IN (28, 74), 0, 2), a.warehouse, IF(a.kind = 91, 1, a.warehouse), a.due, a.contractor, IFNULL(k.idn, 0),
         a.kind IN (27, 52), a.rate, a.price,
         a.discount, a.net_price, ROUND(a.net_price * (1 + a.vat_rate), 2), a.vat, 1, a.net_in_currency, a.net, ROUND(a.net * a.vat_rate, 2),
         a.net + ROUND(a.net * a.vat_rate, 2), a.net_in_currency + ROUND(a.net_in_currency * a.vat_rate, 2),
         IFNULL(k.katcol0, 0), IFNULL(k.katcol1, 0), IFNULL(k.katcol2, 0), g.katcol0
  FROM (SELECT o.*, s.nr, s.rate, v.`Value` AS vat_rate, ROW_NUMBER() OVER (PARTITION BY s.nr ORDER BY o.vat, o.goods) AS lp,
               ROUND(o.price * (100 - o.discount) / 100, 2) AS net_price,
               ROUND(ROUND(o.price * (100 - o.discount) / 100, 2) * (o.quantity + o.more), 2) AS net_in_currency,
               ROUND(ROUND(ROUND(o.price * (100 - o.discount) / 100, 2) * (o.quantity + o.more), 2) * s.rate, 2) AS net
        FROM ordered o JOIN order_slots s ON s.slot = o.slot JOIN erp_vat v ON v.country_code = 'PL' AND v.ID = o.vat) a
    JOIN TowrNg g ON g.GUID = a.goods LEFT JOIN kontrah k ON k.GUID = a.contractor
  ORDER BY a.nr, a.lp;

UPDATE oppo p JOIN ordered o ON o.delivered = p.GUID JOIN order_slots s ON s.slot = o.slot
  JOIN zmpo z FORCE INDEX (idnNG) ON z.idnNG = CONCAT('{D3000000-0000-4000-8000-', LPAD(s.nr, 12, '0'), '}') AND z.idntowr = o.goods AND z.idnvat = o.vat
SET p.GUIDzm = z.GUID
WHERE o.delivered <> '';

INSERT INTO zmng_vat (idnNG, IdVat, netto, vat, brutto)
  SELECT a.idnNG, a.idnvat, a.net, ROUND(a.net * v.`Value`, 2), a.net + ROUND(a.net * v.`Value`, 2)
  FROM (SELECT idnNG, idnvat, SUM(wartnet) AS net FROM zmpo WHERE @orders AND GUID LIKE '{D4%' GROUP BY idnNG, idnvat) a
    JOIN erp_vat v ON v.country_code = 'PL' AND v.ID = a.idnvat;

INSERT INTO zmng (GUID, rodzaj, grupaoper, nrzamw, datawystaw, datawplywu, terminrealizacji, idnuser, idnmagazyn, magazynwys,
                  rezerwacja, `status`, KontrGUID, platnikGUID, akwizytorGUID, idn_kontrah, kontrsymbol, kontrnazwa, kontradres,
                  kontrnip, klasacenowa, sposobplatn, rodzaj2, ilepoz, ilepozzreal, netto, vat, brutto, nettowal, waluta, kurs,
                  tabela_kursow, datawaluty, KatCol0, KatCol1, KatCol2)
  SELECT CONCAT('{D3000000-0000-4000-8000-', LPAD(s.nr, 12, '0'), '}'), s.kind, 7,
         REPLACE(REPLACE(d.mask, '%NNNNN', LPAD(s.own_number, 5, '0')), '%YYYY', YEAR(s.day)), s.day, s.day, s.due,
         IF(s.kind = 91, 'mistrz', 'biuro'), s.warehouse, IF(s.kind = 91, 1, s.warehouse), s.kind NOT IN (28, 74),
         IF(c.ilepoz = c.realised, 2, 0), s.contractor, s.contractor, IFNULL(k.AkwizytorGUID, ''), IFNULL(k.idn, 0),
         IFNULL(k.Symbol, ''), IFNULL(k.nazwa, ''), IFNULL(CONCAT(k.ulica, ', ', k.zipcode, ' ', k.NazwaMiasta), ''),
         IFNULL(k.nip, ''), 1, IFNULL(k.sposplat, 0), 1, c.ilepoz, c.realised, t.netto, t.vat, t.brutto, c.in_currency,
         s.currency, s.rate, s.rate_table, s.rate_day, IFNULL(k.katcol0, 0), IFNULL(k.katcol1, 0), IFNULL(k.katcol2, 0)
  FROM order_slots s
    JOIN operdoc d ON d.rodzaj = s.kind
    JOIN (SELECT idnNG, COUNT(*) AS ilepoz, SUM(zrealizowano >= ilosc) AS realised, SUM(WartnetWal) AS in_currency
          FROM zmpo WHERE GUID LIKE '{D4%' GROUP BY idnNG) c
      ON c.idnNG = CONCAT('{D3000000-0000-4000-8000-', LPAD(s.nr, 12, '0'), '}')
    JOIN (SELECT idnNG, SUM(netto) AS netto, SUM(vat) AS vat, SUM(brutto) AS brutto FROM zmng_vat GROUP BY idnNG) t
      ON t.idnNG = c.idnNG
    LEFT JOIN kontrah k ON k.GUID = s.contractor
  ORDER BY s.nr;

-- What is still open is ordered and reserved in stock.
INSERT INTO TowrPo (idntowr, magazyn)
  SELECT DISTINCT v.idntowr, v.magazyn FROM v_zmpo_stan v LEFT JOIN TowrPo s ON s.idntowr = v.idntowr AND s.magazyn = v.magazyn
  WHERE @orders AND v.GUID LIKE '{D4%' AND s.idn IS NULL;
UPDATE TowrPo s JOIN (SELECT idntowr, magazyn, SUM(zamowiono) AS zamowiono, SUM(zamowiono_OO) AS zamowiono_OO,
                             SUM(zarezerwowano) AS zarezerwowano
                      FROM v_zmpo_stan WHERE GUID LIKE '{D4%' GROUP BY idntowr, magazyn) v ON v.idntowr = s.idntowr AND v.magazyn = s.magazyn
SET s.zamowiono = s.zamowiono + v.zamowiono, s.zamowiono_OO = s.zamowiono_OO + v.zamowiono_OO,
    s.zarezerwowano = s.zarezerwowano + v.zarezerwowano
WHERE @orders;

INSERT INTO numdok (Rodzaj, Magazyn, Rok, Nr) SELECT kind, 1, YEAR(CURRENT_DATE), MAX(own_number) FROM order_slots GROUP BY kind
ON DUPLICATE KEY UPDATE Nr = GREATEST(numdok.Nr, VALUES(Nr));

DROP TEMPORARY TABLE ordered, order_slots;
