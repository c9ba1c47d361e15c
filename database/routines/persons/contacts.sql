-- Telephones and addresses of contractors (owner kind K) and persons (O). They are changed in a table of the session's
-- own, which a workstation fills anew whenever it reads or saves: it may have several cards open.

DELIMITER //

-- Where electronic invoices go is told by the address's description.
CREATE OR REPLACE FUNCTION _Is_For_Invoices(p_description varchar(255)) RETURNS boolean DETERMINISTIC NO SQL
  RETURN p_description RLIKE 'e-?faktur' //

-- Where a contractor's letters go when nobody chooses. An invoice goes to the address for electronic invoices, else to
-- the one for documents, else to the ordinary one; nothing else goes to the first while there is another. Whoever has
-- left the contractor comes after those who work there.
CREATE OR REPLACE FUNCTION _Mail_Address_Of(p_contractor varchar(38), p_is_invoice boolean) RETURNS varchar(255)
  READS SQL DATA
  RETURN (SELECT k.adres FROM kontakty k LEFT JOIN osoby o ON o.GUID = k.osobaGUID
          WHERE k.kontrGUID = NULLIF(p_contractor, '') AND k.typ_medium = 3 AND k.nieaktywny = 0 AND k.adres <> ''
            AND IFNULL(o.deleted + o.nieaktywny + o.niewidoczna_w_HR, 0) = 0
          ORDER BY _Is_For_Invoices(k.opis) <> p_is_invoice, p_is_invoice AND k.opis NOT RLIKE 'dokument|faktur',
                   k.osobaGUID <> '', o.kontrGUID <> k.kontrGUID, k.priorytet DESC, k.idn
          LIMIT 1) //

-- How a person is reached when nobody chooses: at work before at home.
CREATE OR REPLACE FUNCTION PIM_Contact_Of(p_person varchar(38), p_medium int)
  RETURNS varchar(255) READS SQL DATA SQL SECURITY INVOKER
  RETURN (SELECT adres FROM kontakty
          WHERE osobaGUID = NULLIF(p_person, '') AND typ_medium = p_medium AND nieaktywny = 0 AND adres <> ''
          ORDER BY kontrGUID = '', priorytet DESC, idn LIMIT 1) //

