-- After: dictionaries

-- Where the pieces of an operation are. What stands on a card stays there, and pieces that come later have a row of
-- their own beside it, with the same definition and number. So an operation has the pieces of all its rows
-- (pr_TOP_First); quantities are those of operations that are planned by tonnes, square metres or pieces.
CREATE OR REPLACE VIEW v_pr_pieces AS
  SELECT GUID, idn, idnNG AS Case_GUID, TobGUID, rcpoGUID, lp_int, lp_vc, Ilosc_Pierwotna,
         IFNULL(Commision_GUID, '') = '' AND pr_krpo_GUID = '' AS IsFree, pr_ilosc_seria AS Planned,
         IF(IFNULL(Commision_GUID, '') = '' AND pr_krpo_GUID = '', 0, pr_ilosc_seria) AS OnCards,
         pr_ilosc_in * pr_ilosc_seria AS PlannedQuantity,
         IF(IFNULL(Commision_GUID, '') = '' AND pr_krpo_GUID = '', 0, pr_ilosc_in * pr_ilosc_seria) AS QuantityOnCards
  FROM zmpo WHERE rodzaj = 73;

-- The labour of sub-orders, for those who put it on cards. An operation without a work centre has no department either.
CREATE OR REPLACE VIEW v_pr_labour AS
  SELECT o.GUID, o.idnNG AS PodzlecGUID, o.TobGUID, o.areaGUID, a.divGUID, o.towrsymb AS Operacja,
         o.towrnazwa AS Opis, o.ilosc AS Godziny, o.wartnet AS Wartosc, o.pr_ilosc_seria AS Sztuk, o.lp_int,
         o.Commision_GUID,
         IFNULL(o.Commision_GUID, '') = '' AND o.pr_krpo_GUID = '' AS IsFree,
         IF(t.Def_Obj = -4, t.GUID, '') AS ObunGUID, IF(t.Def_Obj = -4, t.nr_zmiany, '') AS ObunNr
  FROM zmpo o JOIN pr_tob t ON t.GUID = o.TobGUID LEFT JOIN v_pr_centre a ON a.GUID = o.areaGUID
  WHERE o.rodzaj = 73 AND o.Res_Type = 'W';
