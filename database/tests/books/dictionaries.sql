-- A place of the company stands under one that exists.
SELECT GUID, Nazwa FROM erp_area_nodes WHERE ParentGUID <> '' AND ParentGUID NOT IN (SELECT GUID FROM erp_area_nodes);

-- Every column whose remark names a code list that people may change keeps the list's values from being deleted.
SELECT c.TABLE_NAME, c.COLUMN_NAME, d.GUID
FROM information_schema.COLUMNS c
  JOIN information_schema.TABLES t ON t.TABLE_SCHEMA = DATABASE() AND t.TABLE_NAME = c.TABLE_NAME
  JOIN slowniki_pierwotne_def d ON c.COLUMN_COMMENT REGEXP CONCAT('dictionary ', d.GUID, '\\b')
WHERE c.TABLE_SCHEMA = DATABASE() AND t.TABLE_TYPE = 'BASE TABLE'
  AND EXISTS (SELECT 1 FROM slowniki_pierwotne v WHERE v.Slownik_GUID = d.GUID AND v.`System` = 0)
  AND NOT EXISTS (SELECT 1 FROM _db_references r
                  WHERE r.table_name = c.TABLE_NAME AND r.column_name = c.COLUMN_NAME
                    AND r.parent_table = 'slowniki_pierwotne' AND LOCATE(CONCAT('''', d.GUID, ''''), r.parent_rows));
