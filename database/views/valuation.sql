-- Positions as the valuation sees them, in the columns of oppo_wycena: those that move stock, and corrections of a
-- purchase, also what went back before its invoice came. Goods that come back from a customer or from production (Side
-- 2) bear a price that is not their cost, and so do a surplus without a price (67) and the second half of a transfer
-- (102).
CREATE OR REPLACE VIEW v_oppo_wycena AS
  SELECT idntowr, kolejnosc, idn, idnoper, zmagazynu, domagazynu, ilosc, sposob, IF(sposob = 1, 0, zrodlo) AS zrodlo,
         CASE sposob WHEN 1 THEN ROUND(ABS(wartnet), 2) WHEN 2 THEN ROUND(wartnet, 2) ELSE 0 END AS wartnet
  FROM (SELECT p.idntowr, IFNULL(TO_DAYS(p.datawplywu), 0) * 10000000000 + p.idn AS kolejnosc, p.idn, p.idnoper,
               IF(p.ilosc = 0, 0, p.zmagazynu) AS zmagazynu, IF(p.ilosc = 0, 0, p.domagazynu) AS domagazynu,
               ABS(p.ilosc) AS ilosc, p.wartnet,
               CASE WHEN k.idn IS NOT NULL THEN IF(r.Side = 0 AND r.Corrects, 2, 0)
                    WHEN p.ilosc = 0 OR p.zmagazynu <> 0 OR r.Side = 2 THEN 0
                    WHEN r.rodzaj IN (67, 102) AND (p.wartnet = 0 OR d.idn IS NOT NULL) THEN 0
                    ELSE 1 END AS sposob,
               IF(r.grupa = 0 AND p.zmagazynu <> 0, IFNULL(d.idn, 0), COALESCE(k.idn, d.idn, 0)) AS zrodlo
        FROM oppo p
          LEFT JOIN operdoc r ON r.rodzaj = p.rodzaj
          LEFT JOIN opng n ON n.GUID = p.idnoper
          LEFT JOIN oppo k ON k.GUID = NULLIF(p.guidkorpo, '')
          LEFT JOIN oppo d ON d.GUID = NULLIF(p.GUID_dostawy, '')
        WHERE p.Tymczasowa = 0 AND p.usluga <= 0 AND p.idntowr <> '' AND IFNULL(n.deleted, 0) = 0) moves
  WHERE zmagazynu <> 0 OR domagazynu <> 0 OR sposob = 2 AND ilosc = 0;
