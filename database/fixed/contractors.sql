-- After: dictionaries, prices
-- Receipts are made out to whoever stands at the counter and pays there. Companies that have customers have made one themselves.
INSERT INTO kontrah (GUID, Symbol, nazwa, IsoCountryCode, lang_id, odbiorca, platnikGUID, klasacenowa, sposplat, zalozona, no_limit)
  SELECT '{20000000-0000-4000-8002-000000000001}', 'DETAL', 'Klient detaliczny', 'PL', 'pl', 1, '{20000000-0000-4000-8002-000000000001}',
         1, 2, CURRENT_DATE, 1
  FROM DUAL WHERE NOT EXISTS (SELECT 1 FROM kontrah)
ON DUPLICATE KEY UPDATE GUID = kontrah.GUID;
