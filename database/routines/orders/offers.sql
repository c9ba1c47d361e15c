-- Versions of an offer: only positions whose version is that of the header are offered now. What was sent is kept under
-- -1 - version until the offer is changed, and is its former version from then on. The terms that went with it stand in
-- zmng_wersje.

DELIMITER //

-- Somebody else than the house has seen that version, or (NULL) the present one.
CREATE OR REPLACE PROCEDURE zmng_Offer_Sent(p_order varchar(38), p_version int)
BEGIN
  DECLARE v_version int;
  CALL _Require_Transaction();
  SELECT MAX(wersja) INTO v_version FROM zmng WHERE GUID = p_order AND rodzaj = 87 FOR UPDATE;
  IF IFNULL(p_version, v_version) = v_version
    AND NOT EXISTS (SELECT 1 FROM zmpo WHERE idnNG = p_order AND wersja = -1 - v_version) THEN
    CREATE OR REPLACE TEMPORARY TABLE t_offer_sent SELECT * FROM zmpo WHERE idnNG = p_order AND wersja = v_version;
    UPDATE t_offer_sent SET idn = 0, GUID = _New_GUID(), wersja = -1 - v_version;
    INSERT INTO zmpo SELECT * FROM t_offer_sent ORDER BY Lp;
    DROP TEMPORARY TABLE t_offer_sent;
    REPLACE INTO zmng_wersje (GUID, wersja, PlatnoscStr, terminrealizacji, WalutaStr)
      SELECT GUID, wersja, PlatnoscStr, terminrealizacji, WalutaStr FROM v_crm_offers WHERE GUID = p_order;
  END IF;
END //

CREATE OR REPLACE FUNCTION _Offered(p_order varchar(38), p_version int) RETURNS longtext READS SQL DATA
  RETURN (SELECT GROUP_CONCAT(CONCAT_WS('|', Lp, idntowr, towrnazwa, uwagi, jednostka, ilosc, cenanet, rabat,
                                        WartnetWal, idnvat, DATE(terminrealizacji))
                              ORDER BY Lp, idntowr, ilosc SEPARATOR '\n')
          FROM zmpo WHERE idnNG = p_order AND wersja = p_version) //

CREATE OR REPLACE PROCEDURE _Offer_Saved(p_order varchar(38))
BEGIN
  DECLARE v_version int DEFAULT (SELECT wersja FROM zmng WHERE GUID = p_order AND rodzaj = 87);
  IF v_version IS NOT NULL THEN
    -- it is worth what is offered
    CALL _Event_Money_Changed((SELECT IFNULL(MAX(GUID), '') FROM crm_commisions WHERE GUID = p_order));
    IF _Offered(p_order, -1 - v_version) <> IFNULL(_Offered(p_order, v_version), '')
       OR EXISTS (SELECT 1 FROM zmng_wersje w JOIN v_crm_offers o ON o.GUID = w.GUID AND o.wersja = w.wersja
                  WHERE w.GUID = p_order AND NOT (w.PlatnoscStr, w.terminrealizacji, w.WalutaStr)
                                              <=> (o.PlatnoscStr, DATE(o.terminrealizacji), o.WalutaStr)) THEN
      UPDATE zmpo SET wersja = v_version + 1 WHERE idnNG = p_order AND wersja = v_version;
      UPDATE zmpo SET wersja = v_version WHERE idnNG = p_order AND wersja = -1 - v_version;
      UPDATE zmng SET wersja = v_version + 1 WHERE GUID = p_order;
    END IF;
  END IF;
END //

DELIMITER ;
