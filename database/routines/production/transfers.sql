-- Transfers between departments: an event of kind 14 (4 details, 8 elements, 9 a correction of masses) with its lines
-- in pr_przesuniecie_mw. Each line also is a row of v_pr_received, in which the receiver settles it.
--
-- Whoever changes lines locks their sub-orders first (pr_TOB_Lock), so that two foremen never hand on the same piece.

DELIMITER //

-- Makes the empty table of lines that _PMW_Create is to write.
CREATE OR REPLACE PROCEDURE _PMW_New_Lines()
  CREATE OR REPLACE TEMPORARY TABLE t_pmw_new (
    nr int AUTO_INCREMENT PRIMARY KEY, tobGUID char(38) NOT NULL, caseguid char(38) NOT NULL,
    DivisionGUIDFrom char(38) NOT NULL, DivisionGUIDTo char(38) NOT NULL DEFAULT '',
    ilosc decimal(18,6) NOT NULL DEFAULT 0,
    masa decimal(18,6) NOT NULL DEFAULT 0, opis varchar(255) NOT NULL DEFAULT '',
    koliaGUID char(38) NOT NULL DEFAULT '',
    GUID_WZ char(38) NOT NULL DEFAULT '', KEY (tobGUID)) //

-- One transfer of all lines in t_pmw_new, which are of one sub-order. What follows from a shipment has happened: no
-- closing refuses it, nobody confirms or settles it.
CREATE OR REPLACE PROCEDURE _PMW_Create(p_guid varchar(38), p_subkind int, p_number varchar(64), p_day date)
BEGIN
  DECLARE v_case, v_from, v_to, v_shipment varchar(38);
  DECLARE v_pieces decimal(18,6);
  DECLARE v_day date DEFAULT IFNULL(p_day, CURRENT_DATE);
  CALL _Require_Transaction();
  IF @session.CurrOsobaGUID IS NULL THEN
    CALL _Raise('Nikt nie jest zalogowany.');
  END IF;
  SELECT MIN(caseguid), MIN(DivisionGUIDFrom), MIN(DivisionGUIDTo), MIN(GUID_WZ), SUM(ilosc)
    INTO v_case, v_from, v_to, v_shipment, v_pieces FROM t_pmw_new;
  IF v_case IS NULL THEN
    CALL _Raise('Nie wybrano niczego do przekazania.');
  ELSEIF EXISTS (SELECT 1 FROM t_pmw_new WHERE ilosc < 0 OR (ilosc = 0 AND p_subkind <> 9)) THEN
    CALL _Raise('Przekazać można tylko dodatnią ilość.');
  ELSEIF p_subkind = 9 AND v_day > CURRENT_DATE THEN
    CALL _Raise_For('data', 'Data korekty mas jest późniejsza niż dzisiejsza.');
  END IF;
  CALL pr_TOB_Lock(v_case);
  IF v_shipment = '' THEN
    CALL _div_links_Check_Open(v_case, v_from, v_day);
    CALL _Month_Check_Approved(v_day);
  END IF;

  INSERT INTO crm_commisions (GUID, Rodzaj, PodRodzaj, source, nrwewn, Temat, Data, StartTime, EndTime, DeadLine,
                              `Status`,
                              Progress, case_guid, pr_ilosc, pr_ilosc_work)
    SELECT p_guid, 14, p_subkind, IF(p_subkind = 8, 2, 0), p_number,
           CONCAT(CASE p_subkind WHEN 4 THEN 'Przekaz detali ' WHEN 8 THEN 'Przekaz elementów ' ELSE 'Korekta mas ' END,
                  IFNULL(f.Symbol, v_from), CASE WHEN p_subkind = 9 THEN '' WHEN v_to = '' THEN ' → wysyłka'
                                                 ELSE CONCAT(' → ', IFNULL(t.Symbol, v_to)) END),
           v_day, v_day, v_day, v_day, IF(v_shipment = '', 1, 3), IF(v_shipment = '', 0, 100), v_case, v_pieces,
           IF(v_shipment = '', 0, v_pieces)
    FROM (SELECT 1) one LEFT JOIN erp_division_schema f ON f.GUID = v_from
      LEFT JOIN erp_division_schema t ON t.GUID = v_to;
  DO crm_Insert_crm_usr_links(p_guid, @session.CurrOsobaGUID, 0, 0);
  CALL _Events_Sum(p_guid);
  CALL _PMW_Add_Lines(p_guid);
