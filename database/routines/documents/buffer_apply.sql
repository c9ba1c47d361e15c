-- The save of a document that was edited in the buffer. All of it is one change: whatever fails leaves the buffer as it
-- was.

DELIMITER //

-- Shares of an amount in proportion to the weights of t_share, which add up to it. Those against the total go first:
-- behind the others they could cancel the weight that is left.
CREATE OR REPLACE PROCEDURE _Share_Out(p_amount decimal(30,8))
BEGIN
  DECLARE v_left decimal(30,8) DEFAULT p_amount;
  DECLARE v_total, v_weight, v_share decimal(30,8);
  SELECT IFNULL(SUM(waga), 0) INTO v_total FROM t_share;
  UPDATE t_share SET czesc = 0;
  SET v_weight = v_total;
  FOR s IN (SELECT nr, waga FROM t_share WHERE waga <> 0 AND v_total <> 0 AND p_amount <> 0
            ORDER BY SIGN(waga) = SIGN(v_total), nr) DO
    SET v_share = IF(s.waga = v_weight, v_left, _Round_To(_Quotient(s.waga * v_left, v_weight), 2)),
        v_left = v_left - v_share, v_weight = v_weight - s.waga;
    UPDATE t_share SET czesc = v_share WHERE nr = s.nr;
  END FOR;
END //

CREATE OR REPLACE FUNCTION _Spreads_Costs(p_kind int) RETURNS boolean READS SQL DATA
  RETURN (SELECT StockDir = 0 AND Partner = 2 AND SubType = 0
                 AND (grupa = 2 OR _Company_Number('', 'rozrzucanie_kosztu_nabycia_ZT', 1))
          FROM operdoc WHERE rodzaj = p_kind) //

-- Carriage and duty of a purchase raise the value of its goods; services and deposits bear them when there are none.
-- Positions counted from gross are worth at home what they were without them; the others what all of them are at the
-- rate. Those of delivery notes have theirs. The same in memory: DistributeOverPositions in C_PozycjeRules.cpp.
CREATE OR REPLACE PROCEDURE _Buffer_Spread_Costs(p_guid varchar(38))
BEGIN
  DECLARE v_rate decimal(18,6);
  DECLARE v_cost, v_duty, v_duty_left, v_goods decimal(30,8);
  DECLARE v_needed, v_shares_duty, v_has_goods boolean;
  SELECT _Spreads_Costs(n.rodzaj) AND n.FVRUdoWZ = 0
           AND (n.kurs <> 1 OR n.koszt_nabycia <> 0 OR n.wartclo <> 0 OR EXISTS (
                  SELECT 1 FROM oppo_e WHERE idnoper = p_guid AND (koszt_nabycia <> 0 OR WartClo <> 0)))
           AND EXISTS (SELECT 1 FROM oppo_e WHERE idnoper = p_guid HAVING SUM(wartnetWal) <> 0),
         n.kurs, IF(_Company_Number('', 'rozrzucanie_kosztu_nabycia', 1), ROUND(n.koszt_nabycia, 2), 0), n.wartclo,
         k.Abroad OR k.grupa = 2
    INTO v_needed, v_rate, v_cost, v_duty, v_shares_duty FROM opng_e n JOIN operdoc k ON k.rodzaj = n.rodzaj
      WHERE n.GUID = p_guid;
  IF v_needed THEN
    CREATE OR REPLACE TEMPORARY TABLE t_share (nr int PRIMARY KEY, GUID char(38), waga decimal(30,8),
                                               czesc decimal(30,8), wal decimal(30,8), niesie decimal(30,8),
                                               wart decimal(30,8), stawka decimal(18,6), koszt decimal(30,8),
                                               clo decimal(30,8)) ENGINE = MEMORY;
    INSERT INTO t_share
      SELECT ROW_NUMBER() OVER (ORDER BY LP, idn = 0, idn), GUID, 0, 0, wartnetWal,
             IF(usluga > 0 AND usluga <> 5, 0, wartnetWal),
             IF(_Counts_From_Gross(Rodzaj_Przeliczenia), wartnet - koszt_nabycia - WartClo, NULL), stawkacla, 0, 0
      FROM oppo_e WHERE idnoper = p_guid;
    SELECT SUM(niesie) <> 0 INTO v_has_goods FROM t_share;
    UPDATE t_share SET niesie = IF(v_has_goods, niesie, wal), waga = niesie;
    SELECT _Round_To(v_rate * SUM(IF(wart IS NULL, wal, 0)), 2) INTO v_goods FROM t_share;
    CALL _Share_Out(v_cost);
    UPDATE t_share
      SET koszt = czesc,
          waga = IF(niesie = 0, 0, _Round_To(_Quotient(stawka * (_Round_To(wal * v_rate, 2) + koszt), 100), 2));
    CALL _Share_Out(IF(v_shares_duty, v_duty, 0));
    -- What no rate of duty gives to anybody is borne by value; those counted from net have their part in what is left.
    UPDATE t_share SET clo = czesc, waga = niesie;
    SELECT v_duty - SUM(clo) INTO v_duty_left FROM t_share;
    CALL _Share_Out(v_duty_left);
    UPDATE t_share
      SET clo = clo + IF(wart IS NULL, 0, czesc),
          waga = IF(wart IS NULL, _Round_To(wal * v_rate, 2) + koszt + clo + czesc, 0);
    SELECT v_goods + v_duty + v_cost - IFNULL(SUM(IF(wart IS NULL, 0, koszt + clo)), 0) INTO v_goods FROM t_share;
    CALL _Share_Out(v_goods);
    UPDATE t_share SET czesc = wart + koszt + clo WHERE wart IS NOT NULL;
    UPDATE t_share t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID
      SET p.wartbrt = p.wartbrt + t.czesc - p.wartnet, p.koszt_nabycia = t.koszt, p.WartClo = t.clo,
          p.`localtime` = p.`localtime`;
    UPDATE t_share t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID
      SET p.wartnet = t.czesc, p.`localtime` = p.`localtime`;
  END IF;
