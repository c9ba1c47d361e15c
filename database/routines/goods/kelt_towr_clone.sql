-- A copy of a goods card, without its barcodes and stock. The options name what else is copied, with commas between.

DELIMITER //

CREATE OR REPLACE PROCEDURE kelt_towr_clone(p_action varchar(100), p_towr_guid varchar(38), p_options varchar(255))
  CASE p_action
  WHEN 'CLONE.TOWR' THEN CALL _Goods_Clone(p_towr_guid, p_options);
  ELSE CALL _Raise_Unknown_Action('kelt_towr_clone', p_action);
  END CASE //

-- Rows go through a table of their own shape, so that no column is forgotten, not even one that a company has added.
CREATE OR REPLACE PROCEDURE _Copy_Rows(p_table varchar(64), p_condition text, p_changes text)
BEGIN
  EXECUTE IMMEDIATE CONCAT('CREATE OR REPLACE TEMPORARY TABLE t_copied AS SELECT * FROM ', p_table, ' WHERE ',
                           p_condition);
  EXECUTE IMMEDIATE CONCAT('UPDATE t_copied SET ', p_changes);
  EXECUTE IMMEDIATE CONCAT('INSERT INTO ', p_table, ' SELECT * FROM t_copied');
  DROP TEMPORARY TABLE t_copied;
END //

-- The card alone, under that key and a symbol of its own. Nothing happens to one that the user may not see.
CREATE OR REPLACE PROCEDURE _Goods_Clone_Card(p_source varchar(38), p_copy varchar(38))
BEGIN
  DECLARE v_symbol varchar(100);
  DECLARE v_suffix int DEFAULT 2;
  CALL _Require_Transaction();
  -- Two who clone the same card take their symbols one after the other.
  SELECT MAX(LEFT(symbol, 94)) INTO v_symbol FROM TowrNg WHERE GUID = p_source AND _Sees_Group(ugrpGUID) FOR UPDATE;
  IF v_symbol IS NOT NULL THEN
    WHILE EXISTS (SELECT 1 FROM TowrNg WHERE symbol = CONCAT(v_symbol, '_', v_suffix) FOR UPDATE) DO
      SET v_suffix = v_suffix + 1;
    END WHILE;
    CALL _Copy_Rows('TowrNg', CONCAT('GUID = ', QUOTE(p_source)),
      CONCAT('idn = 0, GUID = ', QUOTE(p_copy), ', symbol = ', QUOTE(CONCAT(v_symbol, '_', v_suffix)),
             ', Kod_kreskowy = '''', kod_kreskowy1 = '''', Kod_kreskowy2 = '''', obcyGUID = '''', deleted = 0, ',
             'idnuser = (SELECT idnuser FROM osoby WHERE GUID = @session.CurrOsobaGUID), ',
             'data_zalozenia = CURRENT_DATE, `localtime` = NOW(6)'));
  END IF;
END //

CREATE OR REPLACE PROCEDURE _Goods_Clone(p_source varchar(38), p_options varchar(255))
BEGIN
  DECLARE v_copy char(38) DEFAULT _New_GUID();
  DECLARE v_from varchar(100) DEFAULT QUOTE(p_source);
  DECLARE v_to varchar(100) DEFAULT QUOTE(v_copy);
  CALL _Goods_Clone_Card(p_source, v_copy);
  IF NOT EXISTS (SELECT 1 FROM TowrNg WHERE GUID = v_copy) THEN
    SET v_copy = '';
  ELSE
    IF FIND_IN_SET('CENNIK', p_options) THEN
      CALL _Copy_Rows('cennik', CONCAT('idntowr = ', v_from),
                      CONCAT('idn = 0, guid = _New_GUID(), `localtime` = NOW(6), idntowr = ', v_to));
    END IF;
    IF FIND_IN_SET('TRANSL', p_options) THEN
      CALL _Copy_Rows('lang_translations', CONCAT('object_name = ''TowrNg'' AND object_key = ', v_from),
                      CONCAT('GUID = _New_GUID(), alocaltime = NOW(6), object_key = ', v_to));
    END IF;
    IF FIND_IN_SET('OFERTY', p_options) THEN
      CALL _Copy_Rows('oferty', CONCAT('idntowr = ', v_from),
                      CONCAT('idn = 0, GUID = _New_GUID(), symbol_edi = '''', alocaltime = NOW(6), idntowr = ', v_to));
    END IF;
    IF FIND_IN_SET('CECHY', p_options) THEN
      CALL _Copy_Rows('erp_cechy_links', CONCAT('objGUID = ', v_from),
                      CONCAT('idn = 0, alocaltime = NOW(6), objGUID = ', v_to));
    END IF;
    IF FIND_IN_SET('DOKUMENTY', p_options) THEN
      -- With those who may see them: without any, everybody might.
      CREATE OR REPLACE TEMPORARY TABLE t_attachments (PRIMARY KEY (GUID)) AS
        SELECT GUID, _New_GUID() AS copy FROM dokumenty WHERE Tabela = 'TowrNg' AND Klucz = p_source;
      CALL _Copy_Rows('dokumenty', 'GUID IN (SELECT GUID FROM t_attachments)',
                      CONCAT('idn = 0, GUID = (SELECT copy FROM t_attachments a WHERE a.GUID = t_copied.GUID), ',
                             'aLocalTime = NOW(6), Klucz = ', v_to));
      CALL _Copy_Rows('crm_usr_links', 'commisionGUID IN (SELECT GUID FROM t_attachments)',
                      'idn = 0, alocaltime = NOW(6),
                       commisionGUID = (SELECT copy FROM t_attachments a WHERE a.GUID = commisionGUID)');
      DROP TEMPORARY TABLE t_attachments;
    END IF;
  END IF;
  SELECT v_copy AS GUID;
END //

DELIMITER ;
