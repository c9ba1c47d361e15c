-- What a letter with a trade document or an order says.

DELIMITER //

CREATE OR REPLACE FUNCTION _Mail_Subject_Of(p_guid varchar(38)) RETURNS text READS SQL DATA
  RETURN CONCAT_WS(' ',
    TRIM(IFNULL((SELECT ValueA FROM IReg WHERE IdKey = 'Domyslny_temat_maila' LIMIT 1), 'Wysłanie dokumentu')),
    (SELECT NULLIF(IF(grupaoper = 2, nrdokmag, nrdokfin), '') FROM opng WHERE GUID = p_guid),
    (SELECT nrzamw FROM zmng WHERE GUID = p_guid)) //

CREATE OR REPLACE PROCEDURE kelt_document_by_mail_tool(p_action varchar(100), p_guid varchar(38), p_kind varchar(255),
                                                       p4 varchar(255), p5 varchar(255), p6 varchar(255),
                                                       p7 varchar(255))
BEGIN
  CASE p_action
  WHEN 'INFO' THEN
    -- Electronic invoices go out in series, unread.
    SELECT _Mail_Subject_Of(p_guid) AS m_temat, p_kind NOT LIKE '%eFV%' AS m_edit,
           CONCAT('[Szanowni_Panstwo],\n\nw załączeniu przesyłamy dokument',
                  IFNULL((SELECT CONCAT_WS(' ', '', NULLIF(IF(grupaoper = 2, nrdokmag, nrdokfin), ''),
                                           DATE_FORMAT(datawystaw, 'z dnia %d.%m.%Y'))
                          FROM opng WHERE GUID = p_guid
                          UNION ALL
                          SELECT CONCAT(' ', nrzamw, ' z dnia ', DATE_FORMAT(datawystaw, '%d.%m.%Y'))
                          FROM zmng WHERE GUID = p_guid LIMIT 1), ''), '.\n') AS m_body;
  ELSE
    CALL _Raise_Unknown_Action('kelt_document_by_mail_tool', p_action);
  END CASE;
END //
