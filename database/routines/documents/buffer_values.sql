-- What follows from what is typed into the edit buffer: goods bring their price, a price its values, positions the VAT
-- table, and that the sums of the header.

DELIMITER //

-- Prices

-- The best price that no condition hangs on. Whether that of a better one is met the clerk will be asked. With
-- p_of_class the clerk has chosen the class: its price is taken, if it has one, and the discount stays.
CREATE OR REPLACE PROCEDURE _Buffer_Take_Price(p_position varchar(38), p_of_class boolean)
BEGIN
  DECLARE v_hierarchical boolean DEFAULT _Company_Number('Rabaty', 'RabatyHierarchiczne', 1) = 1;
  DECLARE v_printer boolean DEFAULT _Company_Number('OPNGINFOPATH', 'DrukarkaFiskalna', 0);
  DECLARE v_retail boolean;
  SELECT n.KontrGUID, n.AkwizytorGUID, n.rodzaj, k.Retail, k.SalePrices = 1 OR k.SalePrices = 2
    AND n.kontrklasacenowa <> 0 OR p_of_class AND p.idncennik <> 0,
         v_hierarchical, IFNULL(n.datawystaw, CURRENT_DATE), p.idntowr, IF(p_of_class, p.idncennik, n.kontrklasacenowa),
         n.kontrrabat, n.Waluta, n.Idn_tab_kurs, n.kurs
    INTO @price.contractor, @price.agent, @price.kind, v_retail, @price.sale, @price.hierarchical, @price.day,
      @price.goods, @price.class, @price.discount,
         @price.currency, @price.table, @price.rate
    FROM oppo_e p JOIN opng_e n ON n.GUID = p.idnoper JOIN operdoc k ON k.rodzaj = n.rodzaj WHERE p.GUID = p_position;
  CALL _Price_Find(p_of_class);
  FOR c IN (SELECT * FROM t_price_candidates WHERE question IS NULL AND NOT (p_of_class AND price IS NULL)
            ORDER BY source, priority DESC, at_home * (100 - discount), nr LIMIT 1) DO
    UPDATE oppo_e
      SET Rodzaj_Przeliczenia = CASE WHEN c.price IS NULL THEN Rodzaj_Przeliczenia WHEN c.gross THEN 5
                                     WHEN Rodzaj_Przeliczenia = 3 OR v_retail AND v_printer THEN 3 ELSE 0 END,
          cenabrt = IF(c.gross, IFNULL(c.price, cenabrt), cenabrt),
          cenanet = IF(c.gross, cenanet, IFNULL(c.price, cenanet)),
          rabat = IF(p_of_class, rabat, c.discount), idncennik = IF(c.source = 8, idncennik, c.class)
      WHERE GUID = p_position;
  END FOR;
  UPDATE oppo_e SET warunki_ceny = IFNULL((SELECT question IS NOT NULL FROM t_price_candidates
                                           ORDER BY source, priority DESC, at_home * (100 - discount), nr LIMIT 1), 0)
    WHERE GUID = p_position;
END //

-- p_guid: a position, or with 'dla.IdnOper' the document. p_of_class: by the class that stands on the position.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _pozycje_cenyrabat_oppo_e(p_action varchar(100), p_guid varchar(38), p3 boolean,
                                                      p_of_class boolean,
                                                      p5 varchar(255), p6 varchar(255))
  IF p_action NOT IN ('', 'dla.IdnOper') THEN
    CALL _Raise_Unknown_Action('_pozycje_cenyrabat_oppo_e', p_action);
  ELSE
    FOR p IN (SELECT GUID FROM oppo_e WHERE IF(p_action = '', GUID, idnoper) = p_guid AND idntowr <> '') DO
      CALL _Buffer_Take_Price(p.GUID, p_of_class);
    END FOR;
    CALL _Buffer_Compute(IF(p_action = '', (SELECT idnoper FROM oppo_e WHERE GUID = p_guid), p_guid));
  END IF //

-- Values

