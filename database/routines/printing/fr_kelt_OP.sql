-- The rows of printed documents and orders, for companies whose templates take them from the server. The program itself
-- reads the same views.

DELIMITER //

-- An account as the chart of the year writes it, or the last chart before.
CREATE OR REPLACE FUNCTION _Account_Text(p_account varchar(64), p_day date)
  RETURNS varchar(64) READS SQL DATA SQL SECURITY INVOKER
  RETURN (SELECT symbol_fmt FROM plankont WHERE symbol = p_account AND p_account <> '' AND rok <= YEAR(p_day)
          ORDER BY rok DESC LIMIT 1) //

-- The name of a position, and what was typed of it. What somebody has remarked on a service says what was done.
CREATE OR REPLACE FUNCTION _With_Description(p_name text, p_second_name text, p_kind int, p_remarks text) RETURNS text
  DETERMINISTIC NO SQL SQL SECURITY INVOKER
  RETURN CONCAT_WS('\n', p_name, NULLIF(p_second_name, ''), IF(p_kind = 1, NULLIF(p_remarks, ''), NULL)) //

-- The warehouse of a position, where its document names another: what realises an order moves goods where they were
-- ordered.
CREATE OR REPLACE FUNCTION _Other_Warehouse(p_from int, p_to int, p_document_from int, p_document_to int)
  RETURNS varchar(255)
  READS SQL DATA SQL SECURITY INVOKER -- views are made before anybody has privileges
  RETURN IFNULL((SELECT GROUP_CONCAT(Opis ORDER BY IdnMagazynu = p_to SEPARATOR ' → ') FROM Magazyny
                 WHERE IdnMagazynu IN (p_from, p_to) AND IdnMagazynu NOT IN (p_document_from, p_document_to)), '') //

-- A tax number with its dashes: 0 puts them behind the digits 3, 6 and 8, 1 behind 3, 5 and 7.
CREATE OR REPLACE FUNCTION _Print_TaxNumber(p_number varchar(64), p_parts int) RETURNS varchar(64)
  DETERMINISTIC NO SQL SQL SECURITY INVOKER -- views are made before anybody has privileges
  RETURN IF(p_parts IN (0, 1) AND p_number REGEXP '^[0-9]{10}$',
            REGEXP_REPLACE(p_number, IF(p_parts = 0, '^(...)(...)(..)(..)$', '^(...)(..)(..)(...)$'),
                           '\\1-\\2-\\3-\\4'), p_number) //

-- The address that somebody has chosen for the goods of a document, where they go ("Dost") or are picked up ("Odbior").
-- A delivery note without one goes where its orders do, and an invoice where its delivery notes do, if all of them name
-- one place. A correction says what the corrected document does. NULL when nobody has chosen.
CREATE OR REPLACE FUNCTION _Address_Chosen_For(p_document char(38), p_purpose varchar(20))
  RETURNS char(38) READS SQL DATA SQL SECURITY INVOKER
BEGIN
  DECLARE v_document char(38) DEFAULT IFNULL((SELECT NULLIF(KorektaGUID, '') FROM opng WHERE GUID = p_document),
                                             p_document);
  RETURN COALESCE(
    (SELECT GUID FROM geo_int_adr_link WHERE objGUID IN (p_document, v_document) AND AdrTyp = p_purpose
     ORDER BY objGUID <> p_document, GUID LIMIT 1),
    (SELECT MIN(a.GUID)
     FROM (SELECT IFNULL(MIN(w.GUID),
                         IF(COUNT(DISTINCT IF(l.GUID IS NULL, NULL, IFNULL(z.Adres, ''))) = 1, MIN(z.GUID),
                            NULL)) AS GUID
           FROM oppo o LEFT JOIN geo_int_adr_link w ON w.objGUID = o.idnoper AND w.AdrTyp = p_purpose
             LEFT JOIN zmpo l ON o.GUIDzm <> '' AND l.GUID = o.GUIDzm
             LEFT JOIN geo_int_adr_link z ON z.objGUID = l.idnNG AND z.AdrTyp = p_purpose
           WHERE (o.idnoper = v_document OR o.idnWZ = v_document) AND o.guidkorpo = ''
             AND (o.usluga <= 0 OR o.GUIDzm <> '')
           GROUP BY o.idnoper) notes LEFT JOIN geo_int_adr_link a ON a.GUID = notes.GUID
     HAVING COUNT(DISTINCT IFNULL(a.Adres, '')) = 1));
