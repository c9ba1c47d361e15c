-- What stands against saving the buffer. The editor shows it before, and the save itself refuses by the same list.

DELIMITER //

-- A date setting of the company, as it holds this year.
CREATE OR REPLACE FUNCTION _Company_Date(p_path varchar(255), p_key varchar(255)) RETURNS date READS SQL DATA
  RETURN (SELECT ValueD FROM IReg WHERE idpath = CONCAT_WS('\\', 'Ovra\\SYSTEM\\VEROLAN', NULLIF(p_path, ''))
          AND idkey = p_key
            AND Rok IN (0, YEAR(CURRENT_DATE)) ORDER BY Rok DESC LIMIT 1) //

-- p_effect: 'Stop' refuses the save, 'Clerk' that of a clerk alone, 'Ask' leaves it to him, 'Log' too and remembers it,
-- '' only warns. 'ZmZrealizowane' refuses it until he has said that he knows. What is hardly ever meant is a 'Doubt'.
-- Behind it may stand the field that he is led back to: 'Stop nrdokfin', or the number of a position: 'Stop 2'.
-- Conditions that read other rows are worked out by a SELECT beforehand: in a CALL they would lock what they read.
CREATE OR REPLACE PROCEDURE _Check_Says(p_condition boolean, p_effect varchar(40), p_text text)
BEGIN
  DECLARE v_effect varchar(16) DEFAULT SUBSTRING_INDEX(p_effect, ' ', 1);
  IF p_condition THEN
    INSERT INTO t_buffer_checks (msg, MsgDlg, Effect, Field)
      VALUES (p_text, CASE WHEN v_effect IN ('Stop', 'Clerk') THEN 'Error'
                           WHEN v_effect IN ('Ask', 'Log', 'Doubt', 'ZmZrealizowane') THEN 'Ask'
                           ELSE 'Warning' END, v_effect, SUBSTRING(p_effect, LENGTH(v_effect) + 2));
  END IF;
END //

CREATE OR REPLACE FUNCTION _Closing_Key(p_group int) RETURNS varchar(40) DETERMINISTIC NO SQL
  RETURN CASE WHEN p_group IN (0, 3) THEN 'DataZabrOperSprzedaz' WHEN p_group IN (1, 4) THEN 'DataZabrOperZakupy'
              ELSE 'DataZabrOper' END //

-- Until which day documents of the group are closed.
CREATE OR REPLACE FUNCTION _Closed_Until(p_group int) RETURNS date READS SQL DATA
  RETURN _Company_Date('OPNGINFOPATH', _Closing_Key(p_group)) //

-- When somebody closed them: what was written later was not there yet.
CREATE OR REPLACE FUNCTION _Closed_Since(p_group int) RETURNS timestamp(6) READS SQL DATA
  RETURN (SELECT MAX(alocaltime) FROM IReg WHERE idpath = 'Ovra\\SYSTEM\\VEROLAN\\OPNGINFOPATH'
          AND idkey = _Closing_Key(p_group)) //

-- Which of its days lies in the closed period, in the words of a refusal; NULL when none does. What was declared and
-- valued stays: so the days of VAT and of the goods count too. The day of sale of a correction only tells that of what
-- it corrects.
CREATE OR REPLACE FUNCTION _Closed_By(p_until date, p_group int, p_corrects boolean, p_issued date, p_sold date,
                                      p_came date, p_vat date) RETURNS varchar(40)
  DETERMINISTIC NO SQL
  RETURN CASE WHEN p_group = 0 AND (p_issued <= p_until OR NOT p_corrects AND p_sold <= p_until)
    THEN 'wystawienia lub sprzedaży'
              WHEN p_came <= p_until THEN IF(p_group = 0, 'wydania', 'wpływu')
              WHEN p_group IN (0, 1, 3, 4) AND p_vat <= p_until THEN 'rozliczenia VAT' END //

-- What a clerk is told of it: that he may not, or that he does what few may. NULL when nothing is closed.
CREATE OR REPLACE FUNCTION _Closed_Text(p_until date, p_group int, p_by varchar(40), p_may boolean)
  RETURNS varchar(255) DETERMINISTIC NO SQL
  RETURN CONCAT(IF(p_may, 'Uwaga! Edytujesz dokument', 'Nie można edytować dokumentów'),
                CASE WHEN p_group = 0 THEN ' sprzedażow' WHEN p_group IN (1, 4) THEN ' zakupow' ELSE '' END,
                CASE WHEN p_group NOT IN (0, 1, 4) THEN '' WHEN p_may THEN 'y' ELSE 'ych' END,
                ' o dacie ', p_by, ' mniejszej lub równej ', IF(p_may, 'ustawionej dacie granicznej ', ''), ': ',
                p_until, ' ', IF(p_may, '', '\nZamknięty okres może otworzyć administrator.')) //

-- Another document of the same kind and year has this number too, and the company wants to hear of it: without a
-- setting always. Blanks do not count. A supplier's number is his own; that of a warehouse is the same in any year, and
-- only as it stands.
CREATE OR REPLACE FUNCTION _Number_Has_Twin(p_guid varchar(38), p_column varchar(10), p_setting varchar(100))
  RETURNS boolean READS SQL DATA
BEGIN
  DECLARE v_kind int;
  DECLARE v_buys, v_found boolean DEFAULT FALSE;
  DECLARE v_contractor char(38);
  DECLARE v_number varchar(255);
  DECLARE v_from, v_to date;
  IF p_setting = '' OR _Company_Number('OPNGINFOPATH', p_setting, 0) THEN
    SELECT n.rodzaj, k.grupa IN (1, 4), n.KontrGUID,
           CASE p_column WHEN 'nrdokmag' THEN n.nrdokmag WHEN 'nrwewn' THEN REPLACE(n.nrwewn, ' ', '')
                         ELSE REPLACE(n.nrdokfin, ' ', '') END,
           MAKEDATE(YEAR(IF(p_column = 'nrwewn', _Number_Day(k.grupa, n.datawystaw, n.datawplywu), n.datawystaw)), 1)
      INTO v_kind, v_buys, v_contractor, v_number, v_from FROM opng_e n JOIN operdoc k USING (rodzaj)
        WHERE n.GUID = p_guid;
    SET v_to = v_from + INTERVAL 1 YEAR - INTERVAL 1 DAY;
    IF v_number = '' THEN
      SET v_found = FALSE;
    ELSEIF p_column = 'nrdokmag' THEN
      SELECT EXISTS (SELECT 1 FROM opng WHERE nrdokmag = v_number AND rodzaj = v_kind AND deleted = 0
                     AND GUID <> p_guid) INTO v_found;
    ELSEIF p_column = 'nrdokfin' THEN
      SELECT EXISTS (SELECT 1 FROM opng WHERE rodzaj = v_kind AND datawystaw BETWEEN v_from AND v_to
                     AND REPLACE(nrdokfin, ' ', '') = v_number
                       AND (NOT v_buys OR KontrGUID = v_contractor) AND deleted = 0 AND GUID <> p_guid) INTO v_found;
    ELSEIF v_buys THEN
      SELECT EXISTS (SELECT 1 FROM opng WHERE rodzaj = v_kind AND datawplywu BETWEEN v_from AND v_to
                     AND REPLACE(nrwewn, ' ', '') = v_number
                       AND deleted = 0 AND GUID <> p_guid) INTO v_found;
    ELSE
      SELECT EXISTS (SELECT 1 FROM opng WHERE rodzaj = v_kind AND datawystaw BETWEEN v_from AND v_to
                     AND REPLACE(nrwewn, ' ', '') = v_number
                       AND deleted = 0 AND GUID <> p_guid) INTO v_found;
    END IF;
  END IF;
  RETURN v_found;
END //

-- A wrong year is easily typed, in January above all. p_old: what was stored is not asked about again.
CREATE OR REPLACE FUNCTION _Far_Day(p_name varchar(20), p_day date, p_old date) RETURNS varchar(40) READS SQL DATA
  RETURN IF(p_day BETWEEN CURRENT_DATE - INTERVAL 10 MONTH AND CURRENT_DATE + INTERVAL 2 MONTH OR p_day <=> p_old, NULL,
            CONCAT(p_name, ' ', DATE_FORMAT(p_day, '%d.%m.%Y'))) //

-- When the goods of an invoice left by its delivery notes, the last of them. NULL for one that moves them itself.
CREATE OR REPLACE FUNCTION _Notes_Day(p_guid varchar(38)) RETURNS date READS SQL DATA
  RETURN (SELECT MAX(n.datawplywu)
          FROM (SELECT GUID FROM _ng_e_rec WHERE handle_oper = 'LENT' AND handle_FROM = p_guid
                UNION SELECT idnoper FROM oppo WHERE idnoperfin = p_guid) d
            JOIN opng n ON n.GUID = d.GUID
            JOIN operdoc k ON k.rodzaj = n.rodzaj AND k.grupa = 2 AND k.Side = k.StockDir) //

