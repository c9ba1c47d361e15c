-- Who sees a contractor, and how he is found.

DELIMITER //

-- Whether the person at this connection sees the records of an access group.
CREATE OR REPLACE FUNCTION _Sees_Group(p_group varchar(38)) RETURNS tinyint READS SQL DATA
  RETURN EXISTS (SELECT 1 FROM grupy_osob WHERE grupaGUID = p_group AND osobaGUID = @session.CurrOsobaGUID)
      OR EXISTS (SELECT 1 FROM osoby WHERE GUID = @session.CurrOsobaGUID AND administrator = 1) //

-- Every word must occur in the symbol, name, tax number, street, town or contacts.
CREATE OR REPLACE PROCEDURE kontr_search(p1 varchar(255), p_words varchar(255), p3 varchar(255), p4 varchar(255))
BEGIN
  WITH words AS (
    SELECT DISTINCT SUBSTRING_INDEX(SUBSTRING_INDEX(p_words, ' ', seq), ' ', -1) AS word FROM seq_1_to_128
  ), media AS (
    SELECT kontrGUID,
           CAST(GROUP_CONCAT(adres ORDER BY priorytet DESC, typ_medium SEPARATOR ', ') AS CHAR(500)) AS adresy
    FROM kontakty WHERE kontrGUID <> '' AND nieaktywny = 0 GROUP BY kontrGUID
  )
  SELECT K.GUID, K.Symbol AS symbol, K.nazwa, K.nip, K.ulica AS Ulica, K.NazwaMiasta, m.adresy AS Kontakty, K.`status`,
         P.Symbol AS symbPlatnika, K.platnikGUID IN (K.GUID, '') AS IsPlatnik, K.Blokujsprzedaz
  FROM kontrah K LEFT JOIN media m ON m.kontrGUID = K.GUID LEFT JOIN kontrah P ON P.GUID = K.platnikGUID
  WHERE K.deleted = 0
    AND NOT EXISTS (SELECT 1 FROM words w
                    WHERE LOCATE(w.word, CONCAT_WS(' ', K.Symbol, K.nazwa, K.nip, K.ulica, K.NazwaMiasta, m.adresy)) = 0
                      AND (K.nip = '' OR LOCATE(REPLACE(w.word, '-', ''), K.nip) = 0))
    AND (SELECT _Sees_Group(K.ugrpGUID))
  ORDER BY K.Symbol;
END //

DELIMITER ;
