CREATE OR REPLACE VIEW v_resource_type AS
  SELECT Slownik_GUID, `Value`, DisplayValue, lp, ParamExtra, poziom_upr
  FROM slowniki_pierwotne
  WHERE Slownik_GUID = 'RESOURCE_TYPE';

CREATE OR REPLACE VIEW v_top_oper_def_type AS
  SELECT Slownik_GUID, `Value`, DisplayValue, lp, ParamExtra, poziom_upr
  FROM slowniki_pierwotne
  WHERE Slownik_GUID = 'TOP_OPER_DEF_TYPE';

CREATE OR REPLACE VIEW v_top_oper_type AS
  SELECT Slownik_GUID, `Value`, DisplayValue, lp, ParamExtra, poziom_upr
  FROM slowniki_pierwotne
  WHERE Slownik_GUID = 'TOP_OPER_TYPE';

-- Operations: what is to be done to the objects of a construction. Orders have their positions in the same table. What
-- stands on no card is free.
-- Workstations: write
CREATE OR REPLACE VIEW v_pr_operations AS
  SELECT *, IFNULL(Commision_GUID, '') = '' AND pr_krpo_GUID = '' AS IsFree
  FROM zmpo
  WHERE rodzaj = 73 AND TobGUID <> '';

CREATE OR REPLACE VIEW v_pr_rcpo AS
  SELECT P.GUID, CONCAT_WS(' ', NULLIF(P.towrsymb, ''), P.opis) AS SymbolNazwa, P.towrsymb, P.opis AS Opis, P.TPZ,
         P.cena_kalulacyjna, P.Res_Type, P.Ilosc, P.IsTop, P.UnitPrice_Rate, P.Top_oper_def_type, P.areaGUID,
         A.Symbol AS AreaSymbol, A.Nazwa AS AreaNazwa, P.jednostka, P.pr_jednostka_in, P.IdnTowr, P.idnNG,
         P.pr_podtyp_oper, P.priorytet, P.deleted
  FROM rcpo P
    LEFT JOIN erp_area_nodes A ON A.GUID = P.areaGUID AND A.deleted = 0
  WHERE P.IsTop = 1;

CREATE OR REPLACE VIEW v_pr_rcpo_praca AS
  SELECT *
  FROM v_pr_rcpo
  WHERE deleted = 0 AND Res_Type = 'W';