END //

-- What is owed for the document, and by whom. Payments and entries of settlements are the program's
-- (C_SettlementAmounts.cpp). A foreign supplier is owed no VAT, nor does a correction take it back from him, whose own
-- kind may be that of purchases at home.
CREATE OR REPLACE PROCEDURE _Buffer_Settlement(p_guid varchar(38))
BEGIN
  DECLARE v_imports_net boolean DEFAULT _Company_Number('', 'Zakupy_import_Netto_do_rozrach', 1);
  DECLARE v_sales_gross boolean DEFAULT _Company_Number('', 'Sprzedaz_export_Brutto_do_rozrach', 1);
  DECLARE v_sales_currency boolean DEFAULT _Company_Number('', 'Sprzedaz_export_BruttoWal_do_rozrach', 1);
  DECLARE v_purchases_gross boolean DEFAULT _Company_Number('', 'Zakup_krajowy_walucie_Brutto_do_rozrach', 1);
  DECLARE v_import_net, v_net, v_gross, v_amount decimal(18,4);
  FOR n IN (SELECT rodzaj, kurs, kurs_rozliczen, wartclo, koszt_nabycia, netto, vat, brutto, nettoWal, BruttoWal,
                   k.grupa, k.SubType, k.SettlementKind,
                   k.Partner = 2 AND IFNULL((SELECT o.Abroad FROM opng c JOIN operdoc o ON o.rodzaj = c.rodzaj
                                             WHERE c.GUID = NULLIF(e.KorektaGUID, '')), k.Abroad) AS imports
            FROM opng_e e JOIN operdoc k USING (rodzaj) WHERE e.GUID = p_guid AND k.SettlementKind <> 0) DO
    SET v_import_net = IF((n.wartclo <> 0 OR n.koszt_nabycia <> 0) AND n.imports
                          AND n.grupa = 1, _Round_To(n.nettoWal * n.kurs, 2), n.netto),
        v_net = IF(n.kurs = 1 AND n.kurs_rozliczen <> 1, IF(n.rodzaj = 24, n.brutto, n.netto), n.nettoWal),
        v_gross = CASE WHEN n.BruttoWal <> 0 AND n.kurs <> 1 THEN n.BruttoWal
                       WHEN n.vat = _Round_To(n.netto * 0.22, 2) THEN _Round_To(v_net * 1.22, 2)
                       WHEN n.vat = _Round_To(n.netto * 0.07, 2) THEN _Round_To(v_net * 1.07, 2)
                       WHEN n.vat = _Round_To(n.netto * 0.23, 2) THEN _Round_To(v_net * 1.23, 2)
                       WHEN n.vat = _Round_To(n.netto * 0.08, 2) THEN _Round_To(v_net * 1.08, 2)
                       WHEN n.vat = _Round_To(n.netto * 0.05, 2) THEN _Round_To(v_net * 1.05, 2)
                       ELSE _Round_To(_Quotient(n.brutto, IF(n.kurs = 0, 1, n.kurs)), 2) END,
        v_amount = IF(n.vat <> 0 AND IF(n.grupa IN (1, 4), NOT n.imports AND v_purchases_gross,
                                        n.grupa IN (0, 3) AND v_sales_currency), v_gross, v_net),
        v_amount = CASE WHEN n.kurs = 1 AND n.kurs_rozliczen = 1
                          THEN IF(n.imports AND v_imports_net, v_import_net, n.brutto)
                        WHEN n.kurs_rozliczen IN (0, n.kurs) THEN v_amount
                        ELSE _Round_To(_Quotient(v_amount * n.kurs, n.kurs_rozliczen), 2) END;
    UPDATE opng_e
      SET gruparozrach = CASE WHEN gruparozrach_wymus <> 0 THEN gruparozrach_wymus % 128
                              WHEN n.SubType = 1 AND brutto > 0 AND n.SettlementKind IN (2, 4) THEN n.SettlementKind - 1
                              WHEN n.SubType = 0 AND brutto < 0 AND n.SettlementKind IN (1, 3)
                                THEN n.SettlementKind + 1 ELSE n.SettlementKind END,
          CWN = n.SettlementKind IN (1, 2, 6, 8), CKwotaWal = v_amount,
          -- These settings are about single invoices and their corrections.
          CKwota = CASE WHEN n.rodzaj IN (1, 2, 3, 4, 50, 80, 85, 90) AND v_sales_gross THEN brutto
                        WHEN n.rodzaj IN (5, 7, 23, 25) AND NOT n.imports AND kurs_rozliczen <> 1
                          THEN IF(v_purchases_gross, brutto, netto)
                        WHEN n.imports AND n.grupa = 1 AND v_imports_net THEN v_import_net
                        WHEN kurs_rozliczen = 0 THEN CKwota ELSE _Round_To(v_amount * kurs_rozliczen, 2) END,
          nierozliczony = CASE WHEN rozrachunek = 0 THEN nierozliczony
                               WHEN ROUND(IF(CWN, CKwota, -CKwota) - CRozliczone, 2) = 0 THEN 0
                               WHEN CRozliczone = 0 THEN 2 ELSE 1 END
      WHERE GUID = p_guid;
  END FOR;
