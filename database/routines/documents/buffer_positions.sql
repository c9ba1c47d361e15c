-- What the positions editor has the server do with many positions of the buffer at once.

DELIMITER //

-- p_value says what becomes of the positions tagged, or with p_all = '1' of all. One that stands on an invoice stays as
-- it is.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _po_e_dla_zaznaczonych(p_action varchar(100), p_kind varchar(10), p_doc_guid varchar(38),
                                                   p_value varchar(255),
                                                   p_all varchar(255), p6 varchar(255), p7 varchar(255))
BEGIN
  DECLARE v_number decimal(18,6) DEFAULT IF(p_value REGEXP '^ *-?[0-9]+([.][0-9]*)? *$', p_value, NULL);
  IF v_number IS NULL
    AND p_action NOT IN ('delete.for.tag', 'delete.for.untag', 'DeleteAllIloscIsZero', 'Nalicz_Ceny_i_Rabat',
                         'TerminRealizacji') THEN
    CALL _Raise(CONCAT('"', p_value, '" to nie liczba.'));
  END IF;
  CALL _ng_e_rec_do('Need.Update', p_doc_guid, '', '');
  UPDATE oppo_e FORCE INDEX (idnoper) SET tag = 0
    WHERE idnoper = p_doc_guid AND tag > 0 AND idnWZ NOT IN ('', 'PROBY_REKLAMA', 'niefakturowana')
      AND p_action NOT IN ('Katcole', 'delete.for.untag');
  CREATE OR REPLACE TEMPORARY TABLE t_tagged (PRIMARY KEY (GUID)) ENGINE = MEMORY
    SELECT GUID FROM oppo_e WHERE idnoper = p_doc_guid AND (tag > 0 OR p_all = '1')
      AND idnWZ IN ('', 'PROBY_REKLAMA', 'niefakturowana');
  CASE p_action
    WHEN 'SetRabatForTag' THEN CALL _Tagged_Discount(v_number, 0, 0, 0);
    WHEN 'ZwiekszRabatO' THEN CALL _Tagged_Discount(v_number, 1, 0, 0);
    WHEN 'ZwiekszRabatRazy' THEN CALL _Tagged_Discount(0, 1, v_number, 0);
    WHEN 'ZmienaRabatOdCenyZRabat' THEN CALL _Tagged_Discount(0, 1, 0, v_number);
    WHEN 'SetVatForTag' THEN UPDATE t_tagged t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID
      SET p.IdnVat = v_number;
    WHEN 'StawkaCelna' THEN UPDATE t_tagged t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID
      SET p.stawkacla = v_number;
    WHEN 'rodzaj_przeliczenia' THEN
      -- A gross price that is given stands before the discount, one that was worked out after it.
      UPDATE t_tagged t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID JOIN v_erp_vat v ON v.ID = p.IdnVat
        SET p.cenabrt = _Round_To(p.cenanet * (1 + v.`value`), 2)
          WHERE v_number IN (5, 7) AND p.Rodzaj_Przeliczenia NOT IN (5, 7) AND p.rabat <> 0;
      UPDATE t_tagged t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID
        SET p.Rodzaj_Przeliczenia = v_number;
    WHEN 'TerminRealizacji' THEN UPDATE t_tagged t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID
      SET p.TerminRealizacji = NULLIF(p_value, '');
    WHEN 'Katcole' THEN CALL _Tagged_Category(p_all, v_number, p_doc_guid);
    WHEN 'ZmianaSymbolu' THEN
      UPDATE t_tagged t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID SET p.TypSymbolow = v_number;
      CALL _Buffer_Read_Goods(p_doc_guid, TRUE);
      CALL _Buffer_Take_Symbols();
    WHEN 'ZmianaIdnCennika' THEN
      UPDATE t_tagged t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID SET p.idncennik = v_number;
      CALL _Tagged_Prices(TRUE);
    WHEN 'Nalicz_Ceny_i_Rabat' THEN CALL _Tagged_Prices(FALSE);
    WHEN 'delete.for.tag' THEN CALL _Tagged_Delete(p_doc_guid, 'tagged');
    WHEN 'delete.for.untag' THEN CALL _Tagged_Delete(p_doc_guid, 'others');
    WHEN 'DeleteAllIloscIsZero' THEN CALL _Tagged_Delete(p_doc_guid, 'zero');
    ELSE CALL _Raise_Unknown_Action('_po_e_dla_zaznaczonych', p_action);
  END CASE;
  CALL _Buffer_Compute(p_doc_guid);
END //

