-- Revisions: what an object and its operations were before a change stays in pr_tob_arch.

DELIMITER //

-- The expression that makes JSON of a whole row.
CREATE OR REPLACE FUNCTION _Row_As_JSON(p_table varchar(64)) RETURNS text READS SQL DATA
  RETURN (SELECT CONCAT('JSON_OBJECT(',
                        GROUP_CONCAT(QUOTE(COLUMN_NAME), ', ', p_table, '.`', REPLACE(COLUMN_NAME, '`', '``'), '`'
                                     ORDER BY ORDINAL_POSITION), ')')
          FROM information_schema.COLUMNS WHERE TABLE_SCHEMA = DATABASE() AND TABLE_NAME = p_table) //

CREATE OR REPLACE PROCEDURE pr_Rewizje_TOBToArch(p_guid varchar(38))
BEGIN
  DECLARE v_insert text DEFAULT CONCAT(
    'INSERT INTO pr_tob_arch (arch_osobaGUID, GUID, ver, Case_GUID, tob, top) ',
    'SELECT @session.CurrOsobaGUID, GUID, ver, Case_GUID, ', _Row_As_JSON('pr_tob'), ', ',
    '(SELECT CONCAT("[", IFNULL(GROUP_CONCAT(', _Row_As_JSON('zmpo'), ' ORDER BY lp_int), ""), "]") ',
    'FROM zmpo WHERE TobGUID = pr_tob.GUID AND rodzaj = 73) FROM pr_tob WHERE GUID = ?');
  EXECUTE IMMEDIATE v_insert USING p_guid;
END //

-- No version is 1.0.
CREATE OR REPLACE FUNCTION pr_Rewizje_Next_Version(p_version varchar(20), p_step decimal(10,1)) RETURNS varchar(20)
DETERMINISTIC
BEGIN
  IF p_version NOT RLIKE '^([0-9]{1,8}([.,][0-9]+)?)?$' THEN
    CALL _Raise(CONCAT('Wersja "', p_version, '" nie jest liczbą, więc nie można jej zwiększyć.'));
  END IF;
  RETURN CAST(IF(p_version = '', '1', REPLACE(p_version, ',', '.')) AS decimal(10,1)) + p_step;
END //

DELIMITER ;
