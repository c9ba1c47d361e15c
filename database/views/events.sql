-- Who sees which event: those linked to it, and the members of groups that are. A pair may stand here several times.
CREATE OR REPLACE VIEW v_crm_visible AS
  SELECT l.commisionGUID, g.osobaGUID, l.osoba, l.poziom, l.stan, l.w_terminarzu
  FROM crm_usr_links l JOIN grupy_osob g ON g.grupaGUID = l.osoba;

-- The events that count: no templates, and none that is deleted.
CREATE OR REPLACE VIEW v_crm_live AS
  SELECT *
  FROM crm_commisions
  WHERE template_osoba = '' AND deleted = 0;

-- The persons of events by name. The contractor is that of the link, else that of its person.
CREATE OR REPLACE VIEW v_crm_persons AS
  SELECT l.commisionGUID, l.poziom, l.osoba, TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona)) AS name,
         NULLIF(o.nazwa_dzialu, '') AS dzial, k.GUID AS kontrGUID, k.Symbol AS kontrSymbol, k.nazwa AS kontrNazwa,
         k.wojewodztwo, k.katcol0
  FROM crm_usr_links l
    LEFT JOIN osoby o ON o.GUID = l.osoba
    LEFT JOIN kontrah k ON k.GUID = IF(l.KontrGUID = '', o.kontrGUID, l.KontrGUID);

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
    -- Contracts and orders have a contractor of their own, whoever of his or of others takes part.
    IFNULL(K.GUID, (SELECT MIN(kontrGUID) FROM v_crm_persons WHERE commisionGUID = C.GUID AND poziom = 4)) AS KontrGUID,
    IFNULL(K.Symbol, (SELECT LEFT(GROUP_CONCAT(DISTINCT kontrSymbol SEPARATOR ', '), 250)
                      FROM v_crm_persons WHERE commisionGUID = C.GUID AND poziom = 4)) AS KontrahSymbol,
    IFNULL(K.nazwa, (SELECT LEFT(GROUP_CONCAT(DISTINCT kontrNazwa SEPARATOR ', '), 250)
                     FROM v_crm_persons WHERE commisionGUID = C.GUID AND poziom = 4)) AS KontrahNazwa,
    (SELECT LEFT(GROUP_CONCAT(DISTINCT v.valuex SEPARATOR ', '), 250)
     FROM v_crm_persons p
       JOIN katcols v ON v.typ = 0 AND v.colnr = 1 AND v.klucz = p.katcol0 AND v.rok IN (0, YEAR(CURRENT_DATE))
     WHERE p.commisionGUID = C.GUID AND p.poziom = 4) AS KontrahRegion,
    (SELECT MIN(w.nazwa) FROM v_crm_persons p JOIN wojewodztwa w ON w.idn = p.wojewodztwo
     WHERE p.commisionGUID = C.GUID AND p.poziom = 4) AS wojewodztwo,
    (SELECT LEFT(GROUP_CONCAT(DISTINCT b.treenode SEPARATOR ', '), 250)
     FROM v_crm_persons p JOIN kontrah_branze b ON b.kontrGUID = p.kontrGUID
     WHERE p.commisionGUID = C.GUID AND p.poziom = 4) AS branze_hontrah,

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
    LEFT JOIN (zlec o JOIN kontrah K ON K.GUID = o.kontrguid) ON o.GUID = C.GUID
    LEFT JOIN zmng z ON z.GUID = C.GUID AND C.Rodzaj = 11 AND C.PodRodzaj = 1;

-- The reminders that are due by mail, with the address of whoever wants to be reminded.
CREATE OR REPLACE VIEW v_crm_mail_alerts AS
  SELECT l.idn, l.commisionGUID, l.osoba, l.AlertAt, C.Temat,
         (SELECT k.adres FROM kontakty k JOIN osoby o ON o.GUID = k.osobaGUID AND o.deleted = 0 AND o.nieaktywny = 0
          WHERE k.osobaGUID = l.osoba AND k.typ_medium = 3 AND k.nieaktywny = 0 AND k.adres <> ''
          ORDER BY k.kontrGUID = '', k.priorytet DESC, k.idn LIMIT 1) AS email
  FROM crm_usr_links l JOIN v_crm_live C ON C.GUID = l.commisionGUID
  WHERE l.Alert = 2 AND l.AlertAt <= NOW() AND C.`Status` < 3;