END //

-- The header names the tax-file groups of the goods sold, also of those that stand on its delivery notes.
CREATE OR REPLACE PROCEDURE _Buffer_Gtu(p_guid varchar(38))
BEGIN
  DECLARE v_codes text;
  DECLARE v_has_goods boolean;
  SELECT CONCAT_WS(',',
                   IF(_Company_Number('', 'Ustaw_jpkgtu_na_podstawie_pozycji', 0), NULL, NULLIF(MAX(n.jpkgtu), '')),
                   GROUP_CONCAT(DISTINCT NULLIF(g.jpkgtu, '') ORDER BY g.jpkgtu)), COUNT(p.idntowr) > 0
                     INTO v_codes, v_has_goods
    FROM opng_e n JOIN operdoc k USING (rodzaj)
      LEFT JOIN (SELECT idntowr FROM oppo_e FORCE INDEX (idnoper) WHERE idnoper = p_guid
                 UNION SELECT idntowr FROM oppo FORCE INDEX (idnoperfin)
                 WHERE idnoperfin = p_guid AND idnoper <> p_guid) p ON TRUE
      LEFT JOIN TowrNg g ON g.GUID = p.idntowr
    WHERE n.GUID = p_guid AND k.grupa IN (0, 3);
  IF v_codes <> '' THEN
    UPDATE opng_e SET jpkgtu = (
        SELECT GROUP_CONCAT(code ORDER BY nr) FROM (
          SELECT code, MIN(nr) AS nr
          FROM JSON_TABLE(CONCAT('["', REPLACE(REPLACE(v_codes, ' ', ''), ',', '","'), '"]'), '$[*]'
            COLUMNS (nr FOR ORDINALITY, code varchar(32) COLLATE utf8mb4_polish_ci PATH '$')) c
          WHERE code <> '' GROUP BY code) codes)
      WHERE GUID = p_guid;
  ELSEIF v_has_goods THEN
    UPDATE opng_e SET jpkgtu = '' WHERE GUID = p_guid;
  END IF;
END //

-- All that the document has or had, and the delivery notes that an invoice changes. A correction is reckoned from
-- everything that stands on the document that it corrects.
CREATE OR REPLACE PROCEDURE _Buffer_Lock_Goods(p_guid varchar(38))
BEGIN
  DECLARE v_goods longtext;
  CALL _Buffer_Documents(p_guid);
  SELECT IFNULL(JSON_ARRAYAGG(idntowr), '[]') INTO v_goods FROM (
    SELECT p.idntowr FROM t_buffer_documents d STRAIGHT_JOIN oppo p FORCE INDEX (idnoper) ON p.idnoper = d.GUID
    UNION SELECT p.idntowr FROM t_buffer_documents d STRAIGHT_JOIN oppo_e p FORCE INDEX (idnoper) ON p.idnoper = d.GUID
    WHERE p.idntowr <> ''
    UNION SELECT idntowr FROM oppo FORCE INDEX (idnoperfin) WHERE idnoperfin = p_guid
    UNION SELECT p.idntowr FROM opng_e e STRAIGHT_JOIN oppo p FORCE INDEX (idnoperfin) ON p.idnoperfin = e.KorektaGUID
    WHERE e.GUID = p_guid AND e.KorektaGUID <> ''
    -- On another day those that it is settled with follow.
    UNION SELECT p.idntowr FROM opng_e e STRAIGHT_JOIN opng n ON n.GUID = e.GUID AND n.datawystaw <> e.datawystaw
      STRAIGHT_JOIN rozrach r ON r.idnoper = e.GUID
      STRAIGHT_JOIN oppo p ON p.idnoperfin = r.idnoper2 WHERE e.GUID = p_guid) goods;
  CALL _Lock_Goods(v_goods);