END //

CREATE OR REPLACE PROCEDURE _PMW_Add_Lines(p_guid varchar(38))
BEGIN
  INSERT INTO pr_przesuniecie_mw (GUID, GUID_Ng, tobGUID, caseguid, DivisionGUIDFrom, DivisionGUIDTo, ilosc, masa, opis,
                                  koliaGUID, GUID_WZ, powrot)
    SELECT _New_GUID(), p_guid, n.tobGUID, n.caseguid, n.DivisionGUIDFrom, n.DivisionGUIDTo, n.ilosc, n.masa, n.opis,
           n.koliaGUID, n.GUID_WZ,
           n.DivisionGUIDTo <> 'MWG' AND EXISTS (
             SELECT 1 FROM v_pr_moved m WHERE m.tobGUID = n.tobGUID AND m.powrot = 0
               AND m.DivisionGUIDFrom = n.DivisionGUIDTo AND m.DivisionGUIDTo = n.DivisionGUIDFrom)
    FROM t_pmw_new n ORDER BY n.nr;
  INSERT INTO zmpo (GUID, rodzaj, MagTyp, Commision_GUID, TobGUID, towrsymb, towrnazwa, ilosc, waga)
    SELECT w.GUID, 98, 4, p_guid, w.tobGUID, LEFT(t.Symbol, 100), t.Nazwa, w.ilosc, w.masa
    FROM pr_przesuniecie_mw w JOIN pr_tob t ON t.GUID = w.tobGUID
    WHERE w.GUID_Ng = p_guid AND w.GUID_WZ = '' AND w.ilosc > 0;
  CALL _PMW_Check_Pieces(p_guid);
  CALL _PMW_Check_Mass(p_guid);
END //

-- A correction takes no more than there is. The sub-order is locked.
CREATE OR REPLACE PROCEDURE _PMW_Check_Mass(p_guid varchar(38))
BEGIN
  DECLARE v_left decimal(18,6) DEFAULT (
    SELECT SUM(m.masa)
    FROM (SELECT DISTINCT caseguid, DivisionGUIDFrom FROM pr_przesuniecie_mw
          WHERE GUID_Ng = p_guid AND ilosc = 0 AND masa < 0) own
      JOIN v_pr_made m ON m.caseguid = own.caseguid AND m.divGUID = own.DivisionGUIDFrom);
  IF v_left < 0 THEN
    CALL _Raise_For('masa', CONCAT('Korekta odejmuje o ', _Statement_Amount(-v_left, 2), ' kg więcej, niż wykonano.'));
  END IF;
END //

-- Pieces of an object that a department has handed on as something else: details within the elements that it has made of
-- them, elements as their details. What has come in whole may go on so.
CREATE OR REPLACE FUNCTION _PMW_Gone_Otherwise(p_tob_guid varchar(38), p_division varchar(38))
  RETURNS decimal(18,6) READS SQL DATA
BEGIN
  DECLARE v_element varchar(38) DEFAULT (SELECT IF(Def_Obj = 3, ParentGUID, GUID) FROM pr_tob WHERE GUID = p_tob_guid);
  DECLARE v_here decimal(18,6) DEFAULT (
    SELECT IFNULL(SUM(IF(DivisionGUIDTo = p_division, ilosc, -ilosc)), 0) FROM v_pr_moved
    WHERE tobGUID = v_element AND p_division IN (DivisionGUIDFrom, DivisionGUIDTo));
  IF p_division = 'MWG' THEN
    RETURN 0;
  ELSEIF v_element <> p_tob_guid THEN
    RETURN GREATEST(-v_here, 0) * (SELECT Ilosc FROM pr_tob WHERE GUID = p_tob_guid);
  END IF;
  RETURN GREATEST(0, -v_here
    - (SELECT IFNULL(SUM(ilosc), 0) FROM v_pr_made WHERE tobGUID = v_element AND divGUID = p_division)
    + (SELECT IFNULL(MAX(elements), 0)
       FROM (SELECT CEILING(SUM(m.ilosc) / d.Ilosc) AS elements
             FROM pr_tob d JOIN v_pr_made m ON m.tobGUID = d.GUID AND m.divGUID = p_division
             WHERE d.ParentGUID = v_element AND d.Def_Obj = 3 AND d.Ilosc > 0 GROUP BY d.GUID) details));
