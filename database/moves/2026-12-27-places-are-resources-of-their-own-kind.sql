-- Places were kept among the rates.
UPDATE erp_resources SET Res_Type = 'PL' WHERE TableName = 'erp_area_nodes' AND Res_Type = 'W';
UPDATE slowniki_pierwotne SET DisplayValue = 'stawki robocizny'
WHERE Slownik_GUID = 'RESOURCE_TYPE' AND `Value` = 'W' AND DisplayValue = 'stawki i gniazda';
UPDATE slowniki_pierwotne SET DisplayValue = 'miejsca i gniazda'
WHERE Slownik_GUID = 'RESOURCE_TYPE' AND `Value` = 'PL' AND DisplayValue = 'lista płac';
