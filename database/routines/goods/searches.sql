-- Goods by a code or by words.

DELIMITER //

-- A contractor's code in an offer counts for least.
CREATE OR REPLACE PROCEDURE kelt_barcode_search(p1 varchar(255), p_barcode varchar(100), p3 varchar(255))
  SELECT t.GUID
  FROM (SELECT idntowr AS GUID, place FROM v_goods_codes WHERE code = p_barcode
        UNION ALL SELECT idntowr, 4 FROM towrng_instancje WHERE kod_kreskowy = p_barcode
        UNION ALL SELECT idntowr, 5 FROM oferty WHERE symbol_edi = p_barcode) found
    JOIN TowrNg t ON t.GUID = found.GUID
  WHERE p_barcode <> '' AND t.deleted = 0 AND (SELECT _Sees_Group(t.ugrpGUID))
  GROUP BY t.GUID, t.promocja_status
  ORDER BY t.promocja_status = 2, MIN(found.place) //

CREATE OR REPLACE PROCEDURE erp_search_similar_(p_action varchar(100), p_text varchar(255), p3 varchar(255),
                                                p4 varchar(255), p5 varchar(255), p6 varchar(255))
  CASE p_action
  WHEN 'SEARCH_TOWAR_LIKE.MULTI' THEN CALL _Search_Goods(TRIM(p_text));
  ELSE CALL _Raise_Unknown_Action('erp_search_similar_', p_action);
  END CASE //

-- Every word must occur in the symbol, name or barcode. The first and the last spare most rows the slow function.
CREATE OR REPLACE PROCEDURE _Search_Goods(p_text varchar(255))
BEGIN
  DECLARE v_first varchar(255) DEFAULT SUBSTRING_INDEX(p_text, ' ', 1);
  DECLARE v_last varchar(255) DEFAULT SUBSTRING_INDEX(p_text, ' ', -1);
  DECLARE v_more boolean DEFAULT p_text LIKE '% % %';
  SELECT GUID, symbol AS Result_Key, Nazwa AS Result_Text
  FROM (SELECT *, CONCAT_WS(' ', symbol, Nazwa, Kod_kreskowy) AS words FROM TowrNg) t
  WHERE deleted = 0 AND promocja_status <> 2 AND LOCATE(v_first, words) > 0 AND LOCATE(v_last, words) > 0
    AND (NOT v_more OR _Has_Words(words, p_text)) AND (SELECT _Sees_Group(t.ugrpGUID))
  ORDER BY p_text IN (symbol, Kod_kreskowy) DESC, LOCATE(v_first, symbol) = 1 DESC, LOCATE(v_first, Nazwa) = 1 DESC,
    symbol
  LIMIT 20;
END //

DELIMITER ;
