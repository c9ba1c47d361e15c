-- A dump brings its views last, in the order of their names, and until then has stand-ins in their places that answer
-- 1.
-- From the last of them the program sees whether a company was restored whole.
CREATE OR REPLACE VIEW zz_whole AS SELECT `Value` AS digest FROM _db_globals WHERE `Key` = 'SCHEMA.Digest';
