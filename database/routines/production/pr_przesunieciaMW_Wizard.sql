-- Hands packed pieces over to the finished goods' store. Each step leaves its result in the session: the orders, the
-- ticked parcels (t_kolie_do_przekazow), what they hold (t_elementy_kolii), and the transfers to make of that.

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_przesunieciaMW_Wizard(p_action varchar(100), p_order_guid varchar(38), p_key varchar(38),
    p_tick varchar(5), p_number varchar(50), p_date varchar(30), p7 varchar(255), p8 varchar(255))
  CASE p_action
  WHEN 'FROM_MULTI_KOLIE_ZLEC' THEN
    SELECT C.GUID, C.nrwewn, C.Temat AS temat
    FROM v_crm_live C
    WHERE C.Rodzaj = 12 AND C.PodRodzaj = 0
      AND ((SELECT _Sees_All_Orders())
           OR (SELECT 1 FROM v_crm_visible WHERE commisionGUID = C.GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1))
      AND EXISTS (SELECT 1 FROM pr_kolie_ng k JOIN pr_kolie_po p ON p.GUID_Ng = k.GUID AND p.TobGUID <> ''
                  WHERE k.case_GUID = C.GUID
                    AND pr_Ilosc_w_Koliach(p.TobGUID) > (SELECT IFNULL(SUM(ilosc), 0) FROM v_pr_moved
                                                         WHERE tobGUID = p.TobGUID AND DivisionGUIDTo = 'MWG'))
    ORDER BY C.nrwewn;
  WHEN 'FROM_MULTI_KOLIE_INIT' THEN
    CREATE OR REPLACE TEMPORARY TABLE t_kolie_do_przekazow (PRIMARY KEY (KoliaGUID)) AS
      SELECT 0 AS checked, k.Nr_kolii, z.nrwewn AS NrZlec, k.GUID AS KoliaGUID, k.data_utworzenia,
             COUNT(DISTINCT p.TobGUID) AS Ile_Roznych_elem, COUNT(DISTINCT t.Case_GUID) AS Ile_Roznych_Podzlecen
      FROM pr_kolie_ng k JOIN pr_kolie_po p ON p.GUID_Ng = k.GUID JOIN pr_tob t ON t.GUID = p.TobGUID
        JOIN crm_commisions z ON z.GUID = k.case_GUID
      WHERE k.case_GUID = p_order_guid GROUP BY k.GUID;
    SELECT * FROM t_kolie_do_przekazow ORDER BY NATURAL_SORT_KEY(Nr_kolii);
  WHEN 'FROM_MULTI_KOLIE_CHECK' THEN
    UPDATE t_kolie_do_przekazow SET checked = p_tick = '1' WHERE KoliaGUID = p_key;
  WHEN 'FROM_MULTI_KOLIE_BUILD' THEN
    CALL _PMW_Elements_Of_Parcels();
  WHEN 'FROM_MULTI_KOLIE_SELECT_PMWNG' THEN
    SELECT C.nrwewn AS Nr_podzlec, CAST('' AS char(50)) AS New_NrWewn, CURRENT_DATE AS New_DataPrzekazu,
           COUNT(DISTINCT e.TobGUID) AS Ile_Roznych_Elem, SUM(e.Ile_w_Kolii) AS Ile_w_Koliach,
           SUM(e.New_Ile_Przekazac) AS New_Ile_Przekazac, e.GUID_PMW, MIN(e.DivisionGUIDFrom) AS Z_Wydzialu
    FROM t_elementy_kolii e JOIN crm_commisions C ON C.GUID = e.case_GUID
    WHERE e.New_Ile_Przekazac > 0 GROUP BY e.GUID_PMW ORDER BY C.nrwewn;
  WHEN 'FROM_MULTI_KOLIE_DONE' THEN
    CALL _PMW_From_Parcels(p_key, p_number, CAST(NULLIF(p_date, '') AS date));
  ELSE
    CALL _Raise_Unknown_Action('pr_przesunieciaMW_Wizard', p_action);
  END CASE //

