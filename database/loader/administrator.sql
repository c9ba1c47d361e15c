-- The company's name and its first administrator, who chooses a password of his own at the first log-on.
-- @company, @login, @name, @surname and @password, an MD5, are set by whoever sends this.
SET @person = CONCAT('{', UPPER(UUID()), '}');

INSERT INTO osoby (GUID, idnuser, rodzaj, user_type, administrator, Imie1, Imiona, Nazwisko, plec)
  VALUES (@person, @login, 1, 1, 1, @name, @name, @surname, @name NOT LIKE '%a');
INSERT INTO grupy_osob (grupaGUID, osobaGUID) VALUES ('ALL', @person), (@person, @person);
INSERT INTO _user_accounts (login, osobaGUID, haslo_md5, haslo_data, wymus_zmiane)
  VALUES (@login, @person, @password, CURRENT_DATE, 1);

UPDATE erp_area_nodes SET Nazwa = @company WHERE GUID = 'FIRMA';
UPDATE erp_division_schema SET Nazwa = @company WHERE GUID = 'FIRMA';
UPDATE IReg SET ValueA = @company WHERE idpath LIKE '%DaneFirmy' AND idkey IN ('Pelna_nazwa', 'Nazwa_skrocona');
