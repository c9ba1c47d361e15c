-- The life of a document in the edit buffer. While somebody edits it, its header lies in opng_e, its positions in
-- oppo_e and so on, under the document's own key. _ng_e_rec says who that is, and _ng_e_msg keeps what he has to be
-- told.

DELIMITER //

-- The columns of a table, each put into the pattern in place of its "%". What a company has added of its own to a table
-- that is edited here is no part of the work. Asked once in a session: the server takes more than a millisecond.
CREATE OR REPLACE FUNCTION _Columns_Of(p_table varchar(64), p_except text, p_pattern varchar(255)) RETURNS longtext
  READS SQL DATA
BEGIN
  DECLARE v_path varchar(50) DEFAULT CONCAT('$.', MD5(CONCAT_WS('|', DATABASE(), p_table, p_except, p_pattern)));
  DECLARE v_columns longtext DEFAULT JSON_VALUE(@buffer.columns, v_path);
  DECLARE v_editor varchar(64) DEFAULT IF(p_table LIKE '%\_e', p_table, CONCAT(p_table, '_e'));
  DECLARE v_edited longtext;
  IF v_columns IS NULL THEN
    SELECT GROUP_CONCAT(COLUMN_NAME) INTO v_edited FROM information_schema.COLUMNS
      WHERE TABLE_SCHEMA = DATABASE() AND TABLE_NAME = v_editor;
    SELECT GROUP_CONCAT(REPLACE(p_pattern, '%', CONCAT('`', COLUMN_NAME, '`'))
                        ORDER BY ORDINAL_POSITION SEPARATOR ', ') INTO v_columns
      FROM information_schema.COLUMNS
      WHERE TABLE_SCHEMA = DATABASE() AND TABLE_NAME = p_table AND NOT FIND_IN_SET(COLUMN_NAME, p_except)
        AND FIND_IN_SET(COLUMN_NAME, v_edited);
    SET @buffer.columns = JSON_SET(IFNULL(@buffer.columns, '{}'), v_path, v_columns);
  END IF;
  RETURN v_columns;
END //

-- What changes in a stored document while nobody edits it: it is shown, and never written back.
CREATE OR REPLACE FUNCTION _Kept_By_Server(p_table varchar(64)) RETURNS text DETERMINISTIC NO SQL
  RETURN IF(p_table = 'opng',
            'idn,LockFlag,ewidenc,netto_bez_zaliczki,rozliczone,CRozliczone,CRozliczoneWal,nierozliczony,datarozliczenia,status,status_obieg,'
            'paragon_printed,zaksiegowana,datadekretacji,LpKpr,statusKSeF,numerKSeF,statusEDI,status_przelewu,wyslano_przelew,Is_RO,'
            'remotetime,deleted,wyjazdGUID,sr_opoznienie,localtime',
            'idn,wartmag,cenamag,ilosczreal,wydano,wydanie_rezerwacja,usedbylififo,wartpozost,iloscpozost,zrealizowana,zwrocono,exported,'
            'idnWZ,tag,localtime') //

-- The name that TDocumentLock has for a document's lock, too.
CREATE OR REPLACE FUNCTION _Document_Lock(p_guid varchar(38)) RETURNS char(32) READS SQL DATA
  RETURN MD5(UPPER(CONCAT_WS('.', DATABASE(), 'opng', p_guid))) //

-- A digest of all that an editor may have changed in the stored document; '' without one. Answers in @buffer.state.
CREATE OR REPLACE PROCEDURE _Document_State(p_guid varchar(38))
BEGIN
  DECLARE v_statement longtext;
  DECLARE v_found boolean;
  SET @buffer.state = '';
  SELECT EXISTS (SELECT 1 FROM opng WHERE GUID = p_guid) INTO v_found;
  IF v_found THEN
    SET v_statement = CONCAT(
      'SELECT CONCAT(MD5(CONCAT_WS(''|'', ', _Columns_Of('opng', _Kept_By_Server('opng'), 'IFNULL(%, '''')'),
      ')), deleted, ',
      '(SELECT IFNULL(SUM(CRC32(CONCAT_WS(''|'', ', _Columns_Of('oppo', _Kept_By_Server('oppo'), 'IFNULL(%, '''')'),
      '))), 0)',
      ' FROM oppo WHERE idnoper = n.GUID)) INTO @buffer.state FROM opng n WHERE GUID = ?');
    EXECUTE IMMEDIATE v_statement USING p_guid;
  END IF;
