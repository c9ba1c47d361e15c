-- The tree of a recipe, and one component changed in many recipes.

DELIMITER //

-- Whoever changes recipes begins his save with this: of two who would close a circle together, the second one sees it.
CREATE OR REPLACE PROCEDURE pr_receptury_Lock()
BEGIN
  CALL _Require_Transaction();
  INSERT INTO rcng_lock (idn) VALUES (1) ON DUPLICATE KEY UPDATE idn = 1;
END //

CREATE OR REPLACE PROCEDURE pr_receptury_tools(p_action varchar(100), p_guid varchar(38), p_towr_guid varchar(38),
                                               p_towr_new varchar(38), p5 varchar(255), p6 varchar(255),
                                               p7 varchar(255), p8 varchar(255))
BEGIN
  CASE p_action
  WHEN 'rcng.SELECT.Tree' THEN CALL _Recipe_Tree(p_guid, CAST(IFNULL(NULLIF(p_towr_guid, ''), '0') AS decimal(18,6)));
  WHEN 'towr_update' THEN CALL _Recipes_Follow_Goods(p_towr_guid);
  WHEN 'component.prepare' THEN CALL _Component_Prepare(p_towr_guid, p_towr_new);
  WHEN 'component.apply.add' THEN CALL _Component_Add(p_towr_guid);
  WHEN 'component.apply.remove' THEN CALL _Component_Remove(p_towr_guid);
  WHEN 'component.apply.change' THEN CALL _Component_Change(p_towr_guid, p_towr_new);
  ELSE
    CALL _Raise_Unknown_Action('pr_receptury_tools', p_action);
  END CASE;
END //

-- What goods are called in a position that is made by that recipe. One that is named after them alone says no more.
CREATE OR REPLACE FUNCTION GetProductText(p_goods varchar(38), p_recipe varchar(38)) RETURNS varchar(255) READS SQL DATA
  RETURN (SELECT LEFT(CONCAT_WS('-', T.Nazwa, N.nazwa), 255)
          FROM TowrNg T LEFT JOIN rcng N ON N.GUID = p_recipe
            AND N.nazwa NOT IN (T.Nazwa, CONCAT_WS(' - ', T.symbol, T.Nazwa))
          WHERE T.GUID = p_goods) //

-- What one run gives: of the main products, or of all when none is marked.
CREATE OR REPLACE FUNCTION _Recipe_Yield(p_recipe varchar(38)) RETURNS decimal(18,6) READS SQL DATA
  RETURN IFNULL((SELECT IFNULL(NULLIF(SUM(IF(priorytet = -1, Ilosc, 0)), 0), NULLIF(SUM(Ilosc), 0)) FROM rcpo
                 WHERE idnNG = p_recipe AND przychod = 1), 1) //

