-- Work-execution cards and their positions as people read them.
-- After: construction, production_workcards

-- Wydzial is the department of its work centre, NawaWydzial the bay. From the day after Div_Date_LastDay the department
-- books nothing on the sub-order but the work of deviations.
CREATE OR REPLACE VIEW v_pr_krng AS
  SELECT K.*, C.nrwewn AS NrPodZlec, C.Temat AS NazwaPodZlec, IFNULL(g.deleted, 1) AS Gniazdo_Usuniete,
         CONCAT_WS(' - ', g.Symbol, NULLIF(g.Nazwa, g.Symbol)) AS Gniazdo,
         CONCAT_WS(' - ', b.Nazwa, NULLIF(b.Symbol, b.Nazwa)) AS Brygada,
         CONCAT_WS(' - ', n.Symbol, NULLIF(n.Nazwa, n.Symbol)) AS NawaWydzial,
         IFNULL(g.divGUID, K.divGUID) AS GUID_Wydzialu,
         CONCAT_WS(' - ', g.Wydzial, NULLIF(g.NazwaWydzialu, g.Wydzial)) AS Wydzial,
         IFNULL(l.`Status`, 0) AS Div_Status, l.Date_close AS Div_Date_LastDay,
         IFNULL(K.TypKarty <> 'O' AND l.`Status` > 0 AND CURRENT_DATE > l.Date_close, 0) AS Div_CurrDayIsNotValid,
         IFNULL(s.DisplayValue, K.`Status`) AS StatusStr
  FROM pr_krng K
    JOIN crm_commisions C ON C.GUID = K.PodZlecGUID
    LEFT JOIN v_pr_centre g ON g.GUID = K.AreaGUID
    LEFT JOIN erp_workgroups b ON b.GUID = K.WorkgroupGUID
    LEFT JOIN erp_division_schema n ON n.GUID = g.NawaGUID
    LEFT JOIN crm_div_links l ON l.commisionGUID = K.PodZlecGUID AND l.divGUID = g.divGUID
    LEFT JOIN slowniki_pierwotne s ON s.Slownik_GUID = 'PR_STATUS_KRz' AND s.`Value` = K.`Status`;

CREATE OR REPLACE VIEW v_pr_krpo AS
  SELECT P.*, IFNULL(s.DisplayValue, P.`Status`) AS StatusStr, IFNULL(t.Def_Obj, 0) AS Def_Obj,
         IFNULL(t.Def_ObjNazwa, '') AS Tob_Def_Obj_Nazwa, IFNULL(t.Symbol, '') AS tob_symbol,
         IFNULL(t.Nazwa, '') AS tob_nazwa,
         CONCAT_WS(' ', NULLIF(t.Symbol, ''), NULLIF(t.Nazwa, '')) AS TobSymbolNazwa,
         CONCAT_WS(' ', NULLIF(t.Rysunek_Symbol, ''), NULLIF(t.Rysunek_Nazwa, '')) AS Rys_SymbolNazwa,
         CONCAT_WS(' ', NULLIF(t.Element_Symbol, ''), NULLIF(t.Element_Nazwa, '')) AS Elem_SymbolNazwa,
         IFNULL(t.Asortyment_Nazwa, '') AS AsortymentNazwa, IFNULL(t.ParamA_Str, '') AS Gat_Stali,
         IFNULL(t.Atest_ID_Str, '') AS Atest, IFNULL(t.Wymiar_XYZ, '') AS Wymiary, IFNULL(t.Ilosc_J, 0) AS Masa_J,
         IFNULL(t.Ilosc_J, 0) * P.Seria AS Waga, IFNULL(t.DoPokrycia_J, 0) * P.Seria AS Powierzchnia,
         CONCAT_WS(' - ', g.Symbol, NULLIF(g.Nazwa, g.Symbol)) AS Gniazdo,
         CONCAT_WS(' - ', b.Nazwa, NULLIF(b.Symbol, b.Nazwa)) AS Brygada
  FROM pr_krpo P
    LEFT JOIN v_pr_tob t ON t.GUID = P.TobGUID
    LEFT JOIN erp_area_nodes g ON g.GUID = P.AreaGUID
    LEFT JOIN erp_workgroups b ON b.GUID = P.WorkgroupGUID
    LEFT JOIN slowniki_pierwotne s ON s.Slownik_GUID = 'PR_STATUS_KRz' AND s.`Value` = P.`Status`;

-- Which kind of card takes an operation, and which object stands for it there: O of deviations, P transport, Z what is
-- planned for drawings and whole sub-orders together, D of details and series, E of elements and sub-assemblies. An
-- object without a stage has that of its element, or its drawing.
CREATE OR REPLACE VIEW v_pr_krz_labour AS
  SELECT l.GUID, l.PodzlecGUID, l.TobGUID, l.areaGUID, l.divGUID, l.Operacja, l.Opis, l.Godziny, l.Wartosc, l.Sztuk,
         l.IsFree,
         l.ObunGUID, l.ObunNr, o.rcpoGUID, l.lp_int, t.Rysunek_GUID,
         t.Def_Obj IN (8, -4) OR t.Status_Top > 0 AS IsReady,
         COALESCE(NULLIF(t.etap, ''), NULLIF(e.etap, ''), r.etap, '') AS Etap,
         IF(o.pr_podtyp_oper = 1 AND l.ObunGUID = '' AND t.Rysunek_GUID <> '', t.Rysunek_GUID, t.GUID) AS PositionGUID,
         CASE WHEN l.ObunGUID <> '' THEN 'O' WHEN o.rcpoGUID = 'rcpo_TR' THEN 'P'
              WHEN o.pr_podtyp_oper = 1 OR t.Def_Obj IN (1, 8) THEN 'Z' WHEN t.Def_Obj IN (3, -2) THEN 'D'
              ELSE 'E' END AS TypKarty
  FROM v_pr_labour l JOIN zmpo o ON o.GUID = l.GUID JOIN pr_tob t ON t.GUID = l.TobGUID
    LEFT JOIN pr_tob r ON r.GUID = t.Rysunek_GUID LEFT JOIN pr_tob e ON e.GUID = t.ParentGUID AND t.Def_Obj = 3;
