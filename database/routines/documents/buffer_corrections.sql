-- Corrections in the edit buffer. Each row of oppo_corr_e shows a position as it was after the corrections before this
-- one (b_) and as it is to be (j_). What is saved is the difference, in a position of the correction's own that has the
-- row's key.

DELIMITER //

-- What it cost to bring the goods of a position, and their duty: that is in its value, but neither on the supplier's
-- paper nor given back by him.
-- Positions counted from net have the duty in their value alone.
-- Workstations: call
CREATE OR REPLACE FUNCTION _Costs_Within(p_document varchar(38), p_mode int, p_net decimal(18,4),
                                         p_net_in_currency decimal(18,4), p_rate decimal(18,6),
                                         p_cost decimal(18,4), p_duty decimal(18,4))
                                           RETURNS decimal(18,4) READS SQL DATA
  RETURN CASE WHEN NOT EXISTS (SELECT 1 FROM opng WHERE GUID = p_document AND wartclo <> 0) THEN p_cost
              WHEN _Counts_From_Gross(p_mode) THEN p_cost + p_duty
              ELSE p_net - _Round_To(p_net_in_currency * p_rate, 2) END //

-- The positions of the corrected document as they stand before this correction, in t_corrected. Older ones may be
-- archived by year. What came back or was short in a delivery corrects nothing that stands on paper, where the costs of
-- bringing goods do not stand either. An invoice has the positions of its delivery notes, and they keep them.
CREATE OR REPLACE PROCEDURE _Corrected_State(p_guid varchar(38), p_corrected varchar(38), p_year int)
BEGIN
  DECLARE v_first int;
  DECLARE v_statement text DEFAULT CONCAT(
    'CREATE OR REPLACE TEMPORARY TABLE t_original (PRIMARY KEY (GUID)) ',
    'SELECT p.*, _Costs_Within(idnoper, Rodzaj_Przeliczenia, wartnet, wartnetWal, kurs, koszt_nabycia, WartClo) AS costs FROM oppo', IF(p_year = 0, '', p_year),
    ' p WHERE (idnoperfin = ? OR idnoper = ?) AND guidkorpo = ''''');
  -- a DEFAULT would lock what it reads
  SELECT IFNULL(MIN(idn), 2147483647) INTO v_first FROM oppo WHERE idnoper = p_guid;
  EXECUTE IMMEDIATE v_statement USING p_corrected, p_corrected;
  CREATE OR REPLACE TEMPORARY TABLE t_corrected (PRIMARY KEY (GUID))
    SELECT o.GUID, o.Rodzaj_Przeliczenia, IFNULL(l.GUID, '') AS last, o.ilosc AS original,
           IFNULL(s.all_ilosc, 0) AS all_ilosc, o.ilosc + IFNULL(s.of_delivery, 0) AS of_delivery,
           o.ilosc + IFNULL(s.ilosc, 0) AS ilosc, o.wartnet - o.costs + IFNULL(s.wartnet, 0) AS wartnet,
           o.wartnetWal + IFNULL(s.wartnetWal, 0) AS wartnetWal,
           o.wartvat + IFNULL(s.wartvat, 0) AS wartvat, o.wartbrt - o.costs + IFNULL(s.wartbrt, 0) AS wartbrt,
           o.wartbrtWal + IFNULL(s.wartbrtWal, 0) AS wartbrtWal, IFNULL(l.cenanet, o.cenanet) AS cenanet,
           IFNULL(l.cenabrt, o.cenabrt) AS cenabrt,
           IFNULL(l.rabat, o.rabat) AS rabat, IFNULL(l.IdnVat, o.IdnVat) AS IdnVat, IFNULL(l.kurs, o.kurs) AS kurs,
           IFNULL(l.pkwiu, o.pkwiu) AS pkwiu,
           IFNULL(l.towrnazwa, o.towrnazwa) AS towrnazwa, IFNULL(l.towrnazwa2, o.towrnazwa2) AS towrnazwa2,
           IF(l.GUID IS NULL, o.uwagi, l.uwagi) AS uwagi,
           IF(l.GUID IS NULL, o.uwagi2, l.uwagi2) AS uwagi2,
           IF(l.grp_TowrNazwa <> '', l.grp_TowrNazwa, o.grp_TowrNazwa) AS grp_TowrNazwa,
           IF(l.grp_TowrNazwa <> '', l.grp_TowrSymb, o.grp_TowrSymb) AS grp_TowrSymb,
           IF(l.grp_TowrNazwa <> '', l.grp_Ilosc, o.grp_Ilosc) AS grp_Ilosc,
           IF(l.grp_TowrNazwa <> '', l.grp_Jednostka, o.grp_Jednostka) AS grp_Jednostka
    FROM t_original o
      LEFT JOIN (SELECT k.guidkorpo, MAX(IF(k.idn < v_first, k.idn, 0)) AS last, SUM(k.ilosc) AS all_ilosc,
                        SUM(IF(k.GUID_dostawy = p.GUID_dostawy, k.ilosc, 0)) AS of_delivery,
                        SUM(IF(k.idn < v_first, k.ilosc, 0)) AS ilosc,
                        SUM(IF(k.idn < v_first, k.wartnet, 0)) AS wartnet,
                        SUM(IF(k.idn < v_first, k.wartnetWal, 0)) AS wartnetWal,
                        SUM(IF(k.idn < v_first, k.wartvat, 0)) AS wartvat,
                        SUM(IF(k.idn < v_first, k.wartbrt, 0)) AS wartbrt,
                        SUM(IF(k.idn < v_first, k.wartbrtWal, 0)) AS wartbrtWal
                 FROM t_original p STRAIGHT_JOIN v_korekty_pozycji k ON k.guidkorpo = p.GUID WHERE k.idnoper <> p_guid
                 GROUP BY k.guidkorpo) s ON s.guidkorpo = o.GUID
      LEFT JOIN oppo l ON l.idn = s.last;
END //

CREATE OR REPLACE PROCEDURE _Correction_State(p_guid varchar(38))
BEGIN
  DECLARE v_corrected varchar(38);
  DECLARE v_year int;
  SELECT KorektaGUID, RokKorekty INTO v_corrected, v_year FROM opng_e WHERE GUID = p_guid;
  CALL _Corrected_State(p_guid, v_corrected, v_year);
END //

-- What they come to at each rate.
CREATE OR REPLACE PROCEDURE _Corrected_Sums(p_guid varchar(38), p_corrected varchar(38), p_year int)
BEGIN
  CALL _Corrected_State(p_guid, p_corrected, p_year);
  SELECT IdnVat, Rodzaj_Przeliczenia, SUM(ROUND(wartnet, 2)) AS wartnet, SUM(ROUND(wartbrt, 2)) AS wartbrt,
         SUM(ROUND(wartnetWal, 2)) AS wartnetWal,
         SUM(ROUND(wartbrtWal, 2)) AS wartbrtWal FROM t_corrected GROUP BY IdnVat, Rodzaj_Przeliczenia;
END //

-- A new one shows all positions, a stored one those that it has.
CREATE OR REPLACE PROCEDURE _Correction_Build(p_guid varchar(38))
BEGIN
  DECLARE v_stored boolean DEFAULT EXISTS (SELECT 1 FROM oppo_e WHERE idnoper = p_guid);
  CALL _Correction_State(p_guid);
  DELETE x FROM oppo_corr_e x FORCE INDEX (IdnOper_corr) WHERE IdnOper_corr = p_guid;
  INSERT INTO oppo_corr_e (
      GUID, GUID_orig, GUID_corr_prev, IdnOper_corr, lp, nrdokmag, lokalizacja, kontrnazwa, GrupaStr, b_grp_GUID,
        b_idnTowr, b_towrsymb, b_towrnazwa,
      b_towrnazwa2, b_ilosc, b_cenanet, b_cenabrt, b_rabat, b_idnvat, b_wartnet, b_wartnetWal, b_wartvat, b_wartbrt,
      b_wartbrtWal, b_kurs, b_pkwiu,
      b_uwagi, b_uwagi2, b_Jednostka, b_Rodzaj_Przeliczenia, b_nrseryjny, b_grp_TowrNazwa, b_grp_TowrSymb, b_grp_Ilosc,
      b_grp_Jednostka,
      j_idnTowr, j_towrsymb, j_towrnazwa, j_towrnazwa2, j_ilosc, j_cenanet, j_cenabrt, j_rabat, j_idnvat, j_wartnet,
      j_wartnetWal, j_wartvat,
      j_wartbrt, j_wartbrtWal, j_kurs, j_pkwiu, j_uwagi, j_uwagi2, j_Jednostka, j_Rodzaj_Przeliczenia, j_nrseryjny,
      j_grp_TowrNazwa,
      j_grp_TowrSymb, j_grp_Ilosc, j_grp_Jednostka)
    SELECT IFNULL(k.GUID, _New_GUID()), o.GUID, c.last, p_guid, o.LP, n.nrdokmag,
           TRIM(CONCAT(g.lokalizacja1, ' ', g.lokalizacja2)), n.kontrnazwa,
           IFNULL((SELECT l.grp_TowrNazwa FROM t_original l WHERE l.GUID = o.grp_GUID), ''), o.grp_GUID, o.idntowr,
           o.towrsymb, c.towrnazwa,
           c.towrnazwa2, c.ilosc, c.cenanet, c.cenabrt, c.rabat, c.IdnVat, c.wartnet, c.wartnetWal, c.wartvat,
           c.wartbrt, c.wartbrtWal, c.kurs, c.pkwiu,
           c.uwagi, c.uwagi2, o.Jednostka, o.Rodzaj_Przeliczenia, o.nrseryjny, c.grp_TowrNazwa, c.grp_TowrSymb,
           c.grp_Ilosc, c.grp_Jednostka,
           o.idntowr, o.towrsymb, IFNULL(k.towrnazwa, c.towrnazwa), IFNULL(k.towrnazwa2, c.towrnazwa2),
           c.ilosc + IFNULL(k.ilosc, 0),
           IFNULL(k.cenanet, c.cenanet), IFNULL(k.cenabrt, c.cenabrt), IFNULL(k.rabat, c.rabat),
           IFNULL(k.IdnVat, c.IdnVat),
           c.wartnet + IFNULL(k.wartnet, 0), c.wartnetWal + IFNULL(k.wartnetWal, 0), c.wartvat + IFNULL(k.wartvat, 0),
           c.wartbrt + IFNULL(k.wartbrt, 0),
           c.wartbrtWal + IFNULL(k.wartbrtWal, 0), IFNULL(k.kurs, c.kurs), IFNULL(k.pkwiu, c.pkwiu),
           IF(k.GUID IS NULL, c.uwagi, k.uwagi),
           IF(k.GUID IS NULL, c.uwagi2, k.uwagi2), o.Jednostka, IFNULL(k.Rodzaj_Przeliczenia, o.Rodzaj_Przeliczenia),
           o.nrseryjny,
           IFNULL(k.grp_TowrNazwa, c.grp_TowrNazwa), IFNULL(k.grp_TowrSymb, c.grp_TowrSymb),
           IFNULL(k.grp_Ilosc, c.grp_Ilosc),
           IFNULL(k.grp_Jednostka, c.grp_Jednostka)
    FROM t_original o JOIN t_corrected c ON c.GUID = o.GUID LEFT JOIN opng n ON n.GUID = o.idnoper
      LEFT JOIN TowrNg g ON g.GUID = o.idntowr
      LEFT JOIN oppo_e k ON k.guidkorpo = o.GUID AND k.idnoper = p_guid
    WHERE k.GUID IS NOT NULL OR NOT v_stored;
  CALL _Correction_Differences(p_guid);
END //

CREATE OR REPLACE PROCEDURE _Correction_Differences(p_guid varchar(38))
  UPDATE oppo_corr_e FORCE INDEX (IdnOper_corr)
    SET Changed = CASE WHEN (j_ilosc, j_cenanet, j_rabat, j_idnvat, j_wartnetWal, j_kurs, j_wartbrt, j_cenabrt) <>
                            (b_ilosc, b_cenanet, b_rabat, b_idnvat, b_wartnetWal, b_kurs, b_wartbrt, b_cenabrt) THEN 1
                       WHEN NOT (j_towrsymb, j_towrnazwa, j_towrnazwa2, j_pkwiu, j_uwagi, j_uwagi2, j_grp_TowrNazwa,
                                 j_grp_TowrSymb, j_grp_Ilosc, j_grp_Jednostka) <=>
                                (b_towrsymb, b_towrnazwa, b_towrnazwa2, b_pkwiu, b_uwagi, b_uwagi2, b_grp_TowrNazwa,
                                 b_grp_TowrSymb, b_grp_Ilosc, b_grp_Jednostka) THEN 2
                       ELSE 0 END,
        d_ilosc = j_ilosc - b_ilosc, d_wartnet = j_wartnet - b_wartnet, d_wartnetWal = j_wartnetWal - b_wartnetWal,
        d_wartvat = j_wartvat - b_wartvat,
        d_wartbrt = j_wartbrt - b_wartbrt, d_wartbrtWal = j_wartbrtWal - b_wartbrtWal,
        d_cenanet = j_cenanet - b_cenanet,
        d_cenabrt = j_cenabrt - b_cenabrt, d_rabat = j_rabat - b_rabat, d_idnvat = IF(j_idnvat = b_idnvat, 0, j_idnvat),
        d_towrsymb = IF(j_towrsymb = b_towrsymb, '', j_towrsymb),
        d_towrnazwa = IF(j_towrnazwa = b_towrnazwa, '', j_towrnazwa),
        d_towrnazwa2 = IF(j_towrnazwa2 = b_towrnazwa2, '', j_towrnazwa2), d_pkwiu = IF(j_pkwiu = b_pkwiu, '', j_pkwiu),
        d_Rodzaj_Przeliczenia = j_Rodzaj_Przeliczenia - b_Rodzaj_Przeliczenia
    WHERE IdnOper_corr = p_guid //

CREATE OR REPLACE PROCEDURE _Correction_Reset(p_row varchar(38), p_document varchar(38))
  UPDATE oppo_corr_e FORCE INDEX (IdnOper_corr)
    SET j_idnTowr = b_idnTowr, j_towrsymb = b_towrsymb, j_towrnazwa = b_towrnazwa, j_towrnazwa2 = b_towrnazwa2,
        j_ilosc = b_ilosc, j_cenanet = b_cenanet,
        j_cenabrt = b_cenabrt, j_rabat = b_rabat, j_idnvat = b_idnvat, j_wartnet = b_wartnet,
        j_wartnetWal = b_wartnetWal, j_wartvat = b_wartvat,
        j_wartbrt = b_wartbrt, j_wartbrtWal = b_wartbrtWal, j_kurs = b_kurs, j_pkwiu = b_pkwiu, j_uwagi = b_uwagi,
        j_uwagi2 = b_uwagi2,
        j_Jednostka = b_Jednostka, j_Rodzaj_Przeliczenia = b_Rodzaj_Przeliczenia, j_nrseryjny = b_nrseryjny,
        j_grp_TowrNazwa = b_grp_TowrNazwa,
        j_grp_TowrSymb = b_grp_TowrSymb, j_grp_Ilosc = b_grp_Ilosc, j_grp_Jednostka = b_grp_Jednostka
    WHERE IdnOper_corr = p_document AND IF(p_row = '', Fixed = 1, GUID = p_row) //

-- The values of the rows typed since the last time, which their differences still remember. A given value is that of
-- the former
-- quantity: when that alone was changed, the value follows it and keeps its price.
CREATE OR REPLACE PROCEDURE _Correction_Compute(p_guid varchar(38))
BEGIN
  CALL _Correction_Reset('', p_guid);
  UPDATE oppo_corr_e FORCE INDEX (IdnOper_corr)
    SET j_wartvat = IF(j_Rodzaj_Przeliczenia = 6 AND d_wartvat = j_wartvat - b_wartvat,
                       _Round_To(_Quotient(b_wartvat * j_ilosc, b_ilosc), 2), j_wartvat),
        j_wartnetWal = IF(j_Rodzaj_Przeliczenia IN (1, 2, 6) AND d_wartnetWal = j_wartnetWal - b_wartnetWal,
                          _Round_To(_Quotient(b_wartnetWal * j_ilosc, b_ilosc), 2), j_wartnetWal),
        j_wartbrt = IF(j_Rodzaj_Przeliczenia = 4 AND d_wartbrt = j_wartbrt - b_wartbrt,
                       _Round_To(_Quotient(b_wartbrt * j_ilosc, b_ilosc), 2), j_wartbrt)
    WHERE IdnOper_corr = p_guid AND b_ilosc <> 0 AND j_ilosc - b_ilosc <> d_ilosc;
  CALL _Values_Begin();
  INSERT INTO t_values
    SELECT c.GUID, c.j_Rodzaj_Przeliczenia, TRUE, n.Waluta > 1, 0, v.`value`, c.j_ilosc, o.wspolplatnosc, c.j_kurs, 0,
           0, o.oplata_produktowa, c.j_rabat,
           c.j_cenanet, c.j_cenabrt, c.j_wartnetWal, c.j_wartvat, c.j_wartbrt, c.j_wartnet, c.j_wartbrtWal, 0, 0
    FROM oppo_corr_e c JOIN opng_e n ON n.GUID = c.IdnOper_corr LEFT JOIN oppo o ON o.GUID = c.GUID_orig
      LEFT JOIN v_erp_vat v ON v.ID = c.j_idnvat
    WHERE c.IdnOper_corr = p_guid
      AND ((c.j_ilosc - c.b_ilosc, c.j_cenanet - c.b_cenanet, c.j_rabat - c.b_rabat, c.j_wartnetWal - c.b_wartnetWal,
            c.j_wartvat - c.b_wartvat,
            c.j_wartbrt - c.b_wartbrt, c.j_cenabrt - c.b_cenabrt, IF(c.j_idnvat = c.b_idnvat, 0, c.j_idnvat),
            c.j_Rodzaj_Przeliczenia - c.b_Rodzaj_Przeliczenia) <>
           (c.d_ilosc, c.d_cenanet, c.d_rabat, c.d_wartnetWal, c.d_wartvat, c.d_wartbrt, c.d_cenabrt, c.d_idnvat,
            c.d_Rodzaj_Przeliczenia)
           OR c.j_kurs <> c.b_kurs);
  IF ROW_COUNT() > 0 THEN
    UPDATE t_values SET wspolplatnosc = IFNULL(wspolplatnosc, 0), oplata_produktowa = IFNULL(oplata_produktowa, 0);
    CALL _Values_Run();
    UPDATE t_values t STRAIGHT_JOIN oppo_corr_e c FORCE INDEX (PRIMARY) ON c.GUID = t.GUID
      SET c.j_kurs = t.kurs, c.j_rabat = t.rabat, c.j_cenanet = t.cenanet, c.j_cenabrt = t.cenabrt,
          c.j_wartnet = t.wartnet,
          c.j_wartnetWal = t.wartnetWal, c.j_wartvat = t.wartvat, c.j_wartbrt = t.wartbrt,
          c.j_wartbrtWal = t.wartbrtWal;
  END IF;
  CALL _Correction_Differences(p_guid);
END //

-- The correction's own positions hold the differences. Goods go back the way they came, each its own, unless somebody
-- has chosen another warehouse for the correction. What is taken back goes to the delivery that it came from, if that
-- gave so much; more goods may come from any, until one is named.
CREATE OR REPLACE PROCEDURE _Correction_Write(p_guid varchar(38))
  IF EXISTS (SELECT 1 FROM opng_e WHERE GUID = p_guid AND KorektaGUID <> '') THEN
    CALL _Correction_State(p_guid);
    DELETE p FROM oppo_e p FORCE INDEX (idnoper) LEFT JOIN oppo_corr_e c ON c.GUID = p.GUID AND c.deleted = 0
      WHERE p.idnoper = p_guid AND c.GUID IS NULL;
    INSERT INTO oppo_e (GUID, idnoper, idnoperfin, guidkorpo, LP, idntowr, dane_towaru, towrsymb, usluga, Jednostka,
                        idncennik, TypSymbolow,
                        ilewopakowaniu, przelicznik_jedn_pom, waga_jedn, oplata_produktowa, opakowanie_zwrotne,
                        wspolplatnosc, termin_waznosci, nrseryjny, info, info2, info3,
                        info4, kat0, kat1, kat2, kat3, kat4, kat5, kat6, kat7, kat8, kat9, FullEditing, Grupuj,
                        zmagazynu, domagazynu)
      SELECT c.GUID, p_guid, p_guid, o.GUID, c.lp, o.idntowr, o.idntowr, o.towrsymb, o.usluga, o.Jednostka, o.idncennik,
             o.TypSymbolow, o.ilewopakowaniu, o.przelicznik_jedn_pom,
             o.waga_jedn, o.oplata_produktowa, o.opakowanie_zwrotne, o.wspolplatnosc, o.termin_waznosci, o.nrseryjny,
             o.info, o.info2, o.info3, o.info4,
             o.kat0, o.kat1, o.kat2, o.kat3, o.kat4, o.kat5, o.kat6, o.kat7, o.kat8, o.kat9, 1, 1,
             IF((n.zmagazynu, n.domagazynu) = (f.domagazynu, f.zmagazynu), o.domagazynu, 0),
             IF((n.zmagazynu, n.domagazynu) = (f.domagazynu, f.zmagazynu), o.zmagazynu, 0)
      FROM oppo_corr_e c JOIN t_original o ON o.GUID = c.GUID_orig JOIN opng_e n ON n.GUID = c.IdnOper_corr
        JOIN opng f ON f.GUID = n.KorektaGUID
        LEFT JOIN oppo_e p ON p.GUID = c.GUID
      WHERE c.IdnOper_corr = p_guid AND c.deleted = 0 AND p.GUID IS NULL;
    UPDATE oppo_corr_e c FORCE INDEX (IdnOper_corr) STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = c.GUID
      JOIN t_original o ON o.GUID = c.GUID_orig
      JOIN t_corrected t ON t.GUID = c.GUID_orig
      SET p.GUID_dostawy = CASE WHEN c.GUID_dostawy <> '' THEN c.GUID_dostawy
                                WHEN c.d_ilosc < 0 THEN IF(-c.d_ilosc <= t.of_delivery, o.GUID_dostawy, '')
                                WHEN SIGN(p.ilosc) = SIGN(IF(c.Changed = 1, c.d_ilosc, 0)) THEN p.GUID_dostawy
                                ELSE '' END
      WHERE c.IdnOper_corr = p_guid;
    BEGIN
      DECLARE v_home int DEFAULT _Company_Number('OPNGINFOPATH', 'CenyPrecision', 2);
      DECLARE v_foreign int DEFAULT _Company_Number('OPNGINFOPATH', 'CenyPrecisionWalutowe', 4);
      UPDATE oppo_corr_e c FORCE INDEX (IdnOper_corr) STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = c.GUID
        SET p.ilosc = IF(c.Changed = 1, c.d_ilosc, 0), p.wartnet = IF(c.Changed = 1, c.d_wartnet, 0),
            p.wartnetWal = IF(c.Changed = 1, c.d_wartnetWal, 0),
            p.wartvat = IF(c.Changed = 1, c.d_wartvat, 0), p.wartbrt = IF(c.Changed = 1, c.d_wartbrt, 0),
            p.wartbrtWal = IF(c.Changed = 1, c.d_wartbrtWal, 0),
            p.cenanet = c.j_cenanet, p.cenabrt = c.j_cenabrt, p.rabat = c.j_rabat, p.IdnVat = c.j_idnvat,
            p.kurs = c.j_kurs, p.pkwiu = c.j_pkwiu,
            p.towrnazwa = c.j_towrnazwa, p.towrnazwa2 = c.j_towrnazwa2, p.uwagi = c.j_uwagi, p.uwagi2 = c.j_uwagi2,
            p.CenaNetWalzRab = IF(c.j_rabat = 0, c.j_cenanet,
                                  _Round_To(c.j_cenanet * (100 - c.j_rabat) * 0.01,
                                            IF(c.j_kurs = 1, v_home, v_foreign))),
            p.CcenanetPL = IF(c.j_kurs = 1, c.j_cenanet, _As_Money(c.j_cenanet * c.j_kurs)),
            p.Rodzaj_Przeliczenia = c.j_Rodzaj_Przeliczenia, p.waga = p.waga_jedn * IF(c.Changed = 1, c.d_ilosc, 0),
            p.grp_TowrNazwa = c.j_grp_TowrNazwa, p.grp_TowrSymb = c.j_grp_TowrSymb, p.grp_Ilosc = c.j_grp_Ilosc,
            p.grp_Jednostka = c.j_grp_Jednostka
        WHERE c.IdnOper_corr = p_guid;
    END;
  END IF //

-- Positions whose amounts stay need not stand on the correction.
CREATE OR REPLACE PROCEDURE _Correction_Drop_Unchanged(p_guid varchar(38))
BEGIN
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  UPDATE oppo_corr_e FORCE INDEX (IdnOper_corr) SET deleted = 1
    WHERE IdnOper_corr = p_guid AND (d_ilosc, d_wartnet, d_wartbrt) = (0, 0, 0);
  CALL _Buffer_Compute(p_guid);
END //

-- What a correction does beside what stands on it. t_original and t_corrected are those of this one.
CREATE OR REPLACE PROCEDURE _Check_Corrected_Goods(p_guid varchar(38))
BEGIN
  DECLARE v_until date DEFAULT _Closed_Until(2);
  DECLARE v_text text;
  SELECT GROUP_CONCAT(DISTINCT '\n', r.nrdokmag, ', ', r.towrsymb, ': ', _Quantity_Text(ABS(r.ilosc)) SEPARATOR '')
    INTO v_text
    FROM opng_e n JOIN oppo_corr_e c ON c.IdnOper_corr = n.GUID AND c.deleted = 0 AND c.d_ilosc < 0
      JOIN t_original o ON o.GUID = c.GUID_orig AND o.usluga <= 0
      JOIN (SELECT d.KontrGUID, d.nrdokmag, d.datawplywu, p.idntowr, p.towrsymb, p.ilosc
            FROM opng d JOIN operdoc k ON k.rodzaj = d.rodzaj AND k.grupa = 2 AND k.Partner = 1
              AND k.Side <> k.StockDir JOIN oppo p ON p.idnoper = d.GUID AND p.idnWZ = ''
            WHERE d.KorektaGUID = '' AND d.deleted = 0 AND d.Tymczasowa = 0) r ON r.KontrGUID = n.KontrGUID
              AND r.idntowr = o.idntowr
        AND r.datawplywu >= o.datawplywu
      JOIN operdoc s ON s.rodzaj = n.rodzaj AND s.grupa = 0
    WHERE n.GUID = p_guid AND NOT EXISTS (SELECT 1 FROM opng WHERE GUID = p_guid);
  CALL _Check_Says(v_text IS NOT NULL, 'Doubt', CONCAT('Ten towar klient już zwrócił:', v_text,
    '\nFakturę korygującą do zwrotu wystawia się z niego poleceniem "Faktura do WZ/PZ...".\nCzy mimo to przyjąć towar jeszcze raz, z tą korektą?'));
  SELECT GROUP_CONCAT('\n', d.nrdokmag, ' z ', DATE_FORMAT(d.datawplywu, '%d.%m.%Y'), ', ', o.towrsymb
                      ORDER BY c.lp SEPARATOR '') INTO v_text
    FROM oppo_corr_e c JOIN t_original o ON o.GUID = c.GUID_orig AND o.usluga <= 0 AND o.domagazynu <> 0
      JOIN opng d ON d.GUID = o.idnoper AND d.datawplywu <= v_until
      JOIN opng_e n ON n.GUID = c.IdnOper_corr JOIN operdoc k ON k.rodzaj = n.rodzaj AND k.grupa = 1 AND k.Corrects
    WHERE c.IdnOper_corr = p_guid AND c.deleted = 0
      AND (-c.d_ilosc > o.iloscpozost OR c.j_ilosc <> 0
           AND ABS(c.j_wartnet * c.b_ilosc - c.b_wartnet * c.j_ilosc) > 0.01 * ABS(c.b_ilosc))
      AND NOT EXISTS (SELECT 1 FROM opng WHERE GUID = p_guid);
  CALL _Check_Says(v_text IS NOT NULL, 'Doubt',
                   CONCAT('Ta korekta zmieni wartość towarów, które przyjęto w zamkniętym okresie (do ',
                          DATE_FORMAT(v_until, '%d.%m.%Y'), '):', v_text,
    '\nZmienią się też koszty i stany podane za ten okres.\nCzy mimo to zapisać korektę?'));
END //

CREATE OR REPLACE PROCEDURE _Check_Correction(p_guid varchar(38))
BEGIN
  DECLARE v_text text;
  DECLARE v_found boolean;
  DECLARE v_corrected varchar(38) DEFAULT (SELECT KorektaGUID FROM opng_e WHERE GUID = p_guid);
  IF v_corrected <> '' THEN
    CALL _Correction_State(p_guid);
    SELECT EXISTS (
        SELECT 1 FROM oppo_corr_e c LEFT JOIN t_corrected t ON t.GUID = c.GUID_orig
        WHERE c.IdnOper_corr = p_guid
          AND NOT (t.ilosc, t.cenanet, t.wartnet, t.wartbrt, t.IdnVat) <=>
            (c.b_ilosc, c.b_cenanet, c.b_wartnet, c.b_wartbrt, c.b_idnvat)) INTO v_found;
    CALL _Check_Says(v_found,
      'Stop', 'Korygowany dokument zmieniono w tym czasie na innym stanowisku.\nZacznij korektę od nowa.');
    -- Of each position, and of all its goods together: some may have come back on a document of their own.
    SELECT CONCAT('Korygowana wartość ilości została przekroczona:\noryginalnie było: ', _Quantity_Text(original),
                  '\ndotychczas skorygowano: ',
                  _Quantity_Text(-corrected), '\nmożesz skorygować: ', _Quantity_Text(original + corrected),
                  '\nkorygujesz: ', _Quantity_Text(difference))
      INTO v_text
      FROM (SELECT o.idntowr, SUM(t.original) AS original, SUM(t.all_ilosc) AS corrected,
                   SUM(IFNULL(c.d_ilosc, 0)) AS difference
            FROM t_corrected t JOIN t_original o ON o.GUID = t.GUID
              LEFT JOIN oppo_corr_e c ON c.GUID_orig = t.GUID AND c.IdnOper_corr = p_guid AND c.deleted = 0
            GROUP BY o.idntowr, t.GUID WITH ROLLUP) sums
      WHERE idntowr IS NOT NULL AND difference < 0 AND original + corrected + difference < 0 LIMIT 1;
    CALL _Check_Says(v_text IS NOT NULL, 'Stop', v_text);
    -- The VAT of each follows from what those before it have left.
    SELECT MIN(IF(l.nrdokfin <> '', l.nrdokfin, l.nrdokmag)) INTO v_text
      FROM opng n JOIN opng l ON l.KorektaGUID = n.KorektaGUID AND l.idn > n.idn AND l.deleted = 0
        JOIN operdoc k ON k.rodzaj = l.rodzaj AND k.Corrects
      WHERE n.GUID = p_guid AND n.KorektaGUID <> '' AND EXISTS (
        SELECT 1 FROM oppo_corr_e c JOIN oppo o ON o.GUID = c.GUID
        WHERE c.IdnOper_corr = p_guid
          AND (c.d_ilosc, c.d_wartnet, c.d_wartbrt, c.j_idnvat) <> (o.ilosc, o.wartnet, o.wartbrt, o.IdnVat));
    CALL _Check_Says(v_text IS NOT NULL, 'Stop',
                     CONCAT('Po tej korekcie wystawiono następną: ', v_text,
                            '.\nZmień tamtą albo wystaw kolejną korektę.'));
    SELECT EXISTS (
        SELECT 1 FROM oppo_corr_e c JOIN opng_e n ON n.GUID = c.IdnOper_corr JOIN operdoc k USING (rodzaj)
        WHERE c.IdnOper_corr = p_guid AND c.deleted = 0 AND c.d_ilosc > 0 AND k.grupa = 2) INTO v_found;
    CALL _Check_Says(v_found, 'Stop',
      'Korekta dokumentu magazynowego może tylko zmniejszyć ilość.\nNa dodatkowy towar wystaw nowy dokument.');
    -- Nobody gives back more than was to be paid. Documents without positions are corrected by their rates of VAT.
    SELECT GROUP_CONCAT('\n', what, ': zostało ', _Amount_Text(was), ', a korekta odejmuje ', _Amount_Text(was - becomes)
                        SEPARATOR '') INTO v_text
      FROM (SELECT b_towrsymb AS what, b_wartnet AS was, j_wartnet AS becomes FROM oppo_corr_e
            WHERE IdnOper_corr = p_guid AND deleted = 0
            UNION ALL SELECT CONCAT('VAT ', r.shortname), IFNULL(v.netto, 0), IFNULL(v.netto, 0) + e.Netto
            FROM opng_vat_e e JOIN v_erp_vat r ON r.ID = e.IdVat
              LEFT JOIN (SELECT a.idVat, SUM(a.netto) AS netto FROM opng o JOIN opng_vat a ON a.idnoper = o.GUID
                         WHERE (o.GUID = v_corrected OR o.KorektaGUID = v_corrected) AND o.deleted = 0
                           AND o.GUID <> p_guid GROUP BY a.idVat) v ON v.idVat = e.IdVat
            WHERE e.IdnOper = p_guid AND e.Netto < 0
              AND NOT EXISTS (SELECT 1 FROM oppo_corr_e WHERE IdnOper_corr = p_guid)) amounts
      WHERE was >= 0 AND becomes < 0;
    CALL _Check_Says(v_text IS NOT NULL, 'Doubt',
                     CONCAT('Ta korekta odejmuje więcej, niż zostało z korygowanego dokumentu (netto):', v_text,
                            '\nCzy mimo to ją zapisać?'));
    SELECT NOT EXISTS (SELECT 1 FROM oppo_corr_e WHERE IdnOper_corr = p_guid AND deleted = 0 AND Changed > 0)
      AND NOT EXISTS (SELECT 1 FROM opng_vat_e WHERE IdnOper = p_guid AND (Netto, Vat, Brutto) <> (0, 0, 0))
      AND NOT EXISTS (SELECT 1 FROM opng WHERE GUID = p_guid)
      INTO v_found;
    CALL _Check_Says(v_found, 'Ask', 'Ta korekta nie zmienia żadnej pozycji.\nCzy mimo to ją zapisać?');
    CALL _Check_Corrected_Goods(p_guid);
  END IF;
END //

-- p_guid: a row with 'Reset…', the correction with 'Update…'. p_value '1' also keeps the row as it was from now on.
CREATE OR REPLACE PROCEDURE opng_E_LetPostCorr(p_action varchar(100), p_guid varchar(38), p_value varchar(255),
                                               p4 varchar(255))
BEGIN
  DECLARE v_document varchar(38) DEFAULT IFNULL((SELECT IdnOper_corr FROM oppo_corr_e WHERE GUID = p_guid), p_guid);
  CALL _ng_e_rec_do('Need.Update', v_document, '', '');
  CASE p_action
    WHEN 'Reset.to.oryginal.1.oppo_corr_e.row' THEN
      CALL _Correction_Reset(p_guid, v_document);
      UPDATE oppo_corr_e SET Fixed = p_value = '1' WHERE GUID = p_guid;
    WHEN 'Update.all.oppo_corr_e.rows' THEN DO 0;
    ELSE CALL _Raise_Unknown_Action('opng_E_LetPostCorr', p_action);
  END CASE;
  CALL _Buffer_Compute(v_document);
END //

DELIMITER ;
