-- What is found out about a contractor when somebody turns to him.

DELIMITER //

CREATE OR REPLACE PROCEDURE kelt_kontrahInfos(p_action varchar(100), p_kontr_guid varchar(38), p3 varchar(255),
                                              p4 varchar(255))
BEGIN
  CASE p_action
  WHEN 'PokazCzyMatPropagandowe' THEN
    -- No rule says yet who is handed promotional material.
    SELECT 0 AS wydaj, '' AS komunikat;
  WHEN 'UaktualnijOstatniKontakt' THEN
    -- A later day that somebody has entered stays.
    UPDATE kontrah K
      JOIN (SELECT MAX(dzien) AS dzien FROM (
              SELECT DATE(MAX(IFNULL(TimeContact, SendTime))) AS dzien FROM crm_contact_log
              WHERE KontrGUID = p_kontr_guid
              UNION ALL SELECT MAX(datawystaw) FROM opng WHERE KontrGUID = p_kontr_guid AND deleted = 0) days) latest
      SET K.ostkontakt = latest.dzien
      WHERE K.GUID = p_kontr_guid AND latest.dzien > IFNULL(K.ostkontakt, DATE '1900-01-01');
  ELSE
    CALL _Raise_Unknown_Action('kelt_kontrahInfos', p_action);
  END CASE;
END //

DELIMITER ;
