-- Lists show sizes. To measure a content, also for a generated column, the server would read all of it each time.

DELIMITER //

CREATE OR REPLACE TRIGGER dokumenty_before_insert BEFORE INSERT ON dokumenty FOR EACH ROW
  SET NEW.bajty = LENGTH(NEW.dokument) //

CREATE OR REPLACE TRIGGER dokumenty_before_update BEFORE UPDATE ON dokumenty FOR EACH ROW
  SET NEW.bajty = LENGTH(NEW.dokument) //

DELIMITER ;