-- Reckons the positions that were written since the last time. Returnable packaging is lent, not sold. What comes back
-- is taken off what was delivered, also on an invoice for both. The duty of a delivery note is one of its costs.
CREATE OR REPLACE PROCEDURE _Buffer_Values(p_guid varchar(38))
BEGIN
  DECLARE v_now timestamp(6) DEFAULT SYSDATE(6);
  DECLARE v_returns, v_may_charge boolean;
  CALL _Values_Begin();
  INSERT INTO t_values
    SELECT p.GUID, IF(p.opakowanie_zwrotne > 0, 0, p.Rodzaj_Przeliczenia), FALSE, n.Waluta > 1, 0, v.`value`, p.ilosc,
           p.wspolplatnosc, p.kurs,
           p.koszt_nabycia + IF(k.grupa = 2, p.WartClo, 0), IF(k.grupa = 2, 0, p.WartClo), p.oplata_produktowa, p.rabat, IF(p.opakowanie_zwrotne > 0, 0, p.cenanet),
           p.cenabrt, p.wartnetWal, p.wartvat, p.wartbrt, p.wartnet, p.wartbrtWal,
           p.CenaNetWalzRab, p.CcenanetPL
    FROM oppo_e p JOIN opng_e n ON n.GUID = p.idnoper JOIN operdoc k ON k.rodzaj = n.rodzaj
      LEFT JOIN v_erp_vat v ON v.ID = p.IdnVat
    WHERE p.idnoper = p_guid AND p.guidkorpo = '' AND NOT p.`localtime` <=> p.przeliczono;
  IF ROW_COUNT() > 0 THEN
    SELECT (k.grupa = 2 OR k.rodzaj = 105) AND k.Side <> k.StockDir AND k.TypedSign = 1, k.rodzaj = 105
      INTO v_returns, v_may_charge FROM opng_e n JOIN operdoc k USING (rodzaj) WHERE n.GUID = p_guid;
    IF v_returns THEN -- a service on a collective correction may be an additional charge
      UPDATE t_values t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID
        SET t.ilosc = -ABS(t.ilosc), t.wartnetWal = -ABS(t.wartnetWal), t.wartvat = -ABS(t.wartvat),
            t.wartbrt = -ABS(t.wartbrt)
        WHERE p.usluga <= 0 OR NOT v_may_charge;
    END IF;
    CALL _Values_Run();
    UPDATE t_values t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID
      SET p.ilosc = t.ilosc, p.kurs = t.kurs, p.rabat = t.rabat, p.cenanet = t.cenanet, p.CcenanetPL = t.CcenanetPL,
          p.CenaNetWalzRab = t.CenaNetWalzRab,
          p.cenabrt = t.cenabrt, p.wartnet = t.wartnet, p.wartnetWal = t.wartnetWal, p.wartvat = t.wartvat,
          p.wartbrt = t.wartbrt,
          p.wartbrtWal = t.wartbrtWal, p.waga = p.waga_jedn * p.ilosc,
          p.IleOpakowan = IF(p.ilewopakowaniu <= 0, 1, CEILING(p.ilosc / p.ilewopakowaniu)),
          p.IloscJednPom = IF(p.przelicznik_jedn_pom <= 0, 1, CEILING(ROUND(p.ilosc / p.przelicznik_jedn_pom, 6))),
          p.`localtime` = v_now, p.przeliczono = v_now;
  END IF;
END //

-- Receipts, and whatever is counted like them, get their VAT from the gross sums.
CREATE OR REPLACE FUNCTION _Buffer_From_Gross(p_guid varchar(38)) RETURNS boolean READS SQL DATA
  RETURN (SELECT Przeliczenie_B_N = 1 OR k.Retail
          AND (paragon_printed <> 0 OR _Company_Number('OPNGINFOPATH', 'DrukarkaFiskalna', 0))
          FROM opng_e n JOIN operdoc k ON k.rodzaj = IF(n.rodzaj = 10, n.rodzaj2, n.rodzaj) WHERE n.GUID = p_guid) //

