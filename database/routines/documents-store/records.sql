-- What is said about the records of any table.

DELIMITER //

-- What people call the record that a document belongs to.
CREATE OR REPLACE FUNCTION _Record_Caption(p_table varchar(64), p_key varchar(64)) RETURNS varchar(255) READS SQL DATA
  RETURN LEFT(IFNULL(CASE p_table
    WHEN 'kontrah' THEN (SELECT CONCAT('Kontrahent ', Symbol) FROM kontrah WHERE GUID = p_key)
    WHEN 'TowrNg' THEN (SELECT CONCAT('Towar ', Symbol) FROM TowrNg WHERE GUID = p_key)
    WHEN 'osoby' THEN (SELECT CONCAT_WS(' ', 'Osoba', Nazwisko, Imie1) FROM osoby WHERE GUID = p_key)
    WHEN 'opng' THEN (SELECT CONCAT_WS(' ', 'Dokument', NULLIF(IF(grupaoper = 2, nrdokmag, nrdokfin), '')) FROM opng
                      WHERE GUID = p_key)
    WHEN 'zmng' THEN (SELECT CONCAT('Zamówienie ', nrzamw) FROM zmng WHERE GUID = p_key)
    WHEN 'pr_tob' THEN (SELECT CONCAT_WS(' ', 'Dokumentacja', Symbol, Nazwa) FROM pr_tob WHERE GUID = p_key)
    WHEN 'crm_commisions' THEN (SELECT Temat FROM crm_commisions WHERE GUID = p_key)
  END, p_table), 255) //

CREATE OR REPLACE PROCEDURE erp_descr_tools(p_action varchar(100), p_guid varchar(38), p3 int, p4 int, p5 varchar(5),
                                            p6 varchar(255), p_kind varchar(10), p8 varchar(255))
BEGIN
  CASE p_action
  WHEN 'DESCR_SELECT_DESCR' THEN
    SELECT idn, lang_id, opis FROM erp_descr WHERE objGUID IN (p_guid, '') AND rodzaj = p_kind
      ORDER BY objGUID = '', idn;
  ELSE
    CALL _Raise_Unknown_Action('erp_descr_tools', p_action);
  END CASE;
END //
