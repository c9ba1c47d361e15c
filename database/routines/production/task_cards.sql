-- Who worked on which task card and when: one event for each stretch of work, from the readers in the hall or by hand.

DELIMITER //

-- The codes that a worker may pick.
CREATE OR REPLACE PROCEDURE pr_k_zad_barcode(p_action varchar(100), p2 varchar(255), p3 varchar(255), p4 varchar(255))
BEGIN
  DECLARE v_codes varchar(64) DEFAULT CASE p_action WHEN 'EDITOR.rejestr.select.Pick_Code.Start' THEN 'K_ZAD_START'
                                                    WHEN 'EDITOR.rejestr.select.Pick_Code.End' THEN 'K_ZAD_KONIEC' END;
  IF v_codes IS NULL THEN
    CALL _Raise_Unknown_Action('pr_k_zad_barcode', p_action);
  END IF;
  SELECT `Value` AS value, DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = v_codes ORDER BY lp, `Value`;
END //

-- Duration follows start and end, and the work-execution card its code. What has no source was written by hand, and the
-- event's log tells by whom.
CREATE OR REPLACE TRIGGER pr_k_zad_time_events_before_insert BEFORE INSERT ON pr_k_zad_time_events FOR EACH ROW
BEGIN
  DECLARE v_position varchar(38);
  CALL _Task_Event_Times(NEW.StartTime, NEW.EndTime, 'EndTime', NEW.duration_sec);
  IF NEW.krngGUID = '' THEN
    CALL _KRz_Find(NEW.K_ZAD_code, NEW.krngGUID, v_position);
  END IF;
  SET NEW.idn = GREATEST(NEW.idn, 0), NEW.czas = _Time_From('SECOND', NEW.duration_sec),
      NEW.duration_hour = NEW.duration_sec / 3600, NEW.ModifiedManual = NEW.event_source = '',
      NEW.nrewidencyjny = IFNULL((SELECT NrEwidencyjny FROM Pracownicy WHERE GUID = NEW.osobaguid), '');
  IF NEW.ModifiedManual THEN
    SET NEW.EventLog = CONCAT(_Task_Event_Entry('dodanie', NEW.UserGUID),
                              _Task_Event_Text(NEW.StartTime, NEW.EndTime, NEW.K_ZAD_code, NEW.Pick_Code_Start,
                                               NEW.Pick_Code_End));
  END IF;
END //

CREATE OR REPLACE TRIGGER pr_k_zad_time_events_before_update BEFORE UPDATE ON pr_k_zad_time_events FOR EACH ROW
BEGIN
  DECLARE v_position varchar(38);
  DECLARE v_before, v_now text;
  CALL _Task_Event_Times(NEW.StartTime, NEW.EndTime, IF(NEW.EndTime <=> OLD.EndTime, 'StartTime', 'EndTime'),
                         NEW.duration_sec);
  IF NEW.K_ZAD_code <> OLD.K_ZAD_code THEN
    CALL _KRz_Find(NEW.K_ZAD_code, NEW.krngGUID, v_position);
  END IF;
  SET NEW.czas = _Time_From('SECOND', NEW.duration_sec), NEW.duration_hour = NEW.duration_sec / 3600;
  IF NEW.event_source = '' THEN
    SET v_before = _Task_Event_Text(OLD.StartTime, OLD.EndTime, OLD.K_ZAD_code, OLD.Pick_Code_Start, OLD.Pick_Code_End),
        v_now = _Task_Event_Text(NEW.StartTime, NEW.EndTime, NEW.K_ZAD_code, NEW.Pick_Code_Start, NEW.Pick_Code_End),
        NEW.ModifiedManual = 1,
        NEW.EventLog = CONCAT_WS('\n', NEW.EventLog, CONCAT(
          _Task_Event_Entry(IF(NEW.deleted > OLD.deleted, 'usunięcie', 'poprawka'), NEW.UserGUID), v_now,
          IF(v_now = v_before, '', CONCAT(' (było: ', v_before, ')'))));
  END IF;
END //

-- Whoever is refused is led back to the one that he has typed.
CREATE OR REPLACE PROCEDURE _Task_Event_Times(p_start datetime, p_end datetime, p_typed varchar(64), OUT p_seconds int)
BEGIN
  SET p_seconds = IFNULL(TIMESTAMPDIFF(SECOND, p_start, p_end), 0);
  IF p_seconds < 0 THEN
    CALL _Raise_For(p_typed, 'Koniec pracy nie może być przed jej początkiem.');
  END IF;
END //

CREATE OR REPLACE FUNCTION _Task_Event_Entry(p_what varchar(20), p_person varchar(38)) RETURNS text READS SQL DATA
  RETURN CONCAT(DATE_FORMAT(NOW(), '%Y-%m-%d %H:%i '),
                IFNULL((SELECT CONCAT_WS(' ', Nazwisko, Imiona) FROM osoby WHERE GUID = p_person), ''),
                ', ', p_what, ': ') //

CREATE OR REPLACE FUNCTION _Task_Event_Text(p_start datetime, p_end datetime, p_card varchar(64),
                                            p_code_start varchar(64), p_code_end varchar(64))
RETURNS text DETERMINISTIC
  RETURN CONCAT(IFNULL(DATE_FORMAT(p_start, '%Y-%m-%d %H:%i'), '?'), ' - ',
                IFNULL(DATE_FORMAT(p_end, '%Y-%m-%d %H:%i'), '?'), IF(p_card = '', '', CONCAT(', karta ', p_card)),
                IF(p_code_start = '' AND p_code_end = '', '', CONCAT(', ', p_code_start, ' - ', p_code_end))) //

DELIMITER ;
