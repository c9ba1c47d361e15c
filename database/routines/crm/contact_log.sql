-- What was mailed about an event: a header for each mailing, which is its own GUID_ng, and a row for each message.

DELIMITER //

CREATE OR REPLACE FUNCTION crm_contact_log_ng_insert(p_source_guid varchar(38), p_event_guid varchar(38),
                                                     p_subject text,
                                                     p_number int) RETURNS varchar(38) MODIFIES SQL DATA
BEGIN
  DECLARE v_header char(38) DEFAULT _New_GUID();
  INSERT INTO crm_contact_log (GUID, GUID_ng, commisionGUID, sourceGUID, ProcesID, Name, SendTime)
    VALUES (v_header, v_header, p_event_guid, p_source_guid, p_number, LEFT(p_subject, 255), NOW());
  RETURN v_header;
END //

CREATE OR REPLACE PROCEDURE crm_contact_log_po_insert_mail(p_header_guid varchar(38), p_person_guid varchar(38),
                                                           p_text longtext, p_error int, p_address varchar(255))
  INSERT INTO crm_contact_log (GUID, GUID_ng, SendTime, TimeContact, OsobaGUID, KontrGUID, Adress, Sent, ErrorMsg)
    VALUES (_New_GUID(), p_header_guid, NOW(), NOW(), p_person_guid,
            IFNULL((SELECT kontrGUID FROM osoby WHERE GUID = p_person_guid), ''), p_address, p_error = 0, p_text) //

CREATE OR REPLACE PROCEDURE crm_contact_log_ShowPrepare(p_event_guid varchar(38), p2 varchar(255), p3 varchar(255),
                                                        p4 varchar(255), p5 int, p6 boolean)
  SELECT ROW_NUMBER() OVER (ORDER BY h.idn DESC, m.idn) AS LP, h.Name, h.ProcesID, m.GUID, m.GUID_ng,
         CONCAT(DATE_FORMAT(h.SendTime, '%Y-%m-%d %H:%i'), ' ', h.Name) AS GroupBy, m.SendTime, m.OsobaGUID,
         TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona)) AS Nazwisko_Imie, m.TypeContact,
         IF(m.TypeContact = 0, 'e-mail', 'telefon') AS TypeContactStr, m.Adress, m.TypeContact <> 0 AS DirectContact,
         m.TimeContact, m.TimeDuration, m.KontrGUID, k.Symbol AS KontrSymbol, k.nazwa AS KontrNazwa, m.Sent, m.ErrorMsg
  FROM crm_contact_log h
    JOIN crm_contact_log m ON m.GUID_ng = h.GUID AND m.GUID <> h.GUID
    LEFT JOIN osoby o ON o.GUID = m.OsobaGUID
    LEFT JOIN kontrah k ON k.GUID = m.KontrGUID
  WHERE h.commisionGUID = p_event_guid AND p_event_guid <> ''
  ORDER BY LP //

DELIMITER ;
