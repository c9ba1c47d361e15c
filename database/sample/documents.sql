-- After: company, contractors_terms, dictionaries, goods, organisation, persons, prices
-- Four months of trade, week by week. What leaves a warehouse in a week is chosen first; the purchases, production
-- and transfers at the week's beginning replace just that, so stock never falls below its opening balance, and ends
-- there. Days are working days counted backwards, so the documents are the same whichever day they are loaded on.
-- They are written once, and only while the company has none.
SET @weeks = IF(EXISTS (SELECT 1 FROM opng), 0, 17);
-- For measuring: a year before that for each 20,000 goods, but ten at most, with 41 sales a week.
SET @old_weeks = IF(@weeks > 0, LEAST(520, IFNULL(@sample_scale, 0) * 13 DIV 5000), 0);

-- Day 5 * week + 0 to 4; the last one is the working day before today.
CREATE OR REPLACE TEMPORARY TABLE days (PRIMARY KEY (day)) AS
  SELECT 5 * @weeks - CAST(ROW_NUMBER() OVER (ORDER BY seq) AS SIGNED) AS day, CURRENT_DATE - INTERVAL seq DAY AS date
  FROM seq_1_to_4000 WHERE WEEKDAY(CURRENT_DATE - INTERVAL seq DAY) < 5;

-- Each range of goods is counted from 0.
CREATE OR REPLACE TEMPORARY TABLE wares (PRIMARY KEY (GUID), KEY (sort, place)) AS
  SELECT t.*, ROW_NUMBER() OVER (PARTITION BY sort ORDER BY GUID) - 1 AS place
  FROM (SELECT GUID, symbol, Nazwa AS name, jednostka AS unit, cenazkpnet AS cost, waga, usluga = 1 AS service, katcol0 AS class,
               CAST(IF(DostawcaGUID = '', 0, MID(DostawcaGUID, 26, 12)) AS SIGNED) AS supplier,
               CASE WHEN GUID > '{00002000-0000-4000-8000-300000000000}' THEN 'idle'
                    WHEN GUID > '{00000300-0000-4000-8000-300000000000}' THEN IF(usluga = 0, 'old', 'idle')
                    WHEN usluga = 1 THEN 'service'
                    WHEN usluga = 8 THEN 'product'
                    WHEN usluga = 9 THEN 'idle'
                    WHEN TreeNode LIKE '*|Materiały|%' THEN 'steel'
                    WHEN TreeNode RLIKE 'Złącza|Narzędzia' THEN 'hardware'
                    ELSE 'supplies' END AS sort
        FROM TowrNg WHERE GUID LIKE '{%-0000-4000-8000-300000000000}' AND @weeks > 0) t;

CREATE OR REPLACE TEMPORARY TABLE sorts (PRIMARY KEY (sort)) AS SELECT sort, COUNT(*) AS size FROM wares GROUP BY sort;

-- All positions. A document is told by its week and slot; firm is the number of a contractor, price is in złoty.
CREATE OR REPLACE TEMPORARY TABLE entries (
  week int, slot int, weekday int, kind int, firm int, source int, target int, currency int DEFAULT 0,
  goods char(38), quantity decimal(18,6), price decimal(18,2), discount int DEFAULT 0, vat int DEFAULT 15
);

