-- The industries of a contractor make at most the whole of his business.
SELECT kontrGUID, SUM(procent) FROM kontrah_branze GROUP BY kontrGUID HAVING SUM(procent) > 100;

-- An account, an industry, a location and a discount for one contractor belong to one who exists.
SELECT what, owner FROM (
  SELECT 'rachbankowe' AS what, KontrGUID AS owner FROM rachbankowe
  UNION ALL SELECT 'kontrah_branze', kontrGUID FROM kontrah_branze
  UNION ALL SELECT 'erp_area_nodes', KontrGUID FROM erp_area_nodes WHERE KontrGUID <> ''
  UNION ALL SELECT 'matrab', GuidK FROM matrab WHERE GuidK <> '') r
WHERE owner NOT IN (SELECT GUID FROM kontrah);
