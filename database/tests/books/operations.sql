-- The hours of an operation are its norm times input times pieces, and the set-up time once.
SELECT GUID, ilosc FROM v_pr_operations
WHERE ilosc <> ROUND(pr_ilosc_mul * pr_ilosc_in * pr_ilosc_seria + pr_ilosc_add, 6);

-- An operation's value is hours times rate.
SELECT GUID, wartnet FROM v_pr_operations WHERE wartnet <> ROUND(ilosc * cenanet, 4);

-- An operation belongs to an object of its own sub-order.
SELECT o.GUID FROM v_pr_operations o LEFT JOIN pr_tob t ON t.GUID = o.TobGUID WHERE NOT t.Case_GUID <=> o.idnNG;

-- A detail in a series has no operations beside those of the series.
SELECT o.GUID FROM v_pr_operations o JOIN pr_tob t ON t.GUID = o.TobGUID WHERE t.GUID_serii <> '';