END //

-- No department hands on more pieces of an object than there are, or sends back more than it got, and the finished
-- goods' store none that have not come in. The sub-order is locked.
CREATE OR REPLACE PROCEDURE _PMW_Check_Pieces(p_guid varchar(38))
BEGIN
  DECLARE v_refused text DEFAULT (
    SELECT GROUP_CONCAT('„', Symbol, '”: z wydziału ', division, ' można przekazać najwyżej ',
                        FLOOR(GREATEST(there, 0)),
                        ' szt.' ORDER BY Symbol SEPARATOR '\n')
    FROM (SELECT t.Symbol, own.DivisionGUIDFrom AS division, own.going, CASE
            WHEN own.DivisionGUIDFrom = 'MWG' THEN
              (SELECT IFNULL(SUM(IF(DivisionGUIDTo = 'MWG', ilosc, 0) - IF(DivisionGUIDFrom = 'MWG', ilosc, 0)), 0)
               FROM v_pr_moved
               WHERE tobGUID = own.tobGUID AND GUID_Ng <> p_guid)
            WHEN own.powrot THEN
              (SELECT IFNULL(SUM(ilosc), 0) FROM v_pr_made WHERE tobGUID = own.tobGUID AND divGUID = own.DivisionGUIDTo
               AND GUID_Ng <> p_guid)
            ELSE t.Ilosc_Seria -
              (SELECT IFNULL(SUM(ilosc), 0) FROM v_pr_made WHERE tobGUID = own.tobGUID
               AND divGUID = own.DivisionGUIDFrom AND GUID_Ng <> p_guid)
              - IF(own.GUID_WZ = '', _PMW_Gone_Otherwise(own.tobGUID, own.DivisionGUIDFrom), 0)
            END AS there
          FROM (SELECT tobGUID, DivisionGUIDFrom, DivisionGUIDTo, powrot, GUID_WZ, SUM(ilosc) AS going
                FROM pr_przesuniecie_mw WHERE GUID_Ng = p_guid AND ilosc > 0
                GROUP BY tobGUID, DivisionGUIDFrom, DivisionGUIDTo, powrot, GUID_WZ) own
            JOIN pr_tob t ON t.GUID = own.tobGUID
          HAVING going > there) too_much);
  IF v_refused IS NOT NULL THEN
    CALL _Raise(CONCAT('Tylu sztuk nie ma.\n', v_refused));
  END IF;
END //

-- Pieces that are taken back must not have gone on: with a shipment from the finished goods' store, or once more from a
-- department that had got them back. The sub-order is locked.
CREATE OR REPLACE PROCEDURE _PMW_Check_Gone_On(p_guid varchar(38))
BEGIN
  DECLARE v_refused text DEFAULT (
    SELECT GROUP_CONCAT(DISTINCT '„', t.Symbol, '”' ORDER BY t.Symbol SEPARATOR ', ')
    FROM (SELECT DISTINCT tobGUID, DivisionGUIDTo, powrot FROM pr_przesuniecie_mw WHERE GUID_Ng = p_guid) own
      JOIN pr_tob t ON t.GUID = own.tobGUID
    WHERE own.DivisionGUIDTo = 'MWG'
      AND 0 > (SELECT SUM(IF(DivisionGUIDTo = 'MWG', ilosc, 0) - IF(DivisionGUIDFrom = 'MWG', ilosc, 0))
               FROM v_pr_moved WHERE tobGUID = own.tobGUID)
       OR own.powrot AND t.Ilosc_Seria < (SELECT SUM(ilosc) FROM v_pr_made
                                          WHERE tobGUID = own.tobGUID AND divGUID = own.DivisionGUIDTo));
  IF v_refused IS NOT NULL THEN
    CALL _Raise(CONCAT('Tych sztuk nie można wycofać, bo przekazano je już dalej albo wyjechały ze spedycją: ',
                       v_refused, '.'));
  END IF;
END //

