-- Cards and labels of fixed assets, and the register of a herd.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_ST(p_action varchar(100), p_guid varchar(38), p3 varchar(255), p4 varchar(255),
                                       p5 varchar(255), p6 varchar(255), p7 varchar(255), p8 varchar(255))
  CASE
  WHEN p_action IN ('KARTA1_NAGLOWEK', 'ST_NALEPKI') THEN
    SELECT * FROM v_fixed_assets WHERE GUID = p_guid AND _Sees_Group(ugrpGUID);
  WHEN p_action = 'ST_NALEPKI_SERYJNIE' THEN
    SELECT * FROM v_fixed_assets WHERE st_datalikwidacji IS NULL AND _Sees_Group(ugrpGUID) ORDER BY symbol;
  WHEN p_action = 'KARTA1_DANE' THEN
    SELECT N.datawystaw, N.nrdokfin, P.towrnazwa AS opis, P.wartnet
    FROM oppo P JOIN opng N ON N.GUID = P.idnoper
    WHERE p_guid <> '' AND p_guid IN (P.idntowr, P.st_IdnTowr)
    ORDER BY N.datawystaw, P.idn;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_ST', p_action);
  END CASE //

CREATE OR REPLACE PROCEDURE fr_pr_ST(p_action varchar(100), p_guid varchar(38), p3 varchar(255), p4 varchar(255),
                                     p5 varchar(255))
  CASE p_action
  WHEN 'MetkaST' THEN
    CALL fr_kelt_ST('ST_NALEPKI', p_guid, '', '', '', '', '', '');
  WHEN 'MetkiST' THEN
    SELECT A.* FROM tmp_prn chosen JOIN v_fixed_assets A ON A.GUID = chosen.GUID
    WHERE _Sees_Group(A.ugrpGUID)
    ORDER BY chosen.lp;
  ELSE
    CALL _Raise_Unknown_Action('fr_pr_ST', p_action);
  END CASE //

-- A herd is a card of goods, and its animals are the numbered pieces of that card.
CREATE OR REPLACE PROCEDURE hodowla_print(p_action varchar(100), p_guid varchar(38), p3 varchar(255), p4 varchar(255))
  CASE p_action
  WHEN 'KsiegaRejestracjiBydla' THEN
    SELECT T.Nazwa AS stado, I.nr_seryjny, I.opis, DATE(I.datawystaw) AS datawystaw, I.miejsce, I.uwagi
    FROM TowrNg T JOIN towrng_instancje I ON I.idntowr = T.GUID
    WHERE T.GUID = p_guid AND _Sees_Group(T.ugrpGUID)
    ORDER BY I.idn;
  ELSE
    CALL _Raise_Unknown_Action('hodowla_print', p_action);
  END CASE //

DELIMITER ;
