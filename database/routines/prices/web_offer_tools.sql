DELIMITER //

-- At which net prices some goods were bought, and offered by suppliers, in złoty; "cena" is what they cost on their
-- card.
CREATE OR REPLACE PROCEDURE _Offer_Goods_History(p_goods varchar(38))
  SELECT h.*, t.cenazkpnet AS cena, K.Symbol AS symbol, K.nazwa,
         CONCAT_WS(', ', NULLIF(K.ulica, ''), NULLIF(TRIM(CONCAT(K.zipcode, ' ', K.NazwaMiasta)), '')) AS adress,
         t.Nazwa AS towrnazwa, t.GUID AS idntowr, J.Nazwa AS Jednostka
  FROM (SELECT p.GUID, 0 AS Oferta, n.KontrGUID, ROUND(p.wartnet / NULLIF(p.ilosc, 0), 4) AS cenanet, p.datawplywu,
               p.ilosc,
               IF(n.grupaoper = 2, n.nrdokmag, n.nrdokfin) AS Uwagi, 0 AS NieAktualny
        FROM v_obroty p JOIN opng n ON n.GUID = p.idnoper
        WHERE p.idntowr = p_goods AND p.Side = 0 AND p.Partner = 2 AND p.ilosc > 0 AND n.deleted = 0
          AND n.Tymczasowa = 0
        UNION ALL
        SELECT o.GUID, 1, o.kontrGUID, P.net, o.dataoferty, o.cenazaile,
               CONCAT_WS(' ', NULLIF(o.warunek, ''), o.uwagi), o.`status` <> 0
                 OR IFNULL(o.DataDo < CURRENT_DATE, FALSE)
        FROM oferty o JOIN kontrah s ON s.GUID = o.kontrGUID AND s.dostawca <> 0
          JOIN v_offered_prices P ON P.idn = o.idn
        WHERE o.idntowr = p_goods) h
    JOIN TowrNg t ON t.GUID = p_goods LEFT JOIN Jednostki J ON J.idn = t.jednostka
    LEFT JOIN kontrah K ON K.GUID = h.KontrGUID
  ORDER BY h.datawplywu DESC, h.Oferta //

CREATE OR REPLACE PROCEDURE web_offer_tools(p_action varchar(100), p2 varchar(255), p3 varchar(255),
                                            p_towr_guid varchar(38),
                                            p5 varchar(255), p6 varchar(255), p7 varchar(255))
  CASE p_action
    WHEN 'Get.Towr.History' THEN CALL _Offer_Goods_History(p_towr_guid);
    ELSE CALL _Raise_Unknown_Action('web_offer_tools', p_action);
  END CASE //

DELIMITER ;
