-- What a contractor was sold, by receipts, invoices and their corrections; the sums of v_sprzedaz_pozycje. An advance
-- is no sale yet, though he has to pay it (do_zaplaty).
CREATE OR REPLACE VIEW v_sprzedaz_kontrah AS
  SELECT o.KontrGUID, o.AkwizytorGUID, o.datawystaw, o.netto_bez_zaliczki AS netto, o.GUID, o.dataplatnosci,
         o.brutto AS do_zaplaty,
         o.brutto - IF(o.netto = o.netto_bez_zaliczki, 0,
                       (SELECT IFNULL(SUM(z.wartbrt), 0) FROM oppo z WHERE z.idnoperfin = o.GUID
                        AND z.usluga = 8)) AS brutto,
         o.netto_bez_zaliczki - o.ewidenc AS zysk
  FROM opng o JOIN operdoc d ON d.rodzaj = o.rodzaj
  WHERE d.grupa = 0 AND o.deleted = 0 AND o.Tymczasowa = 0;
