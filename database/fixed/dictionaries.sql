-- VAT rates; the numbers are fixed.
INSERT INTO erp_vat (country_code, ID, `Value`, name, shortname, visible, not_used, PrevYear, IdOrder, IDFiskalny) VALUES
  ('PL', 0, 0.22, 'Stawka 22%', '22 %', 0, 0, 2010, '20', ''),
  ('PL', 1, 0.07, 'Stawka 7%', '7 %', 0, 0, 2010, '21', ''),
  ('PL', 2, 0, 'Stawka 0%', '0 %', 1, 0, 0, '04', 'D'),
  ('PL', 3, 0, 'Zwolniony', 'Zwolniony', 1, 0, 0, '05', 'E'),
  ('PL', 4, 0.03, 'Stawka 3%', '3 %', 0, 0, 2010, '22', ''),
  ('PL', 5, 0, 'Nie podlega opodat.', 'Nie podlega', 1, 0, 0, '06', ''),
  ('PL', 6, 0.12, 'Stawka 12%', '12 %', 0, 1, 0, '23', ''),
  ('PL', 7, 0.06, 'Stawka 6%', '6 %', 0, 0, 2010, '24', ''),
  ('PL', 8, 0.05, 'Stawka 5%', '5 %', 1, 0, 0, '03', 'C'),
  ('PL', 15, 0.23, 'Stawka 23%', '23 %', 1, 0, 0, '01', 'A'),
  ('PL', 16, 0.08, 'Stawka 8%', '8 %', 1, 0, 0, '02', 'B')
ON DUPLICATE KEY UPDATE country_code = erp_vat.country_code;

-- Units with fixed numbers.
INSERT INTO Jednostki (idn, Nazwa, Opis, precyzja, Nazwa1, EDI_index) VALUES
  (1, 'szt', 'sztuka', 0, 'pcs', 'PCE'),
  (2, 'kg', 'kilogram', 3, 'kg', 'KGM'),
  (3, 'godz', 'godzina', 2, 'h', 'HUR'),
  (14, 'm', 'metr', 2, 'm', 'MTR'),
  (20, 'opak', 'opakowanie', 0, 'pack', 'PK')
ON DUPLICATE KEY UPDATE idn = Jednostki.idn;

-- Ways of payment with fixed numbers; %d stands for the days.
INSERT INTO platnosc (idn, nazwa, dni, rodzaj) VALUES
  (1, 'Przelew %d dni', 14, 1),
  (2, 'Gotówka', 0, 0),
  (4, 'Dopłata', 0, 1),
  (40, 'Dyskonto wierzytelności', 0, 1)
ON DUPLICATE KEY UPDATE idn = platnosc.idn;

-- Currencies by their numeric codes; 0 is the home currency.
INSERT INTO waluty (IDN, NazwaWaluty, Symbol, Opis, Factor, kurs, Flaga) VALUES
  (0, 'PLN', 'PLN', 'Złoty polski', 1, 1, 1),
  (36, 'AUD', 'AUD', 'Dolar australijski', 1, 0, 16),
  (124, 'CAD', 'CAD', 'Dolar kanadyjski', 1, 0, 15),
  (156, 'CNY', 'CNY', 'Yuan renminbi', 1, 0, 14),
  (203, 'CZK', 'CZK', 'Korona czeska', 1, 0, 6),
  (208, 'DKK', 'DKK', 'Korona duńska', 1, 0, 7),
  (348, 'HUF', 'HUF', 'Forint węgierski', 100, 0, 10),
  (392, 'JPY', 'JPY', 'Jen japoński', 100, 0, 13),
  (578, 'NOK', 'NOK', 'Korona norweska', 1, 0, 9),
  (752, 'SEK', 'SEK', 'Korona szwedzka', 1, 0, 8),
  (756, 'CHF', 'CHF', 'Frank szwajcarski', 1, 0, 5),
  (826, 'GBP', 'GBP', 'Funt szterling', 1, 0, 4),
  (840, 'USD', 'USD', 'Dolar amerykański', 1, 0, 3),
  (946, 'RON', 'RON', 'Lej rumuński', 1, 0, 12),
  (949, 'TRY', 'TRY', 'Lira turecka', 1, 0, 17),
  (978, 'EUR', 'EUR', 'Euro', 1, 0, 2),
  (980, 'UAH', 'UAH', 'Hrywna ukraińska', 1, 0, 11)
ON DUPLICATE KEY UPDATE IDN = waluty.IDN;

INSERT INTO tabele_kursowe (idn, nazwa) VALUES
  (0, 'Tabela podstawowa')
ON DUPLICATE KEY UPDATE idn = tabele_kursowe.idn;

-- The home currency needs its rate in every table.
INSERT INTO kursy (idnwaluty, idn_tab_kurs, data, kurs, currkurs) VALUES
  (0, 0, '2000-01-01', 1, 1)
ON DUPLICATE KEY UPDATE idnwaluty = kursy.idnwaluty;

