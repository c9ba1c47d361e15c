-- What contracts, orders and other events cost and earn, by the documents that name them.
-- After: documents_sales

-- A position belongs to the event of its own document, and one of a delivery note that names none to that of its
-- invoice.
CREATE OR REPLACE VIEW v_pozycje_zdarzen_pierwotne AS
  SELECT n.zlecenieGUID, p.GUID
  FROM opng n JOIN oppo p ON p.idnoper = n.GUID AND p.guidkorpo = ''
  WHERE n.zlecenieGUID <> '' AND n.deleted = 0
  UNION ALL
  SELECT f.zlecenieGUID, p.GUID
  FROM opng f JOIN oppo p ON p.idnoperfin = f.GUID AND p.guidkorpo = ''
    JOIN opng n ON n.GUID = p.idnoper AND n.zlecenieGUID = ''
  WHERE f.zlecenieGUID <> '' AND f.FVRUdoWZ = 1 AND f.deleted = 0;

-- What corrects a position belongs where that does, whatever its document says. The event comes first: left to itself,
-- the server would read all positions of the company.
CREATE OR REPLACE VIEW v_pozycje_zdarzen AS
  SELECT z.zlecenieGUID, p.* FROM v_pozycje_zdarzen_pierwotne z
    STRAIGHT_JOIN oppo p ON p.GUID = z.GUID AND p.Tymczasowa = 0
  UNION ALL
  SELECT z.zlecenieGUID, p.* FROM v_pozycje_zdarzen_pierwotne z
    STRAIGHT_JOIN oppo p FORCE INDEX (guidkorpo) ON p.guidkorpo = z.GUID AND p.Tymczasowa = 0;

-- What the stock gave for it, less what came back. Who reads this says STRAIGHT_JOIN again: where a view becomes part of
-- a statement, only that of the statement counts.
CREATE OR REPLACE VIEW v_rozchody_zdarzen AS
  SELECT p.zlecenieGUID, o.idnoper, o.idn, o.koszt
  FROM v_pozycje_zdarzen p STRAIGHT_JOIN v_obroty o ON o.GUID = p.GUID
  WHERE o.koszt <> 0 AND o.Side = 2;

-- An event costs what the stock gave for it, and the services and other purchases that name it, less products that have
-- cost their material and hours before (_Event_Find_Taken). It earns its sales. Ask for one event at a time: the server
-- then reads its documents alone.
CREATE OR REPLACE VIEW v_kwoty_zdarzen AS
  SELECT STRAIGHT_JOIN zlecenieGUID, idnoper, koszt, 0 AS sprzedaz FROM v_rozchody_zdarzen
  UNION ALL
  SELECT zlecenieGUID, idnoper, -koszt, 0 FROM crm_money_taken
  UNION ALL
  SELECT p.zlecenieGUID, p.idnoperfin, p.wartnet, 0 -- also when they stand on a delivery note that has been invoiced
  FROM v_pozycje_zdarzen p JOIN operdoc d ON d.rodzaj = p.rodzaj
  WHERE p.usluga = 1 AND d.Partner = 2 AND (d.grupa = 1 OR p.idnWZ <> '' AND p.idnoperfin <> p.idnoper)
  UNION ALL
  SELECT p.zlecenieGUID, s.idnoperfin, 0, s.wartnet
  FROM v_pozycje_zdarzen p STRAIGHT_JOIN v_sprzedaz_pozycje s ON s.GUID = p.GUID
  UNION ALL -- purchases and sales without goods; of the others VAT that is not deducted, as the stock does not hold it
  SELECT n.zlecenieGUID, n.GUID,
         IF(d.grupa = 3, 0, IF(d.grupa = 1, 0, n.netto) + n.bezodliczen + n.vat_bez_odliczenia_paliwo +
            n.vat_bez_odliczenia_pojazd),
         IF(d.grupa = 3, n.netto, 0)
  FROM opng n JOIN operdoc d ON d.rodzaj = n.rodzaj
  WHERE n.zlecenieGUID <> '' AND d.grupa IN (1, 3, 4) AND n.deleted = 0 AND n.Tymczasowa = 0
    -- what is bought to stay, what the office only registers, internal invoices, sold equipment
    AND n.rodzaj NOT IN (75, 78, 104, 83, 84, 92);
