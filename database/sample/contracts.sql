-- Contracts, their orders, and the sub-orders that the workshop makes. Days are counted from today.
-- After: contractors, persons
CREATE OR REPLACE TEMPORARY TABLE jobs AS
WITH jobs (nr, parent, kind, number, subject, firm, begins, hours, deadline, state, progress, responsible) AS (VALUES
  (1, 0, 'K', 'K-101', 'Hala magazynowa 24 x 60 m w Gorzowie', 1, -45, 16, 75, 2, 0, 2),
  (2, 1, 'Z', 'Z-101/1', 'Konstrukcja stalowa hali', 1, -30, 24, 45, 2, 0, 14),
  (3, 2, 'P', 'P-101/1/1', 'Słupy i stężenia ścian', 1, -21, 720, 14, 2, 40, 3),
  (4, 2, 'P', 'P-101/1/2', 'Dźwigary dachowe', 1, -7, 840, 30, 2, 10, 3),
  (5, 2, 'P', 'P-101/1/3', 'Płatwie i rygle', 1, 14, 480, 42, 1, 0, 3),
  (6, 1, 'Z', 'Z-101/2', 'Antresola ze schodami', 1, 30, 8, 70, 1, 0, 14),
  (7, 6, 'P', 'P-101/2/1', 'Ruszt antresoli i biegi schodów', 1, 35, 600, 65, 1, 0, 3),
  (8, 0, 'K', 'K-102', 'Kładka dla pieszych nad Małą Panwią', 10, -90, 16, 20, 2, 0, 2),
  (9, 8, 'Z', 'Z-102/1', 'Przęsło i balustrady kładki', 10, -80, 16, 10, 2, 0, 14),
  (10, 9, 'P', 'P-102/1/1', 'Przęsło kratowe 18 m', 10, -75, 1080, -25, 3, 100, 3),
  (11, 9, 'P', 'P-102/1/2', 'Balustrady ocynkowane', 10, -28, 552, -3, 2, 80, 3),
  (12, 0, 'K', 'K-099', 'Wiata na maszyny rolnicze', 8, -200, 8, -120, 3, 100, 2),
  (13, 12, 'Z', 'Z-099/1', 'Konstrukcja wiaty', 8, -190, 8, -125, 3, 100, 14),
  (14, 13, 'P', 'P-099/1/1', 'Ramy i płatwie wiaty', 8, -185, 1200, -130, 3, 100, 3),
  (15, 0, 'Z', 'Z-103', 'Pomosty obsługowe do silosów', 5, 7, 8, 50, 1, 0, 14),
  (16, 15, 'P', 'P-103/1', 'Pomosty z drabinami, 4 komplety', 5, 10, 720, 45, 1, 0, 3),
  (17, 0, 'K', 'K-104', 'Rozbudowa własnej malarni', 0, 0, 168, 14, 1, 0, 2)
)
SELECT j.*, CONCAT('{60000000-0000-4000-8000-', LPAD(j.nr, 12, '0'), '}') AS GUID,
       IF(j.parent, CONCAT('{60000000-0000-4000-8000-', LPAD(j.parent, 12, '0'), '}'), '') AS ParentGUID,
       IFNULL(CONCAT('{60000000-0000-4000-8000-', LPAD(k.nr, 12, '0'), '}'), '') AS KontraktGUID,
       IF(j.firm, CONCAT('{20000000-0000-4000-8000-', LPAD(j.firm, 12, '0'), '}'), '') AS kontrGUID,
       CURRENT_DATE + INTERVAL j.begins DAY + INTERVAL 7 HOUR AS StartTime,
       CURRENT_DATE + INTERVAL LEAST(j.begins, 0) - 5 DAY + INTERVAL 9 HOUR AS registered
FROM jobs j LEFT JOIN jobs p ON p.nr = j.parent LEFT JOIN jobs k ON k.kind = 'K' AND k.nr IN (j.parent, p.parent);

INSERT INTO crm_commisions (GUID, ParentGUID, Rodzaj, PodRodzaj, nrwewn, Temat, Opis, Data, StartTime, EndTime, Duration,
                            Work_StartTime, Work_EndTime, Work_Duration, DeadLine, `Status`, Progress, www_tag_text)
  SELECT GUID, ParentGUID, IF(kind = 'K', 0, 12), kind <> 'Z', number, subject, subject, registered, StartTime,
         StartTime + INTERVAL hours HOUR, hours, StartTime,
         StartTime + INTERVAL IF(firm = 0, hours, 0) HOUR, IF(firm = 0, hours, 0),
         CURRENT_DATE + INTERVAL deadline + 1 DAY - INTERVAL 1 SECOND, state, progress, IF(firm = 0, ' ', NULL)
  FROM jobs
