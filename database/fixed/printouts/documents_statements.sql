-- Statements, lists and labels around documents and orders: their templates, and the menus that offer them.

UPDATE rep_scenariusze SET Prezenter = 'STZTMGZM'
WHERE Prezenter = '' AND (GUID LIKE 'CALL\_ZESTPROD%' OR GUID LIKE 'CALL\_PAKOWACZ%' OR GUID LIKE 'KELT\_KANCELARIA\_%' OR
  GUID LIKE 'R\_KELT\_%' OR GUID LIKE 'TW\_ETYKIETYTOWAROWE%' OR GUID IN ('JPK_V7', 'R_CMR', 'R_CMR2', 'R_OP_ROZBIEZNOSCI'));

-- Numbers alone do not tell them apart.
UPDATE rep_scenariusze s JOIN (
  WITH names (scenario, was, now) AS (VALUES
    ('CALL_PAKOWACZ2', 'Lista pakowaczy 2', 'Lista pakowaczy towaru'),
    ('CALL_PAKOWACZ3', 'Lista pakowaczy 3', 'Lista pakowaczy według towarów'),
    ('CALL_PAKOWACZ4', 'Lista pakowaczy 4', 'Lista pakowaczy według grup towarów'),
    ('CALL_KROJCZY2', 'Lista krojczych 2', 'Lista krojczych według zamówień'),
    ('R_KELT_LP1B', 'Lista załadunkowa wyjazdu 2', 'Lista załadunkowa według towarów'),
    ('R_KELT_LP1C', 'Lista załadunkowa wyjazdu 3', 'Lista załadunkowa według odbiorców'),
    ('R_KELT_RK1B', 'Rozliczenie kierowcy 2', 'Rozliczenie kierowcy według płatności'),
    ('R_KELT_RK1C', 'Rozliczenie kierowcy 3', 'Rozliczenie kierowcy według odbiorców'),
    ('R_KELT_ZM1B', 'Zamówienia wyjazdu 2', 'Zamówienia wyjazdu z towarami')
  ) SELECT * FROM names) n ON n.scenario = s.GUID AND n.was = s.nazwa
SET s.nazwa = n.now;

INSERT INTO system_files (GUID, FileName, Type)
WITH templates (name) AS (VALUES
  ('R_Akwizytor.fr3'), ('R_CMR.fr3'), ('R_Certyfikat.fr3'), ('R_EtykietaEgz.fr3'), ('R_EtykietaPalety.fr3'), ('R_FVSpec.fr3'),
  ('R_FV_RR.fr3'), ('R_JPK.fr3'), ('R_Kierowcy.fr3'), ('R_Krojczy.fr3'), ('R_MatrycaProd.fr3'), ('R_NalepkaKanc.fr3'), ('R_NotaKor.fr3'),
  ('R_PFRON.fr3'), ('R_PFRONGrp.fr3'), ('R_Pakowacz.fr3'), ('R_RWPW.fr3'), ('R_Rozbieznosci.fr3'), ('R_Telefax.fr3'), ('R_Umowa.fr3'),
  ('R_Wyjazd.fr3'), ('R_ZestSpis.fr3'), ('R_ZlecSerwis.fr3'))
SELECT name, name, 'PRN' FROM templates WHERE TRUE
ON DUPLICATE KEY UPDATE Type = 'PRN';

