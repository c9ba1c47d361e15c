-- Which document pays which. A pair of rows in "rozrach" holds the same amount of one currency, once for each of the
-- two documents and signed like its side. What a document has settled follows from its rows, and nobody else writes it.

DELIMITER //

-- Holds the documents of t_settled until the save ends. Their goods come first: who saves a sale holds its goods before
-- he meets the headers of others.
CREATE OR REPLACE PROCEDURE _Settle_Lock()
BEGIN
  DECLARE v_goods longtext;
  DECLARE v_locked int;
  SELECT IFNULL(JSON_ARRAYAGG(idntowr), '[]') INTO v_goods FROM (
    SELECT p.idntowr FROM t_settled t STRAIGHT_JOIN oppo p FORCE INDEX (idnoper) ON p.idnoper = t.GUID
    UNION SELECT p.idntowr FROM t_settled t
      STRAIGHT_JOIN oppo p FORCE INDEX (idnoperfin) ON p.idnoperfin = t.GUID) goods;
  CALL _Lock_Goods(v_goods);
  FOR document IN (SELECT GUID FROM t_settled ORDER BY GUID) DO
    SELECT COUNT(*) INTO v_locked FROM opng WHERE GUID = document.GUID FOR UPDATE;
  END FOR;
END //

-- The sums of the documents in t_settled, in t_settled_sums; "data" is the day since when nothing is open. At home each
-- row is its share of the document's own amount, so that the last one takes the remainder, also after the rate has
-- changed.
CREATE OR REPLACE PROCEDURE _Settle_Sum()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_settled_rows (PRIMARY KEY (idn), KEY (idnoper))
    SELECT idn, idnoper, kwotawal, data,
           IFNULL(ROUND(upto * CKwota / CKwotaWal, 2) - ROUND((upto - kwotawal) * CKwota / CKwotaWal, 2), 0) AS kwota
    FROM (SELECT r.idn, r.idnoper, r.kwotawal, r.data, n.CKwota, n.CKwotaWal,
                 SUM(r.kwotawal) OVER (PARTITION BY r.idnoper ORDER BY r.idn) AS upto
          FROM t_settled t STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = t.GUID
            STRAIGHT_JOIN rozrach r FORCE INDEX (idnoper) ON r.idnoper = t.GUID) shares;
  CREATE OR REPLACE TEMPORARY TABLE t_settled_sums (PRIMARY KEY (GUID))
    SELECT n.GUID, IF(n.CWN, n.CKwota, -n.CKwota) AS kwota, IF(n.CWN, n.CKwotaWal, -n.CKwotaWal) AS kwotawal,
           -- A difference of exchange has no amount in any currency, and is settled by being written.
           IF(n.kurs_rozliczen = 0 AND n.CKwotaWal = 0, IF(n.CWN, n.CKwota, -n.CKwota),
              IFNULL(SUM(r.kwota), 0)) AS rozliczone,
           IFNULL(SUM(r.kwotawal), 0) AS rozliczonewal, MAX(r.data) AS data, n.rozrachunek = 1
             AND n.deleted = 0 AS counts
    FROM t_settled t STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = t.GUID
      LEFT JOIN t_settled_rows r ON r.idnoper = t.GUID
    GROUP BY n.GUID;
  UPDATE t_settled_sums SET data = NULL WHERE NOT counts OR kwota <> rozliczone;
END //

-- Whose documents settle those of this payer and contractor: their own, and those of whom they pay for or who pays for
-- them. A card's payer may have changed since.
CREATE OR REPLACE FUNCTION _Settling_Parties(p_payer varchar(38), p_contractor varchar(38))
  RETURNS longtext READS SQL DATA
  RETURN CONCAT_WS(',', NULLIF(p_payer, ''), NULLIF(p_contractor, ''),
                   (SELECT GROUP_CONCAT(GUID) FROM kontrah
                    WHERE platnikGUID IN (NULLIF(p_payer, ''), NULLIF(p_contractor, ''))),
                   (SELECT GROUP_CONCAT(NULLIF(platnikGUID, '')) FROM kontrah WHERE GUID IN (p_payer, p_contractor))) //

