-- Times of many operations at once: the set-up time of one kind, and the hours of whole work centres.

DELIMITER //

-- Without a drawing, on all of them.
CREATE OR REPLACE PROCEDURE pr_TOP_SetTPZForTOB(p_order_guid varchar(38), p_drawing_guid varchar(38),
                                                p_rcpo_guid varchar(38), p_tpz varchar(30))
BEGIN
  DECLARE v_setup decimal(18,6) DEFAULT TRIM(p_tpz);
  CALL _Require_Transaction();
  IF v_setup IS NULL OR v_setup < 0 THEN
    CALL _Raise('TPZ nie może być ujemny.');
  END IF;
  CALL pr_TOB_Lock(p_order_guid);
  UPDATE pr_tob t JOIN v_pr_operations o ON o.TobGUID = t.GUID
    SET o.pr_ilosc_add = v_setup, o.ilosc = pr_TOP_Hours(o.pr_ilosc_mul, o.pr_ilosc_in, o.pr_ilosc_seria, v_setup),
        o.wartnet = ROUND(pr_TOP_Hours(o.pr_ilosc_mul, o.pr_ilosc_in, o.pr_ilosc_seria, v_setup) * o.cenanet, 4)
    WHERE t.Case_GUID = p_order_guid AND t.Def_Obj <> -4 AND p_drawing_guid IN ('', t.Rysunek_GUID)
      AND o.rcpoGUID = p_rcpo_guid AND o.IsFree;
END //

CREATE OR REPLACE PROCEDURE pr_TOP_EDIT_Tools(p_action varchar(100), p2 varchar(255), p_guid varchar(38),
                                              p_percent varchar(30), p_person_guid varchar(38), p_number varchar(255),
                                              p_date varchar(30), p8 varchar(255), p9 varchar(255))
  CASE p_action
    WHEN 'WIZ.Change.Godziny.dla.Init.TOB' THEN CALL _TOP_Rescale_Begin(p_guid);
    WHEN 'WIZ.Change.Godziny.dla.Apply' THEN CALL _TOP_Rescale(TRIM(p_percent), p_person_guid, p_number, p_date);
    WHEN 'WIZ.Change.Godziny.dla.End' THEN
      DROP TEMPORARY TABLE IF EXISTS t_pr_all_tops_h_gniazda, t_top_rescale_of, t_top_rescaled;
    ELSE CALL _Raise(CONCAT('pr_TOP_EDIT_Tools: nieznana akcja ', p_action));
  END CASE //

-- Fills t_top_rescaled: the free operations of the object and of all below it whose technology is finished.
CREATE OR REPLACE PROCEDURE _TOP_Rescalable(p_guid varchar(38))
BEGIN
  CALL _TOB_Branch(p_guid);
  CREATE OR REPLACE TEMPORARY TABLE t_top_rescaled (PRIMARY KEY (idn)) AS
    SELECT o.idn, o.areaGUID, o.ilosc AS hours
    FROM t_tob_branch b JOIN pr_tob t ON t.GUID = b.GUID JOIN v_pr_operations o ON o.TobGUID = t.GUID
    WHERE t.Status_Top = 1 AND t.Def_Obj <> -4 AND o.Res_Type = 'W' AND o.IsFree;
END //

CREATE OR REPLACE PROCEDURE _TOP_Rescale_Begin(p_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_top_rescale_of AS SELECT GUID, Case_GUID FROM pr_tob WHERE GUID = p_guid;
  CALL _TOP_Rescalable(p_guid);
  CREATE OR REPLACE TEMPORARY TABLE t_pr_all_tops_h_gniazda (Checked varchar(8) NOT NULL DEFAULT '0',
                                                             PRIMARY KEY (GUID)) AS
    SELECT G.GUID, G.Symbol, G.Nazwa, SUM(o.hours) AS Godziny
    FROM t_top_rescaled o JOIN erp_area_nodes G ON G.GUID = o.areaGUID GROUP BY G.GUID, G.Symbol, G.Nazwa;
END //

-- Norm and set-up time change alike, so that the hours stay what their factors give. The deviation card tells what was
-- done and has no operations of its own: they would count twice.
CREATE OR REPLACE PROCEDURE _TOP_Rescale(p_percent decimal(18,6), p_person_guid varchar(38), p_number varchar(64),
                                         p_date datetime)
BEGIN
  DECLARE v_factor decimal(18,8) DEFAULT GREATEST(0, 1 + p_percent / 100);
  DECLARE v_case varchar(38) DEFAULT (SELECT Case_GUID FROM t_top_rescale_of);
  DECLARE v_root varchar(38);
  CALL _Require_Transaction();
  IF NOT IFNULL(p_percent BETWEEN -500 AND 500, FALSE) THEN
    CALL _Raise('Podaj procent od -500 do 500.');
  END IF;
  SET v_root = pr_GetPersistantTOB(v_case, 8, TRUE);
  CALL _TOP_Rescalable((SELECT GUID FROM t_top_rescale_of));
  DELETE FROM t_top_rescaled WHERE areaGUID NOT IN (SELECT GUID FROM t_pr_all_tops_h_gniazda WHERE Checked = '1');
  IF NOT EXISTS (SELECT 1 FROM t_top_rescaled) THEN
    CALL _Raise('Wybrane gniazda nie mają już operacji, które można przeszacować.');
  END IF;
  UPDATE t_top_rescaled r JOIN zmpo o ON o.idn = r.idn
    SET o.pr_ilosc_mul = ROUND(o.pr_ilosc_mul * v_factor, 6), o.pr_ilosc_add = ROUND(o.pr_ilosc_add * v_factor, 6),
        o.typ_zmiany = 'O', o.nr_zmiany = p_number;
  UPDATE t_top_rescaled r JOIN zmpo o ON o.idn = r.idn
    SET o.ilosc = pr_TOP_Hours(o.pr_ilosc_mul, o.pr_ilosc_in, o.pr_ilosc_seria, o.pr_ilosc_add),
        o.wartnet = ROUND(pr_TOP_Hours(o.pr_ilosc_mul, o.pr_ilosc_in, o.pr_ilosc_seria, o.pr_ilosc_add) * o.cenanet, 4);
  INSERT INTO pr_tob (GUID, ParentGUID, ParentGUID_tech, Case_GUID, Def_Obj, Symbol, Nazwa, Typ_Zmiany, nr_zmiany,
                      date_loco, OsobaGUID, Uwagi)
    SELECT _New_GUID(), v_root, v_root, v_case, -4, p_number,
           CONCAT('Przeszacowanie godzin technologicznych o ', FORMAT(p_percent, 2, 'pl_PL'), '%'), 'O', p_number,
           p_date, p_person_guid, GROUP_CONCAT(line ORDER BY line SEPARATOR '\n')
    FROM (SELECT CONCAT(G.Symbol, ': ', FORMAT(SUM(r.hours), 2, 'pl_PL'), ' → ', FORMAT(SUM(o.ilosc), 2, 'pl_PL'),
                        ' godz.') AS line
          FROM t_top_rescaled r JOIN zmpo o ON o.idn = r.idn JOIN erp_area_nodes G ON G.GUID = r.areaGUID
          GROUP BY G.GUID, G.Symbol) centres;
END //

DELIMITER ;