-- Which month the tax of a document belongs to is told by what it is about; its own day of VAT may say another one.
CREATE OR REPLACE PROCEDURE _Check_Vat_Month(p_guid varchar(38))
  FOR n IN (SELECT e.rodzaj, e.datawplywu, e.data_vat, e.vat, k.grupa, k.Abroad, e.KorektaGUID, c.data_vat AS first_vat,
                   k.SubType = 1 OR k.SettlementKind = 2 OR e.KorektaGUID <> '' AS corrects,
                   LEAST(e.datasprzed, IFNULL(IF(e.FVRUdoWZ <> 0, _Notes_Day(p_guid), NULL), e.datasprzed)) AS sold,
                   _Rate_Day(e.rodzaj, e.datawystaw, e.datasprzed) AS invoiced,
                   e.data_vat - INTERVAL DAYOFMONTH(e.data_vat) - 1 DAY AS begins,
                   DATE_FORMAT(e.data_vat, '%d.%m.%Y') AS vat_day
            FROM opng_e e JOIN operdoc k ON k.rodzaj = e.rodzaj LEFT JOIN opng o ON o.GUID = e.GUID
              LEFT JOIN opng c ON c.GUID = NULLIF(e.KorektaGUID, '')
            WHERE e.GUID = p_guid AND k.grupa IN (0, 1, 4) AND e.data_VAT_wg_rozlicz = 0
              AND NOT (e.datasprzed, e.datawystaw, e.datawplywu, e.data_vat, e.vat)
                <=> (o.datasprzed, o.datawystaw, o.datawplywu, o.data_vat, o.vat)) DO
    -- Abroad the invoice tells the day.
    CALL _Check_Says(n.grupa = 0 AND NOT n.corrects AND NOT n.Abroad AND n.sold < n.begins, 'Ask data_vat',
                     CONCAT('Sprzedaż z ', DATE_FORMAT(n.sold, '%d.%m.%Y'), ' ma datę rozliczenia VAT ', n.vat_day,
                            ': podatek trafi do późniejszego miesiąca.\nCzy tak zapisać dokument?'));
    CALL _Check_Says(n.rodzaj = 81 AND n.invoiced < n.begins, 'Ask data_vat',
                     CONCAT('Nabycie z fakturą z ', DATE_FORMAT(n.invoiced, '%d.%m.%Y'), ' ma datę rozliczenia VAT ',
                            n.vat_day, ': podatek trafi do późniejszego miesiąca.\nCzy tak zapisać dokument?'));
    CALL _Check_Says(n.grupa = 0 AND n.KorektaGUID <> '' AND NOT n.Abroad AND n.vat > 0 AND n.first_vat < n.begins,
                     'Ask data_vat',
                     CONCAT('Korekta podwyższa podatek z ', DATE_FORMAT(n.first_vat, '%d.%m.%Y'),
                            ', a jej data rozliczenia VAT to ', n.vat_day,
                            '.\nTak jest dobrze, gdy jej przyczyna powstała później; błąd na fakturze rozlicza się z jej datą.\nCzy tak zapisać dokument?'));
    CALL _Check_Says(n.grupa IN (1, 4) AND NOT n.corrects AND NOT n.Abroad AND n.vat > 0
                     AND LAST_DAY(n.data_vat) < n.datawplywu, 'Ask data_vat',
                     CONCAT('Faktura wpłynęła ', DATE_FORMAT(n.datawplywu, '%d.%m.%Y'), ', a ma datę rozliczenia VAT ',
                            n.vat_day, ': podatek byłby odliczony, zanim przyszła.\nCzy tak zapisać dokument?'));
  END FOR //

-- The registers go by the amounts of the document, whatever its positions say of their deduction. A correction takes back
-- the same share as the corrected document left undeducted.
CREATE OR REPLACE PROCEDURE _Check_Vat_Left(p_guid varchar(38))
  FOR n IN (SELECT e.vat, e.vat_bez_odliczenia_paliwo + e.vat_bez_odliczenia_pojazd AS told,
                   o.vat_bez_odliczenia_paliwo + o.vat_bez_odliczenia_pojazd AS old_told, o.vat AS old_vat,
                   ROUND(e.vat * (c.vat_bez_odliczenia_paliwo + c.vat_bez_odliczenia_pojazd) / NULLIF(c.vat, 0), 2)
                     AS by_corrected,
                   _Vat_Left_By_Positions(p_guid, TRUE) AS by_positions,
                   _Vat_Left_By_Positions(p_guid, FALSE) AS old_by_positions
            FROM opng_e e JOIN operdoc k ON k.rodzaj = e.rodzaj LEFT JOIN opng o ON o.GUID = e.GUID
              LEFT JOIN opng c ON c.GUID = NULLIF(e.KorektaGUID, '')
            WHERE e.GUID = p_guid AND k.grupa IN (1, 4) AND k.Taxed AND NOT k.Abroad) DO
    CALL _Check_Says(n.told <> 0 AND (n.told * n.vat <= 0 OR ABS(n.told) > ABS(n.vat)), 'Stop',
                     CONCAT('VAT bez odliczenia (', _Amount_Text(n.told), ') jest większy niż VAT dokumentu (',
                            _Amount_Text(n.vat), ').'));
    CALL _Check_Says(n.by_positions <> 0 AND n.told NOT IN (n.by_positions, _Vat_By_Structure(n.by_positions))
                     AND NOT (n.told, n.by_positions) <=> (n.old_told, n.old_by_positions), 'Ask',
                     CONCAT('Według pozycji odliczeniu nie podlega ', _Amount_Text(n.by_positions),
                            ' VAT, a pola "VAT bez odliczenia" dokumentu podają ', _Amount_Text(n.told),
                            '.\nPrzycisk "Wylicz" przy tych polach wpisze właściwą kwotę.\nCzy mimo to zapisać dokument?'));
    CALL _Check_Says(IFNULL(n.by_positions, 0) = 0 AND ABS(n.told - n.by_corrected) > 0.01
                     AND NOT (n.told, n.vat) <=> (n.old_told, n.old_vat), 'Ask',
                     CONCAT('Korygowany dokument miał VAT bez odliczenia. Z tej korekty przypada na niego ',
                            _Amount_Text(n.by_corrected), ', a pola "VAT bez odliczenia" podają ', _Amount_Text(n.told),
                            '.\nCzy mimo to zapisać dokument?'));
  END FOR //

-- Papers round each line, so a few grosze may differ. The customs reckon the tax of an import from more than its net.
CREATE OR REPLACE PROCEDURE _Check_Typed_Vat(p_guid varchar(38))
BEGIN
  DECLARE v_rows text;
  SELECT GROUP_CONCAT('\n', shortname, ': ', _Amount_Text(vat), ' zamiast ', _Amount_Text(due)
                      ORDER BY IdOrder SEPARATOR '') INTO v_rows
    FROM (SELECT r.shortname, r.IdOrder, r.`Value` AS rate, IF(v.Fixed = 1, v.VatWal, v.Vat) AS vat,
                 ROUND(IF(v.Fixed = 1, v.NettoWal, v.Netto) * r.`Value`, 2) AS due,
                 n.rodzaj = 62 AS imports
          FROM opng_e n JOIN opng_vat_e v FORCE INDEX (PRIMARY) ON v.IdnOper = n.GUID AND v.Fixed <> 0
            JOIN v_erp_vat r ON r.ID = v.IdVat
            LEFT JOIN opng_vat o ON o.idnoper = n.GUID AND o.idVat = v.IdVat
          WHERE n.GUID = p_guid AND NOT (v.Netto, v.Vat) <=> (o.netto, o.vat)) typed
    WHERE ABS(vat - due) > 0.05 AND NOT (imports AND rate > 0);
  CALL _Check_Says(v_rows IS NOT NULL, 'Doubt',
                   CONCAT('Wpisany VAT nie odpowiada stawce:', v_rows, '\nCzy tak zapisać dokument?'));
END //