-- t_elementy_kolii: what the ticked parcels hold. Proposed is what has not been handed over out of the parcel, as far
-- as its department still has so many pieces and the store has not got them in another way. Those of one sub-order and
-- department will go on one transfer.
CREATE OR REPLACE PROCEDURE _PMW_Elements_Of_Parcels()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_elementy_kolii (PRIMARY KEY (ID)) AS
    SELECT CAST(ROW_NUMBER() OVER (ORDER BY t.Symbol, k.Nr_kolii, k.KoliaGUID) AS int) AS ID,
           CAST('' AS char(38)) AS GUID_PMW,
           k.KoliaGUID AS Guid_kolii, k.Nr_kolii, t.Symbol AS Elem_Symbol, t.GUID AS TobGUID, t.Ilosc_J AS TobMasa,
           t.Ilosc_Seria AS Seria, SUM(p.Ile_Tob) AS Ile_w_Kolii, CAST(0 AS decimal(18,6)) AS Ile_Przekazano_Z_Kolii,
           CAST(0 AS decimal(18,6)) AS Ile_Przekazac_Z_Kolii, CAST(0 AS decimal(18,6)) AS Ile_Przekazano_ALL,
           CAST(0 AS decimal(18,6)) AS Ile_Przekazac_Pula, CAST(0 AS decimal(18,6)) AS New_Ile_Przekazac,
           CAST(_PMW_Place_Of(t.GUID) AS char(38)) AS DivisionGUIDFrom, CAST('MWG' AS char(38)) AS DivisionGUIDTo,
           t.Def_Obj,
           t.Case_GUID AS case_GUID
    FROM t_kolie_do_przekazow k JOIN pr_kolie_po p ON p.GUID_Ng = k.KoliaGUID JOIN pr_tob t ON t.GUID = p.TobGUID
    WHERE k.checked = 1 AND p.Ile_Tob > 0 GROUP BY k.KoliaGUID, t.GUID;
  CREATE OR REPLACE TEMPORARY TABLE t_pmw_gone (PRIMARY KEY (ID)) AS
    SELECT x.ID, SUM(IF(w.koliaGUID = x.Guid_kolii AND w.DivisionGUIDTo = 'MWG', w.ilosc, 0)) AS of_parcel,
           SUM(IF(w.DivisionGUIDTo = 'MWG', w.ilosc, 0)) AS of_all
    FROM t_elementy_kolii x JOIN v_pr_moved w ON w.tobGUID = x.TobGUID GROUP BY x.ID;
  UPDATE t_elementy_kolii e JOIN t_pmw_gone m ON m.ID = e.ID
    SET e.Ile_Przekazano_Z_Kolii = m.of_parcel, e.Ile_Przekazano_ALL = m.of_all,
        e.Ile_Przekazac_Pula = (SELECT IFNULL(SUM(ilosc), 0) FROM v_pr_made
                                WHERE tobGUID = e.TobGUID AND divGUID = e.DivisionGUIDFrom);
  UPDATE t_elementy_kolii SET Ile_Przekazac_Z_Kolii = GREATEST(Ile_w_Kolii - Ile_Przekazano_Z_Kolii, 0),
                              Ile_Przekazac_Pula = GREATEST(LEAST(Seria - Ile_Przekazac_Pula,
                                                                  pr_Ilosc_w_Koliach(TobGUID) - Ile_Przekazano_ALL), 0);
  UPDATE t_elementy_kolii e
    JOIN (SELECT ID, SUM(Ile_Przekazac_Z_Kolii) OVER (PARTITION BY TobGUID
                                                      ORDER BY ID) - Ile_Przekazac_Z_Kolii AS before_it
          FROM t_elementy_kolii) o ON o.ID = e.ID
    SET e.New_Ile_Przekazac = GREATEST(LEAST(e.Ile_Przekazac_Z_Kolii, e.Ile_Przekazac_Pula - o.before_it), 0);
  UPDATE t_elementy_kolii e
    JOIN (SELECT case_GUID, DivisionGUIDFrom, Def_Obj = 3 AS details, _New_GUID() AS GUID
          FROM t_elementy_kolii GROUP BY case_GUID, DivisionGUIDFrom, details) n
      ON n.case_GUID = e.case_GUID AND n.DivisionGUIDFrom = e.DivisionGUIDFrom AND n.details = (e.Def_Obj = 3)
    SET e.GUID_PMW = n.GUID;
END //

-- Makes one of the transfers. Nothing leaves a parcel twice.
CREATE OR REPLACE PROCEDURE _PMW_From_Parcels(p_transfer varchar(38), p_number varchar(50), p_day date)
BEGIN
  DECLARE v_refused text;
  CALL _Require_Transaction();
  CALL pr_TOB_Lock((SELECT MIN(case_GUID) FROM t_elementy_kolii WHERE GUID_PMW = p_transfer));
  SET v_refused = (
    SELECT GROUP_CONCAT('„', e.Elem_Symbol, '” w kolii ', e.Nr_kolii SEPARATOR ', ')
    FROM t_elementy_kolii e
    WHERE e.GUID_PMW = p_transfer
      AND e.New_Ile_Przekazac > (SELECT IFNULL(SUM(Ile_Tob), 0) FROM pr_kolie_po
                                 WHERE GUID_Ng = e.Guid_kolii AND TobGUID = e.TobGUID)
        - (SELECT IFNULL(SUM(ilosc), 0) FROM v_pr_moved
           WHERE tobGUID = e.TobGUID AND koliaGUID = e.Guid_kolii AND DivisionGUIDTo = 'MWG'));
  IF v_refused IS NOT NULL THEN
    CALL _Raise(CONCAT('Z kolii nie można przekazać więcej, niż w niej zostało: ', v_refused, '.'));
  END IF;
  CALL _PMW_New_Lines();
  INSERT INTO t_pmw_new (tobGUID, caseguid, DivisionGUIDFrom, DivisionGUIDTo, ilosc, masa, koliaGUID)
    SELECT TobGUID, case_GUID, DivisionGUIDFrom, DivisionGUIDTo, New_Ile_Przekazac,
           ROUND(New_Ile_Przekazac * TobMasa, 6), Guid_kolii
    FROM t_elementy_kolii WHERE GUID_PMW = p_transfer AND New_Ile_Przekazac <> 0 ORDER BY ID;
  CALL _PMW_Create(p_transfer, (SELECT IF(MIN(Def_Obj) = 3, 4, 8) FROM t_elementy_kolii WHERE GUID_PMW = p_transfer),
                   p_number, p_day);
END //

DELIMITER ;
