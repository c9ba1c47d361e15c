-- Contacts with their owners' names, and what the ready-made description says of each: its own, else the first of its
-- medium. IsNumber: stored as +48581234567w12.
CREATE OR REPLACE VIEW v_pim_media AS
  SELECT k.*, CASE WHEN k.osobaGUID = '' THEN 'KK' WHEN k.kontrGUID = '' THEN 'OO' ELSE 'OK' END AS RecordMode,
         IFNULL(c.nazwa, '') AS K_Nazwa, CONCAT_WS(' ', o.Nazwisko, o.Imiona) AS O_Nazwisko,
         IFNULL(x.DisplayValue, '') AS ex_Descryption, IFNULL(x.param1, '') AS ex_media_notify,
         IFNULL(x.param2, '') AS ex_media_notify_code, IFNULL(NULLIF(x.param4, ''), 'OTHER') AS ex_media_TAB,
         IF(x.param3 REGEXP '^[0-9]$', CAST(x.param3 AS SIGNED), 7) AS ex_ImgIdx,
         k.adres REGEXP '^[+][0-9]+(w[0-9]+)?$' AS IsNumber,
         IF(k.adres LIKE '+%',
            IFNULL((SELECT MAX(PRE_TEL) FROM Kraje WHERE k.adres LIKE CONCAT('+', PRE_TEL, '%')), ''),
            '') AS ex_Numer_CC
  FROM kontakty k
    LEFT JOIN kontrah c ON c.GUID = k.kontrGUID
    LEFT JOIN osoby o ON o.GUID = k.osobaGUID
    LEFT JOIN slowniki_pierwotne x ON x.Slownik_GUID = 'pim_media_examples' AND x.`Value` = (
      SELECT y.`Value` FROM slowniki_pierwotne y
      WHERE y.Slownik_GUID = 'pim_media_examples'
        AND y.ParamExtra = CAST(k.typ_medium AS CHAR) COLLATE utf8mb4_polish_ci
      ORDER BY y.DisplayValue = k.opis DESC, y.lp LIMIT 1);