END //

-- Whoever opens a document is told by himself; others may be asking for it at the same time.
CREATE OR REPLACE PROCEDURE _Buffer_Say(p_guid varchar(38), p_event varchar(32), p_how varchar(16),
                                        p_effect varchar(16), p_text text)
BEGIN
  INSERT INTO _ng_e_msg (GUID, event, msg, MsgDlg, Effect, ID_Session)
    VALUES (p_guid, p_event, p_text, p_how, p_effect,
            IF(p_event LIKE 'handle.%', IFNULL(@SYSTEM.Client.Session.GUID, '?'), ''));
  IF p_event NOT LIKE 'handle.%' THEN
    UPDATE _ng_e_rec SET CC_OP = CC_OP + 1 WHERE GUID = p_guid;
  END IF;
END //

-- Whoever writes to the buffer must be the one who has it open. After a lost connection he takes the lock again.
CREATE OR REPLACE PROCEDURE _Buffer_Hold(p_guid varchar(38))
BEGIN
  DECLARE v_mine boolean;
  -- Locked before anything reads it: two who read it first and change it then would wait for each other.
  SELECT COUNT(*) > 0 INTO v_mine FROM _ng_e_rec
    WHERE GUID = p_guid AND ID_Session = IFNULL(@SYSTEM.Client.Session.GUID, '?') FOR UPDATE;
  IF NOT v_mine THEN
    CALL _Raise('Ten dokument nie jest już otwarty do edycji na tym stanowisku.\nZamknij go i otwórz ponownie.');
  ELSEIF NOT IFNULL(IS_USED_LOCK(_Document_Lock(p_guid)) = CONNECTION_ID(), FALSE)
    AND GET_LOCK(_Document_Lock(p_guid), 0) <> 1 THEN
    CALL _Raise('Dokument ten jest już używany przez innego użytkownika systemu.');
  END IF;
END //

-- Whoever empties a buffer holds its place first, as a save does. An invoice may be summing up the same delivery note.
CREATE OR REPLACE PROCEDURE _Buffer_Empty(p_guid varchar(38))
BEGIN
  DECLARE v_held int;
  SELECT COUNT(*) INTO v_held FROM _ng_e_rec WHERE GUID = p_guid FOR UPDATE;
  DELETE FROM opng_e WHERE GUID = p_guid;
  DELETE x FROM oppo_instancje_e x FORCE INDEX (idnoper) WHERE idnoper = p_guid;
  DELETE x FROM oppo_e x FORCE INDEX (idnoper) WHERE idnoper = p_guid;
  DELETE x FROM oppo_corr_e x FORCE INDEX (IdnOper_corr) WHERE IdnOper_corr = p_guid;
  DELETE x FROM opng_vat_e x FORCE INDEX (PRIMARY) WHERE IdnOper = p_guid;
  DELETE x FROM erp_obj_counters_values_e x FORCE INDEX (PRIMARY) WHERE objTable = 'opng' AND objGUID = p_guid;
END //

-- The VAT table begins with every rate that is offered.
CREATE OR REPLACE PROCEDURE _Buffer_Begin_Vat(p_guid varchar(38))
  INSERT INTO opng_vat_e (IdnOper, IdVat, Netto, Vat, Brutto, NettoWal, VatWal, BruttoWal, Fixed)
    SELECT p_guid, v.ID, IFNULL(o.netto, 0), IFNULL(o.vat, 0), IFNULL(o.brutto, 0), IFNULL(o.NettoWal, 0),
           IFNULL(o.VatWal, 0),
           IFNULL(o.BruttoWal, 0), IFNULL(o.Fixed, 0)
    FROM v_erp_vat v LEFT JOIN opng_vat o ON o.idnoper = p_guid AND o.idVat = v.ID
    WHERE v.visible = 1 AND v.not_used = 0 OR o.idVat IS NOT NULL //

