-- The sales to a contractor or of a goods item, with the customers' orders behind them, as the analysis centres show
-- them.
--
-- Sales and orders are gathered as rows of one table before anything is summed: a join of the two would count a
-- position as often as it was ordered. A sale stands under its day of sale, an order under the day on which it is due.
--
-- "zm" are the orders: WartNetPierwotnaZM what was ordered, of which WartNetSprzedZM has been delivered and
-- WartNetNieSprzedZM has not. WartNetSprzed is what was sold before corrections, WartNetKorekty what these have
-- changed,
-- WartNetSprzed_ZW the goods among it that came back, and WartNetSprzed_Final what remains.

DELIMITER //

-- The conditions are about the sold positions PO, their document NG, the goods TW and, for the last one, the orders'
-- positions ZP and ZM.
CREATE OR REPLACE PROCEDURE _Sales_And_Orders(p_sold text, p_ordered text, p_period int, p_sales_seen text,
                                              p_orders_seen text, p_key varchar(38))
BEGIN
  DECLARE v_from date DEFAULT MAKEDATE(IF(p_period > 0, p_period, YEAR(CURRENT_DATE) + p_period), 1);
  DECLARE v_to date DEFAULT MAKEDATE(IF(p_period > 0, p_period, YEAR(CURRENT_DATE)) + 1, 1) - INTERVAL 1 DAY;
  CREATE OR REPLACE TEMPORARY TABLE t_sales_and_orders (
    dzien date, dokument char(38), dok_korekta tinyint, korekta tinyint, KontrGUID char(38), idntowr char(38), kat5 int,
    ilosc decimal(18,6),
    wartnet decimal(18,4), rabat decimal(18,4), zamowiono decimal(18,6), wart_zamow decimal(18,4),
    wart_wydana decimal(18,4), z_zamowienia tinyint);
  SET p_sales_seen = _Check_Condition(p_sales_seen), p_orders_seen = _Check_Condition(p_orders_seen);
  EXECUTE IMMEDIATE CONCAT(
    'INSERT INTO t_sales_and_orders
       SELECT NG.datasprzed, NG.GUID, D.Side <> D.StockDir, PO.guidkorpo <> '''' OR D.Side <> D.StockDir OR PO.zwrot, NG.KontrGUID, PO.idntowr, PO.kat5, PO.ilosc, PO.wartnet, PO.rabat, 0, 0, 0,
              PO.GUIDzm <> '''' OR PO.guidkorpo <> '''' AND EXISTS (SELECT 1 FROM oppo sold WHERE sold.GUID = PO.guidkorpo AND sold.GUIDzm <> '''')
       FROM v_sprzedaz_pozycje PO JOIN opng NG ON NG.GUID = PO.idnoperfin JOIN operdoc D ON D.rodzaj = NG.rodzaj JOIN TowrNg TW ON TW.GUID = PO.idntowr
       WHERE NG.deleted = 0 AND NG.Tymczasowa = 0 AND NG.datasprzed BETWEEN ? AND ? AND ', p_sold, ' = ? AND ',
    p_sales_seen) USING v_from, v_to, p_key;
  EXECUTE IMMEDIATE CONCAT(
    'INSERT INTO t_sales_and_orders
       SELECT DATE(IFNULL(ZP.terminrealizacji, ZM.datawystaw)), NULL, 0, 0, ZM.kontrGUID, ZP.idntowr, ZP.kat5, 0, 0, 0,
              ZP.ilosc, ZP.wartnet, ROUND(ZP.wartnet * LEAST(ZP.zrealizowano / ZP.ilosc, 1), 2), 1
       FROM zmpo ZP JOIN zmng ZM ON ZM.GUID = ZP.idnNG AND ZM.wersja = ZP.wersja JOIN operdoc D ON D.rodzaj = ZP.rodzaj JOIN TowrNg TW ON TW.GUID = ZP.idntowr
       WHERE ZP.MagTyp = 2 AND D.Partner = 1 AND D.Side = 2 AND ZP.ilosc <> 0 AND ZP.Tymczasowa = 0 AND ZM.Tymczasowa = 0 AND ZM.deleted = 0
         AND DATE(IFNULL(ZP.terminrealizacji, ZM.datawystaw)) BETWEEN ? AND ? AND ', p_ordered, ' = ? AND ',
    p_orders_seen) USING v_from, v_to, p_key;
END //

