-- Realised on a position of an order is what documents have moved for it; a standing one is never realised. Of an
-- internal order only that side of a transfer counts which is in its own warehouse.
SELECT z.GUID, z.ilosc, z.zrealizowano FROM zmpo z
WHERE z.rodzaj IN (27, 28, 52, 73, 74, 91) AND z.idntowr <> '' AND z.zrealizowano <> IFNULL((
  SELECT SUM(ABS(o.ilosc) * IF(z.MagTyp = 2, 1, -1)
             * ((d.StockDir IN (1, 2) AND (z.rodzaj <> 91 OR o.zmagazynu = z.idnmagazyn))
                - (d.StockDir IN (0, 1) AND (z.rodzaj <> 91 OR o.domagazynu = z.idnmagazyn))))
  FROM oppo o JOIN operdoc d ON d.rodzaj = o.rodzaj
  WHERE o.GUIDzm = z.GUID AND o.Tymczasowa = 0 AND z.permanentne <> 1), 0);

-- Ordered, owed and reserved in stock is what is open on orders.
SELECT idntowr, magazyn, SUM(zamowiono), SUM(zamowiono_OO), SUM(zarezerwowano)
FROM (SELECT idntowr, magazyn, zamowiono, zamowiono_OO, zarezerwowano FROM TowrPo
      UNION ALL SELECT s.idntowr, s.magazyn, -s.zamowiono, -s.zamowiono_OO, -s.zarezerwowano
      FROM v_zmpo_stan s JOIN zmng n ON n.GUID = s.idnNG WHERE n.deleted = 0) both_sides
GROUP BY idntowr, magazyn HAVING SUM(zamowiono) <> 0 OR SUM(zamowiono_OO) <> 0 OR SUM(zarezerwowano) <> 0;

-- An order counts its positions, and those that are realised.
SELECT n.GUID, n.ilepoz, n.ilepozzreal FROM zmng n
WHERE n.rodzaj IN (27, 28, 52, 74, 91)
  AND (n.ilepoz, n.ilepozzreal) <> (SELECT COUNT(*), IFNULL(SUM(p.zrealizowano >= p.ilosc), 0) FROM zmpo p
                                    WHERE p.idnNG = n.GUID AND p.wersja = n.wersja);

-- The totals of an order are those of its rates of VAT, and these are worked out from its positions.
SELECT n.GUID, n.netto, n.vat, n.brutto, v.netto, v.vat, v.brutto FROM zmng n
  LEFT JOIN (SELECT idnNG, SUM(netto) AS netto, SUM(vat) AS vat, SUM(brutto) AS brutto FROM zmng_vat GROUP BY idnNG) v
    ON v.idnNG = n.GUID
WHERE n.rodzaj IN (27, 28, 52, 74, 91)
  AND (n.netto, n.vat, n.brutto) <> (IFNULL(v.netto, 0), IFNULL(v.vat, 0), IFNULL(v.brutto, 0));
SELECT n.GUID, p.idnvat, SUM(p.wartnet), v.netto FROM zmng n
  JOIN zmpo p ON p.idnNG = n.GUID AND p.wersja = n.wersja
  LEFT JOIN zmng_vat v ON v.idnNG = n.GUID AND v.IdVat = p.idnvat
WHERE n.rodzaj IN (27, 28, 52, 74, 91)
GROUP BY n.GUID, p.idnvat HAVING SUM(p.wartnet) <> IFNULL(MAX(v.netto), 0)
  AND SUM(p.wartbrt) <> IFNULL(MAX(v.brutto), 0);

-- No number of an order stands twice among its kind.
SELECT rodzaj, nrzamw FROM zmng WHERE nrzamw <> '' AND deleted = 0 AND rodzaj <> 73 GROUP BY rodzaj, nrzamw
  HAVING COUNT(*) > 1;

-- A group of positions is led by one of its own, and has two at least.
SELECT grp_GUID FROM zmpo WHERE grp_GUID <> '' GROUP BY idnNG, grp_GUID
  HAVING COUNT(*) < 2 OR SUM(GUID = grp_GUID) <> 1;

-- Orders and documents have keys of their own: what is attached to one belongs to no other.
SELECT z.GUID, z.nrzamw, n.rodzaj FROM zmng z JOIN opng n ON n.GUID = z.GUID;
