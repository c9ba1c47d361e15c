-- The registers always left out goods and documents of other access groups; statements did so only after these were set.
UPDATE IReg SET ValueB = 1
WHERE idpath LIKE '%OPNGINFOPATH' AND idkey IN ('UprawnieniaDoZapisow_w_towarach', 'UprawnieniaDoZapisow_w_Obrotach');
