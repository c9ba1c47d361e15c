-- What the company says in other languages.

DELIMITER //

-- A word of an amount that is spelled digit by digit; empty when nobody has translated it.
CREATE OR REPLACE FUNCTION kelt_Translate_Word(p_word varchar(255), p_lang varchar(10)) RETURNS varchar(255) READS SQL DATA
  RETURN IFNULL((SELECT tostr FROM lang_translations WHERE from_lang = 'pl' AND to_lang = p_lang AND fromstr = p_word
                 AND object_name = '' ORDER BY context LIMIT 1), '') //

-- What goods are called on a document in another language: the card's translation, unless a clerk has called them otherwise.
CREATE OR REPLACE FUNCTION _Name_Of_Goods(p_goods_guid char(38), p_name varchar(255), p_lang varchar(10)) RETURNS varchar(255)
  READS SQL DATA SQL SECURITY INVOKER -- views are made before anybody has privileges
  RETURN IF(p_lang IN ('', 'pl'), p_name,
            IFNULL((SELECT MAX(L.tostr) FROM lang_translations L JOIN TowrNg T ON T.GUID = L.object_key AND T.Nazwa = p_name
                    WHERE L.object_name = 'TowrNg' AND L.object_key = p_goods_guid AND L.to_lang = p_lang AND L.tostr <> ''), p_name)) //

DELIMITER ;
