-- The sessions of workstations.

DELIMITER //

-- Workstations: call
CREATE OR REPLACE PROCEDURE _sessions_APP(p_action varchar(100), p_session_guid varchar(38), p3 varchar(255),
                                          p4 varchar(255), p5 varchar(255), p6 varchar(255), p_values text)
BEGIN
  CALL _Drop_Lookalikes();
  CASE p_action
  WHEN 'NEW' THEN
    CALL _Session_New(p_values);
  WHEN 'CHALLENGE' THEN
    CALL _Session_Challenge();
  WHEN 'RESUME' THEN
    CALL _Session_Resume(p_session_guid, p3);
  WHEN 'Check.and.SET.Client.Session' THEN
    CALL _Session_Ping(p_session_guid);
  WHEN 'SET.VAR' THEN
    CALL _Session_Variables(_Own_Session());
  WHEN 'rec.Do_Info' THEN
    CALL _Session_Take_Over(_Own_Session());
  ELSE
    CALL _Raise_Unknown_Action('_sessions_APP', p_action);
  END CASE;
END //

-- Workstations: call
CREATE OR REPLACE PROCEDURE _sys_db_logons_Tools(p_action varchar(100), p_session_guid varchar(38), p3 int,
                                                 p_options varchar(255), p5 varchar(255), p6 varchar(255),
                                                 p7 varchar(255), p8 varchar(255), p9 varchar(255), p10 varchar(255))
BEGIN
  CALL _Drop_Lookalikes();
  CASE p_action
  WHEN 'CHECK.stability' THEN
    BEGIN
      DECLARE CONTINUE HANDLER FOR SQLEXCEPTION BEGIN END;
      CALL _Session_Ping(p_session_guid);
    END;
  WHEN 'INFO' THEN
    CALL _Session_Info(_Own_Session());
  WHEN 'LOG OFF' THEN
    CALL _Session_Log_Off(_Own_Session());
  ELSE
    CALL _Raise_Unknown_Action('_sys_db_logons_Tools', p_action);
  END CASE;
END //

-- Workstations: call
CREATE OR REPLACE PROCEDURE _sys_connection_Tool(p_action varchar(100), p_event varchar(50), p3 varchar(255),
                                                 p_options varchar(255), p5 varchar(255), p6 varchar(255),
                                                 p7 varchar(255), p8 varchar(255), p9 varchar(255))
BEGIN
  DECLARE v_session char(38);
  CALL _Drop_Lookalikes();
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
    SET v_session = _Own_Session();
    UPDATE _db_logons SET info = LEFT(p_event, 255), last_used_at = NOW() WHERE GUID = v_session;
  ELSE
    CALL _Raise_Unknown_Action('_sys_connection_Tool', p_action);
  END CASE;
END //

-- A digest by which a page of the company's web server knows the session without being told its key.
-- Workstations: call
CREATE OR REPLACE FUNCTION Get_Var_Connection(p_name varchar(100), p2 varchar(255), p3 varchar(255), p4 varchar(255))
  RETURNS varchar(255) READS SQL DATA
BEGIN
  IF p_name <> 'Session.GUID.Posolony' THEN
    CALL _Raise_Unknown_Action('Get_Var_Connection', p_name);
  END IF;
  RETURN IFNULL((SELECT _For_Program(MD5(CONCAT(_Input_Salt(), GUID, ticket))) FROM _db_logons
                 WHERE GUID = _Own_Session() AND state IN (1, 2)), '');
END //

-- All workstations have one account of the server, so whoever has it sees the statements of the others, with their
-- values, and can run some of his own at their connections. Answers of the server he does not see. Therefore the ticket
-- of a session travels in an answer, once, and never in a statement or a variable; statements only prove that the
-- program knows it.
CREATE OR REPLACE FUNCTION _Session_Lock(p_ticket char(64), p_connection bigint) RETURNS char(64) DETERMINISTIC
  RETURN SHA2(CONCAT('lock ', p_ticket, p_connection), 256) //

-- The session that this connection was made with or has proved to be its own; the server may have ended it. The
-- connection holds a lock whose name nobody else can know: numbers of connections come back after a restart, locks
-- don't.
CREATE OR REPLACE FUNCTION _Proved_Session() RETURNS char(38) DETERMINISTIC READS SQL DATA
  RETURN (SELECT GUID FROM _db_logons
          WHERE Con_ID = CONNECTION_ID() AND IS_USED_LOCK(_Session_Lock(ticket, Con_ID)) = Con_ID LIMIT 1) //

