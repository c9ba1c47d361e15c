-- Every column that is named like a contractor's key moves when two contractors are merged.
SELECT c.TABLE_NAME, c.COLUMN_NAME
FROM information_schema.COLUMNS c
  JOIN information_schema.TABLES t ON t.TABLE_SCHEMA = DATABASE() AND t.TABLE_NAME = c.TABLE_NAME
WHERE c.TABLE_SCHEMA = DATABASE() AND t.TABLE_TYPE = 'BASE TABLE'
  AND c.COLUMN_NAME REGEXP '(kontr|kontrah|platnik|akwizytor|dostawca)_?(guid|idn)|idn_kontrah'
  AND NOT EXISTS (SELECT 1 FROM _db_references r
                  WHERE r.parent_table = 'kontrah' AND r.table_name = c.TABLE_NAME AND r.column_name = c.COLUMN_NAME);
