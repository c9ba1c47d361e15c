CREATE OR REPLACE VIEW v_pim_media_types AS
  SELECT CAST(`Value` AS SIGNED) AS ID, DisplayValue AS Description
  FROM slowniki_pierwotne
  WHERE Slownik_GUID = 'pim_media_types';

CREATE OR REPLACE VIEW v_pim_media_examples AS
  SELECT LEFT(lp, 3) AS ID_Example, DisplayValue AS Descryption_Example, CAST(ParamExtra AS SIGNED) AS ID_Media,
         DisplayValue AS Descryption, param1 AS media_notify, param2 AS media_notify_code,
         CAST(param3 AS SIGNED) AS ImgIdx, param4 AS ex_media_TAB
  FROM slowniki_pierwotne
  WHERE Slownik_GUID = 'pim_media_examples';