-- Rows of a table go to another one that has its columns. p_more: further columns, and what they get.
CREATE OR REPLACE PROCEDURE _Buffer_Fill(p_from varchar(64), p_to varchar(64), p_key varchar(64), p_guid varchar(38),
                                         p_more varchar(255),
                                       p_values varchar(255))
BEGIN
  DECLARE v_columns longtext DEFAULT _Columns_Of(p_from, 'alocaltime', '%');
  DECLARE v_statement longtext DEFAULT CONCAT('INSERT INTO ', p_to, ' (', v_columns, p_more, ') SELECT ', v_columns,
                                              p_values, ' FROM ', p_from,
                                              ' WHERE ', p_key, ' = ?');
  EXECUTE IMMEDIATE v_statement USING p_guid;
END //

-- The stored document, as it is now.
CREATE OR REPLACE PROCEDURE _Buffer_Copy(p_guid varchar(38))
BEGIN
  DECLARE v_has_pieces boolean;
  CALL _Buffer_Empty(p_guid);
  CALL _Buffer_Fill('opng', 'opng_e', 'GUID', p_guid, '', '');
  CALL _Buffer_Fill('oppo', 'oppo_e', 'idnoper', p_guid,
                    ', FullEditing, dane_towaru, przeliczono, zm_zrealizowano, zm_ilosc, zm_cena',
                    ', 1, idntowr, `localtime`, (SELECT z.zrealizowano FROM zmpo z WHERE z.GUID = GUIDzm), (SELECT z.ilosc FROM zmpo z WHERE z.GUID = GUIDzm), (SELECT z.CenaNetWalzRab FROM zmpo z WHERE z.GUID = GUIDzm)');
  SELECT EXISTS (SELECT 1 FROM oppo_instancje WHERE idnoper = p_guid) INTO v_has_pieces;
  IF v_has_pieces THEN
    CALL _Buffer_Fill('oppo_instancje', 'oppo_instancje_e', 'idnoper', p_guid, '', '');
  END IF;
  INSERT INTO erp_obj_counters_values_e SELECT * FROM erp_obj_counters_values
    WHERE objTable = 'opng' AND objGUID = p_guid;
  CALL _Buffer_Begin_Vat(p_guid);
  IF (SELECT KorektaGUID FROM opng_e WHERE GUID = p_guid) <> '' THEN
    CALL _Correction_Build(p_guid);
  END IF;
  CALL _Buffer_Keep_Vat(p_guid);
  CALL _Document_State(p_guid);
  UPDATE _ng_e_rec SET Need_Update = 0, changed_at = NULL, stan = @buffer.state WHERE GUID = p_guid;
END //

-- Opening