END //

CREATE OR REPLACE FUNCTION _Print_Address_For(p_document char(38), p_purpose varchar(20))
  RETURNS varchar(500) READS SQL DATA SQL SECURITY INVOKER
BEGIN
  -- a function in the condition would run for every row
  DECLARE v_address char(38) DEFAULT _Address_Chosen_For(p_document, p_purpose);
  RETURN (SELECT Adres FROM geo_int_adr_link WHERE GUID = v_address);
END //

CREATE OR REPLACE FUNCTION _Print_Country_For(p_document char(38), p_purpose varchar(20))
  RETURNS varchar(255) READS SQL DATA SQL SECURITY INVOKER
BEGIN
  DECLARE v_address char(38) DEFAULT _Address_Chosen_For(p_document, p_purpose);
  RETURN (SELECT CONCAT(c.NAZWA, ' (', c.idn_kraju, ')') FROM geo_int_adr_link a
          JOIN Kraje c ON c.idn_kraju = IF(a.IDCountry = '', 'PL', a.IDCountry)
          WHERE a.GUID = v_address);
END //

-- The last line of an address abroad, in the language of the paper; NULL at home.
CREATE OR REPLACE FUNCTION _Print_Country_Abroad(p_code varchar(10), p_lang varchar(10))
  RETURNS varchar(255) READS SQL DATA SQL SECURITY INVOKER
  RETURN IF(p_code = 'PL', NULL, UPPER(_Name_Of_Country(p_code, p_lang))) //

-- Who pays for the buyer, in one line.
CREATE OR REPLACE FUNCTION _Print_Payer(p_payer char(38), p_lang varchar(10))
  RETURNS text READS SQL DATA SQL SECURITY INVOKER
  RETURN (SELECT CONCAT_WS(', ', k.nazwa, k.ulica, CONCAT(k.zipcode, ' ', k.NazwaMiasta),
                           IF(p_lang IN ('', 'pl'), NULL, _Name_Of_Country(k.IsoCountryCode, p_lang)),
                           CONCAT(_Word_Abroad('NIP', p_lang), ' ',
                                  IF(p_lang NOT IN ('', 'pl') AND k.nip REGEXP '^[0-9]{10}$',
                                     CONCAT(k.IsoCountryCode, k.nip),
                                     NULLIF(_Print_TaxNumber(k.nip, k.podzialnip), ''))))
          FROM kontrah k WHERE k.GUID = p_payer) //

-- Rates without a number are as short on paper as the others.
CREATE OR REPLACE FUNCTION _Print_Rate(p_rate int, p_name varchar(64)) RETURNS varchar(64)
  DETERMINISTIC NO SQL SQL SECURITY INVOKER
  RETURN CASE p_rate WHEN 3 THEN 'zw.' WHEN 5 THEN 'np.' ELSE p_name END //

-- The price that times the quantity gives the value beside it: the stored one, or when that was rounded, as many of its
-- places as it takes.
CREATE OR REPLACE FUNCTION _Print_Price(p_price decimal(18,6), p_quantity decimal(18,6), p_value decimal(18,4))
  RETURNS decimal(18,6)
  DETERMINISTIC NO SQL SQL SECURITY INVOKER
BEGIN
  DECLARE v_places int DEFAULT 2;
  IF p_quantity = 0 OR ROUND(p_price * p_quantity, 2) = ROUND(p_value, 2) THEN
    RETURN p_price;
  END IF;
  WHILE v_places < 6 AND ROUND(ROUND(p_value / p_quantity, v_places) * p_quantity, 2) <> ROUND(p_value, 2) DO
    SET v_places = v_places + 1;
  END WHILE;
  RETURN ROUND(p_value / p_quantity, v_places);
END //

