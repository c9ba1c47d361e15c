-- Events, contracts, orders and shop-floor records with their persons and history.

CREATE TABLE crm_commisions (
  idn                           int NOT NULL AUTO_INCREMENT COMMENT 'number shown to users; copies are inserted with 0',
  GUID                          char(38) NOT NULL DEFAULT '' COMMENT 'event key; shared with the zlec row of contracts and orders and the zmng row of offers',
  Work_Duration                 decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'hours worked, sum of the time sheets; preferred to Duration when above 0',
  Duration                      decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'planned hours; EndTime = StartTime + Duration',
  template_osoba                char(38) NOT NULL DEFAULT '' COMMENT 'person or group that may use the row as template; empty for ordinary events',
  koszt_wlasny                  decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'own cost: of visits and tasks the hours of the performers at their rates, else by the documents and hours that name the event',
  pr_typ_zmiany                 varchar(64) NOT NULL DEFAULT '' COMMENT 'change type of a shop-floor record',
  nrwewn                        varchar(64) NOT NULL DEFAULT '' COMMENT 'internal number: of the order, card, transfer or shipment',
  Rodzaj                        int NOT NULL DEFAULT 0 COMMENT 'kind 0-15 of crm_rodzaje: 0 plan, 11 offer, 12 order, 13 shipment, 14 shop-floor record',
  PodRodzaj                     int NOT NULL DEFAULT 0 COMMENT 'sub-kind; 0/1 contract, 12/1 sub-order, 13/3 shipment, 13/5 dispatch trip, 14/4, 6, 7, 8, 9 cards and transfers',
  typ                           int NOT NULL DEFAULT 0 COMMENT 'event type; shipments: 0 sent, 1 deposit',
  source                        int NOT NULL DEFAULT 0 COMMENT 'how the event came in; transfers: 2 elements, otherwise details',
  Priorytet                     int NOT NULL DEFAULT 4 COMMENT 'priority: 0-2 high, 3-4 middle, above 4 low',
  `Status`                      int NOT NULL DEFAULT 1 COMMENT '1, 10 reported; 2, 5, 12 in work; 3, 4, 9, 11 finished; 7, 13 to check; 8 rejected',
  Modul                         int NOT NULL DEFAULT 1 COMMENT '1 for every row made by the CRM',
  view_type                     int NOT NULL DEFAULT 0 COMMENT '0 none, 1 office letters, 2 complaints',
  ParentGUID                    char(38) NOT NULL DEFAULT '' COMMENT 'parent event; durations, progress and costs are summed along it',
  WaitFor                       char(38) NOT NULL DEFAULT '' COMMENT 'event this one waits for',
  sackGUID                      int NOT NULL DEFAULT 0 COMMENT 'number of the sack the event is filed in',
  ComplaintGUID                 int NOT NULL DEFAULT 0 COMMENT 'number of the complaint the event belongs to',
  deleted                       tinyint NOT NULL DEFAULT 0 COMMENT '1 deleted contract, order or shop-floor record',
  rozliczono                    int NOT NULL DEFAULT 0 COMMENT 'settled flag',
  keywords                      varchar(255) NOT NULL DEFAULT '' COMMENT 'key words',
  www_public                    int NOT NULL DEFAULT 0 COMMENT '0 hidden, 1 public, 2 confidential, 3 implementation, 4 training, 5 analytics',
  www_modul                     varchar(64) NOT NULL DEFAULT '' COMMENT 'module text of the public view',
  www_tag_text                  text COMMENT 'public text, HTML fragment starting with the topic line',
  waluta                        int NOT NULL DEFAULT 0 COMMENT 'currency of the amounts',
  Temat                         varchar(255) NOT NULL DEFAULT '' COMMENT 'subject',
  Opis                          text COMMENT 'description',
  conclusion                    text COMMENT 'conclusions; lists select it as wnioski',
  poczynione_naprawy            text COMMENT 'repairs made',
  Log_memo                      longtext COMMENT 'change history as formatted text, newest first',
  Data                          datetime COMMENT 'time of registration; date of a transfer',
  StartTime                     datetime COMMENT 'planned start',
  EndTime                       datetime COMMENT 'planned end',
  DeadLine                      datetime COMMENT 'final deadline; dispatch term of a shipment',
  Work_StartTime                datetime COMMENT 'actual start',
  Work_EndTime                  datetime COMMENT 'actual end',
  ProgressTime                  decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'hours elapsed',
  Duration_ToDo                 decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'hours remaining, kept by the server',
  taskorder                     decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'order of tasks in task lists',
  work_time_def                 decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'defined work time, shown in link lists',
  work_time_total               decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'total work time, shown in link lists',
  Cykl                          int NOT NULL DEFAULT 0 COMMENT 'repetition: kind',
  Cykl_Zakres                   int NOT NULL DEFAULT 0 COMMENT 'repetition: range',
  Cykl_D                        int NOT NULL DEFAULT 0 COMMENT 'repetition: day',
  Cykl_S                        int NOT NULL DEFAULT 0 COMMENT 'repetition: step',
  Cykl_RD                       int NOT NULL DEFAULT 0 COMMENT 'repetition: kind of day',
  Cykl_Minelo                   int NOT NULL DEFAULT 0 COMMENT 'repetition: times passed',
  Cykl_Start                    datetime COMMENT 'start of the repetition',
  Progress                      decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'percent done, 100 finished, below 0 none',
  Kwota                         decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'amount; of an offer its value',
  Koszt                         decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'direct cost',
  koszt_calkowity               decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'total cost: Koszt + koszt_wlasny + total costs of the children',
  sprzedaz                      decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'what was sold for the event itself',
  sprzedaz_calkowita            decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'total sales: sprzedaz + total sales of the children',
  kwota_zysk                    decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'profit: sprzedaz_calkowita, of an offer Kwota, - koszt_calkowity',
  AGG_StartTime                 datetime COMMENT 'earliest start over the subtree',
  AGG_EndTime                   datetime COMMENT 'latest end over the subtree',
  AGG_Duration                  decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'own duration plus children''s aggregated durations',
  AGG_Progress                  decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'duration-weighted progress of the children',
  no_participate_in_calc_parent int NOT NULL DEFAULT 0 COMMENT '1 keeps event out of parent''s status calculation',
  no_calc_children              int NOT NULL DEFAULT 0 COMMENT 'option copied from the kind definition',
  areaGUID                      char(38) NOT NULL DEFAULT '' COMMENT 'work centre of a shop-floor record',
  case_guid                     char(38) NOT NULL DEFAULT '' COMMENT 'order or sub-order the record belongs to',
  ver                           varchar(20) NOT NULL DEFAULT '' COMMENT 'version of a shop-floor record',
  lp_int                        int NOT NULL DEFAULT 0 COMMENT 'sequence number, integer form',
  lp_vc                         varchar(20) NOT NULL DEFAULT '' COMMENT 'sequence number, text form',
  pr_TobGUID                    char(38) NOT NULL DEFAULT '' COMMENT 'construction-documentation node',
  pr_GUID_rcng                  char(38) NOT NULL DEFAULT '' COMMENT 'recipe key',
  pr_nr_zmiany                  varchar(20) NOT NULL DEFAULT '' COMMENT 'change number',
  pr_ilosc                      decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'planned quantity; dispatch trip: weight carried in tonnes',
  pr_ilosc_work                 decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'quantity already worked',
  pr_jednostka                  int NOT NULL DEFAULT 0 COMMENT 'unit key',
  pr_symbol                     varchar(100) NOT NULL DEFAULT '' COMMENT 'symbol of the operation or element',
  pr_Top_oper_def_type          varchar(20) NOT NULL DEFAULT '' COMMENT 'operation definition type, dictionary TOP_OPER_DEF_TYPE (KPL, LAP, LS, PAL ...)',
  pr_Top_TPZ                    decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'set-up time',
  CloseTime                     datetime COMMENT 'closing date of the order',
  koszt_calkowity_progress      decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'total cost by progress',
  idnoper                       char(38) NOT NULL DEFAULT '' COMMENT 'complaint document (sub-kind 2)',
  Start_GUID                    char(38) NOT NULL DEFAULT '' COMMENT 'dispatch trip: location it starts from',
  CzasWy                        datetime COMMENT 'dispatch trip: departure',
  Veh_GUID                      char(38) NOT NULL DEFAULT '' COMMENT 'dispatch trip: vehicle',
  Veh_GUID_2                    char(38) NOT NULL DEFAULT '' COMMENT 'dispatch trip: trailer',
  liczba_glowna                 decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'dispatch trip: net (empty) weight in tonnes',
  liczba_glowna_postep          decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'dispatch trip: gross (loaded) weight in tonnes',
  Update_Status                 varchar(32) NOT NULL DEFAULT '' COMMENT 'command carried out by the insert trigger, then emptied; ADD.AS.Wyjazd makes a dispatch trip',
  alocaltime                    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY ParentGUID (ParentGUID),
  KEY Rodzaj (Rodzaj, PodRodzaj, `Status`),
  KEY case_guid (case_guid, Rodzaj),
  KEY nrwewn (nrwewn),
  KEY DeadLine (DeadLine),
  KEY StartTime (StartTime),
  KEY Data (Data),
  KEY pr_TobGUID (pr_TobGUID),
  KEY areaGUID (areaGUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE crm_usr_links (
  idn           int NOT NULL AUTO_INCREMENT COMMENT 'link number',
  commisionGUID char(38) NOT NULL DEFAULT '' COMMENT 'event; with typ 1001 a document',
  poziom        int NOT NULL DEFAULT 0 COMMENT '0 creator, 1 responsible, 2 performer, 3 informed, 4 contractor''s side',
  w_terminarzu  tinyint NOT NULL DEFAULT 0 COMMENT '1 shown in the person''s calendar',
  Stawka_h      decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'hourly rate of the person, used in own cost',
  wydajnosc     decimal(18,4) NOT NULL DEFAULT 100 COMMENT 'efficiency percent used in own cost',
  osoba         char(38) NOT NULL DEFAULT '' COMMENT 'person or group, ''ALL'' everybody; templates hold [ZALOGOWANY], [KONTRAHENT], [WŁAŚCICIEL SZABL.]',
  stan          int NOT NULL DEFAULT 0 COMMENT '1 read; always 0 for groups',
  typ           int NOT NULL DEFAULT 0 COMMENT '0 event, 1 task performer, 1001 document',
  KontrGUID     char(38) NOT NULL DEFAULT '' COMMENT 'contractor of a level-4 link',
  Alert         int NOT NULL DEFAULT 0 COMMENT '0 none, 1 screen reminder, 2 mail reminder due, 3 mail sent',
  AlertAt       datetime COMMENT 'time of the reminder',
  Alert_Tryb    int NOT NULL DEFAULT 0 COMMENT 'kind of reminder',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY uq_commisionGUID (commisionGUID, osoba, poziom, typ),
  KEY osoba (osoba, poziom),
  KEY osoba_w_terminarzu (osoba, w_terminarzu),
  KEY Alert (Alert, AlertAt),
  KEY KontrGUID (KontrGUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE zlec (
  idn                   int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  GUID                  char(38) NOT NULL DEFAULT '' COMMENT 'key of the contract''s or order''s crm_commisions row',
  nr_zlecenia           varchar(64) NOT NULL DEFAULT '' COMMENT 'order or contract number',
  nazwa                 varchar(255) NOT NULL DEFAULT '' COMMENT 'name',
  opis                  varchar(255) NOT NULL DEFAULT '(brak)' COMMENT 'description; subject of the order''s event',
  uwagi                 text COMMENT 'remarks; subject and description of the contract''s event',
  Rodzaj                int NOT NULL DEFAULT 0 COMMENT '1 contract, 0 order',
  rodzaj_kosztu         int NOT NULL DEFAULT 0 COMMENT 'kind of cost; 2 ties the order to a case',
  typ                   int NOT NULL DEFAULT 0 COMMENT 'accounting type',
  kontrakt              int NOT NULL DEFAULT 0 COMMENT 'accounting contract flag',
  kontrguid             char(38) NOT NULL DEFAULT '' COMMENT 'contractor',
  KontraktGUID          char(38) NOT NULL DEFAULT '' COMMENT 'contract the order belongs to',
  case_GUID             char(38) NOT NULL DEFAULT '' COMMENT 'case, the root event',
  konto_zlecenia        varchar(64) NOT NULL DEFAULT '' COMMENT 'order account',
  konto_przeciw         varchar(64) NOT NULL DEFAULT '' COMMENT 'contra account',
  konto_zus_zlecenia    varchar(64) NOT NULL DEFAULT '' COMMENT 'social-insurance account',
  konto_zus_przeciw     varchar(64) NOT NULL DEFAULT '' COMMENT 'social-insurance contra account',
  konto_zlecenia_wn     int NOT NULL DEFAULT 1 COMMENT 'side: 1 debit, 0 credit',
  konto_przeciw_wn      int NOT NULL DEFAULT 0 COMMENT 'side: 1 debit, 0 credit',
  konto_zus_zlecenia_wn int NOT NULL DEFAULT 1 COMMENT 'side: 1 debit, 0 credit',
  konto_zus_przeciw_wn  int NOT NULL DEFAULT 0 COMMENT 'side: 1 debit, 0 credit',
  analityka             varchar(64) NOT NULL DEFAULT '' COMMENT 'analytic account, derived from the number (AAAA-A)',
  wzordekrRW            varchar(64) NOT NULL DEFAULT '' COMMENT 'posting template for RW documents',
  wzordekrPW            varchar(64) NOT NULL DEFAULT '' COMMENT 'posting template for PW documents',
  wzordekrZW            varchar(64) NOT NULL DEFAULT '' COMMENT 'posting template for ZW documents',
  stawka_godz           decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'hourly rate',
  RyczaltSamochodowy    int NOT NULL DEFAULT 0 COMMENT 'car allowance flag',
  ZlecenieZamkniete     int NOT NULL DEFAULT 0 COMMENT 'order closed',
  ByloUbruttowienie     int NOT NULL DEFAULT 0 COMMENT 'grossed up',
  BilansowacZlecKoszt   int NOT NULL DEFAULT 0 COMMENT 'balance the cost order',
  projektUE             int NOT NULL DEFAULT 0 COMMENT 'EU project',
  nieaktywne            tinyint NOT NULL DEFAULT 0 COMMENT '1 inactive',
  data_zamkniecia       date COMMENT 'closing date; empty or later than now means active',
  data_rozpocz          date COMMENT 'start date',
  data_sprzedazy        date COMMENT 'sale date',
  kraj                  varchar(8) NOT NULL DEFAULT '' COMMENT 'country',
  info1                 varchar(255) NOT NULL DEFAULT '' COMMENT 'free information',
  info2                 varchar(255) NOT NULL DEFAULT '' COMMENT 'free information',
  info3                 varchar(255) NOT NULL DEFAULT '' COMMENT 'free information',
  deleted               tinyint NOT NULL DEFAULT 0 COMMENT 'deleted flag (framework field name "deleted")',
  p_materialy           decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: materials',
  p_koszty_zakupu_proc  decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'controlling: purchase costs percent',
  p_koszty_zakupu       decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: purchase costs',
  p_robocizna           decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'controlling: labour hours',
  p_koszt_robocizny     decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: labour cost',
  p_wycena_wg_kosztow   int NOT NULL DEFAULT 0 COMMENT '1 valuation by costs, 0 by hours',
  p_ZUS_proc            decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'controlling: social insurance percent',
  p_ZUS                 decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: social insurance by hours',
  p_ZUS_wg_kosztow      decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: social insurance by costs',
  p_ZFSS_proc           decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'controlling: social fund percent',
  p_ZFSS                decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: social fund by hours',
  p_ZFSS_wg_kosztow     decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: social fund by costs',
  p_obrobka_obca        decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: outside machining',
  p_podroze_sluzb       decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: business trips',
  p_uslugi_trans        decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: transport services',
  p_uslugi_obce         decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: outside services',
  p_clo                 decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: customs',
  p_kooperacja          decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: cooperation',
  p_uslugi_spaw         decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: welding services',
  p_obrobka_mech        decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: machining',
  p_odbiory             decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: acceptance',
  p_ubezpieczenia       decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: insurance',
  p_cena_sprzedazy      decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'controlling: sale price',
  ilosc_sztuk           int NOT NULL DEFAULT 0 COMMENT 'number of pieces',
  wsk_marzy_wyk         decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'margin index, realised',
  wsk_marzy_odch        decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'margin index, deviation',
  alocaltime            timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY nr_zlecenia (nr_zlecenia),
  KEY kontrguid (kontrguid),
  KEY KontraktGUID (KontraktGUID),
  KEY case_GUID (case_GUID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE `type` (
  TypeID     int NOT NULL AUTO_INCREMENT COMMENT 'event type',
  typeName   varchar(128) NOT NULL DEFAULT '' COMMENT 'name',
  isHidden   char(1) NOT NULL DEFAULT 'N' COMMENT 'hidden flag',
  typeDesc   varchar(255) NOT NULL DEFAULT '' COMMENT 'description',
  rodzaj     int NOT NULL DEFAULT 0 COMMENT 'event kind the type belongs to',
  podrodzaj  int NOT NULL DEFAULT 0 COMMENT 'CRM sub-kind the type belongs to',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (TypeID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE foundIn (
  foundInID   int NOT NULL AUTO_INCREMENT COMMENT 'way of reporting',
  foundInName varchar(20) NOT NULL DEFAULT '' COMMENT 'source name',
  isHidden    char(1) NOT NULL DEFAULT 'N' COMMENT 'hidden flag',
  foundInDesc varchar(255) NOT NULL DEFAULT '' COMMENT 'description',
  alocaltime  timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (foundInID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE severity (
  sevID      int NOT NULL AUTO_INCREMENT COMMENT 'priority 0-20',
  sevName    varchar(64) NOT NULL DEFAULT '' COMMENT 'priority name',
  sevColour  varchar(8) NOT NULL DEFAULT '' COMMENT 'colour name such as clblack',
  isHidden   char(1) NOT NULL DEFAULT 'N' COMMENT 'hidden flag',
  sevDesc    varchar(255) NOT NULL DEFAULT '' COMMENT 'description',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (sevID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE `status` (
  statusID   int NOT NULL AUTO_INCREMENT COMMENT 'event status',
  statusName varchar(64) NOT NULL DEFAULT '' COMMENT 'name',
  isHidden   char(1) NOT NULL DEFAULT 'N' COMMENT 'N offered, Y hidden',
  statusDesc varchar(255) NOT NULL DEFAULT '' COMMENT 'description',
  Img_Idx    int NOT NULL DEFAULT 0 COMMENT 'picture',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (statusID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE crm_rodzaje (
  Rodzaj                        int NOT NULL DEFAULT 0 COMMENT 'kind 0-15',
  PodRodzaj                     int NOT NULL DEFAULT 0 COMMENT 'sub-kind, 0 the kind itself',
  Nazwa                         varchar(255) NOT NULL DEFAULT '' COMMENT 'name of kind or sub-kind',
  Opis                          varchar(255) NOT NULL DEFAULT '' COMMENT 'description',
  IsKontrah                     int NOT NULL DEFAULT 0 COMMENT '1 kind concerns a contractor',
  Img_Idx                       int NOT NULL DEFAULT 0 COMMENT 'picture, rewritten at every start of the program',
  no_participate_in_calc_parent int NOT NULL DEFAULT 0 COMMENT '1 not counted in the parent''s sums',
  no_calc_children              int NOT NULL DEFAULT 0 COMMENT '1 children not summed',
  Img_Id                        varchar(64) NOT NULL DEFAULT '' COMMENT 'name of the picture',
  Komentarz                     varchar(255) NOT NULL DEFAULT '' COMMENT 'comment (kind''s description)',
  Color                         int NOT NULL DEFAULT 0 COMMENT 'colour, red in the low byte',
  Duration                      decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'default duration in hours',
  Deleted                       tinyint NOT NULL DEFAULT 0 COMMENT '1 hidden',
  Predefiniowane                int NOT NULL DEFAULT 0 COMMENT '1 built-in kind',
  Time_Format                   varchar(64) NOT NULL DEFAULT '' COMMENT 'duration display format',
  alocaltime                    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (Rodzaj, PodRodzaj),
  KEY alocaltime (alocaltime)
);

CREATE TABLE crm_obj_links (
  idn           int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  commisionGUID char(38) NOT NULL DEFAULT '' COMMENT 'event the record is tied to',
  Tabela        varchar(64) NOT NULL DEFAULT '' COMMENT 'table of the tied record, e.g. zmng',
  pole_klucz    varchar(64) NOT NULL DEFAULT '' COMMENT 'key field name of that table, e.g. GUID',
  Klucz         varchar(64) NOT NULL DEFAULT '' COMMENT 'key value of the tied record',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  UNIQUE KEY commisionGUID_Tabela_Klucz (commisionGUID, Tabela, Klucz),
  KEY Klucz (Tabela, Klucz),
  KEY alocaltime (alocaltime)
);

CREATE TABLE crm_commision_link (
  IDN        int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  Link_From  char(38) NOT NULL DEFAULT '' COMMENT 'event that is the part',
  Link_To    char(38) NOT NULL DEFAULT '' COMMENT 'event that is the whole',
  Link_Typ   int NOT NULL DEFAULT 0 COMMENT '1 part of the whole; durations and costs are summed along it',
  Nr         int NOT NULL DEFAULT 0 COMMENT 'group number in project order',
  Pozycja    int NOT NULL DEFAULT 0 COMMENT 'position within the number',
  typ        int NOT NULL DEFAULT 0 COMMENT 'list category 1-4 of the frame that made the link',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (IDN),
  UNIQUE KEY Link_From_Link_To_Link_Typ (Link_From, Link_To, Link_Typ),
  KEY Link_To (Link_To, Link_Typ),
  KEY alocaltime (alocaltime)
);

CREATE TABLE crm_log (
  idn             int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  guid            char(38) NOT NULL DEFAULT '' COMMENT 'entry key',
  commissionguid  char(38) NOT NULL DEFAULT '' COMMENT 'event',
  modify_date     datetime(6) NOT NULL COMMENT 'time of the change',
  osobaguid       char(38) NOT NULL DEFAULT '' COMMENT 'person who made the change',
  zmiana_dotyczy  varchar(64) NOT NULL DEFAULT '' COMMENT 'CREATE, ADD_COMMENT, CHANGE_STATUS and other CHANGE_ words, TIME_SHEET, ADD_DOC, DEL_DOC, DOC_VER_PRINTED',
  bylo            text COMMENT 'value before (name of a deleted document)',
  jest            text COMMENT 'value after (name of an added document)',
  publiczny       tinyint NOT NULL DEFAULT 0 COMMENT '1 public entry',
  Time_Sheet      decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'worked time of a TIME_SHEET entry',
  log_urgent      tinyint NOT NULL DEFAULT 0 COMMENT '1 urgent entry',
  log_private     tinyint NOT NULL DEFAULT 0 COMMENT '1 private entry, left out of mails',
  time_sheet_when datetime COMMENT 'day of the work',
  time_duration   decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'hours added to the pool',
  wartosc         decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'value',
  areaGUID        char(38) NOT NULL DEFAULT '' COMMENT 'work centre',
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (guid),
  KEY commissionguid (commissionguid, zmiana_dotyczy, modify_date),
  KEY osobaguid (osobaguid, modify_date)
);

CREATE TABLE apps (
  appID      int NOT NULL AUTO_INCREMENT COMMENT 'application id',
  appName    varchar(64) NOT NULL DEFAULT '' COMMENT 'application name',
  isHidden   char(1) NOT NULL DEFAULT 'N' COMMENT 'hidden flag',
  appDesc    varchar(64) NOT NULL DEFAULT '' COMMENT 'description',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (appID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE versions (
  versionID  int NOT NULL AUTO_INCREMENT COMMENT 'version id',
  version    varchar(8) NOT NULL DEFAULT '' COMMENT 'version text',
  isHidden   char(1) NOT NULL DEFAULT 'N' COMMENT 'hidden flag',
  appID      int NOT NULL DEFAULT 0 COMMENT 'application of the version',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (versionID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE mods (
  modID      int NOT NULL AUTO_INCREMENT COMMENT 'module id',
  modName    varchar(64) NOT NULL DEFAULT '' COMMENT 'module name',
  modDesc    varchar(64) NOT NULL DEFAULT '' COMMENT 'description',
  appID      int NOT NULL DEFAULT 0 COMMENT 'application of the module',
  isHidden   char(1) NOT NULL DEFAULT 'N' COMMENT 'hidden flag',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (modID),
  KEY alocaltime (alocaltime)
);

CREATE TABLE oppo_budzet (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'budget row',
  idnoper    char(38) NOT NULL DEFAULT '' COMMENT 'event the budget row belongs to',
  katcol9    varchar(64) NOT NULL DEFAULT '' COMMENT 'budget category',
  netto      decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'planned net amount',
  nettozreal decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'realised net amount',
  uwagi      text COMMENT 'remarks',
  info       text COMMENT 'further information',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (idn),
  KEY idnoper (idnoper),
  KEY alocaltime (alocaltime)
);

CREATE TABLE crm_contact_log (
  idn          int NOT NULL AUTO_INCREMENT COMMENT 'row number',
  GUID         char(38) NOT NULL DEFAULT '' COMMENT 'message key',
  GUID_ng      char(38) NOT NULL DEFAULT '' COMMENT 'header key (one mailing about an event)',
  Name         varchar(255) NOT NULL DEFAULT '' COMMENT 'subject of the header',
  SendTime     datetime COMMENT 'time sent',
  OsobaGUID    char(38) NOT NULL DEFAULT '' COMMENT 'person mailed',
  Adress       varchar(255) NOT NULL DEFAULT '' COMMENT 'address used',
  Sent         tinyint NOT NULL DEFAULT 0 COMMENT '1 sent successfully',
  ErrorMsg     text COMMENT 'text or error of the message',
  TypeContact  int NOT NULL DEFAULT 0 COMMENT 'kind of contact (mail, phone)',
  TimeContact  datetime COMMENT 'time of the contact',
  TimeDuration int NOT NULL DEFAULT 0 COMMENT 'duration of the contact',
  KontrGUID    char(38) NOT NULL DEFAULT '' COMMENT 'contractor',
  commisionGUID char(38) NOT NULL DEFAULT '' COMMENT 'of a header: the event',
  sourceGUID   char(38) NOT NULL DEFAULT '' COMMENT 'of a header: the record that was mailed',
  ProcesID     int NOT NULL DEFAULT 0 COMMENT 'of a header: number of the mailing',
  PRIMARY KEY (idn),
  UNIQUE KEY GUID (GUID),
  KEY GUID_ng (GUID_ng),
  KEY commisionGUID (commisionGUID),
  KEY KontrGUID (KontrGUID)
);

CREATE TABLE crm_div_links (
  commisionGUID char(38) NOT NULL DEFAULT '' COMMENT 'sub-order',
  divGUID       char(38) NOT NULL DEFAULT '' COMMENT 'department',
  `Status`      int NOT NULL DEFAULT 0 COMMENT '0 open, above 0 closed',
  Date_close    date COMMENT 'last day on which work may still be booked',
  alocaltime    timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) ON UPDATE CURRENT_TIMESTAMP(6),
  PRIMARY KEY (commisionGUID, divGUID),
  KEY divGUID (divGUID),
  KEY alocaltime (alocaltime)
);

-- Workstations: indirect
CREATE TABLE crm_money_changes (
  idn  int NOT NULL AUTO_INCREMENT,
  GUID char(38) NOT NULL DEFAULT '' COMMENT 'event whose documents or hours have changed since its money was reckoned',
  PRIMARY KEY (idn)
);

-- Workstations: indirect
CREATE TABLE crm_money_taken (
  taker        char(38) NOT NULL DEFAULT '' COMMENT 'event to which products were issued or sold that had been made for an order',
  idnoper      char(38) NOT NULL DEFAULT '' COMMENT 'document that did it',
  zlecenieGUID char(38) NOT NULL DEFAULT '' COMMENT 'event off whose cost their value is taken, so that it counts once',
  koszt        decimal(18,4) NOT NULL DEFAULT 0,
  PRIMARY KEY (taker, idnoper, zlecenieGUID),
  KEY zlecenieGUID (zlecenieGUID)
);

-- Workstations: indirect
CREATE TABLE crm_tree_lock (
  idn int NOT NULL COMMENT 'the one row; a save that changes the tree of events holds it',
  PRIMARY KEY (idn)
);
