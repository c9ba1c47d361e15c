-- No number of the company's own stands twice in its series. Suppliers number their invoices themselves, and settlement
-- documents repeat the numbers of others.
SELECT series, number FROM (
  SELECT d.rodzaj_op_numeracji AS series, IF(d.grupa = 6, n.nrdokkas, n.nrdokfin) AS number, n.deleted
  FROM opng n JOIN operdoc d ON d.rodzaj = n.rodzaj WHERE d.grupa NOT IN (1, 2, 4, 9, 11) OR d.rodzaj = 64
  UNION ALL
  SELECT s.rodzaj_op_numeracji, n.nrdokmag, n.deleted
  FROM opng n JOIN operdoc d ON d.rodzaj = n.rodzaj JOIN operdoc s ON s.rodzaj = IF(d.grupa = 2, d.rodzaj, d.LinkedKind)
  WHERE n.FVRUdoWZ = 0) numbers
WHERE number <> '' AND deleted = 0 GROUP BY series, number HAVING COUNT(*) > 1;

-- A deleted document holds no money and no goods.
SELECT GUID FROM opng n
WHERE deleted <> 0
  AND (brutto <> 0 OR zaplacono <> 0 OR EXISTS (SELECT 1 FROM oppo WHERE idnoper = n.GUID AND ilosc <> 0));
