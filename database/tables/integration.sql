-- Rows exchanged with other systems.

CREATE TABLE pr_aster_nesting (
  GUID               char(38) NOT NULL DEFAULT '' COMMENT 'nesting key, made by the client',
  Case_GUID          char(38) NOT NULL DEFAULT '' COMMENT 'sub-order',
  NestingIdx         int NOT NULL DEFAULT 0 COMMENT 'index in the nesting system',
  NestingArticleIdx  int NOT NULL DEFAULT 0 COMMENT 'article index there',
  NestingName        varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  NestingAsrtMatIdx  int NOT NULL DEFAULT 0 COMMENT 'material index there',
  Length             double NOT NULL DEFAULT 0 COMMENT 'plate length',
  Width              double NOT NULL DEFAULT 0 COMMENT 'plate width',
  RestPlate          tinyint NOT NULL DEFAULT 0 COMMENT 'rest plate flag',
  AnalogPlatesNo     int NOT NULL DEFAULT 0 COMMENT 'number of plates',
  MirrorPlatesNo     int NOT NULL DEFAULT 0 COMMENT 'mirrored plates',
  PartsNo            int NOT NULL DEFAULT 0 COMMENT 'parts',
  DefRestPlateNo     int NOT NULL DEFAULT 0 COMMENT 'defined rest plates',
  PlatesPreservation varchar(255) NOT NULL DEFAULT '' COMMENT 'plate preservation',
  PartsArea          double NOT NULL DEFAULT 0 COMMENT 'area of parts',
  DefRestPlateArea   double NOT NULL DEFAULT 0 COMMENT 'rest plate area',
  CuttingLength      double NOT NULL DEFAULT 0 COMMENT 'cutting length',
  BevelCuttingLength double NOT NULL DEFAULT 0 COMMENT 'bevel cutting length',
  LineMarkingLength  double NOT NULL DEFAULT 0 COMMENT 'marking length',
  MatFactor          double NOT NULL DEFAULT 0 COMMENT 'material factor',
  UpdateDate         datetime COMMENT 'time of the nesting',
  NestDescription    text COMMENT 'description',
  PRIMARY KEY (GUID),
  KEY Case_GUID (Case_GUID),
  KEY NestingIdx (NestingIdx)
);

CREATE TABLE pr_aster_nestpart (
  idn                int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  NestpartNestingIdx int NOT NULL DEFAULT 0 COMMENT 'nesting (NestingIdx)',
  NestpartPartIdx    int NOT NULL DEFAULT 0 COMMENT 'part index in the nesting system',
  NestNoPart         int NOT NULL DEFAULT 0 COMMENT 'number of the part',
  AnalogPartsCounter int NOT NULL DEFAULT 0 COMMENT 'pieces',
  MirrorPartsCounter int NOT NULL DEFAULT 0 COMMENT 'mirrored pieces',
  DetGUID            char(38) NOT NULL DEFAULT '' COMMENT 'detail, key in pr_tob',
  PRIMARY KEY (idn),
  KEY NestpartNestingIdx (NestpartNestingIdx)
);

CREATE TABLE t_aster_geodet (
  IdxGeoDet int NOT NULL DEFAULT 0 COMMENT 'geometry index in the nesting system; the table is emptied before each import',
  detGUID   char(38) NOT NULL DEFAULT '' COMMENT 'detail, key in pr_tob',
  MinRectX  double NOT NULL DEFAULT 0 COMMENT 'outline width',
  MinRectY  double NOT NULL DEFAULT 0 COMMENT 'outline height',
  AreaNet   double NOT NULL DEFAULT 0 COMMENT 'net area',
  AreaBrt   double NOT NULL DEFAULT 0 COMMENT 'gross area',
  Density   double NOT NULL DEFAULT 0 COMMENT 'density',
  thickness double NOT NULL DEFAULT 0 COMMENT 'thickness',
  Weight    double NOT NULL DEFAULT 0 COMMENT 'weight',
  deleted   tinyint NOT NULL DEFAULT 0 COMMENT '0 live',
  PRIMARY KEY (IdxGeoDet),
  KEY detGUID (detGUID)
);