INSERT INTO Magazyny (IdnMagazynu, Opis, symbol, grupa, primarymag, param5, areaGUID) VALUES
  (1, 'Magazyn główny', 'MG', 1, 1, '', ''),
  (201, 'Narzędziownia', 'NRZ', 201, 0, 'NRZ', 'narz01')
ON DUPLICATE KEY UPDATE IdnMagazynu = Magazyny.IdnMagazynu;

-- Places; work goes to NoName when a card is past its deadline.
INSERT INTO erp_area_nodes (GUID, ParentGUID, `Type`, Symbol, Nazwa) VALUES
  ('FIRMA', '', 'W', 'FIRMA', 'Firma'),
  ('narz01', 'FIRMA', 'MAG', 'NARZ', 'Narzędziownia'),
  ('NoName', 'FIRMA', 'G', 'NoName', 'Bez przydziału')
ON DUPLICATE KEY UPDATE GUID = erp_area_nodes.GUID;

-- Departments; the keys are bands of production statements.
INSERT INTO erp_division_schema (GUID, ParentGUID, `Type`, Symbol, Nazwa) VALUES
  ('FIRMA', '', '-', 'FIRMA', 'Firma'),
  ('KOO', 'FIRMA', 'WPROD', 'KOO', 'Kooperacja'),
  ('MWG', 'FIRMA', 'WPROD', 'MWG', 'Magazyn wyrobów gotowych'),
  ('W-1', 'FIRMA', 'WPROD', 'W-1', 'Wydział W-1'),
  ('W-2', 'FIRMA', 'WPROD', 'W-2', 'Wydział W-2'),
  ('W-3', 'FIRMA', 'WPROD', 'W-3', 'Wydział W-3'),
  ('W-4', 'FIRMA', 'WPROD', 'W-4', 'Wydział W-4'),
  ('W-5', 'FIRMA', 'WPROD', 'W-5', 'Wydział W-5'),
  ('W-6', 'FIRMA', 'WPROD', 'W-6', 'Wydział W-6'),
  ('W-7', 'FIRMA', 'WPROD', 'W-7', 'Wydział W-7')
ON DUPLICATE KEY UPDATE GUID = erp_division_schema.GUID;

-- Roots of the trees of goods, contractors and industries.
INSERT INTO TreeDict (Id, Symbol, SubSymbol, Opis, GUID) VALUES
  (300, '*', '', 'Klasyfikacja', '1'),
  (400, 'Wszystkie', '', 'Klasy kontrahentów', 'K1'),
  (600, 'Wszystkie', '', 'Branże', 'B1')
ON DUPLICATE KEY UPDATE Id = TreeDict.Id;

-- Goods without a brand.
INSERT INTO marki (Idn, nazwa) VALUES
  (1, '')
ON DUPLICATE KEY UPDATE Idn = marki.Idn;

INSERT INTO powody_korekty (idn, nazwa) VALUES
  (1, 'Inne')
ON DUPLICATE KEY UPDATE idn = powody_korekty.idn;

-- How one contractor is related to another.
INSERT INTO kontrah_self_links_def (ID_rel, LP, Opis) VALUES
  (1, 1, 'jest spółką zależną od'), (2, 2, 'jest podwykonawcą dla'), (3, 3, 'polecił nam')
ON DUPLICATE KEY UPDATE ID_rel = kontrah_self_links_def.ID_rel;

-- States of goods cards.
INSERT INTO status_zapisu (rodzaj, idn, nazwa, niewidoczny) VALUES
  (0, 1, 'Aktywny', 0),
  (0, 2, 'Wycofany', 1)
ON DUPLICATE KEY UPDATE rodzaj = status_zapisu.rodzaj;

-- The value "none" of every category column of contractors (0) and goods (1).
INSERT INTO katcols (typ, colnr) VALUES
  (0, 1), (0, 2), (0, 3), (0, 4), (0, 5),
  (1, 1), (1, 2), (1, 3), (1, 4), (1, 5)
ON DUPLICATE KEY UPDATE typ = katcols.typ;

-- Folders of dictionaries.
INSERT INTO kategorie_def (GUID, ParentGUID, Symbol, Nazwa, Path, Rodzaj_Kat) VALUES
  ('SLOWPRW 1', 'ALL', 'Słowniki', 'Słowniki', 'Słowniki', 'SLOWPRW'),
  ('ASORTYMENT', 'SLOWPRW 1', 'Asortyment', 'Asortyment', 'Słowniki|Asortyment', 'SLOWPRW'),
  ('KategorieKolumnowe0', 'SLOWPRW 1', 'Kategorie kontrahentów', 'Kategorie kontrahentów', 'Słowniki|Kategorie kontrahentów', 'SLOWPRW'),
  ('KategorieKolumnowe1', 'SLOWPRW 1', 'Kategorie towarów', 'Kategorie towarów', 'Słowniki|Kategorie towarów', 'SLOWPRW'),
  ('KategorieKolumnowe4', 'SLOWPRW 1', 'Kategorie planu kont', 'Kategorie planu kont', 'Słowniki|Kategorie planu kont', 'SLOWPRW'),
  ('KategorieKolumnowe5', 'SLOWPRW 1', 'Kategorie dokumentów', 'Kategorie dokumentów', 'Słowniki|Kategorie dokumentów', 'SLOWPRW'),
  ('KategorieKolumnowe6', 'SLOWPRW 1', 'Kategorie zapisów księgowych', 'Kategorie zapisów księgowych', 'Słowniki|Kategorie zapisów księgowych', 'SLOWPRW'),
  ('KategorieKolumnowe7', 'SLOWPRW 1', 'Kategorie zamówień', 'Kategorie zamówień', 'Słowniki|Kategorie zamówień', 'SLOWPRW'),
  ('KategorieKolumnowe8', 'SLOWPRW 1', 'Kategorie osób', 'Kategorie osób', 'Słowniki|Kategorie osób', 'SLOWPRW')
