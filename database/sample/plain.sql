-- One record of each kind as its window leaves it when nothing is typed but what must be. Other code runs for these than for
-- those that somebody has filled in with care; tests/app/Typist_test.cpp names what no row of the sample company has yet.
-- After: addresses, company, contractors, dictionaries, organisation, personnel, persons
INSERT INTO gminy (idn, Gmina) VALUES (9999999, 'Gmina bez kodu') ON DUPLICATE KEY UPDATE idn = gminy.idn;
INSERT INTO Kraje (idn_kraju, NAZWA, Idn) VALUES ('XK', 'Kosowo', 895) ON DUPLICATE KEY UPDATE idn_kraju = Kraje.idn_kraju;
INSERT INTO platnosc (idn, nazwa) VALUES (60, 'Przelew następnego dnia') ON DUPLICATE KEY UPDATE idn = platnosc.idn;
INSERT INTO gwarancje (idn, nazwa) VALUES (5, 'Według umowy') ON DUPLICATE KEY UPDATE idn = gwarancje.idn;
INSERT INTO wyrozniki (symbol, app) VALUES ('ZŁO', 've') ON DUPLICATE KEY UPDATE symbol = wyrozniki.symbol;
INSERT INTO klasyfikacja_adr (idn, opis) VALUES (4, 'Nie podlega') ON DUPLICATE KEY UPDATE idn = klasyfikacja_adr.idn;
INSERT INTO symbole_produktow (idn, symbol) VALUES (6, 'INN') ON DUPLICATE KEY UPDATE idn = symbole_produktow.idn;
INSERT INTO rodzaje_dowodow (idn, symbol) VALUES (9, 'NO') ON DUPLICATE KEY UPDATE idn = rodzaje_dowodow.idn;
INSERT INTO jednostki (idn, Nazwa) VALUES (40, 'worek') ON DUPLICATE KEY UPDATE idn = jednostki.idn;
INSERT INTO rejestry_vat (idn, nazwa) VALUES (9000, 'Sprzedaż na targach') ON DUPLICATE KEY UPDATE idn = rejestry_vat.idn;
INSERT INTO spedycje (GUID, RodzajSpedycji, Opis) VALUES ('{46000000-0000-4000-8000-000000000009}', 0, 'Do ustalenia')
ON DUPLICATE KEY UPDATE GUID = spedycje.GUID;
INSERT INTO erp_vehicles (GUID, Nr_rej) VALUES ('{45000000-0000-4000-8000-000000000005}', 'PGN 55310')
ON DUPLICATE KEY UPDATE GUID = erp_vehicles.GUID;
INSERT INTO us (GUID, nazwa) VALUES ('{47000000-0000-4000-8000-000000000002}', 'Urząd Skarbowy w Poznaniu')
ON DUPLICATE KEY UPDATE GUID = us.GUID;
INSERT INTO bankidef (GUID, nazwa) VALUES ('{47000000-0000-4000-8001-000000000009}', 'Bank Kupiecki')
ON DUPLICATE KEY UPDATE GUID = bankidef.GUID;

-- How events are sorted.
INSERT INTO apps (appID, appName) VALUES (4, 'Inne') ON DUPLICATE KEY UPDATE appID = apps.appID;
INSERT INTO mods (modID, modName) VALUES (4, 'Inne') ON DUPLICATE KEY UPDATE modID = mods.modID;
INSERT INTO versions (versionID, version) VALUES (3, 'robocza') ON DUPLICATE KEY UPDATE versionID = versions.versionID;
INSERT INTO type (TypeID, typeName) VALUES (4, 'Inne') ON DUPLICATE KEY UPDATE TypeID = type.TypeID;
INSERT INTO severity (sevID, sevName, sevColour) VALUES (6, 'Bez terminu', 'clblack') ON DUPLICATE KEY UPDATE sevID = severity.sevID;

