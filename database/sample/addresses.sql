-- A small part of the official register, as it is: every province and district, the towns with the rights of a district,
-- and the communes around the company, each with some streets and a postal code.
CREATE OR REPLACE TEMPORARY TABLE towns AS
WITH towns (gus, name, zip) AS (VALUES
  ('3003011', 'Gniezno', '62-200'),
  ('3003023', 'Czerniejewo', '62-250'),
  ('3003042', 'Kiszkowo', '62-280'),
  ('3003053', 'Kłecko', '62-270'),
  ('3003062', 'Łubowo', '62-260'),
  ('3003072', 'Mieleszyn', '62-212'),
  ('3003082', 'Niechanowo', '62-220'),
  ('3003093', 'Trzemeszno', '62-240'),
  ('3003103', 'Witkowo', '62-230'),
  ('0261011', 'Jelenia Góra', '58-500'),
  ('0262011', 'Legnica', '59-220'),
  ('0264011', 'Wrocław', '50-001'),
  ('0265011', 'Wałbrzych', '58-300'),
  ('0461011', 'Bydgoszcz', '85-001'),
  ('0462011', 'Grudziądz', '86-300'),
  ('0463011', 'Toruń', '87-100'),
  ('0464011', 'Włocławek', '87-800'),
  ('0661011', 'Biała Podlaska', '21-500'),
  ('0662011', 'Chełm', '22-100'),
  ('0663011', 'Lublin', '20-001'),
  ('0664011', 'Zamość', '22-400'),
  ('0861011', 'Gorzów Wielkopolski', '66-400'),
  ('0862011', 'Zielona Góra', '65-001'),
  ('1061011', 'Łódź', '90-001'),
  ('1062011', 'Piotrków Trybunalski', '97-300'),
  ('1063011', 'Skierniewice', '96-100'),
  ('1261011', 'Kraków', '30-716'),
  ('1262011', 'Nowy Sącz', '33-300'),
  ('1263011', 'Tarnów', '33-100'),
  ('1461011', 'Ostrołęka', '07-400'),
  ('1462011', 'Płock', '09-400'),
  ('1463011', 'Radom', '26-600'),
  ('1464011', 'Siedlce', '08-110'),
  ('1465011', 'Warszawa', '02-222'),
  ('1661011', 'Opole', '45-001'),
  ('1861011', 'Krosno', '38-400'),
  ('1862011', 'Przemyśl', '37-700'),
  ('1863011', 'Rzeszów', '35-001'),
  ('1864011', 'Tarnobrzeg', '39-400'),
  ('2061011', 'Białystok', '15-001'),
  ('2062011', 'Łomża', '18-400'),
  ('2063011', 'Suwałki', '16-400'),
  ('2261011', 'Gdańsk', '80-172'),
  ('2262011', 'Gdynia', '81-001'),
  ('2263011', 'Słupsk', '76-200'),
  ('2264011', 'Sopot', '81-701'),
  ('2461011', 'Bielsko-Biała', '43-300'),
  ('2462011', 'Bytom', '41-900'),
  ('2463011', 'Chorzów', '41-500'),
  ('2464011', 'Częstochowa', '42-200'),
  ('2465011', 'Dąbrowa Górnicza', '41-300'),
  ('2466011', 'Gliwice', '44-100'),
  ('2467011', 'Jastrzębie-Zdrój', '44-330'),
  ('2468011', 'Jaworzno', '43-600'),
  ('2469011', 'Katowice', '40-001'),
  ('2470011', 'Mysłowice', '41-400'),
  ('2471011', 'Piekary Śląskie', '41-940'),
  ('2472011', 'Ruda Śląska', '41-700'),
  ('2473011', 'Rybnik', '44-200'),
  ('2474011', 'Siemianowice Śląskie', '41-100'),
  ('2475011', 'Sosnowiec', '41-200'),
  ('2476011', 'Świętochłowice', '41-600'),
  ('2477011', 'Tychy', '43-100'),
  ('2478011', 'Zabrze', '41-800'),
  ('2479011', 'Żory', '44-240'),
  ('2661011', 'Kielce', '25-001'),
  ('2861011', 'Elbląg', '82-300'),
  ('2862011', 'Olsztyn', '10-001'),
  ('3061011', 'Kalisz', '62-800'),
  ('3062011', 'Konin', '62-500'),
  ('3063011', 'Leszno', '64-100'),
  ('3064011', 'Poznań', '60-461'),
  ('3261011', 'Koszalin', '75-001'),
  ('3262011', 'Szczecin', '70-001'),
  ('3263011', 'Świnoujście', '72-600')
)
SELECT t.*, LEFT(gus, 2) DIV 2 AS WOJEW, CONCAT('M', gus) AS ID, w.nazwa AS province
FROM towns t JOIN wojewodztwa w ON w.idn = LEFT(gus, 2) DIV 2;

