-- Goods that come in are taken over by somebody, not fetched.
UPDATE IReg SET ValueA = 'przyjął'
WHERE idpath LIKE '%Wydruki' AND idkey IN ('WydrukPZpodpis2tresc', 'WydrukPWpodpis2tresc') AND ValueA = 'pobrał';
