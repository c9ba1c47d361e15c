-- Printouts of trade and warehouse documents, cash documents and orders: who prints them, their templates, and the
-- sections of those whose papers belong together. The others have the template of their kind.
UPDATE rep_scenariusze SET Prezenter = 'STZTMGZM'
WHERE Prezenter = '' AND (GUID LIKE 'STZTMGZM\_%' OR GUID IN ('STPRN_MAGAZYNOWY', 'STPRN_PARAGON', 'STPRN_PARAGON_I_DOKUMENT',
  'STPRN_RFV_Specyfikacja', 'R_KPKW', 'OP_ZEST_DLA_KIEROWCOW', 'PR_ETYKIETYPALET', 'ROZPISKA_AKWIZYTORA', 'CALL_KROJCZY', 'CALL_KROJCZY2'));

INSERT INTO system_files (GUID, FileName, Type)
WITH templates (name) AS (VALUES
  ('RFV.fr3'), ('RFV_1L.fr3'), ('R_FVCorr.fr3'), ('R_FVCorrWal.fr3'), ('R_FVCorr_1L.fr3'), ('R_KPKW.fr3'), ('R_Mg.fr3'),
  ('R_Mg_BC.fr3'), ('R_Mg_CE.fr3'), ('R_PZ.fr3'), ('R_Paragon.fr3'), ('R_RW.fr3'), ('R_RachUpr.fr3'), ('R_Rachunek.fr3'),
  ('R_WZ.fr3'), ('R_ZM.fr3'), ('R_ZM1L.fr3'))
SELECT name, name, 'PRN' FROM templates WHERE TRUE
ON DUPLICATE KEY UPDATE Type = 'PRN';

-- A section that was waiting for its template gets it; the company's own stays.
INSERT INTO rep_sekcje (scenario, lp, file, Sekcja, Copies, PrintWithPrev, ShowDialog, Opis, Params) VALUES
  ('STZTMGZM_FV_DEFAULT', 1, 'RFV_1L.fr3', 'ORG', 1, 0, 1, 'Faktura', 'NoStopka=1'),
  ('STZTMGZM_FV_DEFAULT', 2, 'RFV_1L.fr3', 'COPY', -1, 1, 0, 'Faktura - kopia', 'NoStopka=1'),
  ('STZTMGZM_FV_DEFAULT', 3, 'R_WZ.fr3', 'MAG', -1, 1, 0, 'Dokument WZ do faktury', 'NoStopka=1\nV_MG=1'),
  ('STZTMGZM_FV_DEFAULT', 4, 'R_KPKW.fr3', 'KP', 0, 1, 0, 'Dowód wpłaty do faktury', 'NoStopka=1'),
  ('STPRN_PARAGON_I_DOKUMENT', 1, 'R_Paragon.fr3', 'ORG', 1, 0, 1, 'Potwierdzenie sprzedaży', 'NoStopka=1'),
  ('R_KPKW', 1, 'R_KPKW.fr3', 'ORG', 1, 0, 1, 'Dowód kasowy', 'NoStopka=1')
ON DUPLICATE KEY UPDATE PrintWithPrev = IF(rep_sekcje.file = '', VALUES(PrintWithPrev), rep_sekcje.PrintWithPrev),
  ShowDialog = IF(rep_sekcje.file = '', VALUES(ShowDialog), rep_sekcje.ShowDialog),
  Params = IF(rep_sekcje.file = '', VALUES(Params), rep_sekcje.Params),
  Opis = IF(rep_sekcje.file = '', VALUES(Opis), rep_sekcje.Opis),
  file = IF(rep_sekcje.file = '', VALUES(file), rep_sekcje.file);