-- "ORG" are those of a document, of which a file for the customer is made.
INSERT INTO rep_sekcje (scenario, lp, file, Sekcja, Copies, ShowDialog, Opis, Params)
WITH sections (scenario, file, section, params) AS (VALUES
  ('STZTMGZM_CERTYFIKAT', 'R_Certyfikat.fr3', 'ORG', ''),
  ('STZTMGZM_DRUK_WYKON', 'R_ZlecSerwis.fr3', 'ORG', ''),
  ('STZTMGZM_TELEFAX', 'R_Telefax.fr3', 'ORG', ''),
  ('STZTMGZM_RFV_RR', 'R_FV_RR.fr3', 'ORG', ''),
  ('STZTMGZM_RFV_RR2', 'R_FV_RR.fr3', 'ORG', ''),
  ('STZTMGZM_FV_SPEC', 'RFV_1L.fr3', 'ORG', ''),
  ('STPRN_RFV_Specyfikacja', 'R_FVSpec.fr3', 'ORG', ''),
  ('R_CMR', 'R_CMR.fr3', 'ORG', ''),
  ('R_CMR2', 'R_CMR.fr3', 'ORG', ''),
  ('JPK_V7', 'R_JPK.fr3', '', ''),
  ('STZTMGZM_UMOWY', 'R_Umowa.fr3', '', ''),
  ('STZTMGZM_NOTA_KOR', 'R_NotaKor.fr3', '', ''),
  ('STZTMGZM_NOTA_KOR_CHK', 'R_NotaKor.fr3', '', ''),
  ('STZTMGZM_ZFRON', 'R_PFRON.fr3', '', ''),
  ('STZTMGZM_ZFRONGRP', 'R_PFRONGrp.fr3', '', ''),
  ('OP_ZEST_DLA_KIEROWCOW', 'R_Kierowcy.fr3', '', ''),
  ('ROZPISKA_AKWIZYTORA', 'R_Akwizytor.fr3', '', ''),
  ('CALL_ZESTPROD', 'R_MatrycaProd.fr3', '', ''),
  ('CALL_ZESTPROD_SPEC', 'R_MatrycaProd.fr3', '', ''),
  ('CALL_ZESTPROD_SPECAKWIZ', 'R_MatrycaProd.fr3', '', ''),
  ('CALL_PAKOWACZ', 'R_Pakowacz.fr3', '', ''),
  ('CALL_PAKOWACZ2', 'R_Pakowacz.fr3', '', ''),
  ('CALL_PAKOWACZ3', 'R_Pakowacz.fr3', '', ''),
  ('CALL_PAKOWACZ4', 'R_Pakowacz.fr3', '', ''),
  ('CALL_KROJCZY', 'R_Krojczy.fr3', '', ''),
  ('CALL_KROJCZY2', 'R_Krojczy.fr3', '', ''),
  ('R_KELT_LP1', 'R_Wyjazd.fr3', '', '\nTytul=Lista załadunkowa'),
  ('R_KELT_LP1B', 'R_Wyjazd.fr3', '', '\nTytul=Lista załadunkowa według towarów'),
  ('R_KELT_LP1C', 'R_Wyjazd.fr3', '', '\nTytul=Lista załadunkowa według odbiorców'),
  ('R_KELT_RK1', 'R_Wyjazd.fr3', '', '\nTytul=Rozliczenie kierowcy'),
  ('R_KELT_RK1B', 'R_Wyjazd.fr3', '', '\nTytul=Rozliczenie kierowcy według płatności'),
  ('R_KELT_RK1C', 'R_Wyjazd.fr3', '', '\nTytul=Rozliczenie kierowcy według odbiorców'),
  ('R_KELT_ZM1', 'R_Wyjazd.fr3', '', '\nTytul=Zamówienia wyjazdu'),
  ('R_KELT_ZM1B', 'R_Wyjazd.fr3', '', '\nTytul=Zamówienia wyjazdu z towarami'),
  ('R_OP_ROZBIEZNOSCI', 'R_Rozbieznosci.fr3', '', ''),
  ('PR_ETYKIETYPALET', 'R_EtykietaPalety.fr3', '', '\nDomysleMarginesy=1'),
  ('KELT_KANCELARIA_NALEPKI', 'R_NalepkaKanc.fr3', '', '\nDomysleMarginesy=1'),
  ('KELT_KANCELARIA_NALEPKI_KS_POD', 'R_NalepkaKanc.fr3', '', '\nDomysleMarginesy=1'),
  ('TW_ETYKIETYTOWAROWE', 'R_EtykietaEgz.fr3', '', '\nDomysleMarginesy=1'),
  ('TW_ETYKIETYTOWAROWE_ST', 'R_EtykietaEgz.fr3', '', '\nDomysleMarginesy=1'),
  ('TW_ETYKIETYTOWAROWEOLD', 'R_EtykietaEgz.fr3', '', '\nDomysleMarginesy=1'))
SELECT s.scenario, 1, s.file, s.section, 1, 1, r.nazwa, CONCAT('NoStopka=1', s.params)
FROM sections s JOIN rep_scenariusze r ON r.GUID = s.scenario
ON DUPLICATE KEY UPDATE file = IF(rep_sekcje.file = '', VALUES(file), rep_sekcje.file);

