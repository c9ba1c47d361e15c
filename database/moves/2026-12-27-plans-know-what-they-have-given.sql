-- Plans did not tell what customers have got of them: what was made by now counts, up to what they were given.
UPDATE planprodpo_zam SET wydano = 0;
CREATE OR REPLACE TEMPORARY TABLE t_delta_orders AS
  SELECT O.GUID, O.zrealizowano AS difference FROM zmpo O
  WHERE O.zrealizowano > 0 AND EXISTS (SELECT 1 FROM planprodpo_zam Z WHERE Z.zmpoGUID = O.GUID);
CALL _Plan_Delivered();
DROP TEMPORARY TABLE t_delta_orders;
