-- The hall in Gorzów has cost the hours booked on its cards, material, transport and the goods of an invoice, and earned that invoice.
-- After: contracts, documents
CREATE OR REPLACE TEMPORARY TABLE of_order AS
  SELECT MAX(n.GUID) AS GUID FROM opng n JOIN kontrah k ON k.GUID = n.KontrGUID
  WHERE n.GUID LIKE '{D0%' AND (n.rodzaj = 1 AND k.Symbol = 'WIELBUD' OR n.rodzaj = 23 AND n.opis = 'Transport konstrukcji')
    AND NOT EXISTS (SELECT 1 FROM opng WHERE zlecenieGUID <> '')
  GROUP BY n.rodzaj;
INSERT INTO of_order SELECT MAX(GUID) FROM opng WHERE GUID LIKE '{D0%' AND rodzaj = 11 AND NOT EXISTS (SELECT 1 FROM opng WHERE zlecenieGUID <> '');
UPDATE of_order o JOIN opng n ON n.GUID = o.GUID SET n.zlecenieGUID = (SELECT GUID FROM zlec WHERE nr_zlecenia = 'Z-101/1');
DROP TEMPORARY TABLE of_order;
