-- What the shop floor asks of orders and events.

DELIMITER //

-- The order of a sub-order; an order is its own.
CREATE OR REPLACE FUNCTION crm_GetZlecenie_ForCase_GUID(p_guid varchar(38)) RETURNS varchar(38) READS SQL DATA
  RETURN IFNULL((SELECT IF(C.PodRodzaj = 1 AND Z.GUID IS NOT NULL, Z.GUID, C.GUID)
                 FROM crm_commisions C LEFT JOIN crm_commisions Z ON Z.GUID = C.ParentGUID AND Z.Rodzaj = 12
                 WHERE C.GUID = p_guid AND C.Rodzaj = 12), '') //

-- An event under an order, made by the user and numbered by itself. It says nothing of the order's state.
CREATE OR REPLACE FUNCTION crm_Create_Commision(p_guid varchar(38), p_rodzaj int, p_podrodzaj int, p4 varchar(255),
    p5 varchar(255), p6 int, p_temat text, p8 varchar(255), p_order_guid varchar(38), p10 varchar(255),
    p11 varchar(255),
    p12 varchar(255), p13 varchar(255)) RETURNS varchar(38) MODIFIES SQL DATA
BEGIN
  IF @session.CurrOsobaGUID IS NULL THEN
    CALL _Raise('Nikt nie jest zalogowany.');
  END IF;
  CALL crm_LockTree();
  IF NOT EXISTS (SELECT 1 FROM v_crm_live WHERE GUID = p_order_guid) THEN
    CALL _Raise('Nie ma takiego zlecenia.');
  END IF;
  INSERT INTO crm_commisions (GUID, Rodzaj, PodRodzaj, Temat, Data, StartTime, EndTime, `Status`, ParentGUID, case_guid,
                              no_participate_in_calc_parent)
    VALUES (p_guid, p_rodzaj, p_podrodzaj, LEFT(p_temat, 255), NOW(), CURRENT_DATE, CURRENT_DATE, 1, p_order_guid,
            p_order_guid, 1);
  UPDATE crm_commisions SET nrwewn = idn WHERE GUID = p_guid;
  INSERT INTO crm_commision_link (Link_From, Link_To, Link_Typ) VALUES (p_guid, p_order_guid, 1)
    ON DUPLICATE KEY UPDATE Link_Typ = 1;
  DO crm_Insert_crm_usr_links(p_guid, @session.CurrOsobaGUID, 0, 0);
  CALL _Events_Climb(p_guid);
  RETURN p_guid;
END //

DELIMITER ;
