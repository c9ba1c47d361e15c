-- Rights by name. Kind 0 has the six levels below, with kind 1 the level is a number of its own. Kinds 2 and 3 only say
-- yes or no: 2 to see something, 3 to change something, for which the right "*" must be one to edit.
SET @levels = 'Nieaktywna\r\nTylko oglądanie\r\nWprowadzanie\r\nEdycja poz.własnych\r\nEdycja\r\nUsuwanie';

CREATE OR REPLACE TEMPORARY TABLE program_rights AS
WITH rights (name, kind, caption) AS (VALUES
  ('Agregator_0', 2, 'Agregator - podgląd'),  -- opens the monthly aggregator
  ('Agregator_1', 3, 'Agregator - operacja 1'),  -- one right per operation of pr_agregator_tools
  ('Agregator_2', 3, 'Agregator - operacja 2'),  -- one right per operation of pr_agregator_tools
  ('Agregator_3', 3, 'Agregator - operacja 3'),  -- one right per operation of pr_agregator_tools
  ('Agregator_4', 3, 'Agregator - operacja 4'),  -- one right per operation of pr_agregator_tools
  ('Agregator_5', 3, 'Agregator - operacja 5'),  -- one right per operation of pr_agregator_tools
  ('Agregator_6', 3, 'Agregator - operacja 6'),  -- one right per operation of pr_agregator_tools
  ('cennik|cenyzakupu', 0, 'Ceny zakupu'),  -- above 0 shows purchase prices
  ('CRM_NEW_UMOWA_XML_DOC', 3, 'Nowe uzgodnienia'),  -- new agreement document
  ('CRM_OFERTY_EDITZAM', 3, 'Edycja pozycji oferty'),  -- positions of an offer
  ('CRM_PREVIEW_UMOWA_XML_DOC', 2, 'Podgląd dokumentu umowy'),  -- preview of the agreement
  ('CRM_PREVIEW_UMOWA_XML_DOCVER', 2, 'Podgląd wersji umowy'),  -- preview of a printed version
  ('Definicja_KatCol_modyfi', 0, 'Nazwy kategorii kolumnowych'),  -- names of category columns
  ('Definicja_SlowPierw_modyfi', 0, 'Definicje słowników'),  -- defining dictionaries
  ('DyspozytorzyKierowcy_widoczne_w_systemie', 0, 'Dyspozytorzy i kierowcy'),  -- place 4106
  ('Edycja_Blokada_sprzedazy_dla_kontrahenta', 3, 'Kontrahent - blokada sprzedaży'),  -- part of the contractor card
  ('edycja_ceny_netto', 3, 'Edycja ceny netto'),  -- above 0 types a net price
  ('Edycja_Mies_Plan_Sprzed_kontrahenta', 3, 'Kontrahent - miesięczny plan sprzedaży'),  -- part of the contractor card
  ('Edycja_Minimalnej_Kwoty_Przelewu', 3, 'Kontrahent - minimalna kwota przelewu'),  -- part of the contractor card
  ('Edycja_odpowiada_kontrahenta', 3, 'Kontrahent - odpowiedzialny'),  -- part of the contractor card
  ('Edycja_Rabatow_Hierarchicznych', 3, 'Macierz rabatów'),  -- above 0 edits the discount matrix
  ('Edycja_Tabeli_Rabatow', 3, 'Tabela rabatów'),  -- above 0 edits the discount table
  ('Edycja_Warunkow_Handl_kontrah_dni_opoz', 3, 'Kontrahent - dni opóźnienia'),  -- part of the contractor card
  ('Edycja_Warunkow_Handlowych_kontrahenta', 3, 'Kontrahent - warunki handlowe'),  -- part of the contractor card
  ('EdycjaCenyEwidencyjnej', 0, 'Edycja ceny ewidencyjnej'),  -- only when granted: above 0 edits
  ('EdycjaDanychAktywnychKontr', 3, 'Edycja aktywnych kontrahentów'),  -- editing of active contractors
  ('EdycjaOstCenyNabycia', 0, 'Edycja ostatniej ceny nabycia'),  -- only when granted: above 0 edits
  ('EdycjaStatusuBlokadyRozliczenKRZ', 3, 'Blokada rozliczeń kart'),  -- locks and unlocks positions, cancels cards
  ('ExpiredLoginTime', 1, 'Blokada po bezczynności (min)'),  -- level = minutes until the idle lock; 100 when not granted
  ('Generowanie_pliku_ini_dla_Mirvoku', 3, 'Plik ini programu zamówień'),  -- file for the order-entry program
  ('GlobWidocznoscCenZakupu', 2, 'Widoczność cen zakupu'),  -- level 0 hides purchase prices and calculation values everywhere
  ('HR_KD_NDE', 0, 'Osoby - nowy, edycja, usuwanie'),  -- 2 new, 4 edit, 5 delete
  ('HR_SECURE_DATA_ACCESS', 2, 'Osoby - dane poufne'),  -- home addresses
  ('IPS|Execute', 0, 'Definicje wydruków SQL'),  -- place 44005
  ('K_DOK_KONTRAHENTA', 0, 'Dokumenty kontrahenta'),  -- above 0 shows, above 1 edits, above 2 adds, above 4 deletes
  ('K_RACHUNKI_BN', 0, 'Rachunki bankowe kontrahentów'),  -- below 2 read-only
  ('Karta_towarow_wysoki_poziom_poprawiania', 3, 'Zmiana symbolu i nazwy towaru'),  -- symbol and name of existing cards
  ('Kartoteka_obrotow_zakupy_widoczne', 2, 'Obroty - zakupy widoczne'),  -- level 0 shows sales and kinds 9, 10, 11, 70 only
  ('Kartoteka_operacji', 0, 'Kartoteka operacji'),  -- place 2000
  ('kasy|1|KP', 0, 'Kasy 1 - KP'),  -- cash receipts of cash desk 1; one row per cash desk, written with it
  ('kasy|1|KW', 0, 'Kasy 1 - KW'),  -- cash payments of cash desk 1; one row per cash desk, written with it
  ('KatCol_Edycja', 0, 'Wartości kategorii kolumnowych'),  -- values of category columns
  ('KatColTylkoOgladanie', 0, 'Kategorie tylko do oglądania'),  -- only when granted: 1 or more makes category values read-only
  ('Kelt_opng_edycja_status_pakowanie', 3, 'Edycja dokumentów pakowanych'),  -- documents in status 16
  ('Kontrahent-modyfikacja_kategorii_kolumnowych', 3, 'Kontrahent - kategorie'),  -- categories on the contractor card
  ('kontrah|poziom', 0, 'Kontrahenci'),  -- register and card; 3 = only own contractors
  ('Korekta_z_innego_magazynu', 3, 'Korekta z innego magazynu'),  -- warehouses of a correction
  ('magazyny|1|przychod', 0, 'Magazyny 1 - przychód'),  -- one row per warehouse, written with it
  ('magazyny|1|rozchod', 0, 'Magazyny 1 - rozchód'),  -- one row per warehouse, written with it
  ('magazyny|przychod', 0, 'Magazyny - przychód'),  -- used when a warehouse has no right of its own
  ('magazyny|rozchod', 0, 'Magazyny - rozchód'),  -- used when a warehouse has no right of its own
  ('matrab|poziom', 0, 'Macierz rabatów - miejsce'),  -- place 6000; level 4 shows price components
  ('Mozliwosc_edycji_po_zadekr', 3, 'Edycja zadekretowanych'),  -- booked documents
  ('Możliwość oglądania "niewidocznych" osób w HR', 2, 'Osoby niewidoczne'),  -- persons hidden in the register
  ('Notatnik_zapotrzebowan', 0, 'Notatnik zapotrzebowań'),  -- place 3002
  ('Obroty_Kontrahenta', 0, 'Obroty kontrahenta'),  -- turnover statement; free when not granted
  ('Obroty_Towaru', 0, 'Obroty towaru'),  -- place 2070
  ('Obroty_Zamowien', 0, 'Obroty zamówień'),  -- place 2080; compared without regard to case
  ('OdblokujPraragonFiskalny', 3, 'Odblokowanie paragonu'),  -- fiscal-receipt flag; the spelling belongs to the name
  ('Oper_masowe_na_kart_towar', 3, 'Operacje masowe na towarach'),  -- bulk assignment
  ('Operacje_wybor_rachunku_kontrahenta', 2, 'Rachunek kontrahenta na dokumencie'),  -- above 0 shown
  ('opng|EditPoCzasie', 3, 'Edycja w okresie zamkniętym'),  -- documents of a closed period
  ('opng|EditStatus', 3, 'Zmiana statusu dokumentu'),  -- status of documents
  ('opng|rodzaj|BN', 0, 'Operacje bankowe'),  -- group 9
  ('opng|rodzaj|BN|visible', 2, 'Bank widoczny'),  -- place 2510
  ('opng|rodzaj|KA', 0, 'Kalkulacja'),  -- group 13
  ('opng|rodzaj|KS', 0, 'Kasa'),  -- group 6
  ('opng|rodzaj|KS|visible', 2, 'Kasa widoczna'),  -- place 2500
  ('opng|rodzaj|KT', 0, 'Kosztorysy'),  -- group 10
  ('opng|rodzaj|MG', 0, 'Operacje magazynowe'),  -- group 2
  ('opng|rodzaj|NN', 0, 'Kancelaria'),  -- group 17
  ('opng|rodzaj|PR', 0, 'Produkcja'),  -- group 8
  ('opng|rodzaj|RO', 0, 'Operacje rozrachunkowe'),  -- group 11
  ('opng|rodzaj|RO|visible', 0, 'Rozrachunki widoczne'),  -- place 4000; settlements of a contractor
  ('opng|rodzaj|SE', 0, 'Serwis'),  -- group 12
  ('opng|rodzaj|SI', 0, 'Sprzedaż inna'),  -- group 3
  ('opng|rodzaj|ST', 0, 'Sprzedaż towarów i usług'),  -- group 0
  ('opng|rodzaj|WE', 0, 'Dowody wewnętrzne'),  -- group 5
  ('opng|rodzaj|ZP', 0, 'Zakup pozostały'),  -- group 4
  ('opng|rodzaj|ZT', 0, 'Zakup towarów i usług'),  -- group 1
  ('PL_KD_AKORD_DRP_NDE', 0, 'Raporty dzienne brygad'),  -- new, edit, delete
  ('PL_KD_AKORD_DRP_OTWORZ', 3, 'Otwieranie raportów brygad'),  -- reopens a closed report
  ('PL_KD_PRACOW_fVisbPracownikow', 0, 'Kreator osób - pracownik'),  -- not granted, 1 or 5 shows the choice
  ('PL_KD_PRACOW_fVisbZlecBiorca', 0, 'Kreator osób - zleceniobiorca'),  -- not granted, 1 or 5 shows the choice
  ('PL_SL_BRYGADY_ROBOCZE', 0, 'Słownik brygad'),  -- place 5167
  ('PL_SL_CECHY_PRAC', 0, 'Słownik cech osób'),  -- place 5014
  ('PL_SL_DEF_SKLAD_PLAC', 0, 'Słownik składników płac'),  -- place 5088
  ('PL_SL_DZIALY_FIRMOWE', 0, 'Słownik działów'),  -- place 5400
  ('PL_SL_KALEND_PRACY', 0, 'Kalendarz pracy'),  -- place 5021
  ('PL_SL_KATEG_PRACOW', 0, 'Słownik kategorii pracowników'),  -- place 51016
  ('PL_SL_KLAS_STANOW', 0, 'Klasyfikacja stanowisk'),  -- place 42120
  ('PL_SL_KLASY_CECH', 0, 'Słownik klas cech'),  -- place 5052
  ('PL_SL_LISTY_PLAC', 0, 'Listy płac'),  -- place 5094
  ('PL_SL_MIEJSCA_WYKONYWANIA', 0, 'Słownik miejsc wykonywania'),  -- place 5018
  ('PL_SL_MIEJSCE_ZATRUDNIENIA', 0, 'Słownik miejsc zatrudnienia'),  -- place 5057
  ('PL_SL_OPISY_ZLEC', 0, 'Słownik opisów zleceń'),  -- place 5019
  ('PL_SL_PLAN_KONT', 0, 'Plan kont'),  -- place 5600
  ('PL_SL_PROC_WYPADKOW', 0, 'Słownik procentów wypadkowych'),  -- place 50022
  ('PL_SL_PRZYCZYNY_WYREJESTR', 0, 'Słownik przyczyn wyrejestrowania'),  -- place 5059
  ('PL_SL_RODZAJ_DZIALALNOSCI', 0, 'Słownik rodzajów działalności'),  -- place 5056
  ('PL_SL_RODZAJE_WYPOWIEDZEN', 0, 'Słownik wypowiedzeń'),  -- place 95075
  ('PL_SL_STANOWISKA', 0, 'Słownik stanowisk'),  -- place 5015
  ('PL_SL_TYTULY_UBEZPIECZ', 0, 'Słownik tytułów ubezpieczeń'),  -- place 5061
  ('PL_SL_URZEDY_SKARB', 0, 'Słownik urzędów skarbowych'),  -- place 5017
  ('PL_SL_WYKSZTALCENIA', 0, 'Słownik wykształceń'),  -- place 5011
  ('PL_SL_WYROZNIKI', 0, 'Słownik wyróżników'),  -- place 5555
  ('PL_SL_ZAWODY', 0, 'Słownik zawodów'),  -- place 5012
  ('Pole_Zysk_visible', 2, 'Widoczność zysku'),  -- profit columns
  ('pominiecie_kreatora_karty_towarowej', 0, 'Pominięcie kreatora towaru'),  -- goods wizard skips its first page
  ('PoprawianieRaportowBrygadPoCzasie', 3, 'Raporty brygad po czasie'),  -- any report date, account may be changed
  ('PoziomSlownikZlecKoszt', 0, 'Słownik zleceń kosztowych'),  -- dictionary of cost orders
  ('PR_PlanerProdukcji', 0, 'Planer produkcji'),  -- place 5591; 5 deletes a plan
  ('PR_SKLADNIKI', 0, 'Robocizna i media'),  -- place 5597
  ('PR_WYDZIALY_I_ZM_PROD', 0, 'Wydziały i zmiany produkcyjne'),  -- place 5941
  ('PR_ZEST_Z00', 2, 'Z00 - Informacje o realizacji kontraktu'),
  ('PR_ZEST_Z01', 2, 'Z01 - Informacja o realizacji zlecenia'),
  ('PR_ZEST_Z02', 2, 'Z02 - Zestawienie realizacji mas zleceń wg dni'),
  ('PR_ZEST_Z03', 2, 'Z03 - Lista zbiorcza gniazd'),
  ('PR_ZEST_Z04', 2, 'Z04 - Lista zbiorcza gniazd ze zleceniami'),
  ('PR_ZEST_Z05', 2, 'Z05 - Dopłaty akordowe'),
  ('PR_ZEST_Z06', 2, 'Z06 - Zestawienie mas zleceń'),
  ('PR_ZEST_Z07', 2, 'Z07 - Zestawienie mas zleceń (grupy)'),
  ('PR_ZEST_Z08', 2, 'Z08 - Lista spedycji dla zlecenia (z pozycjami)'),
  ('PR_ZEST_Z09', 2, 'Z09 - Lista spedycji wg zleceń'),
  ('PR_ZEST_Z10', 2, 'Z10 - Zbiorcze zest. wysyłek wg dni i zleceń'),
  ('PR_ZEST_Z11', 2, 'Z11 - Zbiorcze zest. wysyłek wg zleceń'),
  ('PR_ZEST_Z12', 2, 'Z12 - Raport okresowy wydziału (elementy)'),
  ('PR_ZEST_Z13', 2, 'Z13 - Raport okresowy wydziału W-1 (detale)'),
  ('PR_ZEST_Z14', 2, 'Z14 - Zestaw mas wykonanych na wydz W-3'),
  ('PR_ZEST_Z15', 2, 'Z15 - Zestaw mas wykonanych na wydziale'),
  ('PR_ZEST_Z16', 2, 'Z16 - Raport dzienny realizacji zleceń'),
  ('PR_ZEST_Z17', 2, 'Z17 - Lista elementów zlecenia'),
  ('PR_ZEST_Z21', 2, 'Z21 - Lista kart pracy wg zleceń'),
  ('PR_ZEST_Z21A', 2, 'Z21A - Lista kart realizacji pracy wg zleceń'),
  ('PR_ZEST_Z22', 2, 'Z22 - Zestawienie kart pracy wg zleceń'),
  ('PR_ZEST_Z22A', 2, 'Z22A - Zestawienie kart realizacji pracy wg zleceń'),
  ('PR_ZEST_Z23', 2, 'Z23 - Zestawienie kart pracy wg gniazd'),
  ('PR_ZEST_Z23A', 2, 'Z23A - Zestawienie kart realizacji pracy wg gniazd'),
  ('PR_ZEST_Z31', 2, 'Z31 - Roboty w toku na W-2'),
  ('PR_ZEST_Z35', 2, 'Z35 - Zestawienie kolii wg zleceń i dat'),
  ('PR_ZEST_Z40', 2, 'Z40 - Zestawienie przekazów międzywydziałowych'),
  ('PR_ZEST_Z41', 2, 'Z41 - Realizacja mas zleceń na wydziałach'),
  ('PR_ZleceniaProdukcyjne', 0, 'Zlecenia produkcyjne'),  -- place 5595
  ('PracaNaKartachZadaniowychEdycja', 3, 'Karty zadaniowe - edycja'),  -- events of task cards
  ('PracaNaKartachZadaniowychShow', 2, 'Karty zadaniowe'),  -- shows the task card window
  ('Przekroczenie_limitu_kredytu', 1, 'Przekroczenie limitu kredytu (kwota)'),  -- level = amount in whole currency units
  ('PrzekroczIlosciZeZlecProdNaDokRW', 3, 'Przekroczenie ilości ze zlecenia'),  -- upper quantity on internal issues
  ('PrzetwarzanieZamkKart', 3, 'Rozliczanie zamkniętych kart'),  -- cards of closed departments
  ('receptury|poziom', 0, 'Receptury'),  -- place 5940; 5 deletes
  ('Rejestry_sprzedazy_widoczne_w_systemie', 0, 'Rejestry sprzedaży'),  -- place 2029
  ('SL_BANKI', 0, 'Słownik banków'),  -- place 5210
  ('SL_BANKI_EDYCJA_RACH', 0, 'Rachunki własne'),  -- place 5800
  ('SL_ERP_AREA_WYDZIALY', 0, 'Miejsca'),  -- place 5161
  ('SL_ERP_WYDZIALY', 0, 'Struktura organizacji'),  -- place 5162
  ('SL_FINANSE', 0, 'Słowniki finansowe'),  -- payment methods, currencies and rates, cash desks, registers, interest, bonuses
  ('SL_GMINY', 0, 'Słownik gmin'),  -- place 5102
  ('SL_KRAJE', 0, 'Słownik krajów'),  -- place 5000
  ('SL_MIASTA', 0, 'Słownik miast'),  -- place 5100
  ('SL_OGOLNE', 0, 'Słowniki ogólne'),  -- code lists, classes of features, voivodeships
  ('SL_POWIATY', 0, 'Słownik powiatów'),  -- place 5101
  ('SL_SPRZEDAZ', 0, 'Słowniki sprzedaży'),  -- statuses, deliveries, vehicles, classes and industries of contractors
  ('SL_TOWARY', 0, 'Słowniki towarowe'),  -- units, warehouses, price classes, brands, classes of goods, assortment
  ('Slow_katcol_widoczny_w_systemie', 0, 'Kategorie kolumnowe'),  -- place 221323
  ('slow_zlecenie|poziom', 0, 'Kontrakty i zlecenia'),  -- place 5096; below 2 no new ones, below 4 no editing
  ('sprzedaz_pomimo_przekroczenia_limitow', 3, 'Sprzedaż mimo limitów'),  -- asks instead of refusing
  ('SzczegolneSposobyPlatnosci', 3, 'Szczególne sposoby płatności'),  -- special payment methods of a contractor
  ('TESMAR_AsterImportExport', 3, 'Wymiana z programem rozkroju'),  -- level 1 shows the exchange with the nesting system
  ('Tesmar_Case_Zlecenia_NDE', 0, 'Przeglądanie zlecenia'),  -- place 100109
  ('Tesmar_HierarchiaTOP_Pelne_Usuwanie', 3, 'Usuwanie w hierarchii technologii'),  -- any node may be deleted
  ('TESMAR_KaPr_NDE', 0, 'Karty pracy'),  -- new, edit; 5 deletes
  ('Tesmar_KartyRozliczen_NDE', 0, 'Karty realizacji pracy'),  -- place 40004
  ('Tesmar_Kolie_NDE', 0, 'Kolie'),  -- parcels
  ('Tesmar_KRz_zmiana_godz_tech', 3, 'Zmiana godzin technologicznych'),  -- corrects the pool of hours
  ('Tesmar_Mistrz', 0, 'Mistrzówka - dostęp'),  -- place 40006
  ('Tesmar_Mistrzowka', 0, 'Tylko mistrzówka'),  -- granted only to persons who are to see nothing but the foreman desk
  ('Tesmar_NadzorProd', 0, 'Nadzór produkcji'),  -- place 40007
  ('Tesmar_NoHideLeftPanel', 0, 'Panel lewy'),  -- only when granted: level 0 hides the left panel
  ('Tesmar_Obun_NDE', 0, 'Karty odstępstw'),  -- above 2 edits
  ('Tesmar_PrzekazyMW_NDE', 0, 'Przekazy międzywydziałowe'),  -- new, edit, delete
  ('Tesmar_Spedycja_NDE', 0, 'Spedycja'),  -- shipments
  ('Tesmar_TOB_NDE', 0, 'Dokumentacja konstrukcyjna'),  -- place 100100
  ('Tesmar_TOP_NDE', 0, 'Dokumentacja technologiczna'),  -- place 100101
  ('Tesmar_ZNVXpertis', 3, 'Import godzin z zewnętrznego ERP'),  -- import of working hours
  ('Towary_dolny_panel_widoczne_wszystkie_magazyny', 2, 'Stany wszystkich magazynów'),  -- bottom panel of the goods register
  ('towrng|poziom', 0, 'Towary'),  -- place 1100; 5 deletes
  ('TW_GenerowanieKoduKreskowego', 0, 'Generowanie kodu kreskowego'),  -- only when granted: level 0 hides it
  ('WyjazdyRewiry_widoczne_w_systemie', 0, 'Wyjazdy i rewiry'),  -- places 4103 and 4105
  ('WylaczDuplikatDlaKopiiFakturWysylanych', 0, 'Kopie e-faktur bez słowa duplikat'),  -- mailed copies
  ('Wystawianie_Dokumentow_Nietymczasowych', 3, 'Dokumenty nietymczasowe'),  -- temporary flag of a new document
  ('zakres_zmian_rabatu', 1, 'Zakres podwyższenia rabatu (pkt proc.)'),  -- level = percentage points; 0 counts as 5
  ('zakres_zmian_rabatu_minus', 1, 'Zakres obniżenia rabatu (pkt proc.)'),  -- level = percentage points; 0 counts as 5
  ('ZapisyFK|AutoDekretacja', 0, 'Autodekretacja'),  -- place 2616
  ('ZapisyFK|DekretacjaWyciagowBankowych', 0, 'Dekretacja wyciągów'),  -- place 2605
  ('ZapisyFK|WzorcePrzeksiegowan', 0, 'Wzorce przeksięgowań'),  -- place 5099
  ('Zestawienia_Kelt', 0, 'Zestawienia'),  -- place 2055
  ('ZM_BROWSER', 0, 'Zamówienia'),  -- place 3000
  ('ZM_TWORZ_ZAM_Z_OFERTY', 3, 'Zamówienie z oferty'),  -- creates an order from an offer
  ('ZM_Zamowienia_zmiana_statusu_obiegu', 0, 'Status obiegu zamówień'),  -- level limits the statuses offered
  ('zmiana_mag_w_edycji_operacji', 3, 'Zmiana magazynów w edycji'),  -- warehouses in the edit buffer
  ('ZmienStatusFiskalny', 3, 'Znacznik paragonu'),  -- fiscal-receipt flag
  ('zmng|poziom', 0, 'Zamówienia - dokumenty'),  -- group 7
  ('zs_uzytkownika', 0, 'Zestawienia użytkownika')  -- place 20001
)
SELECT * FROM rights;

