-- Columns were given other defaults, which rows that were there did not take over. Where somebody has chosen for one kind, nothing changes.
UPDATE operdoc SET wspolna = 1
WHERE NOT EXISTS (SELECT 1 FROM (SELECT wspolna FROM operdoc WHERE wspolna <> 0) chosen) AND NOT EXISTS (SELECT 1 FROM numdok WHERE Magazyn > 1);
UPDATE operdoc SET wspolna_wewn = 1
WHERE NOT EXISTS (SELECT 1 FROM (SELECT wspolna_wewn FROM operdoc WHERE wspolna_wewn <> 0) chosen) AND NOT EXISTS (SELECT 1 FROM numwewn WHERE Magazyn > 1);
UPDATE operdoc SET PrintAutomat = -1 WHERE NOT EXISTS (SELECT 1 FROM (SELECT PrintAutomat FROM operdoc WHERE PrintAutomat <> 0) chosen);
UPDATE `status` SET isHidden = 'N' WHERE isHidden = '';
UPDATE operdoc k JOIN (SELECT 36 AS kind, 'Wpływ na rachunek' AS caption UNION ALL SELECT 37, 'Wypłata z rachunku') n ON n.kind = k.rodzaj
SET k.opis = n.caption WHERE k.opis = '';
UPDATE operdoc_typy t JOIN operdoc k USING (rodzaj) SET t.opis = k.opis WHERE t.typ = 0 AND t.opis = '';
-- Printouts of contractors stand in the print menu by themselves.
DELETE FROM sys_menu
WHERE miejsceguid = 'K_BROWSER' AND parentGUID = '' AND scenario IN ('KONTR_NALEPKI', 'KontrahPresent_KUWH', 'KONTR_OSWIADCZENIE');
-- The ready groups may do more than when they were delivered, and never less. What an administrator has chosen stays: rights come from the files by the
-- hundred, and from him one at a time.
UPDATE uprawnienia u JOIN (
  WITH levels (person, place, former, now) AS (VALUES
    ('BIURO', 'opng|rodzaj|BN%', 4, 5), ('BIURO', 'Tesmar_Spedycja_NDE', 4, 5),
    ('PRODUKCJA', 'PR_PlanerProdukcji', 4, 5), ('PRODUKCJA', 'Tesmar_Kolie_NDE', 4, 5), ('PRODUKCJA', 'Tesmar_PrzekazyMW_NDE', 4, 5),
    ('PRODUKCJA', 'Tesmar_Spedycja_NDE', 4, 5), ('PRODUKCJA', 'zmng|poziom', 1, 4), ('PRODUKCJA', 'zmng|rodzaj|ZP', 1, 4),
    ('TECHNOLOGIA', 'PR_PlanerProdukcji', 4, 5), ('TECHNOLOGIA', 'receptury|poziom', 4, 5)
  ) SELECT * FROM levels) l ON l.person = u.osobaguid AND u.miejsce LIKE l.place AND u.poziom = l.former
  JOIN (SELECT alocaltime FROM uprawnienia GROUP BY alocaltime HAVING COUNT(*) > 1) delivered ON delivered.alocaltime = u.alocaltime
SET u.poziom = l.now;
