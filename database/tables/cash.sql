-- Own accounts, chart of accounts, accounting records and declarations.

CREATE TABLE bankidef (
  GUID       char(38) NOT NULL DEFAULT '' COMMENT 'bank definition key',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'bank name',
  oddzial    varchar(100) NOT NULL DEFAULT '' COMMENT 'branch, appended to the name',
  ulica      varchar(64) NOT NULL DEFAULT '' COMMENT 'street and number',
  kod        varchar(16) NOT NULL DEFAULT '' COMMENT 'postcode',
  miasto     varchar(100) NOT NULL DEFAULT '' COMMENT 'town',
  idnbanku   varchar(20) NOT NULL DEFAULT '' COMMENT '8-digit bank sort code (NKB), digits 3 to 10 of an account',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY idnbanku (idnbanku),
  KEY alocaltime (alocaltime)
);

CREATE TABLE banki (
  Idn                     int NOT NULL AUTO_INCREMENT COMMENT 'own bank account number',
  NazwaKonta              varchar(100) NOT NULL DEFAULT '' COMMENT 'account name',
  NazwaBanku              varchar(100) NOT NULL DEFAULT '' COMMENT 'bank name',
  Konto                   varchar(64) NOT NULL DEFAULT '' COMMENT 'account number',
  KontoFK                 varchar(64) NOT NULL DEFAULT '' COMMENT 'account of the chart of accounts',
  Waluta                  int NOT NULL DEFAULT 0 COMMENT 'account currency',
  EPrzelew_DLLName        varchar(255) NOT NULL DEFAULT '' COMMENT 'library for electronic transfers',
  EPrzelew_FileName       varchar(255) NOT NULL DEFAULT '' COMMENT 'output file of electronic transfers',
  EPrzelew_DLLName_Place  varchar(255) NOT NULL DEFAULT '' COMMENT 'library for payroll transfers',
  EPrzelew_FileName_Place varchar(255) NOT NULL DEFAULT '' COMMENT 'output file of payroll transfers',
  EPrzelew_ImportDLL      varchar(255) NOT NULL DEFAULT '' COMMENT 'library importing bank statements',
  RodzajDowodu            varchar(64) NOT NULL DEFAULT '' COMMENT 'kind of evidence',
  SWIFT                   varchar(100) NOT NULL DEFAULT '' COMMENT 'SWIFT code',
  nieaktywna              tinyint NOT NULL DEFAULT 0 COMMENT '0 active, 1 inactive',
  byCall                  tinyint NOT NULL DEFAULT 0 COMMENT '1 transfers exported through a stored procedure CALL',
  drukowac                tinyint NOT NULL DEFAULT 0 COMMENT '1 account printed on documents',
  alocaltime              timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (Idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE kasy (
  idn          int NOT NULL AUTO_INCREMENT COMMENT 'cash desk number',
  nazwakasy    varchar(64) NOT NULL DEFAULT '' COMMENT 'cash desk name',
  kontoFK      varchar(64) NOT NULL DEFAULT '' COMMENT 'account of the chart of accounts',
  waluta       int NOT NULL DEFAULT 0 COMMENT 'currency',
  buffer_of    int NOT NULL DEFAULT 0 COMMENT 'cash desk this one is a buffer of',
  symbol       varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol',
  rodzajdowodu varchar(64) NOT NULL DEFAULT '' COMMENT 'kind of evidence',
  nieaktywna   tinyint NOT NULL DEFAULT 0 COMMENT '0 active, 1 inactive',
  alocaltime   timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE plankont (
  idn         int NOT NULL AUTO_INCREMENT COMMENT 'account number',
  guid        char(38) NOT NULL DEFAULT '' COMMENT 'account key',
  symbol      varchar(150) NOT NULL DEFAULT '' COMMENT 'account path: parts joined by a bar, root *',
  symbol_fmt  varchar(100) NOT NULL DEFAULT '' COMMENT 'account as shown, parts joined by a hyphen',
  ParentGUID  varchar(150) NOT NULL DEFAULT '' COMMENT 'symbol of the account above, * for the top level',
  nazwa       varchar(255) NOT NULL DEFAULT '' COMMENT 'account name',
  pozabilans  int NOT NULL DEFAULT 0 COMMENT '1 off-balance account',
  rozrach     int NOT NULL DEFAULT 0 COMMENT '1 settlement account',
  analityka   varchar(64) NOT NULL DEFAULT '' COMMENT 'analytic suffix of the symbol',
  dl_potomka  int NOT NULL DEFAULT 0 COMMENT 'non-zero when the account has sub-accounts',
  poziom      int NOT NULL DEFAULT 0 COMMENT 'level in the chart',
  `status`    int NOT NULL DEFAULT 0 COMMENT 'status',
  dzieci      int NOT NULL DEFAULT 0 COMMENT 'number of children',
  obcyGUID    char(38) NOT NULL DEFAULT '' COMMENT 'contractor of an analytic account',
  Rok         int NOT NULL DEFAULT 0 COMMENT 'accounting year',
  `localtime` timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6) COMMENT 'change time, kept by the server',
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (guid),
  UNIQUE KEY Rok_symbol (Rok, symbol),
  KEY ParentGUID (Rok, ParentGUID),
  KEY obcyGUID (obcyGUID),
  KEY `localtime` (`localtime`)
);

CREATE TABLE rejestry_vat (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'VAT register 2020-2029',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  `status`   int NOT NULL DEFAULT 0 COMMENT 'status',
  lp         int NOT NULL DEFAULT 0 COMMENT 'order number',
  symbol     varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol used in numbers',
  idn_jpk    int NOT NULL DEFAULT 0 COMMENT 'register number in the JPK file',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE rodzaje_dowodow (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'kind of evidence number',
  symbol     varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol, sort key',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

CREATE TABLE zapisy (
  idn          int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  guid         char(38) NOT NULL DEFAULT '' COMMENT 'decree the entry belongs to',
  konto        varchar(150) NOT NULL DEFAULT '' COMMENT 'account path as in plankont.symbol',
  rok          int NOT NULL DEFAULT 0 COMMENT 'accounting year',
  idnoper      char(38) NOT NULL DEFAULT '' COMMENT 'document posted',
  kwota        decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'amount',
  stronawn     tinyint NOT NULL DEFAULT 0 COMMENT 'not 0 = debit side',
  opis         varchar(255) NOT NULL DEFAULT '' COMMENT 'description',
  numer_dok    varchar(64) NOT NULL DEFAULT '' COMMENT 'document number',
  data_dowodu  date COMMENT 'document date',
  data_oper    date COMMENT 'operation date',
  rodzajdowodu varchar(64) NOT NULL DEFAULT '' COMMENT 'kind of accounting evidence',
  katcol0      int NOT NULL DEFAULT 0 COMMENT 'category column 0',
  `status`     int NOT NULL DEFAULT 0 COMMENT '0 = open entry (deletable)',
  wzordekr     varchar(64) NOT NULL DEFAULT '' COMMENT 'accounting template',
  ID_Bazy      int NOT NULL DEFAULT 0 COMMENT 'accounting database it was imported from',
  alocaltime   timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY guid (guid),
  KEY idnoper (idnoper),
  KEY konto (rok, konto),
  KEY data_oper (data_oper),
  KEY alocaltime (alocaltime)
);

CREATE TABLE kasyfiskalne (
  idn              int NOT NULL AUTO_INCREMENT COMMENT 'cash register',
  nazwa            varchar(64) NOT NULL DEFAULT '' COMMENT 'what people call it',
  nr_com           int NOT NULL DEFAULT 0 COMMENT 'COM port number',
  nr_tem           int NOT NULL DEFAULT 0 COMMENT 'register''s terminal number',
  Klasa_Cenowa     int NOT NULL DEFAULT 0 COMMENT 'price class sent to the register',
  lan_info         varchar(100) NOT NULL DEFAULT '' COMMENT 'network address',
  max_dl_nazwy_tow int NOT NULL DEFAULT 0 COMMENT 'longest goods name',
  typ_interfejsu   int NOT NULL DEFAULT 0 COMMENT 'register family',
  alocaltime       timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY alocaltime (alocaltime)
);

-- What cash registers have sold, kept before their counters are zeroed and until it has become a document.
CREATE TABLE kasyfiskalne_sprzedaz (
  idn     int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  odczyt  char(38) NOT NULL DEFAULT '' COMMENT 'reading, and key of the document in opng that it becomes',
  kasa    int NOT NULL DEFAULT 0 COMMENT 'cash register',
  czas    datetime NOT NULL DEFAULT CURRENT_TIMESTAMP COMMENT 'when it was read',
  stan    tinyint NOT NULL DEFAULT 0 COMMENT '0 read, 1 the register was told to zero its counters, 2 it has done so',
  kod     varchar(20) NOT NULL DEFAULT '' COMMENT 'goods as the register knows them',
  idntowr char(38) NOT NULL DEFAULT '' COMMENT 'goods; empty when nobody knows them yet',
  ilosc   decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'quantity sold',
  wartosc decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'gross value sold',
  PRIMARY KEY (idn),
  KEY odczyt (odczyt),
  KEY kasa (kasa, stan)
);

CREATE TABLE fk_lata (
  rok           int NOT NULL DEFAULT 0 COMMENT 'accounting year',
  data_od       date COMMENT 'first day',
  data_do       date COMMENT 'last day',
  zamkniety     tinyint NOT NULL DEFAULT 0 COMMENT '1 closed, nothing may be written with its dates',
  blokada_do    date COMMENT 'documents up to this day are locked',
  oppo_archiwum tinyint NOT NULL DEFAULT 0 COMMENT '1 positions of the year are kept in table oppo followed by the year',
  wart_Remanent_na_BO   decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'ledger: opening stock',
  wart_Remanent_na_BZ   decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'ledger: closing stock',
  wart_Zwolnienia_okres decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'ledger: exempt income',
  wart_ZUS              decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'ledger: social insurance',
  wart_Odliczenia       decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'ledger: deductions from income',
  wart_Ulgi             decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'ledger: tax reliefs',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (rok),
  KEY alocaltime (alocaltime)
);

CREATE TABLE bazy_importu_fk (
  GUID       char(38) NOT NULL DEFAULT '' COMMENT 'accounting database that entries are imported from',
  nazwa      varchar(255) NOT NULL DEFAULT '' COMMENT 'name shown',
  Adres      varchar(255) NOT NULL DEFAULT '' COMMENT 'address',
  wersja     varchar(16) NOT NULL DEFAULT '' COMMENT 'version, such as 4.0',
  dbparams   text COMMENT 'connection parameters, used when the address is empty',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE e_dekl (
  GUID          char(38) NOT NULL DEFAULT '' COMMENT 'electronic declaration',
  typ           varchar(32) NOT NULL DEFAULT '' COMMENT 'kind of declaration, JPK_V7M and others',
  rok           int NOT NULL DEFAULT 0 COMMENT 'year',
  miesiac       int NOT NULL DEFAULT 0 COMMENT 'month, 0 for yearly ones',
  `status`      varchar(32) NOT NULL DEFAULT '' COMMENT 'state of sending',
  data_wyslania datetime COMMENT 'time of sending',
  nr_ref        varchar(100) NOT NULL DEFAULT '' COMMENT 'reference number given by the office',
  tresc         longtext COMMENT 'whole file sent',
  upo           longtext COMMENT 'confirmation of receipt',
  upo_do_druku  tinyint NOT NULL DEFAULT 0 COMMENT '1 confirmation waits to be printed',
  osobaGUID     char(38) NOT NULL DEFAULT '' COMMENT 'person who made it',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (GUID),
  KEY typ (typ),
  KEY rok (rok),
  KEY alocaltime (alocaltime)
);
