-- Logging on and the sessions of workstations. Logins and passwords arrive only as digests: the inner one is the MD5
-- of the login or password, the outer one mixes it with the salt of the database and the key of the session.

DELIMITER //

CREATE OR REPLACE FUNCTION _Input_Salt() RETURNS varchar(64) READS SQL DATA
  RETURN (SELECT `Value` FROM _db_globals WHERE `Key` = '_SLT_#') //

-- First call of every log-on, before anybody is known.
CREATE OR REPLACE PROCEDURE _system_select(p_action varchar(100), p2 varchar(255), p3 varchar(255))
BEGIN
  IF p_action <> 'INIT' THEN
    CALL _Raise_Unknown_Action('_system_select', p_action);
  END IF;
  SELECT _Input_Salt() AS Sys_INPUT_SALT_Hash, `Value` AS Sys_Owner, '2.15' AS Sys_Logon_Ver
  FROM _db_globals WHERE `Key` = 'Owner';
END //

-- Who works at this connection, as variables for all other routines. NULL means nobody.
CREATE OR REPLACE PROCEDURE _Session_Variables(p_session_guid varchar(38))
BEGIN
  SELECT MAX(GUID), MAX(NULLIF(log_USER_GUID, '')), MAX(NULLIF(log_USER_GUID, '')), MAX(NULLIF(ugrpGUID, '')),
         MAX(NULLIF(log_USER, '')), MAX(log_HOST_NAME), MAX(log_HOST), MAX(log_MACADDRESS),
         MAX(CONCAT_WS(' ', log_HOST_NAME, log_HOST, log_MACADDRESS))
    INTO @SYSTEM.Client.Session.GUID, @SYSTEM.Client.Session.log_USER_GUID, @session.CurrOsobaGUID,
         @session.CurrugrpGUID, @session.CurrLogin, @session.CurrMyCompNameStr, @session.CurrMyIPOnly,
         @session.CurrMACAddresses, @session.Registration.IP
    FROM _db_logons WHERE GUID = p_session_guid AND state IN (1, 2);
  CALL SetGlobals();
END //

-- Keeps a session alive and lets it follow its workstation to a new connection. Runs around every save, so it writes
-- no more than once in ten seconds. When the session has been ended, nobody is logged on here any more.
CREATE OR REPLACE PROCEDURE _Session_Ping(p_session_guid varchar(38))
BEGIN
  DECLARE v_connection bigint;
  DECLARE v_fresh boolean;
  SELECT MAX(Con_ID), MAX(last_used_at > NOW() - INTERVAL 10 SECOND) INTO v_connection, v_fresh
    FROM _db_logons WHERE GUID = p_session_guid AND state <> 9;
  IF v_connection IS NOT NULL THEN
    IF v_connection <> CONNECTION_ID() OR NOT IFNULL(v_fresh, FALSE) THEN
      UPDATE _db_logons SET Con_ID = CONNECTION_ID(), last_used_at = NOW() WHERE GUID = p_session_guid;
    END IF;
    IF @SYSTEM.Client.Session.GUID IS NULL OR @SYSTEM.Client.Session.GUID <> p_session_guid THEN
      CALL _Session_Variables(p_session_guid);
    END IF;
  ELSEIF @SYSTEM.Client.Session.GUID = p_session_guid THEN
    CALL _Session_Variables(NULL);
  END IF;
END //

-- Gives a session to the person who has just proved who he is.
CREATE OR REPLACE PROCEDURE _Session_Log_On(p_session_guid varchar(38), p_person_guid varchar(38))
BEGIN
  UPDATE _db_logons l
    JOIN _user_accounts a ON a.osobaGUID = p_person_guid
    JOIN osoby o ON o.GUID = a.osobaGUID
    SET l.state = 1, l.need_change_pswd = 0, l.logon_tries = 3, l.logon_at = IFNULL(l.logon_at, NOW()),
        l.last_used_at = NOW(), l.Con_ID = CONNECTION_ID(), l.log_USER = a.login, l.log_USER_GUID = o.GUID,
        l.ugrpGUID = o.uGrpGUID
    WHERE l.GUID = p_session_guid AND l.state <> 9;
  CALL _Session_Variables(p_session_guid);
END //

CREATE OR REPLACE PROCEDURE _sessions_APP(p_action varchar(100), p_session_guid varchar(38), p3 varchar(255),
                                          p4 varchar(255), p5 varchar(255), p6 varchar(255), p_values text)
