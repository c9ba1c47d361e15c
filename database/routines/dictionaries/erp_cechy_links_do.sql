-- Features of records: classes of features apply to tables, and a record has some of their features. They are chosen in
-- a table of the session's own, from which what was changed is written back.

DELIMITER //

CREATE OR REPLACE PROCEDURE erp_cechy_links_do(p_action varchar(100), p_object varchar(255),
                                               p_object_table varchar(255),
                                               p4 varchar(255), p5 varchar(255), p_flag varchar(255))
BEGIN
  CASE p_action
  WHEN 'CREATE' THEN
    CALL _Features_New_Class(p_object_table, p_object);
  WHEN 'edycja.prepare.t_e_erp_cechy_links' THEN
    CALL _Features_Prepare(p_object, p_object_table);
  WHEN 'edycja.post.t_e_erp_cechy_links' THEN
    CALL _Features_Post();
  WHEN 'edycja.postcheck.t_e_erp_cechy_links' THEN
    SELECT IFNULL(MAX(GUI_Status), 0) AS GUI_Status FROM t_e_erp_cechy_links;
  WHEN 'edycja.apply.t_e_erp_cechy_links' THEN
    CALL _Features_Apply(p_object);
  WHEN 'edycja.reread.t_e_erp_cechy_links' THEN
    CALL _Features_Read_Anew(p_object, p_object_table);
  WHEN 'select.cechy.ofert.kontrahenta' THEN
    CALL _Features_Of_Offers(p_object);
  ELSE
    CALL _Raise_Unknown_Action('erp_cechy_links_do', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Features_New_Class(p_name varchar(255), p_tables varchar(255))
BEGIN
  IF TRIM(p_name) = '' THEN
    CALL _Raise('Klasa cech musi mieć nazwę.');
  END IF;
  INSERT INTO erp_cechy_def (nazwa, kontekst_tabel) VALUES (p_name, p_tables);
  SELECT LAST_INSERT_ID() AS IDN;
END //

CREATE OR REPLACE PROCEDURE _Features_Prepare(p_object varchar(255), p_object_table varchar(255))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_e_erp_cechy_links (PRIMARY KEY (Cecha_IDN)) AS
    SELECT c.idn AS Cecha_IDN, c.IdnCechyDef, d.nazwa AS def_Nazwa, d.radio_button AS def_radio_button,
           d.EditValue AS def_EditValue, d.priorytet AS def_priorytet, d.ma_DataOd, d.ma_DataDo, d.tekst_DataOd,
           d.tekst_DataDo, c.opis AS cecha_opis, c.priorytet AS cecha_priorytet, c.wymagane AS cecha_wymagane,
           -- What is required is chosen from the start, the one option of a class unless another has been.
           CAST(CASE WHEN l.idn IS NOT NULL THEN 1 + (d.radio_button = 1) WHEN c.wymagane = 0 THEN 0
                     WHEN d.radio_button = 0 THEN 1
                     WHEN EXISTS (SELECT 1 FROM erp_cechy_links x JOIN erp_cechy y ON y.idn = x.Cecha_IDN
                                  WHERE x.objGUID = p_object AND y.IdnCechyDef = d.idn) THEN 0
                     ELSE 2 END AS INT) AS Checked,
           IFNULL(l.idn, 0) AS IDN, CAST(p_object AS CHAR(38)) AS objGUID, CAST(p_object_table AS CHAR(64)) AS objTable,
           IFNULL(l.`Value`, '') AS `Value`, IFNULL(l.Opis, '') AS Opis, l.DataOd, l.DataDo,
           IFNULL(l.UGrpGUID, 'ALL') AS UGrpGUID, IFNULL(l.fixed, 0) AS fixed, 0 AS GUI_Status,
           CAST('' AS CHAR(250)) AS GUI_Msg, 0 AS ImgChecked, CAST(l.alocaltime AS datetime(6)) AS read_at,
           0 AS modified
    FROM erp_cechy_def d
      JOIN erp_cechy c ON c.IdnCechyDef = d.idn
      LEFT JOIN erp_cechy_links l ON l.Cecha_IDN = c.idn AND l.objGUID = p_object
    WHERE LOCATE(CONCAT(';', p_object_table, ';'), CONCAT(';', d.kontekst_tabel)) > 0;
END //

-- The option marked last is the one whose picture does not show it yet; without a new one the former stays.
CREATE OR REPLACE PROCEDURE _Features_Post()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_chosen_options (PRIMARY KEY (IdnCechyDef)) AS
    SELECT IdnCechyDef, IFNULL(MIN(IF(ImgChecked <> 3, Cecha_IDN, NULL)), MIN(Cecha_IDN)) AS Cecha_IDN
    FROM t_e_erp_cechy_links WHERE def_radio_button = 1 AND Checked <> 0 GROUP BY IdnCechyDef;
  UPDATE t_e_erp_cechy_links b LEFT JOIN t_chosen_options o ON o.Cecha_IDN = b.Cecha_IDN
    SET b.Checked = IF(o.Cecha_IDN IS NULL, 0, 2) WHERE b.def_radio_button = 1;
  DROP TEMPORARY TABLE t_chosen_options;
  UPDATE t_e_erp_cechy_links b
    JOIN (SELECT IdnCechyDef, SUM(Checked <> 0) AS chosen FROM t_e_erp_cechy_links GROUP BY IdnCechyDef) n
      ON n.IdnCechyDef = b.IdnCechyDef
    SET b.ImgChecked = IF(b.def_radio_button = 1, 2, 0) + (b.Checked <> 0),
        b.GUI_Status = IF(n.chosen > 0, 0, 1 + (b.def_radio_button = 1)),
        b.GUI_Msg = CASE WHEN n.chosen > 0 THEN '' WHEN b.def_radio_button = 1 THEN 'Wybierz jedną z możliwości'
                         ELSE 'Nic nie zaznaczono' END;
END //

-- A colleague has saved: what was changed here stays, all else is as he has left it. Of a class with one option the one
-- chosen here is the last word.
CREATE OR REPLACE PROCEDURE _Features_Read_Anew(p_object varchar(255), p_object_table varchar(255))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_changed_features (PRIMARY KEY (Cecha_IDN)) AS
    SELECT Cecha_IDN, Checked, `Value`, Opis, DataOd, DataDo FROM t_e_erp_cechy_links WHERE modified = 1;
  CALL _Features_Prepare(p_object, p_object_table);
  UPDATE t_e_erp_cechy_links SET ImgChecked = 3 WHERE Checked <> 0;
  UPDATE t_e_erp_cechy_links b JOIN t_changed_features c ON c.Cecha_IDN = b.Cecha_IDN
    SET b.Checked = c.Checked, b.`Value` = c.`Value`, b.Opis = c.Opis, b.DataOd = c.DataOd, b.DataDo = c.DataDo,
        b.modified = 1, b.ImgChecked = 0;
  DROP TEMPORARY TABLE t_changed_features;
END //

-- What was not touched here stays as it is by now. The one option of a class is one choice.
CREATE OR REPLACE PROCEDURE _Features_Apply(p_object varchar(255))
BEGIN
  DECLARE v_taken text;
  CALL _Require_Transaction();
  UPDATE t_e_erp_cechy_links b
    JOIN (SELECT IdnCechyDef FROM t_e_erp_cechy_links WHERE def_radio_button = 1 GROUP BY IdnCechyDef
          HAVING MAX(modified) = 1) o ON o.IdnCechyDef = b.IdnCechyDef
    SET b.modified = 1;
  SELECT GROUP_CONCAT(b.cecha_opis, ' (jest ', CASE WHEN l.idn IS NULL THEN 'odznaczona' WHEN l.`Value` = '' THEN
                      'zaznaczona' ELSE l.`Value` END, ')'
                      ORDER BY b.def_priorytet, b.cecha_priorytet SEPARATOR ', ') INTO v_taken
    FROM t_e_erp_cechy_links b LEFT JOIN erp_cechy_links l ON l.objGUID = p_object AND l.Cecha_IDN = b.Cecha_IDN
    WHERE b.modified = 1 AND NOT l.alocaltime <=> b.read_at FOR UPDATE;
  IF v_taken IS NOT NULL THEN
    CALL _Raise(CONCAT('Ktoś inny zmienił w tym czasie: ', v_taken, '.\nZmian nie zapisano. Resztę odczytano na nowo, '
                       'a wpisane zmiany zostały. Aby je zapisać, zapisz jeszcze raz.'));
  END IF;
  DELETE l FROM erp_cechy_links l JOIN t_e_erp_cechy_links b ON b.Cecha_IDN = l.Cecha_IDN
    WHERE l.objGUID = p_object AND b.Checked = 0 AND b.modified = 1;
  INSERT INTO erp_cechy_links (objGUID, objTable, Cecha_IDN, `Value`, Opis, DataOd, DataDo, UGrpGUID, fixed)
    SELECT objGUID, objTable, Cecha_IDN, `Value`, Opis, DataOd, DataDo, UGrpGUID, fixed
    FROM t_e_erp_cechy_links b
    -- What is required was chosen by itself, if nobody has done so.
    WHERE Checked <> 0 AND (modified = 1 OR IDN = 0 AND NOT EXISTS (
      SELECT 1 FROM erp_cechy_links l JOIN erp_cechy c ON c.idn = l.Cecha_IDN
      WHERE l.objGUID = p_object AND c.IdnCechyDef = b.IdnCechyDef
        AND (c.idn = b.Cecha_IDN OR b.def_radio_button = 1)))
    ON DUPLICATE KEY UPDATE `Value` = VALUES(`Value`), Opis = VALUES(Opis), DataOd = VALUES(DataOd),
      DataDo = VALUES(DataDo), UGrpGUID = VALUES(UGrpGUID), fixed = VALUES(fixed);
END //

-- A contractor's offers with a column for each feature that offers can have. Only numbers become part of the statement.
CREATE OR REPLACE PROCEDURE _Features_Of_Offers(p_contractor varchar(255))
BEGIN
  DECLARE v_columns longtext DEFAULT (
    SELECT GROUP_CONCAT(REPLACE(', MAX(IF(l.Cecha_IDN = #, IF(l.`Value` = '''', ''Tak'', l.`Value`), '''')) AS cecha#',
                                '#', CAST(c.idn AS INT)) ORDER BY d.priorytet, c.priorytet, c.idn SEPARATOR '')
    FROM erp_cechy_def d JOIN erp_cechy c ON c.IdnCechyDef = d.idn
    WHERE LOCATE(';oferty;', CONCAT(';', d.kontekst_tabel)) > 0);
  EXECUTE IMMEDIATE CONCAT(
    'SELECT o.GUID AS guid_oferty, o.nazwa, o.symbol, o.cena', IFNULL(v_columns, ''),
    ' FROM oferty o LEFT JOIN erp_cechy_links l ON l.objGUID = o.GUID AND l.objTable = ''oferty''',
    ' WHERE o.kontrGUID = ? GROUP BY o.GUID ORDER BY o.symbol, o.cenazaile') USING p_contractor;
END //

DELIMITER ;