-- A designer cannot take away pieces that the shop floor has handed on or packed already.
CREATE OR REPLACE PROCEDURE _PMW_Check_Order(p_case_guid varchar(38))
BEGIN
  DECLARE v_refused text DEFAULT (
    SELECT GROUP_CONCAT('„', Symbol, '” (', FLOOR(used), ' szt.)' ORDER BY Symbol SEPARATOR ', ')
    FROM (SELECT t.Symbol, MAX(gone.pieces) AS used
          FROM (SELECT tobGUID, SUM(ilosc) AS pieces FROM v_pr_made WHERE caseguid = p_case_guid
                GROUP BY tobGUID, divGUID
                UNION ALL
                SELECT p.TobGUID, SUM(p.Ile_Tob) FROM pr_tob t JOIN pr_kolie_po p ON p.TobGUID = t.GUID
                WHERE t.Case_GUID = p_case_guid GROUP BY t.GUID) gone
            JOIN pr_tob t ON t.GUID = gone.tobGUID
          GROUP BY t.GUID HAVING used > MIN(t.Ilosc_Seria)) too_many);
  IF v_refused IS NOT NULL THEN
    CALL _Raise(CONCAT('Tylu sztuk nie można odjąć, bo są już na przekazach albo w koliach: ', v_refused, '.'));
  END IF;
END //

-- What a department can hand on: the object's pieces (of the finished goods' store those that have come in) less those
-- that have left it already. Kind 2 is elements, 3 details (of a work centre, an assortment, or with that last
-- operation), 8 the whole for a correction of masses.
CREATE OR REPLACE PROCEDURE pr_PMW_Kreowanie_PrepareTemp(p_case_guid varchar(38), p_def_obj int,
                                                         p_from_guid varchar(38),
                                                         p_to_guid varchar(38), p_show_all int, p_area_guid varchar(38),
                                                         p_assortment varchar(38), p_operation_guid varchar(38))
