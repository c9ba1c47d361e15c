-- The e-mail addresses of a contractor with his people (K, or F for his invoices), of a person or the members of a
-- group (G), or of all who are linked to an event (A). The one that a contractor's letters usually go to is ticked, and
-- the first of each of the others; but nobody who has left the firm for which he was put there, nor who answers an
-- event himself. The flag adds inactive ones.

DELIMITER //

CREATE OR REPLACE PROCEDURE crm_GetMailAddr_For(p_kind varchar(5), p_guid varchar(38), p_flag int)
BEGIN
  DECLARE v_of_contractor boolean DEFAULT p_kind IN ('K', 'F');
  DECLARE v_usual varchar(255) DEFAULT IF(v_of_contractor, _Mail_Address_Of(p_guid, p_kind = 'F'), NULL);
  IF p_kind NOT IN ('K', 'F', 'G', 'A') THEN
    CALL _Raise_Unknown_Action('crm_GetMailAddr_For', p_kind);
  END IF;
  WITH RECURSIVE named AS (
    SELECT p_guid AS osoba FROM DUAL WHERE p_kind = 'G'
    UNION SELECT osoba FROM crm_usr_links WHERE p_kind = 'A' AND commisionGUID = p_guid AND osoba NOT IN ('', 'ALL')
  ), persons AS ( -- a group may be in another one
    SELECT osoba FROM named UNION SELECT g.osobaGUID FROM persons p JOIN grupy_osob g ON g.grupaGUID = p.osoba
  ), firms AS (
    SELECT KontrGUID FROM crm_usr_links WHERE p_kind = 'A' AND commisionGUID = p_guid AND KontrGUID <> ''
    UNION SELECT kontrGUID FROM v_crm_clients WHERE p_kind = 'A' AND commisionGUID = p_guid
  ), wanted AS (
    SELECT idn FROM kontakty WHERE v_of_contractor AND kontrGUID = NULLIF(p_guid, '')
    UNION SELECT k.idn FROM persons p JOIN kontakty k ON k.osobaGUID = NULLIF(p.osoba, '')
    UNION SELECT k.idn FROM firms f JOIN kontakty k ON k.kontrGUID = f.KontrGUID AND k.osobaGUID = ''
  ), gone AS (
    SELECT l.osoba FROM crm_usr_links l JOIN osoby o ON o.GUID = l.osoba
    WHERE p_kind = 'A' AND l.commisionGUID = p_guid AND l.KontrGUID NOT IN ('', o.kontrGUID)
  ), found AS (
    SELECT k.idn, k.adres, k.opis, k.kontrGUID, k.osobaGUID, k.newsletter, k.priorytet, o.plec, o.rodzaj,
           IFNULL(c.nazwa, '') AS KontrNazwa, TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona)) AS listed,
           TRIM(CONCAT(o.Imie1, ' ', o.Nazwisko)) AS greeted,
           IF(k.osobaGUID = '', 0, IF(k.kontrGUID <> '', 1, 2)) AS typ,
           IFNULL(v_of_contractor AND o.kontrGUID <> k.kontrGUID, FALSE)
             OR k.osobaGUID IN (SELECT osoba FROM gone) AS has_left,
           ROW_NUMBER() OVER (PARTITION BY k.osobaGUID, k.adres ORDER BY k.priorytet DESC, k.idn) AS repeated
    FROM wanted w JOIN kontakty k ON k.idn = w.idn
      LEFT JOIN osoby o ON o.GUID = k.osobaGUID LEFT JOIN kontrah c ON c.GUID = k.kontrGUID
    WHERE k.typ_medium = 3 AND k.adres <> '' AND IFNULL(o.deleted + o.niewidoczna_w_HR, 0) = 0
      AND (p_flag = 1 OR k.nieaktywny + IFNULL(o.nieaktywny, 0) = 0) AND (c.GUID IS NULL OR _Sees_Group(c.ugrpGUID))
  )
  SELECT IF(ROW_NUMBER() OVER (PARTITION BY IF(v_of_contractor, '', ifnullempty(osobaGUID, kontrGUID))
                               ORDER BY adres <> v_usual, _Is_For_Invoices(opis), priorytet DESC, typ, idn) = 1
                                 AND NOT has_left
              AND NOT (p_kind = 'A' AND osobaGUID <=> @session.CurrOsobaGUID), '1', '0')
           AS checked,
         adres AS email, IFNULL(listed, 'Adres firmowy') AS name, IFNULL(greeted, KontrNazwa) AS Pol_name, opis, typ,
         kontrGUID AS KontrGUID, osobaGUID AS OsobaGUID, KontrNazwa, IFNULL(plec, 2) AS Gender,
         IFNULL(rodzaj, 0) AS Rodzaj, newsletter, priorytet
  FROM found WHERE repeated = 1
  ORDER BY typ, priorytet DESC, listed, idn;
END //
