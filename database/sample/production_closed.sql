-- The span of the footbridge has gone: cut, welded, packed, sent, and closed on the departments that made it. A week later a bearing
-- did not fit its bolts, and came back for a day.
-- After: production_execution, production_transfers, production_workcards

INSERT INTO pr_tob (GUID, ParentGUID, ParentGUID_tech, Case_GUID, Def_Obj, Img_Idx, Symbol, Nazwa, Nr_Poz, Ilosc, pow_pokr_J_auto,
                    pow_pokr_proc, Asortyment, ParamA, Atest_ID, Jednostka, wsp_mas, wsp_pow, wsp_komas, Wymiar_X, Wymiar_Y, Wymiar_XYZ)
WITH objects (nr, above, kind, symbol, name, pieces, assortment, length, width) AS (VALUES
  (10000000, 0, 8, 'P-102/1/1', 'Przęsło kratowe 18 m', 1, 0, 0, 0),
  (10010000, 10000000, 1, 'KK-01', 'Przęsło kładki', 1, 0, 0, 0),
  (10010100, 10010000, 2, 'KR-1', 'Krata boczna', 2, 0, 0, 0),
  (10010101, 10010100, 3, '1', 'Pas górny', 1, 123, 18000, 0), (10010102, 10010100, 3, '2', 'Pas dolny', 1, 123, 18000, 0),
  (10010103, 10010100, 3, '3', 'Krzyżulec', 12, 122, 1700, 0),
  (10010200, 10010000, 2, 'PO-1', 'Poprzecznica', 10, 0, 0, 0),
  (10010201, 10010200, 3, '4', 'Belka', 1, 116, 2400, 0), (10010202, 10010200, 3, '5', 'Blacha końcowa', 2, 104, 220, 140),
  (10010300, 10010000, 2, 'ŁO-1', 'Gniazdo łożyska', 4, 0, 0, 0),
  (10010301, 10010300, 3, '6', 'Blacha łożyska', 1, 106, 320, 280), (10010302, 10010300, 3, '7', 'Żebro', 2, 104, 180, 120)),
keyed AS (SELECT *, IF(above = 0, '', CONCAT('{74000000-0000-4000-8000-', LPAD(above, 12, '0'), '}')) AS parent FROM objects)
SELECT CONCAT('{74000000-0000-4000-8000-', LPAD(o.nr, 12, '0'), '}'), o.parent, o.parent, '{60000000-0000-4000-8000-000000000010}', o.kind,
       o.kind % 8, o.symbol, o.name, IF(o.kind = 3, o.symbol, ''), o.pieces, o.kind = 2, o.kind = 2, IFNULL(a.GUID, ''),
       IF(o.kind = 3, 'S355J2', ''), IF(o.kind = 3, '3.1', ''), IFNULL(a.jednostka, 0), IFNULL(a.w_teor, 1), IFNULL(a.w_pow, 1),
       IFNULL(a.w_komas, 1), o.length / 1000, o.width / 1000,
       IF(o.length = 0, '', CONCAT(REPLACE(FORMAT(o.length, 0), ',', ' '), ' mm', IF(o.width = 0, '', CONCAT(' × ', o.width, ' mm'))))
FROM keyed o LEFT JOIN erp_asort_types a ON o.kind = 3 AND a.GUID = CONCAT('{42000000-0000-4000-8000-', LPAD(o.assortment, 12, '0'), '}')
ORDER BY o.nr
ON DUPLICATE KEY UPDATE GUID = pr_tob.GUID;

