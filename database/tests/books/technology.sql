-- Persons, places and goods that are marked as resources stand among them.
SELECT GUID FROM (SELECT GUID FROM osoby WHERE isRes = 1 AND deleted = 0
                  UNION ALL SELECT GUID FROM erp_area_nodes WHERE isRes = 1 AND deleted = 0
                  UNION ALL SELECT GUID FROM TowrNg WHERE isRes = 1 AND deleted = 0) marked
WHERE GUID NOT IN (SELECT GUID FROM erp_resources WHERE Deleted = 0);
