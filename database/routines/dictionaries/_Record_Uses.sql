-- Dictionaries: what keeps their rows from being deleted or renumbered, and short texts of them.

DELIMITER //

-- What people call the records that use those rows of a dictionary; no row when there are none. With p_columns, names
-- between commas, only the records that hold what stands in these columns count.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _Record_Uses(p_table varchar(64), p_condition text, p_columns text)
BEGIN
  DECLARE v_uses longtext;
  DECLARE v_condition longtext DEFAULT _Check_Condition(p_condition);
  -- Its names become part of a statement, so it must not be a workstation's temporary table.
  DROP TEMPORARY TABLE IF EXISTS _db_references;
  SELECT GROUP_CONCAT(CONCAT('SELECT ', QUOTE(caption), ' AS caption FROM `', parent_table, '` p WHERE ', v_condition,
                             IF(parent_rows = '', '', CONCAT(' AND ', parent_rows)),
                             ' AND EXISTS (SELECT 1 FROM `', table_name, '` u WHERE u.`', column_name, '` = p.`',
                             parent_column, IF(from_zero, '` - 1)', '`)'))
                      SEPARATOR ' UNION ')
    INTO v_uses
    FROM _db_references WHERE parent_table = p_table AND (p_columns = '' OR FIND_IN_SET(parent_column, p_columns));
  EXECUTE IMMEDIATE IFNULL(v_uses, 'SELECT '''' AS caption FROM DUAL WHERE 0');
END //

DELIMITER ;