-- t_rc_tree: all that a quantity of the product needs; 0 is one run. A recipe that is on the way to itself is not
-- opened again, and one of a group that the person is not in not at all.
-- What is `fixed` stays the same for every quantity.
CREATE OR REPLACE PROCEDURE _Recipe_Explode(p_recipe varchar(38), p_quantity decimal(18,6))
  CREATE OR REPLACE TEMPORARY TABLE t_rc_tree (PRIMARY KEY (TreeLP)) AS
  WITH RECURSIVE tree AS (
    SELECT 0 AS Level, P.idnNG, P.idn,
           CAST(CONCAT(P.przychod = 0, LPAD(P.lp, 4, '0'), LPAD(P.idn, 8, '0')) AS char(2000)) AS way,
           CAST('' AS char(2000)) AS above,
           CAST(CONCAT(',', P.idnNG, ',') AS char(4000)) AS recipes, P.idnng_merge, P.IdnTowr, P.przychod,
           P.IloscIsConst = 1 AS fixed,
           CAST(P.Ilosc * IF(P.IloscIsConst = 1
                             OR p_quantity = 0, 1, p_quantity / _Recipe_Yield(p_recipe)) AS decimal(24,8)) AS ilosc
    FROM rcpo P WHERE P.idnNG = p_recipe AND P.IsTop = 0
    UNION ALL
    SELECT t.Level + 1, P.idnNG, P.idn, CONCAT(t.way, '.', LPAD(P.lp, 4, '0'), LPAD(P.idn, 8, '0')),
           CONCAT(t.above, '/', t.idn),
           CONCAT(t.recipes, P.idnNG, ','), P.idnng_merge, P.IdnTowr, P.przychod, t.fixed OR P.IloscIsConst = 1,
           CAST(P.Ilosc * IF(P.IloscIsConst = 1, 1, t.ilosc / IFNULL(NULLIF(
             (SELECT SUM(o.Ilosc) FROM rcpo o WHERE o.idnNG = t.idnng_merge AND o.przychod = 1
              AND o.IdnTowr = t.IdnTowr), 0), 1)) AS decimal(24,8))
    FROM tree t JOIN rcng N ON N.GUID = t.idnng_merge AND _Sees_Group(N.ugrpGUID)
      JOIN rcpo P ON P.idnNG = N.GUID AND P.przychod = 0 AND P.IsTop = 0
    WHERE t.przychod = 0 AND t.idnng_merge <> '' AND t.Level < 50
      AND INSTR(t.recipes, CONCAT(',', t.idnng_merge, ',')) = 0
  )
  SELECT ROW_NUMBER() OVER (ORDER BY way) AS TreeLP, Level, idn, idnNG, above, idnng_merge, IdnTowr, przychod, fixed,
         ilosc FROM tree //

CREATE OR REPLACE PROCEDURE _Recipe_Tree(p_recipe varchar(38), p_quantity decimal(18,6))
BEGIN
  CALL _Recipe_Explode(p_recipe, p_quantity);
  SELECT t.TreeLP, t.Level, P.towrsymb AS TowrSymb, IFNULL(N.nazwa, '') AS Nazwa, IFNULL(G.Nazwa, '') AS Towar,
         t.idnng_merge, t.IdnTowr AS idntowr,
         ROUND(t.ilosc, 6) AS ilosc, IFNULL(J.Nazwa, '') AS JednostkaStr,
         IF(t.przychod, '', CONCAT('- ', _Quantity_Text(ROUND(t.ilosc, 4)), ' ', IFNULL(J.Nazwa, ''))) AS IloscStr,
         IF(t.przychod, CONCAT('+ ', _Quantity_Text(ROUND(t.ilosc, 4)), ' ', IFNULL(J.Nazwa, '')), '') AS IloscStrPlus,
         P.cena_kalulacyjna, t.przychod, P.GUID, t.idnNG AS IdnNG, t.above AS ParentId,
         CONCAT(t.above, '/', t.idn) AS Id,
         IFNULL(W.Nazwa, '') AS wydzialStr, t.idnng_merge <> '' AS IsDrilled, P.lp,
         IFNULL(W.symbol, '') AS WydzialSymbol,
         IFNULL(M.Opis, '') AS MagazynStr, ROUND(t.ilosc * P.cena_kalulacyjna, 2) AS WyliczonaWart
  FROM t_rc_tree t JOIN rcpo P ON P.idn = t.idn LEFT JOIN rcng N ON N.GUID = t.idnng_merge AND t.idnng_merge <> ''
    LEFT JOIN TowrNg G ON G.GUID = t.IdnTowr LEFT JOIN Jednostki J ON J.idn = P.jednostka
    LEFT JOIN wydzialy_produkcyjne W ON W.Idn = P.wydzial LEFT JOIN magazyny M ON M.IdnMagazynu = P.Magazyn
  ORDER BY t.TreeLP;
  DROP TEMPORARY TABLE t_rc_tree;
END //

