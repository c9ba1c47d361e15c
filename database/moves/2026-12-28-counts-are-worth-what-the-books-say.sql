-- Where a company has the delivered statement.
UPDATE ips_ng
SET data_sql = REPLACE(data_sql, 'SUM(ROUND(P.iloscjest * P.cenanet, 2)) AS wartosc_spisu,', 'SUM(_Counted_Value(N.GUID, P.idntowr, P.iloscjest, P.cenanet)) AS wartosc_spisu,')
WHERE guid = '{C0000000-0000-4000-8000-000000000024}';
