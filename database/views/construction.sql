-- Objects of the construction with the names that papers show. The element of a detail is the one it belongs to, that
-- of an element is itself. Layers are an object's own, else those of its element, its drawing or the whole object.
-- DoPokrycia_J is what they cover of one piece: the element's share, or all of it, and nothing where there is to be no
-- layer. Whatever holds elements has theirs.
CREATE OR REPLACE VIEW v_pr_tob AS
  SELECT t.*, K.Kind, K.Nazwa AS Def_ObjNazwa, IFNULL(A.Nazwa, '') AS Asortyment_Nazwa,
         IFNULL(PA.DisplayValue, t.ParamA) AS ParamA_Str, IFNULL(PB.DisplayValue, t.ParamB) AS ParamB_Str,
         IFNULL(AT.DisplayValue, t.Atest_ID) AS Atest_ID_Str,
         IFNULL(R.Symbol, '') AS Rysunek_Symbol, IFNULL(R.Nazwa, '') AS Rysunek_Nazwa,
         IFNULL(E.GUID, '') AS Element_GUID, IFNULL(E.Symbol, '') AS Element_Symbol,
         IFNULL(E.Nazwa, '') AS Element_Nazwa,
         COALESCE(t.ilosc_warstw, E.ilosc_warstw, R.ilosc_warstw, M.ilosc_warstw) AS Warstw,
         ROUND(CASE WHEN t.Def_Obj NOT IN (2, 3) THEN t.pow_pokr_Elem
                    WHEN COALESCE(t.ilosc_warstw, E.ilosc_warstw, R.ilosc_warstw, M.ilosc_warstw) = 0 THEN 0
                    WHEN IFNULL(E.pow_pokr_proc, 0) = 0 THEN t.pow_pokr_J
                    ELSE t.pow_pokr_J * E.pow_pokr_proc END, 6) AS DoPokrycia_J
  FROM pr_tob t
    LEFT JOIN pr_techn_def_obj K ON K.IDN = t.Def_Obj
    LEFT JOIN erp_asort_types A ON A.GUID = t.Asortyment
    LEFT JOIN slowniki_pierwotne PA ON PA.Slownik_GUID = A.ParamA_Slownik_GUID AND PA.`Value` = t.ParamA
    LEFT JOIN slowniki_pierwotne PB ON PB.Slownik_GUID = A.ParamB_Slownik_GUID AND PB.`Value` = t.ParamB
    LEFT JOIN slowniki_pierwotne AT ON AT.Slownik_GUID = 'ATESTY_STALI' AND AT.`Value` = t.Atest_ID
    LEFT JOIN pr_tob R ON R.GUID = t.Rysunek_GUID
    LEFT JOIN pr_tob M ON M.GUID = R.ParentGUID
    LEFT JOIN pr_tob E ON E.GUID = CASE t.Def_Obj WHEN 2 THEN t.GUID WHEN 3 THEN t.ParentGUID END;
