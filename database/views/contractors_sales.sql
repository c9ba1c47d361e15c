-- Receipts, invoices and their corrections.
CREATE OR REPLACE VIEW v_sprzedaz_kontrah AS
  SELECT o.KontrGUID, o.AkwizytorGUID, o.datawystaw, o.netto, o.brutto, o.GUID, o.dataplatnosci,
         o.netto_bez_zaliczki - o.ewidenc AS zysk
  FROM opng o JOIN operdoc d ON d.rodzaj = o.rodzaj
  WHERE d.upr_optyp = 'opng|rodzaj|ST' AND o.deleted = 0 AND o.Tymczasowa = 0;
