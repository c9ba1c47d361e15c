-- Where a company has the delivered statement.
UPDATE ips_ng
SET data_sql = REPLACE(data_sql, 'SUM(P.iloscjest) AS ilosc,', 'SUM(P.iloscjest) AS ilosc, SUM(ROUND(P.iloscjest * P.cenanet, 2)) AS wartosc_spisu,')
WHERE guid = '{C0000000-0000-4000-8000-000000000024}' AND data_sql NOT LIKE '%wartosc_spisu%';