CREATE OR REPLACE PROCEDURE _Check_Header(p_guid varchar(38))
BEGIN
  DECLARE v_until date;
  DECLARE v_corrects, v_may, v_found boolean;
  DECLARE v_closed, v_was_closed varchar(40);
  DECLARE v_what text;
  -- Only what is asked: a row with all columns takes the server 3 ms.
  FOR n IN (SELECT e.rodzaj, e.rozrachunek, e.datawystaw, e.datasprzed, e.datawplywu, e.zmagazynu, e.domagazynu,
                   e.KontrGUID, e.platnikGUID, e.KorektaGUID,
                   e.zlecenieGUID, e.FVRUdoWZ, e.wzordekr, e.nrdokfin, e.nrdokmag, e.nrwewn, e.lp_ks_podawcza_str,
                   e.split_payment, e.vat, e.brutto,
                   e.data_vat, e.data_VAT_wg_rozlicz, e.RV_Id, e.kancelaria_kierunek,
                   k.grupa, k.numdok_automat AND LOCATE('%Y', k.mask) AS year_in_number,
                   k.StockDir, k.Side, k.SubType, k.SubType = 1 OR k.SettlementKind = 2
                     OR e.KorektaGUID <> '' AS corrects, k.Partner, k.Abroad, k.Retail, k.OwnUse,
                   _Number_Column(e.rodzaj) AS number_column,
                   o.platnikGUID AS old_payer, o.GUID IS NULL AS is_new, IFNULL(o.nrdokfin, '') AS old_fin, IFNULL(o.nrdokmag, '') AS old_mag,
                   o.datawystaw AS old_issued, o.datasprzed AS old_sold, o.datawplywu AS old_came,
                   o.data_vat AS old_vat,
                   IFNULL(r.handle_oper, '') = 'LENT' AS lent
            FROM opng_e e JOIN operdoc k ON k.rodzaj = e.rodzaj LEFT JOIN opng o ON o.GUID = e.GUID
              LEFT JOIN _ng_e_rec r ON r.GUID = e.GUID
            WHERE e.GUID = p_guid) DO
    -- Another date takes no document out of a closed period. Letters that nobody has dated are in none.
    SET v_until = IF(n.rodzaj = 104 AND n.kancelaria_kierunek = 4, NULL, _Closed_Until(n.grupa)),
        v_corrects = n.corrects,
        v_closed = _Closed_By(v_until, n.grupa, v_corrects, n.datawystaw, n.datasprzed, n.datawplywu, n.data_vat),
        v_was_closed = _Closed_By(v_until, n.grupa, v_corrects, n.old_issued, n.old_sold, n.old_came, n.old_vat),
        v_may = _Holds_Right('opng|EditPoCzasie');
    CALL _Check_Says(COALESCE(v_closed, v_was_closed) IS NOT NULL
                     AND NOT v_may, 'Stop', _Closed_Text(v_until, n.grupa, IFNULL(v_closed, v_was_closed), FALSE));
    -- Of a stored one the clerk has been warned when he opened it, and in memory by the workstation.
    CALL _Check_Says(v_closed IS NOT NULL AND v_was_closed IS NULL AND NOT n.lent
                     AND v_may, '', _Closed_Text(v_until, n.grupa, v_closed, TRUE));
    CALL _Check_Says(n.datawystaw IS NULL OR n.datawplywu IS NULL,
                     IF(n.datawystaw IS NULL, 'Stop datawystaw', 'Stop datawplywu'),
                     'Dokument musi mieć datę wystawienia i datę wpływu.');
    CALL _Check_Says(n.grupa <= 2
                     AND IF(n.StockDir = 1, n.zmagazynu = 0 OR n.domagazynu = 0, n.zmagazynu = 0 AND n.domagazynu = 0),
                     'Stop',
                     'Magazyny nie zostały zdeklarowane!');
    CALL _Check_Says(n.StockDir = 1 AND n.zmagazynu = n.domagazynu, 'Stop domagazynu',
                     'Przy wystawianiu dokumentu przesunięcia międzymagazynowego "MM",\nmagazyn źródłowy musi być różny od docelowego.');
    CALL _Check_Says((n.rozrachunek >= 1 OR n.grupa = 2 AND n.Partner <> 0 AND n.Side = n.StockDir)
                     AND (n.KontrGUID = '' OR n.platnikGUID = ''), 'Stop', 'Kontrahent lub płatnik nie został wybrany');
    CALL _Check_Says(n.wzordekr = '' AND n.rodzaj <> 104
                     AND _Company_Number('E_Sprzedaz', 'Kontroluj_wypelnienie_pola_wzordekr', 0), 'Clerk wzordekr',
                     'Brak wzoru dekretacji');
    CALL _Check_Says(n.OwnUse AND n.zlecenieGUID = ''
                     AND _Company_Number('E_Sprzedaz', 'wybor_nr_zlecenia_w_operacji', 0), 'Stop',
                     'Należy wypełnić pole "Zlecenie" !');
    -- Bills may have none, and what stays in the company is numbered by its register. Where the company does not insist
    -- on one, the clerk is asked once.
    SET v_found = _Company_Number('E_Sprzedaz', 'Kontroluj_wypelnienie_pola_nrdokfin', 0);
    CALL _Check_Says(n.rodzaj IN (5, 7, 23, 25, 62, 81, 86) AND n.nrdokfin = ''
                     AND (v_found OR n.is_new OR n.old_fin <> ''),
                     CASE WHEN NOT v_found THEN 'Doubt nrdokfin'
                          WHEN _Company_Number('E_Sprzedaz', 'UmozliwiajZapisBezWypelPolaNrDokFin', 0) THEN ''
                          ELSE 'Stop nrdokfin' END,
                     CONCAT('Brak numeru dokumentu finansowego',
                            IF(v_found, '', '.\nCzy mimo to zapisać dokument?')));
    -- Without positions it holds the amounts of its paper, and most papers take something off.
    CALL _Check_Says(n.grupa = 4 AND n.SubType = 1 AND n.is_new AND n.brutto > 0, 'Doubt',
                     'Ta korekta zwiększa zobowiązanie. Rabat i zwrot wpisuje się z minusem.\nCzy mimo to zapisać dokument?');
    CALL _Check_Vat_Month(p_guid);
    CALL _Check_Vat_Left(p_guid);
    CALL _Check_Typed_Vat(p_guid);
    -- What was issued is known by its number.
    SET v_what = IF(n.number_column = 'nrdokmag', n.nrdokmag, n.nrdokfin);
    CALL _Check_Says(IF(n.number_column = 'nrdokmag', n.old_mag, n.old_fin) NOT IN ('', v_what)
                     AND n.number_column IN ('nrdokfin', 'nrdokmag'), CONCAT('Doubt ', n.number_column),
                     CONCAT('Dokument ', IF(n.number_column = 'nrdokmag', n.old_mag, n.old_fin),
                            ' jest już wystawiony i dostanie ',
                            IF(v_what = '', 'nowy numer', CONCAT('numer "', v_what, '"')),
                            '.\nCzy na pewno zmienić jego numer ?'));
    CALL _Check_Says(n.grupa IN (0, 3) AND n.RV_Id <> 0 AND n.data_vat IS NULL AND n.data_VAT_wg_rozlicz = 0, 'Doubt data_vat',
                     'Sprzedaż nie ma daty rozliczenia VAT i nie trafi do rejestru.\nCzy mimo to zapisać dokument?');
    -- Nor does it tell another year than the document, which then seems to stand in a gap of one series and twice in
    -- the other.
    CALL _Check_Says(v_what <> '' AND IF(n.number_column = 'nrdokmag', YEAR(n.old_came) <> YEAR(n.datawplywu),
                                         n.number_column = 'nrdokfin' AND YEAR(n.old_issued) <> YEAR(n.datawystaw))
                     AND v_what = IF(n.number_column = 'nrdokmag', n.old_mag, n.old_fin)
                     AND n.year_in_number, CONCAT('Doubt ', n.number_column),
                     CONCAT('Dokument ', v_what, ' przechodzi do innego roku i zachowa numer z poprzedniego.\n',
                            'Nowy dostanie, gdy pole numeru będzie puste.\nCzy tak zapisać dokument?'));
    -- The day of sale of a correction is that of what it corrects.
    SET v_what = CONCAT_WS(', ', _Far_Day('wystawienia', n.datawystaw, n.old_issued),
                           IF(v_corrects, NULL, _Far_Day('sprzedaży', n.datasprzed, n.old_sold)),
                           _Far_Day(IF(n.grupa = 0, 'wydania', 'wpływu'), n.datawplywu, n.old_came),
                           _Far_Day('rozliczenia VAT', n.data_vat, n.old_vat));
    CALL _Check_Says(v_what <> '',
                     CASE LEFT(v_what, 4) WHEN 'wyst' THEN 'Doubt datawystaw' WHEN 'sprz' THEN 'Doubt datasprzed'
                                          WHEN 'rozl' THEN 'Doubt data_vat' ELSE 'Doubt datawplywu' END,
                     CONCAT('Dokument ma datę ', v_what, '.\nCzy tak ma być?'));
    -- The supplier's numbers are his own business, but an invoice that is entered twice is paid twice.
    SET v_what = CONCAT('Dokument finansowy o numerze "', n.nrdokfin, '" już istnieje');
    IF n.grupa <> 2
       AND _Number_Has_Twin(p_guid, 'nrdokfin', IF(n.grupa IN (1, 4) AND n.nrdokfin <> n.old_fin, '',
                                                   'Ostrzeganie o powtorzeniu numeru dokfin')) THEN
      CALL _Check_Says(TRUE, IF(n.grupa IN (1, 4), 'Log nrdokfin', 'Stop nrdokfin'),
                       CONCAT(v_what, IF(n.grupa IN (1, 4), '. Czy na pewno zapisać dokument ?', '')));
    ELSE
      CALL _Check_Says(n.nrdokfin NOT IN ('', n.old_fin) AND n.number_column = 'nrdokfin'
                       AND _Number_Is_Taken(p_guid, 'nrdokfin', n.nrdokfin, n.rodzaj, YEAR(n.datawystaw)),
                       'Stop nrdokfin', v_what);
    END IF;
    CALL _Check_Says(n.rodzaj <> 104
                     AND _Number_Has_Twin(p_guid, 'nrwewn', 'Ostrzeganie o powtorzeniu numeru wewnetrznego'),
                     IF(_Company_Number('OPNGINFOPATH', 'Ostrzeganie restrykcyjne o powtorzeniu numeru wewn', 1),
                        'Stop nrwewn', ''),
                     CONCAT('Dokument o numerze "', n.nrwewn, '" już istnieje'));
    SELECT n.rodzaj = 104 AND n.lp_ks_podawcza_str <> ''
      AND _Company_Number('', 'Sprawdz_unikalnosc_lp_ks_podawcza_str', 0)
           AND EXISTS (SELECT 1 FROM opng WHERE lp_ks_podawcza_str = n.lp_ks_podawcza_str AND deleted = 0
                       AND GUID <> p_guid) INTO v_found;
    CALL _Check_Says(v_found, 'Stop lp_ks_podawcza_str', 'Zdublowany numer w polu "Lp. w książce podawczej".\nProszę poprawić.');
    SET v_what = CONCAT('Dokument magazynowy o numerze "', n.nrdokmag, '" już istnieje');
    IF _Number_Has_Twin(p_guid, 'nrdokmag', 'Ostrzeganie o powtorzeniu numeru magazynowego') THEN
      CALL _Check_Says(TRUE, 'Ask nrdokmag', CONCAT(v_what, '. Czy napewno zapisać dokument ?'));
    ELSE
      CALL _Check_Says(n.FVRUdoWZ = 0 AND n.nrdokmag NOT IN ('', n.old_mag)
                       AND _Number_Is_Taken(p_guid, 'nrdokmag', n.nrdokmag, _Warehouse_Series(n.rodzaj),
                                            YEAR(n.datawplywu)), 'Stop nrdokmag', v_what);
    END IF;
    CALL _Check_Says(n.split_payment = 0 AND n.brutto >= 15000 AND n.vat <> 0 AND n.grupa IN (0, 1, 4)
                     AND NOT (n.Abroad AND n.grupa = 1 AND n.SubType = 0), '',
                     'Uwaga wystawiasz dokument o wartości równej/wyższej niż 15 000 zł bez ustawionego znacznika split payment.');
    -- What goes abroad bears no tax.
    SELECT MAX(nazwa) INTO v_what FROM kontrah WHERE GUID = n.platnikGUID AND IsoCountryCode = 'PL';
    CALL _Check_Says(v_what IS NOT NULL AND n.grupa = 0 AND n.Abroad AND NOT v_corrects
                     AND NOT n.platnikGUID <=> n.old_payer, 'Doubt',
                     CONCAT('To sprzedaż za granicę bez podatku, a "', v_what,
                            '" ma w kartotece kraj PL.\nCzy tak zapisać dokument?'));
    SELECT MAX(CONCAT(nazwa, '" ma w kartotece kraj ', IsoCountryCode)) INTO v_what FROM kontrah
      WHERE GUID = n.KontrGUID AND IsoCountryCode NOT IN ('', 'PL');
    CALL _Check_Says(v_what IS NOT NULL AND n.grupa IN (1, 4) AND NOT n.Abroad AND NOT v_corrects AND n.vat <> 0
                     AND NOT n.platnikGUID <=> n.old_payer, 'Doubt',
                     CONCAT('Ten dokument odlicza polski podatek, a "', v_what,
                            '.\nZakup z zagranicy ma osobne rodzaje dokumentów.\nCzy tak zapisać dokument?'));
    -- The buyer is to read why there is no tax. Receipts and bills do not say so, and a correction changes nothing
    -- about it.
    SELECT n.grupa IN (0, 3) AND NOT n.Retail AND NOT v_corrects
           AND EXISTS (SELECT 1 FROM opng_vat_e WHERE IdnOper = p_guid AND IdVat = 3 AND (Netto, NettoWal) <> (0, 0))
           AND NOT EXISTS (SELECT 1 FROM opng_ext WHERE guid = p_guid AND jpkP19 = 1
                           AND CONCAT(jpkP19a, jpkP19b, jpkP19c) <> '') INTO v_found;
    CALL _Check_Says(v_found, 'Ask',
                     'Dokument ma pozycje zwolnione od podatku, więc musi podawać podstawę prawną zwolnienia.\nWpisuje się ją w "Dodatkowe dane do JPK". Czy zapisać dokument bez niej?');
  END FOR;
