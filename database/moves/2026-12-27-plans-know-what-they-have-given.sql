-- What a reduced position no longer makes was left out only by who read it.
UPDATE planprodpo_zam Z
  JOIN (SELECT Y.planpoGUID, Y.zmpoGUID, GREATEST(P.ilosc + Y.ilosc - SUM(Y.ilosc) OVER (PARTITION BY P.GUID ORDER BY Y.lp, Y.zmpoGUID), 0) AS most
        FROM planprodpo P JOIN planprodpo_zam Y ON Y.planpoGUID = P.GUID) S ON S.planpoGUID = Z.planpoGUID AND S.zmpoGUID = Z.zmpoGUID
SET Z.ilosc = S.most WHERE Z.ilosc > S.most;

-- Plans did not tell what customers have got of them: what was made by now counts, up to what they were given.
UPDATE planprodpo_zam SET wydano = 0;
CREATE OR REPLACE TEMPORARY TABLE t_delta_orders AS
  SELECT O.GUID, O.zrealizowano AS difference FROM zmpo O
  WHERE O.zrealizowano > 0 AND EXISTS (SELECT 1 FROM planprodpo_zam Z WHERE Z.zmpoGUID = O.GUID);
CALL _Plan_Delivered();
DROP TEMPORARY TABLE t_delta_orders;
