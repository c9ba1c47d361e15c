-- Parcels ("kolie") of an order, and the shipments that they ride on. What a parcel holds stands in pr_kolie_po; its
-- sums, the mass of its shipment and the transfers that follow from both are the server's.

DELIMITER //

CREATE OR REPLACE FUNCTION pr_Ilosc_w_Koliach(p_tob_guid varchar(38)) RETURNS decimal(18,6) READS SQL DATA
  RETURN (SELECT IFNULL(SUM(Ile_Tob), 0) FROM pr_kolie_po WHERE TobGUID = p_tob_guid) //

CREATE OR REPLACE FUNCTION pr_GetWymiarMax(p_x decimal(18,6), p_y decimal(18,6), p_z decimal(18,6))
  RETURNS decimal(18,6) DETERMINISTIC
  RETURN GREATEST(IFNULL(p_x, 0), IFNULL(p_y, 0), IFNULL(p_z, 0)) //

-- 1 up to 2 m, 2 up to 6 m, 3 up to 12 m (the lorry's length), 4 above.
CREATE OR REPLACE FUNCTION pr_GetWymiarGrupa(p_x decimal(18,6), p_y decimal(18,6), p_z decimal(18,6))
  RETURNS int DETERMINISTIC
  RETURN 1 + (pr_GetWymiarMax(p_x, p_y, p_z) > 2) + (pr_GetWymiarMax(p_x, p_y, p_z) > 6) +
    (pr_GetWymiarMax(p_x, p_y, p_z) > 12) //

CREATE OR REPLACE PROCEDURE pr_CreateTemp_pod_zlec(p_order_guid varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE temp_pr_tob_view (PRIMARY KEY (GUID)) AS
    SELECT t.* FROM v_crm_orders C JOIN v_pr_tob t ON t.Case_GUID = C.GUID
    WHERE p_order_guid IN (C.GUID, C.ParentGUID) AND C.deleted = 0 //

-- First in every save of parcels and shipments: nobody else packs or hands on pieces of the order before it has ended.
CREATE OR REPLACE PROCEDURE pr_Kolie_Lock(p_order_guid varchar(38))
BEGIN
  DECLARE v_found int;
  CALL _Require_Transaction();
  SELECT COUNT(*) INTO v_found FROM (
    SELECT z.GUID FROM crm_commisions C JOIN zmng z ON z.GUID = C.GUID
    WHERE p_order_guid IN (C.GUID, C.ParentGUID) AND C.Rodzaj = 12 ORDER BY z.GUID FOR UPDATE) locked;
END //

-- Last in every save of a parcel's content: no more is packed than there is. A parcel that nobody has weighed has its
-- nominal mass.
CREATE OR REPLACE PROCEDURE pr_Kolie_NaliczAgg_z_pozycji(p_order_guid varchar(38))
BEGIN
  DECLARE v_refused text;
  CALL pr_Kolie_Lock(p_order_guid);
  SET v_refused = (
    SELECT GROUP_CONCAT('„', Symbol, '”: sztuk ', pieces, ', w koliach ', packed ORDER BY Symbol SEPARATOR '\n')
    FROM (SELECT t.Symbol, FLOOR(t.Ilosc_Seria) AS pieces, CEILING(SUM(p.Ile_Tob)) AS packed
          FROM (SELECT DISTINCT p.TobGUID FROM pr_kolie_ng k JOIN pr_kolie_po p ON p.GUID_Ng = k.GUID
                WHERE k.case_GUID = p_order_guid AND p.TobGUID <> '') own
            JOIN pr_tob t ON t.GUID = own.TobGUID JOIN pr_kolie_po p ON p.TobGUID = own.TobGUID
          GROUP BY t.GUID HAVING SUM(p.Ile_Tob) > MIN(t.Ilosc_Seria) OR MIN(p.Ile_Tob) < 0) too_much);
  IF v_refused IS NOT NULL THEN
    CALL _Raise(CONCAT('W koliach nie może być więcej sztuk, niż jest w zleceniu.\n', v_refused));
  END IF;
  CALL _Kolie_Sum(p_order_guid);
END //

-- What is packed, and not on a shipment yet, weighs what its drawing says now.
CREATE OR REPLACE PROCEDURE _Kolie_Sum(p_order_guid varchar(38))
BEGIN
  UPDATE pr_kolie_ng k STRAIGHT_JOIN pr_kolie_po p ON p.GUID_Ng = k.GUID STRAIGHT_JOIN pr_tob t ON t.GUID = p.TobGUID
    SET p.masa_nominalna = ROUND(p.Ile_Tob * t.Ilosc_J, 6) WHERE k.case_GUID = p_order_guid AND k.GUID_WZ = '';
  UPDATE pr_kolie_ng k
    LEFT JOIN (SELECT p.GUID_Ng, SUM(p.Ile_Tob) AS pieces, SUM(p.masa_nominalna) AS mass
               FROM pr_kolie_ng n JOIN pr_kolie_po p ON p.GUID_Ng = n.GUID WHERE n.case_GUID = p_order_guid
               GROUP BY p.GUID_Ng) p
      ON p.GUID_Ng = k.GUID
    SET k.masa_realna = IF(k.masa_realna IN (0, k.masa_nominalna), IFNULL(p.mass, 0), k.masa_realna),
        k.Ilosc = IFNULL(p.pieces, 0), k.masa_nominalna = IFNULL(p.mass, 0)
    WHERE k.case_GUID = p_order_guid;
END //

-- Drawings of the sub-order were changed.
CREATE OR REPLACE PROCEDURE _Kolie_Follow(p_case_guid varchar(38))
  FOR o IN (SELECT DISTINCT k.case_GUID
            FROM pr_tob t STRAIGHT_JOIN pr_kolie_po p ON p.TobGUID = t.GUID
              STRAIGHT_JOIN pr_kolie_ng k ON k.GUID = p.GUID_Ng AND k.GUID_WZ = ''
            WHERE t.Case_GUID = p_case_guid AND p.masa_nominalna <> ROUND(p.Ile_Tob * t.Ilosc_J, 6)) DO
    CALL _Kolie_Sum(o.case_GUID);
  END FOR //

-- A parcel with what it holds. One on a shipment stays.
CREATE OR REPLACE PROCEDURE pr_Kolie_Delete(p_guid varchar(38))
BEGIN
  DECLARE v_order, v_shipment varchar(38);
  CALL pr_Kolie_Lock((SELECT case_GUID FROM pr_kolie_ng WHERE GUID = p_guid));
  SELECT MAX(case_GUID), MAX(GUID_WZ) INTO v_order, v_shipment FROM pr_kolie_ng WHERE GUID = p_guid FOR UPDATE;
  IF v_shipment <> '' THEN
    CALL _Raise('Kolia jest już podpięta do spedycji i nie można jej usunąć.');
  END IF;
  DELETE FROM pr_kolie_po WHERE GUID_Ng = p_guid;
  DELETE FROM pr_kolie_ng WHERE GUID = p_guid;
END //

-- Where most pieces of an object stand that were handed on; before that, the last department of its route.
CREATE OR REPLACE FUNCTION _PMW_Place_Of(p_tob_guid varchar(38)) RETURNS varchar(38) READS SQL DATA
  RETURN COALESCE(
    (SELECT divGUID
     FROM (SELECT DivisionGUIDTo AS divGUID, ilosc FROM v_pr_moved WHERE tobGUID = p_tob_guid
           UNION ALL SELECT DivisionGUIDFrom, -ilosc FROM v_pr_moved WHERE tobGUID = p_tob_guid) moves
     WHERE divGUID NOT IN ('', 'MWG') GROUP BY divGUID HAVING SUM(ilosc) > 0
     ORDER BY SUM(ilosc) DESC, divGUID DESC LIMIT 1),
    (SELECT divGUID FROM v_pr_route WHERE TobGUID = p_tob_guid ORDER BY lp_int DESC, idn DESC LIMIT 1),
    'W-1') //

-- Where the pieces stand that have never been handed on: with whoever has given away more than he got.
CREATE OR REPLACE FUNCTION _PMW_Origin_Of(p_tob_guid varchar(38)) RETURNS varchar(38) READS SQL DATA
  RETURN COALESCE(
    (SELECT divGUID
     FROM (SELECT DivisionGUIDTo AS divGUID, ilosc FROM v_pr_moved WHERE tobGUID = p_tob_guid
           UNION ALL SELECT DivisionGUIDFrom, -ilosc FROM v_pr_moved WHERE tobGUID = p_tob_guid) moves
     WHERE divGUID NOT IN ('', 'MWG') GROUP BY divGUID HAVING SUM(ilosc) < 0 ORDER BY SUM(ilosc), divGUID LIMIT 1),
    _PMW_Place_Of(p_tob_guid)) //

-- Mode 0 after a shipment was saved, 1 for all shipments of an order. What rides on them has left the finished goods'
-- store, and so must have come in: what nobody has handed over to it is handed over now. Saved again, the same
-- transfers stay.
CREATE OR REPLACE PROCEDURE pr_przesunieciaMW_Rebuild_Przekazy_z_Sped(p_mode int, p_guid varchar(38))
BEGIN
  DECLARE v_order varchar(38) DEFAULT IF(p_mode = 1, p_guid, (SELECT case_guid FROM crm_commisions
                                                              WHERE GUID = p_guid));
  SET v_order = crm_GetZlecenie_ForCase_GUID(v_order);
  CALL pr_Kolie_Lock(v_order);
  CALL _Kolie_Sum(v_order);
  FOR shipment IN (SELECT C.GUID FROM v_crm_shipments C
                   WHERE C.template_osoba = '' AND C.deleted = 0 AND C.case_guid = v_order
                     AND (p_mode = 1 OR C.GUID = p_guid) ORDER BY C.idn) DO
    UPDATE crm_commisions
      SET pr_ilosc = ROUND((SELECT IFNULL(SUM(masa_realna), 0) FROM pr_kolie_ng WHERE GUID_WZ = shipment.GUID) / 1000,
                           6)
      WHERE GUID = shipment.GUID;
    CALL _PMW_Of_Shipment(shipment.GUID);
    CALL _Events_Climb(shipment.GUID);
  END FOR;
END //

CREATE OR REPLACE PROCEDURE _PMW_Of_Shipment(p_shipment varchar(38))
BEGIN
  DECLARE v_number varchar(64);
  DECLARE v_day date;
  DECLARE v_guid varchar(38);
  SELECT nrwewn, IFNULL(StartTime, Data) INTO v_number, v_day FROM crm_commisions WHERE GUID = p_shipment;
  CREATE OR REPLACE TEMPORARY TABLE t_pmw_former AS
    SELECT DISTINCT GUID_Ng, caseguid, DivisionGUIDFrom, DivisionGUIDTo, PodRodzaj FROM v_pr_moved
      WHERE GUID_WZ = p_shipment;
  DELETE FROM pr_przesuniecie_mw WHERE GUID_WZ = p_shipment;
  CREATE OR REPLACE TEMPORARY TABLE t_pmw_shipped AS
    SELECT t.GUID AS tobGUID, t.Case_GUID AS caseguid, IF(t.Def_Obj = 3, 4, 8) AS subkind,
           -- what it weighed when it was loaded
           SUM(p.masa_nominalna) / SUM(p.Ile_Tob) AS Ilosc_J, p.GUID_Ng AS koliaGUID,
           'MWG' AS place, CAST('' AS char(38)) AS target, SUM(p.Ile_Tob) AS ilosc
    FROM pr_kolie_ng k JOIN pr_kolie_po p ON p.GUID_Ng = k.GUID AND p.Ile_Tob > 0 JOIN pr_tob t ON t.GUID = p.TobGUID
    WHERE k.GUID_WZ = p_shipment GROUP BY t.GUID, p.GUID_Ng;
  -- What has left the store with any shipment and this one, and has never come in.
  CREATE OR REPLACE TEMPORARY TABLE t_pmw_missing (PRIMARY KEY (tobGUID)) AS
    SELECT s.tobGUID, s.caseguid, s.subkind, s.Ilosc_J, s.ilosc - IFNULL(m.pieces, 0) AS ilosc
    FROM (SELECT tobGUID, caseguid, subkind, SUM(ilosc * Ilosc_J) / SUM(ilosc) AS Ilosc_J, SUM(ilosc) AS ilosc
          FROM t_pmw_shipped GROUP BY tobGUID) s
      LEFT JOIN (SELECT w.tobGUID,
                        SUM(IF(w.DivisionGUIDTo = 'MWG', w.ilosc, 0)) -
                          SUM(IF(w.DivisionGUIDFrom = 'MWG', w.ilosc, 0)) AS pieces
                 FROM v_pr_moved w JOIN (SELECT DISTINCT tobGUID FROM t_pmw_shipped) x ON x.tobGUID = w.tobGUID
                 GROUP BY w.tobGUID) m ON m.tobGUID = s.tobGUID
    WHERE s.ilosc > IFNULL(m.pieces, 0);
  -- It comes from the departments that hold pieces, those with most first, and the rest from where they were begun.
  CREATE OR REPLACE TEMPORARY TABLE t_pmw_standing (PRIMARY KEY (tobGUID, divGUID)) AS
    SELECT tobGUID, divGUID, SUM(ilosc) AS ilosc,
           SUM(SUM(ilosc)) OVER (PARTITION BY tobGUID ORDER BY SUM(ilosc) DESC, divGUID DESC) AS upto
    FROM (SELECT w.tobGUID, w.DivisionGUIDTo AS divGUID, w.ilosc FROM t_pmw_missing x
          JOIN v_pr_moved w ON w.tobGUID = x.tobGUID
          UNION ALL
          SELECT w.tobGUID, w.DivisionGUIDFrom, -w.ilosc FROM t_pmw_missing x
            JOIN v_pr_moved w ON w.tobGUID = x.tobGUID) moves
    WHERE divGUID NOT IN ('', 'MWG') GROUP BY tobGUID, divGUID HAVING SUM(ilosc) > 0;
  INSERT INTO t_pmw_shipped (tobGUID, caseguid, subkind, Ilosc_J, koliaGUID, place, target, ilosc)
    SELECT x.tobGUID, x.caseguid, x.subkind, x.Ilosc_J, '', w.divGUID, 'MWG', LEAST(w.ilosc, x.ilosc - w.upto + w.ilosc)
    FROM t_pmw_missing x JOIN t_pmw_standing w ON w.tobGUID = x.tobGUID AND x.ilosc > w.upto - w.ilosc
    UNION ALL
    SELECT x.tobGUID, x.caseguid, x.subkind, x.Ilosc_J, '', _PMW_Origin_Of(x.tobGUID), 'MWG',
           x.ilosc - IFNULL(w.upto, 0)
    FROM t_pmw_missing x
      LEFT JOIN (SELECT tobGUID, MAX(upto) AS upto FROM t_pmw_standing GROUP BY tobGUID) w ON w.tobGUID = x.tobGUID
    WHERE x.ilosc > IFNULL(w.upto, 0);

  FOR t IN (SELECT DISTINCT caseguid, subkind, place, target FROM t_pmw_shipped
            ORDER BY caseguid, target DESC, place, subkind) DO
    CALL _PMW_New_Lines();
    INSERT INTO t_pmw_new (tobGUID, caseguid, DivisionGUIDFrom, DivisionGUIDTo, ilosc, masa, koliaGUID, GUID_WZ)
      SELECT tobGUID, caseguid, place, target, ilosc, ROUND(ilosc * Ilosc_J, 6), koliaGUID, p_shipment
        FROM t_pmw_shipped
      WHERE (caseguid, subkind, place, target) = (t.caseguid, t.subkind, t.place, t.target) ORDER BY tobGUID, koliaGUID;
    SET v_guid = (SELECT MIN(GUID_Ng) FROM t_pmw_former
                  WHERE (caseguid, PodRodzaj, DivisionGUIDFrom, DivisionGUIDTo) =
                    (t.caseguid, t.subkind, t.place, t.target));
    IF v_guid IS NULL THEN
      CALL _PMW_Create(_New_GUID(), t.subkind, v_number, v_day);
    ELSE
      DELETE FROM t_pmw_former WHERE GUID_Ng = v_guid;
      UPDATE crm_commisions
        SET nrwewn = v_number, Data = v_day, StartTime = v_day, EndTime = v_day, DeadLine = v_day,
            pr_ilosc = (SELECT SUM(ilosc) FROM t_pmw_new), pr_ilosc_work = pr_ilosc
        WHERE GUID = v_guid;
      CALL _Events_Sum(v_guid);
      CALL _PMW_Add_Lines(v_guid);
    END IF;
  END FOR;
  UPDATE crm_commisions C JOIN t_pmw_former f ON f.GUID_Ng = C.GUID SET C.deleted = 1;
END //

DELIMITER ;
