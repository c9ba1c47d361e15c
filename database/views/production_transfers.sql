-- After: dictionaries, technology

-- The events that are transfers between departments, deleted ones too: of elements, details or corrections.
CREATE OR REPLACE VIEW v_pr_transfers AS
  SELECT *
  FROM crm_commisions
  WHERE Rodzaj = 14 AND PodRodzaj IN (4, 8, 9);

-- The lines of transfers again, under the same keys, among the positions of orders: there receivers settle them.
CREATE OR REPLACE VIEW v_pr_received AS
  SELECT *
  FROM zmpo
  WHERE rodzaj = 98;

-- Lines of the transfers that count: none that was deleted.
CREATE OR REPLACE VIEW v_pr_moved AS
  SELECT w.GUID, w.GUID_Ng, w.caseguid, w.tobGUID, w.DivisionGUIDFrom, w.DivisionGUIDTo, w.ilosc, w.masa, w.opis,
         w.koliaGUID, w.GUID_WZ, w.powrot, t.idn, t.nrwewn, t.Temat, t.PodRodzaj, t.`Status`, t.Data
  FROM pr_przesuniecie_mw w JOIN crm_commisions t ON t.GUID = w.GUID_Ng AND t.deleted = 0;

-- What departments have made: they have handed it on, or it is finished and has come into the store (MWG). What came
-- back is taken off until it is handed on again. A correction belongs to the department whose mass it corrects.
CREATE OR REPLACE VIEW v_pr_made AS
  SELECT IF(side.seq = 1, m.DivisionGUIDFrom, m.DivisionGUIDTo) AS divGUID, m.GUID, m.GUID_Ng, m.caseguid, m.tobGUID,
         m.DivisionGUIDFrom,
         m.DivisionGUIDTo, IF(m.powrot, -m.ilosc, m.ilosc) AS ilosc, IF(m.powrot, -m.masa, m.masa) AS masa, m.idn,
         m.nrwewn, m.Temat, m.PodRodzaj,
         m.`Status`, m.Data
  FROM v_pr_moved m JOIN seq_1_to_2 side
  WHERE IF(side.seq = 1, IF(m.DivisionGUIDFrom = 'MWG', m.powrot OR m.PodRodzaj = 9, NOT m.powrot),
           m.DivisionGUIDTo = 'MWG' OR m.powrot);

-- The departments that an object's operations lead through. A detail in a series has those of the series.
CREATE OR REPLACE VIEW v_pr_route AS
  SELECT t.Case_GUID, t.GUID AS TobGUID, a.divGUID, a.GUID AS areaGUID, o.rcpoGUID, o.lp_int, o.idn
  FROM pr_tob t
    JOIN v_pr_operations o ON o.TobGUID = IF(t.GUID_serii = '', t.GUID, t.GUID_serii)
    JOIN v_pr_centre a ON a.GUID = o.areaGUID AND a.divGUID <> '';