CREATE OR REPLACE FUNCTION _Settles_With(p_payer varchar(38), p_contractor varchar(38), p_other_payer varchar(38),
                                         p_other_contractor varchar(38))
  RETURNS boolean READS SQL DATA
  RETURN p_payer = p_other_payer OR FIND_IN_SET(p_other_payer, _Settling_Parties(p_payer, p_contractor))
         OR FIND_IN_SET(p_other_contractor, _Settling_Parties(p_payer, p_contractor)) //

-- A settled document may change, but not below what is settled, and it stays its payer's.
CREATE OR REPLACE PROCEDURE _Settle_Check()
BEGIN
  DECLARE v_refusal text;
  DECLARE v_field varchar(64) DEFAULT '';
  SELECT IF(n.brutto <> 0, 'brutto', 'zaplacono'),
         CONCAT('Dokument ', IF(n.grupaoper = 6, n.nrdokkas, IF(n.grupaoper = 9, n.nrraportu, n.nrdokfin)),
                ' jest rozliczony na ', _Amount_Text(ABS(s.rozliczonewal)), ' ', w.Symbol,
                ' i nie może być wart mniej.\nNajpierw cofnij jego rozliczenie.') INTO v_field, v_refusal
    FROM t_settled_sums s JOIN opng n ON n.GUID = s.GUID JOIN waluty w ON w.IDN = n.Waluta_rozliczen
    WHERE s.rozliczonewal <> 0
      AND (NOT s.counts OR s.kwotawal * s.rozliczonewal <= 0 OR ABS(s.rozliczonewal) > ABS(s.kwotawal)) LIMIT 1;
  IF v_refusal IS NULL THEN
    SELECT IF(o.Waluta_rozliczen <> n.Waluta_rozliczen, 'Waluta', 'KontrGUID'),
           'Płatnika i waluty rozliczonego dokumentu nie można zmienić. Najpierw cofnij jego rozliczenie.'
      INTO v_field, v_refusal
      FROM t_settled t STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = t.GUID
        STRAIGHT_JOIN rozrach r FORCE INDEX (idnoper) ON r.idnoper = t.GUID
        STRAIGHT_JOIN opng o FORCE INDEX (GUID) ON o.GUID = r.idnoper2
      WHERE o.Waluta_rozliczen <> n.Waluta_rozliczen
        OR (r.platnikGUID <> n.platnikGUID
            AND NOT _Settles_With(o.platnikGUID, o.KontrGUID, n.platnikGUID, n.KontrGUID))
      LIMIT 1;
  END IF;
  -- Some owe the VAT only once they are paid. What was declared stays.
  IF v_refusal IS NULL AND NOT _Holds_Right('opng|EditPoCzasie') THEN
    SELECT CONCAT('VAT dokumentu ', n.nrdokfin, ' rozlicza się z dniem zapłaty, a ',
                  LEAST(IFNULL(n.data_vat, s.data), IFNULL(s.data, n.data_vat)),
                  ' leży w zamkniętym okresie.\nRozliczenia tego dokumentu nie można zmienić.') INTO v_refusal
      FROM t_settled_sums s STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = s.GUID
      WHERE n.data_VAT_wg_rozlicz = 1 AND NOT n.data_vat <=> s.data
        AND LEAST(IFNULL(n.data_vat, s.data), IFNULL(s.data, n.data_vat)) <= _Closed_Until(n.grupaoper) LIMIT 1;
  END IF;
  IF v_refusal IS NOT NULL THEN
    CALL _Raise_For(v_field, v_refusal);
  END IF;
END //

CREATE OR REPLACE PROCEDURE _Settle_Recompute()
BEGIN
  CALL _Settle_Sum();
  CALL _Settle_Check();
  UPDATE t_settled_rows t STRAIGHT_JOIN rozrach r FORCE INDEX (PRIMARY) ON r.idn = t.idn
    SET r.kwota = t.kwota WHERE r.kwota <> t.kwota;
  UPDATE t_settled_sums s STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = s.GUID
    SET n.CRozliczone = s.rozliczone, n.CRozliczoneWal = s.rozliczonewal,
        n.nierozliczony = IF(NOT s.counts OR s.kwota = s.rozliczone, 0, IF(s.rozliczone = 0, 2, 1)),
        n.datarozliczenia = s.data, n.data_vat = IF(n.data_VAT_wg_rozlicz = 1, s.data, n.data_vat);
END //

