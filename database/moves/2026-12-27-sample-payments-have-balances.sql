-- The sample company's payments once stood in reports without balances. These have its keys; its files write them anew.
CREATE OR REPLACE TEMPORARY TABLE old_payments (PRIMARY KEY (GUID)) AS
  SELECT GUID FROM opng WHERE grupaoper IN (6, 9) AND GUID RLIKE '^[{]D[235]000000-0000-4000-';
DELETE r FROM rozrach r JOIN old_payments p ON p.GUID IN (r.idnoper, r.idnoper2);
DELETE n FROM opng n JOIN old_payments p ON p.GUID = n.GUID;
DROP TEMPORARY TABLE old_payments;
