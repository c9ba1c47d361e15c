-- Letters that wait for a workstation to send them. They stand among the users' routines because some hold passwords.

DELIMITER //

-- Queues the printouts that have been stored with a record to be mailed. The extra text may name the addressees.
-- Workstations: call
CREATE OR REPLACE PROCEDURE com_mailer(p_action varchar(100), p_guid varchar(38), p_text longtext, p4 varchar(255),
                                       p_extra text, p6 varchar(255))
BEGIN
  CALL _Drop_Lookalikes();
  CASE p_action
  WHEN 'SEND_OPER' THEN
    CALL _Mail_Queue_Add(p_action, 'opng', p_guid, (SELECT KontrGUID FROM opng WHERE GUID = p_guid),
                         _Mail_Subject_Of(p_guid), p_text, p_extra);
  WHEN 'SEND_ZMNG' THEN
    CALL _Mail_Queue_Add(p_action, 'zmng', p_guid, (SELECT kontrGUID FROM zmng WHERE GUID = p_guid),
                         _Mail_Subject_Of(p_guid), p_text, p_extra);
  WHEN 'SEND_WYDRUK' THEN
    CALL _Mail_Queue_Add(p_action, 'kontrah', p_guid, p_guid, _Mail_Subject_Of(p_guid), p_text, p_extra);
  WHEN 'SEND_PLACE' THEN
    CALL _Raise('Program nie prowadzi list płac, więc nie wie, komu wysłać ten odcinek.');
  WHEN 'SENT_STATUS' THEN -- of the document whose letter has just been queued, once that has gone
    UPDATE com_mailer_queue SET status_po = p4 WHERE objGUID = p_guid AND osobaGUID = _Own_Person()
      ORDER BY idn DESC LIMIT 1;
    CALL _Mail_Queue_Mark_Sent(p_guid);
  WHEN 'SEND_ALERT' THEN -- of an event to a person, with this subject
    CALL _Mail_Queue_Add_Alert(p_guid, p_extra, p4, p_text);
  ELSE
    CALL _Raise_Unknown_Action('com_mailer', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Mail_Queue_Add(p_action varchar(100), p_table varchar(64), p_guid varchar(38),
                                            p_contractor varchar(38), p_subject text, p_text longtext, p_extra text)
BEGIN
  DECLARE v_to text DEFAULT IF(p_extra LIKE '%@%', p_extra, _Mail_Address_Of(p_contractor, EXISTS (
    SELECT 1 FROM opng WHERE GUID = p_guid AND grupaoper <> 2)));
  CALL _Require_Transaction();
  IF _Own_Person() IS NULL THEN
    CALL _Raise('Pocztę może zlecić tylko osoba zalogowana.');
  ELSEIF NOT _Company_Sends_Mail() THEN
    CALL _Raise('Nie odnaleziony nadawca poczty\nProsimy sprawdzić konfigurację programu');
  ELSEIF v_to IS NULL THEN
    CALL _Raise('Kontrahent nie ma w kontaktach adresu e-mail.');
  END IF;
  INSERT INTO com_mailer_queue (akcja, objTable, objGUID, adres, opis, tresc, osobaGUID)
    VALUES (p_action, p_table, p_guid, v_to, p_subject, p_text, _Own_Person());
  INSERT INTO com_mailer_files (idn_mail, dokumentGUID)
    SELECT LAST_INSERT_ID(), GUID FROM dokumenty WHERE Tabela = p_table AND Klucz = p_guid AND doc_status = -10
    FOR UPDATE;
  IF ROW_COUNT() = 0 THEN
    CALL _Raise('Żaden wydruk nie czeka na wysłanie.');
  END IF;
  UPDATE dokumenty SET doc_status = -1 WHERE Tabela = p_table AND Klucz = p_guid AND doc_status = -10;
END //

CREATE OR REPLACE PROCEDURE _Mail_Queue_Mark_Sent(p_guid varchar(38))
BEGIN
  UPDATE com_mailer_queue q JOIN opng n ON n.GUID = q.objGUID AND n.`status` = 0 AND n.deleted = 0
    SET n.`status` = q.status_po
    WHERE q.objGUID = p_guid AND q.objTable = 'opng' AND q.`status` = 2 AND q.status_po <> 0;
  UPDATE com_mailer_queue q JOIN zmng n ON n.GUID = q.objGUID AND n.`status` = 0 AND n.deleted = 0
    SET n.`status` = q.status_po
    WHERE q.objGUID = p_guid AND q.objTable = 'zmng' AND q.`status` = 2 AND q.status_po <> 0;
END //

-- Whoever comes second waits for the link's lock and finds the letter of the first. One that has failed is tried again
-- after an hour; who wants to be reminded is told of it.
CREATE OR REPLACE PROCEDURE _Mail_Queue_Add_Alert(p_event char(38), p_person char(38), p_subject text, p_text longtext)
BEGIN
  DECLARE v_link int;
  CALL _Require_Transaction();
  IF _Own_Person() IS NOT NULL AND _Company_Sends_Mail() THEN
    SELECT MAX(idn) INTO v_link FROM crm_usr_links WHERE commisionGUID = p_event AND osoba = p_person FOR UPDATE;
    INSERT INTO com_mailer_queue (akcja, objTable, objGUID, adres, opis, tresc, osobaGUID)
      SELECT DISTINCT 'SEND_ALERT', 'crm_usr_links', commisionGUID, email, p_subject, p_text, osoba
      FROM v_crm_mail_alerts
      WHERE commisionGUID = p_event AND osoba = p_person AND email <> '' AND NOT EXISTS (
        SELECT 1 FROM com_mailer_queue q
        WHERE q.objGUID = p_event AND q.osobaGUID = p_person AND q.akcja = 'SEND_ALERT'
          AND (q.`status` IN (0, 1) OR q.`status` = 9 AND q.created_at > NOW() - INTERVAL 1 HOUR));
  END IF;
END //

CREATE OR REPLACE FUNCTION _Company_Sends_Mail() RETURNS boolean READS SQL DATA
  RETURN EXISTS (SELECT 1 FROM user_account WHERE osobaGUID = 'ALL' AND _May_Send_From('ALL', GUID)) //

-- A workstation takes a letter, reads it and its files, and tells what has become of it.
-- Workstations: call
CREATE OR REPLACE PROCEDURE com_mailer_queue_tools(p_action varchar(100), p_idn bigint, p_failure text)
BEGIN
  DECLARE v_session char(38);
  CALL _Drop_Lookalikes();
  SET v_session = _Own_Session();
  CASE p_action
  WHEN 'TAKE' THEN
    CALL _Mail_Queue_Take(v_session, _Own_Person());
  WHEN 'LETTER' THEN
    SELECT akcja, adres, opis, tresc, objTable IN ('osoby', 'crm_usr_links') AS poufny FROM com_mailer_queue
      WHERE idn = p_idn AND `status` = 1 AND sessionGUID = v_session;
  WHEN 'FILES' THEN
    SELECT d.Nazwa, d.dokument
      FROM com_mailer_queue q JOIN com_mailer_files f ON f.idn_mail = q.idn
        LEFT JOIN dokumenty d ON d.GUID = f.dokumentGUID
      WHERE q.idn = p_idn AND q.`status` = 1 AND q.sessionGUID = v_session ORDER BY d.idn;
  WHEN 'DONE' THEN
    CALL _Mail_Queue_Done(v_session, p_idn, p_failure, TRUE);
  WHEN 'UNCONFIRMED' THEN -- it may have gone
    CALL _Mail_Queue_Done(v_session, p_idn, p_failure, FALSE);
  ELSE
    CALL _Raise_Unknown_Action('com_mailer_queue_tools', p_action);
  END CASE;
END //

-- A reminder counts as sent only now, or when it may have gone: its person is told, and no second one follows.
CREATE OR REPLACE PROCEDURE _Mail_Queue_Done(p_session char(38), p_idn bigint, p_failure text, p_may_repeat boolean)
BEGIN
  UPDATE com_mailer_queue
    SET `status` = IF(p_failure = '', 2, IF(p_may_repeat AND proby < 3, 0, 9)), blad = p_failure,
        sent_at = IF(p_failure = '', NOW(), NULL), tresc = IF(objTable = 'osoby' AND `status` <> 0, NULL, tresc)
    WHERE idn = p_idn AND `status` = 1 AND sessionGUID = p_session;
  UPDATE com_mailer_queue q JOIN crm_usr_links l ON l.commisionGUID = q.objGUID AND l.osoba = q.osobaGUID
    SET l.Alert = 3
    WHERE q.idn = p_idn AND q.akcja = 'SEND_ALERT' AND (q.`status` = 2 OR q.`status` = 9 AND NOT p_may_repeat)
      AND l.Alert = 2 AND l.AlertAt <= q.created_at;
  CALL _Mail_Queue_Mark_Sent((SELECT objGUID FROM com_mailer_queue WHERE idn = p_idn));
END //

-- A letter whose workstation never answered may have gone, so nobody sends it again.
CREATE OR REPLACE PROCEDURE _Mail_Queue_Give_Up()
BEGIN
  UPDATE com_mailer_queue q JOIN crm_usr_links l ON l.commisionGUID = q.objGUID AND l.osoba = q.osobaGUID
    SET l.Alert = 3
    WHERE q.`status` = 1 AND q.taken_at < NOW() - INTERVAL 1 HOUR AND q.akcja = 'SEND_ALERT'
      AND l.Alert = 2 AND l.AlertAt <= q.created_at;
  UPDATE com_mailer_queue
    SET blad = IF(`status` = 1, 'Stanowisko przerwało pracę w trakcie wysyłania; nie wiadomo, czy wiadomość doszła.',
                  'Hasło straciło ważność, zanim je wysłano.'),
        tresc = IF(objTable = 'osoby', NULL, tresc), `status` = 9
    WHERE `status` = 1 AND taken_at < NOW() - INTERVAL 1 HOUR
       OR `status` = 0 AND objTable = 'osoby' AND created_at < NOW() - INTERVAL 30 MINUTE;
END //

-- Answers the letter's number, or 0, and those of the person's own letters that have failed since he last asked.
CREATE OR REPLACE PROCEDURE _Mail_Queue_Take(p_session char(38), p_person char(38))
BEGIN
  DECLARE v_is_administrator boolean DEFAULT EXISTS (SELECT 1 FROM osoby WHERE GUID = p_person AND administrator = 1);
  DECLARE v_letter bigint;
  DECLARE v_failed text;
  IF p_person IS NOT NULL AND EXISTS (SELECT 1 FROM com_mailer_queue WHERE `status` IN (0, 1)) THEN
    CALL _Mail_Queue_Give_Up();
    SET v_letter = (SELECT MIN(idn) FROM com_mailer_queue
                    WHERE `status` = 0 AND IFNULL(taken_at < NOW() - INTERVAL 5 MINUTE, TRUE)
                      AND (objTable <> 'osoby' OR v_is_administrator) AND _Company_Sends_Mail());
    UPDATE com_mailer_queue SET `status` = 1, sessionGUID = p_session, taken_at = NOW(), proby = proby + 1
      WHERE idn = v_letter AND `status` = 0;
    SET v_letter = IF(ROW_COUNT() = 1, v_letter, NULL);
  END IF;
  SET v_failed = (SELECT GROUP_CONCAT(opis, ', do ', adres, ': ', blad ORDER BY idn SEPARATOR '\n\n')
                  FROM com_mailer_queue WHERE `status` = 9 AND told = 0 AND osobaGUID = p_person
                    AND objTable <> 'osoby');
  IF v_failed IS NOT NULL THEN
    UPDATE com_mailer_queue SET told = 1 WHERE `status` = 9 AND told = 0 AND osobaGUID = p_person;
  END IF;
  SELECT IFNULL(v_letter, 0) AS idn, v_failed AS niewyslane;
END //
