-- Where the goods of a document go, and where they are picked up. A document keeps a copy of the address chosen.

DELIMITER //

-- A contractor's own addresses, and those of his sites that serve the purpose (D delivery, O pick-up). One without a
-- purpose serves any.
-- Where none is chosen, goods go to the delivery address of the customer's card. Another contractor's (p_offers_other is 0
-- for him) is always chosen, and his main one stands first.
CREATE OR REPLACE PROCEDURE _Addresses_To_Choose(p_contractor varchar(38), p_purpose char(1), p_offers_other tinyint)
  SELECT GUID, Inf, Adres FROM (
    SELECT 0 AS place, '' AS GUID, 'Adres domyślny' AS Inf,
           IFNULL((SELECT NULLIF(_ConcatSTR(W_ulica, _ConcatSTR(W_ZipCode, W_NazwaMiasta, ' '), ', '), '') FROM kontrah
                   WHERE GUID = p_contractor AND p_purpose = 'D'), 'jak w nagłówku dokumentu') AS Adres
    FROM DUAL WHERE p_offers_other
    UNION ALL
    SELECT 1, a.GUID, n.Nazwa, a.Adres
    FROM erp_area_nodes n JOIN geo_int_adr_link a ON a.objGUID = n.GUID AND a.objTable = 'erp_area_nodes'
    WHERE n.KontrGUID = p_contractor AND p_contractor <> '' AND n.deleted = 0 AND a.provisional = 0
      AND (a.AdrTyp REGEXP '^;*$' OR CONCAT(';', a.AdrTyp, ';') LIKE CONCAT('%;', p_purpose, ';%'))
    UNION ALL
    SELECT IF(p_offers_other, 2, 0), GUID, IF(CONCAT(';', AdrTyp, ';') LIKE '%;F;%', 'Adres główny', 'Adres korespondencyjny'), Adres
    FROM geo_int_adr_link WHERE objGUID = p_contractor AND objTable = 'kontrah' AND provisional = 0
    UNION ALL
    SELECT 3, 'INNY_KONTRAHENT', 'Inny kontrahent...', '' FROM DUAL WHERE p_offers_other
  ) offered ORDER BY place, Inf //

CREATE OR REPLACE PROCEDURE geo_int_adr_link_NED(p_action varchar(100), p_guid varchar(38), p3 varchar(255),
                                                 p4 varchar(255), p5 varchar(255), p6 varchar(255),
                                                 p_object_guid varchar(38), p_object_table varchar(50),
                                                 p_kind varchar(20), p10 varchar(255), p11 varchar(255))
BEGIN
  CASE p_action
  WHEN 'REC.CLONE' THEN
    DELETE FROM geo_int_adr_link WHERE objGUID = p_object_guid AND objTable = p_object_table AND AdrTyp = p_kind;
    INSERT INTO geo_int_adr_link (GUID, objGUID, objTable, AdrTyp, geo_int_miejsca_ID, geo_int_adresy_ID, longitude,
                                  latitude, NrPos, NrLoc, AdrDescr, ZipCode, Post_ID, IDCountry, ulica_not_GUS,
                                  geo_accuracy)
      SELECT _New_GUID(), p_object_guid, p_object_table, p_kind, geo_int_miejsca_ID, geo_int_adresy_ID, longitude,
             latitude, NrPos, NrLoc, AdrDescr, ZipCode, Post_ID, IDCountry, ulica_not_GUS, geo_accuracy
        FROM geo_int_adr_link WHERE GUID = p_guid;
  WHEN 'REC.DELETE' THEN
    DELETE FROM geo_int_adr_link WHERE GUID = p_guid;
  ELSE
    CALL _Raise_Unknown_Action('geo_int_adr_link_NED', p_action);
  END CASE;
END //

DELIMITER ;
