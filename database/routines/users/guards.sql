-- Workstations write persons and teams. What gives rights stands in the same two tables, and only the server's
-- administrator changes that. A BEFORE trigger may see a NULL that UPDATE IGNORE afterwards stores as 0 or '', hence
-- <=>.

DELIMITER //

-- A temporary table hides the real one of its name, also from routines, and a workstation may make any. So whatever
-- decides who somebody is, or writes a secret, begins here. A trigger that has already opened such a table fails.
CREATE OR REPLACE PROCEDURE _Drop_Lookalikes()
  DROP TEMPORARY TABLE IF EXISTS _user_accounts, _db_logons, _db_globals, com_mailer_queue, osoby, uprawnienia //

-- USER() is who has connected, whoever defines the routine.
CREATE OR REPLACE FUNCTION _Is_Workstation() RETURNS boolean NO SQL
  RETURN USER() LIKE 'verolan@%' //

CREATE OR REPLACE PROCEDURE _Refuse_Workstation(p_what varchar(255))
  IF _Is_Workstation() THEN
    CALL _Raise(CONCAT(p_what, ' może tylko administrator serwera, poleceniem verolan-admin.'));
  END IF //

CREATE OR REPLACE PROCEDURE _Keep_An_Administrator(p_leaving char(38))
BEGIN
  CALL _Drop_Lookalikes();
  IF NOT EXISTS (SELECT 1 FROM osoby o JOIN _user_accounts a ON a.osobaGUID = o.GUID AND a.nieaktywne = 0
                 WHERE o.administrator <> 0 AND o.deleted = 0 AND o.nieaktywny = 0 AND o.GUID <> p_leaving) THEN
    CALL _Raise('To jedyny administrator systemu. Nie można go usunąć ani oznaczyć jako nieaktywnego.');
  END IF;
END //

-- Whether a person or group gives rights to its members: users, access groups, and whatever else has been given some.
CREATE OR REPLACE FUNCTION _Gives_Rights(p_guid char(38)) RETURNS boolean READS SQL DATA
  RETURN EXISTS (SELECT 1 FROM osoby WHERE GUID = p_guid AND user_type <> 0)
      OR EXISTS (SELECT 1 FROM uprawnienia WHERE osobaguid = p_guid) //

CREATE OR REPLACE TRIGGER osoby_guard_insert BEFORE INSERT ON osoby FOR EACH ROW
  IF NEW.administrator <> 0 OR NEW.user_type <> 0 THEN
    CALL _Refuse_Workstation('Dodać użytkownika albo grupę uprawnień');
  END IF //

CREATE OR REPLACE TRIGGER osoby_guard_update BEFORE UPDATE ON osoby FOR EACH ROW
BEGIN
  DECLARE v_was_active boolean DEFAULT OLD.deleted = 0 AND OLD.nieaktywny = 0;
  DECLARE v_is_active boolean DEFAULT IFNULL(NEW.deleted, 0) = 0 AND IFNULL(NEW.nieaktywny, 0) = 0;
  IF NOT ((NEW.administrator, NEW.user_type, NEW.GUID) <=> (OLD.administrator, OLD.user_type, OLD.GUID))
     OR OLD.user_type <> 0 AND NOT (NEW.rodzaj <=> OLD.rodzaj) THEN
    CALL _Refuse_Workstation('Zmienić to, kto jest użytkownikiem albo administratorem,');
  END IF;
  -- The administrator gives rights to a group by its symbol.
  IF OLD.user_type <> 0 AND OLD.rodzaj = 0 AND (NEW.idnuser <> OLD.idnuser OR NEW.deleted <> OLD.deleted) THEN
    CALL _Refuse_Workstation('Zmienić symbol grupy uprawnień albo ją usunąć');
  END IF;
  IF OLD.administrator <> 0 AND v_is_active AND NOT v_was_active THEN
    CALL _Refuse_Workstation('Przywrócić administratora');
  END IF;
  IF OLD.administrator <> 0 AND v_was_active AND NOT v_is_active THEN
    CALL _Keep_An_Administrator(OLD.GUID);
  END IF;
END //

CREATE OR REPLACE TRIGGER osoby_guard_delete BEFORE DELETE ON osoby FOR EACH ROW
  IF OLD.administrator <> 0 OR OLD.user_type <> 0 THEN
    CALL _Refuse_Workstation('Usunąć użytkownika albo grupę uprawnień');
  END IF //

-- Everybody belongs to everybody's group and to himself.
CREATE OR REPLACE PROCEDURE _Guard_Joining(p_group char(38), p_member char(38))
  IF _Is_Workstation() AND NOT (p_group <=> 'ALL' OR p_group <=> p_member) THEN
    CALL _Drop_Lookalikes();
    IF _Gives_Rights(p_group) THEN
      CALL _Refuse_Workstation('Zmienić skład grupy uprawnień');
    END IF;
    -- Who is a member of a person would have the rights that this person gets some day.
    IF NOT EXISTS (SELECT 1 FROM osoby WHERE GUID = p_group AND rodzaj = 0) THEN
      CALL _Raise('Członków mają tylko grupy.');
    END IF;
  END IF //

-- Groups also refuse things, so leaving one can give as much as joining. Who has no login has nothing to gain.
CREATE OR REPLACE PROCEDURE _Guard_Leaving(p_group char(38), p_member char(38))
  IF _Is_Workstation() THEN
    CALL _Drop_Lookalikes();
    IF _Gives_Rights(p_group) AND _Gives_Rights(p_member) THEN
      CALL _Refuse_Workstation('Zmienić skład grupy uprawnień');
    END IF;
  END IF //

CREATE OR REPLACE TRIGGER grupy_osob_guard_insert BEFORE INSERT ON grupy_osob FOR EACH ROW
  CALL _Guard_Joining(NEW.grupaGUID, NEW.osobaGUID) //

CREATE OR REPLACE TRIGGER grupy_osob_guard_update BEFORE UPDATE ON grupy_osob FOR EACH ROW
  IF NOT ((NEW.grupaGUID, NEW.osobaGUID) <=> (OLD.grupaGUID, OLD.osobaGUID)) THEN
    CALL _Guard_Leaving(OLD.grupaGUID, OLD.osobaGUID);
    CALL _Guard_Joining(NEW.grupaGUID, NEW.osobaGUID);
  END IF //

CREATE OR REPLACE TRIGGER grupy_osob_guard_delete BEFORE DELETE ON grupy_osob FOR EACH ROW
  CALL _Guard_Leaving(OLD.grupaGUID, OLD.osobaGUID) //

DELIMITER ;