INSERT INTO uprawnienia_dict (miejsce, rodzaj, opis, ValueList)
SELECT name, kind, caption, CASE kind WHEN 0 THEN @levels WHEN 1 THEN '' ELSE 'Nie\r\nTak' END FROM program_rights
ON DUPLICATE KEY UPDATE rodzaj = VALUES(rodzaj), opis = VALUES(opis), ValueList = VALUES(ValueList);

-- A yes to a command is no right to edit what it changes. Not so where the office closes what others write: it opens
-- daily reports of brigades and settles their hours without editing them.
UPDATE uprawnienia_dict d
LEFT JOIN (
  WITH changes (name, records) AS (VALUES
    ('Edycja_Rabatow_Hierarchicznych',   'matrab|poziom'),
    ('Edycja_Tabeli_Rabatow',            'matrab|poziom'),
    ('EdycjaStatusuBlokadyRozliczenKRZ', 'Tesmar_KartyRozliczen_NDE'),
    ('Oper_masowe_na_kart_towar',        'towrng|poziom'),
    ('TESMAR_AsterImportExport',         'Tesmar_TOP_NDE'),
    ('Tesmar_KRz_zmiana_godz_tech',      'Tesmar_KartyRozliczen_NDE,Tesmar_TOP_NDE'),  -- technologists correct their hours
    ('Tesmar_ZNVXpertis',                'Tesmar_KartyRozliczen_NDE'),
    ('ZM_TWORZ_ZAM_Z_OFERTY',            'crm|poziom')  -- the offer is done then
  )
  SELECT name, records FROM changes
) c ON c.name = d.miejsce
SET d.zapisy = IFNULL(c.records, '');
