-- Changing a stored document without an editor. Its rows lie in session tables for whoever changes them; the work
-- itself is that of the edit buffer, which may be open in a window of the same workstation when it holds no changes.

DELIMITER //

CREATE OR REPLACE PROCEDURE _Opzm_Begin(p_guid varchar(38))
BEGIN
  DECLARE v_refusal text;
  SET @opzm.opened = NULL; -- what is refused stays as it is
  IF NOT IFNULL(IS_USED_LOCK(_Document_Lock(p_guid)) = CONNECTION_ID(), FALSE) THEN
    CALL _Buffer_Look(p_guid);
    IF NOT EXISTS (SELECT 1 FROM _ng_e_msg
                   WHERE GUID = p_guid AND ID_Session = IFNULL(@SYSTEM.Client.Session.GUID, '?')) THEN
      CALL _Document_State(p_guid);
      CALL _Buffer_Take(p_guid, 'EDIT');
      SET @opzm.opened = 1;
      CALL _Buffer_Copy(p_guid);
    END IF;
  ELSEIF EXISTS (SELECT 1 FROM _ng_e_rec WHERE GUID = p_guid AND Need_Update > 0)
    OR NOT EXISTS (SELECT 1 FROM _ng_e_rec WHERE GUID = p_guid) THEN
    CALL _Buffer_Say(p_guid, 'handle.init', 'Error', 'Stop',
                     'Ten dokument ma niezapisane zmiany. Najpierw zapisz go w bazie.');
  END IF;
  SELECT MAX(msg) INTO v_refusal FROM _ng_e_msg
    WHERE GUID = p_guid AND ID_Session = IFNULL(@SYSTEM.Client.Session.GUID, '?');
  IF v_refusal IS NOT NULL THEN
    DELETE x FROM _ng_e_msg x FORCE INDEX (GUID)
      WHERE GUID = p_guid AND ID_Session = IFNULL(@SYSTEM.Client.Session.GUID, '?');
    CALL _Raise(v_refusal);
  END IF;
  SET @opzm.opened = IFNULL(@opzm.opened, 0);
  CALL _Opzm_Show(p_guid);
END //

CREATE OR REPLACE PROCEDURE _Opzm_Show(p_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE TE_opng (PRIMARY KEY (GUID)) SELECT * FROM opng_e WHERE GUID = p_guid;
  CREATE OR REPLACE TEMPORARY TABLE TE_oppo (PRIMARY KEY (GUID)) SELECT * FROM oppo_e WHERE idnoper = p_guid;
END //

-- What was changed in the session tables goes to the buffer, and everything follows from it there.
CREATE OR REPLACE PROCEDURE _Opzm_Post(p_guid varchar(38), p_header boolean)
BEGIN
  DECLARE v_statement longtext DEFAULT IF(p_header,
    CONCAT('UPDATE TE_opng t STRAIGHT_JOIN opng_e e ON e.GUID = t.GUID SET ',
           _Columns_Of('opng_e', 'GUID,localtime', 'e.% = t.%'), ' WHERE e.GUID = ?'),
    CONCAT('UPDATE TE_oppo t STRAIGHT_JOIN oppo_e e FORCE INDEX (GUID) ON e.GUID = t.GUID SET ',
           _Columns_Of('oppo_e', 'GUID,localtime,przeliczono', 'e.% = t.%'), ' WHERE e.idnoper = ?'));
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  EXECUTE IMMEDIATE v_statement USING p_guid;
  IF p_header THEN
    CALL _Buffer_Post(p_guid);
  ELSE
    CALL _Buffer_Compute(p_guid);
  END IF;
  CALL _Opzm_Show(p_guid);
END //

CREATE OR REPLACE PROCEDURE _Opzm_End(p_guid varchar(38))
BEGIN
  DROP TEMPORARY TABLE IF EXISTS TE_opng, TE_oppo;
  IF @opzm.opened = 1 THEN
    CALL _Buffer_Close(p_guid, TRUE);
  ELSEIF @opzm.opened = 0 THEN
    CALL _Buffer_Cancel(p_guid);
  END IF;
  SET @opzm.opened = NULL;
END //

CREATE OR REPLACE PROCEDURE C_Kelt_OPZM(p_action varchar(100), p2 varchar(255), p_kind varchar(10),
                                        p_prefix varchar(10), p_doc_guid varchar(38),
                                        p6 varchar(255), p7 varchar(255), p8 varchar(255), p9 varchar(255),
                                        p10 varchar(255), p11 varchar(255))
  CASE p_action
    WHEN 'recreate.`TE_xxxx`' THEN CALL _Opzm_Show('');
    WHEN 'INIT.EDIT' THEN CALL _Opzm_Begin(p_doc_guid);
    WHEN 'START' THEN CALL _Buffer_Hold(p_doc_guid);
    WHEN 'TE.PO.POST' THEN CALL _Opzm_Post(p_doc_guid, FALSE);
    WHEN 'TE.NG.POST' THEN CALL _Opzm_Post(p_doc_guid, TRUE);
    WHEN 'APPLY' THEN CALL _Buffer_Apply(p_doc_guid, '');
    WHEN 'END' THEN CALL _Opzm_End(p_doc_guid);
    ELSE CALL _Raise_Unknown_Action('C_Kelt_OPZM', p_action);
  END CASE //

-- The buffer for editors that keep only their positions there.
CREATE OR REPLACE PROCEDURE kelt_oppo_edit(p_action varchar(100), p_doc_guid varchar(38), p_mode varchar(50),
                                           p_value varchar(255), p5 varchar(255))
  CASE p_action
    WHEN 'before.handle' THEN
      IF p_mode = 'NEW' THEN
        CALL _Buffer_New(p_doc_guid,
                         CONCAT('&rodzaj=', (SELECT k.CorrectionKind FROM opng n JOIN operdoc k USING (rodzaj)
                                             WHERE n.GUID = p_value)), p_value);
      ELSE
        CALL _Opzm_Begin(p_doc_guid);
      END IF;
    WHEN 'edit.apply' THEN
      UPDATE opng_e SET blokada_przeliczenia_tab_vat = p_value = '1' WHERE GUID = p_doc_guid;
      CALL _Buffer_Apply(p_doc_guid, '');
    WHEN 'edit.oppo_e.after.apply' THEN CALL _Buffer_Compute(p_doc_guid);
    ELSE CALL _Raise_Unknown_Action('kelt_oppo_edit', p_action);
  END CASE //

CREATE OR REPLACE PROCEDURE kelt_oppo_corr(p_action varchar(100), p_doc_guid varchar(38), p3 varchar(255),
                                           p4 varchar(255), p5 varchar(255))
  CASE p_action
    WHEN 'edit.after apply oppo_corr_e' THEN
      CALL _Buffer_Compute(p_doc_guid);
      CALL _Buffer_Apply(p_doc_guid, '');
    WHEN 'suma.przed.korekta' THEN CALL _Corrected_Sums(p_doc_guid, p3, p4);
    ELSE CALL _Raise_Unknown_Action('kelt_oppo_corr', p_action);
  END CASE //

DELIMITER ;
