-- No window and no routine ever asked for them.
DELETE FROM IReg
WHERE idpath LIKE '%OPNGINFOPATH'
  AND idkey IN ('Druk bitmapy stopki', 'Mag Warning', 'NrFaktoringu', 'PrintHeaderIfLogoEmpty');
