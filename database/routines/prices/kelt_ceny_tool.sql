-- The price of a position: these goods, this customer, this day, this currency. Whoever prices something asks here.

DELIMITER //

-- Whether the prices of a class hold the VAT. Views call these two, and are made before anybody has privileges.
CREATE OR REPLACE FUNCTION _Class_Is_Gross(p_class int) RETURNS boolean READS SQL DATA SQL SECURITY INVOKER
  RETURN _Company_Number('OPNGINFOPATH', 'Ceny brutto w cenniku', 0)
    OR IFNULL((SELECT czy_ceny_brt FROM klasycen WHERE idn = p_class), FALSE) //

-- A promotion counts from its first to its last day.
CREATE OR REPLACE FUNCTION _Listed_Price(p_price decimal(18, 6), p_promotion decimal(18, 6), p_from date, p_to date,
                                         p_day date) RETURNS decimal(18, 6)
  READS SQL DATA SQL SECURITY INVOKER
  RETURN IF(p_promotion > 0 AND p_day BETWEEN p_from AND p_to
            AND _Company_Number('', 'Ceny_promocyjne_aktywne', 1), p_promotion, p_price) //

CREATE OR REPLACE PROCEDURE kelt_ceny_tool(p_action varchar(100), p2 varchar(38), p3 varchar(20), p4 varchar(20),
                                           p5 varchar(30), p6 varchar(30), p7 varchar(255), p8 varchar(255))
BEGIN
  CASE p_action
  WHEN 'CALC_CENA_RABAT_SET_NG' THEN
    SET @price.contractor = p2, @price.kind = p3, @price.sale = p4, @price.hierarchical = p5, @price.day = p6,
        @price.agent = p7,
        @price.table = IF(p8 = '', 0, p8);
  WHEN 'CALC_CENA_RABAT_SET_PO' THEN
    SET @price.goods = p2, @price.class = p3, @price.discount = p5, @price.currency = p6,
        @price.rate = IF(p7 = '', 0, p7);
  WHEN 'CALC_CENA_RABAT_CALC_ALL' THEN
    CALL _Price_Candidates(p2 = '1', p4 <> '0');
  ELSE
    CALL _Raise_Unknown_Action('kelt_ceny_tool', p_action);
  END CASE;
END //

-- The last one published before the day.
CREATE OR REPLACE FUNCTION _Rate_Before(p_currency int, p_table int, p_day date) RETURNS decimal(18, 6) READS SQL DATA
BEGIN
  DECLARE v_rate decimal(18, 6) DEFAULT IF(p_currency < 1, 1, (
    SELECT kurs FROM kursy WHERE idnwaluty = p_currency AND idn_tab_kurs = p_table AND data < p_day AND kurs > 0
    ORDER BY data DESC LIMIT 1));
  IF v_rate IS NULL THEN
    CALL _Raise(CONCAT('Brak kursu waluty ', IFNULL((SELECT Symbol FROM waluty WHERE IDN = p_currency), p_currency),
                       ' sprzed dnia ', p_day, '.'));
  END IF;
  RETURN v_rate;
END //

-- The row of the sale price list for a class: in the currency asked for, else in the home one. A class without any
-- takes that of the first class that has one, if it is to.
CREATE OR REPLACE FUNCTION _Price_Row(p_goods varchar(38), p_class int, p_currency int, p_or_first boolean) RETURNS int
  DETERMINISTIC READS SQL DATA SQL SECURITY INVOKER
  RETURN (SELECT idn FROM cennik WHERE idntowr = p_goods AND czyzakup = 0 AND (klasa = p_class OR p_or_first)
          ORDER BY klasa <> p_class, klasa, waluta <> p_currency, waluta LIMIT 1) //

-- What one of a currency is worth at home. The document's own has the rate that stands on it, if there is one yet.
CREATE OR REPLACE FUNCTION _Price_Rate(p_currency int) RETURNS decimal(18, 6) READS SQL DATA
  RETURN IF(p_currency >= 1 AND p_currency = @price.currency
            AND @price.rate > 0, @price.rate, _Rate_Before(p_currency, @price.table, @price.day)) //

