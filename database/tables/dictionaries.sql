-- Code lists: units, warehouses, currencies, places, departments, features.

CREATE TABLE dzialy (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'department number',
  idnmiasta  int NOT NULL DEFAULT 0 COMMENT 'town',
  opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'full name',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE erp_area_nodes (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'place number',
  GUID       char(38) NOT NULL DEFAULT '' COMMENT 'place key; also readable ones such as NoName and narz01',
  ParentGUID char(38) NOT NULL DEFAULT '' COMMENT 'place above it, empty for a root',
  `Type`     varchar(64) NOT NULL DEFAULT '' COMMENT 'W department, G work centre, N bay, LOC contractor''s location, REW district, MAG warehouse, PROD production place',
  Symbol     varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol',
  Nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name of the place',
  AddrGUID   char(38) NOT NULL DEFAULT '' COMMENT 'address of the place',
  Dzial      char(38) NOT NULL DEFAULT '' COMMENT 'department of the node',
  isRes      tinyint NOT NULL DEFAULT 0 COMMENT '1 production resource',
  premia     decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'bonus',
  deleted    tinyint NOT NULL DEFAULT 0 COMMENT '1 deleted',
  param1     varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param2     varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param3     varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param4     varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param5     varchar(255) NOT NULL DEFAULT '' COMMENT 'kind by the time-recording system',
  KontrGUID  char(38) NOT NULL DEFAULT '' COMMENT 'owning contractor of a LOC place',
  info       varchar(255) NOT NULL DEFAULT '' COMMENT 'location info',
  GLN        varchar(20) NOT NULL DEFAULT '' COMMENT 'GLN number of a location',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY ParentGUID (ParentGUID),
  KEY `Type` (`Type`),
  KEY KontrGUID (KontrGUID),
  KEY Dzial (Dzial),
  KEY alocaltime (alocaltime)
);

CREATE TABLE erp_area_nodes_ext (
  areaGUID    char(38) NOT NULL DEFAULT '' COMMENT 'place',
  rok         int NOT NULL DEFAULT 0 COMMENT 'accounting year',
  miesiac     int NOT NULL DEFAULT 0 COMMENT 'month 1 to 12',
  proc_premii decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'bonus percent',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (areaGUID, rok, miesiac),
  KEY alocaltime (alocaltime)
);

CREATE TABLE erp_cechy (
  idn         int NOT NULL AUTO_INCREMENT COMMENT 'feature number',
  IdnCechyDef int NOT NULL DEFAULT 0 COMMENT 'feature class',
  wymagane    tinyint NOT NULL DEFAULT 0 COMMENT '1 required',
  priorytet   int NOT NULL DEFAULT 0 COMMENT 'sort priority',
  opis        varchar(255) NOT NULL DEFAULT '' COMMENT 'feature name',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY IdnCechyDef (IdnCechyDef),
  KEY alocaltime (alocaltime)
);

CREATE TABLE erp_cechy_def (
  idn            int NOT NULL AUTO_INCREMENT COMMENT 'feature class number',
  nazwa          varchar(255) NOT NULL DEFAULT '' COMMENT 'class name',
  kontekst_tabel varchar(255) NOT NULL DEFAULT '' COMMENT 'tables the class applies to, each followed by a semicolon',
  ma_DataOd      tinyint NOT NULL DEFAULT 0 COMMENT '1 has a first date',
  ma_DataDo      tinyint NOT NULL DEFAULT 0 COMMENT '1 has a second date',
  tekst_DataOd   varchar(64) NOT NULL DEFAULT 'data nadania' COMMENT 'caption of the first date',
  tekst_DataDo   varchar(64) NOT NULL DEFAULT 'data ważności' COMMENT 'caption of the second date',
  radio_button   int NOT NULL DEFAULT 0 COMMENT '0 several features may be chosen, 1 exactly one',
  EditValue      int NOT NULL DEFAULT 0 COMMENT 'typed value: 0 none, 1 text, 2 number',
  priorytet      int NOT NULL DEFAULT 0 COMMENT 'order of the class',
  alocaltime     timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE erp_cechy_links (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'link number',
  objGUID    char(38) NOT NULL DEFAULT '' COMMENT 'record that has the feature',
  objTable   varchar(64) NOT NULL DEFAULT '' COMMENT 'its table',
  Cecha_IDN  int NOT NULL DEFAULT 0 COMMENT 'feature',
  `Value`    varchar(100) NOT NULL DEFAULT '' COMMENT 'typed value',
  Opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'link description',
  DataOd     date COMMENT 'first date',
  DataDo     date COMMENT 'second date',
  UGrpGUID   char(38) NOT NULL DEFAULT 'ALL' COMMENT 'group of the link',
  fixed      int NOT NULL DEFAULT 0 COMMENT 'lock flag',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY objGUID_Cecha_IDN (objGUID, Cecha_IDN),
  KEY alocaltime (alocaltime)
);

CREATE TABLE erp_division_schema (
  GUID       char(38) NOT NULL DEFAULT '' COMMENT 'branch or department key',
  ParentGUID char(38) NOT NULL DEFAULT '' COMMENT 'parent unit',
  `Type`     varchar(64) NOT NULL DEFAULT '-' COMMENT '- none, WPROD production, HANDL trade, FK accounting, MAR marketing, ZAOP purchasing, ZARZ management',
  Symbol     varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol, W-1 to W-7, KOO, MWG',
  Nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'department name',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY ParentGUID (ParentGUID),
  KEY `Type` (`Type`),
  KEY alocaltime (alocaltime)
);

CREATE TABLE erp_vehicles (
  GUID       char(38) NOT NULL DEFAULT '' COMMENT 'vehicle key',
  Nr_rej     varchar(100) NOT NULL DEFAULT '' COMMENT 'registration number',
  Opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'description',
  veh_YM     date COMMENT 'year and month of make',
  veh_type   int NOT NULL DEFAULT 0 COMMENT '0 car, 1 van, 2 lorry, 3 trailer, 4 tractor unit, 5 farm tractor, 6 motorcycle',
  eng_type   int NOT NULL DEFAULT 0 COMMENT '0 diesel, 1 gas, 2 petrol, 3 hybrid, 4 electric',
  eng_caps   decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'engine capacity',
  veh_caps   decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'load capacity',
  veh_status int NOT NULL DEFAULT 0 COMMENT 'status, 10 withdrawn',
  uwagi      text COMMENT 'remarks',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE erp_workgroups (
  IDN           int NOT NULL AUTO_INCREMENT COMMENT 'server-assigned number',
  GUID          char(38) NOT NULL DEFAULT '' COMMENT 'brigade / work group key',
  `Type`        varchar(64) NOT NULL DEFAULT '' COMMENT 'kind',
  Symbol        varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol',
  Nazwa         varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  GUID_division char(38) NOT NULL DEFAULT '' COMMENT 'division, that of the work centre',
  areaGUID      char(38) NOT NULL DEFAULT '' COMMENT 'place of the group',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (IDN),
  UNIQUE KEY GUID (GUID),
  KEY GUID_division (GUID_division),
  KEY areaGUID (areaGUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE gwarancje (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'guarantee number',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  czas       varchar(255) NOT NULL DEFAULT '' COMMENT 'duration text',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE Jednostki (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'unit number',
  Nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'unit name (Polish)',
  Opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'description',
  precyzja   int NOT NULL DEFAULT 3 COMMENT 'decimal places of quantities',
  Nazwa1     varchar(64) NOT NULL DEFAULT '' COMMENT 'unit name for non-Polish documents',
  EDI_index  varchar(16) NOT NULL DEFAULT '' COMMENT 'unit code of electronic invoices, such as PCE, KGM',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE Kalendarium (
  dzien        int NOT NULL DEFAULT 0 COMMENT 'day of month',
  miesiac      int NOT NULL DEFAULT 0 COMMENT 'month',
  imiona       varchar(255) NOT NULL DEFAULT '' COMMENT 'names whose name day it is',
  Imiona_short varchar(255) NOT NULL DEFAULT '' COMMENT 'short list of those names',
  swieto       int NOT NULL DEFAULT 0 COMMENT 'holiday flag of a fixed-date feast',
  NazwaSwieta  varchar(255) NOT NULL DEFAULT '' COMMENT 'name of the fixed-date feast',
  RodzSwieta   int NOT NULL DEFAULT 0 COMMENT 'kind of the feast, non-zero marks a feast row',
  Info         varchar(255) NOT NULL DEFAULT '' COMMENT 'free text about the day',
  alocaltime   timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (dzien, miesiac),
  KEY alocaltime (alocaltime)
);

CREATE TABLE kalendarz (
  data       date NOT NULL COMMENT 'day',
  swieto     int NOT NULL DEFAULT 0 COMMENT '1 holiday',
  roboczy    int NOT NULL DEFAULT 1 COMMENT '1 working day',
  opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'feast name or description',
  RodzSwieta int NOT NULL DEFAULT 0 COMMENT '0 ordinary, 1 fixed holiday, 2 movable church day',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (data),
  KEY alocaltime (alocaltime)
);

CREATE TABLE kancelaria_grupy (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'office group number',
  opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE katcols (
  typ        int NOT NULL DEFAULT 0 COMMENT '0 contractors, 1 goods, 4 chart of accounts, 6 accounting entries',
  colnr      int NOT NULL DEFAULT 0 COMMENT 'column 1-5 = katcol0 to katcol4',
  klucz      int NOT NULL DEFAULT 0 COMMENT 'value stored in the record''s category column',
  rok        int NOT NULL DEFAULT 0 COMMENT 'accounting year, 0 every year',
  valuex     varchar(255) NOT NULL DEFAULT '' COMMENT 'text of the value',
  descr      varchar(255) NOT NULL DEFAULT '' COMMENT 'description',
  nieaktywna tinyint NOT NULL DEFAULT 0 COMMENT '1 value no longer offered',
  kontofk    varchar(64) NOT NULL DEFAULT '' COMMENT 'ledger account of the value',
  param1     varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param2     varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param3     varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param4     varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param5     varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  guidlink   char(38) NOT NULL DEFAULT '' COMMENT 'link key',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (typ, colnr, klucz, rok),
  KEY alocaltime (alocaltime)
);

CREATE TABLE kategorie_def (
  GUID       varchar(64) NOT NULL DEFAULT '' COMMENT 'category id, a GUID or a readable text',
  ParentGUID varchar(64) NOT NULL DEFAULT '' COMMENT 'parent category, ALL for a top folder',
  Symbol     varchar(150) NOT NULL DEFAULT 'Nowa' COMMENT 'short name shown in trees',
  Path       varchar(255) NOT NULL DEFAULT '' COMMENT 'symbols from the top folder down, joined by a bar',
  Nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'full name, symbol when empty',
  Rodzaj_Kat varchar(64) NOT NULL DEFAULT '' COMMENT 'category kind, e.g. SLOWPRW or K',
  LocaleTime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6) COMMENT 'change time, kept by the server',
  PRIMARY KEY (GUID),
  KEY ParentGUID (ParentGUID),
  KEY LocaleTime (LocaleTime)
);

CREATE TABLE kategorie_links (
  GUID_Link  varchar(150) NOT NULL DEFAULT '' COMMENT 'key text of the linked object',
  GUID_Kat   varchar(64) NOT NULL DEFAULT '' COMMENT 'category',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID_Link, GUID_Kat),
  KEY GUID_Kat (GUID_Kat),
  KEY alocaltime (alocaltime)
);

CREATE TABLE klasyfikacja_adr (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'dangerous goods class',
  opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'description of dangerous goods class',
  ilosc_max  decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'maximum quantity',
  podstawa   varchar(255) NOT NULL DEFAULT '' COMMENT 'legal basis',
  opis_UN    varchar(255) NOT NULL DEFAULT '' COMMENT 'UN description',
  uwagi      text COMMENT 'remarks',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE kursy (
  idn            int NOT NULL AUTO_INCREMENT COMMENT 'rate row number',
  idnwaluty      int NOT NULL DEFAULT 0 COMMENT 'currency; 0 (home) needs a row with rate 1',
  data           date COMMENT 'quotation date',
  kurs           decimal(20,8) NOT NULL DEFAULT 0 COMMENT 'home currency for one unit; some are published for 10000',
  currkurs       decimal(20,8) NOT NULL DEFAULT 0 COMMENT 'copy of the current rate',
  idn_tab_kurs   int NOT NULL DEFAULT 0 COMMENT 'rate table, 0 default',
  numer_tab_kurs varchar(64) NOT NULL DEFAULT '' COMMENT 'number of the published rate table',
  alocaltime     timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY idnwaluty_idn_tab_kurs_data (idnwaluty, idn_tab_kurs, data),
  KEY idn_tab_kurs (idn_tab_kurs, data),
  KEY alocaltime (alocaltime)
);

CREATE TABLE Magazyny (
  IdnMagazynu      int NOT NULL DEFAULT 0 COMMENT 'warehouse number, entered by the user',
  Opis             varchar(255) NOT NULL DEFAULT '' COMMENT 'warehouse description',
  symbol           varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol',
  grupa            int NOT NULL DEFAULT 0 COMMENT 'warehouse group; rights and numbering may go by it',
  Alert            int NOT NULL DEFAULT 0 COMMENT 'alert flag',
  ParentIdn        int NOT NULL DEFAULT 0 COMMENT 'parent warehouse',
  Kategoria        varchar(150) NOT NULL DEFAULT '-' COMMENT 'category',
  `Status`         int NOT NULL DEFAULT 0 COMMENT '0 active',
  IdnWork          int NOT NULL DEFAULT 0 COMMENT 'work warehouse number',
  primarymag       int NOT NULL DEFAULT 0 COMMENT 'primary warehouse',
  grupa_dekretacji int NOT NULL DEFAULT 0 COMMENT 'accounting-entry group',
  pozabilans       int NOT NULL DEFAULT 0 COMMENT 'off-balance class; transfers only within one class',
  ugrpguid         char(38) NOT NULL DEFAULT 'ALL' COMMENT 'user group',
  wybor_dostawy    int NOT NULL DEFAULT 0 COMMENT '1 deliveries are chosen on issue',
  param1           varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param2           varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param3           varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param4           varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param5           varchar(255) NOT NULL DEFAULT '' COMMENT 'NRZ marks the tool store',
  areaGUID         char(38) NOT NULL DEFAULT '' COMMENT 'location of the store',
  alocaltime       timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (IdnMagazynu),
  KEY alocaltime (alocaltime)
);

CREATE TABLE marki (
  Idn        int NOT NULL AUTO_INCREMENT COMMENT 'brand number',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'brand name, empty = no brand',
  rodzaj     int NOT NULL DEFAULT 0 COMMENT 'kind',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (Idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE platnosc (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'payment method',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name; %d in it is replaced by the days',
  dni        int NOT NULL DEFAULT 1 COMMENT 'days of payment',
  rodzaj     int NOT NULL DEFAULT 1 COMMENT '0 cash, 1 transfer, 2 card, 3 factoring, 4 PayLink',
  at_once    tinyint AS (rodzaj IN (0, 2) AND dni = 0) PERSISTENT INVISIBLE COMMENT 'paid when the goods are given: cash or card, without a term',
  param1     varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param2     varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE powody_korekty (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'correction reason number',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'reason text',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE slowniki_pierwotne (
  Slownik_GUID varchar(150) NOT NULL DEFAULT '' COMMENT 'dictionary: GUID or readable name such as OperStatus',
  `Value`      varchar(255) NOT NULL DEFAULT '' COMMENT 'value stored in records',
  MasterKey    varchar(64) NOT NULL DEFAULT '' COMMENT 'parent key where a dictionary has several sets, such as ADR_TYPE by table',
  DisplayValue varchar(255) NOT NULL DEFAULT '' COMMENT 'shown text',
  lp           varchar(64) NOT NULL DEFAULT '' COMMENT 'sort order, empty = by value',
  ParamExtra   varchar(255) NOT NULL DEFAULT '' COMMENT 'extra parameter of the value',
  param1       varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter; marks of the tax file: document kinds they suit',
  `System`     int NOT NULL DEFAULT 0 COMMENT '1 system value, neither edited nor deleted',
  param2       varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param3       varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param4       varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param5       varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  poziom_upr   int NOT NULL DEFAULT 0 COMMENT 'right level needed',
  alocaltime   timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (Slownik_GUID, `Value`, MasterKey),
  KEY alocaltime (alocaltime)
);

CREATE TABLE slowniki_pierwotne_def (
  GUID        varchar(150) NOT NULL DEFAULT '' COMMENT 'dictionary key; users'' dictionaries have their name as key',
  Nazwa       varchar(255) NOT NULL DEFAULT 'Nowy słownik' COMMENT 'name, or caption of a category column',
  Kategorie   text COMMENT 'categories it is filed under; ASORTYMENT marks assortment parameters',
  Jednostka   int NOT NULL DEFAULT 0 COMMENT 'unit',
  Unvisible   int NOT NULL DEFAULT 0 COMMENT '1 hidden from every list',
  IntVarType  int NOT NULL DEFAULT 0 COMMENT '0 or 256 plain text, -13 colour',
  IsCatCol    int NOT NULL DEFAULT 0 COMMENT '1 describes a category column',
  Typ         int NOT NULL DEFAULT 0 COMMENT 'record type of the category column, as katcols.typ',
  ColNr       int NOT NULL DEFAULT 0 COMMENT 'category column from 0 = katcol0; katcols.colnr counts from 1',
  uniqueValue int NOT NULL DEFAULT 0 COMMENT '1 values must be unique',
  param1      varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param2      varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param3      varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param4      varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param5      varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  Opis        varchar(255) NOT NULL DEFAULT '' COMMENT 'description',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY IsCatCol (IsCatCol, Typ, ColNr),
  KEY alocaltime (alocaltime)
);

CREATE TABLE spedycje (
  idn                  int NOT NULL AUTO_INCREMENT COMMENT 'delivery method number; kontrah.Spedycja and opng.spedycja hold it',
  GUID                 char(38) NOT NULL DEFAULT '' COMMENT 'key; of a shipment row the key of its crm_commisions row',
  Spedytor             char(38) NOT NULL DEFAULT '' COMMENT 'forwarding contractor',
  RodzajSpedycji       int COMMENT 'dictionary RODZ_SPED, 0 none; NULL marks a shipment row, which delivery-method lists leave out',
  TypTransportu        int NOT NULL DEFAULT 0 COMMENT 'dictionary TYP_TRANSPORT',
  PlatnoscSpedycji     int NOT NULL DEFAULT 0 COMMENT 'dictionary PLATNOSC_SPED',
  Opis                 varchar(255) NOT NULL DEFAULT '' COMMENT 'description of the delivery method',
  Przyjmujacy          varchar(64) NOT NULL DEFAULT '' COMMENT 'receiving person',
  PrzyjmujacyNr        varchar(64) NOT NULL DEFAULT '' COMMENT 'number of the receiving person',
  nr_tr                varchar(64) NOT NULL DEFAULT '' COMMENT 'vehicle or wagon number',
  nr_wz                varchar(64) NOT NULL DEFAULT '' COMMENT 'delivery note number',
  nr_kontraktu_kontrah varchar(64) NOT NULL DEFAULT '' COMMENT 'the customer''s contract number',
  adresat_GUID         char(38) NOT NULL DEFAULT '' COMMENT 'receiving contractor',
  adresat_nazwa        varchar(255) NOT NULL DEFAULT '' COMMENT 'receiver name',
  adresat_adres        varchar(255) NOT NULL DEFAULT '' COMMENT 'receiver address',
  osoba_odbiorca       varchar(128) NOT NULL DEFAULT '' COMMENT 'receiving person',
  uwagi                text COMMENT 'remarks',
  komisja_A            varchar(128) NOT NULL DEFAULT '' COMMENT 'committee member A',
  komisja_B            varchar(128) NOT NULL DEFAULT '' COMMENT 'committee member B',
  komisja_C            varchar(128) NOT NULL DEFAULT '' COMMENT 'committee member C',
  przekladki           varchar(64) NOT NULL DEFAULT '' COMMENT 'spacers in cubic metres',
  opakow               varchar(128) NOT NULL DEFAULT '' COMMENT 'returnable packaging',
  osoba_wystawil       varchar(128) NOT NULL DEFAULT '' COMMENT 'issuing person',
  alocaltime           timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY Spedytor (Spedytor),
  KEY alocaltime (alocaltime)
);

CREATE TABLE status_zapisu (
  rodzaj      int NOT NULL DEFAULT 0 COMMENT '0 goods records',
  idn         int NOT NULL DEFAULT 0 COMMENT 'status',
  nazwa       varchar(255) NOT NULL DEFAULT '' COMMENT 'status name',
  niewidoczny tinyint NOT NULL DEFAULT 0 COMMENT '1 withdrawn, hidden in the active view',
  kolor       int NOT NULL DEFAULT 0 COMMENT 'font colour, RGB order',
  styl        int NOT NULL DEFAULT 0 COMMENT '1 bold, 2 italic, 4 underline, 8 strike-out',
  param1      int NOT NULL DEFAULT 0 COMMENT '1 sets the minimum stock alert to 0',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (rodzaj, idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE symbole_produktow (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'product symbol number',
  symbol     varchar(100) NOT NULL DEFAULT '' COMMENT 'product symbol',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE tabele_kursowe (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'rate table number',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE tabeleodsetek (
  idn         int NOT NULL AUTO_INCREMENT COMMENT 'table number',
  GUID        char(38) NOT NULL DEFAULT '' COMMENT 'key; {ODSETKI} statutory and {ODSETKI KUPIECKIE} commercial interest are fixed',
  rodzaj      int NOT NULL DEFAULT 0 COMMENT '0 late interest, 1 credit cost, 2 depreciation',
  nazwa       varchar(255) NOT NULL DEFAULT '' COMMENT 'table name',
  analitykaFK varchar(64) NOT NULL DEFAULT '' COMMENT 'accounting analytics symbol',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE tabodsetki (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'rate row number',
  tabelaGUID char(38) NOT NULL DEFAULT '' COMMENT 'interest table',
  data       date COMMENT 'first day the rate applies',
  procent    decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'yearly rate in percent',
  Miesiac    int NOT NULL DEFAULT 1 COMMENT 'month number; 0 refused for kind 2',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY tabelaGUID_data_Miesiac (tabelaGUID, data, Miesiac),
  KEY alocaltime (alocaltime)
);

CREATE TABLE TreeDict (
  Idn        int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  Id         int NOT NULL DEFAULT 0 COMMENT 'tree: 300 goods, 400 contractors, 600 industries',
  Symbol     varchar(150) NOT NULL DEFAULT '-' COMMENT 'path: names from the top down, joined by a bar',
  SubSymbol  varchar(150) NOT NULL DEFAULT '' COMMENT 'last part of the symbol path',
  Opis       varchar(255) NOT NULL DEFAULT '-' COMMENT 'description',
  `Status`   int NOT NULL DEFAULT 0 COMMENT 'node status',
  GUID       char(38) NOT NULL DEFAULT '' COMMENT 'node key',
  parentGUID char(38) NOT NULL DEFAULT '' COMMENT 'parent node',
  sort       int NOT NULL DEFAULT 0 COMMENT 'order among siblings',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (Idn),
  UNIQUE KEY GUID (GUID),
  UNIQUE KEY Id_Symbol (Id, Symbol),
  KEY parentGUID (parentGUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE waluty (
  IDN         int NOT NULL DEFAULT 0 COMMENT 'currency, 0 home',
  NazwaWaluty varchar(100) NOT NULL DEFAULT '' COMMENT 'currency short name',
  Symbol      varchar(100) NOT NULL DEFAULT '' COMMENT 'currency symbol',
  Opis        varchar(255) NOT NULL DEFAULT '' COMMENT 'full currency name',
  Factor      int NOT NULL DEFAULT 1 COMMENT 'unit the rate is quoted for',
  Flaga       int NOT NULL DEFAULT 0 COMMENT 'number of the flag picture, from 1',
  Data        datetime COMMENT 'change time',
  kurs        decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'current rate',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (IDN),
  KEY alocaltime (alocaltime)
);

CREATE TABLE wyrozniki (
  symbol        varchar(64) NOT NULL DEFAULT '' COMMENT 'distinguisher symbol',
  nazwa         varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  app           varchar(16) NOT NULL DEFAULT '' COMMENT 'program edition that uses it; Pl payroll',
  kontofk       varchar(64) NOT NULL DEFAULT '' COMMENT 'account of the chart of accounts',
  bez_wyceny    tinyint NOT NULL DEFAULT 0 COMMENT '1 without valuation',
  narzedziownia tinyint NOT NULL DEFAULT 0 COMMENT 'tool-room flag',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (symbol),
  KEY alocaltime (alocaltime)
);

CREATE TABLE erp_vat (
  country_code char(2) NOT NULL DEFAULT '' COMMENT 'country, ''PL'' (key together with ID)',
  ID           int NOT NULL DEFAULT 0 COMMENT '0 is 22%, 1 7%, 2 0%, 3 exempt, 4 3%, 8 5%, 15 23%, 16 8%',
  `Value`      decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'rate as fraction (0.23)',
  IDFiskalny   varchar(2) NOT NULL DEFAULT '' COMMENT 'letter of the rate on fiscal printers, _ none',
  name         varchar(32) NOT NULL DEFAULT '' COMMENT 'name',
  shortname    varchar(16) NOT NULL DEFAULT '' COMMENT 'short name on documents',
  visible      tinyint NOT NULL DEFAULT 0 COMMENT '1 = offered',
  not_used     tinyint NOT NULL DEFAULT 0 COMMENT '1 = left out',
  IdOrder      varchar(20) NOT NULL DEFAULT '' COMMENT 'sort order (text)',
  PrevYear     int NOT NULL DEFAULT 0 COMMENT 'rate of earlier years',
  alocaltime   timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (country_code, ID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE pcn_dict (
  GUID       char(38) NOT NULL DEFAULT '' COMMENT 'customs tariff code key',
  ParentGUID char(38) NOT NULL DEFAULT '' COMMENT 'code above it',
  kod        varchar(8) NOT NULL DEFAULT '' COMMENT 'code',
  opis       varchar(750) NOT NULL DEFAULT '' COMMENT 'description',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY ParentGUID (ParentGUID),
  KEY kod (kod),
  KEY alocaltime (alocaltime)
);
