-- After: documents, persons, users
-- The groups with which a company begins, and what they may do. An area gives them its new rights in its own file:
--   INSERT INTO uprawnienia (osobaguid, miejsce, poziom) VALUES ('BIURO', 'right', 4), ('PODGLAD', 'right', 1) ...
INSERT INTO osoby (GUID, rodzaj, user_type, idnuser, Nazwisko) VALUES
  ('BIURO', 0, 1, 'BIURO', 'Biuro'),
  ('TECHNOLOGIA', 0, 1, 'TECHNOLOGIA', 'Technologia'),
  ('PRODUKCJA', 0, 1, 'PRODUKCJA', 'Produkcja'),
  ('PODGLAD', 0, 1, 'PODGLAD', 'Tylko podgląd')
ON DUPLICATE KEY UPDATE GUID = osoby.GUID;

INSERT INTO grupy_osob (grupaGUID, osobaGUID)
  SELECT GUID, GUID FROM osoby WHERE GUID IN ('BIURO', 'TECHNOLOGIA', 'PRODUKCJA', 'PODGLAD')
ON DUPLICATE KEY UPDATE grupaGUID = grupy_osob.grupaGUID;

-- "*" stands for every right about which nothing is said, also one that a later version brings. Each kind of document
-- has a right of its own besides that of its group; the lower of the two counts.
INSERT INTO uprawnienia_dict (miejsce, rodzaj, opis, ValueList)
WITH rights (name, caption) AS (
  SELECT '*', 'Wszystko, czego nie wymieniono'
  UNION ALL
  SELECT upr_rodzaj, LEFT(CONCAT('Dokumenty: ', GROUP_CONCAT(nazwa ORDER BY rodzaj SEPARATOR ', ')), 255)
  FROM operdoc WHERE upr_rodzaj <> '' GROUP BY upr_rodzaj
)
SELECT r.name, 0, r.caption, d.ValueList FROM rights r JOIN uprawnienia_dict d ON d.miejsce = 'kontrah|poziom'
ON DUPLICATE KEY UPDATE miejsce = uprawnienia_dict.miejsce;

-- Nobody may do what he has not been given.
INSERT INTO uprawnienia (osobaguid, miejsce, poziom) VALUES ('ALL', '*', 0)
ON DUPLICATE KEY UPDATE miejsce = uprawnienia.miejsce;

