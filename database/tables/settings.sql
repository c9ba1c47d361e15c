-- Settings of the program by path and key, layouts of windows, translations.

CREATE TABLE IReg (
  GUID        char(38) NOT NULL DEFAULT '' COMMENT 'row key; the client updates and deletes by it alone',
  idpath      varchar(255) NOT NULL DEFAULT '' COMMENT 'path of the setting, compared without regard to case',
  idkey       varchar(255) NOT NULL DEFAULT '' COMMENT 'key within the path, compared without regard to case',
  IdVal       int NOT NULL DEFAULT 0 COMMENT 'value column: 1 ValueA, 3 ValueI, 5 ValueB, 6 ValueN, 9 ValueD, 10 ValueT, 16 ValueX, 17 ValueBlob',
  SecureLevel int NOT NULL DEFAULT 0 COMMENT 'security level given when the row was made; never consulted',
  ValueX      text COMMENT 'memo settings',
  ValueN      double NOT NULL DEFAULT 0 COMMENT 'floating-point settings',
  ValueI      int NOT NULL DEFAULT 0 COMMENT 'integer settings',
  ValueB      int NOT NULL DEFAULT 0 COMMENT 'yes-or-no settings: 0 no, any other value yes',
  ValueD      date COMMENT 'date settings',
  ValueT      time COMMENT 'time settings',
  ValueBlob   longblob COMMENT 'settings held as raw bytes (pictures)',
  ValueA      text COMMENT 'text settings',
  Rok         int NOT NULL DEFAULT 0 COMMENT 'accounting year; 0 serves every year without a row of its own',
  Opis        text COMMENT 'description of the setting',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  UNIQUE KEY idpath_idkey_Rok (idpath, idkey, Rok),
  KEY alocaltime (alocaltime)
);

CREATE TABLE profile (
  idn       char(38) NOT NULL DEFAULT '' COMMENT 'row key, a GUID text',
  id        int NOT NULL DEFAULT 0 COMMENT 'always 0',
  useridn   varchar(64) NOT NULL DEFAULT '' COMMENT 'login of the person; equals osoby.idnuser',
  OwnerGUID char(38) NOT NULL DEFAULT '' COMMENT 'person who owns the row; rows with an empty value are repaired at login',
  typ       int NOT NULL DEFAULT 0 COMMENT 'kind: 0 plain, 200 filters, 201 layouts, 1967 column definitions, 2200 grid views, 4000 window states and others',
  name      varchar(100) NOT NULL DEFAULT '' COMMENT 'profile name; "<domyślny>" is the default profile',
  valuex    longblob COMMENT 'settings text',
  uwagi     text COMMENT 'remarks; empty on new rows',
  utworzona datetime COMMENT 'creation time',
  IdStored  varchar(255) NOT NULL DEFAULT '' COMMENT 'window, list or component whose settings these are',
  lastused  int NOT NULL DEFAULT 0 COMMENT '1 in use for its (IdStored, typ)',
  wersja    varchar(16) NOT NULL DEFAULT '6.0' COMMENT 'version of the settings format, 6.0',
  PRIMARY KEY (idn),
  KEY useridn (useridn, OwnerGUID, wersja),
  KEY IdStored (IdStored, typ)
);

CREATE TABLE system_files (
  GUID        varchar(255) NOT NULL DEFAULT '' COMMENT 'same text as FileName; report sections refer to it',
  FileName    varchar(255) NOT NULL DEFAULT '' COMMENT 'bare file name of a report template, form or picture',
  `Type`      varchar(20) NOT NULL DEFAULT '' COMMENT 'kind: PRN, FRF, XML, RTF, jpg, bmp',
  Last_Use    datetime COMMENT 'time of the last use',
  updateAlert tinyint NOT NULL DEFAULT 0 COMMENT '1 = look for a newer copy in folder New',
  PresVer     int NOT NULL DEFAULT 0 COMMENT 'minimal template interface version',
  PRIMARY KEY (GUID),
  UNIQUE KEY FileName (FileName)
);