-- A goods card has changed: its recipes call it by its new symbol and unit.
CREATE OR REPLACE PROCEDURE _Recipes_Follow_Goods(p_goods varchar(38))
BEGIN
  DECLARE v_changed int;
  UPDATE rcpo P JOIN TowrNg T ON T.GUID = P.IdnTowr
    SET P.towrsymb = T.symbol, P.jednostka = T.jednostka
    WHERE P.IdnTowr = p_goods AND P.IsTop = 0 AND (P.towrsymb, P.jednostka) <> (T.symbol, T.jednostka);
  SET v_changed = ROW_COUNT();
  SELECT IF(v_changed = 0, '', CONCAT('Zmieniono pozycji receptur: ', v_changed)) AS msg;
END //

-- The preferred recipe that makes these goods; '' for none.
CREATE OR REPLACE FUNCTION _Recipe_Of(p_goods varchar(38), p_except varchar(38)) RETURNS char(38) READS SQL DATA
  RETURN IFNULL((SELECT N.GUID FROM rcpo P JOIN rcng N ON N.GUID = P.idnNG AND N.nieaktywna = 0
                 AND N.widoczna_w_zam > 0 AND N.Top_oper_def_type = ''
                 WHERE P.IdnTowr = p_goods AND P.przychod = 1 AND N.GUID <> p_except
                 ORDER BY N.Priorytet, N.nazwa LIMIT 1), '') //

