-- An invoiced position of a warehouse document belongs to one live invoice made from such documents, and to its sums.
SELECT p.GUID, p.idnWZ, p.idnoperfin
FROM oppo p LEFT JOIN opng f ON f.GUID = p.idnWZ AND f.FVRUdoWZ = 1 AND f.deleted = 0
WHERE p.idnWZ NOT IN ('', 'PROBY_REKLAMA', 'niefakturowana') AND (f.idn IS NULL OR p.idnoperfin <> p.idnWZ);

-- All other positions are their own document's.
SELECT GUID, idnoper, idnoperfin FROM oppo WHERE idnWZ IN ('', 'PROBY_REKLAMA', 'niefakturowana')
  AND idnoperfin NOT IN (idnoper, '');

-- A warehouse document is invoiced as a whole.
SELECT idnoper FROM oppo WHERE rodzaj IN (10, 12) GROUP BY idnoper
HAVING COUNT(DISTINCT idnWZ) > 1 AND SUM(idnWZ IN ('PROBY_REKLAMA', 'niefakturowana')) = 0;
