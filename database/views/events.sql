-- Who sees which event: those linked to it, and the members of groups that are. A pair may stand here several times.
-- Asked for one event at a time, (SELECT 1 ... WHERE commisionGUID = C.GUID ... LIMIT 1): for an IN or EXISTS the server
-- gathers whatever that person has ever seen.
CREATE OR REPLACE VIEW v_crm_visible AS
  SELECT l.commisionGUID, g.osobaGUID, l.osoba, l.poziom, l.stan, l.w_terminarzu
  FROM crm_usr_links l JOIN grupy_osob g ON g.grupaGUID = l.osoba;

-- The events that count: no templates, and none that is deleted.
CREATE OR REPLACE VIEW v_crm_live AS
  SELECT *
  FROM crm_commisions
  WHERE template_osoba = '' AND deleted = 0;

-- Orders with their sub-orders, deleted ones and templates too.
CREATE OR REPLACE VIEW v_crm_orders AS
  SELECT *
  FROM crm_commisions
  WHERE Rodzaj = 12;

-- Sub-orders alone: what has a construction, a technology and work.
CREATE OR REPLACE VIEW v_crm_sub_orders AS
  SELECT *
  FROM v_crm_orders
  WHERE PodRodzaj = 1;

-- Contracts, and orders with their sub-orders: whatever has a row in zlec. Deleted ones and templates too.
CREATE OR REPLACE VIEW v_crm_cost_orders AS
  SELECT *
  FROM crm_commisions
  WHERE Rodzaj = 12 OR Rodzaj = 0 AND PodRodzaj = 1;

-- Shipments of parcels, deleted ones and templates too.
CREATE OR REPLACE VIEW v_crm_shipments AS
  SELECT *
  FROM crm_commisions
  WHERE Rodzaj = 13 AND PodRodzaj = 3;

-- The persons of events by name. The contractor is that of the link, else that of its person.
CREATE OR REPLACE VIEW v_crm_persons AS
  SELECT l.commisionGUID, l.poziom, l.osoba, TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona)) AS name,
         NULLIF(o.nazwa_dzialu, '') AS dzial, k.GUID AS kontrGUID, k.Symbol AS kontrSymbol
  FROM crm_usr_links l
    LEFT JOIN osoby o ON o.GUID = l.osoba
    LEFT JOIN kontrah k ON k.GUID = IF(l.KontrGUID = '', o.kontrGUID, l.KontrGUID);

-- Whom an event is for, the first one first. Contracts and orders have a contractor of their own, and so has an event
-- with an order document.
-- That of others is whoever stands on the client's side; not the author's own firm, as he is put there by himself.
CREATE OR REPLACE VIEW v_crm_clients AS
  SELECT C.GUID AS commisionGUID, IFNULL(l.idn, 0) AS idn, k.GUID AS kontrGUID, k.Symbol AS kontrSymbol,
         k.nazwa AS kontrNazwa, k.wojewodztwo,
         k.katcol0
  FROM crm_commisions C
    LEFT JOIN zlec o ON o.GUID = C.GUID AND o.kontrguid <> '' AND (C.Rodzaj = 12 OR C.Rodzaj = 0 AND C.PodRodzaj = 1)
    LEFT JOIN zmng z ON z.GUID = C.GUID AND z.kontrGUID <> '' AND z.deleted = 0
    LEFT JOIN crm_usr_links l ON l.commisionGUID = C.GUID AND l.poziom = 4 AND o.GUID IS NULL AND z.GUID IS NULL
    LEFT JOIN osoby p ON p.GUID = l.osoba
    JOIN kontrah k ON k.GUID = COALESCE(o.kontrguid, z.kontrGUID, NULLIF(l.KontrGUID, ''), p.kontrGUID)
    LEFT JOIN crm_usr_links a ON a.commisionGUID = l.commisionGUID AND a.poziom = 0 AND a.KontrGUID = k.GUID
  WHERE a.idn IS NULL;

-- All who may be meant: whoever stands in one of the places that v_crm_clients weighs against each other. It finds the
-- events of a contractor without looking at those of others.
CREATE OR REPLACE VIEW v_crm_named_clients AS
  SELECT GUID AS commisionGUID, kontrguid AS kontrGUID FROM zlec
  UNION ALL SELECT GUID, kontrGUID FROM zmng
  UNION ALL SELECT commisionGUID, KontrGUID FROM crm_usr_links WHERE poziom = 4
  UNION ALL SELECT l.commisionGUID, p.kontrGUID FROM osoby p JOIN crm_usr_links l ON l.osoba = p.GUID AND l.poziom = 4;