-- Whether somebody has the document open, or has left a buffer behind.
CREATE OR REPLACE PROCEDURE _Buffer_Look(p_guid varchar(38))
BEGIN
  DECLARE v_holder bigint DEFAULT IS_USED_LOCK(_Document_Lock(p_guid));
  DECLARE v_who varchar(255);
  DELETE x FROM _ng_e_msg x FORCE INDEX (GUID)
    WHERE GUID = p_guid AND ID_Session = IFNULL(@SYSTEM.Client.Session.GUID, '?');
  IF v_holder = CONNECTION_ID() THEN
    CALL _Buffer_Say(p_guid, 'handle.init', 'Error', 'Stop', 'Ten dokument jest już otwarty w innym oknie.');
  ELSEIF v_holder IS NOT NULL THEN
    SELECT IFNULL(MAX(CONCAT(': ', TRIM(CONCAT(o.Imie1, ' ', o.Nazwisko)))), '') INTO v_who FROM _ng_e_rec r
      JOIN osoby o ON o.GUID = r.osobaGUID WHERE r.GUID = p_guid;
    CALL _Buffer_Say(p_guid, 'handle.init', 'Error', 'Stop',
                     CONCAT('Dokument ten jest już używany przez innego użytkownika systemu', v_who, '.'));
  ELSE
    FOR left_over IN (SELECT r.*, IFNULL(TRIM(CONCAT(o.Imie1, ' ', o.Nazwisko)), '?') AS who FROM _ng_e_rec r
                      LEFT JOIN osoby o ON o.GUID = r.osobaGUID
                      WHERE r.GUID = p_guid) DO
      CALL _Document_State(p_guid);
      IF left_over.Need_Update = 0 OR @buffer.state = '' AND left_over.stan = '' THEN
        DO 0; -- it holds nothing, or has never been saved and is simply gone on with
      ELSEIF @buffer.state = left_over.stan THEN
        CALL _Buffer_Say(p_guid, 'handle.init', 'Ask', 'Stop',
                         CONCAT('W tym dokumencie są niezapisane zmiany (', left_over.who, ', ',
          DATE_FORMAT(IFNULL(left_over.changed_at, left_over.opened_at), '%Y-%m-%d %H:%i'),
          ').\nCzy zapisać je teraz?'));
      ELSE
        CALL _Buffer_Say(p_guid, 'handle.init', 'Ask', 'Clear',
                         CONCAT('W tym dokumencie są niezapisane zmiany (', left_over.who, ', ',
          DATE_FORMAT(IFNULL(left_over.changed_at, left_over.opened_at), '%Y-%m-%d %H:%i'),
          '), ale zapisany dokument zmienił się od tego czasu i nie można ich już zapisać.\nCzy je usunąć?'));
      END IF;
    END FOR;
  END IF;
END //

CREATE OR REPLACE PROCEDURE _Buffer_Take(p_guid varchar(38), p_operation varchar(16))
BEGIN
  DECLARE v_before varchar(38);
  IF @session.CurrOsobaGUID IS NULL THEN
    CALL _Raise('Dokumenty może edytować tylko zalogowany użytkownik.');
  END IF;
  IF IS_USED_LOCK(_Document_Lock(p_guid)) = CONNECTION_ID() OR GET_LOCK(_Document_Lock(p_guid), 0) <> 1 THEN
    CALL _Raise('Dokument ten jest już używany.');
  END IF;
  -- A window that lost its connection may still be open somewhere.
  SELECT MAX(ID_Session) INTO v_before FROM _ng_e_rec WHERE GUID = p_guid FOR UPDATE;
  IF v_before NOT IN ('', IFNULL(@SYSTEM.Client.Session.GUID, '?')) THEN
    INSERT INTO _ng_e_msg (GUID, event, msg, MsgDlg, Effect, ID_Session)
      VALUES (p_guid, 'ALL', 'Ten dokument otwarto w tym czasie na innym stanowisku.\nTo okno zostanie zamknięte.',
              'Warning', 'CLOSE', v_before);
  END IF;
  INSERT INTO _ng_e_rec (GUID, osobaGUID, ID_Session, handle_oper, handle_FROM)
    VALUES (p_guid, @session.CurrOsobaGUID, IFNULL(@SYSTEM.Client.Session.GUID, '?'), p_operation, 'OP')
    ON DUPLICATE KEY UPDATE osobaGUID = VALUES(osobaGUID), ID_Session = VALUES(ID_Session), opened_at = NOW();
END //

CREATE OR REPLACE PROCEDURE _Buffer_Edit(p_guid varchar(38))
BEGIN
  DECLARE v_refusal text;
  CALL _Document_State(p_guid);
  IF @buffer.state = '' THEN
    IF NOT EXISTS (SELECT 1 FROM _ng_e_rec WHERE GUID = p_guid) THEN
      SET v_refusal = 'Tego dokumentu już nie ma: ktoś go usunął.';
    END IF;
  ELSE
    SELECT CASE WHEN deleted <> 0 THEN 'Ten dokument leży w koszu: można go tylko oglądać.'
                WHEN k.Retail AND paragon_printed <> 0
                  THEN 'UWAGA\nDokument ten został już zafiskalizowany i nie podlega edycji!'
                WHEN FVRUdoWZ <> 0 THEN 'Ten dokument otwiera się w zwykłym edytorze.' END
      INTO v_refusal FROM opng JOIN operdoc k USING (rodzaj) WHERE GUID = p_guid;
  END IF;
  IF v_refusal IS NOT NULL THEN
    CALL _Buffer_Say(p_guid, 'handle.init', 'Error', 'Stop', v_refusal);
  ELSE
    CALL _Buffer_Take(p_guid, 'EDIT');
    UPDATE _ng_e_rec SET handle_oper = 'EDIT' WHERE GUID = p_guid AND @buffer.state <> '';
    IF NOT EXISTS (SELECT 1 FROM _ng_e_rec WHERE GUID = p_guid AND Need_Update > 0 AND stan = @buffer.state) THEN
      CALL _Buffer_Copy(p_guid);
    END IF;
  END IF;
