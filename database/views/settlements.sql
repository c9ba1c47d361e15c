-- What is owed and what has been paid. Amounts are signed: above 0 what others owe the company or it has paid them,
-- below 0 what it owes them or they have paid.
CREATE OR REPLACE VIEW v_rozrachunki AS
  SELECT O.GUID, O.idn, O.rodzaj, O.grupaoper, O.Tymczasowa, O.ugrpGUID, O.deleted, O.`localtime`, O.KontrGUID,
         O.platnikGUID, O.datawystaw, O.datasprzed, O.datawplywu, O.dataplatnosci, O.datarozliczenia, O.sposobplatn,
         O.opis,
         O.nrkasy, O.nrraportu, O.nierozliczony, O.gruparozrach, O.Waluta_rozliczen, O.Is_RO, O.CWN,
         CASE O.grupaoper WHEN 6 THEN O.nrdokkas WHEN 9 THEN O.nrraportu ELSE O.nrdokfin END AS Numer,
         IF(O.CWN, O.CKwota, -O.CKwota) AS CKwota, O.CRozliczone,
         IF(O.CWN, O.CKwota, -O.CKwota) - O.CRozliczone AS CPozostalo,
         IF(O.CWN, O.CKwotaWal, -O.CKwotaWal) AS CKwotaWal, O.CRozliczoneWal,
         IF(O.CWN, O.CKwotaWal, -O.CKwotaWal) - O.CRozliczoneWal AS CPozostaloWal,
         -- A payment is never late, nor is a draft.
         IF(O.grupaoper IN (6, 9) OR O.Tymczasowa <> 0, NULL, DATEDIFF(CURRENT_DATE, O.dataplatnosci)) AS Dni
  FROM opng O
  WHERE O.rozrachunek = 1;

-- What is asked for and can be settled. Nobody owes a draft: money that pays it would be gone.
CREATE OR REPLACE VIEW v_rozrachunki_otwarte AS
  SELECT R.* FROM v_rozrachunki R WHERE R.deleted = 0 AND R.CPozostalo <> 0 AND R.Tymczasowa = 0;

-- Money of cash desks (grupaoper 6) and own bank accounts (9). Each report begins with its opening balance; that of a
-- cash desk (22) has its sign, while an overdrawn bank account has a kind of its own (63).
CREATE OR REPLACE VIEW v_kasa_bank AS
  SELECT O.GUID, O.idn, O.rodzaj, O.grupaoper, O.nrkasy, O.nrraportu, O.datawystaw, O.deleted,
         O.rodzaj IN (22, 38, 63) AS bilans,
         CASE WHEN O.rodzaj = 22 THEN O.zaplacono WHEN O.rodzaj IN (20, 36, 38) THEN ABS(O.zaplacono)
              ELSE 0 END AS wplata,
         IF(O.rodzaj IN (21, 37, 63), ABS(O.zaplacono), 0) AS wyplata
  FROM opng O
  WHERE O.grupaoper IN (6, 9) AND O.deleted = 0;
