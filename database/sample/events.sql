-- A week of the office, the workshop and the technologists: what customers ask for, and what is done about it. Days are
-- working days counted from today, on which there is something to do also at a weekend.
-- After: contracts, contractors, persons, teams
CREATE OR REPLACE TEMPORARY TABLE happenings AS
WITH happenings (nr, parent, kind, sub, day, begins, hours, due, state, progress, priority, client, responsible, performers,
                 subject, words) AS (VALUES
  -- A request, and the tasks that it has led to
  (1, 0, 2, 0, -4, '08:20', 0.5, 3, 2, 0, 2, 21, 2, '2', 'Dodatkowa brama w hali w Gorzowie', 'Inwestor chce drugiej bramy 4 x 4,5 m w ścianie szczytowej. Pyta o cenę i o wpływ na termin montażu.'),
  (2, 1, 8, 0, -3, '09:00', 3, -1, 3, 100, 3, 0, 13, '5', 'Sprawdzić rygle ściany szczytowej pod drugą bramę', 'Czy stężenie może zostać na swoim miejscu?'),
  (3, 1, 8, 0, 0, '08:00', 4, 1, 2, 30, 2, 0, 2, '5', 'Policzyć materiał na drugą bramę', 'Zestawienie profili i blach potrzebne do wyceny.'),
  (4, 1, 8, 0, 1, '10:00', 2, 2, 1, 0, 3, 0, 2, '2', 'Przygotować ofertę na drugą bramę', 'Cena z montażem i bez montażu.'),
  (5, 0, 2, 0, -2, '11:40', 0.5, 2, 1, 0, 4, 24, 2, '2', 'Kolor balustrad kładki', 'Inwestor waha się między RAL 7016 a ocynkiem bez malowania. Prosi o próbki.'),
  (6, 0, 2, 0, 0, '07:50', 0.5, 4, 1, 0, 3, 23, 2, '2', 'Zapytanie o schody ewakuacyjne', 'Trzy kondygnacje, spoczniki z kraty pomostowej. Rysunki przyślą mailem.'),
  (7, 0, 2, 2, -6, '13:15', 0.5, -1, 2, 0, 1, 22, 14, '3', 'Reklamacja: odpryski farby na słupach', 'Na czterech słupach ostatniej dostawy farba odpryskuje przy stopach. Zdjęcia w załączniku.'),
  (8, 7, 8, 0, -5, '07:00', 6, -1, 2, 60, 1, 0, 14, '3', 'Poprawić malowanie słupów na budowie', 'Dwóch malarzy, farba z tej samej partii.'),
  -- Letters and notes
  (9, 0, 7, 0, -3, '09:30', 0.2, NULL, 3, 100, 4, 21, 2, '2', 'Pismo o przesunięciu terminu fundamentów', 'Wykonawca fundamentów prosi o tydzień. Kierownik budowy potwierdza.'),
  (10, 0, 7, 6, -1, '14:05', 0.2, NULL, 1, 0, 3, 26, 2, '2', 'Anfrage: Stahlkonstruktion Lagerbühne', 'Zapytanie z Niemiec o antresolę magazynową, rysunki w PDF.'),
  (11, 0, 7, 1, 0, '12:30', 0.2, 1, 2, 50, 3, 24, 2, '2', 'Odpowiedź w sprawie odbioru kładki', 'Proponujemy odbiór w przyszłym tygodniu.'),
  (12, 0, 6, 0, -2, '15:10', 0.2, NULL, 3, 100, 4, 21, 2, '2', 'Telefon od kierownika budowy', 'Dźwig będzie na budowie od środy. Prosi o dostawę słupów w jednym transporcie.'),
  -- Meetings and visits
  (13, 0, 4, 0, -4, '07:30', 1, NULL, 3, 100, 3, 0, 14, '2,3,5,13', 'Narada produkcyjna', 'Postęp zleceń, braki materiału, obsada wydziału.'),
  (14, 0, 4, 0, 1, '07:30', 1, NULL, 1, 0, 3, 0, 14, '2,3,5,13', 'Narada produkcyjna', 'Postęp zleceń, braki materiału, obsada wydziału.'),
  (15, 0, 4, 0, 0, '10:00', 1.5, NULL, 1, 0, 2, 23, 2, '2,5', 'Schody ewakuacyjne: uzgodnienie rozwiązań', 'Spotkanie u nas, sala na piętrze.'),
  (16, 0, 4, 0, 0, '11:00', 1, NULL, 1, 0, 3, 25, 3, '2,3', 'Nowe gatunki blach w ofercie huty', 'Doradca przywozi próbki i cennik.'),
  (17, 0, 5, 0, -1, '09:00', 5, NULL, 3, 100, 2, 21, 14, '3,14', 'Budowa w Gorzowie: sprawdzenie kotew', 'Pomiar rozstawu kotew przed wysyłką słupów.'),
  (18, 0, 5, 0, 2, '08:00', 6, NULL, 1, 0, 2, 24, 2, '2,13', 'Odbiór przęsła kładki z inwestorem', 'Zabrać atesty i protokół z badań spoin.'),
  -- Tasks
  (19, 0, 8, 0, -5, '08:00', 3, -2, 2, 40, 1, 0, 2, '2', 'Uzupełnić atesty do dokumentacji kładki', 'Brakuje atestów na śruby i na kratę pomostową.'),
  (20, 0, 8, 0, -1, '07:00', 8, 1, 2, 50, 2, 0, 14, '3', 'Przygotować stanowisko do spawania dźwigarów', 'Podpory, suwnica i przedłużenie odciągu.'),
  (21, 0, 8, 0, 0, '13:00', 2, 0, 1, 0, 2, 0, 13, '5', 'Sprawdzić kolizję stężeń z bramą', 'Rysunek szczytu w osi 1.'),
  (22, 0, 8, 0, 2, '09:00', 4, 3, 1, 0, 4, 0, 2, '2', 'Zaktualizować cennik malowania', 'Nowe ceny farb obowiązują od pierwszego dnia miesiąca.'),
  (23, 0, 8, 0, -2, '10:00', 2, 0, 7, 100, 3, 0, 2, '3', 'Spisać stan gazów technicznych', 'Butle pełne i puste, razem z numerami.'),
  (24, 0, 8, 0, 0, '09:00', 1, 2, 1, 0, 3, 0, 1, '2', 'Potwierdzić dane w umowie z przewoźnikiem', 'Nowy adres i numer rachunku.'),
  -- A plan with its stages
  (25, 0, 0, 0, -8, '08:00', 0, 25, 2, 0, 2, 0, 14, '2,13', 'Uruchomienie drugiej linii malarskiej', 'Od projektu wentylacji do pierwszej partii.'),
  (26, 25, 1, 0, -8, '08:00', 40, -3, 3, 100, 3, 0, 13, '5', 'Projekt wentylacji i odciągów', ''),
  (27, 25, 1, 0, -2, '08:00', 60, 8, 2, 25, 3, 0, 14, '3', 'Przebudowa hali C', ''),
  (28, 27, 8, 0, -1, '08:00', 8, 4, 2, 25, 2, 0, 14, '3', 'Opróżnić regały w hali C', 'Profile przenieść na plac pod wiatą.'),
  (29, 25, 1, 0, 9, '08:00', 24, 20, 1, 0, 3, 0, 13, '5', 'Próby i odbiór linii', ''),
  -- Terms
  (30, 0, 10, 0, 3, '12:00', 1, NULL, 1, 0, 3, 0, 2, '2', 'Przegląd samochodu służbowego', 'Zabrać dowód rejestracyjny.'),
  (31, 0, 10, 2, 4, '14:00', 1, NULL, 1, 0, 3, 0, 20, 'ALL', 'Zebranie pracowników', 'Stołówka. Wyniki kwartału i plan urlopów.'),
  (32, 0, 9, 0, -1, '07:00', 8, NULL, 3, 100, 3, 0, 5, '5', 'Praca zdalna', '')
), week AS (
  SELECT CURRENT_DATE - INTERVAL WEEKDAY(CURRENT_DATE) DAY + INTERVAL IF(WEEKDAY(CURRENT_DATE) > 4, 7, 0) DAY AS monday,
         IF(WEEKDAY(CURRENT_DATE) > 4, 0, WEEKDAY(CURRENT_DATE)) AS today
)
SELECT h.*, IF(h.kind BETWEEN 7 AND 12, 0, h.hours) AS worked, -- the others take place as planned
       CONCAT('{6A000000-0000-4000-8000-', LPAD(h.nr, 12, '0'), '}') AS GUID,
       IF(h.parent, CONCAT('{6A000000-0000-4000-8000-', LPAD(h.parent, 12, '0'), '}'), '') AS ParentGUID,
       TIMESTAMP(IF(h.day = 0, CURRENT_DATE, monday + INTERVAL h.day + today + 2 * FLOOR((h.day + today) / 5) DAY), h.begins)
         AS StartTime,
       monday + INTERVAL h.due + today + 2 * FLOOR((h.due + today) / 5) DAY + INTERVAL 16 HOUR AS DeadLine
