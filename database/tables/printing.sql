-- What a printout consists of and where it is offered.

CREATE TABLE ips_ng (
  guid       char(38) NOT NULL DEFAULT '' COMMENT 'key of the statements of a report section or statutory form',
  wazne_od   date COMMENT 'valid from',
  nazwa      text COMMENT 'name',
  no_ips     tinyint NOT NULL DEFAULT 0 COMMENT '1 statements of a report, 0 statutory form',
  init_sql   longtext COMMENT 'first SQL of the section',
  data_sql   longtext COMMENT 'data SQL of the section',
  final_sql  longtext COMMENT 'last SQL of the section',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (guid),
  KEY alocaltime (alocaltime)
);

CREATE TABLE rep_scenariusze (
  GUID        varchar(64) NOT NULL DEFAULT '' COMMENT 'readable scenario key, such as PR_KP_W1',
  Not_Used    tinyint NOT NULL DEFAULT 0 COMMENT '0 active, 1 switched off',
  CheckRodzaj int NOT NULL DEFAULT 0 COMMENT '0 no check; 2 none and silent when empty; else only for linked document kinds',
  nazwa       varchar(255) NOT NULL DEFAULT '' COMMENT 'title; replaces the menu caption',
  Prezenter   varchar(20) NOT NULL DEFAULT '' COMMENT 'kind of object printed: CRM, TOWR, CALL, else documents',
  MailSubject varchar(255) NOT NULL DEFAULT '' COMMENT 'replaces "[Nazwa_wydruku]" in mail subject',
  MacAddress  varchar(64) NOT NULL DEFAULT '' COMMENT 'only workstation allowed; empty = all',
  ugrpGUID    char(38) NOT NULL DEFAULT 'ALL' COMMENT 'user group allowed; without a matching group nothing opens',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE rep_sekcje (
  idn           int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  scenario      varchar(64) NOT NULL DEFAULT '' COMMENT 'owning scenario',
  lp            int NOT NULL DEFAULT 0 COMMENT 'position',
  file          varchar(255) NOT NULL DEFAULT '' COMMENT 'template',
  ips_guid      char(38) NOT NULL DEFAULT '' COMMENT 'SQL steps and parameters',
  Printer_Alias char(38) NOT NULL DEFAULT '' COMMENT 'logical printer',
  Params        text COMMENT 'name=value lines of the section',
  Copies        int NOT NULL DEFAULT 1 COMMENT 'copies; 0 = not printed',
  PrintWithPrev tinyint NOT NULL DEFAULT 0 COMMENT '1 = one job with the previous section',
  Podajnik      int NOT NULL DEFAULT 0 COMMENT 'paper bin, above 0 applied',
  Orientation   int NOT NULL DEFAULT 0 COMMENT '1 landscape, else portrait',
  Sekcja        varchar(20) NOT NULL DEFAULT '' COMMENT 'section code: ORG original, COPY copies, MAG warehouse part, KP cash voucher',
  RodzajObj     int NOT NULL DEFAULT 0 COMMENT 'object kind',
  Opis          varchar(255) NOT NULL DEFAULT '' COMMENT 'description, shown in progress and as document text',
  LocalPageEnum tinyint NOT NULL DEFAULT 0 COMMENT '1 = page numbers per document',
  ShowDialog    tinyint NOT NULL DEFAULT 0 COMMENT '1 = print dialog may be shown',
  Not_Used      tinyint NOT NULL DEFAULT 0 COMMENT '1 = skipped',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY scenario_lp (scenario, lp),
  KEY alocaltime (alocaltime)
);

CREATE TABLE rep_obj_links (
  idn          int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  typ          varchar(20) NOT NULL DEFAULT '' COMMENT 'family; STZTMGZM documents',
  rodzaj       int NOT NULL DEFAULT 0 COMMENT 'document kind (operdoc.rodzaj)',
  podrodzaj    int NOT NULL DEFAULT 0 COMMENT 'sub-kind, 0 every',
  priorytet    int NOT NULL DEFAULT 0 COMMENT 'order; the first link of a kind is its default scenario',
  scenarioGUID varchar(64) NOT NULL DEFAULT '' COMMENT 'scenario that prints this kind',
  Not_used     tinyint NOT NULL DEFAULT 0 COMMENT '1 = not offered',
  PresentGroup varchar(64) NOT NULL DEFAULT '' COMMENT 'scenario that heads the group',
  ugrpGUID     char(38) NOT NULL DEFAULT 'ALL' COMMENT 'user group of the link',
  alocaltime   timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY uq_typ (typ, rodzaj, podrodzaj, scenarioGUID),
  KEY scenarioGUID (scenarioGUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE station_printers (
  MacAddress    varchar(64) NOT NULL DEFAULT '' COMMENT 'workstation''s network address',
  Printer_Name  varchar(255) NOT NULL DEFAULT '' COMMENT 'printer name on that workstation',
  Printer_Alias char(38) NOT NULL DEFAULT '' COMMENT 'logical printer',
  PRIMARY KEY (MacAddress, Printer_Name),
  KEY Printer_Alias (Printer_Alias)
);

CREATE TABLE sys_menu (
  idn         int NOT NULL AUTO_INCREMENT COMMENT 'entry number',
  GUID        char(38) NOT NULL DEFAULT '' COMMENT 'entry key',
  parentGUID  char(38) NOT NULL DEFAULT '' COMMENT 'entry above it',
  miejsceguid char(38) NOT NULL DEFAULT '' COMMENT 'place that offers the entry',
  scenario    varchar(64) NOT NULL DEFAULT '' COMMENT 'report scenario run by the entry',
  caption     varchar(255) NOT NULL DEFAULT '' COMMENT 'caption when the scenario has no name',
  Visible     tinyint NOT NULL DEFAULT 1 COMMENT '1 shown, 0 hidden',
  NoPresent   tinyint NOT NULL DEFAULT 0 COMMENT '1 not offered in the reports of the list',
  lp          int NOT NULL DEFAULT 0 COMMENT 'order within the parent',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY parentGUID (parentGUID),
  KEY miejsceguid (miejsceguid),
  KEY alocaltime (alocaltime)
);

CREATE TABLE printer_alias (
  GUID       char(38) NOT NULL DEFAULT '' COMMENT 'logical printer',
  NetAddress varchar(64) NOT NULL DEFAULT '' COMMENT 'IP address of a network printer',
  Nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name of the logical printer',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE ips_params (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  guid_ng    char(38) NOT NULL DEFAULT '' COMMENT 'form definition',
  lp         int NOT NULL DEFAULT 0 COMMENT 'order of asking',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'text of the question',
  parametr   varchar(64) NOT NULL DEFAULT '' COMMENT 'name; stands as #name# in the statements',
  rodzaj     int NOT NULL DEFAULT 0 COMMENT 'value from: 1 statement, 5 column of the list, else the user',
  ftyp       int NOT NULL DEFAULT 0 COMMENT 'type asked: 0 text, 1 integer, 2 number, 3 and 9 date',
  get_sql    text COMMENT 'SQL, field name or default value by rodzaj',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY guid_ng (guid_ng, lp),
  KEY alocaltime (alocaltime)
);

CREATE TABLE olap_funkcje (
  ID         varchar(64) NOT NULL DEFAULT '' COMMENT 'analysis function shown beside a contractor or goods card',
  Nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'caption of its table',
  Grupa      varchar(64) NOT NULL DEFAULT '' COMMENT 'place that offers it',
  lp         int NOT NULL DEFAULT 0 COMMENT 'order',
  sql_text   text COMMENT 'routine or statement that fills it',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (ID),
  KEY Grupa (Grupa),
  KEY alocaltime (alocaltime)
);

CREATE TABLE olap_definicje (
  GUID       char(38) NOT NULL DEFAULT '' COMMENT 'definition of a pivot statement',
  Nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name of the set',
  Opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'description in the list',
  Rok        int NOT NULL DEFAULT 0 COMMENT 'year the set is for',
  layout     longtext COMMENT 'stored dimensions and measures',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY alocaltime (alocaltime)
);