BEGIN
  DECLARE v_guid char(38) DEFAULT _New_GUID();
  CASE p_action
  WHEN 'NEW' THEN
    -- A connection serves one session. Numbers of connections begin anew when the server starts: a session from before
    -- belongs to a workstation that will be back.
    UPDATE _db_logons SET state = 9, logoff_at = NOW()
      WHERE Con_ID = CONNECTION_ID() AND state <> 9
        AND last_used_at > NOW() - INTERVAL (SELECT VARIABLE_VALUE FROM information_schema.GLOBAL_STATUS
                                             WHERE VARIABLE_NAME = 'UPTIME') SECOND;
    INSERT INTO _db_logons (GUID, Con_ID, last_used_at, log_HOST, log_HOST_NAME, log_MACADDRESS, log_APPNAME,
                            log_APP_ID, log_APP_VER)
      VALUES (v_guid, CONNECTION_ID(), NOW(), LEFT(_Value_Of(p_values, 'log_HOST'), 64),
              LEFT(_Value_Of(p_values, 'log_HOST_NAME'), 100), LEFT(_Value_Of(p_values, 'log_MACADDRESS'), 64),
              LEFT(_Value_Of(p_values, 'log_APPNAME'), 255), LEFT(_Value_Of(p_values, 'log_APP_ID'), 255),
              LEFT(_Value_Of(p_values, 'log_APP_VER'), 32));
    SELECT v_guid AS GUID;
  WHEN 'Check.and.SET.Client.Session' THEN
    CALL _Session_Ping(p_session_guid);
  WHEN 'SET.VAR' THEN
    CALL _Session_Variables(p_session_guid);
  WHEN 'rec.Do_Info' THEN
    -- Whoever has just answered the question for login and password goes on in this session.
    IF @SYSTEM.Client.Session.Authorized IS NOT NULL THEN
      CALL _Session_Log_On(p_session_guid, @SYSTEM.Client.Session.Authorized);
      SET @SYSTEM.Client.Session.Authorized = NULL;
    END IF;
  ELSE
    CALL _Raise_Unknown_Action('_sessions_APP', p_action);
  END CASE;
END //

-- Looks an account up by its digests and counts failures: after three the account is locked for a quarter of an hour.
-- p_status is OK, ERR.Login, ERR.Empty.PSWD or ERR.RODO.Need.Change.PSWD; only ERR.Login leaves the person unknown.
CREATE OR REPLACE PROCEDURE _Account_Verify(p_prefix varchar(255), p_login varchar(64), p_password varchar(64),
                                            OUT p_person_guid varchar(38), OUT p_status varchar(64),
                                            OUT p_days_left int)
BEGIN
  DECLARE v_idn, v_valid_days int;
  DECLARE v_stored, v_once char(32);
  DECLARE v_date date;
  DECLARE v_must_change boolean;
  DECLARE CONTINUE HANDLER FOR NOT FOUND BEGIN END;

  SELECT `Value` INTO v_valid_days FROM _db_globals WHERE `Key` = 'LOGON.Password_Days';
  SELECT a.idn, a.osobaGUID, IF(a.haslo_md5 = '', MD5(''), a.haslo_md5), a.haslo_data, a.wymus_zmiane,
         IF(a.haslo_raz_do > NOW(), a.haslo_raz_md5, NULL)
    INTO v_idn, p_person_guid, v_stored, v_date, v_must_change, v_once
    FROM _user_accounts a JOIN osoby o ON o.GUID = a.osobaGUID
    WHERE BINARY MD5(CONCAT(p_prefix, MD5(a.login))) = BINARY p_login
      AND a.nieaktywne = 0 AND o.deleted = 0 AND o.nieaktywny = 0 AND IFNULL(a.blokada_do <= NOW(), TRUE);

  SET p_status = 'ERR.Login', p_days_left = NULL;
  IF v_idn IS NULL THEN
    SET p_person_guid = '';
  ELSEIF BINARY p_password IN (BINARY MD5(CONCAT(p_prefix, v_stored)), BINARY MD5(CONCAT(p_prefix, v_once))) THEN
    UPDATE _user_accounts SET proby = 0, blokada_do = NULL WHERE idn = v_idn AND (proby > 0 OR blokada_do IS NOT NULL);
    SET p_days_left = IF(v_valid_days > 0, DATEDIFF(v_date + INTERVAL v_valid_days DAY, CURRENT_DATE), NULL);
    SET p_status = CASE
      WHEN v_date IS NULL THEN 'ERR.Empty.PSWD'
      WHEN v_must_change OR p_days_left < 0 OR BINARY p_password <> BINARY MD5(CONCAT(p_prefix, v_stored))
        THEN 'ERR.RODO.Need.Change.PSWD'
      ELSE 'OK' END;
  ELSE
    UPDATE _user_accounts SET proby = proby + 1, blokada_do = IF(proby >= 3, NOW() + INTERVAL 15 MINUTE, NULL)
      WHERE idn = v_idn;
    SET p_person_guid = '';
  END IF;
