-- Resources of work: persons, places and goods that are marked as such stand in erp_resources under their own key.
--
-- A resource is called like its record until somebody gives it a name of its own. Labour and energy are goods cards:
-- whoever marks one says whether it is a rate (W) or a medium (MD).

DELIMITER //

CREATE OR REPLACE PROCEDURE _Resource_Keep(p_guid varchar(38), p_is_resource boolean, p_type varchar(32),
                                           p_table varchar(64), p_name varchar(255), p_name_before varchar(255))
BEGIN
  IF p_is_resource THEN
    INSERT INTO erp_resources (GUID, Res_Type, ShortName, TableName) VALUES (p_guid, p_type, LEFT(p_name, 64), p_table)
      ON DUPLICATE KEY UPDATE Res_Type = IF(p_type = 'MD' AND Res_Type = 'W', Res_Type, p_type), Deleted = 0,
        ShortName = IF(p_name_before IS NULL OR ShortName = LEFT(p_name_before, 64), LEFT(p_name, 64), ShortName);
  ELSE
    UPDATE erp_resources SET Deleted = 1 WHERE GUID = p_guid;
  END IF;
END //

CREATE OR REPLACE TRIGGER osoby_after_insert AFTER INSERT ON osoby FOR EACH ROW
  IF NEW.isRes = 1 THEN
    CALL _Resource_Keep(NEW.GUID, NEW.deleted = 0, 'HR', 'osoby', CONCAT(NEW.Nazwisko, ' ', NEW.Imie1), NULL);
  END IF //

CREATE OR REPLACE TRIGGER osoby_after_update AFTER UPDATE ON osoby FOR EACH ROW
  IF NEW.isRes = 1 OR OLD.isRes = 1 THEN
    CALL _Resource_Keep(NEW.GUID, NEW.isRes = 1 AND NEW.deleted = 0, 'HR', 'osoby',
                        CONCAT(NEW.Nazwisko, ' ', NEW.Imie1),
                        IF(OLD.isRes, CONCAT(OLD.Nazwisko, ' ', OLD.Imie1), NULL));
  END IF //

CREATE OR REPLACE TRIGGER erp_area_nodes_after_insert AFTER INSERT ON erp_area_nodes FOR EACH ROW
  IF NEW.isRes = 1 THEN
    CALL _Resource_Keep(NEW.GUID, NEW.deleted = 0, 'PL', 'erp_area_nodes', CONCAT_WS(' ', NEW.Symbol, NEW.Nazwa), NULL);
  END IF //

-- Its brigades go with a place to another department.
CREATE OR REPLACE TRIGGER erp_area_nodes_after_update AFTER UPDATE ON erp_area_nodes FOR EACH ROW
BEGIN
  IF NEW.isRes = 1 OR OLD.isRes = 1 THEN
    CALL _Resource_Keep(NEW.GUID, NEW.isRes = 1 AND NEW.deleted = 0, 'PL', 'erp_area_nodes',
                        CONCAT_WS(' ', NEW.Symbol, NEW.Nazwa),
                        IF(OLD.isRes, CONCAT_WS(' ', OLD.Symbol, OLD.Nazwa), NULL));
  END IF;
  IF NEW.Dzial <> OLD.Dzial THEN
    UPDATE erp_workgroups SET GUID_division = (SELECT divGUID FROM v_pr_centre WHERE GUID = NEW.GUID)
      WHERE areaGUID = NEW.GUID;
  END IF;
END //

-- Labour and energy are goods cards too.
CREATE OR REPLACE TRIGGER TowrNg_after_insert AFTER INSERT ON TowrNg FOR EACH ROW
  IF NEW.isRes = 1 THEN
    CALL _Resource_Keep(NEW.GUID, NEW.deleted = 0, IF(NEW.usluga IN (6, 7), 'MD', 'M'), 'TowrNg', NEW.Nazwa, NULL);
  END IF //

CREATE OR REPLACE TRIGGER TowrNg_after_update AFTER UPDATE ON TowrNg FOR EACH ROW
  IF NEW.isRes = 1 OR OLD.isRes = 1 THEN
    CALL _Resource_Keep(NEW.GUID, NEW.isRes = 1 AND NEW.deleted = 0, IF(NEW.usluga IN (6, 7), 'MD', 'M'), 'TowrNg',
                        NEW.Nazwa, IF(OLD.isRes, OLD.Nazwa, NULL));
  END IF //

-- Definitions of operations and resources cost what their rate does, until somebody gives them an amount of their own.
CREATE OR REPLACE TRIGGER hr_unitprice_rate_after_update AFTER UPDATE ON hr_unitprice_rate FOR EACH ROW
BEGIN
  UPDATE rcpo SET cena_kalulacyjna = ROUND(NEW.kwota, 4)
    WHERE IsTop = 1 AND UnitPrice_Rate = NEW.kod AND cena_kalulacyjna = ROUND(OLD.kwota, 4);
  UPDATE erp_resources SET UnitPrice = ROUND(NEW.kwota, 4)
    WHERE UnitPrice_Rate = NEW.kod AND UnitPrice = ROUND(OLD.kwota, 4);
  UPDATE erp_resources SET AddCost = NEW.KwotaDodana WHERE UnitPrice_Rate = NEW.kod AND AddCost = OLD.KwotaDodana;
END //

DELIMITER ;