END //

-- Other quantities on an invoice, and other values of what was bought, are those of its delivery notes, with their days
-- and statuses.
CREATE OR REPLACE PROCEDURE _Check_Notes(p_guid varchar(38), p_buys boolean)
BEGIN
  DECLARE v_until date DEFAULT _Closed_Until(2);
  DECLARE v_may boolean DEFAULT _Holds_Right('opng|EditPoCzasie');
  DECLARE v_closed text;
  DECLARE v_done varchar(64);
  DECLARE v_at_rate, v_at_price boolean;
  SELECT GROUP_CONCAT(IF(closed,
                         CONCAT('\n', nrdokmag, ' z ', datawplywu, ', ', towrsymb, ': ', _Quantity_Text(ABS(ilosc)),
                                        IF(p_buys, CONCAT(' po ', _Price_Text(CenaNetWalzRab)), ''),
                                        IF(at_rate, CONCAT(' po kursie ', _Price_Text(kurs), ', na fakturze ',
                                                           _Price_Text(new_rate), ': różnica ',
                                                           _Amount_Text(new_value - wartnet), ' PLN'), '')), NULL)
                                                             ORDER BY idn, LP SEPARATOR ''),
         MAX(closed AND at_rate), MAX(closed AND NOT at_rate), MIN(IF(done, nrdokmag, NULL))
           INTO v_closed, v_at_rate, v_at_price, v_done
    FROM (SELECT n.idn, n.nrdokmag, n.datawplywu, IFNULL(n.datawplywu <= v_until, FALSE) AS closed,
                 IFNULL(s.ParamExtra LIKE '%NoEdit%', FALSE) AS done,
                 o.LP, o.towrsymb, o.ilosc, o.CenaNetWalzRab, o.wartnet, o.kurs, e.wartnet AS new_value,
                 e.kurs AS new_rate,
                 p_buys AND (o.idntowr, o.ilosc, o.wartnetWal) <=> (e.idntowr, e.ilosc, e.wartnetWal)
                   AND o.kurs <> e.kurs AS at_rate
          FROM t_buffer_documents d JOIN opng n ON n.GUID = d.GUID JOIN oppo o ON o.idnoper = n.GUID
            LEFT JOIN oppo_e e ON e.GUID = o.GUID
            LEFT JOIN slowniki_pierwotne s ON s.Slownik_GUID = 'OperStatus' AND s.`Value` = CAST(n.`status` AS char)
          WHERE n.GUID <> p_guid
            AND NOT (o.idntowr, o.ilosc, IF(p_buys, o.wartnet, 0)) <=> (e.idntowr, e.ilosc,
                                                                        IF(p_buys, e.wartnet, 0))) changed;
  CALL _Check_Says(v_closed IS NOT NULL, IF(v_may, '', 'Stop'),
                   CONCAT(_Closed_Text(v_until, 2, 'wpływu', v_may),
                          IF(v_may, '', CONCAT('\nTe pozycje muszą zostać, jakie są:', v_closed,
                   IF(v_at_rate,
                      '\nFakturę zapisuje się po kursie dostawy, a kwoty po kursie faktury wpisuje się w tabelce VAT.',
                      ''),
                   IF(p_buys AND v_at_price,
                      '\nInną cenę z faktury dostawcy wpisuje się jako różnicę: osobną pozycję z usługą.', '')))));
  CALL _Check_Says(v_done IS NOT NULL, 'Stop',
                   CONCAT('Dokument magazynowy ', v_done, ' ma status, który nie pozwala już zmienić jego pozycji.'));
END //

-- Sales, purchases and the warehouse are closed each on its own day: an invoice that moves goods counts for both.
CREATE OR REPLACE PROCEDURE _Check_Closed_Stock(p_guid varchar(38))
BEGIN
  DECLARE v_until date DEFAULT _Closed_Until(2);
  DECLARE v_found boolean;
  IF v_until IS NOT NULL THEN
    SELECT EXISTS (
        SELECT 1 FROM opng_e n JOIN operdoc k ON k.rodzaj = n.rodzaj AND k.grupa IN (0, 1) AND k.Side < 4
          LEFT JOIN opng s ON s.GUID = n.GUID
          JOIN (SELECT GUID FROM oppo_e FORCE INDEX (idnoper) WHERE idnoper = p_guid UNION SELECT GUID
                FROM oppo FORCE INDEX (idnoper) WHERE idnoper = p_guid) p
          LEFT JOIN oppo_e e ON e.GUID = p.GUID LEFT JOIN oppo o ON o.GUID = p.GUID
        WHERE n.GUID = p_guid AND n.FVRUdoWZ = 0
          AND (n.Tymczasowa = 0 AND n.datawplywu <= v_until OR s.Tymczasowa = 0 AND s.datawplywu <= v_until)
          AND IFNULL(e.usluga, o.usluga) <= 0
          AND NOT (e.idntowr, e.ilosc, IF(k.grupa = 1, e.wartnet, 0), n.datawplywu, n.zmagazynu, n.domagazynu,
                   n.Tymczasowa)
                  <=> (o.idntowr, o.ilosc, IF(k.grupa = 1, o.wartnet, 0), s.datawplywu, s.zmagazynu, s.domagazynu,
                       s.Tymczasowa)) INTO v_found;
    CALL _Check_Says(v_found, IF(_Holds_Right('opng|EditPoCzasie'), '', 'Stop'),
                     CONCAT('Magazyn jest zamknięty do ', v_until,
                            ', a ten dokument zmienia jego stan z tego okresu.'));
  END IF;
END //

-- Who books into a day that was counted makes its list untrue. On the day itself goods go on moving.
CREATE OR REPLACE PROCEDURE _Check_Counted(p_guid varchar(38))
BEGIN
  DECLARE v_counted text;
  IF (SELECT Tymczasowa = 0 AND rodzaj <> 39 FROM opng_e WHERE GUID = p_guid) THEN
    SELECT CONCAT('Towar ', p.towrsymb, ' policzono w spisie ', s.nrdokmag, ' z ',
                  DATE_FORMAT(s.datawplywu, '%d.%m.%Y'),
                  ', a ten dokument z datą ', DATE_FORMAT(n.datawplywu, '%d.%m.%Y'),
                  ' zmienia stan, który wtedy był.\nCzy tak zapisać dokument?') INTO v_counted
      FROM opng_e n JOIN oppo_e p ON p.idnoper = n.GUID AND p.usluga <= 0 AND p.ilosc <> 0
        LEFT JOIN oppo o ON o.GUID = p.GUID
        JOIN opng s ON s.rodzaj = 39 AND s.datawplywu >= n.datawplywu AND s.deleted = 0
          AND (s.datawplywu > n.datawplywu OR n.datawplywu < CURRENT_DATE)
          AND IF(s.zmagazynu = 0, s.domagazynu, s.zmagazynu)
            IN (n.zmagazynu, n.domagazynu, p.zmagazynu, p.domagazynu)
        JOIN oppo c ON c.idnoper = s.GUID AND c.idntowr = p.idntowr
      WHERE n.GUID = p_guid AND NOT (p.idntowr, p.ilosc, n.datawplywu) <=> (o.idntowr, o.ilosc, o.datawplywu)
      ORDER BY p.LP, s.datawplywu LIMIT 1;
  END IF;
  CALL _Check_Says(v_counted IS NOT NULL, 'Ask', v_counted);
