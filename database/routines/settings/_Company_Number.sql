DELIMITER //

-- A setting of the company that is a number or a yes-or-no, as it holds this year.
CREATE OR REPLACE FUNCTION _Company_Number(p_path varchar(255), p_key varchar(255), p_default decimal(18, 6))
  RETURNS decimal(18, 6) DETERMINISTIC READS SQL DATA
  RETURN IFNULL((SELECT CASE IdVal WHEN 3 THEN ValueI WHEN 5 THEN ValueB <> 0 WHEN 6 THEN ValueN END
                 FROM IReg
                 WHERE idpath = CONCAT_WS('\\', 'Ovra\\SYSTEM\\VEROLAN', NULLIF(p_path, ''))
                   AND idkey = p_key AND Rok IN (0, YEAR(CURRENT_DATE))
                 ORDER BY Rok DESC LIMIT 1), p_default) //
