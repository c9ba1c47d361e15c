-- What the goods of a position bring: what they are called, their rate of VAT, categories and remarks. Their price is
-- found by _Buffer_Take_Price.

DELIMITER //

-- Goods of a document realise an ordered position when it orders them, or what they are the substitute of.
CREATE OR REPLACE FUNCTION _Is_Ordered_Goods(p_position varchar(38), p_goods char(38)) RETURNS boolean READS SQL DATA
  RETURN EXISTS (SELECT 1 FROM zmpo z WHERE z.GUID = p_position AND (z.idntowr = p_goods OR EXISTS (
    SELECT 1 FROM zamienniki s WHERE s.typ = 'ZAMIENNIK'
      AND (s.idntowr = z.idntowr AND s.idntowr2 = p_goods OR s.idntowr = p_goods AND s.idntowr2 = z.idntowr)))) //

-- How many main units make one auxiliary unit of goods that have one: p_l of these are p_m main ones.
CREATE OR REPLACE FUNCTION _Auxiliary_Unit(p_unit int, p_l decimal(18,6), p_m decimal(18,6)) RETURNS decimal(24,12)
  DETERMINISTIC NO SQL
  RETURN IF(p_unit > 0 AND p_l > 0 AND p_m > 0, _Quotient(p_m, p_l), 0) //

-- The cards of positions in t_buffer_goods: of those whose goods were typed since, or of the tagged ones. Whoever saves
-- holds his goods, so they are read here without waiting for him, and never joined to what is written.
CREATE OR REPLACE PROCEDURE _Buffer_Read_Goods(p_guid varchar(38), p_tagged boolean)
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_goods (PRIMARY KEY (GUID))
    SELECT p.GUID, p.dane_towaru = '' AS is_new, p.dane_towaru = ''
      OR EXISTS (SELECT 1 FROM oppo d WHERE d.GUID = p.GUID_dostawy AND d.idntowr = p.idntowr) AS has_delivery,
           p.dane_towaru = '' OR _Is_Ordered_Goods(p.GUIDzm, p.idntowr) AS is_ordered, p.dane_towaru = ''
             OR _Is_Ordered_Goods(p.GUID_ZmPo_MM, p.idntowr) AS is_moved_for,
           p.dane_towaru = '' AND (p.cenanet, p.cenabrt, p.wartnetWal, p.wartbrt) <> (0, 0, 0, 0) AS is_priced,
           g.symbol, g.Nazwa, g.SymbolProducenta, g.symboludost, g.NazwaUProducenta, g.jednostka,
           _Position_Type(g.usluga, g.symbol) AS usluga,
           _Vat_Of_Goods(g.vat, n.datasprzed, n.rodzaj, n.rodzaj2, n.RV_Id) AS vat, g.ilewopakowaniu,
           _Auxiliary_Unit(g.jednostka_pom, g.przelicznik_l, g.przelicznik_m) AS przelicznik_jedn_pom,
           g.katcol0, g.katcol1, g.katcol2, g.katcol3, g.katcol4, g.cena_minimalna, g.pkwiu, g.opakowanie_zwrotne,
           LEFT(COALESCE(NULLIF(g.info, ''),
                         IF(k.OfOrder, (SELECT z.nr_zlecenia FROM zlec z WHERE z.GUID = n.zlecenieGUID), NULL), ''),
                         255) AS info,
           LEFT(IFNULL(g.info2, ''), 255) AS info2, LEFT(IFNULL(g.info3, ''), 255) AS info3,
           LEFT(IFNULL(g.info4, ''), 255) AS info4, w.kg, g.min_ord_quant,
           IF(k.Abroad AND k.grupa = 1, g.stawkacla, p.stawkacla) AS stawkacla, g.oplata_produktowa,
           IF(k.StockDir = 0 AND k.Side = 0, g.dni_waznosci, 0) AS dni_waznosci, -- what was in stock has its date
           n.KatCol0 AS header0, n.KatCol1 AS header1, n.KatCol2 AS header2, n.KatCol3 AS header3, n.KatCol4 AS header4,
           o.nazwa AS offer_name, IF(p.TypSymbolow = 4 AND IFNULL(o.symbole_alternatywne, '') <> '',
                                     SUBSTRING_INDEX(REPLACE(o.symbole_alternatywne, '\r', '\n'), '\n', 1),
                                     o.symbol) AS offer_symbol
    FROM oppo_e p JOIN opng_e n ON n.GUID = p.idnoper JOIN operdoc k ON k.rodzaj = n.rodzaj
      JOIN TowrNg g ON g.GUID = p.idntowr JOIN v_towr_kg w ON w.GUID = g.GUID
      LEFT JOIN oferty o ON p.TypSymbolow IN (3, 4) AND o.idn = (
        SELECT f.idn FROM oferty f WHERE f.idntowr = p.idntowr AND f.kontrGUID <> ''
          AND f.kontrGUID IN (n.KontrGUID, n.platnikGUID, _Offer_Group(n.KontrGUID, p.TypSymbolow))
        ORDER BY FIELD(f.kontrGUID, n.KontrGUID, n.platnikGUID, f.kontrGUID) LIMIT 1)
    WHERE p.idnoper = p_guid AND p.guidkorpo = '' AND IF(p_tagged, p.tag > 0, p.idntowr <> p.dane_towaru) //

