-- The totals of a trade or warehouse document are those of its VAT table.
SELECT n.GUID, n.rodzaj, n.nrdokfin, n.nrdokmag, n.netto, n.vat, n.brutto, v.netto, v.vat, v.brutto
FROM opng n
  JOIN operdoc d ON d.rodzaj = n.rodzaj AND d.grupa <= 4
  LEFT JOIN (SELECT idnoper, SUM(netto) AS netto, SUM(vat) AS vat, SUM(brutto) AS brutto, SUM(NettoWal) AS NettoWal,
                    SUM(BruttoWal) AS BruttoWal
             FROM opng_vat GROUP BY idnoper) v ON v.idnoper = n.GUID
WHERE n.deleted = 0
  AND (n.netto, n.vat, n.brutto - n.bezodliczen, n.nettoWal, n.BruttoWal) <>
      (IFNULL(v.netto, 0), IFNULL(v.vat, 0), IFNULL(v.brutto, 0), IFNULL(v.NettoWal, 0), IFNULL(v.BruttoWal, 0));

-- A row of a VAT table adds up, belongs to a document and a known rate, and stands in the header's columns of that
-- rate.
SELECT v.idnoper, v.idVat, v.netto, v.vat, v.brutto
FROM opng_vat v
  LEFT JOIN opng n ON n.GUID = v.idnoper
WHERE n.GUID IS NULL OR v.idVat NOT IN (SELECT ID FROM v_erp_vat)
   OR v.netto + v.vat <> v.brutto OR v.NettoWal + v.VatWal <> v.BruttoWal
   OR n.deleted = 0
     AND (v.idVat = 15 AND (v.netto, v.vat, v.brutto) <> (n.tabwartnetto10, n.tabwartvat10, n.tabwartbrutto10)
                      OR v.idVat = 16
                        AND (v.netto, v.vat, v.brutto) <> (n.tabwartnetto11, n.tabwartvat11, n.tabwartbrutto11)
                      OR v.idVat = 8
                        AND (v.netto, v.vat, v.brutto) <> (n.tabwartnetto9, n.tabwartvat9, n.tabwartbrutto9)
                      OR v.idVat = 2 AND (v.netto, v.brutto) <> (n.tabwartnetto5, n.tabwartbrutto5));

-- Unless it was typed, a VAT table has a row for each rate of the positions, worked out from their gross sum where they
-- are counted from gross, and else from the net one. What it cost to bring the goods is in neither. A correction has
-- their differences, and one that gives goods another rate has rows for both: it is judged with the document that it
-- corrects. An invoice takes the goods of a note at their last rate.
SELECT p.GUID, p.IdnVat, p.netto, p.brutto, v.netto, v.vat, v.brutto
FROM (SELECT GUID, IdnVat, SUM(netto) AS netto, SUM(brutto) AS brutto, SUM(IF(from_gross, 0, netto)) AS net,
             SUM(IF(from_gross, brutto, 0)) AS gross
      FROM (SELECT n.GUID, o.IdnVat, o.wartnet - o.koszt_nabycia AS netto, o.wartbrt - o.koszt_nabycia AS brutto,
                   _Counts_From_Gross(o.Rodzaj_Przeliczenia) AS from_gross
            FROM opng n JOIN oppo o ON o.idnoper = n.GUID
            WHERE n.deleted = 0 AND n.blokada_przeliczenia_tab_vat = 0
            UNION ALL
            SELECT n.GUID,
                   IFNULL((SELECT k.IdnVat FROM oppo k WHERE k.guidkorpo = IF(o.guidkorpo = '', o.GUID, o.guidkorpo)
                           AND k.idnWZ = n.GUID
                           ORDER BY k.idn DESC LIMIT 1), o.IdnVat),
                   o.wartnet - o.koszt_nabycia, o.wartbrt - o.koszt_nabycia,
                   _Counts_From_Gross(o.Rodzaj_Przeliczenia)
            FROM opng n JOIN oppo o ON o.idnWZ = n.GUID
            WHERE n.deleted = 0 AND n.blokada_przeliczenia_tab_vat = 0 AND n.FVRUdoWZ <> 0) positions
      GROUP BY GUID, IdnVat) p
  JOIN opng n ON n.GUID = p.GUID
  JOIN operdoc d ON d.rodzaj = n.rodzaj AND d.grupa <= 4
  LEFT JOIN v_erp_vat r ON r.ID = p.IdnVat
  LEFT JOIN opng_vat v ON v.idnoper = p.GUID AND v.idVat = p.IdnVat