-- The discount becomes p_value, with p_keep more by it; more by p_times percent of itself; or such that the discounted
-- price falls by p_of_price percent. One that followed from the value is the given figure now.
CREATE OR REPLACE PROCEDURE _Tagged_Discount(p_value decimal(18,6), p_keep int, p_times decimal(18,6),
                                             p_of_price decimal(18,6))
  UPDATE t_tagged t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID
    SET p.rabat = IF(p_of_price <> 0
                     AND p.cenanet <> 0, 100 - (p.CenaNetWalzRab - p_of_price / 100 * p.CenaNetWalzRab) / p.cenanet *
                       100,
                     IF(p_keep, p.rabat + p.rabat * p_times / 100, 0) + p_value),
        p.Rodzaj_Przeliczenia = IF(p.Rodzaj_Przeliczenia = 2, 0, p.Rodzaj_Przeliczenia)
    WHERE p_of_price = 0 OR p.cenanet <> 0 //

CREATE OR REPLACE PROCEDURE _Tagged_Prices(p_of_class boolean)
  FOR p IN (SELECT GUID FROM t_tagged) DO
    CALL _Buffer_Take_Price(p.GUID, p_of_class);
  END FOR //

-- The fifth argument of the call names the column.
CREATE OR REPLACE PROCEDURE _Tagged_Category(p_column varchar(255), p_value int, p_guid varchar(38))
BEGIN
  DECLARE v_statement text DEFAULT CONCAT('UPDATE oppo_e FORCE INDEX (idnoper) SET ', p_column,
                                          ' = ? WHERE idnoper = ? AND tag > 0');
  IF p_column NOT REGEXP '^kat[0-9]$' THEN
    CALL _Raise_Unknown_Action('_po_e_dla_zaznaczonych', p_column);
  END IF;
  EXECUTE IMMEDIATE v_statement USING p_value, p_guid;
END //

-- What was issued from a position, or taken over from another document, keeps it.
CREATE OR REPLACE PROCEDURE _Tagged_Delete(p_guid varchar(38), p_which varchar(10))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_gone (PRIMARY KEY (GUID)) ENGINE = MEMORY
    SELECT GUID FROM oppo_e WHERE idnoper = p_guid AND wydano = 0 AND FullEditing <> 0 AND idnWZ = ''
      AND CASE p_which WHEN 'tagged' THEN tag > 0 WHEN 'others' THEN tag <= 0 ELSE ilosc = 0 END;
  DELETE i FROM t_gone g
    STRAIGHT_JOIN oppo_instancje_e i FORCE INDEX (guid_oppo_guid_instancji) ON i.guid_oppo = g.GUID;
  DELETE p FROM t_gone g STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = g.GUID;
END //

-- Numbered pieces are counted: a position is at least as many as it names.
CREATE OR REPLACE PROCEDURE _Buffer_Count_Pieces(p_guid varchar(38))
BEGIN
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  CREATE OR REPLACE TEMPORARY TABLE t_pieces (PRIMARY KEY (GUID)) ENGINE = MEMORY
    SELECT guid_oppo AS GUID, COUNT(*) AS pieces FROM oppo_instancje_e WHERE idnoper = p_guid GROUP BY guid_oppo;
  UPDATE t_pieces t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID SET p.ilosc = t.pieces
    WHERE p.ilosc < t.pieces;
  CALL _Buffer_Compute(p_guid);
END //

-- A position that was just as many goes down with them.
CREATE OR REPLACE PROCEDURE oppo_instancje_E_Let_Delete(p_action varchar(100), p_guid varchar(38), p3 varchar(255),
                                                        p4 varchar(255), p5 varchar(255))
BEGIN
  DECLARE v_document, v_position varchar(38);
  DECLARE v_pieces int;
  IF p_action <> '' THEN
    CALL _Raise_Unknown_Action('oppo_instancje_E_Let_Delete', p_action);
  END IF;
  SELECT MAX(idnoper), MAX(guid_oppo) INTO v_document, v_position FROM oppo_instancje_e WHERE GUID = p_guid;
  SELECT COUNT(*) INTO v_pieces FROM oppo_instancje_e WHERE guid_oppo = v_position;
  CALL _ng_e_rec_do('Need.Update', v_document, '', '');
  UPDATE oppo_e FORCE INDEX (GUID) SET ilosc = v_pieces - 1 WHERE GUID = v_position AND ilosc = v_pieces;
  DELETE FROM oppo_instancje_e WHERE GUID = p_guid;
  CALL _Buffer_Compute(v_document);
END //

-- New positions