-- What the positions sum up to at each rate, in t_buffer_vat. The VAT of those that are counted from gross is taken
-- from their gross sum, that of the others from the net one. What it cost to bring the goods is not on the supplier's
-- paper. A correction has what the table of the corrected document will be less what it was, so that they add up; an
-- invoice also counts the positions of its delivery notes, at the rate that they were last corrected to.
-- At home the tax is that of the net sum there. A supplier may have converted his tax instead, which differs by some
-- grosze: that is typed into the table.
CREATE OR REPLACE PROCEDURE _Buffer_Sum_Rates(p_guid varchar(38))
BEGIN
  DECLARE v_gross boolean DEFAULT _Buffer_From_Gross(p_guid);
  IF (SELECT KorektaGUID FROM opng_e WHERE GUID = p_guid) = '' THEN
    CREATE OR REPLACE TEMPORARY TABLE t_vat_lines ENGINE = MEMORY
      SELECT 1 AS znak, IdnVat AS IdVat, _Counts_From_Gross(Rodzaj_Przeliczenia) AS from_gross,
             SUM(ROUND(wartnet - koszt_nabycia, 2)) AS net,
             SUM(ROUND(wartbrt - koszt_nabycia, 2)) AS gross, SUM(ROUND(wartnetWal, 2)) AS net_cur,
             SUM(ROUND(wartbrtWal, 2)) AS gross_cur, COUNT(*) AS positions
      FROM oppo_e FORCE INDEX (idnoper) WHERE idnoper = p_guid GROUP BY IdVat, from_gross
      UNION ALL
      SELECT 1, IFNULL((SELECT k.IdnVat FROM oppo k FORCE INDEX (guidkorpo)
                        WHERE k.guidkorpo = IF(p.guidkorpo = '', p.GUID, p.guidkorpo) AND k.idnoperfin = p_guid
                        ORDER BY k.idn DESC LIMIT 1), p.IdnVat),
             _Counts_From_Gross(Rodzaj_Przeliczenia), wartnet - koszt_nabycia, wartbrt - koszt_nabycia, wartnetWal,
             wartbrtWal, 1
      FROM oppo p FORCE INDEX (idnoperfin) WHERE idnoperfin = p_guid AND idnoper <> p_guid;
  ELSE
    CALL _Correction_State(p_guid);
    CREATE OR REPLACE TEMPORARY TABLE t_vat_lines ENGINE = MEMORY
      SELECT s.znak, c.IdnVat AS IdVat, _Counts_From_Gross(c.Rodzaj_Przeliczenia) AS from_gross,
             SUM(ROUND(c.wartnet, 2)) AS net, SUM(ROUND(c.wartbrt, 2)) AS gross,
             SUM(ROUND(c.wartnetWal, 2)) AS net_cur, SUM(ROUND(c.wartbrtWal, 2)) AS gross_cur, 0 AS positions
      FROM t_corrected c JOIN (SELECT 1 AS znak UNION ALL SELECT -1) s GROUP BY s.znak, IdVat, from_gross
      UNION ALL
      SELECT 1, j_idnvat, _Counts_From_Gross(j_Rodzaj_Przeliczenia), j_wartnet, j_wartbrt, j_wartnetWal, j_wartbrtWal, 1
      FROM oppo_corr_e FORCE INDEX (IdnOper_corr) WHERE IdnOper_corr = p_guid AND Changed > 0 AND deleted = 0
      UNION ALL
      SELECT 1, b_idnvat, _Counts_From_Gross(b_Rodzaj_Przeliczenia), -b_wartnet, -b_wartbrt, -b_wartnetWal,
             -b_wartbrtWal, 1
      FROM oppo_corr_e FORCE INDEX (IdnOper_corr) WHERE IdnOper_corr = p_guid AND Changed > 0 AND deleted = 0;
  END IF;
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_vat (PRIMARY KEY (IdVat)) ENGINE = MEMORY
    SELECT IdVat, ROUND(SUM(znak * (net + _Round_To(_Quotient(gross, 1 + rate), 2))), 2) AS net,
           ROUND(SUM(znak * (gross + net + _Round_To(net * rate, 2))), 2) AS gross,
           ROUND(SUM(znak * (net_cur + _Round_To(_Quotient(gross_cur, 1 + rate), 2))), 2) AS net_cur,
           ROUND(SUM(znak * (gross_cur + net_cur + _Round_To(net_cur * rate, 2))), 2) AS gross_cur,
           SUM(positions) AS positions
    FROM (SELECT l.znak, l.IdVat, v.`value` AS rate, SUM(IF(v_gross OR l.from_gross, 0, l.net)) AS net,
                 SUM(IF(v_gross OR l.from_gross, l.gross, 0)) AS gross,
                 SUM(IF(v_gross OR l.from_gross, 0, l.net_cur)) AS net_cur,
                 SUM(IF(v_gross OR l.from_gross, l.gross_cur, 0)) AS gross_cur, SUM(l.positions) AS positions
          FROM t_vat_lines l JOIN v_erp_vat v ON v.ID = l.IdVat GROUP BY l.znak, l.IdVat) sums
    GROUP BY IdVat;
END //

-- Known again by this: whether positions have changed since. Of a typed table in the document's own currency alone, as
-- the paper has it.
CREATE OR REPLACE FUNCTION _Buffer_Vat_Mark(p_typed boolean) RETURNS char(32) DETERMINISTIC READS SQL DATA
  RETURN (SELECT MD5(IFNULL(GROUP_CONCAT(CONCAT_WS('|', IdVat, IF(p_typed, '', net), IF(p_typed, '', gross), net_cur,
                                                   gross_cur) ORDER BY IdVat), ''))
          FROM t_buffer_vat) //

