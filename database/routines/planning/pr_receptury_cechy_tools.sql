-- Features of goods, and what recipes have of them: nutritional values, emissions and whatever else a company measures
-- in 100 g.
-- Numbers of a class that describes recipes too are such contents. They are typed on the cards of materials.

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_receptury_cechy_tools(p_action varchar(100), p_guid varchar(38), p_flag varchar(5),
                                                     p4 varchar(255), p5 varchar(255), p6 varchar(255))
  CASE p_action
  WHEN 'calc' THEN CALL _Recipe_Contents(p_guid);
  WHEN 'select.for.rcng' THEN
    SELECT c.idn, c.idn AS idncechy, c.opis, CAST(REPLACE(l.`Value`, ',', '.') AS decimal(18,4)) AS content,
           ROUND(10 * CAST(REPLACE(l.`Value`, ',', '.') AS decimal(18,4)) * m.kg, 2) AS Content_g
    FROM v_zawartosc_def c JOIN erp_cechy_links l ON l.Cecha_IDN = c.idn AND l.objGUID = p_guid
      JOIN (SELECT SUM(P.Ilosc * K.kg) / _Recipe_Yield(p_guid) AS kg FROM rcpo P JOIN v_towr_kg K ON K.GUID = P.IdnTowr
            WHERE P.idnNG = p_guid AND P.przychod = 1) m
    ORDER BY c.klasa_priorytet, c.priorytet, c.opis;
  -- for the goods whose keys the caller has put into his table t_FDBC_TowrNg
  WHEN 'select.for.t_FDBC_TowrNg' THEN
    SELECT d.nazwa AS def_Nazwa, t.Nazwa AS nazwa, c.opis, l.`Value` AS wartosc, j.Nazwa AS JednostkaStr
    FROM t_FDBC_TowrNg chosen
      JOIN TowrNg t ON t.GUID = chosen.GUID
      JOIN erp_cechy_links l ON l.objGUID = t.GUID
      JOIN erp_cechy c ON c.idn = l.Cecha_IDN
      JOIN erp_cechy_def d ON d.idn = c.IdnCechyDef
      LEFT JOIN Jednostki j ON j.idn = t.jednostka
    WHERE _Sees_Group(l.UGrpGUID)
    ORDER BY t.Nazwa, d.priorytet, c.priorytet, c.opis;
  ELSE
    CALL _Raise_Unknown_Action('pr_receptury_cechy_tools', p_action);
  END CASE //

-- What went in is in what comes out, half-products first. Nothing is guessed: whatever carries a content must have its
-- weight.
CREATE OR REPLACE PROCEDURE _Recipe_Contents(p_recipe varchar(38))
BEGIN
  DECLARE v_level int;
  DECLARE v_unweighed text;
  CREATE OR REPLACE TEMPORARY TABLE t_kalkulacja_receptur_N_IdnNG (IdnNG char(38) NOT NULL) AS SELECT p_recipe AS IdnNG;
  CALL _Recipes_Gather();
  SET v_level = (SELECT IFNULL(MAX(level), -1) + 1 FROM t_rc_run);
  CREATE OR REPLACE TEMPORARY TABLE t_rc_mass (KEY (level), KEY (recipe)) AS
    SELECT r.level, r.GUID AS recipe, P.przychod, P.IdnTowr, IF(P.przychod = 0, P.idnng_merge, '') AS component,
           P.towrsymb, P.Ilosc * K.kg AS kg
    FROM t_rc_run r JOIN rcpo P ON P.idnNG = r.GUID AND P.IsTop = 0 AND P.Ilosc > 0
      JOIN TowrNg T ON T.GUID = P.IdnTowr AND T.usluga NOT IN (1, 6, 7)
      JOIN v_towr_kg K ON K.GUID = P.IdnTowr;
  SET v_unweighed = (SELECT GROUP_CONCAT(DISTINCT m.towrsymb ORDER BY m.towrsymb SEPARATOR ', ') FROM t_rc_mass m
                     WHERE m.kg = 0
                       AND (m.przychod = 1 OR m.component <> ''
                            OR EXISTS (SELECT 1 FROM erp_cechy_links l JOIN v_zawartosc_def c ON c.idn = l.Cecha_IDN
                                       WHERE l.objGUID = m.IdnTowr
                                         AND l.`Value` <> '')));
  IF v_unweighed IS NOT NULL THEN
    CALL _Raise(CONCAT('Podaj wagę na kartach towarów: ', v_unweighed));
  END IF;

  CREATE OR REPLACE TEMPORARY TABLE t_rc_content (recipe char(38), feature int, content decimal(24,8),
                                                  PRIMARY KEY (recipe, feature));
  WHILE v_level > 0 DO
    SET v_level = v_level - 1;
    CREATE OR REPLACE TEMPORARY TABLE t_rc_level AS
      SELECT i.recipe, i.feature, SUM(i.amount) / o.kg AS content
      FROM (SELECT m.recipe, l.Cecha_IDN AS feature,
                   m.kg * CAST(REPLACE(REPLACE(l.`Value`, ' ', ''), ',', '.') AS decimal(24,8)) AS amount
            FROM t_rc_mass m JOIN erp_cechy_links l ON l.objGUID = m.IdnTowr AND l.`Value` <> ''
              JOIN v_zawartosc_def c ON c.idn = l.Cecha_IDN
            WHERE m.level = v_level AND m.przychod = 0 AND m.component = ''
            UNION ALL
            SELECT m.recipe, n.feature, m.kg * n.content FROM t_rc_mass m JOIN t_rc_content n ON n.recipe = m.component
            WHERE m.level = v_level AND m.przychod = 0) i
        JOIN (SELECT recipe, SUM(kg) AS kg FROM t_rc_mass WHERE przychod = 1 GROUP BY recipe) o ON o.recipe = i.recipe
      GROUP BY i.recipe, i.feature;
    INSERT INTO t_rc_content SELECT * FROM t_rc_level;
  END WHILE;
  DELETE l FROM t_rc_run r JOIN erp_cechy_links l ON l.objGUID = r.GUID JOIN v_zawartosc_def c ON c.idn = l.Cecha_IDN;
  INSERT INTO erp_cechy_links (objGUID, objTable, Cecha_IDN, `Value`)
    SELECT recipe, 'rcng', feature, _Quantity_Text(ROUND(content, 4)) FROM t_rc_content;
  DROP TEMPORARY TABLE t_kalkulacja_receptur_N_IdnNG, t_rc_run, t_rc_mass, t_rc_content, t_rc_level;
END //

DELIMITER ;