END //

-- p_values holds what is known of the header, as "&rodzaj=1&zmagazynu=2". The rest is written by whoever edits it.
CREATE OR REPLACE PROCEDURE _Buffer_New(p_guid varchar(38), p_values text, p_corrected varchar(38))
BEGIN
  CALL _Buffer_Empty(p_guid);
  DELETE FROM _ng_e_rec WHERE GUID = p_guid;
  CALL _Buffer_Take(p_guid, 'INSERT');
  INSERT INTO opng_e (GUID, rodzaj, grupaoper, zmagazynu, domagazynu, Waluta, Waluta_rozliczen, KontrGUID, platnikGUID,
                      KorektaGUID, rodzaj_typ,
                      Calc_Ver, RV_Id, rozrachunek, wzordekr, RodzajDowodu, lang_id, datawystaw, datasprzed, datawplywu,
                      datawaluty, dataplatnosci,
                      idnuser, CreatorGUID, Create_At, ugrpGUID, jpkTyp, kolumnaKPR)
    SELECT p_guid, k.rodzaj, k.grupa, IFNULL(NULLIF(_Value_Of(p_values, 'zmagazynu'), ''), 0),
           IFNULL(NULLIF(_Value_Of(p_values, 'domagazynu'), ''), 0),
           IFNULL(NULLIF(_Value_Of(p_values, 'Waluta'), ''), 0), IFNULL(NULLIF(_Value_Of(p_values, 'Waluta'), ''), 0),
           _Value_Of(p_values, 'KontrGUID'),
           _Value_Of(p_values, 'KontrGUID'), p_corrected, p_corrected <> '', 3, k.RV_Id, k.SettlementKind <> 0,
           k.wzordekr,
           k.RodzajDowodu, k.lang_id, CURRENT_DATE, CURRENT_DATE, CURRENT_DATE, CURRENT_DATE, CURRENT_DATE,
           IFNULL(@session.CurrLogin, ''), @session.CurrOsobaGUID, NOW(), IFNULL(@session.CurrugrpGUID, 'ALL'), '',
           k.KPR
    FROM operdoc k WHERE k.rodzaj = _Value_Of(p_values, 'rodzaj');
  CALL _Buffer_Begin_Vat(p_guid);
  IF p_corrected <> '' THEN
    CALL _Correction_Build(p_guid);
  END IF;
END //

-- For one transaction only: a document that a workstation has kept in its memory, and whose lock it holds. What it has
-- changed is written to this copy of the stored one. An invoice lends the delivery notes that it changes too.
CREATE OR REPLACE PROCEDURE _Buffer_Lend(p_guid varchar(38), p_invoice varchar(38))
BEGIN
  DECLARE v_stored, v_left boolean;
  CALL _Require_Transaction();
  -- A plain INSERT would first only share the place of a row that is gone, and two who do so wait for each other.
  REPLACE INTO _ng_e_rec (GUID, osobaGUID, ID_Session, handle_oper, handle_FROM)
    VALUES (p_guid, IFNULL(@session.CurrOsobaGUID, ''), IFNULL(@SYSTEM.Client.Session.GUID, '?'), 'LENT', p_invoice);
  -- Deleting nothing would lock a gap, into which two new documents then both want to insert.
  SELECT EXISTS (SELECT 1 FROM opng WHERE GUID = p_guid), EXISTS (SELECT 1 FROM opng_e WHERE GUID = p_guid)
    INTO v_stored, v_left;
  IF v_left THEN
    CALL _Buffer_Empty(p_guid);
    DELETE x FROM _ng_e_msg x FORCE INDEX (GUID) WHERE GUID = p_guid;
  END IF;
  IF v_stored THEN
    CALL _Buffer_Copy(p_guid);
  ELSE
    CALL _Buffer_Begin_Vat(p_guid);
  END IF;
