-- The status of a document or an order. The caller learns from the rows that the last statement has changed whether it
-- is another now.

DELIMITER //

CREATE OR REPLACE PROCEDURE kelt_set_status(p_action varchar(100), p_table varchar(20), p_guid varchar(38),
                                            p_status int,
                                            p5 varchar(255), p6 varchar(255), p7 varchar(255))
BEGIN
  CASE p_action
  WHEN 'SET' THEN
    CALL _Status_Set(p_table, p_guid, p_status);
  ELSE
    CALL _Raise_Unknown_Action('kelt_set_status', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Status_Set(p_table varchar(20), p_guid varchar(38), p_status int)
BEGIN
  IF @session.CurrOsobaGUID IS NULL THEN
    CALL _Raise('Status może zmienić tylko zalogowany użytkownik.');
  END IF;
  -- The name of the lock is that of TDocumentLock.
  IF IS_USED_LOCK(MD5(UPPER(CONCAT_WS('.', DATABASE(), p_table, p_guid)))) <> CONNECTION_ID() THEN
    CALL _Raise('Dokument ten jest już używany przez innego użytkownika systemu');
  END IF;
  CASE p_table
  WHEN 'opng' THEN
    UPDATE opng SET `status` = p_status WHERE GUID = p_guid AND deleted = 0 AND `status` <> p_status;
  WHEN 'zmng' THEN
    CALL crm_LockTree(); -- events may follow
    IF (SELECT (`status` = 4) <> (p_status = 4) FROM zmng WHERE GUID = p_guid FOR UPDATE) THEN -- cancelled
      CALL _Plan_Order_Called_Off(p_guid, p_status = 4);
    END IF;
    IF p_status = 4 THEN
      CALL _Plan_Share_Out(p_guid, FALSE);
    END IF;
    UPDATE zmng SET `status` = p_status WHERE GUID = p_guid AND `status` <> p_status;
  ELSE
    CALL _Raise(CONCAT('Tabela ', p_table, ' nie zawiera dokumentów.'));
  END CASE;
END //
