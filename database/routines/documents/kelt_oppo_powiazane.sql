-- The positions that one has to do with. An invoice and the delivery note that it was made from share theirs, so each
-- row has both numbers.

DELIMITER //

-- p_seen leaves what the caller may see of the positions PO, their documents NG and goods TW; p_prices 'BEZ_CEN' gives
-- prices only of what customers get.
CREATE OR REPLACE PROCEDURE kelt_oppo_powiazane(p_action varchar(100), p_position_guid varchar(38), p_seen text,
                                                p_prices varchar(255), p5 varchar(255))
BEGIN
  CASE p_action
  WHEN 'POWIAZANE' THEN
    SET p_seen = _Check_Condition(p_seen);
    EXECUTE IMMEDIATE CONCAT('
      WITH own AS (SELECT idn, GUID, GUID_dostawy, guidkorpo, GUIDzm FROM oppo WHERE GUID = ?),
      links (idn, link, taken) AS (
        SELECT r.dostawa, 1, r.ilosc FROM own JOIN oppo_rozchody r ON r.rozchod = own.idn
        UNION ALL SELECT r.rozchod, 2, r.ilosc FROM own JOIN oppo_rozchody r ON r.dostawa = own.idn
        UNION ALL SELECT p.idn, 1, NULL FROM own JOIN oppo p ON p.GUID = own.GUID_dostawy
        UNION ALL SELECT p.idn, 2, NULL FROM own JOIN oppo p ON p.GUID_dostawy = own.GUID
        UNION ALL SELECT p.idn, 3, NULL FROM own JOIN oppo p ON p.GUID = own.guidkorpo
        UNION ALL SELECT p.idn, 4, NULL FROM own STRAIGHT_JOIN oppo p FORCE INDEX (guidkorpo) ON p.guidkorpo = own.GUID
        UNION ALL SELECT p.idn, 5, NULL FROM own JOIN oppo p ON p.GUIDzm = own.GUIDzm AND p.idn <> own.idn
                    WHERE own.GUIDzm <> '''')
      SELECT PO.GUID, PO.idnoper, ELT(l.link, ''Dostawa'', ''Wydanie'', ''Pozycja korygowana'', ''Korekta'',
                                      ''To samo zamówienie'') AS powiazanie,
             PO.datawplywu, PO.rodzaj, COALESCE(NULLIF(f.nrdokfin, ''''), IF(NG.grupaoper = 2, NG.nrdokmag, NG.nrdokfin)) AS nrdokfin,
             NG.nrdokmag, NG.kontrsymbol, PO.towrsymb, PO.ilosc, l.taken AS pobrano, PO.nrseryjny,
             IF(seen.prices OR PO.Partner = 1, PO.cenanet, NULL) AS cenanet,
             IF(seen.prices OR PO.Partner = 1, PO.wartnet, NULL) AS wartnet
      FROM (SELECT idn, MIN(link) AS link, SUM(taken) AS taken FROM links GROUP BY idn) l
        JOIN (SELECT ? = '''' AS prices) seen
        JOIN v_obroty PO ON PO.idn = l.idn
        JOIN opng NG ON NG.GUID = PO.idnoper
        LEFT JOIN opng f ON f.GUID = PO.idnoperfin
        LEFT JOIN TowrNg TW ON TW.GUID = PO.idntowr
      WHERE NG.deleted = 0 AND PO.Tymczasowa < 2 AND ', p_seen, '
      ORDER BY PO.datawplywu, PO.idn') USING p_position_guid, p_prices;
  END CASE;
END //
