-- Reports of cash desks (group 6) and of own bank accounts (group 9). A report begins with its opening balance, a
-- document of the kind 22, 38 or 63; the one begun last is open, and only its documents change.

DELIMITER //

-- Documents of one desk are saved one after another.
CREATE OR REPLACE PROCEDURE _Cash_Lock(p_group int, p_desk int)
BEGIN
  DECLARE v_found int;
  CALL _Require_Transaction();
  IF p_group = 6 THEN
    SELECT COUNT(*) INTO v_found FROM kasy WHERE idn = p_desk FOR UPDATE;
  ELSE
    SELECT COUNT(*) INTO v_found FROM banki WHERE Idn = p_desk FOR UPDATE;
  END IF;
  IF v_found = 0 THEN
    CALL _Raise(IF(p_group = 6, 'Nie ma takiej kasy.', 'Nie ma takiego rachunku bankowego.'));
  END IF;
END //

-- The documents are read only by SELECT ... INTO: SET and IF with a query lock the rows they read, also under READ
-- COMMITTED, and who then waits for goods meets the one who changes these documents with goods locked.

CREATE OR REPLACE PROCEDURE _Cash_Open_Report(p_group int, p_desk int, OUT p_report varchar(64))
BEGIN
  DECLARE CONTINUE HANDLER FOR NOT FOUND SET p_report = NULL;
  SELECT nrraportu INTO p_report FROM v_kasa_bank
    WHERE grupaoper = p_group AND nrkasy = p_desk AND bilans ORDER BY idn DESC LIMIT 1;
END //

-- Before a document is written with this report, and away from the one it has; without a document before this report is
-- closed.
CREATE OR REPLACE PROCEDURE _Cash_Check(p_document varchar(38), p_group int, p_desk int, p_report varchar(64))
BEGIN
  DECLARE v_open varchar(64);
  DECLARE v_elsewhere int;
  CALL _Cash_Lock(p_group, p_desk);
  CALL _Cash_Open_Report(p_group, p_desk, v_open);
  SELECT COUNT(*) INTO v_elsewhere FROM opng WHERE GUID = p_document AND (nrkasy, nrraportu) <> (p_desk, v_open);
  IF NOT p_report <=> v_open OR v_elsewhere > 0 THEN
    CALL _Raise(CONCAT('Raport ', p_report, ' jest już zamknięty.\n',
                       IF(p_document = '', 'Otwarty jest teraz raport ', 'Dokument należy zapisać w otwartym raporcie '),
                       IFNULL(v_open, ''), '.'));
  END IF;
END //

-- Closes the open report and begins the next one with its closing balance. What somebody has entered for a later day in
-- the meantime goes along; what is of the same day has been counted with the report that ends.
CREATE OR REPLACE PROCEDURE _Cash_Next_Report(p_document varchar(38), p_group int, p_desk int, p_report varchar(64),
                                              p_day date)
