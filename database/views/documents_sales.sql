-- Positions as they were sold: those of sales documents and, once an invoice has taken them over, of delivery notes and of what came back.
-- Their document is the one that the customer pays, idnoperfin. An invoice made from notes has at most services
-- of its own, so nothing counts twice. Corrections have negative quantities and values.
CREATE OR REPLACE VIEW v_sprzedaz_pozycje AS
  SELECT O.*
  FROM oppo O JOIN operdoc D ON D.rodzaj = O.rodzaj
  WHERE O.Tymczasowa = 0
    AND (D.upr_optyp = 'opng|rodzaj|ST' OR O.rodzaj IN (10, 16, 70) AND O.idnWZ <> '' AND O.idnoperfin <> O.idnoper);

-- Delivered, or come back, and not invoiced yet: the payer will owe it.
CREATE OR REPLACE VIEW v_wydane_bez_faktury AS
  SELECT N.GUID, N.platnikGUID, P.wartbrt
  FROM opng N JOIN oppo P ON P.idnoper = N.GUID AND P.idnWZ = ''
  WHERE N.rodzaj IN (10, 16, 70) AND N.deleted = 0 AND N.Tymczasowa = 0;
