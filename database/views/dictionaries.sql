CREATE OR REPLACE VIEW v_kkn0 AS
  SELECT klucz, valuex, rok, valuex AS `value`, descr, nieaktywna
  FROM katcols
  WHERE typ = 0 AND colnr = 1;

CREATE OR REPLACE VIEW v_ktw0 AS
  SELECT klucz, valuex, rok, valuex AS `value`, descr, nieaktywna
  FROM katcols
  WHERE typ = 1 AND colnr = 1;

CREATE OR REPLACE VIEW v_kkn1 AS
  SELECT klucz, valuex, rok, valuex AS `value`, descr, nieaktywna
  FROM katcols
  WHERE typ = 0 AND colnr = 2;

CREATE OR REPLACE VIEW v_ktw1 AS
  SELECT klucz, valuex, rok, valuex AS `value`, descr, nieaktywna
  FROM katcols
  WHERE typ = 1 AND colnr = 2;

CREATE OR REPLACE VIEW v_kkn2 AS
  SELECT klucz, valuex, rok, valuex AS `value`, descr, nieaktywna
  FROM katcols
  WHERE typ = 0 AND colnr = 3;

CREATE OR REPLACE VIEW v_ktw2 AS
  SELECT klucz, valuex, rok, valuex AS `value`, descr, nieaktywna
  FROM katcols
  WHERE typ = 1 AND colnr = 3;

CREATE OR REPLACE VIEW v_kkn3 AS
  SELECT klucz, valuex, rok, valuex AS `value`, descr, nieaktywna
  FROM katcols
  WHERE typ = 0 AND colnr = 4;

CREATE OR REPLACE VIEW v_ktw3 AS
  SELECT klucz, valuex, rok, valuex AS `value`, descr, nieaktywna
  FROM katcols
  WHERE typ = 1 AND colnr = 4;

CREATE OR REPLACE VIEW v_kkn4 AS
  SELECT klucz, valuex, rok, valuex AS `value`, descr, nieaktywna
  FROM katcols
  WHERE typ = 0 AND colnr = 5;

CREATE OR REPLACE VIEW v_ktw4 AS
  SELECT klucz, valuex, rok, valuex AS `value`, descr, nieaktywna
  FROM katcols
  WHERE typ = 1 AND colnr = 5;

CREATE OR REPLACE VIEW v_kza4 AS
  SELECT klucz, valuex, rok, valuex AS `value`, descr, nieaktywna
  FROM katcols
  WHERE typ = 6 AND colnr = 5;

CREATE OR REPLACE VIEW v_erp_vat AS
  SELECT ID, name, shortname, `Value` AS `value`, IdOrder, IDFiskalny, visible, not_used, PrevYear
  FROM erp_vat
  WHERE country_code = 'PL';

CREATE OR REPLACE VIEW v_jpk_typ AS
  SELECT Slownik_GUID, `Value`, DisplayValue, lp, ParamExtra, poziom_upr
  FROM slowniki_pierwotne
  WHERE Slownik_GUID IN ('JPK_TYP_Z', 'JPK_TYP_S');

CREATE OR REPLACE VIEW v_statusy_email AS
  SELECT Slownik_GUID, `Value`, DisplayValue, lp, ParamExtra, poziom_upr
  FROM slowniki_pierwotne
  WHERE Slownik_GUID IN ('STATUSY_EMAIL_Z', 'STATUSY_EMAIL_S');

CREATE OR REPLACE VIEW v_statusy_email_z AS
  SELECT Slownik_GUID, `Value`, DisplayValue, lp, ParamExtra, poziom_upr
  FROM slowniki_pierwotne
  WHERE Slownik_GUID = 'STATUSY_EMAIL_Z';

CREATE OR REPLACE VIEW v_statusy_email_s AS
  SELECT Slownik_GUID, `Value`, DisplayValue, lp, ParamExtra, poziom_upr
  FROM slowniki_pierwotne
  WHERE Slownik_GUID = 'STATUSY_EMAIL_S';

CREATE OR REPLACE VIEW v_statusy_obiegu_zm AS
  SELECT Slownik_GUID, `Value`, DisplayValue, lp, ParamExtra, poziom_upr
  FROM slowniki_pierwotne
  WHERE Slownik_GUID = 'STATUSY_OBIEGU';

CREATE OR REPLACE VIEW v_ubezpieczyciele AS
  SELECT Slownik_GUID, `Value`, DisplayValue, lp, ParamExtra, poziom_upr
  FROM slowniki_pierwotne
  WHERE Slownik_GUID = 'UBEZPIECZYCIELE';

