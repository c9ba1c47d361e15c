-- After: contractors, dictionaries
-- Receipts are made out to whoever stands at the counter and pays there.
INSERT INTO kontrah (GUID, Symbol, nazwa, IsoCountryCode, lang_id, odbiorca, TreeNode, platnikGUID, klasacenowa,
                     klasarabatowa, sposplat, odpowiada, zalozona, rodzaj2, no_limit)
  VALUES ('{20000000-0000-4000-8002-000000000001}', 'DETAL', 'Klient detaliczny', 'PL', 'pl', 1, 'Wszystkie|Handel',
          '{20000000-0000-4000-8002-000000000001}', 3, 0, 2, 'biuro', CURRENT_DATE - INTERVAL 5 YEAR, 0, 1)
ON DUPLICATE KEY UPDATE GUID = kontrah.GUID;
UPDATE IReg SET ValueA = '{20000000-0000-4000-8002-000000000001}' WHERE idkey = 'UstawDomyslnyKontrahDlaSTZS' AND ValueA = '';

-- Goods are in stock as soon as their purchase is saved; who wants it otherwise ticks "Tymczasowa?" in the wizard.
UPDATE IReg SET ValueB = 1 WHERE idkey = 'Nie_pytaj_o_tymczasowosc';