WHERE IFNULL(v.brutto = p.gross + p.net + ROUND(p.net * r.`value`, 2)
             AND v.netto = p.net + ROUND(p.gross / (1 + r.`value`), 2)
             OR (n.Przeliczenie_B_N = 1 OR n.rodzaj IN (0, 2, 10))
                AND v.brutto = p.brutto AND v.netto = ROUND(p.brutto / (1 + r.`value`), 2)
             OR n.KorektaGUID <> '' AND (p.gross = 0 AND v.netto = p.netto OR v.brutto = p.brutto), p.netto = 0
               AND p.brutto = 0) = 0
  AND NOT EXISTS (SELECT 1 FROM oppo k JOIN oppo o ON o.GUID = k.guidkorpo OR o.guidkorpo = k.guidkorpo
                  AND o.idn < k.idn
                  WHERE k.idnoper = n.GUID AND k.guidkorpo <> '' AND k.IdnVat <> o.IdnVat);

-- A document and its corrections carry together just the VAT of what is left. Net and gross prices are rounded apart.
SELECT g.GUID, v.idVat, SUM(v.netto) AS netto, SUM(v.vat) AS vat
FROM (SELECT n.GUID AS document, IF(n.KorektaGUID = '', n.GUID, n.KorektaGUID) AS GUID,
             n.blokada_przeliczenia_tab_vat AS typed
      FROM opng n JOIN operdoc d ON d.rodzaj = n.rodzaj AND d.grupa <= 4 WHERE n.deleted = 0) g
  JOIN opng_vat v ON v.idnoper = g.document
  JOIN v_erp_vat r ON r.ID = v.idVat
WHERE (SELECT COUNT(DISTINCT _Counts_From_Gross(p.Rodzaj_Przeliczenia)) FROM oppo p
       WHERE p.idnoperfin = g.GUID AND p.IdnVat = v.idVat) < 2
GROUP BY g.GUID, v.idVat, r.`value`
HAVING COUNT(*) > 1 AND MAX(g.typed) = 0 AND SUM(v.vat) <> ROUND(SUM(v.netto) * r.`value`, 2)
   AND SUM(v.netto) <> ROUND(SUM(v.brutto) / (1 + r.`value`), 2);

-- A VAT table that was not typed has no other rows.
SELECT v.idnoper, v.idVat, v.netto
FROM opng_vat v
  JOIN opng n ON n.GUID = v.idnoper AND n.deleted = 0 AND n.blokada_przeliczenia_tab_vat = 0 AND n.ilepoz > 0
WHERE NOT EXISTS (SELECT 1 FROM oppo o WHERE o.idnoper = v.idnoper AND o.IdnVat = v.idVat)
  AND NOT EXISTS (SELECT 1 FROM oppo k JOIN oppo o ON o.GUID = k.guidkorpo OR o.guidkorpo = k.guidkorpo
                  AND o.idn < k.idn
                  WHERE k.idnoper = v.idnoper AND k.guidkorpo <> '' AND k.IdnVat <> o.IdnVat)
  AND NOT EXISTS (SELECT 1 FROM oppo o WHERE o.idnWZ = v.idnoper AND o.IdnVat = v.idVat);

-- Without advances the ledger's revenue is the net total of the VAT register.
SELECT n.GUID, n.rodzaj, n.nrdokfin, n.netto, n.netto_bez_zaliczki
FROM opng n
WHERE n.grupaoper = 0 AND n.deleted = 0 AND n.netto <> n.netto_bez_zaliczki
  AND NOT EXISTS (SELECT 1 FROM oppo p WHERE p.idnoperfin = n.GUID AND p.usluga = 8);
