-- What each plan position makes for whom, and what of it they have been given. One that is no longer on a production
-- order makes all of it again.
CREATE OR REPLACE VIEW v_planprodpo_zam AS
  SELECT Z.planpoGUID, Z.zmpoGUID, Z.lp, P.idnNG, P.GuidZleceniaPo, Z.ilosc,
         IF(P.GuidZleceniaPo = '', 0, Z.wydano) AS wydano
  FROM planprodpo_zam Z JOIN planprodpo P ON P.GUID = Z.planpoGUID;

-- What is planned for each customer's order position and still to come to him.
CREATE OR REPLACE VIEW v_plan_zamowienia AS
  SELECT zmpoGUID, SUM(GREATEST(ilosc - wydano, 0)) AS zaplanowano FROM v_planprodpo_zam GROUP BY zmpoGUID;

-- What production orders make. The material for it stands beside it, and so do operations (v_pr_operations).
CREATE OR REPLACE VIEW v_plan_products AS
  SELECT *
  FROM zmpo
  WHERE rodzaj = 73 AND MagTyp = 0;

-- What customers wait for, and how much of it nobody has planned yet.
CREATE OR REPLACE VIEW v_zam_oczekiwane AS
  SELECT p.GUID, p.ilosc - p.zrealizowano AS oczekiwane, IFNULL(V.zaplanowano, 0) AS zaplanowano,
         GREATEST(p.ilosc - p.zrealizowano - IFNULL(V.zaplanowano, 0), 0) AS otwarte
  FROM zmpo p JOIN zmng n ON n.GUID = p.idnNG AND n.wersja = p.wersja JOIN operdoc d ON d.rodzaj = p.rodzaj
    LEFT JOIN v_plan_zamowienia V ON V.zmpoGUID = p.GUID
  WHERE d.Side = 2 AND d.Partner = 1 AND p.TobGUID = '' AND p.idntowr <> '' AND p.usluga <= 0 AND p.Tymczasowa = 0
    AND p.permanentne = 0
    AND n.deleted = 0 AND n.`status` <> 4 AND p.ilosc > p.zrealizowano;

CREATE OR REPLACE VIEW v_zam_do_planu AS SELECT GUID, otwarte FROM v_zam_oczekiwane WHERE otwarte > 0;

-- What a plan gives each warehouse. The name tells by which recipe it is made.
CREATE OR REPLACE VIEW v_print_loading AS
  SELECT N.GUID AS idnNG, P.wyroznik_zlecenia, N.terminrealizacji, P.domagazynu, M.Opis AS Magazyn, P.towrsymb,
         P.towrnazwa, SUM(P.ilosc) AS ilosc,
         SUM(P.Drugi_Rzut) AS Drugi_Rzut, J.Nazwa AS JednostkaStr, IFNULL(MAX(T.katcol0), 0) AS kat5
  FROM planprodng N JOIN planprodpo P ON P.idnNG = N.GUID LEFT JOIN Magazyny M ON M.IdnMagazynu = P.domagazynu
    LEFT JOIN Jednostki J ON J.idn = P.jednostka LEFT JOIN TowrNg T ON T.GUID = P.idnTowr
  GROUP BY N.GUID, P.wyroznik_zlecenia, P.domagazynu, P.towrsymb, P.idnTowr, P.towrnazwa, P.jednostka;

-- What one unit of goods weighs; 0 when nobody has said. Work that is charged by weight adds none.
CREATE OR REPLACE VIEW v_towr_kg AS
  SELECT T.*,
         CASE WHEN T.waga > 0 THEN T.waga WHEN T.usluga IN (1, 6, 7) THEN 0
              WHEN J.EDI_index = 'KGM' THEN 1 WHEN J.EDI_index = 'TNE' THEN 1000
                WHEN J.EDI_index = 'GRM' THEN 0.001 ELSE 0 END AS kg
  FROM TowrNg T LEFT JOIN Jednostki J ON J.idn = T.jednostka;

-- Features that are a content of 100 g, of goods and of what is made of them.
CREATE OR REPLACE VIEW v_zawartosc_def AS
  SELECT C.idn, C.opis, C.priorytet, D.priorytet AS klasa_priorytet FROM erp_cechy_def D
    JOIN erp_cechy C ON C.IdnCechyDef = D.idn
  WHERE D.EditValue = 2 AND D.kontekst_tabel LIKE '%rcng;%';