END //

CREATE OR REPLACE PROCEDURE Opng_E_init(p_action varchar(100), p_doc_guid varchar(38), p_person_guid varchar(38),
                                        p4 varchar(255),
                                        p5 varchar(255))
  CASE p_action
    WHEN 'Check.before.handle' THEN CALL _Buffer_Look(p_doc_guid);
    WHEN 'EDIT' THEN CALL _Buffer_Edit(p_doc_guid);
    WHEN 'NEW' THEN CALL _Buffer_New(p_doc_guid, p4, p5);
    WHEN 'LEND' THEN CALL _Buffer_Lend(p_doc_guid, p4);
    ELSE CALL _Raise_Unknown_Action('Opng_E_init', p_action);
  END CASE //

-- Closing

CREATE OR REPLACE PROCEDURE _Buffer_Clear(p_guid varchar(38))
BEGIN
  CALL _Buffer_Empty(p_guid);
  DELETE x FROM _ng_e_msg x FORCE INDEX (GUID) WHERE GUID = p_guid;
  DELETE FROM _ng_e_rec WHERE GUID = p_guid;
END //

-- What somebody else has opened since is his. One who only lets go keeps his changes for the next time.
CREATE OR REPLACE PROCEDURE _Buffer_Close(p_guid varchar(38), p_for_good boolean)
BEGIN
  DECLARE v_holder bigint DEFAULT IS_USED_LOCK(_Document_Lock(p_guid));
  DECLARE v_unsaved boolean;
  IF v_holder IS NULL OR v_holder = CONNECTION_ID() THEN
    SELECT IFNULL(MAX(Need_Update), 0) > 0 INTO v_unsaved FROM _ng_e_rec WHERE GUID = p_guid FOR UPDATE;
    IF p_for_good OR NOT v_unsaved THEN
      CALL _Number_Give_Back(p_guid);
      CALL _Buffer_Clear(p_guid);
    ELSE
      UPDATE _ng_e_rec SET ID_Session = '' WHERE GUID = p_guid;
    END IF;
    DO RELEASE_LOCK(_Document_Lock(p_guid));
  END IF;
END //

-- Takes back what has not been saved.
CREATE OR REPLACE PROCEDURE _Buffer_Cancel(p_guid varchar(38))
  IF EXISTS (SELECT 1 FROM _ng_e_rec WHERE GUID = p_guid AND ID_Session = IFNULL(@SYSTEM.Client.Session.GUID, '?')) THEN
    IF EXISTS (SELECT 1 FROM opng WHERE GUID = p_guid) THEN
      CALL _Buffer_Copy(p_guid);
    ELSE
      UPDATE _ng_e_rec SET Need_Update = 0 WHERE GUID = p_guid;
    END IF;
  END IF //

-- While it is open

-- A position marks the buffer of its document. Every change comes here, also one from a workstation that has lost the
-- document to another.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _ng_e_rec_do(p_action varchar(100), p_guid varchar(38), p_kontr_guid varchar(38),
                                         p4 varchar(255))
  CASE p_action
    WHEN 'select' THEN SELECT * FROM v_ng_e_rec WHERE GUID = p_guid;
    WHEN 'Need.Update' THEN
      SET p_guid = IFNULL((SELECT idnoper FROM oppo_e WHERE GUID = p_guid), p_guid);
      CALL _Buffer_Hold(p_guid);
      UPDATE _ng_e_rec SET Need_Update = LEAST(Need_Update + 1, 100), changed_at = NOW() WHERE GUID = p_guid;
    WHEN 'check.kontrahent.new' THEN
      SELECT CONCAT('Kontrahent: ', k.Nazwa, '\nSymbol: "', k.Symbol, '"\nMa zablokowaną sprzedaż w systemie!\n',
                    'W celu umożliwienia sprzedaży należy zdjąć blokadę w karcie tego kontrahenta.') AS msg,
             'Warning' AS MsgDlg, 'Stop' AS Effect
        FROM opng_e n JOIN operdoc d ON d.rodzaj = n.rodzaj JOIN kontrah k ON k.GUID = p_kontr_guid
        WHERE n.GUID = p_guid AND d.StockDir = 2 AND d.Partner <> 2 AND k.Blokujsprzedaz <> 0
      UNION ALL
      SELECT 'Ten kontrahent jest usunięty.', 'Warning', 'Stop' FROM kontrah WHERE GUID = p_kontr_guid AND deleted <> 0;
    ELSE CALL _Raise_Unknown_Action('_ng_e_rec_do', p_action);
  END CASE //

