-- What had gone back to a supplier before his invoice came was left out when a correction made the rest cheaper.
DELIMITER //
BEGIN NOT ATOMIC
  START TRANSACTION;
  FOR document IN (SELECT DISTINCT v.idnoper FROM v_oppo_wycena v LEFT JOIN oppo_wycena w ON w.idn = v.idn
                   WHERE w.idn IS NULL OR w.sposob <> v.sposob) DO
    CALL _Ng_After_Apply(document.idnoper);
  END FOR;
  COMMIT;
END //
DELIMITER ;
