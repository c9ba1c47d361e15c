-- What the papers of corrections say of positions.

DELIMITER //

-- A correction holds what it changes. In t_print_korekta stands what each position was after the corrections before it
-- ("_bylo"), and what it is from now on ("_jest"), in the document's currency. The corrected positions may be archived
-- by year.
CREATE OR REPLACE PROCEDURE fr_kelt_korekta(p_guid varchar(38))
BEGIN
  DECLARE v_year int DEFAULT IFNULL((SELECT RokKorekty FROM opng WHERE GUID = p_guid), 0);
  DECLARE v_statement text DEFAULT CONCAT('CREATE OR REPLACE TEMPORARY TABLE t_original (PRIMARY KEY (GUID)) SELECT * FROM oppo', IF(v_year = 0, '', v_year),
                                          ' WHERE GUID IN (SELECT guidkorpo FROM oppo WHERE idnoper = ?)');
  EXECUTE IMMEDIATE v_statement USING p_guid;
  CREATE OR REPLACE TEMPORARY TABLE t_print_korekta
    SELECT c.*, c.ilosc_bylo AS ilosc, c.idnvat_bylo AS idnvat, c.cenanet_bylo AS cenanet, c.cenabrt_bylo AS cenabrt,
           c.wartnet_bylo AS wartnet, c.wartvat_bylo AS wartvat, c.wartbrt_bylo AS wartbrt,
           c.wartnetWal_bylo AS wartnetWal,
           c.ilosc_bylo + c.ilosc_zmiana AS ilosc_jest, c.wartnet_bylo + c.wartnet_zmiana AS wartnet_jest,
           c.wartvat_bylo + c.wartvat_zmiana AS wartvat_jest, c.wartbrt_bylo + c.wartbrt_zmiana AS wartbrt_jest,
           c.wartnetWal_bylo + c.wartnetWal_zmiana AS wartnetWal_jest
    FROM (SELECT K.idnoper, K.GUID, K.LP, K.towrsymb, K.usluga,
                 _Name_Of_Unit(J.Nazwa, J.Nazwa1, N.lang_id) AS Jednostka,
                 _Name_Of_Unit(J.Nazwa, J.Nazwa1, N.lang_id) AS Jednostka_bylo, K.towrnazwa,
                 _With_Description(_Name_Of_Goods(K.idntowr, K.towrnazwa, N.lang_id), K.towrnazwa2, O.usluga,
                                   K.uwagi) AS towrnazwa_jest,
                 _With_Description(_Name_Of_Goods(O.idntowr, IFNULL(L.towrnazwa, O.towrnazwa), N.lang_id),
                                   IFNULL(L.towrnazwa2, O.towrnazwa2), O.usluga,
                                   IF(L.idn IS NULL, O.uwagi, L.uwagi)) AS towrnazwa_bylo,
                 K.pkwiu AS pkwiu_jest, IFNULL(L.pkwiu, O.pkwiu) AS pkwiu_bylo, K.rabat AS rabat_jest,
                 IFNULL(L.rabat, O.rabat) AS rabat_bylo,
                 K.IdnVat AS idnvat_jest, IFNULL(L.IdnVat, O.IdnVat) AS idnvat_bylo,
                 _Print_Rate(vj.ID, vj.shortname) AS VatStr_jest, _Print_Rate(vb.ID, vb.shortname) AS VatStr_bylo,
                 K.CenaNetWalzRab AS cenanet_jest, IFNULL(L.CenaNetWalzRab, O.CenaNetWalzRab) AS cenanet_bylo,
                 IF(K.kurs <> 1, ROUND(K.CenaNetWalzRab * (1 + vj.`Value`), 4), K.cenabrt) AS cenabrt_jest,
                 IF(K.kurs <> 1, ROUND(IFNULL(L.CenaNetWalzRab, O.CenaNetWalzRab) * (1 + vb.`Value`), 4),
                    IFNULL(L.cenabrt, O.cenabrt)) AS cenabrt_bylo,
                 O.ilosc + IFNULL(S.ilosc, 0) AS ilosc_bylo, O.wartnetWal + IFNULL(S.wartnetWal, 0) AS wartnetWal_bylo,
                 IF(K.kurs <> 1, O.wartnetWal + IFNULL(S.wartnetWal, 0),
                    O.wartnet - O.koszt_nabycia + IFNULL(S.wartnet, 0)) AS wartnet_bylo,
                 IF(K.kurs <> 1, O.wartbrtWal - O.wartnetWal + IFNULL(S.wartbrtWal - S.wartnetWal, 0),
                    O.wartvat + IFNULL(S.wartvat, 0)) AS wartvat_bylo,
                 IF(K.kurs <> 1, O.wartbrtWal + IFNULL(S.wartbrtWal, 0),
                    O.wartbrt - O.koszt_nabycia + IFNULL(S.wartbrt, 0)) AS wartbrt_bylo,
                 K.ilosc AS ilosc_zmiana, K.wartnetWal AS wartnetWal_zmiana,
                 IF(K.kurs <> 1, K.wartnetWal, K.wartnet) AS wartnet_zmiana,
                 IF(K.kurs <> 1, K.wartbrtWal - K.wartnetWal, K.wartvat) AS wartvat_zmiana,
                 IF(K.kurs <> 1, K.wartbrtWal, K.wartbrt) AS wartbrt_zmiana,
                 D.rodzaj AS RodzajDocKor, IF(D.grupaoper = 2, D.nrdokmag, D.nrdokfin) AS NrdokfinDocKor,
                 D.datawystaw AS DataWystawDocKor,
                 (SELECT GROUP_CONCAT(DISTINCT IF(w.grupaoper = 2, w.nrdokmag, w.nrdokfin)
                                      ORDER BY w.idn SEPARATOR ', ')
                  FROM oppo e JOIN opng w ON w.GUID = e.idnoper
                  WHERE e.guidkorpo = K.guidkorpo AND e.idn < K.idn AND e.idnoper <> K.idnoper
                    AND w.KorektaGUID = N.KorektaGUID AND w.deleted = 0) AS DotychczasoweKorekty
          FROM oppo K
            JOIN t_original O ON O.GUID = K.guidkorpo
            LEFT JOIN (SELECT k.GUID, MAX(e.idn) AS last, SUM(e.ilosc) AS ilosc, SUM(e.wartnet) AS wartnet,
                              SUM(e.wartvat) AS wartvat,
                              SUM(e.wartbrt) AS wartbrt, SUM(e.wartnetWal) AS wartnetWal,
                              SUM(e.wartbrtWal) AS wartbrtWal
                       FROM oppo k STRAIGHT_JOIN v_korekty_pozycji e ON e.guidkorpo = k.guidkorpo AND e.idn < k.idn
                       WHERE k.idnoper = p_guid AND k.guidkorpo <> '' GROUP BY k.GUID) S ON S.GUID = K.GUID
            LEFT JOIN oppo L ON L.idn = S.last
            LEFT JOIN opng N ON N.GUID = K.idnoper
            LEFT JOIN opng D ON D.GUID = N.KorektaGUID
            LEFT JOIN Jednostki J ON J.idn = K.Jednostka
            LEFT JOIN v_erp_vat vj ON vj.ID = K.IdnVat
            LEFT JOIN v_erp_vat vb ON vb.ID = IFNULL(L.IdnVat, O.IdnVat)
          WHERE K.idnoper = p_guid AND (O.opakowanie_zwrotne = 0 OR _Prints_Packaging(p_guid))) c;
  UPDATE t_print_korekta
    SET cenanet_bylo = _Print_Price(cenanet_bylo, ilosc_bylo, wartnet_bylo),
        cenanet_jest = _Print_Price(cenanet_jest, ilosc_jest, wartnet_jest),
        cenabrt_bylo = _Print_Price(cenabrt_bylo, ilosc_bylo, wartbrt_bylo),
        cenabrt_jest = _Print_Price(cenabrt_jest, ilosc_jest, wartbrt_jest),
        cenanet = cenanet_bylo, cenabrt = cenabrt_bylo;
