-- Attachments of any record and the mail queue of the server.

CREATE TABLE dokumenty (
  idn          int NOT NULL AUTO_INCREMENT COMMENT 'number shown to users',
  Nazwa        varchar(255) NOT NULL DEFAULT '' COMMENT 'name shown',
  dokument     longblob COMMENT 'content: file bytes, text, or form data',
  Tabela       varchar(64) NOT NULL DEFAULT '' COMMENT 'table of the record the document belongs to',
  Klucz        varchar(64) NOT NULL DEFAULT '' COMMENT 'key of that record',
  GUID         char(38) NOT NULL DEFAULT '' COMMENT 'document key; person links use it as commisionGUID',
  poleklucz    varchar(64) NOT NULL DEFAULT '' COMMENT 'key column of that table',
  URL          varchar(600) NOT NULL DEFAULT '' COMMENT 'Link 1 file name, Link 0 full path or web address',
  TypBloba     int NOT NULL DEFAULT 0 COMMENT 'file type',
  Rodzaj       int NOT NULL DEFAULT 1 COMMENT 'document kind',
  Link         int NOT NULL DEFAULT 1 COMMENT '0 file path in URL, 1 stored in database, 2 text, 3 e-mail',
  Wersja       int NOT NULL DEFAULT 0 COMMENT 'version number within the record, from 1',
  typ          int NOT NULL DEFAULT 0 COMMENT 'family; 2 documents of an event',
  `user`       varchar(64) NOT NULL DEFAULT '' COMMENT 'login id of the creator',
  OsobaGUID    char(38) NOT NULL DEFAULT '' COMMENT 'creator''s person',
  doc_status   int NOT NULL DEFAULT 0 COMMENT '0 ordinary, -1 printout, -10 printout waiting to be mailed',
  doc_opis     text COMMENT 'description or source path',
  dataWaznosci date COMMENT 'expiry date',
  `password`   varchar(64) NOT NULL DEFAULT '' COMMENT 'password of a stored printout',
  aLocalTime   timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6) COMMENT 'change time, kept by the server',
  bajty        bigint COMMENT 'size of the content, kept by the server',
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY Klucz (Tabela, Klucz),
  KEY Klucz_only (Klucz),
  KEY OsobaGUID (OsobaGUID),
  KEY aLocalTime (aLocalTime)
);

CREATE TABLE typy_bloba (
  Idn         int NOT NULL AUTO_INCREMENT COMMENT 'file type',
  Ext         varchar(20) NOT NULL DEFAULT '' COMMENT 'extension with dot, lower case (".pdf")',
  Opis        varchar(255) NOT NULL DEFAULT '' COMMENT 'description',
  Domyslny    int NOT NULL DEFAULT 1 COMMENT 'default flag',
  InternalTyp int NOT NULL DEFAULT 0 COMMENT 'system type',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (Idn),
  UNIQUE KEY Ext (Ext),
  KEY alocaltime (alocaltime)
);

