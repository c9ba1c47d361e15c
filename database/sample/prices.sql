-- After: contractors, dictionaries, goods
-- How the company sells. The basic price list comes with the goods; here are the others, and who gets what.
INSERT INTO klasycen (idn, nazwa) VALUES (5, 'Cena eksportowa EUR')
ON DUPLICATE KEY UPDATE idn = klasycen.idn;

INSERT INTO klasyrabatowe (idn, nazwa, typ, SortOrder) VALUES
  (11, 'Stały odbiorca', 'K', 1),
  (12, 'Generalny wykonawca', 'K', 2),
  (21, 'Wyroby własne', 'T', 1),
  (22, 'Stal z magazynu', 'T', 2)
ON DUPLICATE KEY UPDATE idn = klasyrabatowe.idn;

-- There is more to give away on own products than on steel that is only resold.
INSERT INTO tabrabat (klasarabatkontrah, klasarabattowar, procent, cennik, waznosc)
  SELECT d.*, CONCAT(YEAR(CURRENT_DATE) + 1, '-12-31')
  FROM (WITH discounts (contractors, goods, discount, prices) AS (VALUES
          (1, 21, 0, 1), (1, 22, 0, 1), (11, 2, 0, 4), (11, 21, 3, 4), (11, 22, 1, 4), (12, 2, 0, 2), (12, 21, 6, 2), (12, 22, 2, 2)
        ) SELECT * FROM discounts) d
ON DUPLICATE KEY UPDATE cennik = tabrabat.cennik;

-- The goods that a person sees; those added for measuring keep the basic price alone.
CREATE OR REPLACE TEMPORARY TABLE priced AS
  SELECT t.GUID, t.symbol, t.TreeNode, c.cena
  FROM TowrNg t JOIN cennik c ON c.guid = REPLACE(t.GUID, '-3', '-5')
  WHERE t.GUID BETWEEN '{00000001-0000-4000-8000-300000000000}' AND '{00000300-0000-4000-8000-300000000000}';

UPDATE TowrNg t JOIN priced p USING (GUID) SET t.klasarabatowa = IF(p.TreeNode LIKE '*|Wyroby|%', 21, 22)
WHERE t.klasarabatowa = 2 AND p.TreeNode RLIKE '^[*][|](Wyroby|Materiały)[|]';

INSERT INTO cennik (guid, idntowr, klasa, waluta, cena, Brutto, vat, wsp)
WITH lists (class, currency, factor, rate, branch) AS (VALUES
  (2, 0, 0.92, 1.00, '%'), (3, 0, 1.15, 1.00, '%'), (4, 0, 0.96, 1.00, '%'), (5, 978, 1.05, 4.25, '*|Wyroby|%')
), prices AS (
  SELECT p.GUID, l.*, ROUND(p.cena * l.factor / l.rate, IF(l.currency = 0, 2, 0)) AS price
  FROM priced p JOIN lists l ON p.TreeNode LIKE l.branch
)
SELECT REPLACE(GUID, '-30', CONCAT('-5', class)), GUID, class, currency, price, ROUND(price * 1.23, 2), 15, factor FROM prices
ON DUPLICATE KEY UPDATE guid = cennik.guid;

-- Fence panels are on promotion this month.
UPDATE cennik c JOIN priced p ON p.GUID = c.idntowr
SET c.Cena_promocyjna = ROUND(c.cena * 0.9), c.waznoscod = CURRENT_DATE - INTERVAL 10 DAY,
    c.waznoscdo = CURRENT_DATE + INTERVAL 20 DAY
WHERE p.symbol LIKE 'PRZ-%' AND c.czyzakup = 0 AND c.klasa IN (1, 3) AND c.waznoscod IS NULL;

-- A discount class decides price list and discount by its table; who has terms of his own is in none.
UPDATE kontrah k JOIN (
  WITH terms (symbol, price_class, discount_class, discount) AS (VALUES
    ('HALMET', 2, 12, 0), ('MOSTBUD', 2, 12, 0), ('LOGPARK', 4, 11, 0), ('STOCZNIK', 4, 11, 0), ('WAGONIK', 4, 11, 0),
    ('OGRODZENIA', 2, 0, 2), ('SKŁADSTAL', 2, 0, 0), ('SZKOŁA2', 3, 0, 5), ('GMINA', 3, 0, 0),
    ('STAHLWALD', 5, 0, 4), ('NORDTOR', 5, 0, 0), ('OCELDUB', 5, 0, 0), ('VALGURAS', 5, 0, 0)
  ) SELECT * FROM terms) t ON t.symbol = k.Symbol
SET k.klasacenowa = t.price_class, k.klasarabatowa = t.discount_class, k.rabat = t.discount
WHERE k.klasacenowa = 1 AND k.klasarabatowa = 1;

