-- What is shown beside a contractor left out what somebody else pays for him.
UPDATE olap_funkcje SET sql_text = REPLACE(sql_text, 'FROM opng WHERE platnikGUID = ? AND rozrachunek = 1',
  'FROM (WITH k AS (SELECT GUID FROM kontrah WHERE GUID = ?) SELECT GUID FROM k UNION SELECT _Payer_Of(GUID) FROM k) p JOIN opng o ON o.platnikGUID = p.GUID
WHERE rozrachunek = 1')
WHERE ID = 'K_NALEZNOSCI';
