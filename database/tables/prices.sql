-- Price lists, price classes, discounts and offers.

CREATE TABLE klasycen (
  idn          int NOT NULL AUTO_INCREMENT COMMENT 'price class, 0 default',
  nazwa        varchar(255) NOT NULL DEFAULT '' COMMENT 'price class name',
  czy_ceny_brt tinyint NOT NULL DEFAULT 0 COMMENT '1 class holds gross prices',
  param1       varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param2       varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param3       varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param4       varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  param5       varchar(255) NOT NULL DEFAULT '' COMMENT 'free parameter',
  ugrpGUID     char(38) NOT NULL DEFAULT 'ALL' COMMENT 'group whose members see the class',
  alocaltime   timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE klasyrabatowe (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'discount class number',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  typ        varchar(8) NOT NULL DEFAULT '' COMMENT 'T goods class, K contractor class',
  SortOrder  int NOT NULL DEFAULT 0 COMMENT 'sort order',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE matrab (
  idn                 int NOT NULL AUTO_INCREMENT COMMENT 'row number, 0 on insert gets the next number',
  towar               varchar(255) NOT NULL DEFAULT '' COMMENT 'classification path of the goods covered, empty with GuidT or a class',
  kontrahent          varchar(255) NOT NULL DEFAULT '' COMMENT 'classification path of the contractors covered, empty with GuidK or a class',
  GuidT               char(38) NOT NULL DEFAULT '' COMMENT 'goods covered, empty when by classification or class',
  GuidK               char(38) NOT NULL DEFAULT '' COMMENT 'contractor covered, empty when by classification or class',
  GUID                char(38) NOT NULL DEFAULT '' COMMENT 'row key',
  cennik              int NOT NULL DEFAULT 0 COMMENT 'price class whose price applies',
  procent             decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'discount percentage',
  rabat_kwotowy       decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'discount amount, used when czy_rabat_kwotowy = 1',
  czy_rabat_kwotowy   tinyint NOT NULL DEFAULT 0 COMMENT '0 percentage, 1 amount',
  priorytet           int NOT NULL DEFAULT 0 COMMENT 'priority 0 to 9, 0 default',
  waznosc             date COMMENT 'valid until',
  grupaGUID           char(38) NOT NULL DEFAULT '' COMMENT 'key of the goods classification node',
  klasarabattowar     int NOT NULL DEFAULT 0 COMMENT 'goods discount class covered',
  klasarabatkontrah   int NOT NULL DEFAULT 0 COMMENT 'contractor discount class',
  rodzaj_rabatu_dla_k int NOT NULL DEFAULT 0 COMMENT '0 one contractor, 1 classification, 2 discount class',
  rodzaj_rabatu_dla_t int NOT NULL DEFAULT 0 COMMENT '0 one goods card, 1 classification, 2 discount class',
  warunek             varchar(255) NOT NULL DEFAULT '' COMMENT 'condition asked of the user before the discount applies',
  alocaltime          timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY GuidT (GuidT),
  KEY GuidK (GuidK),
  KEY klasarabattowar (klasarabattowar),
  KEY cennik (cennik),
  KEY alocaltime (alocaltime)
);

CREATE TABLE oferty (
  idn                  int NOT NULL AUTO_INCREMENT COMMENT 'integer key',
  idntowr              char(38) NOT NULL DEFAULT '' COMMENT 'goods',
  kontrGUID            char(38) NOT NULL DEFAULT '' COMMENT 'contractor the offer is for',
  cena                 decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'price for cenazaile units',
  waluta               int NOT NULL DEFAULT 0 COMMENT 'currency idn',
  warunek              varchar(255) NOT NULL DEFAULT '' COMMENT 'condition text',
  cenazaile            decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'quantity the price is for, 0 = per unit',
  rabat                decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'discount percent',
  dataoferty           date COMMENT 'offer date, used from that day',
  `status`             int NOT NULL DEFAULT 0 COMMENT '0 active',
  GUID                 char(38) NOT NULL DEFAULT '' COMMENT 'offer key',
  symbol               varchar(100) NOT NULL DEFAULT '?' COMMENT 'contractor''s own symbol of the goods',
  nazwa                varchar(255) NOT NULL DEFAULT '?' COMMENT 'contractor''s name of the goods',
  DataDo               date COMMENT 'valid to',
  czy_ceny_brt         tinyint NOT NULL DEFAULT 0 COMMENT '1 gross price',
  symbol_edi           varchar(100) NOT NULL DEFAULT '' COMMENT 'buyer''s item code in electronic invoices',
  info                 varchar(255) NOT NULL DEFAULT '' COMMENT 'info',
  info2                varchar(255) NOT NULL DEFAULT '' COMMENT 'info 2',
  limit_zwrotu         decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'return limit percent',
  symbole_alternatywne text COMMENT 'alternative symbols, one a line',
  jezyk                int NOT NULL DEFAULT 0 COMMENT '0 pl,1 en,2 de,3 fr,4 ru,5 es,6 pt',
  uwagi                text COMMENT 'remarks of an imported offer',
  alocaltime           timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY idntowr (idntowr, kontrGUID),
  KEY kontrGUID (kontrGUID, symbol),
  KEY alocaltime (alocaltime)
);

CREATE TABLE tabrabat (
  klasarabattowar   int NOT NULL DEFAULT 0 COMMENT 'goods discount class',
  klasarabatkontrah int NOT NULL DEFAULT 0 COMMENT 'contractor discount class',
  procent           decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'discount percentage',
  cennik            int NOT NULL DEFAULT 0 COMMENT 'price class',
  waznosc           date COMMENT 'valid until',
  alocaltime        timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (klasarabattowar, klasarabatkontrah),
  KEY klasarabatkontrah (klasarabatkontrah),
  KEY alocaltime (alocaltime)
);

CREATE TABLE cennik (
  idn                 int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  idntowr             char(38) NOT NULL DEFAULT '' COMMENT 'goods',
  klasa               int NOT NULL DEFAULT 0 COMMENT 'price class; 0 for purchase prices',
  waluta              int NOT NULL DEFAULT 0 COMMENT 'currency',
  czyzakup            tinyint NOT NULL DEFAULT 0 COMMENT '1 purchase price, 0 sale price',
  cena                decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'net price',
  Cena_promocyjna     decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'promotional price, valid from waznoscod to waznoscdo',
  waznoscod           date COMMENT 'promotion valid from',
  waznoscdo           date COMMENT 'promotion valid to',
  rabat               decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'discount of purchase rows',
  guid                char(38) NOT NULL DEFAULT '' COMMENT 'price row key, braced GUID',
  wsp                 decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'coefficient price / price it was computed from (3 decimals)',
  rodzaj_przeliczenia int NOT NULL DEFAULT 0 COMMENT 'recalculation mode',
  transport           decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'transport surcharge percent',
  vat                 int NOT NULL DEFAULT 0 COMMENT 'VAT rate id',
  marza               decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'margin percent',
  narzut              decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'markup percent',
  Brutto              decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'gross price',
  `localtime`         timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6) COMMENT 'change time, kept by the server',
  goods_bytes         varbinary(38) AS (RTRIM(idntowr)) PERSISTENT INVISIBLE COMMENT 'idntowr as bytes, which compare faster than Polish text: for lists of all goods',
  PRIMARY KEY (idn),
  KEY price_of_goods (czyzakup, klasa, goods_bytes, waluta, cena),
  UNIQUE KEY GUID (guid),
  UNIQUE KEY uq_idntowr (idntowr, czyzakup, klasa, waluta),
  KEY klasa (klasa),
  KEY `localtime` (`localtime`)
);

CREATE TABLE skladniki_cen (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  lp         int NOT NULL DEFAULT 1 COMMENT 'ordinal',
  skladnik   int NOT NULL DEFAULT 0 COMMENT 'component',
  wartosc    decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'percent or amount by component type',
  treenode   varchar(255) NOT NULL DEFAULT '' COMMENT 'classification path prefix the row applies to',
  guid       char(38) NOT NULL DEFAULT '' COMMENT 'goods GUID; empty for a branch row',
  waluta     int NOT NULL DEFAULT 0 COMMENT 'currency idn',
  klasa      int NOT NULL DEFAULT 0 COMMENT 'price class',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY guid (guid, klasa),
  KEY treenode (treenode),
  KEY alocaltime (alocaltime)
);

CREATE TABLE skladniki_dict (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'component',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  typ        int NOT NULL DEFAULT 0 COMMENT '0 percent of base, 1 percent of sum, 2 added amount',
  ref        int NOT NULL DEFAULT 0 COMMENT 'reference number carried along',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);
