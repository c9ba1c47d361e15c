-- Papers of transfers between departments: PMW1 elements, PMW2 details, PMWKOR a correction of masses. Without a
-- transfer they are about all of the sub-order.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_pr_PMW(p_kind varchar(10), p_transfer_guid varchar(38), p_case_guid varchar(38))
BEGIN
  IF p_kind NOT IN ('PMW1', 'PMW2', 'PMWKOR') THEN
    CALL _Raise_Unknown_Action('fr_pr_PMW', p_kind);
  END IF;
  SELECT w.GUID_Ng, w.idn, w.nrwewn, w.Temat, DATE(w.Data) AS Data, s.statusName AS Stan, C.nrwewn AS NrPodzlec,
         C.Temat AS Podzlecenie,
         IFNULL(Z.nrwewn, '') AS NrZlec, CONCAT_WS(' ', f.Symbol, f.Nazwa) AS Z_Wydzialu,
         IF(w.DivisionGUIDTo = '', 'Wysyłka', CONCAT_WS(' ', d.Symbol, d.Nazwa)) AS Do_Wydzialu, t.Rysunek_Symbol,
         t.Element_Symbol,
         t.Symbol, t.Nazwa, t.Asortyment_Nazwa, REPLACE(t.Wymiar_XYZ, ' mm × ', ' × ') AS Wymiar_XYZ,
         CONCAT_WS(' / ', NULLIF(t.ParamA_Str, ''), NULLIF(t.Atest_ID_Str, '')) AS Gatunek,
         w.ilosc, t.Ilosc_Seria, t.Ilosc_J, w.masa, w.opis, IFNULL(k.Nr_kolii, '') AS Nr_kolii,
         (SELECT name FROM v_crm_persons WHERE commisionGUID = w.GUID_Ng AND poziom = 0 LIMIT 1) AS Wystawil
  FROM v_pr_moved w
    JOIN crm_commisions C ON C.GUID = w.caseguid
    LEFT JOIN v_crm_orders Z ON Z.GUID = C.ParentGUID
    LEFT JOIN v_pr_tob t ON t.GUID = w.tobGUID
    LEFT JOIN `status` s ON s.statusID = w.`Status`
    LEFT JOIN erp_division_schema f ON f.GUID = w.DivisionGUIDFrom
    LEFT JOIN erp_division_schema d ON d.GUID = w.DivisionGUIDTo
    LEFT JOIN pr_kolie_ng k ON k.GUID = w.koliaGUID AND w.koliaGUID <> ''
  WHERE w.PodRodzaj = CASE p_kind WHEN 'PMW1' THEN 8 WHEN 'PMW2' THEN 4 ELSE 9 END
    AND IF(p_transfer_guid = '', w.caseguid = p_case_guid, w.GUID_Ng = p_transfer_guid)
  ORDER BY w.Data, w.idn, t.Rysunek_Symbol, t.Element_Symbol, LPAD(t.Symbol, 20, ' '), k.Nr_kolii;
END //

DELIMITER ;
