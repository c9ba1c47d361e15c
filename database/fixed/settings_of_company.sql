-- Settings that the whole company shares: path, key, kind and value. Kinds: A text, B yes or no, D date, I number,
-- N fraction, X long text. A setting that is missing here is made by its first reader.
INSERT INTO IReg (GUID, idpath, idkey, IdVal, ValueA, ValueB, ValueD, ValueI, ValueN, ValueX, SecureLevel)
WITH settings (path, name, kind, content) AS (VALUES
  ('', 'AlarmMailComs', 'B', 0),  -- this workstation sends the mail reminders of events
  ('', 'AsortZDost_PokazWszystkieZlecTegoTowaru', 'B', 0),  -- delivery wizard ticks "all orders of the goods"
  ('Binaria', 'Domyslny_edytor_graficzny', 'A', ''),  -- program that edits goods pictures; empty = the desktop's own
  ('Binaria', 'Limit_wielkosci_JPG_w_Towr', 'I', 150000),  -- largest goods picture in bytes
  ('', 'Ceny_promocyjne_aktywne', 'B', 1),  -- promotional prices count; 1 chosen of two defaults, so that entered promotions work
  ('Controlling', 'Controlling_stawka_RBH', 'N', 0),  -- labour rate per hour of the cost rules
  ('CRM', 'CRM_Status_przy_Alt_F9', 'I', 7),  -- status set by Alt+F9
  ('CRM', 'CRM_wymuszone_poczatkowe_kol', 'B', 0),  -- fixed first columns of event lists
  ('CRM', 'Czestosc sprawdzania przypomnien (min)', 'I', 5),  -- minutes between checks of on-screen reminders
  ('CRM', 'Czestosc wysyłania  przypomnien e-mail-owych (min)', 'I', 10),  -- minutes between mail reminders; the key has two blanks after "wysyłania"
  ('CRM', 'Dynamiczne_info_o_zadaniach_podleglych', 'B', 1),  -- shows the number of subordinate events
  ('CRM\\LP', 'Aktywny_CRM_na_dzisiaj', 'B', 1),  -- page of the navigation pane
  ('CRM\\LP', 'Aktywny_HR', 'B', 1),  -- page of the navigation pane
  ('CRM\\LP', 'Aktywny_Kontrakty_Zlecenia', 'B', 1),  -- page of the navigation pane
  ('CRM\\LP', 'Aktywny_Oferty', 'B', 1),  -- page of the navigation pane
  ('CRM\\LP', 'Aktywny_Projekty', 'B', 1),  -- page of the navigation pane
  ('CRM\\LP', 'Aktywny_Terminarz', 'B', 1),  -- page of the navigation pane
  ('CRM\\LP', 'Aktywny_Wizyty_Spotkania', 'B', 1),  -- page of the navigation pane
  ('CRM\\LP', 'Aktywny_Zadania', 'B', 1),  -- page of the navigation pane
  ('CRM\\LP', 'Aktywny_Zdarzenia', 'B', 1),  -- page of the navigation pane
  ('CRM\\LP', 'Aktywny_Zdarzenia_kontrah', 'B', 1),  -- page of the navigation pane
  ('CRM', 'Opis_zdarzenia_podleglego_z_id', 'B', 1),  -- a subordinate event's text starts with its parent's number
  ('CRM', 'Opis_zdarzenia_podleglego_z_ojca', 'B', 1),  -- ... and its parent's description
  ('CRM', 'Reklamacje status na w realizacji po wydruku', 'B', 0),  -- a printed complaint goes to "W realizacji"
  ('', 'CRM_dodawaj_zglaszajacego_tylko_gdy_brak', 'B', 0),  -- adds the reporting person to an event only when none is there
  ('', 'CRM_GUID_SZABLONU_ZAD', 'A', ''),  -- key of the template event whose tasks are made under a new event
  ('', 'CRM_init_user_jako_zglaszajacy', 'B', 1),  -- a new event starts with the logged-in person as reporter
  ('', 'CRM_user_zglasz_tylko_poza_nasza_firme', 'B', 0),  -- that rule only for contractors other than the own company
  ('', 'CRM_WymusDeadLine23_59_59', 'B', 1),  -- deadline of an event is moved to the end of its day
  ('', 'Czy_Przepisywac_Symb_Z_Zmamowienia_DD', 'B', 1),  -- goods symbols of supplier orders go to the receipt
  ('DaneFirmy', 'Address Info', 'A', ''),  -- address line on printouts; empty = the street
  ('DaneFirmy', 'Bank', 'A', ''),  -- bankidef.GUID of the company's bank
  ('DaneFirmy', 'BDO', 'A', ''),  -- waste register number
  ('DaneFirmy', 'Contact', 'X', ''),  -- contact lines on printouts
  ('DaneFirmy', 'Data_rejestracji', 'D', CURRENT_DATE),  -- date of registration
  ('DaneFirmy', 'Data_rozp_dzialalnosci', 'D', CURRENT_DATE),  -- start of business
  ('DaneFirmy', 'EKD', 'A', ''),  -- activity code
  ('DaneFirmy', 'Faks', 'A', ''),  -- fax
  ('DaneFirmy', 'Gmina', 'I', 0),  -- gminy.idn
  ('DaneFirmy', 'Kod_poczt', 'A', ''),  -- postal code
  ('DaneFirmy', 'Logo', 'A', ''),  -- picture on printouts, a file among their templates
  ('DaneFirmy', 'Konta', 'X', ''),  -- account lines on printouts
  ('DaneFirmy', 'Kraj', 'A', 'PL'),  -- Kraje.idn_kraju
  ('DaneFirmy', 'KRS', 'A', '(brak danych)'),  -- court register number
  ('DaneFirmy', 'Miasto', 'I', 0),  -- Miasta.idn
  ('DaneFirmy', 'Nazwa_rejestru', 'A', ''),  -- register name
  ('DaneFirmy', 'Nazwa_skrocona', 'A', '(brak danych)'),  -- short company name: sender of mails, printouts; the row must exist
  ('DaneFirmy', 'NIP', 'A', ''),  -- tax number
  ('DaneFirmy', 'Nr_domu', 'A', ''),  -- house number
  ('DaneFirmy', 'Nr_lokalu', 'A', ''),  -- flat number
  ('DaneFirmy', 'Numer_konta', 'A', ''),  -- bank account
  ('DaneFirmy', 'Numer_PFRON', 'A', ''),  -- number in the fund for disabled workers
  ('DaneFirmy', 'Numer_w_rejestrze', 'A', ''),  -- number in the register
  ('DaneFirmy', 'Organ_rejestrowy', 'A', ''),  -- registering body
  ('DaneFirmy', 'OurFax', 'A', ''),  -- fax on printouts
  ('DaneFirmy', 'OurMail', 'A', ''),  -- e-mail on printouts
  ('DaneFirmy', 'OurPhone', 'A', ''),  -- phone on printouts
  ('DaneFirmy', 'Pelna_nazwa', 'A', ''),  -- full company name
  ('DaneFirmy', 'Poczta', 'I', 0),  -- Miasta.idn of the post town
  ('DaneFirmy', 'Powiat', 'I', 0),  -- powiaty.idn
  ('DaneFirmy', 'REGON', 'A', ''),  -- statistical number
  ('DaneFirmy', 'Skr_poczt', 'A', ''),  -- post box
  ('DaneFirmy', 'Telefon', 'A', ''),  -- phone
  ('DaneFirmy', 'Teleks', 'A', ''),  -- telex
  ('DaneFirmy', 'Ulica', 'A', ''),  -- street
  ('DaneFirmy', 'Urzad_skarbowy', 'A', ''),  -- US.GUID, tax office
  ('DaneFirmy', 'Urzad_skarbowy_zlec_obc', 'A', ''),  -- US.GUID, tax office for outside orders
  ('DaneFirmy', 'Wojewodztwo', 'I', 0),  -- 1 to 16: dolnośląskie, kujawsko-pomorskie, lubelskie, lubuskie, łódzkie, małopolskie, mazowieckie, opolskie, podkarpackie, podlaskie, pomorskie, śląskie, świętokrzyskie, warmińsko-mazurskie, wielkopolskie, zachodniopomorskie
  ('DaneFirmy', 'Zapraszamy', 'X', ''),  -- closing line on receipts
  ('', 'data_VAT_wg_rozlicz_aktywne', 'B', 1),  -- offers "VAT date by settlement"
  ('', 'DataOtrzymaniaPotwierdzVisible', 'B', 0),  -- confirmation date of a correction starts with today
  ('', 'DataVAT_inicjuj_z_datasprzed', 'B', 0),  -- VAT date follows the sale date
  ('', 'Date', 'D', CURRENT_DATE),  -- working date of the program
  ('', 'DodajDoDokumentowPDFPoWydruku', 'B', 0),  -- stores the PDF of every printout with its record
  ('', 'Domyslny_temat_maila', 'A', 'Wysłanie dokumentu '),  -- subject before the document number; ends with a blank
  ('', 'DrukarkaFiskalnaIleZankowNazwaTowaru', 'I', 40),  -- characters of the goods name sent to the fiscal printer
  ('', 'DrukarkaFiskalnaNazwaDLL', 'A', ''),  -- fiscal-printer driver library; empty = none attached
  ('E_Sprzedaz', 'Gdy_korekta_to_maska_nrdok_M_domagazynu', 'B', 1),  -- a correction is numbered by its target warehouse
  ('E_Sprzedaz', 'KontrolaPrzypisaniaKontrahentaDoOperacji', 'B', 1),  -- a document needs its contractor; no default is fixed
  ('E_Sprzedaz', 'Kontroluj_wypelnienie_pola_nrdokfin', 'B', 0),  -- supplier's document number must be filled
  ('E_Sprzedaz', 'Kontroluj_wypelnienie_pola_wzordekr', 'B', 0),  -- posting template must be filled
  ('E_Sprzedaz', 'Ostrzegac_gdy_tylko_uslugi', 'B', 0),  -- warns when a document holds services only
  ('E_Sprzedaz', 'Przeliczenie_B_N', 'B', 0),  -- new sales are calculated from gross
  ('E_Sprzedaz', 'Przeliczenie_B_N_Widoczne', 'B', 0),  -- shows the switch gross to net
  ('E_Sprzedaz', 'Przeliczenie_B_N_z_klasy_cen', 'B', 0),  -- ... as the contractor's price class says
  ('E_Sprzedaz', 'UmozliwiajZapisBezWypelPolaNrDokFin', 'B', 0),  -- ... but the save goes on
  ('E_Sprzedaz', 'WidocznaEdycjaPolInfo3_6', 'B', 0),  -- shows the fields info3 to info6
  ('E_Sprzedaz', 'WidocznaKolumnaKPiR', 'B', 0),  -- shows the column of the book of revenue and expenses
  ('E_Sprzedaz', 'WidocznePodlegaRozliczeniomWSprzedazy', 'B', 0),  -- ... on sales
  ('E_Sprzedaz', 'WidocznePodlegaRozliczeniomWZakupach', 'B', 0),  -- shows "podlega rozliczeniom" on purchases
  ('E_Sprzedaz', 'WidocznePodlegaRozliczeniomWZPNN', 'B', 0),  -- ... on other purchases
  ('E_Sprzedaz', 'wybor_nr_zlecenia_w_operacji', 'B', 0),  -- internal issues and receipts need an order
  ('E_WZPZAttach', 'FV_z_WZ_dla_Platnika', 'B', 0),  -- goods-issue notes are offered by payer instead of contractor
  ('Edit', 'KontrahAlert_UwagiPlatnika', 'B', 1),  -- the payer's remarks too
  ('Edit', 'KontrahAlert_ZMSTZTMG', 'B', 1),  -- contractor's remarks are shown when he is put on a document
  ('Edit', 'Zakup_inicjuj_sposob_platnosci_z_karty_kontrah', 'B', 1),  -- payment method of purchases from the contractor card
  ('', 'Edycja uwag do pozycji bez entera', 'B', 1),  -- cuts the trailing line break of position notes
  ('', 'Edycja uwagi2 przy pozycjach dokumentu', 'B', 0),  -- second notes of positions
  ('', 'ExternalInfoURL', 'A', ''),  -- address pattern with three %s (session, place id, record key) for "Dodatkowe informacje"; empty hides the action
  ('', 'FactoringText', 'X', 'Sprzedający niniejszym informuje, że wierzytelności wynikające z niniejszej faktury lub z nią związane będą przedmiotem przelewu na rzecz:'),  -- text on invoices under factoring
  ('FK', 'GenerujZapisy_RO_DlaKont', 'X', ''),  -- further prefixes, one a line
  ('FK', 'GenerujZapisyRODlaKont', 'A', '20'),  -- account prefix for which settlement records are generated
  ('FK', 'Widoczny_rodzaj_dowodu', 'B', 0),  -- shows the accounting proof kind
  ('', 'GLN_Firmy', 'A', ''),  -- company's location number in EDI invoices
  ('HR', 'Pokaz_nieaktywne_osoby_w_HR', 'B', 0),  -- persons register shows inactive persons
  ('HR', 'Poziom_kontroli_unikalnosci_PESEL', 'I', 1),  -- repeated personal number: 0 warns, 1 refuses, other no check
  ('', 'ilosc_msc_sr_cena_zakupu', 'I', 0),  -- months of the average purchase price; above 0 shows it
  ('', 'InicjujDateVatNullDlaZTZP', 'B', 0),  -- purchases start without a VAT date
  ('', 'Jedna_data_na_dok_mag', 'B', 1),  -- warehouse documents show one date
  ('Karta uzgodnien', 'Adres dostawcy na KUWH', 'A', ''),  -- address
  ('Karta uzgodnien', 'E-mail dostawcy na KUWH', 'A', ''),  -- e-mail
  ('Karta uzgodnien', 'Kapital zakladowy na KUWH', 'A', ''),  -- trade-terms card: share capital
  ('Karta uzgodnien', 'Koszty transportu', 'X', 'dla dostaw o wartości netto powyżej PLN 3000 Dostawca pokrywa koszty transportu\rdla dostaw o wartości poniżej PLN 3000 Odbiorca płaci ryczałt netto PLN 30'),  -- transport terms
  ('Karta uzgodnien', 'KRS dostawcy na KUWH', 'A', ''),  -- court register number
  ('Karta uzgodnien', 'Nazwa dostawcy na KUWH', 'A', ''),  -- supplier on the trade-terms card; empty = own company data, as for the next eight keys
  ('Karta uzgodnien', 'Nazwy bankow dostawcy na KUWH', 'X', ''),  -- bank names, used only together with the account names
  ('Karta uzgodnien', 'Nazwy rachunkow dostawcy na KUWH', 'X', ''),  -- account numbers
  ('Karta uzgodnien', 'NIP dostawcy na KUWH', 'A', ''),  -- tax number
  ('Karta uzgodnien', 'Pelne drzewo towarow', 'B', 0),  -- whole goods tree on the card
  ('Karta uzgodnien', 'REGON dostawcy na KUWH', 'A', ''),  -- statistical number
  ('Karta uzgodnien', 'Telefax dostawcy na KUWH', 'A', ''),  -- fax
  ('Karta uzgodnien', 'Telefon dostawcy na KUWH', 'A', ''),  -- phone
  ('Karta uzgodnien', 'Warunki Handlowe - Uwagi', 'X', ' '),  -- remarks; one blank
  ('Karta uzgodnien', 'WWW dostawcy na KUWH', 'A', ''),  -- web page
  ('', 'Kartoteka_operacji_filtracja_wg_zapisow', 'B', 0),  -- register of documents filtered by the owner group
  ('Kasa', 'KasaElzabKodFiskalnyAktywny', 'B', 0),  -- cash registers use fiscal codes
  ('Kasa', 'KasaFiskalnaKomDlaKodow', 'B', 1),  -- tells of missing codes
  ('Kasa', 'KasaFiskalnaSymbToKodKres', 'B', 1),  -- goods without barcode are sent with their symbol; 1 chosen of two defaults, so that such goods are sold at the register
  ('Kasa', 'KatalogKasyFiskalnejPosNetCombo', 'A', ''),  -- folder of the cash-register program
  ('Kasa', 'Systemowy Katalog Kasy Fiskalnej', 'A', ''),  -- program that exchanges files with the cash register
  ('Kasa', 'WydzielonyKodFI', 'B', 0),  -- separate fiscal code of goods
  ('Katalogi', 'KatalogiKontrahentow', 'A', ''),  -- folder of contractor files; empty hides the action
  ('Kontrah', 'DniPowiekszeniaDatyPlatnosciOczekiwanej', 'I', 0),  -- days added to the expected payment date; negative = off
  ('Kontrah', 'Domyslny_bank_dla_nowego_kontrahenta', 'I', 0),  -- own bank account of new contractors
  ('Kontrah', 'Inicjuj_grupe_upr_kontrah', 'B', 1),  -- new contractors get the user's group
  ('Kontrah', 'Minimalna_kwota_przelewu', 'N', 0),  -- smallest transfer to a contractor
  ('', 'Kontrah_nr_umowy_widoczny', 'B', 0),  -- shows the agreement number on the contractor card
  ('', 'Kontrah_Ogranicz_do_filtra_w_FC', 'B', 0),  -- contractor choice offers only the filtered list
  ('', 'Kontrah_pole_analityka_widoczne', 'B', 1),  -- shows the analytic account on the contractor card
  ('Kontrahent', 'kontola_powtorzenia_adresu', 'B', 1),  -- warns of a repeated address
  ('Kontrahent', 'kontola_powtorzenia_nazwy', 'B', 1),  -- warns of a repeated name
  ('Kontrahent', 'kontola_powtorzenia_NIPu', 'B', 1),  -- warns of a repeated tax number
  ('Kontrahent', 'kontola_powtorzenia_symbolu', 'B', 1),  -- warns of a repeated symbol
  ('Kontrahent', 'kontr_blokada_powtorzenia_symbolu', 'B', 0),  -- a repeated symbol refuses the save
  ('', 'Limit MB dla pliku dokumentu', 'I', 4),  -- above so many megabytes the clerk is told of a file's size; it is stored all the same
  ('', 'Logo na wydrukach', 'A', 'LogoGif.bmp'),  -- picture file printed as logo
  ('Mail', 'Always_use_Mapi', 'B', 0),  -- mail always through the mail program of the workstation
  ('Mail', 'Edycja_tresci_maila', 'B', 0),  -- asks for an additional text before server mailing
  ('Mail', 'Kasuj_tmp_powyslaniu', 'B', 1),  -- deletes the temporary files after sending
  ('Mail', 'Komentarze przy edycji oferty', 'B', 0),  -- comments are shown while an offer is edited
  ('Mail', 'Kopia maila do nadawcy', 'B', 0),  -- copy to the sender
  ('Mail', 'Kopia zalacznika PDF eFV w katalogu', 'A', ''),  -- folder for copies of mailed e-invoices; empty = none
  ('Mail', 'mail_domyslnie_potwierdzenie_odbioru', 'B', 1),  -- asks for a receipt
  ('Mail', 'Oferta_mail_body', 'X', 'Prosimy zapoznać się z załącznikiem / Please check the enclosure\r'),  -- text of mailed offers
  ('Mail', 'Oferta_mail_Mapi', 'B', 0),  -- offers through the mail program of the workstation
  ('Mail', 'Oferta_mail_subject', 'A', 'Oferta [nrzamw] z [datawystaw]'),  -- subject of mailed offers
  ('Mail', 'Stopka dopisywana na koniec tresci maila', 'X', ''),  -- footer of every message
  ('Mail', 'System_raport_mail', 'A', ''),  -- recipient of error reports; empty = not mailed
  ('Mail', 'System_raport_zalacznik', 'B', 1),  -- attaches the diagnostic file to error reports
  ('Mail', 'Ukryta kopia maila', 'A', ''),  -- blind-copy address
  ('Mail', 'Ukryta kopia maila do nadawcy', 'B', 0),  -- blind copy to the sender
  ('Mail', 'Ukryta kopia maila eFV', 'A', ''),  -- blind-copy address for e-invoices
  ('Mail', 'UseMapi', 'I', 1),  -- mail program used for offers
  ('', 'Maska kodu pocztowego adresu osoby', 'B', 1),  -- postal codes of persons are checked by the mask 00-000
  ('', 'MenuScalenieKontrahVisible', 'B', 0),  -- shows the merging of contractors
  ('', 'MozliwoscEdycjiDokZadekretowanego', 'B', 0),  -- booked documents may be edited with the right Mozliwosc_edycji_po_zadekr
  ('', 'NazwaUbezpieczyciela1', 'A', 'Ubezpieczyciel 1'),  -- caption of the first insurer's limit; neutral caption chosen among the defaults in use
  ('', 'NazwaUbezpieczyciela2', 'A', 'Ubezpieczyciel 2'),  -- caption of the second insurer's limit; neutral caption chosen among the defaults in use
  ('', 'NieNadawajNumerowDlaTymczas', 'B', 0),  -- temporary documents get no number
  ('', 'NiePrzepisujDatyWplywuDoDatyVAT', 'B', 0),  -- the VAT date is not taken from the receipt date
  ('', 'nrwewn_polautomat_wg_magazynu', 'B', 0),  -- internal counter per warehouse
  ('', 'nrwewn_polautomat_wg_rodzaju_dowodu', 'B', 0),  -- internal counter per proof kind
  ('', 'Numer wewnetrzny licznik widoczny', 'B', 0),  -- shows the internal counter
  ('', 'Numer_rejestrowy_utylizacyjny', 'A', ''),  -- company's waste register number in EDI invoices
  ('', 'Oddzial', 'I', 0),  -- branch number
  ('', 'TagColor', 'I', 0),  -- background of ticked rows as 0xBBGGRR, 0 the desktop's; users choose their own
  ('OPNGINFOPATH', 'Akceptuj niedobor', 'B', 0),  -- 1 = shortages may be accepted and stock may fall below zero
  ('OPNGINFOPATH', 'Aktualizuj ostkontakt przed wejsciem', 'B', 0),  -- last contact is refreshed before the contractor card opens
  ('OPNGINFOPATH', 'Cena_przed_rabatem_do_cen_zakupu', 'B', 0),  -- purchase price before discount
  ('OPNGINFOPATH', 'CennikDomyslnaCzyZakup', 'I', 0),  -- new price rows are sale (0) or purchase (1) prices
  ('OPNGINFOPATH', 'Ceny brutto w cenniku', 'B', 0),  -- price lists hold gross prices
  ('OPNGINFOPATH\\Ceny_i_Rabaty', 'Akceptuj ceny zerowe dok.sprzed', 'B', 0),  -- sales may hold zero prices
  ('OPNGINFOPATH\\Ceny_i_Rabaty', 'Akceptuj ceny zerowe dok.zakupu', 'B', 0),  -- purchases may hold zero prices
  ('OPNGINFOPATH\\Ceny_i_Rabaty', 'Pokazuj_Pytanie_z_warunkiem_udzielenia_rabatu', 'B', 0),  -- asks for the condition of a discount
  ('OPNGINFOPATH', 'CenyPrecision', 'I', 2),  -- decimals of prices
  ('OPNGINFOPATH', 'CenyPrecisionPLN', 'I', 2),  -- decimals of calculated prices in PLN
  ('OPNGINFOPATH', 'CenyPrecisionWalutowe', 'I', 4),  -- decimals of prices in currency
  ('OPNGINFOPATH', 'CenyZamPrecision', 'I', 2),  -- decimals of prices in orders
  ('OPNGINFOPATH', 'DataZabrOper', 'D', '2000-01-01'),  -- documents up to this day are closed
  ('OPNGINFOPATH', 'DataZabrOperSprzedaz', 'D', '2000-01-01'),  -- sales documents up to this day are closed
  ('OPNGINFOPATH', 'DataZabrOperZakupy', 'D', '2000-01-01'),  -- purchase documents up to this day are closed
  ('OPNGINFOPATH', 'Dok. drukować grupując towary', 'I', 0),  -- 1 = printed documents sum equal goods
  ('OPNGINFOPATH', 'Domyslna_klasa_cen', 'I', 1),  -- default price class; 1 chosen of two defaults, the class that must exist
  ('OPNGINFOPATH', 'Domyslnie_MM_Tymczasowa', 'I', 0),  -- new transfers are temporary
  ('OPNGINFOPATH', 'Domyslnie_PW_Tymczasowa', 'I', 0),  -- new internal receipts are temporary
  ('OPNGINFOPATH', 'Domyslnie_RW_Tymczasowa', 'I', 0),  -- new internal issues are temporary
  ('OPNGINFOPATH', 'Domyslnie_ST_Tymczasowa', 'I', 0),  -- new sales are temporary
  ('OPNGINFOPATH', 'Domyslnie_WZ_Tymczasowa', 'I', 0),  -- new goods-issue notes are temporary
  ('OPNGINFOPATH', 'Domyslnie_ZM_DD_Tymczasowa', 'I', 0),  -- new supplier orders are temporary
  ('OPNGINFOPATH', 'Domyslnie_ZM_EX_Tymczasowa', 'I', 0),  -- new export orders are temporary
  ('OPNGINFOPATH', 'Domyslnie_ZM_OF_Tymczasowa', 'I', 0),  -- new offers are temporary
  ('OPNGINFOPATH', 'Domyslnie_ZM_OO_Tymczasowa', 'I', 0),  -- new customer orders are temporary
  ('OPNGINFOPATH', 'Domyslnie_ZM_WE_Tymczasowa', 'I', 0),  -- new internal orders are temporary
  ('OPNGINFOPATH', 'Domyslny typ symbolow towarowych', 'I', 0),  -- symbol type on documents: 0 own, 1 producer's, 2 supplier's, 3 offer's
  ('OPNGINFOPATH', 'DrukarkaFiskalna', 'B', 0),  -- a fiscal printer is attached
  ('OPNGINFOPATH', 'Edycja dokumentow w buforze serwera', 'B', 1),  -- new documents are edited in the server's buffer; 0 in the workstation's memory
  ('OPNGINFOPATH', 'IloscPrecision', 'I', 2),  -- decimals of quantities
  ('OPNGINFOPATH', 'IloscRecepturyPrecision', 'I', 4),  -- decimals of recipe quantities
  ('OPNGINFOPATH', 'Kontrahent domyslnie jest nieaktywny', 'I', 0),  -- new contractors start inactive
  ('OPNGINFOPATH', 'Kontrahent domyslnie jest odbiorca', 'I', 1),  -- new contractors are customers
  ('OPNGINFOPATH', 'Kontrahent domyslny sposob platnosci', 'I', 1),  -- payment method of new contractors
  ('OPNGINFOPATH', 'Kontrahent_na_DokMag', 'B', 0),  -- warehouse documents need a contractor
  ('OPNGINFOPATH', 'Kontrola_cen_sprzed_w_dok_mag', 'B', 0),  -- price floor also on warehouse documents; 0 chosen of two defaults, so that internal documents are not stopped
  ('OPNGINFOPATH', 'Kontrola_limitu_kredytu_kontrah', 'B', 1),  -- checks the credit limit
  ('OPNGINFOPATH', 'Kontrola_limitu_opoznienia_kontrah', 'B', 1),  -- checks the limit of overdue days
  ('OPNGINFOPATH', 'Kontrola_limitu_razem_kontrah', 'B', 1),  -- checks both together; 1 chosen of two defaults, so that the limits work
  ('OPNGINFOPATH', 'Kontrola_zaliczek_kontrah', 'B', 0),  -- warns of unsettled advances
  ('OPNGINFOPATH', 'KontrolaPowtorzeniaSymboluTowarowego', 'B', 1),  -- warns of a repeated goods symbol
  ('OPNGINFOPATH', 'KontrolaStanowNaDzien', 'I', 0),  -- stock as of the document's date: 0 off, 1 asks, 2 asks for stock-takings only, more refuses
  ('OPNGINFOPATH', 'KorektaInicjujDataSprzedZOrig', 'B', 1),  -- a correction takes the original's sale date
  ('OPNGINFOPATH', 'Mozliwosc_usuwania_pozycji_niekorygowanych', 'B', 0),  -- unchanged positions of a correction may be removed
  ('OPNGINFOPATH', 'naliczanie_oplaty_produktowej', 'B', 0),  -- product fee is calculated
  ('OPNGINFOPATH', 'NettoDoRozrachWidoczne', 'B', 0),  -- a header shows its net value in the document's currency also when that is PLN
  ('OPNGINFOPATH', 'Nie_pytaj_o_tymczasowosc', 'B', 0),  -- does not ask whether a document is temporary
  ('OPNGINFOPATH', 'Nr_wewn_tylko_duze_litery', 'B', 0),  -- internal numbers in capitals
  ('OPNGINFOPATH', 'NrDokFin_tylko_duze_litery', 'B', 0),  -- document numbers in capitals
  ('OPNGINFOPATH', 'Obroty_korekty_to_storno', 'B', 0),  -- corrections count as negative turnover
  ('OPNGINFOPATH', 'ObrotyTowaruWylFiltryProczKontrah', 'B', 1),  -- turnover opened from a contractor drops other filters
  ('OPNGINFOPATH', 'ObrotyTowaruWylFiltryProczTowaru', 'B', 1),  -- turnover opened from goods drops other filters
  ('OPNGINFOPATH', 'Ostrzeganie o powtorzeniu numeru dokfin', 'B', 0),  -- warns of a repeated document number
  ('OPNGINFOPATH', 'Ostrzeganie o powtorzeniu numeru magazynowego', 'B', 0),  -- warns of a repeated warehouse number
  ('OPNGINFOPATH', 'Ostrzeganie o powtorzeniu numeru wewnetrznego', 'B', 0),  -- warns of a repeated internal number
  ('OPNGINFOPATH', 'Ostrzeganie restrykcyjne o powtorzeniu numeru wewn', 'B', 1),  -- a repeated internal number refuses the save
  ('OPNGINFOPATH', 'Pobieraj_cene_z_najwyzszej_klasy_cen', 'B', 0),  -- first price class when the wanted one has no price
  ('OPNGINFOPATH', 'Pokaz_uwagi_dla_sprzedajacego', 'B', 0),  -- shows the goods remark for the seller
  ('OPNGINFOPATH', 'Pokaz_wybor_przepisywania_cen', 'B', 1),  -- asks how order prices go to the document
  ('OPNGINFOPATH', 'Pole "Dotyczy" na FV', 'X', ''),  -- text of the field "Dotyczy" on invoices
  ('OPNGINFOPATH', 'PrintSWW', 'B', 1),  -- prints product codes on documents
  ('OPNGINFOPATH', 'PrintSymbol', 'B', 0),  -- prints goods symbols
  ('OPNGINFOPATH', 'PrzeniesOpakZwZmpoDoOppo', 'B', 1),  -- returnable packaging goes from the order to the document
  ('OPNGINFOPATH', 'PrzenosOdbierajacegoZKartyKontrahenta', 'B', 0),  -- recipient from the contractor card
  ('OPNGINFOPATH', 'przepisz_dodatkowe_uwagi_kontrah_do_oper', 'B', 1),  -- invoice remark of the contractor goes to the document
  ('OPNGINFOPATH', 'Przepisz_sposob_platnosci_z_WZ_do_FV', 'B', 0),  -- payment method of the goods-issue note goes to the invoice
  ('OPNGINFOPATH', 'przepisz_ugrpGUID_z_kontrah', 'B', 0),  -- document takes the contractor's owner group
  ('OPNGINFOPATH', 'przepisz_uwagi_kontrah_do_oper', 'B', 0),  -- remarks of the contractor go to the document
  ('OPNGINFOPATH', 'PrzepiszGUIDZleceniaProd', 'B', 0),  -- key of the production order goes to the document
  ('OPNGINFOPATH', 'PrzepiszKatColeZPozycjiZM27', 'B', 0),  -- categories of order positions go to the document; the same key with 28, 52, 73, 74, 87, 91, 108, 109, 110 for the other order kinds
  ('OPNGINFOPATH', 'PrzepiszKatColeZPozycjiZM28', 'B', 0),
  ('OPNGINFOPATH', 'PrzepiszKatColeZPozycjiZM52', 'B', 0),
  ('OPNGINFOPATH', 'PrzepiszKatColeZPozycjiZM73', 'B', 0),
  ('OPNGINFOPATH', 'PrzepiszKatColeZPozycjiZM74', 'B', 0),
  ('OPNGINFOPATH', 'PrzepiszKatColeZPozycjiZM87', 'B', 0),
  ('OPNGINFOPATH', 'PrzepiszKatColeZPozycjiZM91', 'B', 0),
  ('OPNGINFOPATH', 'PrzepiszKatColeZPozycjiZM108', 'B', 0),
  ('OPNGINFOPATH', 'PrzepiszKatColeZPozycjiZM109', 'B', 0),
  ('OPNGINFOPATH', 'PrzepiszKatColeZPozycjiZM110', 'B', 0),
  ('OPNGINFOPATH', 'PrzepiszKatColZZamowienia', 'B', 0),  -- categories of the order go to the document
  ('OPNGINFOPATH', 'PrzepiszUwagiZZamowienia', 'B', 0),  -- remarks of the order go to the document
  ('OPNGINFOPATH', 'PrzepiszUwagiZZlecenia', 'B', 0),  -- remarks of the production order go to the document
  ('OPNGINFOPATH', 'Pytac_o_przeliczanie_cen_zakupu', 'B', 1),  -- asks before purchase prices are written
  ('OPNGINFOPATH', 'PytajoFVdoPZ', 'B', 0),  -- ... for the goods receipt of an invoice
  ('OPNGINFOPATH', 'PytajoFVdoWZ', 'B', 0),  -- ... for the goods-issue note of an invoice
  ('OPNGINFOPATH', 'PytajoWalutePrzyDokKrajowym', 'B', 0),  -- new-document wizard asks for the currency
  ('OPNGINFOPATH', 'Rezerwacja', 'B', 0),  -- reservations on documents
  ('OPNGINFOPATH', 'Rezerwacja aktywna', 'B', 0),  -- reservations take part in the stock check
  ('OPNGINFOPATH', 'Robocizna_Widoczne_w_Kart_Towr', 'B', 0),  -- labour cards stand in the goods register
  ('OPNGINFOPATH', 'Sortowanie - Operacja Magazynowa', 'I', 0),  -- position order of the group: 0 as entered, 1 service, tree, symbol, 2 service, symbol
  ('OPNGINFOPATH', 'Sortowanie - Serwis', 'I', 0),  -- position order of the group: 0 as entered, 1 service, tree, symbol, 2 service, symbol
  ('OPNGINFOPATH', 'Sortowanie - Sprzedaż Inna', 'I', 0),  -- position order of the group: 0 as entered, 1 service, tree, symbol, 2 service, symbol
  ('OPNGINFOPATH', 'Sortowanie - Sprzedaż towarów i usług', 'I', 0),  -- position order of the group: 0 as entered, 1 service, tree, symbol, 2 service, symbol
  ('OPNGINFOPATH', 'Sortowanie - Zakup Pozostały', 'I', 0),  -- position order of the group: 0 as entered, 1 service, tree, symbol, 2 service, symbol
  ('OPNGINFOPATH', 'Sortowanie - Zakup towarów i usług', 'I', 0),  -- position order of the group: 0 as entered, 1 service, tree, symbol, 2 service, symbol
  ('OPNGINFOPATH', 'Sprzedaz_ponizej_ceny_min', 'B', 0),  -- sale below the minimum price allowed
  ('OPNGINFOPATH', 'Sprzedaz_ponizej_ceny_zakupu', 'B', 0),  -- sale below the purchase price allowed
  ('OPNGINFOPATH', 'ST_Widoczne_w_Kart_Towarow', 'B', 0),  -- fixed assets stand in the goods register
  ('OPNGINFOPATH', 'Tworz_automatycznie_cene_sprzedazy_gdy_brak', 'B', 0),  -- a purchase makes a missing sale price
  ('OPNGINFOPATH', 'UprawnieniaDoZapisow_w_Obrotach', 'B', 1),  -- documents are seen by their owner group only
  ('OPNGINFOPATH', 'UprawnieniaDoZapisow_w_towarach', 'B', 1),  -- goods are seen by their owner group only
  ('OPNGINFOPATH', 'Uwagi1', 'X', 'Sprzedawca zastrzega sobie prawo naliczania kar umownych w wysokości 0,5% dziennie. Za dzień zapłaty uważa się dzień wpływu należności na konto bankowe lub do kasy firmy.'),  -- first default remark on documents
  ('OPNGINFOPATH', 'Uwagi2', 'X', 'Towar stanowi własność firmy do momentu uregulowania całości należności'),  -- second default remark
  ('OPNGINFOPATH', 'ViewLastDni', 'I', 31),  -- days back shown by document lists
  ('OPNGINFOPATH', 'WidocznaStawkaVat0', 'B', 1),  -- rate stands in VAT tables
  ('OPNGINFOPATH', 'WidocznaStawkaVat22', 'B', 1),  -- rate stands in VAT tables
  ('OPNGINFOPATH', 'WidocznaStawkaVat3', 'B', 1),  -- rate stands in VAT tables
  ('OPNGINFOPATH', 'WidocznaStawkaVat5', 'B', 1),  -- rate stands in VAT tables
  ('OPNGINFOPATH', 'WidocznaStawkaVat6', 'B', 1),  -- rate stands in VAT tables
  ('OPNGINFOPATH', 'WidocznaStawkaVat7', 'B', 1),  -- rate stands in VAT tables
  ('OPNGINFOPATH', 'WidocznaStawkaVatNiePodl', 'B', 1),  -- rate stands in VAT tables
  ('OPNGINFOPATH', 'WidocznaStawkaVatZw', 'B', 1),  -- rate stands in VAT tables
  ('OPNGINFOPATH', 'WidoczneSegmentyNazw', 'B', 0),  -- goods search by name pattern
  ('OPNGINFOPATH', 'WyborWidokuWWyszukiwaniuTowarow', 'B', 0),  -- goods search offers views
  ('OPNGINFOPATH', 'WyszukiwanieTowarowInneMagazyny', 'I', 0),  -- goods search shows other warehouses
  ('OPNGINFOPATH', 'ZakazEdycjiWZPZPodczepionych', 'B', 1),  -- invoiced goods-issue notes and receipts are closed
  ('OPNGINFOPATH', 'Zakup pozostaly ma pozycje', 'B', 0),  -- other purchases have positions
  ('OPNGINFOPATH', 'ZamDniRealizacji', 'I', 5),  -- days of order fulfilment
  ('OPNGINFOPATH', 'Zest_roczne_narast_KPiR_Od_Msc', 'B', 0),  -- yearly ledger from a chosen month
  ('OPNGINFOPATH', 'Zmiana_statusu_zm_po_zrealizowaniu_pozycji', 'B', 0),  -- a fully realised order gets status 2
  ('OPNGINFOPATH', 'ZmienianaIdnVatNaZeroDlaFvWalutowych', 'B', 1),  -- invoices in currency get 0 % VAT
  ('Owner', 'Konta na FV exp', 'X', ''),  -- accounts on export invoices; empty = the accounts of DaneFirmy
  ('Owner', 'Konta na FV UE', 'X', ''),  -- accounts on intra-community invoices; empty = the accounts of DaneFirmy
  ('', 'PayLinkText', 'X', 'Sprzedający niniejszym informuje, że wierzytelności wynikające z niniejszej faktury lub z nią związane będą przedmiotem przelewu na rzecz:'),  -- text on invoices with a payment link
  ('', 'Place', 'A', ''),  -- place of issue printed on documents
  ('Place', 'Inicjuj_grupe_upr_pracownik', 'B', 0),  -- new employees get the user's group
  ('Pliki_Wydrukow\\Place', 'ZFRON_NazwaFirmy', 'A', ''),  -- company line of disabled-workers statements; empty = name, address and tax number
  ('', 'Podlaczona_linia_tel', 'B', 0),  -- numbers are dialled through a connected line
  ('Produkcja', 'Informuj_o_braku_receptury_dla_towru', 'B', 1),  -- tells when a product has no recipe; the spelling belongs to the key
  ('Produkcja', 'Inicjuj_grupe_upr_receptur', 'B', 1),  -- new recipes get the user's group
  ('Produkcja', 'Kalkukacja receptury wg. cen ewidencyjnych', 'B', 0),  -- cost of a recipe from evidence prices; the spelling belongs to the key
  ('Produkcja', 'KalkulacjaTylkoDlaProduktuGlownego', 'B', 1),  -- by-products carry no cost
  ('Produkcja', 'Kontrola_aktualnosci_cen_zakupu', 'B', 0),  -- warns of old purchase prices in the calculation
  ('Produkcja', 'Przepisywac_Terminrealizacji_Z_Naglowka dla zlecen', 'B', 1),  -- positions of production orders take the header's date
  ('Produkcja', 'Receptury domyslnie nie kompensowac', 'B', 1),  -- new recipe products are not merged
  ('Produkcja', 'Receptury_przypisz_podrecepture', 'B', 1),  -- a component with one recipe gets it at once
  ('Produkcja', 'RecepturyAktywneZamiennikiWgLP', 'B', 0),  -- substitutes of recipe inputs by their order
  ('', 'PrzekroczIlosciZeZlecProdNaDokRW', 'B', 0),  -- issues may exceed the quantity of the production order
  ('Przelewy', 'Transakcje_SP', 'B', 1),  -- offers split payment in transfers
  ('', 'PrzeliczajTabelkeVatDlaZkImZTUE', 'B', 1),  -- VAT table recalculated on imports and intra-community purchases
  ('', 'Przepisz_katcol_kontrah_do_opng', 'B', 1),  -- contractor's categories go to the document
  ('', 'Przepisz_stawke_VAT_z_ZM', 'B', 0),  -- VAT rate taken from the order position
  ('', 'PrzepiszTerminWaznosciZDostaw', 'B', 1),  -- deliveries are chosen by their expiry date
  ('', 'Przestaw_status_opng_po_wydruku_mailem', 'B', 0),  -- status 1 on a trade document after it was mailed
  ('', 'Przestaw_status_po_wydruku_mailem', 'B', 0),  -- status 1 on documents mailed in a series
  ('', 'PlikKolektoraDanych', 'A', 'TestCollector.txt'),  -- where a data collector leaves its codes and quantities
  ('', 'Przestaw_status_zmng_po_wydruku_mailem', 'B', 0),  -- status 16 on an order after it was mailed
  ('', 'PrzypisywacCenyEwidDoINWENT', 'B', 0),  -- evidence price on stock-takings
  ('', 'PrzypisywacCenyEwidDoPW', 'B', 0),  -- evidence price on internal receipts
  ('', 'PrzypisywacCenyEwidDoRW', 'B', 0),  -- evidence price on internal issues
  ('', 'PytacOPrzepisanieDatyWplywuDoDatyVAT', 'B', 1),  -- asks before the receipt date becomes the VAT date
  ('Rabaty', 'Rabaty hierarchiczne uzywaj daty waznosci', 'B', 0),  -- the matrix has validity dates
  ('Rabaty', 'RabatyHierarchiczne', 'I', 1),  -- 1 = offers and the discount matrix take part in prices
  ('RDB', 'Maksymalna_zmiana_daty_raportu_brygady', 'I', 5),  -- days back for which a brigade report may be entered
  ('', 'receptury_kalkulacja_po_zapisie', 'B', 0),  -- cost of a recipe is calculated on save
  ('', 'Rejestr_vat_struktura_naliczenie_by_call', 'B', 0),  -- 1 = VAT structure by kelt_vat_struktura
  ('', 'Rejestr_vat_struktura_pre_wspolczynnik', 'N', 100),  -- first coefficient of the VAT structure in percent
  ('', 'Rejestr_vat_struktura_wspolczynnik', 'N', 100),  -- second coefficient of the VAT structure in percent
  ('', 'rozrzucanie_kosztu_nabycia', 'B', 1),  -- acquisition cost is spread over the positions; 1 chosen of two defaults, so that entered costs reach the stock value
  ('', 'rozrzucanie_kosztu_nabycia_Typ', 'I', 0),  -- way of spreading: 0 by value, above 0 shows the cost field
  ('', 'rozrzucanie_kosztu_nabycia_ZT', 'B', 1),  -- the same for purchases of goods
  ('', 'SerwerMailSender', 'B', 0),  -- 1 = printouts are mailed by the server (com_mailer), 0 = by the workstation
  ('', 'SerwerMailSenderChoiceEmail', 'B', 0),  -- asks for the addresses before server mailing
  ('', 'Sortowanie pozycji dokumentu RV', 'A', 'P.towrsymb, P.Lp'),  -- order of printed positions of kind 11
  ('', 'Sortuj_po_LP_przy_realiz_zam', 'B', 0),  -- realised order positions keep the order's sequence
  ('', 'Sprawdz_unikalnosc_lp_ks_podawcza_str', 'B', 0),  -- correspondence numbers are checked for uniqueness
  ('', 'sprawdzaj_kontakty_kontrah', 'I', 0),  -- save of a contractor without contacts: 1 refuses, above 1 warns
  ('', 'sprawdzaj_kontakty_kontrah_rodzaj', 'A', 'rodzaj = 0'),  -- contractors for which contacts are checked
  ('', 'Sprzedaz_export_Brutto_do_rozrach', 'B', 1),  -- settlement amount of exports = gross
  ('', 'Sprzedaz_export_BruttoWal_do_rozrach', 'B', 1),  -- settlement amount of exports = gross in currency
  ('SQLki', 'ListaProdukcyjnaPrnZCall', 'B', 0),  -- production list by fr_kelt_ZP MODE01
  ('SQLki', 'SQL_NalepkiTowaroweOpNg', 'X', 'SELECT L.*, O.ilosc, O.datawystaw, O.termin_waznosci, O.cenanet, O.cenabrt, O.ilewopakowaniu, CEILING(O.ilosc / NULLIF(O.ilewopakowaniu, 0)) AS opakowan FROM oppo O JOIN v_goods_label L ON L.GUID = O.idntowr AND L.klasa = [KlasaCen] WHERE O.idnoper = %s AND O.usluga <= 0 AND _Sees_Group(L.ugrpGUID) ORDER BY O.LP'),  -- data of goods labels
  ('SQLki', 'SQL_NalepkiTowaroweZmNg', 'X', 'SELECT L.*, O.ilosc, N.datawystaw, O.cenanet, O.cenabrt, O.ilewopakowaniu, CEILING(O.ilosc / NULLIF(O.ilewopakowaniu, 0)) AS opakowan FROM zmpo O JOIN zmng N ON N.GUID = O.idnNG AND N.wersja = O.wersja JOIN v_goods_label L ON L.GUID = O.idntowr AND L.klasa = [KlasaCen] WHERE O.idnNG = %s AND O.usluga <= 0 AND _Sees_Group(L.ugrpGUID) ORDER BY O.Lp'),  -- data of goods labels of orders
  ('', 'SSLEAY_DEBUG', 'B', 0),  -- trace of HTTPS calls
  ('ST ZT MG ZM\\Edycja', 'Pokazuj okno przeglądarki przy wyborze towaru', 'B', 1),  -- goods choice opens the register; no default is fixed
  ('', 'status_www_na_1', 'B', 1),  -- new goods cards are shown on the web
  ('System', 'Adres IP bazy zamowien', 'A', ''),  -- its server address
  ('System', 'Adres_historii_zmian', 'A', ''),  -- the maker's server with the history of versions; empty = not shown
  ('System', 'Adres_informacji_o_wersji', 'A', ''),  -- the maker's file with the recommended version of the database
  ('System', 'Informuj_o_delta_SQL_Zmian', 'B', 0),  -- warns when the database is of another version than the recommended one
  ('System', 'Haslo programu zamowien', 'A', 'kestra'),  -- what a contractor's password there begins as
  ('System', 'Serwer SMTP zamowien', 'A', ''),  -- its mail server
  ('System', 'Nazwa bazy danych zamowien', 'A', ''),  -- database of the order-entry program; empty = none
  ('', 'Systemowy Katalog Terminala', 'A', ''),  -- program that reads the data-collector terminal
  ('', 'Systemowy Katalog Terminala wprowadz', 'A', ''),  -- program that sends data to the terminal
  ('', 'Szukanie_inkrementalne_po_staremu', 'B', 0),  -- 1 = older find dialog instead of the incremental search
  ('Tesmar', 'Nazwa_rysunku_aster', 'A', 'Aster_blob_orig.rys'),  -- drawing that a detail of any shape begins as in the nesting system
  ('Tesmar', 'Zrodlo_danych_aster', 'A', ''),  -- ODBC data source of the nesting system; empty = none
  ('Tesmar', 'Wydzial_obrobki', 'A', 'W-1'),  -- the department of the statements D3
  ('Tesmar', 'Wydzial_spawania', 'A', 'W-2'),  -- the department of the statements E2
  ('Tesmar', 'Wydzial_malowania', 'A', 'W-3'),  -- the department that coats elements
  ('Tesmar', 'Gniazda_rozkroju', 'A', 'CA,CP'),  -- work centres whose details go to the nesting system (D4)
  ('Tesmar', 'Gniazda_spawania', 'A', 'LST1,LST2,LEA'),  -- the work centres of the three statements D9
  ('Tesmar', 'Only_TEST_AR', 'B', 0),  -- shows allowances, gross dimensions, stage, budget and cost remarks of construction objects
  ('Tesmar', 'Grupa_technologow', 'A', '{E331D395-E4C7-4656-AB98-7D73DA2C8AFD}'),  -- group of persons who are offered as the technologist of a drawing
  ('Tesmar', 'Nawa_domyslna', 'I', 3),  -- number of a hall bay whose name has no digits
  ('', 'TesmarImportWWW', 'A', ''),  -- address of the documentation import page, ends with the session token; empty hides the import
  ('', 'towr_blokada_powtorzenia_symbolu', 'B', 0),  -- a repeated goods symbol refuses the save instead of warning
  ('', 'towr_klonuj_cechy', 'B', 0),  -- ... its features
  ('', 'towr_klonuj_cennik', 'B', 1),  -- cloning a goods card copies its prices
  ('', 'towr_klonuj_dokumenty', 'B', 0),  -- ... its documents
  ('', 'towr_klonuj_oferty', 'B', 1),  -- ... its offers
  ('', 'towr_klonuj_transl', 'B', 1),  -- ... its translations
  ('', 'uprawnienia_magazynow_wg_grup', 'B', 0),  -- warehouse rights are named by the warehouse's group number
  ('', 'urlNip24', 'A', ''),  -- address of the company-data service, %s = tax number, owner, session; empty switches the look-up off
  ('', 'urlNip24_NipStatus', 'A', ''),  -- the same, VAT payer check
  ('', 'urlNip24_VIESData', 'A', ''),  -- the same, EU VAT number check
  ('', 'urlNip24FullInfo', 'A', ''),  -- the same, full record written to the database
  ('', 'Ustaw_jpkgtu_na_podstawie_pozycji', 'B', 0),  -- GTU codes of a document come from its positions only
  ('', 'UstawDomyslnyKontrahDlaSTZS', 'A', '{20000000-0000-4000-8002-000000000001}'),  -- key of the contractor put on new receipts
  ('', 'UsunIstniejaceInstancjeAplikacji', 'B', 1),  -- a second start of the program ends the first
  ('Verolan', 'IFDEF', 'A', ''),  -- customer symbol of the build, written by the first start
  ('Verolan', 'walidacja_pol_aktywna', 'B', 0),  -- switches the field validation of sys_fld_validator_ng on
  ('', 'wiele_tabel_kursow', 'B', 0),  -- several exchange-rate tables
  ('Wolmar2003\\Parametry_ogolne', 'Nazwiska_wielkimi_literami', 'I', 0),  -- 1 = surnames in capitals
  ('Wolmar2003\\Progi_podatkowe_stawki_ZUS', 'I_prog_podatkowy', 'N', 0),  -- first tax threshold; 0 chosen of two defaults = no threshold
  ('Wolmar2003\\Progi_podatkowe_stawki_ZUS', 'II_prog_podatkowy', 'N', 0),  -- second tax threshold
  ('Wolmar2003\\Progi_podatkowe_stawki_ZUS', 'Kwota_wolna_od_podatku_roczna', 'N', 530.08),  -- yearly tax-free amount
  ('Wolmar2003\\Progi_podatkowe_stawki_ZUS', 'Podstawowa_zaliczka_na_podatek', 'N', 19),  -- basic rate in percent
  ('Wolmar2003\\Progi_podatkowe_stawki_ZUS', 'Procent_podatku po_II_progu', 'N', 40),  -- rate above the second threshold; the key holds a blank
  ('Wolmar2003\\Progi_podatkowe_stawki_ZUS', 'Procent_podatku_po_I_progu', 'N', 30),  -- rate above the first threshold
  ('Wolmar2003\\Progi_podatkowe_stawki_ZUS', 'Zmniejszony_procent_podatku_po_I_progu', 'N', 19),  -- reduced rate above the first threshold
  ('Wolmar2003\\Progi_podatkowe_stawki_ZUS', 'Zmniejszony_procent_podatku_po_II_progu', 'N', 30),  -- reduced rate above the second threshold
  ('', 'Wybor akwizytora w dokumentach ST', 'B', 0),  -- sales agent may be chosen on sales documents
  ('', 'Wybor platnika w dokumentach ST', 'B', 0),  -- payer may be chosen on sales documents
  ('', 'WyborModalnyTowaruWPoz', 'B', 0),  -- the first letter of a position's goods opens their register
  ('Wydruk', 'Dekretka_FV_SQL', 'X', ''),  -- query of the posting lines with [_idnoper_] and [_GUID_]; under 4 characters = off
  ('Wydruk', 'Konta_Na_FV_Widoczne', 'B', 0),  -- prints the posting sheet with accounts
  ('', 'Wydruk_korekt_wymus_sortowanie_cds', 'A', 'Lp'),  -- order of printed correction positions
  ('Wydruk_Ralvex', 'AdresWysylkowy', 'B', 1),  -- prints the delivery address
  ('', 'WydrukFVUproszczony', 'I', 0),  -- 0 one-line layout of invoices, 1 full layout
  ('Wydruki', '9_0_Anulowane_poz_aktywne', 'B', 1),  -- cancelled positions are printed on internal documents
  ('Wydruki', '11_0_Anulowane_poz_aktywne', 'B', 1),  -- cancelled positions are printed on internal documents
  ('Wydruki', '46_0_Anulowane_poz_aktywne', 'B', 1),  -- cancelled positions are printed on internal documents
  ('Wydruki', '47_0_Anulowane_poz_aktywne', 'B', 1),  -- cancelled positions are printed on internal documents
  ('Wydruki', '9_0_Usuniete_poz_aktywne', 'B', 0),  -- deleted positions are printed on internal documents
  ('Wydruki', '11_0_Usuniete_poz_aktywne', 'B', 0),  -- deleted positions are printed on internal documents
  ('Wydruki', '46_0_Usuniete_poz_aktywne', 'B', 0),  -- deleted positions are printed on internal documents
  ('Wydruki', '47_0_Usuniete_poz_aktywne', 'B', 0),  -- deleted positions are printed on internal documents
  ('Wydruki', 'CALL_OF_PR', 'B', 0),  -- offer data by fr_kelt_OP
  ('Wydruki', 'CALL_Wydruk_OP', 'X', ''),  -- query in place of the positions query, #GUID# = document; empty = off
  ('Wydruki', 'Dopuszczaj_zerowe_pozycje_na_wydrukach', 'B', 0),  -- documents without positions may be printed
  ('Wydruki', 'DrukarkaFiskalna_PrintTimeOut', 'I', 500),  -- timeout of the fiscal printer in milliseconds
  ('Wydruki', 'Drukować WZ za FV', 'B', 1),  -- prints the goods-issue note after the invoice
  ('Wydruki', 'Drukuj czas w stopce', 'B', 0),  -- prints the time in the footer
  ('Wydruki', 'Drukuj_DUPLIKAT_na_dok_magazynowych', 'B', 0),  -- marks reprinted warehouse documents
  ('Wydruki', 'Drukuj_KP_dla_FV_gotowkowych', 'B', 0),  -- prints the cash voucher of a cash invoice
  ('Wydruki', 'Drukuj_Numer_WZ_na_FV', 'B', 0),  -- prints the goods-issue numbers on invoices
  ('Wydruki', 'Drukuj_oryginal_na_dokumentach', 'B', 1),  -- prints the word "ORYGINAŁ"
  ('Wydruki', 'Dynamiczny numer konta', 'B', 0),  -- individual account number per contractor (GetNRBbyIDN)
  ('Wydruki', 'EDI_Katalog_plikow', 'A', ''),  -- folder of EDI invoices; asked when empty
  ('Wydruki\\FR', 'Alternatywne wydruki FR3', 'B', 0),  -- offers alternative templates
  ('Wydruki\\FR', 'Alternatywne wydruki FR3 w Grupach', 'B', 0),  -- ... also inside groups
  ('Wydruki\\FR', 'Niestandardowe marginesy', 'B', 0),  -- own margins
  ('Wydruki\\FR', 'Sprawdzaj nowsze wersje', 'B', 0),  -- looks for newer templates
  ('Wydruki\\FR', 'Tryb_Laczenia_Wydrukow', 'I', 1),  -- joins the printouts of a series
  ('Wydruki\\FR', 'Wysokosc dolnego marginesu', 'N', 0),  -- own lower margin
  ('Wydruki\\FR', 'Wysokosc gornego marginesu', 'N', 0),  -- own upper margin
  ('Wydruki\\FR', 'Wysokosc lewego marginesu', 'N', 0),  -- own left margin
  ('Wydruki\\FR', 'Wysokosc prawego marginesu', 'N', 0),  -- own right margin
  ('Wydruki\\FR', 'Zawsze_wymuszaj_pytanie_o_drukarke', 'B', 0),  -- always asks for the printer
  ('Wydruki\\FV', 'Dodatkowe uwagi na fakturze', 'X', ''),  -- further remark on invoices
  ('Wydruki\\FV', 'dok_seryjne_drukuj_oryginal', 'B', 1),  -- originals in serial printing
  ('Wydruki\\FV', 'dok_seryjne_ilosc_kopii', 'I', 0),  -- copies in serial printing
  ('Wydruki\\FV', 'dok_seryjne_ilosc_WZ', 'I', 0),  -- goods-issue copies in serial printing
  ('Wydruki\\FV', 'Domyslny tryb druku z operdoc', 'B', 1),  -- print mode after issue from operdoc.PrintAutomat
  ('Wydruki\\FV', 'Domyslny wydruk FV', 'A', ''),  -- scenario of invoices after issue; empty = first linked scenario
  ('Wydruki\\FV', 'Domyslny wydruk po wystawieniu paragonu', 'A', 'STPRN_PARAGON_I_DOKUMENT'),  -- scenario after a receipt
  ('Wydruki\\FV', 'Domyslny wydruk po wystawieniu ST RU', 'A', 'STPRN_PARAGON_I_DOKUMENT'),  -- scenario after a simplified bill
  ('Wydruki\\FV', 'Drukuj wage na FV/WZ', 'B', 0),  -- prints weights
  ('Wydruki\\FV', 'Drukuj zaleglosci na kopiach FV', 'B', 1),  -- arrears also on copies
  ('Wydruki\\FV', 'Drukuj_KP_w_dok_seryjnych', 'B', 0),  -- cash vouchers in serial printing
  ('Wydruki\\FV', 'Jednostka_wagi_w_karcie_towarowej', 'A', 'kg'),  -- unit of the goods weight
  ('Wydruki\\FV', 'Konta na dokumentach dwuliniowe', 'B', 1),  -- bank name and account on two lines
  ('Wydruki\\FV', 'Niestandardowa_kopie_dok_seryjnych', 'B', 0),  -- own copy numbers in serial printing
  ('Wydruki\\FV', 'OpTyp_ZT_ilosc_WZ', 'I', 1),  -- goods-receipt copies of purchases
  ('Wydruki\\FV', 'Oryginal eFaktur tylko mailem', 'B', 0),  -- the original of an e-invoice goes by mail only
  ('Wydruki\\FV', 'Pokazuj nazwisko wyst FV', 'B', 1),  -- name of the issuing person
  ('Wydruki\\FV', 'Pytaj o drukarke powystawieniu dok wyjatki', 'A', ';-1;'),  -- kinds between semicolons that keep the printer dialog
  ('Wydruki\\FV', 'Pytaj o drukarke powystawieniu FV', 'B', 0),  -- printer dialog after issue
  ('Wydruki\\FV', 'Pytaj o wydruk powystawieniu FV', 'B', 1),  -- asks before the print after issue
  ('Wydruki\\FV', 'Pytaj o wydruk powystawieniu FV old', 'B', 1),  -- the same for the older editor
  ('Wydruki\\FV', 'Sortowanie pozycji dokumentu FV', 'A', 'P.Lp'),  -- order of printed positions
  ('Wydruki\\FV', 'Szybki wydruk operacji po zapisie', 'B', 0),  -- print after issue without choosing a scenario
  ('Wydruki\\FV', 'Tlumaczenia na dokumentach', 'B', 1),  -- printouts are translated into the document's language
  ('Wydruki\\FV', 'Wysokosc pola naglowka na FR3', 'I', 300),  -- height of the header field
  ('Wydruki\\FV', 'ZamknijWydrukowanaOperacje', 'B', 0),  -- a printed document is closed (Opng_E_Run after.print)
  ('Wydruki\\FV_Exp', 'Adres_firmy_na_FVExp', 'A', ''),  -- company address on export invoices; empty = the company's address line
  ('Wydruki\\FV_Exp', 'WydrukujNazwaMagazynuNaFVExp', 'B', 1),  -- warehouse name on export invoices
  ('Wydruki', 'Having_pozycji_wydruku_korekty', 'X', ' HAVING ilosc<>ilosc_jest or (idnvat<>idnvat_jest and wartvat<>wartvat_jest) or cenabrt<>cenabrt_jest or wartbrt_jest<>wartbrt or pkwiu_bylo <> pkwiu_jest or wartnetWal_jest<>wartnetWal or towrnazwa_jest<>towrnazwa_bylo or Jednostka<>Jednostka_bylo '),  -- printed corrections list changed positions only
  ('Wydruki', 'ImieNazwiskoWStopceWydrukow', 'B', 0),  -- prints the name in the footer
  ('Wydruki', 'Informacje o magazynie na Fakturze', 'B', 1),  -- prints the warehouse
  ('Wydruki', 'Liczba kopii dok. FV', 'I', 1),  -- copies of invoices
  ('Wydruki', 'Liczba kopii dok. FVKor', 'I', 1),  -- copies of corrections
  ('Wydruki', 'Liczba kopii dok. magazynowych', 'I', 1),  -- copies of warehouse sections
  ('Wydruki', 'Liczba kopii dok. WZ', 'I', 1),  -- copies of goods-issue notes
  ('Wydruki', 'LoginWStopceWydrukow', 'B', 0),  -- prints the login in the footer
  ('Wydruki', 'Logo po prawej', 'B', 0),  -- logo on the right
  ('Wydruki\\Logo', 'Logo na wydrukach - szerokosc', 'I', 0),  -- logo width in hundredths
  ('Wydruki\\Logo', 'Logo na wydrukach - wysokosc', 'I', 0),  -- logo height in hundredths; 0 = as the picture
  ('Wydruki\\Mg', 'Drukuj_pozycje_uslugowe_na_dok_magazynowych', 'B', 0),  -- services stand on warehouse documents
  ('Wydruki', 'Nadpisuj kopie tylko dla -1', 'B', 0),  -- copy numbers are set only where the section has -1
  ('Wydruki', 'Nazwa banku przy generowanym IBAN', 'A', ''),  -- bank name printed with them
  ('Wydruki', 'Nie drukuj WZ/PZ do FV', 'I', 1),  -- goods-issue note of an invoice made from notes: 0 printed, 1 silently left out, 2 refused with a message
  ('Wydruki', 'Numer konta dla przelewow indywidualnych', 'A', ''),  -- base number of those accounts
  ('Wydruki', 'OP_NG_ZALEGLOSCI_TEST', 'B', 1),  -- asks the server whether it builds the arrears list
  ('Wydruki', 'PDF_podkatalog_z_nr_magazynu', 'B', 0),  -- export files in a folder per warehouse
  ('Wydruki', 'Pieczatka firmowa na wydrukach', 'A', 'pieczatka.jpg'),  -- picture of the company stamp
  ('Wydruki', 'Pokaz_wszystkie_pozycje_korekty', 'B', 0),  -- printed corrections list all positions
  ('Wydruki', 'Prefiks_NIPu_firmy', 'A', 'PL'),  -- prefix of the company's tax number
  ('Wydruki', 'PrintOutputPath', 'A', ''),  -- folder of exported printouts; empty = the user's own
  ('Wydruki', 'PrintSeryjnyScenariuszDomyslny', 'A', ''),  -- scenario of serial printing
  ('Wydruki\\RR', 'Tresc oswiadczenia na FV_RR', 'X', 'Oświadczam, że jestem rolnikiem ryczałtowym zwolnionym od podatku od towarów i usług na podstawie art. 43 ust. 1 pkt 3 ustawy o podatku od towarów i usług.'),  -- statement of a flat-rate farmer
  ('Wydruki', 'STZM_NG CALL', 'B', 0),  -- document header by fr_kelt_OP OP_NG_DEFAULT
  ('Wydruki', 'Tekst upowaznienia stalego', 'A', 'Upoważnienie stałe nr %d'),  -- standing authorisation on invoices
  ('Wydruki', 'Uwagi na FV Eksportowej', 'X', ''),  -- first remark on export invoices
  ('Wydruki', 'Uwagi2 na FV Eksportowej', 'X', ''),  -- second remark on export invoices
  ('Wydruki', 'Uwzglednij_kopie_z_karty_kontrah_na_FV', 'B', 1),  -- copies from the contractor card
  ('Wydruki', 'Uzupelnienie opisu kont bankowych na dok', 'X', ''),  -- line after the accounts
  ('Wydruki', 'Widoczny IDN kontrahenta', 'B', 0),  -- prints the contractor's number
  ('Wydruki', 'Wybor banku na FV', 'B', 0),  -- the bank on an invoice is chosen at print
  ('Wydruki', 'Wybor banku na potwierdzeniu zamowienia', 'B', 0),  -- ... on an order confirmation
  ('Wydruki', 'Wybor banku uzupelnia rekord naglowka o bank', 'B', 0),  -- the chosen bank is stored in the document
  ('Wydruki', 'Wydruk dla kierowcow - Stopka', 'X', ''),  -- footer of drivers' printouts
  ('Wydruki', 'Wydruk MG dwuliniowy', 'I', 0),  -- 0 one-line, 1 two-line layout of warehouse documents
  ('Wydruki', 'WydrukiSeryjneAlternetywneScenariuszeDlaFV', 'B', 0),  -- the scenario of a series may be chosen
  ('Wydruki', 'WydrukMMpodpis1tresc', 'A', 'wystawił'),  -- signature lines of MM warehouse documents
  ('Wydruki', 'WydrukMMpodpis2tresc', 'A', 'pobrał'),  -- signature lines of MM warehouse documents
  ('Wydruki', 'WydrukMMpodpis3tresc', 'A', ''),  -- signature lines of MM warehouse documents
  ('Wydruki', 'WydrukMMpodpis4tresc', 'A', ''),  -- signature lines of MM warehouse documents
  ('Wydruki', 'WydrukMMpodpis5tresc', 'A', ''),  -- signature lines of MM warehouse documents
  ('Wydruki', 'WydrukMMpostac', 'I', 1),  -- MM warehouse documents: 0 without prices, 1 with them, 2 also with places
  ('Wydruki', 'Wydrukpodpis1tresc', 'A', 'wystawił'),  -- signature lines of other warehouse documents
  ('Wydruki', 'Wydrukpodpis2tresc', 'A', 'pobrał'),  -- signature lines of other warehouse documents
  ('Wydruki', 'Wydrukpodpis3tresc', 'A', ''),  -- signature lines of other warehouse documents
  ('Wydruki', 'Wydrukpodpis4tresc', 'A', ''),  -- signature lines of other warehouse documents
  ('Wydruki', 'Wydrukpodpis5tresc', 'A', ''),  -- signature lines of other warehouse documents
  ('Wydruki', 'Wydrukpostac', 'I', 1),  -- other warehouse documents: 0 without prices, 1 with them, 2 also with places
  ('Wydruki', 'WydrukPWpodpis1tresc', 'A', 'wystawił'),  -- signature lines of PW warehouse documents
  ('Wydruki', 'WydrukPWpodpis2tresc', 'A', 'przyjął'),  -- signature lines of PW warehouse documents
  ('Wydruki', 'WydrukPWpodpis3tresc', 'A', ''),  -- signature lines of PW warehouse documents
  ('Wydruki', 'WydrukPWpodpis4tresc', 'A', ''),  -- signature lines of PW warehouse documents
  ('Wydruki', 'WydrukPWpodpis5tresc', 'A', ''),  -- signature lines of PW warehouse documents
  ('Wydruki', 'WydrukPWpostac', 'I', 1),  -- PW warehouse documents: 0 without prices, 1 with them, 2 also with places
  ('Wydruki', 'WydrukPZpodpis1tresc', 'A', 'wystawił'),  -- signature lines of PZ warehouse documents
  ('Wydruki', 'WydrukPZpodpis2tresc', 'A', 'przyjął'),  -- signature lines of PZ warehouse documents
  ('Wydruki', 'WydrukPZpodpis3tresc', 'A', ''),  -- signature lines of PZ warehouse documents
  ('Wydruki', 'WydrukPZpodpis4tresc', 'A', ''),  -- signature lines of PZ warehouse documents
  ('Wydruki', 'WydrukPZpodpis5tresc', 'A', ''),  -- signature lines of PZ warehouse documents
  ('Wydruki', 'WydrukPZpostac', 'I', 1),  -- PZ warehouse documents: 0 without prices, 1 with them, 2 also with places
  ('Wydruki', 'WydrukRWpodpis1tresc', 'A', 'wystawił'),  -- signature lines of RW warehouse documents
  ('Wydruki', 'WydrukRWpodpis2tresc', 'A', 'pobrał'),  -- signature lines of RW warehouse documents
  ('Wydruki', 'WydrukRWpodpis3tresc', 'A', ''),  -- signature lines of RW warehouse documents
  ('Wydruki', 'WydrukRWpodpis4tresc', 'A', ''),  -- signature lines of RW warehouse documents
  ('Wydruki', 'WydrukRWpodpis5tresc', 'A', ''),  -- signature lines of RW warehouse documents
  ('Wydruki', 'WydrukRWpostac', 'I', 1),  -- RW warehouse documents: 0 without prices, 1 with them, 2 also with places
  ('Wydruki', 'Wydrukuj SWIFT przy kontach na FV', 'B', 0),  -- prints the bank's SWIFT code
  ('Wydruki', 'WydrukujNumerFaksuNabywcy', 'B', 1),  -- prints the buyer's fax number
  ('Wydruki', 'WydrukujParagonFiskalnyZamiastDokumentu', 'B', 0),  -- a receipt goes to the fiscal printer instead of paper
  ('Wydruki', 'WydrukWZpodpis1tresc', 'A', 'wystawił'),  -- signature lines of WZ warehouse documents
  ('Wydruki', 'WydrukWZpodpis2tresc', 'A', 'pobrał'),  -- signature lines of WZ warehouse documents
  ('Wydruki', 'WydrukWZpodpis3tresc', 'A', ''),  -- signature lines of WZ warehouse documents
  ('Wydruki', 'WydrukWZpodpis4tresc', 'A', ''),  -- signature lines of WZ warehouse documents
  ('Wydruki', 'WydrukWZpodpis5tresc', 'A', ''),  -- signature lines of WZ warehouse documents
  ('Wydruki', 'WydrukWZpostac', 'I', 1),  -- WZ: 0 and 1 without prices, 2 with net and gross values, 3 with costs
  ('Wydruki', 'WydrukZS ilosc kopii', 'I', 1),  -- copies of receipts
  ('Wydruki', 'Zapytania do wydrukow ZM CALL', 'B', 0),  -- order header and positions by fr_kelt_ZM
  ('Wydruki', 'Zapytania do wydrukow ZP CALL', 'B', 0),  -- production order header and positions by fr_kelt_ZP
  ('Wydruki', 'Zawsze drukuj NIP z prefiksem', 'B', 0),  -- prints the prefix also on domestic documents
  ('Wydruki', 'Zewnetrzny wydruk RW_PW', 'I', 0),  -- 1 = internal issues and receipts are printed after issue
  ('Wydruki\\ZFRON', 'Sprzedaz_ogolem_ulga_PFRON', 'N', 1.0),  -- total sales for the relief
  ('Wydruki\\ZFRON', 'wskaznik_wynagrodzen_ulga_PFRON', 'N', 1.0),  -- factor of the disabled-workers relief; read inside queries, so the row must exist
  ('', 'Wymus_przepisywanie_katcol_do_poz', 'B', 1),  -- header categories go to the positions
  ('', 'Wymuszaj_zero_stawke_VAT_dla_STFE', 'B', 0),  -- export invoices made from orders get 0 %
  ('Xpertis', 'ODBC', 'A', 'XPERTIS'),  -- ODBC data source of the outside ERP that gets materials and hours; empty hides its commands
  ('Xpertis', 'Procedura_materialow', 'A', 'mtech@verolan'),  -- its procedure that takes a material of a sub-order
  ('Xpertis', 'Procedura_godzin_planu', 'A', 'mhour@verolan'),  -- ... planned hours of a card's position
  ('Xpertis', 'Procedura_godzin_wykonanych', 'A', 'add_qgt@verolan'),  -- ... hours done on it
  ('Xpertis', 'ODBC_Import', 'A', 'XPERTIS_32bit'),  -- ODBC data source of its time registrations; empty hides the import
  ('Xpertis', 'CountOfDaysBack', 'I', 40),  -- how many days of registrations an import takes
  ('', 'wysylacFVMailZPlatnika', 'I', 1),  -- e-invoice flag from the payer (1) or the contractor (0); read inside queries, so the row must exist
  ('', 'Zakup_krajowy_walucie_Brutto_do_rozrach', 'B', 1),  -- settlement amount of domestic purchases in currency = gross
  ('', 'Zakupy_import_Netto_do_rozrach', 'B', 1),  -- settlement amount of imports = net; 1 chosen of two defaults, because import VAT is not owed to the supplier
  ('Zaleglosci', 'Wydruk_Zaleglosci_Ilosc_Dni_Przeterminowania', 'I', 0),  -- days past the payment date
  ('Zaleglosci', 'WydrukFK_Zaleglosci_TylkoPrzeterminowane', 'B', 1),  -- only overdue documents
  ('Zaleglosci', 'WydrukFV_Zaleglosci_Drukowac', 'B', 1),  -- invoices list the payer's arrears
  ('Zamowienia', 'Przepisywac_Terminrealizacji_Z_Naglowka', 'B', 1),  -- order positions take the header's date; no default is fixed, 1 saves typing
  ('Zamowienia', 'Tresc Warunki Dostawy na FV', 'X', ''),  -- delivery terms on invoices; with a language code appended, the text in that language
  ('', 'Zestawienie_Sprzedaz_Wg_daty_WZ', 'B', 0),  -- sales statement by the date of the goods-issue note
  ('', 'ZP_Clo_Widoczne', 'B', 0),  -- customs fields on purchases of kind 82
  ('', 'ZPNN_widoczne_w_operacjach', 'B', 1)  -- correspondence documents (kind 104) stand in the register
)
SELECT CONCAT('{', UPPER(UUID()), '}'), CONCAT_WS('\\', 'Ovra\\SYSTEM\\VEROLAN', NULLIF(path, '')), name,
       ELT(FIELD(kind, 'A', 'B', 'D', 'I', 'N', 'X'), 1, 5, 9, 3, 6, 16), IF(kind = 'A', content, NULL),
       IF(kind = 'B', content, 0), IF(kind = 'D', content, NULL), IF(kind = 'I', content, 0), IF(kind = 'N', content, 0),
       IF(kind = 'X', content, NULL), path = 'DaneFirmy'
FROM settings
ON DUPLICATE KEY UPDATE GUID = IReg.GUID;