ON DUPLICATE KEY UPDATE GUID = crm_commisions.GUID;

INSERT INTO zlec (GUID, Rodzaj, nr_zlecenia, analityka, nazwa, opis, uwagi, kontrguid, KontraktGUID, stawka_godz, data_zamkniecia)
  SELECT GUID, kind = 'K', number, IF(kind = 'Z', '0000-0', ''), subject, subject, IF(kind = 'K', subject, NULL), kontrGUID, KontraktGUID, IF(number = 'P-102/1/2', 85, 0),
         IF(deadline < -100, CURRENT_DATE + INTERVAL deadline DAY, NULL)
  FROM jobs
ON DUPLICATE KEY UPDATE GUID = zlec.GUID;

INSERT INTO crm_commision_link (Link_From, Link_To, Link_Typ)
  SELECT GUID, ParentGUID, 1 FROM jobs WHERE parent > 0
ON DUPLICATE KEY UPDATE Link_Typ = 1;

-- The office registers them, the chief technologist supervises, everybody is informed.
INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, KontrGUID, Stawka_h, stan)
  SELECT l.GUID, o.GUID, l.poziom, o.kontrGUID, o.stawka_h, o.rodzaj
  FROM (SELECT GUID, '{10000000-0000-4000-8000-000000000002}' AS osoba, 0 AS poziom FROM jobs
        UNION ALL SELECT GUID, CONCAT('{10000000-0000-4000-8000-', LPAD(responsible, 12, '0'), '}'), 1 FROM jobs
        UNION ALL SELECT GUID, '{10000000-0000-4000-8000-000000000013}', 2 FROM jobs
        UNION ALL SELECT GUID, 'ALL', 3 FROM jobs
        UNION ALL SELECT j.GUID, MIN(o.GUID), 4 FROM jobs j JOIN osoby o ON o.kontrGUID = j.kontrGUID GROUP BY j.GUID) l
    JOIN osoby o ON o.GUID = l.osoba
ON DUPLICATE KEY UPDATE poziom = crm_usr_links.poziom;

INSERT INTO crm_log (guid, commissionguid, modify_date, osobaguid, zmiana_dotyczy, bylo, jest, Time_Sheet, log_urgent)
WITH notes (nr, job, day, person, action, words, hours, urgent) AS (VALUES
  (1, 1, -40, 2, 'ADD_COMMENT', 'Umowa podpisana. Montaż po stronie zamawiającego.', 0, 0),
  (2, 3, -18, 5, 'TIME_SHEET', 'Sprawdzenie rysunków warsztatowych słupów', 6, 0),
  (3, 3, -12, 5, 'TIME_SHEET', 'Rozkrój blach podstaw', 3.5, 0),
  (4, 4, -2, 3, 'ADD_COMMENT', 'Brakuje rur na krzyżulce, dostawa w przyszłym tygodniu.', 0, 1),
  (5, 11, -4, 3, 'ADD_COMMENT', 'Ostatnia partia czeka w cynkowni.', 0, 0)
)
SELECT CONCAT('{62000000-0000-4000-8000-', LPAD(n.nr, 12, '0'), '}'), j.GUID,
       CURRENT_DATE + INTERVAL n.day DAY + INTERVAL 13 HOUR,
       CONCAT('{10000000-0000-4000-8000-', LPAD(n.person, 12, '0'), '}'), n.action, '', n.words, n.hours, n.urgent
FROM notes n JOIN jobs j ON j.nr = n.job
UNION ALL SELECT REPLACE(GUID, '{60', '{61'), GUID, registered, '{10000000-0000-4000-8000-000000000002}', 'CREATE', '',
                 subject, 0, 0 FROM jobs
ON DUPLICATE KEY UPDATE guid = crm_log.guid;

UPDATE crm_commisions C JOIN jobs USING (GUID)
  JOIN (SELECT commissionguid, SUM(Time_Sheet) AS worked FROM crm_log GROUP BY commissionguid) L ON L.commissionguid = C.GUID
  SET C.Work_Duration = L.worked, C.Work_EndTime = C.Work_StartTime + INTERVAL L.worked * 60 MINUTE
  WHERE C.Work_Duration = 0;

DROP TEMPORARY TABLE jobs;

CALL _Events_Sum_Subtree('{60000000-0000-4000-8000-000000000001}');
CALL _Events_Sum_Subtree('{60000000-0000-4000-8000-000000000008}');
CALL _Events_Sum_Subtree('{60000000-0000-4000-8000-000000000012}');
CALL _Events_Sum_Subtree('{60000000-0000-4000-8000-000000000015}');
CALL _Events_Sum_Subtree('{60000000-0000-4000-8000-000000000017}');
