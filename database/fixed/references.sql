-- Which columns hold the keys of dictionary rows: such rows cannot be deleted, and a save asks whether some of those that
-- it names are still there. A column is added here when it begins to refer to a dictionary or to a contractor: a merge of
-- two contractors moves what is named here, and nothing else. One that counts from 0 what the dictionary counts from 1
-- ends with "+1".
DELETE FROM _db_references;
INSERT INTO _db_references (table_name, column_name, parent_table, parent_column, parent_rows, from_zero, caption,
                            parent_caption, parent_name)
WITH used_by (parent, parent_column, columns) AS (VALUES
  ('apps', 'appID', 'mods.appID versions.appID'),
  ('foundIn', 'foundInID', 'crm_commisions.source'),
  ('severity', 'sevID', 'crm_commisions.Priorytet'),
  ('status', 'statusID', 'crm_commisions.Status'),
  ('type', 'typeID', 'crm_commisions.typ'),
  ('banki', 'idn', 'kontrah.DomyslnyBank opng.nrkasy opng.wyslano_przelew opng_e.wyslano_przelew'),
  ('bankidef', 'guid', 'rachbankowe.BankGUID US.Bank'),
  ('cechy_stanowisk', 'guid', 'klasyfikacja_stanowisk.cecha'),
  ('dzialy', 'idn', 'opng.dzial opng_e.dzial osoby.dzial'),
  ('erp_area_nodes', 'guid',
   'crm_commisions.areaGUID crm_commisions.Start_GUID crm_log.areaGUID erp_area_nodes.ParentGUID '
   'erp_workgroups.areaGUID kontrah.areaGUID Magazyny.areaGUID opng.areaGUID '
   'opng_e.areaGUID osoby.nodeGUID pr_agregator_godz.areaGUID pr_krng.AreaGUID pr_krpo.AreaGUID '
   'pr_krpo_r.AreaGUID pr_krwork.AreaGUID pr_tob.AreaGUID rcng.areaGUID rcpo.areaGUID '
   'TowrNg.mag_areaGUID towrng_instancje.areaGUID zmng.areaGUID zmpo.areaGUID'),
  ('erp_asort_types', 'guid', 'erp_asort_types.ParentGUID pr_tob.Asortyment TowrNg.AsortymentGUID'),
  ('erp_cechy', 'idn', 'erp_cechy_links.Cecha_IDN'),
  ('erp_cechy_def', 'idn', 'erp_cechy.IdnCechyDef'),
  ('erp_division_schema', 'guid',
   'akord_drp_ng.GUID_division crm_div_links.divGUID erp_area_nodes.Dzial erp_division_schema.ParentGUID '
   'erp_workgroups.GUID_division historia_pracy.GUID_division in_rejestracje.divGUID '
   'kategorie_pracownikow.GUID_division pr_agregator_godz.divGUID pr_krng.divGUID '
   'pr_przesuniecie_mw.DivisionGUIDFrom pr_przesuniecie_mw.DivisionGUIDTo Pracownicy.GUID_division'),
  ('erp_vehicles', 'guid', 'crm_commisions.Veh_GUID crm_commisions.Veh_GUID_2'),
  ('erp_workgroups', 'guid',
   'akord_drp_ng.GUID_workgroup historia_pracy.GUID_workgroup pr_agregator_godz.workgroupGUID '
   'pr_krng.WorkgroupGUID pr_krpo.WorkgroupGUID pr_krpo_r.WorkgroupGUID Pracownicy.GUID_workgroup'),
  ('gminy', 'idn', 'osoby.AKOR_GminaDzielnica osoby.AMEL_GminaDzielnica osoby.AZAM_GminaDzielnica'),
  ('hr_unitprice_rate', 'kod', 'erp_resources.UnitPrice_Rate rcpo.UnitPrice_Rate'),
  ('Jednostki', 'idn',
   'crm_commisions.pr_jednostka erp_asort_types.jednostka hr_unitprice_rate.Jednostka oppo.grp_Jednostka oppo.Jednostka '
   'oppo_e.grp_Jednostka oppo_e.Jednostka planprodpo.jednostka planprodpo.jednostka_prod '
   'pr_tob.Jednostka przeliczniki.jedn_wej przeliczniki.jedn_wyj rcpo.jednostka rcpo.jednostka_prod '
   'rcpo.pr_jednostka_in TowrNg.jednostka TowrNg.jednostka_pom zmpo.grp_Jednostka zmpo.jednostka '
   'zmpo.pr_jednostka_in'),
  ('kasy', 'idn', 'kasy.buffer_of opng.nrkasy opng_e.nrkasy'),
  ('kategorie_def', 'guid', 'kategorie_def.ParentGUID kategorie_links.GUID_Kat'),
  ('kategorie_pracownikow', 'idn', 'Pracownicy.KategoriaPracownicza'),
  ('klasy_stanowisk', 'guid', 'cechy_stanowisk.idn_klasy_cech klasyfikacja_stanowisk.klasa_cech'),
  ('kasyfiskalne', 'idn', 'kasyfiskalne_sprzedaz.kasa'),
  ('klasycen', 'idn',
   'cennik.klasa kasyfiskalne.Klasa_Cenowa kontrah.klasacenowa matrab.cennik opng.kontrklasacenowa opng_e.kontrklasacenowa oppo.idncennik oppo_e.idncennik '
   'rcng.klasacen skladniki_cen.klasa tabrabat.cennik zmng.klasacenowa zmpo.idncennik'),
  ('klasyfikacja_adr', 'idn', 'TowrNg.klasyfikacja_ADR'),
  ('klasyrabatowe', 'idn',
   'kontrah.klasarabatowa matrab.klasarabatkontrah matrab.klasarabattowar TowrNg.klasarabatowa'),
  ('kontrah', 'guid',
   'crm_contact_log.KontrGUID crm_obj_links.Klucz crm_usr_links.KontrGUID dokumenty.Klucz dokumenty_links.objguid '
   'e_doc_ng.src_kontrguid erp_area_nodes.KontrGUID erp_cechy_links.objGUID erp_descr.objGUID '
   'geo_int_adr_link.objGUID kategorie_links.GUID_Link kelt_kontrah_info.KontrGUID kontakty.kontrGUID '
   'kontrah.AkwizytorGUID kontrah.grupaGUID kontrah.platnikGUID kontrah_branze.kontrGUID '
   'kontrah_self_links.kontrGUID_A kontrah_self_links.kontrGUID_B matrab.GuidK notatnik_zwrotow.KontrGUID '
   'oferty.kontrGUID opng.AkwizytorGUID opng.KontrGUID opng.platnikGUID opng_e.AkwizytorGUID opng_e.KontrGUID '
   'opng_e.platnikGUID osoby.kontrGUID plankont.obcyGUID planprodpo.kontrGUID rachbankowe.KontrGUID rozrach.platnikGUID '
   'spedycje.adresat_GUID spedycje.Spedytor sposobyplatn_kontrah.KontrGUID TowrNg.DostawcaGUID '
   'TowrNg.uzytkownikGUID ulga_pfron.kontrGUID wazenia_po.kontrGUID zlec.kontrguid zmng.akwizytorGUID '
   'zmng.kontrGUID zmng.platnikGUID zmpo.kontrguid'),
  ('kontrah', 'idn',
   'kontrah.platnik opng.kontridn opng_e.kontridn oppo.kontridn oppo_e.kontridn zmng.idn_kontrah zmpo.idn_kontrah'),
  ('Kraje', 'idn_kraju', 'kontrah.IsoCountryCode Miasta.IDNKraju zlec.kraj'),
  ('Kraje', 'idn', 'osoby.AKOR_Kraj osoby.AMEL_Kraj osoby.AZAM_Kraj'),
  ('Magazyny', 'idnmagazynu',
   'kontrah.magazyn_akwizytora notatnik_zwrotow.Magazyn opng.domagazynu opng.zmagazynu opng_e.domagazynu opng_e.zmagazynu '
   'oppo.domagazynu oppo.zmagazynu oppo_rozchody.magazyn oppo_e.domagazynu oppo_e.zmagazynu planprodng.domagazynu planprodng.zmagazynu '
   'planprodpo.domagazynu planprodpo.zmagazynu rcpo.Magazyn rcpofazy.domagazynu rcpofazy.zmagazynu towrng_instancje.magazyn '
   'TowrNg.DefaultMag '
   'TowrPo.magazyn zmng.idnmagazyn zmng.magazynwys zmpo.idnmagazyn zmpo.magazynwys'),
  ('Miasta', 'nazwamiasta', 'bankidef.miasto kontrah.NazwaMiasta US.miasto'),
  ('Miasta', 'idn', 'dzialy.idnmiasta gus_miejsca_zatr.miejscowosc kontrah.miastoidn'),
  ('osoby', 'guid', 'akord_drp_po.GUID_pracownika hr_team_po.osobaguid pr_krwork.PracGUID'), -- where people choose them
  ('osoby_cechy', 'idn', 'umiejetnosci.IdnDetalu'),
  ('osoby_klasy_cech', 'idn', 'osoby_cechy.klasa_cech'),
  ('platnosc', 'idn',
   'kontrah.sposplat opng.sposobplatn opng_e.sposobplatn sposobyplatn_kontrah.sposplat zmng.sposobplatn'),
  ('powiaty', 'idn', 'osoby.AKOR_Powiat osoby.AMEL_Powiat osoby.AZAM_Powiat'),
  ('przeliczniki', 'guid', 'oppo.id_przelicznika oppo_e.id_przelicznika zmpo.id_przelicznika'),
  ('rachbankowe', 'idn', 'opng.IdnRachunku opng_e.IdnRachunku'),
  ('rcng', 'guid', 'planprodpo.RecepturaGUID rcpo.idnng_merge zmpo.RecepturaGUID'),
  ('rejestry_vat', 'idn', 'operdoc.RV_Id opng.RV_Id opng_e.RV_Id'),
  ('skladniki_dict', 'idn', 'skladniki_cen.skladnik'),
  ('slowniki_pierwotne_def', 'guid',
   'erp_asort_types.ParamA_Slownik_GUID erp_asort_types.ParamB_Slownik_GUID '
   'slowniki_pierwotne.Slownik_GUID'),
  ('spedycje', 'idn', 'kontrah.Spedycja opng.spedycja opng_e.spedycja zmng.spedycja'),
  ('spedycje', 'guid', 'pr_kolie_ng.GUID_WZ pr_przesuniecie_mw.GUID_WZ'),
  ('stanowiska', 'guid', 'hr_team_po.GUIDStanowiska Pracownicy.stanowisko'),
  ('status_zapisu', 'idn', 'TowrNg.promocja_status'),
  ('symbole_produktow', 'symbol', 'opng.symbol_produktu opng_e.symbol_produktu'),
  ('tabele_kursowe', 'idn', 'kontrah.idn_tab_kurs kursy.idn_tab_kurs opng.Idn_tab_kurs opng_e.Idn_tab_kurs zmng.Idn_tab_kurs'),
  ('tabeleodsetek', 'idn', 'TowrNg.st_TabelaAmortF TowrNg.st_TabelaAmortP'),
  ('TowrNg', 'guid',
   'cennik.idntowr matrab.GuidT oferty.idntowr oppo.idntowr planprodpo.idnTowr rcpo.IdnTowr zamienniki.idntowr '
   'zamienniki.idntowr2 zmpo.idntowr TowrNg.KaucjaGUID TowrNg.TowarGrupujacyGUID'),
  ('TreeDict', 'guid', 'TowrNg.GrupaGUID'),
  ('rodzaje_doc', 'idn', 'dokumenty.Rodzaj'),
  ('typy_bloba', 'idn', 'dokumenty.TypBloba'),
  ('waluty', 'idn',
   'banki.Waluta cennik.waluta crm_commisions.waluta kasy.waluta kursy.idnwaluty oferty.waluta '
   'opng.Waluta opng.Waluta_rozliczen opng_e.Waluta opng_e.Waluta_rozliczen rachbankowe.waluta '
   'rcng.klasacen_waluta skladniki_cen.waluta TowrNg.walutazakup zmng.waluta'),
  ('wojewodztwa', 'idn', 'kontrah.wojewodztwo osoby.AKOR_Wojewodztwo osoby.AMEL_Wojewodztwo osoby.AZAM_Wojewodztwo'),
  ('wydzialy_produkcyjne', 'idn', 'planprodng.Wydzial planprodpo.Wydzial rcpo.wydzial rcpofazy.wydzial v_production_lines.wydzial+1'),
  ('wyrozniki', 'symbol', 'TowrNg.wyroznik'),
  ('zawody', 'idn', 'Pracownicy.ZawodWykonGUS'),
  ('zlec', 'guid',
   'akord_drp_ng.podzlecGUID opng.zlecenieGUID opng_e.zlecenieGUID pr_krng.PodzlecGUID zmng.ZlecenieGUID')
), asked (parent, parent_column, caption, name_column, columns) AS (VALUES -- at saving: whether a row that somebody has just chosen is still there
  -- with a name those that stay in the bin when they are deleted; with columns only where people choose them, and where
  -- nothing but their keys can stand
  ('banki', 'idn', 'rachunki własne', '', 'kontrah.DomyslnyBank'),
  ('bankidef', 'guid', 'definicje banków', '', ''),
  ('cechy_stanowisk', 'guid', 'cechy stanowisk', '', ''),
  ('dzialy', 'idn', 'działy', '', ''),
  ('erp_area_nodes', 'guid', 'miejsca', 'Nazwa', ''),
  ('erp_asort_types', 'guid', 'asortyment', '', 'pr_tob.Asortyment,TowrNg.AsortymentGUID'),
  ('erp_cechy', 'idn', 'cechy', '', ''),
  ('erp_cechy_def', 'idn', 'klasy cech', '', ''),
  ('erp_division_schema', 'guid', 'struktura organizacji', '',
   'akord_drp_ng.GUID_division,erp_area_nodes.Dzial,erp_workgroups.GUID_division,historia_pracy.GUID_division,'
   'kategorie_pracownikow.GUID_division,Pracownicy.GUID_division'),
  ('erp_vehicles', 'guid', 'pojazdy', '', ''),
  ('erp_workgroups', 'guid', 'brygady robocze', '', ''),
  ('hr_unitprice_rate', 'kod', 'stawki czynności', '', ''),
  ('Jednostki', 'idn', 'jednostki miary', '', ''),
  ('kasy', 'idn', 'kasy', '', 'kasy.buffer_of'),
  ('katcols', 'klucz', 'kategorie kolumnowe', '', ''),
  ('kategorie_def', 'guid', 'kategorie', '', 'kategorie_links.GUID_Kat'),
  ('kategorie_pracownikow', 'idn', 'kategorie pracowników', '', ''),
  ('klasy_stanowisk', 'guid', 'klasy cech stanowisk', '', ''),
  ('klasycen', 'idn', 'klasy cen', '', ''),
  ('klasyfikacja_adr', 'idn', 'klasyfikacja ADR', '', ''),
  ('klasyrabatowe', 'idn', 'klasy rabatowe', '', ''),
  ('kontrah', 'guid', 'kontrahenci', 'Symbol', ''),
  ('Magazyny', 'idnmagazynu', 'magazyny', '',
   'kontrah.magazyn_akwizytora,planprodng.domagazynu,planprodng.zmagazynu,planprodpo.domagazynu,planprodpo.zmagazynu,'
   'rcpo.Magazyn,rcpofazy.domagazynu,rcpofazy.zmagazynu,TowrNg.DefaultMag,zmng.idnmagazyn,zmng.magazynwys'),
  ('osoby', 'guid', 'osoby', 'Nazwisko', ''),
  ('osoby_cechy', 'idn', 'cechy osób', '', ''),
  ('osoby_klasy_cech', 'idn', 'klasy cech osób', '', ''),
  ('platnosc', 'idn', 'sposoby płatności', '', ''),
  ('rachbankowe', 'idn', 'rachunki bankowe', '', ''),
  ('rcng', 'guid', 'receptury', '', ''),
  ('rejestry_vat', 'idn', 'rejestry VAT', '', ''),
  ('rodzaje_doc', 'idn', 'rodzaje załączników', '', ''),
  ('skladniki_dict', 'idn', 'składniki cen', '', ''),
  ('spedycje', 'idn', 'sposoby dostawy', '', ''),
  ('stanowiska', 'guid', 'stanowiska', '', ''),
  ('status_zapisu', 'idn', 'statusy towarów', '', ''),
  ('symbole_produktow', 'symbol', 'symbole produkcji', '', ''),
  ('tabele_kursowe', 'idn', 'tabele kursowe', '', ''),
  ('TowrNg', 'guid', 'towary i usługi', 'symbol', ''),
  ('TreeDict', 'guid', 'grupy towarów', '', ''),
  ('waluty', 'idn', 'waluty', '', ''),
  ('wojewodztwa', 'idn', 'województwa', '', ''),
  ('wydzialy_produkcyjne', 'idn', 'wydziały i zmiany produkcyjne', '',
   'planprodng.Wydzial,planprodpo.Wydzial,rcpo.wydzial,rcpofazy.wydzial'),
  ('wyrozniki', 'symbol', 'wyróżniki', '', ''),
  ('zawody', 'idn', 'zawody', '', ''),
  ('zlec', 'guid', 'zlecenia kosztowe', 'nr_zlecenia', '')
), brought (columns) AS (VALUES -- with the contractor's card, also when it names somebody who is in the bin
  ('opng.AkwizytorGUID,opng.platnikGUID,zmng.akwizytorGUID,zmng.platnikGUID')
), categories (typ, columns) AS (VALUES -- # is the column's number, $ that of the second five
  (0, 'kontrah.katcol# opng.KatCol# opng_e.KatCol# oppo.kat# oppo_e.kat# zmng.KatCol# zmpo.kat#'),
  (1, 'oppo.kat$ oppo_e.kat$ TowrNg.katcol# zmpo.kat$')
), code_lists (lists, columns) AS (VALUES
  ('ATESTY_STALI', 'pr_tob.Atest_ID'),
  ('CZAS_OCZEK_ZAM', 'TowrNg.CzasOczekiwania zmpo.CzasOczekiwania'),
  ('FormaPrawna', 'kontrah.forma_prawna'),
  ('K_ZrodloPozyskania', 'kontrah.zrodlo_pozyskania'),
  ('JPK_TYP_S JPK_TYP_Z', 'opng.jpkTyp opng_e.jpkTyp'),
  ('JPKGTU', 'opng.jpkgtu opng_e.jpkgtu TowrNg.jpkgtu'),
  ('OperStatus', 'opng.status opng_e.status'),
  ('PLATNOSC_SPED', 'spedycje.PlatnoscSpedycji'),
  ('POWIADOMIENIA_RODZAJE', 'kontrah.wysylacSMS'),
  ('PR_ZNACZNIK_TOB', 'pr_tob.znacznik_tob'),
  ('RODZ_SPED', 'spedycje.RodzajSpedycji'),
  ('Status_EDI', 'opng.statusEDI opng_e.statusEDI'),
  ('STATUS_WWW', 'TowrNg.status_www'),
  ('STATUSY_EMAIL_S STATUSY_EMAIL_Z', 'opng.statusEmail opng_e.statusEmail'),
  ('STATUSY_KSeF', 'opng.statusKSeF opng_e.statusKSeF'),
  ('STATUSY_OBIEGU', 'opng.status_obieg zmng.status_obieg'),
  ('TYP_TRANSPORT', 'spedycje.TypTransportu'),
  ('UBEZPIECZYCIELE', 'opng.ubezpieczyciel opng_e.ubezpieczyciel'),
  ('ZM_TRANSZE', 'opng.transza_zamow zmng.transza_zamow'),
  ('zamwstatus', 'zmng.status')
), places (caption, tables) AS (VALUES
  ('raporty dzienne brygad', 'akord_drp_ng'),
  ('rachunki własne', 'banki'),
  ('definicje banków', 'bankidef'),
  ('cechy stanowisk', 'cechy_stanowisk'),
  ('cenniki', 'cennik'),
  ('zdarzenia, kontrakty i zlecenia', 'crm_commisions crm_contact_log crm_div_links crm_obj_links crm_usr_links'),
  ('historia zdarzeń', 'crm_log'),
  ('moduły i wersje', 'mods versions'),
  ('załączniki', 'dokumenty dokumenty_links'),
  ('dokumenty elektroniczne', 'e_doc_ng'),
  ('opisy', 'erp_descr'),
  ('adresy', 'geo_int_adr_link'),
  ('działy', 'dzialy'),
  ('miejsca', 'erp_area_nodes'),
  ('asortyment', 'erp_asort_types'),
  ('cechy', 'erp_cechy'),
  ('cechy kartotek', 'erp_cechy_links'),
  ('zasoby produkcyjne', 'erp_resources'),
  ('stawki czynności', 'hr_unitprice_rate'),
  ('struktura organizacji', 'erp_division_schema'),
  ('brygady robocze', 'erp_workgroups'),
  ('miejsca zatrudnienia', 'gus_miejsca_zatr'),
  ('historia pracy', 'historia_pracy'),
  ('zespoły', 'hr_team_po'),
  ('rejestracje czasu pracy', 'in_rejestracje'),
  ('kasy', 'kasy'),
  ('kasy fiskalne', 'kasyfiskalne'),
  ('sprzedaż kas fiskalnych', 'kasyfiskalne_sprzedaz'),
  ('kategorie', 'kategorie_def'),
  ('kategorie kartotek', 'kategorie_links'),
  ('kategorie pracowników', 'kategorie_pracownikow'),
  ('klasyfikacja stanowisk', 'klasyfikacja_stanowisk'),
  ('kontakty', 'kontakty'),
  ('kontrahenci', 'kontrah kelt_kontrah_info kontrah_branze kontrah_self_links'),
  ('notatnik zwrotów', 'notatnik_zwrotow'),
  ('plan kont', 'plankont'),
  ('sposoby dostawy', 'spedycje'),
  ('ulgi PFRON', 'ulga_pfron'),
  ('ważenia', 'wazenia_po'),
  ('zlecenia kosztowe', 'zlec'),
  ('kursy walut', 'kursy'),
  ('magazyny', 'Magazyny'),
  ('macierz rabatów', 'matrab'),
  ('miasta', 'Miasta'),
  ('oferty', 'oferty'),
  ('rodzaje dokumentów', 'operdoc'),
  ('dokumenty', 'opng'),
  ('dokumenty w edycji', 'opng_e oppo_e'),
  ('pozycje dokumentów', 'oppo oppo_rozchody'),
  ('osoby', 'osoby'),
  ('cechy osób', 'osoby_cechy'),
  ('umiejętności', 'umiejetnosci'),
  ('plany produkcji', 'planprodng planprodpo'),
  ('godziny pracy', 'pr_agregator_godz'),
  ('kolie', 'pr_kolie_ng'),
  ('karty pracy', 'pr_krng pr_krpo pr_krpo_r pr_krwork'),
  ('przekazy międzywydziałowe', 'pr_przesuniecie_mw'),
  ('dokumentacja konstrukcyjna', 'pr_tob'),
  ('kadry', 'Pracownicy'),
  ('przeliczniki', 'przeliczniki'),
  ('rachunki bankowe', 'rachbankowe'),
  ('rozliczenia', 'rozrach'),
  ('receptury', 'rcng rcpofazy'),
  ('pozycje receptur i operacje', 'rcpo'),
  ('składniki cen', 'skladniki_cen'),
  ('słowniki ogólne', 'slowniki_pierwotne'),
  ('sposoby płatności kontrahentów', 'sposobyplatn_kontrah'),
  ('tabele rabatów', 'tabrabat'),
  ('towary i usługi', 'TowrNg zamienniki'),
  ('egzemplarze towarów', 'towrng_instancje'),
  ('stany magazynowe', 'TowrPo'),
  ('urzędy skarbowe', 'US'),
  ('zamówienia', 'zmng'),
  ('pozycje zamówień', 'v_production_lines zmpo')
)
SELECT SUBSTRING_INDEX(c.name, '.', 1), SUBSTRING_INDEX(SUBSTRING_INDEX(c.name, '.', -1), '+', 1), u.parent,
       u.parent_column, u.parent_rows, c.name LIKE '%+1',
       IF(u.parent IN ('osoby', 'rcng'), '', p.caption), -- events keep the names of those who have left; a recipe asks by itself
       IF((a.columns = '' OR FIND_IN_SET(c.name, a.columns)) AND NOT FIND_IN_SET(c.name, w.columns), a.caption, ''),
       IFNULL(a.name_column, '')
