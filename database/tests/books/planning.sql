-- What customers have ordered is planned once: never more of it than they want, unless they want less by now.
SELECT P.GUID, P.towrsymb, P.ilosc, V.zaplanowano FROM v_plan_zamowienia V JOIN zmpo P ON P.GUID = V.zmpoGUID
WHERE V.zaplanowano > P.ilosc AND P.ilosc >= P.Ilosc_Pierwotna;

-- A plan position is made for orders of the same product, and for no more than was proposed.
SELECT P.GUID, P.towrsymb, P.ilosc_pre, SUM(Z.ilosc) FROM planprodpo_zam Z JOIN planprodpo P ON P.GUID = Z.planpoGUID
  JOIN zmpo O ON O.GUID = Z.zmpoGUID
GROUP BY P.GUID HAVING SUM(Z.ilosc) > P.ilosc_pre OR SUM(O.idntowr <> P.idnTowr) > 0;

-- One that was ordered names the position of a production order that makes it.
SELECT P.GUID, P.towrsymb, P.GuidZleceniaPo FROM planprodpo P LEFT JOIN zmpo O ON O.GUID = P.GuidZleceniaPo
WHERE P.GuidZleceniaPo <> '' AND (O.rodzaj <> 73 OR O.MagTyp <> 0 OR O.idntowr <> P.idnTowr);
