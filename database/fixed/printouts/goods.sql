-- Printouts of goods: what they are called, their templates, their sections, and where they are offered.
INSERT INTO rep_scenariusze (GUID, nazwa, Prezenter) VALUES
  ('CENNIK', 'Cennik', '')
ON DUPLICATE KEY UPDATE GUID = rep_scenariusze.GUID;

INSERT INTO system_files (GUID, FileName, Type) VALUES
  ('ArkuszSpisowy.fr3', 'ArkuszSpisowy.fr3', 'PRN'),
  ('Cennik.fr3', 'Cennik.fr3', 'PRN'),
  ('KartyZaladunkowe.fr3', 'KartyZaladunkowe.fr3', 'PRN'),
  ('KsiegaBydla.fr3', 'KsiegaBydla.fr3', 'PRN'),
  ('ListaProdukcyjna.fr3', 'ListaProdukcyjna.fr3', 'PRN'),
  ('Paczka.fr3', 'Paczka.fr3', 'PRN'),
  ('PaskiProdukcyjne.fr3', 'PaskiProdukcyjne.fr3', 'PRN'),
  ('PlanProdAkwizytor.fr3', 'PlanProdAkwizytor.fr3', 'PRN'),
  ('PlanProdMagazyn.fr3', 'PlanProdMagazyn.fr3', 'PRN'),
  ('Receptura.fr3', 'Receptura.fr3', 'PRN'),
  ('SrodekTrwalyHistoria.fr3', 'SrodekTrwalyHistoria.fr3', 'PRN'),
  ('SrodekTrwalyKarta.fr3', 'SrodekTrwalyKarta.fr3', 'PRN'),
  ('SrodekTrwalyNalepki.fr3', 'SrodekTrwalyNalepki.fr3', 'PRN'),
  ('TowrCechy.fr3', 'TowrCechy.fr3', 'PRN'),
  ('TowrNalepki.fr3', 'TowrNalepki.fr3', 'PRN'),
  ('TowrStany.fr3', 'TowrStany.fr3', 'PRN'),
  ('UwagiInstancji.fr3', 'UwagiInstancji.fr3', 'PRN')
ON DUPLICATE KEY UPDATE Type = 'PRN';

-- A section that was waiting for its template gets it; the company's own stays.
INSERT INTO rep_sekcje (scenario, lp, file, ips_guid, Opis, Params) VALUES
  ('CENNIK', 1, 'Cennik.fr3', '{C0000000-0000-4000-8000-000000000001}', 'Cennik',
   'UniversalOne_SQL=SQL2\nUniversalOne_Name=frDBCennik\nNoStopka=1'),
  ('TOWR_NALEPKI_TW', 1, 'TowrNalepki.fr3', '', '', 'NoStopka=1\nDomysleMarginesy=1'),
  ('TOWR_NALEPKI', 1, 'TowrNalepki.fr3', '', '', 'NoStopka=1\nDomysleMarginesy=1'),
  ('TOWR_NALEPKI_ZMNG', 1, 'TowrNalepki.fr3', '', '', 'NoStopka=1\nDomysleMarginesy=1'),
  ('Kelt_CECHY_TOWR', 1, 'TowrCechy.fr3', '', '', 'NoStopka=1'),
  ('TW_SZCZRAPTOWMAG', 1, 'TowrStany.fr3', '', '', 'NoStopka=1'),
  ('STPRN_TW_ARKUSZ_SPISOWY', 1, 'ArkuszSpisowy.fr3', '', '', 'NoStopka=1'),
  ('STPRN_ST_ARKUSZ_SPISOWY', 1, 'ArkuszSpisowy.fr3', '', '', 'NoStopka=1'),
  ('STPRN_OP_ARKUSZ_SPISOWY', 1, 'ArkuszSpisowy.fr3', '', '', 'NoStopka=1'),
  ('Kelt_ALERTYINSTANCJI', 1, 'UwagiInstancji.fr3', '', '', 'NoStopka=1'),
  ('STPRN_PACZKI', 1, 'Paczka.fr3', '', '', 'NoStopka=1\nDomysleMarginesy=1'),
  ('HOD_KSREJBYD', 1, 'KsiegaBydla.fr3', '', '', 'NoStopka=1'),
  ('STPRN_ST_KARTA_SR_TRW', 1, 'SrodekTrwalyKarta.fr3', '', '', 'NoStopka=1'),
  ('ST_KARTAST02', 1, 'SrodekTrwalyHistoria.fr3', '', '', 'NoStopka=1'),
  ('ST_NALEPKI', 1, 'SrodekTrwalyNalepki.fr3', '', '', 'NoStopka=1\nDomysleMarginesy=1'),
  ('ST_NALEPKI_SERYJNIE', 1, 'SrodekTrwalyNalepki.fr3', '', '', 'NoStopka=1\nDomysleMarginesy=1'),
  ('ST_PRN_LABEL', 1, 'SrodekTrwalyNalepki.fr3', '', '', 'NoStopka=1\nDomysleMarginesy=1'),
  ('ST_PRN_LABELS', 1, 'SrodekTrwalyNalepki.fr3', '', '', 'NoStopka=1\nDomysleMarginesy=1'),
  ('STPRN_PASKI_PROD', 1, 'PaskiProdukcyjne.fr3', '', '', 'NoStopka=1'),
  ('STPRN_PASKI_PROD_GUID', 1, 'PaskiProdukcyjne.fr3', '', '', 'NoStopka=1'),
  ('CALL_PASKI_PROD', 1, 'PaskiProdukcyjne.fr3', '', '', 'NoStopka=1'),
  ('PR_CALL_PLANPRODMAG', 1, 'KartyZaladunkowe.fr3', '', '', 'NoStopka=1'),
  ('PR_PLANPRODMAG', 1, 'PlanProdMagazyn.fr3', '', '', 'NoStopka=1'),
  ('PR_PLANPRODAKWIZYTOR', 1, 'PlanProdAkwizytor.fr3', '', '', 'NoStopka=1'),
  ('PR_LISTAPRODUKCYJNA', 1, 'ListaProdukcyjna.fr3', '', '', 'NoStopka=1'),
  ('CALL_RECEPTURY', 1, 'Receptura.fr3', '', '', 'NoStopka=1')
