-- After: dictionaries, technology

-- The events that are work cards, deleted ones too: of sub-kind 6, or 7 with the operations of a deviation card.
CREATE OR REPLACE VIEW v_pr_work_cards AS
  SELECT *
  FROM crm_commisions
  WHERE Rodzaj = 14 AND PodRodzaj IN (6, 7);

-- Where the pieces of an operation are. What stands on a card stays there, and pieces that come later have a row of
-- their own beside it, with the same definition and number. So an operation has the pieces of all its rows
-- (pr_TOP_First); quantities are those of operations that are planned by tonnes, square metres or pieces. One that is
-- reckoned follows them: nobody has typed another quantity.
CREATE OR REPLACE VIEW v_pr_pieces AS
  SELECT GUID, idn, idnNG AS Case_GUID, TobGUID, rcpoGUID, lp_int, lp_vc, Ilosc_Pierwotna, IsFree,
         pr_ilosc_seria AS Planned, IF(IsFree, 0, pr_ilosc_seria) AS OnCards,
         pr_ilosc_in * pr_ilosc_seria AS PlannedQuantity,
         IF(IsFree, 0, pr_ilosc_in * pr_ilosc_seria) AS QuantityOnCards,
         Ilosc_Pierwotna > 0 OR pr_ilosc_in = 0 AS IsReckoned
  FROM v_pr_operations;

-- The labour of sub-orders, for those who put it on cards. An operation without a work centre has no department either.
CREATE OR REPLACE VIEW v_pr_labour AS
  SELECT o.GUID, o.idnNG AS PodzlecGUID, o.TobGUID, o.areaGUID, a.divGUID, o.towrsymb AS Operacja,
         o.towrnazwa AS Opis, o.ilosc AS Godziny, o.wartnet AS Wartosc, o.pr_ilosc_seria AS Sztuk, o.lp_int,
         o.Commision_GUID, o.IsFree,
         IF(t.Def_Obj = -4, t.GUID, '') AS ObunGUID, IF(t.Def_Obj = -4, t.nr_zmiany, '') AS ObunNr
  FROM v_pr_operations o JOIN pr_tob t ON t.GUID = o.TobGUID LEFT JOIN v_pr_centre a ON a.GUID = o.areaGUID
  WHERE o.Res_Type = 'W';
