-- After: 2026-12-28-loading-is-no-advance
-- It was added to the value of the goods that it is paid for.
CREATE OR REPLACE TEMPORARY TABLE t_advances AS
  SELECT P.idnNG, P.idnvat, SUM(P.wartnet) AS net, SUM(P.wartvat) AS tax, SUM(P.wartbrt) AS gross, SUM(P.WartnetWal) AS net_abroad
  FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja
  WHERE P.usluga = 8 AND P.GUID NOT IN (SELECT GUID FROM v_zmpo_liczone) GROUP BY P.idnNG, P.idnvat;
UPDATE zmng_vat v JOIN t_advances a ON a.idnNG = v.idnNG AND a.idnvat = v.IdVat
  SET v.netto = v.netto - a.net, v.vat = v.vat - a.tax, v.brutto = v.brutto - a.gross;
UPDATE zmng n JOIN (SELECT idnNG, SUM(net) AS net, SUM(tax) AS tax, SUM(gross) AS gross, SUM(net_abroad) AS net_abroad FROM t_advances GROUP BY idnNG) a
    ON a.idnNG = n.GUID
  SET n.netto = n.netto - a.net, n.vat = n.vat - a.tax, n.brutto = n.brutto - a.gross, n.nettowal = n.nettowal - a.net_abroad;
DROP TEMPORARY TABLE t_advances;
