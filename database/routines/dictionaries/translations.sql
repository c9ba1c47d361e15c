-- What the company says in other languages.

DELIMITER //

-- A word of an amount that is spelled digit by digit; empty when nobody has translated it.
CREATE OR REPLACE FUNCTION kelt_Translate_Word(p_word varchar(255), p_lang varchar(10))
  RETURNS varchar(255) READS SQL DATA
  RETURN IFNULL((SELECT tostr FROM lang_translations WHERE from_lang = 'pl' AND to_lang = p_lang AND fromstr = p_word
                 AND object_name = '' ORDER BY context LIMIT 1), '') //

-- What a document in another language says; words that nobody has translated stay.
CREATE OR REPLACE FUNCTION _Word_Abroad(p_text varchar(255), p_lang varchar(10)) RETURNS varchar(255)
  READS SQL DATA SQL SECURITY INVOKER -- views are made before anybody has privileges
  RETURN IF(p_lang IN ('', 'pl'), p_text,
            IFNULL((SELECT MAX(tostr) FROM lang_translations WHERE context IN ('', '0') AND from_lang = 'pl'
                    AND to_lang = p_lang
                      AND fromstr = p_text AND object_name = '' AND tostr <> ''), p_text)) //

-- The second name of a unit is the English one, and better than Polish in any other language.
CREATE OR REPLACE FUNCTION _Name_Of_Unit(p_name varchar(255), p_english varchar(255), p_lang varchar(10))
  RETURNS varchar(255)
  READS SQL DATA SQL SECURITY INVOKER
  RETURN CASE WHEN p_lang IN ('', 'pl') THEN p_name
              WHEN p_lang = 'en' AND p_english <> '' THEN p_english
              ELSE COALESCE(NULLIF(_Word_Abroad(p_name, p_lang), p_name), NULLIF(p_english, ''), p_name) END //

-- The company's own word, what came with the program, or that of English.
CREATE OR REPLACE FUNCTION _Name_Of_Country(p_code varchar(10), p_lang varchar(10)) RETURNS varchar(255)
  READS SQL DATA SQL SECURITY INVOKER
  RETURN (SELECT IF(p_lang IN ('', 'pl'), k.NAZWA,
                    COALESCE(NULLIF(_Word_Abroad(k.NAZWA, p_lang), k.NAZWA),
                             (SELECT tostr FROM lang_translations
                              WHERE object_name = 'Kraje' AND object_key = k.idn_kraju AND to_lang IN (p_lang, 'en')
                              ORDER BY to_lang = p_lang DESC LIMIT 1),
                             k.NAZWA))
          FROM Kraje k WHERE k.idn_kraju = p_code) //

-- What goods are called on a document in another language: the card's translation, unless a clerk has called them
-- otherwise.
CREATE OR REPLACE FUNCTION _Name_Of_Goods(p_goods_guid char(38), p_name varchar(255), p_lang varchar(10))
  RETURNS varchar(255)
  READS SQL DATA SQL SECURITY INVOKER -- views are made before anybody has privileges
  RETURN IF(p_lang IN ('', 'pl'), p_name,
            IFNULL((SELECT MAX(L.tostr) FROM lang_translations L
                    JOIN TowrNg T ON T.GUID = L.object_key AND T.Nazwa = p_name
                    WHERE L.object_name = 'TowrNg' AND L.object_key = p_goods_guid AND L.to_lang = p_lang
                      AND L.tostr <> ''),
                   _Word_Abroad(p_name, p_lang))) //

DELIMITER ;