END //

-- What the goods allow is looked at when they are locked, and then written. p_agreed: see _Checks_Refuse.
CREATE OR REPLACE PROCEDURE _Apply_Stock(p_guid varchar(38), p_agreed varchar(255))
BEGIN
  DECLARE v_accepts boolean DEFAULT _Company_Number('OPNGINFOPATH', 'Akceptuj niedobor', 0);
  DECLARE v_stock, v_deliveries, v_orders, v_named longtext;
  DECLARE v_refusal text;
  CALL _Buffer_Lock_Goods(p_guid);
  -- A correction may take back what is sold no more, and a stock-taking also lists what is gone.
  SELECT JSON_ARRAYAGG(DISTINCT JSON_ARRAY('oppo', 'idntowr', e.idntowr)) INTO v_named
    FROM oppo_e e FORCE INDEX (idnoper) LEFT JOIN oppo o ON o.GUID = e.GUID LEFT JOIN oppo_corr_e c ON c.GUID = e.GUID
    WHERE e.idnoper = p_guid AND e.ilosc <> 0 AND e.idntowr <> COALESCE(o.idntowr, c.b_idnTowr, '');
  CALL _Check_Named(v_named);
  FOR d IN (SELECT r.GUID, r.stan FROM t_buffer_documents t JOIN _ng_e_rec r ON r.GUID = t.GUID) DO
    CALL _Document_State(d.GUID);
    IF @buffer.state <> d.stan THEN
      CALL _Raise('Ten dokument zmieniono w tym czasie w innym oknie lub na innym stanowisku.\nZamknij go bez zapisywania i otwórz ponownie.');
    END IF;
  END FOR;
  CALL _Buffer_Moves(p_guid);
  CALL _Buffer_Shortages(p_guid);
  SELECT CONCAT('Braki lub niezgodności ilościowe towarów: ',
                GROUP_CONCAT(DISTINCT towrsymb ORDER BY LP SEPARATOR ', ')) INTO v_refusal FROM t_braki;
  IF v_refusal IS NOT NULL AND NOT v_accepts THEN
    CALL _Raise(v_refusal);
  END IF;
  IF _Company_Number('OPNGINFOPATH', 'KontrolaStanowNaDzien', 0) = 2
    AND NOT EXISTS (SELECT 1 FROM opng_e WHERE GUID = p_guid AND rodzaj = 39) THEN
    CALL _Buffer_Shortages_On_Day(p_guid);
    SET v_refusal = _Shortages_On_Day_Text();
    IF v_refusal IS NOT NULL THEN
      CALL _Raise(v_refusal);
    END IF;
  END IF;
  CALL _Checks_Begin();
  CALL _Buffer_Deliveries(p_guid);
  CALL _Check_Stock(p_guid);
  CALL _Checks_Refuse(p_agreed);
  SELECT IFNULL(JSON_ARRAYAGG(JSON_ARRAY(idntowr, magazyn, ilosc, zamowiono, zamowiono_OO, zarezerwowano)), '[]')
    INTO v_stock
    FROM t_buffer_delta WHERE ilosc <> 0 OR zamowiono <> 0 OR zamowiono_OO <> 0 OR zarezerwowano <> 0;
  SELECT IFNULL(JSON_ARRAYAGG(JSON_ARRAY(GUID, bylo, difference)), '[]') INTO v_deliveries FROM t_buffer_deliveries;
  SELECT IFNULL(JSON_ARRAYAGG(JSON_ARRAY(GUID, bylo, difference)), '[]') INTO v_orders FROM t_buffer_orders
    WHERE difference <> 0;
  CALL oper_Delta_Write(v_stock, v_deliveries, v_orders, v_accepts,
                        _Company_Number('OPNGINFOPATH', 'Zmiana_statusu_zm_po_zrealizowaniu_pozycji', 0));
END //