-- The name of an action tells its period and what its rows are: "select_sprzedaz_wg_miesiecznie_towarow". A week that
-- two months share has a row in each.
CREATE OR REPLACE PROCEDURE _Sales_Statement(p_routine varchar(64), p_action varchar(100), p_condition text)
BEGIN
  DECLARE v_pattern varchar(200)
    DEFAULT '^select_sprzedaz_wg(_tygodni|_miesiecznie|_kwartalnie|_dnityg)?(_Kat1|_towarow|_kontrahentow)?$';
  DECLARE v_period, v_rows, v_text varchar(100);
  IF p_action NOT REGEXP v_pattern OR p_action = 'select_sprzedaz_wg' THEN
    CALL _Raise_Unknown_Action(p_routine, p_action);
  END IF;
  SET p_condition = _Check_Condition(p_condition),
      v_period = CASE REGEXP_REPLACE(p_action, v_pattern, '\\1')
                   WHEN '_tygodni' THEN 'datasprzed_Ms, datasprzed_Ty' WHEN '_miesiecznie' THEN 'datasprzed_Ms'
                   WHEN '_kwartalnie' THEN 'datasprzed_Kw' WHEN '_dnityg' THEN 'datasprzed_DzienTy' ELSE '' END,
      v_text = CASE REGEXP_REPLACE(p_action, v_pattern, '\\1')
                 WHEN '_tygodni' THEN 'DATE_FORMAT(MIN(dzien), ''%d.%m'')'
                 WHEN '_miesiecznie' THEN 'DATE_FORMAT(MIN(dzien), ''%m.%Y'')'
                 WHEN '_kwartalnie' THEN 'CONCAT(QUARTER(dzien), '' kw. '', YEAR(dzien))'
                 WHEN '_dnityg' THEN 'ELT(WEEKDAY(dzien) + 1, ''Pn'', ''Wt'', ''Śr'', ''Cz'', ''Pt'', ''So'', ''Nd'')'
                 ELSE '''''' END,
      v_rows = CASE REGEXP_REPLACE(p_action, v_pattern, '\\2')
                 WHEN '_Kat1' THEN 'kat5' WHEN '_towarow' THEN 'idntowr' WHEN '_kontrahentow' THEN 'KontrGUID'
                 ELSE '' END;
  EXECUTE IMMEDIATE CONCAT('
    SELECT S.*, CONCAT(IleDocSprzed, IF(IleDocKorekty = 0, '''', CONCAT('' + '', IleDocKorekty, '' kor.''))) AS IleDocAll_Opis,
           K.Symbol AS kontrsymbol, K.nazwa AS kontrnazwa, S.klucz_towaru AS IdnTowr, T.symbol AS TowrSymb,
           T.Nazwa AS towrnazwa,
           (SELECT valuex FROM v_ktw0 WHERE klucz = S.klasa ORDER BY rok DESC LIMIT 1) AS Kat_1,
           WartNet AS WartNetSprzed_Final, WartNet - WartNetPierwotnaZM AS WartNetDoPlanuZm,
           ROUND(100 * WartNetSprzed_ZW / NULLIF(WartNetSprzed, 0), 2) AS WartNetSprzed_ZW_Proc,
           ROUND(100 * WartNetKorekty / NULLIF(WartNetSprzed, 0), 2) AS WartNetKorekty_Proc,
           ROUND(100 * IloscKorekty / NULLIF(IloscSprzed, 0), 2) AS IloscKorekty_Proc,
           ROUND(100 * WartNetNieSprzedZM / NULLIF(WartNetPierwotnaZM, 0), 2) AS WartNetNieSprzedZM_Proc,
           ROUND(100 * WartNetZwrotyZM / NULLIF(WartNetSprzedZM, 0), 2) AS WartNetZwrotyZM_Proc,
           ROUND(100 * Ilosc_ZW / NULLIF(IloscZM, 0), 2) AS ZwrotowZM_Proc,
           ROUND(100 * WartNet / NULLIF(WartNetPierwotnaZM, 0), 2) AS WartNetSprzed_Final_Proc,
           ROUND(100 * (WartNet - WartNetPierwotnaZM) / NULLIF(WartNetPierwotnaZM, 0), 2) AS WartNetDoPlanuZm_Proc
    FROM (SELECT COUNT(DISTINCT dokument) AS IleDocAll, COUNT(DISTINCT IF(dok_korekta, NULL, dokument)) AS IleDocSprzed,
                 COUNT(DISTINCT IF(dok_korekta, dokument, NULL)) AS IleDocKorekty,
                 SUM(ilosc) AS Ilosc, SUM(IF(korekta, 0, ilosc)) AS IloscSprzed, SUM(IF(korekta, ilosc, 0)) AS IloscKorekty,
                 SUM(zamowiono) AS IloscZM, -SUM(IF(korekta, LEAST(ilosc, 0), 0)) AS Zwrot,
                 -SUM(IF(korekta AND wartnet < 0, LEAST(ilosc, 0), 0)) AS Zwrot_platny,
                 SUM(IF(korekta, LEAST(ilosc, 0), 0)) AS Ilosc_ZW,
                 SUM(wartnet) AS WartNet, SUM(IF(korekta, 0, wartnet)) AS WartNetSprzed,
                 SUM(IF(korekta, 0, wartnet)) AS WartNetSprzed_FVWZ, SUM(IF(korekta AND ilosc < 0, wartnet, 0)) AS WartNetSprzed_ZW,
                 SUM(IF(korekta, wartnet, 0)) AS WartNetKorekty, SUM(wart_zamow) AS WartNetPierwotnaZM,
                 SUM(wart_wydana) AS WartNetSprzedZM, SUM(wart_zamow - wart_wydana) AS WartNetNieSprzedZM,
                 SUM(IF(korekta OR z_zamowienia, 0, wartnet)) AS WartNetSprzedDodatkowoZM,
                 SUM(IF(korekta AND z_zamowienia AND ilosc < 0, wartnet, 0)) AS WartNetZwrotyZM,
                 ROUND(SUM(wartnet * rabat) / NULLIF(SUM(wartnet), 0), 2) AS Rabat,
                 MIN(dzien) AS datasprzed, YEAR(dzien) AS datasprzed_Rok, 100 * YEAR(dzien) + MONTH(dzien) AS datasprzed_Ms,
                 100 * YEAR(dzien) + QUARTER(dzien) AS datasprzed_Kw, YEARWEEK(dzien, 3) AS datasprzed_Ty,
                 DAYOFWEEK(dzien) AS datasprzed_DzienTy, ', v_text, ' AS okres,
                 ', IF(v_rows = 'KontrGUID', 'KontrGUID', 'MIN(KontrGUID)'), ' AS klucz_kontrahenta,
                 ', IF(v_rows = 'idntowr', 'idntowr', 'NULL'), ' AS klucz_towaru, ', IF(v_rows = 'kat5', 'kat5', 'NULL'), ' AS klasa
          FROM t_sales_and_orders GROUP BY ', CONCAT_WS(', ', NULLIF(v_period, ''), NULLIF(v_rows, '')), ') S
      LEFT JOIN kontrah K ON K.GUID = S.klucz_kontrahenta LEFT JOIN TowrNg T ON T.GUID = S.klucz_towaru
    HAVING ', p_condition, '
    ORDER BY ', IF(v_period = '', '', CONCAT(v_period, ', ')), 'WartNet DESC');
  DROP TEMPORARY TABLE t_sales_and_orders;
END //

-- What was sold on which day of the week.
CREATE OR REPLACE PROCEDURE _Sales_Of_Weekdays()
BEGIN
  SELECT K.Symbol AS KontrSymbol, T.symbol AS TowrSymb, T.Nazwa AS TowrNazwa, YEARWEEK(dzien, 3) AS datasprzed_Ty,
         100 * YEAR(dzien) + MONTH(dzien) AS datasprzed_Ms,
         CONCAT(DATE_FORMAT(MIN(dzien - INTERVAL WEEKDAY(dzien) DAY), '%d.%m - '),
                DATE_FORMAT(MIN(dzien + INTERVAL 6 - WEEKDAY(dzien) DAY), '%d.%m.%Y')) AS okres,
         SUM(ilosc * (WEEKDAY(dzien) = 0)) AS Ilosc_Pn, SUM(ilosc * (WEEKDAY(dzien) = 1)) AS Ilosc_Wt,
         SUM(ilosc * (WEEKDAY(dzien) = 2)) AS Ilosc_Sr, SUM(ilosc * (WEEKDAY(dzien) = 3)) AS Ilosc_Cz,
         SUM(ilosc * (WEEKDAY(dzien) = 4)) AS Ilosc_Pt, SUM(ilosc * (WEEKDAY(dzien) = 5)) AS Ilosc_So,
         SUM(ilosc * (WEEKDAY(dzien) = 6)) AS Ilosc_Nd, SUM(ilosc) AS Ilosc_All
  FROM t_sales_and_orders S LEFT JOIN kontrah K ON K.GUID = S.KontrGUID JOIN TowrNg T ON T.GUID = S.idntowr
  WHERE dokument IS NOT NULL
  GROUP BY S.KontrGUID, S.idntowr, datasprzed_Ms, datasprzed_Ty
  ORDER BY TowrSymb, datasprzed_Ms, datasprzed_Ty, KontrSymbol;
  DROP TEMPORARY TABLE t_sales_and_orders;
END //

-- The discounts that apply to him: his own, those of his sales agent, of his class and of his discount class. Prices
-- are net and in the home currency, whatever the price list and the offer hold.
CREATE OR REPLACE PROCEDURE _Discounts_Of_Contractor(p_kontr_guid varchar(38))
  SELECT Symbol, Nazwa, GuidT, Rabat, warunek, RabatDefault, waznosc, klasarabattowar, klasarabatkontrah, priorytet,
         rodzaj_rabatu_dla_k, rodzaj_rabatu_dla_t, ROUND(cena * kurs / vat, 4) AS cena_przed,
         ROUND(kurs * IF(czy_rabat_kwotowy, GREATEST(cena - Rabat, 0) * (100 - RabatDefault), cena * (100 - Rabat)) /
               100 / vat, 2) AS cena_po,
         cena_spec
  FROM (SELECT T.symbol AS Symbol,
               CASE m.rodzaj_rabatu_dla_t WHEN 0 THEN T.Nazwa WHEN 1 THEN m.towar
                 ELSE (SELECT nazwa FROM klasyrabatowe WHERE idn = m.klasarabattowar) END AS Nazwa,
               m.GuidT, IF(m.czy_rabat_kwotowy, m.rabat_kwotowy, m.procent) AS Rabat, m.czy_rabat_kwotowy, m.warunek,
               K.rabat AS RabatDefault, m.waznosc, m.klasarabattowar, m.klasarabatkontrah, m.priorytet,
               m.rodzaj_rabatu_dla_k, m.rodzaj_rabatu_dla_t,
               c.today AS cena, IF(c.is_gross, 1 + c.vat, 1) AS vat, r.kurs,
               (SELECT net FROM v_offered_prices
                WHERE m.GuidT <> '' AND idn = _Offer_On(m.GuidT, K.GUID, CURRENT_DATE)) AS cena_spec
        FROM kontrah K
          JOIN matrab m
            ON CASE m.rodzaj_rabatu_dla_k WHEN 0 THEN m.GuidK <> '' AND m.GuidK IN (K.GUID, K.AkwizytorGUID)
                                          WHEN 1 THEN CONCAT(K.TreeNode, '|') LIKE CONCAT(m.kontrahent, '|%')
                                          ELSE m.klasarabatkontrah = K.klasarabatowa END
          LEFT JOIN TowrNg T ON T.GUID = m.GuidT AND m.GuidT <> ''
          LEFT JOIN v_listed_prices c ON c.idn = _Price_Row(m.GuidT, m.cennik, 0, FALSE)
          LEFT JOIN kursy_calc r ON r.idnwaluty1 = c.waluta AND r.idnwaluty2 = 0 AND r.Idn_tab_kurs = 0
        WHERE K.GUID = p_kontr_guid AND _Discount_Counts(m.waznosc, CURRENT_DATE)) discounts
  ORDER BY priorytet DESC, rodzaj_rabatu_dla_t, Symbol, Nazwa //

-- p_period 0 is this year, -1 the last and this one, others are years. p_role '' asks for what he bought, 'G' for what
-- he pays, 'A' for what he sold as an agent. p_sales_seen and p_orders_seen leave what the caller may see, and
-- p_condition some of the sums.
CREATE OR REPLACE PROCEDURE ad_k_tools(p_action varchar(100), p_kontr_guid varchar(38), p_period int, p4 varchar(255),
                                       p_condition text, p_role varchar(5), p_sales_seen text, p_orders_seen text,
                                       p9 varchar(255), p10 varchar(255))
BEGIN
  DECLARE v_column varchar(20) DEFAULT CASE p_role WHEN 'G' THEN 'platnikGUID' WHEN 'A' THEN 'AkwizytorGUID'
                                                   ELSE 'KontrGUID' END;
  IF p_action = 'select_rabaty_matrab' THEN
    CALL _Discounts_Of_Contractor(p_kontr_guid);
  ELSE
    CALL _Sales_And_Orders(CONCAT('NG.', v_column), CONCAT('ZM.', v_column), p_period, p_sales_seen, p_orders_seen,
                           p_kontr_guid);
    IF p_action = 'select.sprzedaz.towar.tyg.dzien_do_dnia' THEN
      CALL _Sales_Of_Weekdays();
    ELSE
      CALL _Sales_Statement('ad_k_tools', p_action, p_condition);
    END IF;
  END IF;
END //

-- The statements of a goods item's sales.
CREATE OR REPLACE PROCEDURE ad_t_tools(p_action varchar(100), p_towr_guid varchar(38), p_period int, p4 varchar(255),
                                       p_condition text, p_sales_seen text, p_orders_seen text, p8 varchar(255),
                                       p9 varchar(255), p10 varchar(255))
BEGIN
  CALL _Sales_And_Orders('PO.idntowr', 'ZP.idntowr', p_period, p_sales_seen, p_orders_seen, p_towr_guid);
  CALL _Sales_Statement('ad_t_tools', p_action, p_condition);
END //

DELIMITER ;
