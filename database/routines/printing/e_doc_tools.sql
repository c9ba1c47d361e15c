-- Confirmations that an office has received a declaration.

DELIMITER //

CREATE OR REPLACE PROCEDURE e_doc_tools(p_action varchar(100), p_key varchar(38), p3 varchar(255), p4 varchar(255),
                                        p5 varchar(255), p6 varchar(255), p7 varchar(255), p8 varchar(255),
                                        p9 varchar(255))
BEGIN
  IF p_action NOT IN ('print.upo.select', 'print.upo.select.from.poz') THEN
    CALL _Raise_Unknown_Action('e_doc_tools', p_action);
  END IF;
  SELECT d.GUID, d.typ, d.rok, d.miesiac, d.status, d.data_wyslania, d.nr_ref, d.upo,
         _ConcatSTR(o.Imiona, o.Nazwisko, ' ') AS osoba
  FROM e_dekl d LEFT JOIN osoby o ON o.GUID = d.osobaGUID
  WHERE IF(p_action = 'print.upo.select', d.upo_do_druku = 1, d.GUID = p_key) AND d.upo <> ''
  ORDER BY d.data_wyslania, d.GUID;
END //

DELIMITER ;
