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
    FROM _db_references
    WHERE parent_table = p_table AND caption <> '' AND (p_columns = '' OR FIND_IN_SET(parent_column, p_columns));
  EXECUTE IMMEDIATE IFNULL(v_uses, 'SELECT '''' AS caption FROM DUAL WHERE 0');
END //

-- For a save that names rows of other tables anew: a JSON array of [table, column, key]. Raises when one of them has got
-- into the bin since somebody chose it, or is gone from a dictionary without one. They stay there until the save has
-- ended. Contractors come first, as a merge locks them before all that names them. The keys of those with a bin keep many
-- of them from locking all rows.
-- Goods are only read: documents lock theirs before all else, so nobody may wait for some after he has written a plan or
-- a recipe. Whoever saves a document holds them already.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _Check_Named(p_named longtext)
BEGIN
  DECLARE v_others longtext;
  DROP TEMPORARY TABLE IF EXISTS _db_references; -- as above
  FOR d IN (
    SELECT r.parent_table, r.parent_column, r.parent_rows, IF(r.parent_name = '', r.parent_caption, NULL) AS dictionary,
           GROUP_CONCAT(DISTINCT QUOTE(k.named)) AS named,
           CONCAT('SELECT ',
                  IF(r.parent_name = '', 'IF(COUNT(*) = 0, 1, NULL)',
                     CONCAT('GROUP_CONCAT(IF(deleted = 0, NULL, `', r.parent_name, '`) SEPARATOR '', '')')),
                  ' INTO @_gone FROM `', r.parent_table, IF(r.parent_name = '', '`', '` FORCE INDEX (PRIMARY, GUID)'),
                  ' WHERE `', r.parent_column, '` IN (', GROUP_CONCAT(DISTINCT QUOTE(k.named)), ')',
                  IF(r.parent_rows = '', '', CONCAT(' AND ', r.parent_rows)),
                  IF(r.parent_table = 'TowrNg', '', ' LOCK IN SHARE MODE')) AS find
    FROM JSON_TABLE(p_named, '$[*]' COLUMNS (tbl varchar(64) COLLATE utf8mb4_polish_ci PATH '$[0]',
                                             col varchar(64) COLLATE utf8mb4_polish_ci PATH '$[1]',
                                             named varchar(255) COLLATE utf8mb4_polish_ci PATH '$[2]')) k
      JOIN _db_references r ON r.table_name = k.tbl AND r.column_name = k.col AND r.parent_caption <> ''
    WHERE k.named NOT IN ('', '0', 'ALL') AND k.named NOT LIKE '-%' -- none, or one that has no number yet
    GROUP BY r.parent_table, r.parent_column, r.parent_rows, IF(r.parent_name = '', k.named, '')
    ORDER BY r.parent_table <> 'kontrah', r.parent_table, r.parent_column) DO
    EXECUTE IMMEDIATE d.find;
    IF @_gone IS NOT NULL AND d.dictionary IS NOT NULL THEN
      -- Nobody deletes what others name: that was gone long before, and came along with a contractor's card or goods.
      SELECT CONCAT('SELECT IF(', GROUP_CONCAT('EXISTS (SELECT 1 FROM `', table_name, '` WHERE `', column_name, '` = ',
                                               d.named, ')' SEPARATOR ' OR '), ', NULL, 1) INTO @_gone')
        INTO v_others FROM _db_references
        WHERE (parent_table, parent_column, parent_rows) = (d.parent_table, d.parent_column, d.parent_rows)
          AND NOT from_zero;
      EXECUTE IMMEDIATE v_others;
    END IF;
    IF @_gone IS NOT NULL THEN
      CALL _Raise(IFNULL(
        CONCAT('Pozycję słownika „', d.dictionary, '” ktoś usunął, odkąd ją tu wybrano.\nWybierz inną.'),
        CONCAT('Pozycję „', @_gone, '” ktoś usunął albo scalił z inną, odkąd ją tu wybrano.\n',
               'Wybierz inną albo najpierw przywróć tamtą.')));
    END IF;
  END FOR;
END //

DELIMITER ;
