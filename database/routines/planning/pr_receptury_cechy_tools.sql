-- Features of goods, for the goods whose keys the caller has put into his table t_FDBC_TowrNg.

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_receptury_cechy_tools(p_action varchar(100), p_guid varchar(38), p_flag varchar(5),
                                                     p4 varchar(255), p5 varchar(255), p6 varchar(255))
  CASE p_action
  WHEN 'select.for.t_FDBC_TowrNg' THEN
    SELECT d.nazwa AS def_Nazwa, t.Nazwa AS nazwa, c.opis, l.`Value` AS wartosc, j.Nazwa AS JednostkaStr
    FROM t_FDBC_TowrNg chosen
      JOIN TowrNg t ON t.GUID = chosen.GUID
      JOIN erp_cechy_links l ON l.objGUID = t.GUID
      JOIN erp_cechy c ON c.idn = l.Cecha_IDN
      JOIN erp_cechy_def d ON d.idn = c.IdnCechyDef
      LEFT JOIN Jednostki j ON j.idn = t.jednostka
    WHERE _Sees_Group(l.UGrpGUID)
    ORDER BY t.Nazwa, d.priorytet, c.priorytet, c.opis;
  ELSE
    CALL _Raise_Unknown_Action('pr_receptury_cechy_tools', p_action);
  END CASE //

DELIMITER ;