-- The session of this connection, while it lasts.
CREATE OR REPLACE FUNCTION _Own_Session() RETURNS char(38) DETERMINISTIC READS SQL DATA
  RETURN (SELECT GUID FROM _db_logons WHERE GUID = _Proved_Session() AND state <> 9) //

-- What digests of this connection's logins and passwords are mixed with. NULL, which fits nothing, without a session.
CREATE OR REPLACE FUNCTION _Own_Salt() RETURNS varchar(128) READS SQL DATA
  RETURN (SELECT CONCAT(_Input_Salt(), ticket) FROM _db_logons WHERE GUID = _Proved_Session()) //

-- Stored printouts and analyses, which whoever has the workstations' account can write, ask at other people's
-- connections. A secret is therefore answered so that only the program which holds the session's ticket can read it.
CREATE OR REPLACE FUNCTION _For_Program(p_text text) RETURNS text READS SQL DATA
  RETURN HEX(AES_ENCRYPT(p_text, UNHEX(MD5(CONCAT('answer ', _Own_Salt()))))) //

-- Who keeps others from what a lock stands for; '' when nobody does.
-- Workstations: call
CREATE OR REPLACE FUNCTION Lock_Holder(p_lock varchar(64)) RETURNS varchar(128) READS SQL DATA
  RETURN IFNULL((SELECT TRIM(CONCAT(o.Imie1, ' ', o.Nazwisko)) FROM _db_logons l
                 JOIN osoby o ON o.GUID = l.log_USER_GUID
                 WHERE l.Con_ID = IS_USED_LOCK(p_lock) AND l.state <> 9 ORDER BY l.last_used_at DESC LIMIT 1), '') //

-- Who has locked the rows that a connection waits for: NULL when it does not wait, '' for somebody who is not logged
-- on.
-- Workstations: call
CREATE OR REPLACE FUNCTION Row_Lock_Holder(p_connection bigint) RETURNS varchar(128) READS SQL DATA
  RETURN (SELECT IFNULL(MAX(TRIM(CONCAT(o.Imie1, ' ', o.Nazwisko))), '')
          FROM information_schema.INNODB_TRX w
            JOIN information_schema.INNODB_LOCK_WAITS k ON k.requesting_trx_id = w.trx_id
            JOIN information_schema.INNODB_TRX h ON h.trx_id = k.blocking_trx_id
            LEFT JOIN _db_logons l ON l.Con_ID = h.trx_mysql_thread_id AND l.state IN (1, 2)
            LEFT JOIN osoby o ON o.GUID = l.log_USER_GUID
          WHERE w.trx_mysql_thread_id = p_connection GROUP BY w.trx_id LIMIT 1) //

-- A connection serves one session, which nobody is logged on to yet.
CREATE OR REPLACE PROCEDURE _Session_New(p_values text)
BEGIN
  DECLARE v_former char(38) DEFAULT _Proved_Session();
  DECLARE v_guid char(38) DEFAULT _New_GUID();
  DECLARE v_ticket char(64) DEFAULT HEX(RANDOM_BYTES(24));
  UPDATE _db_logons SET state = 9, logoff_at = IFNULL(logoff_at, NOW()), Con_ID = 0 WHERE GUID = v_former;
  SET @SYSTEM.Client.Session.Former = v_former;
  INSERT INTO _db_logons (GUID, ticket, Con_ID, last_used_at, log_HOST, log_HOST_NAME, log_MACADDRESS, log_APPNAME,
                          log_APP_ID, log_APP_VER)
    VALUES (v_guid, v_ticket, 0, NOW(),
            LEFT(_Value_Of(p_values, 'log_HOST'), 64), LEFT(_Value_Of(p_values, 'log_HOST_NAME'), 100),
            LEFT(_Value_Of(p_values, 'log_MACADDRESS'), 64), LEFT(_Value_Of(p_values, 'log_APPNAME'), 255),
            LEFT(_Value_Of(p_values, 'log_APP_ID'), 255), LEFT(_Value_Of(p_values, 'log_APP_VER'), 32));
  CALL _Session_Bind(v_guid);
  SELECT v_guid AS GUID, v_ticket AS Ticket;
END //

CREATE OR REPLACE PROCEDURE _Session_Bind(p_session_guid char(38))
BEGIN
  DECLARE v_locked int DEFAULT (SELECT GET_LOCK(_Session_Lock(ticket, CONNECTION_ID()), 0) FROM _db_logons
                                WHERE GUID = p_session_guid);
  UPDATE _db_logons SET Con_ID = CONNECTION_ID(), last_used_at = NOW() WHERE GUID = p_session_guid;