-- Rows of the buffer take the place of those that are stored. A program that borrows it for one save may also have
-- changed the status, and an invoice says which positions of its delivery notes are on it.
CREATE OR REPLACE PROCEDURE _Apply_Rows(p_guid varchar(38))
BEGIN
  DECLARE v_found boolean;
  DECLARE v_kept text DEFAULT (SELECT IF(handle_oper = 'LENT', REPLACE(_Kept_By_Server('opng'), ',status,', ','),
                                         _Kept_By_Server('opng'))
                               FROM _ng_e_rec WHERE GUID = p_guid);
  DECLARE v_kept_positions text DEFAULT (SELECT IF(handle_oper = 'LENT'
                                                   AND handle_FROM <> '',
                                                   REPLACE(_Kept_By_Server('oppo'), ',idnWZ,', ','),
                                                   _Kept_By_Server('oppo')) FROM _ng_e_rec WHERE GUID = p_guid);
  DECLARE v_positions longtext DEFAULT _Columns_Of('oppo', 'idn,localtime', '%');
  DECLARE v_header, v_statement longtext;
  SELECT EXISTS (SELECT 1 FROM opng WHERE GUID = p_guid) INTO v_found;
  IF v_found THEN
    SET v_statement = CONCAT('UPDATE opng_e e STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = e.GUID SET ',
                             _Columns_Of('opng', CONCAT('GUID,', v_kept), 'n.% = e.%'), ' WHERE e.GUID = ?');
  ELSE
    SET v_header = _Columns_Of('opng', 'idn,localtime', '%');
    SET v_statement = CONCAT('INSERT INTO opng (', v_header, ') SELECT ', v_header, ' FROM opng_e WHERE GUID = ?');
  END IF;
  EXECUTE IMMEDIATE v_statement USING p_guid;
  DELETE o FROM oppo o FORCE INDEX (idnoper) LEFT JOIN oppo_e e FORCE INDEX (GUID) ON e.GUID = o.GUID
    WHERE o.idnoper = p_guid AND e.GUID IS NULL;
  SELECT EXISTS (SELECT 1 FROM oppo_e e JOIN oppo o ON o.GUID = e.GUID WHERE e.idnoper = p_guid) INTO v_found;
  IF v_found THEN
    SET v_statement =
      CONCAT('UPDATE oppo_e e FORCE INDEX (idnoper) STRAIGHT_JOIN oppo o FORCE INDEX (GUID) ON o.GUID = e.GUID SET ',
                             _Columns_Of('oppo', CONCAT('GUID,idnoper,', v_kept_positions), 'o.% = e.%'),
                             ' WHERE e.idnoper = ?');
    EXECUTE IMMEDIATE v_statement USING p_guid;
  END IF;
  SET v_statement = CONCAT('INSERT INTO oppo (', v_positions, ') SELECT ', REPLACE(v_positions, '`GUID`', 'e.`GUID`'),
                           ' FROM oppo_e e WHERE idnoper = ? AND NOT EXISTS (SELECT 1 FROM oppo o WHERE o.GUID = e.GUID) ORDER BY LP');
  EXECUTE IMMEDIATE v_statement USING p_guid;
END //

-- What a correction takes back comes with its pieces: those that were ticked, then of those that are still where the
-- position has brought them the last ones. One that has moved on to another warehouse can't come back from here.
CREATE OR REPLACE PROCEDURE _Correction_Take_Pieces(p_guid varchar(38))
BEGIN
  DECLARE v_elsewhere text;
  CREATE OR REPLACE TEMPORARY TABLE t_pieces_returned
    SELECT c.GUID AS position, o.guid_instancji, o.areaGUID, e.GUID AS ticked,
           IF(t.magazyn <> p.domagazynu, t.magazyn, 0) AS elsewhere,
           c.d_ilosc < 0
             AND ROW_NUMBER() OVER (PARTITION BY c.GUID
                                    ORDER BY e.GUID IS NOT NULL, t.magazyn = p.domagazynu, o.dataoper,
                                      o.GUID) > c.j_ilosc AS returns
    FROM oppo_corr_e c FORCE INDEX (IdnOper_corr)
      STRAIGHT_JOIN oppo_instancje o FORCE INDEX (guid_oppo) ON o.guid_oppo = c.GUID_orig
      STRAIGHT_JOIN towrng_instancje t FORCE INDEX (GUID) ON t.GUID = o.guid_instancji
      STRAIGHT_JOIN oppo p FORCE INDEX (GUID) ON p.GUID = o.guid_oppo
      LEFT JOIN oppo_instancje_e e ON e.guid_oppo = c.GUID AND e.guid_instancji = o.guid_instancji
    WHERE c.IdnOper_corr = p_guid AND c.deleted = 0
      AND (t.lastOplustGUID = o.GUID OR e.GUID IS NOT NULL OR p.domagazynu <> 0 AND t.magazyn <> 0);
  SELECT GROUP_CONCAT('Egzemplarz "', t.kod_kreskowy, '" leży w magazynie "', m.Opis, '"'
                      ORDER BY t.kod_kreskowy SEPARATOR '\n') INTO v_elsewhere
    FROM t_pieces_returned r JOIN towrng_instancje t ON t.GUID = r.guid_instancji
      JOIN Magazyny m ON m.IdnMagazynu = r.elsewhere
    WHERE r.returns AND r.elsewhere <> 0;
  IF v_elsewhere IS NOT NULL THEN
    CALL _Raise(CONCAT(v_elsewhere, '\nNie można go stąd zwrócić. Dokument nie został zapisany.'));
  END IF;
  DELETE e FROM t_pieces_returned t STRAIGHT_JOIN oppo_instancje_e e FORCE INDEX (PRIMARY) ON e.GUID = t.ticked
    WHERE NOT t.returns;
  INSERT INTO oppo_instancje_e (GUID, guid_oppo, guid_instancji, ilosc, areaGUID, rodzaj, idnoper, dataoper, ID_Session)
    SELECT _New_GUID(), t.position, t.guid_instancji, 1, t.areaGUID, n.rodzaj, p_guid, NOW(),
           IFNULL(@SYSTEM.Client.Session.GUID, '')
    FROM t_pieces_returned t JOIN opng_e n ON n.GUID = p_guid WHERE t.returns AND t.ticked IS NULL;
