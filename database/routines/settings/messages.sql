-- How a routine refuses.

DELIMITER //

-- Stops the statement with a message for the user, who is led back to that field of the record.
CREATE OR REPLACE PROCEDURE _Raise_For(p_field varchar(64), p_message text)
BEGIN
  SET p_message = LEFT(p_message, 512); -- a longer one would be refused itself
  SIGNAL SQLSTATE '45000' SET MESSAGE_TEXT = p_message, COLUMN_NAME = p_field;
END //

CREATE OR REPLACE PROCEDURE _Raise(p_message text)
  CALL _Raise_For('', p_message) //

CREATE OR REPLACE PROCEDURE _Raise_Unknown_Action(p_routine varchar(64), p_action varchar(255))
BEGIN
  CALL _Raise(CONCAT('Procedura ', p_routine, ' nie zna czynności "', IFNULL(p_action, ''), '".'));
END //

-- First statement of an action that writes several rows: the caller's save scope makes them one change.
CREATE OR REPLACE PROCEDURE _Require_Transaction()
  IF NOT @@in_transaction THEN
    CALL _Raise('Błąd programu: ta zmiana musi być częścią zapisu.');
  END IF //

DELIMITER ;
