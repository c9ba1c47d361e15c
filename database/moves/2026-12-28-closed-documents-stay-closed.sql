-- Closed documents were called printed, and like cancelled ones could still be changed. What a company has set itself stays.
UPDATE slowniki_pierwotne SET DisplayValue = 'Zamknięta' WHERE Slownik_GUID = 'OperStatus' AND `Value` = '3' AND DisplayValue = 'Drukowana';
UPDATE slowniki_pierwotne SET ParamExtra = 'NoEdit' WHERE Slownik_GUID = 'OperStatus' AND DisplayValue IN ('Zamknięta', 'Anulowana') AND ParamExtra = '';