END //

CREATE OR REPLACE PROCEDURE _authorization(p_action varchar(100), p_session_guid varchar(38), p_values text,
                                           p4 varchar(255), p5 varchar(255), p6 varchar(255), p7 varchar(255),
                                           p_options varchar(255))
BEGIN
  DECLARE v_prefix varchar(255) DEFAULT CONCAT(_Input_Salt(), IFNULL(p_session_guid, ''));
  DECLARE v_person varchar(38) DEFAULT '';
  DECLARE v_status varchar(64) DEFAULT 'ERR.Login';
  DECLARE v_days_left int;
  -- The session, when it is alive and the program is the one that opened it.
  DECLARE v_tries int DEFAULT (SELECT logon_tries FROM _db_logons WHERE GUID = p_session_guid AND state <> 9
    AND (p_action NOT LIKE 'LOG:%'
         OR BINARY MD5(CONCAT(v_prefix, log_APP_ID)) = BINARY _Value_Of(p_values, 'A.ID#')));

  CASE p_action
  WHEN 'LOG:#Login,#Pswd' THEN
    IF v_tries > 0 THEN
      CALL _Account_Verify(v_prefix, _Value_Of(p_values, 'U.L#'), _Value_Of(p_values, 'U.P#'),
                           v_person, v_status, v_days_left);
      IF v_status = 'ERR.Login' THEN
        SET v_tries = v_tries - 1;
      END IF;
      -- Whoever must change his password first is remembered, but not yet let in.
      UPDATE _db_logons SET logon_tries = v_tries, log_USER_GUID = v_person,
                            need_change_pswd = v_status NOT IN ('OK', 'ERR.Login')
        WHERE GUID = p_session_guid;
    END IF;
  WHEN 'LOG:#UserGUID' THEN
    SELECT log_USER_GUID, 'OK' INTO v_person, v_status FROM _db_logons
      WHERE GUID = p_session_guid AND need_change_pswd = 2 AND v_tries > 0
        AND BINARY MD5(CONCAT(v_prefix, MD5(log_USER_GUID))) = BINARY _Value_Of(p_values, 'U.G#');
  WHEN 'AUTH:#Login,#Pswd' THEN
    SET v_tries = 3;
    CALL _Account_Verify(_Input_Salt(), _Value_Of(p_values, 'U.L#'), _Value_Of(p_values, 'U.P#'),
                         v_person, v_status, v_days_left);
    SET @SYSTEM.Client.Session.Authorized = IF(v_status = 'OK', v_person, NULL);
  WHEN 'AUTH.SESSION:#Login,#Pswd' THEN
    IF v_tries IS NOT NULL THEN
      CALL _Account_Verify(v_prefix, _Value_Of(p_values, 'U.L#'), _Value_Of(p_values, 'U.P#'),
                           v_person, v_status, v_days_left);
    END IF;
  ELSE
    CALL _Raise_Unknown_Action('_authorization', p_action);
  END CASE;

  IF v_status = 'OK' AND p_action LIKE 'LOG:%' THEN
    CALL _Session_Log_On(p_session_guid, v_person);
  END IF;

  SELECT v_status = 'OK' AS Verify_OK, v_status AS Verify_Status,
         CASE v_status
           WHEN 'OK' THEN ''
           WHEN 'ERR.Empty.PSWD' THEN 'Konto nie ma jeszcze hasła. Nadaj je teraz.'
           WHEN 'ERR.RODO.Need.Change.PSWD' THEN 'Hasło trzeba zmienić. Nadaj nowe.'
           ELSE CONCAT('Nie zalogowano. Sprawdź login i hasło.\n',
                       'Po trzech nieudanych próbach konto jest zablokowane na 15 minut; ',
                       'wcześniej może je odblokować administrator.')
         END AS Msg,
         IFNULL(v_status = 'OK' AND v_days_left <= 7, FALSE) AS IS_Warning,
         IF(v_status = 'OK' AND v_days_left <= 7, CONCAT('Hasło straci ważność za dni: ', v_days_left, '.'), '')
           AS Msg_Warning,
         IFNULL(v_tries, 0) AS logon_tries, IFNULL(p_session_guid, '') AS GUID,
         IFNULL((SELECT login FROM _user_accounts WHERE osobaGUID = v_person), '') AS log_USER,
         v_person AS log_USER_GUID;
