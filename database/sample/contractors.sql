-- Customers, suppliers, forwarders and representatives. Roles: O customer, D supplier, S forwarder, A representative.
CREATE OR REPLACE TEMPORARY TABLE firms AS
WITH firms (nr, symbol, name, form, roles, class, tax_number, regon, country, town, zip, street, house, phone, mail,
            account) AS (VALUES
  (1, 'WIELBUD', 'Wielbud Generalne Wykonawstwo sp. z o.o.', 4, 'O', 'Budownictwo', '5543350037', '384308157', 'PL', 'Gorzów Wielkopolski', '', 'ul. Ogrodowa', '27', '+48992151237', 'biuro@wielbud.example', '28999001260576264143056892'),
  (2, 'HALMET', 'Halmet Hale i Magazyny sp. z o.o.', 4, 'O', 'Budownictwo', '8959382737', '393375103', 'PL', 'Kielce', '', 'ul. Szkolna', '126', '+48992152474', 'biuro@halmet.example', '05999002560881999110564834'),
  (3, 'DĄB-BUD', 'Przedsiębiorstwo Budowlane Dąb-Bud Jan Dąbek', 1, 'O', 'Budownictwo', '5212515898', '300425279', 'PL', 'Poznań', '', 'pl. Świętojański', '74', '+48992153711', 'biuro@dabbud.example', '16999000120090888440937964'),
  (4, 'ŻWIROWNIA', 'Żwirownia Łąki Nadwarciańskie sp.j.', 3, 'O', 'Przemysł', '5544714978', '301927505', 'PL', 'Zielona Góra', '', 'ul. Kolejowa', '54', '+48992154948', 'biuro@zwirownia.example', '08999001260552013614535777'),
  (5, 'MŁYNY', 'Młyny Zbożowe Ćwiklińscy sp. z o.o.', 4, 'O', 'Przemysł spożywczy', '6572637316', '358327301', 'PL', 'Lublin', '', 'ul. Długa', '132', '+48992156185', 'biuro@mlyny.example', '41999002560401540483890444'),
  (6, 'MLECZ', 'Spółdzielnia Mleczarska Śnieżka', 9, 'O', 'Przemysł spożywczy', '7817582377', '357108732', 'PL', 'Bydgoszcz', '', 'al. Niepodległości', '75', '+48992157422', 'biuro@mlecz.example', '82999000120627632546007169'),
  (7, 'SADY', 'Sady Ogrodzone Gąsiorowscy s.c.', 2, 'O', 'Rolnictwo', '6344796682', '323637144', 'PL', 'Wrocław', '', 'ul. Fabryczna', '80', '+48992158659', 'biuro@sady.example', '32999001260725977791506212'),
  (8, 'AGROŁĘG', 'Agrołęg Grupa Producentów Rolnych sp. z o.o.', 4, 'O', 'Rolnictwo', '7848889763', '361881854', 'PL', 'Warszawa', '', 'ul. Polna', '24', '+48992159896', 'biuro@agroleg.example', '49999002560519121373567645'),
  (9, 'KOMPOL', 'Kompol Zakład Usług Komunalnych sp. z o.o.', 4, 'O', 'Komunalne', '6579342481', '398267140', 'PL', 'Toruń', '', 'ul. Żurawia', '109', '+48992161133', 'biuro@kompol.example', '72999000120561212873006885'),
  (10, 'MOSTBUD', 'Mostbud Północ SA', 5, 'O', 'Budownictwo', '5428415336', '382381285', 'PL', 'Opole', '', 'ul. Fabryczna', '123', '+48992162370', 'biuro@mostbud.example', '63999001260291205331002355'),
  (11, 'PORTSERW', 'Portserw Urządzenia Przeładunkowe sp. z o.o.', 4, 'O', 'Przemysł', '5425431487', '304257407', 'PL', 'Łódź', '', 'ul. Polna', '13', '+48992163607', 'biuro@portserw.example', '49999002560252791361964096'),
  (12, 'STOCZNIK', 'Stocznik Remonty Statków sp. z o.o.', 4, 'O', 'Przemysł', '5429299033', '317209460', 'PL', 'Gdańsk', '', 'ul. Żurawia', '121', '+48992164844', 'biuro@stocznik.example', '69999000120700658275678031'),
  (13, 'TARTAK', 'Tartak Zajączkowo Źródlany i Synowie sp.j.', 3, 'O', 'Przemysł', '5835055322', '338407620', 'PL', 'Katowice', '', 'ul. Przemysłowa', '117', '+48992166081', 'biuro@tartak.example', '53999001260997458264016217'),
  (14, 'DOMDREW', 'Domdrew Domy Drewniane sp. z o.o.', 4, 'O', 'Budownictwo', '7257492318', '391541900', 'PL', 'Białystok', '', 'ul. Ogrodowa', '79', '+48992167318', 'biuro@domdrew.example', '52999002560630274643850734'),
  (15, 'SZKLARNIE', 'Szklarnie Słoneczne Wzgórze sp. z o.o.', 4, 'O', 'Rolnictwo', '7398386535', '384204788', 'PL', 'Gdynia', '', 'ul. Szkolna', '111', '+48992168555', 'biuro@szklarnie.example', '37999000120539184603682083'),
  (16, 'LOGPARK', 'Logpark Zachód sp. z o.o.', 4, 'O', 'Logistyka', '8523086739', '345136749', 'PL', 'Kraków', '', 'pl. Świętojański', '118', '+48992169792', 'biuro@logpark.example', '80999001260037276061005948'),
  (17, 'CHŁODNIA', 'Chłodnia Składowa Mróz-Pol sp. z o.o.', 4, 'O', 'Przemysł spożywczy', '5429719854', '382127411', 'PL', 'Olsztyn', '', 'ul. Kolejowa', '120', '+48992171029', 'biuro@chlodnia.example', '38999002560292857498340886'),
  (18, 'ENERGOMONT', 'Energomont Instalacje sp. z o.o.', 4, 'O', 'Energetyka', '5428039465', '383409123', 'PL', 'Szczecin', '', 'ul. Długa', '9', '+48992172266', 'biuro@energomont.example', '14999000120488899597462340'),
  (19, 'FOTOWAT', 'Fotowat Konstrukcje pod Panele sp. z o.o.', 4, 'O', 'Energetyka', '6343320397', '376781865', 'PL', 'Rzeszów', '', 'al. Niepodległości', '113', '+48992173503', 'biuro@fotowat.example', '45999001260914123302120406'),
  (20, 'WODKAN', 'Wodkan Oczyszczalnie Ścieków SA', 5, 'O', 'Komunalne', '5422714049', '375987487', 'PL', 'Gniezno', '', 'ul. Kolejowa', '17', '+48992174740', 'biuro@wodkan.example', '06999002560948502406344944'),
  (21, 'SPORTHAL', 'Sporthal Obiekty Sportowe sp. z o.o.', 4, 'O', 'Budownictwo', '7549471406', '383621120', 'PL', 'Gorzów Wielkopolski', '', 'ul. Długa', '106', '+48992175977', 'biuro@sporthal.example', '33999000120108831766004320'),
  (22, 'ŁAZIENKI', 'Galeria Łazienek Żaneta Wąs', 1, 'O', 'Handel', '5834712249', '302354276', 'PL', 'Kielce', '', 'al. Niepodległości', '22', '+48992177214', 'biuro@lazienki.example', '21999001260000240914029830'),
  (23, 'OGRODZENIA', 'Ogrodzenia Bramy Przęsła Grzegorz Śpiewak', 1, 'O', 'Handel', '8522598762', '320270045', 'PL', 'Poznań', '', 'ul. Fabryczna', '69', '+48992178451', 'biuro@ogrodzenia.example', '93999002560050283849629658'),
  (24, 'MEBLOMET', 'Meblomet Stelaże sp. z o.o.', 4, 'O', 'Przemysł', '8131622781', '300860851', 'PL', 'Zielona Góra', '', 'ul. Polna', '126', '+48992179688', 'biuro@meblomet.example', '48999000120748253368666219'),
  (25, 'WAGONIK', 'Wagonik Tabor Roboczy sp. z o.o.', 4, 'O', 'Przemysł', '5835723166', '337401057', 'PL', 'Lublin', '', 'ul. Żurawia', '130', '+48992180925', 'biuro@wagonik.example', '73999001260661955276010197'),
  (26, 'KOLEJTOR', 'Kolejtor Budowa Torów sp. z o.o.', 4, 'O', 'Budownictwo', '6340885348', '370091674', 'PL', 'Bydgoszcz', '', 'ul. Przemysłowa', '79', '+48992182162', 'biuro@kolejtor.example', '81999002560180279828703617'),
  (27, 'DŹWIGI', 'Dźwigi i Suwnice Łódzkie sp. z o.o.', 4, 'O', 'Przemysł', '5424320544', '365499471', 'PL', 'Wrocław', '', 'ul. Ogrodowa', '51', '+48992183399', 'biuro@dzwigi.example', '61999000120167236611916420'),
  (28, 'PARAPET', 'Parapet-Plus Mirosława Żółć', 1, 'O', 'Handel', '6570148180', '317806321', 'PL', 'Warszawa', '', 'ul. Szkolna', '14', '+48992184636', 'biuro@parapet.example', '21999001260999539346263828'),
  (29, 'SZKOŁA2', 'Zespół Szkół Technicznych nr 2', 9, 'O', 'Instytucje', '8136776655', '359291150', 'PL', 'Toruń', '', 'pl. Świętojański', '7', '+48992185873', 'biuro@szkola2.example', '25999002560866419176522052'),
  (30, 'GMINA', 'Urząd Gminy Brzozowy Gaj', 9, 'O', 'Instytucje', '5424991474', '354989011', 'PL', 'Opole', '', 'ul. Ogrodowa', '84', '+48992187110', 'biuro@gmina.example', '94999000120341903804178024'),
  (31, 'HUTHURT', 'Huthurt Stal i Metale sp. z o.o.', 4, 'D', 'Stal', '5545217319', '378279609', 'PL', 'Łódź', '', 'ul. Szkolna', '40', '+48992188347', 'biuro@huthurt.example', '19999001260696487236702792'),
  (32, 'STALCENT', 'Stalcent Centrum Blach sp. z o.o.', 4, 'D', 'Stal', '5422170402', '372747274', 'PL', 'Gdańsk', '', 'pl. Świętojański', '60', '+48992189584', 'biuro@stalcent.example', '44999002560378775843072319'),
  (33, 'PROFILEX', 'Profilex Kształtowniki SA', 5, 'D', 'Stal', '7815739426', '366967448', 'PL', 'Katowice', '', 'ul. Kolejowa', '45', '+48992190821', 'biuro@profilex.example', '24999000120220104335702791'),
  (34, 'RURMET', 'Rurmet Rury i Profile sp. z o.o.', 4, 'D', 'Stal', '7796797195', '391396644', 'PL', 'Białystok', '', 'ul. Długa', '116', '+48992192058', 'biuro@rurmet.example', '64999001260944609040740099'),
  (35, 'NIERDZEW', 'Nierdzew Stale Szlachetne sp. z o.o.', 4, 'D', 'Stal', '8525073439', '303434267', 'PL', 'Gdynia', '', 'al. Niepodległości', '56', '+48992193295', 'biuro@nierdzew.example', '73999002560726936654400995'),
  (36, 'ŚRUBEX-W', 'Śrubowa Hurtownia Wielkopolska sp. z o.o.', 4, 'D', 'Złącza', '5429380723', '323105878', 'PL', 'Kraków', '', 'ul. Fabryczna', '100', '+48992194532', 'biuro@srubexw.example', '79999000120744468845124879'),
  (37, 'GWINTPOL', 'Gwintpol Elementy Złączne Ćwierć i Wspólnicy sp.j.', 3, 'D', 'Złącza', '7544460160', '389424394', 'PL', 'Olsztyn', '', 'ul. Polna', '99', '+48992195769', 'biuro@gwintpol.example', '91999001260977334471595899'),
  (38, 'FARBKOR', 'Farbkor Powłoki Antykorozyjne sp. z o.o.', 4, 'D', 'Chemia', '6341962921', '357724690', 'PL', 'Szczecin', '', 'ul. Żurawia', '128', '+48992197006', 'biuro@farbkor.example', '15999002560296611191770876'),
  (39, 'LAKPROSZ', 'Lakprosz Farby Proszkowe sp. z o.o.', 4, 'D', 'Chemia', '7123016410', '378467104', 'PL', 'Rzeszów', '', 'ul. Przemysłowa', '124', '+48992198243', 'biuro@lakprosz.example', '17999000120366803852027489'),
  (40, 'GAZTECH', 'Gaztech Gazy Spawalnicze sp. z o.o.', 4, 'D', 'Spawalnictwo', '5211259393', '388458184', 'PL', 'Gniezno', '', 'ul. Polna', '25', '+48992199480', 'biuro@gaztech.example', '28999001260590758993077168'),
  (41, 'ŁUKSPAW', 'Łukspaw Materiały Spawalnicze sp. z o.o.', 4, 'D', 'Spawalnictwo', '8522425725', '300823063', 'PL', 'Gorzów Wielkopolski', '', 'ul. Żurawia', '85', '+48992200717', 'biuro@lukspaw.example', '44999002560104844247693502'),
  (42, 'NARZĘDZIA', 'Narzędzia i Oprzyrządowanie Jerzy Świder', 1, 'D', 'Narzędzia', '7125715365', '330610272', 'PL', 'Kielce', '', 'ul. Przemysłowa', '41', '+48992201954', 'biuro@narzedzia.example', '11999000120030610065267954'),
  (43, 'BHP-POL', 'Odzież Robocza i BHP Bożena Źrebiec', 1, 'D', 'Narzędzia', '8135893028', '396021417', 'PL', 'Poznań', '', 'ul. Ogrodowa', '29', '+48992203191', 'biuro@bhppol.example', '38999001260606160725187079'),
  (44, 'CYNKOWNIA', 'Cynkownia Ogniowa Nadodrze sp. z o.o.', 4, 'D', 'Kooperacja', '7545827987', '395301557', 'PL', 'Zielona Góra', '', 'ul. Szkolna', '76', '+48992204428', 'biuro@cynkownia.example', '43999002560241431841137109'),
  (45, 'LASERCUT', 'Lasercięcie Śląsk sp. z o.o.', 4, 'D', 'Kooperacja', '7547028687', '393236726', 'PL', 'Lublin', '', 'pl. Świętojański', '25', '+48992205665', 'biuro@lasercut.example', '73999000120114229519795088'),
  (46, 'PIASKOWANIE', 'Piaskowanie i Malowanie Rdest s.c.', 2, 'D', 'Kooperacja', '7121795947', '317789841', 'PL', 'Bydgoszcz', '', 'ul. Kolejowa', '48', '+48992206902', 'biuro@piaskowanie.example', '71999001260068035222076889'),
  (47, 'PRĄD-OB', 'Prąd i Obrót Energia sp. z o.o.', 4, 'D', 'Media', '5545312360', '352605118', 'PL', 'Wrocław', '', 'ul. Długa', '75', '+48992208139', 'biuro@pradob.example', '41999002560662152001844139'),
  (48, 'WODOCIĄGI', 'Wodociągi Lechickie sp. z o.o.', 4, 'D', 'Media', '6761692316', '343764766', 'PL', 'Warszawa', '', 'al. Niepodległości', '106', '+48992209376', 'biuro@wodociagi.example', '26999000120070795045984524'),
  (49, 'BIURKO', 'Biurko Artykuły Papiernicze sp. z o.o.', 4, 'D', 'Biuro', '7544346642', '302588726', 'PL', 'Toruń', '', 'ul. Fabryczna', '6', '+48992210613', 'biuro@biurko.example', '05999001260108589904296265'),
  (50, 'SERWERY', 'Serwis Komputerów Łącze sp. z o.o.', 4, 'D', 'Biuro', '6341289967', '315748795', 'PL', 'Opole', '', 'ul. Długa', '90', '+48992211850', 'biuro@serwery.example', '37999002560631831289549701'),
  (51, 'TRANSŁĄK', 'Transłąk Transport Ciężki sp. z o.o.', 4, 'S', 'Transport', '6768176345', '376511605', 'PL', 'Łódź', '', 'al. Niepodległości', '10', '+48992213087', 'biuro@translak.example', '65999000120704506093703505'),
  (52, 'GABARYT', 'Gabaryt Przewozy Ponadnormatywne sp. z o.o.', 4, 'S', 'Transport', '6573314118', '336177758', 'PL', 'Gdańsk', '', 'ul. Fabryczna', '31', '+48992214324', 'biuro@gabaryt.example', '08999001260520921954919954'),
  (53, 'KURIEREK', 'Kurierek Przesyłki Paletowe sp. z o.o.', 4, 'S', 'Transport', '8139031393', '384097772', 'PL', 'Katowice', '', 'ul. Polna', '75', '+48992215561', 'biuro@kurierek.example', '69999002560283252765602750'),
  (54, 'ZACHÓD-H', 'Biuro Handlowe Zachód Ireneusz Gęś', 1, 'A', 'Handel', '8130604309', '373273045', 'PL', 'Białystok', '', 'ul. Żurawia', '85', '+48992216798', 'biuro@zachodh.example', '74999000120026645454911241'),
  (55, 'WSCHÓD-H', 'Przedstawicielstwo Wschód Łucja Jeż', 1, 'A', 'Handel', '6347624473', '320521091', 'PL', 'Gdynia', '', 'ul. Przemysłowa', '82', '+48992218035', 'biuro@wschodh.example', '54999001260864569602106464'),
  (56, 'SKŁADSTAL', 'Składstal Stal i Usługi sp. z o.o.', 4, 'OD', 'Stal', '7845684925', '357459259', 'PL', 'Kraków', '', 'ul. Ogrodowa', '29', '+48992219272', 'biuro@skladstal.example', '11999002560631472709695662'),
  (57, 'STAHLWALD', 'Stahlwald Hallenbau GmbH', 9, 'O', 'Eksport', 'DE274079471', '', 'DE', 'Berlin', '10115', 'Waldstraße', '32', '+4930000057', 'biuro@stahlwald.example', ''),
  (58, 'NORDTOR', 'Nordtor Industrietore GmbH', 9, 'O', 'Eksport', 'DE227005353', '', 'DE', 'Hamburg', '20095', 'Hafenstraße', '33', '+4930000058', 'biuro@nordtor.example', ''),
  (59, 'OCELDUB', 'Oceldub Konstrukce s.r.o.', 9, 'O', 'Eksport', 'CZ661120183', '', 'CZ', 'Praga', '11000', 'Dubová', '78', '+420000000059', 'biuro@oceldub.example', ''),
  (60, 'VALGURAS', 'Valguras Metalas UAB', 9, 'OD', 'Eksport', 'LT130917511', '', 'LT', 'Wilno', '01100', 'Ąžuolų g.', '33', '+3700000060', 'biuro@valguras.example', ''),
  (62, 'FJELLBYGG', 'Fjellbygg Entreprenør AS', 9, 'OD', 'Eksport', '914362087', '', 'NO', 'Oslo', '0150', 'Fjellveien', '12', '+4700000062', 'biuro@fjellbygg.example', '')
)
SELECT f.*, CONCAT('{20000000-0000-4000-8000-', LPAD(nr, 12, '0'), '}') AS GUID,
       IF(f.country = 'PL', m.ID, CONCAT('{A0000000-0000-4000-8000-', LPAD(nr, 12, '0'), '}')) AS place, m.WOJEW AS province