-- The newest special price that a contractor has on a day. It counts until its last day.
CREATE OR REPLACE FUNCTION _Offer_On(p_goods varchar(38), p_contractor varchar(38), p_day date)
  RETURNS int DETERMINISTIC READS SQL DATA
  RETURN (SELECT idn FROM oferty
          WHERE idntowr = p_goods AND kontrGUID = p_contractor AND dataoferty <= CURRENT_DATE
            AND IFNULL(DataDo >= p_day, TRUE)
            AND `status` = 0 AND cena <> 0
          ORDER BY dataoferty DESC, idn DESC LIMIT 1) //

-- A discount counts until its last day, if the company heeds that.
CREATE OR REPLACE FUNCTION _Discount_Counts(p_until date, p_day date) RETURNS boolean READS SQL DATA
  RETURN NOT IFNULL(p_until < p_day, FALSE)
    OR NOT _Company_Number('Rabaty', 'Rabaty hierarchiczne uzywaj daty waznosci', 0) //

-- Fills t_price_candidates with what may be taken. One with a question is taken only when the user says yes. Who has
-- chosen the price class himself gets its price, or none.
CREATE OR REPLACE PROCEDURE _Price_Find(p_of_class boolean)
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_price_candidates (
    source   int NOT NULL COMMENT '1 evidence price, 8 offer, 9 matrix, 10 price list, 11 goods card; in this order',
    priority int NOT NULL DEFAULT 0,
    nr       int NOT NULL DEFAULT 0 COMMENT 'among equals',
    list_row int COMMENT 'of cennik, whose price is still to be taken',
    places   int COMMENT 'of that price at home, if not the usual ones',
    less     decimal(18, 4) NOT NULL DEFAULT 0 COMMENT 'amount by which that price is lowered',
    as_is    tinyint NOT NULL DEFAULT 0 COMMENT '1 listed in the currency of the document',
    listed   decimal(18, 6) COMMENT 'in its own currency',
    at_home  decimal(30, 12),
    price    decimal(18, 6) COMMENT 'in that of the document; NULL: the position keeps its own',
    discount decimal(18, 4) NOT NULL DEFAULT 0,
    class    int NOT NULL DEFAULT 0,
    gross    tinyint NOT NULL DEFAULT 0,
    question text
  );
  IF p_of_class AND @price.sale = '1' THEN
    INSERT INTO t_price_candidates (source, list_row, class)
      SELECT 10, idn, klasa FROM cennik WHERE idn = _Price_Row(@price.goods, @price.class, @price.currency, FALSE);
  ELSE
    CALL _Price_Of_Evidence(@price.goods, @price.kind);
    CALL _Price_Of_Offer(@price.sale = '1', @price.hierarchical = '1');
    IF @price.sale = '1' THEN
      CALL _Price_Of_Class(@price.goods, @price.contractor, @price.agent, @price.class, @price.discount,
                           @price.currency);
      IF @price.hierarchical = '1' THEN
        CALL _Price_Of_Matrix(@price.goods, @price.contractor, @price.agent, @price.currency, @price.day);
      END IF;
      -- Discounts are for goods, and an advance is money.
      UPDATE t_price_candidates SET discount = 0
        WHERE source IN (9, 10) AND (SELECT _Position_Type(usluga, symbol) FROM TowrNg WHERE GUID = @price.goods) = 8;
    ELSE
      CALL _Price_Of_Purchase(@price.goods, @price.kind, @price.currency);
    END IF;
  END IF;
  CALL _Price_From_Lists(@price.currency, @price.day);
END //

CREATE OR REPLACE FUNCTION _Price_Text(p_price decimal(18, 6)) RETURNS varchar(40) DETERMINISTIC NO SQL
  RETURN FORMAT(p_price, IF(p_price = ROUND(p_price, 2), 2, 4), 'pl_PL') //

-- Answers them, the best first.
CREATE OR REPLACE PROCEDURE _Price_Candidates(p_of_class boolean, p_with_classes boolean)
BEGIN
  CALL _Price_Find(p_of_class);
  SELECT question IS NOT NULL AS AskExist, REPLACE(question, '<cena>', _Price_Text(IFNULL(listed, price))) AS AskMsg,
         IFNULL(listed, price) AS CenaWal, price AS Cena, discount AS Rabat,
         ROUND(price * (100 - discount) * 0.01, 4) AS CenaObl, gross AS czy_ceny_brt,
         IF(p_with_classes, class, 0) AS KlasaCenowa, source AS RabatType, 0 AS Towar_nie_realizuje_zamow
  FROM t_price_candidates
  ORDER BY source, priority DESC, at_home * (100 - discount), nr;
