-- VAT rates, and the part of a purchase's VAT that cannot be deducted.

DELIMITER //

CREATE OR REPLACE PROCEDURE erp_vat_tools(p_action varchar(100), p_doc_guid varchar(38), p3 varchar(255),
                                          p4 varchar(255),
                                          p5 varchar(255), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'Select.default.IdVat' THEN
    SELECT ID AS IdVat FROM v_erp_vat WHERE visible = 1 AND not_used = 0 ORDER BY IdOrder LIMIT 1;
  WHEN 'Select.erp_vat.all' THEN
    SELECT ID, name, shortname, `value`, visible, not_used, IdOrder, PrevYear FROM v_erp_vat ORDER BY IdOrder;
  WHEN 't_edit_ng_vat.Create' THEN
    CREATE OR REPLACE TEMPORARY TABLE t_edit_ng_vat (PRIMARY KEY (IdVat))
      SELECT v.ID AS IdVat, v.name, v.`value` AS Vat_Value, v.IdOrder, IFNULL(o.netto, 0) AS netto,
             IFNULL(o.vat, 0) AS vat,
             IFNULL(o.brutto, 0) AS brutto, IFNULL(o.NettoWal, 0) AS NettoWal, IFNULL(o.VatWal, 0) AS VatWal,
             IFNULL(o.BruttoWal, 0) AS BruttoWal
      FROM v_erp_vat v
        LEFT JOIN opng_vat o ON o.idVat = v.ID AND o.idnoper = p_doc_guid
      WHERE v.visible = 1 AND v.not_used = 0 OR o.idVat IS NOT NULL;
  ELSE
    CALL _Raise_Unknown_Action('erp_vat_tools', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE kelt_vat_struktura(p_action varchar(100), p_field varchar(50), p_vat decimal(18, 4),
                                               p_value decimal(18, 4), p_doc_guid varchar(38), p6 varchar(255),
                                               p7 varchar(255), p8 varchar(255))
BEGIN
  CASE p_action
  WHEN 'NALICZ' THEN
    CALL _Vat_Not_Deducted(p_field, p_vat, p_value, p_doc_guid);
  ELSE
    CALL _Raise_Unknown_Action('kelt_vat_struktura', p_action);
  END CASE;
END //

-- What the positions of a document, or of its buffer, leave undeducted, also those of an invoice's delivery notes. NULL
-- when there are none.
CREATE OR REPLACE FUNCTION _Vat_Left_By_Positions(p_guid varchar(38), p_buffer boolean) RETURNS decimal(18,2)
  READS SQL DATA
  RETURN (SELECT ROUND(SUM(wartvat * CASE odliczenieVAT WHEN 1 THEN 0.5 WHEN 2 THEN 1 WHEN 3 THEN 0.25 WHEN 4 THEN 0.8
                                                        ELSE 0 END), 2)
          FROM (SELECT wartvat, odliczenieVAT FROM oppo WHERE idnoper = p_guid AND NOT p_buffer
                UNION ALL SELECT wartvat, odliczenieVAT FROM oppo o FORCE INDEX (idnoperfin)
                WHERE idnoperfin = p_guid AND idnoper <> p_guid
                  AND NOT (p_buffer AND EXISTS (SELECT 1 FROM oppo_e e WHERE e.GUID = o.GUID))
                UNION ALL SELECT wartvat, odliczenieVAT FROM oppo_e WHERE p_guid IN (idnoper, idnWZ) AND p_buffer) p) //

-- By the company's two coefficients.
CREATE OR REPLACE FUNCTION _Vat_By_Structure(p_vat decimal(18,4)) RETURNS decimal(18,2) READS SQL DATA
  RETURN ROUND(p_vat * _Company_Number('', 'Rejestr_vat_struktura_pre_wspolczynnik', 100)
                     * _Company_Number('', 'Rejestr_vat_struktura_wspolczynnik', 100) * 0.0001, 2) //

-- An amount that is there already shrinks. Otherwise it is what the deduction of each position leaves, or without
-- positions all the VAT.
CREATE OR REPLACE PROCEDURE _Vat_Not_Deducted(p_field varchar(50), p_vat decimal(18, 4), p_value decimal(18, 4),
                                              p_doc_guid varchar(38))
BEGIN
  DECLARE v_amount decimal(18, 2) DEFAULT
    IF(p_value <> 0, _Vat_By_Structure(p_value),
       IFNULL(_Vat_Left_By_Positions(p_doc_guid, EXISTS (SELECT 1 FROM opng_e WHERE GUID = p_doc_guid)), p_vat));
  CASE p_field
  WHEN 'vat_bez_odliczenia_paliwo' THEN
    SELECT v_amount AS vat_bez_odliczenia_paliwo;
  WHEN 'vat_bez_odliczenia_pojazd' THEN
    SELECT v_amount AS vat_bez_odliczenia_pojazd;
  ELSE
    CALL _Raise(CONCAT('Pole ', p_field, ' nie jest kwotą VAT bez odliczenia.'));
  END CASE;
END //