END //

-- A new connection is asked for a proof that a session is its own, and can give it for this question alone.
CREATE OR REPLACE PROCEDURE _Session_Challenge()
BEGIN
  SET @SYSTEM.Client.Session.Challenge = HEX(RANDOM_BYTES(24));
  SELECT CONCAT(CONNECTION_ID(), ' ', @SYSTEM.Client.Session.Challenge) AS Challenge;
END //

CREATE OR REPLACE PROCEDURE _Session_Resume(p_session_guid varchar(38), p_answer varchar(255))
BEGIN
  DECLARE v_challenge varchar(255) DEFAULT CONCAT(CONNECTION_ID(), ' ', @SYSTEM.Client.Session.Challenge);
  SET @SYSTEM.Client.Session.Challenge = NULL;
  IF EXISTS (SELECT 1 FROM _db_logons WHERE GUID = p_session_guid AND ticket <> ''
                                        AND BINARY SHA2(CONCAT(ticket, v_challenge), 256) = BINARY p_answer) THEN
    CALL _Session_Bind(p_session_guid);
  END IF;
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

-- Keeps a session alive. Runs around every save, so it writes no more than once in ten seconds. When the session has
-- been ended, nobody is logged on here any more.
CREATE OR REPLACE PROCEDURE _Session_Ping(p_session_guid varchar(38))
BEGIN
  IF p_session_guid = _Own_Session() THEN
    IF NOT EXISTS (SELECT 1 FROM _db_logons
                   WHERE GUID = p_session_guid AND last_used_at > NOW() - INTERVAL 10 SECOND) THEN
      UPDATE _db_logons SET last_used_at = NOW() WHERE GUID = p_session_guid;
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
        l.last_used_at = NOW(), l.log_USER = a.login, l.log_USER_GUID = o.GUID,
        l.ugrpGUID = o.uGrpGUID, l.authorizedGUID = '', l.changingGUID = ''
    WHERE l.GUID = p_session_guid AND l.state <> 9;
  -- Whoever had to log in anew has his documents still on the screen. They were his before: the variable can give
  -- nobody's else.
  UPDATE _ng_e_rec r JOIN _db_logons f ON f.GUID = r.ID_Session
    SET r.ID_Session = p_session_guid
    WHERE r.ID_Session = @SYSTEM.Client.Session.Former AND f.log_USER_GUID = p_person_guid AND f.state = 9;
  CALL _Session_Variables(p_session_guid);
END //

-- Whoever has just answered the question for login and password goes on in this session.
CREATE OR REPLACE PROCEDURE _Session_Take_Over(p_session_guid varchar(38))
BEGIN
  DECLARE v_person char(38) DEFAULT (SELECT authorizedGUID FROM _db_logons WHERE GUID = p_session_guid);
  IF v_person <> '' THEN
    CALL _Session_Log_On(p_session_guid, v_person);
  END IF;
END //

CREATE OR REPLACE PROCEDURE _Session_Info(p_session_guid varchar(38))
BEGIN
  SELECT l.GUID, l.Con_ID, l.log_USER_GUID AS log_user_GUID, o.uGrpGUID AS UgrpGUID,
         LTRIM(CONCAT(o.Imie1, ' ', o.Nazwisko)) AS User_Name, o.Nazwisko, o.Imie1, o.Imie2, o.Imiona,
         o.stanowisko AS Stanowisko, o.user_type, o.administrator AS Administrator,
         o.nazwa_dzialu AS Nazwa_Dzialu, IFNULL(d.opis, '') AS Dzial
  FROM _db_logons l
    JOIN osoby o ON o.GUID = l.log_USER_GUID
    LEFT JOIN dzialy d ON d.idn = o.dzial
  WHERE l.GUID = p_session_guid AND l.state IN (1, 2);
END //

CREATE OR REPLACE PROCEDURE _Session_Log_Off(p_session_guid varchar(38))
BEGIN
  UPDATE _db_logons SET state = 9, logoff_at = NOW() WHERE GUID = p_session_guid;
  -- Documents left open with changes wait for whoever opens them next.
  UPDATE _ng_e_rec SET ID_Session = '' WHERE ID_Session = p_session_guid;
  CALL _Session_Variables(NULL);
END //

DELIMITER ;
