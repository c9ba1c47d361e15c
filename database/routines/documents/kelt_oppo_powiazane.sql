-- The positions that one has to do with. An invoice and the delivery note that it was made from share theirs, so each
-- row has both numbers.

DELIMITER //

-- p_documents 'BEZ_ZAKUPOW' leaves sales and internal issues; p_prices 'BEZ_CEN' gives prices only of what customers get.
CREATE OR REPLACE PROCEDURE kelt_oppo_powiazane(p_action varchar(100), p_position_guid varchar(38),
                                                p_documents varchar(255), p_prices varchar(255), p5 varchar(255))
BEGIN
  CASE p_action
  WHEN 'POWIAZANE' THEN
    WITH own AS (SELECT idn, GUID, GUID_dostawy, guidkorpo, GUIDzm FROM oppo WHERE GUID = p_position_guid),
    links (idn, link, taken) AS (
      SELECT r.dostawa, 1, r.ilosc FROM own JOIN oppo_rozchody r ON r.rozchod = own.idn
      UNION ALL SELECT r.rozchod, 2, r.ilosc FROM own JOIN oppo_rozchody r ON r.dostawa = own.idn
      UNION ALL SELECT p.idn, 1, NULL FROM own JOIN oppo p ON p.GUID = own.GUID_dostawy
      UNION ALL SELECT p.idn, 2, NULL FROM own JOIN oppo p ON p.GUID_dostawy = own.GUID
      UNION ALL SELECT p.idn, 3, NULL FROM own JOIN oppo p ON p.GUID = own.guidkorpo
      UNION ALL SELECT p.idn, 4, NULL FROM own JOIN oppo p ON p.guidkorpo = own.GUID
      UNION ALL SELECT p.idn, 5, NULL FROM own JOIN oppo p ON p.GUIDzm = own.GUIDzm AND p.idn <> own.idn
                  WHERE own.GUIDzm <> '')
    SELECT p.GUID, p.idnoper, ELT(l.link, 'Dostawa', 'Wydanie', 'Pozycja korygowana', 'Korekta', 'To samo zamówienie')
             AS powiazanie,
           p.datawplywu, p.rodzaj, COALESCE(NULLIF(f.nrdokfin, ''), NULLIF(n.nrdokfin, ''), n.nrdokmag) AS nrdokfin,
           n.nrdokmag, n.kontrsymbol, p.towrsymb, p.ilosc, l.taken AS pobrano, p.nrseryjny,
           IF(p_prices = '' OR n.grupaoper = 0 OR n.rodzaj = 10, p.cenanet, NULL) AS cenanet,
           IF(p_prices = '' OR n.grupaoper = 0 OR n.rodzaj = 10, p.wartnet, NULL) AS wartnet
      FROM (SELECT idn, MIN(link) AS link, SUM(taken) AS taken FROM links GROUP BY idn) l
        JOIN oppo p ON p.idn = l.idn
        JOIN opng n ON n.GUID = p.idnoper
        LEFT JOIN opng f ON f.GUID = p.idnoperfin
      WHERE n.deleted = 0 AND p.Tymczasowa < 2 AND (p_documents = '' OR n.grupaoper = 0 OR p.rodzaj IN (9, 10, 11, 70))
      ORDER BY p.datawplywu, p.idn;
  END CASE;
END //
