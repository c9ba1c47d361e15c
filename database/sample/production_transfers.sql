-- The columns of the hall are half done: W-1 has cut most of their details, the first columns are welded, painted and packed.
-- After: operations

DELIMITER //

-- Hands on those pieces of the elements, or all details of them.
CREATE OR REPLACE TEMPORARY TABLE sample_transfers (
  nr int PRIMARY KEY, kind int, source char(38), target char(38), number varchar(20), day int, state varchar(10), elements varchar(255)) //

INSERT INTO sample_transfers VALUES
  (1, 3, 'W-1', 'W-2', 'D/1', -12, 'CONFIRM', 'S-1=7,S-2=7'),
  (2, 3, 'W-1', 'W-2', 'D/2', -8, 'CONFIRM', 'S-3=4,S-4=4,SS-1=2'),
  (3, 3, 'W-1', 'W-2', 'D/3', -1, 'PRINTED', 'SS-2=2,SS-3=2'),
  (4, 2, 'W-2', 'W-3', 'E/1', -6, 'CONFIRM', 'S-1=7,S-2=3'),
  (5, 2, 'W-3', 'MWG', 'E/2', -2, 'CONFIRM', 'S-1=4'),
  (6, 2, 'W-3', 'MWG', 'E/3', 0, 'PRINTED', 'S-1=2') //

BEGIN NOT ATOMIC
  DECLARE v_order char(38) DEFAULT '{60000000-0000-4000-8000-000000000002}';
  DECLARE v_case char(38) DEFAULT '{60000000-0000-4000-8000-000000000003}';
  DECLARE v_parcel char(38) DEFAULT '{76000000-0000-4000-8000-000000000001}';
  DECLARE v_guid char(38);
  IF NOT EXISTS (SELECT 1 FROM crm_commisions WHERE GUID LIKE '{63000000-%') THEN
    SET @session.CurrOsobaGUID = '{10000000-0000-4000-8000-000000000003}';
    START TRANSACTION;
    FOR t IN (SELECT * FROM sample_transfers ORDER BY nr) DO
      SET v_guid = CONCAT('{63000000-0000-4000-8000-', LPAD(t.nr, 12, '0'), '}');
      CALL pr_PMW_Kreowanie_PrepareTemp(v_case, t.kind, t.source, t.target, 0, '', '', '');
      UPDATE t_pr_przesunieciaMW
        SET checked = 1, Ilosc_Wykonaj = IF(t.kind = 3, Ilosc_DoWykonania,
              0 + REGEXP_REPLACE(CONCAT(',', t.elements), CONCAT('.*,', Element_Symbol, '=([0-9]+).*'), '\\1'))
        WHERE FIND_IN_SET(Element_Symbol, REGEXP_REPLACE(t.elements, '=[0-9]+', ''));
      CALL pr_PMW_Kreowanie_Create_Przez_From_Temp(v_guid, t.number, CURRENT_DATE + INTERVAL t.day DAY);
      CALL pr_PMW_Tool(t.state, v_guid);
    END FOR;

    -- The scales at the ramp say less than the drawings.
    CALL pr_PMW_Kreowanie_PrepareTemp(v_case, 8, 'MWG', '', 1, '', '', '');
    UPDATE t_pr_przesunieciaMW SET Ilosc_Wykonaj = -38.5, opis = 'Ważenie na rampie';
    CALL pr_PMW_Kreowanie_Create_Przez_From_Temp('{63000000-0000-4000-8000-000000000007}', 'K/1', CURRENT_DATE - INTERVAL 1 DAY);

    INSERT INTO pr_kolie_ng (GUID, Nr_kolii, data_utworzenia, case_GUID, opis)
      VALUES (v_parcel, '1', CURRENT_DATE - INTERVAL 1 DAY, v_order, 'Słupy osi A, część 1');
    INSERT INTO pr_kolie_po (GUID, GUID_Ng, TobGUID, Ile_Tob, masa_nominalna)
      SELECT REPLACE(GUID, '{74', '{77'), v_parcel, GUID, 4, ROUND(4 * Ilosc_J, 6) FROM pr_tob WHERE Case_GUID = v_case AND Symbol = 'S-1';
    CALL pr_Kolie_NaliczAgg_z_pozycji(v_order);
    COMMIT;
    SET @session.CurrOsobaGUID = NULL;
  END IF;
END //

DROP TEMPORARY TABLE sample_transfers //

DELIMITER ;