-- What a stock-taking has counted is worth what so much of it costs in the books of that warehouse, as they are behind its
-- position: what has moved since, also on that day, changes no signed paper. Where they have none, the price of the
-- position holds.
CREATE OR REPLACE FUNCTION _Counted_Value(p_document varchar(38), p_goods varchar(38), p_counted decimal(18,6),
                                          p_price decimal(18,6))
  RETURNS decimal(18,2) READS SQL DATA SQL SECURITY INVOKER
  RETURN IF(p_counted = 0, 0, IFNULL(
    (SELECT ROUND(p_counted * SUM(m.wartosc) / NULLIF(SUM(m.ilosc), 0), 2)
     FROM opng n JOIN oppo_mag m ON m.idntowr = p_goods AND m.datawplywu <= n.datawplywu
       AND m.magazyn = IF(n.zmagazynu = 0, n.domagazynu, n.zmagazynu)
     WHERE n.GUID = p_document AND n.rodzaj = 39
       AND (m.datawplywu < n.datawplywu
            OR m.idn <= (SELECT MAX(idn) FROM oppo WHERE idnoper = p_document AND idntowr = p_goods))),
    ROUND(p_counted * p_price, 2))) //

-- Whether a text names a document by its whole number.
CREATE OR REPLACE FUNCTION _Names_Number(p_text text, p_number varchar(64))
  RETURNS boolean DETERMINISTIC NO SQL SQL SECURITY INVOKER
  RETURN p_text REGEXP CONCAT('(?<![[:alnum:]/])\\Q', p_number, '\\E(?![[:alnum:]/])') //

-- The orders that a document is for: those whose positions it has, and those of the customer that its "Dotyczy" names.
-- An advance has no position of theirs.
CREATE OR REPLACE FUNCTION _Orders_Of_Document(p_document varchar(38))
  RETURNS longtext READS SQL DATA SQL SECURITY INVOKER
  RETURN (
    SELECT JSON_ARRAYAGG(GUID)
    FROM (SELECT l.idnNG AS GUID FROM oppo p JOIN zmpo l ON l.GUID = p.GUIDzm
          WHERE (p.idnoperfin = p_document OR p.idnoper = p_document) AND p.GUIDzm <> ''
          UNION
          SELECT z.GUID
          FROM opng n JOIN zmng z ON z.kontrGUID = n.KontrGUID AND z.deleted = 0 AND z.nrzamw <> ''
            JOIN operdoc k ON k.rodzaj = z.rodzaj AND k.Partner = 1
          WHERE n.GUID = p_document AND n.KontrGUID <> ''
            AND _Names_Number(n.dotyczy, z.nrzamw)) o) //

CREATE OR REPLACE FUNCTION _Print_Orders(p_document varchar(38)) RETURNS text READS SQL DATA SQL SECURITY INVOKER
  RETURN (SELECT GROUP_CONCAT(z.nrzamw ORDER BY z.idn SEPARATOR ', ')
          FROM JSON_TABLE(_Orders_Of_Document(p_document),
                          '$[*]' COLUMNS (GUID char(38) COLLATE utf8mb4_polish_ci PATH '$')) o
            JOIN zmng z ON z.GUID = o.GUID) //

-- Whether nothing but money is invoiced, which was paid before the goods come.
CREATE OR REPLACE FUNCTION _Is_Advance(p_document varchar(38)) RETURNS tinyint READS SQL DATA SQL SECURITY INVOKER
  RETURN IFNULL((SELECT MIN(usluga = 8 AND wartbrt > 0) FROM oppo WHERE idnoperfin = p_document), 0) //

-- The advance invoices that a final one deducts: the one of just that amount, else they are used up in the order in
-- which they were paid.
-- One that was paid for an order counts only for invoices of that order. An advance invoice itself names those that the
-- order had before: the last one must.
CREATE OR REPLACE FUNCTION _Print_Advances(p_document varchar(38)) RETURNS text
  READS SQL DATA SQL SECURITY INVOKER
