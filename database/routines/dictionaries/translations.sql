-- What the company says in other languages.

DELIMITER //

-- A word of an amount that is spelled digit by digit; empty when nobody has translated it.
CREATE OR REPLACE FUNCTION kelt_Translate_Word(p_word varchar(255), p_lang varchar(10)) RETURNS varchar(255) READS SQL DATA
  RETURN IFNULL((SELECT tostr FROM lang_translations WHERE from_lang = 'pl' AND to_lang = p_lang AND fromstr = p_word
                 AND object_name = '' ORDER BY context LIMIT 1), '') //

DELIMITER ;
