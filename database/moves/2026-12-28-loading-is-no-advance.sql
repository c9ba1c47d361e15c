-- Services whose symbol only begins like that of an advance were taken for one, and their revenue stood in no book.
UPDATE opng n JOIN (
    SELECT p.idnoperfin, SUM(p.wartnet) AS netto FROM oppo p JOIN TowrNg g ON g.GUID = p.idntowr
    WHERE p.usluga = 8 AND g.usluga = 1 AND g.symbol NOT REGEXP '^Zal(iczk|[^[:alpha:]]|$)' GROUP BY p.idnoperfin) s ON s.idnoperfin = n.GUID
  SET n.netto_bez_zaliczki = n.netto_bez_zaliczki + s.netto, n.`localtime` = n.`localtime` WHERE n.grupaoper = 0;
UPDATE oppo p JOIN TowrNg g ON g.GUID = p.idntowr SET p.usluga = 1, p.`localtime` = p.`localtime`
  WHERE p.usluga = 8 AND g.usluga = 1 AND g.symbol NOT REGEXP '^Zal(iczk|[^[:alpha:]]|$)';
UPDATE zmpo p JOIN TowrNg g ON g.GUID = p.idntowr SET p.usluga = 1, p.`localtime` = p.`localtime`
  WHERE p.usluga = 8 AND g.usluga = 1 AND g.symbol NOT REGEXP '^Zal(iczk|[^[:alpha:]]|$)';