-- The payment's day is that of the later document: an advance pays an invoice on the day when that is issued. A pair
-- whose amount is changed stays as old as it was.
CREATE OR REPLACE PROCEDURE _Settle_Pair(p_document varchar(38), p_other varchar(38), p_amount decimal(18,4))
BEGIN
  DECLARE v_side int;
  DECLARE v_day date;
  DECLARE v_since timestamp(6);
  DECLARE v_payer, v_other_payer varchar(38);
  IF p_amount IS NULL OR p_amount <= 0 THEN
    CALL _Raise('Rozliczana kwota musi być większa od zera.');
  END IF;
  SELECT IFNULL(MAX(since), NOW(6)) INTO v_since FROM t_settle_undone WHERE GUID = p_other;
  SELECT SIGN(a.CKwotaWal), GREATEST(a.datawystaw, b.datawystaw), a.platnikGUID, b.platnikGUID
    INTO v_side, v_day, v_payer, v_other_payer
    FROM v_rozrachunki a JOIN v_rozrachunki b ON b.GUID = p_other AND b.deleted = 0
      AND _Settles_With(b.platnikGUID, b.KontrGUID, a.platnikGUID, a.KontrGUID)
        AND b.Waluta_rozliczen = a.Waluta_rozliczen AND a.CKwotaWal * b.CKwotaWal < 0
    WHERE a.GUID = p_document AND a.deleted = 0;
  IF v_side IS NULL THEN
    CALL _Raise('Rozliczyć można tylko należność z zobowiązaniem tego samego płatnika, w tej samej walucie.');
  END IF;
  IF EXISTS (SELECT 1 FROM opng WHERE GUID IN (p_document, p_other) AND Tymczasowa <> 0) THEN
    CALL _Raise('Dokumentów tymczasowych się nie rozlicza.');
  END IF;
  INSERT INTO rozrach (idnoper, idnoper2, kwotawal, data, osobaGUID, platnikGUID, alocaltime) VALUES
    (p_document, p_other, v_side * p_amount, v_day, IFNULL(@session.CurrOsobaGUID, ''), v_payer, v_since),
    (p_other, p_document, -v_side * p_amount, v_day, IFNULL(@session.CurrOsobaGUID, ''), v_other_payer, v_since);
END //

-- Somebody else may have settled them while they were being chosen.
CREATE OR REPLACE PROCEDURE _Settle_Check_Open(p_pairs json)
BEGIN
  DECLARE v_refusal text;
  SELECT CONCAT(n.Numer, ' rozliczono w tym czasie z: ', GROUP_CONCAT(o.Numer ORDER BY r.idn SEPARATOR ', '),
                '.\nZostało do rozliczenia ',
                _Amount_Text(ABS(n.CKwotaWal) - SUM(ABS(r.kwotawal))), ' ', w.Symbol, '.') INTO v_refusal
    FROM JSON_TABLE(p_pairs,
                    '$[*]' COLUMNS (GUID char(38) COLLATE utf8mb4_polish_ci PATH '$[0]',
                                    kwota decimal(18,4) PATH '$[1]')) p
      JOIN v_rozrachunki n ON n.GUID = p.GUID JOIN waluty w ON w.IDN = n.Waluta_rozliczen
      JOIN rozrach r ON r.idnoper = n.GUID JOIN v_rozrachunki o ON o.GUID = r.idnoper2
    GROUP BY n.GUID HAVING SUM(ABS(r.kwotawal)) + MAX(p.kwota) > MAX(ABS(n.CKwotaWal)) LIMIT 1;
  IF v_refusal IS NOT NULL THEN
    CALL _Raise(v_refusal);
  END IF;
END //

-- What was paid when a month was closed stays paid. Late payments of it may still be settled, and that be undone.
CREATE OR REPLACE PROCEDURE _Settle_Check_Undone(p_document varchar(38), p_pairs json)
BEGIN
  DECLARE v_until date DEFAULT _Closed_Until(6);
  DECLARE v_closed timestamp(6) DEFAULT _Closed_Since(6);
  DECLARE v_day date;
  SELECT MIN(r.data) INTO v_day FROM t_settle_undone u STRAIGHT_JOIN rozrach r FORCE INDEX (idnoper)
    ON r.idnoper = u.GUID AND r.idnoper2 = p_document AND r.data <= v_until AND r.alocaltime <= v_closed
    WHERE NOT EXISTS (SELECT 1 FROM JSON_TABLE(p_pairs, '$[*]' COLUMNS (
                        GUID char(38) COLLATE utf8mb4_polish_ci PATH '$[0]', kwota decimal(18,4) PATH '$[1]')) p
                      WHERE p.GUID = u.GUID AND p.kwota >= ABS(r.kwotawal));
  IF v_day IS NOT NULL AND NOT _Holds_Right('opng|EditPoCzasie') THEN
    CALL _Raise(CONCAT('Rozliczenia z dnia ', v_day, ' nie można zmienić: okres do ', v_until, ' jest zamknięty.'));
  END IF;