-- Adds what is open of an ordered position, once, at its price and rate (p_prices 0), at its price and the rate of the
-- day (1) or at that of today's lists (2). The rate of an order in the document's own currency becomes that of the
-- document, while nothing else stands on it.
CREATE OR REPLACE PROCEDURE _Buffer_Take_Ordered(p_guid varchar(38), p_ordered varchar(38), p_prices int)
BEGIN
  DECLARE v_new char(38) DEFAULT _New_GUID();
  DECLARE v_open, v_rate decimal(18,6);
  DECLARE v_first, v_taken boolean;
  SELECT MAX(ROUND(ilosc - zrealizowano - zlecono, _Company_Number('OPNGINFOPATH', 'IloscPrecision', 2))) INTO v_open
    FROM zmpo WHERE GUID = p_ordered;
  SELECT COUNT(*) = 0, IFNULL(SUM(GUIDzm = p_ordered), 0) > 0 INTO v_first, v_taken FROM oppo_e WHERE idnoper = p_guid;
  IF NOT IFNULL(v_open > 0, FALSE) THEN
    CALL _Raise('Ta pozycja zamówienia jest już zrealizowana.');
  ELSEIF v_taken THEN
    CALL _Raise('Ta pozycja zamówienia jest już w tym dokumencie.');
  END IF;
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  IF p_prices = 0 AND v_first THEN
    UPDATE opng_e n JOIN zmpo z ON z.GUID = p_ordered JOIN zmng o ON o.GUID = z.idnNG AND o.waluta = n.Waluta
      SET n.kurs = z.kurs, n.kurs_rozliczen = IF(n.Waluta_rozliczen = n.Waluta, z.kurs, n.kurs_rozliczen),
          n.tabela_kursow = IF(z.kurs = o.kurs, o.tabela_kursow, ''),
          n.datawaluty = IF(z.kurs = o.kurs, IFNULL(o.datawaluty, o.datawystaw), o.datawystaw)
        WHERE n.GUID = p_guid AND n.Waluta <> 0 AND z.kurs <> 0;
  END IF;
  SELECT CASE WHEN o.waluta = n.Waluta THEN n.kurs WHEN p_prices = 0 AND z.kurs <> 0 THEN z.kurs
              ELSE _Rate_Before(o.waluta, n.Idn_tab_kurs, _Rate_Day(n.rodzaj, n.datawystaw, n.datasprzed)) END
    INTO v_rate FROM opng_e n JOIN zmpo z ON z.GUID = p_ordered JOIN zmng o ON o.GUID = z.idnNG WHERE n.GUID = p_guid;
  -- The goods leave the warehouse that they were ordered from, or enter the one that they were ordered for.
  INSERT INTO oppo_e (GUID, idnoper, idnoperfin, LP, idntowr, ilosc, GUIDzm, GUID_ZmPo_MM, TypSymbolow, FullEditing,
                      Grupuj, kurs, zm_zrealizowano, zm_ilosc, zm_cena, zmagazynu, domagazynu)
    SELECT v_new, p_guid, p_guid, (SELECT IFNULL(MAX(LP), 0) + 1 FROM oppo_e WHERE idnoper = p_guid), z.idntowr, v_open,
           IF(z.permanentne = 1, '', z.GUID), z.GUID,
           z.TypSymbolow, 1, 1, n.kurs, z.zrealizowano, z.ilosc, z.CenaNetWalzRab,
           CASE WHEN k.Side = 0 THEN 0 WHEN k.Side = 1 OR z.MagTyp = 1 THEN z.idnmagazyn WHEN z.MagTyp = 0 THEN 0
                ELSE IF(z.magazynwys = 0, z.idnmagazyn, z.magazynwys) END,
           IF(z.MagTyp = 2 AND k.Side NOT IN (0, 1), 0, IF(z.magazynwys = 0, z.idnmagazyn, z.magazynwys))
    FROM zmpo z JOIN operdoc k ON k.rodzaj = z.rodzaj JOIN opng_e n ON n.GUID = p_guid WHERE z.GUID = p_ordered;
  CALL _Buffer_Take_Goods(p_guid);
  CALL _Ordered_Texts(v_new, p_ordered);
  CALL _Ordered_Vat(v_new, p_ordered);
  IF p_prices <> 2 THEN
    CALL _Ordered_Price(v_new, p_ordered, v_rate);
  END IF;
  UPDATE opng_e n JOIN zmng z ON z.GUID = (SELECT idnNG FROM zmpo WHERE GUID = p_ordered)
    SET n.dotyczy = CONCAT(IF(IFNULL(n.dotyczy, '') = '', 'Dot.: ', n.dotyczy), ' ', z.nrzamw, ', ')
    WHERE n.GUID = p_guid AND NOT LOCATE(CONCAT(' ', z.nrzamw, ','), IFNULL(n.dotyczy, ''));
  CALL _Buffer_Compute(p_guid);
END //