ON DUPLICATE KEY UPDATE file = IF(rep_sekcje.file = '', VALUES(file), rep_sekcje.file);

INSERT INTO sys_menu (GUID, miejsceguid, scenario, caption, lp)
WITH entries (place, scenario, caption, lp) AS (VALUES
  ('T_BROWSER', 'CENNIK', 'Cennik', 5)
)
SELECT CONCAT('{', UPPER(UUID()), '}'), e.* FROM entries e
WHERE NOT EXISTS (SELECT 1 FROM sys_menu m WHERE m.miejsceguid = e.place AND m.scenario = e.scenario);

-- Statements and questions of the sections that bring their own data.
INSERT INTO ips_ng (guid, nazwa, no_ips, data_sql) VALUES
  ('{C0000000-0000-4000-8000-000000000001}', 'Cennik', 1,
'SELECT REPLACE(SUBSTRING(t.TreeNode, 3), "|", " – ") AS grupa, t.symbol, t.Nazwa AS nazwa, j.Nazwa AS jm,
  v.shortname AS vat, ROUND(c.net, 2) AS cena, IF(t.kod_kreskowy REGEXP "^([0-9]{8}|[0-9]{12,13})$", t.kod_kreskowy, "") AS ean
FROM TowrNg t
  JOIN v_prices c ON c.idntowr = t.GUID AND c.czyzakup = 0 AND c.klasa = _Company_Number("OPNGINFOPATH", "Domyslna_klasa_cen", 1) AND c.waluta = 0
  LEFT JOIN Jednostki j ON j.idn = t.jednostka
  LEFT JOIN erp_vat v ON v.country_code = "PL" AND v.ID = t.vat
WHERE t.deleted = 0 AND _Sees_Group(t.ugrpGUID) AND t.promocja_status <> 2 AND LOCATE(#grupa#, t.TreeNode) > 0
ORDER BY t.TreeNode, t.symbol')
ON DUPLICATE KEY UPDATE guid = ips_ng.guid;

INSERT INTO ips_params (guid_ng, lp, nazwa, parametr)
WITH questions (guid_ng, lp, nazwa, parametr) AS (VALUES
  ('{C0000000-0000-4000-8000-000000000001}', 1, 'Grupa towarów (puste pole: wszystkie)', 'grupa')
)
SELECT q.* FROM questions q
WHERE NOT EXISTS (SELECT 1 FROM ips_params p WHERE p.guid_ng = q.guid_ng AND p.parametr = q.parametr);
