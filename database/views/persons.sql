CREATE OR REPLACE VIEW osoby_info AS
  SELECT o.GUID AS guid,
         CONCAT_WS('; ', NULLIF(o.stanowisko, ''), NULLIF(o.nazwa_dzialu, ''), NULLIF(o.AZAM_Miejscowosc, '')) AS info,
         IFNULL(CONCAT_WS(' - ', NULLIF(k.Symbol, ''), k.nazwa), '') AS kontrah_info
  FROM osoby o
    LEFT JOIN kontrah k ON k.GUID = o.kontrGUID;

CREATE OR REPLACE VIEW v_wyjazdy_kierowcy AS
  SELECT o.GUID AS osobaGUID, CONCAT(o.Nazwisko, ' ', o.Imiona) AS Kierowca_NazwiskoImie, o.NrPesel
  FROM osoby o
    JOIN grupy_osob g ON g.osobaGUID = o.GUID AND g.grupaGUID = 'KIEROWCY'
  WHERE o.rodzaj = 1 AND o.deleted = 0 AND o.nieaktywny = 0;
