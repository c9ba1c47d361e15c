-- The value of stock. Only the routines of routines/documents/valuation.sql write these tables.

CREATE TABLE oppo_wycena (
  idntowr     char(38) NOT NULL DEFAULT '' COMMENT 'goods',
  kolejnosc   bigint NOT NULL DEFAULT 0 COMMENT 'place in the order of valuation: datawplywu, then idn',
  idn         int NOT NULL DEFAULT 0 COMMENT 'the position (oppo), as it was when it was last valued',
  idnoper     char(38) NOT NULL DEFAULT '' COMMENT 'its document',
  zmagazynu   int NOT NULL DEFAULT 0 COMMENT 'warehouse in which it is an issue, 0 none',
  domagazynu  int NOT NULL DEFAULT 0 COMMENT 'warehouse in which it is a delivery, 0 none',
  ilosc       decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'quantity without its sign',
  sposob      tinyint NOT NULL DEFAULT 0 COMMENT '0 goes at cost, 1 a purchase with a value of its own, 2 corrects a purchase',
  zrodlo      int NOT NULL DEFAULT 0 COMMENT 'position that it claims, returns or corrects, 0 none',
  wartnet     decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'value of a purchase, difference of its correction, else 0',
  koszt       decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'what it took out of zmagazynu',
  wartosc     decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'what it brought into domagazynu',
  iloscpozost decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'quantity left of the delivery',
  wartpozost  decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'value left of the delivery',
  otwarta     tinyint NOT NULL DEFAULT 0 COMMENT '1 something is left of the delivery',
  PRIMARY KEY (idn),
  KEY kolejnosc (idntowr, kolejnosc),
  KEY otwarta (otwarta, idntowr, domagazynu, kolejnosc),
  KEY zakupy (sposob, idntowr, kolejnosc),
  KEY idnoper (idnoper),
  KEY zrodlo (zrodlo)
);

-- Which issue used which delivery.
CREATE TABLE oppo_rozchody (
  rozchod int NOT NULL DEFAULT 0 COMMENT 'issuing position (oppo.idn)',
  dostawa int NOT NULL DEFAULT 0 COMMENT 'delivering position (oppo.idn); 0 a shortage that nothing has covered yet',
  idntowr char(38) NOT NULL DEFAULT '' COMMENT 'goods',
  magazyn int NOT NULL DEFAULT 0 COMMENT 'warehouse',
  ilosc   decimal(18,6) NOT NULL DEFAULT 0 COMMENT 'quantity taken',
  wartosc decimal(18,4) NOT NULL DEFAULT 0 COMMENT 'its value',
  PRIMARY KEY (rozchod, dostawa),
  KEY dostawa (dostawa, idntowr, magazyn)
);