BEGIN
  SET p_from_guid = _Whole_Department(p_from_guid), p_to_guid = _Whole_Department(p_to_guid);
  IF p_from_guid = p_to_guid THEN
    CALL _Raise('Przekaz prowadzi z jednego wydziału do innego. Wybierz dwa różne wydziały.');
  END IF;
  CREATE OR REPLACE TEMPORARY TABLE t_pr_przesunieciaMW (PRIMARY KEY (TobGUID)) AS
    SELECT 0 AS checked, IFNULL(d.Symbol, '') AS WydzialSymbol, t.Rysunek_Symbol,
           t.Symbol AS TobSymbol, t.Nazwa AS TobNazwa, t.Asortyment_Nazwa, t.ParamA_Str AS gat_stali,
           t.Wymiar_XYZ AS Wymiar_XYZ_Str, t.Ilosc, t.Ilosc_Seria,
           CAST(IF(p_from_guid = 'MWG', IFNULL(s.pieces, 0), m.pieces) AS decimal(18,6)) AS Ilosc_Wykonana,
           CAST(IF(p_from_guid = 'MWG', m.pieces - IFNULL(s.pieces, 0),
                   t.Ilosc_Seria - m.pieces) AS decimal(18,6)) AS Ilosc_DoWykonania,
           CAST(0 AS decimal(18,6)) AS Ilosc_Wykonaj,
           made.marszruta AS marszruta_op, t.Ilosc_J, t.Atest_ID_Str AS atest, p_area_guid AS AreaGUID,
           p_from_guid AS DivisionGUIDFrom, p_to_guid AS DivisionGUIDTo, t.Rysunek_GUID, t.Rysunek_Nazwa,
           t.Element_GUID,
           t.Element_Nazwa, t.Element_Symbol, k.to_do AS krz_Ile_jeszcze,
           IF(k.hours > 0, CONCAT(ROUND(100 * k.hours_done / k.hours), '%'), '') AS krz_Ile_jeszcze_str,
           IFNULL(k.centres, '') AS krz_ZrobionoInfo,
           IFNULL(ROUND(100 * k.hours_done / NULLIF(k.hours, 0), 2), 0) AS krz_wyk_proc,
           CAST('' AS char(4000)) AS krz_detale_przekazane, CAST('' AS char(255)) AS opis, t.Def_Obj, t.Case_GUID,
           t.GUID AS TobGUID
    FROM v_pr_tob t
      JOIN pr_tob made ON made.GUID = IF(t.GUID_serii = '', t.GUID, t.GUID_serii)
      LEFT JOIN erp_division_schema d ON d.GUID = p_from_guid
      JOIN (SELECT o.GUID, _PMW_Gone_Otherwise(o.GUID, p_from_guid) + IFNULL(SUM(w.ilosc), 0) AS pieces
            FROM pr_tob o LEFT JOIN v_pr_made w ON w.tobGUID = o.GUID AND w.divGUID = p_from_guid
            WHERE o.Case_GUID = p_case_guid AND o.Def_Obj = p_def_obj GROUP BY o.GUID) m ON m.GUID = t.GUID
      LEFT JOIN (SELECT tobGUID, SUM(ilosc) AS pieces FROM v_pr_moved
                 WHERE caseguid = p_case_guid AND DivisionGUIDFrom = 'MWG' AND powrot = 0
                 GROUP BY tobGUID) s ON s.tobGUID = t.GUID
      LEFT JOIN (SELECT o.TobGUID, MAX(o.Seria - o.SeriaDone) AS to_do, SUM(o.TimeCaps) AS hours,
                        SUM(o.TimeDone) AS hours_done,
                        LEFT(GROUP_CONCAT(a.Symbol, ' ', FORMAT(o.SeriaDone, 0), '/', FORMAT(o.Seria, 0)
                                          ORDER BY o.lp_int SEPARATOR ', '), 250)
                          AS centres
                 FROM pr_krpo o JOIN erp_area_nodes a ON a.GUID = o.AreaGUID
                 WHERE o.PodzlecGUID = p_case_guid GROUP BY o.TobGUID) k ON k.TobGUID = made.GUID
    WHERE t.Case_GUID = p_case_guid AND t.Def_Obj = p_def_obj
      -- beside the whole object stand notes of what else is needed
      AND (p_def_obj <> 8 OR t.idn = (SELECT MIN(idn) FROM pr_tob WHERE Case_GUID = p_case_guid AND Def_Obj = 8))
      AND p_assortment IN ('', t.Asortyment)
      AND (p_area_guid = ''
           OR EXISTS (SELECT 1 FROM v_pr_operations WHERE TobGUID = made.GUID AND areaGUID = p_area_guid))
      AND (p_operation_guid = '' OR p_operation_guid = (SELECT rcpoGUID FROM v_pr_operations
                                                        WHERE TobGUID = made.GUID
                                                        ORDER BY lp_int DESC, idn DESC LIMIT 1))
    HAVING p_show_all <> 0 OR Ilosc_DoWykonania > 0;
  IF p_def_obj = 2 THEN
    CREATE OR REPLACE TEMPORARY TABLE t_pmw_details (PRIMARY KEY (GUID)) AS
      SELECT d.ParentGUID AS GUID,
             LEFT(GROUP_CONCAT('poz. ', CONCAT_WS(' ', d.Nr_Poz, NULLIF(d.Nazwa, '')), ': ',
                               FORMAT(IFNULL(m.pieces, 0), 0), ' z ',
                                                     FORMAT(d.Ilosc_Seria, 0)
                                                       ORDER BY LPAD(d.Nr_Poz, 12, '0') SEPARATOR ', '), 4000) AS told
      FROM pr_tob d
        LEFT JOIN (SELECT tobGUID, SUM(ilosc) AS pieces FROM v_pr_moved
                   WHERE caseguid = p_case_guid AND DivisionGUIDTo = p_from_guid
                   GROUP BY tobGUID) m ON m.tobGUID = d.GUID
      WHERE d.Case_GUID = p_case_guid AND d.Def_Obj = 3 GROUP BY d.ParentGUID;
    UPDATE t_pr_przesunieciaMW e JOIN t_pmw_details d ON d.GUID = e.TobGUID SET e.krz_detale_przekazane = d.told;
  END IF;
END //

-- The transfer of what has a quantity in t_pr_przesunieciaMW; for a correction of masses that is the mass.
CREATE OR REPLACE PROCEDURE pr_PMW_Kreowanie_Create_Przez_From_Temp(p_new_guid varchar(38), p_number varchar(50),
                                                                    p_date varchar(30))