-- What leaves: products and services, steel that is resold, hardware over the counter, material for the shop. For a few
-- products and some of the hardware the price list has not followed the costs: they are sold at a loss.
INSERT INTO entries (week, slot, weekday, kind, firm, source, target, currency, goods, quantity, price, discount, vat)
WITH routine (slot, weekday, kind, source, sort, positions, step, most, markup, since, every) AS (VALUES
  (1, 2,  1, 3, 'product',  2,  1, 3, 1.35,  0, 1),
  (1, 2,  1, 3, 'service',  1,  2, 6, 1.35,  0, 1),
  (2, 3,  1, 3, 'product',  1,  1, 4, 1.35,  0, 1),
  (3, 4,  1, 3, 'product',  2,  1, 2, 1.35,  0, 1),
  (3, 4,  1, 3, 'service',  1,  4, 4, 1.35,  0, 2),
  (4, 3,  1, 2, 'steel',    3,  6, 8, 1.35,  0, 1),
  (5, 4, 80, 3, 'product',  3,  2, 3, 1.42,  6, 2),
  (6, 2,  0, 1, 'hardware', 3,  5, 6, 1.55,  0, 1),
  (7, 4, 10, 2, 'steel',    2,  6, 5, 1.35, 15, 1),
  (8, 1, 11, 2, 'steel',    6, 24, 9, 1.00,  0, 1),
  (9, 3, 11, 2, 'supplies', 2,  2, 5, 1.00,  0, 1),
  (9, 3, 11, 2, 'hardware', 2, 20, 5, 1.00,  0, 1)
), chosen AS (
  SELECT r.*, w.seq AS week, p.seq AS line, CRC32(CONCAT_WS('.', w.seq, r.slot)) AS luck
  FROM routine r JOIN seq_0_to_16 w ON w.seq < @weeks AND w.seq >= r.since AND w.seq % r.every = 0
    JOIN seq_0_to_9 p ON p.seq < r.positions
)
SELECT c.week, c.slot, c.weekday, c.kind,
       -- No sales to the blocked customer since he stopped paying, none to the inactive one, none through a payer.
       CASE WHEN c.kind = 11 THEN 0 WHEN c.kind = 80 THEN 57 + c.week DIV 2 % 3
            WHEN c.slot = 2 AND c.week IN (2, 5) THEN 14
            WHEN 1 + c.luck % 30 IN (14, 21, 28) THEN 2 + c.luck % 30
            ELSE 1 + c.luck % 30 END,
       c.source, 0, IF(c.kind = 80, 978, 0), g.GUID, c.step * (1 + CRC32(CONCAT(c.luck, g.GUID)) % c.most),
       g.cost * IF(c.markup > 1 AND g.sort IN ('product', 'hardware') AND g.place % 9 = 4, 0.93, c.markup), IF(c.kind = 1 AND c.sort = 'product', ELT(1 + c.luck % 4, 0, 0, 3, 5), 0),
       -- What is built into dwellings has the lower rate.
       CASE WHEN c.kind = 80 THEN 2 WHEN c.sort = 'product' AND c.slot = 3 AND c.week % 2 = 0 THEN 16 ELSE 15 END
FROM chosen c JOIN sorts s ON s.sort = c.sort JOIN wares g ON g.sort = c.sort AND g.place = (c.luck DIV 30 + 7 * c.line) % s.size;

-- A fifth of the old sales are of steel that is still traded, which so gets a long history.
INSERT INTO entries (week, slot, weekday, kind, firm, source, target, goods, quantity, price)
SELECT -1 - CAST(i.seq % @old_weeks AS SIGNED), 1 + i.seq DIV @old_weeks, 2 + i.seq % 3, 1, 1 + i.seq % 13, 2, 0, g.GUID, 1 + i.seq % 20,
       g.cost * 1.35
FROM seq_0_to_99999 i JOIN seq_0_to_9 p
  JOIN sorts s ON s.sort = IF(p.seq < 2 OR @sample_scale <= 340, 'steel', 'old')
  JOIN wares g ON g.sort = s.sort AND g.place = (i.seq DIV @old_weeks * IF(p.seq < 2, 2, 8) + p.seq + i.seq % @old_weeks * 7) % s.size
WHERE i.seq < 41 * @old_weeks;

CREATE OR REPLACE TEMPORARY TABLE needs AS
  SELECT e.week, e.source, e.goods, g.cost, g.supplier, SUM(e.quantity) AS quantity
  FROM entries e JOIN wares g ON g.GUID = e.goods WHERE NOT g.service GROUP BY e.week, e.source, e.goods;

-- The counter is supplied from the store of materials, and products come from the shop.
INSERT INTO entries (week, slot, weekday, kind, firm, source, target, goods, quantity, price)
  SELECT week, -1, 1, 9, 0, 2, 1, goods, quantity, cost FROM needs WHERE source = 1
  UNION ALL SELECT week, -2, 1, 13, 0, 0, 3, goods, quantity, cost FROM needs WHERE source = 3;

-- Prices sway. Stainless steel has lately come from Lithuania; the last delivery of profiles still lacks its invoice.
INSERT INTO entries (week, slot, weekday, kind, firm, source, target, currency, goods, quantity, price, vat)
  SELECT week, -supplier, 0, CASE WHEN abroad THEN 81 WHEN week = 16 AND supplier IN (33, 34) THEN 12 ELSE 5 END,
         IF(abroad, 60, supplier), 0, 2, IF(abroad, 978, 0), goods, SUM(quantity),
         cost * (1 + 0.04 * SIN(week / 3 + supplier)), IF(abroad, 2, 15)
  FROM (SELECT n.*, supplier = 35 AND week >= 6 AS abroad FROM needs n WHERE source < 3) n
  GROUP BY week, supplier, goods;