-- An invoice with what it is packed of behind it, and what else comes along with an invoice.
INSERT INTO rep_sekcje (scenario, lp, file, Sekcja, Copies, PrintWithPrev, Opis, Params)
WITH papers (lp, file, section, copies, title, params) AS (VALUES
  (2, 'RFV_1L.fr3', 'COPY', -1, 'Faktura - kopia', ''),
  (3, 'R_FVSpec.fr3', 'ORG', 1, 'Specyfikacja do faktury', '\nV_NoOriginal=1\nNaglowekFaktury=Specyfikacja do faktury'),
  (4, 'R_WZ.fr3', 'MAG', -1, 'Dokument WZ do faktury', '\nV_MG=1'),
  (5, 'R_KPKW.fr3', 'KP', 0, 'Dowód wpłaty do faktury', ''))
SELECT s.scenario, p.lp, p.file, p.section, p.copies, 1, p.title, CONCAT(s.Params, p.params) FROM rep_sekcje s JOIN papers p
WHERE s.scenario = 'STZTMGZM_FV_SPEC' AND s.lp = 1 AND s.file = 'RFV_1L.fr3'
ON DUPLICATE KEY UPDATE scenario = rep_sekcje.scenario;

-- The farmer gets the original of an invoice VAT RR, the company keeps a copy.
INSERT INTO rep_sekcje (scenario, lp, file, Sekcja, Copies, PrintWithPrev, Opis, Params)
SELECT s.scenario, 2, s.file, 'COPY', -1, 1, s.Opis, s.Params FROM rep_sekcje s
WHERE s.scenario IN ('STZTMGZM_RFV_RR', 'STZTMGZM_RFV_RR2') AND s.lp = 1 AND s.file = 'R_FV_RR.fr3'
ON DUPLICATE KEY UPDATE scenario = rep_sekcje.scenario;

