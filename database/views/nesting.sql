-- After: construction
-- The details that are cut from plates, as the nesting system knows them. Lengths are in millimetres there, the
-- thickness in metres. An assortment that is measured by the square metre tells the thickness by its mass: 7850 kg/m3
-- is that of steel. Plates of other metals need their thickness as height, and the metal's own density as mass factor.
CREATE OR REPLACE VIEW v_aster_detale AS
  SELECT p.*, CONCAT(p.Material, '/', CAST(p.Thickness * 1000 AS DOUBLE), '/', p.Norm) AS MaterialUID
  FROM (SELECT t.GUID, t.idn, t.Case_GUID, t.Nazwa, t.shape,
               CONCAT_WS('/', NULLIF(t.Rysunek_Symbol, ''), NULLIF(t.Element_Symbol, ''),
                         IF(t.Nr_Poz = '', t.Symbol, t.Nr_Poz)) AS Oznaczenie,
               CAST(CEIL(t.Ilosc_Seria) AS INT) AS Sztuk, t.Wymiar_X * 1000 AS MinRectX, t.Wymiar_Y * 1000 AS MinRectY,
               t.Wymiar_X * t.Wymiar_Y * t.wsp_kor_masy * 1000000 AS AreaNet, LEFT(t.ParamA, 15) AS Material,
               LEFT(t.Atest_ID, 15) AS Norm,
               ROUND(IF(t.Wymiar_Z > 0, t.Wymiar_Z,
                        IF(t.wsp_mas > 0, t.wsp_mas, t.Ilosc_J / t.Wymiar_X / t.Wymiar_Y) / 7850), 4) AS Thickness,
               IF(t.Wymiar_Z > 0 AND t.wsp_mas > 0, t.wsp_mas, 7850) AS Density
        FROM v_pr_tob t WHERE t.Def_Obj = 3 AND t.Wymiar_X > 0 AND t.Wymiar_Y > 0) p;