INSERT INTO geo_int_adm_woj (ID, Nazwa, GUS_WOJ, Stan_Na)
  SELECT CONCAT('W', LPAD(2 * idn, 2, '0')), nazwa, LPAD(2 * idn, 2, '0'), '2026-01-01' FROM wojewodztwa
ON DUPLICATE KEY UPDATE ID = geo_int_adm_woj.ID;

-- Districts are numbered in this order; one number is free. The line below a word stands for a blank.
INSERT INTO geo_int_adm_pow (ID, ID_WOJ, Nazwa, Nazwa_Dod, Typ_Pow, GUS_POW, Stan_Na)
WITH districts (province, names) AS (VALUES
  (2,
   'bolesławiecki dzierżoniowski głogowski górowski jaworski karkonoski kamiennogórski kłodzki legnicki lubański '
   'lubiński lwówecki milicki oleśnicki oławski polkowicki strzeliński średzki świdnicki trzebnicki wałbrzyski '
   'wołowski wrocławski ząbkowicki zgorzelecki złotoryjski'),
  (4,
   'aleksandrowski brodnicki bydgoski chełmiński golubsko-dobrzyński grudziądzki inowrocławski lipnowski '
   'mogileński nakielski radziejowski rypiński sępoleński świecki toruński tucholski wąbrzeski włocławski '
   'żniński'),
  (6,
   'bialski biłgorajski chełmski hrubieszowski janowski krasnostawski kraśnicki lubartowski lubelski łęczyński '
   'łukowski opolski parczewski puławski radzyński rycki świdnicki tomaszowski włodawski zamojski'),
  (8,
   'gorzowski krośnieński międzyrzecki nowosolski słubicki strzelecko-drezdenecki sulęciński świebodziński '
   'zielonogórski żagański żarski wschowski'),
  (10,
   'bełchatowski kutnowski łaski łęczycki łowicki łódzki_wschodni opoczyński pabianicki pajęczański piotrkowski '
   'poddębicki radomszczański rawski sieradzki skierniewicki tomaszowski wieluński wieruszowski zduńskowolski '
   'zgierski brzeziński'),
  (12,
   'bocheński brzeski chrzanowski dąbrowski gorlicki krakowski limanowski miechowski myślenicki nowosądecki '
   'nowotarski olkuski oświęcimski proszowicki suski tarnowski tatrzański wadowicki wielicki'),
  (14,
   'białobrzeski ciechanowski garwoliński gostyniński grodziski grójecki kozienicki legionowski lipski łosicki '
   'makowski miński mławski nowodworski ostrołęcki ostrowski otwocki piaseczyński płocki płoński pruszkowski '
   'przasnyski przysuski pułtuski radomski siedlecki sierpecki sochaczewski sokołowski szydłowiecki - '
   'warszawski_zachodni węgrowski wołomiński wyszkowski zwoleński żuromiński żyrardowski'),
  (16,
   'brzeski głubczycki kędzierzyńsko-kozielski kluczborski krapkowicki namysłowski nyski oleski opolski '
   'prudnicki strzelecki'),
  (18,
   'bieszczadzki brzozowski dębicki jarosławski jasielski kolbuszowski krośnieński leżajski lubaczowski łańcucki '
   'mielecki niżański przemyski przeworski ropczycko-sędziszowski rzeszowski sanocki stalowowolski strzyżowski '
   'tarnobrzeski leski'),
  (20,
   'augustowski białostocki bielski grajewski hajnowski kolneński łomżyński moniecki sejneński siemiatycki '
   'sokólski suwalski wysokomazowiecki zambrowski'),
  (22,
   'bytowski chojnicki człuchowski gdański kartuski kościerski kwidzyński lęborski malborski nowodworski pucki '
   'słupski starogardzki tczewski wejherowski sztumski'),
  (24,
   'będziński bielski cieszyński częstochowski gliwicki kłobucki lubliniecki mikołowski myszkowski pszczyński '
   'raciborski rybnicki tarnogórski bieruńsko-lędziński wodzisławski zawierciański żywiecki'),
  (26,
   'buski jędrzejowski kazimierski kielecki konecki opatowski ostrowiecki pińczowski sandomierski skarżyski '
   'starachowicki staszowski włoszczowski'),
  (28,
   'bartoszycki braniewski działdowski elbląski ełcki giżycki iławski kętrzyński lidzbarski mrągowski nidzicki '
   'nowomiejski olecki olsztyński ostródzki piski szczycieński gołdapski węgorzewski'),
  (30,
   'chodzieski czarnkowsko-trzcianecki gnieźnieński gostyński grodziski jarociński kaliski kępiński kolski '
   'koniński kościański krotoszyński leszczyński międzychodzki nowotomyski obornicki ostrowski ostrzeszowski '
   'pilski pleszewski poznański rawicki słupecki szamotulski średzki śremski turecki wągrowiecki wolsztyński '
   'wrzesiński złotowski'),
  (32,
   'białogardzki choszczeński drawski goleniowski gryficki gryfiński kamieński kołobrzeski koszaliński '
   'myśliborski policki pyrzycki sławieński stargardzki szczecinecki świdwiński wałecki łobeski')
), numbered AS (
  SELECT CONCAT(LPAD(d.province, 2, '0'), LPAD(n.nr, 2, '0')) AS gus, REPLACE(n.name, '_', ' ') AS name
  FROM districts d
    JOIN JSON_TABLE(CONCAT('["', REPLACE(d.names, ' ', '","'), '"]'), '$[*]'
                    COLUMNS (nr FOR ORDINALITY, name varchar(100) COLLATE utf8mb4_polish_ci PATH '$')) n
  WHERE n.name <> '-'
)
SELECT CONCAT('P', gus), CONCAT('W', LEFT(gus, 2)), name, 'powiat', 1, gus, '2026-01-01' FROM numbered
UNION ALL
SELECT CONCAT('P', LEFT(gus, 4)), CONCAT('W', LEFT(gus, 2)), name, 'miasto na prawach powiatu', 2, LEFT(gus, 4), '2026-01-01'
FROM towns WHERE SUBSTRING(gus, 3, 2) > 60
ON DUPLICATE KEY UPDATE ID = geo_int_adm_pow.ID;