END //

-- A correction stands on positions as they were, also on those of the delivery notes that an invoice has; there its rows
-- that change nothing don't. What came back before there was an invoice stands on it, too, and takes its price.
CREATE OR REPLACE PROCEDURE _Check_Not_Corrected(p_guid varchar(38))
BEGIN
  DECLARE v_found boolean;
  SELECT EXISTS (
      SELECT 1 FROM t_buffer_documents d STRAIGHT_JOIN oppo o FORCE INDEX (idnoper) ON o.idnoper = d.GUID
        STRAIGHT_JOIN v_korekty_pozycji k ON k.guidkorpo = o.GUID AND (k.ilosc, k.wartnet, k.wartbrt) <> (0, 0, 0)
        LEFT JOIN oppo_e e ON e.GUID = o.GUID LEFT JOIN oppo_e r ON r.GUID = k.GUID
      WHERE NOT (o.idntowr, o.ilosc) <=> (e.idntowr, e.ilosc)
        OR NOT (o.cenanet, o.rabat, o.IdnVat) <=> (e.cenanet, e.rabat, e.IdnVat)
           AND (IFNULL(r.idnoperfin, k.idnoperfin) <> p_guid OR k.idnoper = p_guid))
    OR EXISTS (SELECT 1 FROM opng WHERE KorektaGUID = p_guid AND deleted = 0) AND EXISTS (
      SELECT 1 FROM oppo o FORCE INDEX (idnoperfin) JOIN oppo_e e ON e.GUID = o.GUID
      WHERE o.idnoperfin = p_guid AND o.idnWZ = p_guid AND e.idnWZ = '') INTO v_found;
  -- The VAT of a correction follows from all that stands on the corrected document, also where it changes nothing.
  IF NOT v_found AND EXISTS (SELECT 1 FROM opng n JOIN operdoc k ON k.rodzaj = n.rodzaj AND k.Corrects
                             WHERE n.KorektaGUID = p_guid AND n.deleted = 0) THEN
    SELECT (SELECT SUM(CRC32(CONCAT_WS('|', p.GUID, p.idntowr, p.ilosc, p.cenanet, p.rabat, p.IdnVat, p.kurs)))
            FROM t_buffer_documents d STRAIGHT_JOIN oppo p FORCE INDEX (idnoper) ON p.idnoper = d.GUID
            WHERE p_guid IN (p.idnoper, p.idnWZ))
           <=> (SELECT SUM(CRC32(CONCAT_WS('|', p.GUID, p.idntowr, p.ilosc, p.cenanet, p.rabat, p.IdnVat, p.kurs)))
                FROM t_buffer_documents d STRAIGHT_JOIN oppo_e p FORCE INDEX (idnoper) ON p.idnoper = d.GUID
                WHERE p_guid IN (p.idnoper, p.idnWZ)) = 0 INTO v_found;
  END IF;
  CALL _Check_Says(v_found, 'Stop', 'Pozycje tego dokumentu są skorygowane i nie można ich już zmieniać.');
END //

-- A correction counts only where the document that it corrects does, and money that pays a draft would be gone.
CREATE OR REPLACE PROCEDURE _Check_Draft(p_guid varchar(38))
BEGIN
  DECLARE v_paid boolean;
  SELECT EXISTS (SELECT 1 FROM opng_e n JOIN opng s ON s.GUID = n.GUID
                 WHERE n.GUID = p_guid AND n.Tymczasowa <> 0 AND s.Tymczasowa = 0 AND s.CRozliczone <> 0) INTO v_paid;
  CALL _Check_Says(v_paid, 'Stop',
                   'Ten dokument jest rozliczony i nie może już być tymczasowy.\nNajpierw cofnij jego rozliczenie.');
  CALL _Check_Says(EXISTS (SELECT 1 FROM opng_e n JOIN opng k ON k.KorektaGUID = n.GUID AND k.deleted = 0
                           WHERE n.GUID = p_guid AND n.Tymczasowa <> 0 AND k.Tymczasowa = 0),
                   'Stop', 'Ten dokument jest skorygowany i nie może już być tymczasowy.');
  CALL _Check_Says(EXISTS (SELECT 1 FROM opng_e n JOIN opng o ON o.GUID = n.KorektaGUID
                           WHERE n.GUID = p_guid AND n.KorektaGUID <> '' AND n.Tymczasowa = 0 AND o.Tymczasowa <> 0),
                   'Stop', 'Korygowany dokument jest jeszcze tymczasowy, więc ta korekta też musi być tymczasowa.');
END //

-- t_advances: what the customer has paid in advance for the orders of this document and its notes (t_advance_orders),
-- and what was taken off it, by other documents. Where no order is known, it counts for all that he buys, or with
-- p_for_orders not at all.
CREATE OR REPLACE PROCEDURE _Buffer_Advances(p_guid varchar(38), p_for_orders boolean)
BEGIN
  DECLARE v_orders longtext;
  CALL _Buffer_Documents(p_guid);
  CREATE OR REPLACE TEMPORARY TABLE t_advance_orders
    SELECT GUID
    FROM (SELECT z.idnNG AS GUID FROM t_buffer_documents d JOIN oppo_e p ON p.idnoper = d.GUID AND p.GUIDzm <> ''
            JOIN zmpo z ON z.GUID = p.GUIDzm
          UNION SELECT z.idnNG FROM oppo p FORCE INDEX (idnoperfin) JOIN zmpo z ON z.GUID = p.GUIDzm
          WHERE p.idnoperfin = p_guid AND p.GUIDzm <> ''
          UNION SELECT z.GUID FROM opng_e n JOIN zmng z ON z.kontrGUID = n.KontrGUID AND z.deleted = 0
            AND z.nrzamw <> ''
          WHERE n.GUID = p_guid AND n.dotyczy <> '' AND _Names_Number(n.dotyczy, z.nrzamw)
          UNION SELECT o.GUID FROM opng_e n
            JOIN JSON_TABLE(_Orders_Of_Document(n.KorektaGUID),
                            '$[*]' COLUMNS (GUID char(38) COLLATE utf8mb4_polish_ci PATH '$')) o
          WHERE n.GUID = p_guid AND n.KorektaGUID <> '') o;
  SELECT JSON_ARRAYAGG(GUID) INTO v_orders FROM t_advance_orders;
  CREATE OR REPLACE TEMPORARY TABLE t_advances
    SELECT * FROM (
      SELECT c.idn, c.nrdokfin, p.idntowr, p.IdnVat, p.wartnetWal,
             JSON_OVERLAPS(v_orders, _Orders_Of_Document(IFNULL(k.idnoperfin, c.GUID))) AS ordered
      FROM opng_e n JOIN opng c ON c.KontrGUID = n.KontrGUID AND c.Waluta = n.Waluta AND c.deleted = 0
        AND c.Tymczasowa = 0 AND c.GUID <> n.GUID
        JOIN oppo p ON p.idnoperfin = c.GUID AND p.usluga = 8 LEFT JOIN oppo k ON k.GUID = p.guidkorpo
      WHERE n.GUID = p_guid AND (v_orders IS NOT NULL OR NOT p_for_orders)) a
    WHERE IFNULL(ordered, NOT p_for_orders);
END //

-- t_undeducted: what is left of advances for the orders of a new sale that itself says nothing of them, as far as it
-- goes. While goods of an advance's rate of VAT are still to be invoiced, it is taken off such goods alone: others would
-- bring back the tax of what nobody has sold.
CREATE OR REPLACE PROCEDURE _Buffer_Undeducted(p_guid varchar(38))
BEGIN
  DECLARE v_net decimal(18,4);
  CALL _Buffer_Documents(p_guid);
  SELECT SUM(p.wartnetWal) INTO v_net FROM opng_e n JOIN operdoc k ON k.rodzaj = n.rodzaj AND k.grupa = 0
      JOIN t_buffer_documents d JOIN oppo_e p ON p.idnoper = d.GUID
    WHERE n.GUID = p_guid AND n.KorektaGUID = '' AND NOT EXISTS (SELECT 1 FROM opng WHERE GUID = p_guid)
    HAVING MAX(p.usluga = 8) = 0;
  -- It reads all that the customer has ever bought: only for a document that can take something off.
  CALL _Buffer_Advances(IF(v_net > 0, p_guid, NULL), TRUE);
  CREATE OR REPLACE TEMPORARY TABLE t_advance_sold (PRIMARY KEY (IdnVat))
    SELECT p.IdnVat, SUM(p.wartnetWal) AS net FROM t_buffer_documents d JOIN oppo_e p ON p.idnoper = d.GUID
    GROUP BY p.IdnVat;
  CREATE OR REPLACE TEMPORARY TABLE t_advance_waits (PRIMARY KEY (IdnVat))
    SELECT DISTINCT z.idnvat AS IdnVat
    FROM t_advance_orders o JOIN zmng n ON n.GUID = o.GUID AND n.`status` <> 4
      JOIN zmpo z ON z.idnNG = n.GUID AND z.wersja = n.wersja AND z.usluga <> 8
    WHERE z.ilosc > IFNULL((SELECT SUM(p.ilosc) FROM t_buffer_documents d JOIN oppo_e p ON p.idnoper = d.GUID
                            WHERE p.GUIDzm = z.GUID), 0)
                    + IFNULL((SELECT SUM(p.ilosc) FROM oppo p JOIN operdoc k ON k.rodzaj = p.rodzaj
                              WHERE p.GUIDzm = z.GUID AND (k.grupa = 0 OR p.idnWZ <> '')
                                AND NOT EXISTS (SELECT 1 FROM oppo_e e WHERE e.GUID = p.GUID)), 0);
  CREATE OR REPLACE TEMPORARY TABLE t_undeducted
    SELECT _New_GUID() AS GUID, a.*, LEAST(a.most, v_net - a.so_far + a.most) AS amount
    FROM (SELECT p.*, SUM(most) OVER (ORDER BY idntowr, IdnVat) AS so_far
          FROM (SELECT a.idntowr, a.IdnVat,
                       IF(w.IdnVat IS NULL, SUM(a.wartnetWal), LEAST(SUM(a.wartnetWal), IFNULL(s.net, 0))) AS most,
                       GROUP_CONCAT(DISTINCT IF(a.wartnetWal > 0, a.nrdokfin, NULL) ORDER BY a.idn SEPARATOR ', ')
                         AS documents
                FROM t_advances a LEFT JOIN t_advance_waits w ON w.IdnVat = a.IdnVat
                  LEFT JOIN t_advance_sold s ON s.IdnVat = a.IdnVat
                GROUP BY a.idntowr, a.IdnVat HAVING most > 0) p) a
    HAVING amount > 0;
