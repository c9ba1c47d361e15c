-- Whether a save went through when its workstation never got the answer.

DELIMITER //

-- MARK is the last statement of every save; FIND, on the next connection, answers a row when that save was committed.
-- A connection holds a lock named like its link, by which the next one finds it.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _Save_Marks(p_action varchar(100), p_link varchar(38), p_save bigint)
BEGIN
  CASE p_action
  WHEN 'MARK' THEN
    IF IS_FREE_LOCK(p_link) THEN
      DO GET_LOCK(p_link, 0);
    END IF;
    INSERT INTO _db_saves (link, last_save) VALUES (p_link, p_save) ON DUPLICATE KEY UPDATE last_save = p_save;
  WHEN 'FIND' THEN
    -- A locking read waits until that transaction has ended.
    SELECT last_save FROM _db_saves WHERE link = p_link AND last_save = p_save FOR UPDATE;
  WHEN 'FORGET' THEN
    -- By key, so as not to wait for the marks of saves that are going on.
    FOR stale IN (SELECT link FROM _db_saves WHERE alocaltime < NOW() - INTERVAL 30 DAY) DO
      DELETE FROM _db_saves WHERE link = stale.link;
    END FOR;
  ELSE
    CALL _Raise_Unknown_Action('_Save_Marks', p_action);
  END CASE;
END //

DELIMITER ;