-- A table that was typed is worth the same in another currency; at another rate whatever was not typed at home follows.
-- Customs duty is no part of the supplier's amounts, and stays as it was. Another one comes as the positions have it.
-- Where positions tell the supplier's amounts, what was typed at home is none of them.
CREATE OR REPLACE PROCEDURE _Buffer_Vat_At_Rate(p_guid varchar(38), p_has_positions boolean)
BEGIN
  DECLARE v_rate, v_old_rate decimal(18,6);
  DECLARE v_other_currency, v_other_rate, v_duty, v_other_duty boolean;
  SELECT kurs, vat_kurs, vat_kurs <> 0 AND vat_waluta <> Waluta, vat_kurs NOT IN (0, kurs), wartclo <> 0,
         vat_kurs <> 0 AND vat_clo <> wartclo
    INTO v_rate, v_old_rate, v_other_currency, v_other_rate, v_duty, v_other_duty FROM opng_e WHERE GUID = p_guid;
  IF v_other_rate AND NOT v_other_currency THEN
    UPDATE opng_vat_e FORCE INDEX (PRIMARY)
      SET Netto = _Round_To(NettoWal * v_rate, 2) + IF(v_duty, Netto - _Round_To(NettoWal * v_old_rate, 2), 0),
          Brutto = _Round_To(BruttoWal * v_rate, 2) + IF(v_duty, Brutto - _Round_To(BruttoWal * v_old_rate, 2), 0),
          Vat = Brutto - Netto
      WHERE IdnOper = p_guid AND Fixed <> 2 AND (NettoWal, BruttoWal) <> (0, 0);
    -- Who has typed the tax at home has not typed the net sum beside it. Positions are rounded one by one, and so are
    -- the lines of papers: a few grosze are no other amount.
    UPDATE opng_vat_e FORCE INDEX (PRIMARY) SET Netto = _Round_To(NettoWal * v_rate, 2), Brutto = Netto + Vat
      WHERE IdnOper = p_guid AND Fixed = 2 AND NOT v_duty AND ABS(Netto - NettoWal * v_old_rate) <= 0.05;
  END IF;
  IF v_other_duty AND p_has_positions THEN
    UPDATE opng_vat_e v FORCE INDEX (PRIMARY) JOIN t_buffer_vat t ON t.IdVat = v.IdVat
      SET v.Netto = _Round_To(v.NettoWal * v_rate, 2) + t.net - _Round_To(t.net_cur * v_rate, 2),
          v.Brutto = _Round_To(v.BruttoWal * v_rate, 2) + t.gross - _Round_To(t.gross_cur * v_rate, 2),
          v.Vat = v.Brutto - v.Netto
      WHERE v.IdnOper = p_guid AND v.Fixed <> 2;
  END IF;
  UPDATE opng_vat_e FORCE INDEX (PRIMARY)
    SET NettoWal = _Round_To(_Quotient(IF(v_duty AND v_other_currency, NettoWal * v_old_rate, Netto),
                                       IF(v_rate = 0, 1, v_rate)), 2),
        BruttoWal = _Round_To(_Quotient(IF(v_duty AND v_other_currency, BruttoWal * v_old_rate, Brutto),
                                        IF(v_rate = 0, 1, v_rate)), 2),
        VatWal = BruttoWal - NettoWal
    WHERE IdnOper = p_guid AND (v_other_currency OR NOT p_has_positions AND (NettoWal, BruttoWal) = (0, 0));
END //

-- The table follows the positions. That of a stored document stays while they do, however it was worked out then. What
-- was typed stays too, but only a supplier's paper can be right against other positions: _Buffer_Ask leaves that to the
-- clerk.
CREATE OR REPLACE PROCEDURE _Buffer_Vat(p_guid varchar(38))
BEGIN
  DECLARE v_mark char(32) DEFAULT '';
  DECLARE v_has_positions, v_typed, v_changed, v_of_supplier boolean;
  SELECT r.IsPozycjeVisible = 1, n.blokada_przeliczenia_tab_vat <> 0, k.grupa = 1 OR n.rodzaj = 75
    INTO v_has_positions, v_typed, v_of_supplier
    FROM opng_e n JOIN v_ng_e_rec r ON r.GUID = n.GUID JOIN operdoc k ON k.rodzaj = n.rodzaj WHERE n.GUID = p_guid;
  IF v_has_positions THEN
    CALL _Buffer_Sum_Rates(p_guid);
    SET v_mark = _Buffer_Vat_Mark(v_typed);
  END IF;
  SELECT vat_pozycji <> v_mark INTO v_changed FROM opng_e WHERE GUID = p_guid;
  IF v_typed AND v_changed AND NOT v_of_supplier AND (SELECT vat_pozycji FROM opng_e WHERE GUID = p_guid) <> '' THEN
    UPDATE opng_e SET blokada_przeliczenia_tab_vat = 0 WHERE GUID = p_guid;
    SET v_typed = FALSE, v_mark = _Buffer_Vat_Mark(FALSE);
  END IF;
  IF v_typed OR NOT v_has_positions THEN
    CALL _Buffer_Vat_At_Rate(p_guid, v_has_positions);
  ELSEIF v_changed THEN
    INSERT INTO opng_vat_e (IdnOper, IdVat)
      SELECT p_guid, t.IdVat FROM t_buffer_vat t LEFT JOIN opng_vat_e v ON v.IdnOper = p_guid AND v.IdVat = t.IdVat
        WHERE v.IdVat IS NULL;
    UPDATE opng_vat_e v FORCE INDEX (PRIMARY) LEFT JOIN t_buffer_vat t ON t.IdVat = v.IdVat
      SET v.Netto = IFNULL(t.net, 0), v.Vat = IFNULL(t.gross - t.net, 0), v.Brutto = IFNULL(t.gross, 0),
          v.NettoWal = IFNULL(t.net_cur, 0),
          v.VatWal = IFNULL(t.gross_cur - t.net_cur, 0), v.BruttoWal = IFNULL(t.gross_cur, 0),
          v.OperCount = IFNULL(t.positions, 0), v.Fixed = 0
      WHERE v.IdnOper = p_guid;
  END IF;
  UPDATE opng_e
    SET vat_waluta = Waluta, vat_kurs = kurs, vat_clo = wartclo,
        vat_pozycji = IF(v_typed AND vat_pozycji <> '', vat_pozycji, v_mark)
      WHERE GUID = p_guid;
