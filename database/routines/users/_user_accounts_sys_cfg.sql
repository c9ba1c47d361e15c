-- Changed and forgotten passwords.

DELIMITER //

-- Workstations: call
CREATE OR REPLACE PROCEDURE _user_accounts_sys_cfg(p_action varchar(100), p2 int, p_user varchar(255),
                                                   p_new varchar(255), p_old varchar(255), p6 varchar(255),
                                                   p7 varchar(255), p8 varchar(255), p_options varchar(255))
BEGIN
  CALL _Drop_Lookalikes();
  CALL _Use_Server_Clock();
  CASE p_action
  WHEN 'Change.pswd.check' THEN
    CALL _Password_Change(_Own_Session(), p_user, p_new, p_old);
  WHEN 'accounts.2.0.sent.zapomnialem' THEN
    CALL _Password_Mail_Once(p_user);
  ELSE
    CALL _Raise_Unknown_Action('_user_accounts_sys_cfg', p_action);
  END CASE;
END //

-- Only the person who works at this connection, or whom the log-on or the change of user has just sent here, can change
-- his password. The digest of the old one arrives mixed as at a log-on, that of the new one enciphered.
CREATE OR REPLACE PROCEDURE _Password_Change(p_session char(38), p_user varchar(255), p_new varchar(255),
                                             p_old varchar(255))
BEGIN
  DECLARE v_message text;
  DECLARE v_account int;
  DECLARE v_may_try boolean;
  DECLARE v_salt varchar(128) DEFAULT _Own_Salt();
  DECLARE v_new varchar(255) DEFAULT IFNULL(CONVERT(AES_DECRYPT(UNHEX(p_new), UNHEX(MD5(v_salt))) USING utf8mb4), '');
  CALL _Refuse_Transaction();
  SELECT MAX(a.idn), MAX(CASE
      WHEN NOT (IFNULL(BINARY p_old = BINARY MD5(CONCAT(v_salt, IF(a.haslo_md5 = '', MD5(''), a.haslo_md5))), FALSE)
                OR IFNULL(a.haslo_raz_do > NOW() AND BINARY p_old = BINARY MD5(CONCAT(v_salt, a.haslo_raz_md5)), FALSE))
        THEN 'Dotychczasowe hasło jest niewłaściwe.'
      WHEN v_new IN (a.haslo_md5, MD5('')) THEN 'Nowe hasło musi się różnić od dotychczasowego.'
      WHEN v_new NOT REGEXP '^[0-9a-f]{32}$' THEN 'Nowe hasło jest niewłaściwe.' END)
    INTO v_account, v_message
    FROM _user_accounts a JOIN _db_logons l ON l.GUID = p_session
    WHERE a.osobaGUID = p_user AND a.nieaktywne = 0 AND IFNULL(a.blokada_do <= NOW(), TRUE)
      AND (l.changingGUID = a.osobaGUID
           OR l.log_USER_GUID = a.osobaGUID AND (l.state > 0 OR l.need_change_pswd > 0));
  CALL _Account_Count_Try(v_account, v_may_try);
  IF NOT v_may_try THEN
    SET v_message = 'Hasło może zmienić tylko zalogowany użytkownik tego konta.';
  ELSEIF v_message LIKE 'Nowe%' THEN
    CALL _Account_Forget_Tries(v_account);
  ELSEIF v_message IS NULL THEN
    UPDATE _user_accounts SET haslo_md5 = v_new, haslo_data = CURRENT_DATE, wymus_zmiane = 0, proby = 0,
                              blokada_do = NULL, haslo_raz_md5 = '', haslo_raz_do = NULL
      WHERE idn = v_account;
    UPDATE _db_logons SET need_change_pswd = 2
      WHERE GUID = p_session AND log_USER_GUID = p_user AND state = 0 AND need_change_pswd = 1;
    UPDATE _db_logons SET changingGUID = '' WHERE GUID = p_session;
  END IF;
  SELECT v_message IS NULL AS isOK, IFNULL(v_message, '') AS Msg;
END //

-- Mails a password that serves once. The answer is the same for logins that do not exist.
CREATE OR REPLACE PROCEDURE _Password_Mail_Once(p_login varchar(255))
BEGIN
  DECLARE v_once varchar(32);
  DECLARE v_account int DEFAULT (SELECT idn FROM _user_accounts WHERE login = p_login AND mail <> '' AND nieaktywne = 0
                                   AND IFNULL(haslo_raz_do <= NOW(), TRUE));
  IF v_account IS NOT NULL THEN
    SET v_once = LOWER(HEX(RANDOM_BYTES(6)));
    UPDATE _user_accounts SET haslo_raz_md5 = MD5(v_once), haslo_raz_do = NOW() + INTERVAL 30 MINUTE
      WHERE idn = v_account;
    INSERT INTO com_mailer_queue (akcja, objTable, objGUID, osobaGUID, adres, opis, tresc)
      SELECT 'SEND_PLACE', 'osoby', osobaGUID, osobaGUID, mail, 'Jednorazowe hasło',
             CONCAT('Jednorazowe hasło do programu: ', v_once, '\nJest ważne 30 minut. Po zalogowaniu nadasz nowe.')
      FROM _user_accounts WHERE idn = v_account;
  END IF;
  SELECT 'SEND: OK' AS Actv_Status,
         CONCAT('Jeśli to konto istnieje, na jego adres e-mail wysłano jednorazowe hasło, ważne 30 minut.\n',
                'Gdy wiadomość nie dotrze, nowe hasło nada administrator.') AS Actv_Status_Msg;
END //

DELIMITER ;
