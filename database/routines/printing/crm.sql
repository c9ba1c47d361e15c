-- Papers of events: lists of offers, task cards, the plan of a week, requests for business trips. On paper, too, an
-- event is seen by its persons alone, and private entries of its log by whoever wrote them. An administrator who has
-- chosen to see everything says so by 'ALL'.
-- After: crm

DELIMITER //

-- First name and surname of the first, second... of those who answer for an event, in the order of these texts.
CREATE OR REPLACE FUNCTION _Nth_Responsible(p_event varchar(38), p_number int) RETURNS varchar(255)
  READS SQL DATA SQL SECURITY INVOKER -- views are made before anybody has privileges
  RETURN IFNULL((SELECT name FROM (SELECT CONCAT(o.Imiona, ' ', o.Nazwisko) AS name,
                                          ROW_NUMBER() OVER (ORDER BY CONCAT(o.Imiona, ' ', o.Nazwisko)) AS place
                                   FROM crm_usr_links l JOIN osoby o ON o.GUID = l.osoba
                                   WHERE l.commisionGUID = p_event AND l.poziom = 1) persons
                 WHERE place = p_number), '') //

-- The goods of an offer, in its present version (' N.wersja') or in that of the number given.
CREATE OR REPLACE PROCEDURE fr_kelt_OF(p_action varchar(100), p_order_guid varchar(38), p_version varchar(50),
                                       p_scenario varchar(100), p5 varchar(255), p_option varchar(255))
  CASE p_action
  WHEN 'OfertaZM.CRM' THEN
    SELECT P.* FROM v_crm_offer_positions P JOIN zmng N ON N.GUID = P.idnNG
    WHERE P.idnNG = p_order_guid AND P.wersja = IF(p_version REGEXP '^ *[0-9]+ *$', p_version, N.wersja)
    ORDER BY P.Lp, P.GUID;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_OF', p_action);
  END CASE //

-- The condition is that of a list of events, which go by "C".
CREATE OR REPLACE PROCEDURE crm_pres_list(p_action varchar(100), p2 varchar(255), p_condition longtext, p4 varchar(255),
                                          p5 varchar(255), p6 varchar(255), p7 varchar(255))
