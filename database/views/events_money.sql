-- What contracts, orders and other events cost and earn, by the documents that name them.
-- After: documents_sales

-- A position belongs to the event of its own document, and one of a delivery note that names none to that of its invoice.
CREATE OR REPLACE VIEW v_pozycje_zdarzen_pierwotne AS
  SELECT n.zlecenieGUID, p.GUID
  FROM opng n JOIN oppo p ON p.idnoper = n.GUID AND p.guidkorpo = ''
  WHERE n.zlecenieGUID <> '' AND n.deleted = 0
  UNION ALL
  SELECT f.zlecenieGUID, p.GUID
  FROM opng f JOIN oppo p ON p.idnoperfin = f.GUID AND p.guidkorpo = '' JOIN opng n ON n.GUID = p.idnoper AND n.zlecenieGUID = ''
  WHERE f.zlecenieGUID <> '' AND f.FVRUdoWZ = 1 AND f.deleted = 0;

-- What corrects a position belongs where that does, whatever its document says. The event comes first: left to itself, the server would read all
-- positions of the company.
CREATE OR REPLACE VIEW v_pozycje_zdarzen AS
  SELECT z.zlecenieGUID, p.* FROM v_pozycje_zdarzen_pierwotne z STRAIGHT_JOIN oppo p ON p.GUID = z.GUID AND p.Tymczasowa = 0
  UNION ALL
  SELECT z.zlecenieGUID, p.* FROM v_pozycje_zdarzen_pierwotne z STRAIGHT_JOIN oppo p FORCE INDEX (guidkorpo) ON p.guidkorpo = z.GUID AND p.Tymczasowa = 0;

-- What the stock gave for it, less what came back.
CREATE OR REPLACE VIEW v_rozchody_zdarzen AS
  SELECT p.zlecenieGUID, p.idnoper, p.idn, IF(p.domagazynu <> 0, -1, 1) * p.wartmag AS koszt
  FROM v_pozycje_zdarzen p JOIN operdoc d ON d.rodzaj = p.rodzaj
  WHERE p.wartmag <> 0 AND (p.rodzaj IN (10, 11, 14, 16, 70) OR d.upr_optyp = 'opng|rodzaj|ST');

-- It costs that, and the services and other purchases that name it, less products that have cost their material and hours before
-- (_Event_Find_Taken). It earns its sales; an advance is no sale yet.
-- Ask for one event at a time: the server then reads its documents alone.
CREATE OR REPLACE VIEW v_kwoty_zdarzen AS
  SELECT zlecenieGUID, idnoper, koszt, 0 AS sprzedaz FROM v_rozchody_zdarzen
  UNION ALL
  SELECT zlecenieGUID, idnoper, -koszt, 0 FROM crm_money_taken
  UNION ALL
  SELECT p.zlecenieGUID, p.idnoperfin, p.wartnet, 0 -- also when they stand on a delivery note that has been invoiced
  FROM v_pozycje_zdarzen p JOIN operdoc d ON d.rodzaj = p.rodzaj
  WHERE p.usluga = 1 AND (d.upr_optyp = 'opng|rodzaj|ZT' OR p.rodzaj IN (12, 17) AND p.idnWZ <> '' AND p.idnoperfin <> p.idnoper)
  UNION ALL
  SELECT p.zlecenieGUID, s.idnoperfin, 0, s.wartnet
  FROM v_pozycje_zdarzen p STRAIGHT_JOIN v_sprzedaz_pozycje s ON s.GUID = p.GUID
  WHERE s.usluga <> 8
  UNION ALL -- purchases and sales without goods; of the others VAT that is not deducted, as the stock does not hold it
  SELECT n.zlecenieGUID, n.GUID,
         IF(n.rodzaj IN (29, 30, 31, 32), 0,
            IF(d.upr_optyp = 'opng|rodzaj|ZT', 0, n.netto) + n.bezodliczen + n.vat_bez_odliczenia_paliwo + n.vat_bez_odliczenia_pojazd),
         IF(n.rodzaj IN (29, 30, 31, 32), n.netto, 0)
  FROM opng n JOIN operdoc d ON d.rodzaj = n.rodzaj
  WHERE n.zlecenieGUID <> '' AND (n.rodzaj IN (23, 24, 25, 26, 82, 29, 30, 31, 32) OR d.upr_optyp = 'opng|rodzaj|ZT')
    AND n.deleted = 0 AND n.Tymczasowa = 0;
