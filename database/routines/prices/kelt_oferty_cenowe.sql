-- A contractor's price list from a file: the workstation fills t_oferty, and its rows become his offers.

DELIMITER //

CREATE OR REPLACE PROCEDURE kelt_oferty_cenowe(p_action varchar(100), p_kontr_guid varchar(38), p3 varchar(255),
                                               p4 varchar(255), p5 varchar(255))
BEGIN
  CASE p_action
  WHEN 'IMPORT_CREATE_TEMP' THEN
    CREATE OR REPLACE TEMPORARY TABLE t_oferty (
      idn     int NOT NULL AUTO_INCREMENT PRIMARY KEY,
      Symbol  varchar(100) NOT NULL DEFAULT '',
      Nazwa   varchar(255) NOT NULL DEFAULT '',
      Cena    varchar(100) NOT NULL DEFAULT '',
      uwagi   text,
      idntowr char(38),
      KEY (idntowr)
    );
  WHEN 'IMPORT_FOR_KONTRAH' THEN
    CALL _Offers_Import(p_kontr_guid);
  WHEN 'IMPORT_DROP_TEMP' THEN
    DROP TEMPORARY TABLE IF EXISTS t_oferty;
  ELSE
    CALL _Raise_Unknown_Action('kelt_oferty_cenowe', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Offers_Import(p_contractor varchar(38))
BEGIN
  DECLARE v_unreadable varchar(255) DEFAULT
    (SELECT CONCAT(Symbol, ': "', Cena, '"') FROM t_oferty WHERE Cena NOT RLIKE '^[0-9]{1,12}([.][0-9]+)?$' LIMIT 1);
  DECLARE v_changed, v_added int;
  CALL _Require_Transaction();
  IF v_unreadable IS NOT NULL THEN
    CALL _Raise(CONCAT('Nieczytelna cena w pliku, symbol ', v_unreadable));
  END IF;

  -- His own symbol counts first. One that fits several goods says nothing; withdrawn ones leave theirs to their
  -- successors.
  UPDATE t_oferty i SET i.idntowr = COALESCE(
    (SELECT MIN(o.idntowr) FROM oferty o JOIN TowrNg t ON t.GUID = o.idntowr AND t.deleted = 0
     AND t.promocja_status <> 2
     WHERE o.kontrGUID = p_contractor AND o.symbol = i.Symbol
     HAVING COUNT(DISTINCT o.idntowr) = 1),
    (SELECT MIN(t.GUID) FROM TowrNg t WHERE t.symbol = i.Symbol AND t.deleted = 0 AND t.promocja_status <> 2
     HAVING COUNT(*) = 1),
    (SELECT MIN(t.GUID) FROM TowrNg t WHERE t.symboludost = i.Symbol AND t.deleted = 0 AND t.promocja_status <> 2
     HAVING COUNT(*) = 1))
  WHERE i.Symbol NOT IN ('', '?');

  -- Of goods that the file names twice the later line holds.
  CREATE OR REPLACE TEMPORARY TABLE t_offered (PRIMARY KEY (idntowr)) AS
    SELECT idntowr, MAX(idn) AS idn FROM t_oferty WHERE idntowr IS NOT NULL GROUP BY idntowr;

  -- The file has the price of one; an offer may be for a hundred. The offer that holds takes it, as others may be in
  -- another currency. Where none is valid any more, the newest holds anew, without end and without the discount that it
  -- had.
  UPDATE oferty o
    JOIN (SELECT f.idn, f.idntowr, IFNULL(f.DataDo < CURRENT_DATE, FALSE) AS ended,
                 ROW_NUMBER() OVER (PARTITION BY f.idntowr
                                    ORDER BY f.idn <=> _Offer_On(f.idntowr, p_contractor, CURRENT_DATE) DESC,
                                    IFNULL(f.DataDo < CURRENT_DATE, FALSE), f.dataoferty DESC, f.idn DESC) AS nr
          FROM oferty f JOIN t_offered n ON n.idntowr = f.idntowr
          WHERE f.kontrGUID = p_contractor AND f.`status` = 0) r ON r.idn = o.idn AND r.nr = 1
    JOIN t_offered n ON n.idntowr = r.idntowr JOIN t_oferty i ON i.idn = n.idn
  SET o.cena = ROUND(CAST(i.Cena AS decimal(30,12)) * IF(o.cenazaile = 0, 1, o.cenazaile), 6),
      o.dataoferty = CURRENT_DATE,
      o.DataDo = IF(r.ended, NULL, o.DataDo), o.rabat = IF(r.ended, 0, o.rabat), o.uwagi = i.uwagi;
  SET v_changed = ROW_COUNT();

  INSERT INTO oferty (GUID, kontrGUID, idntowr, symbol, nazwa, cena, dataoferty, uwagi)
    SELECT _New_GUID(), p_contractor, i.idntowr, i.Symbol, i.Nazwa,
           ROUND(CAST(i.Cena AS decimal(30,12)), 6), CURRENT_DATE, i.uwagi
    FROM t_offered n JOIN t_oferty i ON i.idn = n.idn
    WHERE NOT EXISTS (SELECT 1 FROM oferty o WHERE o.kontrGUID = p_contractor AND o.idntowr = n.idntowr
                      AND o.status = 0);
  SET v_added = ROW_COUNT();
  DROP TEMPORARY TABLE t_offered;

  SELECT CONCAT('Zmieniono: ', v_changed, ', dodano: ', v_added, ', nierozpoznane: ', COUNT(*)) AS status
  FROM t_oferty WHERE idntowr IS NULL;
END //

DELIMITER ;