END //

-- A piece lies where its last document has brought it. One that the document names no longer is where that had taken it
-- from.
CREATE OR REPLACE PROCEDURE _Apply_Pieces(p_guid varchar(38))
BEGIN
  CALL _Correction_Take_Pieces(p_guid);
  CREATE OR REPLACE TEMPORARY TABLE t_pieces_back (PRIMARY KEY (GUID))
    SELECT i.GUID, i.guid_instancji, o.zmagazynu FROM oppo_instancje i JOIN oppo o ON o.GUID = i.guid_oppo
      LEFT JOIN oppo_instancje_e e ON e.GUID = i.GUID
    WHERE i.idnoper = p_guid AND o.Tymczasowa = 0 AND e.GUID IS NULL;
  UPDATE t_pieces_back b STRAIGHT_JOIN towrng_instancje t FORCE INDEX (GUID) ON t.GUID = b.guid_instancji
    SET t.magazyn = b.zmagazynu, t.`status` = 0 WHERE t.lastOplustGUID = b.GUID;
  UPDATE oppo_instancje_e i FORCE INDEX (idnoper) STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = i.guid_oppo
    STRAIGHT_JOIN operdoc k ON k.rodzaj = p.rodzaj
    STRAIGHT_JOIN towrng_instancje t FORCE INDEX (GUID) ON t.GUID = i.guid_instancji
    LEFT JOIN oppo_instancje o ON o.GUID = i.GUID LEFT JOIN oppo s ON s.GUID = o.guid_oppo AND s.Tymczasowa = 0
    SET t.magazyn = p.domagazynu, t.lastOplustGUID = i.GUID,
        t.`status` = CASE WHEN k.StockDir = 2 AND k.Partner = 1 THEN 1 WHEN p.domagazynu <> 0 THEN 0 ELSE t.`status` END
    WHERE i.idnoper = p_guid AND p.Tymczasowa = 0 AND (s.GUID IS NULL OR t.lastOplustGUID = i.GUID);
END //

-- A piece that had come with this document, and that no other names, is gone with it.
CREATE OR REPLACE PROCEDURE _Apply_Pieces_Gone()
  DELETE t FROM t_pieces_back b STRAIGHT_JOIN towrng_instancje t FORCE INDEX (GUID) ON t.GUID = b.guid_instancji
    WHERE t.magazyn = 0 AND t.lastOplustGUID = b.GUID
      AND NOT EXISTS (SELECT 1 FROM oppo_instancje o WHERE o.guid_instancji = t.GUID) //

-- A piece that was begun in the buffer and never saved is gone with its row there, too.
CREATE OR REPLACE TRIGGER oppo_instancje_e_after_delete AFTER DELETE ON oppo_instancje_e FOR EACH ROW
BEGIN
  DECLARE v_unborn boolean;
  SELECT COUNT(*) > 0 INTO v_unborn FROM towrng_instancje t
    WHERE t.GUID = OLD.guid_instancji AND t.magazyn = 0 AND t.lastOplustGUID = ''
    AND NOT EXISTS (SELECT 1 FROM oppo_instancje o WHERE o.guid_instancji = t.GUID);
  IF v_unborn THEN
    DELETE FROM towrng_instancje WHERE GUID = OLD.guid_instancji;
  END IF;
END //

CREATE OR REPLACE PROCEDURE _Apply_Details(p_guid varchar(38))
BEGIN
  DECLARE v_found boolean;
  DECLARE v_columns, v_statement longtext;
  -- Deleting nothing would lock a gap, into which two new documents then both want to insert.
  SELECT EXISTS (SELECT 1 FROM opng_vat WHERE idnoper = p_guid) INTO v_found;
  IF v_found THEN
    DELETE x FROM opng_vat x FORCE INDEX (PRIMARY) WHERE idnoper = p_guid;
  END IF;
  INSERT INTO opng_vat (idnoper, idVat, netto, vat, brutto, NettoWal, VatWal, BruttoWal, Fixed, idOrder)
    SELECT e.IdnOper, e.IdVat, e.Netto, e.Vat, e.Brutto, e.NettoWal, e.VatWal, e.BruttoWal, e.Fixed, v.IdOrder
    FROM opng_vat_e e JOIN v_erp_vat v ON v.ID = e.IdVat
    WHERE e.IdnOper = p_guid AND (e.Netto, e.Vat, e.Brutto, e.NettoWal, e.VatWal, e.BruttoWal) <> (0, 0, 0, 0, 0, 0);
  SELECT EXISTS (SELECT 1 FROM oppo_instancje WHERE idnoper = p_guid) INTO v_found;
  IF v_found THEN
    DELETE x FROM oppo_instancje x FORCE INDEX (idnoper) WHERE idnoper = p_guid;
  END IF;
  SELECT EXISTS (SELECT 1 FROM oppo_instancje_e WHERE idnoper = p_guid) INTO v_found;
  IF v_found THEN
    CALL _Buffer_Fill('oppo_instancje_e', 'oppo_instancje', 'idnoper', p_guid, '', '');
  END IF;
  REPLACE INTO erp_obj_counters_values SELECT * FROM erp_obj_counters_values_e
    WHERE objTable = 'opng' AND objGUID = p_guid;
  SELECT EXISTS (SELECT 1 FROM oppo_corr_e WHERE IdnOper_corr = p_guid) INTO v_found;
  IF v_found THEN
    SET v_columns = _Columns_Of('oppo_corr', 'alocaltime', '%');
    SET v_statement = CONCAT('REPLACE INTO oppo_corr (', v_columns, ') SELECT ', v_columns,
                             ' FROM oppo_corr_e WHERE IdnOper_corr = ?');
    EXECUTE IMMEDIATE v_statement USING p_guid;
  END IF;