-- What it is called, and what was noted of it. Categories of the goods and of the header stay unless the company takes
-- those of such orders.
CREATE OR REPLACE PROCEDURE _Ordered_Texts(p_position varchar(38), p_ordered varchar(38))
BEGIN
  DECLARE v_categories boolean DEFAULT _Company_Number('OPNGINFOPATH',
                                                       CONCAT('PrzepiszKatColeZPozycjiZM', (SELECT rodzaj FROM zmpo
                                                         WHERE GUID = p_ordered)), 0);
  DECLARE v_takes_symbols boolean DEFAULT _Company_Number('', 'Czy_Przepisywac_Symb_Z_Zmamowienia_DD', 1)
    OR (SELECT k.Side <> 0 FROM zmpo z JOIN operdoc k ON k.rodzaj = z.rodzaj WHERE z.GUID = p_ordered);
  DECLARE v_charges_fee boolean DEFAULT _Company_Number('OPNGINFOPATH', 'naliczanie_oplaty_produktowej', 0);
  UPDATE oppo_e p JOIN zmpo z ON z.GUID = p_ordered JOIN opng_e n ON n.GUID = p.idnoper
    SET p.towrnazwa = IF(z.towrnazwa = '', p.towrnazwa, _Fill_Date_Macros(z.towrnazwa, n.datawystaw)),
        p.usluga = z.usluga, p.Jednostka = z.jednostka,
        p.uwagi = z.uwagi, p.uwagi2 = z.uwagi2, p.info = z.infozm, p.info2 = z.info2, p.info3 = z.info3,
        p.info4 = z.info4,
        p.opakowanie_zwrotne = z.opakowanie_zwrotne, p.RecepturaGuid = z.RecepturaGUID,
        p.nr_seryjny_do_instancji = z.nr_seryjny_do_instancji,
        p.kreuj_instancje = z.kreuj_instancje, p.ilosc_L_do_przeliczen = z.ilosc_L_do_przeliczen,
        p.ilosc_M_do_przeliczen = z.ilosc_M_do_przeliczen,
        p.id_przelicznika = z.id_przelicznika,
        p.oplata_produktowa = IF(v_charges_fee, z.oplata_produktowa, p.oplata_produktowa)
    WHERE p.GUID = p_position;
  UPDATE oppo_e p JOIN zmpo z ON z.GUID = p_ordered SET p.towrsymb = z.towrsymb, p.TypSymbolow = z.TypSymbolow
    WHERE p.GUID = p_position AND v_takes_symbols;
  UPDATE oppo_e p JOIN zmpo z ON z.GUID = p_ordered
    SET p.kat0 = z.kat0, p.kat1 = z.kat1, p.kat2 = z.kat2, p.kat3 = z.kat3, p.kat4 = z.kat4, p.kat5 = z.kat5,
        p.kat6 = z.kat6, p.kat7 = z.kat7,
        p.kat8 = z.kat8, p.kat9 = z.kat9
    WHERE p.GUID = p_position AND v_categories;
END //

-- The rate of VAT is that of the goods today, unless the company takes it from orders or the order says that there is
-- none. One that was to go abroad had none for that reason alone.
CREATE OR REPLACE PROCEDURE _Ordered_Vat(p_position varchar(38), p_ordered varchar(38))
BEGIN
  DECLARE v_takes boolean DEFAULT _Company_Number('', 'Przepisz_stawke_VAT_z_ZM', 0);
  DECLARE v_exports_at_zero boolean DEFAULT _Company_Number('', 'Wymuszaj_zero_stawke_VAT_dla_STFE', 0);
  UPDATE oppo_e p JOIN zmpo z ON z.GUID = p_ordered JOIN opng_e n ON n.GUID = p.idnoper
    JOIN operdoc k ON k.rodzaj = n.rodzaj JOIN zmng o ON o.GUID = z.idnNG
    LEFT JOIN operdoc b ON b.rodzaj = IF(o.rodzaj = 52, o.rodzaj, o.rodzaj2)
    SET p.IdnVat = CASE WHEN n.rodzaj = 50 AND v_exports_at_zero THEN 2
                        WHEN k.Abroad AND n.rodzaj <> 50 THEN IF(z.idnvat = 5, 5, 2)
                        WHEN n.rodzaj = 6 THEN 5
                        ELSE _Vat_Of_Goods(IF(IF(z.idnvat = 2, NOT IFNULL(b.Abroad, 0), v_takes OR z.idnvat IN (3, 5)),
                                              z.idnvat, p.IdnVat), n.datasprzed, n.rodzaj, n.rodzaj2, n.RV_Id) END
    WHERE p.GUID = p_position;
END //

