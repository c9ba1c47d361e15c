-- Printouts of documents: what they are called, their templates and their sections.
INSERT INTO rep_scenariusze (GUID, nazwa, Prezenter) VALUES
  ('MAGFIZ_NALEPKI', 'Nalepki na opakowania', '')
ON DUPLICATE KEY UPDATE GUID = rep_scenariusze.GUID;

INSERT INTO system_files (GUID, FileName, Type) VALUES
  ('R_MagFizNalepka.fr3', 'R_MagFizNalepka.fr3', 'PRN')
ON DUPLICATE KEY UPDATE Type = 'PRN';

INSERT INTO rep_sekcje (scenario, lp, file, ips_guid, Opis, Params) VALUES
  ('MAGFIZ_NALEPKI', 1, 'R_MagFizNalepka.fr3', '', '', 'NoStopka=1\nDomysleMarginesy=1')
ON DUPLICATE KEY UPDATE file = IF(rep_sekcje.file = '', VALUES(file), rep_sekcje.file);
