-- The technology of the hall: the columns are finished, the roof has that of its girders, the purlins have none yet.
-- After: company, construction

INSERT INTO hr_unitprice_rate (kod, nazwa, kwota, Jednostka) VALUES
  ('OBR', 'Obróbka', 95, 3), ('CNC', 'Wypalanie', 180, 3), ('SPAW', 'Składanie i spawanie', 120, 3),
  ('MAL', 'Malarnia', 110, 3), ('POM', 'Prace pomocnicze', 70, 3)
ON DUPLICATE KEY UPDATE kod = hr_unitprice_rate.kod;

-- The technologist types the hours of one piece, but for drilling the holes and for welding the metres of seam.
INSERT INTO rcpo (GUID, towrsymb, opis, Top_oper_def_type, Res_Type, IsTop, areaGUID, jednostka, pr_jednostka_in, Ilosc, TPZ,
                  UnitPrice_Rate, cena_kalulacyjna)
WITH definitions (nr, symbol, name, centre, input, norm, setup, rate) AS (VALUES
  (1, 'CP', 'Cięcie piłą', 11, 0, 1, 0.15, 'OBR'), (2, 'WP', 'Wypalanie plazmą', 12, 0, 1, 0.25, 'CNC'),
  (3, 'WI', 'Wiercenie otworów', 11, 1, 0.02, 0.2, 'OBR'), (4, 'GR', 'Gratowanie', 12, 0, 1, 0, 'POM'),
  (5, 'SK', 'Składanie', 21, 0, 1, 0.5, 'SPAW'), (6, 'SP', 'Spawanie MAG', 22, 14, 0.22, 0.3, 'SPAW'),
  (7, 'CZ', 'Czyszczenie spoin', 22, 0, 1, 0, 'POM'), (8, 'MP', 'Montaż próbny', 21, 0, 1, 1, 'SPAW'))
SELECT CONCAT('{75000000-0000-4000-8000-', LPAD(nr, 12, '0'), '}'), symbol, name, 'O', 'W', 1,
       CONCAT('{40000000-0000-4000-8000-', LPAD(centre, 12, '0'), '}'), 3, input, norm, setup, kod, kwota
FROM definitions JOIN hr_unitprice_rate ON kod = rate
ON DUPLICATE KEY UPDATE GUID = rcpo.GUID;

-- Hours for a tonne, a square metre or a piece.
UPDATE rcpo P JOIN (WITH norms (GUID, centre, input, norm, rate) AS (VALUES
    ('rcpo_KPL', 21, 4, 0.6, 'POM'), ('rcpo_LAP', 31, 5, 0.05, 'MAL'), ('rcpo_LAP1', 31, 5, 0.04, 'MAL'),
    ('rcpo_LS', 31, 5, 0.03, 'MAL'), ('rcpo_MH_MR', 31, 5, 0.09, 'MAL'), ('rcpo_PAL', 22, 4, 1.8, 'OBR'),
    ('rcpo_PAL1', 22, 4, 1.2, 'OBR'), ('rcpo_PAL2', 22, 4, 0.8, 'OBR'), ('rcpo_PAL3', 22, 4, 0.6, 'OBR'),
    ('rcpo_RC3', 22, 1, 0.05, 'POM'), ('rcpo_TR', 21, 4, 0.4, 'POM')) SELECT * FROM norms) n ON n.GUID = P.GUID
  JOIN hr_unitprice_rate r ON r.kod = n.rate
  SET P.areaGUID = CONCAT('{40000000-0000-4000-8000-', LPAD(n.centre, 12, '0'), '}'), P.jednostka = 3,
      P.pr_jednostka_in = n.input, P.Ilosc = n.norm, P.UnitPrice_Rate = r.kod, P.cena_kalulacyjna = r.kwota
  WHERE P.areaGUID = '';