-- The offers of a contractor's group hold for him too, but for their alternative symbols.
CREATE OR REPLACE FUNCTION _Offer_Group(p_contractor varchar(38), p_symbols int) RETURNS char(38) READS SQL DATA
  RETURN IF(p_symbols = 3, IFNULL((SELECT grupaGUID FROM kontrah WHERE GUID = p_contractor), ''), '') //

-- Positions are called as the one before them, else as the contractor wants it, or the company where there is none.
CREATE OR REPLACE PROCEDURE _Buffer_Begin_Symbols(p_guid varchar(38))
BEGIN
  DECLARE v_symbols int;
  SELECT COALESCE((SELECT TypSymbolow FROM oppo_e WHERE idnoper = p_guid AND dane_towaru <> ''
                   ORDER BY LP DESC LIMIT 1), k.TypSymbolow,
                  _Company_Number('OPNGINFOPATH', 'Domyslny typ symbolow towarowych', 0))
    INTO v_symbols FROM opng_e n LEFT JOIN kontrah k ON k.GUID = n.KontrGUID WHERE n.GUID = p_guid;
  IF v_symbols <> 0 THEN
    UPDATE oppo_e FORCE INDEX (idnoper) SET TypSymbolow = v_symbols
      WHERE idnoper = p_guid AND dane_towaru = '' AND TypSymbolow = 0;
  END IF;
END //