END //

-- The positions are numbered as they stand, or as the company sorts those of such documents: 1 by tree and symbol, 2 by
-- symbol. A delivery is checked against the supplier's paper, line by line.
CREATE OR REPLACE PROCEDURE _Buffer_Number_Positions(p_guid varchar(38))
BEGIN
  DECLARE v_order int;
  SELECT IF(rodzaj IN (5, 12), 0, _Company_Number('OPNGINFOPATH', CONCAT('Sortowanie - ',
             ELT(FIELD(k.grupa, 0, 1, 2, 3, 4, 12), 'Sprzedaż towarów i usług', 'Zakup towarów i usług',
                 'Operacja Magazynowa', 'Sprzedaż Inna',
                 'Zakup Pozostały', 'Serwis')), 0))
    INTO v_order FROM opng_e JOIN operdoc k USING (rodzaj) WHERE GUID = p_guid;
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_lp (PRIMARY KEY (GUID)) ENGINE = MEMORY
    SELECT p.GUID, ROW_NUMBER() OVER (ORDER BY IF(v_order IN (1, 2), p.usluga, 0), IF(v_order = 1, t.TreeNode, ''),
                                               IF(v_order IN (1, 2), p.towrsymb, ''), p.LP, p.idn = 0, p.idn) AS nr
    FROM oppo_e p LEFT JOIN TowrNg t ON t.GUID = p.idntowr WHERE p.idnoper = p_guid;
  UPDATE t_buffer_lp t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID
    SET p.LP = t.nr, p.`localtime` = p.`localtime`;
END //

-- What came from a workstation's memory is complete: its goods have brought what they bring, its figures are worked
-- out, and a correction holds its differences.
CREATE OR REPLACE PROCEDURE _Buffer_Take_Lent(p_guid varchar(38))
BEGIN
  UPDATE oppo_e FORCE INDEX (idnoper) SET dane_towaru = idntowr, przeliczono = `localtime`, `localtime` = `localtime`
    WHERE idnoper = p_guid;
  IF (SELECT KorektaGUID FROM opng_e WHERE GUID = p_guid) <> '' THEN
    CALL _Correction_Build(p_guid);
    DELETE c FROM oppo_corr_e c FORCE INDEX (IdnOper_corr) LEFT JOIN oppo_e p ON p.GUID = c.GUID
      WHERE c.IdnOper_corr = p_guid AND p.GUID IS NULL;
  END IF;
END //

-- An invoice is summed with the positions of its delivery notes, so they are written first. Each stays with its note,
-- and names the invoice.
CREATE OR REPLACE PROCEDURE _Apply_Notes(p_guid varchar(38), p_agreed varchar(255))
BEGIN
  DECLARE v_buys boolean DEFAULT (SELECT k.grupa IN (1, 4) FROM opng_e n JOIN operdoc k ON k.rodzaj = n.rodzaj
                                  WHERE n.GUID = p_guid);
  CALL _Buffer_Place(p_guid);
  CALL _Apply_Stock(p_guid, p_agreed);
  -- Their period may have been closed while the clerk was asked. Later they are as they are stored.
  CALL _Checks_Begin();
  CALL _Check_Notes(p_guid, v_buys);
  CALL _Check_Not_Corrected(p_guid);
  CALL _Checks_Refuse(p_agreed);
  FOR note IN (SELECT GUID FROM t_buffer_documents WHERE GUID <> p_guid) DO
    CALL _Apply_Rows(note.GUID);
  END FOR;
END //

-- What the header names anew is still there. A correction names whom its document names.
CREATE OR REPLACE PROCEDURE _Buffer_Check_Named(p_guid varchar(38))
BEGIN
  DECLARE v_columns longtext;
  DROP TEMPORARY TABLE IF EXISTS _db_references; -- its names become part of a statement
  SELECT GROUP_CONCAT('JSON_ARRAY("opng", "', column_name, '", NULLIF(e.`', column_name, '`, o.`', column_name, '`))')
    INTO v_columns FROM _db_references WHERE table_name = 'opng' AND parent_caption <> '';
  SET @_named = NULL;
  EXECUTE IMMEDIATE CONCAT('SELECT JSON_ARRAY(', v_columns, ') INTO @_named FROM opng_e e LEFT JOIN opng o ',
                           'ON o.GUID = e.GUID WHERE e.GUID = ? AND e.KorektaGUID = ""') USING p_guid;
  CALL _Check_Named(@_named);
