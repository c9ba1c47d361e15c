-- Events that the server makes.

DELIMITER //

CREATE OR REPLACE PROCEDURE crm_INSERT(p_action varchar(100), p_event_guid varchar(38), p_setting varchar(255),
    p_rodzaj int, p_podrodzaj int, p6 varchar(255), p7 varchar(255), p8 int, p9 varchar(255), p10 varchar(255),
    p11 varchar(255), p12 varchar(255), p13 varchar(255), p14 varchar(255), p15 varchar(255), p_status int,
    p_priority int, p18 varchar(255), p19 varchar(255))
BEGIN
  DECLARE v_template varchar(38);
  IF p_action <> 'z.szablonu' THEN
    CALL _Raise_Unknown_Action('crm_INSERT', p_action);
  END IF;
  CALL _Require_Transaction();
  SELECT MAX(ValueA) INTO v_template FROM IReg WHERE idkey = p_setting AND Rok = 0;
  IF v_template <> '' THEN
    CALL _Events_From_Template(p_event_guid, v_template, p_rodzaj, p_podrodzaj, p_status, p_priority);
  END IF;
END //

-- Copies the template's children of that kind under the event, but for topics that it has already. They begin now. The
-- user is their creator; of the persons that a template only names by their role, he and its owner are known here.
CREATE OR REPLACE PROCEDURE _Events_From_Template(p_event varchar(38), p_template varchar(38), p_kind int,
                                                  p_subkind int, p_status int, p_priority int)
BEGIN
  DECLARE v_copy char(38);
  IF @session.CurrOsobaGUID IS NULL THEN
    CALL _Raise('Nikt nie jest zalogowany.');
  END IF;
  CALL crm_LockTree();
  FOR model IN (SELECT m.GUID, m.Temat, m.Opis, m.Duration, t.template_osoba
                FROM crm_commisions m JOIN crm_commisions t ON t.GUID = m.ParentGUID
                WHERE t.GUID = p_template AND m.Rodzaj = p_kind AND m.deleted = 0
                  AND m.Temat NOT IN (SELECT Temat FROM v_crm_live WHERE ParentGUID = p_event)
                ORDER BY m.idn) DO
    SET v_copy = _New_GUID();
    INSERT INTO crm_commisions (GUID, Rodzaj, PodRodzaj, `Status`, Priorytet, Temat, Opis, Data, StartTime, Duration,
                                EndTime, Work_StartTime, Work_EndTime)
      VALUES (v_copy, p_kind, p_subkind, p_status, p_priority, model.Temat, model.Opis, NOW(), NOW(), model.Duration,
              NOW() + INTERVAL ROUND(model.Duration * 60) MINUTE, NOW(), NOW());
    DO crm_Insert_crm_usr_links(v_copy, @session.CurrOsobaGUID, 0, 0);
    FOR link IN (SELECT o.GUID, l.poziom, l.typ
                 FROM crm_usr_links l
                   JOIN osoby o ON o.GUID = CASE l.osoba WHEN '[ZALOGOWANY]' THEN @session.CurrOsobaGUID
                                                         WHEN '[WŁAŚCICIEL SZABL.]' THEN model.template_osoba
                                                         ELSE l.osoba END
                 WHERE l.commisionGUID = model.GUID AND l.poziom > 0) DO
      DO crm_Insert_crm_usr_links(v_copy, link.GUID, link.poziom, link.typ);
    END FOR;
    CALL _Events_Move(v_copy, p_event);
  END FOR;
END //

DELIMITER ;
