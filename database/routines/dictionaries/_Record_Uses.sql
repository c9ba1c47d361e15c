-- Dictionaries: what keeps their rows from being deleted, and short texts of them.

DELIMITER //

-- What people call the records that use a row of a dictionary; no row when there are none.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _Record_Uses(p_table varchar(64), p_key_column varchar(64), p_key varchar(255))
BEGIN
  DECLARE v_uses longtext;
  -- Its names become part of a statement, so it must not be a workstation's temporary table.
  DROP TEMPORARY TABLE IF EXISTS _db_references;
  SELECT GROUP_CONCAT(CONCAT('SELECT ', QUOTE(r.caption), ' AS caption FROM `', r.parent_table, '` p WHERE p.`',
                             k.COLUMN_NAME, '` = ', QUOTE(p_key), ' AND EXISTS (SELECT 1 FROM `', r.table_name,
                             '` u WHERE u.`', r.column_name, '` = p.`', r.parent_column, IF(r.from_zero, '` - 1)', '`)'))
                      SEPARATOR ' UNION ')
    INTO v_uses
    FROM _db_references r
      JOIN information_schema.COLUMNS k ON k.TABLE_SCHEMA = DATABASE() AND k.TABLE_NAME = r.parent_table
        AND k.COLUMN_NAME = p_key_column
    WHERE r.parent_table = p_table;
  EXECUTE IMMEDIATE IFNULL(v_uses, 'SELECT '''' AS caption FROM DUAL WHERE 0');
END //

DELIMITER ;