-- A value was typed for as many goods as the order has: a price that says the same holds for more of them or fewer, too,
-- as by ModeByPrice in C_PositionValues.cpp.
CREATE OR REPLACE FUNCTION _Ordered_Mode(p_ordered varchar(38)) RETURNS int READS SQL DATA
  RETURN (SELECT CASE
              WHEN Rodzaj_Przeliczenia IN (1, 2) AND netto = WartnetWal THEN 0
              WHEN Rodzaj_Przeliczenia <> 4 OR kurs NOT IN (0, 1) THEN Rodzaj_Przeliczenia
              WHEN rabat = 0 AND _Round_To(cenabrt * ilosc, 2) = wartbrt THEN 5
              WHEN _Round_To(netto * (1 + `value`), 2) = wartbrt THEN 0
              ELSE Rodzaj_Przeliczenia END
          FROM (SELECT z.*, v.`value`,
                       _Round_To(_Round_To(z.cenanet * (100 - z.rabat) / 100,
                                           _Company_Number('OPNGINFOPATH', IF(o.waluta = 0, 'CenyPrecision',
                                                                              'CenyPrecisionWalutowe'),
                                                           IF(o.waluta = 0, 2, 4))) * z.ilosc, 2) AS netto
                FROM zmpo z JOIN zmng o ON o.GUID = z.idnNG JOIN v_erp_vat v ON v.ID = z.idnvat
                WHERE z.GUID = p_ordered) position) //

-- p_rate is what the order's currency is worth at home. The figure that the position starts from is converted, and a
-- value is that of the whole order: a part of the goods takes its share.
CREATE OR REPLACE PROCEDURE _Ordered_Price(p_position varchar(38), p_ordered varchar(38), p_rate decimal(18,6))
BEGIN
  DECLARE v_places int;
  DECLARE v_same boolean;
  SELECT o.waluta = n.Waluta,
         IF(n.Waluta = 0, _Company_Number('OPNGINFOPATH', 'CenyPrecision', 2),
            _Company_Number('OPNGINFOPATH', 'CenyPrecisionWalutowe', 4))
    INTO v_same, v_places FROM oppo_e p JOIN opng_e n ON n.GUID = p.idnoper JOIN zmpo z ON z.GUID = p_ordered
      JOIN zmng o ON o.GUID = z.idnNG WHERE p.GUID = p_position;
  UPDATE oppo_e p JOIN zmpo z ON z.GUID = p_ordered
    SET p.idncennik = z.idncennik, p.rabat = z.rabat,
        p.Rodzaj_Przeliczenia = IFNULL(_Ordered_Mode(p_ordered), z.Rodzaj_Przeliczenia),
        p.cenanet = IF(v_same, z.cenanet, _Round_To(_Quotient(z.cenanet * p_rate, p.kurs), v_places)),
        p.cenabrt = IF(v_same, z.cenabrt, _Round_To(_Quotient(z.cenabrt * p_rate, p.kurs), v_places)),
        p.wartnetWal = _Round_To(_Quotient(z.WartnetWal * p.ilosc * p_rate, z.ilosc * p.kurs), 2),
        p.wartvat = _Round_To(_Quotient(z.wartvat * p.ilosc * p_rate, z.ilosc * IF(z.kurs = 0, 1, z.kurs)), 2),
        p.wartbrt = _Round_To(_Quotient(z.wartbrt * p.ilosc * p_rate, z.ilosc * IF(z.kurs = 0, 1, z.kurs)), 2)
    WHERE p.GUID = p_position AND z.cenanet <> 0;
END //

-- In "Abonament %w %RRRR" the month and the year of the document, each once.
CREATE OR REPLACE FUNCTION _Fill_Date_Macros(p_text varchar(255), p_day date) RETURNS varchar(255) DETERMINISTIC NO SQL
  RETURN _Replace_First(_Replace_First(_Replace_First(_Replace_First(p_text, '%WW', DATE_FORMAT(p_day, '%m')), '%w',
                                                      DATE_FORMAT(p_day, '%M', 'pl_PL')),
                                       '%RRRR', YEAR(p_day)), '%RR', DATE_FORMAT(p_day, '%y')) //

CREATE OR REPLACE FUNCTION _Replace_First(p_text varchar(255), p_what varchar(20), p_with varchar(255))
  RETURNS varchar(255) DETERMINISTIC NO SQL
  RETURN INSERT(p_text, LOCATE(p_what COLLATE utf8mb4_bin, p_text), CHAR_LENGTH(p_what), p_with) //

