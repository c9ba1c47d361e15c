-- Production orders held back in stock as many pieces as they were going to bring.
UPDATE TowrPo s JOIN (
    SELECT P.idntowr, P.idnmagazyn, SUM(GREATEST(P.ilosc - P.zrealizowano, 0)) AS made
    FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja AND N.deleted = 0 JOIN operdoc D ON D.rodzaj = P.rodzaj
    WHERE D.Side BETWEEN 1 AND 3 AND P.MagTyp = 0 AND P.reserve AND P.Tymczasowa = 0 AND P.usluga <= 0 AND P.idntowr <> '' AND P.idnmagazyn > 0
    GROUP BY P.idntowr, P.idnmagazyn) m ON m.idntowr = s.idntowr AND m.idnmagazyn = s.magazyn
  SET s.zarezerwowano = s.zarezerwowano - m.made;