FROM firms f LEFT JOIN towns m ON m.name = f.town;

-- Towns abroad are no part of the register; the office has added them.
INSERT INTO geo_int_miejsca (ID, ParentID, ParentIDMiasto, IDCountry, Nazwa)
  SELECT place, place, place, country, town FROM firms WHERE country <> 'PL'
ON DUPLICATE KEY UPDATE ID = geo_int_miejsca.ID;

INSERT INTO TreeDict (Id, Symbol, SubSymbol, Opis, GUID, parentGUID)
  SELECT 400, CONCAT('Wszystkie|', class), class, class, CONCAT('K-', class), 'K1' FROM firms GROUP BY class
ON DUPLICATE KEY UPDATE GUID = TreeDict.GUID;

INSERT INTO kontrah (GUID, Symbol, nazwa, nip, regon, IsoCountryCode, lang_id, forma_prawna, ulica, zipcode, NazwaMiasta,
                     wojewodztwo, Adres, odbiorca, dostawca, Spedytor, akwizytor, AkwizytorGUID, TreeNode, platnikGUID,
                     klasacenowa, klasarabatowa, sposplat, kredyt, limitopoznienia, odpowiada, zalozona, ostkontakt,
                     rodzaj2, bankkonto)
  SELECT GUID, symbol, name, tax_number, regon, country, IF(country = 'DE', 'de', IF(country = 'PL', 'pl', 'en')), form,
         CONCAT(street, ' ', house), IFNULL((SELECT zip FROM towns t WHERE t.name = f.town), zip), town, IFNULL(province, 0),
         CONCAT(street, ' ', house, ', ', town), roles LIKE '%O%', roles LIKE '%D%', roles LIKE '%S%', roles LIKE '%A%',
         -- Representatives look after the customers of their half of the country.
         IF(roles LIKE '%O%', CONCAT('{20000000-0000-4000-8000-', LPAD(54 + nr % 2, 12, '0'), '}'), ''),
         CONCAT('Wszystkie|', class), GUID, 1, 1, IF(nr % 9 = 0, 2, 1), IF(roles LIKE '%O%', 10000 * (1 + nr % 12), 0), 14,
         IF(nr % 2 = 0, 'biuro', 'admin'), CURRENT_DATE - INTERVAL 30 * nr DAY, CURRENT_DATE - INTERVAL nr DAY,
         CASE country WHEN 'PL' THEN 1 WHEN 'NO' THEN 50 ELSE 80 END, account
  FROM firms f
