INSERT INTO wydzialy_produkcyjne (Idn, Nazwa, symbol) VALUES
  (1, 'Produkcja', 'PR')
ON DUPLICATE KEY UPDATE Idn = wydzialy_produkcyjne.Idn;

-- Definitions of technological operations that the program asks for by their keys.
CREATE OR REPLACE TEMPORARY TABLE operations AS
WITH operations (code, symbol, name, kind) AS (VALUES
  ('PWD', 'PWD', 'Praca na wolnym gnieździe', 'PWD'),
  ('rcpo_KPL', 'KPL', 'Kompletacja', 'KPL'),
  ('rcpo_LAP', 'LAP', 'Malowanie detali LAP', 'LAP'),
  ('rcpo_LAP1', 'LAP1', 'Malowanie elementów LAP', 'LAP'),
  ('rcpo_LS', 'LS', 'Śrutowanie detali LS', 'LS'),
  ('rcpo_MH_MR', 'MH/MR', 'Malowanie MH/MR', 'LAP'),
  ('rcpo_PAL', 'PAL', 'Prasowanie i prostowanie A', 'PAL'),
  ('rcpo_PAL1', 'PAL1', 'Prasowanie i prostowanie B', 'PAL'),
  ('rcpo_PAL2', 'PAL2', 'Prasowanie i prostowanie C', 'PAL'),
  ('rcpo_PAL3', 'PAL3', 'Prasowanie i prostowanie D', 'PAL'),
  ('rcpo_RC3', 'RC3', 'Cechowanie', 'P'),
  ('rcpo_TR', 'TR', 'Transport', 'T')
)
SELECT * FROM operations;

INSERT INTO rcng (GUID, nazwa, Top_oper_def_type, widoczna_w_zam) SELECT code, name, kind, 0 FROM operations
ON DUPLICATE KEY UPDATE GUID = rcng.GUID;

INSERT INTO rcpo (GUID, idnNG, towrsymb, opis, Top_oper_def_type, Res_Type, IsTop, jednostka)
  SELECT code, code, symbol, name, kind, 'W', 1, 3 FROM operations
ON DUPLICATE KEY UPDATE GUID = rcpo.GUID;

DROP TEMPORARY TABLE operations;
