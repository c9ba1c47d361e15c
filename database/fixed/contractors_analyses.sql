-- What is shown beside a contractor.
INSERT INTO olap_funkcje (ID, Nazwa, Grupa, lp, sql_text) VALUES
  ('K_OBROTY', 'Obroty z ostatnich 12 miesięcy', 'kontrah', 1,
'SELECT CONCAT(YEAR(datawystaw), " kwartał ", QUARTER(datawystaw)) AS Okres, SUM(netto) AS Netto, SUM(brutto) AS Brutto
FROM v_sprzedaz_kontrah WHERE KontrGUID = ? AND datawystaw > CURRENT_DATE - INTERVAL 12 MONTH GROUP BY 1 ORDER BY 1 DESC'),
  ('K_NALEZNOSCI', 'Nierozliczone należności', 'kontrah', 2,
'SELECT IF(dataplatnosci < CURRENT_DATE, "po terminie", "w terminie") AS Termin, SUM(CPozostalo) AS Kwota
FROM (WITH k AS (SELECT GUID FROM kontrah WHERE GUID = ?) SELECT GUID FROM k UNION SELECT _Payer_Of(GUID) FROM k) p JOIN v_rozrachunki_otwarte o ON o.platnikGUID = p.GUID
WHERE CWN = 1 GROUP BY 1'),
  ('K_ZAMOWIENIE', 'Ostatnie zamówienie', 'kontrah', 3,
'SELECT nrzamw AS Numer, datawystaw AS Data, netto AS Netto
FROM zmng WHERE kontrGUID = ? AND rodzaj NOT IN (73, 87) AND Tymczasowa = 0 AND deleted = 0 ORDER BY datawystaw DESC, idn DESC LIMIT 1')
ON DUPLICATE KEY UPDATE ID = olap_funkcje.ID;
