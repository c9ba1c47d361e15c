-- What a position is in all statements of turnover, sales and profit: the documents' registers, "Zysk ze sprzedaży",
-- stock of a day, events.
-- It counts on the side that its kind belongs to: goods that a customer returns are taken off the issues. So rozchod_z
-- and przychod_do name the warehouse of either side, a transfer's on both; znak turns its stored values into what they
-- add there, and koszt is what the stock gave or, below 0, got back for it. A provisional document adds nothing, and an
-- advance is no sale yet. Profit comes from what leaves: goods for nobody to pay are a loss. Transfers and stock-takings
-- earn nothing, nor does what corrects a purchase: it makes the goods cheaper or dearer.
CREATE OR REPLACE VIEW v_obroty AS
  SELECT p.*, d.grupa, d.Side, d.Partner, d.StockDir <> d.Side AS zwrot,
         CASE d.Side WHEN 2 THEN p.zmagazynu + p.domagazynu WHEN 1 THEN p.zmagazynu ELSE 0 END AS rozchod_z,
         CASE d.Side WHEN 0 THEN p.zmagazynu + p.domagazynu WHEN 1 THEN p.domagazynu ELSE 0 END AS przychod_do,
         IF(p.guidkorpo = '', d.TypedSign, 1) * (p.Tymczasowa = 0 AND p.usluga <> 8) AS znak,
         IF(d.Side = IF(p.domagazynu = 0, 0, 2), -1, 1) * (p.Tymczasowa = 0) * p.wartmag AS koszt,
         IF(d.Side = 2 OR d.Side = 0 AND p.zmagazynu <> 0 AND p.ilosc <> 0 AND p.guidkorpo = '',
            (IF(p.guidkorpo = '', d.TypedSign, 1) * (p.usluga <> 8) *
             (p.idnWZ NOT IN ('PROBY_REKLAMA', 'niefakturowana')) * p.wartnet
             - IF(d.Side = IF(p.domagazynu = 0, 0, 2), -1, 1) * p.wartmag) * (d.Side - 1) * (p.Tymczasowa = 0)
             * (d.SubType <> 2), 0) AS zysk
  FROM oppo p LEFT JOIN operdoc d ON d.rodzaj = p.rodzaj;

-- Each position as oppo_roczne counts it.
CREATE OR REPLACE VIEW v_oppo_roczne AS
  SELECT o.idn, t.idn AS towar, IFNULL(YEAR(o.datawplywu), 0) AS rok, o.rodzaj, o.usluga, o.zmagazynu, o.domagazynu,
         o.guidkorpo <> '' AS koryguje, SIGN(o.ilosc) AS znak_ilosci, SIGN(o.waga) AS znak_wagi, o.Partner, o.zwrot,
         o.rozchod_z, o.przychod_do, o.znak, o.ilosc, o.waga, o.wartmag, o.wartnet
  FROM v_obroty o JOIN TowrNg t ON t.GUID = o.idntowr
  WHERE o.Tymczasowa = 0 AND (o.zmagazynu <> 0 OR o.domagazynu <> 0);

-- Positions as they were sold: those of sales documents and, once an invoice has taken them over, of delivery notes and
-- of what came back.
-- Their document is the one that the customer pays, idnoperfin. An invoice made from notes has at most services
-- of its own, so nothing counts twice. Corrections have negative quantities and values.
CREATE OR REPLACE VIEW v_sprzedaz_pozycje AS
  SELECT * FROM v_obroty
  WHERE Tymczasowa = 0 AND usluga <> 8 AND Partner = 1 AND (grupa = 0 OR idnWZ <> '' AND idnoperfin <> idnoper);

-- Delivered, or come back, and not invoiced yet: the payer will owe it. A provisional invoice claims nothing, so what
-- stands on one still counts here.
CREATE OR REPLACE VIEW v_wydane_bez_faktury AS
  SELECT N.GUID, N.platnikGUID, P.wartbrt
  FROM opng N JOIN operdoc D ON D.rodzaj = N.rodzaj JOIN oppo P ON P.idnoper = N.GUID
    LEFT JOIN opng F ON F.GUID = P.idnWZ
  WHERE D.grupa = 2 AND D.Partner = 1 AND N.deleted = 0 AND N.Tymczasowa = 0 AND (P.idnWZ = '' OR F.Tymczasowa = 1);