-- Where goods and money lie.
INSERT INTO Magazyny (IdnMagazynu, Opis) VALUES (6, 'Magazyn na budowie') ON DUPLICATE KEY UPDATE IdnMagazynu = Magazyny.IdnMagazynu;
INSERT INTO banki (Idn, NazwaKonta, Konto, Waluta) VALUES (3, 'Rachunek w dolarach', '44999002560001234500009991', 840) ON DUPLICATE KEY UPDATE Idn = banki.Idn;
INSERT INTO uprawnienia_dict (miejsce, opis, ValueList)
WITH rights (name, caption) AS (VALUES ('magazyny|6|rozchod', 'Magazyny 6 - rozchód'), ('magazyny|6|przychod', 'Magazyny 6 - przychód'))
SELECT r.name, r.caption, d.ValueList FROM rights r JOIN uprawnienia_dict d ON d.miejsce = 'magazyny|rozchod'
ON DUPLICATE KEY UPDATE miejsce = uprawnienia_dict.miejsce;

-- Work and people: one of them has left.
INSERT INTO stanowiska (GUID, stanowisko) VALUES ('{10000000-0000-4000-8001-000000000010}', 'Praktykant') ON DUPLICATE KEY UPDATE GUID = stanowiska.GUID;
INSERT INTO cechy_stanowisk (GUID, idn_klasy_cech, opis) VALUES ('{10000000-0000-4000-8003-000000000009}', '{10000000-0000-4000-8002-000000000002}', 'Okulary')
ON DUPLICATE KEY UPDATE GUID = cechy_stanowisk.GUID;
INSERT INTO gus_miejsca_zatr (GUID, symbol, nazwa, nazwa_skrocona, miasto) VALUES ('{10000000-0000-4000-8009-000000000009}', 'BUD', 'Budowa', 'Budowa', 1)
ON DUPLICATE KEY UPDATE GUID = gus_miejsca_zatr.GUID;
INSERT INTO hr_unitprice_rate (kod, nazwa) VALUES ('NOWA', 'Do ustalenia') ON DUPLICATE KEY UPDATE kod = hr_unitprice_rate.kod;
INSERT INTO erp_area_nodes (GUID, ParentGUID, Symbol, Nazwa, Dzial) VALUES ('{40000000-0000-4000-8000-000000000099}', '{40000000-0000-4000-8000-000000000001}', 'TOK', 'Tokarka', 'W-1')
ON DUPLICATE KEY UPDATE GUID = erp_area_nodes.GUID;
INSERT INTO erp_workgroups (GUID, Symbol) VALUES ('{40000000-0000-4000-8009-000000000099}', 'B-NOWA') ON DUPLICATE KEY UPDATE GUID = erp_workgroups.GUID;
INSERT INTO kalendarz (data, roboczy) VALUES ('2026-06-05', 0) ON DUPLICATE KEY UPDATE data = kalendarz.data;
INSERT INTO osoby (GUID, idnuser, Nazwisko, plec) VALUES
  ('{10000000-0000-4000-8000-000000000030}', '{10000000-0000-4000-8000-000000000030}', 'Wilk', 1)
ON DUPLICATE KEY UPDATE GUID = osoby.GUID;
INSERT INTO grupy_osob (grupaGUID, osobaGUID) VALUES ('ALL', '{10000000-0000-4000-8000-000000000030}'),
  ('{10000000-0000-4000-8000-000000000030}', '{10000000-0000-4000-8000-000000000030}')
ON DUPLICATE KEY UPDATE grupaGUID = grupy_osob.grupaGUID;
INSERT INTO Pracownicy (GUID, NrEwidencyjny, ToPracownik, CzyObecniePracuje, rodzaj_pracownika, aktywny) VALUES
  ('{10000000-0000-4000-8000-000000000030}', '0030', 1, 0, 1, 1) ON DUPLICATE KEY UPDATE GUID = Pracownicy.GUID;

INSERT INTO kontrah (GUID, Symbol, platnikGUID, nazwa, podzialnip, IsoCountryCode, zatrudnienie, odbiorca, odpowiada, zalozona, ostkontakt,
                     klasacenowa, sposplat, data_waznosci_umowy) VALUES
  ('{20000000-0000-4000-8000-000000000070}', 'KOWALSKI', '{20000000-0000-4000-8000-000000000070}', 'Jan Kowalski', 2, 'PL', '?', 1, 'biuro',
   CURRENT_DATE, CURRENT_DATE, 1, 1, CURRENT_DATE)
ON DUPLICATE KEY UPDATE GUID = kontrah.GUID;
