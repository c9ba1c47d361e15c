-- Printouts of trade and warehouse documents, cash documents and orders: who prints them, their templates, and the
-- sections of those whose papers belong together. The others have the template of their kind.
UPDATE rep_scenariusze SET Prezenter = 'STZTMGZM'
WHERE Prezenter = '' AND (GUID LIKE 'STZTMGZM\_%' OR GUID IN ('STPRN_MAGAZYNOWY', 'STPRN_PARAGON', 'STPRN_PARAGON_I_DOKUMENT',
  'STPRN_RFV_Specyfikacja', 'R_KPKW', 'OP_ZEST_DLA_KIEROWCOW', 'PR_ETYKIETYPALET', 'ROZPISKA_AKWIZYTORA', 'CALL_KROJCZY', 'CALL_KROJCZY2'));

INSERT INTO system_files (GUID, FileName, Type)
WITH templates (name) AS (VALUES
  ('RFV.fr3'), ('RFV_1L.fr3'), ('R_FVCorr.fr3'), ('R_FVCorrWal.fr3'), ('R_FVCorr_1L.fr3'), ('R_KPKW.fr3'), ('R_Inwentaryzacja.fr3'), ('R_KPiR.fr3'),
  ('R_KPiRDzienne.fr3'), ('R_KPiRRoczne.fr3'), ('R_Mg.fr3'),
  ('R_Mg_BC.fr3'), ('R_Mg_CE.fr3'), ('R_PZ.fr3'), ('R_Paragon.fr3'), ('R_RW.fr3'), ('R_RachUpr.fr3'), ('R_Rachunek.fr3'),
  ('R_WZ.fr3'), ('R_ZM.fr3'), ('R_ZM1L.fr3'), ('R_ZM_BC.fr3'))
SELECT name, name, 'PRN' FROM templates WHERE TRUE
ON DUPLICATE KEY UPDATE Type = 'PRN';

-- A section that was waiting for its template gets it; the company's own stays.
INSERT INTO rep_sekcje (scenario, lp, file, Sekcja, Copies, PrintWithPrev, ShowDialog, Opis, Params) VALUES
  ('STZTMGZM_FV_DEFAULT', 1, 'RFV_1L.fr3', 'ORG', 1, 0, 1, 'Faktura', 'NoStopka=1'),
  ('STZTMGZM_FV_DEFAULT', 2, 'RFV_1L.fr3', 'COPY', -1, 1, 0, 'Faktura - kopia', 'NoStopka=1'),
  ('STZTMGZM_FV_DEFAULT', 3, 'R_WZ.fr3', 'MAG', -1, 1, 0, 'Dokument WZ do faktury', 'NoStopka=1\nV_MG=1'),
  ('STZTMGZM_FV_DEFAULT', 4, 'R_KPKW.fr3', 'KP', 0, 1, 0, 'Dowód wpłaty do faktury', 'NoStopka=1'),
  ('STPRN_PARAGON_I_DOKUMENT', 1, 'R_Paragon.fr3', 'ORG', 1, 0, 1, 'Potwierdzenie sprzedaży', 'NoStopka=1'),
  ('R_KPKW', 1, 'R_KPKW.fr3', 'ORG', 1, 0, 1, 'Dowód kasowy', 'NoStopka=1'),
  ('STZTMGZM_KPIR', 1, 'R_KPiR.fr3', '', 1, 0, 1, 'Księga przychodów i rozchodów', 'NoStopka=1'),
  ('STZTMGZM_KPIR2', 1, 'R_KPiR.fr3', '', 1, 0, 1, 'Księga przychodów i rozchodów', 'NoStopka=1'),
  ('STZTMGZM_KPIR2016_narast', 1, 'R_KPiR.fr3', '', 1, 0, 1, 'Księga narastająco', 'NoStopka=1'),
  ('STZTMGZM_KPIR_KR', 1, 'R_KPiRDzienne.fr3', '', 1, 0, 1, 'Zestawienie dzienne księgi', 'NoStopka=1'),
  ('STZTMGZM_KPIR_ROCZNE', 1, 'R_KPiRRoczne.fr3', '', 1, 0, 1, 'Zestawienie roczne księgi', 'NoStopka=1'),
  ('STZTMGZM_KPIR_ROCZNE2', 1, 'R_KPiRRoczne.fr3', '', 1, 0, 1, 'Zestawienie roczne księgi', 'NoStopka=1')
ON DUPLICATE KEY UPDATE PrintWithPrev = IF(rep_sekcje.file = '', VALUES(PrintWithPrev), rep_sekcje.PrintWithPrev),
  ShowDialog = IF(rep_sekcje.file = '', VALUES(ShowDialog), rep_sekcje.ShowDialog),
  Params = IF(rep_sekcje.file = '', VALUES(Params), rep_sekcje.Params),
  Opis = IF(rep_sekcje.file = '', VALUES(Opis), rep_sekcje.Opis),
  file = IF(rep_sekcje.file = '', VALUES(file), rep_sekcje.file);