-- What was counted in all warehouses on the days of the chosen documents, or at the last stock-taking before them.
INSERT INTO ips_ng (guid, nazwa, no_ips, init_sql, data_sql) VALUES
  ('{C0000000-0000-4000-8000-000000000024}', 'Zestawienie zbiorcze spisów z natury', 1,
'SELECT N.datawystaw, GROUP_CONCAT(CONCAT(N.nrdokmag, " (", IFNULL(M.Opis, ""), ")") ORDER BY N.idn SEPARATOR ", ") AS dokumenty
FROM opng N LEFT JOIN Magazyny M ON M.IdnMagazynu = IF(N.zmagazynu > 0, N.zmagazynu, N.domagazynu)
WHERE N.rodzaj = 39 AND N.deleted = 0 AND N.datawystaw IN (SELECT MAX(s.datawystaw) FROM opng s JOIN opng d ON d.GUID IN (#ZAZNACZONE#)
  WHERE s.rodzaj = 39 AND s.deleted = 0 AND s.datawystaw <= d.datawystaw GROUP BY d.GUID)
GROUP BY N.datawystaw',
'SELECT P.towrsymb, MAX(P.towrnazwa) AS towrnazwa, J.Nazwa AS Jednostka, SUM(P.iloscjest) AS ilosc,
  SUM(_Counted_Value(N.GUID, P.idntowr, P.iloscjest, P.cenanet)) AS wartosc_spisu, SUM(P.ilosc) AS roznica, SUM(SIGN(P.ilosc) * P.wartmag) AS wartosc
FROM opng N JOIN oppo P ON P.idnoper = N.GUID LEFT JOIN Jednostki J ON J.idn = P.Jednostka
WHERE N.rodzaj = 39 AND N.deleted = 0 AND N.datawystaw IN (SELECT MAX(s.datawystaw) FROM opng s JOIN opng d ON d.GUID IN (#ZAZNACZONE#)
  WHERE s.rodzaj = 39 AND s.deleted = 0 AND s.datawystaw <= d.datawystaw GROUP BY d.GUID)
GROUP BY P.idntowr, P.towrsymb, J.Nazwa HAVING ilosc <> 0 OR roznica <> 0 ORDER BY P.towrsymb')
ON DUPLICATE KEY UPDATE nazwa = ips_ng.nazwa;

INSERT INTO rep_sekcje (scenario, lp, file, ips_guid, ShowDialog, Opis, Params) VALUES
  ('STZTMGZM_ZESTZBIORSPISZNAT', 1, 'R_ZestSpis.fr3', '{C0000000-0000-4000-8000-000000000024}', 1,
   'Zestawienie zbiorcze spisów z natury', 'NoStopka=1\nUniversalOne_SQL=SQL2\nUniversalTwo_SQL=SQL1')
ON DUPLICATE KEY UPDATE scenario = rep_sekcje.scenario;

-- What else can be printed for an order or an invoice.
INSERT INTO rep_obj_links (typ, rodzaj, priorytet, scenarioGUID)
WITH links (kind, priority, scenario) AS (VALUES
  (1, 5, 'STPRN_RFV_Specyfikacja'), (1, 6, 'R_CMR'), (10, 5, 'R_CMR'), (80, 5, 'R_CMR'), (80, 6, 'STPRN_RFV_Specyfikacja'),
  (27, 5, 'STZTMGZM_TELEFAX'), (27, 6, 'STZTMGZM_UMOWY'), (27, 7, 'STZTMGZM_DRUK_WYKON'), (27, 8, 'STZTMGZM_CERTYFIKAT'),
  (5, 5, 'STZTMGZM_RFV_RR'), (6, 1, 'STZTMGZM_FV_DEFAULT'), (7, 5, 'STZTMGZM_RFV_KRR'), (2, 5, 'STZTMGZM_RACHUNEK_NIE_VAT'), (3, 5, 'STZTMGZM_KOREKTA_DUPLIKAT'),
  (4, 5, 'STZTMGZM_KOREKTA_DUPLIKAT'))
SELECT 'STZTMGZM', l.* FROM links l
WHERE NOT EXISTS (SELECT 1 FROM rep_obj_links r WHERE r.typ = 'STZTMGZM' AND r.rodzaj = l.kind AND r.scenarioGUID = l.scenario);

-- The registers' menus; a line without a printout opens a menu of its own.
INSERT INTO sys_menu (GUID, miejsceguid, parentGUID, scenario, caption, lp)
WITH entries (guid, place, parent, scenario, caption, lp) AS (VALUES
  ('PRN_OP_KSIEGA', 'OP_BROWSER', '', '', 'Księga przychodów i rozchodów', 1),
  ('PRN_OP_KPIR', 'OP_BROWSER', 'PRN_OP_KSIEGA', 'STZTMGZM_KPIR', 'Za miesiąc', 1),
  ('PRN_OP_KPIR_NAR', 'OP_BROWSER', 'PRN_OP_KSIEGA', 'STZTMGZM_KPIR2016_narast', 'Narastająco', 2),
  ('PRN_OP_KPIR_KR', 'OP_BROWSER', 'PRN_OP_KSIEGA', 'STZTMGZM_KPIR_KR', 'Według dni', 3),
  ('PRN_OP_KPIR_ROK', 'OP_BROWSER', 'PRN_OP_KSIEGA', 'STZTMGZM_KPIR_ROCZNE', 'Zestawienie roczne', 4),
  ('PRN_OP_NOTA', 'OP_BROWSER', '', 'STZTMGZM_NOTA_KOR_CHK', 'Noty korygujące', 2),
  ('PRN_OP_KIEROWCY', 'OP_BROWSER', '', 'OP_ZEST_DLA_KIEROWCOW', 'Zestawienie dla kierowców', 3),
  ('PRN_OP_PFRON', 'OP_BROWSER', '', 'STZTMGZM_ZFRON', 'Informacja o uldze PFRON', 4),
  ('PRN_OP_PFRONGRP', 'OP_BROWSER', '', 'STZTMGZM_ZFRONGRP', 'Ulgi PFRON według nabywców', 4),
  ('PRN_OP_KANC', 'OP_BROWSER', '', 'KELT_KANCELARIA_NALEPKI_KS_POD', 'Nalepka kancelarii', 5),
  ('PRN_OP_KANC_BN', 'OP_BROWSER', '', 'KELT_KANCELARIA_NALEPKI', 'Nalepka kancelarii bez numeru', 5),
  ('PRN_OP_CMR', 'OP_BROWSER', '', 'R_CMR', 'List przewozowy CMR', 6),
  ('PRN_OP_SPEC', 'OP_BROWSER', '', 'STPRN_RFV_Specyfikacja', 'Specyfikacja do faktury', 6),
  ('PRN_OP_WYJAZD', 'OP_BROWSER', '', '', 'Wyjazd', 7),
  ('PRN_OP_WYJ_LP', 'OP_BROWSER', 'PRN_OP_WYJAZD', 'R_KELT_LP1', 'Lista załadunkowa', 1),
  ('PRN_OP_WYJ_LPB', 'OP_BROWSER', 'PRN_OP_WYJAZD', 'R_KELT_LP1B', 'Lista załadunkowa według towarów', 2),
  ('PRN_OP_WYJ_RK', 'OP_BROWSER', 'PRN_OP_WYJAZD', 'R_KELT_RK1', 'Rozliczenie kierowcy', 3),
  ('PRN_OP_WYJ_ZM', 'OP_BROWSER', 'PRN_OP_WYJAZD', 'R_KELT_ZM1', 'Zamówienia', 4),
  ('PRN_OP_SPIS', 'OP_BROWSER', '', '', 'Inwentaryzacja', 8),
  ('PRN_OP_SPIS_ROZ', 'OP_BROWSER', 'PRN_OP_SPIS', 'R_OP_ROZBIEZNOSCI', 'Rozbieżności', 1),
  ('PRN_OP_SPIS_ARK', 'OP_BROWSER', 'PRN_OP_SPIS', 'STPRN_OP_ARKUSZ_SPISOWY', 'Arkusz spisowy', 3),
  ('PRN_OP_SPIS_ZB', 'OP_BROWSER', 'PRN_OP_SPIS', 'STZTMGZM_ZESTZBIORSPISZNAT', 'Zestawienie zbiorcze', 2),
  ('PRN_ZM_LISTY', 'ZM_BROWSER', '', '', 'Listy z zaznaczonych zamówień', 1),
  ('PRN_ZM_MATRYCA', 'ZM_BROWSER', 'PRN_ZM_LISTY', 'CALL_ZESTPROD', 'Matryca produkcyjna', 1),
  ('PRN_ZM_PAKOWACZ', 'ZM_BROWSER', 'PRN_ZM_LISTY', 'CALL_PAKOWACZ', 'Lista pakowaczy', 2),
  ('PRN_ZM_PAKOWACZ3', 'ZM_BROWSER', 'PRN_ZM_LISTY', 'CALL_PAKOWACZ3', 'Lista pakowaczy według towarów', 3),
  ('PRN_ZM_KROJCZY', 'ZM_BROWSER', 'PRN_ZM_LISTY', 'CALL_KROJCZY', 'Lista krojczych', 4),
  ('PRN_ZM_PALETY', 'ZM_BROWSER', 'PRN_ZM_LISTY', 'PR_ETYKIETYPALET', 'Etykiety palet', 5),
  ('PRN_ZM_PRODUKCJA', 'ZM_BROWSER', '', '', 'Produkcja i pakowanie zamówienia', 3),
  ('PRN_ZM_LISTAPROD', 'ZM_BROWSER', 'PRN_ZM_PRODUKCJA', 'PR_LISTAPRODUKCYJNA', 'Lista produkcyjna', 1),
  ('PRN_ZM_PASKI', 'ZM_BROWSER', 'PRN_ZM_PRODUKCJA', 'STPRN_PASKI_PROD_GUID', 'Paski produkcyjne zamówienia', 2),
  ('PRN_ZM_PASKI_DNIA', 'ZM_BROWSER', 'PRN_ZM_PRODUKCJA', 'STPRN_PASKI_PROD', 'Paski produkcyjne dnia', 3),
  ('PRN_ZM_NALEPKI', 'ZM_BROWSER', 'PRN_ZM_PRODUKCJA', 'TOWR_NALEPKI_ZMNG', 'Nalepki towarów zamówienia', 4),
  ('PRN_ZM_ROZPISKA', 'ZM_BROWSER', '', 'ROZPISKA_AKWIZYTORA', 'Rozpiska akwizytora', 2))
SELECT * FROM entries WHERE TRUE
ON DUPLICATE KEY UPDATE GUID = sys_menu.GUID;
