-- The statements of working time, over the reports of the brigades. Their rows come in the order in which they are
-- printed, with the heading of their group in "Grupa"; production/brigades/C_WorkTimeStatements.cpp says which columns
-- are shown and added up.
--
-- Costs are those that the month sums up (v_pr_reported).
--
-- The statements of the night and of overtime tell who worked so, with all the hours that he worked.
--
-- The condition is SQL over the reports (A), their positions (AP) and the workers (P).

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_pl_CP(p_code varchar(10), p_condition longtext)
BEGIN
  DECLARE v_rows, v_groups, v_whom text DEFAULT '';
  DECLARE v_condition longtext DEFAULT _Check_Condition(p_condition);
  CASE p_code
  WHEN 'RD' THEN
    SET v_rows = "CONCAT(r.dzien, ' ', r.wydzial, ' ', r.brygada) AS Grupa, r.konto, r.rodzaj, r.nr_ewid, r.osoba",
        v_groups = "r.data, r.wydzial, r.brygada, r.konto, r.rodzaj, r.osoba, r.po";
  WHEN 'ZB' THEN SET v_rows = "CONCAT(r.wydzial, ' ', r.brygada) AS Grupa, r.nr_ewid, r.osoba",
                     v_groups = "r.wydzial, r.brygada, r.osoba, r.pracownik";
  WHEN 'ZB2' THEN
    SET v_rows = "CONCAT(r.wydzial, ' ', r.brygada) AS Grupa, r.nr_ewid, r.osoba",
        v_groups = "r.wydzial, r.brygada, r.osoba, r.pracownik",
        v_whom = "SUM(r.nocne) <> 0";
  WHEN 'ZB3' THEN
    SET v_rows = "CONCAT(r.wydzial, ' ', r.brygada) AS Grupa, r.nr_ewid, r.osoba",
        v_groups = "r.wydzial, r.brygada, r.osoba, r.pracownik",
        v_whom = "SUM(r.g150 + r.g200) <> 0";
  WHEN 'ZBO' THEN SET v_rows = "CONCAT_WS(' ', r.nr_ewid, r.osoba) AS Grupa, r.nr_ewid, r.osoba, r.wydzial, r.dzien",
                      v_groups = "r.osoba, r.pracownik, r.data, r.wydzial", v_whom = "SUM(r.g150 + r.g200) <> 0";
  WHEN 'ZM' THEN SET v_rows = "r.dzien AS Grupa, r.konto, r.opis, r.wydzial", v_groups = "r.data, r.konto, r.wydzial";
  WHEN 'ZM2' THEN SET v_rows = "CONCAT(r.wydzial, ' ', r.brygada) AS Grupa, r.dzien, r.konto, r.opis",
                      v_groups = "r.wydzial, r.brygada, r.data, r.konto";
  WHEN 'KZ' THEN SET v_rows = "r.wydzial AS Grupa, r.konto, r.opis, r.rodzaj",
                     v_groups = "r.wydzial, r.konto, r.rodzaj";
  WHEN 'KZA' THEN SET v_rows = "r.konto, r.opis", v_groups = "r.konto";
  ELSE
    CALL _Raise_Unknown_Action('fr_pl_CP', p_code);
  END CASE;
  EXECUTE IMMEDIATE CONCAT("
    SELECT ", v_rows, ", SUM(r.godz) / 60 AS godz, SUM(r.nocne) / 60 AS nocne, SUM(r.g150) / 60 AS godz150, SUM(r.g200) / 60 AS godz200,
           SUM(r.godz + r.nocne + r.g150 + r.g200) / 60 AS razem, SUM(r.platne * r.stawka) / 60 AS koszt
    FROM (SELECT A.data_wykonania AS data, DATE_FORMAT(A.data_wykonania, '%d.%m.%Y') AS dzien, A.konto_zlecenia AS konto,
                 IFNULL(Z.opis, '') AS opis, _Work_Kind(A.rodzaj) AS rodzaj, IFNULL(DS.Symbol, '') AS wydzial, IFNULL(WG.Symbol, '') AS brygada,
                 AP.GUID AS po, AP.GUID_pracownika AS pracownik, IFNULL(P.NrEwidencyjny, '') AS nr_ewid, CONCAT_WS(' ', O.Nazwisko, O.Imiona) AS osoba,
                 AP.godz, AP.GodzNocne AS nocne, AP.godz150 AS g150, AP.godz200 AS g200,
                 pay.Platne AS platne, pay.Stawka AS stawka
          FROM akord_drp_ng A JOIN akord_drp_po AP ON AP.GUID_ng = A.GUID JOIN v_pr_reported pay ON pay.GUID = AP.GUID
            LEFT JOIN osoby O ON O.GUID = AP.GUID_pracownika LEFT JOIN Pracownicy P ON P.GUID = AP.GUID_pracownika
            LEFT JOIN erp_workgroups WG ON WG.GUID = A.GUID_workgroup LEFT JOIN erp_division_schema DS ON DS.GUID = pay.divGUID
            LEFT JOIN zlec Z ON Z.GUID = A.podzlecGUID
          WHERE ", v_condition, ") r GROUP BY ", v_groups, IF(v_whom = '', '', CONCAT(" HAVING ", v_whom)), " ORDER BY ", v_groups);
END //

CREATE OR REPLACE FUNCTION _Work_Kind(p_kind int) RETURNS varchar(30) DETERMINISTIC
  RETURN ELT(1 + p_kind, 'Akord', 'PP', 'PZ', 'PZS', 'Dniówka', 'Zewnętrzni - akord', 'Zewnętrzni - dniówka') //

DELIMITER ;