END //

CREATE OR REPLACE FUNCTION _Undeducted_Text(p_question text) RETURNS text READS SQL DATA
  RETURN (SELECT CONCAT('Na to zamówienie wpłacono zaliczkę, której ten dokument nie odlicza: ',
                        GROUP_CONCAT(documents, ', ', _Amount_Text(amount), ' netto' SEPARATOR '; '), '.\n', p_question)
          FROM t_undeducted) //

CREATE OR REPLACE PROCEDURE _Buffer_Deduct_Advances(p_guid varchar(38))
BEGIN
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  CALL _Buffer_Undeducted(p_guid);
  INSERT INTO oppo_e (GUID, idnoper, idnoperfin, LP, idntowr, ilosc, kurs, FullEditing, Grupuj)
    SELECT a.GUID, p_guid, p_guid,
           ROW_NUMBER() OVER (ORDER BY a.IdnVat) + (SELECT IFNULL(MAX(LP), 0) FROM oppo_e WHERE idnoper = p_guid),
           a.idntowr, -1, n.kurs, 1, 1
    FROM t_undeducted a JOIN opng_e n ON n.GUID = p_guid;
  CALL _Buffer_Take_Goods(p_guid);
  UPDATE t_undeducted a STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = a.GUID
    SET p.cenanet = a.amount, p.IdnVat = a.IdnVat, p.rabat = 0, p.Rodzaj_Przeliczenia = 0;
  CALL _Buffer_Compute(p_guid);
END //

-- A customer gets back what he has paid in advance, once, taken off an invoice or by a correction: all of it for the
-- orders that this document is for.
CREATE OR REPLACE PROCEDURE _Check_Advances(p_guid varchar(38))
BEGIN
  DECLARE v_deducted, v_before, v_left decimal(18,4);
  DECLARE v_others text;
  DECLARE v_corrects boolean DEFAULT (SELECT KorektaGUID <> '' FROM opng_e WHERE GUID = p_guid);
  SELECT IFNULL((SELECT -SUM(c.d_wartnetWal) FROM oppo_corr_e c FORCE INDEX (IdnOper_corr)
                 JOIN oppo o ON o.GUID = c.GUID_orig AND o.usluga = 8
                 WHERE c.IdnOper_corr = p_guid AND c.deleted = 0),
                (SELECT -SUM(wartnetWal) FROM oppo_e WHERE idnoper = p_guid AND usluga = 8)) INTO v_deducted;
  SELECT -SUM(wartnetWal) INTO v_before FROM oppo WHERE idnoper = p_guid AND usluga = 8;
  IF v_deducted > GREATEST(IFNULL(v_before, 0), 0) THEN
    CALL _Buffer_Advances(p_guid, FALSE);
    SELECT IFNULL(SUM(wartnetWal), 0), GROUP_CONCAT(DISTINCT IF(wartnetWal < 0, nrdokfin, NULL)
                                                    ORDER BY idn SEPARATOR ', ') INTO v_left, v_others FROM t_advances;
    CALL _Check_Says(v_deducted > v_left, 'ZmZrealizowane',
                     CONCAT('Ten dokument ', IF(v_corrects, 'oddaje ', 'odlicza '), _Amount_Text(v_deducted),
                            ' netto zaliczek, a ',
      IF(v_others IS NULL, 'wpłacono ich ', CONCAT('po dokumentach ', v_others, ' zostało ich ')),
      _Amount_Text(GREATEST(v_left, 0)), '.\nCzy mimo to zapisać dokument?'));
  END IF;
END //

-- Nobody gives back more than he got, by whichever documents. What he got before the company had this program is not
-- known here, so it is only asked.
-- An invoice may be in the name of the one who pays.
CREATE OR REPLACE PROCEDURE _Check_Taken_Back(p_guid varchar(38))
BEGIN
  DECLARE v_sells boolean;
  DECLARE v_text text;
  SELECT MAX(sells),
         GROUP_CONCAT(towrsymb, IF(sells, ', kupił ', ', dostarczył '), _Quantity_Text(got),
                      IF(sells, ', oddał już ', ', oddano mu już '), _Quantity_Text(back)
                                  ORDER BY towrsymb SEPARATOR '; ') INTO v_sells, v_text
    FROM (SELECT t.towrsymb, t.sells, t.takes,
                 IFNULL(SUM(IF(d.GUID <> p_guid, GREATEST(o.znak * o.ilosc, 0), 0)), 0) AS got,
                 IFNULL(SUM(IF(d.GUID <> p_guid, -LEAST(o.znak * o.ilosc, 0), 0)), 0) AS back,
                 IFNULL(SUM(IF(d.GUID = p_guid, -o.znak * o.ilosc, 0)), 0) AS took
          FROM (SELECT p.idntowr, MIN(p.towrsymb) AS towrsymb, -SUM(p.ilosc) AS takes, k.Partner = 1 AS sells,
                       k.Partner, k.Side, n.KontrGUID, n.platnikGUID
                FROM opng_e n JOIN operdoc k ON k.rodzaj = n.rodzaj AND k.Partner <> 0 AND k.Side IN (0, 2)
                  JOIN (SELECT idntowr, towrsymb, ilosc FROM oppo_e WHERE idnoper = p_guid AND guidkorpo = ''
                        UNION ALL SELECT b_idnTowr, b_towrsymb, d_ilosc FROM oppo_corr_e
                        WHERE IdnOper_corr = p_guid AND deleted = 0) p
                  JOIN TowrNg g ON g.GUID = p.idntowr AND g.usluga <= 0
                WHERE n.GUID = p_guid AND n.Tymczasowa = 0 AND n.RokKorekty = 0 -- archived sales are not looked through
                GROUP BY p.idntowr HAVING takes > 0) t
            LEFT JOIN (v_obroty o JOIN opng d ON d.GUID = o.idnoper AND d.deleted = 0)
              ON o.idntowr = t.idntowr AND o.Partner = t.Partner AND o.Side = t.Side
                AND (d.KontrGUID IN (t.KontrGUID, t.platnikGUID) OR d.platnikGUID IN (t.KontrGUID, t.platnikGUID))
          GROUP BY t.idntowr) goods
    WHERE takes > took AND back + takes > got;
  CALL _Check_Says(v_text IS NOT NULL, 'Doubt',
                   CONCAT(IF(v_sells, 'Klient oddaje w ten sposób więcej, niż kupił: ',
                             'Dostawca dostaje w ten sposób z powrotem więcej, niż dostarczył: '),
                                                       v_text, '.\nCzy mimo to zapisać dokument?'));
END //