CREATE OR REPLACE PROCEDURE PIM_E_Tool(p_action varchar(100), p_owner_kind varchar(5), p_owner_guid varchar(38))
BEGIN
  CASE p_action
  WHEN 'INIT' THEN
    CALL _PIM_Init();
  WHEN 'PREPARE' THEN
    CALL _PIM_Prepare(p_owner_kind, p_owner_guid);
  WHEN 'EDIT' THEN
    UPDATE t_pim_e SET NewRecord = 0, RecordChanged = 0;
  WHEN 'APPLY' THEN
    CALL _PIM_Apply(p_owner_kind, p_owner_guid);
  WHEN 'DELETE' THEN
    DELETE FROM kontakty WHERE GUID = p_owner_guid;
  WHEN 'FR_VIEW' THEN
    CALL _PIM_View(p_owner_kind, p_owner_guid);
  WHEN 'FR_DETAL' THEN
    CALL _PIM_Holders(p_owner_kind, p_owner_guid);
  WHEN 'SELECT_COUNTRY_CODES' THEN
    SELECT idn_kraju AS Code, NAZWA AS Name, PRE_TEL AS Prefix FROM Kraje WHERE PRE_TEL <> '' ORDER BY NAZWA;
  ELSE
    CALL _Raise_Unknown_Action('PIM_E_Tool', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _PIM_Init()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_pim_e (
    NewRecord            int NOT NULL DEFAULT 0,
    RecordChanged        int NOT NULL DEFAULT 0,
    RecordMode           varchar(8) NOT NULL DEFAULT '',
    LP                   int NOT NULL DEFAULT 0,
    IsDefaultOpis        int NOT NULL DEFAULT 0,
    Descryption_Input    varchar(255) NOT NULL DEFAULT '',
    GUID                 char(38) NOT NULL PRIMARY KEY,
    kontrGUID            char(38) NOT NULL DEFAULT '',
    osobaGUID            char(38) NOT NULL DEFAULT '',
    typ_medium           int NOT NULL DEFAULT 0,
    rodzaj               int NOT NULL DEFAULT 0,
    ex_Numer_Edit        varchar(255) NOT NULL DEFAULT '',
    ex_Numer_CC          varchar(255) NOT NULL DEFAULT '',
    adres                varchar(255) NOT NULL DEFAULT '',
    ex_Numer_Ext         varchar(255) NOT NULL DEFAULT '',
    opis                 varchar(255) NOT NULL DEFAULT '',
    nieaktywny           tinyint NOT NULL DEFAULT 0,
    priorytet            int NOT NULL DEFAULT 0,
    newsletter           tinyint NOT NULL DEFAULT 0,
    K_Nazwa              varchar(255) NOT NULL DEFAULT '',
    O_Nazwisko           varchar(255) NOT NULL DEFAULT '',
    ex_Descryption       varchar(255) NOT NULL DEFAULT '',
    ex_media_notify      varchar(255) NOT NULL DEFAULT '',
    ex_media_notify_code varchar(255) NOT NULL DEFAULT '',
    ex_media_TAB         varchar(255) NOT NULL DEFAULT '',
    ex_ImgIdx            int NOT NULL DEFAULT 0,
    InvalidNumber        int NOT NULL DEFAULT 0,
    Typed                int NOT NULL AUTO_INCREMENT UNIQUE INVISIBLE
  );
  -- What was read: only that can have been deleted by the user.
  CREATE OR REPLACE TEMPORARY TABLE t_pim_read (GUID char(38) NOT NULL PRIMARY KEY);
END //

CREATE OR REPLACE PROCEDURE _PIM_Prepare(p_owner_kind varchar(5), p_owner_guid varchar(38))
BEGIN
  INSERT INTO t_pim_e (RecordMode, LP, IsDefaultOpis, Descryption_Input, GUID, kontrGUID, osobaGUID, typ_medium, rodzaj,
                       ex_Numer_Edit, ex_Numer_CC, adres, ex_Numer_Ext, opis, nieaktywny, priorytet, newsletter,
                       K_Nazwa,
                       O_Nazwisko, ex_Descryption, ex_media_notify, ex_media_notify_code, ex_media_TAB, ex_ImgIdx,
                       InvalidNumber)
    SELECT RecordMode, idn, opis IN ('', ex_Descryption), ex_Descryption, GUID, kontrGUID, osobaGUID, typ_medium,
           rodzaj,
           IF(IsNumber, SUBSTRING_INDEX(adres, 'w', 1), adres), ex_Numer_CC, adres,
           IF(IsNumber, SUBSTRING(adres, CHAR_LENGTH(SUBSTRING_INDEX(adres, 'w', 1)) + 2), ''), opis, nieaktywny,
           priorytet, newsletter, K_Nazwa, O_Nazwisko, ex_Descryption, ex_media_notify, ex_media_notify_code,
           ex_media_TAB, ex_ImgIdx, ex_media_TAB = 'PHONE' AND NOT IsNumber
    FROM v_pim_media
    WHERE p_owner_guid <> '' AND (p_owner_kind = 'K' AND kontrGUID = p_owner_guid AND osobaGUID = ''
                                  OR p_owner_kind = 'O' AND osobaGUID = p_owner_guid);
  INSERT INTO t_pim_read SELECT GUID FROM t_pim_e;
END //

CREATE OR REPLACE PROCEDURE _PIM_Apply(p_owner_kind varchar(5), p_owner_guid varchar(38))
BEGIN
  IF p_owner_guid = '' THEN
    CALL _Raise('Kontakt musi należeć do kontrahenta albo do osoby.');
  END IF;
  DELETE k FROM t_pim_read r JOIN kontakty k ON k.GUID = r.GUID LEFT JOIN t_pim_e e ON e.GUID = r.GUID
  WHERE e.GUID IS NULL;
  UPDATE t_pim_e e JOIN kontakty k ON k.GUID = e.GUID
  SET k.kontrGUID = e.kontrGUID, k.osobaGUID = e.osobaGUID, k.typ_medium = e.typ_medium, k.rodzaj = e.rodzaj,
      k.adres = e.adres, k.opis = e.opis, k.nieaktywny = e.nieaktywny, k.priorytet = e.priorytet,
      k.newsletter = e.newsletter
  WHERE e.RecordChanged = 1 AND e.NewRecord = 0;
  -- A row that was added and never filled in is no contact.
  INSERT INTO kontakty (GUID, kontrGUID, osobaGUID, typ_medium, rodzaj, adres, opis, nieaktywny, priorytet, newsletter)
    SELECT GUID, IF(p_owner_kind = 'K', p_owner_guid, kontrGUID), IF(p_owner_kind = 'O', p_owner_guid, osobaGUID),
           typ_medium, rodzaj, adres, opis, nieaktywny, priorytet, newsletter
    FROM t_pim_e WHERE NewRecord = 1 AND adres <> '' ORDER BY Typed; -- letters go to the first of equal ones
  -- Lists of persons and contractors show them, and read what has changed since.
  UPDATE osoby SET aLocaltime = NOW(6) WHERE p_owner_kind = 'O' AND GUID = p_owner_guid;
  UPDATE kontrah SET `localtime` = NOW(6) WHERE p_owner_kind = 'K' AND GUID = p_owner_guid;
END //

CREATE OR REPLACE PROCEDURE _PIM_View(p_owner_kind varchar(5), p_owner_guid varchar(38))
BEGIN
  SELECT GUID, kontrGUID, osobaGUID, typ_medium, rodzaj, adres, opis, nieaktywny, priorytet, newsletter, RecordMode,
         ex_Descryption, ex_media_notify, ex_media_notify_code, ex_media_TAB, ex_ImgIdx,
         PIM_PhoneNumber('FMT1', adres, typ_medium) AS ex_Numer, ex_Numer_CC,
         IF(ex_media_TAB = 'PHONE', REGEXP_REPLACE(SUBSTRING_INDEX(adres, 'w', 1), '[^0-9]', ''), '') AS ex_Numer_Clear,
         IFNULL((SELECT MIN(NAZWA) FROM Kraje WHERE PRE_TEL = ex_Numer_CC AND PRE_TEL <> ''), '') AS ex_Numer_CC_Opis,
         K_Nazwa, O_Nazwisko
  FROM v_pim_media
  WHERE p_owner_guid <> '' AND (p_owner_kind = 'K' AND kontrGUID = p_owner_guid AND osobaGUID = ''
                                OR p_owner_kind = 'O' AND osobaGUID = p_owner_guid)
  ORDER BY nieaktywny, priorytet DESC, typ_medium, idn;
END //

-- A row for the company and each of its persons; for a person one with his own contacts and one for each employer.
CREATE OR REPLACE PROCEDURE _PIM_Holders(p_owner_kind varchar(5), p_owner_guid varchar(38))
BEGIN
  DECLARE v_personal boolean DEFAULT _Holds_Right('HR_SECURE_DATA_ACCESS');
  SELECT CASE WHEN m.osobaGUID = '' THEN MAX(c.nazwa)
              WHEN p_owner_kind = 'O' AND m.kontrGUID <> ''
                THEN CONCAT(o.Nazwisko, ' ', o.Imiona, ' (', MAX(c.nazwa), ')')
              ELSE CONCAT(o.Nazwisko, ' ', o.Imiona) END AS Nazwa_NazwiskoImiona,
         o.stanowisko AS Stanowisko, IF(v_personal, LEFT(o.uwagi_poufne, 250), '') AS ZakresZadan, d.opis AS Dzial_Opis,
         o.nazwa_dzialu,
         o.priorytet AS PriorytetOsoby, IFNULL(MAX(IF(m.medium = 0, m.list, NULL)), '˙') AS A_Tel,
         IFNULL(MAX(IF(m.medium = 1, m.list, NULL)), '˙') AS A_Fax,
         IFNULL(MAX(IF(m.medium = 2, m.list, NULL)), '˙') AS A_Gsm, MAX(IF(m.medium = 3, m.list, '')) AS A_Email,
         MAX(IF(m.medium = 4, m.list, '')) AS A_www, m.osobaGUID AS OsobaGUID, m.kontrGUID AS KontrGUID,
         IFNULL(o.niewidoczna_w_HR, 0) AS niewidoczna_w_HR
  FROM (SELECT kontrGUID, osobaGUID, IF(typ_medium = 5, 0, typ_medium) AS medium,
               LEFT(GROUP_CONCAT(PIM_PhoneNumber('FMT1', adres, typ_medium)
                                 ORDER BY priorytet DESC, idn SEPARATOR ', '),
                    1000) AS list
        FROM kontakty
        WHERE nieaktywny = 0 AND adres <> '' AND p_owner_guid <> ''
          AND (p_owner_kind = 'K' AND kontrGUID = p_owner_guid OR p_owner_kind = 'O' AND osobaGUID = p_owner_guid)
        GROUP BY kontrGUID, osobaGUID, medium
        UNION ALL
        SELECT kontrGUID, GUID, NULL, NULL FROM osoby
        WHERE p_owner_kind = 'K' AND kontrGUID = p_owner_guid AND p_owner_guid <> '') m
    LEFT JOIN kontrah c ON c.GUID = m.kontrGUID
    LEFT JOIN osoby o ON o.GUID = m.osobaGUID
    LEFT JOIN dzialy d ON d.idn = o.dzial
  WHERE p_owner_kind = 'O' OR m.osobaGUID = '' OR o.deleted = 0 AND o.nieaktywny = 0
  GROUP BY m.kontrGUID, m.osobaGUID
  ORDER BY m.osobaGUID <> '', o.priorytet DESC, Nazwa_NazwiskoImiona;
END //

CREATE OR REPLACE PROCEDURE _PIM_Move_Business_Contacts(p_contractor varchar(38), p_person varchar(38))
BEGIN
  UPDATE kontakty SET kontrGUID = p_contractor WHERE osobaGUID = p_person AND p_person <> '' AND kontrGUID <> '';
END //

-- +48 58 123 45 67, +48 601 234 567 wew.12. What is not stored as a number comes back as it is.
CREATE OR REPLACE FUNCTION PIM_PhoneNumber(p_format varchar(20), p_number varchar(255), p_medium int)
  RETURNS varchar(255) DETERMINISTIC
BEGIN
  IF p_medium NOT IN (0, 1, 2, 5) OR p_number NOT REGEXP '^[+][0-9]{10,}(w[0-9]+)?$' THEN
    RETURN p_number;
  END IF;
  RETURN REPLACE(IF(p_medium = 2, REGEXP_REPLACE(p_number, '^(...)(...)(...)', '\\1 \\2 \\3 '),
                    REGEXP_REPLACE(p_number, '^(...)(..)(...)(..)', '\\1 \\2 \\3 \\4 ')), 'w', ' wew.');
END //

DELIMITER ;
