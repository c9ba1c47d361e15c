-- Searches for persons and contractors while people type, and the lists that persons are chosen by.

DELIMITER //

-- What he was given himself counts before what his groups were.
CREATE OR REPLACE FUNCTION _Holds_Right(p_place varchar(150)) RETURNS boolean READS SQL DATA
  RETURN EXISTS (SELECT 1 FROM osoby WHERE GUID = @session.CurrOsobaGUID AND administrator = 1)
      OR IFNULL((SELECT u.poziom > 0 FROM grupy_osob g JOIN uprawnienia u ON u.osobaguid = g.grupaGUID
                 WHERE g.osobaGUID = @session.CurrOsobaGUID AND u.miejsce = p_place
                 ORDER BY g.osobaGUID = g.grupaGUID DESC, u.poziom DESC LIMIT 1), 0) //

-- What goods and work cost the company.
CREATE OR REPLACE FUNCTION _Sees_Costs() RETURNS boolean READS SQL DATA
  RETURN _Holds_Right('cennik|cenyzakupu') AND _Holds_Right('GlobWidocznoscCenZakupu') //

-- All contracts and orders; whoever may not, sees those that he is linked to (v_crm_visible).
CREATE OR REPLACE FUNCTION _Sees_All_Orders() RETURNS boolean READS SQL DATA
  RETURN _Holds_Right('slow_zlecenie|poziom') //

CREATE OR REPLACE FUNCTION _Sees_Hidden_Persons() RETURNS boolean READS SQL DATA
  RETURN _Holds_Right('Możliwość oglądania "niewidocznych" osób w HR') //

-- Home addresses are neither searched nor told for those who may not see them.
CREATE OR REPLACE PROCEDURE _Search_Persons(p_text varchar(255))
BEGIN
  DECLARE v_first varchar(255) DEFAULT SUBSTRING_INDEX(TRIM(p_text), ' ', 1);
  DECLARE v_hidden boolean DEFAULT _Sees_Hidden_Persons();
  DECLARE v_personal boolean DEFAULT _Holds_Right('HR_SECURE_DATA_ACCESS');
  SELECT OsobaGUID, ImionaNazwisko, AdrSearch
  FROM (SELECT o.GUID AS OsobaGUID, TRIM(CONCAT(o.Imiona, ' ', o.Nazwisko)) AS ImionaNazwisko, o.Nazwisko, o.nieaktywny,
               IF(o.idnuser LIKE '{%}', '', o.idnuser) AS nick, k.nazwa AS firm,
               CONCAT_WS(', ', k.Symbol, NULLIF(o.stanowisko, ''), IF(v_personal, NULLIF(o.AZAM_Adres, ''), NULL),
                         m.adresy) AS AdrSearch
        FROM osoby o
          LEFT JOIN kontrah k ON k.GUID = o.kontrGUID AND (SELECT _Sees_Group(k.ugrpGUID))
          LEFT JOIN (SELECT osobaGUID, GROUP_CONCAT(adres ORDER BY priorytet DESC, typ_medium SEPARATOR ', ') AS adresy
                     FROM kontakty WHERE osobaGUID <> '' AND nieaktywny = 0
                       AND (v_personal OR typ_medium = 3 OR kontrGUID <> '')
                     GROUP BY osobaGUID) m ON m.osobaGUID = o.GUID
        WHERE o.deleted = 0 AND (v_hidden OR o.niewidoczna_w_HR = 0)) p
  WHERE IF(LOCATE(v_first, CONCAT_WS(' ', ImionaNazwisko, nick, firm, AdrSearch)) > 0,
           _Has_Words(CONCAT_WS(' ', ImionaNazwisko, nick, firm, AdrSearch), p_text), 0)
  ORDER BY nieaktywny, nick = v_first DESC, LOCATE(v_first, Nazwisko) = 1 DESC,
    LOCATE(v_first, ImionaNazwisko) > 0 DESC,
           Nazwisko, ImionaNazwisko
  LIMIT 20;
END //