INSERT INTO matrab (GUID, GuidK, rodzaj_rabatu_dla_t, GuidT, towar, grupaGUID, klasarabattowar, cennik, procent, priorytet,
                    waznosc, warunek)
WITH discounts (nr, customer, goods, branch, goods_class, price_class, percent, priority, days, terms) AS (VALUES
  (1, 'OGRODZENIA', '', 'Wyroby|Bramy i ogrodzenia', 0, 2, 8, 0, 365, ''),
  (2, 'OGRODZENIA', 'BRA-0002', '', 0, 2, 11, 5, 60, 'zamówienie co najmniej trzech bram'),
  (3, 'HALMET', '', 'Wyroby|Konstrukcje', 0, 2, 9, 0, 180, ''),
  (4, 'MEBLOMET', '', 'Materiały|Rury i profile', 0, 1, 7, 0, 365, 'odbiór własny'),
  (5, 'KOLEJTOR', '', '', 22, 4, 4, 0, 365, ''),
  (6, 'NORDTOR', '', 'Wyroby|Bramy i ogrodzenia', 0, 5, 6, 0, 270, ''),
  (7, 'DOMDREW', '', 'Złącza', 0, 1, 10, 0, 90, 'przedpłata')
)
SELECT CONCAT('{70000000-0000-4000-8000-', LPAD(d.nr, 12, '0'), '}'), k.GUID, IF(d.goods <> '', 0, IF(d.branch <> '', 1, 2)),
       IFNULL(p.GUID, ''), IF(d.branch = '', '', CONCAT('*|', d.branch)), IF(d.branch = '', '', CONCAT('T-', d.branch)),
       d.goods_class, d.price_class, d.percent, d.priority, CURRENT_DATE + INTERVAL d.days DAY, d.terms
FROM discounts d JOIN kontrah k ON k.Symbol = d.customer LEFT JOIN priced p ON p.symbol = d.goods
ON DUPLICATE KEY UPDATE GUID = matrab.GUID;

-- Some haggle for an amount.
INSERT INTO matrab (GUID, GuidK, GuidT, cennik, czy_rabat_kwotowy, rabat_kwotowy, waznosc, warunek)
  SELECT '{70000000-0000-4000-8000-000000000008}', k.GUID, p.GUID, 1, 1, 35, CURRENT_DATE + INTERVAL 200 DAY, ''
  FROM kontrah k JOIN priced p ON p.symbol = 'KRA-0001' WHERE k.Symbol = 'SADY'
ON DUPLICATE KEY UPDATE GUID = matrab.GUID;

-- Prices agreed with customers, then those of suppliers. Status 1: withdrawn.
INSERT INTO oferty (GUID, kontrGUID, idntowr, symbol, nazwa, cena, cenazaile, waluta, rabat, dataoferty, DataDo, status, warunek)
WITH offers (nr, firm, goods, own_symbol, price, units, currency, discount, age, status, terms) AS (VALUES
  (1, 'HALMET', 'SLU-0001', 'HM-S160', 2080.00, 0, 0, 0, 40, 0, ''),
  (2, 'HALMET', 'WIA-0001', 'HM-W12', 5900.00, 0, 0, 0, 40, 0, 'komplet na całą halę'),
  (3, 'LOGPARK', 'BRA-0001', 'LP/BR4', 6990.00, 0, 0, 0, 200, 1, ''),
  (4, 'STAHLWALD', 'SLU-0001', 'ST-HEA160', 560.00, 0, 978, 0, 25, 0, ''),
  (5, 'MOSTBUD', 'SRU-0001', 'M6-20-88', 49.00, 100, 0, 0, 12, 0, ''),
  (6, 'STALCENT', 'BLG-0001', '235-030', 3950.00, 1000, 0, 0, 7, 0, 'pełna paczka arkuszy'),
  (7, 'GWINTPOL', 'SRU-0001', '933-6020', 39.00, 100, 0, 2, 18, 0, ''),
  (8, 'VALGURAS', 'BLN-0001', '304-2B-10', 3.80, 0, 978, 0, 30, 0, '')
)
SELECT CONCAT('{71000000-0000-4000-8000-', LPAD(o.nr, 12, '0'), '}'), k.GUID, t.GUID, o.own_symbol, t.Nazwa, o.price, o.units,
       o.currency, o.discount, CURRENT_DATE - INTERVAL o.age DAY, CURRENT_DATE + INTERVAL 180 - o.age DAY, o.status, o.terms
FROM offers o JOIN kontrah k ON k.Symbol = o.firm JOIN priced p ON p.symbol = o.goods JOIN TowrNg t ON t.GUID = p.GUID
ON DUPLICATE KEY UPDATE GUID = oferty.GUID;

DROP TEMPORARY TABLE priced;
