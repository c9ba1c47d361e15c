-- What the server works out for a saved document. Run twice, it changes nothing.

DELIMITER //

-- The sums of the documents in t_val_documents. Somebody who values other goods may be changing other positions of the
-- same documents, so their headers are locked before their positions are read.
CREATE OR REPLACE PROCEDURE _Ng_Sum_Documents()
BEGIN
  DECLARE v_locked int;
  CREATE OR REPLACE TEMPORARY TABLE t_ng_in_order ENGINE = MEMORY SELECT GUID FROM t_val_documents ORDER BY GUID;
  SELECT COUNT(*) INTO v_locked
    FROM t_ng_in_order t STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = t.GUID FOR UPDATE;
  CREATE OR REPLACE TEMPORARY TABLE t_ng_sums ENGINE = MEMORY
    SELECT t.GUID,
           (SELECT IFNULL(SUM(SIGN(p.ilosc) * p.wartmag), 0) FROM oppo p FORCE INDEX (idnoper) WHERE p.idnoper = t.GUID)
           + IFNULL(SUM(IF(f.idnoper <> t.GUID, SIGN(f.ilosc) * f.wartmag, 0)), 0) AS ewidenc,
           SUM(IF(f.usluga <> 8, f.wartnet, 0)) AS netto, SUM(IF(f.usluga = 8, f.wartnet, 0)) AS zaliczki,
           IFNULL(MAX(f.usluga <> 8), 0) AS sprzedano
    FROM t_val_documents t LEFT JOIN oppo f FORCE INDEX (idnoperfin) ON f.idnoperfin = t.GUID
    GROUP BY t.GUID;
  -- The net total of a sale that is counted from gross prices, or typed, differs by some grosze from its positions.
  UPDATE t_ng_sums t STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = t.GUID
    SET n.ewidenc = t.ewidenc,
        n.netto_bez_zaliczki = IF(n.grupaoper = 0 AND t.sprzedano, n.netto - t.zaliczki, t.netto);
  -- The events that they name, or that what they correct does, cost and earn something else now.
  INSERT INTO crm_money_changes (GUID)
    SELECT n.zlecenieGUID FROM t_val_documents t STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = t.GUID
      WHERE n.zlecenieGUID <> ''
    UNION
    SELECT IF(n.zlecenieGUID = '', f.zlecenieGUID, n.zlecenieGUID) AS event
      FROM t_val_documents t STRAIGHT_JOIN oppo k FORCE INDEX (idnoper) ON k.idnoper = t.GUID AND k.guidkorpo <> ''
        STRAIGHT_JOIN oppo p FORCE INDEX (GUID) ON p.GUID = k.guidkorpo
        STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = p.idnoper
        LEFT JOIN opng f FORCE INDEX (GUID) ON f.GUID = p.idnoperfin -- the invoice of a delivery note
      HAVING event <> '';
  FOR made IN (SELECT n.GUID FROM t_val_documents t STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = t.GUID
               WHERE n.zlecenieGUID <> '') DO
    CALL _Event_Money_Taken_From(made.GUID); -- products that had gone before they came in
  END FOR;
END //

CREATE OR REPLACE PROCEDURE _Ng_Value_Document(p_document varchar(38))
BEGIN
  CALL _Valuation_Begin();
  -- An invoice made from warehouse documents holds their positions. Others may name one that has been deleted.
  INSERT INTO t_val_documents
    SELECT GUID FROM opng WHERE GUID = p_document
    UNION SELECT idnoper FROM oppo FORCE INDEX (idnoperfin) WHERE idnoperfin = p_document
    UNION SELECT idnoper FROM oppo_wycena FORCE INDEX (idnoper) WHERE idnoper = p_document
    UNION SELECT k.idnoper FROM oppo_wycena w FORCE INDEX (idnoper)
      STRAIGHT_JOIN oppo_wycena k FORCE INDEX (zrodlo) ON k.zrodlo = w.idn
      WHERE w.idnoper = p_document AND NOT EXISTS (SELECT 1 FROM oppo p WHERE p.idn = w.idn);
  FOR document IN (SELECT GUID FROM t_val_documents) DO
    INSERT INTO t_val_now SELECT * FROM v_oppo_wycena WHERE idnoper = document.GUID;
    INSERT INTO t_val_before SELECT idn FROM oppo_wycena FORCE INDEX (idnoper) WHERE idnoper = document.GUID;
  END FOR;
  CALL _Valuation_Compare();
  IF EXISTS (SELECT 1 FROM t_val_changed) THEN
    CALL _Valuation_Run();
  END IF;
  UPDATE t_val_documents t STRAIGHT_JOIN oppo p FORCE INDEX (idnoper) ON p.idnoper = t.GUID
      LEFT JOIN t_val_now n ON n.idn = p.idn
    SET p.wartmag = 0, p.cenamag = 0, p.ilosczreal = 0, p.zrealizowana = 0, p.iloscpozost = 0, p.wartpozost = 0
    WHERE t.GUID = p_document AND n.idn IS NULL;
  CALL _Ng_Keep_Expiry(p_document);
  CALL _Ng_Sum_Documents();
END //