-- Bills have no positions, only their table of VAT.
INSERT INTO entries (week, slot, weekday, kind, firm, source, target, goods, quantity, price, vat)
WITH bills (firm, amount, vat) AS (VALUES (47, 6800, 15), (48, 540, 16), (51, 2900, 15))
SELECT w.seq, -firm, 1, 23, firm, 0, 0, '', 1, amount * (1 + 0.15 * SIN(w.seq + firm)), vat
FROM bills JOIN seq_0_to_16_step_4 w ON w.seq < @weeks;

-- The stock that the company began with, on the day before all that.
INSERT INTO entries (week, slot, weekday, kind, firm, source, target, goods, quantity, price)
  SELECT -1 - @old_weeks, 1000 * p.magazyn + CAST(MID(g.GUID, 2, 8) AS SIGNED) DIV 500, 4, 51, 0, 0, p.magazyn, g.GUID, p.bo, g.cost
  FROM TowrPo p JOIN wares g ON g.GUID = p.idntowr WHERE p.bo > 0;
UPDATE TowrPo p JOIN wares g ON g.GUID = p.idntowr SET p.bo = 0 WHERE p.bo > 0;

-- Documents in the order in which they were written, with the rate of the day before.
CREATE OR REPLACE TEMPORARY TABLE papers (PRIMARY KEY (week, slot), KEY (nr)) AS
  SELECT p.*, CONCAT('{D0000000-0000-4000-8000-', LPAD(p.nr, 12, '0'), '}') AS GUID,
         CONCAT('{20000000-0000-4000-8000-', LPAD(p.firm, 12, '0'), '}') AS contractor,
         IFNULL(r.kurs, 1) AS rate, IFNULL(r.numer_tab_kurs, '') AS rate_table, IFNULL(r.data, p.date) AS rate_day
  FROM (SELECT e.*, d.date, o.grupa, o.LinkedKind, o.SettlementKind,
               ROW_NUMBER() OVER (ORDER BY d.day, e.slot) AS nr,
               ROW_NUMBER() OVER (PARTITION BY e.kind ORDER BY d.day, e.slot) AS own_number,
               ROW_NUMBER() OVER (PARTITION BY IF(o.grupa = 2, e.kind, o.LinkedKind) ORDER BY d.day, e.slot) AS stock_number,
               IF(o.grupa = 2, e.kind, o.LinkedKind) AS stock_kind
        FROM (SELECT DISTINCT week, slot, weekday, kind, firm, source, target, currency FROM entries) e
          JOIN days d ON d.day = 5 * e.week + e.weekday JOIN operdoc o ON o.rodzaj = e.kind) p
    LEFT JOIN kursy r ON p.currency <> 0 AND r.idnwaluty = p.currency AND r.idn_tab_kurs = 0
      AND r.data = (SELECT MAX(data) FROM kursy WHERE idnwaluty = p.currency AND idn_tab_kurs = 0 AND data < p.date);

CREATE OR REPLACE TEMPORARY TABLE amounts AS
  SELECT a.*, ROUND(a.net_price * a.quantity, 2) AS net_in_currency, ROUND(ROUND(a.net_price * a.quantity, 2) * a.rate, 2) AS net
  FROM (SELECT p.nr, p.rate, e.goods, e.quantity, e.discount, e.vat, v.`Value` AS vat_rate, v.IdOrder,
               ROW_NUMBER() OVER (PARTITION BY p.nr ORDER BY e.vat, e.goods) AS lp, ROUND(e.price / p.rate, 2) AS price,
               ROUND(ROUND(e.price / p.rate, 2) * (100 - e.discount) / 100, IF(p.currency = 0, 2, 4)) AS net_price
        FROM entries e JOIN papers p USING (week, slot) JOIN erp_vat v ON v.country_code = 'PL' AND v.ID = e.vat) a;

