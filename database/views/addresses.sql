CREATE OR REPLACE VIEW v_geo_int_adm_gmi AS
  SELECT g.ID, g.Nazwa AS nazwa, CONCAT_WS(', ', g.Nazwa_Dod, p.Nazwa, w.Nazwa) AS info, p.Nazwa AS Pow_Str,
         w.Nazwa AS Woj_str, p.ID AS Pow_ID, w.ID AS Woj_ID,
         CONCAT_WS(', ', g.Nazwa, p.Nazwa, w.Nazwa) AS pelna_nazwa, g.GUS_KodTeryt, g.Typ_GMI
  FROM geo_int_adm_gmi g
    LEFT JOIN geo_int_adm_pow p ON p.ID = g.ID_Pow
    LEFT JOIN geo_int_adm_woj w ON w.ID = p.ID_WOJ;

CREATE OR REPLACE VIEW v_geo_int_miejsca AS
  SELECT m.ID, m.Nazwa AS nazwa, CONCAT_WS(', ', m.Nazwa, g.Nazwa, p.Nazwa, w.Nazwa) AS Nazwa_Pelna,
         CONCAT_WS(', ', g.Nazwa, p.Nazwa, w.Nazwa) AS info, g.Nazwa AS Gmi_Str, p.Nazwa AS Pow_Str,
         w.Nazwa AS Woj_str, p.ID AS Pow_ID, w.ID AS Woj_ID, m.ID_GMI, m.gus_rm, m.IDCountry AS IDcountry
  FROM geo_int_miejsca m
    LEFT JOIN geo_int_adm_gmi g ON g.ID = m.ID_GMI
    LEFT JOIN geo_int_adm_pow p ON p.ID = g.ID_Pow
    LEFT JOIN geo_int_adm_woj w ON w.ID = p.ID_WOJ;

CREATE OR REPLACE VIEW kody_pocztowe AS
  SELECT z.ZipCode AS kod, MIN(w.idn) AS wojew
  FROM geo_zipcode z
    JOIN wojewodztwa w ON w.nazwa = z.GUS_wojewodztwo
  GROUP BY z.ZipCode;