END //

-- What a customer has bought as one thing is corrected as one on his paper, with the positions of it that stay as they
-- were. One thing has one rate of tax: of a group that has or gets several, the corrected positions stand there, each
-- under its name. It follows fr_kelt_korekta, and changes its table. The storeman sees the goods.
CREATE OR REPLACE PROCEDURE fr_kelt_korekta_grup(p_guid varchar(38))
BEGIN
  DECLARE v_corrected varchar(38);
  DECLARE v_year int;
  DECLARE v_language varchar(8);
  DECLARE v_found, v_from_net boolean;
  SELECT COUNT(*) > 0 INTO v_found FROM opng n JOIN oppo k ON k.idnoper = n.GUID
    JOIN t_original o ON o.GUID = k.guidkorpo
    WHERE n.GUID = p_guid AND n.grupaoper <> 2 AND o.grp_GUID <> '';
  IF v_found THEN
    SELECT KorektaGUID, RokKorekty, Przeliczenie_B_N = 0, lang_id INTO v_corrected, v_year, v_from_net, v_language
      FROM opng WHERE GUID = p_guid;
    CALL _Corrected_State(p_guid, v_corrected, v_year);
    -- The invoice says the tax of a group's sum, not the sum of its positions' taxes.
    CREATE OR REPLACE TEMPORARY TABLE t_corrected_groups (PRIMARY KEY (grp_GUID))
      SELECT g.*, IFNULL(k.grp_TowrNazwa, was_name) AS name, IFNULL(k.grp_TowrSymb, symbol) AS new_symbol,
             IFNULL(k.grp_Ilosc, was_quantity) AS quantity,
             _Name_Of_Unit(W.Nazwa, W.Nazwa1, v_language) AS was_unit,
             _Name_Of_Unit(J.Nazwa, J.Nazwa1, v_language) AS unit
      FROM (SELECT o.grp_GUID,
                   COUNT(DISTINCT c.IdnVat) = 1 AND COUNT(DISTINCT IFNULL(n.IdnVat, c.IdnVat)) = 1 AS is_one,
                   SUM(IF(o.kurs <> 1, c.wartnetWal, c.wartnet)) AS net,
                   SUM(IF(o.kurs <> 1, c.wartbrtWal, c.wartbrt))
                     + IF(v_from_net, ROUND(SUM(IF(o.kurs <> 1, o.wartnetWal, o.wartnet)) * MAX(v.`Value`), 2)
                                      - SUM(IF(o.kurs <> 1, o.wartbrtWal - o.wartnetWal, o.wartbrt - o.wartnet)),
                                      0) AS gross,
                   SUM(c.wartnetWal) AS net_cur,
                   MAX(IF(o.GUID = o.grp_GUID, c.grp_TowrNazwa, '')) AS was_name,
                   MAX(IF(o.GUID = o.grp_GUID, c.grp_TowrSymb, '')) AS symbol,
                   MAX(IF(o.GUID = o.grp_GUID, IFNULL(NULLIF(c.grp_Ilosc, 0), o.grp_Ilosc), 0)) AS was_quantity,
                   MAX(IF(o.GUID = o.grp_GUID, c.grp_Jednostka, 0)) AS jednostka
            FROM t_original o JOIN t_corrected c ON c.GUID = o.GUID
              LEFT JOIN oppo n ON n.guidkorpo = o.GUID AND n.idnoper = p_guid
              LEFT JOIN v_erp_vat v ON v.ID = o.IdnVat
            WHERE o.grp_GUID <> '' GROUP BY o.grp_GUID) g
        LEFT JOIN oppo k ON k.guidkorpo = g.grp_GUID AND k.idnoper = p_guid AND k.grp_TowrNazwa <> ''
        LEFT JOIN Jednostki W ON W.idn = g.jednostka
        LEFT JOIN Jednostki J ON J.idn = IFNULL(k.grp_Jednostka, g.jednostka);
    CREATE OR REPLACE TEMPORARY TABLE t_print_group (PRIMARY KEY (GUID))
      SELECT t.GUID, o.grp_GUID, ROW_NUMBER() OVER (PARTITION BY o.grp_GUID ORDER BY t.LP, t.GUID) AS nr,
             SUM(t.wartnet_zmiana) OVER (PARTITION BY o.grp_GUID) AS net,
             SUM(t.wartbrt_zmiana) OVER (PARTITION BY o.grp_GUID) AS gross,
             SUM(t.wartnetWal_zmiana) OVER (PARTITION BY o.grp_GUID) AS net_cur
      FROM t_print_korekta t JOIN oppo k ON k.GUID = t.GUID JOIN t_original o ON o.GUID = k.guidkorpo
        JOIN t_corrected_groups g ON g.grp_GUID = o.grp_GUID AND g.is_one;
    UPDATE t_print_korekta t JOIN oppo k ON k.GUID = t.GUID JOIN t_original o ON o.GUID = k.guidkorpo
      JOIN t_corrected_groups g ON g.grp_GUID = o.grp_GUID AND NOT g.is_one
      SET t.towrnazwa_bylo = CONCAT(g.was_name, ': ', t.towrnazwa_bylo),
          t.towrnazwa_jest = CONCAT(g.name, ': ', t.towrnazwa_jest);
    DELETE t FROM t_print_group p JOIN t_print_korekta t ON t.GUID = p.GUID WHERE p.nr > 1;
    UPDATE t_print_group p JOIN t_print_korekta t ON t.GUID = p.GUID
      JOIN t_corrected_groups g ON g.grp_GUID = p.grp_GUID
      SET t.towrsymb = g.new_symbol, t.towrnazwa = g.name, t.towrnazwa_jest = g.name, t.towrnazwa_bylo = g.was_name,
          t.Jednostka = g.unit, t.Jednostka_bylo = g.was_unit, t.rabat_jest = 0, t.rabat_bylo = 0,
          t.ilosc = g.was_quantity, t.ilosc_bylo = g.was_quantity, t.ilosc_jest = g.quantity,
          t.ilosc_zmiana = g.quantity - g.was_quantity,
          t.wartnet = g.net, t.wartnet_bylo = g.net, t.wartnet_zmiana = p.net, t.wartnet_jest = g.net + p.net,
          t.wartbrt = g.gross, t.wartbrt_bylo = g.gross, t.wartbrt_zmiana = p.gross, t.wartbrt_jest = g.gross + p.gross,
          t.wartvat = g.gross - g.net, t.wartvat_bylo = g.gross - g.net, t.wartvat_zmiana = p.gross - p.net,
          t.wartvat_jest = g.gross + p.gross - g.net - p.net,
          t.wartnetWal = g.net_cur, t.wartnetWal_bylo = g.net_cur, t.wartnetWal_zmiana = p.net_cur,
          t.wartnetWal_jest = g.net_cur + p.net_cur,
          t.cenanet = g.net / g.was_quantity, t.cenanet_bylo = g.net / g.was_quantity,
          t.cenanet_jest = IF(g.quantity = 0, g.net / g.was_quantity, (g.net + p.net) / g.quantity),
          t.cenabrt = g.gross / g.was_quantity, t.cenabrt_bylo = g.gross / g.was_quantity,
          t.cenabrt_jest = IF(g.quantity = 0, g.gross / g.was_quantity, (g.gross + p.gross) / g.quantity)
      WHERE g.was_quantity <> 0;
  END IF;
END //

DELIMITER ;
