-- Logging on. Logins and passwords arrive only as digests: the inner one is the MD5 of the login or password, the outer
-- one mixes it with the salt of the database, the ticket and the key of the session, so whoever sees it in the list of
-- statements can neither use it at another connection nor guess what it was made of.

DELIMITER //

-- First call of every log-on, before anybody is known.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _system_select(p_action varchar(100), p2 varchar(255), p3 varchar(255))
BEGIN
  CALL _Drop_Lookalikes();
  IF p_action <> 'INIT' THEN
    CALL _Raise_Unknown_Action('_system_select', p_action);
  END IF;
  SELECT _Input_Salt() AS Sys_INPUT_SALT_Hash, `Value` AS Sys_Owner, '2.15' AS Sys_Logon_Ver
  FROM _db_globals WHERE `Key` = 'Owner';
END //

-- Workstations: call
CREATE OR REPLACE PROCEDURE _authorization(p_action varchar(100), p_session_guid varchar(38), p_values text,
                                           p4 varchar(255), p5 varchar(255), p6 varchar(255), p7 varchar(255),
                                           p_options varchar(255))
BEGIN
  DECLARE v_session char(38);
  DECLARE v_prefix varchar(255);
  DECLARE v_person varchar(38) DEFAULT '';
  DECLARE v_status varchar(64) DEFAULT 'ERR.Login';
  DECLARE v_tries, v_days_left int;
  CALL _Drop_Lookalikes();
  CALL _Use_Server_Clock();
  SET v_session = _Own_Session(), v_prefix = CONCAT(_Own_Salt(), IFNULL(p_session_guid, ''));
  -- NULL unless the session is this connection's and the program is the one that opened it.
  SET v_tries = (SELECT logon_tries FROM _db_logons WHERE GUID = v_session AND GUID = p_session_guid
    AND (p_action NOT LIKE 'LOG:%'
         OR BINARY MD5(CONCAT(v_prefix, log_APP_ID)) = BINARY _Value_Of(p_values, 'A.ID#')));

  CASE p_action
  WHEN 'LOG:#Login,#Pswd' THEN
    CALL _Log_On_By_Password(v_session, v_prefix, p_values, v_tries, v_person, v_status, v_days_left);
  WHEN 'LOG:#UserGUID' THEN
    CALL _Log_On_After_Change(v_session, v_prefix, p_values, v_tries, v_person, v_status);
  WHEN 'AUTH:#Login,#Pswd' THEN
    CALL _Authorize_Take_Over(v_session, p_values, v_tries, v_person, v_status, v_days_left);
  WHEN 'AUTH.SESSION:#Login,#Pswd' THEN
    IF v_tries IS NOT NULL THEN
      CALL _Account_Verify(v_prefix, p_values, v_person, v_status, v_days_left);
    END IF;
  ELSE
    CALL _Raise_Unknown_Action('_authorization', p_action);
  END CASE;
  CALL _Authorization_Answer(p_session_guid, v_tries, v_person, v_status, v_days_left);
END //

CREATE OR REPLACE PROCEDURE _Log_On_By_Password(p_session char(38), p_prefix varchar(255), p_values text,
                                                INOUT p_tries int, INOUT p_person varchar(38),
                                                INOUT p_status varchar(64), OUT p_days_left int)
  IF p_tries > 0 THEN
    CALL _Account_Verify(p_prefix, p_values, p_person, p_status, p_days_left);
    SET p_tries = p_tries - (p_status = 'ERR.Login');
    IF p_status = 'OK' THEN
      CALL _Session_Log_On(p_session, p_person);
    ELSE
      -- Whoever must change his password first is remembered, but not yet let in.
      UPDATE _db_logons SET state = 0, logon_tries = p_tries, log_USER_GUID = p_person,
                            need_change_pswd = p_status <> 'ERR.Login'
        WHERE GUID = p_session;
    END IF;
  END IF //

CREATE OR REPLACE PROCEDURE _Log_On_After_Change(p_session char(38), p_prefix varchar(255), p_values text, p_tries int,
                                                 INOUT p_person varchar(38), INOUT p_status varchar(64))
BEGIN
  SELECT log_USER_GUID, 'OK' INTO p_person, p_status FROM _db_logons
    WHERE GUID = p_session AND need_change_pswd = 2 AND p_tries > 0
      AND BINARY MD5(CONCAT(p_prefix, MD5(log_USER_GUID))) = BINARY _Value_Of(p_values, 'U.G#');
  IF p_status = 'OK' THEN
    CALL _Session_Log_On(p_session, p_person);
  END IF;
END //

-- For the lock and the change of user. The session remembers who has proved himself; a variable anybody could set.
CREATE OR REPLACE PROCEDURE _Authorize_Take_Over(p_session char(38), p_values text, OUT p_tries int,
                                                 OUT p_person varchar(38), OUT p_status varchar(64),
                                                   OUT p_days_left int)
BEGIN
  SET p_tries = 3;
  CALL _Account_Verify(_Own_Salt(), p_values, p_person, p_status, p_days_left);
  UPDATE _db_logons SET authorizedGUID = IF(p_status = 'OK', p_person, ''),
                        changingGUID = IF(p_status = 'OK', '', p_person)
    WHERE GUID = p_session;
END //

