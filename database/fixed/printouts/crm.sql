-- Printouts of events: their templates and sections. What they are called stands with the other scenarios.
INSERT INTO system_files (GUID, FileName, `Type`) VALUES
  ('R_CRMListaOfert.fr3', 'R_CRMListaOfert.fr3', 'PRN'),
  ('R_CRMPlanTygodnia.fr3', 'R_CRMPlanTygodnia.fr3', 'PRN'),
  ('R_CRMKartaZadania.fr3', 'R_CRMKartaZadania.fr3', 'PRN'),
  ('R_CRMWyjazd.fr3', 'R_CRMWyjazd.fr3', 'PRN')
ON DUPLICATE KEY UPDATE GUID = system_files.GUID;

INSERT INTO rep_sekcje (scenario, lp, file, Sekcja, Copies, Params)
WITH sections (scenario, file) AS (VALUES
  ('CRM_PRN_OFERTA_NEW', 'R_Oferta.fr3'),
  ('CRM_REKLAMACJA', 'R_CRMReklamacja.fr3'),
  ('CRM_REKLAMACJADOST', 'R_CRMReklamacja.fr3'),
  ('CRM_RAP_PLAN_TYG', 'R_CRMPlanTygodnia.fr3'),
  ('CRM_KARTZA_ZADANIA', 'R_CRMKartaZadania.fr3'),
  ('CRM_LISTAOFERT', 'R_CRMListaOfert.fr3'),
  ('CRMWniosWystPolWyjSluzb', 'R_CRMWyjazd.fr3')
)
SELECT scenario, 1, file, '', 1, 'NoStopka=1\nDomysleMarginesy=1' FROM sections s
WHERE NOT EXISTS (SELECT 1 FROM rep_sekcje r WHERE r.scenario = s.scenario);

-- These pages have a footer and margins of their own.
UPDATE rep_sekcje SET Params = 'NoStopka=1\nDomysleMarginesy=1'
WHERE Params = '' AND scenario IN ('CRM_PRN_KONTRAKT_ZLECENIE', 'CRM_PRN_MULTIORDER', 'CRM_PRN_OFERTA', 'CRM_PRN_REKLAMACJA',
                                   'CRM_PRN_SINGLEORDER', 'CRM_PRN_ZLECENIE');

-- What offers say to customers abroad, beside the words that all documents have.
INSERT INTO lang_translations (GUID, to_lang, fromstr, tostr)
WITH words (pl, en, de) AS (VALUES
  ('Oferta ważna do', 'Valid until', 'Gültig bis'),
  ('Oferent', 'Offered by', 'Anbieter'),
  ('Adresat', 'Offered to', 'Empfänger'),
  ('Do rąk', 'Attn.', 'z. Hd.'),
  ('Wartość oferty netto', 'Total net value', 'Gesamtwert netto'),
  ('Podatek VAT', 'VAT', 'MwSt.'),
  ('brutto', 'gross', 'brutto'),
  ('Dostawa', 'Delivery', 'Lieferung'),
  ('Gwarancja', 'Warranty', 'Garantie'),
  ('Ustalenia dodatkowe', 'Further terms', 'Weitere Bedingungen'),
  ('Załączniki', 'Attachments', 'Anlagen'),
  ('ofertę sporządził', 'offer made by', 'Angebot erstellt von'),
  ('na zamówieniu prosimy powołać się na numer niniejszej oferty', 'please quote the number of this offer in your order',
   'bitte geben Sie bei Bestellung die Nummer dieses Angebots an'),
  ('w przypadku jakichkolwiek pytań prosimy o kontakt z osobą, która sporządziła ofertę',
   'should you have any questions, please contact the person who made this offer',
   'bei Fragen wenden Sie sich bitte an die Person, die das Angebot erstellt hat'),
  ('koniec oferty', 'end of offer', 'Ende des Angebots'))
SELECT CONCAT('{', UPPER(UUID()), '}'), 'en', pl, en FROM words
UNION ALL SELECT CONCAT('{', UPPER(UUID()), '}'), 'de', pl, de FROM words
ON DUPLICATE KEY UPDATE GUID = lang_translations.GUID;
