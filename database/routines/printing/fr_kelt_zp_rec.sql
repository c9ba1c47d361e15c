-- The card of a recipe: its head, what comes out, what goes in with what half-products are made of, and the packaging
-- among that.
--
-- The option has four parts with ";" between: 1 hides what confidential half-products are made of, which are those of a
-- group of their own; for how many runs the quantities are; for how many those beside them are; 1 prints packaging.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_zp_rec(p_action varchar(100), p_recipe_guid varchar(38), p_scenario varchar(100),
                                           p_option varchar(255), p5 varchar(255))
BEGIN
  DECLARE v_option varchar(255) DEFAULT IF(p_option = '', '0;1;1;1', p_option);
  DECLARE v_runs decimal(18,6) DEFAULT CAST(SUBSTRING_INDEX(SUBSTRING_INDEX(v_option, ';', 2), ';',
                                                            -1) AS decimal(18,6));
  DECLARE v_others decimal(18,6) DEFAULT CAST(SUBSTRING_INDEX(SUBSTRING_INDEX(v_option, ';', 3), ';',
                                                              -1) AS decimal(18,6));
  CASE
  WHEN p_action = 'REC_N' THEN
    SELECT nazwa, numer_wewn, Opis, Data_Receptury, ilosc_produktu_ng, czas_technologiczny,
           REPLACE(Zalecenia_techn, ';', '   ') AS Zalecenia_techn,
           IF(v_runs = 1, 'Ilość', CONCAT('Ilość x ', _Quantity_Text(v_runs))) AS ilosc_naglowek,
           IF(v_others = v_runs, '', CONCAT('Ilość x ', _Quantity_Text(v_others))) AS ilosc2_naglowek
    FROM rcng WHERE GUID = p_recipe_guid AND _Sees_Group(ugrpGUID);
  WHEN p_action IN ('REC_P', 'REC_P2', 'REC_P3') THEN
    CALL _Recipe_Print_Items(p_action, p_recipe_guid, LEFT(v_option, 1) = '1', v_runs, v_others, v_option LIKE '%;1');
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_zp_rec', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Recipe_Print_Items(p_part varchar(10), p_recipe varchar(38), p_discreet boolean,
                                                p_runs decimal(18,6),
                                                p_others decimal(18,6), p_packaging boolean)
BEGIN
  CALL _Recipe_Explode(p_recipe, p_runs * _Recipe_Yield(p_recipe));
  SELECT CONCAT(REPEAT('· ', t.Level), IFNULL(G.symbol, P.towrsymb)) AS symbol, G.Nazwa AS nazwa,
         ROUND(t.ilosc, 6) AS ilosc,
         IF(p_others = p_runs, NULL, ROUND(IF(t.fixed, t.ilosc, t.ilosc * p_others / p_runs), 6)) AS ilosc2,
         J.Nazwa AS JednostkaStr,
         IFNULL(NULLIF(P.opislong, ''), P.opis) AS opis
  FROM t_rc_tree t JOIN rcpo P ON P.idn = t.idn LEFT JOIN TowrNg G ON G.GUID = t.IdnTowr
    LEFT JOIN Jednostki J ON J.idn = P.jednostka
  WHERE p_part = CASE WHEN t.przychod <> 0 THEN 'REC_P2' WHEN G.opakowanie_zwrotne THEN IF(p_packaging, 'REC_P3', '')
                      ELSE 'REC_P' END
    AND NOT EXISTS (SELECT 1 FROM t_rc_tree h JOIN rcng N ON N.GUID = h.idnng_merge
                    WHERE p_discreet AND N.ugrpGUID <> 'ALL'
                      AND CONCAT(t.above, '/') LIKE CONCAT(h.above, '/', h.idn, '/%'))
  ORDER BY t.TreeLP;
  DROP TEMPORARY TABLE t_rc_tree;
END //

DELIMITER ;