-- What templates say to customers abroad. A company's own words stay.
INSERT INTO lang_translations (GUID, to_lang, fromstr, tostr)
WITH words (pl, en, de) AS (VALUES
  ('Faktura VAT', 'Invoice', 'Rechnung'),
  ('Faktura korygująca VAT', 'Credit note', 'Korrekturrechnung'),
  ('Faktura pro forma', 'Pro forma invoice', 'Proforma-Rechnung'),
  ('Oferta', 'Offer', 'Angebot'),
  ('Potwierdzenie zamówienia', 'Order confirmation', 'Auftragsbestätigung'),
  ('Zamówienie', 'Order', 'Bestellung'),
  ('Wydanie zewnętrzne WZ', 'Delivery note', 'Lieferschein'),
  ('ORYGINAŁ', 'ORIGINAL', 'ORIGINAL'),
  ('KOPIA', 'COPY', 'KOPIE'),
  ('Miejsce i data wystawienia', 'Place and date of issue', 'Ort und Datum'),
  ('Data sprzedaży', 'Date of sale', 'Lieferdatum'),
  ('Termin realizacji', 'Delivery date', 'Liefertermin'),
  ('Numer u zamawiającego', 'Your order number', 'Ihre Bestellnummer'),
  ('Sposób zapłaty', 'Payment', 'Zahlungsart'),
  ('Przelew', 'Bank transfer', 'Überweisung'),
  ('Przelew %d dni', 'Bank transfer, %d days', 'Überweisung, %d Tage'),
  ('Przedpłata', 'Prepayment', 'Vorkasse'),
  ('Gotówka', 'Cash', 'Bar'),
  ('Płatne do', 'Due date', 'Zahlbar bis'),
  ('Sprzedawca', 'Seller', 'Verkäufer'),
  ('Nabywca', 'Buyer', 'Käufer'),
  ('NIP', 'VAT ID', 'USt-IdNr.'),
  ('Dostawca', 'Supplier', 'Lieferant'),
  ('Zamawiający', 'Customer', 'Auftraggeber'),
  ('Lp.', 'No.', 'Nr.'),
  ('Nazwa', 'Name', 'Bezeichnung'),
  ('Nazwa towaru lub usługi', 'Description', 'Bezeichnung'),
  ('Ilość', 'Quantity', 'Menge'),
  ('J.m.', 'Unit', 'Einh.'),
  ('Cena', 'Price', 'Preis'),
  ('Cena netto', 'Net price', 'Preis netto'),
  ('Cena brutto', 'Gross price', 'Preis brutto'),
  ('Rabat', 'Discount', 'Rabatt'),
  ('Wartość', 'Value', 'Wert'),
  ('Wartość netto', 'Net value', 'Netto'),
  ('Wartość brutto', 'Gross value', 'Brutto'),
  ('Kwota VAT', 'VAT amount', 'MwSt.'),
  ('Razem', 'Total', 'Summe'),
  ('w tym', 'of which', 'davon'),
  ('w przeliczeniu na PLN', 'in PLN', 'in PLN'),
  ('Rachunek bankowy', 'Bank account', 'Bankverbindung'),
  ('Do zapłaty', 'To pay', 'Zu zahlen'),
  ('Do zwrotu', 'To be refunded', 'Gutschrift'),
  ('Należność ogółem', 'Total due', 'Gesamtbetrag'),
  ('Słownie', 'In words', 'In Worten'),
  ('Kurs', 'Exchange rate', 'Wechselkurs'),
  ('tabela', 'table', 'Tabelle'),
  ('z dnia', 'of', 'vom'),
  ('z', 'of', 'von'),
  ('Strona', 'Page', 'Seite'),
  ('ciąg dalszy', 'continued', 'Fortsetzung'),
  ('było', 'was', 'alt'),
  ('jest', 'is', 'neu'),
  ('zmiana', 'change', 'Differenz'),
  ('dawniej', 'formerly', 'bisher'),
  ('Przyczyna korekty', 'Reason', 'Grund'),
  ('Podatek zmniejszono o kwotę', 'Tax reduced by', 'Steuer vermindert um'),
  ('Podatek zwiększono o kwotę', 'Tax increased by', 'Steuer erhöht um'),
  ('Uwagi', 'Remarks', 'Bemerkungen'),
  ('Warunki dostawy', 'Terms of delivery', 'Lieferbedingungen'),
  ('Spedycja', 'Carrier', 'Spedition'),
  ('Dokumenty WZ', 'Delivery notes', 'Lieferscheine'),
  ('Zwolnienie od podatku', 'Exempt from tax', 'Steuerbefreiung'),
  ('Nowy środek transportu', 'New means of transport', 'Neues Fahrzeug'),
  ('Zamówienia', 'Orders', 'Bestellungen'),
  ('Masa', 'Weight', 'Gewicht'),
  ('Z magazynu', 'From warehouse', 'Aus Lager'),
  ('Do magazynu', 'To warehouse', 'In Lager'),
  ('wystawił', 'issued by', 'ausgestellt von'),
  ('sprawdził', 'checked by', 'geprüft von'),
  ('pobrał', 'received by', 'erhalten von'),
  ('potwierdził', 'confirmed by', 'bestätigt von'),
  ('Podpis osoby upoważnionej do wystawienia faktury', 'Signature of the seller', 'Unterschrift des Verkäufers'),
  ('Podpis osoby upoważnionej do otrzymania faktury', 'Signature of the buyer', 'Unterschrift des Käufers'),
  ('Wewnątrzwspólnotowa dostawa towarów, stawka VAT 0%', 'Intra-Community supply of goods, VAT 0%', 'Innergemeinschaftliche Lieferung, MwSt. 0%'),
  ('Mechanizm podzielonej płatności', 'Split payment mechanism', 'Split-Payment-Verfahren'))
SELECT CONCAT('{', UPPER(UUID()), '}'), 'en', pl, en FROM words
UNION ALL SELECT CONCAT('{', UPPER(UUID()), '}'), 'de', pl, de FROM words
ON DUPLICATE KEY UPDATE GUID = lang_translations.GUID;
