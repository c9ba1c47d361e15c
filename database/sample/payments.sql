-- After: contractors, contractors_terms, dictionaries, documents, documents_counter
-- What was paid, week by week: each week has a report of the cash desk and a statement of each bank account. They are
-- written once, and only while the company has none.
SET @pays = NOT EXISTS (SELECT 1 FROM opng WHERE grupaoper IN (6, 9));

-- Receipts are paid at the counter, the water bill too. Others transfer the money some days before or after it is due,
-- and every fifth customer in two halves. The blocked customer (14) pays nothing, and 9 stopped two months ago.
CREATE OR REPLACE TEMPORARY TABLE payments AS
  SELECT p.*, day - INTERVAL GREATEST(WEEKDAY(day) - 4, 0) DAY AS date
  FROM (SELECT n.GUID AS paid, REPLACE(n.GUID, '{D0', IF(part.seq = 0, '{D2', '{DB')) AS GUID, n.Waluta AS currency,
               (n.CKwota > 0) = n.CWN AS comes, n.rodzaj = 0 OR n.opis LIKE 'Woda%' AS cash,
               IF(halves, IF(part.seq = 0, ROUND(ABS(n.CKwotaWal) / 2, 2), ABS(n.CKwotaWal) - ROUND(ABS(n.CKwotaWal) / 2, 2)),
                  ABS(n.CKwotaWal)) AS amount,
               CASE WHEN n.rodzaj = 0 THEN n.datawystaw WHEN n.opis LIKE 'Woda%' THEN n.datawystaw + INTERVAL 2 DAY
                    ELSE n.dataplatnosci + INTERVAL IF(n.Waluta = 0, luck - 3, 0) + IF(part.seq = 1, 10, 0) DAY END AS day
        FROM (SELECT *, CAST(CRC32(GUID) % 10 AS SIGNED) AS luck, rodzaj = 1 AND CRC32(GUID) % 5 = 0 AS halves FROM opng) n
          JOIN seq_0_to_1 part ON part.seq <= halves
        WHERE @pays AND n.rozrachunek = 1 AND n.deleted = 0 AND n.CKwotaWal <> 0
          AND n.platnikGUID <> '{20000000-0000-4000-8000-000000000014}'
          AND (n.platnikGUID <> '{20000000-0000-4000-8000-000000000009}' OR n.datawystaw < CURRENT_DATE - INTERVAL 60 DAY)) p
  WHERE day < CURRENT_DATE;

-- All that moves money. A document has the desk's group (6 cash, 9 bank), its kind, and a place in its week: first the
-- opening balance, last the takings that are carried to the bank.
CREATE OR REPLACE TEMPORARY TABLE money (KEY (desk_group, desk, week)) AS
  SELECT GUID, paid, IF(cash, 6, 9) AS desk_group, IF(currency = 0, 1, 2) AS desk, IF(cash, 20, 36) + 1 - comes AS kind,
         date, YEARWEEK(date, 3) AS week, 1 AS place, IF(comes, amount, -amount) AS amount, CAST('' AS char(64)) AS text
  FROM payments;
CREATE OR REPLACE TEMPORARY TABLE takings AS
  SELECT week, MAX(date) AS date, FLOOR(SUM(amount) / 100) * 100 AS amount
  FROM money WHERE desk_group = 6 GROUP BY week HAVING amount > 0;
INSERT INTO money
  SELECT CONCAT('{D5000000-0000-4000-8006-', LPAD(week, 12, '0'), '}'), '', 6, 1, 21, date, week, 2, -amount,
         'Utarg odprowadzony do banku' FROM takings
  UNION ALL SELECT CONCAT('{D5000000-0000-4000-8009-', LPAD(week, 12, '0'), '}'), '', 9, 1, 36, date, week, 2, amount,
                   'Wpłata utargu z kasy' FROM takings;

-- Some pay twice, and nobody has seen it yet.
INSERT INTO money
  SELECT REPLACE(GUID, LEFT(GUID, 3), '{DC'), paid, desk_group, desk, kind, date, week, place, amount, NULL
  FROM (SELECT *, ROW_NUMBER() OVER (PARTITION BY kind ORDER BY date DESC, GUID) AS nr FROM money
        WHERE paid <> '' AND desk = 1 AND ABS(amount) < 1000) last WHERE nr = 1;

-- Each report begins with what the one before it has left. That of the cash desk ends with the month, too.
CREATE OR REPLACE TEMPORARY TABLE reports (PRIMARY KEY (desk_group, desk, week)) AS
  SELECT r.*, CONCAT(IF(desk_group = 6, 'RK ', 'WB '),
                     ROW_NUMBER() OVER (PARTITION BY desk_group, desk, YEAR(date) ORDER BY week), '/', YEAR(date)) AS number,
         IF(desk_group = 6, 1500, IF(desk = 1, 600000, 90000))
           + IFNULL(SUM(amount) OVER (PARTITION BY desk_group, desk ORDER BY week
                                      ROWS BETWEEN UNBOUNDED PRECEDING AND 1 PRECEDING), 0) AS opening
  FROM (SELECT desk_group, desk, week, MIN(date) AS date, SUM(amount) AS amount FROM money GROUP BY desk_group, desk, week
        UNION ALL SELECT 6, 1, 999999, month, 0 FROM (SELECT CURRENT_DATE - INTERVAL DAY(CURRENT_DATE) - 1 DAY AS month) now
                  WHERE month > (SELECT MAX(date) FROM money WHERE desk_group = 6)) r;