END //

-- p_undone: ["document", ...], whose settlement with this one is taken back first
-- p_pairs:  [["document", amount in its currency], ...]
CREATE OR REPLACE PROCEDURE _Settle_Change(p_document varchar(38), p_undone json, p_pairs json)
BEGIN
  CALL _Require_Transaction();
  CREATE OR REPLACE TEMPORARY TABLE t_settle_undone (PRIMARY KEY (GUID)) ENGINE = MEMORY
    SELECT GUID, MIN(r.alocaltime) AS since
    FROM JSON_TABLE(p_undone, '$[*]' COLUMNS (GUID char(38) COLLATE utf8mb4_polish_ci PATH '$')) undone
      LEFT JOIN rozrach r ON r.idnoper = undone.GUID AND r.idnoper2 = p_document GROUP BY GUID;
  CREATE OR REPLACE TEMPORARY TABLE t_settled (GUID char(38), PRIMARY KEY (GUID)) ENGINE = MEMORY
    SELECT p_document AS GUID UNION SELECT GUID FROM t_settle_undone
    UNION SELECT GUID FROM JSON_TABLE(p_pairs, '$[*]'
      COLUMNS (GUID char(38) COLLATE utf8mb4_polish_ci PATH '$[0]')) pairs;
  CALL _Settle_Lock();
  CALL _Settle_Check_Undone(p_document, p_pairs);
  DELETE r FROM t_settle_undone u STRAIGHT_JOIN rozrach r FORCE INDEX (idnoper) ON r.idnoper = u.GUID
    WHERE r.idnoper2 = p_document;
  DELETE r FROM t_settle_undone u STRAIGHT_JOIN rozrach r FORCE INDEX (idnoper2) ON r.idnoper2 = u.GUID
    WHERE r.idnoper = p_document;
  CALL _Settle_Check_Open(p_pairs);
  FOR pair IN (SELECT * FROM JSON_TABLE(p_pairs, '$[*]' COLUMNS (
                 GUID char(38) COLLATE utf8mb4_polish_ci PATH '$[0]', kwota decimal(18,4) PATH '$[1]')) pairs) DO
    CALL _Settle_Pair(p_document, pair.GUID, pair.kwota);
  END FOR;
  CALL _Settle_Recompute();
END //

-- The document has another day now: those that it is settled with follow.
CREATE OR REPLACE PROCEDURE _Settle_Follow_Day(p_document varchar(38))
BEGIN
  DECLARE v_others int;
  SELECT COUNT(*) INTO v_others
    FROM rozrach r FORCE INDEX (idnoper) STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = r.idnoper
      STRAIGHT_JOIN opng o FORCE INDEX (GUID) ON o.GUID = r.idnoper2
    WHERE r.idnoper = p_document AND r.data <> GREATEST(n.datawystaw, o.datawystaw);
  IF v_others > 0 THEN
    CREATE OR REPLACE TEMPORARY TABLE t_settled_days (PRIMARY KEY (GUID)) ENGINE = MEMORY
      SELECT r.idnoper2 AS GUID, MAX(GREATEST(n.datawystaw, o.datawystaw)) AS data
      FROM rozrach r FORCE INDEX (idnoper) STRAIGHT_JOIN opng n FORCE INDEX (GUID) ON n.GUID = r.idnoper
        STRAIGHT_JOIN opng o FORCE INDEX (GUID) ON o.GUID = r.idnoper2
      WHERE r.idnoper = p_document GROUP BY r.idnoper2;
    INSERT IGNORE INTO t_settled SELECT GUID FROM t_settled_days;
    CALL _Settle_Lock();
    UPDATE t_settled_days d STRAIGHT_JOIN rozrach r FORCE INDEX (idnoper) ON r.idnoper = d.GUID
      AND r.idnoper2 = p_document SET r.data = d.data;
    UPDATE t_settled_days d STRAIGHT_JOIN rozrach r FORCE INDEX (idnoper2) ON r.idnoper2 = d.GUID
      AND r.idnoper = p_document SET r.data = d.data;
  END IF;