END //

CREATE OR REPLACE PROCEDURE _Price_Of_Offer(p_sale boolean, p_hierarchical boolean)
  INSERT INTO t_price_candidates (source, price, discount, class, gross, question)
    SELECT 8, IF(waluta = @price.currency AND cenazaile IN (0, 1), cena,
                 ROUND(CAST(cena AS decimal(40, 14)) * IF(waluta = @price.currency, 1, _Price_Rate(waluta))
                       / (IF(cenazaile = 0, 1, cenazaile) * IF(waluta = @price.currency, 1,
                                                               _Price_Rate(@price.currency))),
                       _Company_Number('OPNGINFOPATH', 'CenyPrecisionWalutowe', 4))),
           rabat, IF(p_sale, @price.class, 0), czy_ceny_brt <> 0,
           CONCAT('Warunek zastosowania ceny specjalnej:\n"', NULLIF(warunek, ''),
                  IF(p_sale OR _Sees_Costs(), '"\nCzy przepisać następującą cenę:\nCena: <cena> ?',
                     '"\nCzy przepisać tę cenę?'))
    FROM oferty WHERE idn = _Offer_On(@price.goods, @price.contractor, @price.day) AND (p_hierarchical OR NOT p_sale) //

-- Rows for the contractor or his representative that name the goods, a branch above them or their discount class. Goods
-- that nobody has put into a branch lie at the root. An amount is taken off the price, and what he has of his own off
-- the rest.
CREATE OR REPLACE PROCEDURE _Price_Of_Matrix(p_goods varchar(38), p_contractor varchar(38), p_agent varchar(38),
                                             p_currency int, p_day date)
BEGIN
  DECLARE v_asks boolean DEFAULT _Company_Number('OPNGINFOPATH\\Ceny_i_Rabaty',
                                                 'Pokazuj_Pytanie_z_warunkiem_udzielenia_rabatu', 0);
  DECLARE v_own decimal(18, 4);
  SELECT MAX(discount) INTO v_own FROM t_price_candidates WHERE source = 10;
  INSERT INTO t_price_candidates (source, priority, nr, list_row, less, discount, class, question)
    SELECT 9, m.priorytet, m.idn, _Price_Row(t.GUID, m.cennik, p_currency, FALSE),
           IF(m.czy_rabat_kwotowy, m.rabat_kwotowy, 0),
           IF(m.czy_rabat_kwotowy, v_own, m.procent), m.cennik,
           IF(v_asks, CONCAT('Warunek udzielenia rabatu:\n"', NULLIF(m.warunek, ''),
                             '"\nCzy przepisać następujące wartości:\nRabat: ',
                             FORMAT(IF(m.czy_rabat_kwotowy, v_own, m.procent), 2, 'pl_PL'), '%\nCena: <cena> ?'), NULL)
    FROM matrab m JOIN TowrNg t ON t.GUID = p_goods
    WHERE m.GuidK <> '' AND m.GuidK IN (p_contractor, p_agent)
      AND (m.GuidT = t.GUID OR m.klasarabattowar <> 0 AND m.klasarabattowar = t.klasarabatowa
           OR m.GuidT = '' AND m.towar <> ''
              AND INSTR(CONCAT(IF(t.TreeNode = '', '*', t.TreeNode), '|'),
                        CONCAT(TRIM(TRAILING '|' FROM m.towar), '|')) = 1)
      AND _Discount_Counts(m.waznosc, p_day)
      AND _Price_Row(t.GUID, m.cennik, p_currency, FALSE) IS NOT NULL;
END //

-- The contractor's class with his or his representative's discount, unless the table of discount classes has others.
CREATE OR REPLACE PROCEDURE _Price_Of_Class(p_goods varchar(38), p_contractor varchar(38), p_agent varchar(38),
                                            p_class int,
                                            p_discount decimal(18, 4), p_currency int)
