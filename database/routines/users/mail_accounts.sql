-- The mailboxes that letters go out from. Their passwords are enciphered with the workstations' key, which no database
-- holds, and even so each is given only to a session whose person may send from it.

DELIMITER //

-- Workstations: call
CREATE OR REPLACE PROCEDURE user_account_tools(p_action varchar(100), p_account varchar(38))
BEGIN
  CALL _Drop_Lookalikes();
  DROP TEMPORARY TABLE IF EXISTS user_account, servers, grupy_osob;
  CASE p_action
  WHEN 'SELECT' THEN
    CALL _Mail_Accounts_Select(_Own_Person());
  WHEN 'PASSWORD' THEN
    CALL _Mail_Account_Password(_Own_Person(), p_account);
  ELSE
    CALL _Raise_Unknown_Action('user_account_tools', p_action);
  END CASE;
END //

-- NULL while nobody is logged on.
CREATE OR REPLACE FUNCTION _Own_Person() RETURNS char(38) DETERMINISTIC READS SQL DATA
BEGIN
  DECLARE v_session char(38) DEFAULT _Own_Session();
  RETURN (SELECT NULLIF(log_USER_GUID, '') FROM _db_logons WHERE GUID = v_session AND state IN (1, 2));
END //

CREATE OR REPLACE FUNCTION _May_Send_From(p_person char(38), p_account char(38)) RETURNS boolean READS SQL DATA
  RETURN p_person IS NOT NULL AND EXISTS (
    SELECT 1 FROM user_account
    WHERE GUID = p_account AND RecType = 10 AND `status` = 1
      AND CURRENT_DATE BETWEEN IFNULL(data_od, CURRENT_DATE) AND IFNULL(data_do, CURRENT_DATE)
      AND (osobaGUID IN ('ALL', p_person) OR osobaGUID IN (SELECT grupaGUID FROM grupy_osob
                                                           WHERE osobaGUID = p_person))) //

CREATE OR REPLACE PROCEDURE _Mail_Accounts_Select(p_person char(38))
  SELECT a.GUID, a.mail, a.login, s.serverName, s.serverPort, a.osobaGUID = 'ALL' AS Publiczny,
         TRIM(CONCAT(o.Imie1, ' ', o.Nazwisko)) AS Nazwisko, a.opis LIKE '%eFV%' AS eFV
  FROM user_account a JOIN servers s ON s.GUID = a.ServerGUID LEFT JOIN osoby o ON o.GUID = a.osobaGUID
  WHERE _May_Send_From(p_person, a.GUID)
  ORDER BY a.osobaGUID <> p_person, Publiczny, a.idn //

CREATE OR REPLACE PROCEDURE _Mail_Account_Password(p_person char(38), p_account varchar(38))
BEGIN
  IF NOT _May_Send_From(p_person, p_account) THEN
    CALL _Raise('Nie możesz wysyłać poczty z tego konta.');
  END IF;
  SELECT _For_Program(haslo) AS haslo FROM user_account WHERE GUID = p_account;
END //
