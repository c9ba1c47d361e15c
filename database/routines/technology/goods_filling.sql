-- Goods cards for the details of a sub-order, one for each assortment and grade.

DELIMITER //

-- A detail keeps the card that it has. One without gets that of its group, or the only card that fits; the tag is 1
-- then, else the number of cards that fit. Details without an assortment have no tag.
CREATE OR REPLACE PROCEDURE pr_TOB_FillTowrNg(p_case_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE temp_pr_tob (PRIMARY KEY (GUID), KEY (Asortyment), tag int, matching int,
                                                 only_match char(38) NOT NULL DEFAULT '') AS
    SELECT t.*, t.GUIDTowrNg AS stored_card, IFNULL(s.Symbol, '') AS symbol_serii
    FROM v_pr_tob t LEFT JOIN pr_tob s ON s.GUID = t.GUID_serii WHERE t.Case_GUID = p_case_guid;
  UPDATE temp_pr_tob t
    JOIN (SELECT g.Asortyment, g.ParamA, COUNT(c.GUID) AS matching,
                 IF(COUNT(c.GUID) = 1, MIN(c.GUID), '') AS only_match,
                 g.card
          FROM (SELECT Asortyment, ParamA, MAX(GUIDTowrNg) AS card FROM pr_tob
                WHERE Case_GUID = p_case_guid AND Def_Obj = 3 AND Asortyment <> '' GROUP BY Asortyment, ParamA) g
            LEFT JOIN TowrNg c ON c.AsortymentGUID = g.Asortyment AND c.ParamA = g.ParamA AND c.deleted = 0
          GROUP BY g.Asortyment, g.ParamA, g.card) g USING (Asortyment, ParamA)
    SET t.matching = g.matching, t.only_match = g.only_match, t.tag = IF(g.card = '', g.matching, 1),
        t.GUIDTowrNg = COALESCE(NULLIF(t.stored_card, ''), NULLIF(g.card, ''), g.only_match)
    WHERE t.Def_Obj = 3;
END //

-- Writes the cards of temp_pr_tob to the details, unless one has got another material meanwhile.
CREATE OR REPLACE PROCEDURE pr_TOB_FillTowrNg_Apply(p_case_guid varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(p_case_guid);
  UPDATE temp_pr_tob n JOIN pr_tob t USING (GUID, Asortyment, ParamA) LEFT JOIN TowrNg c ON c.GUID = n.GUIDTowrNg
    SET t.GUIDTowrNg = n.GUIDTowrNg, t.SymbolTowrNg = IFNULL(c.symbol, '')
    WHERE n.Case_GUID = p_case_guid AND n.GUIDTowrNg <> n.stored_card;
  CALL _TOB_Sum_Series(p_case_guid);
END //

-- One detail, or all, gets the card that is proposed for it, and the card's symbol. Where there is none, the symbol is the
-- one that such goods have in other programs.
CREATE OR REPLACE PROCEDURE pr_TOB_Set_Goods_Symbols(p_case_guid varchar(38), p_guid varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(p_case_guid);
  CALL pr_TOB_FillTowrNg(p_case_guid);
  UPDATE temp_pr_tob n JOIN pr_tob t USING (GUID) JOIN erp_asort_types a ON a.GUID = t.Asortyment
      LEFT JOIN TowrNg c ON c.GUID = n.GUIDTowrNg
    SET t.GUIDTowrNg = n.GUIDTowrNg,
        t.SymbolTowrNg = IFNULL(c.symbol, CONCAT(a.Towr_Symb, t.ParamA, t.Atest_ID, IF(t.wyroznik = '', '0', t.wyroznik)))
    WHERE t.Def_Obj = 3 AND p_guid IN ('', t.GUID);
  CALL _TOB_Sum_Series(p_case_guid);
END //

DELIMITER ;
