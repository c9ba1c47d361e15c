-- Accounting enters the invoice itself, and the book of revenue and expenses had it twice.
UPDATE operdoc SET KPR = 0 WHERE rodzaj = 104 AND KPR = 13;
UPDATE opng SET kolumnaKPR = 0, `localtime` = `localtime` WHERE rodzaj = 104 AND kolumnaKPR = 13;
