-- A new rate of a worker changed also what the hours of counted months had cost.
CREATE OR REPLACE TEMPORARY TABLE t_rates (PRIMARY KEY (GUID))
  SELECT R.GUID, R.Stawka FROM v_pr_reported R JOIN pr_agregator a ON a.rok = YEAR(R.Dzien) AND a.mc = MONTH(R.Dzien) AND a.`status` >= 3;
UPDATE t_rates t JOIN akord_drp_po p ON p.GUID = t.GUID SET p.stawka = t.Stawka WHERE p.stawka IS NULL;
DROP TEMPORARY TABLE t_rates;