BEGIN
  DECLARE v_or_first boolean DEFAULT _Company_Number('OPNGINFOPATH', 'Pobieraj_cene_z_najwyzszej_klasy_cen', 0);
  INSERT INTO t_price_candidates (source, list_row, places, discount, class)
    SELECT 10, IFNULL(c.idn, _Price_Row(t.GUID, p_class, p_currency, v_or_first)),
           IF(k.klasarabatowa <> 0 AND c.idn IS NOT NULL, 2, NULL),
           IFNULL(r.procent, GREATEST(p_discount, IFNULL(a.rabat, p_discount))), COALESCE(c.klasa, r.cennik, p_class)
    FROM TowrNg t
      LEFT JOIN kontrah k ON k.GUID = p_contractor
      LEFT JOIN kontrah a ON a.GUID = p_agent AND p_agent <> ''
      LEFT JOIN tabrabat r ON r.klasarabattowar = t.klasarabatowa AND r.klasarabatkontrah = NULLIF(k.klasarabatowa, 0)
      LEFT JOIN cennik c ON c.idntowr = t.GUID
        AND c.idn = _Price_Row(t.GUID, IFNULL(r.cennik, p_class), p_currency, v_or_first)
    WHERE t.GUID = p_goods;
END //

-- A price in the document's own currency is taken as it is listed; another one goes by way of the home currency.
CREATE OR REPLACE PROCEDURE _Price_From_Lists(p_currency int, p_day date)
BEGIN
  DECLARE v_home_places int DEFAULT _Company_Number('OPNGINFOPATH', 'CenyPrecisionPLN', 2);
  DECLARE v_foreign_places int DEFAULT _Company_Number('OPNGINFOPATH', 'CenyPrecisionWalutowe', 4);
  UPDATE t_price_candidates p
    JOIN cennik c ON c.idn = p.list_row
    SET p.listed = GREATEST(_Listed_Price(c.cena, c.Cena_promocyjna, c.waznoscod, c.waznoscdo, p_day) - p.less, 0),
        p.gross = _Class_Is_Gross(c.klasa),
        p.places = IFNULL(p.places, IF(c.waluta < 1, v_home_places, v_foreign_places)),
        p.as_is = GREATEST(c.waluta, 0) = GREATEST(p_currency, 0), p.at_home = _Price_Rate(c.waluta);
  UPDATE t_price_candidates
    SET at_home = at_home * listed,
        price = IF(as_is, listed, ROUND(at_home, places)),
        price = IF(as_is OR p_currency < 1, price,
                   ROUND(CAST(price AS decimal(30, 12)) / _Price_Rate(p_currency), v_foreign_places))
    WHERE list_row IS NOT NULL;
END //

-- What moves within the company has this price, if the company says so, whoever the document names.
CREATE OR REPLACE FUNCTION _Has_Evidence_Price(p_kind int) RETURNS boolean READS SQL DATA
  RETURN _Company_Number('', (SELECT CASE WHEN OwnUse AND Side = 0 THEN 'PrzypisywacCenyEwidDoPW'
                                          WHEN OwnUse THEN 'PrzypisywacCenyEwidDoRW'
                                          WHEN SubType = 2 THEN 'PrzypisywacCenyEwidDoINWENT' END FROM operdoc
                              WHERE rodzaj = p_kind), 0) //

CREATE OR REPLACE PROCEDURE _Price_Of_Evidence(p_goods varchar(38), p_kind int)
  INSERT INTO t_price_candidates (source, price)
    SELECT 1, cenaewid FROM TowrNg WHERE GUID = p_goods AND _Has_Evidence_Price(p_kind) //

CREATE OR REPLACE PROCEDURE _Price_Of_Purchase(p_goods varchar(38), p_kind int, p_currency int)
  INSERT INTO t_price_candidates (source, price, discount)
    (SELECT 10, cena, rabat FROM cennik WHERE idntowr = p_goods AND czyzakup = 1 AND waluta = p_currency
     ORDER BY klasa LIMIT 1)
    UNION ALL -- nobody else names a price, and the goods would enter stock or leave it for nothing
    SELECT 11, cost, 0 FROM (SELECT _Cost_Of_Goods(GUID, cenazkpnet) AS cost FROM TowrNg WHERE GUID = p_goods) T
      WHERE cost > 0 AND p_currency = 0 AND (SELECT OwnUse OR SubType = 2 FROM operdoc WHERE rodzaj = p_kind) //
