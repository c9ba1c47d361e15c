-- What is said about the records of any table.

DELIMITER //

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
