-- What the wizard of production printouts chooses from, and what of it is chosen. It stands in tables of the session,
-- which fr_kelt_ZM prints:
--
-- t_prn_zmng: orders, Checked for print, Chosen by their agents alone; t_prn_zmng_akwizytor: these agents
-- t_prn_zlec_katcols: categories of goods; t_prn_towr: the goods themselves
-- t_prn_plan: positions of a plan by order marker; t_prn_plan_mag: the warehouses that they go to

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_ZM_Tool(p_action varchar(100), p_plan_guid varchar(38), p_key varchar(50),
                                            p_checked int,
                                            p_date_from varchar(30), p_date_to varchar(30), p_marker varchar(20),
                                            p_group varchar(50),
                                            p9 varchar(5), p10 varchar(255))
BEGIN
  CASE p_action
  WHEN '60' THEN -- the tranches of these days
    SELECT N.transza_zamow AS `value`, 0 AS Checked,
           IFNULL(MAX(D.DisplayValue), IF(N.transza_zamow = 0, '(bez transzy)', N.transza_zamow)) AS DisplayValue
    FROM zmng N JOIN operdoc k ON k.rodzaj = N.rodzaj
      LEFT JOIN slowniki_pierwotne D ON D.Slownik_GUID = 'ZM_TRANSZE' AND D.`Value` = CONCAT(N.transza_zamow)
    WHERE N.deleted = 0 AND N.`status` <> 4 AND k.Side = 2 AND k.Partner = 1
      AND DATE(N.terminrealizacji) BETWEEN DATE(p_date_from) AND DATE(p_date_to)
    GROUP BY N.transza_zamow ORDER BY N.transza_zamow;
  WHEN '0' THEN -- strips are those of production orders, all else is about what customers have ordered
    CREATE OR REPLACE TEMPORARY TABLE t_prn_zmng (PRIMARY KEY (GUID)) AS
      SELECT GUID, 1 AS Checked, 1 AS Chosen, wersja, terminrealizacji, akwizytorGUID, nrzamw, kontrGUID, kontrsymbol,
             kontrnazwa FROM zmng JOIN operdoc k USING (rodzaj)
      WHERE deleted = 0 AND `status` <> 4 AND IF(p_marker = 'PASKI', rodzaj = 73, k.Side = 2 AND k.Partner = 1)
        AND DATE(terminrealizacji) BETWEEN DATE(p_date_from) AND DATE(p_date_to) AND p_group IN ('', transza_zamow);
  WHEN '10' THEN -- the agents of the orders
    CREATE OR REPLACE TEMPORARY TABLE t_prn_zmng_akwizytor AS
      SELECT O.akwizytorGUID AS GUID, 1 AS Checked, IFNULL(MAX(K.Symbol), '') AS Symbol,
             IFNULL(MAX(K.nazwa), '(bez akwizytora)') AS Nazwa, COUNT(*) AS Zamowien
      FROM t_prn_zmng O LEFT JOIN kontrah K ON K.GUID = O.akwizytorGUID GROUP BY O.akwizytorGUID;
    SELECT Checked AS checked, GUID, Symbol, Nazwa, Zamowien FROM t_prn_zmng_akwizytor ORDER BY Symbol;
  WHEN '11' THEN UPDATE t_prn_zmng_akwizytor SET Checked = p_checked WHERE GUID = p_key;
  WHEN '12' THEN SELECT GUID, Symbol, Nazwa FROM t_prn_zmng_akwizytor WHERE Checked ORDER BY Symbol;
  WHEN '30' THEN UPDATE t_prn_zmng O JOIN t_prn_zmng_akwizytor A ON A.GUID = O.akwizytorGUID
    SET O.Checked = A.Checked, O.Chosen = A.Checked;
  WHEN '33' THEN -- an agent's orders
    SELECT Checked, GUID, nrzamw AS NrZamw, kontrGUID AS KontrGUID, kontrsymbol AS KontrSymbol, kontrnazwa AS KontrNazwa
    FROM t_prn_zmng WHERE Checked AND akwizytorGUID = p_group ORDER BY nrzamw;
  WHEN '50' THEN -- the categories
    CREATE OR REPLACE TEMPORARY TABLE t_prn_zlec_katcols (PRIMARY KEY (klucz)) AS
      SELECT klucz, 1 AS Checked, IF(klucz = 0, '(bez kategorii)', MAX(valuex)) AS valuex
      FROM (SELECT 0 AS klucz, '' AS valuex UNION ALL SELECT klucz, valuex FROM katcols WHERE colnr = 1 AND typ = 1) k
      GROUP BY klucz;
    SELECT Checked, klucz, valuex FROM t_prn_zlec_katcols ORDER BY klucz;
  WHEN '51' THEN UPDATE t_prn_zlec_katcols SET Checked = p_checked WHERE klucz = p_key;
  WHEN '52' THEN -- again after each step back
    UPDATE t_prn_zmng O SET O.Checked = O.Chosen AND EXISTS (
      SELECT 1 FROM zmpo P JOIN t_prn_zlec_katcols C ON C.klucz = P.kat5 AND C.Checked
      WHERE P.idnNG = O.GUID AND P.wersja = O.wersja);
  WHEN '53' THEN -- the strips are printed
    UPDATE zmpo P JOIN t_prn_zmng O ON O.GUID = P.idnNG AND O.Checked
      JOIN t_prn_zlec_katcols C ON C.klucz = P.kat5 AND C.Checked
      SET P.`status` = 32 WHERE P.MagTyp = 0;
  WHEN 'ZM.GetTowaryZZamowienChk' THEN
    CREATE OR REPLACE TEMPORARY TABLE t_prn_towr (PRIMARY KEY (GUID)) AS
      SELECT L.idntowr AS GUID, 1 AS Checked, MAX(L.towrsymb) AS Symbol, MAX(L.towrnazwa) AS Nazwa
      FROM t_prn_zmng O JOIN v_print_order_goods L ON L.idnNG = O.GUID WHERE O.Checked AND L.idntowr <> ''
      GROUP BY L.idntowr;
    SELECT GUID, Symbol, Nazwa, Checked FROM t_prn_towr ORDER BY Symbol;
  WHEN 'UpdateTowrNg' THEN
    UPDATE t_prn_towr SET Checked = p_checked WHERE GUID = p_key;
    UPDATE t_prn_zmng O SET O.Checked = O.Chosen AND EXISTS (
      SELECT 1 FROM zmpo P JOIN t_prn_towr T ON T.GUID = P.idntowr AND T.Checked
      WHERE P.idnNG = O.GUID AND P.wersja = O.wersja);
  WHEN 'ZM.GetListZamowien' THEN
    SELECT DISTINCT O.GUID, O.nrzamw AS NrZamw FROM t_prn_zmng O
      JOIN zmpo P ON P.idnNG = O.GUID AND P.wersja = O.wersja AND P.kat5 = p_group
    WHERE O.Checked ORDER BY O.nrzamw;
  WHEN 'ZM.GetListZamowienKontrah' THEN
    SELECT GUID, nrzamw AS NrZamw FROM t_prn_zmng WHERE Checked AND akwizytorGUID = p_group ORDER BY nrzamw;
  WHEN '200' THEN -- the order markers of the plan
    CREATE OR REPLACE TEMPORARY TABLE t_prn_plan AS
      SELECT wyroznik_zlecenia, 1 AS Checked,
             IF(wyroznik_zlecenia = '', '<Domyślny>', wyroznik_zlecenia) AS DisplayValue
      FROM planprodpo WHERE idnNG = p_plan_guid GROUP BY wyroznik_zlecenia;
  WHEN '210' THEN SELECT wyroznik_zlecenia, Checked, DisplayValue FROM t_prn_plan ORDER BY wyroznik_zlecenia;
  WHEN '211' THEN UPDATE t_prn_plan SET Checked = p_checked WHERE wyroznik_zlecenia = p_key;
  WHEN '230' THEN -- the warehouses to load
    CREATE OR REPLACE TEMPORARY TABLE t_prn_plan_mag AS
      SELECT L.domagazynu AS idnmagazynu, ROW_NUMBER() OVER (ORDER BY L.domagazynu) AS LP, MAX(M.symbol) AS Magazyn,
             1 AS Checked, MAX(M.Opis) AS Opis, p_plan_guid AS plan
      FROM v_print_loading L JOIN t_prn_plan W ON W.wyroznik_zlecenia = L.wyroznik_zlecenia AND W.Checked
        JOIN t_prn_zlec_katcols C ON C.klucz = L.kat5 AND C.Checked LEFT JOIN Magazyny M ON M.IdnMagazynu = L.domagazynu
      WHERE L.idnNG = p_plan_guid GROUP BY L.domagazynu;
  WHEN '240' THEN SELECT idnmagazynu, LP, Magazyn, Checked, Opis FROM t_prn_plan_mag ORDER BY LP;
  WHEN '241' THEN UPDATE t_prn_plan_mag SET Checked = p_checked WHERE idnmagazynu = p_key;
  WHEN '242' THEN SELECT idnmagazynu, LP, Magazyn, Opis FROM t_prn_plan_mag WHERE Checked ORDER BY LP;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_ZM_Tool', p_action);
  END CASE;
END //

DELIMITER ;