INSERT INTO oppo (GUID, idnoper, idnoperfin, LP, rodzaj, zmagazynu, domagazynu, datawystaw, datasprzed, datawplywu,
                  kontridn, idntowr, towrsymb, towrnazwa, Jednostka, usluga, ilosc, kurs, idncennik, cenanet, rabat,
                  CenaNetWalzRab, CcenanetPL, cenabrt, IdnVat, wartnetWal, wartbrtWal, wartnet, wartvat, wartbrt,
                  kat0, kat1, kat2, kat5, waga_jedn, waga)
  SELECT CONCAT('{D1000000-0000-4000-', LPAD(a.lp, 4, '0'), '-', LPAD(a.nr, 12, '0'), '}'), p.GUID, p.GUID, a.lp, p.kind,
         p.source, p.target, p.date, p.date, p.date, IFNULL(k.idn, 0), g.GUID, g.symbol, g.name, g.unit, g.service,
         a.quantity, a.rate, p.grupa = 0, a.price, a.discount, a.net_price, ROUND(a.price * a.rate, 4),
         ROUND(a.net_price * (1 + a.vat_rate), 2), a.vat, a.net_in_currency, ROUND(a.net_in_currency * (1 + a.vat_rate), 2),
         a.net, ROUND(a.net * a.vat_rate, 2), a.net + ROUND(a.net * a.vat_rate, 2),
         IFNULL(k.katcol0, 0), IFNULL(k.katcol1, 0), IFNULL(k.katcol2, 0), g.class, g.waga, g.waga * a.quantity
  FROM amounts a JOIN papers p ON p.nr = a.nr JOIN wares g ON g.GUID = a.goods LEFT JOIN kontrah k ON k.GUID = p.contractor
  ORDER BY a.nr, a.lp;

-- Hardware that the main warehouse has held only for a day.
INSERT INTO TowrPo (idntowr, magazyn)
  SELECT DISTINCT goods, source FROM needs
  WHERE source = 1 AND goods NOT IN (SELECT idntowr FROM TowrPo WHERE magazyn = 1);

INSERT INTO opng_vat (idnoper, idVat, idOrder, netto, vat, brutto, NettoWal, VatWal, BruttoWal)
  SELECT p.GUID, a.vat, a.IdOrder, a.net, ROUND(a.net * a.vat_rate, 2), a.net + ROUND(a.net * a.vat_rate, 2),
         a.in_currency, ROUND(a.in_currency * a.vat_rate, 2), a.in_currency + ROUND(a.in_currency * a.vat_rate, 2)
  FROM (SELECT nr, vat, vat_rate, IdOrder, SUM(net) AS net, SUM(net_in_currency) AS in_currency FROM amounts GROUP BY nr, vat) a
    JOIN papers p ON p.nr = a.nr;

