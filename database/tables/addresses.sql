-- Countries, towns, the official register of places and the addresses of records.

CREATE TABLE Kraje (
  idn_kraju  varchar(8) NOT NULL DEFAULT '' COMMENT 'country symbol, PL at home; settings and towns hold it',
  NAZWA      varchar(255) NOT NULL DEFAULT '' COMMENT 'country name',
  Idn        int NOT NULL DEFAULT 0 COMMENT 'country number',
  NAZWA_2    varchar(100) NOT NULL DEFAULT '' COMMENT 'alternative name',
  PRE_TEL    varchar(16) NOT NULL DEFAULT '' COMMENT 'telephone prefix',
  PRE_TLX    varchar(16) NOT NULL DEFAULT '' COMMENT 'telex prefix',
  PRE_MAIL   varchar(16) NOT NULL DEFAULT '' COMMENT 'mail prefix',
  Kategoria  varchar(255) NOT NULL DEFAULT '' COMMENT 'category text',
  CodeISO    varchar(8) NOT NULL DEFAULT '' COMMENT 'three-letter ISO code',
  Flag       blob COMMENT 'flag picture, PNG',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn_kraju),
  KEY Idn (Idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE Miasta (
  idn         int NOT NULL AUTO_INCREMENT COMMENT 'town number',
  NazwaMiasta varchar(100) NOT NULL DEFAULT '' COMMENT 'town; contractors are joined by this name',
  IDNKraju    varchar(8) NOT NULL DEFAULT 'PL' COMMENT 'country symbol',
  PRE_TEL     varchar(16) NOT NULL DEFAULT '' COMMENT 'telephone prefix',
  PRE_TLX     varchar(16) NOT NULL DEFAULT '' COMMENT 'telex prefix',
  PRE_MAIL    varchar(16) NOT NULL DEFAULT '' COMMENT 'mail prefix',
  PRE_KOD     varchar(16) NOT NULL DEFAULT '' COMMENT 'postcode prefix',
  WOJEW       varchar(64) NOT NULL DEFAULT '' COMMENT 'province',
  Kategoria   varchar(255) NOT NULL DEFAULT '' COMMENT 'category text',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY NazwaMiasta (NazwaMiasta),
  KEY IDNKraju (IDNKraju),
  KEY alocaltime (alocaltime)
);

CREATE TABLE powiaty (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'county number',
  powiat     varchar(100) NOT NULL DEFAULT '' COMMENT 'county name',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE gminy (
  idn           int NOT NULL AUTO_INCREMENT COMMENT 'commune number',
  Gmina         varchar(100) NOT NULL DEFAULT '' COMMENT 'commune name',
  KodGminyWgGUS varchar(8) NOT NULL DEFAULT '' COMMENT 'statistical office code of the commune',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE US (
  GUID        char(38) NOT NULL DEFAULT '' COMMENT 'tax office key',
  nazwa       varchar(255) NOT NULL DEFAULT '' COMMENT 'tax office name',
  symbol      varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol, required',
  KodPocztowy varchar(16) NOT NULL DEFAULT '' COMMENT 'postcode',
  miasto      varchar(100) NOT NULL DEFAULT '' COMMENT 'town',
  ulica       varchar(64) NOT NULL DEFAULT '' COMMENT 'street',
  NrDomu      varchar(20) NOT NULL DEFAULT '' COMMENT 'house number',
  KontoPDOF   varchar(100) NOT NULL DEFAULT '' COMMENT 'account for personal income tax',
  Bank        char(38) NOT NULL DEFAULT '' COMMENT 'bank of the office',
  kod_urzedu  varchar(16) NOT NULL DEFAULT '' COMMENT 'official office code',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY symbol (symbol),
  KEY alocaltime (alocaltime)
);

CREATE TABLE geo_int_adr_link (
  GUID               char(38) NOT NULL DEFAULT '' COMMENT 'address key',
  geo_int_miejsca_ID char(38) NOT NULL DEFAULT '' COMMENT 'place in the register',
  geo_int_adresy_ID  char(38) NOT NULL DEFAULT '' COMMENT 'street or address in the register',
  objGUID            char(38) NOT NULL DEFAULT '' COMMENT 'key of the object the address belongs to',
  objTable           varchar(64) NOT NULL DEFAULT '' COMMENT 'owner''s table: kontrah, osoby, erp_area_nodes',
  longitude          decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'east-west coordinate in degrees',
  latitude           decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'north-south coordinate in degrees',
  NrPos              varchar(64) NOT NULL DEFAULT '' COMMENT 'building number and staircase',
  NrLoc              varchar(64) NOT NULL DEFAULT '' COMMENT 'flat number',
  AdrTyp             varchar(100) NOT NULL DEFAULT '' COMMENT 'kinds as ;F;K;, values of ADR_TYPE',
  AdrDescr           varchar(100) NOT NULL DEFAULT '' COMMENT 'additional description',
  ZipCode            varchar(16) NOT NULL DEFAULT '' COMMENT 'postal code',
  Post_ID            char(38) NOT NULL DEFAULT '' COMMENT 'post office place',
  IDCountry          varchar(8) NOT NULL DEFAULT 'PL' COMMENT 'country code, empty or PL = domestic',
  ulica_not_GUS      varchar(255) NOT NULL DEFAULT '' COMMENT 'free-text street of an address missing from the register',
  geo_accuracy       decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'coordinate accuracy, 0 when typed by the user',
  Adres              varchar(500) NOT NULL DEFAULT '' COMMENT 'whole address as one text, kept by the server',
  provisional        tinyint NOT NULL DEFAULT 0 COMMENT '1 until the editor of a new address was closed with OK',
  alocaltime         timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY objGUID (objGUID, objTable),
  KEY geo_int_miejsca_ID (geo_int_miejsca_ID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE geo_int_adresy (
  ID           char(38) NOT NULL DEFAULT '' COMMENT 'street or address id',
  DisplayValue varchar(255) NOT NULL DEFAULT '' COMMENT 'street text shown in the street box',
  Info         varchar(255) NOT NULL DEFAULT '' COMMENT 'explanation shown beside it',
  ID_Miejsca   char(38) NOT NULL DEFAULT '' COMMENT 'place of the street',
  Cecha        varchar(16) NOT NULL DEFAULT '' COMMENT 'kind of street: ul., al., pl.',
  Nazwa        varchar(255) NOT NULL DEFAULT '' COMMENT 'street name by which it is searched',
  alocaltime   timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (ID),
  KEY ID_Miejsca (ID_Miejsca),
  KEY Nazwa (Nazwa),
  KEY alocaltime (alocaltime)
);

CREATE TABLE geo_int_miejsca (
  ID             char(38) NOT NULL DEFAULT '' COMMENT 'place id; GUID text for foreign towns',
  ParentID       char(38) NOT NULL DEFAULT '' COMMENT 'parent place, own ID for foreign towns',
  ParentIDMiasto char(38) NOT NULL DEFAULT '' COMMENT 'town a place belongs to; own ID for foreign towns',
  IDCountry      varchar(8) NOT NULL DEFAULT '' COMMENT 'country code',
  Nazwa          varchar(255) NOT NULL DEFAULT '' COMMENT 'place name',
  ID_GMI         char(38) NOT NULL DEFAULT '' COMMENT 'commune, empty for foreign towns',
  gus_rm         varchar(8) NOT NULL DEFAULT '' COMMENT 'official kind of place; 95 town district, 96 town',
  GUS_SYM        varchar(8) NOT NULL DEFAULT '' COMMENT 'official place number',
  alocaltime     timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (ID),
  KEY Nazwa (Nazwa, IDCountry),
  KEY ParentID (ParentID),
  KEY ID_GMI (ID_GMI),
  KEY GUS_SYM (GUS_SYM),
  KEY alocaltime (alocaltime)
);

CREATE TABLE geo_zipcode (
  ID              int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  ZipCode         varchar(16) NOT NULL DEFAULT '' COMMENT 'postal code, indexed',
  GUS_wojewodztwo varchar(64) NOT NULL DEFAULT '' COMMENT 'province name, joins wojewodztwa.nazwa',
  ID_Miejsca      char(38) NOT NULL DEFAULT '' COMMENT 'place',
  ID_Adr          char(38) NOT NULL DEFAULT '' COMMENT 'street, empty for the whole place',
  AddrText        varchar(255) NOT NULL DEFAULT '' COMMENT 'place and street as text',
  SearchText      varchar(255) NOT NULL DEFAULT '' COMMENT 'code and address, matched by typed text',
  Info            varchar(255) NOT NULL DEFAULT '' COMMENT 'explanation shown beside it',
  alocaltime      timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (ID),
  KEY ZipCode (ZipCode),
  KEY ID_Miejsca (ID_Miejsca),
  KEY ID_Adr (ID_Adr),
  KEY SearchText (SearchText),
  KEY alocaltime (alocaltime)
);

CREATE TABLE urzedy_skarbowe (
  Kod_urzedu   varchar(16) NOT NULL DEFAULT '' COMMENT 'official tax office code, copied into US.kod_urzedu',
  Akronim      varchar(150) NOT NULL DEFAULT '' COMMENT 'office name shown',
  Kod_pocztowy varchar(16) NOT NULL DEFAULT '' COMMENT 'postcode',
  alocaltime   timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (Kod_urzedu),
  KEY alocaltime (alocaltime)
);

CREATE TABLE wojewodztwa (
  idn        int NOT NULL DEFAULT 0 COMMENT 'province',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'province name',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE geo_int_adm_woj (
  ID         char(38) NOT NULL DEFAULT '' COMMENT 'province of the official register',
  Nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  GUS_WOJ    varchar(8) NOT NULL DEFAULT '' COMMENT 'official province code',
  Stan_Na    date COMMENT 'day of the register',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (ID),
  UNIQUE KEY GUS_WOJ (GUS_WOJ),
  KEY alocaltime (alocaltime)
);

CREATE TABLE geo_int_adm_pow (
  ID         char(38) NOT NULL DEFAULT '' COMMENT 'district of the official register',
  ID_WOJ     char(38) NOT NULL DEFAULT '' COMMENT 'province',
  Nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  Nazwa_Dod  varchar(100) NOT NULL DEFAULT '' COMMENT 'kind in words',
  Typ_Pow    int NOT NULL DEFAULT 0 COMMENT '1 district, 2 town with district rights',
  GUS_POW    varchar(8) NOT NULL DEFAULT '' COMMENT 'province and district code',
  Stan_Na    date COMMENT 'day of the register',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (ID),
  UNIQUE KEY GUS_POW (GUS_POW),
  KEY ID_WOJ (ID_WOJ),
  KEY Nazwa (Nazwa),
  KEY alocaltime (alocaltime)
);

CREATE TABLE geo_int_adm_gmi (
  ID           char(38) NOT NULL DEFAULT '' COMMENT 'commune of the official register',
  ID_Pow       char(38) NOT NULL DEFAULT '' COMMENT 'district',
  Nazwa        varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  Nazwa_Dod    varchar(100) NOT NULL DEFAULT '' COMMENT 'kind in words',
  Typ_GMI      int NOT NULL DEFAULT 0 COMMENT '1 town, 2 rural, 3 mixed; 4, 5, 8, 9 parts of communes',
  GUS_KodTeryt varchar(8) NOT NULL DEFAULT '' COMMENT 'official territory code',
  Stan_Na      date COMMENT 'day of the register',
  alocaltime   timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (ID),
  UNIQUE KEY GUS_KodTeryt (GUS_KodTeryt),
  KEY ID_Pow (ID_Pow),
  KEY Nazwa (Nazwa),
  KEY alocaltime (alocaltime)
);