CREATE OR REPLACE PROCEDURE _Check_Positions(p_guid varchar(38))
BEGIN
  DECLARE v_kind, v_group, v_partner, v_dir, v_type, v_counted int;
  DECLARE v_correction, v_returns, v_free, v_costs, v_found boolean;
  DECLARE v_declared, v_duty decimal(30,8);
  DECLARE v_piece varchar(100);
  DECLARE v_text text;
  SELECT n.rodzaj, k.grupa, k.Partner, k.StockDir, k.SubType, k.SubType = 1
    OR n.KorektaGUID <> '', k.Side <> k.StockDir AND k.TypedSign = 1
    INTO v_kind, v_group, v_partner, v_dir, v_type, v_correction, v_returns
    FROM opng_e n JOIN operdoc k USING (rodzaj) WHERE n.GUID = p_guid;
  -- Where new pieces are booked nobody can type a price; it comes when the document is opened.
  SELECT v_correction OR v_type = 2 OR v_kind = 9
    OR EXISTS (SELECT 1 FROM _ng_e_rec WHERE GUID = p_guid AND handle_FROM = 'INSTANCJE')
    OR v_group <= 2
      AND IF(v_partner = 2, _Company_Number('OPNGINFOPATH\\Ceny_i_Rabaty', 'Akceptuj ceny zerowe dok.zakupu', 0),
                           v_partner = 1
                             AND _Company_Number('OPNGINFOPATH\\Ceny_i_Rabaty', 'Akceptuj ceny zerowe dok.sprzed', 0))
                             INTO v_free;
  CALL _Buffer_Documents(p_guid);
  -- What is issued or moved within the company has its value from where it stood, and a return the price at which it
  -- went. What comes in from nowhere else has none but this one.
  SELECT NOT v_free AND (v_partner <> 0 AND v_kind <> 70 OR v_kind IN (13, 51)) AND EXISTS (
      SELECT 1 FROM t_buffer_documents d STRAIGHT_JOIN oppo_e p FORCE INDEX (idnoper) ON p.idnoper = d.GUID
      WHERE p_guid IN (p.idnoper, p.idnoperfin) AND p.idntowr <> '' AND p.ilosc <> 0
        AND (p.cenanet = 0 OR p.rabat < 100 AND p.CenaNetWalzRab = 0) -- a discount may leave less than the decimals tell
        AND p.opakowanie_zwrotne <= 0) INTO v_found;
  -- What is made costs what its recipe says, and many who receive it see no prices.
  IF v_found THEN
    SELECT CONCAT('\nNikt nie skalkulował jeszcze receptur tych wyrobów: ',
                  GROUP_CONCAT(DISTINCT p.towrsymb ORDER BY p.LP SEPARATOR ', '),
                  '.\nSkalkuluj je w kartotece „Receptury” poleceniem „Kalkulacja receptury” i utwórz ten dokument od nowa.')
      INTO v_text
      FROM oppo_e p JOIN rcpo i ON i.IdnTowr = p.idntowr AND i.przychod = 1
        JOIN rcng r ON r.GUID = i.idnNG AND r.nieaktywna = 0 AND r.data_kalkulacji IS NULL
      WHERE p.idnoper = p_guid AND p.idntowr <> '' AND p.cenanet = 0 AND p.ilosc <> 0 AND v_kind = 13;
    IF v_text IS NULL THEN
      SELECT CONCAT('\nBez ceny: ', GROUP_CONCAT(DISTINCT towrsymb ORDER BY LP SEPARATOR ', '), '.',
                    IF(v_kind = 13, '\nCenę wyrobu daje skalkulowana receptura albo cena zakupu na karcie towaru.', ''))
        INTO v_text
        FROM oppo_e
        WHERE idnoper = p_guid AND idntowr <> '' AND ilosc <> 0 AND opakowanie_zwrotne <= 0
          AND (cenanet = 0 OR rabat < 100 AND CenaNetWalzRab = 0);
    END IF;
  END IF;
  CALL _Check_Says(v_found, 'Stop', CONCAT('Niektóre pozycje zawierają ceny zerowe!', IFNULL(v_text, '')));
  -- The list of the books stands there already when somebody types the same goods again from his paper.
  IF v_type = 2 THEN
    SELECT GROUP_CONCAT('\n', symbol, ': ', counted, ' = ', _Quantity_Text(total) ORDER BY symbol SEPARATOR '')
      INTO v_text
      FROM (SELECT MIN(e.towrsymb) AS symbol, GROUP_CONCAT(_Quantity_Text(e.iloscjest)
                                                           ORDER BY e.LP SEPARATOR ' + ') AS counted,
                                                             SUM(e.iloscjest) AS total
            FROM oppo_e e LEFT JOIN oppo o ON o.GUID = e.GUID
            WHERE e.idnoper = p_guid AND e.idntowr <> '' AND e.usluga <= 0
            GROUP BY e.idntowr HAVING COUNT(*) > 1 AND SUM(o.GUID IS NULL) > 0) twice;
    CALL _Check_Says(v_text IS NOT NULL, 'Doubt',
                     CONCAT('Te towary stoją na spisie więcej niż raz, a ich ilości się dodają:', v_text,
                            '\nCzy tak ma być?'));
  END IF;
  -- Who buys or pays gets the invoice for what was delivered. Passers-by are named on it.
  SELECT CONCAT('Dokument magazynowy ', MIN(d.nrdokmag), ' wystawiono dla innego kontrahenta: ', MIN(d.kontrnazwa),
                '.\nFaktura do niego musi być na niego albo na jego płatnika.') INTO v_text
    FROM opng_e n JOIN oppo p FORCE INDEX (idnoperfin) ON p.idnoperfin = n.GUID AND p.idnoper <> n.GUID
      JOIN opng d ON d.GUID = p.idnoper
      JOIN kontrah k ON k.GUID = d.KontrGUID AND k.NIP <> ''
    WHERE n.GUID = p_guid AND n.FVRUdoWZ <> 0 AND n.KontrGUID NOT IN (d.KontrGUID, d.platnikGUID);
  CALL _Check_Says(v_text IS NOT NULL, 'Stop', v_text);
  -- What it cost to bring the goods reaches their value from the document that has brought them.
  SELECT n.FVRUdoWZ <> 0 AND _Spreads_Costs(v_kind) AND (n.wartclo NOT IN (0, IFNULL(s.wartclo, 0))
         OR n.koszt_nabycia NOT IN (0, IFNULL(s.koszt_nabycia, 0))
           AND _Company_Number('', 'rozrzucanie_kosztu_nabycia', 1))
    INTO v_costs FROM opng_e n LEFT JOIN opng s ON s.GUID = n.GUID WHERE n.GUID = p_guid;
  CALL _Check_Says(v_costs, 'Stop',
                   'Koszt nabycia i cło wpisz na dokumencie PZ, a nie na fakturze do niego: stamtąd trafią do wartości towaru.\nOdłącz PZ od faktury (F8), wpisz na nim koszt i dołącz go na nowo.');
  -- Nothing is left to pay when all of it was paid in advance.
  SELECT NOT v_found AND v_group = 0 AND n.FVRUdoWZ = 0 AND (n.ilepoz = 0 OR n.brutto = 0 AND n.KorektaGUID = ''
           AND NOT EXISTS (SELECT 1 FROM oppo_e WHERE idnoper = p_guid AND usluga = 8 AND wartnet < 0))
         AND NOT EXISTS (SELECT 1 FROM opng WHERE GUID = p_guid), n.ilepoz
    INTO v_found, v_counted FROM opng_e n WHERE n.GUID = p_guid;
  CALL _Check_Says(v_found, 'Stop',
                   IF(v_counted = 0, 'Nie można zapisywać dokumentu sprzedaży nie posiadającego pozycji!',
                      'Nie można zapisywać dokumentu sprzedaży, którego pozycje są razem warte 0,00.'));
  CALL _Check_Notes(p_guid, v_group IN (1, 4));
  CALL _Check_Closed_Stock(p_guid);
  CALL _Check_Counted(p_guid);
  IF v_group = 0 THEN
    CALL _Check_Advances(p_guid);
  END IF;
  SELECT n.FVRUdoWZ <> 0 AND n.brutto < 0 AND k.LowersAs < 0
    AND NOT EXISTS (SELECT 1 FROM opng WHERE GUID = p_guid AND brutto < 0) INTO v_found
    FROM opng_e n JOIN operdoc k USING (rodzaj) WHERE n.GUID = p_guid;
  CALL _Check_Says(v_found, 'Stop',
                   'Zwroty na tej fakturze są warte więcej niż dostawy.\nDołącz do niej dostawy albo wystaw do samych zwrotów fakturę korygującą zbiorczą.');
  -- Only returns and documents of differences are written with a sign.
  SET v_text = NULL;
  SELECT CONCAT('Pozycja ', LP, CASE WHEN v_returns THEN ' ma ujemną cenę. Minus przy zwrocie program dodaje sam.'
                                     WHEN ilosc < 0
                                       THEN ' ma ujemną ilość. Zwrot towaru wymaga korekty albo dokumentu zwrotu.'
                                     ELSE ' ma ujemną wartość. Rabat kwotowy wpisuje się jako usługę.' END), LP
    INTO v_text, v_counted
    FROM oppo_e WHERE idnoper = p_guid AND usluga <= 0
      AND IF(v_returns, wartnet > 0, ilosc < 0 OR (v_dir = 0 OR v_partner = 1) AND wartnet < 0)
      AND v_dir < 4 AND v_type = 0 AND NOT v_correction ORDER BY LP LIMIT 1;
  CALL _Check_Says(v_text IS NOT NULL, CONCAT('Stop ', v_counted), v_text);
  -- Books may say so, a count never does.
  SELECT MIN(LP) INTO v_counted FROM oppo_e WHERE idnoper = p_guid AND v_kind = 39 AND ilosc <> 0 AND iloscjest < 0;
  CALL _Check_Says(v_counted IS NOT NULL, CONCAT('Stop ', v_counted),
                   CONCAT('Pozycja ', v_counted, ': stan po spisie nie może być ujemny.'));
  IF _Spreads_Costs(v_kind) THEN
    SELECT ABS(MAX(n.wartclo)),
           ABS(SUM(_Round_To(p.stawkacla * (_Round_To(p.wartnetWal * n.kurs, 2) + p.koszt_nabycia) / 100, 2)))
             INTO v_declared, v_duty
      FROM opng_e n JOIN oppo_e p ON p.idnoper = n.GUID WHERE n.GUID = p_guid;
  END IF;
  CALL _Check_Says(IFNULL(LEAST(v_declared, v_duty) <> 0
                          AND ROUND(LEAST(v_declared, v_duty) / GREATEST(v_declared, v_duty), 4) < 0.9, FALSE), '',
                   'Odchylenie wartości cła w pozycjach od wartości cła deklarowanego jest zbyt duże!');
  -- An invoice or a correction stands on positions as they were.
  SELECT EXISTS (
      SELECT 1 FROM oppo o LEFT JOIN oppo_e e ON e.GUID = o.GUID
      WHERE o.idnoper = p_guid AND o.idnWZ NOT IN ('', 'PROBY_REKLAMA', 'niefakturowana')
        AND NOT (o.idntowr, o.ilosc, o.cenanet, o.rabat, o.IdnVat) <=>
          (e.idntowr, e.ilosc, e.cenanet, e.rabat, e.IdnVat)) INTO v_found;
  CALL _Check_Says(v_found, 'Stop',
    'Pozycji dok. mag. zafakturowanej nie można edytować');
  CALL _Check_Not_Corrected(p_guid);
  CALL _Check_Draft(p_guid);
  SELECT MIN(p.towrsymb) INTO v_piece
    FROM (SELECT guid_oppo, COUNT(*) AS pieces FROM oppo_instancje_e WHERE idnoper = p_guid GROUP BY guid_oppo) i
      JOIN oppo_e p ON p.GUID = i.guid_oppo
    WHERE i.pieces > ABS(p.ilosc) AND v_type <> 2 AND NOT v_correction;
  CALL _Check_Says(v_piece IS NOT NULL, 'Stop',
                   CONCAT('Pozycja "', v_piece, '" ma więcej egzemplarzy, niż wynosi jej ilość.'));
  SELECT MIN(t.kod_kreskowy) INTO v_piece
    FROM oppo_instancje_e i JOIN oppo_e p ON p.GUID = i.guid_oppo JOIN towrng_instancje t ON t.GUID = i.guid_instancji
      JOIN opng_e n ON n.GUID = i.idnoper LEFT JOIN oppo_instancje o ON o.GUID = i.GUID
      LEFT JOIN oppo s ON s.GUID = o.guid_oppo AND s.Tymczasowa = 0
    WHERE i.idnoper = p_guid AND s.GUID IS NULL AND v_dir IN (1, 2) AND NOT v_correction
      AND (t.`status` NOT IN (0, 4) OR t.magazyn <> IF(p.zmagazynu = 0, n.zmagazynu, p.zmagazynu));
  CALL _Check_Says(v_piece IS NOT NULL, 'Stop', CONCAT('Egzemplarza "', v_piece, '" nie ma już w tym magazynie.'));
  CALL _Check_Correction(p_guid);