END //

-- The stored table is that of the positions as they are. A document that was written without one gets it.
CREATE OR REPLACE PROCEDURE _Buffer_Keep_Vat(p_guid varchar(38))
BEGIN
  CALL _Buffer_Sum_Rates(p_guid);
  UPDATE opng_e
    SET vat_waluta = Waluta, vat_kurs = kurs, vat_clo = wartclo,
        vat_pozycji = _Buffer_Vat_Mark(blokada_przeliczenia_tab_vat <> 0)
    WHERE GUID = p_guid AND EXISTS (SELECT 1 FROM opng_vat WHERE idnoper = p_guid);
END //

-- The part of the VAT that isn't deducted: as a share of the whole, which "Wylicz" has worked out, it follows the whole.
CREATE OR REPLACE FUNCTION _Vat_Part_Follows(p_part decimal(18,4), p_before decimal(18,4), p_vat decimal(18,4))
  RETURNS decimal(18,4) NO SQL
  RETURN CASE p_part WHEN 0 THEN 0 WHEN p_before THEN p_vat
                     WHEN ROUND(p_before * 0.75, 2) THEN ROUND(p_vat * 0.75, 2)
                     WHEN ROUND(p_before * 0.5, 2) THEN ROUND(p_vat * 0.5, 2)
                     WHEN ROUND(p_before * 0.25, 2) THEN ROUND(p_vat * 0.25, 2) ELSE p_part END //