ON DUPLICATE KEY UPDATE GUID = kontrah.GUID;

-- One customer is blocked for sales, one is no longer active, one pays for another.
UPDATE kontrah SET Blokujsprzedaz = 1, uzasadnienie_blokady = 'Niezapłacone faktury'
  WHERE GUID = '{20000000-0000-4000-8000-000000000014}' AND Blokujsprzedaz = 0;
UPDATE kontrah SET status = 1 WHERE GUID = '{20000000-0000-4000-8000-000000000028}' AND status = 0;
UPDATE kontrah SET platnikGUID = '{20000000-0000-4000-8000-000000000001}', faktura_na_platnika = 1
  WHERE GUID = '{20000000-0000-4000-8000-000000000021}' AND platnikGUID = GUID;

INSERT INTO geo_int_adr_link (GUID, objGUID, objTable, AdrTyp, geo_int_miejsca_ID, geo_int_adresy_ID, ulica_not_GUS, NrPos,
                              ZipCode, IDCountry)
  SELECT REPLACE(f.GUID, '{2', '{A'), f.GUID, 'kontrah', ';F;', IFNULL(f.place, ''), IFNULL(s.ID, ''),
         IF(s.ID IS NULL, f.street, ''), f.house, IFNULL((SELECT zip FROM towns t WHERE t.name = f.town), f.zip), f.country
  FROM firms f LEFT JOIN geo_int_adresy s ON s.ID_Miejsca = f.place AND s.DisplayValue = f.street
