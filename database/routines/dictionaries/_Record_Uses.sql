-- Who refers to whom: what keeps a row from being deleted or renumbered, and a deleted one from being named anew.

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

-- For a save that names these rows anew, a JSON array of keys: raises when one of them has got into the bin since
-- somebody chose it, or is gone from a dictionary without one. They stay there until the save has ended. The key keeps
-- many of them from locking all rows.
-- Goods are only read: documents lock theirs before all else, so nobody may wait for some after he has written a plan or
-- a recipe. Whoever saves a document holds them already.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _Check_Named(p_table varchar(64), p_column varchar(64), p_keys text)
BEGIN
  DECLARE v_find, v_name text;
  DROP TEMPORARY TABLE IF EXISTS _db_references; -- as above
  SELECT r.parent_name, IF(r.parent_name LIKE '-%',
         CONCAT('SELECT IF(COUNT(*) < ', COUNT(DISTINCT k.named), ', 1, NULL) INTO @_gone FROM `',
                r.parent_table, '` WHERE `', r.parent_column, '` IN (', GROUP_CONCAT(DISTINCT QUOTE(k.named)),
                ') LOCK IN SHARE MODE'),
         CONCAT('SELECT GROUP_CONCAT(IF(deleted = 0, NULL, `', r.parent_name, '`) SEPARATOR '', '') INTO @_gone FROM `',
                r.parent_table, '` FORCE INDEX (`', r.parent_column, '`) WHERE `', r.parent_column, '` IN (',
                GROUP_CONCAT(DISTINCT QUOTE(k.named)), ')', IF(r.parent_table = 'TowrNg', '', ' LOCK IN SHARE MODE')))
    INTO v_name, v_find
    FROM (SELECT parent_table, parent_column, parent_name FROM _db_references
          WHERE parent_table = p_table AND parent_column = p_column AND parent_name <> '' LIMIT 1) r
      JOIN JSON_TABLE(p_keys, '$[*]' COLUMNS (named varchar(38) COLLATE utf8mb4_polish_ci PATH '$')) k
        ON k.named NOT IN ('0', '-1'); -- none
  EXECUTE IMMEDIATE IFNULL(v_find, 'SET @_gone = NULL');
  IF @_gone IS NOT NULL AND v_name LIKE '-%' THEN
    CALL _Raise(CONCAT('Pozycję słownika „', MID(v_name, 2), '” ktoś usunął, odkąd ją tu wybrano.\nWybierz inną.'));
  ELSEIF @_gone IS NOT NULL THEN
    CALL _Raise(CONCAT('Pozycję „', @_gone, '” ktoś usunął albo scalił z inną, odkąd ją tu wybrano.\n',
                       'Wybierz inną albo najpierw przywróć tamtą.'));
  END IF;
END //

DELIMITER ;
