-- What goes along with a document: the detailed list behind an invoice, what was weighed, the office's labels.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_fv_spec(p_action varchar(100), p_guid varchar(38), p3 varchar(255),
                                            p4 varchar(255), p_part varchar(5))
  CASE p_action
  WHEN 'SPEC1' THEN -- the goods of an invoice, with their orders and delivery notes
    SELECT nr AS pozycje, towrsymb, towrnazwa, pkwiu, pcn, nr_wz, data_wz, nrzamw, Jednostka, ilosc, waga, wartnet
    FROM (SELECT P.*, ROW_NUMBER() OVER (ORDER BY P.data_wz, P.idn_wz, P.LP, P.GUID) AS nr FROM v_print_oppo P
          WHERE P.idnoper = p_guid OR P.idnWZ = p_guid) p
    WHERE usluga <= 0 AND ilosc <> 0 ORDER BY nr;
  WHEN 'SPEC2' THEN
    SELECT Jednostka, COUNT(*) AS pozycji, SUM(ilosc) AS ilosc, SUM(waga) AS waga, SUM(wartnet) AS wartnet
    FROM v_print_packed WHERE idnoper = p_guid OR idnWZ = p_guid
    GROUP BY Jednostka ORDER BY Jednostka;
  WHEN 'SPEC15' THEN -- the label of a document in the office's binders
    CALL _Office_Label(p_guid, FALSE);
  WHEN 'SPEC30' THEN -- the same with the number in the register
    CALL _Office_Label(p_guid, TRUE);
  WHEN 'SPEC29' THEN
    CALL _Weighing_Specification(p_guid, p_part);
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_fv_spec', p_action);
  END CASE //

CREATE OR REPLACE PROCEDURE _Office_Label(p_guid varchar(38), p_numbered tinyint)
  SELECT CASE grupaoper WHEN 2 THEN nrdokmag WHEN 6 THEN nrdokkas ELSE nrdokfin END AS nr,
         IF(p_numbered, CONCAT(idn), '') AS nr_rejestru, datawystaw, datawplywu, kontrnazwa
  FROM opng WHERE GUID = p_guid //

-- What was weighed for a document: its header, the weighings, their sums by goods.
CREATE OR REPLACE PROCEDURE _Weighing_Specification(p_guid varchar(38), p_part varchar(5))
  CASE p_part
  WHEN '1' THEN
    SELECT o.GUID, IF(o.grupaoper = 2, o.nrdokmag, o.nrdokfin) AS nrwewn, o.datawystaw, k.nazwa AS kontrahent, k.nip
    FROM opng o LEFT JOIN kontrah k ON k.GUID = o.kontrGUID
    WHERE o.GUID = p_guid;
  WHEN '2' THEN
    SELECT w.IDN, w.Created_At, w.Nr_rej, w.kierowca, t.symbol, t.Nazwa AS nazwa, w.waga_brutto, w.waga_tara,
           w.waga_netto, w.uwagi
    FROM wazenia_po w LEFT JOIN TowrNg t ON t.GUID = w.idntowr
    WHERE w.opngGUID = p_guid AND w.State <> 'CANCEL'
    ORDER BY w.Created_At, w.IDN;
  WHEN '3' THEN
    SELECT t.symbol, t.Nazwa AS nazwa, COUNT(*) AS ile, SUM(w.waga_netto) AS waga_netto
    FROM wazenia_po w LEFT JOIN TowrNg t ON t.GUID = w.idntowr
    WHERE w.opngGUID = p_guid AND w.State <> 'CANCEL'
    GROUP BY w.idntowr ORDER BY t.symbol;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_fv_spec', CONCAT('SPEC29 ', p_part));
  END CASE //

DELIMITER ;