CREATE TABLE rodzaje_doc (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'document kind',
  Opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'kind name',
  param1     varchar(255) NOT NULL DEFAULT '' COMMENT 'additional information',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE dokumenty_links (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  guid       char(38) NOT NULL DEFAULT '' COMMENT 'document',
  objguid    char(38) NOT NULL DEFAULT '' COMMENT 'further record the document is tied to',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY guid_objguid (guid, objguid),
  KEY objguid (objguid),
  KEY alocaltime (alocaltime)
);

CREATE TABLE e_doc_ng (
  idn           int NOT NULL AUTO_INCREMENT COMMENT 'header number (read with LAST_INSERT_ID())',
  src_GUID      char(38) NOT NULL DEFAULT '' COMMENT 'key of the published record',
  src_TableName varchar(64) NOT NULL DEFAULT '' COMMENT 'its table: place payslip, osoby medical referral',
  src_no        varchar(64) NOT NULL DEFAULT '' COMMENT 'number, left empty',
  src_rodzaj    int NOT NULL DEFAULT 0 COMMENT 'kind, 0',
  src_podrodzaj int NOT NULL DEFAULT 0 COMMENT 'sub-kind, 0',
  src_kontrguid char(38) NOT NULL DEFAULT '' COMMENT 'contractor, left empty',
  src_osobaguid char(38) NOT NULL DEFAULT '' COMMENT 'employee the document is for',
  src_userguid  char(38) NOT NULL DEFAULT '' COMMENT 'publishing user',
  src_date      datetime COMMENT 'time of publishing',
  `status`      varchar(20) NOT NULL DEFAULT '' COMMENT 'PDF',
  Descr         varchar(255) NOT NULL DEFAULT '' COMMENT 'description shown to the employee',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY src_GUID (src_GUID),
  KEY src_osobaguid (src_osobaguid),
  KEY alocaltime (alocaltime)
);

CREATE TABLE e_doc_po (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  idnNg      int NOT NULL DEFAULT 0 COMMENT 'header',
  src_GUID   char(38) NOT NULL DEFAULT '' COMMENT 'key of the published record',
  FileName   varchar(255) NOT NULL DEFAULT '' COMMENT 'name of the file',
  size       int NOT NULL DEFAULT 0 COMMENT 'bytes',
  `direct`   varchar(16) NOT NULL DEFAULT '' COMMENT 'OUT to the employee',
  `MODE`     varchar(16) NOT NULL DEFAULT '' COMMENT 'FILE',
  Content    longblob COMMENT 'the file',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY idnNg (idnNg),
  KEY src_GUID (src_GUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE erp_descr (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'description number',
  objTable   varchar(64) NOT NULL DEFAULT '' COMMENT 'table of the record described',
  objGUID    char(38) NOT NULL DEFAULT '' COMMENT 'record described, empty for a text offered everywhere',
  rodzaj     int NOT NULL DEFAULT 0 COMMENT 'kind of description; delivery terms: delivery-cost kind + 1',
  lang_id    varchar(8) NOT NULL DEFAULT 'pl' COMMENT 'language',
  opis       text COMMENT 'text',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY objTable (objTable),
  KEY objGUID (objGUID),
  KEY alocaltime (alocaltime)
);

-- Workstations: none
CREATE TABLE com_mailer_queue (
  idn        bigint NOT NULL AUTO_INCREMENT COMMENT 'mail number',
  akcja      varchar(32) NOT NULL DEFAULT '' COMMENT 'SEND_ALERT, SEND_OPER, SEND_PLACE, SEND_WYDRUK or SEND_ZMNG',
  objTable   varchar(64) NOT NULL DEFAULT '' COMMENT 'table of the record mailed',
  objGUID    char(38) NOT NULL DEFAULT '' COMMENT 'record whose stored printouts are attached',
  adres      varchar(2000) NOT NULL DEFAULT '' COMMENT 'addressees, with commas between',
  tresc      mediumtext COMMENT 'secret: extra message text, which may be a one-time password',
  opis       text COMMENT 'subject',
  osobaGUID  char(38) NOT NULL DEFAULT '' COMMENT 'person who asked for it',
  `status`   int NOT NULL DEFAULT 0 COMMENT '0 waiting, 1 being sent, 2 sent, 9 failed',
  proby      int NOT NULL DEFAULT 0 COMMENT 'tries so far',
  blad       text COMMENT 'last error',
  created_at datetime NOT NULL DEFAULT CURRENT_TIMESTAMP COMMENT 'time of the request',
  sent_at    datetime COMMENT 'time of sending',
  taken_at   datetime COMMENT 'start of the last try',
  sessionGUID char(38) NOT NULL DEFAULT '' COMMENT 'session of the workstation that made it',
  told       tinyint NOT NULL DEFAULT 0 COMMENT '1 who asked for it knows that it failed',
  status_po  int NOT NULL DEFAULT 0 COMMENT 'status that its document, if it has none, gets once it has gone; 0 none',
  PRIMARY KEY (idn),
  KEY objTable (objTable),
  KEY objGUID (objGUID),
  KEY `status` (`status`)
);

-- Workstations: none
CREATE TABLE com_mailer_files (
  idn_mail     bigint NOT NULL DEFAULT 0 COMMENT 'letter in com_mailer_queue',
  dokumentGUID char(38) NOT NULL DEFAULT '' COMMENT 'stored printout that goes with it',
  PRIMARY KEY (idn_mail, dokumentGUID)
);
