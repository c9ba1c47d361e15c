-- Activity, changed fields and failed statements.

CREATE TABLE log (
  idn        bigint NOT NULL AUTO_INCREMENT COMMENT 'row id (last_insert_id goes to log_XML_convert)',
  useridn    varchar(64) NOT NULL DEFAULT '' COMMENT 'login of the user',
  osobaguid  char(38) NOT NULL DEFAULT '' COMMENT 'person',
  miejsce    int NOT NULL DEFAULT 0 COMMENT 'place where it happened',
  czynnosc   int NOT NULL DEFAULT 0 COMMENT 'what was done: 2 created, 3 edited, 4 deleted, 5 applied, 9 note, 120 export, 130 status',
  guidlink   varchar(100) NOT NULL DEFAULT '' COMMENT 'key of the record concerned',
  pozycja    varchar(255) NOT NULL DEFAULT '' COMMENT 'what that record was called then',
  ip         varchar(255) NOT NULL DEFAULT '' COMMENT 'computer name, IP and network address',
  info       longtext COMMENT 'text, or the changed fields as data',
  table_link varchar(100) NOT NULL DEFAULT '' COMMENT 'table of the record concerned',
  sessionid  varchar(64) NOT NULL DEFAULT '' COMMENT 'server connection',
  czas       datetime DEFAULT CURRENT_TIMESTAMP COMMENT 'time',
  compressed tinyint NOT NULL DEFAULT 0 COMMENT '1 info is compressed; always 0 in new rows',
  Info_View  longtext COMMENT 'readable form of info',
  PRIMARY KEY (idn),
  KEY guidlink (guidlink),
  KEY czas (czas),
  KEY miejsce (miejsce, czynnosc, czas),
  KEY osobaguid (osobaguid, czas)
);

CREATE TABLE log_czynnosci (
  idn    int NOT NULL DEFAULT 0 COMMENT 'action code',
  nazwa  varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  symbol varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol',
  PRIMARY KEY (idn)
);

CREATE TABLE log_miejsca (
  idn    int NOT NULL DEFAULT 0 COMMENT 'place',
  nazwa  varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  symbol varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol',
  tabela varchar(64) NOT NULL DEFAULT '' COMMENT 'table of the place',
  PRIMARY KEY (idn)
);

CREATE TABLE logpo (
  idn              bigint NOT NULL AUTO_INCREMENT COMMENT 'changed field of a log row',
  idnng            bigint NOT NULL DEFAULT 0 COMMENT 'log row',
  fld_name         varchar(100) NOT NULL DEFAULT '' COMMENT 'field name in the database',
  fld_DisplayLabel varchar(100) NOT NULL DEFAULT '' COMMENT 'field label',
  old              text COMMENT 'value before',
  new              text COMMENT 'value after',
  prawa            varchar(255) NOT NULL DEFAULT '' COMMENT 'rights needed to read the values, all of them, with ; between',
  PRIMARY KEY (idn),
  KEY idnng (idnng)
);

CREATE TABLE _db_errors (
  idn       bigint NOT NULL AUTO_INCREMENT COMMENT 'report number',
  czas      datetime NOT NULL DEFAULT CURRENT_TIMESTAMP COMMENT 'time of the report',
  Con_ID    bigint NOT NULL DEFAULT 0 COMMENT 'connection that failed',
  osobaGUID char(38) NOT NULL DEFAULT '' COMMENT 'person logged on, empty when nobody',
  wersja    varchar(255) NOT NULL DEFAULT '' COMMENT 'program version and file date',
  zrodlo    varchar(32) NOT NULL DEFAULT '' COMMENT 'source, ''db'' for statements',
  tresc     longtext COMMENT 'failing statement or message',
  arg4      text COMMENT 'spare argument of the report',
  arg5      text COMMENT 'spare argument of the report',
  PRIMARY KEY (idn),
  KEY czas (czas)
);

-- Workstations: indirect
CREATE TABLE _db_saves (
  link       char(38) NOT NULL DEFAULT '' COMMENT 'name that a workstation has given its connection',
  last_save  bigint NOT NULL DEFAULT 0 COMMENT 'number of the last save committed on it',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (link)
);