ON DUPLICATE KEY UPDATE GUID = geo_int_adr_link.GUID;

INSERT INTO kontakty (GUID, kontrGUID, typ_medium, adres, opis, priorytet)
  SELECT REPLACE(GUID, '{2', '{B'), GUID, 0, phone, 'Telefon', 5 FROM firms
  UNION ALL SELECT REPLACE(GUID, '{2', '{C'), GUID, 3, mail, 'E-mail', 5 FROM firms
ON DUPLICATE KEY UPDATE GUID = kontakty.GUID;

INSERT INTO bankidef (GUID, nazwa, miasto, idnbanku) VALUES
  ('{90000000-0000-4000-8000-000000000001}', 'Bank Lechicki SA', 'Poznań', '99900012'),
  ('{90000000-0000-4000-8000-000000000002}', 'Bank Rzemiosła i Przemysłu SA', 'Warszawa', '99900126'),
  ('{90000000-0000-4000-8000-000000000003}', 'Bank Spółdzielczy Złota Jesień', 'Gniezno', '99900256')
ON DUPLICATE KEY UPDATE GUID = bankidef.GUID;

-- Nearly all of these accounts have been checked.
INSERT INTO rachbankowe (KontrGUID, NazwaKonta, NrRachunku, BankGUID, data_weryfikacji, status_weryfikacji)
  SELECT f.GUID, 'Rachunek podstawowy', f.account, b.GUID, IF(f.account LIKE '%7', NULL, CURRENT_DATE - INTERVAL 20 DAY),
         IF(f.account LIKE '%7', '', 'OK, rachunek w wykazie podatników VAT')
  FROM firms f JOIN bankidef b ON b.idnbanku = SUBSTRING(f.account, 3, 8)
  WHERE NOT EXISTS (SELECT 1 FROM rachbankowe r WHERE r.KontrGUID = f.GUID);

DROP TEMPORARY TABLE firms;