FROM (SELECT parent, parent_column, '' AS parent_rows, columns FROM used_by
      UNION ALL
      SELECT 'katcols', 'klucz', CONCAT('typ = ', g.typ, ' AND colnr = ', n.seq + 1),
             REPLACE(REPLACE(g.columns, '#', n.seq), '$', n.seq + 5)
      FROM categories g JOIN seq_0_to_4 n
      UNION ALL
      SELECT 'slowniki_pierwotne', 'Value', CONCAT('Slownik_GUID IN (''', REPLACE(lists, ' ', ''','''), ''')'), columns
      FROM code_lists
      UNION ALL -- the lists of an assortment's parameters are the company's own; a deviation card keeps its reason there
      SELECT 'slowniki_pierwotne', 'Value',
             '(Slownik_GUID = ''OBUN_POWODY'' OR Slownik_GUID IN (SELECT ParamA_Slownik_GUID FROM erp_asort_types UNION '
             'SELECT ParamB_Slownik_GUID FROM erp_asort_types))',
             'pr_tob.ParamA pr_tob.ParamB TowrNg.ParamA TowrNg.ParamB') u
  JOIN JSON_TABLE(CONCAT('["', REPLACE(u.columns, ' ', '","'), '"]'), '$[*]'
                  COLUMNS (name varchar(130) COLLATE utf8mb4_polish_ci PATH '$')) c
  LEFT JOIN places p ON FIND_IN_SET(SUBSTRING_INDEX(c.name, '.', 1), REPLACE(p.tables, ' ', ','))
  JOIN brought w LEFT JOIN asked a USING (parent, parent_column);