-- tb_rcng: the recipes of tb_t_rcng with the quantity that they have of the goods, and whether it is made by a recipe
-- of its own, for the user to change.
CREATE OR REPLACE PROCEDURE _Component_Prepare(p_goods varchar(38), p_new varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE tb_rcng (PRIMARY KEY (guid)) AS
    SELECT N.GUID AS guid, CAST(N.nazwa AS char(150)) AS nazwa, CAST(IFNULL(MAX(T.symbol), '') AS char(150)) AS symbol,
           CAST(IFNULL(SUM(P.Ilosc), 0) AS decimal(18,6)) AS ilosc,
           CAST(IF(IFNULL(p_new, '') = '' AND MAX(P.GUID) IS NOT NULL, MAX(P.idnng_merge <> ''),
                _Recipe_Of(IF(IFNULL(p_new, '') = '', p_goods, p_new), N.GUID) <> ''
                  AND _Company_Number('Produkcja', 'Receptury_przypisz_podrecepture', 1)) AS int) AS podreceptura,
           CAST(LEFT(IFNULL(N.Opis, ''), 255) AS char(255)) AS opis, p_goods AS idntowr
    FROM tb_t_rcng k JOIN rcng N ON N.GUID = k.GUID LEFT JOIN rcpo P ON P.idnNG = N.GUID AND P.przychod = 0
      AND P.IdnTowr = p_goods
      LEFT JOIN TowrNg T ON T.GUID = p_goods
    WHERE IFNULL(p_new, '') = '' OR P.GUID IS NOT NULL GROUP BY N.GUID //

CREATE OR REPLACE PROCEDURE _Component_Saved()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_rc_saved (GUID char(38) PRIMARY KEY) AS
    SELECT guid AS GUID, TRUE AS changed FROM tb_rcng;
  CALL _Recipes_Saved();
END //

-- Prices follow with the next calculation. A recipe that takes the goods already gets the quantity that was typed.
CREATE OR REPLACE PROCEDURE _Component_Add(p_goods varchar(38))
BEGIN
  DECLARE v_added, v_changed int;
  CALL pr_receptury_Lock();
  DELETE FROM tb_rcng WHERE ilosc = 0;
  CALL _Component_Write(p_goods, p_goods, v_changed);
  INSERT INTO rcpo (GUID, idnNG, przychod, IdnTowr, towrsymb, jednostka, Ilosc, cena_kalulacyjna, idnng_merge, lp,
                    NieKompensowac)
    SELECT _New_GUID(), r.guid, 0, T.GUID, T.symbol, T.jednostka, r.ilosc,
           _Cost_Of_Goods(T.GUID, T.cenazkpnet),
           IF(r.podreceptura <> 0, _Recipe_Of(p_goods, r.guid), ''),
           IFNULL((SELECT MAX(lp) FROM rcpo WHERE idnNG = r.guid AND przychod = 0), 0) + 1,
           _Company_Number('Produkcja', 'Receptury domyslnie nie kompensowac', 1)
    FROM tb_rcng r JOIN TowrNg T ON T.GUID = p_goods
    WHERE NOT EXISTS (SELECT 1 FROM rcpo WHERE idnNG = r.guid AND przychod = 0 AND IdnTowr = p_goods);
  SET v_added = ROW_COUNT();
  CALL _Component_Saved();
  SELECT CONCAT('Dodano składnik do receptur: ', v_added,
                IF(v_changed = 0, '', CONCAT('\nZmieniono ilość w recepturach: ', v_changed))) AS msg;
END //

CREATE OR REPLACE PROCEDURE _Component_Remove(p_goods varchar(38))
BEGIN
  DECLARE v_changed int;
  CALL pr_receptury_Lock();
  DELETE r FROM tb_rcng r
    WHERE NOT EXISTS (SELECT 1 FROM rcpo P WHERE P.idnNG = r.guid AND P.przychod = 0 AND P.IdnTowr = p_goods);
  DELETE P FROM tb_rcng r JOIN rcpo P ON P.idnNG = r.guid WHERE P.przychod = 0 AND P.IdnTowr = p_goods;
  SET v_changed = ROW_COUNT();
  CALL _Component_Saved();
  SELECT CONCAT('Usunięto składnik z receptur: ', v_changed) AS msg;
END //

CREATE OR REPLACE PROCEDURE _Component_Change(p_goods varchar(38), p_new varchar(38))
BEGIN
  DECLARE v_changed int;
  CALL pr_receptury_Lock();
  CALL _Component_Write(p_goods, p_new, v_changed);
  CALL _Component_Saved();
  SELECT CONCAT('Zamieniono składnik w pozycjach receptur: ', v_changed) AS msg;
END //

-- What tb_rcng says, in the positions that take the goods now. Where a recipe has several, they share the quantity as
-- before.
CREATE OR REPLACE PROCEDURE _Component_Write(p_goods varchar(38), p_new varchar(38), OUT p_changed int)
BEGIN
  UPDATE tb_rcng r JOIN rcpo P ON P.idnNG = r.guid JOIN TowrNg T ON T.GUID = p_new
      JOIN (SELECT idnNG, COUNT(*) AS positions, SUM(Ilosc) AS total FROM rcpo WHERE przychod = 0 AND IdnTowr = p_goods
            GROUP BY idnNG) b ON b.idnNG = r.guid
    SET P.IdnTowr = T.GUID, P.towrsymb = T.symbol, P.jednostka = T.jednostka,
        P.Ilosc = IF(b.total = 0, r.ilosc / b.positions, r.ilosc * P.Ilosc / b.total),
        P.cena_kalulacyjna = IF(p_new = p_goods, P.cena_kalulacyjna, _Cost_Of_Goods(T.GUID, T.cenazkpnet)),
        P.idnng_merge = CASE WHEN r.podreceptura = 0 THEN '' WHEN p_new = p_goods
          AND P.idnng_merge <> '' THEN P.idnng_merge
                             ELSE _Recipe_Of(p_new, r.guid) END
    WHERE P.przychod = 0 AND P.IdnTowr = p_goods;
  SET p_changed = ROW_COUNT();
END //

-- Whoever deletes a recipe calls this in the same transaction. What is made by it keeps it.
CREATE OR REPLACE PROCEDURE pr_receptury_Deleted(p_recipe varchar(38))
BEGIN
  CALL _Require_Transaction();
  IF EXISTS (SELECT 1 FROM rcpo WHERE idnng_merge = p_recipe)
    OR EXISTS (SELECT 1 FROM planprodpo WHERE RecepturaGUID = p_recipe)
     OR EXISTS (SELECT 1 FROM zmpo WHERE RecepturaGUID = p_recipe) THEN
    CALL _Raise('Tej receptury nie można usunąć, bo korzystają z niej inne receptury, plany albo zamówienia. Oznacz ją jako nieaktywną.');
  END IF;
  DELETE FROM rcpofazy WHERE idnng = p_recipe;
  DELETE FROM erp_cechy_links WHERE objGUID = p_recipe;
END //

-- Whoever saves a recipe ends with this, also when nothing was changed.
CREATE OR REPLACE PROCEDURE pr_receptury_Saved(p_recipe varchar(38), p_changed boolean)
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_rc_saved (GUID char(38) PRIMARY KEY) AS
    SELECT p_recipe AS GUID, p_changed AS changed;
  CALL _Recipes_Saved();
END //

-- What follows when the recipes of t_rc_saved are saved. Nothing is made of itself, and a recipe knows how much one run
-- gives and the VAT rate of its main product. What it costs, and all that is made of it, has to be reckoned anew.
CREATE OR REPLACE PROCEDURE _Recipes_Saved()
BEGIN
  DECLARE v_added int;
  DECLARE v_circle text;
  CALL _Require_Transaction();
  CREATE OR REPLACE TEMPORARY TABLE t_rc_below (recipe char(38), GUID char(38), PRIMARY KEY (recipe, GUID)) AS
    SELECT DISTINCT S.GUID AS recipe, P.idnng_merge AS GUID FROM t_rc_saved S
      JOIN rcpo P ON P.idnNG = S.GUID AND P.przychod = 0 AND P.idnng_merge <> '';
  REPEAT
    INSERT IGNORE INTO t_rc_below (recipe, GUID)
      SELECT b.recipe, P.idnng_merge FROM t_rc_below b JOIN rcpo P ON P.idnNG = b.GUID AND P.przychod = 0
        AND P.idnng_merge <> '';
    SET v_added = ROW_COUNT();
  UNTIL v_added = 0 END REPEAT;
  SET v_circle = (SELECT MIN(N.nazwa) FROM t_rc_below b JOIN rcng N ON N.GUID = b.recipe WHERE b.GUID = b.recipe);
  IF v_circle IS NOT NULL THEN
    CALL _Raise(CONCAT('Receptura „', v_circle, '” byłaby składnikiem samej siebie. Wybierz inną podrecepturę.'));
  END IF;
  UPDATE t_rc_saved S JOIN rcpo P ON P.idnNG = S.GUID AND P.idnfazy <> '' LEFT JOIN rcpofazy F ON F.GUID = P.idnfazy
    SET P.idnfazy = '' WHERE F.GUID IS NULL;
  UPDATE t_rc_saved S JOIN rcng N ON N.GUID = S.GUID
    SET N.ilosc_produktu_ng = _Recipe_Yield(N.GUID);
  UPDATE rcng N JOIN (
    WITH RECURSIVE made (GUID) AS (
      SELECT GUID FROM t_rc_saved WHERE changed
      UNION SELECT P.idnNG FROM made M JOIN rcpo P ON P.idnng_merge = M.GUID AND P.przychod = 0)
    SELECT GUID FROM made) M ON M.GUID = N.GUID
    SET N.status_calc = 'Zmieniona po kalkulacji' WHERE N.status_calc <> '';
  UPDATE t_rc_saved S JOIN rcng N ON N.GUID = S.GUID
    JOIN rcpo P ON P.idnNG = N.GUID AND P.przychod = 1 AND P.priorytet = -1
    JOIN TowrNg T ON T.GUID = P.IdnTowr JOIN v_erp_vat V ON V.ID = T.vat SET N.stawkaVat = V.value;
  DROP TEMPORARY TABLE t_rc_saved, t_rc_below;
END //

DELIMITER ;