CREATE OR REPLACE VIEW v_area_nodes AS
  SELECT idn AS IDN, GUID, ParentGUID, Type, Symbol, Nazwa, Dzial, AddrGUID, isRes AS IsRes, KontrGUID
  FROM erp_area_nodes
  WHERE deleted = 0;

CREATE OR REPLACE VIEW v_area_nodes_nawy AS
  SELECT idn AS IDN, GUID, Type, Symbol, Nazwa, ParentGUID, Dzial, AddrGUID, isRes AS IsRes
  FROM erp_area_nodes
  WHERE deleted = 0 AND Type = 'N';

CREATE OR REPLACE VIEW v_rewiry AS
  SELECT GUID, ParentGUID, Symbol, Nazwa
  FROM erp_area_nodes
  WHERE deleted = 0 AND Type = 'REW';

-- Production departments with all that lies below them, of whatever kind and however deep: GUID_Wydzialu is the whole
-- department.
CREATE OR REPLACE VIEW v_pr_division AS
  WITH RECURSIVE tree AS (
    SELECT d.GUID, IF(d.Type = 'WPROD', d.GUID, '') AS department FROM erp_division_schema d
    WHERE NOT EXISTS (SELECT 1 FROM erp_division_schema p WHERE p.GUID = d.ParentGUID)
    UNION ALL
    SELECT c.GUID, IF(t.department = '' AND c.Type = 'WPROD', c.GUID, t.department)
    FROM tree t JOIN erp_division_schema c ON c.ParentGUID = t.GUID)
  SELECT d.GUID, d.ParentGUID, d.Type, d.Symbol, d.Nazwa, t.department AS GUID_Wydzialu
  FROM tree t JOIN erp_division_schema d ON d.GUID = t.GUID WHERE t.department <> '';

-- Work centres and other places with the whole department that they belong to, and its bay.
CREATE OR REPLACE VIEW v_pr_centre AS
  SELECT a.GUID, a.Symbol, a.Nazwa, a.deleted, a.Dzial AS NawaGUID, IFNULL(v.GUID_Wydzialu, a.Dzial) AS divGUID,
         IFNULL(d.Symbol, '') AS Wydzial, IFNULL(d.Nazwa, '') AS NazwaWydzialu
  FROM erp_area_nodes a
    LEFT JOIN v_pr_division v ON v.GUID = a.Dzial
    LEFT JOIN erp_division_schema d ON d.GUID = IFNULL(v.GUID_Wydzialu, a.Dzial);

CREATE OR REPLACE VIEW v_pcn_dict AS
  SELECT GUID, ParentGUID, kod, opis, CONCAT(kod, ' - ', opis) AS pelny_opis
  FROM pcn_dict;

CREATE OR REPLACE VIEW kursybiez AS
  SELECT idnwaluty, idn_tab_kurs, MAX(data) AS ostdata
  FROM kursy
  GROUP BY idnwaluty, idn_tab_kurs;

CREATE OR REPLACE VIEW kursy_calc AS
  SELECT w1.IDN AS idnwaluty1, w2.IDN AS idnwaluty2, t.idn_tab_kurs AS Idn_tab_kurs, w1.Symbol AS symbol1,
         CAST(IF(w1.IDN = 0, 1, k1.kurs) / IF(w2.IDN = 0, 1, k2.kurs) AS DECIMAL(18,6)) AS kurs
  FROM (SELECT idn_tab_kurs FROM kursy GROUP BY idn_tab_kurs) t
    JOIN waluty w1
    JOIN waluty w2
    LEFT JOIN kursybiez b1 ON b1.idnwaluty = w1.IDN AND b1.idn_tab_kurs = t.idn_tab_kurs
    LEFT JOIN kursy k1 ON k1.idnwaluty = b1.idnwaluty
      AND k1.idn_tab_kurs = b1.idn_tab_kurs
      AND k1.data = b1.ostdata
    LEFT JOIN kursybiez b2 ON b2.idnwaluty = w2.IDN AND b2.idn_tab_kurs = t.idn_tab_kurs
    LEFT JOIN kursy k2 ON k2.idnwaluty = b2.idnwaluty
      AND k2.idn_tab_kurs = b2.idn_tab_kurs
      AND k2.data = b2.ostdata
  WHERE (w1.IDN = 0 OR k1.kurs > 0) AND (w2.IDN = 0 OR k2.kurs > 0);

CREATE OR REPLACE VIEW t_baza_cech AS
  SELECT c.idn AS idn_cechy, c.opis AS nazwa_cechy, d.EditValue AS typ_edycji_danych, d.idn AS idn_klasy,
         d.nazwa AS nazwa_klasy
  FROM erp_cechy c
    JOIN erp_cechy_def d ON d.idn = c.IdnCechyDef;