INSERT INTO money
  SELECT CONCAT('{D5000000-0000-4000-80', desk_group, desk, '-', LPAD(week, 12, '0'), '}'), '', desk_group, desk,
         IF(desk_group = 6, 22, IF(opening < 0, 63, 38)), date, week, 0, opening, 'Stan początkowy'
  FROM reports;

INSERT INTO opng (GUID, rodzaj, grupaoper, nrkasy, nrdokkas, nrraportu, datawystaw, datasprzed, datawplywu, datawaluty,
                  dataplatnosci, idnuser, CreatorGUID, Create_At, opis, KontrGUID, platnikGUID, kontridn, kontrsymbol,
                  kontrnazwa, kontradres, kontrnip, AkwizytorGUID, sposobplatn, Waluta, Waluta_rozliczen, kurs, kurs_rozliczen, zaplacono,
                  TempWn, TempMa, rozrachunek, gruparozrach, CWN, CKwota, CKwotaWal, kontrklasacenowa, lang_id, dataplatnosci_oczekiwana,
                  kontrrabat, KatCol0, KatCol1, KatCol2, KatCol3, KatCol4)
  SELECT m.GUID, m.kind, m.desk_group, m.desk,
         IF(m.kind IN (20, 21), CONCAT(IF(m.kind = 20, 'KP/', 'KW/'), LPAD(m.nr, 5, '0'), '/', YEAR(m.date)), ''), r.number,
         m.date, m.date, m.date, m.date, m.date, u.idnuser, u.GUID, m.date + INTERVAL 15 HOUR,
         IF(m.paid = '' OR m.text IS NULL, m.text, CONCAT('Zapłata za ', n.nrdokfin)), IFNULL(n.KontrGUID, ''), IFNULL(n.platnikGUID, ''),
         IFNULL(n.kontridn, 0), IFNULL(n.kontrsymbol, ''), IFNULL(n.kontrnazwa, ''), IFNULL(n.kontradres, ''),
         IFNULL(n.kontrnip, ''), IFNULL(n.AkwizytorGUID, ''), IF(m.text IS NULL, k.sposplat, IFNULL(n.sposobplatn, 0)), IF(m.desk = 1, 0, 978), IF(m.desk = 1, 0, 978), m.rate, m.rate,
         ABS(m.amount), GREATEST(m.amount, 0), GREATEST(-m.amount, 0), m.paid <> '', IF(m.paid = '', 0, o.SettlementKind),
         m.amount < 0, ROUND(ABS(m.amount) * m.rate, 2), ABS(m.amount), 1, COALESCE(NULLIF(n.lang_id, ''), 'pl'), m.date,
         IFNULL(k.rabat, 0), IFNULL(k.katcol0, 0), IFNULL(k.katcol1, 0), IFNULL(k.katcol2, 0), IFNULL(k.katcol3, 0), IFNULL(k.katcol4, 0)
  FROM (SELECT m.*, ROW_NUMBER() OVER (PARTITION BY kind ORDER BY week, place, date, GUID) AS nr,
               IFNULL((SELECT kurs_rozliczen FROM opng WHERE GUID = m.paid), IF(desk = 1, 1, 4.3)) AS rate FROM money m) m
    JOIN reports r ON r.desk_group = m.desk_group AND r.desk = m.desk AND r.week = m.week
    JOIN operdoc o ON o.rodzaj = m.kind
    JOIN osoby u ON u.rodzaj = 1 AND u.idnuser = 'biuro'
    LEFT JOIN opng n ON n.GUID = m.paid
    LEFT JOIN kontrah k ON k.GUID = n.KontrGUID
  ORDER BY m.week, m.place, m.date, m.GUID;

INSERT INTO numdok (Rodzaj, Magazyn, Rok, Nr) SELECT kind, 1, YEAR(CURRENT_DATE), COUNT(*) FROM money WHERE kind IN (20, 21) GROUP BY kind
ON DUPLICATE KEY UPDATE Nr = GREATEST(numdok.Nr, VALUES(Nr));

INSERT INTO rozrach (idnoper, idnoper2, kwotawal, data)
  SELECT paid, GUID, IF(comes, amount, -amount), date FROM payments
  UNION ALL SELECT GUID, paid, IF(comes, -amount, amount), date FROM payments;
UPDATE rozrach r JOIN opng n ON n.GUID = r.idnoper SET r.platnikGUID = n.platnikGUID;
START TRANSACTION;
CALL kelt_rozrach_tools('RECOMPUTE', '', '', '', '', '');
COMMIT;

-- Whoever pays in time may buy as much again.
UPDATE kontrah k
  LEFT JOIN (SELECT platnikGUID, SUM(CPozostalo) AS open, MAX(Dni) AS days FROM v_rozrachunki
             WHERE nierozliczony <> 0 AND deleted = 0 GROUP BY platnikGUID) d ON d.platnikGUID = k.GUID
SET k.kredyt = GREATEST(k.kredyt, CEIL(IFNULL(d.open, 0) / 10000) * 10000 + 60000)
WHERE @pays AND k.odbiorca = 1 AND IFNULL(d.days, 0) <= k.limitopoznienia;

DROP TEMPORARY TABLE payments, money, takings, reports;
