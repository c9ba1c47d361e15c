-- Stock equals its movements.
SELECT idntowr, magazyn, SUM(stock) AS stock, SUM(moved) AS moved
FROM (SELECT idntowr, magazyn, ilosc AS stock, 0 AS moved FROM TowrPo
      UNION ALL SELECT idntowr, magazyn, 0, ilosc FROM oppo_mag) both_sides
GROUP BY idntowr, magazyn HAVING SUM(stock) <> SUM(moved);

-- Stock is that of known goods in a known warehouse.
SELECT idntowr, magazyn FROM TowrPo
WHERE idntowr NOT IN (SELECT GUID FROM TowrNg) OR magazyn NOT IN (SELECT IdnMagazynu FROM Magazyny);

-- A price belongs to known goods.
SELECT guid, idntowr FROM cennik WHERE idntowr NOT IN (SELECT GUID FROM TowrNg);
