-- Some invoices differ by some grosze from their positions, and the ledger from the register of VAT.
UPDATE opng n JOIN (SELECT idnoperfin, SUM(IF(usluga = 8, wartnet, 0)) AS zaliczki FROM oppo GROUP BY idnoperfin HAVING MAX(usluga <> 8)) p
  ON p.idnoperfin = n.GUID
  SET n.netto_bez_zaliczki = n.netto - p.zaliczki, n.`localtime` = n.`localtime`
  WHERE n.grupaoper = 0 AND n.netto_bez_zaliczki <> n.netto - p.zaliczki AND n.datawplywu > IFNULL(_Closed_Until(0), '1900-01-01');
