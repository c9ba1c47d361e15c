-- After: dictionaries

-- Lines of the transfers that count: none that was deleted. What IsFinished has come into the store of finished goods, or
-- corrects the mass that has.
CREATE OR REPLACE VIEW v_pr_moved AS
  SELECT w.GUID, w.GUID_Ng, w.caseguid, w.tobGUID, w.DivisionGUIDFrom, w.DivisionGUIDTo, w.ilosc, w.masa, w.opis,
         w.koliaGUID, w.GUID_WZ, t.idn, t.nrwewn, t.Temat, t.PodRodzaj, t.`Status`, t.Data,
         w.DivisionGUIDTo = 'MWG' OR t.PodRodzaj = 9 AND w.DivisionGUIDFrom = 'MWG' AS IsFinished
  FROM pr_przesuniecie_mw w JOIN crm_commisions t ON t.GUID = w.GUID_Ng AND t.deleted = 0;

-- The departments that an object's operations lead through. A detail in a series has those of the series.
CREATE OR REPLACE VIEW v_pr_route AS
  SELECT t.Case_GUID, t.GUID AS TobGUID, a.divGUID, a.GUID AS areaGUID, o.rcpoGUID, o.lp_int, o.idn
  FROM pr_tob t
    JOIN zmpo o ON o.TobGUID = IF(t.GUID_serii = '', t.GUID, t.GUID_serii) AND o.rodzaj = 73
    JOIN v_pr_centre a ON a.GUID = o.areaGUID AND a.divGUID <> '';
