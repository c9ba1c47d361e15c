-- A price is of a known class and currency, and not below zero.
SELECT guid, klasa, waluta, cena FROM cennik
WHERE klasa NOT IN (SELECT idn FROM klasycen) OR waluta NOT IN (SELECT IDN FROM waluty) OR cena < 0
  OR Cena_promocyjna < 0;

-- An offer is for known goods and a known contractor, in a known currency.
SELECT GUID, idntowr, kontrGUID FROM oferty
WHERE idntowr NOT IN (SELECT GUID FROM TowrNg) OR kontrGUID NOT IN (SELECT GUID FROM kontrah)
   OR waluta NOT IN (SELECT IDN FROM waluty);

-- A discount of the matrix names known goods, contractors and price classes, and gives away no more than all.
SELECT GUID, GuidT, GuidK, cennik, procent FROM matrab
WHERE GuidT <> '' AND GuidT NOT IN (SELECT GUID FROM TowrNg) OR GuidK <> '' AND GuidK NOT IN (SELECT GUID FROM kontrah)
   OR cennik NOT IN (SELECT idn FROM klasycen) OR procent > 100;

-- A discount by classes is for a class of goods and a class of contractors, on a known price class.
SELECT klasarabattowar, klasarabatkontrah FROM tabrabat
WHERE klasarabattowar NOT IN (SELECT idn FROM klasyrabatowe WHERE typ = 'T')
   OR klasarabatkontrah NOT IN (SELECT idn FROM klasyrabatowe WHERE typ = 'K')
   OR cennik NOT IN (SELECT idn FROM klasycen) OR procent > 100;
