-- Papers of transfers, parcels and shipments: their templates and sections. A company's own templates stay.
INSERT INTO system_files (GUID, FileName, Type) VALUES
  ('KolieZlecenia.fr3', 'KolieZlecenia.fr3', 'PRN'),
  ('PrzekazMW.fr3', 'PrzekazMW.fr3', 'PRN'),
  ('PrzekazMWKorekta.fr3', 'PrzekazMWKorekta.fr3', 'PRN'),
  ('SpedycjaWZ.fr3', 'SpedycjaWZ.fr3', 'PRN')
ON DUPLICATE KEY UPDATE Type = 'PRN';

INSERT INTO rep_sekcje (scenario, lp, file, Params) VALUES
  ('PR_PMW1', 1, 'PrzekazMW.fr3', 'NoStopka=1\nDomysleMarginesy=1\nV_Detale=0\nCALL1=CALL fr_pr_PMW(''PMW1'', ''[GUID]'', '''')'),
  ('PR_PMW2', 1, 'PrzekazMW.fr3', 'NoStopka=1\nDomysleMarginesy=1\nV_Detale=1\nCALL1=CALL fr_pr_PMW(''PMW2'', ''[GUID]'', '''')'),
  ('PR_PMW1Z', 1, 'PrzekazMW.fr3', 'NoStopka=1\nDomysleMarginesy=1\nV_Detale=0\nCALL1=CALL fr_pr_PMW(''PMW1'', '''', ''[GUID]'')'),
  ('PR_PMW2Z', 1, 'PrzekazMW.fr3', 'NoStopka=1\nDomysleMarginesy=1\nV_Detale=1\nCALL1=CALL fr_pr_PMW(''PMW2'', '''', ''[GUID]'')'),
  ('PR_PMWKOR', 1, 'PrzekazMWKorekta.fr3', 'NoStopka=1\nDomysleMarginesy=1\nCALL1=CALL fr_pr_PMW(''PMWKOR'', ''[GUID]'', '''')'),
  ('PR_WKOL', 1, 'KolieZlecenia.fr3', 'NoStopka=1\nDomysleMarginesy=1')
ON DUPLICATE KEY UPDATE file = IF(rep_sekcje.file = '', VALUES(file), rep_sekcje.file);

-- The delivery note in three layouts, in the receiver's language.
INSERT INTO rep_sekcje (scenario, lp, file, Params)
WITH words (lang, words) AS (VALUES
  ('PL', 'T_Tytul=Wydanie na zewnątrz nr\nT_Data=Data\nT_Zlecenie=Zlecenie\nT_Kontrakt=Nr kontraktu\nT_Nabywca=Nabywca\nT_Odbiorca=Odbiorca\nT_Pojazd=Nr samochodu\nT_Osoba=Odbiera\nT_Przekladki=Przekładki (m3)\nT_Opakowania=Opakowania zwrotne\nT_Kolia=Kolia nr\nT_Rysunek=Rysunek\nT_Element=Element\nT_Nazwa=Nazwa\nT_Sztuk=Sztuk\nT_MasaJedn=Masa szt. (kg)\nT_Dlugosc=Długość (m)\nT_Masa=Masa (kg)\nT_Razem=Razem\nT_Kolie=Liczba kolii\nT_MasaKolii=Masa kolii (kg)\nT_Komisja=Komisja\nT_Wystawil=wystawił(a)\nT_Odebral=odebrał(a)'),
  ('EN', 'T_Tytul=Delivery note no.\nT_Data=Date\nT_Zlecenie=Order\nT_Kontrakt=Contract no.\nT_Nabywca=Buyer\nT_Odbiorca=Consignee\nT_Pojazd=Vehicle no.\nT_Osoba=Received by\nT_Przekladki=Spacers (m3)\nT_Opakowania=Returnable packaging\nT_Kolia=Parcel no.\nT_Rysunek=Drawing\nT_Element=Member\nT_Nazwa=Description\nT_Sztuk=Pieces\nT_MasaJedn=Unit mass (kg)\nT_Dlugosc=Length (m)\nT_Masa=Mass (kg)\nT_Razem=Total\nT_Kolie=Parcels\nT_MasaKolii=Mass of parcels (kg)\nT_Komisja=Committee\nT_Wystawil=issued by\nT_Odebral=received by'),
  ('DE', 'T_Tytul=Lieferschein Nr.\nT_Data=Datum\nT_Zlecenie=Auftrag\nT_Kontrakt=Vertrag Nr.\nT_Nabywca=Käufer\nT_Odbiorca=Empfänger\nT_Pojazd=Fahrzeug\nT_Osoba=Abnehmer\nT_Przekladki=Zwischenlagen (m3)\nT_Opakowania=Mehrwegverpackung\nT_Kolia=Kollo Nr.\nT_Rysunek=Zeichnung\nT_Element=Bauteil\nT_Nazwa=Bezeichnung\nT_Sztuk=Stück\nT_MasaJedn=Stückmasse (kg)\nT_Dlugosc=Länge (m)\nT_Masa=Masse (kg)\nT_Razem=Summe\nT_Kolie=Kolli\nT_MasaKolii=Masse der Kolli (kg)\nT_Komisja=Kommission\nT_Wystawil=ausgestellt von\nT_Odebral=empfangen von')
),
notes (scenario, lang, layout, kind, grouped) AS (VALUES
  ('PR_WZM', 'PL', 'E', 'WZM', 1), ('PR_WZM2_PL', 'PL', 'K', 'WZM', 0),
  ('PR_WZM_EN', 'EN', 'E', 'WZM', 1), ('PR_WZM2_EN', 'EN', 'K', 'WZM', 0), ('PR_WZM3_EN', 'EN', 'N', 'WZM3', 0),
  ('PR_WZM_DE', 'DE', 'E', 'WZM', 1), ('PR_WZM2_DE', 'DE', 'K', 'WZM', 0), ('PR_WZM3_DE', 'DE', 'N', 'WZM3', 0)
)
SELECT scenario, 1, 'SpedycjaWZ.fr3',
       CONCAT('NoStopka=1\nDomysleMarginesy=1\nV_Uklad=', layout, '\nCALL1=CALL fr_pr_SPED(''', kind, ''', ''[GUID]'', ', grouped, ', '''')\n', words)
FROM notes JOIN words USING (lang)
ON DUPLICATE KEY UPDATE file = IF(rep_sekcje.file = '', VALUES(file), rep_sekcje.file);