-- Each is told once. A save holds _ng_e_rec before the messages, and so does this; one who only asks whether he may
-- open the document has written a message already, and keeps off it.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _ng_e_rec_msg_select(p1 varchar(255), p_doc_guid varchar(38), p_event varchar(50),
                                                 p4 varchar(255))
BEGIN
  DECLARE v_held int;
  DECLARE v_opens boolean DEFAULT p_event LIKE 'handle.%';
  IF NOT v_opens THEN
    SELECT COUNT(*) INTO v_held FROM _ng_e_rec WHERE GUID = p_doc_guid AND CC_OP > 0 FOR UPDATE;
  END IF;
  CREATE OR REPLACE TEMPORARY TABLE t_ng_e_msg
    SELECT idn, msg, MsgDlg, Effect FROM _ng_e_msg WHERE GUID = p_doc_guid
      AND (FIND_IN_SET(event, p_event) OR p_event = 'ALL')
      AND ID_Session IN ('', IFNULL(@SYSTEM.Client.Session.GUID, '?'));
  DELETE m FROM t_ng_e_msg t STRAIGHT_JOIN _ng_e_msg m FORCE INDEX (PRIMARY) ON m.idn = t.idn;
  IF NOT v_opens THEN
    UPDATE _ng_e_rec SET CC_OP = (SELECT COUNT(*) FROM _ng_e_msg WHERE GUID = p_doc_guid)
      WHERE GUID = p_doc_guid AND CC_OP > 0;
  END IF;
  SELECT msg, MsgDlg, Effect FROM t_ng_e_msg ORDER BY idn;
END //

-- Workstations: call
CREATE OR REPLACE PROCEDURE _ng_E_Tools(p_action varchar(100), p_doc_guid varchar(38), p_kind varchar(10),
                                        p4 varchar(255))
  CASE p_action
    WHEN 'IS_need_Apply' THEN
      SELECT EXISTS (SELECT 1 FROM _ng_e_rec WHERE GUID = p_doc_guid AND Need_Update > 0) AS IS_need_Apply;
    ELSE CALL _Raise_Unknown_Action('_ng_E_Tools', p_action);
  END CASE //

CREATE OR REPLACE PROCEDURE Opng_E_Run(p_action varchar(100), p_doc_guid varchar(38), p3 varchar(255), p4 varchar(255),
                                       p5 varchar(255))
  CASE p_action
    WHEN 'before.run' THEN CALL _Buffer_Hold(p_doc_guid);
    WHEN '' THEN CALL _Buffer_Compute(p_doc_guid);
    WHEN 'after.run' THEN DO 0;
    WHEN 'after.print' THEN
      UPDATE opng SET `status` = 1 WHERE GUID = p_doc_guid AND `status` = 0;
    ELSE CALL _Raise_Unknown_Action('Opng_E_Run', p_action);
  END CASE //