BEGIN
  DECLARE v_orders longtext;
  DECLARE v_deducted decimal(18,4) DEFAULT (SELECT -SUM(wartbrt) FROM oppo
                                            WHERE idnoperfin = p_document AND usluga = 8 AND guidkorpo = '');
  IF v_deducted IS NULL THEN
    RETURN '';
  END IF;
  SET v_orders = _Orders_Of_Document(p_document);
  IF v_deducted <= 0 THEN
    RETURN (
      SELECT GROUP_CONCAT(DISTINCT n.nrdokfin, ' (', n.datawystaw, ')' ORDER BY n.datawystaw, n.idn SEPARATOR ', ')
      FROM opng d JOIN opng n ON n.KontrGUID = d.KontrGUID AND n.deleted = 0 AND n.idn < d.idn
        JOIN oppo e ON e.idnoperfin = n.GUID AND e.usluga = 8 AND e.guidkorpo = '' AND e.wartbrt > 0
      WHERE d.GUID = p_document
        AND e.wartbrt + IFNULL((SELECT SUM(k.wartbrt) FROM oppo k WHERE k.guidkorpo = e.GUID), 0) > 0
        AND JSON_OVERLAPS(v_orders, _Orders_Of_Document(n.GUID)));
  END IF;
  RETURN (
    WITH moved AS ( -- what was paid, as corrected, and what has been deducted, this invoice at last
      SELECT n.idn, n.nrdokfin, n.datawystaw, SUM(p.wartbrt) AS amount
      FROM opng d JOIN opng c ON c.KontrGUID = d.KontrGUID AND c.deleted = 0
        JOIN oppo p ON p.idnoperfin = c.GUID AND p.usluga = 8
        LEFT JOIN oppo k ON k.GUID = p.guidkorpo
        JOIN opng n ON n.GUID = IFNULL(k.idnoperfin, c.GUID)
      WHERE d.GUID = p_document AND n.idn < d.idn AND IFNULL(JSON_OVERLAPS(v_orders, _Orders_Of_Document(n.GUID)), 1)
      GROUP BY n.GUID
      UNION ALL
      SELECT idn, NULL, datawystaw, -v_deducted FROM opng WHERE GUID = p_document),
    turns AS (SELECT m.*, ROW_NUMBER() OVER (PARTITION BY amount ORDER BY datawystaw, idn) AS turn FROM moved m),
    pairs AS (SELECT a.idn AS advance, a.nrdokfin, a.datawystaw, f.idn AS final, f.nrdokfin IS NULL AS is_this
              FROM turns a JOIN turns f ON f.amount = -a.amount AND f.turn = a.turn WHERE a.amount > 0),
    rest AS (SELECT t.*, SUM(IF(t.amount > 0, t.amount, 0)) OVER (ORDER BY t.datawystaw, t.idn) AS paid,
                    SUM(IF(t.amount < 0, -t.amount, 0)) OVER () AS used
             FROM turns t WHERE t.nrdokfin IS NOT NULL
               AND NOT EXISTS (SELECT 1 FROM pairs x WHERE t.idn IN (x.advance, x.final)))
    SELECT IFNULL((SELECT CONCAT(nrdokfin, ' (', datawystaw, ')') FROM pairs WHERE is_this),
                  (SELECT GROUP_CONCAT(a.nrdokfin, ' (', a.datawystaw, ')' ORDER BY a.datawystaw, a.idn SEPARATOR ', ')
                   FROM rest a
                   WHERE a.amount > 0 AND a.paid > a.used AND a.paid - a.amount < a.used + v_deducted)));
END //

-- Packaging that is to come back was not sold. It stands on papers of the stock, and where there is nothing else.
CREATE OR REPLACE FUNCTION _Prints_Packaging(p_document varchar(38))
  RETURNS boolean READS SQL DATA SQL SECURITY INVOKER
  RETURN EXISTS (SELECT 1 FROM opng n LEFT JOIN opng c ON c.GUID = NULLIF(n.KorektaGUID, '')
                 WHERE n.GUID = p_document AND IFNULL(c.rodzaj, n.rodzaj) IN (11, 12, 13))
    OR NOT EXISTS (SELECT 1 FROM oppo WHERE (idnoper = p_document OR idnoperfin = p_document)
                   AND opakowanie_zwrotne = 0 AND (ilosc <> 0 OR wartnet <> 0)) //

