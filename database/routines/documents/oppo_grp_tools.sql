-- Groups of positions of a document: see position_groups.sql.

DELIMITER //

CREATE OR REPLACE PROCEDURE _Buffer_Groups(p_document varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE t_groups (PRIMARY KEY (GUID))
    SELECT P.GUID, P.grp_GUID, P.idnoper, ROW_NUMBER() OVER (ORDER BY P.LP, P.idn = 0, P.idn) AS place, P.towrsymb,
           P.towrnazwa, P.ilosc, P.jednostka,
           P.idnvat, P.CenaNetWalzRab, P.wartnet, P.wartbrt, P.WartnetWal, P.wartbrtWal, P.grp_TowrSymb,
           P.grp_TowrNazwa, P.grp_Ilosc, P.grp_Jednostka,
           N.nrdokmag, P.datawplywu AS data_wz
    FROM oppo_e P JOIN opng_e N ON N.GUID = P.idnoper WHERE P.idnoper = p_document //

-- The groups of an invoice's own positions and of those of its notes.
CREATE OR REPLACE PROCEDURE _Invoice_Groups(p_document varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE t_groups (PRIMARY KEY (GUID))
    SELECT P.GUID, P.grp_GUID, P.idnoper, ROW_NUMBER() OVER (ORDER BY N.datawplywu, N.idn, P.LP, P.idn) AS place,
           P.towrsymb, P.towrnazwa, P.ilosc, P.jednostka,
           P.idnvat, P.CenaNetWalzRab, P.wartnet, P.wartbrt, P.WartnetWal, P.wartbrtWal, P.grp_TowrSymb,
           P.grp_TowrNazwa, P.grp_Ilosc, P.grp_Jednostka,
           N.nrdokmag, P.datawplywu AS data_wz
    FROM oppo P FORCE INDEX (idnoperfin) JOIN opng N ON N.GUID = P.idnoper WHERE P.idnoperfin = p_document //

CREATE OR REPLACE PROCEDURE oppo_grp_tools(p_action varchar(100), p_doc_guid varchar(38), p_guid varchar(38),
                                           p4 varchar(255),
                                           p5 varchar(255))
BEGIN
  DECLARE v_of_notes boolean DEFAULT IFNULL((SELECT FVRUdoWZ <> 0 FROM opng WHERE GUID = p_doc_guid), FALSE);
  IF p_action NOT IN ('NEW.select.view', 'NEW.select.view.detail', 'NEW.WIZ.Init') THEN
    IF NOT v_of_notes AND p_action <> 'NEW.WIZ.Cancel' THEN
      CALL _ng_e_rec_do('Need.Update', p_doc_guid, '', '');
    END IF;
  ELSEIF v_of_notes THEN
    CALL _Invoice_Groups(p_doc_guid);
  ELSE
    CALL _Buffer_Groups(p_doc_guid);
  END IF;
  CALL _Groups_Do(p_action, IF(v_of_notes, 'oppo', 'oppo_e'), p_doc_guid, p_guid);
END //

DELIMITER ;
