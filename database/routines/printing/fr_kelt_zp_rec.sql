-- The card of a recipe: its head, what goes in, what comes out, and the packaging among what goes in. The option says for how
-- many runs, and whether packaging is wanted: "2.5;1".

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_zp_rec(p_action varchar(100), p_recipe_guid varchar(38), p_scenario varchar(100),
                                           p_option varchar(255), p5 varchar(255))
  CASE
  WHEN p_action = 'REC_N' THEN
    SELECT nazwa, numer_wewn, Opis, Data_Receptury, ilosc_produktu_ng, czas_technologiczny,
           REPLACE(Zalecenia_techn, ';', '   ') AS Zalecenia_techn
    FROM rcng WHERE GUID = p_recipe_guid AND _Sees_Group(ugrpGUID);
  WHEN p_action IN ('REC_P', 'REC_P2', 'REC_P3') THEN
    SELECT IFNULL(T.symbol, P.towrsymb) AS symbol, T.Nazwa AS nazwa, P.Ilosc * IF(P.IloscIsConst = 1 OR p_option = '', 1, CAST(SUBSTRING_INDEX(p_option, ';', 1) AS decimal(18,6))) AS ilosc, J.Nazwa AS JednostkaStr, P.opis
    FROM rcpo P
      LEFT JOIN TowrNg T ON T.GUID = P.IdnTowr
      LEFT JOIN Jednostki J ON J.idn = P.jednostka
    WHERE P.idnNG = p_recipe_guid AND P.deleted = 0 AND P.IsTop = 0
      AND p_action = CASE WHEN P.przychod <> 0 THEN 'REC_P2' WHEN T.opakowanie_zwrotne THEN IF(p_option LIKE '%;0', '', 'REC_P3') ELSE 'REC_P' END
    ORDER BY P.priorytet, P.lp, P.idn;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_zp_rec', p_action);
  END CASE //

DELIMITER ;