CREATE OR REPLACE PROCEDURE fr_kelt_OP(p_action varchar(100), p_guid varchar(38), p_scenario varchar(100),
                                       p4 varchar(255),
                                       p5 int, p6 varchar(255), p7 varchar(255), p8 varchar(255), p_option varchar(255))
  CASE p_action
  WHEN 'OP_NG_DEFAULT' THEN
    SELECT * FROM v_print_opng WHERE GUID = p_guid;
  WHEN 'ZM_NG_DEFAULT' THEN
    SELECT * FROM v_print_zmng WHERE GUID = p_guid;
  WHEN 'OF_NG_DEFAULT' THEN
    SELECT * FROM v_print_zmng WHERE GUID = p_guid;
  WHEN 'OF_NG_CRM' THEN
    SELECT c.* FROM crm_commisions c WHERE c.GUID = p_guid;
  WHEN 'OP_PO_DEFAULT' THEN
    SELECT * FROM v_print_oppo
    WHERE (opakowanie_zwrotne = 0 OR _Prints_Packaging(p_guid)) AND usluga <> 2
      AND (idnoper = p_guid OR idnWZ = p_guid)
    ORDER BY LP, GUID;
  WHEN 'ZM_PO_DEFAULT' THEN
    SELECT * FROM v_print_zmpo WHERE idnNG = p_guid AND opakowanie_zwrotne = 0 ORDER BY LP, GUID;
  WHEN 'OF_PO_DEFAULT' THEN
    SELECT * FROM v_print_zmpo WHERE idnNG = p_guid AND opakowanie_zwrotne = 0 ORDER BY LP, GUID;
  WHEN 'OP_NG_VAT' THEN
    SELECT * FROM v_print_vat WHERE idnoper = p_guid ORDER BY IdVatOrder;
  WHEN 'ZM_NG_VAT' THEN
    SELECT * FROM v_print_vat WHERE idnoper = p_guid ORDER BY IdVatOrder;
  WHEN 'OF_NG_VAT' THEN
    SELECT * FROM v_print_vat WHERE idnoper = p_guid ORDER BY IdVatOrder;
  WHEN 'OP_NG_DEKRETKA' THEN
    CALL _Print_Postings(p_guid);
  WHEN 'ZM_NG_DEKRETKA' THEN -- an order is posted nowhere
    CALL _Print_Postings('');
  WHEN 'OP_NG_ZALEGLOSCI_TEST' THEN -- the program's own statement knows the company's settings
    SELECT '0' AS odp;
  WHEN 'OP_NG_ZALEGLOSCI' THEN
    CALL _Print_Arrears((SELECT IF(platnikGUID = '', KontrGUID, platnikGUID) FROM opng WHERE GUID = p_guid));
  WHEN 'ZM_NG_ZALEGLOSCI' THEN
    CALL _Print_Arrears((SELECT IF(platnikGUID = '', kontrGUID, platnikGUID) FROM zmng WHERE GUID = p_guid));
  WHEN 'ZM_NG_SERYJNE' THEN -- a label for each pallet; without an order for those in t_prn_zmng
    IF p_guid <> '' THEN
      CREATE OR REPLACE TEMPORARY TABLE t_prn_zmng AS SELECT p_guid AS GUID, 1 AS Checked;
    END IF;
    SELECT N.nrzamw, N.kontrnazwa,
           COALESCE(NULLIF(N.adres_dostawy, ''), REPLACE(N.kontradres_linie, '\n', ', ')) AS adres, N.terminrealizacji,
           P.towrsymb, P.towrnazwa, P.ilosc, P.Jednostka, P.waga
    FROM t_prn_zmng c JOIN v_print_zmng N ON N.GUID = c.GUID JOIN v_print_order_goods P ON P.idnNG = N.GUID
    WHERE c.Checked ORDER BY N.nrzamw, P.Lp;
  ELSE
    -- Sets of the company's own, empty until it fills them
    IF p_action NOT REGEXP '^(OP|ZM|OF)_NG_SPEC[123]$' THEN
      CALL _Raise_Unknown_Action('fr_kelt_OP', p_action);
    END IF;
    SELECT p_guid AS GUID, p_scenario AS scenariusz FROM DUAL WHERE FALSE;
  END CASE //

-- How an invoice is booked: the contractor owes it, tax and sales are what it is made of.
CREATE OR REPLACE PROCEDURE _Print_Postings(p_guid varchar(38))
  SELECT IFNULL(_Account_Text(N.kontofk, N.datawystaw), IF(N.kontofk = '', 'b/d', N.kontofk)) AS symbol_fmt,
         IF(N.CWN, 'WN', 'MA') AS strona,
         N.brutto AS kwota
  FROM opng N WHERE N.GUID = p_guid //

