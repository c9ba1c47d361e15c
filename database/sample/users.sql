-- Everybody's password is Przyklad-2026. It is no secret: the sample company holds nobody's data.
INSERT INTO _user_accounts (login, osobaGUID, haslo_md5, haslo_data, wymus_zmiane, proby, blokada_do)
  SELECT idnuser, GUID, MD5('Przyklad-2026'), CURRENT_DATE, idnuser = 'nowy', 3 * (idnuser = 'zablokowana'),
         IF(idnuser = 'zablokowana', '2099-12-31', NULL)
  FROM osoby WHERE rodzaj = 1 AND user_type = 1
ON DUPLICATE KEY UPDATE login = _user_accounts.login;

UPDATE _user_accounts a JOIN kontakty k ON k.osobaGUID = a.osobaGUID AND k.typ_medium = 3
  SET a.mail = k.adres WHERE a.mail = '';

-- Passwords of the sample company never grow old.
UPDATE _db_globals SET `Value` = '0' WHERE `Key` = 'LOGON.Password_Days';

-- The office works with every cash desk.
INSERT INTO uprawnienia (osobaguid, miejsce, poziom)
  SELECT 'BIURO', miejsce, 4 FROM uprawnienia_dict WHERE miejsce LIKE 'kasy|%'
ON DUPLICATE KEY UPDATE miejsce = uprawnienia.miejsce;