END //

-- Before a document gets another day: whoever settles holds it together with those that it is settled with.
CREATE OR REPLACE PROCEDURE _Settle_Hold(p_document varchar(38))
BEGIN
  CALL _Require_Transaction();
  CREATE OR REPLACE TEMPORARY TABLE t_settled (GUID char(38), PRIMARY KEY (GUID)) ENGINE = MEMORY
    SELECT p_document AS GUID UNION SELECT idnoper2 FROM rozrach WHERE idnoper = p_document;
  CALL _Settle_Lock();
END //

-- With which every save of a document ends. Without a document all are worked out anew: after rows were brought in from
-- elsewhere.
CREATE OR REPLACE PROCEDURE _Settle_Recompute_Document(p_document varchar(38))
BEGIN
  DECLARE v_locked int;
  CALL _Require_Transaction();
  CREATE OR REPLACE TEMPORARY TABLE t_settled (GUID char(38), PRIMARY KEY (GUID));
  IF p_document <> '' THEN
    SELECT COUNT(*) INTO v_locked FROM opng WHERE GUID = p_document FOR UPDATE;
    INSERT INTO t_settled VALUES (p_document);
    CALL _Settle_Follow_Day(p_document);
  ELSE
    INSERT INTO t_settled SELECT GUID FROM opng WHERE rozrachunek = 1 OR CRozliczone <> 0;
  END IF;
  CALL _Settle_Recompute();
END //

CREATE OR REPLACE FUNCTION _Amount_Text(p_amount decimal(18,4)) RETURNS varchar(40) DETERMINISTIC NO SQL
  RETURN REPLACE(REPLACE(FORMAT(p_amount, 2), ',', ' '), '.', ',') //

-- What a contractor's payer may owe, and what is owed for him, for people to read.
CREATE OR REPLACE PROCEDURE _Settle_Summary(p_contractor varchar(38))
BEGIN
  DECLARE v_payer varchar(38) DEFAULT _Payer_Of(p_contractor);
  CREATE OR REPLACE TEMPORARY TABLE t_settle_summary
  WITH payer AS (
    SELECT P.GUID, P.nazwa, P.kredyt + P.kredyt_tymczasowy AS kredyt, P.faktoring, P.limitopoznienia, K.no_limit,
           P.GUID <> K.GUID AS other
    FROM kontrah K JOIN kontrah P ON P.GUID = v_payer WHERE K.GUID = p_contractor
  ), debts AS (
    SELECT IFNULL(SUM(IF(S.rodzaj IN (3, 4), 0, R.CPozostalo)), 0) AS credit,
           (SELECT IFNULL(SUM(W.wartbrt), 0) FROM v_wydane_bez_faktury W
            WHERE W.platnikGUID IN (p_contractor, v_payer)) AS delivered,
           IFNULL(SUM(IF(S.rodzaj IN (3, 4), R.CPozostalo, 0)), 0) AS factoring,
           IFNULL(SUM(IF(R.CPozostalo > 0 AND R.Dni > 0, R.CPozostalo, 0)), 0) AS late,
           IFNULL(SUM(R.CPozostalo > 0 AND R.Dni > 0), 0) AS documents,
           IFNULL(MAX(IF(R.CPozostalo > 0, R.Dni, 0)), 0) AS days
    FROM v_rozrachunki_otwarte R LEFT JOIN platnosc S ON S.idn = R.sposobplatn
    WHERE R.platnikGUID IN (p_contractor, v_payer)
  )
  SELECT 1 AS lp, 'Płatnik' AS r_info, P.nazwa AS r_Value, IF(P.no_limit, 'nie podlega kontroli limitów', '') AS r_Descr
    FROM payer P WHERE P.other OR P.no_limit
  UNION ALL SELECT 2, 'Do rozliczenia', _Amount_Text(D.credit), IF(D.credit < 0, 'winna jest firma', '') FROM debts D
  UNION ALL SELECT 3, 'Wydane bez faktury', _Amount_Text(D.delivered), '' FROM debts D WHERE D.delivered <> 0
  UNION ALL SELECT 4, 'Limit kredytu', _Amount_Text(P.kredyt),
                   IF(D.credit + D.delivered > P.kredyt
                      AND NOT P.no_limit, CONCAT('przekroczony o ', _Amount_Text(D.credit + D.delivered - P.kredyt)),
                      '')
    FROM payer P JOIN debts D
  UNION ALL SELECT 5, 'Faktoring', _Amount_Text(D.factoring), CONCAT('limit ', _Amount_Text(P.faktoring))
    FROM payer P JOIN debts D WHERE P.faktoring <> 0 OR D.factoring <> 0
  UNION ALL SELECT 6, 'Po terminie', _Amount_Text(D.late), IF(D.documents > 0, CONCAT('dokumentów: ', D.documents), '')
    FROM debts D
  UNION ALL SELECT 7, 'Największe opóźnienie', CONCAT(GREATEST(D.days, 0), ' dni'),
                   CONCAT('dozwolone ', P.limitopoznienia, ' dni') FROM payer P JOIN debts D;