CREATE OR REPLACE PROCEDURE _Print_Arrears(p_payer varchar(38))
  SELECT Numer AS nrdokfin, datawystaw, dataplatnosci, DATEDIFF(CURRENT_DATE, dataplatnosci) AS Dni, CKwota,
         CRozliczone, CPozostalo
  FROM v_rozrachunki_otwarte
  WHERE platnikGUID = p_payer AND p_payer <> '' AND CWN = 1 AND dataplatnosci < CURRENT_DATE
  ORDER BY dataplatnosci, idn //

-- The marks that the positions' goods have, with what was sold of each.
CREATE OR REPLACE PROCEDURE kelt_oper_pres_tools(p_action varchar(100), p_guid varchar(38), p3 varchar(255),
                                                 p4 varchar(255),
                                                 p5 varchar(255), p6 varchar(255))
  CASE p_action
  WHEN 'FV_Tab_Wyroz_dla_oper' THEN
    SELECT T.wyroznik, SUM(o.wartnet) AS `value`
    FROM (SELECT idntowr, wartnet FROM oppo WHERE idnoper = p_guid UNION ALL SELECT idntowr, wartnet FROM oppo
          WHERE idnWZ = p_guid
          UNION ALL SELECT P.idntowr, P.wartnet FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja
          WHERE P.idnNG = p_guid) o
      JOIN TowrNg T ON T.GUID = o.idntowr
    WHERE T.wyroznik <> '' GROUP BY T.wyroznik;
  ELSE
    CALL _Raise_Unknown_Action('kelt_oper_pres_tools', p_action);
  END CASE //

CREATE OR REPLACE PROCEDURE kelt_pr_STCorr(p_action varchar(100), p_guid varchar(38), p_scenario varchar(100),
                                           p4 varchar(255),
                                           p5 varchar(255), p6 varchar(255))
  CASE p_action
  WHEN 'GetCorrPoz' THEN
    CALL fr_kelt_korekta(p_guid);
    CALL fr_kelt_korekta_grup(p_guid);
    SELECT * FROM t_print_korekta ORDER BY LP, GUID;
  ELSE
    CALL _Raise_Unknown_Action('kelt_pr_STCorr', p_action);
  END CASE //

-- What an invoice abroad is packed of, for the customs office.
CREATE OR REPLACE PROCEDURE kelt_pr_specyfikacja(p_mode varchar(50), p_guid varchar(38), p3 varchar(255),
                                                 p4 varchar(255),
                                                 p5 varchar(255), p6 varchar(255))
BEGIN
  IF p_mode NOT IN ('', 'TOLMIR_KOLOR') THEN
    CALL _Raise_Unknown_Action('kelt_pr_specyfikacja', p_mode);
  END IF;
  SELECT IF(p_mode = '', '', info) AS kolor, pcn, towrsymb, towrnazwa, Jednostka, SUM(ilosc) AS ilosc,
         SUM(waga) AS waga, SUM(wartnet) AS wartnet,
         GROUP_CONCAT(nr ORDER BY nr SEPARATOR ', ') AS pozycje -- as the invoice numbers them
  FROM (SELECT P.*, ROW_NUMBER() OVER (ORDER BY P.data_wz, P.idn_wz, P.LP, P.GUID) AS nr FROM v_print_oppo P
        WHERE P.idnoper = p_guid OR P.idnWZ = p_guid) p
  WHERE usluga <= 0 GROUP BY kolor, pcn, idntowr HAVING ilosc <> 0 ORDER BY kolor, MIN(nr);
END //

-- The positions of a document inside the company; cancelled and deleted ones when asked for.
CREATE OR REPLACE PROCEDURE fr_kelt_doc_serw(p_action varchar(100), p_guid varchar(38), p_cancelled varchar(5),
                                             p_deleted varchar(5),
                                             p5 varchar(255))
  CASE p_action
  WHEN 'SERW1' THEN
    SELECT P.* FROM v_print_oppo P JOIN opng N ON N.GUID = P.idnoper
    WHERE P.idnoper = p_guid AND (N.`status` <> 4 OR p_cancelled = '1') AND (N.deleted = 0 OR p_deleted = '1')
    ORDER BY P.LP, P.GUID;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_doc_serw', p_action);
  END CASE //

DELIMITER ;
