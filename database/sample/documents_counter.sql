-- After: contractors, dictionaries
UPDATE kontrah SET TreeNode = 'Wszystkie|Handel', klasacenowa = 3, odpowiada = 'biuro', zalozona = CURRENT_DATE - INTERVAL 5 YEAR
WHERE Symbol = 'DETAL' AND TreeNode = '';

-- Goods are in stock as soon as their purchase is saved; who wants it otherwise ticks "Tymczasowa?" in the wizard.
UPDATE IReg SET ValueB = 1 WHERE idkey = 'Nie_pytaj_o_tymczasowosc';
