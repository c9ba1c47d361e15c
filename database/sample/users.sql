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

-- The office edits what the office works with and looks at production; production the other way round.
INSERT INTO uprawnienia (osobaguid, miejsce, poziom)
WITH places AS (
  SELECT miejsce, miejsce REGEXP '^(PR_|Tesmar_|PL_KD_AKORD|Agregator_|Praca|receptury|PoprawianieRaportow|Przetwarzanie)'
                    AS production
  FROM uprawnienia_dict
  -- Having these at all takes something away.
  WHERE rodzaj = 0 AND miejsce NOT IN ('Tesmar_Mistrzowka', 'KatColTylkoOgladanie')
)
SELECT g.GUID, p.miejsce, IF(p.production = (g.idnuser = 'PRODUKCJA'), 4, 1)
FROM places p JOIN osoby g ON g.rodzaj = 0 AND g.idnuser IN ('BIURO', 'PRODUKCJA')
-- The guest is refused everything.
UNION ALL SELECT o.GUID, p.miejsce, 0 FROM places p JOIN osoby o ON o.idnuser = 'gosc'
ON DUPLICATE KEY UPDATE miejsce = uprawnienia.miejsce;