FROM happenings h JOIN week;

INSERT INTO crm_commisions (GUID, ParentGUID, Rodzaj, PodRodzaj, Temat, Opis, Data, StartTime, EndTime, Duration, DeadLine,
                            `Status`, Progress, Priorytet, view_type, no_participate_in_calc_parent, no_calc_children,
                            www_tag_text, Work_StartTime, Work_EndTime, Work_Duration)
  SELECT h.GUID, h.ParentGUID, h.kind, h.sub, h.subject, h.words, LEAST(h.StartTime, NOW()) - INTERVAL 1 HOUR, h.StartTime,
         IF(h.kind = 0, h.DeadLine, h.StartTime + INTERVAL h.hours * 60 MINUTE), h.hours, h.DeadLine, h.state, h.progress, h.priority,
         CASE WHEN h.kind = 7 THEN 1 WHEN h.kind = 2 AND h.sub = 2 THEN 2 ELSE 0 END,
         IFNULL(r.no_participate_in_calc_parent, 0), IFNULL(r.no_calc_children, 0), ' ',
         h.StartTime, h.StartTime + INTERVAL h.worked * 60 MINUTE, h.worked
  FROM happenings h LEFT JOIN crm_rodzaje r ON r.Rodzaj = h.kind AND r.PodRodzaj = h.sub
  ORDER BY h.nr
