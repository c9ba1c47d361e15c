-- The exchange with the nesting system, which lays the plate details of a sub-order out on plates. The program moves
-- the rows; here stands what they are, and what becomes of the results.

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_Aster_Tool(p_action varchar(100), p_case_guid varchar(38), p_article int,
                                          p4 varchar(255),
                                          p5 varchar(255), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'INIT' THEN
    IF NOT EXISTS (SELECT 1 FROM v_aster_detale WHERE Case_GUID = p_case_guid) THEN
      CALL _Raise('W dokumentacji konstrukcyjnej tego podzlecenia nie ma detali z blachy.');
    END IF;
  WHEN 'PREPARE_ARTICLE' THEN
    SELECT ifnullempty(C.nrwewn, C.GUID) AS NrWewn, LEFT(C.Temat, 50) AS ArticleDescription, p_article AS ArticleIndex,
           (SELECT COUNT(*) FROM v_aster_detale d WHERE d.Case_GUID = C.GUID) AS detalcount
    FROM crm_commisions C WHERE C.GUID = p_case_guid;
  WHEN 'EXPORT_PREPARE_DETALE' THEN
    CALL _Aster_Materials(p_case_guid);
  WHEN 'EXPORT_SELECT_DETALE' THEN
    SELECT d.GUID,
           IF(ROW_NUMBER() OVER (PARTITION BY d.Oznaczenie ORDER BY d.idn) = 1, d.Oznaczenie,
              CONCAT(d.Oznaczenie, '/', d.idn)) AS D_Identyfikator,
           p_article AS D_PartArticleIdx, m.IdxAsrtBl AS D_PartAsrtMatIdx,
           d.Sztuk AS D_CountAnalog, 0 AS D_CountMirror,
           LEFT(d.Nazwa, 50) AS D_PartDescription, CAST(d.MinRectX AS DOUBLE) AS G_MinRectX,
           CAST(d.MinRectY AS DOUBLE) AS G_MinRectY,
           CAST(d.AreaNet AS DOUBLE) AS G_AreaNet, d.shape AS Shape, d.Material,
           CAST(d.Thickness * 1000 AS DOUBLE) AS Grubosc
    FROM v_aster_detale d JOIN aster_astmatbl m ON m.UID = d.MaterialUID
    WHERE d.Case_GUID = p_case_guid
    ORDER BY NATURAL_SORT_KEY(d.Oznaczenie), d.idn;
  WHEN 'IMPORT_INIT_GEODET' THEN
    CALL _Require_Transaction();
    DELETE FROM t_aster_geodet;
  WHEN 'IMPORT_BEFORE_UPDATE_NESTING' THEN
    CALL _Aster_Forget_Nestings(p_case_guid);
  WHEN 'IMPORT_UPDATE_DETALE' THEN
    CALL _Aster_Take_Geometry(p_case_guid);
  ELSE
    CALL _Raise_Unknown_Action('pr_Aster_Tool', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Aster_Materials(p_case_guid varchar(38))
BEGIN
  DECLARE v_thin text DEFAULT (SELECT GROUP_CONCAT(Oznaczenie ORDER BY idn SEPARATOR ', ') FROM v_aster_detale
                               WHERE Case_GUID = p_case_guid AND Thickness < 0.0003);
  IF v_thin IS NOT NULL THEN
    CALL _Raise(CONCAT('Nie wiadomo, jak grube są te detale. Uzupełnij współczynnik masy ich asortymentu: ',
                       LEFT(v_thin, 1000)));
  END IF;
  INSERT IGNORE INTO aster_astmatbl (UID, Thickness, Material, Norm, MatWeight)
    SELECT MaterialUID, MAX(Thickness), MAX(Material), MAX(Norm), MAX(Thickness * Density) FROM v_aster_detale
    WHERE Case_GUID = p_case_guid GROUP BY MaterialUID;
END //

-- The parts of a nesting know only its number, which another database of the nesting system may have given as well.
CREATE OR REPLACE PROCEDURE _Aster_Forget_Nestings(p_case_guid varchar(38))
BEGIN
  CALL _Require_Transaction();
  DELETE p FROM pr_aster_nesting n JOIN pr_aster_nestpart p ON p.NestpartNestingIdx = n.NestingIdx
      LEFT JOIN pr_tob t ON t.GUID = p.DetGUID
    WHERE n.Case_GUID = p_case_guid AND IFNULL(t.Case_GUID, p_case_guid) = p_case_guid;
  DELETE FROM pr_aster_nesting WHERE Case_GUID = p_case_guid;
END //

-- A detail weighs what its real outline does, and takes as much of the plate as the gross area says. An area of 0 has
-- not been reckoned yet.
CREATE OR REPLACE PROCEDURE _Aster_Take_Geometry(p_case_guid varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(p_case_guid);
  CREATE OR REPLACE TEMPORARY TABLE t_aster_plates (PRIMARY KEY (GUID)) AS
    SELECT GUID, Thickness, Density FROM v_aster_detale WHERE Case_GUID = p_case_guid;
  UPDATE t_aster_geodet g JOIN t_aster_plates d ON d.GUID = g.detGUID
    SET g.Density = d.Density, g.thickness = d.Thickness,
        g.Weight = ROUND(g.AreaNet / 1000000 * d.Thickness * d.Density, 6);
  UPDATE t_aster_plates d JOIN t_aster_geodet g ON g.detGUID = d.GUID JOIN pr_tob t ON t.GUID = d.GUID
    SET t.Wymiar_X_Brutto = g.MinRectX / 1000, t.Wymiar_Y_Brutto = g.MinRectY / 1000,
        t.Ilosc_J_Brutto = IF(g.AreaBrt > 0, g.AreaBrt / 1000000 * d.Thickness * d.Density, t.Ilosc_J_Brutto),
        t.wsp_kor_masy = IF(g.AreaNet > 0 AND t.wsp_mas > 0, g.AreaNet / 1000000 / t.Wymiar_X / t.Wymiar_Y,
                            t.wsp_kor_masy),
        t.Ilosc_J = IF(g.AreaNet > 0 AND t.wsp_mas = 0, g.Weight, t.Ilosc_J);
  DROP TEMPORARY TABLE t_aster_plates;
  CALL _TOB_Recalc(p_case_guid);
END //

DELIMITER ;
