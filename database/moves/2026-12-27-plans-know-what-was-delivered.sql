-- Plans did not tell how much of an order was delivered when they were made: at most what they have left of it.
UPDATE planprodpo_zam Z
  JOIN (SELECT zmpoGUID, SUM(ilosc) AS ilosc FROM planprodpo_zam GROUP BY zmpoGUID) S ON S.zmpoGUID = Z.zmpoGUID
  JOIN zmpo O ON O.GUID = Z.zmpoGUID
SET Z.zrealizowano = GREATEST(LEAST(O.zrealizowano, O.ilosc - S.ilosc), 0)
WHERE Z.zrealizowano = 0;
