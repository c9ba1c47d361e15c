-- Persons, groups and the payroll side of a person.

CREATE TABLE osoby (
  idn                      int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  GUID                     char(38) NOT NULL DEFAULT '' COMMENT 'person or group key; the group of everybody has the key ALL',
  idnuser                  varchar(64) NOT NULL DEFAULT '' COMMENT 'login or nickname of a person, short name of a group',
  rodzaj                   int NOT NULL DEFAULT 1 COMMENT '0 group, 1 person',
  deleted                  tinyint NOT NULL DEFAULT 0 COMMENT '1 = deleted',
  user_type                int NOT NULL DEFAULT 0 COMMENT '1 may log in; on a group: 1 user group',
  Imie1                    varchar(64) NOT NULL DEFAULT '' COMMENT 'first given name',
  Nazwisko                 varchar(100) NOT NULL DEFAULT '' COMMENT 'surname, or group name for group rows',
  stanowisko               varchar(255) NOT NULL DEFAULT '' COMMENT 'position as text, printed on offers',
  administrator            tinyint NOT NULL DEFAULT 0 COMMENT '1 administrator, passes every rights check',
  isRes                    tinyint NOT NULL DEFAULT 0 COMMENT '1 production resource',
  kontrGUID                char(38) NOT NULL DEFAULT '' COMMENT 'contractor the person belongs to, empty for none',
  pracownik                tinyint NOT NULL DEFAULT 0 COMMENT '1 employee',
  Imiona                   varchar(100) NOT NULL DEFAULT '' COMMENT 'first names composed from Imie1 and Imie2',
  Imie2                    varchar(64) NOT NULL DEFAULT '' COMMENT 'second given name',
  dzial                    int NOT NULL DEFAULT 0 COMMENT 'department of the contact person',
  nazwa_dzialu             varchar(255) NOT NULL DEFAULT '' COMMENT 'department name as text',
  uwagi_poufne             text COMMENT 'confidential remarks / scope of duties',
  plec                     int NOT NULL DEFAULT 0 COMMENT '0 female, not 0 male',
  nieaktywny               tinyint NOT NULL DEFAULT 0 COMMENT '1 = inactive person',
  korespondencja           int NOT NULL DEFAULT 1 COMMENT '1 takes part in correspondence',
  priorytet                int NOT NULL DEFAULT 0 COMMENT 'the person with the highest priority speaks for its contractor',
  ImieOjca                 varchar(16) NOT NULL DEFAULT '' COMMENT 'father''s first name',
  ImieMatki                varchar(16) NOT NULL DEFAULT '' COMMENT 'mother''s first name',
  NazwiskoPanienskie       varchar(32) NOT NULL DEFAULT '' COMMENT 'maiden name',
  DataUrodzenia            date COMMENT 'date of birth',
  MiejsceUrodzenia         varchar(32) NOT NULL DEFAULT '' COMMENT 'birth place',
  Narodowosc               varchar(32) NOT NULL DEFAULT 'polska' COMMENT 'nationality',
  Obywatelstwo             varchar(32) NOT NULL DEFAULT 'polskie' COMMENT 'citizenship',
  NrPesel                  varchar(16) NOT NULL DEFAULT '' COMMENT 'PESEL number',
  NrNIP                    varchar(64) NOT NULL DEFAULT '' COMMENT 'tax number',
  NrSeriaDowoduOsobistego  varchar(16) NOT NULL DEFAULT '' COMMENT 'identity card number',
  PrzezKogoWydanyDowodOsob varchar(64) NOT NULL DEFAULT '' COMMENT 'issuer of the identity card',
  DataDowoduOsob           date COMMENT 'date of the identity card',
  NrPaszportu              varchar(16) NOT NULL DEFAULT '' COMMENT 'passport number',
  NrNIP2                   varchar(64) NOT NULL DEFAULT '' COMMENT 'foreign tax number',
  RodzajDok2               varchar(64) NOT NULL DEFAULT '' COMMENT 'kind of another identity document',
  NrDok2                   varchar(64) NOT NULL DEFAULT '' COMMENT 'number of another identity document',
  zagr_rodzaj_ident        int NOT NULL DEFAULT 0 COMMENT 'kind of foreign identification',
  niewidoczna_w_HR         tinyint NOT NULL DEFAULT 0 COMMENT '1 hidden in the persons register',
  ToPracownik              tinyint NOT NULL DEFAULT 0 COMMENT '1 employee (payroll)',
  ToZleceniobiorca         tinyint NOT NULL DEFAULT 0 COMMENT '1 works under a civil contract',
  ProwadziDzialalnosc      tinyint NOT NULL DEFAULT 0 COMMENT '1 runs a business',
  CzyObecniePracuje        tinyint NOT NULL DEFAULT 0 COMMENT '1 currently employed',
  AZAM_Adres               varchar(150) NOT NULL DEFAULT '' COMMENT 'home: composed one-line address',
  AZAM_KodPocztowy         varchar(16) NOT NULL DEFAULT '' COMMENT 'residence address: postal code',
  AZAM_Miejscowosc         varchar(100) NOT NULL DEFAULT '' COMMENT 'residence address: town',
  AZAM_Poczta              varchar(100) NOT NULL DEFAULT '' COMMENT 'residence address: post-office town',
  AZAM_Kraj                int NOT NULL DEFAULT 0 COMMENT 'home: country number, 1 Poland',
  AZAM_Wojewodztwo         int NOT NULL DEFAULT 0 COMMENT 'home: province',
  AZAM_Powiat              int NOT NULL DEFAULT 0 COMMENT 'home: county',
  AZAM_GminaDzielnica      int NOT NULL DEFAULT 0 COMMENT 'home: commune',
  AZAM_Ulica               varchar(100) NOT NULL DEFAULT '' COMMENT 'residence address: street',
  AZAM_NrDomu              varchar(20) NOT NULL DEFAULT '' COMMENT 'residence address: house number',
  AZAM_nrMieszkania        varchar(20) NOT NULL DEFAULT '' COMMENT 'residence address: flat number',
  AKOR_Adres               varchar(150) NOT NULL DEFAULT '' COMMENT 'correspondence: composed one-line address',
  AKOR_KodPocztowy         varchar(16) NOT NULL DEFAULT '' COMMENT 'correspondence address: postal code',
  AKOR_Miejscowosc         varchar(100) NOT NULL DEFAULT '' COMMENT 'correspondence address: town',
  AKOR_Poczta              varchar(100) NOT NULL DEFAULT '' COMMENT 'correspondence address: post-office town',
  AKOR_Kraj                int NOT NULL DEFAULT 0 COMMENT 'correspondence: country number',
  AKOR_Wojewodztwo         int NOT NULL DEFAULT 0 COMMENT 'correspondence: province',
  AKOR_Powiat              int NOT NULL DEFAULT 0 COMMENT 'correspondence: county',
  AKOR_GminaDzielnica      int NOT NULL DEFAULT 0 COMMENT 'correspondence: commune',
  AKOR_Ulica               varchar(100) NOT NULL DEFAULT '' COMMENT 'correspondence address: street',
  AKOR_NrDomu              varchar(20) NOT NULL DEFAULT '' COMMENT 'correspondence address: house number',
  AKOR_nrMieszkania        varchar(20) NOT NULL DEFAULT '' COMMENT 'correspondence address: flat number',
  AMEL_Adres               varchar(150) NOT NULL DEFAULT '' COMMENT 'registered: composed one-line address',
  AMEL_KodPocztowy         varchar(16) NOT NULL DEFAULT '' COMMENT 'registered address: postal code',
  AMEL_Miejscowosc         varchar(100) NOT NULL DEFAULT '' COMMENT 'registered address: town',
  AMEL_Poczta              varchar(100) NOT NULL DEFAULT '' COMMENT 'registered address: post-office town',
  AMEL_Kraj                int NOT NULL DEFAULT 0 COMMENT 'registered: country number',
  AMEL_Wojewodztwo         int NOT NULL DEFAULT 0 COMMENT 'registered: province',
  AMEL_Powiat              int NOT NULL DEFAULT 0 COMMENT 'registered: county',
  AMEL_GminaDzielnica      int NOT NULL DEFAULT 0 COMMENT 'registered: commune',
  AMEL_Ulica               varchar(100) NOT NULL DEFAULT '' COMMENT 'registered address: street',
  AMEL_NrDomu              varchar(20) NOT NULL DEFAULT '' COMMENT 'registered address: house number',
  AMEL_nrMieszkania        varchar(20) NOT NULL DEFAULT '' COMMENT 'registered address: flat number',
  owner                    varchar(64) NOT NULL DEFAULT '' COMMENT 'spare owner mark',
  tytul                    varchar(64) NOT NULL DEFAULT '' COMMENT 'title, vCard name prefix',
  firma                    varchar(150) NOT NULL DEFAULT '' COMMENT 'company name as text',
  kategoria                varchar(255) NOT NULL DEFAULT '' COMMENT 'category',
  stawka_h                 decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'hourly rate',
  info1                    varchar(255) NOT NULL DEFAULT '' COMMENT 'personnel number as text',
  info2                    varchar(255) NOT NULL DEFAULT '' COMMENT 'locker number',
  stopien_naukowy          varchar(255) NOT NULL DEFAULT '' COMMENT 'academic degree',
  serwis                   int NOT NULL DEFAULT 0 COMMENT '0 no service, 1 being serviced, 2 no longer serviced',
  kod_owca                 varchar(64) NOT NULL DEFAULT '' COMMENT 'technical code',
  nodeGUID                 char(38) NOT NULL DEFAULT '' COMMENT 'organisation node of the person',
  reprezentant             tinyint NOT NULL DEFAULT 0 COMMENT '1 represents the contractor',
  group_type               int NOT NULL DEFAULT 0 COMMENT 'kind of a group row: 0 access group, 2 team or mailing list',
  uGrpGUID                 char(38) NOT NULL DEFAULT 'ALL' COMMENT 'home access group of the person',
  editinfo                 varchar(64) NOT NULL DEFAULT '' COMMENT 'edit information',
  aLocaltime               timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6) COMMENT 'change time, kept by the server',
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY idnuser (idnuser),
  KEY kontrGUID (kontrGUID),
  KEY Nazwisko (Nazwisko, Imiona),
  KEY NrPesel (NrPesel),
  KEY rodzaj (rodzaj, user_type),
  KEY nodeGUID (nodeGUID),
  KEY aLocaltime (aLocaltime)
);

