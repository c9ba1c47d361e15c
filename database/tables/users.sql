-- Logins, sessions and rights. Workstations only read these tables, unless one says otherwise or holds a secret.

CREATE TABLE _user_accounts (
  idn           int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  login         varchar(64) NOT NULL DEFAULT '' COMMENT 'login, one for each account',
  osobaGUID     char(38) NOT NULL DEFAULT '' COMMENT 'person; every user needs this row, without it no rights are loaded',
  haslo_md5     char(32) NOT NULL DEFAULT '' COMMENT 'secret: MD5 of the password, 32 lower-case hexadecimal digits',
  haslo_data    date COMMENT 'day of the last password change; NULL means none set yet',
  wymus_zmiane  tinyint NOT NULL DEFAULT 0 COMMENT '1 the password must be changed at the next log-on',
  proby         int NOT NULL DEFAULT 0 COMMENT 'failed log-ons since the last good one',
  blokada_do    datetime COMMENT 'account locked until this time',
  nieaktywne    tinyint NOT NULL DEFAULT 0 COMMENT '1 account closed',
  haslo_raz_md5 char(32) NOT NULL DEFAULT '' COMMENT 'secret: MD5 of a password that was mailed and serves once',
  haslo_raz_do  datetime COMMENT 'the mailed password is good until this time',
  mail          varchar(255) NOT NULL DEFAULT '' COMMENT 'where that password is sent; not taken from kontakty, which any workstation can change',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY login (login),
  UNIQUE KEY osobaGUID (osobaGUID),
  KEY alocaltime (alocaltime)
);

-- Workstations: add
CREATE TABLE uprawnienia_dict (
  miejsce    varchar(150) NOT NULL DEFAULT '' COMMENT 'name of the right; field rights are table, field and value joined by bars',
  rodzaj     int NOT NULL DEFAULT 0 COMMENT '0 right with six levels, 1 a number of its own, 2 yes or no, 3 yes or no to a change',
  opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'caption of the right',
  ValueList  text COMMENT 'names of the levels, one a line',
  core_id    char(38) NOT NULL DEFAULT '' COMMENT 'key by which a program module finds the right',
  zapisy     varchar(255) NOT NULL DEFAULT '' COMMENT 'rights to the records that are changed, joined by commas: a yes counts for who may edit one of them',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (miejsce),
  KEY core_id (core_id),
  KEY alocaltime (alocaltime)
);

CREATE TABLE user_account (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'number',
  GUID       char(38) NOT NULL DEFAULT '' COMMENT 'mail account key',
  osobaGUID  char(38) NOT NULL DEFAULT '' COMMENT 'owner person or group; ALL company account',
  typ        int NOT NULL DEFAULT 2 COMMENT 'account type, 2 mail',
  login      varchar(100) NOT NULL DEFAULT '' COMMENT 'SMTP login',
  haslo      varchar(255) NOT NULL DEFAULT '' COMMENT 'secret: mail password, enciphered with the key of the workstations',
  mail       varchar(255) NOT NULL DEFAULT '' COMMENT 'sender address',
  data_od    date COMMENT 'valid from',
  data_do    date COMMENT 'valid until',
  `status`   int NOT NULL DEFAULT 1 COMMENT '1 = active',
  LastUpdate datetime COMMENT 'change time',
  RecType    int NOT NULL DEFAULT 0 COMMENT '0 account of a person, 10 mail sender',
  ServerGUID char(38) NOT NULL DEFAULT '' COMMENT 'server key of the account',
  opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'description; containing eFV it marks the e-invoice account',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY osobaGUID (osobaGUID, RecType),
  KEY alocaltime (alocaltime)
);

CREATE TABLE servers (
  GUID       char(38) NOT NULL DEFAULT '' COMMENT 'server key',
  serverName varchar(255) NOT NULL DEFAULT '' COMMENT 'SMTP host',
  Nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name shown',
  serverPort int NOT NULL DEFAULT 25 COMMENT 'SMTP port',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE uprawnienia (
  osobaguid  char(38) NOT NULL DEFAULT '' COMMENT 'group or person that holds the right',
  miejsce    varchar(150) NOT NULL DEFAULT '' COMMENT 'right''s place name',
  poziom     int NOT NULL DEFAULT 0 COMMENT '0 none, 1 view, 2 insert, 3 edit own, 4 edit, 5 delete',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (osobaguid, miejsce),
  KEY miejsce (miejsce),
  KEY alocaltime (alocaltime)
);

-- Workstations: write
CREATE TABLE workstations (
  MacAddress varchar(64) NOT NULL DEFAULT '' COMMENT 'network address of the workstation',
  Nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'host name',
  Opis       varchar(255) NOT NULL DEFAULT '' COMMENT 'when the row was made or renewed',
  PRIMARY KEY (MacAddress)
);

CREATE TABLE _db_logons (
  GUID             char(38) NOT NULL DEFAULT '' COMMENT 'session key handed to the workstation at its start; every later session call carries it',
  ticket           char(64) NOT NULL DEFAULT '' COMMENT 'secret: what the server and its workstation alone know, and what no statement holds',
  Con_ID           bigint NOT NULL DEFAULT 0 COMMENT 'server connection that has proved the session to be its own',
  log_HOST         varchar(64) NOT NULL DEFAULT '' COMMENT 'IP address of the workstation',
  log_HOST_NAME    varchar(100) NOT NULL DEFAULT '' COMMENT 'computer name',
  log_MACADDRESS   varchar(64) NOT NULL DEFAULT '' COMMENT 'first network address',
  log_APPNAME      varchar(255) NOT NULL DEFAULT '' COMMENT 'title of the program',
  log_APP_ID       varchar(255) NOT NULL DEFAULT '' COMMENT 'application id; its digest is checked at log-on',
  log_APP_VER      varchar(32) NOT NULL DEFAULT '' COMMENT 'program version',
  log_USER         varchar(64) NOT NULL DEFAULT '' COMMENT 'login confirmed at log-on, empty before',
  log_USER_GUID    char(38) NOT NULL DEFAULT '' COMMENT 'person logged on, empty before',
  authorizedGUID   char(38) NOT NULL DEFAULT '' COMMENT 'person who has just given his password here and may take the session over',
  changingGUID     char(38) NOT NULL DEFAULT '' COMMENT 'person who has just given a password here that he must change first',
  ugrpGUID         char(38) NOT NULL DEFAULT '' COMMENT 'home group of the person',
  state            int NOT NULL DEFAULT 0 COMMENT '0 created, 1 logged on, 2 locked by idleness, 9 closed',
  logon_tries      int NOT NULL DEFAULT 3 COMMENT 'log-on tries left in this session',
  need_change_pswd tinyint NOT NULL DEFAULT 0 COMMENT '1 log-on accepted only after a password change, 2 it has been changed',
  created_at       datetime NOT NULL DEFAULT CURRENT_TIMESTAMP COMMENT 'start of the session',
  logon_at         datetime COMMENT 'time of the log-on',
  last_used_at     datetime COMMENT 'last ping (every 30 seconds); older than some minutes means dead',
  logoff_at        datetime COMMENT 'end of the session',
  info             varchar(255) NOT NULL DEFAULT '' COMMENT 'remarks shown in the list of logged-on persons',
  PRIMARY KEY (GUID),
  KEY Con_ID (Con_ID),
  KEY log_USER (log_USER),
  KEY last_used_at (last_used_at)
);
