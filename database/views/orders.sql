-- What is open of each position of an order, and how much of it the warehouse that issues it has now. Who realises a
-- reservation is not held back by those of others; what is bought or made comes from no stock.
CREATE OR REPLACE VIEW v_zmpo_realizacja AS
  SELECT o.*, IF(o.Dostepne IS NULL, o.DoRealizacji, GREATEST(LEAST(o.DoRealizacji, o.Dostepne), 0)) AS MogeZrealizowac
  FROM (SELECT P.GUID, P.idnNG, P.wydaje, T.ilosc AS W_Magazynie, T.zarezerwowano,
               GREATEST(P.ilosc - P.zrealizowano, 0) AS DoRealizacji,
               -- also of what has only been offered
               IF(P.usluga <= 0 AND P.MagTyp <> 0 AND P.Side <> 0 AND (P.Side < 4 OR P.Partner = 1),
                  IFNULL(T.ilosc - IF(P.reserve, 0, T.zarezerwowano), 0), NULL) AS Dostepne
        FROM (SELECT Z.*, K.Side, K.Partner,
                     IF(K.Partner = 1 AND Z.MagTyp = 2 AND Z.magazynwys <> 0, Z.magazynwys, Z.idnmagazyn) AS wydaje
              FROM zmpo Z JOIN operdoc K ON K.rodzaj = Z.rodzaj) P
          LEFT JOIN TowrPo T ON T.idntowr = P.idntowr AND T.magazyn = P.wydaje) o;

-- What the open part of each position holds in stock: ordered from suppliers, owed to customers, reserved.
CREATE OR REPLACE VIEW v_zmpo_stan AS
  SELECT P.GUID, P.idnNG, P.idntowr, P.idnmagazyn AS magazyn,
         IF(P.MagTyp = 2, 0, GREATEST(P.ilosc - P.zrealizowano, 0)) AS zamowiono,
         IF(P.MagTyp = 2, GREATEST(P.ilosc - P.zrealizowano, 0), 0) AS zamowiono_OO,
         IF(P.reserve AND D.Side > 0 AND P.MagTyp <> 0, GREATEST(P.ilosc - P.zrealizowano, 0), 0) AS zarezerwowano
  FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja JOIN operdoc D ON D.rodzaj = P.rodzaj
  WHERE D.Side < 4 AND P.Tymczasowa = 0 AND P.usluga <= 0 AND P.idntowr <> '' AND P.idnmagazyn > 0;