CREATE TABLE cechy_stanowisk (
  idn            int NOT NULL AUTO_INCREMENT COMMENT 'number',
  GUID           char(38) NOT NULL DEFAULT '' COMMENT 'feature key',
  idn_klasy_cech char(38) NOT NULL DEFAULT '' COMMENT 'class (GUID in spite of the name)',
  opis           varchar(255) NOT NULL DEFAULT '' COMMENT 'feature name',
  content        text COMMENT 'long text',
  param1         varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param2         varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  alocaltime     timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY idn_klasy_cech (idn_klasy_cech),
  KEY alocaltime (alocaltime)
);

CREATE TABLE grupy_osob (
  grupaGUID  char(38) NOT NULL DEFAULT '' COMMENT 'group; every person needs a row with ALL and one with himself',
  osobaGUID  char(38) NOT NULL DEFAULT '' COMMENT 'member',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (grupaGUID, osobaGUID),
  KEY osobaGUID (osobaGUID, grupaGUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE gus_miejsca_zatr (
  idn             int NOT NULL AUTO_INCREMENT COMMENT 'number',
  GUID            char(38) NOT NULL DEFAULT '' COMMENT 'place of employment key',
  symbol          varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol',
  nazwa           varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  nazwa_skrocona  varchar(100) NOT NULL DEFAULT '' COMMENT 'short name',
  miasto          int NOT NULL DEFAULT 0 COMMENT '1 town, 2 village',
  symbolZ12       varchar(20) NOT NULL DEFAULT '' COMMENT 'statistical office Z-12 symbol',
  SymbolTeryt     varchar(16) NOT NULL DEFAULT '' COMMENT 'territory code of the commune',
  REGON           varchar(64) NOT NULL DEFAULT '' COMMENT 'REGON number',
  NIP             varchar(64) NOT NULL DEFAULT '' COMMENT 'tax number',
  data_rozp       date COMMENT 'start date',
  kod_kraju       varchar(8) NOT NULL DEFAULT '' COMMENT 'country code',
  ulica           varchar(100) NOT NULL DEFAULT '' COMMENT 'street',
  nr_domu         varchar(16) NOT NULL DEFAULT '' COMMENT 'house number',
  nr_lokalu       varchar(16) NOT NULL DEFAULT '' COMMENT 'flat number',
  miejscowosc     varchar(100) NOT NULL DEFAULT '' COMMENT 'town',
  kod_pocztowy    varchar(16) NOT NULL DEFAULT '' COMMENT 'postcode',
  poczta          varchar(64) NOT NULL DEFAULT '' COMMENT 'post office',
  gminaGUID       char(38) NOT NULL DEFAULT '' COMMENT 'commune id of v_geo_int_adm_gmi',
  powiatGUID      char(38) NOT NULL DEFAULT '' COMMENT 'county id',
  wojewodztwoGUID char(38) NOT NULL DEFAULT '' COMMENT 'province id',
  powiat          varchar(64) NOT NULL DEFAULT '' COMMENT 'county name',
  gmina           varchar(64) NOT NULL DEFAULT '' COMMENT 'commune name',
  wojewodztwo     varchar(64) NOT NULL DEFAULT '' COMMENT 'province name',
  alocaltime      timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY gminaGUID (gminaGUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE kategorie_pracownikow (
  idn           int NOT NULL AUTO_INCREMENT COMMENT 'category number',
  symbol        varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol',
  nazwa         varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  uzywana       tinyint NOT NULL DEFAULT 1 COMMENT '1 in use',
  GUID_division char(38) NOT NULL DEFAULT '' COMMENT 'department',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE klasy_stanowisk (
  idn         int NOT NULL AUTO_INCREMENT COMMENT 'number',
  GUID        char(38) NOT NULL DEFAULT '' COMMENT 'class key',
  nazwa_klasy varchar(64) NOT NULL DEFAULT '' COMMENT 'class name',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE klasyfikacja_stanowisk (
  idn             int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  GUID_stanowiska char(38) NOT NULL DEFAULT '' COMMENT 'position',
  cecha           char(38) NOT NULL DEFAULT '' COMMENT 'feature',
  klasa_cech      char(38) NOT NULL DEFAULT '' COMMENT 'class',
  alocaltime      timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY GUID_stanowiska (GUID_stanowiska),
  KEY alocaltime (alocaltime)
);

CREATE TABLE osoby_cechy (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'person feature number',
  klasa_cech int NOT NULL DEFAULT 0 COMMENT 'feature class, 8 = body measures',
  opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'feature text',
  wymagane   tinyint NOT NULL DEFAULT 0 COMMENT '1 required feature (shown in body measures)',
  priorytet  int NOT NULL DEFAULT 0 COMMENT 'order',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY klasa_cech (klasa_cech),
  KEY alocaltime (alocaltime)
);

CREATE TABLE osoby_klasy_cech (
  idn          int NOT NULL AUTO_INCREMENT COMMENT 'class number, 999 is left out of skill lists',
  nazwa_klasy  varchar(64) NOT NULL DEFAULT '' COMMENT 'class name',
  ma_date1     tinyint NOT NULL DEFAULT 0 COMMENT '1 has the first date',
  ma_date2     tinyint NOT NULL DEFAULT 0 COMMENT '1 has the second date',
  tekst_data1  varchar(64) NOT NULL DEFAULT '' COMMENT 'caption of the first date',
  tekst_data2  varchar(64) NOT NULL DEFAULT '' COMMENT 'caption of the second date',
  widoczna_web tinyint NOT NULL DEFAULT 0 COMMENT '1 visible on the web',
  alocaltime   timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE pl_hr_wyrozniki (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'person distinguisher number',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE plan_urlopow (
  idn             int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  GUID_Pracownika char(38) NOT NULL DEFAULT '' COMMENT 'employee',
  UrlopOd         date COMMENT 'first day of leave',
  UrlopDo         date COMMENT 'last day of leave',
  alocaltime      timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY GUID_Pracownika (GUID_Pracownika),
  KEY alocaltime (alocaltime)
);

CREATE TABLE Pracownicy (
  GUID                 char(38) NOT NULL DEFAULT '' COMMENT 'the person, same key as in osoby',
  NrEwidencyjny        varchar(64) NOT NULL DEFAULT '' COMMENT 'personnel number',
  stanowisko           char(38) NOT NULL DEFAULT '' COMMENT 'position held',
  KategoriaPracownicza int NOT NULL DEFAULT 0 COMMENT 'employee category',
  GUID_workgroup       char(38) NOT NULL DEFAULT '' COMMENT 'work brigade',
  GUID_division        char(38) NOT NULL DEFAULT '' COMMENT 'department',
  dozor                int NOT NULL DEFAULT 0 COMMENT 'person distinguisher',
  ToPracownik          tinyint NOT NULL DEFAULT 0 COMMENT '1 employee, filter P.ToPracownik=1',
  CzyObecniePracuje    tinyint NOT NULL DEFAULT 0 COMMENT '1 employed now',
  Zast1GUID            char(38) NOT NULL DEFAULT '' COMMENT 'first substitute',
  Zast2GUID            char(38) NOT NULL DEFAULT '' COMMENT 'second substitute',
  rodzaj_pracownika    int NOT NULL DEFAULT 0 COMMENT '0 office staff, 1 worker day wage, 2 worker piecework',
  firma_wspolprac      tinyint NOT NULL DEFAULT 0 COMMENT '1 worker of a cooperating firm',
  aktywny              tinyint NOT NULL DEFAULT 0 COMMENT '1 active',
  ZawodWykonGUS        int NOT NULL DEFAULT 0 COMMENT 'profession',
  alocaltime           timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY GUID_workgroup (GUID_workgroup),
  KEY NrEwidencyjny (NrEwidencyjny),
  KEY alocaltime (alocaltime)
);

CREATE TABLE stanowiska (
  idn         int NOT NULL AUTO_INCREMENT COMMENT 'position number',
  GUID        char(38) NOT NULL DEFAULT '' COMMENT 'job position key',
  stanowisko  varchar(255) NOT NULL DEFAULT '' COMMENT 'position name',
  KodZUS      varchar(20) NOT NULL DEFAULT '' COMMENT 'social-insurance code of the occupation',
  okresl_stan text COMMENT 'description of the position',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE umiejetnosci (
  idn             int NOT NULL AUTO_INCREMENT COMMENT 'skill row number',
  GUID_Pracownika char(38) NOT NULL DEFAULT '' COMMENT 'person',
  IdnDetalu       int NOT NULL DEFAULT 0 COMMENT 'feature; 413 to 416 are body measures',
  Opis            varchar(255) NOT NULL DEFAULT '' COMMENT 'description or measured value',
  fullopis        text COMMENT 'long description',
  DataNadania     date COMMENT 'granted on',
  DataWaznosci    date COMMENT 'valid until',
  TypSlownika     int NOT NULL DEFAULT 0 COMMENT '2 entitlement, 8 body measure',
  ugrpGUID        char(38) NOT NULL DEFAULT 'ALL' COMMENT 'rights group that may see the skill',
  alocaltime      timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY GUID_Pracownika (GUID_Pracownika),
  KEY IdnDetalu (IdnDetalu),
  KEY alocaltime (alocaltime)
);

CREATE TABLE frekw (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'id',
  PracGUID   char(38) NOT NULL DEFAULT '' COMMENT 'worker',
  miesiac    int NOT NULL DEFAULT 0 COMMENT 'month',
  rok        int NOT NULL DEFAULT 0 COMMENT 'year',
  deleted    tinyint NOT NULL DEFAULT 0 COMMENT '1 deleted',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY PracGUID_rok_miesiac (PracGUID, rok, miesiac),
  KEY alocaltime (alocaltime)
);

CREATE TABLE frekw_po (
  idn           int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  PracGUID      char(38) NOT NULL DEFAULT '' COMMENT 'worker',
  rok_msc_dzien date COMMENT 'day',
  absencja      varchar(32) NOT NULL DEFAULT '' COMMENT 'absence code, empty = present',
  kp_info       varchar(255) NOT NULL DEFAULT '' COMMENT 'note',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY PracGUID_rok_msc_dzien (PracGUID, rok_msc_dzien),
  KEY rok_msc_dzien (rok_msc_dzien),
  KEY alocaltime (alocaltime)
);

CREATE TABLE historia_pracy (
  idn            int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  GUIDPr         char(38) NOT NULL DEFAULT '' COMMENT 'worker',
  OdDnia         date COMMENT 'valid from',
  GUID_division  char(38) NOT NULL DEFAULT '' COMMENT 'department',
  GUID_workgroup char(38) NOT NULL DEFAULT '' COMMENT 'brigade from that day',
  alocaltime     timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY GUIDPr (GUIDPr, OdDnia),
  KEY alocaltime (alocaltime)
);

CREATE TABLE hr_team_ng (
  GUID       char(38) NOT NULL DEFAULT '' COMMENT 'key',
  Nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  DayWork    date COMMENT 'day',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY DayWork (DayWork),
  KEY alocaltime (alocaltime)
);

CREATE TABLE hr_team_po (
  guid           char(38) NOT NULL DEFAULT '' COMMENT 'key',
  GUIDNg         char(38) NOT NULL DEFAULT '' COMMENT 'header',
  osobaguid      char(38) NOT NULL DEFAULT '' COMMENT 'person',
  GUIDStanowiska char(38) NOT NULL DEFAULT '' COMMENT 'post',
  StartTime      time COMMENT 'start',
  duration_min   int NOT NULL DEFAULT 0 COMMENT 'duration in minutes',
  alocaltime     timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (guid),
  KEY GUIDNg (GUIDNg),
  KEY osobaguid (osobaguid),
  KEY alocaltime (alocaltime)
);

CREATE TABLE zawody (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'id',
  stanowisko varchar(255) NOT NULL DEFAULT '' COMMENT 'profession name',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE `place` (
  GUID            char(38) NOT NULL DEFAULT '' COMMENT 'payslip key',
  GUID_pracownika char(38) NOT NULL DEFAULT '' COMMENT 'employee',
  rok             int NOT NULL DEFAULT 0 COMMENT 'year of the wages',
  miesiac         int NOT NULL DEFAULT 0 COMMENT 'month of the wages',
  kwota           decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'amount paid',
  alocaltime      timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY GUID_pracownika (GUID_pracownika),
  KEY alocaltime (alocaltime)
);
