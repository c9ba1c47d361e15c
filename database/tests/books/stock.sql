-- Every movement of stock is valued as it stands, and nothing else is.
SELECT idn FROM (SELECT idn, idntowr, kolejnosc, zmagazynu, domagazynu, ilosc, wartnet FROM v_oppo_wycena
                 UNION ALL SELECT idn, idntowr, kolejnosc, zmagazynu, domagazynu, ilosc, wartnet
                 FROM oppo_wycena) both_sides
GROUP BY idn, idntowr, kolejnosc, zmagazynu, domagazynu, ilosc, wartnet HAVING COUNT(*) <> 2;

-- An issue is what it took from deliveries or lacks, in quantity and in value.
SELECT w.idn FROM oppo_wycena w JOIN oppo p ON p.idn = w.idn LEFT JOIN oppo_rozchody r ON r.rozchod = w.idn
WHERE w.zmagazynu <> 0
GROUP BY w.idn
  HAVING NOT (SUM(r.ilosc) <=> MAX(w.ilosc) AND SUM(r.wartosc) <=> MAX(w.koszt) AND MAX(w.koszt) = MAX(p.wartmag));

-- A transfer brings in what it takes out. Among those that live on each other a grosz may get lost.
SELECT idn, koszt, wartosc FROM oppo_wycena WHERE zmagazynu <> 0 AND domagazynu <> 0 AND ABS(koszt - wartosc) > 0.01;

-- A delivery is what issues took from it and what is left, in quantity and in value.
SELECT w.idn FROM oppo_wycena w JOIN oppo p ON p.idn = w.idn LEFT JOIN oppo_rozchody r ON r.dostawa = w.idn
WHERE w.domagazynu <> 0
GROUP BY w.idn HAVING MAX(w.ilosc - p.iloscpozost) <> IFNULL(SUM(r.ilosc), 0) OR MIN(p.iloscpozost) < 0
  OR MAX(w.wartosc - p.wartpozost) <> IFNULL(SUM(r.wartosc), 0);

-- Issues take from deliveries of their own goods and warehouse.
SELECT r.rozchod, r.dostawa FROM oppo_rozchody r
  LEFT JOIN oppo_wycena i ON i.idn = r.rozchod AND i.idntowr = r.idntowr AND i.zmagazynu = r.magazyn
  LEFT JOIN oppo_wycena d ON d.idn = r.dostawa AND d.idntowr = r.idntowr AND d.domagazynu = r.magazyn
WHERE i.idn IS NULL OR r.dostawa <> 0 AND d.idn IS NULL;

-- Stock is what is left of its deliveries or what its issues lack, never both, in quantity and in value.
SELECT idntowr, magazyn, SUM(ilosc) AS ilosc, SUM(wartosc) AS wartosc
FROM (SELECT idntowr, magazyn, ilosc, wartosc, 0 AS side FROM TowrPo
      UNION ALL SELECT idntowr, domagazynu, -iloscpozost, -wartpozost, 1 FROM oppo_wycena WHERE otwarta = 1
      UNION ALL SELECT idntowr, magazyn, ilosc, wartosc, 2 FROM oppo_rozchody WHERE dostawa = 0) both_sides
GROUP BY idntowr, magazyn HAVING SUM(ilosc) <> 0 OR SUM(wartosc) <> 0 OR BIT_OR(side) = 3;

-- No quantity, no value.
SELECT idntowr, magazyn, wartosc FROM TowrPo WHERE ilosc = 0 AND wartosc <> 0;

-- A document's stock value is that of its positions.
SELECT GUID, SUM(ewidenc) AS difference
FROM (SELECT GUID, ewidenc FROM opng
      UNION ALL SELECT idnoper, -SIGN(ilosc) * wartmag FROM oppo
      UNION ALL SELECT idnoperfin, -SIGN(ilosc) * wartmag FROM oppo WHERE idnoperfin NOT IN (idnoper, '')) both_sides
GROUP BY GUID HAVING SUM(ewidenc) <> 0;

-- No more is issued from a delivery by name than it brought.
SELECT GUID, ilosc, wydano FROM oppo WHERE wydano > ABS(ilosc);

-- Purchases with their corrections are worth what was paid for them, where goods went back from their own delivery. Only
-- the carriage and duty of these are lost.
SELECT idntowr, SUM(wartosc - koszt - wartnet) AS difference
FROM oppo_wycena
WHERE sposob > 0 AND idntowr NOT IN (SELECT k.idntowr FROM oppo_wycena k JOIN oppo_rozchody r ON r.rozchod = k.idn
                                     WHERE k.sposob = 2 AND r.dostawa <> k.zrodlo)
GROUP BY idntowr
HAVING difference > 0 OR difference < 0 AND difference < -SUM(IF(sposob = 1, _Valuation_Costs(idn), 0));

-- The sums of each year are those of its positions.
SELECT towar, rok, rodzaj, zmagazynu, domagazynu
FROM (SELECT towar, rok, rodzaj, usluga, zmagazynu, domagazynu, koryguje, znak_ilosci, znak_wagi, Partner, zwrot, rozchod_z,
             przychod_do, znak, pozycje, ilosc, waga, wartmag, wartnet FROM oppo_roczne
      UNION ALL SELECT towar, rok, rodzaj, usluga, zmagazynu, domagazynu, koryguje, znak_ilosci, znak_wagi, Partner, zwrot,
                       rozchod_z, przychod_do, znak, -1, -ilosc, -waga, -wartmag, -wartnet FROM v_oppo_roczne) both_sides
GROUP BY towar, rok, rodzaj, usluga, zmagazynu, domagazynu, koryguje, znak_ilosci, znak_wagi, Partner, zwrot, rozchod_z,
  przychod_do, znak
HAVING (SUM(pozycje), SUM(ilosc), SUM(waga), SUM(wartmag), SUM(wartnet)) <> (0, 0, 0, 0, 0);