-- Every event with what lists show of it to anybody. A column that a SELECT does not name costs nothing.
CREATE OR REPLACE VIEW v_crm_events AS
  SELECT C.*, C.conclusion AS wnioski, C.Duration_ToDo AS Duration_Left, r.Nazwa AS RodzajNazwa, r.Img_Idx AS ImgIdx,
    (SELECT statusName FROM `status` WHERE statusID = C.`Status`) AS NameStatus,
    (SELECT sevName FROM severity WHERE sevID = C.Priorytet) AS PriorytetLK,
    (SELECT typeName FROM `type` WHERE typeID = C.typ) AS TypZgloszenia,
    (SELECT foundInName FROM foundIn WHERE foundInID = C.source) AS NameSource,
    (SELECT COUNT(*) FROM dokumenty WHERE Tabela = 'crm_commisions' AND Klucz = C.GUID) AS IleDoc,
    (SELECT MAX(modify_date) FROM crm_log WHERE commissionguid = C.GUID AND log_private = 0) AS ost_zmiana,

    (SELECT LEFT(GROUP_CONCAT(DISTINCT name SEPARATOR ', '), 250)
     FROM v_crm_persons WHERE commisionGUID = C.GUID AND poziom = 0) AS kreator,
    (SELECT LEFT(GROUP_CONCAT(DISTINCT name SEPARATOR ', '), 250)
     FROM v_crm_persons WHERE commisionGUID = C.GUID AND poziom = 1) AS OsobyOdpowiedzialne,
    (SELECT LEFT(GROUP_CONCAT(DISTINCT dzial SEPARATOR ', '), 250)
     FROM v_crm_persons WHERE commisionGUID = C.GUID AND poziom = 1) AS DzialyOdpowiedzialne,
    (SELECT LEFT(GROUP_CONCAT(DISTINCT name SEPARATOR ', '), 250)
     FROM v_crm_persons WHERE commisionGUID = C.GUID AND poziom = 2) AS OsobyWykonawcy,
    (SELECT LEFT(GROUP_CONCAT(DISTINCT dzial SEPARATOR ', '), 250)
     FROM v_crm_persons WHERE commisionGUID = C.GUID AND poziom = 2) AS DzialyWykonawcy,
    (SELECT LEFT(GROUP_CONCAT(DISTINCT name SEPARATOR ', '), 250)
     FROM v_crm_persons WHERE commisionGUID = C.GUID AND poziom = 4) AS NazwiskoImie,
    (SELECT LEFT(GROUP_CONCAT(DISTINCT dzial SEPARATOR ', '), 250)
     FROM v_crm_persons WHERE commisionGUID = C.GUID AND poziom = 4) AS DzialyPostulujace,

    (SELECT MIN(osoba) FROM v_crm_persons WHERE commisionGUID = C.GUID AND poziom = 4) AS osoba,
    (SELECT kontrGUID FROM v_crm_clients WHERE commisionGUID = C.GUID ORDER BY idn LIMIT 1) AS KontrGUID,
    (SELECT LEFT(GROUP_CONCAT(DISTINCT kontrSymbol SEPARATOR ', '), 250)
     FROM v_crm_clients WHERE commisionGUID = C.GUID) AS KontrahSymbol,
    (SELECT LEFT(GROUP_CONCAT(DISTINCT kontrNazwa SEPARATOR ', '), 250)
     FROM v_crm_clients WHERE commisionGUID = C.GUID) AS KontrahNazwa,

    -- The order document of an offer has the offer's key.
    IFNULL(z.nettowal, 0) AS wartnettowal, IFNULL((SELECT Symbol FROM waluty WHERE IDN = z.waluta), '.') AS walutastr,
    IFNULL((SELECT LEFT(GROUP_CONCAT(DISTINCT v.valuex SEPARATOR ', '), 250)
            FROM zmpo p JOIN TowrNg t ON t.GUID = p.idntowr
              JOIN katcols v ON v.typ = 1 AND v.colnr = 1 AND v.klucz = t.katcol0 AND v.rok IN (0, YEAR(CURRENT_DATE))
            WHERE p.idnNG = z.GUID AND p.wersja = z.wersja), '.') AS katcol0Str,
    (SELECT LEFT(GROUP_CONCAT(DISTINCT k.nazwa SEPARATOR ', '), 200)
     FROM zmpo p JOIN TowrNg t ON t.GUID = p.idntowr JOIN klasyrabatowe k ON k.idn = t.klasarabatowa
     WHERE p.idnNG = z.GUID AND p.wersja = z.wersja) AS klasa_rabat
  FROM crm_commisions C
    LEFT JOIN crm_rodzaje r ON r.Rodzaj = C.Rodzaj AND r.PodRodzaj = C.PodRodzaj
    LEFT JOIN zmng z ON z.GUID = C.GUID AND C.Rodzaj = 11 AND C.PodRodzaj = 1;

-- The reminders that are due by mail, with the address of whoever wants to be reminded.
CREATE OR REPLACE VIEW v_crm_mail_alerts AS
  SELECT l.idn, l.commisionGUID, l.osoba, l.AlertAt, C.Temat,
         (SELECT PIM_Contact_Of(GUID, 3) FROM osoby WHERE GUID = l.osoba AND deleted = 0 AND nieaktywny = 0) AS email
  FROM crm_usr_links l JOIN v_crm_live C ON C.GUID = l.commisionGUID
  WHERE l.Alert = 2 AND l.AlertAt <= NOW() AND C.`Status` < 3;