BEGIN
  DECLARE v_kind int DEFAULT (SELECT MAX(Def_Obj) FROM t_pr_przesunieciaMW);
  CALL _PMW_New_Lines();
  INSERT INTO t_pmw_new (tobGUID, caseguid, DivisionGUIDFrom, DivisionGUIDTo, ilosc, masa, opis)
    SELECT TobGUID, Case_GUID, DivisionGUIDFrom, DivisionGUIDTo, IF(Def_Obj = 8, 0, Ilosc_Wykonaj),
           IF(Def_Obj = 8, Ilosc_Wykonaj, ROUND(Ilosc_Wykonaj * Ilosc_J, 6)), opis
    FROM t_pr_przesunieciaMW WHERE Ilosc_Wykonaj <> 0 ORDER BY Rysunek_Symbol, Element_Symbol, LPAD(TobSymbol, 12, '0');
  CALL _PMW_Create(p_new_guid, CASE v_kind WHEN 2 THEN 8 WHEN 3 THEN 4
                                           ELSE 9 END, p_number, CAST(NULLIF(p_date, '') AS date));
END //

-- Locks a live transfer with its sub-order, and refuses what is none.
CREATE OR REPLACE PROCEDURE _PMW_Lock(p_guid varchar(38), OUT p_status int)
BEGIN
  CALL _Require_Transaction();
  CALL pr_TOB_Lock((SELECT case_guid FROM crm_commisions WHERE GUID = p_guid));
  SET p_status = (SELECT `Status` FROM v_pr_transfers WHERE GUID = p_guid AND deleted = 0 FOR UPDATE);
  IF p_status IS NULL THEN
    CALL _Raise('Nie ma takiego przekazu: ktoś go usunął.');
  END IF;
END //

-- Pieces of a transfer change only while its departments have not closed the sub-order before its day, and nobody has
-- approved its month.
CREATE OR REPLACE PROCEDURE _PMW_Check_Open(p_guid varchar(38))
  FOR w IN (SELECT DISTINCT l.caseguid, l.DivisionGUIDFrom, c.Data FROM pr_przesuniecie_mw l
              JOIN crm_commisions c ON c.GUID = l.GUID_Ng WHERE l.GUID_Ng = p_guid) DO
    CALL _div_links_Check_Open(w.caseguid, w.DivisionGUIDFrom, DATE(w.Data));
    CALL _Month_Check_Approved(DATE(w.Data));
  END FOR //

-- DELETE, RESTORE, PRINTED and CONFIRM a transfer.
CREATE OR REPLACE PROCEDURE pr_PMW_Tool(p_action varchar(100), p_guid varchar(38))
BEGIN
  DECLARE v_status int;
  IF p_action = 'RESTORE' THEN
    UPDATE crm_commisions SET deleted = 0 WHERE GUID = p_guid AND Rodzaj = 14;
  END IF;
  CALL _PMW_Lock(p_guid, v_status);
  CASE p_action
  WHEN 'DELETE' THEN
    IF v_status = 3 THEN
      CALL _Raise('Przekaz jest juz zatwierdzony i nie można go usunąć');
    ELSEIF EXISTS (SELECT 1 FROM v_pr_received WHERE Commision_GUID = p_guid AND zrealizowano > 0) THEN
      CALL _Raise('Przekaz jest już rozliczany i nie można go usunąć.');
    END IF;
    CALL _Month_Check_Approved((SELECT DATE(Data) FROM crm_commisions WHERE GUID = p_guid));
    UPDATE crm_commisions SET deleted = 1 WHERE GUID = p_guid;
    CALL _PMW_Check_Gone_On(p_guid);
  WHEN 'RESTORE' THEN
    IF NOT EXISTS (SELECT 1 FROM pr_przesuniecie_mw WHERE GUID_Ng = p_guid) THEN
      CALL _Raise('Ten przekaz wynikał ze spedycji i nie można go przywrócić.');
    END IF;
    CALL _PMW_Check_Open(p_guid);
    CALL _PMW_Check_Pieces(p_guid);
  WHEN 'PRINTED' THEN
    UPDATE crm_commisions SET `Status` = 9 WHERE GUID = p_guid AND `Status` = 1;
  WHEN 'CONFIRM' THEN -- all of it has come, whatever is said of its lines
    UPDATE crm_commisions SET `Status` = 3, Progress = 100, pr_ilosc_work = pr_ilosc WHERE GUID = p_guid;
  ELSE
    CALL _Raise_Unknown_Action('pr_PMW_Tool', p_action);
  END CASE;
  CALL _Events_Sum(p_guid);