ON DUPLICATE KEY UPDATE GUID = crm_commisions.GUID;

-- The stages of a plan are numbered. The letter about the foundations and the inspection of the anchors belong to the
-- contract of that hall, too.
INSERT INTO crm_commision_link (Link_From, Link_To, Link_Typ, Nr, Pozycja)
  SELECT GUID, ParentGUID, 1, IF(kind = 1, ROW_NUMBER() OVER (PARTITION BY parent, kind ORDER BY nr), 0), kind = 1
  FROM happenings WHERE parent > 0
  UNION ALL SELECT GUID, '{6A000000-0000-4000-8000-000000000001}', 2, 0, 0 FROM happenings WHERE nr IN (9, 17)
ON DUPLICATE KEY UPDATE Link_Typ = crm_commision_link.Link_Typ;

INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, KontrGUID, Stawka_h, stan, w_terminarzu)
  SELECT l.GUID, o.GUID, l.poziom, o.kontrGUID, o.stawka_h, o.rodzaj = 1 AND (l.state > 1 OR l.poziom = 0),
         _Is_In_Calendar(l.kind, l.poziom)
  FROM (SELECT GUID, kind, state, IF(kind IN (9, 10), responsible, 2) AS person, 0 AS poziom FROM happenings
        UNION ALL SELECT GUID, kind, state, responsible, 1 FROM happenings
        UNION ALL SELECT h.GUID, h.kind, h.state, p.nr, 2
                  FROM happenings h JOIN (SELECT seq AS nr FROM seq_1_to_20) p ON FIND_IN_SET(p.nr, h.performers)
        UNION ALL SELECT GUID, kind, state, client, 4 FROM happenings WHERE client > 0) l
    JOIN osoby o ON o.GUID = CONCAT('{10000000-0000-4000-8000-', LPAD(l.person, 12, '0'), '}')
  UNION ALL SELECT GUID, 'ALL', 2, '', 0, 0, 1 FROM happenings WHERE performers = 'ALL'
ON DUPLICATE KEY UPDATE poziom = crm_usr_links.poziom;

-- Once: who wants to be reminded of what.
UPDATE crm_usr_links l JOIN happenings h ON h.GUID = l.commisionGUID
  SET l.Alert = 1, l.AlertAt = NOW()
  WHERE h.nr IN (5, 19) AND l.poziom = 2 AND l.Alert = 0 AND l.AlertAt IS NULL;

INSERT INTO crm_log (guid, commissionguid, modify_date, osobaguid, zmiana_dotyczy, bylo, jest, Time_Sheet, log_urgent,
                     log_private)
