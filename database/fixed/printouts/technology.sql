-- The statements of construction, technology and the shop floor all stand on one sheet. A company's own template stays.
INSERT INTO system_files (GUID, FileName, Type) VALUES ('ZestawienieZlecenia.fr3', 'ZestawienieZlecenia.fr3', 'PRN')
ON DUPLICATE KEY UPDATE Type = 'PRN';

INSERT INTO rep_sekcje (scenario, lp, file, Params)
  SELECT GUID, 1, 'ZestawienieZlecenia.fr3', 'NoStopka=1\nDomysleMarginesy=1' FROM rep_scenariusze WHERE GUID REGEXP '^P?R_TO[BP]_|^PR_ZEST_|^PL_CP_'
ON DUPLICATE KEY UPDATE file = IF(rep_sekcje.file = '', VALUES(file), rep_sekcje.file);