CREATE TABLE aster_astmatbl (
  UID           varchar(255) NOT NULL DEFAULT '' COMMENT 'material/thickness*1000/norm',
  IdxAsrtBl     int NOT NULL DEFAULT 0 COMMENT 'index of the material in the nesting system, written back',
  Thickness     double NOT NULL DEFAULT 0 COMMENT 'thickness in metres',
  Material      varchar(255) NOT NULL DEFAULT '' COMMENT 'material',
  Norm          varchar(255) NOT NULL DEFAULT '' COMMENT 'norm',
  SpecWeightIdx int NOT NULL DEFAULT 0 COMMENT 'specific weight index',
  MatWeight     double NOT NULL DEFAULT 0 COMMENT 'weight',
  PRIMARY KEY (UID)
);

-- Registers of the outside ERP as they were last read. The import takes exactly these columns, and wants all of them.

CREATE TABLE QREJH (
  REFERENCE varchar(64) NOT NULL DEFAULT '' COMMENT 'outside key',
  DATA      date COMMENT 'registration date',
  QWYDZIAL  varchar(64) NOT NULL DEFAULT '' COMMENT 'department reference (UD_SKL)',
  ZL        varchar(64) NOT NULL DEFAULT '' COMMENT 'order reference',
  KIOSK     varchar(64) NOT NULL DEFAULT '' COMMENT 'kiosk user reference',
  P         varchar(64) NOT NULL DEFAULT '' COMMENT 'person reference',
  KARTA     varchar(64) NOT NULL DEFAULT '' COMMENT 'barcode of the work-execution card or of its position',
  CZAS_OD   datetime COMMENT 'worked from',
  CZAS_DO   datetime COMMENT 'worked to; none while the work goes on',
  RODZAJ    varchar(16) NOT NULL DEFAULT '' COMMENT 'kind of time: CP, N50, N100, NOC, WOL',
  ZAPISANO  datetime COMMENT 'when it was registered',
  AUTOMAT   tinyint NOT NULL DEFAULT 0 COMMENT '1 made by the time clock itself',
  PRIMARY KEY (REFERENCE)
);

CREATE TABLE QWYDZ (
  REFERENCE varchar(64) NOT NULL DEFAULT '' COMMENT 'outside key; departments of the outside system',
  PRIMARY KEY (REFERENCE)
);

CREATE TABLE QUD_SKL (
  REFERENCE varchar(64) NOT NULL DEFAULT '' COMMENT 'outside key; components of departments',
  SYMBOL    varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol of the department',
  PRIMARY KEY (REFERENCE)
);

CREATE TABLE QP (
  REFERENCE varchar(64) NOT NULL DEFAULT '' COMMENT 'outside key; employees',
  NR_EWID   varchar(64) NOT NULL DEFAULT '' COMMENT 'personnel number',
  PRIMARY KEY (REFERENCE)
);

CREATE TABLE QOSOBA (
  REFERENCE varchar(64) NOT NULL DEFAULT '' COMMENT 'outside key; persons',
  PRIMARY KEY (REFERENCE)
);

CREATE TABLE QZL (
  REFERENCE varchar(64) NOT NULL DEFAULT '' COMMENT 'outside key; orders',
  NUMER     varchar(64) NOT NULL DEFAULT '' COMMENT 'number of the sub-order',
  PRIMARY KEY (REFERENCE)
);

CREATE TABLE QUSERS (
  REFERENCE varchar(64) NOT NULL DEFAULT '' COMMENT 'outside key; terminals',
  NAZWA     varchar(64) NOT NULL DEFAULT '' COMMENT 'name of the terminal',
  PRIMARY KEY (REFERENCE)
);

CREATE TABLE QH (
  REFERENCE varchar(64) NOT NULL DEFAULT '' COMMENT 'outside key; employment history',
  P         varchar(64) NOT NULL DEFAULT '' COMMENT 'employee reference',
  PRIMARY KEY (REFERENCE)
);

CREATE TABLE QRCP (
  REFERENCE varchar(64) NOT NULL DEFAULT '' COMMENT 'outside key; clock registrations',
  DT        date COMMENT 'date',
  PRIMARY KEY (REFERENCE)
);

