-- What customers have ordered is planned once, unless they want less by now; and they are given no more from plans than
-- they got.
SELECT P.GUID, P.towrsymb, P.ilosc, P.Ilosc_Pierwotna, P.zrealizowano, SUM(V.ilosc), SUM(V.wydano)
  FROM v_planprodpo_zam V JOIN zmpo P ON P.GUID = V.zmpoGUID
GROUP BY P.GUID HAVING SUM(V.ilosc) > P.ilosc AND P.ilosc >= P.Ilosc_Pierwotna OR SUM(V.wydano) > P.zrealizowano;

-- A plan position is made for orders of the same product, and for no more than was proposed and is made.
SELECT P.GUID, P.towrsymb, P.ilosc, P.ilosc_pre, SUM(Z.ilosc) FROM planprodpo_zam Z
  JOIN planprodpo P ON P.GUID = Z.planpoGUID
  JOIN zmpo O ON O.GUID = Z.zmpoGUID
GROUP BY P.GUID HAVING SUM(Z.ilosc) > LEAST(P.ilosc, P.ilosc_pre) OR SUM(O.idntowr <> P.idnTowr) > 0;

-- A plan position that was ordered names that of a production order which makes it, and the order is still there.
SELECT P.GUID, P.towrsymb, P.GuidZleceniaPo FROM planprodpo P LEFT JOIN zmpo O ON O.GUID = P.GuidZleceniaPo
  LEFT JOIN zmng N ON N.GUID = O.idnNG
WHERE P.GuidZleceniaPo <> ''
  AND (N.GUID IS NULL OR N.deleted OR O.rodzaj <> 73 OR O.MagTyp <> 0 OR O.idntowr <> P.idnTowr);

-- A production order makes what its plans count as ordered, unless it uses some of that itself.
SELECT O.GUID, O.towrsymb, O.ilosc, SUM(P.zlecono) FROM planprodpo P JOIN zmpo O ON O.GUID = P.GuidZleceniaPo
WHERE NOT EXISTS (SELECT 1 FROM rcpo R WHERE R.IdnTowr = O.idntowr AND R.przychod = 0)
GROUP BY O.GUID HAVING SUM(P.zlecono) > O.ilosc + 0.01;
