-- What stands against saving the buffer. The editor shows it before, and the save itself refuses by the same list.

DELIMITER //

-- A date setting of the company, as it holds this year.
CREATE OR REPLACE FUNCTION _Company_Date(p_path varchar(255), p_key varchar(255)) RETURNS date READS SQL DATA
  RETURN (SELECT ValueD FROM IReg WHERE idpath = CONCAT_WS('\\', 'Ovra\\SYSTEM\\VEROLAN', NULLIF(p_path, '')) AND idkey = p_key
            AND Rok IN (0, YEAR(CURRENT_DATE)) ORDER BY Rok DESC LIMIT 1) //

-- Conditions that read other rows are worked out by a SELECT beforehand: in a CALL they would lock what they read.
CREATE OR REPLACE PROCEDURE _Check_Says(p_condition boolean, p_effect varchar(16), p_text text)
  IF p_condition THEN
    INSERT INTO t_buffer_checks (msg, MsgDlg, Effect) VALUES (p_text, IF(p_effect = 'Stop', 'Error', 'Warning'), p_effect);
  END IF //

-- Until which day documents of the group are closed.
CREATE OR REPLACE FUNCTION _Closed_Until(p_group int) RETURNS date READS SQL DATA
  RETURN _Company_Date('OPNGINFOPATH', CASE WHEN p_group = 0 THEN 'DataZabrOperSprzedaz' WHEN p_group IN (1, 4) THEN 'DataZabrOperZakupy'
                                            ELSE 'DataZabrOper' END) //

CREATE OR REPLACE PROCEDURE _Check_Header(p_guid varchar(38))
BEGIN
  DECLARE v_until date;
  DECLARE v_closed boolean;
  FOR n IN (SELECT e.*, k.grupa, k.StockDir, k.SubType, k.rodzaj_op_numeracji, o.GUID IS NULL AS is_new, IFNULL(o.nrdokfin, '') AS old_fin,
                   IFNULL(o.nrdokmag, '') AS old_mag
            FROM opng_e e JOIN operdoc k ON k.rodzaj = e.rodzaj LEFT JOIN opng o ON o.GUID = e.GUID WHERE e.GUID = p_guid) DO
    SET v_until = _Closed_Until(n.grupa),
        v_closed = IFNULL(IF(n.grupa = 0, LEAST(IFNULL(n.datawystaw, n.datasprzed), IFNULL(n.datasprzed, n.datawystaw)), n.datawplywu) <= v_until, FALSE);
    CALL _Check_Says(v_closed AND NOT _Holds_Right('opng|EditPoCzasie'), 'Stop', CONCAT('Nie można edytować dokumentów ',
      CASE WHEN n.grupa = 0 THEN 'sprzedażowych o dacie wystawienia lub sprzedaży' WHEN n.grupa IN (1, 4) THEN 'zakupowych o dacie wpływu'
           ELSE 'o dacie wpływu' END, ' mniejszej lub równej : ', IFNULL(v_until, ''), ' '));
    CALL _Check_Says(n.datawystaw IS NULL OR n.datawplywu IS NULL, 'Stop', 'Dokument musi mieć datę wystawienia i datę wpływu.');
    CALL _Check_Says(n.grupa <= 2 AND IF(n.StockDir = 1, n.zmagazynu = 0 OR n.domagazynu = 0, n.zmagazynu = 0 AND n.domagazynu = 0), 'Stop',
                     'Magazyny nie zostały zdeklarowane!');
    CALL _Check_Says(n.StockDir = 1 AND n.zmagazynu = n.domagazynu, 'Stop', 'Przy wystawianiu dokumentu przesunięcia międzymagazynowego "MM",\nmagazyn źródłowy musi być różny od docelowego.');
    CALL _Check_Says((n.rozrachunek >= 1 OR n.rodzaj IN (10, 12)) AND (n.KontrGUID = '' OR n.platnikGUID = ''), 'Stop', 'Kontrahent lub płatnik nie został wybrany');
    CALL _Check_Says(n.wzordekr = '' AND _Company_Number('E_Sprzedaz', 'Kontroluj_wypelnienie_pola_wzordekr', 0), 'Stop', 'Brak wzoru dekretacji');
    CALL _Check_Says(n.rodzaj IN (11, 13, 14, 15) AND n.zlecenieGUID = '' AND _Company_Number('E_Sprzedaz', 'wybor_nr_zlecenia_w_operacji', 0), 'Stop',
                     'Należy wypełnić pole "Zlecenie" !');
    CALL _Check_Says(n.rodzaj IN (5, 7, 23, 25, 62, 81, 86) AND n.nrdokfin = '' AND _Company_Number('E_Sprzedaz', 'Kontroluj_wypelnienie_pola_nrdokfin', 0),
                     IF(_Company_Number('E_Sprzedaz', 'UmozliwiajZapisBezWypelPolaNrDokFin', 0), '', 'Stop'), 'Brak numeru dokumentu finansowego');
    CALL _Check_Says(n.nrdokfin NOT IN ('', n.old_fin) AND n.grupa NOT IN (1, 2, 4) AND _Number_Is_Taken(p_guid, 'nrdokfin', n.nrdokfin, n.rodzaj), 'Stop',
                     CONCAT('Dokument finansowy o numerze "', n.nrdokfin, '" już istnieje'));
    CALL _Check_Says(n.nrdokmag NOT IN ('', n.old_mag) AND _Number_Is_Taken(p_guid, 'nrdokmag', n.nrdokmag, _Warehouse_Series(n.rodzaj)), 'Stop',
                     CONCAT('Dokument magazynowy o numerze "', n.nrdokmag, '" już istnieje'));
    CALL _Check_Says(n.split_payment = 0 AND n.brutto >= 15000 AND n.vat <> 0 AND (n.grupa IN (0, 1, 4)) AND n.rodzaj NOT IN (62, 81), '',
                     'Uwaga wystawiasz dokument o wartości równej/wyższej niż 15 000 zł bez ustawionego znacznika split payment.');
    CALL _Check_Says(n.is_new AND n.grupa = 0 AND (n.ilepoz = 0 OR n.brutto = 0 AND n.KorektaGUID = ''), 'Stop',
                     'Nie można zapisywać dokumentu sprzedaży nie posiadającego pozycji!');
  END FOR;