CREATE TABLE sys_fld_validator_ng (
  GUID                 char(38) NOT NULL DEFAULT '' COMMENT 'key of a validation rule set',
  coreid               varchar(100) NOT NULL DEFAULT '' COMMENT 'prefix of the editor the rule set belongs to, such as K_, O_n_, ZM_p_',
  rule_mode            int NOT NULL DEFAULT 0 COMMENT '0 constraints and field checks, 1 before post, 2 before apply',
  rule_operator        int NOT NULL DEFAULT 0 COMMENT 'joining rows of a condition rule set: 0 AND, other OR',
  message_if_not_valid varchar(255) NOT NULL DEFAULT '' COMMENT 'message of the rule set, used when the line has none',
  alocaltime           timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY coreid (coreid),
  KEY alocaltime (alocaltime)
);

CREATE TABLE sys_fld_validator_po (
  idn                    int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  GUID_NG                char(38) NOT NULL DEFAULT '' COMMENT 'rule set of this rule line',
  fieldname              varchar(100) NOT NULL DEFAULT '' COMMENT 'field that the rule line checks; sort key',
  rule_order             int NOT NULL DEFAULT 0 COMMENT 'order of the rule lines',
  message_if_not_valid   varchar(255) NOT NULL DEFAULT '' COMMENT 'message of the line; empty = the rule set''s',
  validation_rule_type   varchar(20) NOT NULL DEFAULT '' COMMENT 'NOT_NULL, EQ, NOT_EQ, LESS, LESS_EQ, GREATER, GREATER_EQ, NOT_EMPTY, LENGTH_EQ, LENGTH_MAX, LENGTH_MIN, IN; any other is inactive',
  validation_rule        varchar(255) NOT NULL DEFAULT '' COMMENT 'rule value: literal, number, or list separated by vertical bars',
  condition_expr         varchar(255) NOT NULL DEFAULT '' COMMENT 'condition in filter syntax; empty or FALSE none',
  condition_ruleset_guid char(38) NOT NULL DEFAULT '' COMMENT 'other rule set that must hold for this rule to apply, empty none',
  level                  int NOT NULL DEFAULT 0 COMMENT 'failed record check: 0 error, 1 warning, 2 question to the user',
  alocaltime             timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY GUID_NG (GUID_NG),
  KEY alocaltime (alocaltime)
);

-- Workstations: read
CREATE TABLE _db_globals (
  `Key`      varchar(100) NOT NULL DEFAULT '' COMMENT 'name of a server-wide setting: Owner, DOC_with_AdrLink and others',
  `Value`    text COMMENT 'its value',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (`Key`),
  KEY alocaltime (alocaltime)
);

-- Workstations: none
CREATE TABLE _db_loaded (
  kind varchar(8) NOT NULL DEFAULT '' COMMENT 'what database/load has brought here: row (a fixed one), key (of a table), mask (of a kind) or move (of data)',
  name varchar(255) COLLATE utf8mb4_bin NOT NULL DEFAULT '' COMMENT 'by which it knows it again',
  PRIMARY KEY (kind, name)
);

-- Workstations: read
CREATE TABLE _db_references (
  table_name    varchar(64) NOT NULL DEFAULT '' COMMENT 'table whose records use a dictionary',
  column_name   varchar(64) NOT NULL DEFAULT '' COMMENT 'its column with the key of the dictionary''s row',
  parent_table  varchar(64) NOT NULL DEFAULT '' COMMENT 'the dictionary',
  parent_column varchar(64) NOT NULL DEFAULT '' COMMENT 'column there that holds the key',
  parent_rows   varchar(250) NOT NULL DEFAULT '' COMMENT 'condition on those of its rows that are meant, none: all',
  from_zero     tinyint NOT NULL DEFAULT 0 COMMENT '1 column_name counts from 0 what parent_column counts from 1',
  caption       varchar(255) NOT NULL DEFAULT '' COMMENT 'what people call those records, none: a row may go though they use it',
  parent_caption varchar(255) NOT NULL DEFAULT '' COMMENT 'what people call the dictionary, none: no save asks whether the row is still there',
  parent_name   varchar(64) NOT NULL DEFAULT '' COMMENT 'column there by which people know a row, if deleted ones stay in the bin',
  PRIMARY KEY (table_name, column_name, parent_table),
  KEY parent_table (parent_table)
);