-- Positions whose goods were typed since: delivery, recipe, serial numbers, pieces and the quantity due were those of
-- the former goods. Of a new one stays what was written together with its goods: a price, a day, a remark, and
-- categories unless the header's are forced upon all.
CREATE OR REPLACE PROCEDURE _Buffer_Take_Goods(p_guid varchar(38))
BEGIN
  DECLARE v_charges_fee boolean DEFAULT _Company_Number('OPNGINFOPATH', 'naliczanie_oplaty_produktowej', 0);
  DECLARE v_forced boolean DEFAULT _Company_Number('', 'Wymus_przepisywanie_katcol_do_poz', 1);
  DECLARE v_found boolean;
  SELECT EXISTS (SELECT 1 FROM oppo_e WHERE idnoper = p_guid AND idntowr <> '' AND idntowr <> dane_towaru
                 AND guidkorpo = '') INTO v_found;
  IF v_found THEN
    CALL _Buffer_Begin_Symbols(p_guid);
    CALL _Buffer_Read_Goods(p_guid, FALSE);
    UPDATE t_buffer_goods g STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = g.GUID
      SET p.Jednostka = g.jednostka, p.usluga = g.usluga, p.IdnVat = g.vat, p.ilewopakowaniu = g.ilewopakowaniu,
          p.przelicznik_jedn_pom = g.przelicznik_jedn_pom, p.kat5 = g.katcol0, p.kat6 = g.katcol1,
          p.kat7 = g.katcol2, p.kat8 = g.katcol3, p.kat9 = g.katcol4, p.cena_minimalna = g.cena_minimalna,
          p.pkwiu = g.pkwiu,
          p.opakowanie_zwrotne = g.opakowanie_zwrotne,
          p.info = IF(g.info = '' OR g.is_new AND p.info <> '', p.info, g.info), p.info2 = g.info2, p.info3 = g.info3,
          p.info4 = g.info4,
          p.waga_jedn = g.kg, p.min_ord_quant = g.min_ord_quant, p.stawkacla = g.stawkacla,
          p.oplata_produktowa = IF(v_charges_fee, g.oplata_produktowa, p.oplata_produktowa),
          p.termin_waznosci = CASE WHEN g.is_new AND p.termin_waznosci IS NOT NULL THEN p.termin_waznosci
                                   WHEN g.dni_waznosci > 0 THEN CURRENT_DATE + INTERVAL g.dni_waznosci DAY END,
          p.kat0 = IF(g.header0 = -1 OR NOT v_forced AND (p.kat0 <> 0 OR NOT g.is_new), p.kat0, g.header0),
          p.kat1 = IF(g.header1 = -1 OR NOT v_forced AND (p.kat1 <> 0 OR NOT g.is_new), p.kat1, g.header1),
          p.kat2 = IF(g.header2 = -1 OR NOT v_forced AND (p.kat2 <> 0 OR NOT g.is_new), p.kat2, g.header2),
          p.kat3 = IF(g.header3 = -1 OR NOT v_forced AND (p.kat3 <> 0 OR NOT g.is_new), p.kat3, g.header3),
          p.kat4 = IF(g.header4 = -1 OR NOT v_forced AND (p.kat4 <> 0 OR NOT g.is_new), p.kat4, g.header4),
          p.cenanet = IF(g.is_priced, p.cenanet, 0),
          p.cenabrt = IF(g.is_priced, p.cenabrt, 0),
          p.Rodzaj_Przeliczenia = IF(g.is_priced OR p.Rodzaj_Przeliczenia NOT IN (1, 2, 4, 6), p.Rodzaj_Przeliczenia,
                                     0),
          p.Iloscdo = IF(g.is_ordered OR g.has_delivery, p.Iloscdo, 0),
          p.GUIDzm = IF(g.is_ordered, p.GUIDzm, ''), p.GUID_ZmPo_MM = IF(g.is_moved_for, p.GUID_ZmPo_MM, ''),
          p.GUID_dostawy = IF(g.has_delivery, p.GUID_dostawy, ''), p.RecepturaGuid = IF(g.is_new, p.RecepturaGuid, ''),
          p.nrseryjny = IF(g.has_delivery, p.nrseryjny, ''), p.dane_towaru = p.idntowr;
    DELETE i FROM t_buffer_goods g
      STRAIGHT_JOIN oppo_instancje_e i FORCE INDEX (guid_oppo_guid_instancji) ON i.guid_oppo = g.GUID
        WHERE NOT g.is_new;
    CALL _Buffer_Take_Symbols();
    IF (SELECT rodzaj FROM opng_e WHERE GUID = p_guid) = 39 THEN
      CALL _Buffer_Take_Books(p_guid);
    ELSE
      FOR p IN (SELECT GUID FROM t_buffer_goods WHERE NOT is_priced) DO
        CALL _Buffer_Take_Price(p.GUID, FALSE);
      END FOR;
    END IF;
  END IF;
END //

-- What the books have of the goods on that day, without the document itself.
CREATE OR REPLACE FUNCTION _Books_On(p_goods varchar(38), p_warehouse int, p_day date, p_document varchar(38))
  RETURNS decimal(18,6) READS SQL DATA
  RETURN (SELECT IFNULL(SUM(ilosc), 0) FROM oppo_mag
          WHERE idntowr = p_goods AND magazyn = p_warehouse AND datawplywu <= p_day AND IdnOper <> p_document) //