CREATE OR REPLACE PROCEDURE opng_E_Let(p_action varchar(100), p_doc_guid varchar(38), p_value varchar(255),
                                       p_option varchar(255))
  CASE p_action
    WHEN 'Post' THEN CALL _Buffer_Post(p_doc_guid);
    WHEN 'PO.AfterPost' THEN
      CALL _ng_e_rec_do('Need.Update', p_doc_guid, '', '');
      CALL _Buffer_Compute(p_doc_guid);
    WHEN 'CheckBeforeApply' THEN
      CALL _Buffer_Hold(p_doc_guid); -- an invoice may be summing up this delivery note
      CALL _Buffer_Ask(p_doc_guid, p_value);
    WHEN 'Lock' THEN CALL _Buffer_Lock_Goods(p_doc_guid);
    WHEN 'Apply' THEN CALL _Buffer_Apply(p_doc_guid, p_value);
    WHEN 'Cancel' THEN CALL _Buffer_Cancel(p_doc_guid);
    WHEN 'Clear' THEN CALL _Buffer_Close(p_doc_guid, p_option = '1');
    WHEN 'DeletePozycjeZerowe' THEN CALL _Buffer_Delete_Positions(p_doc_guid, 'zero');
    WHEN 'PrzeliczTabelkeVat' THEN CALL _Buffer_Give_Up_Vat(p_doc_guid);
    WHEN 'StanPoRuchach' THEN CALL _Buffer_Count_Anew(p_doc_guid);
    WHEN 'PrzypiszKaucje' THEN CALL _Buffer_Charge_Deposits(p_doc_guid);
    WHEN 'OdliczZaliczki' THEN CALL _Buffer_Deduct_Advances(p_doc_guid);
    WHEN 'DeletePozycjeNiekorygowane' THEN CALL _Correction_Drop_Unchanged(p_doc_guid);
    WHEN 'PrzeliczEgzemplarze' THEN CALL _Buffer_Count_Pieces(p_doc_guid);
    WHEN 'DeletePozycjeZPustymIdnTowr' THEN CALL _Buffer_Delete_Positions(p_doc_guid, 'empty');
    WHEN 'Change.Magazyny.ZMagazynu' THEN CALL _Buffer_Change_Warehouse(p_doc_guid, TRUE, p_value);
    WHEN 'Change.Magazyny.DoMagazynu' THEN CALL _Buffer_Change_Warehouse(p_doc_guid, FALSE, p_value);
    WHEN 'TakeOver' THEN
      -- Positions that a workstation has worked out: their goods bring nothing more.
      UPDATE oppo_e FORCE INDEX (idnoper)
        SET FullEditing = 1, dane_towaru = idntowr, przeliczono = `localtime`, `localtime` = `localtime`
          WHERE idnoper = p_doc_guid;
      CALL _ng_e_rec_do('Need.Update', p_doc_guid, '', '');
      CALL _Buffer_Compute(p_doc_guid);
    WHEN 'DrawNumber' THEN CALL _Buffer_Draw_Number(p_doc_guid, p_value);
    WHEN 'Change.rodzaj2' THEN CALL _Buffer_Follow_Export(p_doc_guid);
    WHEN 'ChangeWaluta' THEN CALL _Buffer_Change_Currency(p_doc_guid, p_value, p_option = '1');
    WHEN 'ChangeWalutaRozliczen' THEN CALL _Buffer_Change_Settlement_Currency(p_doc_guid, p_value);
    WHEN 'Update.kurs.z.zaglowka.i.przelicz' THEN
      CALL _ng_e_rec_do('Need.Update', p_doc_guid, '', '');
      UPDATE oppo_e p FORCE INDEX (idnoper) STRAIGHT_JOIN opng_e n FORCE INDEX (PRIMARY) ON n.GUID = p.idnoper
        SET p.kurs = n.kurs WHERE p.idnoper = p_doc_guid;
      CALL _Buffer_Post(p_doc_guid);
    WHEN 'refresh.real.to.e' THEN
      UPDATE opng_e e JOIN opng n ON n.GUID = e.GUID
        SET e.rozliczone = n.rozliczone, e.CRozliczone = n.CRozliczone, e.CRozliczoneWal = n.CRozliczoneWal,
            e.nierozliczony = n.nierozliczony, e.datarozliczenia = n.datarozliczenia
        WHERE e.GUID = p_doc_guid;
    ELSE CALL _Raise_Unknown_Action('opng_E_Let', p_action);
  END CASE //

DELIMITER ;
