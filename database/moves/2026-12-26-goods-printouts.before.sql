-- The register of goods offers these by itself, and the presenter of goods prints them.
DELETE FROM sys_menu
WHERE miejsceguid = 'T_BROWSER'
  AND scenario IN ('TOWR_NALEPKI_TW', 'STPRN_TW_ARKUSZ_SPISOWY', 'Kelt_CECHY_TOWR', 'TW_SZCZRAPTOWMAG');

UPDATE rep_scenariusze SET Prezenter = 'TOWR' WHERE GUID IN ('TW_SZCZRAPTOWMAG', 'CALL_PASKI_PROD') AND Prezenter = '';

-- A description stood in place of these statements; the first printout writes them anew.
DELETE FROM IReg
WHERE idkey IN ('SQL_NalepkiTowaroweOpNg', 'SQL_NalepkiTowaroweZmNg') AND ValueX LIKE 'query for labels%';