-- The header repeats the table, each rate in columns of its own; one that a company has added has none.
-- The indexes are named, because on a small table the server would read, and lock, the rows of other documents too.
CREATE OR REPLACE PROCEDURE _Buffer_Sum(p_guid varchar(38))
BEGIN
  DECLARE v_attached int;
  DECLARE v_weight decimal(18,6);
  DECLARE v_vat decimal(18,4) DEFAULT (SELECT vat FROM opng_e WHERE GUID = p_guid);
  SELECT COUNT(*), IFNULL(SUM(waga), 0) INTO v_attached, v_weight FROM oppo FORCE INDEX (idnoperfin)
    WHERE idnoperfin = p_guid AND idnoper <> p_guid;
  UPDATE opng_e n JOIN (
      SELECT SUM(Netto) AS netto, SUM(Vat) AS vat, SUM(Brutto) AS brutto, SUM(NettoWal) AS netto_wal,
             SUM(BruttoWal) AS brutto_wal,
             SUM(IF(IdVat = 0, Netto, 0)) AS n1, SUM(IF(IdVat = 0, Vat, 0)) AS v1, SUM(IF(IdVat = 0, Brutto, 0)) AS b1,
             SUM(IF(IdVat = 1, Netto, 0)) AS n2, SUM(IF(IdVat = 1, Vat, 0)) AS v2, SUM(IF(IdVat = 1, Brutto, 0)) AS b2,
             SUM(IF(IdVat = 4, Netto, 0)) AS n3, SUM(IF(IdVat = 4, Vat, 0)) AS v3, SUM(IF(IdVat = 4, Brutto, 0)) AS b3,
             SUM(IF(IdVat = 5, Netto, 0)) AS n4, SUM(IF(IdVat = 5, Vat, 0)) AS v4, SUM(IF(IdVat = 5, Brutto, 0)) AS b4,
             SUM(IF(IdVat = 2, Netto, 0)) AS n5, SUM(IF(IdVat = 2, Brutto, 0)) AS b5,
             SUM(IF(IdVat = 3, Netto, 0)) AS n6, SUM(IF(IdVat = 3, Brutto, 0)) AS b6,
             SUM(IF(IdVat = 6, Netto, 0)) AS n7, SUM(IF(IdVat = 6, Vat, 0)) AS v7, SUM(IF(IdVat = 6, Brutto, 0)) AS b7,
             SUM(IF(IdVat = 7, Netto, 0)) AS n8, SUM(IF(IdVat = 7, Vat, 0)) AS v8, SUM(IF(IdVat = 7, Brutto, 0)) AS b8,
             SUM(IF(IdVat = 8, Netto, 0)) AS n9, SUM(IF(IdVat = 8, Vat, 0)) AS v9, SUM(IF(IdVat = 8, Brutto, 0)) AS b9,
             SUM(IF(IdVat = 15, Netto, 0)) AS n10, SUM(IF(IdVat = 15, Vat, 0)) AS v10,
             SUM(IF(IdVat = 15, Brutto, 0)) AS b10,
             SUM(IF(IdVat = 16, Netto, 0)) AS n11, SUM(IF(IdVat = 16, Vat, 0)) AS v11,
             SUM(IF(IdVat = 16, Brutto, 0)) AS b11
      FROM opng_vat_e FORCE INDEX (PRIMARY) WHERE IdnOper = p_guid) t
    SET n.netto = t.netto, n.vat = t.vat, n.brutto = t.brutto + n.bezodliczen, n.nettoWal = t.netto_wal,
        n.BruttoWal = t.brutto_wal,
        n.tabwartnetto1 = n1, n.tabwartvat1 = v1, n.tabwartbrutto1 = b1, n.tabwartnetto2 = n2, n.tabwartvat2 = v2,
        n.tabwartbrutto2 = b2,
        n.tabwartnetto3 = n3, n.tabwartvat3 = v3, n.tabwartbrutto3 = b3, n.tabwartnetto4 = n4, n.tabwartvat4 = v4,
        n.tabwartbrutto4 = b4,
        n.tabwartnetto5 = n5, n.tabwartbrutto5 = b5, n.tabwartnetto6 = n6, n.tabwartbrutto6 = b6, n.tabwartnetto7 = n7,
        n.tabwartvat7 = v7,
        n.tabwartbrutto7 = b7, n.tabwartnetto8 = n8, n.tabwartvat8 = v8, n.tabwartbrutto8 = b8, n.tabwartnetto9 = n9,
        n.tabwartvat9 = v9,
        n.tabwartbrutto9 = b9, n.tabwartnetto10 = n10, n.tabwartvat10 = v10, n.tabwartbrutto10 = b10,
        n.tabwartnetto11 = n11,
        n.tabwartvat11 = v11, n.tabwartbrutto11 = b11,
        n.ilepoz = IF(n.KorektaGUID = '', v_attached + (SELECT COUNT(*) FROM oppo_e FORCE INDEX (idnoper)
                                                        WHERE idnoper = p_guid),
                      (SELECT COUNT(*) FROM oppo_corr_e FORCE INDEX (IdnOper_corr)
                       WHERE IdnOper_corr = p_guid AND deleted = 0)),
        n.waga = v_weight + (SELECT IFNULL(SUM(waga), 0) FROM oppo_e FORCE INDEX (idnoper) WHERE idnoper = p_guid)
    WHERE n.GUID = p_guid;
  UPDATE opng_e
    SET vat_bez_odliczenia_paliwo = _Vat_Part_Follows(vat_bez_odliczenia_paliwo, v_vat, vat),
        vat_bez_odliczenia_pojazd = _Vat_Part_Follows(vat_bez_odliczenia_pojazd, v_vat, vat)
    WHERE GUID = p_guid AND vat <> v_vat AND ilepoz = 0; -- positions say themselves what they leave
END //

CREATE OR REPLACE PROCEDURE _Buffer_Compute(p_guid varchar(38))
BEGIN
  DECLARE v_groups boolean;
  CALL _Require_Transaction();
  IF (SELECT KorektaGUID FROM opng_e WHERE GUID = p_guid) <> '' THEN
    CALL _Correction_Compute(p_guid);
  ELSE
    CALL _Buffer_Take_Goods(p_guid);
    CALL _Buffer_Values(p_guid);
    CALL _Buffer_Spread_Costs(p_guid);
    -- Those of an invoice for notes reach over the positions of its notes (_Buffer_Apply).
    SELECT EXISTS (SELECT 1 FROM opng_e n JOIN oppo_e p FORCE INDEX (idnoper) ON p.idnoper = n.GUID
                   WHERE n.GUID = p_guid AND n.FVRUdoWZ = 0 AND p.idnoperfin = p_guid AND p.grp_GUID <> '')
                     INTO v_groups;
    IF v_groups THEN
      CALL _Groups_Keep('oppo_e', p_guid);
    END IF;
  END IF;
  CALL _Buffer_Vat(p_guid);
  CALL _Buffer_Sum(p_guid);
END //

