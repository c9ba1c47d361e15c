-- What everybody may know of the accounts.
CREATE OR REPLACE VIEW user_logins AS
  SELECT login, osobaGUID FROM _user_accounts;

CREATE OR REPLACE VIEW userlist AS
  SELECT IFNULL(u.login, o.idnuser) AS loginname, LTRIM(CONCAT(o.Imie1, ' ', o.Nazwisko)) AS user_name,
         o.GUID AS osobaGUID
  FROM osoby o
    LEFT JOIN _user_accounts u ON u.osobaGUID = o.GUID
  WHERE o.deleted = 0 AND o.rodzaj <> 0 AND o.user_type = 1;

CREATE OR REPLACE VIEW users AS
  SELECT o.idn AS userID, IFNULL(u.login, o.idnuser) AS login, o.Imie1 AS fName, o.Nazwisko AS sName,
         IFNULL((SELECT k.adres FROM kontakty k WHERE k.osobaGUID = o.GUID AND k.typ_medium = 3 AND k.nieaktywny = 0
                 ORDER BY k.priorytet DESC LIMIT 1), '') AS email,
         '' AS password, 0 AS grpID, '' AS lastLogin, 'N' AS isHidden
  FROM osoby o
    LEFT JOIN _user_accounts u ON u.osobaGUID = o.GUID
  WHERE o.deleted = 0 AND o.rodzaj <> 0 AND o.user_type = 1;