ON DUPLICATE KEY UPDATE GUID = kategorie_def.GUID;

-- Values of the small code lists.
INSERT INTO slowniki_pierwotne (Slownik_GUID, `Value`, MasterKey, DisplayValue, lp, ParamExtra, param1, param3, param4, `System`, poziom_upr) VALUES
  ('ADR_TYPE', 'F', 'kontrah', 'Adres główny', '', '', '', '', '', 0, 0),
  ('ADR_TYPE', 'K', 'kontrah', 'Adres korespondencyjny', '', '', '', '', '', 0, 0),
  ('ADR_TYPE', 'D', 'erp_area_nodes', 'Adres dostawy', '', '', '', '', '', 0, 0),
  ('ADR_TYPE', 'O', 'erp_area_nodes', 'Adres odbioru', '', '', '', '', '', 0, 0),
  ('ADR_TYPE', 'M', 'osoby', 'Adres zamieszkania', '', '', '', '', '', 0, 0),
  ('ADR_TYPE', 'Z', 'osoby', 'Adres zameldowania', '', '', '', '', '', 0, 0),
  ('CZAS_OCZEK_ZAM', '0', '', 'od ręki', '01', '', '', '', '', 0, 0),
  ('CZAS_OCZEK_ZAM', '7', '', 'do 7 dni', '02', '', '', '', '', 0, 0),
  ('CZAS_OCZEK_ZAM', '14', '', 'do 14 dni', '03', '', '', '', '', 0, 0),
  ('CZAS_OCZEK_ZAM', '30', '', 'do 30 dni', '04', '', '', '', '', 0, 0),
  ('FormaPrawna', '0', '', 'nie podano', '', '', '', '', '', 0, 0),
  ('FormaPrawna', '1', '', 'osoba fizyczna', '', '', '', '', '', 0, 0),
  ('FormaPrawna', '2', '', 'spółka cywilna', '', '', '', '', '', 0, 0),
  ('FormaPrawna', '3', '', 'spółka jawna', '', '', '', '', '', 0, 0),
  ('FormaPrawna', '4', '', 'sp. z o.o.', '', '', '', '', '', 0, 0),
  ('FormaPrawna', '5', '', 'spółka akcyjna', '', '', '', '', '', 0, 0),
  ('FormaPrawna', '9', '', 'inna', '', '', '', '', '', 0, 0),
  ('JPK_TYP_S', 'RO', '', 'RO', '01', '', '', '', '', 0, 0),
  ('JPK_TYP_S', 'WEW', '', 'WEW', '02', '', '', '', '', 0, 0),
  ('JPK_TYP_S', 'FP', '', 'FP', '03', '', '', '', '', 0, 0),
  ('JPK_TYP_Z', 'MK', '', 'MK', '01', '', '', '', '', 0, 0),
  ('JPK_TYP_Z', 'VAT_RR', '', 'VAT_RR', '02', '', '', '', '', 0, 0),
  ('JPK_TYP_Z', 'WEW', '', 'WEW', '03', '', '', '', '', 0, 0),
  ('JPKFLAGS', 'SW', '', 'SW - Sprzedaż wysyłkowa z terytorium kraju', '01', '', '', '', '', 0, 0),
  ('JPKFLAGS', 'EE', '', 'EE - Usługi telekomunikacyjne, nadawcze i elektroniczne', '02', '', '', '', '', 0, 0),
  ('JPKFLAGS', 'TP', '', 'TP - Powiązania między nabywcą a dostawcą', '03', '', '', '', '', 0, 0),
  ('JPKFLAGS', 'TT_WNT', '', 'TT_WNT - Wewnątrzwspólnotowe nabycie w procedurze trójstronnej', '04', '', '', '', '', 0, 0),
  ('JPKFLAGS', 'TT_D', '', 'TT_D - Dostawa poza terytorium kraju w procedurze trójstronnej', '05', '', '', '', '', 0, 0),
  ('JPKFLAGS', 'MR_T', '', 'MR_T - Usługi turystyki opodatkowane od marży', '06', '', '', '', '', 0, 0),
  ('JPKFLAGS', 'MR_UZ', '', 'MR_UZ - Towary używane, dzieła sztuki i antyki opodatkowane od marży', '07', '', '', '', '', 0, 0),
  ('JPKFLAGS', 'I_42', '', 'I_42 - Dostawa po imporcie w procedurze celnej 42', '08', '', '', '', '', 0, 0),
  ('JPKFLAGS', 'I_63', '', 'I_63 - Dostawa po imporcie w procedurze celnej 63', '09', '', '', '', '', 0, 0),
  ('JPKFLAGS', 'B_SPV', '', 'B_SPV - Transfer bonu jednego przeznaczenia', '10', '', '', '', '', 0, 0),
  ('JPKFLAGS', 'B_SPV_DOSTAWA', '', 'B_SPV_DOSTAWA - Dostawa towarów i usług, których dotyczy bon', '11', '', '', '', '', 0, 0),
  ('JPKFLAGS', 'B_MPV_PROWIZJA', '', 'B_MPV_PROWIZJA - Pośrednictwo przy transferze bonu różnego przeznaczenia', '12', '', '', '', '', 0, 0),
  ('JPKGTU', '01', '', 'GTU_01', '01', '', '', '', '', 0, 0),
  ('JPKGTU', '02', '', 'GTU_02', '02', '', '', '', '', 0, 0),
  ('JPKGTU', '03', '', 'GTU_03', '03', '', '', '', '', 0, 0),
  ('JPKGTU', '04', '', 'GTU_04', '04', '', '', '', '', 0, 0),
  ('JPKGTU', '05', '', 'GTU_05', '05', '', '', '', '', 0, 0),
  ('JPKGTU', '06', '', 'GTU_06', '06', '', '', '', '', 0, 0),
  ('JPKGTU', '07', '', 'GTU_07', '07', '', '', '', '', 0, 0),
  ('JPKGTU', '08', '', 'GTU_08', '08', '', '', '', '', 0, 0),
  ('JPKGTU', '09', '', 'GTU_09', '09', '', '', '', '', 0, 0),
  ('JPKGTU', '10', '', 'GTU_10', '10', '', '', '', '', 0, 0),
  ('JPKGTU', '11', '', 'GTU_11', '11', '', '', '', '', 0, 0),
  ('JPKGTU', '12', '', 'GTU_12', '12', '', '', '', '', 0, 0),
  ('JPKGTU', '13', '', 'GTU_13', '13', '', '', '', '', 0, 0),
  ('K_ZrodloPozyskania', '0', '', 'nie podano', '', '', '', '', '', 0, 0),
  ('kontrah_info_druk_KP_z_WZ_FV', '0', '', 'nie', '', '', '', '', '', 0, 0),
  ('kontrah_info_druk_KP_z_WZ_FV', '1', '', 'z fakturą', '', '', '', '', '', 0, 0),
  ('kontrah_info_druk_KP_z_WZ_FV', '2', '', 'z WZ', '', '', '', '', '', 0, 0),
  ('kontrah_info_druk_KP_z_WZ_FV', '3', '', 'z paragonem', '', '', '', '', '', 0, 0),
  ('OBUN_POWODY', 'K', '', 'błąd konstrukcyjny', '01', '', '', '', '', 0, 0),
  ('OBUN_POWODY', 'T', '', 'błąd technologiczny', '02', '', '', '', '', 0, 0),
  ('OBUN_POWODY', 'W', '', 'błąd wykonania', '03', '', '', '', '', 0, 0),
  ('OBUN_POWODY', 'Z', '', 'zmiana klienta', '04', '', '', '', '', 0, 0),
  ('OperStatus', '0', '', 'Aktywna', '01', '', '', '', '', 1, 0),
  ('OperStatus', '1', '', 'Wysłana', '02', '', '', '', '', 1, 0),
  ('OperStatus', '2', '', 'Zrealizowana', '03', '', '', '', '', 1, 0),
  ('OperStatus', '3', '', 'Zamknięta', '04', 'NoEdit', '', '', '', 1, 0),
  ('OperStatus', '4', '', 'Anulowana', '05', 'NoEdit', '', '', '', 1, 0),
  ('OperStatus', '8', '', 'Wydane z mag.', '06', '', '', '', '', 1, 0),
  ('OperStatus', '16', '', 'Pakowana', '07', '', '', '', '', 1, 0),
  ('pim_media_examples', 'Telefon', '', 'Telefon', '010', '0', '', '0', 'PHONE', 0, 0),
  ('pim_media_examples', 'Faks', '', 'Faks', '020', '1', '', '1', 'PHONE', 0, 0),
  ('pim_media_examples', 'Telefon komórkowy', '', 'Telefon komórkowy', '030', '2', '', '2', 'PHONE', 0, 0),
  ('pim_media_examples', 'E-mail', '', 'E-mail', '040', '3', '', '3', 'INTERNET', 0, 0),
  ('pim_media_examples', 'e-faktura', '', 'e-faktura', '050', '3', '', '6', 'INTERNET', 0, 0),
  ('pim_media_examples', 'Strona WWW', '', 'Strona WWW', '060', '4', '', '4', 'INTERNET', 0, 0),
  ('pim_media_examples', 'Telefon wewnętrzny', '', 'Telefon wewnętrzny', '070', '5', '', '5', 'PHONE', 0, 0),
  ('pim_media_types', '0', '', 'Telefon', '', '', '', '', '', 1, 0),
  ('pim_media_types', '1', '', 'Faks', '', '', '', '', '', 1, 0),
  ('pim_media_types', '2', '', 'Telefon komórkowy', '', '', '', '', '', 1, 0),
  ('pim_media_types', '3', '', 'E-mail', '', '', '', '', '', 1, 0),
  ('pim_media_types', '4', '', 'Strona WWW', '', '', '', '', '', 1, 0),
  ('pim_media_types', '5', '', 'Telefon wewnętrzny', '', '', '', '', '', 1, 0),
  ('PLATNOSC_SPED', '0', '', 'nie podano', '', '', '', '', '', 0, 0),
  ('PLATNOSC_SPED', '1', '', 'nadawca', '', '', '', '', '', 0, 0),
  ('PLATNOSC_SPED', '2', '', 'odbiorca', '', '', '', '', '', 0, 0),
  ('POWIADOMIENIA_RODZAJE', '0', '', 'brak', '', '', '', '', '', 0, 0),
  ('POWIADOMIENIA_RODZAJE', '1', '', 'e-mail', '', '', '', '', '', 0, 0),
  ('POWIADOMIENIA_RODZAJE', '2', '', 'SMS', '', '', '', '', '', 0, 0),
  ('POWIADOMIENIA_STATUSY', '0', '', 'do wysłania', '', '', '', '', '', 0, 0),
  ('POWIADOMIENIA_STATUSY', '1', '', 'wysłane', '', '', '', '', '', 0, 0),
  ('POWIADOMIENIA_STATUSY', '9', '', 'błąd', '', '', '', '', '', 0, 0),
  ('PR_STATUS_KRz', '0', '', 'Nowa', '', '', '', '', '', 1, 0),
  ('PR_STATUS_KRz', '1', '', 'W realizacji', '', '', '', '', '', 1, 0),
  ('PR_STATUS_KRz', '2', '', 'Zrealizowana', '', '', '', '', '', 1, 0),
  ('PR_STATUS_KRz', '3', '', 'Rozliczona', '', '', '', '', '', 1, 0),
  ('PR_STATUS_KRz', '4', '', 'Anulowana', '', '', '', '', '', 1, 0),
  ('PR_ZNACZNIK_TOB', '0', '', 'Aktywny', '', '', '', '', '', 0, 0),
  ('PR_ZNACZNIK_TOB', '1', '', 'Kooperacja', '', '', '', '', '', 0, 0),
  ('PR_ZNACZNIK_TOB', '2', '', 'Wstrzymany', '', '', '', '', '', 0, 0),
  ('PROD_KARTY_ODST', 'O', '', 'karta odstępstw', '', '', '', '', '', 0, 0),
  ('PROD_KARTY_ODST', 'B', '', 'karta braków', '', '', '', '', '', 0, 0),
  ('PROD_KARTY_ODST', 'U', '', 'karta uzupełnień', '', '', '', '', '', 0, 0),
  ('PROD_KARTY_ODST', 'N', '', '(NCR)-non conformances reports', '', '', '', '', '', 0, 0),
  ('PROD_KARTY_ODST', 'R', '', 'rewizja', '', '', '', '', '', 0, 0),
  ('PROD_STATUSY_TOB', '0', '', 'Rejestrowane', '', '', '', '', '', 1, 0),
  ('PROD_STATUSY_TOB', '1', '', 'Opracowane', '', '', '', '', '', 1, 0),
  ('PROD_STATUSY_TOB', '2', '', 'Oczekujące', '', '', '', '', '', 1, 0),
  ('PROD_STATUSY_TOB', '3', '', 'Sklonowane', '', '', '', '', '', 1, 0),
  ('PROD_STATUSY_TOP', '0', '', 'Rejestrowane', '', '', '', '', '', 1, 0),
  ('PROD_STATUSY_TOP', '1', '', 'Opracowane', '', '', '', '', '', 1, 0),
  ('PROD_STATUSY_TOP', '2', '', 'Oczekujące', '', '', '', '', '', 1, 0),
  ('PROD_STATUSY_TOP', '3', '', 'Sklonowane', '', '', '', '', '', 1, 0),
  ('REJ_VAT_DEF_DEKL', 'JPK_V7M', '', 'JPK_V7M', '01', '', '', '', '', 0, 0),
  ('REJ_VAT_DEF_DEKL', 'JPK_V7K', '', 'JPK_V7K', '02', '', '', '', '', 0, 0),
  ('REJ_VAT_DEF_DEKL', 'VAT-UE', '', 'VAT-UE', '03', '', '', '', '', 0, 0),
  ('RESOURCE_TYPE', 'HR', '', 'osoby', '01', '', '', '', '', 1, 0),
  ('RESOURCE_TYPE', 'M', '', 'towary i materiały', '02', '', '', '', '', 1, 0),
  ('RESOURCE_TYPE', 'MD', '', 'robocizna i media', '03', '', '', '', '', 1, 0),
  ('RESOURCE_TYPE', 'W', '', 'stawki robocizny', '04', '', '', '', '', 1, 0),
  ('RESOURCE_TYPE', 'PL', '', 'miejsca i gniazda', '05', '', '', '', '', 1, 0),
  ('RESOURCE_TYPE', 'T', '', 'brak', '06', '', '', '', '', 1, 0),
  ('RODZ_SPED', '0', '', 'nie podano', '', '', '', '', '', 0, 0),
  ('RODZ_SPED', '1', '', 'własna', '', '', '', '', '', 0, 0),
  ('RODZ_SPED', '2', '', 'odbiór własny', '', '', '', '', '', 0, 0),
  ('RODZ_SPED', '3', '', 'kurier', '', '', '', '', '', 0, 0),
  ('SPED_TRANSZE', '0', '', 'bez transzy', '', '', '', '', '', 0, 0),
  ('Status_EDI', '0', '', 'nie wysłano', '', '', '', '', '', 0, 0),
  ('Status_EDI', '1', '', 'wysłano', '', '', '', '', '', 0, 0),
  ('Status_EDI', '9', '', 'błąd', '', '', '', '', '', 0, 0),
  ('STATUS_WWW', '0', '', 'niewidoczny', '', '', '', '', '', 0, 0),
  ('STATUS_WWW', '1', '', 'widoczny', '', '', '', '', '', 0, 0),
  ('STATUSY_EMAIL_S', '0', '', 'nie wysłano', '', '', '', '', '', 0, 0),
  ('STATUSY_EMAIL_S', '1', '', 'wysłano', '', '', '', '', '', 0, 0),
  ('STATUSY_EMAIL_S', '9', '', 'błąd', '', '', '', '', '', 0, 0),
  ('STATUSY_EMAIL_Z', '0', '', 'nie wysłano', '', '', '', '', '', 0, 0),
  ('STATUSY_EMAIL_Z', '1', '', 'wysłano', '', '', '', '', '', 0, 0),
  ('STATUSY_EMAIL_Z', '9', '', 'błąd', '', '', '', '', '', 0, 0),
  ('STATUSY_KSeF', '0', '', 'nie wysłano', '', '', '', '', '', 0, 0),
  ('STATUSY_KSeF', '1', '', 'wysłano', '', '', '', '', '', 0, 0),
  ('STATUSY_KSeF', '2', '', 'przyjęto', '', '', '', '', '', 0, 0),
  ('STATUSY_KSeF', '9', '', 'odrzucono', '', '', '', '', '', 0, 0),
  ('STATUSY_OBIEGU', '0', '', 'Nowy', '0', '', '', '', '', 0, 0),
  ('STATUSY_OBIEGU', '1', '', 'Zatwierdzony', '1', '', '', '', '', 0, 2),
  ('STATUSY_OBIEGU', '2', '', 'Do realizacji', '2', '', '', '', '', 0, 2),
  ('STATUSY_OBIEGU', '3', '', 'Zamknięty', '3', '', '', '', '', 0, 4),
  ('StawkaPodatkuDzialGosp', '0', '', 'ogólne', '01', '', '', '', '', 0, 0),
  ('StawkaPodatkuDzialGosp', '19', '', 'liniowy', '02', '', '', '', '', 0, 0),
  ('StawkaPodatkuDzialGosp', '3', '', 'ryczałt 3 %', '03', '', '', '', '', 0, 0),
  ('StawkaPodatkuDzialGosp', '5.5', '', 'ryczałt 5,5 %', '04', '', '', '', '', 0, 0),
  ('StawkaPodatkuDzialGosp', '8.5', '', 'ryczałt 8,5 %', '05', '', '', '', '', 0, 0),
  ('TOP_OPER_DEF_TYPE', 'O', '', 'Operacja', '01', '0', '', '', '', 1, 0),
  ('TOP_OPER_DEF_TYPE', 'KPL', '', 'Kompletacja', '02', '1', '', '', '', 1, 0),
  ('TOP_OPER_DEF_TYPE', 'LAP', '', 'Malowanie', '03', '1', '', '', '', 1, 0),
  ('TOP_OPER_DEF_TYPE', 'LS', '', 'Śrutowanie', '04', '1', '', '', '', 1, 0),
  ('TOP_OPER_DEF_TYPE', 'PAL', '', 'Prostowanie', '05', '1', '', '', '', 1, 0),
  ('TOP_OPER_DEF_TYPE', 'P', '', 'Pomocnicza', '06', '2', '', '', '', 1, 0),
  ('TOP_OPER_DEF_TYPE', 'PWD', '', 'Wolne gniazdo', '07', '4', '', '', '', 1, 0),
  ('TOP_OPER_DEF_TYPE', 'T', '', 'Transport', '08', '5', '', '', '', 1, 0),
  ('TOP_OPER_TYPE', '0', '', 'Operacja', '0', '', '', '', '', 0, 0),
  ('TOP_OPER_TYPE', '1', '', 'Wskaźnikowa', '1', '', '', '', '', 0, 0),
  ('TOP_OPER_TYPE', '2', '', 'Pomocnicza', '2', '', '', '', '', 0, 0),
  ('TOP_OPER_TYPE', '3', '', 'Kontrola', '3', '', '', '', '', 0, 0),
  ('TOP_OPER_TYPE', '4', '', 'Wolne gniazdo', '4', '', '', '', '', 0, 0),
  ('TOP_OPER_TYPE', '5', '', 'Transport', '5', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'gluten', '', 'gluten', '01', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'skorupiaki', '', 'skorupiaki', '02', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'jaja', '', 'jaja', '03', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'ryby', '', 'ryby', '04', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'orzeszki ziemne', '', 'orzeszki ziemne', '05', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'soja', '', 'soja', '06', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'mleko', '', 'mleko', '07', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'orzechy', '', 'orzechy', '08', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'seler', '', 'seler', '09', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'gorczyca', '', 'gorczyca', '10', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'sezam', '', 'sezam', '11', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'dwutlenek siarki', '', 'dwutlenek siarki', '12', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'łubin', '', 'łubin', '13', '', '', '', '', 0, 0),
  ('TOWR_ALERGENY', 'mięczaki', '', 'mięczaki', '14', '', '', '', '', 0, 0),
  ('TYP_KART_TOW', '0', '', 'Towar', '', 'TiU', '', '', '', 1, 0),
  ('TYP_KART_TOW', '1', '', 'Usługa', '', 'TiU', '', '', '', 1, 0),
  ('TYP_KART_TOW', '2', '', 'Kaucja', '', 'TiU', '', '', '', 1, 0),
  ('TYP_KART_TOW', '3', '', 'Bonus', '', 'TiU', '', '', '', 1, 0),
  ('TYP_KART_TOW', '4', '', 'Opakowanie', '', 'TiU', '', '', '', 1, 0),
  ('TYP_KART_TOW', '5', '', 'Środek trwały', '', 'RES', '', '', '', 1, 0),
  ('TYP_KART_TOW', '6', '', 'Robocizna', '', 'RES', '', '', '', 1, 0),
  ('TYP_KART_TOW', '7', '', 'Energia', '', 'RES', '', '', '', 1, 0),
  ('TYP_KART_TOW', '8', '', 'Wyrób', '', 'TiU', '', '', '', 1, 0),
  ('TYP_KART_TOW', '9', '', 'Półfabrykat', '', 'TiU', '', '', '', 1, 0),
  ('TYP_TRANSPORT', '0', '', 'nie podano', '', '', '', '', '', 0, 0),
  ('TYP_TRANSPORT', '1', '', 'samochodowy', '', '', '', '', '', 0, 0),
  ('TYP_TRANSPORT', '2', '', 'kolejowy', '', '', '', '', '', 0, 0),
  ('TYP_TRANSPORT', '3', '', 'morski', '', '', '', '', '', 0, 0),
  ('TYP_TRANSPORT', '4', '', 'lotniczy', '', '', '', '', '', 0, 0),
  ('zamwstatus', '0', '', 'Aktywne', '01', '', '', '', '', 1, 0),
  ('zamwstatus', '1', '', 'Wysłane', '02', '', '', '', '', 1, 0),
  ('zamwstatus', '2', '', 'Zrealizowane', '03', '', '', '', '', 1, 0),
  ('zamwstatus', '4', '', 'Anulowane', '04', '', '', '', '', 1, 0),
  ('zamwstatus', '16', '', 'Wysłane e-mailem', '05', '', '', '', '', 1, 0),
  ('zamwstatus', '32', '', 'Wydrukowane paski', '06', '', '', '', '', 1, 0),
  ('ZM_TRANSZE', '0', '', 'bez transzy', '', '', '', '', '', 0, 0),
  ('ZM_TRANSZE', '1', '', 'I transza', '', '', '', '', '', 0, 0),
  ('ZM_TRANSZE', '2', '', 'II transza', '', '', '', '', '', 0, 0),
  ('ZM_TRANSZE', '3', '', 'III transza', '', '', '', '', '', 0, 0),
  ('ZmZPStatus', '0', '', 'Aktywne', '', '', '', '', '', 1, 0),
  ('ZmZPStatus', '1', '', 'W produkcji', '', '', '', '', '', 1, 0),
  ('ZmZPStatus', '2', '', 'Zrealizowane', '', '', '', '', '', 1, 0),
  ('ZmZPStatus', '4', '', 'Anulowane', '', '', '', '', '', 1, 0)