BEGIN
  DECLARE v_open varchar(64);
  DECLARE v_balance decimal(18,4);
  DECLARE v_first, v_last date;
  DECLARE v_until date DEFAULT _Closed_Until(p_group);
  DECLARE v_may boolean DEFAULT _Holds_Right('opng|EditPoCzasie');
  DECLARE v_same, v_currency, v_kind int;
  DECLARE v_rate decimal(18,6) DEFAULT 1;
  DECLARE v_table varchar(64) DEFAULT '';
  DECLARE v_rate_day date DEFAULT p_day;
  CALL _Cash_Lock(p_group, p_desk);
  SELECT COUNT(*) INTO v_same FROM v_kasa_bank WHERE grupaoper = p_group AND nrkasy = p_desk AND nrraportu = p_report;
  IF p_report = '' OR v_same > 0 THEN
    CALL _Raise(CONCAT('Raport o numerze "', p_report, '" już istnieje. Podaj inny numer.'));
  END IF;
  CALL _Cash_Open_Report(p_group, p_desk, v_open);
  SELECT MIN(IF(bilans, datawystaw, NULL)), MAX(datawystaw) INTO v_first, v_last FROM v_kasa_bank
    WHERE grupaoper = p_group AND nrkasy = p_desk AND nrraportu = v_open;
  IF p_day <= v_until AND NOT v_may THEN
    CALL _Raise(CONCAT('Okres do ', v_until, ' jest zamknięty. Następny raport musi zacząć się później.'));
  END IF;
  IF p_day < v_last AND p_day <= v_first THEN
    CALL _Raise(CONCAT('Zamykany raport zaczyna się dnia ', v_first, '. Następny musi zacząć się później.'));
  END IF;
  IF p_day < v_last THEN
    FOR later IN (SELECT GUID FROM v_kasa_bank WHERE grupaoper = p_group AND nrkasy = p_desk AND nrraportu = v_open
                  AND datawystaw >= p_day ORDER BY GUID) DO
      UPDATE opng SET nrraportu = p_report WHERE GUID = later.GUID;
    END FOR;
  END IF;
  SELECT IFNULL(SUM(wplata - wyplata), 0) INTO v_balance FROM v_kasa_bank
    WHERE grupaoper = p_group AND nrkasy = p_desk AND nrraportu = v_open;
  IF p_group = 6 THEN
    SELECT waluta INTO v_currency FROM kasy WHERE idn = p_desk;
  ELSE
    SELECT Waluta INTO v_currency FROM banki WHERE Idn = p_desk;
  END IF;
  BEGIN
    DECLARE CONTINUE HANDLER FOR NOT FOUND BEGIN END; -- at home, or where no rate is known yet
    SELECT kurs, IFNULL(numer_tab_kurs, ''), data INTO v_rate, v_table, v_rate_day FROM kursy
      WHERE idnwaluty = NULLIF(v_currency, 0) AND idn_tab_kurs = 0 AND data < p_day AND kurs > 0
      ORDER BY data DESC LIMIT 1;
  END;
  SET v_kind = CASE WHEN p_group = 6 THEN 22 WHEN v_balance < 0 THEN 63 ELSE 38 END;
  INSERT INTO opng (GUID, rodzaj, grupaoper, nrkasy, nrraportu, datawystaw, datasprzed, datawplywu, datawaluty, Waluta,
                    Waluta_rozliczen, kurs, kurs_rozliczen, tabela_kursow, zaplacono, CKwota, CKwotaWal, CWN, TempWn, TempMa, opis, idnuser, CreatorGUID,
                    Create_At)
    VALUES (p_document, v_kind, p_group, p_desk, p_report, p_day, p_day, p_day, v_rate_day, v_currency, v_currency,
            v_rate, v_rate, v_table, IF(v_kind = 22, v_balance, ABS(v_balance)), ROUND(ABS(v_balance) * v_rate, 2),
            ABS(v_balance), v_kind = 63,
            IF(v_kind = 63, 0, v_balance), IF(v_kind = 63, -v_balance, 0), 'Stan początkowy',
            IFNULL(@session.CurrLogin, ''),
            IFNULL(@session.CurrOsobaGUID, ''), NOW());
END //

-- The open report is taken back: all but its opening balance belongs to the one before it again.
CREATE OR REPLACE PROCEDURE _Cash_Give_Back(p_opening varchar(38), p_group int, p_desk int, p_before varchar(64))
BEGIN
  FOR one IN (SELECT GUID FROM v_kasa_bank WHERE grupaoper = p_group AND nrkasy = p_desk AND GUID <> p_opening
                AND nrraportu = (SELECT nrraportu FROM opng WHERE GUID = p_opening) ORDER BY GUID) DO
    UPDATE opng SET nrraportu = p_before WHERE GUID = one.GUID;
  END FOR;
END //

-- p_document: the document's key; for NEXT.REPORT that of the new opening balance, for BACK that of the old one
-- p_day:      the day with which the next report begins
CREATE OR REPLACE PROCEDURE kelt_kasa_tools(p_action varchar(100), p_document varchar(38), p_group int, p_desk int,
                                            p_report varchar(64), p_day varchar(10))
BEGIN
  CASE p_action
  WHEN 'CHECK' THEN CALL _Cash_Check(p_document, p_group, p_desk, p_report);
  WHEN 'NEXT.REPORT' THEN CALL _Cash_Next_Report(p_document, p_group, p_desk, p_report, p_day);
  WHEN 'BACK' THEN CALL _Cash_Give_Back(p_document, p_group, p_desk, p_report);
  ELSE CALL _Raise_Unknown_Action('kelt_kasa_tools', p_action);
  END CASE;
END //

DELIMITER ;