END //

CREATE OR REPLACE PROCEDURE _sys_db_logons_Tools(p_action varchar(100), p_session_guid varchar(38), p3 int,
                                                 p_options varchar(255), p5 varchar(255), p6 varchar(255),
                                                 p7 varchar(255), p8 varchar(255), p9 varchar(255), p10 varchar(255))
BEGIN
  CASE p_action
  WHEN 'CHECK.stability' THEN
    BEGIN
      DECLARE CONTINUE HANDLER FOR SQLEXCEPTION BEGIN END;
      CALL _Session_Ping(p_session_guid);
    END;
  WHEN 'INFO' THEN
    SELECT l.GUID, l.Con_ID, l.log_USER_GUID AS log_user_GUID, o.uGrpGUID AS UgrpGUID,
           LTRIM(CONCAT(o.Imie1, ' ', o.Nazwisko)) AS User_Name, o.Nazwisko, o.Imie1, o.Imie2, o.Imiona,
           o.stanowisko AS Stanowisko, o.user_type, o.administrator AS Administrator,
           o.nazwa_dzialu AS Nazwa_Dzialu, IFNULL(d.opis, '') AS Dzial
    FROM _db_logons l
      JOIN osoby o ON o.GUID = l.log_USER_GUID
      LEFT JOIN dzialy d ON d.idn = o.dzial
    WHERE l.GUID = p_session_guid AND l.state IN (1, 2);
  WHEN 'LOG OFF' THEN
    UPDATE _db_logons SET state = 9, logoff_at = NOW() WHERE GUID = p_session_guid AND state <> 9;
    -- Documents left open with changes wait for whoever opens them next.
    UPDATE _ng_e_rec SET ID_Session = '' WHERE ID_Session = p_session_guid AND p_session_guid <> '';
    CALL _Session_Variables(NULL);
  ELSE
    CALL _Raise_Unknown_Action('_sys_db_logons_Tools', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _sys_connection_Tool(p_action varchar(100), p_event varchar(50), p3 varchar(255),
                                                 p_options varchar(255), p5 varchar(255), p6 varchar(255),
                                                 p7 varchar(255), p8 varchar(255), p9 varchar(255))
BEGIN
  CASE p_action
  WHEN 'tool/Select active connections' THEN
    SELECT LEFT(CONCAT(o.Nazwisko, ' ', o.Imie1), 100) AS Zalogowany_na, COUNT(*) AS Ile_logowan_na,
           LEFT(GROUP_CONCAT(DISTINCT l.log_APPNAME ORDER BY l.log_APPNAME SEPARATOR ', '), 255) AS Aplikacje,
           LEFT(MAX(l.log_USER), 50) AS USER_CALL, MIN(l.logon_at) AS LAST_USED_AT,
           GROUP_CONCAT(CONCAT(l.log_HOST_NAME, ' ', l.log_HOST) ORDER BY l.logon_at SEPARATOR '\n') AS INFO_MEMO
    FROM _db_logons l
      JOIN osoby o ON o.GUID = l.log_USER_GUID
    WHERE l.state IN (1, 2) AND l.last_used_at > NOW() - INTERVAL 5 MINUTE
    GROUP BY o.GUID
    ORDER BY Zalogowany_na;
  WHEN 'tool/update _db_logons' THEN
    UPDATE _db_logons SET info = LEFT(p_event, 255), last_used_at = NOW()
      WHERE Con_ID = CONNECTION_ID() AND state <> 9;
  ELSE
    CALL _Raise_Unknown_Action('_sys_connection_Tool', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _user_accounts_sys_cfg(p_action varchar(100), p2 int, p_user varchar(255),
                                                   p_new varchar(255), p_old varchar(255), p6 varchar(255),
                                                   p7 varchar(255), p8 varchar(255), p_options varchar(255))
BEGIN
  DECLARE v_message text;
  DECLARE v_account int;
  DECLARE v_once varchar(32);
  CASE p_action
  WHEN 'Change.pswd.check' THEN
    -- Only the person who works at this connection, or whom the log-on has just sent here, can change his password.
    SELECT MAX(a.idn), MAX(CASE
        WHEN NOT (BINARY p_old = BINARY IF(a.haslo_md5 = '', MD5(''), a.haslo_md5)
                  OR IFNULL(a.haslo_raz_do > NOW() AND BINARY p_old = BINARY a.haslo_raz_md5, FALSE))
          THEN 'Dotychczasowe hasło jest niewłaściwe.'
        WHEN p_new IN (a.haslo_md5, MD5('')) THEN 'Nowe hasło musi się różnić od dotychczasowego.'
        WHEN p_new NOT REGEXP '^[0-9a-f]{32}$' THEN 'Nowe hasło jest niewłaściwe.' END)
      INTO v_account, v_message
      FROM _user_accounts a JOIN _db_logons l ON l.log_USER_GUID = a.osobaGUID
      WHERE a.osobaGUID = p_user AND a.nieaktywne = 0 AND IFNULL(a.blokada_do <= NOW(), TRUE)
        AND l.Con_ID = CONNECTION_ID() AND l.state <> 9 AND (l.state > 0 OR l.need_change_pswd > 0);
    IF v_account IS NULL THEN
      SET v_message = 'Hasło może zmienić tylko zalogowany użytkownik tego konta.';
    ELSEIF v_message LIKE 'Dotychczasowe%' THEN
      UPDATE _user_accounts SET proby = proby + 1, blokada_do = IF(proby >= 3, NOW() + INTERVAL 15 MINUTE, NULL)
        WHERE idn = v_account;
    ELSEIF v_message IS NULL THEN
      UPDATE _user_accounts a
        JOIN osoby o ON o.GUID = a.osobaGUID
        SET a.haslo_md5 = p_new, a.haslo_data = CURRENT_DATE, a.wymus_zmiane = 0, a.proby = 0,
            a.haslo_raz_md5 = '', a.haslo_raz_do = NULL, o.datas = p_new
        WHERE a.idn = v_account;
      UPDATE _db_logons SET need_change_pswd = 2
        WHERE Con_ID = CONNECTION_ID() AND log_USER_GUID = p_user AND state = 0 AND need_change_pswd = 1;
    END IF;
    SELECT v_message IS NULL AS isOK, IFNULL(v_message, '') AS Msg;
  WHEN 'accounts.2.0.sent.zapomnialem' THEN
    -- Mails a password that serves once. The answer is the same for logins that do not exist.
    SELECT a.idn INTO v_account
      FROM _user_accounts a
        JOIN kontakty k ON k.osobaGUID = a.osobaGUID AND k.typ_medium = 3 AND k.nieaktywny = 0
      WHERE a.login = p_user AND a.nieaktywne = 0 AND IFNULL(a.haslo_raz_do <= NOW(), TRUE)
      ORDER BY k.priorytet DESC, k.idn LIMIT 1;
    IF v_account IS NOT NULL THEN
      SET v_once = LOWER(HEX(RANDOM_BYTES(6)));
      UPDATE _user_accounts SET haslo_raz_md5 = MD5(v_once), haslo_raz_do = NOW() + INTERVAL 30 MINUTE
        WHERE idn = v_account;
      INSERT INTO com_mailer_queue (akcja, objTable, objGUID, osobaGUID, opis, tresc)
        SELECT 'SEND_PLACE', 'osoby', osobaGUID, osobaGUID, 'Jednorazowe hasło',
               CONCAT('Jednorazowe hasło do programu: ', v_once, '\nJest ważne 30 minut. Po zalogowaniu nadasz nowe.')
        FROM _user_accounts WHERE idn = v_account;
    END IF;
    SELECT 'SEND: OK' AS Actv_Status,
           CONCAT('Jeśli to konto istnieje, na jego adres e-mail wysłano jednorazowe hasło, ważne 30 minut.\n',
                  'Gdy wiadomość nie dotrze, nowe hasło nada administrator.') AS Actv_Status_Msg;
  ELSE
    CALL _Raise_Unknown_Action('_user_accounts_sys_cfg', p_action);
  END CASE;
END //

-- A digest by which a page of the company's web server knows the session without being told its key.
CREATE OR REPLACE FUNCTION Get_Var_Connection(p_name varchar(100), p2 varchar(255), p3 varchar(255), p4 varchar(255))
  RETURNS varchar(255) READS SQL DATA
BEGIN
  IF p_name <> 'Session.GUID.Posolony' THEN
    CALL _Raise_Unknown_Action('Get_Var_Connection', p_name);
  END IF;
  RETURN IFNULL((SELECT MD5(CONCAT(_Input_Salt(), GUID, MD5(created_at))) FROM _db_logons
                 WHERE GUID = @SYSTEM.Client.Session.GUID AND state IN (1, 2)), '');
END //

DELIMITER ;
