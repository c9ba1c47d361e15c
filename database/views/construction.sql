-- Objects of the construction with the names that papers show. The element of a detail is the one it belongs to, that
-- of an element is itself.
CREATE OR REPLACE VIEW v_pr_tob AS
  SELECT t.*, K.Kind, K.Nazwa AS Def_ObjNazwa, IFNULL(A.Nazwa, '') AS Asortyment_Nazwa,
         IFNULL(PA.DisplayValue, t.ParamA) AS ParamA_Str, IFNULL(PB.DisplayValue, t.ParamB) AS ParamB_Str,
         IFNULL(AT.DisplayValue, t.Atest_ID) AS Atest_ID_Str,
         IFNULL(R.Symbol, '') AS Rysunek_Symbol, IFNULL(R.Nazwa, '') AS Rysunek_Nazwa,
         IFNULL(E.GUID, '') AS Element_GUID, IFNULL(E.Symbol, '') AS Element_Symbol, IFNULL(E.Nazwa, '') AS Element_Nazwa
  FROM pr_tob t
    LEFT JOIN pr_techn_def_obj K ON K.IDN = t.Def_Obj
    LEFT JOIN erp_asort_types A ON A.GUID = t.Asortyment
    LEFT JOIN slowniki_pierwotne PA ON PA.Slownik_GUID = A.ParamA_Slownik_GUID AND PA.`Value` = t.ParamA
    LEFT JOIN slowniki_pierwotne PB ON PB.Slownik_GUID = A.ParamB_Slownik_GUID AND PB.`Value` = t.ParamB
    LEFT JOIN slowniki_pierwotne AT ON AT.Slownik_GUID = 'ATESTY_STALI' AND AT.`Value` = t.Atest_ID
    LEFT JOIN pr_tob R ON R.GUID = t.Rysunek_GUID
    LEFT JOIN pr_tob E ON E.GUID = CASE t.Def_Obj WHEN 2 THEN t.GUID WHEN 3 THEN t.ParentGUID END;
