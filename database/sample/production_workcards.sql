-- The hall's steel in the shop: the columns are half welded and in part painted, the girders have just got their cards. A
-- base plate came out with too narrow holes, which is work of its own.
-- After: operations, teams

DELIMITER //
BEGIN NOT ATOMIC
  DECLARE v_columns, v_roof, v_deviation, v_root char(38);
  SET v_columns = '{60000000-0000-4000-8000-000000000003}', v_roof = '{60000000-0000-4000-8000-000000000004}',
      v_deviation = '{76000000-0000-4000-8000-000000000001}';
  IF NOT EXISTS (SELECT 1 FROM pr_tob WHERE GUID = v_deviation) THEN
    SET @session.CurrOsobaGUID = '{10000000-0000-4000-8000-000000000001}';
    START TRANSACTION;
    SET v_root = pr_GetPersistantTOB_ForCase_GUID(v_columns, 8, FALSE);
    INSERT INTO pr_tob (GUID, ParentGUID, ParentGUID_tech, Case_GUID, Def_Obj, Img_Idx, nr_zmiany, Nazwa, Typ_Zmiany, date_loco,
                        ParamA, ParamB, Uwagi, uwagi_techn, OsobaGUID)
      VALUES (v_deviation, v_root, v_root, v_columns, -4, 6, 'OD-1', 'Otwory w blachach podstawy słupów S-1', 'O',
              CURRENT_DATE - INTERVAL 6 DAY, 'KS-01', 'K', 'Otwory fi 27 rozwiercić na fi 33 pod kotwy M30.', 'Bez zmian materiału.',
              '{10000000-0000-4000-8000-000000000005}');
    CALL _TOP_New_Operations();
    INSERT INTO t_top_new (TobGUID, rcpoGUID, input) VALUES
      (v_deviation, '{75000000-0000-4000-8000-000000000007}', 5.5), (v_deviation, '{75000000-0000-4000-8000-000000000006}', 8);
    CALL _TOP_Add_Operations();
    UPDATE zmpo SET rodzaj_typ = 1 WHERE TobGUID = v_deviation;

    -- Cutting and machining has cards of another kind.
    CREATE OR REPLACE TEMPORARY TABLE t_kp_orders (PRIMARY KEY (GUID)) AS
      SELECT GUID, 1 AS Checked FROM crm_commisions WHERE GUID IN (v_columns, v_roof);
    CREATE OR REPLACE TEMPORARY TABLE t_kp_departments (PRIMARY KEY (GUID)) AS
      SELECT GUID, Symbol <> 'W-1' AS Checked FROM erp_division_schema WHERE `Type` = 'WPROD';
    CALL _Work_Cards_Prepare(0);
    CALL _Work_Cards_Issue();
    UPDATE crm_commisions k JOIN t_kp_cards c ON c.commision_guid = k.GUID
      SET k.Data = k.Data - INTERVAL 8 DAY, k.StartTime = k.StartTime - INTERVAL 8 DAY WHERE c.PodzlecGUID = v_columns;

    -- Booked from day to day, a part of each card's hours.
    SET @session.CurrOsobaGUID = '{10000000-0000-4000-8000-000000000003}';
    FOR w IN (SELECT k.commision_guid, k.areaGUID, d.seq AS ago, ROUND(k.pula * s.share / 5, 1) AS hours
              FROM t_kp_cards k JOIN erp_area_nodes g ON g.GUID = k.areaGUID
                JOIN (SELECT 'SP1' AS centre, 0.7 AS share UNION ALL SELECT 'SP2', 0.5 UNION ALL SELECT 'MAL', 0.2) s ON s.centre = g.Symbol
                JOIN seq_1_to_5 d
              WHERE k.PodzlecGUID = v_columns AND k.ObunGUID = '' ORDER BY d.seq DESC, k.ID) DO
      CALL pr_KartaPracy_Log_Insert(w.commision_guid, 0, w.hours, w.areaGUID, 0, CURRENT_DATE - INTERVAL w.ago DAY);
    END FOR;
    FOR k IN (SELECT commision_guid, areaGUID, pula, ObunGUID FROM t_kp_cards WHERE PodzlecGUID = v_columns) DO
      IF k.ObunGUID <> '' THEN
        CALL pr_KartaPracy_Log_Insert(k.commision_guid, 0, k.pula, k.areaGUID, 0, CURRENT_DATE - INTERVAL 2 DAY);
      END IF;
      CALL pr_KartaPracy_Log_Resume(k.commision_guid, FALSE);
    END FOR;
    COMMIT;
    SET @session.CurrOsobaGUID = NULL;
  END IF;
END //
DELIMITER ;
