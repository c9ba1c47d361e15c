-- What was weighed for a document: its header, the weighings, their sums by goods.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_fv_spec(p_action varchar(100), p_guid varchar(38), p3 varchar(255),
                                            p4 varchar(255), p_part varchar(5))
BEGIN
  IF p_action <> 'SPEC29' OR p_part NOT IN ('1', '2', '3') THEN
    CALL _Raise_Unknown_Action('fr_kelt_fv_spec', CONCAT(p_action, ' ', p_part));
  END IF;
  IF p_part = '1' THEN
    SELECT o.GUID, o.nrwewn, o.datawystaw, k.nazwa AS kontrahent, k.nip
    FROM opng o LEFT JOIN kontrah k ON k.GUID = o.kontrGUID
    WHERE o.GUID = p_guid;
  ELSEIF p_part = '2' THEN
    SELECT w.IDN, w.Created_At, w.Nr_rej, w.kierowca, t.symbol, t.Nazwa AS nazwa, w.waga_brutto, w.waga_tara,
      w.waga_netto, w.uwagi
    FROM wazenia_po w LEFT JOIN TowrNg t ON t.GUID = w.idntowr
    WHERE w.opngGUID = p_guid AND w.State <> 'CANCEL'
    ORDER BY w.Created_At, w.IDN;
  ELSE
    SELECT t.symbol, t.Nazwa AS nazwa, COUNT(*) AS ile, SUM(w.waga_netto) AS waga_netto
    FROM wazenia_po w LEFT JOIN TowrNg t ON t.GUID = w.idntowr
    WHERE w.opngGUID = p_guid AND w.State <> 'CANCEL'
    GROUP BY w.idntowr ORDER BY t.symbol;
  END IF;
END //

DELIMITER ;
