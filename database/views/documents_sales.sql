-- Positions as they were sold: those of sales documents and, once an invoice has taken them over, of delivery notes and of what came back.
-- Their document is the one that the customer pays, idnoperfin. An invoice made from notes has at most services
-- of its own, so nothing counts twice. Corrections have negative quantities and values.
CREATE OR REPLACE VIEW v_sprzedaz_pozycje AS
  SELECT O.*
  FROM oppo O JOIN operdoc D ON D.rodzaj = O.rodzaj
  WHERE O.Tymczasowa = 0
    AND (D.upr_optyp = 'opng|rodzaj|ST' OR O.rodzaj IN (10, 16, 70) AND O.idnWZ <> '' AND O.idnoperfin <> O.idnoper);