WITH notes (nr, event, minutes, person, action, words, hours, urgent, private) AS (VALUES
  (1, 1, 95, 2, 'ADD_COMMENT', 'Żaneta sprawdza konstrukcję. Odpowiedź obiecana do końca tygodnia.', 0, 0, 0),
  (2, 2, 180, 5, 'TIME_SHEET', 'Obliczenia rygli i rysunek zmiany', 2.5, 0, 0),
  (3, 2, 190, 5, 'ADD_COMMENT', 'Rygle wystarczą, jedno stężenie trzeba przesunąć do następnego pola.', 0, 1, 0),
  (4, 7, 60, 14, 'ADD_COMMENT', 'Uznajemy. Przyczyna: malowanie przy zbyt dużej wilgotności.', 0, 1, 0),
  (5, 8, 300, 3, 'TIME_SHEET', 'Czyszczenie i podkład', 4, 0, 0),
  (6, 5, 30, 2, 'ADD_COMMENT', 'Próbki zamówione w lakierni.', 0, 0, 0),
  (7, 17, 320, 14, 'ADD_COMMENT', 'Rozstaw zgodny z rysunkiem, dwie kotwy do wyprostowania.', 0, 0, 0),
  (8, 19, 45, 2, 'ADD_COMMENT', 'Zadzwonić jeszcze raz do hurtowni śrub.', 0, 0, 1),
  (9, 20, 200, 3, 'TIME_SHEET', 'Ustawienie podpór', 3.5, 0, 0),
  (10, 23, 100, 3, 'ADD_COMMENT', 'Spis gotowy, proszę sprawdzić.', 0, 0, 0),
  (11, 28, 240, 3, 'TIME_SHEET', 'Pierwsze dwa regały', 4, 0, 0),
  (12, 17, 300, 3, 'TIME_SHEET', 'Pomiar kotew', 4, 0, 0)
)
SELECT CONCAT('{69000000-0000-4000-8000-', LPAD(n.nr, 12, '0'), '}'), h.GUID,
       LEAST(h.StartTime + INTERVAL n.minutes MINUTE, NOW()), CONCAT('{10000000-0000-4000-8000-', LPAD(n.person, 12, '0'), '}'),
       n.action, '', n.words, n.hours, n.urgent, n.private
FROM notes n JOIN happenings h ON h.nr = n.event
UNION ALL SELECT REPLACE(GUID, '{6A', '{68'), GUID, LEAST(StartTime, NOW()) - INTERVAL 1 HOUR,
                 '{10000000-0000-4000-8000-000000000002}', 'CREATE', '', subject, 0, 0, 0 FROM happenings
ON DUPLICATE KEY UPDATE guid = crm_log.guid;

UPDATE crm_commisions C JOIN happenings h USING (GUID)
  LEFT JOIN (SELECT commissionguid, SUM(Time_Sheet) AS worked FROM crm_log GROUP BY commissionguid) L ON L.commissionguid = C.GUID
  SET C.Work_Duration = IFNULL(L.worked, 0), C.Work_StartTime = C.StartTime,
      C.Work_EndTime = C.StartTime + INTERVAL IFNULL(L.worked, 0) * 60 MINUTE,
      C.Log_memo = CONCAT('{\\rtf1\\ansi\\ansicpg1252\\deff0{\\fonttbl{\\f0\\fswiss\\fprq2\\fcharset238 Tahoma;}}\\viewkind4\\uc1\\pard',
                          '\\lang1045\\b\\f0\\fs16 ', DATE(C.StartTime), '\\b0\\f1\\par\r\n\\pard\\li142\\f0 Dokonano zmian:\\par\r\n',
                          '\\pard\\f0 Zmieniono status zdarzenia\\f1\\par\r\n\\pard\\f0 \\f1\\par\r\n\\par }')
  WHERE C.Work_StartTime IS NULL AND h.state > 1;

DELIMITER //
BEGIN NOT ATOMIC
  FOR h IN (SELECT GUID FROM happenings WHERE parent = 0) DO
    CALL _Events_Sum_Subtree(h.GUID);
  END FOR;
END //
DELIMITER ;

DROP TEMPORARY TABLE happenings;

-- A template, whose visits the one who makes them answers for.
INSERT INTO crm_commisions (GUID, template_osoba, Rodzaj, Temat, Opis, Duration) VALUES
  ('{6A000000-0000-4000-8000-000000000100}', 'BIURO', 5, 'Pomiar na budowie',
   'Zabrać: rysunki, dalmierz, kask.\nSprawdzić: wymiary, dojazd, miejsce na dźwig.', 4)
ON DUPLICATE KEY UPDATE GUID = crm_commisions.GUID;
INSERT INTO crm_usr_links (commisionGUID, osoba, poziom) VALUES
  ('{6A000000-0000-4000-8000-000000000100}', '[ZALOGOWANY]', 1), ('{6A000000-0000-4000-8000-000000000100}', '[ZALOGOWANY]', 2),
  ('{6A000000-0000-4000-8000-000000000100}', '[KONTRAHENT]', 4)
ON DUPLICATE KEY UPDATE poziom = crm_usr_links.poziom;
