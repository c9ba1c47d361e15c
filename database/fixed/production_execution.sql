-- Numbers of work-execution cards: short, as foremen type them when the barcode is torn.
INSERT INTO auto_num_def (nazwa, rodzaj, mask, wg_roku, opis) VALUES
  ('pr_krng', 0, 'KR%NNNNN/%YY', 1, 'Karty realizacji pracy')
ON DUPLICATE KEY UPDATE nazwa = auto_num_def.nazwa;

-- The papers of these cards. A company's own template stays.
INSERT INTO rep_scenariusze (GUID, nazwa, Prezenter) VALUES ('PR_KRZ_P', 'Karta realizacji pracy - przekaz', 'CALL')
ON DUPLICATE KEY UPDATE GUID = rep_scenariusze.GUID;

UPDATE rep_scenariusze SET Prezenter = 'CALL' WHERE Prezenter = '' AND GUID LIKE 'PR\_KRZ\_%';

INSERT INTO system_files (GUID, FileName, Type) VALUES
  ('KRzDetale.fr3', 'KRzDetale.fr3', 'PRN'), ('KRzElementy.fr3', 'KRzElementy.fr3', 'PRN'),
  ('KRzStanRealizacji.fr3', 'KRzStanRealizacji.fr3', 'PRN')
ON DUPLICATE KEY UPDATE Type = 'PRN';

INSERT INTO rep_sekcje (scenario, lp, file, Params)
WITH forms (form, template, title) AS (VALUES
  ('D', 'KRzDetale.fr3', 'Karta realizacji pracy – detale'), ('E', 'KRzElementy.fr3', 'Karta realizacji pracy – elementy'),
  ('O', 'KRzElementy.fr3', 'Karta realizacji pracy – odstępstwo'), ('P', 'KRzElementy.fr3', 'Karta realizacji pracy – przekaz'),
  ('Z', 'KRzElementy.fr3', 'Karta realizacji pracy – operacje zbiorcze'), ('W1', 'KRzDetale.fr3', 'Karta rozliczeń W1'),
  ('W2E', 'KRzElementy.fr3', 'Karta rozliczeń W2 – elementy'), ('W2D', 'KRzDetale.fr3', 'Karta rozliczeń W2 – detale'),
  ('W3', 'KRzElementy.fr3', 'Karta rozliczeń W3'), ('W4', 'KRzElementy.fr3', 'Karta rozliczeń W4'),
  ('W5E', 'KRzElementy.fr3', 'Karta rozliczeń W5 – elementy'), ('W5D', 'KRzDetale.fr3', 'Karta rozliczeń W5 – detale'),
  ('W6E', 'KRzElementy.fr3', 'Karta rozliczeń W6 – elementy'), ('W6D', 'KRzDetale.fr3', 'Karta rozliczeń W6 – detale'),
  ('STAN_REALIZACJI', 'KRzStanRealizacji.fr3', 'Stan realizacji karty'))
SELECT CONCAT('PR_KRZ_', form), 1, template,
       CONCAT('NoStopka=1\nDomysleMarginesy=1\nV_Tytul=', title, '\nCALL1=CALL fr_pr_KRZ(''', form, ''', ''%s'', '''', '''', '''', '''')\n',
              'CALL2=CALL fr_pr_KRZ(''', form, '_2'', ''%s'', '''', '''', '''', '''')')
FROM forms
ON DUPLICATE KEY UPDATE file = IF(rep_sekcje.file = '', VALUES(file), rep_sekcje.file);