BEGIN
  DECLARE v_statement longtext DEFAULT CONCAT(
    'SELECT C.GUID, C.nrwewn, C.Temat, C.StartTime, C.EndTime, C.DeadLine, C.NameStatus, C.OsobyOdpowiedzialne,',
    ' C.KontrahSymbol, C.KontrahNazwa, C.wartnettowal, C.walutastr, C.AGG_Progress',
    ' FROM v_crm_events C WHERE C.Rodzaj = 11 AND C.PodRodzaj = 1 AND C.template_osoba = ''''',
    ' AND (? = ''ALL'' OR (SELECT 1 FROM v_crm_visible
                           WHERE commisionGUID = C.GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1))',
    ' AND ', _Check_Condition(p_condition), ' ORDER BY C.StartTime, C.nrwewn');
  IF p_action <> 'ListaZdarzenOferty' THEN
    CALL _Raise_Unknown_Action('crm_pres_list', p_action);
  END IF;
  EXECUTE IMMEDIATE v_statement USING p2;
END //

-- Visits that a person has put down, for the request that he be sent there.
CREATE OR REPLACE PROCEDURE crm_Presenter(p_action varchar(100), p_person_guid text, p_date_from varchar(30),
                                          p_date_to varchar(30), p5 varchar(255), p6 varchar(255), p7 varchar(255))
  CASE p_action
  WHEN 'WniosekWystawieniePolecWyjSluzb' THEN
    SELECT C.GUID, C.idn, C.Temat, C.Opis, C.StartTime, C.EndTime, C.Duration, C.OsobyWykonawcy, C.NazwiskoImie,
           C.KontrahNazwa, IFNULL(CONCAT_WS(', ', NULLIF(k.ulica, ''), NULLIF(k.NazwaMiasta, '')), '') AS dokad,
           TRIM(CONCAT(o.Imiona, ' ', o.Nazwisko)) AS kto, o.stanowisko
    FROM crm_usr_links l
      JOIN v_crm_events C ON C.GUID = l.commisionGUID
      JOIN osoby o ON o.GUID = l.osoba
      LEFT JOIN kontrah k ON k.GUID = C.KontrGUID
    WHERE FIND_IN_SET(l.osoba, p_person_guid) AND l.poziom = 0 AND C.Rodzaj = 5 AND C.template_osoba = ''
      AND C.deleted = 0
      AND (p_date_from = '' OR DATE(C.StartTime) >= DATE(p_date_from))
        AND (p_date_to = '' OR DATE(C.StartTime) <= DATE(p_date_to))
      AND (SELECT 1 FROM v_crm_visible WHERE commisionGUID = C.GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1)
    ORDER BY kto, C.StartTime;
  ELSE
    CALL _Raise_Unknown_Action('crm_Presenter', p_action);
  END CASE //

CREATE OR REPLACE PROCEDURE kelt_crm_pres(p_action varchar(100), p_guid text, p3 varchar(255), p4 varchar(255),
                                          p5 varchar(255))
  CASE p_action
  WHEN 'KartaZadania_Header' THEN
    SELECT C.*, IFNULL(p.Temat, '') AS ParentTemat, IFNULL(p.nrwewn, '') AS ParentNr
    FROM v_crm_events C LEFT JOIN crm_commisions p ON p.GUID = NULLIF(C.ParentGUID, '')
      AND (p3 = 'ALL' OR (SELECT 1 FROM v_crm_visible
                          WHERE commisionGUID = p.GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1))
    WHERE C.GUID = p_guid;
  WHEN 'KartaZadania_Pozycje' THEN
    CALL _Events_Of_Card(p_guid, p3);
  WHEN 'RaportTygodniowy' THEN
    CALL _Events_Of_Plan(p_guid, p3);
  ELSE
    CALL _Raise_Unknown_Action('kelt_crm_pres', p_action);
  END CASE //

-- Whoever prints may see the event itself. What is to be done for a task: the tasks below it, and the work that was
-- noted.
CREATE OR REPLACE PROCEDURE _Events_Of_Card(p_event text, p_seen varchar(255))
BEGIN
  CALL _Events_Find_Below(p_event, 100);
  SELECT 1 AS grupa, C.Temat, C.OsobyWykonawcy AS osoba, C.StartTime AS kiedy, C.Duration AS godzin,
         C.NameStatus AS stan
  FROM t_events_below b JOIN v_crm_events C ON C.GUID = b.GUID
  WHERE b.Depth > 0
    AND (p_seen = 'ALL' OR (SELECT 1 FROM v_crm_visible
                            WHERE commisionGUID = C.GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1))
  UNION ALL
  SELECT 2, L.jest, TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona)), IFNULL(L.time_sheet_when, L.modify_date), L.Time_Sheet, ''
  FROM crm_log L LEFT JOIN osoby o ON o.GUID = L.osobaguid
  WHERE L.commissionguid = p_event AND L.zmiana_dotyczy = 'TIME_SHEET'
    AND (L.log_private = 0 OR L.osobaguid = @session.CurrOsobaGUID)
  ORDER BY grupa, kiedy;
END //

-- All that stands under a plan, day by day; an event without anything below it stands for itself.
CREATE OR REPLACE PROCEDURE _Events_Of_Plan(p_event text, p_seen varchar(255))
BEGIN
  CALL _Events_Find_Below(p_event, 100);
  SELECT DATE(C.StartTime) AS dzien, C.GUID, C.Temat, C.Opis, C.RodzajNazwa, C.StartTime, C.EndTime, C.Duration,
         C.OsobyOdpowiedzialne, C.OsobyWykonawcy, C.KontrahNazwa, C.NameStatus, C.AGG_Progress, r.Temat AS PlanTemat,
         r.StartTime AS PlanOd, r.EndTime AS PlanDo
  FROM t_events_below b JOIN v_crm_events C ON C.GUID = b.GUID JOIN crm_commisions r ON r.GUID = p_event
  WHERE (b.Depth > 0 OR NOT EXISTS (SELECT 1 FROM t_events_below k WHERE k.Depth > 0))
    AND (p_seen = 'ALL' OR b.Depth = 0 OR (SELECT 1 FROM v_crm_visible
                                           WHERE commisionGUID = C.GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1))
  ORDER BY C.StartTime, C.idn;
END //

DELIMITER ;