END //

-- Changes a line by so many pieces; of a correction the mass and its reason.
CREATE OR REPLACE PROCEDURE pr_PMW_Change_Line(p_line_guid varchar(38), p_change decimal(18,6), p_mass decimal(18,6),
                                               p_text varchar(255))
BEGIN
  DECLARE v_transfer varchar(38) DEFAULT (SELECT GUID_Ng FROM pr_przesuniecie_mw WHERE GUID = p_line_guid);
  DECLARE v_status int;
  DECLARE v_settled decimal(18,6);
  CALL _PMW_Lock(v_transfer, v_status);
  IF EXISTS (SELECT 1 FROM pr_przesuniecie_mw WHERE GUID = p_line_guid AND GUID_WZ <> '') THEN
    CALL _Raise('Ten przekaz wynika ze spedycji: zmień zawartość kolii.');
  END IF;
  CALL _PMW_Check_Open(v_transfer);
  IF EXISTS (SELECT 1 FROM crm_commisions WHERE GUID = v_transfer AND PodRodzaj = 9) THEN
    UPDATE pr_przesuniecie_mw SET masa = p_mass, opis = p_text WHERE GUID = p_line_guid;
    CALL _PMW_Check_Mass(v_transfer);
  ELSE
    IF v_status = 3 THEN
      CALL _Raise('Przekaz jest już zatwierdzony i nie można go zmienić. To, co wraca, przekaż z powrotem.');
    END IF;
    SET v_settled = IFNULL((SELECT zrealizowano FROM zmpo WHERE GUID = p_line_guid FOR UPDATE), 0);
    IF EXISTS (SELECT 1 FROM pr_przesuniecie_mw WHERE GUID = p_line_guid AND ilosc + p_change < v_settled) THEN
      CALL _Raise(CONCAT('Z pozycji „', (SELECT t.Symbol FROM pr_przesuniecie_mw w JOIN pr_tob t ON t.GUID = w.tobGUID
                                         WHERE w.GUID = p_line_guid), '” nie można cofnąć tylu sztuk.'));
    END IF;
    UPDATE pr_przesuniecie_mw w JOIN pr_tob t ON t.GUID = w.tobGUID
      SET w.masa = ROUND((w.ilosc + p_change) * t.Ilosc_J, 6), w.ilosc = w.ilosc + p_change WHERE w.GUID = p_line_guid;
    UPDATE pr_przesuniecie_mw w JOIN zmpo z ON z.GUID = w.GUID SET z.ilosc = w.ilosc, z.waga = w.masa
      WHERE w.GUID = p_line_guid;
    UPDATE crm_commisions SET pr_ilosc = (SELECT SUM(ilosc) FROM pr_przesuniecie_mw WHERE GUID_Ng = v_transfer)
      WHERE GUID = v_transfer;
    CALL _PMW_Check_Pieces(v_transfer);
    CALL _PMW_Check_Gone_On(v_transfer);
  END IF;
END //

CREATE OR REPLACE PROCEDURE pr_Get_View_By_CaseGUID_Asortymenty(p_case_guid varchar(38))
  SELECT DISTINCT a.GUID AS Asortyment, a.Symbol, a.Towr_Symb, a.Nazwa
  FROM pr_tob t JOIN erp_asort_types a ON a.GUID = t.Asortyment
  WHERE t.Case_GUID = p_case_guid AND t.Def_Obj = 3 ORDER BY a.Symbol //

CREATE OR REPLACE PROCEDURE pr_Get_View_By_CaseGUID_Gniazda(p_case_guid varchar(38), p_div_guid varchar(38))
BEGIN
  SET p_div_guid = _Whole_Department(p_div_guid);
  SELECT DISTINCT a.GUID AS areaGUID, a.Symbol, a.Nazwa, a.Wydzial AS Wydzial_Symbol, a.NazwaWydzialu AS Wydzial_Nazwa
  FROM v_pr_route r JOIN v_pr_centre a ON a.GUID = r.areaGUID
  WHERE r.Case_GUID = p_case_guid AND r.divGUID = p_div_guid ORDER BY a.Symbol;
END //

DELIMITER ;
