-- Read by every workstation at its start. The salt of log-on digests is drawn anew for each database.
INSERT INTO _db_globals (`Key`, `Value`) VALUES
  ('_SLT_#', MD5(RANDOM_BYTES(32))),
  ('DOC_with_AdrLink', '1'),  -- documents keep their own delivery address
  ('DOC_with_AdrLink_Odbior', '1'),  -- and pick-up address
  ('LOGON.Password_Days', '365'),  -- a password must be changed after so many days; 0 never
  ('LOGON.user_accounts_Mode', '1'),  -- logins stand in _user_accounts
  ('OPER.DELTA.Ver', '2022'),  -- the server checks stock when a document is saved
  ('Owner', 'ALL')
ON DUPLICATE KEY UPDATE `Key` = _db_globals.`Key`;

-- The program starts with version 68 or more.
INSERT INTO wersja (nr, nr51) VALUES
  (68, 1)
ON DUPLICATE KEY UPDATE nr = wersja.nr;

INSERT INTO zero (zeroi, zerod) VALUES
  (0, 0)
ON DUPLICATE KEY UPDATE zeroi = zero.zeroi;

-- Languages of printouts.
INSERT INTO languages (lang_id, name, character_set) VALUES
  ('pl', 'Polski', 'utf8mb4'),
  ('en', 'English', 'utf8mb4'),
  ('de', 'Deutsch', 'utf8mb4')
ON DUPLICATE KEY UPDATE lang_id = languages.lang_id;

-- Words of amounts that are spelled digit by digit.
INSERT INTO lang_translations (GUID, to_lang, fromstr, tostr)
WITH words (pl, en, de, ru) AS (VALUES
  ('zero', 'zero', 'null', 'ноль'),
  ('jeden', 'one', 'eins', 'один'),
  ('dwa', 'two', 'zwei', 'два'),
  ('trzy', 'three', 'drei', 'три'),
  ('cztery', 'four', 'vier', 'четыре'),
  ('pięć', 'five', 'fünf', 'пять'),
  ('sześć', 'six', 'sechs', 'шесть'),
  ('siedem', 'seven', 'sieben', 'семь'),
  ('osiem', 'eight', 'acht', 'восемь'),
  ('dziewięć', 'nine', 'neun', 'девять'))
SELECT CONCAT('{', UPPER(UUID()), '}'), 'en', pl, en FROM words
UNION ALL SELECT CONCAT('{', UPPER(UUID()), '}'), 'de', pl, de FROM words
UNION ALL SELECT CONCAT('{', UPPER(UUID()), '}'), 'ru', pl, ru FROM words
ON DUPLICATE KEY UPDATE GUID = lang_translations.GUID;

-- Templates that are asked for by name; every printed list needs the first.
INSERT INTO system_files (GUID, FileName, `Type`) VALUES
  ('DBReport_.fr3', 'DBReport_.fr3', 'PRN'),
  ('R_KarUzgWarHan2.fr3', 'R_KarUzgWarHan2.fr3', 'PRN'),
  ('RapKas.fr3', 'RapKas.fr3', 'PRN'),
  ('R_MagFizNalepka.frf', 'R_MagFizNalepka.frf', 'FRF'),
  ('R_CRM_Kontrakt_VNK.fr3', 'R_CRM_Kontrakt_VNK.fr3', 'PRN'),
  ('R_CRMZadanie.fr3', 'R_CRMZadanie.fr3', 'PRN'),
  ('R_CRMZadanieLog.fr3', 'R_CRMZadanieLog.fr3', 'PRN'),
  ('R_Oferta.fr3', 'R_Oferta.fr3', 'PRN'),
  ('R_CRMReklamacja.fr3', 'R_CRMReklamacja.fr3', 'PRN'),
  ('R_CRMList.fr3', 'R_CRMList.fr3', 'PRN'),
  ('R_CRM_Zlecenie_VNK.fr3', 'R_CRM_Zlecenie_VNK.fr3', 'PRN')
ON DUPLICATE KEY UPDATE GUID = system_files.GUID;
