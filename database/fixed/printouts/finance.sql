-- Printouts of settlements, cash desks, banks and VAT registers.
INSERT INTO rep_scenariusze (GUID, nazwa, Prezenter) VALUES
  ('ROZRACH_OTWARTE', 'Nierozliczone dokumenty kontrahenta', 'ROZRACH'),
  ('RAPKAS', 'Raport kasowy, wyciąg bankowy', 'CALL'),
  ('REJ_VAT', 'Rejestr VAT', 'REJVAT')
ON DUPLICATE KEY UPDATE GUID = rep_scenariusze.GUID;

INSERT INTO system_files (GUID, FileName, Type) VALUES
  ('RapKas.fr3', 'RapKas.fr3', 'PRN'),
  ('RejestrVat.fr3', 'RejestrVat.fr3', 'PRN'),
  ('RozrachOtwarte.fr3', 'RozrachOtwarte.fr3', 'PRN')
ON DUPLICATE KEY UPDATE Type = 'PRN';

INSERT INTO rep_sekcje (scenario, lp, file, Opis, Params) VALUES
  ('ROZRACH_OTWARTE', 1, 'RozrachOtwarte.fr3', 'Nierozliczone dokumenty kontrahenta',
   'NoStopka=1\nCALL1=CALL fr_kelt_rozrach(''OTWARTE'', ''[GUID]'', ''[Scenario]'', ''#DZIEN#'', '''', '''', '''')'),
  ('RAPKAS', 1, 'RapKas.fr3', 'Raport kasowy, wyciąg bankowy',
   'NoStopka=1\nCALL1=CALL fr_kelt_kasa(''RAPORT'', ''[GUID]'', ''[Scenario]'', '''', '''', '''', '''')'),
  ('REJ_VAT', 1, 'RejestrVat.fr3', 'Rejestr VAT', 'NoStopka=1')
ON DUPLICATE KEY UPDATE scenario = rep_sekcje.scenario;

INSERT INTO sys_menu (GUID, miejsceguid, scenario, caption, lp)
WITH entries (place, scenario, caption, lp) AS (VALUES
  ('RO_BROWSER', 'ROZRACH_OTWARTE', 'Nierozliczone dokumenty kontrahenta', 1),
  ('KS_BROWSER', 'RAPKAS', 'Raport', 1),
  ('RV_BROWSER', 'REJ_VAT', 'Rejestr VAT', 1)
)
SELECT CONCAT('{', UPPER(UUID()), '}'), e.* FROM entries e
WHERE NOT EXISTS (SELECT 1 FROM sys_menu m WHERE m.miejsceguid = e.place AND m.scenario = e.scenario);

-- What they say to payers abroad. A company's own words stay.
INSERT INTO lang_translations (GUID, to_lang, fromstr, tostr)
WITH words (pl, en, de) AS (VALUES
  ('Nierozliczone dokumenty', 'Open items', 'Offene Posten'),
  ('Stan na', 'As of', 'Stand vom'),
  ('Kwoty dodatnie prosimy zapłacić, ujemne należą się Państwu.', 'Positive amounts are payable to us, negative ones are due to you.',
   'Positive Beträge sind an uns zu zahlen, negative stehen Ihnen zu.'),
  ('Nie ma nierozliczonych dokumentów.', 'There are no open items.', 'Es gibt keine offenen Posten.'),
  ('Dokument', 'Document', 'Beleg'),
  ('Numer', 'Number', 'Nummer'),
  ('Wystawiony', 'Issued', 'Datum'),
  ('Opóźn.', 'Days late', 'Verzug'),
  ('Kwota', 'Amount', 'Betrag'),
  ('Pozostało', 'Open', 'Offen'),
  ('Po terminie', 'Overdue', 'Überfällig'),
  ('Należność', 'Receivable', 'Forderung'),
  ('Zobowiązanie', 'Payable', 'Verbindlichkeit'),
  ('Nota odsetkowa', 'Interest note', 'Zinsrechnung'),
  ('Dowód wpłaty KP', 'Cash received', 'Bareinzahlung'),
  ('Dowód wypłaty KW', 'Cash paid out', 'Barauszahlung'),
  ('Wpływ na rachunek', 'Bank receipt', 'Zahlungseingang'),
  ('Wypłata z rachunku', 'Bank payment', 'Zahlungsausgang'))
SELECT CONCAT('{', UPPER(UUID()), '}'), 'en', pl, en FROM words
UNION ALL SELECT CONCAT('{', UPPER(UUID()), '}'), 'de', pl, de FROM words
ON DUPLICATE KEY UPDATE GUID = lang_translations.GUID;