ON DUPLICATE KEY UPDATE Slownik_GUID = slowniki_pierwotne.Slownik_GUID;

-- Small code lists.
INSERT INTO slowniki_pierwotne_def (GUID, Nazwa, Kategorie, Unvisible) VALUES
  ('ADR_TYPE', 'Rodzaje adresów', '', 0),
  ('ATESTY_STALI', 'Atesty stali', 'ASORTYMENT', 0),
  ('CRM_KEYWORDS', 'Słowa kluczowe zadań', '', 0),
  ('CZAS_OCZEK_ZAM', 'Czas oczekiwania', '', 0),
  ('FormaPrawna', 'Forma prawna', '', 0),
  ('G_STALI', 'Gatunki stali', 'ASORTYMENT', 0),
  ('JPK_TYP_S', 'Typ dokumentu JPK sprzedaż', '', 0),
  ('JPK_TYP_Z', 'Typ dokumentu JPK zakup', '', 0),
  ('JPKFLAGS', 'Oznaczenia JPK', '', 0),
  ('JPKGTU', 'Kody GTU', '', 0),
  ('K_ZrodloPozyskania', 'Źródła pozyskania', '', 0),
  ('KATEGORIE_KONTRAHENT', 'Kategorie kontrahentów', '', 0),
  ('KATEGORIE_TOWARY', 'Kategorie towarów', '', 0),
  ('kontrah_info_druk_KP_z_WZ_FV', 'Druk KP z dokumentem', '', 0),
  ('OBUN_POWODY', 'Powody odstępstw', '', 0),
  ('OperStatus', 'Statusy dokumentów', '', 0),
  ('pim_media_examples', 'Opisy kontaktów', '', 0),
  ('pim_media_types', 'Rodzaje kontaktów', '', 0),
  ('PLATNOSC_SPED', 'Płatność spedycji', '', 0),
  ('POWIADOMIENIA_RODZAJE', 'Rodzaje powiadomień', '', 0),
  ('POWIADOMIENIA_STATUSY', 'Statusy powiadomień', '', 0),
  ('PR_STATUS_KRz', 'Statusy kart realizacji pracy', '', 0),
  ('PR_ZNACZNIK_TOB', 'Wyróżniki dokumentów', '', 0),
  ('PROD_KARTY_ODST', 'Rodzaje kart zmian', '', 0),
  ('PROD_STATUSY_TOB', 'Statusy konstrukcji', '', 0),
  ('PROD_STATUSY_TOP', 'Statusy technologii', '', 0),
  ('REJ_VAT_DEF_DEKL', 'Domyślne deklaracje rejestrów', '', 0),
  ('RESOURCE_TYPE', 'Rodzaje zasobów', '', 0),
  ('RODZ_SPED', 'Rodzaje spedycji', '', 0),
  ('SPED_TRANSZE', 'Transze spedycji', '', 0),
  ('Status_EDI', 'Statusy EDI', '', 0),
  ('STATUS_WWW', 'Statusy WWW', '', 0),
  ('STATUSY_EMAIL_S', 'Statusy e-mail sprzedaż', '', 0),
  ('STATUSY_EMAIL_Z', 'Statusy e-mail zamówienia', '', 0),
  ('STATUSY_KSeF', 'Statusy KSeF', '', 0),
  ('STATUSY_OBIEGU', 'Statusy obiegu', '', 0),
  ('StawkaPodatkuDzialGosp', 'Stawki podatku działalności', '', 0),
  ('Techn_Refresh', 'Techniczny', '', 1),
  ('TOP_OPER_DEF_TYPE', 'Typy definicji operacji', '', 0),
  ('TOP_OPER_TYPE', 'Typy operacji technologicznych', '', 0),
  ('TOWR_ALERGENY', 'Alergeny', '', 0),
  ('TOWR_PROD_NIE_AKCEPTOWALNY', 'Produkty nieakceptowane', '', 0),
  ('TYP_KART_TOW', 'Typy kart towarowych', '', 0),
  ('TYP_TRANSPORT', 'Typy transportu', '', 0),
  ('UBEZPIECZYCIELE', 'Ubezpieczyciele', '', 0),
  ('zamwstatus', 'Statusy zamówień', '', 0),
  ('ZM_TRANSZE', 'Transze zamówień', '', 0),
  ('ZmZPStatus', 'Statusy zleceń produkcyjnych', '', 0)
ON DUPLICATE KEY UPDATE GUID = slowniki_pierwotne_def.GUID;

-- Captions of the category columns, empty until a company names them.
INSERT INTO slowniki_pierwotne_def (GUID, Nazwa, Kategorie, IsCatCol, Typ, ColNr)
WITH records (typ) AS (VALUES (0), (1), (4), (5), (6), (7), (8)), numbers (nr) AS (VALUES (0), (1), (2), (3), (4))
SELECT CONCAT('KatCol', typ, '_', nr), '', CONCAT('KategorieKolumnowe', typ), 1, typ, nr FROM records, numbers
ON DUPLICATE KEY UPDATE GUID = slowniki_pierwotne_def.GUID;

INSERT INTO tabeleodsetek (GUID, rodzaj, nazwa) VALUES
  ('{ODSETKI}', 0, 'Odsetki ustawowe'),
  ('{ODSETKI KUPIECKIE}', 0, 'Odsetki kupieckie')
ON DUPLICATE KEY UPDATE GUID = tabeleodsetek.GUID;