-- Suppliers number their invoices themselves.
INSERT INTO opng (GUID, rodzaj, grupaoper, RV_Id, zmagazynu, domagazynu, datawystaw, datasprzed, datawplywu, datawaluty,
                  data_vat, dataplatnosci, dataplatnosci_oczekiwana, nrdokfin, nrdokmag, `status`, idnuser, CreatorGUID,
                  Create_At, opis, KontrGUID, platnikGUID, AkwizytorGUID, kontridn, kontrsymbol, kontrnazwa, kontradres,
                  kontrnip, kontrklasacenowa, sposobplatn, Waluta, Waluta_rozliczen, kurs, kurs_rozliczen,
                  tabela_kursow, lang_id, ilepoz, netto, vat, brutto, nettoWal, BruttoWal, netto_bez_zaliczki, split_payment,
                  tabwartnetto10, tabwartvat10, tabwartbrutto10, tabwartnetto11, tabwartvat11, tabwartbrutto11,
                  tabwartnetto5, tabwartbrutto5, rozrachunek, gruparozrach, CWN, CKwota, CKwotaWal, nierozliczony,
                  katcol0, katcol1, katcol2, kolumnaKPR, spedycja, waga)
  SELECT p.GUID, p.kind, p.grupa, o.RV_Id, p.source, p.target, p.date, p.date, p.date, p.rate_day, IF(o.RV_Id > 0, p.date, NULL),
         p.date + INTERVAL IFNULL(m.dni, 0) DAY, p.date + INTERVAL IFNULL(m.dni, 0) DAY,
         CASE p.grupa WHEN 2 THEN ''
                      WHEN 0 THEN REPLACE(REPLACE(o.mask, '%NNNNN', LPAD(p.own_number, 5, '0')), '%YYYY', YEAR(p.date))
                      ELSE CONCAT(ELT(1 + p.firm % 3, 'FS ', 'F/', ''), 40 * p.firm + p.nr, DATE_FORMAT(p.date, '/%m/%Y')) END,
         IFNULL(REPLACE(REPLACE(s.mask, '%NNNNN', LPAD(p.stock_number, 5, '0')), '%YYYY', YEAR(p.date)), ''),
         IF(p.week < 13, 2, 0), u.idnuser, u.GUID, p.date + INTERVAL 7 * 60 + p.nr % 16 * 25 MINUTE,
         CASE WHEN p.kind = 23 THEN ELT(FIELD(p.firm, 47, 48, 51), 'Energia elektryczna', 'Woda i ścieki', 'Transport konstrukcji')
              WHEN p.kind = 11 THEN 'Materiały do produkcji' WHEN p.kind = 13 THEN 'Wyroby z produkcji'
              WHEN p.kind = 9 THEN 'Do sprzedaży detalicznej' WHEN p.kind = 51 THEN 'Stan początkowy' ELSE '' END,
         IFNULL(k.GUID, ''), IFNULL(k.GUID, ''), IF(p.grupa = 0 OR p.kind = 10, k.AkwizytorGUID, ''), IFNULL(k.idn, 0),
         IFNULL(k.Symbol, ''), IFNULL(k.nazwa, ''), IFNULL(CONCAT(k.ulica, ', ', k.zipcode, ' ', k.NazwaMiasta), ''),
         IFNULL(k.nip, ''), 1, IFNULL(m.idn, 0), p.currency, p.currency, p.rate, p.rate, p.rate_table,
         IF(p.kind = 80, IFNULL(k.lang_id, ''), ''),
         (SELECT COUNT(*) FROM oppo WHERE idnoper = p.GUID), t.netto, t.vat, t.brutto, t.NettoWal, t.BruttoWal, t.netto,
         p.SettlementKind > 0 AND t.vat > 0 AND t.brutto >= 15000,
         IFNULL(usual.netto, 0), IFNULL(usual.vat, 0), IFNULL(usual.brutto, 0),
         IFNULL(low.netto, 0), IFNULL(low.vat, 0), IFNULL(low.brutto, 0), IFNULL(free.netto, 0), IFNULL(free.brutto, 0),
         p.SettlementKind > 0, p.SettlementKind, p.SettlementKind = 1, IF(p.SettlementKind > 0, t.brutto, 0),
         IF(p.SettlementKind > 0, t.BruttoWal, 0), IF(p.SettlementKind > 0, 2, 0),
         IFNULL(k.katcol0, 0), IFNULL(k.katcol1, 0), IFNULL(k.katcol2, 0), o.KPR,
         p.kind = 80, IFNULL((SELECT SUM(waga) FROM oppo WHERE idnoper = p.GUID), 0)
  FROM papers p
    JOIN operdoc o ON o.rodzaj = p.kind
    JOIN osoby u ON u.rodzaj = 1 AND u.idnuser = IF(p.kind IN (9, 11, 13), 'mistrz', 'biuro')
    JOIN (SELECT idnoper, SUM(netto) AS netto, SUM(vat) AS vat, SUM(brutto) AS brutto, SUM(NettoWal) AS NettoWal,
                 SUM(BruttoWal) AS BruttoWal FROM opng_vat GROUP BY idnoper) t ON t.idnoper = p.GUID
    LEFT JOIN operdoc s ON s.rodzaj = p.stock_kind
    LEFT JOIN kontrah k ON k.GUID = p.contractor
    LEFT JOIN platnosc m ON p.firm > 0 AND m.idn = IF(p.kind = 0, 2, IF(p.grupa = 1, 7, 1))
    LEFT JOIN opng_vat usual ON usual.idnoper = p.GUID AND usual.idVat = 15
    LEFT JOIN opng_vat low ON low.idnoper = p.GUID AND low.idVat = 16
    LEFT JOIN opng_vat free ON free.idnoper = p.GUID AND free.idVat = 2
  ORDER BY p.nr;

INSERT INTO numdok (Rodzaj, Magazyn, Rok, Nr)
  SELECT kind, 1, YEAR(CURRENT_DATE), MAX(own_number) FROM papers WHERE grupa = 0 GROUP BY kind
  UNION ALL SELECT stock_kind, 1, YEAR(CURRENT_DATE), MAX(stock_number) FROM papers WHERE stock_kind >= 0 GROUP BY stock_kind
ON DUPLICATE KEY UPDATE Nr = GREATEST(numdok.Nr, VALUES(Nr));

DROP TEMPORARY TABLE days, wares, sorts, entries, needs, papers, amounts;