CREATE TABLE out_krz_wyst (
  ID                  int NOT NULL AUTO_INCREMENT COMMENT 'row number, order of sending',
  krpo_rIDN           int NOT NULL DEFAULT 0 COMMENT 'settlement entry the row comes from',
  podzlecGUID         char(38) NOT NULL DEFAULT '' COMMENT 'sub-order',
  Nr_Zlec             varchar(64) NOT NULL DEFAULT '' COMMENT 'order number',
  Symbol_Karty        varchar(64) NOT NULL DEFAULT '' COMMENT 'card number',
  Pozycja_oper        varchar(64) NOT NULL DEFAULT '' COMMENT 'position of the operation',
  Stanowisko_Pracy    varchar(64) NOT NULL DEFAULT '' COMMENT 'work centre',
  Liczba_Godzin       decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'planned hours of the position that are new to the outside system',
  stan_planu          int NOT NULL DEFAULT 0 COMMENT 'how far these are, as stan; 2 when there are none',
  Liczba_Godzin_zreal decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'realised hours',
  Data                date COMMENT 'day of the work',
  stan                int NOT NULL DEFAULT 0 COMMENT '0 prepared, 1 sent, its answer not known, 2 confirmed, 9 refused',
  sent_at             datetime COMMENT 'time of sending',
  PRIMARY KEY (ID),
  UNIQUE KEY krpo_rIDN (krpo_rIDN),
  KEY podzlecGUID (podzlecGUID),
  KEY stan (stan)
);

CREATE TABLE out_materialy (
  ID          int NOT NULL AUTO_INCREMENT COMMENT 'row number, order of sending',
  podzlecGUID char(38) NOT NULL DEFAULT '' COMMENT 'sub-order',
  Nr_Zlec     varchar(64) NOT NULL DEFAULT '' COMMENT 'order number',
  Asortyment  varchar(150) NOT NULL DEFAULT '' COMMENT 'assortment',
  gatunek     varchar(150) NOT NULL DEFAULT '' COMMENT 'grade',
  Indeks      varchar(100) NOT NULL DEFAULT '' COMMENT 'goods symbol',
  Nazwa       varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  Jednostka   varchar(64) NOT NULL DEFAULT '' COMMENT 'unit',
  Ilosc       decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'quantity, difference to what was sent before',
  Uwagi       text COMMENT 'remarks',
  stan        int NOT NULL DEFAULT 0 COMMENT '0 prepared, 1 sent, its answer not known, 2 confirmed, 9 refused',
  sent_at     datetime COMMENT 'time of sending',
  PRIMARY KEY (ID),
  KEY podzlecGUID (podzlecGUID),
  KEY stan (stan)
);

CREATE TABLE in_rejestracje (
  REFERENCE    varchar(64) NOT NULL DEFAULT '' COMMENT 'key in the outside time-recording system',
  DATA         date COMMENT 'day',
  dt1          datetime COMMENT 'from',
  dt2          datetime COMMENT 'to',
  PracGUID     char(38) NOT NULL DEFAULT '' COMMENT 'worker found by personnel number',
  NrEwid       varchar(64) NOT NULL DEFAULT '' COMMENT 'that number',
  podzlecGUID  char(38) NOT NULL DEFAULT '' COMMENT 'sub-order found by number',
  divGUID      char(38) NOT NULL DEFAULT '' COMMENT 'department',
  kiosk        varchar(64) NOT NULL DEFAULT '' COMMENT 'terminal that registered',
  KRZ          varchar(64) NOT NULL DEFAULT '' COMMENT 'barcode of the card or position that was worked on',
  rodzaj       varchar(16) NOT NULL DEFAULT '' COMMENT 'kind of time: CP, N50, N100, NOC, WOL',
  RCPAt        datetime COMMENT 'when it was registered',
  AUTO         tinyint NOT NULL DEFAULT 0 COMMENT '1 made by the time clock itself',
  wSec         int NOT NULL DEFAULT 0 COMMENT 'seconds worked',
  przeniesiony tinyint NOT NULL DEFAULT 0 COMMENT '1 already turned into pr_krwork',
  PRIMARY KEY (REFERENCE),
  KEY DATA (DATA),
  KEY PracGUID (PracGUID),
  KEY podzlecGUID (podzlecGUID),
  KEY przeniesiony (przeniesiony)
);