CREATE OR REPLACE PROCEDURE _Authorization_Answer(p_session_guid varchar(38), p_tries int, p_person varchar(38),
                                                  p_status varchar(64), p_days_left int)
  SELECT p_status = 'OK' AS Verify_OK, p_status AS Verify_Status,
         CASE p_status
           WHEN 'OK' THEN ''
           WHEN 'ERR.Empty.PSWD' THEN 'Konto nie ma jeszcze hasła. Nadaj je teraz.'
           WHEN 'ERR.RODO.Need.Change.PSWD' THEN 'Hasło trzeba zmienić. Nadaj nowe.'
           ELSE CONCAT('Nie zalogowano. Sprawdź login i hasło.\n',
                       'Po trzech nieudanych próbach konto jest zablokowane na 15 minut; ',
                       'wcześniej może je odblokować administrator.')
         END AS Msg,
         IFNULL(p_status = 'OK' AND p_days_left <= 7, FALSE) AS IS_Warning,
         IF(p_status = 'OK' AND p_days_left <= 7, CONCAT('Hasło straci ważność za dni: ', p_days_left, '.'), '')
           AS Msg_Warning,
         IFNULL(p_tries, 0) AS logon_tries, IFNULL(p_session_guid, '') AS GUID,
         IFNULL((SELECT login FROM _user_accounts WHERE osobaGUID = p_person), '') AS log_USER,
         p_person AS log_USER_GUID //

CREATE OR REPLACE FUNCTION _Input_Salt() RETURNS varchar(64) READS SQL DATA
  RETURN (SELECT `Value` FROM _db_globals WHERE `Key` = '_SLT_#') //

-- Looks an account up by its digests and counts failures.
-- p_status is OK, ERR.Login, ERR.Empty.PSWD or ERR.RODO.Need.Change.PSWD; only ERR.Login leaves the person unknown.
CREATE OR REPLACE PROCEDURE _Account_Verify(p_prefix varchar(255), p_values text, OUT p_person_guid varchar(38),
                                            OUT p_status varchar(64), OUT p_days_left int)
BEGIN
  DECLARE v_login text DEFAULT _Value_Of(p_values, 'U.L#');
  DECLARE v_password text DEFAULT _Value_Of(p_values, 'U.P#');
  DECLARE v_idn, v_valid_days int;
  DECLARE v_stored, v_once char(32);
  DECLARE v_date date;
  DECLARE v_must_change, v_may_try boolean;
  DECLARE CONTINUE HANDLER FOR NOT FOUND BEGIN END;

  CALL _Refuse_Transaction();
  SELECT `Value` INTO v_valid_days FROM _db_globals WHERE `Key` = 'LOGON.Password_Days';
  SELECT a.idn, a.osobaGUID, IF(a.haslo_md5 = '', MD5(''), a.haslo_md5), a.haslo_data, a.wymus_zmiane,
         IF(a.haslo_raz_do > NOW(), a.haslo_raz_md5, NULL)
    INTO v_idn, p_person_guid, v_stored, v_date, v_must_change, v_once
    FROM _user_accounts a JOIN osoby o ON o.GUID = a.osobaGUID
    WHERE BINARY MD5(CONCAT(p_prefix, MD5(a.login))) = BINARY v_login
      AND a.nieaktywne = 0 AND o.deleted = 0 AND o.nieaktywny = 0 AND IFNULL(a.blokada_do <= NOW(), TRUE);

  SET p_status = 'ERR.Login', p_days_left = NULL;
  -- People who share an account and log on at the same moment would be taken for somebody who guesses.
  DO GET_LOCK(CONCAT('_user_accounts ', v_idn), 3);
  CALL _Account_Count_Try(v_idn, v_may_try);
  IF v_may_try AND BINARY v_password IN (BINARY MD5(CONCAT(p_prefix, v_stored)), BINARY MD5(CONCAT(p_prefix, v_once)))
    THEN
    CALL _Account_Forget_Tries(v_idn);
    SET p_days_left = IF(v_valid_days > 0, DATEDIFF(v_date + INTERVAL v_valid_days DAY, CURRENT_DATE), NULL);
    SET p_status = CASE
      WHEN v_date IS NULL THEN 'ERR.Empty.PSWD'
      WHEN v_must_change OR p_days_left < 0 OR BINARY v_password <> BINARY MD5(CONCAT(p_prefix, v_stored))
        THEN 'ERR.RODO.Need.Change.PSWD'
      ELSE 'OK' END;
  ELSE
    SET p_person_guid = '';
  END IF;
  DO RELEASE_LOCK(CONCAT('_user_accounts ', v_idn));
END //

-- After three wrong passwords the account is locked for a quarter of an hour; then the count begins anew.
-- A try is counted before it is judged: a workstation can make the count fail, and must learn nothing by that.
CREATE OR REPLACE PROCEDURE _Account_Count_Try(p_account int, OUT p_may_try boolean)
BEGIN
  UPDATE _user_accounts SET proby = IF(blokada_do IS NULL, proby, 0) + 1,
                            blokada_do = IF(proby >= 3, NOW() + INTERVAL 15 MINUTE, NULL)
    WHERE idn = p_account AND IFNULL(blokada_do <= NOW(), TRUE);
  SET p_may_try = ROW_COUNT() = 1;
END //

CREATE OR REPLACE PROCEDURE _Account_Forget_Tries(p_account int)
  UPDATE _user_accounts SET proby = 0, blokada_do = NULL WHERE idn = p_account //

-- A connection may set its own time, and so outlive any lock or revive a one-time password.
CREATE OR REPLACE PROCEDURE _Use_Server_Clock()
  SET timestamp = DEFAULT, time_zone = DEFAULT //

-- Whoever could roll back the count of his failures could guess for ever.
CREATE OR REPLACE PROCEDURE _Refuse_Transaction()
  IF @@in_transaction OR NOT @@autocommit THEN
    CALL _Raise('Hasła nie można sprawdzać w trakcie zapisu.');
  END IF //

DELIMITER ;
