-- Which document settles which.

CREATE TABLE rozrach (
  idn        int NOT NULL AUTO_INCREMENT COMMENT 'settlement number',
  idnoper    char(38) NOT NULL DEFAULT '' COMMENT 'document settled',
  idnoper2   char(38) NOT NULL DEFAULT '' COMMENT 'document that settles it',
  kwota      decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'amount in home currency, signed like the side',
  kwotawal   decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'settled amount in currency',
  odsetki    decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'interest',
  data       date COMMENT 'day of the settlement',
  osobaGUID  char(38) NOT NULL DEFAULT '' COMMENT 'person who settled',
  platnikGUID char(38) NOT NULL DEFAULT '' COMMENT 'who paid for the document settled when that was done',
  alocaltime timestamp(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6) COMMENT 'when the pair was first settled',
  PRIMARY KEY (idn),
  KEY idnoper (idnoper),
  KEY idnoper2 (idnoper2),
  KEY data (data),
  KEY alocaltime (alocaltime)
);
