-- Whether a save went through when its workstation never got the answer.

DELIMITER //

-- MARK is the last statement of every save; FIND, on the next connection, answers a row when that save was committed.
CREATE OR REPLACE PROCEDURE _Save_Marks(p_action varchar(100), p_link varchar(38), p_save bigint)
BEGIN
  DECLARE v_lock varchar(64) DEFAULT CONCAT('_db_saves.', p_link);
  DECLARE v_holder bigint DEFAULT IS_USED_LOCK(v_lock);
  CASE p_action
  WHEN 'MARK' THEN
    IF v_holder IS NULL THEN
      DO GET_LOCK(v_lock, 0);
    END IF;
    INSERT INTO _db_saves (link, last_save) VALUES (p_link, p_save) ON DUPLICATE KEY UPDATE last_save = p_save;
  WHEN 'FIND' THEN
    -- The server may not have noticed that the former connection is dead, and would keep its rows locked.
    IF v_holder <> CONNECTION_ID() THEN
      BEGIN
        DECLARE CONTINUE HANDLER FOR 1094, 1095 BEGIN END;  -- gone by now, or not ours to end
        KILL v_holder;
      END;
    END IF;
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