-- What is counted is held against the books, once for all positions of the goods, and is worth what it was bought for.
CREATE OR REPLACE PROCEDURE _Buffer_Take_Books(p_guid varchar(38))
BEGIN
  DECLARE v_evidence boolean DEFAULT _Company_Number('', 'PrzypisywacCenyEwidDoINWENT', 0);
  DECLARE v_books, v_price decimal(18,6);
  FOR p IN (SELECT e.GUID, e.idntowr, e.usluga FROM t_buffer_goods g JOIN oppo_e e ON e.GUID = g.GUID ORDER BY e.LP) DO
    SELECT IF(p.usluga > 0
              OR EXISTS (SELECT 1 FROM oppo_e o WHERE o.idnoper = p_guid AND o.idntowr = p.idntowr
                         AND o.GUID <> p.GUID), 0,
              _Books_On(p.idntowr, IF(n.zmagazynu = 0, n.domagazynu, n.zmagazynu), n.datawplywu, p_guid)),
           IF(v_evidence, t.cenaewid, _Cost_Of_Goods(t.GUID, t.cenazkpnet))
      INTO v_books, v_price FROM opng_e n JOIN TowrNg t ON t.GUID = p.idntowr WHERE n.GUID = p_guid;
    UPDATE oppo_e FORCE INDEX (GUID)
      SET iloscjest = IF(iloscjest = 0, ilosc, iloscjest), iloscbylo = v_books, Iloscdo = v_books,
          ilosc = iloscjest - v_books, cenanet = IF(cenanet = 0, v_price, cenanet) WHERE GUID = p.GUID;
  END FOR;
END //

-- A document for export or import carries no VAT, a bill is not taxed, and the rates of 23 % and 8 % began in 2011.
CREATE OR REPLACE FUNCTION _Vat_Of_Goods(p_vat int, p_day date, p_kind int, p_becomes int, p_register int)
  RETURNS int READS SQL DATA
BEGIN
  DECLARE v_abroad boolean DEFAULT (SELECT Abroad FROM operdoc WHERE rodzaj = IF(p_kind = 10, p_becomes, p_kind));
  IF _Company_Number('OPNGINFOPATH', 'ZmienianaIdnVatNaZeroDlaFvWalutowych', 1) THEN
    IF v_abroad THEN
      RETURN IF(p_vat = 5 AND p_kind <> 10, 5, 2);
    ELSEIF p_kind = 5 AND p_register = 2028 THEN
      RETURN 8;
    ELSEIF p_kind = 6 THEN
      RETURN 5;
    END IF;
  END IF;
  RETURN IF(p_day < '2011-01-01', CASE p_vat WHEN 15 THEN 0 WHEN 16 THEN 1 ELSE p_vat END, p_vat);
END //

-- A delivery note is to become another kind of invoice, abroad or at home: without VAT, whatever was typed before, or
-- with that of the goods.
CREATE OR REPLACE PROCEDURE _Buffer_Follow_Export(p_guid varchar(38))
BEGIN
  DECLARE v_exports boolean;
  SELECT k.Abroad INTO v_exports FROM opng_e n JOIN operdoc k ON k.rodzaj = n.rodzaj2 WHERE n.GUID = p_guid;
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_vat_of_goods (PRIMARY KEY (GUID)) ENGINE = MEMORY
    SELECT p.GUID, IF(v_exports, 2, _Vat_Of_Goods(g.vat, n.datasprzed, n.rodzaj, n.rodzaj2, n.RV_Id)) AS vat
    FROM oppo_e p JOIN opng_e n ON n.GUID = p.idnoper JOIN TowrNg g ON g.GUID = p.idntowr
    WHERE p.idnoper = p_guid AND p.guidkorpo = '' AND p.idnWZ = '' AND IF(v_exports, p.IdnVat <> 5, p.IdnVat = 2);
  UPDATE t_buffer_vat_of_goods t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID SET p.IdnVat = t.vat;
END //

-- The goods of t_buffer_goods as the position calls them: 0 by their own symbol, 1 the producer's, 2 the supplier's, 3
-- the contractor's offer, 4 its alternative.
CREATE OR REPLACE PROCEDURE _Buffer_Take_Symbols()
  UPDATE t_buffer_goods g STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = g.GUID
    SET p.towrsymb = CASE p.TypSymbolow WHEN 1 THEN g.SymbolProducenta WHEN 2 THEN g.symboludost
                                        ELSE IFNULL(g.offer_symbol, g.symbol) END,
        p.towrnazwa = IF(p.TypSymbolow IN (1, 2) AND g.NazwaUProducenta <> '', g.NazwaUProducenta,
                         IFNULL(g.offer_name, g.Nazwa)) //

DELIMITER ;