END //

CREATE OR REPLACE PROCEDURE _Buffer_Apply(p_guid varchar(38), p_agreed varchar(255))
BEGIN
  DECLARE v_for_notes boolean DEFAULT (SELECT FVRUdoWZ <> 0 FROM opng_e WHERE GUID = p_guid);
  DECLARE v_lent boolean DEFAULT (SELECT handle_oper = 'LENT' FROM _ng_e_rec WHERE GUID = p_guid);
  CALL _Require_Transaction();
  CALL _Buffer_Hold(p_guid);
  IF NOT v_lent THEN
    -- Before anything is written, as whoever merges contractors locks them first. The workstation asks for what it lends.
    CALL _Buffer_Check_Named(p_guid);
  END IF;
  IF (SELECT KorektaGUID FROM opng_e WHERE GUID = p_guid) <> '' THEN
    CALL _Buffer_Lock_Goods(p_guid); -- before anything is reckoned from them
  END IF;
  IF v_lent THEN
    CALL _Buffer_Take_Lent(p_guid);
  END IF;
  DELETE x FROM oppo_e x FORCE INDEX (idnoper) WHERE idnoper = p_guid AND idntowr = '';
  IF v_for_notes THEN
    CALL _Apply_Notes(p_guid, p_agreed);
  END IF;
  CALL _Buffer_Compute(p_guid);
  CALL _Correction_Write(p_guid);
  DELETE i FROM oppo_instancje_e i FORCE INDEX (idnoper) LEFT JOIN oppo_e p ON p.GUID = i.guid_oppo
    WHERE i.idnoper = p_guid AND p.GUID IS NULL;
  CALL _Buffer_Sum(p_guid);
  CALL _Buffer_Place(p_guid);
  IF NOT v_for_notes THEN
    CALL _Buffer_Number_Positions(p_guid);
  END IF;
  CALL _Buffer_Gtu(p_guid);
  CALL _Buffer_Settlement(p_guid);
  IF NOT v_for_notes THEN
    CALL _Apply_Stock(p_guid, p_agreed);
  END IF;
  CALL _Buffer_Check(p_guid);
  CALL _Checks_Refuse(p_agreed);
  CALL _Apply_Pieces(p_guid);
  CALL _Apply_Rows(p_guid);
  IF v_for_notes THEN
    CALL _Groups_Keep('oppo', p_guid);
  END IF;
  CALL kelt_rozrach_tools('RECOMPUTE', p_guid, '', '', '', '');
  CALL _Apply_Details(p_guid);
  CALL _Apply_Pieces_Gone();
  CALL kelt_ng_tools('OPNG.after.apply', p_guid, '', '', '', '', '');
  CALL _Number_Saved_Document(p_guid);
  FOR note IN (SELECT GUID FROM _ng_e_rec WHERE handle_oper = 'LENT' AND handle_FROM = p_guid ORDER BY GUID) DO
    CALL _Buffer_Sum_Note(note.GUID);
  END FOR;
  IF v_lent THEN
    CALL _Buffer_Clear(p_guid);
  ELSE
    CALL _Buffer_Copy(p_guid);
    UPDATE _ng_e_rec SET handle_oper = 'EDIT' WHERE GUID = p_guid; -- it is no new one any more
  END IF;
END //

-- An invoice has changed positions of this delivery note: its rate, its sums and the value of its goods follow. Whoever
-- has the note open in the buffer couldn't save it any more.
CREATE OR REPLACE PROCEDURE _Buffer_Sum_Note(p_guid varchar(38))
BEGIN
  UPDATE opng n FORCE INDEX (GUID) STRAIGHT_JOIN oppo p FORCE INDEX (idnoper) ON p.idnoper = n.GUID
      STRAIGHT_JOIN opng f FORCE INDEX (GUID) ON f.GUID = p.idnWZ AND f.Waluta = n.Waluta
    SET n.kurs = f.kurs, n.datawaluty = f.datawaluty, n.Idn_tab_kurs = f.Idn_tab_kurs,
        n.tabela_kursow = f.tabela_kursow WHERE n.GUID = p_guid;
  CALL _Buffer_Lend(p_guid, '');
  UPDATE opng_e SET vat_pozycji = '' WHERE GUID = p_guid;
  CALL _Buffer_Vat(p_guid);
  CALL _Buffer_Sum(p_guid);
  CALL _Apply_Rows(p_guid);
  CALL _Apply_Details(p_guid);
  CALL _Buffer_Clear(p_guid);
  CALL kelt_ng_tools('OPNG.after.apply', p_guid, '', '', '', '', '');
END //

DELIMITER ;