END //

CREATE OR REPLACE PROCEDURE _Checks_Begin()
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_checks (nr int AUTO_INCREMENT PRIMARY KEY, msg text, MsgDlg varchar(16),
                                                     Effect varchar(16), Field varchar(30)) //

-- Inside a save. p_agreed: the MD5 of each text that the clerk has agreed to. What has changed since he has not read.
CREATE OR REPLACE PROCEDURE _Checks_Refuse(p_agreed varchar(255))
BEGIN
  DECLARE v_refusal text DEFAULT (SELECT SUBSTRING_INDEX(msg, '\nCzy ', 1) FROM t_buffer_checks
                                  WHERE Effect = 'Stop' OR Effect = 'ZmZrealizowane'
                                    AND NOT FIND_IN_SET(MD5(msg), p_agreed) ORDER BY nr LIMIT 1);
  IF v_refusal IS NOT NULL THEN
    CALL _Raise(v_refusal);
  END IF;
END //

-- Leaves t_buffer_checks.
CREATE OR REPLACE PROCEDURE _Buffer_Check(p_guid varchar(38))
BEGIN
  CALL _Checks_Begin();
  CALL _Check_Header(p_guid);
  CALL _Check_Positions(p_guid);
END //

-- Whether the positions have changed since the VAT table was typed from a supplier's paper. It is asked only once.
CREATE OR REPLACE PROCEDURE _Buffer_Doubts_Vat(p_guid varchar(38), OUT p_doubts boolean)
BEGIN
  CALL _Buffer_Vat(p_guid);
  SELECT n.blokada_przeliczenia_tab_vat <> 0 AND r.IsPozycjeVisible = 1 AND n.vat_pozycji <> _Buffer_Vat_Mark(TRUE)
         AND NOT (k.Abroad AND k.grupa = 1 AND k.SubType = 0
                  AND _Company_Number('', 'PrzeliczajTabelkeVatDlaZkImZTUE', 1)) INTO p_doubts
    FROM opng_e n JOIN v_ng_e_rec r ON r.GUID = n.GUID JOIN operdoc k ON k.rodzaj = n.rodzaj WHERE n.GUID = p_guid;
  IF p_doubts THEN
    UPDATE opng_e SET vat_pozycji = _Buffer_Vat_Mark(TRUE) WHERE GUID = p_guid;
  END IF;
END //

CREATE OR REPLACE PROCEDURE _Buffer_Give_Up_Vat(p_guid varchar(38))
BEGIN
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  UPDATE opng_e SET blokada_przeliczenia_tab_vat = 0, vat_pozycji = '' WHERE GUID = p_guid;
  CALL _Buffer_Vat(p_guid);
  CALL _Buffer_Sum(p_guid);
END //

-- Asked before a save: which positions are to go or to come, with the action that does it, and then all the rest. What
-- the stock allows is looked at only for a clerk, who can decide: 'Stan' asks for that alone, 'Calosc' for both.
-- Without him the save itself refuses.
CREATE OR REPLACE PROCEDURE _Buffer_Ask(p_guid varchar(38), p_what varchar(255))
BEGIN
  DECLARE v_doubts_vat boolean;
  IF p_what = 'PozycjeZerowe' THEN
    CALL _Buffer_Deposits(p_guid);
    CALL _Buffer_Doubts_Vat(p_guid, v_doubts_vat);
    CALL _Buffer_Counted_Since(p_guid);
    CALL _Buffer_Undeducted(p_guid);
    SELECT 'Dokument ma pozycje o ilości zerowej.\nCzy je usunąć?' AS msg, 'Ask' AS MsgDlg,
           'DeletePozycjeZerowe' AS Effect
      FROM opng_e WHERE GUID = p_guid AND rodzaj <> 39 AND KorektaGUID = ''
        AND EXISTS (SELECT 1 FROM oppo_e WHERE idnoper = p_guid AND ilosc = 0 AND Iloscdo = 0 AND wydano = 0)
    UNION ALL
    SELECT 'Czy automatycznie przypisać kaucje do towarów w zestawie sprzedaży?', 'Ask', 'PrzypiszKaucje'
      FROM DUAL WHERE EXISTS (SELECT 1 FROM t_deposits WHERE due <> charged)
    UNION ALL
    SELECT _Undeducted_Text('Czy ją odliczyć?'), 'Ask', 'OdliczZaliczki' FROM DUAL
      WHERE EXISTS (SELECT 1 FROM t_undeducted)
    UNION ALL
    SELECT 'Suma wartości wynikająca z pozycji dokumentu\nróżni się od wartości w tabelce VAT.\nCzy przeliczyć wartości na podstawie pozycji? \n(Wartości w tabelce VAT ulegną zmianie)', 'Ask', 'PrzeliczTabelkeVat'
      FROM DUAL WHERE v_doubts_vat
    UNION ALL
    SELECT _Counted_Since_Text('Czy policzono go już po tym?\n(Nie: stan po spisie będzie o tyle inny, niż policzono.)'),
           'Ask', 'StanPoRuchach' FROM DUAL WHERE EXISTS (SELECT 1 FROM t_counted_since)
    UNION ALL
    SELECT 'Czy chesz usunąć pozycje niekorygowane (dotyczy pól wpływających na wartość brutto, netto)?', 'Ask',
           'DeletePozycjeNiekorygowane'
      FROM DUAL WHERE _Company_Number('OPNGINFOPATH', 'Mozliwosc_usuwania_pozycji_niekorygowanych', 0)
        AND EXISTS (SELECT 1 FROM oppo_corr_e WHERE IdnOper_corr = p_guid AND deleted = 0
                    AND (d_ilosc, d_wartnet, d_wartbrt) = (0, 0, 0));
  ELSE
    CALL _Checks_Begin();
    IF (SELECT handle_oper = 'LENT' FROM _ng_e_rec WHERE GUID = p_guid) THEN
      CALL _Buffer_Take_Lent(p_guid); -- its sums are worked out
      CALL _Buffer_Counted_Since(p_guid);
      CALL _Check_Says(EXISTS (SELECT 1 FROM t_counted_since), 'Doubt',
                       _Counted_Since_Text('Stan po spisie będzie o tyle inny, niż policzono.\nCzy mimo to zapisać spis?'));
      CALL _Buffer_Undeducted(p_guid);
      CALL _Check_Says(EXISTS (SELECT 1 FROM t_undeducted), 'Doubt',
                       _Undeducted_Text('Odlicza ją pozycja "Zaliczka" z ilością -1.\nCzy zapisać dokument bez niej?'));
    ELSEIF p_what <> 'Stan' THEN
      CALL _Buffer_Compute(p_guid);
    END IF;
    IF p_what <> 'Stan' THEN
      CALL _Check_Header(p_guid);
      CALL _Check_Positions(p_guid);
      CALL _Check_Taken_Back(p_guid);
    END IF;
    IF p_what <> '' THEN
      CALL _Buffer_Look_At_Stock(p_guid);
      CALL _Check_Stock(p_guid);
    END IF;
    SELECT msg, MsgDlg, Effect, Field FROM t_buffer_checks ORDER BY nr;
  END IF;
END //

DELIMITER ;
