-- Every workstation reads persons and the log, so neither keeps a digest of a password.
DELETE FROM logpo WHERE fld_name = 'datas';
UPDATE log SET info = REGEXP_REPLACE(info, ' datas="[0-9a-f]*"', ''),
               Info_View = REGEXP_REPLACE(Info_View, 'datas: [0-9a-f]* → [0-9a-f]*', '')
  WHERE info LIKE '% datas="%';
ALTER TABLE osoby DROP COLUMN IF EXISTS datas;