-- The first and the last word are looked for at once: the function that knows of any number of them is slow.
CREATE OR REPLACE PROCEDURE _Search_Contractors(p_text varchar(255))
BEGIN
  DECLARE v_text varchar(255) DEFAULT IF(p_text RLIKE '^[0-9 -]{10,}$', REGEXP_REPLACE(p_text, '[ -]', ''),
                                         TRIM(p_text));
  DECLARE v_first varchar(255) DEFAULT SUBSTRING_INDEX(v_text, ' ', 1);
  DECLARE v_last varchar(255) DEFAULT SUBSTRING_INDEX(v_text, ' ', -1);
  SELECT GUID AS KontrGUID, CONCAT_WS(' – ', NULLIF(Symbol, ''), nazwa) AS Kontrahent,
         CONCAT_WS(', ', NULLIF(NazwaMiasta, ''), NULLIF(ulica, ''), CONCAT('NIP ', NULLIF(nip, ''))) AS AdrSearch
  FROM (SELECT GUID, Symbol, nazwa, NazwaMiasta, ulica, nip, ugrpGUID,
               CONCAT_WS(' ', Symbol, nazwa, REPLACE(nip, '-', ''), ulica, NazwaMiasta) AS words
        FROM kontrah WHERE deleted = 0) k
  WHERE IF(LOCATE(v_first, words) > 0 AND LOCATE(v_last, words) > 0,
           v_text IN (v_first, CONCAT(v_first, ' ', v_last)) OR _Has_Words(words, v_text), 0)
    AND (SELECT _Sees_Group(k.ugrpGUID))
  ORDER BY Symbol = v_text DESC, LOCATE(v_first, Symbol) = 1 DESC, LOCATE(v_first, nazwa) = 1 DESC, Symbol
  LIMIT 20;
END //

CREATE OR REPLACE FUNCTION _Persons_Last_Change() RETURNS varchar(60) READS SQL DATA
  RETURN CONCAT_WS('/', (SELECT MAX(aLocaltime) FROM osoby), (SELECT MAX(`localtime`) FROM kontrah)) //

CREATE OR REPLACE PROCEDURE _HR_Filter_Contractors()
BEGIN
  DECLARE v_hidden boolean DEFAULT _Sees_Hidden_Persons();
  SET @hr_filter_read_at = _Persons_Last_Change();
  SELECT GUID, GUID AS KontrGUID, KontrNazwa, KontrSymbol, IleOsob,
         IF(IleOsob = 0, '', CONCAT('(', IleOsob, ')')) AS IleOsobStr,
         ROW_NUMBER() OVER (ORDER BY part, KontrSymbol) AS LP
  FROM (SELECT 1 AS part, 'ALL' AS GUID, '' AS KontrNazwa, 'Wszyscy' AS KontrSymbol, 0 AS IleOsob
        UNION ALL SELECT 2, 'OUR', '', 'Z naszej firmy', 0
        UNION ALL SELECT 3, k.GUID, k.nazwa, IF(k.Symbol <> '', k.Symbol, LEFT(k.nazwa, 10)), COUNT(*)
        FROM kontrah k JOIN osoby o ON o.kontrGUID = k.GUID
        WHERE k.deleted = 0 AND o.deleted = 0 AND o.nieaktywny = 0 AND (v_hidden OR o.niewidoczna_w_HR = 0)
          AND (SELECT _Sees_Group(k.ugrpGUID))
        GROUP BY k.GUID, k.nazwa, k.Symbol) f
  ORDER BY LP;
END //

CREATE OR REPLACE PROCEDURE erp_hr_tools(p_action varchar(100), p2 varchar(255), p_option varchar(20), p4 varchar(255),
                                         p5 varchar(255), p6 varchar(255))
  IF p_action <> 'SEARCH_HR_FILTER_KONTRAH_DATASET' THEN
    CALL _Raise_Unknown_Action('erp_hr_tools', p_action);
  ELSEIF p_option = 'CHECKTIME' THEN
    SELECT NOT (BINARY @hr_filter_read_at <=> BINARY _Persons_Last_Change()) AS NeedRefresh;
  ELSE
    CALL _HR_Filter_Contractors();
  END IF //

CREATE OR REPLACE PROCEDURE erp_search_similar(p_action varchar(100), p_text varchar(255), p3 varchar(255),
                                               p4 varchar(255), p5 varchar(255), p6 varchar(255))
  CASE p_action
  WHEN 'SEARCH_OSOBY_LIKE' THEN CALL _Search_Persons(p_text);
  ELSE CALL _Raise_Unknown_Action('erp_search_similar', p_action);
  END CASE //

CREATE OR REPLACE PROCEDURE PIM_Tools(p_action varchar(100), p2 varchar(255), p3 varchar(38), p4 varchar(38),
                                      p5 varchar(255), p6 varchar(255), p7 varchar(255), p8 varchar(255))
  CASE p_action
  WHEN 'PRZEPNIJ_SLUZBOWE_DO_INNEGO_KONTRAHENTA' THEN CALL _PIM_Move_Business_Contacts(p3, p4);
  WHEN 'SEARCH_HR_FILTER_KONTRAH_DATASET' THEN CALL _HR_Filter_Contractors();
  WHEN 'SEARCH_KONTRAH_LIKE' THEN CALL _Search_Contractors(p2);
  WHEN 'SEARCH_OSOBY_LIKE' THEN CALL _Search_Persons(p2);
  ELSE CALL _Raise_Unknown_Action('PIM_Tools', p_action);
  END CASE //

DELIMITER ;
