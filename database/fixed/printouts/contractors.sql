-- Printouts of contractors: who prints them, their templates and their sections.
UPDATE rep_scenariusze SET Prezenter = 'KONTRAH'
WHERE Prezenter = '' AND GUID IN ('KONTRAH_SERYJNY', 'KONTR_NALEPKI', 'KONTR_OSWIADCZENIE', 'KRaportOdbiorcy',
  'KontrahPresent_KUWH', 'KontrahPresent_KUWH_Kont', 'ObiektyProwizjeHandl', 'ObiektyWgKierownikow',
  'PRN_KARTA_ROZLICZEN_KIEROWCOW', 'PRN_KLATKI', 'PRN_KONTRAHKONTAKT', 'WydrukKartyObiektu');

INSERT INTO system_files (GUID, FileName, Type) VALUES
  ('KartaObiektu.fr3', 'KartaObiektu.fr3', 'PRN'),
  ('KontrahKlatki.fr3', 'KontrahKlatki.fr3', 'PRN'),
  ('KontrahKontakty.fr3', 'KontrahKontakty.fr3', 'PRN'),
  ('KontrahNalepki.fr3', 'KontrahNalepki.fr3', 'PRN'),
  ('KontrahOswiadczenie.fr3', 'KontrahOswiadczenie.fr3', 'PRN'),
  ('KontrahPismo.fr3', 'KontrahPismo.fr3', 'PRN'),
  ('KontrahRaport.fr3', 'KontrahRaport.fr3', 'PRN'),
  ('Obiekty.fr3', 'Obiekty.fr3', 'PRN'),
  ('R_KarUzgWarHan2.fr3', 'R_KarUzgWarHan2.fr3', 'PRN')
ON DUPLICATE KEY UPDATE Type = 'PRN';

INSERT INTO rep_sekcje (scenario, lp, file, Opis, Params) VALUES
  ('KONTRAH_SERYJNY', 1, 'KontrahPismo.fr3', 'Pismo do kontrahenta',
   'NoStopka=1\nCALL1=SELECT K.*, IF(K.IsoCountryCode = ''PL'', '''', UPPER(C.NAZWA)) AS kraj FROM kontrah K LEFT JOIN Kraje C ON C.idn_kraju = K.IsoCountryCode WHERE K.GUID = ''%s'''),
  ('KONTR_NALEPKI', 1, 'KontrahNalepki.fr3', 'Nalepki adresowe', 'NoStopka=1\nDomysleMarginesy=1'),
  ('KONTR_OSWIADCZENIE', 1, 'KontrahOswiadczenie.fr3', 'Oświadczenie do samofakturowania', 'NoStopka=1'),
  ('KRaportOdbiorcy', 1, 'KontrahRaport.fr3', 'Karta analizy odbiorcy', 'NoStopka=1'),
  ('KontrahPresent_KUWH', 1, 'R_KarUzgWarHan2.fr3', 'Karta uzgodnień warunków handlowych', 'NoStopka=1'),
  ('KontrahPresent_KUWH_Kont', 1, 'R_KarUzgWarHan2.fr3', 'Karta uzgodnień z kontaktami', 'NoStopka=1\nV_ZOsobami=1'),
  ('ObiektyProwizjeHandl', 1, 'Obiekty.fr3', 'Prowizje handlowe obiektów',
   'NoStopka=1\nV_Tytul=Sprzedaż do prowizji handlowych'),
  ('ObiektyWgKierownikow', 1, 'Obiekty.fr3', 'Obiekty według kierowników',
   'NoStopka=1\nV_Tytul=Obiekty według kierowników'),
  ('PRN_KLATKI', 1, 'KontrahKlatki.fr3', 'Etykiety klatek', 'NoStopka=1\nDomysleMarginesy=1'),
  ('PRN_KONTRAHKONTAKT', 1, 'KontrahKontakty.fr3', 'Lista kontaktów', 'NoStopka=1'),
  ('WydrukKartyObiektu', 1, 'KartaObiektu.fr3', 'Karta obiektu', 'NoStopka=1')
ON DUPLICATE KEY UPDATE scenario = rep_sekcje.scenario;

INSERT INTO sys_menu (GUID, miejsceguid, scenario, caption, lp)
WITH entries (place, scenario, caption, lp) AS (VALUES
  ('K_BROWSER', 'KontrahPresent_KUWH_Kont', 'Karta uzgodnień z kontaktami', 3),
  ('K_BROWSER', 'PRN_KLATKI', 'Etykiety klatek', 6)
)
SELECT CONCAT('{', UPPER(UUID()), '}'), e.* FROM entries e
WHERE NOT EXISTS (SELECT 1 FROM sys_menu m WHERE m.miejsceguid = e.place AND m.scenario = e.scenario);

-- What the company serves and sells there.
INSERT INTO sys_menu (GUID, miejsceguid, parentGUID, scenario, caption, lp) VALUES
  ('PRN_K_OBIEKTY', 'K_BROWSER', '', '', 'Obiekty', 7),
  ('PRN_K_OB_KARTA', 'K_BROWSER', 'PRN_K_OBIEKTY', 'WydrukKartyObiektu', 'Karta obiektu', 1),
  ('PRN_K_OB_KIER', 'K_BROWSER', 'PRN_K_OBIEKTY', 'ObiektyWgKierownikow', 'Obiekty według kierowników', 2),
  ('PRN_K_OB_PROW', 'K_BROWSER', 'PRN_K_OBIEKTY', 'ObiektyProwizjeHandl', 'Prowizje handlowe obiektów', 3)
ON DUPLICATE KEY UPDATE GUID = sys_menu.GUID;