-- The header was written: its dates and categories hold for the positions too.
CREATE OR REPLACE PROCEDURE _Buffer_Post(p_guid varchar(38))
BEGIN
  DECLARE v_forced boolean DEFAULT _Company_Number('', 'Wymus_przepisywanie_katcol_do_poz', 1);
  UPDATE oppo_e p FORCE INDEX (idnoper) STRAIGHT_JOIN opng_e n FORCE INDEX (PRIMARY) ON n.GUID = p.idnoper
    SET p.kat0 = IF(n.KatCol0 = -1 OR NOT v_forced, p.kat0, n.KatCol0),
        p.kat1 = IF(n.KatCol1 = -1 OR NOT v_forced, p.kat1, n.KatCol1),
        p.kat2 = IF(n.KatCol2 = -1 OR NOT v_forced, p.kat2, n.KatCol2),
        p.kat3 = IF(n.KatCol3 = -1 OR NOT v_forced, p.kat3, n.KatCol3),
        p.kat4 = IF(n.KatCol4 = -1 OR NOT v_forced, p.kat4, n.KatCol4), p.datawystaw = n.datawystaw,
        p.datasprzed = n.datasprzed, p.datawplywu = n.datawplywu,
        p.Tymczasowa = n.Tymczasowa, p.kontridn = n.kontridn
    WHERE p.idnoper = p_guid AND n.KorektaGUID = '';
  CALL _Buffer_Compute(p_guid);
  CALL _Buffer_Flags(p_guid);
END //

-- The table was typed: the header's sums follow it, and not the positions.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _ng_E_LetPost(p_action varchar(100), p_kind varchar(10), p_doc_guid varchar(38),
                                          p4 varchar(255), p5 varchar(255))
  CASE p_action
    WHEN 'vat.to.ng' THEN
      CALL _ng_e_rec_do('Need.Update', p_doc_guid, '', '');
      UPDATE opng_e
        SET blokada_przeliczenia_tab_vat = EXISTS (SELECT 1 FROM opng_vat_e FORCE INDEX (PRIMARY)
                                                   WHERE IdnOper = p_doc_guid AND Fixed > 0), vat_pozycji = ''
        WHERE GUID = p_doc_guid;
      CALL _Buffer_Vat(p_doc_guid);
      CALL _Buffer_Sum(p_doc_guid);
    ELSE CALL _Raise_Unknown_Action('_ng_E_LetPost', p_action);
  END CASE //

-- What the clerk sees beside the header before he saves.
CREATE OR REPLACE PROCEDURE _Buffer_Flags(p_guid varchar(38))
BEGIN
  CALL _Buffer_Check(p_guid);
  UPDATE opng_e SET ExtFlags_Inf = CONCAT(
      '<Err>', IFNULL((SELECT GROUP_CONCAT(msg ORDER BY nr SEPARATOR '\r\n') FROM t_buffer_checks
                       WHERE Effect IN ('Stop', 'Clerk')), ''), '</Err>',
      '<War>', IFNULL((SELECT GROUP_CONCAT(msg ORDER BY nr SEPARATOR '\r\n') FROM t_buffer_checks WHERE Effect = ''),
                      ''), '</War>')
    WHERE GUID = p_guid;
END //

-- Single changes

CREATE OR REPLACE PROCEDURE _Buffer_Delete_Positions(p_guid varchar(38), p_which varchar(10))
BEGIN
  CALL _Buffer_Hold(p_guid);
  DELETE i FROM oppo_instancje_e i FORCE INDEX (idnoper)
    STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = i.guid_oppo
    WHERE p.idnoper = p_guid AND IF(p_which = 'zero', p.ilosc = 0 AND p.Iloscdo = 0 AND p.wydano = 0, p.idntowr = '');
  DELETE x FROM oppo_e x FORCE INDEX (idnoper)
    WHERE idnoper = p_guid AND IF(p_which = 'zero', ilosc = 0 AND Iloscdo = 0 AND wydano = 0, idntowr = '');
  IF ROW_COUNT() > 0 THEN
    CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
    CALL _Buffer_Compute(p_guid);
  END IF;
END //

-- A delivery that was named lies in the former warehouse.
CREATE OR REPLACE PROCEDURE _Buffer_Change_Warehouse(p_guid varchar(38), p_issuing boolean, p_warehouse int)
BEGIN
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  CALL _Correction_Write(p_guid); -- its positions come later, each with its own warehouse
  UPDATE opng_e SET zmagazynu = IF(p_issuing, p_warehouse, zmagazynu),
                    domagazynu = IF(p_issuing, domagazynu, p_warehouse) WHERE GUID = p_guid;
  UPDATE oppo_e FORCE INDEX (idnoper)
    SET termin_waznosci = IF(p_issuing AND zmagazynu <> p_warehouse, NULL, termin_waznosci),
        GUID_dostawy = IF(p_issuing AND zmagazynu <> p_warehouse, '', GUID_dostawy),
        zmagazynu = IF(p_issuing, p_warehouse, zmagazynu),
        domagazynu = IF(p_issuing, domagazynu, p_warehouse)
    WHERE idnoper = p_guid;
  CALL _Buffer_Place(p_guid);
