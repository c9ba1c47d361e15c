-- The papers of work cards, and the card of elements handed over for coating. A company's own template stays.
UPDATE rep_scenariusze SET Prezenter = 'KARTY_PRACY' WHERE Prezenter = '' AND (GUID LIKE 'PR\_KP\_%' OR GUID = 'PR_ZABANTYKOR');

INSERT INTO system_files (GUID, FileName, Type) VALUES
  ('KartaPracy.fr3', 'KartaPracy.fr3', 'PRN'),
  ('KartaPracyDetale.fr3', 'KartaPracyDetale.fr3', 'PRN'),
  ('KartaPracyMalarnia.fr3', 'KartaPracyMalarnia.fr3', 'PRN'),
  ('KartaAntykorozyjna.fr3', 'KartaAntykorozyjna.fr3', 'PRN')
ON DUPLICATE KEY UPDATE Type = 'PRN';

INSERT INTO rep_sekcje (scenario, lp, file, Opis, Params)
WITH papers (scenario, file, name) AS (VALUES
  ('PR_KP_W1', 'KartaPracyDetale.fr3', 'Karta pracy W1'), ('PR_KP_W2', 'KartaPracy.fr3', 'Karta pracy W2'),
  ('PR_KP_W3', 'KartaPracyMalarnia.fr3', 'Karta pracy W3'), ('PR_KP_W4_LAP', 'KartaPracyMalarnia.fr3', 'Karta pracy W4'),
  ('PR_KP_W5', 'KartaPracy.fr3', 'Karta pracy W5'), ('PR_KP_W6', 'KartaPracy.fr3', 'Karta pracy W6'),
  ('PR_ZABANTYKOR', 'KartaAntykorozyjna.fr3', 'Karta zabezpieczenia antykorozyjnego'))
SELECT scenario, 1, file, name, 'NoStopka=1\nDomysleMarginesy=1' FROM papers WHERE TRUE
ON DUPLICATE KEY UPDATE file = IF(rep_sekcje.file = '', VALUES(file), rep_sekcje.file);