DELIMITER //
BEGIN NOT ATOMIC
  DECLARE v_columns, v_roof, v_girders, v_gable, v_gate char(38);
  SET v_columns = '{60000000-0000-4000-8000-000000000003}', v_roof = '{60000000-0000-4000-8000-000000000004}',
      v_girders = '{74000000-0000-4000-8000-000004010000}', v_gable = '{74000000-0000-4000-8000-000003020000}',
      v_gate = '{74000000-0000-4000-8000-000003029900}';
  IF NOT EXISTS (SELECT 1 FROM zmpo WHERE idnNG IN (v_columns, v_roof) AND TobGUID <> '') THEN
    START TRANSACTION;
    FOR d IN (SELECT Case_GUID, MIN(GUID) AS GUID, Rysunek_GUID, Nr_Poz, Asortyment FROM pr_tob
              WHERE Def_Obj = 3 AND (Case_GUID = v_columns OR Rysunek_GUID = v_girders)
              GROUP BY Case_GUID, Rysunek_GUID, Nr_Poz, Asortyment HAVING COUNT(*) > 1) DO
      CALL pr_seria_Create_Seria_For_Rys(d.Case_GUID, d.GUID, d.Rysunek_GUID, d.Nr_Poz, d.Asortyment);
    END FOR;
    IF NOT EXISTS (SELECT 1 FROM pr_tob WHERE GUID = v_gate) THEN
      CALL pr_TOB_Podzespol_Create(v_gate, v_gable, 'PZ-1', 'Rama bramy');
      CALL pr_TOB_Podzespol_Add_To_Podzespol(v_gate, '{74000000-0000-4000-8000-000003020200}', TRUE);
      CALL pr_TOB_Podzespol_Add_To_Podzespol(v_gate, '{74000000-0000-4000-8000-000003020400}', TRUE);
      CALL _TOB_Recalc(v_columns);
    END IF;

    -- Plates are burnt out and deburred, sections sawn; what is bolted is drilled. Elements are put together and welded.
    CALL _TOP_New_Operations();
    INSERT INTO t_top_new (TobGUID, rcpoGUID, input)
      SELECT * FROM (
        SELECT t.GUID, CONCAT('{75000000-0000-4000-8000-', LPAD(s.seq, 12, '0'), '}') AS definition, CASE
            WHEN t.Def_Obj = -3 THEN IF(s.seq = 8, 3.5, NULL)
            WHEN t.Def_Obj = 2 THEN CASE s.seq WHEN 5 THEN ROUND(0.2 + t.Ilosc_J / 500, 2)
                                               WHEN 6 THEN ROUND(0.6 + t.Ilosc_J / 60, 1)
                                               WHEN 7 THEN ROUND(0.05 + t.Ilosc_J / 2500, 2) END
            WHEN s.seq = 3 THEN IF(t.Nazwa RLIKE '^(Blacha|Stolik)', IF(t.Ilosc_J > 8, 4, 2), NULL)
            WHEN t.Wymiar_Y = 0 THEN IF(s.seq = 1, ROUND(0.03 + t.wsp_mas / 400, 2), NULL)
            WHEN s.seq = 2 THEN ROUND(0.01 + (t.Wymiar_X + t.Wymiar_Y) * t.wsp_mas / 2500, 2)
            WHEN s.seq = 4 THEN ROUND(0.01 + (t.Wymiar_X + t.Wymiar_Y) / 20, 2) END AS input
        FROM pr_tob t JOIN seq_1_to_8 s
        WHERE (t.Case_GUID = v_columns OR t.Rysunek_GUID = v_girders) AND t.Def_Obj IN (2, 3, -2, -3) AND t.GUID_serii = '') planned
      WHERE input IS NOT NULL ORDER BY GUID, definition;
    CALL _TOP_Add_Operations();

    CALL pr_TOP_WSK_Create_(v_columns, '', 'rcpo_KPL', '', (SELECT ROUND(SUM(ilosc_C_total) / 1000, 6) FROM pr_tob
                                                            WHERE Case_GUID = v_columns AND Def_Obj = 2), 1, 0, '', TRUE);
    CALL pr_TOP_WSK_Create_MH_MR(v_columns);
    -- Of many equal ones two are marked.
    UPDATE pr_tob SET Ilosc_do_cechowania = IF(Ilosc > 6, 2, Ilosc) WHERE Case_GUID = v_columns AND Def_Obj = 2;
    CALL pr_TOP_WSK_Create_RC(v_columns);
    CALL pr_TOB_Ustaw_Marszruty(v_roof, '');
    UPDATE pr_tob SET Status_Top = 1 WHERE Case_GUID = v_columns AND Def_Obj <> 8;
    COMMIT;
  END IF;
END //
DELIMITER ;