DELIMITER //
BEGIN NOT ATOMIC
  DECLARE v_order char(38) DEFAULT '{60000000-0000-4000-8000-000000000009}';
  DECLARE v_case char(38) DEFAULT '{60000000-0000-4000-8000-000000000010}';
  DECLARE v_shipment char(38) DEFAULT '{65000000-0000-4000-8000-000000000001}';
  DECLARE v_deviation char(38) DEFAULT '{76000000-0000-4000-8000-000000000002}';
  DECLARE v_cut, v_welded, v_sent date;
  SET v_cut = CURRENT_DATE - INTERVAL 60 DAY, v_welded = CURRENT_DATE - INTERVAL 40 DAY, v_sent = CURRENT_DATE - INTERVAL 27 DAY;
  IF NOT EXISTS (SELECT 1 FROM crm_commisions WHERE GUID = v_shipment) THEN
    SET @session.CurrOsobaGUID = '{10000000-0000-4000-8000-000000000003}';
    START TRANSACTION;
    CALL _TOB_Recalc(v_case);
    CALL _TOP_New_Operations();
    INSERT INTO t_top_new (TobGUID, rcpoGUID, input)
      SELECT t.GUID, CONCAT('{75000000-0000-4000-8000-', LPAD(s.seq, 12, '0'), '}'),
             CASE s.seq WHEN 1 THEN 0.2 WHEN 2 THEN 0.1 WHEN 5 THEN ROUND(0.5 + t.Ilosc_J / 300, 1) ELSE ROUND(1 + t.Ilosc_J / 40, 1) END
      FROM pr_tob t JOIN seq_1_to_6 s
        ON CASE WHEN t.Def_Obj = 2 THEN s.seq IN (5, 6) WHEN t.Def_Obj = 3 THEN s.seq = IF(t.Wymiar_Y = 0, 1, 2) END
      WHERE t.Case_GUID = v_case ORDER BY t.GUID, s.seq;
    CALL _TOP_Add_Operations();
    CALL pr_TOB_Ustaw_Marszruty(v_case, '');
    UPDATE pr_tob SET Status_Tob = 1, Status_Top = 1 WHERE Case_GUID = v_case AND Def_Obj <> 8;

    -- W-1 cuts by work-execution cards, W-2 welds by work cards; all of it is done.
    CREATE OR REPLACE TEMPORARY TABLE t_krw AS SELECT 'D' AS TypKarty;
    CREATE OR REPLACE TEMPORARY TABLE t_krw_orders AS SELECT v_case AS GUID, 1 AS Checked;
    CREATE OR REPLACE TEMPORARY TABLE t_krw_stages AS SELECT '' AS Etap, 1 AS Checked;
    CALL _KRz_Wizard_Departments();
    UPDATE t_krw_departments SET Checked = 1;
    CALL _KRz_Wizard_Cards();
    CALL _KRz_Wizard_Issue();
    UPDATE pr_krng SET DataWyst = v_cut - INTERVAL 5 DAY WHERE PodZlecGUID = v_case;
    CALL _KRz_New_Booking();
    INSERT INTO t_krz_booking (krngGUID, krpoGUID, pieces, hours, area, workgroup, day)
      SELECT krngGUID, GUID, Seria, TimeCaps, AreaGUID, WorkgroupGUID, v_cut FROM pr_krpo WHERE PodzlecGUID = v_case;
    CALL _KRz_Book();

    CREATE OR REPLACE TEMPORARY TABLE t_kp_orders (PRIMARY KEY (GUID)) AS SELECT v_case AS GUID, 1 AS Checked;
    CREATE OR REPLACE TEMPORARY TABLE t_kp_departments (PRIMARY KEY (GUID)) AS
      SELECT GUID, Symbol = 'W-2' AS Checked FROM erp_division_schema WHERE `Type` = 'WPROD';
    CALL _Work_Cards_Prepare(0);
    CALL _Work_Cards_Issue();
    FOR k IN (SELECT commision_guid, areaGUID, pula FROM t_kp_cards WHERE Checked <> 0) DO
      UPDATE crm_commisions SET Data = v_cut, StartTime = v_cut, EndTime = v_sent, DeadLine = v_sent
        WHERE GUID = k.commision_guid;
      CALL pr_KartaPracy_Log_Insert(k.commision_guid, 0, k.pula, k.areaGUID, 0, v_welded);
      CALL pr_KartaPracy_Log_Resume(k.commision_guid, FALSE);
    END FOR;

    FOR t IN (WITH steps (nr, kind, source, target, number, day) AS (VALUES
                (1, 3, 'W-1', 'W-2', 'D/1', v_cut + INTERVAL 2 DAY), (2, 2, 'W-2', 'MWG', 'E/1', v_welded + INTERVAL 3 DAY))
              SELECT *, CONCAT('{65000000-0000-4000-8000-', LPAD(100 + nr, 12, '0'), '}') AS GUID FROM steps ORDER BY nr) DO
      CALL pr_PMW_Kreowanie_PrepareTemp(v_case, t.kind, t.source, t.target, 0, '', '', '');
      UPDATE t_pr_przesunieciaMW SET checked = 1, Ilosc_Wykonaj = Ilosc_DoWykonania;
      CALL pr_PMW_Kreowanie_Create_Przez_From_Temp(t.GUID, t.number, t.day);
      CALL pr_PMW_Tool('CONFIRM', t.GUID);
    END FOR;

    -- A parcel for each kind of element, all on one lorry.
    DO crm_Create_Commision(v_shipment, 13, 3, '', '', 0, 'Przęsło kładki, dostawa na budowę', '', v_order, '', '', '', '');
    UPDATE crm_commisions SET Data = v_sent, StartTime = v_sent, EndTime = v_sent, DeadLine = v_sent, `Status` = 3, Progress = 100 WHERE GUID = v_shipment;
    INSERT INTO spedycje (GUID, nr_wz, nr_tr, adresat_nazwa, osoba_odbiorca, osoba_wystawil)
      SELECT v_shipment, 'WZ 1/K-102', 'PGN 4K21', k.nazwa, 'Kierownik budowy', 'Piotr Wójcik'
      FROM zlec z JOIN kontrah k ON k.GUID = z.kontrguid WHERE z.GUID = v_order;
    INSERT INTO pr_kolie_ng (GUID, Nr_kolii, data_utworzenia, case_GUID, opis, GUID_WZ)
      SELECT REPLACE(GUID, '{74', '{66'), ROW_NUMBER() OVER (ORDER BY GUID), v_sent - INTERVAL 1 DAY, v_order, Nazwa, v_shipment
      FROM pr_tob WHERE Case_GUID = v_case AND Def_Obj = 2;
    INSERT INTO pr_kolie_po (GUID, GUID_Ng, TobGUID, Ile_Tob, masa_nominalna)
      SELECT REPLACE(GUID, '{74', '{67'), REPLACE(GUID, '{74', '{66'), GUID, Ilosc_Seria, ilosc_C_total FROM pr_tob
      WHERE Case_GUID = v_case AND Def_Obj = 2;
    CALL pr_Kolie_NaliczAgg_z_pozycji(v_order);
    CALL pr_przesunieciaMW_Rebuild_Przekazy_z_Sped(0, v_shipment);

    FOR l IN (SELECT divGUID FROM crm_div_links WHERE commisionGUID = v_case) DO
      CALL pr_div_links_Tool('CLOSE', v_case, l.divGUID, v_sent, '', '', '');
    END FOR;

    INSERT INTO pr_tob (GUID, ParentGUID, ParentGUID_tech, Case_GUID, Def_Obj, Img_Idx, nr_zmiany, Nazwa, Typ_Zmiany, date_loco, ParamA, ParamB,
                        Uwagi, uwagi_techn, OsobaGUID)
      SELECT v_deviation, GUID, GUID, v_case, -4, 6, 'OD-2', 'Otwory gniazda łożyska ŁO-1', 'O', v_sent + INTERVAL 7 DAY, 'KK-01', 'K',
             'Otwory fi 22 rozwiercić na fi 26.', 'Bez zmian materiału.', '{10000000-0000-4000-8000-000000000005}'
      FROM pr_tob WHERE Case_GUID = v_case AND Def_Obj = 8;
    CALL _TOP_New_Operations();
    INSERT INTO t_top_new (TobGUID, rcpoGUID, input) VALUES (v_deviation, '{75000000-0000-4000-8000-000000000007}', 3.5);
    CALL _TOP_Add_Operations();
    UPDATE zmpo SET rodzaj_typ = 1 WHERE TobGUID = v_deviation;
    CALL _Work_Cards_Prepare(0);
    CALL _Work_Cards_Issue();
    FOR k IN (SELECT commision_guid, areaGUID, pula FROM t_kp_cards WHERE Checked <> 0) DO
      UPDATE crm_commisions SET Data = v_sent + INTERVAL 7 DAY, StartTime = v_sent + INTERVAL 7 DAY, EndTime = v_sent + INTERVAL 8 DAY,
                                DeadLine = v_sent + INTERVAL 8 DAY WHERE GUID = k.commision_guid;
      CALL pr_KartaPracy_Log_Insert(k.commision_guid, 0, k.pula, k.areaGUID, 0, v_sent + INTERVAL 8 DAY);
      CALL pr_KartaPracy_Log_Resume(k.commision_guid, FALSE);
    END FOR;
    COMMIT;
    SET @session.CurrOsobaGUID = NULL;
  END IF;
END //
DELIMITER ;