END //

-- A document's rate is that of the last day before the tax arises: with the sale, or with the invoice where that comes
-- earlier. Between countries of the Union the invoice tells the day, until the 15th of the month after the delivery:
-- DayOfRate.
CREATE OR REPLACE FUNCTION _Rate_Day(p_kind int, p_issued date, p_sold date) RETURNS date DETERMINISTIC NO SQL
  RETURN LEAST(p_issued, IFNULL(IF(p_kind IN (80, 81), LAST_DAY(p_sold) + INTERVAL 15 DAY, p_sold), p_issued)) //

-- The document gets another currency. Each position is worth what it was: the figure that it starts from is converted.
-- Without p_convert the figures stay, and are of that currency now.
CREATE OR REPLACE PROCEDURE _Buffer_Change_Currency(p_guid varchar(38), p_currency int, p_convert boolean)
BEGIN
  DECLARE v_places int DEFAULT IF(p_currency = 0, _Company_Number('OPNGINFOPATH', 'CenyPrecision', 2),
                                  _Company_Number('OPNGINFOPATH', 'CenyPrecisionWalutowe', 4));
  DECLARE v_rate decimal(18, 6);
  DECLARE v_day date;
  SELECT _Rate_Day(rodzaj, datawystaw, datasprzed) INTO v_day FROM opng_e WHERE GUID = p_guid;
  SELECT _Rate_Before(p_currency, Idn_tab_kurs, v_day) INTO v_rate FROM opng_e WHERE GUID = p_guid;
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  CALL _Buffer_Sum_Rates(p_guid); -- positions that are only converted cast no doubt on a typed VAT table
  UPDATE opng_e SET vat_pozycji = '' WHERE GUID = p_guid AND p_convert AND blokada_przeliczenia_tab_vat <> 0
    AND vat_pozycji = _Buffer_Vat_Mark(TRUE);
  -- Amounts that were typed while the document had no other currency are no second ones beside those of the paper.
  UPDATE opng_vat_e v FORCE INDEX (PRIMARY) JOIN opng_e n ON n.GUID = v.IdnOper SET v.Fixed = 1
    WHERE v.IdnOper = p_guid AND v.Fixed = 2 AND n.Waluta = 0;
  UPDATE opng_e n LEFT JOIN kursy k ON k.idnwaluty = NULLIF(p_currency, 0) AND k.idn_tab_kurs = n.Idn_tab_kurs
      AND k.data = (SELECT MAX(data) FROM kursy WHERE idnwaluty = p_currency AND idn_tab_kurs = n.Idn_tab_kurs
                    AND data < v_day AND kurs > 0)
    SET n.Waluta = p_currency, n.Waluta_rozliczen = p_currency, n.kurs = v_rate, n.kurs_rozliczen = v_rate,
        n.tabela_kursow = IFNULL(k.numer_tab_kurs, ''), n.datawaluty = IFNULL(k.data, v_day)
    WHERE n.GUID = p_guid;
  IF p_convert THEN
    UPDATE oppo_e FORCE INDEX (idnoper)
      SET cenabrt = IF(Rodzaj_Przeliczenia IN (5, 7),
                       _Round_To(_Quotient(cenabrt * IF(kurs = 0, 1, kurs), v_rate), v_places), cenabrt),
          wartnetWal = IF(Rodzaj_Przeliczenia IN (1, 2, 6),
                          _Round_To(_Quotient(wartnetWal * IF(kurs = 0, 1, kurs), v_rate), 2), wartnetWal),
          wartbrtWal = IF(Rodzaj_Przeliczenia IN (1, 2, 6),
                          _Round_To(_Quotient(wartbrtWal * IF(kurs = 0, 1, kurs), v_rate), 2), wartbrtWal),
          cenanet = IF(Rodzaj_Przeliczenia IN (4, 5, 7), cenanet,
                       _Round_To(_Quotient(cenanet * IF(kurs = 0, 1, kurs), v_rate), v_places))
      WHERE idnoper = p_guid;
  END IF;
  UPDATE oppo_e FORCE INDEX (idnoper) SET kurs = v_rate WHERE idnoper = p_guid;
  CALL _Buffer_Post(p_guid);
END //

CREATE OR REPLACE PROCEDURE _Buffer_Change_Settlement_Currency(p_guid varchar(38), p_currency int)
BEGIN
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  UPDATE opng_e
    SET kurs_rozliczen = IF(p_currency = Waluta, kurs,
                            _Rate_Before(p_currency, Idn_tab_kurs, _Rate_Day(rodzaj, datawystaw, datasprzed))),
                    Waluta_rozliczen = p_currency WHERE GUID = p_guid;
END //

DELIMITER ;