-- Transfers, parcels, shipments, plans and recipes can be deleted while nothing has come of them, entries of bank accounts while their statement
-- is open, so their own people may do that.
-- Left to administrators, or to whom they choose: deleting anything else, closed periods, limits, home addresses and payroll. Many
-- rights only say yes or no, so that level 1 is no mere looking: the last group has none of those.
INSERT INTO uprawnienia (osobaguid, miejsce, poziom)
WITH levels (pattern, office, technology, shop_floor, looking) AS (VALUES
  -- Registers
  ('kontrah|poziom',                                 4, 1, 1, 1),
  ('EdycjaDanychAktywnychKontr',                     4, 0, 0, 0),
  ('Edycja_%_kontrah%',                              4, 0, 0, 0),
  ('Edycja_Minimalnej_Kwoty_Przelewu',               4, 0, 0, 0),
  ('Kontrahent-modyfikacja_kategorii_kolumnowych',   4, 0, 0, 0),
  ('SzczegolneSposobyPlatnosci',                     4, 0, 0, 0),
  ('K_DOK_KONTRAHENTA',                              4, 1, 0, 1),
  ('K_RACHUNKI_BN',                                  4, 0, 0, 1),
  ('towrng|poziom',                                  4, 4, 1, 1),
  ('Karta_towarow_wysoki_poziom_poprawiania',        1, 1, 0, 0),
  ('Oper_masowe_na_kart_towar',                      4, 4, 0, 0),
  ('Towary_dolny_panel_widoczne_wszystkie_magazyny', 1, 1, 1, 1),
  ('HR_KD_NDE',                                      4, 1, 1, 1),
  ('PL_KD_PRACOW_fVisb%',                            1, 0, 0, 0),
  ('zs_uzytkownika',                                 4, 1, 1, 1),
  -- Dictionaries
  ('SL_FINANSE',                                     4, 0, 0, 1),
  ('SL_BANKI%',                                      4, 0, 0, 1),
  ('SL_TOWARY',                                      4, 4, 1, 1),
  ('SL_SPRZEDAZ',                                    4, 1, 1, 1),
  ('SL_OGOLNE',                                      4, 4, 1, 1),
  ('SL_KRAJE',                                       4, 1, 1, 1),
  ('SL_MIASTA',                                      4, 1, 1, 1),
  ('SL_POWIATY',                                     4, 1, 1, 1),
  ('SL_GMINY',                                       4, 1, 1, 1),
  ('SL_ERP_%',                                       4, 4, 1, 1),
  ('PL_SL_%',                                        4, 0, 0, 0),
  ('PL_SL_BRYGADY_ROBOCZE',                          4, 1, 4, 1),
  ('PL_SL_DZIALY_FIRMOWE',                           4, 1, 1, 1),
  ('PL_SL_KALEND_PRACY',                             4, 1, 1, 1),
  ('PL_SL_PLAN_KONT',                                4, 0, 0, 1),
  ('PL_SL_WYROZNIKI',                                4, 1, 1, 1),
  ('PL_SL_%_PLAC',                                   0, 0, 0, 0),
  ('Definicja_%_modyfi',                             4, 0, 0, 0),
  ('KatCol_Edycja',                                  4, 4, 0, 0),
  ('Slow_katcol_widoczny_w_systemie',                4, 1, 0, 1),
  ('PoziomSlownikZlecKoszt',                         4, 1, 1, 1),
  -- Prices
  ('cennik|cenyzakupu',                              4, 1, 0, 0),
  ('GlobWidocznoscCenZakupu',                        4, 1, 0, 0),
  ('Kartoteka_obrotow_zakupy_widoczne',              4, 1, 0, 0),
  ('Pole_Zysk_visible',                              4, 0, 0, 0),
  ('edycja_ceny_netto',                              4, 0, 0, 0),
  ('Edycja_%Rabatow%',                               4, 0, 0, 0),
  ('matrab|poziom',                                  4, 0, 0, 1),
  -- Trade, stock and money
  ('Kartoteka_operacji',                             4, 1, 1, 1),
  ('opng|rodzaj|%',                                  4, 0, 0, 1),
  ('opng|rodzaj|BN%',                                5, 0, 0, 1),
  ('opng|rodzaj|MG%',                                4, 1, 4, 1),
  ('opng|rodzaj|PR%',                                1, 4, 4, 1),
  ('opng|rodzaj|KA%',                                4, 4, 0, 1),
  ('opng|EditStatus',                                4, 0, 0, 0),
  ('magazyny|przychod',                              4, 1, 4, 1),
  ('magazyny|rozchod',                               4, 1, 4, 1),
  ('kasy|1|%',                                       4, 0, 0, 1),
  ('Operacje_wybor_rachunku_kontrahenta',            4, 0, 0, 0),
  ('Wystawianie_Dokumentow_Nietymczasowych',         4, 0, 4, 0),
  ('zmiana_mag_w_edycji_operacji',                   4, 0, 4, 0),
  ('Obroty_%',                                       4, 1, 0, 1),
  ('Rejestry_sprzedazy_widoczne_w_systemie',         4, 0, 0, 1),
  ('Zestawienia_Kelt',                               4, 0, 0, 1),
  ('ZapisyFK|%',                                     4, 0, 0, 0),
  ('WyjazdyRewiry_widoczne_w_systemie',              4, 0, 0, 1),
  ('DyspozytorzyKierowcy_widoczne_w_systemie',       4, 0, 0, 1),
  -- Orders and contracts
  ('ZM_BROWSER',                                     4, 1, 1, 1),
  ('zmng|%',                                         4, 4, 1, 1),
  ('zmng|poziom',                                    4, 4, 4, 1),
  ('zmng|rodzaj|ZP',                                 4, 4, 4, 1),
  ('ZM_TWORZ_ZAM_Z_OFERTY',                          4, 0, 0, 0),
  ('ZM_Zamowienia_zmiana_statusu_obiegu',            4, 0, 0, 0),
  ('Notatnik_zapotrzebowan',                         4, 4, 1, 1),
  ('CRM_NEW_UMOWA_XML_DOC',                          4, 0, 0, 0),
  ('CRM_OFERTY_EDITZAM',                             4, 0, 0, 0),
  ('CRM_PREVIEW_%',                                  4, 1, 0, 1),
  ('slow_zlecenie|poziom',                           4, 4, 1, 1),
  -- Technology
  ('Tesmar_TOB_NDE',                                 1, 4, 1, 1),
  ('Tesmar_TOP_NDE',                                 1, 4, 1, 1),
  ('Tesmar_HierarchiaTOP_Pelne_Usuwanie',            0, 1, 0, 0),
  ('receptury|poziom',                               1, 5, 1, 1),
  ('PR_SKLADNIKI',                                   1, 4, 1, 1),
  ('TESMAR_AsterImportExport',                       0, 1, 0, 0),
  ('Tesmar_KRz_zmiana_godz_tech',                    0, 4, 0, 0),
  -- Production
  ('Tesmar_Case_Zlecenia_NDE',                       1, 4, 4, 1),
  ('Tesmar_Obun_NDE',                                1, 4, 4, 1),
  ('PR_PlanerProdukcji',                             1, 5, 5, 1),
  ('PR_ZleceniaProdukcyjne',                         1, 4, 4, 1),
  ('PR_WYDZIALY_I_ZM_PROD',                          1, 1, 4, 1),
  ('Tesmar_Mistrz',                                  0, 0, 4, 0),
  ('Tesmar_ZNVXpertis',                              0, 0, 4, 0),
  ('Tesmar_NadzorProd',                              1, 1, 4, 1),
  ('TESMAR_KaPr_NDE',                                1, 1, 4, 1),
  ('Tesmar_KartyRozliczen_NDE',                      1, 1, 4, 1),
  ('Tesmar_Kolie_NDE',                               1, 1, 5, 1),
  ('Tesmar_PrzekazyMW_NDE',                          1, 1, 5, 1),
  ('Tesmar_Spedycja_NDE',                            5, 1, 5, 1),
  ('PL_KD_AKORD_DRP_NDE',                            1, 1, 4, 1),
  ('PL_KD_AKORD_DRP_OTWORZ',                         1, 0, 0, 0),
  ('PracaNaKartachZadaniowychShow',                  1, 1, 4, 1),
  ('PracaNaKartachZadaniowychEdycja',                0, 0, 4, 0),
  ('Agregator_0',                                    4, 1, 4, 1),
  ('Agregator_%',                                    4, 0, 0, 0),
  ('PR_ZEST_%',                                      1, 1, 1, 1),
  ('PR_ZEST_Z05',                                    1, 0, 1, 0)
),
-- Of the lines that fit a right its own counts, else the longest. A workstation may have added rights that fit, too.
rights AS (
  SELECT d.miejsce, l.*,
         ROW_NUMBER() OVER (PARTITION BY d.miejsce
                            ORDER BY l.pattern = d.miejsce DESC, LENGTH(l.pattern) DESC, l.pattern) AS choice
  FROM uprawnienia_dict d JOIN levels l ON d.miejsce LIKE l.pattern
  WHERE d.miejsce IN (SELECT name FROM program_rights UNION ALL SELECT upr_rodzaj FROM operdoc)
),
given AS (
  SELECT g.GUID, r.miejsce,
         CASE g.GUID WHEN 'BIURO' THEN office WHEN 'TECHNOLOGIA' THEN technology WHEN 'PRODUKCJA' THEN shop_floor
                     WHEN 'PODGLAD' THEN looking END AS level
  FROM rights r JOIN osoby g ON g.GUID IN ('BIURO', 'TECHNOLOGIA', 'PRODUKCJA', 'PODGLAD') WHERE r.choice = 1
)
SELECT GUID, miejsce, level FROM given WHERE level > 0
ON DUPLICATE KEY UPDATE miejsce = uprawnienia.miejsce;

-- Rights that say yes or no had the levels of the others once.
UPDATE uprawnienia u JOIN uprawnienia_dict d ON d.miejsce = u.miejsce SET u.poziom = 1 WHERE d.rodzaj > 1 AND u.poziom > 1;