-- Goods that were in stock keep their expiry date, wherever they go: of several deliveries the earliest.
CREATE OR REPLACE PROCEDURE _Ng_Keep_Expiry(p_document varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_ng_expiry (PRIMARY KEY (idn)) ENGINE = MEMORY
    SELECT p.idn, MIN(d.termin_waznosci) AS termin_waznosci
    FROM oppo p FORCE INDEX (idnoper) STRAIGHT_JOIN oppo_rozchody r FORCE INDEX (PRIMARY) ON r.rozchod = p.idn
      STRAIGHT_JOIN oppo d FORCE INDEX (PRIMARY) ON d.idn = r.dostawa
    WHERE p.idnoper = p_document AND p.termin_waznosci IS NULL AND d.termin_waznosci IS NOT NULL GROUP BY p.idn;
  UPDATE t_ng_expiry t STRAIGHT_JOIN oppo p FORCE INDEX (PRIMARY) ON p.idn = t.idn
    SET p.termin_waznosci = t.termin_waznosci;
END //

-- Session tables with room for years of history are slow to make, so they get it only when the usual ones overflow.
CREATE OR REPLACE PROCEDURE _Ng_After_Apply(p_document varchar(38))
BEGIN
  DECLARE v_usual bigint DEFAULT @@max_heap_table_size;
  DECLARE table_is_full CONDITION FOR 1114;
  DECLARE EXIT HANDLER FOR table_is_full
  BEGIN
    ROLLBACK TO SAVEPOINT valuation;
    SET SESSION max_heap_table_size = 1 << 31;
    CALL _Ng_Value_Document(p_document);
    SET SESSION max_heap_table_size = v_usual;
  END;
  -- What comes back of goods that are never invoiced is not invoiced either.
  UPDATE oppo k FORCE INDEX (idnoper) STRAIGHT_JOIN oppo p FORCE INDEX (GUID) ON p.GUID = k.guidkorpo
    SET k.idnWZ = p.idnWZ, k.`localtime` = k.`localtime`
    WHERE k.idnoper = p_document AND k.guidkorpo <> '' AND k.idnWZ = ''
      AND p.idnWZ IN ('PROBY_REKLAMA', 'niefakturowana');
  SAVEPOINT valuation;
  CALL _Ng_Value_Document(p_document);
END //

-- All stock from nothing, some goods at a time: after positions were brought in from elsewhere.
CREATE OR REPLACE PROCEDURE _Ng_Value_All()
BEGIN
  DECLARE v_usual bigint DEFAULT @@max_heap_table_size;
  CALL _Require_Transaction();
  SET SESSION max_heap_table_size = 1 << 31;
  CREATE OR REPLACE TEMPORARY TABLE t_ng_batches (KEY (batch))
    SELECT idntowr, SUM(COUNT(*)) OVER (ORDER BY idntowr) DIV 5000 AS batch
    FROM (SELECT idntowr FROM oppo UNION ALL SELECT DISTINCT idntowr FROM oppo_wycena) goods GROUP BY idntowr;
  FOR part IN (SELECT DISTINCT batch FROM t_ng_batches ORDER BY batch) DO
    CALL _Valuation_Begin();
    INSERT INTO t_val_now
      SELECT v.* FROM t_ng_batches b STRAIGHT_JOIN v_oppo_wycena v ON v.idntowr = b.idntowr WHERE b.batch = part.batch;
    INSERT INTO t_val_changed
      SELECT w.idn FROM t_ng_batches b STRAIGHT_JOIN oppo_wycena w FORCE INDEX (kolejnosc) ON w.idntowr = b.idntowr
      WHERE b.batch = part.batch;
    INSERT IGNORE INTO t_val_changed SELECT idn FROM t_val_now;
    CALL _Valuation_Run();
  END FOR;
  -- Whatever value the stock was brought in with.
  UPDATE TowrPo s
    SET wartosc =
      (SELECT IFNULL(SUM(IF(w.domagazynu = s.magazyn, w.wartosc, 0) - IF(w.zmagazynu = s.magazyn, w.koszt, 0)), 0)
       FROM oppo_wycena w FORCE INDEX (kolejnosc) WHERE w.idntowr = s.idntowr);
  CALL _Valuation_Begin();
  INSERT INTO t_val_documents SELECT GUID FROM opng;
  CALL _Ng_Sum_Documents();
  DROP TEMPORARY TABLE t_ng_batches;
  SET SESSION max_heap_table_size = v_usual;
END //

CREATE OR REPLACE PROCEDURE kelt_ng_tools(p_action varchar(100), p_doc_guid varchar(38), p3 varchar(255),
                                          p4 varchar(255),
                                          p5 varchar(255), p6 varchar(255), p7 varchar(255))
  CASE p_action
    WHEN 'OPNG.after.apply' THEN CALL _Ng_After_Apply(p_doc_guid);
    WHEN 'OPNG.number' THEN CALL _Number_Saved_Document(p_doc_guid);
    WHEN 'ZMNG.after.apply' THEN
      CALL _Order_Hold_Changed(p_doc_guid);
      CALL _Groups_Keep('zmpo', p_doc_guid);
      CALL _Plan_Order_Changed(p_doc_guid);
      CALL _Plan_Share_Out(p_doc_guid, TRUE);
      CALL _Plan_Follow_Days(p_doc_guid);
      CALL _Order_Count_Positions(p_doc_guid);
      CALL _Offer_Saved(p_doc_guid);
      CALL _Ng_After_Apply(p_doc_guid);
      CALL _Number_Saved_Order(p_doc_guid);
    WHEN 'VALUE.ALL' THEN CALL _Ng_Value_All();
    ELSE CALL _Raise_Unknown_Action('kelt_ng_tools', p_action);
  END CASE //

DELIMITER ;