END //

CREATE OR REPLACE PROCEDURE _Check_Positions(p_guid varchar(38))
BEGIN
  DECLARE v_kind, v_group, v_dir, v_type int;
  DECLARE v_correction, v_free, v_found boolean;
  SELECT n.rodzaj, k.grupa, k.StockDir, k.SubType, k.SubType = 1 OR n.KorektaGUID <> '' INTO v_kind, v_group, v_dir, v_type, v_correction
    FROM opng_e n JOIN operdoc k USING (rodzaj) WHERE n.GUID = p_guid;
  SET v_free = v_correction OR v_type = 2 OR v_kind = 9
    OR IF(v_group = 1 OR v_kind IN (12, 17), _Company_Number('OPNGINFOPATH\\Ceny_i_Rabaty', 'Akceptuj ceny zerowe dok.zakupu', 0),
          (v_group = 0 OR v_kind = 10) AND _Company_Number('OPNGINFOPATH\\Ceny_i_Rabaty', 'Akceptuj ceny zerowe dok.sprzed', 0));
  SELECT NOT v_free AND (v_group IN (0, 1) OR v_kind IN (10, 12, 16, 17)) AND EXISTS (
      SELECT 1 FROM oppo_e WHERE idnoper = p_guid AND idntowr <> '' AND cenanet = 0 AND ilosc <> 0 AND opakowanie_zwrotne <= 0) INTO v_found;
  CALL _Check_Says(v_found, 'Stop',
    'Niektóre pozycje zawierają ceny zerowe!');
  SELECT v_dir < 4 AND v_type = 0 AND NOT v_correction AND v_kind NOT IN (16, 17, 70, 105) AND EXISTS (
      SELECT 1 FROM oppo_e WHERE idnoper = p_guid AND usluga <= 0 AND (ilosc < 0 OR v_dir = 0 AND wartnet < 0)) INTO v_found;
  CALL _Check_Says(v_found, 'Stop',
    'Pozycja ma ujemną ilość lub wartość. Zwrot towaru wymaga korekty albo dokumentu zwrotu.');
  -- An invoice or a correction stands on positions as they were.
  SELECT EXISTS (
      SELECT 1 FROM oppo o LEFT JOIN oppo_e e ON e.GUID = o.GUID
      WHERE o.idnoper = p_guid AND o.idnWZ NOT IN ('', 'PROBY_REKLAMA')
        AND NOT (o.idntowr, o.ilosc, o.cenanet, o.rabat, o.IdnVat) <=> (e.idntowr, e.ilosc, e.cenanet, e.rabat, e.IdnVat)) INTO v_found;
  CALL _Check_Says(v_found, 'Stop',
    'Pozycji dok. mag. zafakturowanej nie można edytować');
  SELECT EXISTS (
      SELECT 1 FROM oppo o JOIN oppo k ON k.guidkorpo = o.GUID LEFT JOIN oppo_e e ON e.GUID = o.GUID
      WHERE o.idnoper = p_guid AND NOT (o.idntowr, o.ilosc, o.cenanet, o.rabat, o.IdnVat) <=> (e.idntowr, e.ilosc, e.cenanet, e.rabat, e.IdnVat)) INTO v_found;
  CALL _Check_Says(v_found,
    'Stop', 'Pozycje tego dokumentu są skorygowane i nie można ich już zmieniać.');
  CALL _Check_Correction(p_guid);
END //

-- Leaves t_buffer_checks.
CREATE OR REPLACE PROCEDURE _Buffer_Check(p_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_checks (nr int AUTO_INCREMENT PRIMARY KEY, msg text, MsgDlg varchar(16), Effect varchar(16));
  CALL _Check_Header(p_guid);
  CALL _Check_Positions(p_guid);
END //

-- Asked before a save: of empty positions, and then of all the rest.
CREATE OR REPLACE PROCEDURE _Buffer_Ask(p_guid varchar(38), p_what varchar(255))
  IF p_what = 'PozycjeZerowe' THEN
    SELECT 'Dokument ma pozycje o ilości zerowej.\nCzy je usunąć?' AS msg, 'Ask' AS MsgDlg, '' AS Effect
      FROM opng_e WHERE GUID = p_guid AND rodzaj <> 39 AND KorektaGUID = ''
        AND EXISTS (SELECT 1 FROM oppo_e WHERE idnoper = p_guid AND ilosc = 0 AND Iloscdo = 0 AND wydano = 0);
  ELSE
    CALL _Buffer_Compute(p_guid);
    CALL _Buffer_Check(p_guid);
    SELECT msg, MsgDlg, Effect FROM t_buffer_checks ORDER BY nr;
  END IF //

DELIMITER ;