-- Returnable packing is charged with the goods that come in it: t_deposits holds what is due for it, and what stands on
-- the document.
CREATE OR REPLACE PROCEDURE _Buffer_Deposits(p_guid varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE t_deposits (PRIMARY KEY (idntowr)) ENGINE = MEMORY
    SELECT d.idntowr, SUM(d.due) AS due, SUM(d.charged) AS charged
    FROM (SELECT t.KaucjaGUID AS idntowr, p.ilosc AS due, 0 AS charged FROM oppo_e p JOIN TowrNg t ON t.GUID = p.idntowr
          WHERE p.idnoper = p_guid AND p.usluga <> 2 AND t.KaucjaGUID <> ''
          UNION ALL SELECT idntowr, 0, ilosc FROM oppo_e WHERE idnoper = p_guid AND usluga = 2) d
    WHERE EXISTS (SELECT 1 FROM opng_e n JOIN operdoc k ON k.rodzaj = n.rodzaj
                  WHERE n.GUID = p_guid AND n.KorektaGUID = '' AND k.StockDir = 2 AND k.Partner = 1)
    GROUP BY d.idntowr //

CREATE OR REPLACE PROCEDURE _Buffer_Charge_Deposits(p_guid varchar(38))
BEGIN
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  CALL _Buffer_Deposits(p_guid);
  DELETE p FROM oppo_e p FORCE INDEX (idnoper) WHERE idnoper = p_guid AND usluga = 2;
  INSERT INTO oppo_e (GUID, idnoper, idnoperfin, LP, idntowr, ilosc, kurs, FullEditing, Grupuj)
    SELECT _New_GUID(), p_guid, p_guid, ROW_NUMBER() OVER (ORDER BY d.idntowr) + (SELECT IFNULL(MAX(LP), 0) FROM oppo_e
      WHERE idnoper = p_guid),
           d.idntowr, d.due, n.kurs, 1, 1
    FROM t_deposits d JOIN opng_e n ON n.GUID = p_guid WHERE d.due <> 0;
  CALL _Buffer_Take_Goods(p_guid);
  UPDATE oppo_e FORCE INDEX (idnoper) SET rabat = 0 WHERE idnoper = p_guid AND usluga = 2;
  CALL _Buffer_Compute(p_guid);
END //

-- A service of quantity 1 is split by the figure that it begins with, everything else by whole quantities. The position
-- keeps the rest, also of its other figures; the parts stand behind all positions. Costs are shared out to them anew.
CREATE OR REPLACE PROCEDURE _Buffer_Split(p_position varchar(38), p_count int)
BEGIN
  DECLARE v_document varchar(38);
  DECLARE v_quantity, v_price, v_part, v_bound decimal(18,6);
  DECLARE v_share decimal(30,14);
  DECLARE v_last int;
  DECLARE v_by_price boolean;
  -- What has happened to the position has not happened to its parts: HistoryOfPosition in C_PositionFields.h.
  DECLARE v_columns longtext DEFAULT _Columns_Of('oppo_e',
                                                 CONCAT('GUID,idn,LP,localtime,przeliczono,wydano,zrealizowano,zlecono,',
    'wydanie_rezerwacja,ilosczreal,iloscpozost,wartpozost,wartmag,osobaGUID'), '%');
  DECLARE v_statement longtext DEFAULT CONCAT('INSERT INTO oppo_e (GUID, LP, ', v_columns,
                                              ') SELECT _New_GUID(), ? + s.seq, ', v_columns,
                                              ' FROM t_part JOIN seq_1_to_1000000 s ON s.seq < ?');
  SELECT idnoper, usluga > 0 AND ilosc = 1, ilosc,
         CASE WHEN Rodzaj_Przeliczenia IN (1, 2, 6) THEN wartnetWal
              WHEN Rodzaj_Przeliczenia = 4 THEN wartbrt - koszt_nabycia - WartClo
              WHEN Rodzaj_Przeliczenia IN (5, 7) THEN cenabrt ELSE cenanet END,
         GREATEST(wydano, (SELECT COUNT(*) FROM oppo_instancje_e WHERE guid_oppo = p_position))
    INTO v_document, v_by_price, v_quantity, v_price, v_bound FROM oppo_e WHERE GUID = p_position;
  IF p_count > 1 THEN
    SET v_part = IF(v_by_price, ROUND(v_price / p_count, 2), ROUND(v_quantity / p_count, 0));
    IF IF(v_by_price, v_price, v_quantity) <= v_part * (p_count - 1) THEN -- rounded up, it would leave nothing
      SET v_part = v_part - IF(v_by_price, 0.01, 1);
    END IF;
    IF v_part <= 0 OR IF(v_by_price, v_price, v_quantity) <= v_part * (p_count - 1) THEN
      CALL _Raise(CONCAT('Tej pozycji nie można podzielić na ', p_count, '.'));
    ELSEIF NOT v_by_price AND v_quantity - v_part * (p_count - 1) < v_bound THEN
      CALL _Raise('Z tej pozycji wydano już więcej, niż by w niej zostało.');
    END IF;
    CALL _ng_e_rec_do('Need.Update', v_document, '', '');
    UPDATE oppo_e FORCE INDEX (GUID) SET wartbrt = wartbrt - koszt_nabycia - WartClo, koszt_nabycia = 0, WartClo = 0
      WHERE GUID = p_position;
    CREATE OR REPLACE TEMPORARY TABLE t_part (PRIMARY KEY (GUID)) SELECT * FROM oppo_e WHERE GUID = p_position;
    SET v_share = _Quotient(v_part, IF(v_by_price, v_price, v_quantity));
    UPDATE t_part
      SET ilosc = IF(v_by_price, 1, v_part), cenanet = IF(v_by_price, _Round_To(cenanet * v_share, 2), cenanet),
          cenabrt = IF(v_by_price, _Round_To(cenabrt * v_share, 2), cenabrt),
          wartnetWal = _Round_To(wartnetWal * v_share, 2), wartvat = _Round_To(wartvat * v_share, 2),
          wartbrt = _Round_To(wartbrt * v_share, 2),
          wartbrtWal = _Round_To(wartbrtWal * v_share, 2);
    UPDATE t_part t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID
      SET p.ilosc = IF(v_by_price, 1, p.ilosc - t.ilosc * (p_count - 1)),
          p.cenanet = IF(v_by_price, p.cenanet - t.cenanet * (p_count - 1), p.cenanet),
          p.cenabrt = IF(v_by_price, p.cenabrt - t.cenabrt * (p_count - 1), p.cenabrt),
          p.wartnetWal = p.wartnetWal - t.wartnetWal * (p_count - 1),
          p.wartvat = p.wartvat - t.wartvat * (p_count - 1), p.wartbrt = p.wartbrt - t.wartbrt * (p_count - 1),
          p.wartbrtWal = p.wartbrtWal - t.wartbrtWal * (p_count - 1);
    SELECT MAX(LP) INTO v_last FROM oppo_e WHERE idnoper = v_document;
    EXECUTE IMMEDIATE v_statement USING v_last, p_count;
    CALL _Buffer_Compute(v_document);
  END IF;
END //

CREATE OR REPLACE PROCEDURE oppo_E_Let_Insert(p_action varchar(100), p_position_guid varchar(38),
                                              p_doc_guid varchar(38), p4 varchar(255), p_number int,
                                              p6 int, p_order_guid varchar(38), p_price_mode varchar(10),
                                              p_order_position_guid varchar(38), p10 varchar(255))
  CASE p_action
    WHEN 'From.zmng.NEW'
      THEN CALL _Buffer_Take_Ordered(p_doc_guid, p_order_position_guid, IFNULL(NULLIF(p_price_mode, ''), 0));
    WHEN 'Multiplikuj' THEN CALL _Buffer_Split(p_position_guid, p_number);
    ELSE CALL _Raise_Unknown_Action('oppo_E_Let_Insert', p_action);
  END CASE //

-- What is bought, received, produced or stands on delivery notes keeps its prices.
CREATE OR REPLACE PROCEDURE oppo_E_Let_Update(p_action varchar(100), p2 varchar(255), p_doc_guid varchar(38),
                                              p4 varchar(255), p5 varchar(255))
  IF p_action <> 'when.kontrguid.changed.from_opng_e' THEN
    CALL _Raise_Unknown_Action('oppo_E_Let_Update', p_action);
  ELSEIF EXISTS (SELECT 1 FROM opng_e n JOIN operdoc k ON k.rodzaj = n.rodzaj
                 WHERE n.GUID = p_doc_guid AND k.StockDir <> 0 AND k.grupa NOT IN (1, 4) AND n.rodzaj <> 73
                   AND n.FVRUdoWZ = 0 AND n.KorektaGUID = '') THEN
    CALL _ng_e_rec_do('Need.Update', p_doc_guid, '', '');
    CALL _pozycje_cenyrabat_oppo_e('dla.IdnOper', p_doc_guid, FALSE, FALSE, '', '');
  END IF //

-- Goods that moved while they were counted: t_counted_since has what the stock-taking found in the books, and what they
-- say now. A count that is only a draft has moved nothing itself. Where it found what the books had, nothing is to be
-- made good, whenever that was.
CREATE OR REPLACE PROCEDURE _Buffer_Counted_Since(p_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_counted_since (PRIMARY KEY (GUID))
    SELECT c.GUID, c.towrsymb, c.was, IFNULL(SUM(m.ilosc), 0) AS is_now
    FROM (SELECT MIN(p.GUID) AS GUID, p.idntowr, MIN(p.towrsymb) AS towrsymb, SUM(p.iloscbylo) AS was,
                 IF(n.zmagazynu = 0, n.domagazynu, n.zmagazynu) AS magazyn, n.datawplywu
          FROM opng_e n JOIN oppo_e p ON p.idnoper = n.GUID
          WHERE n.GUID = p_guid AND n.rodzaj = 39 AND p.usluga <= 0
            AND NOT EXISTS (SELECT 1 FROM opng WHERE GUID = p_guid AND Tymczasowa = 0)
          GROUP BY p.idntowr HAVING SUM(p.ilosc) <> 0) c
      LEFT JOIN oppo_mag m ON m.idntowr = c.idntowr AND m.magazyn = c.magazyn AND m.datawplywu <= c.datawplywu
    GROUP BY c.GUID HAVING was <> is_now;
END //

CREATE OR REPLACE FUNCTION _Counted_Since_Text(p_question text) RETURNS text READS SQL DATA
  RETURN (SELECT CONCAT('Podczas spisu wydano lub przyjęto towar: ',
                        GROUP_CONCAT(towrsymb, ' (było ', _Quantity_Text(was), ', jest ', _Quantity_Text(is_now), ')'
                                     ORDER BY towrsymb SEPARATOR ', '), '.\n', p_question)
          FROM t_counted_since) //

-- Goods were counted after they had moved: the books of now hold.
CREATE OR REPLACE PROCEDURE _Buffer_Count_Anew(p_guid varchar(38))
BEGIN
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  CALL _Buffer_Counted_Since(p_guid);
  UPDATE t_counted_since c STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = c.GUID
    SET p.iloscbylo = p.iloscbylo + c.is_now - c.was, p.Iloscdo = p.Iloscdo + c.is_now - c.was,
        p.ilosc = p.ilosc - c.is_now + c.was;
  CALL _Buffer_Compute(p_guid);
END //

-- All that has ever moved there, so that the list also holds what should be gone. Nothing is counted yet: Iloscdo
-- follows from a count.
CREATE OR REPLACE PROCEDURE opng_E_LetInsertInwentaryzacja(p_action varchar(100), p_doc_guid varchar(38),
                                                           p_date varchar(30), p_magazyn int, p5 int,
                                                           p6 varchar(255), p7 varchar(255), p8 varchar(255),
                                                           p_condition longtext)
BEGIN
  DECLARE v_evidence boolean DEFAULT _Company_Number('', 'PrzypisywacCenyEwidDoINWENT', 0);
  DECLARE v_statement longtext DEFAULT CONCAT('CREATE OR REPLACE TEMPORARY TABLE t_counted (PRIMARY KEY (GUID)) SELECT T.GUID FROM TowrNg T WHERE ', _Check_Condition(p_condition));
  IF p_action <> 'Inwentaryzacja' THEN
    CALL _Raise_Unknown_Action('opng_E_LetInsertInwentaryzacja', p_action);
  END IF;
  EXECUTE IMMEDIATE v_statement;
  UPDATE opng_e SET datawystaw = p_date, datasprzed = p_date, datawplywu = p_date WHERE GUID = p_doc_guid;
  INSERT INTO oppo_e (GUID, idnoper, idnoperfin, LP, idntowr, dane_towaru, towrsymb, towrnazwa, Jednostka, IdnVat,
                      ilewopakowaniu, waga_jedn, kat5, kat6, kat7, kat8, kat9,
                      iloscbylo, iloscjest, ilosc, cenanet, CenaNetWalzRab, kurs, FullEditing, Grupuj)
    SELECT _New_GUID(), p_doc_guid, p_doc_guid, ROW_NUMBER() OVER (ORDER BY T.symbol), T.GUID, T.GUID, T.symbol,
           T.Nazwa, T.jednostka, T.vat, T.ilewopakowaniu, K.kg,
           T.katcol0, T.katcol1, T.katcol2, T.katcol3, T.katcol4, S.ilosc, S.ilosc, 0,
           T.cena, T.cena, 1, 1, 1
    FROM (SELECT idntowr, SUM(ilosc) AS ilosc FROM oppo_mag
          WHERE magazyn = p_magazyn AND datawplywu <= p_date GROUP BY idntowr) S
      JOIN (SELECT G.*, IF(v_evidence, G.cenaewid, _Cost_Of_Goods(G.GUID, G.cenazkpnet)) AS cena
            FROM t_counted C JOIN TowrNg G ON G.GUID = C.GUID) T ON T.GUID = S.idntowr
      JOIN v_towr_kg K ON K.GUID = T.GUID;
  CALL _ng_e_rec_do('Need.Update', p_doc_guid, '', '');
  CALL _Buffer_Compute(p_doc_guid);
END //

DELIMITER ;