INSERT INTO geo_int_adm_gmi (ID, ID_Pow, Nazwa, Nazwa_Dod, Typ_GMI, GUS_KodTeryt, Stan_Na)
  SELECT CONCAT('G', gus), CONCAT('P', LEFT(gus, 4)), name, ELT(RIGHT(gus, 1), 'gmina miejska', 'gmina wiejska',
         'gmina miejsko-wiejska'), RIGHT(gus, 1), gus, '2026-01-01' FROM towns
ON DUPLICATE KEY UPDATE ID = geo_int_adm_gmi.ID;

INSERT INTO geo_int_miejsca (ID, ParentID, ParentIDMiasto, IDCountry, Nazwa, ID_GMI, gus_rm, GUS_SYM)
  SELECT ID, ID, ID, 'PL', name, CONCAT('G', gus), IF(RIGHT(gus, 1) = 2, '01', '96'), gus FROM towns
ON DUPLICATE KEY UPDATE ID = geo_int_miejsca.ID;

-- Who needs less keeps short lists of his own.
INSERT INTO powiaty (idn, powiat)
  SELECT 0 + GUS_POW, IF(Typ_Pow = 2, Nazwa, CONCAT('powiat ', Nazwa)) FROM geo_int_adm_pow
ON DUPLICATE KEY UPDATE idn = powiaty.idn;

INSERT INTO gminy (idn, Gmina, KodGminyWgGUS)
  SELECT 0 + GUS_KodTeryt, Nazwa, GUS_KodTeryt FROM geo_int_adm_gmi
ON DUPLICATE KEY UPDATE idn = gminy.idn;

INSERT INTO geo_int_adresy (ID, DisplayValue, ID_Miejsca, Cecha, Nazwa, Info)
WITH streets (nr, name) AS (VALUES
  (1, 'ul. Przemysłowa'),
  (2, 'ul. Fabryczna'),
  (3, 'ul. Kolejowa'),
  (4, 'ul. Ogrodowa'),
  (5, 'ul. Polna'),
  (6, 'ul. Długa'),
  (7, 'ul. Szkolna'),
  (8, 'ul. Żurawia'),
  (9, 'al. Niepodległości'),
  (10, 'pl. Świętojański')
)
SELECT CONCAT('U', t.gus, LPAD(s.nr, 2, '0')), s.name, t.ID, SUBSTRING_INDEX(s.name, ' ', 1),
       SUBSTRING(s.name, LOCATE(' ', s.name) + 1), t.name
FROM towns t, streets s
ON DUPLICATE KEY UPDATE ID = geo_int_adresy.ID;

INSERT INTO geo_zipcode (ZipCode, GUS_wojewodztwo, ID_Miejsca, AddrText, SearchText, Info)
  SELECT zip, province, ID, name, CONCAT(zip, ' ', name), province FROM towns t
  WHERE NOT EXISTS (SELECT 1 FROM geo_zipcode z WHERE z.ZipCode = t.zip);

INSERT INTO Miasta (NazwaMiasta, IDNKraju, PRE_KOD, WOJEW)
  SELECT name, 'PL', LEFT(zip, 2), province FROM towns
  UNION ALL VALUES ('Berlin', 'DE', '', ''), ('Hamburg', 'DE', '', ''), ('Praga', 'CZ', '', ''), ('Wilno', 'LT', '', '')
ON DUPLICATE KEY UPDATE NazwaMiasta = Miasta.NazwaMiasta;
