-- What occurs in a sub-order, for wizards to choose from.

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_Get_View_By_CaseGUID_Asortymenty(p_case_guid varchar(38))
  SELECT a.GUID AS Asortyment, a.Symbol, MAX(t.SymbolTowrNg) AS SymbolTowrNg, a.Nazwa
  FROM pr_tob t JOIN erp_asort_types a ON a.GUID = t.Asortyment
  WHERE t.Case_GUID = p_case_guid
  GROUP BY a.GUID ORDER BY a.Symbol //

-- The work centres of a department that the technology uses; of all departments without one.
CREATE OR REPLACE PROCEDURE pr_Get_View_By_CaseGUID_Gniazda(p_case_guid varchar(38), p_div_guid varchar(38))
  SELECT g.GUID AS areaGUID, g.Symbol, g.Nazwa, IFNULL(d.Symbol, '') AS Wydzial_Symbol, IFNULL(d.Nazwa, '') AS Wydzial_Nazwa
  FROM (SELECT DISTINCT areaGUID FROM zmpo WHERE idnNG = p_case_guid AND rodzaj = 73 AND TobGUID <> '') used
    JOIN erp_area_nodes g ON g.GUID = used.areaGUID
    LEFT JOIN erp_division_schema d ON d.GUID = g.Dzial
  WHERE p_div_guid IN ('', g.Dzial)
  ORDER BY g.Symbol //

DELIMITER ;
