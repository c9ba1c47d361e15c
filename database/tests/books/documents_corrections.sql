-- Corrections take back no more than there was, and nothing of what a return holds.
SELECT o.GUID, o.ilosc, SUM(k.ilosc) AS corrected
FROM v_korekty_pozycji k JOIN oppo o ON o.GUID = k.guidkorpo
GROUP BY o.GUID HAVING o.ilosc + SUM(k.ilosc) < LEAST(o.ilosc, 0);

-- A correction holds positions of the document that it corrects, each once.
SELECT k.idnoper, k.guidkorpo, COUNT(*) AS times
FROM oppo k JOIN opng n ON n.GUID = k.idnoper AND n.KorektaGUID <> '' LEFT JOIN oppo o ON o.GUID = k.guidkorpo
GROUP BY k.idnoper, k.guidkorpo
HAVING COUNT(*) > 1 OR MAX(IFNULL(n.KorektaGUID IN (o.idnoper, o.idnoperfin), 0)) = 0;