END //

-- What is owed for a contractor; p_condition on "R" leaves what the user may see of it.
CREATE OR REPLACE PROCEDURE _Settle_List_Open(p_contractor varchar(38), p_condition text)
BEGIN
  DECLARE v_statement longtext DEFAULT CONCAT(
    'SELECT R.GUID, D.nazwa AS RodzajStr, R.Numer AS NrDokFin, R.datawystaw AS Datawystaw, R.datasprzed AS DataSprzed, ',
    'R.dataplatnosci AS DataPlatnosci, R.CKwota, R.CRozliczone, R.CPozostalo, R.Dni, ',
    'REPLACE(P.nazwa, ''%d'', P.dni) AS NazwaPlatnosci, LEFT(R.opis, 250) AS Opis ',
    'FROM v_rozrachunki_otwarte R JOIN operdoc D ON D.rodzaj = R.rodzaj LEFT JOIN platnosc P ON P.idn = R.sposobplatn ',
    'WHERE R.platnikGUID IN (?, ?) AND ', _Check_Condition(p_condition),
    ' ORDER BY R.dataplatnosci, R.idn');
  DECLARE v_payer varchar(38) DEFAULT _Payer_Of(p_contractor);
  EXECUTE IMMEDIATE v_statement USING p_contractor, v_payer;
END //

-- p_kontr_guid: a contractor, or for SETTLE, UNDO, HOLD and RECOMPUTE a document
-- SETTLE:       p_text holds the pairs, p4 what is taken back before; UNDO has the latter in p_text
-- SELECT_NIEROZLICZONE_DOC: p_text is a condition on the documents "R"
CREATE OR REPLACE PROCEDURE kelt_rozrach_tools(p_action varchar(100), p_kontr_guid varchar(38), p_text text, p4 text,
                                               p5 varchar(255), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'SETTLE' THEN CALL _Settle_Change(p_kontr_guid, IF(p4 = '', '[]', p4), p_text);
  WHEN 'UNDO' THEN CALL _Settle_Change(p_kontr_guid, p_text, '[]');
  WHEN 'HOLD' THEN CALL _Settle_Hold(p_kontr_guid);
  WHEN 'RECOMPUTE' THEN CALL _Settle_Recompute_Document(p_kontr_guid);
  WHEN 'SELECT_NIEROZLICZONE_DOC' THEN CALL _Settle_List_Open(p_kontr_guid, p_text);
  WHEN 'SELECT_SHORT_INFO' THEN
    CALL _Settle_Summary(p_kontr_guid);
    SELECT r_info, r_Value, r_Descr FROM t_settle_summary ORDER BY lp;
  WHEN 'KONTRAH_LIMITY_INFO' THEN
    CALL _Settle_Summary(p_kontr_guid);
    SELECT CONCAT_WS('\n', NULLIF(p_text, ''),
                     GROUP_CONCAT(r_info, ': ', r_Value, IF(r_Descr = '', '', CONCAT(' (', r_Descr, ')'))
                                  ORDER BY lp SEPARATOR '\n')) AS info FROM t_settle_summary;
  ELSE
    CALL _Raise_Unknown_Action('kelt_rozrach_tools', p_action);
  END CASE;
END //

DELIMITER ;
