-- The purchase prices that a saved document brings: into the price list and onto the goods cards, as far as the clerk
-- agrees in masterdata/pricelists/C_CenyRabaty.cpp.

DELIMITER //

CREATE OR REPLACE PROCEDURE C_Kelt_xxNgPo_CenyRabaty(p_action varchar(100), p_kind varchar(10), p_buffer varchar(10),
                                                     p_doc_guid varchar(38), p5 varchar(255), p6 boolean, p7 boolean,
                                                     p8 boolean, p9 varchar(255), p10 varchar(255))
BEGIN
  CASE p_action
  WHEN 'WriteCenaZakupu.CzyDokumentMaCenyDoZapisu' THEN
    CALL _Purchase_Prices_Find(p_doc_guid);
    SELECT COUNT(*) AS AResult FROM t_WriteCenaZakupu;
  WHEN 'WriteCenaZakupu.PrepareList' THEN CALL _Purchase_Prices_Find(p_doc_guid);
  WHEN 'WriteCenaZakupu.PrzepiszCeny' THEN CALL _Purchase_Prices_Take();
  ELSE CALL _Raise_Unknown_Action('C_Kelt_xxNgPo_CenyRabaty', p_action);
  END CASE;
END //

-- Only a price that is worked out is rounded.
CREATE OR REPLACE FUNCTION _Price_At_Home(p_price decimal(18,6), p_rate decimal(18,6))
  RETURNS decimal(18,6) READS SQL DATA
  RETURN IF(p_rate = 1, p_price, ROUND(p_price * p_rate, _Company_Number('OPNGINFOPATH', 'CenyPrecision', 2))) //

-- The purchase prices that differ from what is known, of each goods the last. What goes back brings none; an invoice
-- for delivery notes has theirs. Where the goods have been bought since, also on the same day, theirs is an old price:
-- nobody is led to take it.
CREATE OR REPLACE PROCEDURE _Purchase_Prices_Find(p_document varchar(38))
BEGIN
  DECLARE v_places int DEFAULT _Company_Number('OPNGINFOPATH', 'CenyPrecision', 2);
  DECLARE v_listed boolean DEFAULT _Company_Number('OPNGINFOPATH', 'Cena_przed_rabatem_do_cen_zakupu', 0);
  CREATE OR REPLACE TEMPORARY TABLE t_WriteCenaZakupu (
    idntowr     char(38) PRIMARY KEY,
    checked     tinyint NOT NULL DEFAULT 1 COMMENT '1 taken, 2 onto the card alone; proposed: 0 for an old price',
    TowrSymb    varchar(100),
    TowrNazwa   varchar(255),
    CenaNet     decimal(18, 6) COMMENT 'of the document, in its currency',
    Cena_zakupu decimal(18, 6) COMMENT 'known so far, in the same',
    Waluta      int,
    kurs        decimal(18, 6),
    RodzajNazwa varchar(100),
    NrDokFin    varchar(100),
    NrDokMag    varchar(100)
  );
  INSERT INTO t_WriteCenaZakupu
    SELECT d.idntowr,
           NOT EXISTS (SELECT 1 FROM oppo l JOIN opng m ON m.GUID = l.idnoper JOIN operdoc s ON s.rodzaj = m.rodzaj
                       WHERE l.idntowr = d.idntowr AND l.ilosc > 0 AND l.cenanet > 0.0001 AND m.deleted = 0
                         AND s.Partner = 2 AND s.StockDir = 0 AND s.SubType = 0
                         AND (m.datawystaw, m.idn) > (d.datawystaw, d.idn)),
           d.towrsymb, d.towrnazwa, d.price, c.cena, d.Waluta, d.kurs, k.opis, d.nrdokfin, d.nrdokmag
    FROM (SELECT p.idntowr, p.towrsymb, p.towrnazwa, n.Waluta, p.kurs, n.rodzaj, n.nrdokfin, n.nrdokmag,
                 w.datawystaw, w.idn,
                 IF(v_listed OR p.ilosc = 0 OR p.rabat = 0, p.cenanet,
                    ROUND(p.wartnetWal / p.ilosc, v_places)) AS price,
                 ROW_NUMBER() OVER (PARTITION BY p.idntowr
                                    ORDER BY w.datawystaw DESC, w.idn DESC, p.LP DESC, p.idn DESC) AS nr
          FROM opng n JOIN oppo p ON p.idnoper = p_document OR p.idnoperfin = p_document
            JOIN opng w ON w.GUID = p.idnoper JOIN operdoc b ON b.rodzaj = n.rodzaj
          WHERE n.GUID = p_document AND b.Partner = 2 AND b.StockDir = 0 AND b.SubType = 0 AND ABS(p.cenanet) > 0.0001
            AND p.ilosc >= 0 AND p.idntowr <> ''
            AND (p.idnoperfin = p.idnoper OR p.idnWZ <> '')) d
      JOIN TowrNg t ON t.GUID = d.idntowr
      LEFT JOIN operdoc k ON k.rodzaj = d.rodzaj
      LEFT JOIN cennik c ON c.idntowr = d.idntowr AND c.czyzakup = 1 AND c.klasa = 0 AND c.waluta = d.Waluta
    WHERE d.nr = 1
      AND (c.idn IS NULL OR ABS(c.cena - d.price) >= 0.01
           OR ABS(t.cenazkpnet - _Price_At_Home(d.price, d.kurs)) >= 0.01);
END //

CREATE OR REPLACE PROCEDURE _Purchase_Prices_Take()
BEGIN
  CALL _Require_Transaction();
  INSERT INTO cennik (guid, idntowr, czyzakup, klasa, waluta, cena, waznoscod, waznoscdo)
    SELECT _New_GUID(), idntowr, 1, 0, Waluta, CenaNet, CURRENT_DATE, CURRENT_DATE + INTERVAL 365 DAY
    FROM t_WriteCenaZakupu WHERE checked = 1 ORDER BY idntowr
    ON DUPLICATE KEY UPDATE cena = VALUES(cena);
  UPDATE TowrNg t JOIN t_WriteCenaZakupu w ON w.idntowr = t.GUID AND w.checked > 0
    SET t.cenazkpnet = _Price_At_Home(w.CenaNet, w.kurs);
END //

DELIMITER ;