CREATE TABLE languages (
  lang_id       varchar(8) NOT NULL DEFAULT '' COMMENT 'language code, e.g. pl',
  name          varchar(64) NOT NULL DEFAULT '' COMMENT 'language name, list sorted by it',
  active        tinyint NOT NULL DEFAULT 1 COMMENT '1 offered',
  img_id        int NOT NULL DEFAULT 0 COMMENT 'icon',
  character_set varchar(64) NOT NULL DEFAULT '' COMMENT 'character set',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (lang_id),
  KEY alocaltime (alocaltime)
);

CREATE TABLE lang_translations (
  GUID        char(38) NOT NULL DEFAULT '' COMMENT 'row key',
  context     varchar(100) NOT NULL DEFAULT '' COMMENT 'context; 0 or empty general',
  from_lang   varchar(8) NOT NULL DEFAULT 'pl' COMMENT 'source language',
  to_lang     varchar(8) NOT NULL DEFAULT '' COMMENT 'target language; pl with pl gives key words',
  fromstr     varchar(255) NOT NULL DEFAULT '' COMMENT 'text to translate; apostrophes as backquotes',
  tostr       varchar(255) NOT NULL DEFAULT '' COMMENT 'translated text',
  object_name varchar(64) NOT NULL DEFAULT '' COMMENT 'table of the object (TowrNg); empty for program interface texts',
  object_key  char(38) NOT NULL DEFAULT '' COMMENT 'key of the object',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  UNIQUE KEY uq_context (context, from_lang, to_lang, fromstr, object_name, object_key),
  KEY object_key (object_name, object_key, to_lang),
  KEY fromstr (to_lang, fromstr),
  KEY alocaltime (alocaltime)
);

CREATE TABLE xml_form_values (
  GUID          char(38) NOT NULL DEFAULT '' COMMENT 'row key',
  Model         varchar(100) NOT NULL DEFAULT '' COMMENT 'form',
  IsDef         int NOT NULL DEFAULT 0 COMMENT '0 values, 1 definition defaults',
  Ver           varchar(20) NOT NULL DEFAULT '' COMMENT 'version text ending in a number',
  Parent_GUID   char(38) NOT NULL DEFAULT '' COMMENT 'key of the business record owning the document',
  Pak_FieldName varchar(100) NOT NULL DEFAULT '' COMMENT 'field of the form; one row per field and version',
  Pak_DataType  int NOT NULL DEFAULT 0 COMMENT 'data type: 1 string, 3 integer, 6 float, 9 date, 11 date-time, 16 memo',
  Pak_FieldType varchar(32) NOT NULL DEFAULT '' COMMENT 'name of the value column: ftString, ftInteger and others; ftMemo stands for ftBlob',
  ftString      text COMMENT 'every value also as text',
  ftBlob        longtext COMMENT 'value of a blob or memo field',
  ftInteger     int NOT NULL DEFAULT 0 COMMENT 'value of an integer field',
  ftFloat       double NOT NULL DEFAULT 0 COMMENT 'value of a float field',
  ftDateTime    datetime COMMENT 'value of a date or date-time field',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  UNIQUE KEY uq_Model (Model, Parent_GUID, IsDef, Ver, Pak_FieldName),
  KEY Parent_GUID (Parent_GUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE zero (
  zeroi int NOT NULL DEFAULT 0 COMMENT 'always 0; the table has this one row',
  zerod decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'always 0, gives a numeric column its type',
  PRIMARY KEY (zeroi)
);

CREATE TABLE historia (
  sysid   int NOT NULL DEFAULT 0 COMMENT 'place',
  subid   int NOT NULL DEFAULT 0 COMMENT 'input box within the place',
  history longtext COMMENT 'values typed before, one a line, oldest first',
  PRIMARY KEY (sysid, subid)
);

CREATE TABLE wersja (
  nr   int NOT NULL DEFAULT 68 COMMENT 'version of the database, 68 or more; the table has one row',
  nr51 int NOT NULL DEFAULT 0 COMMENT 'second number shown beside it',
  PRIMARY KEY (nr)
);
