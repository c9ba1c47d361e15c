-- Counters went on from year to year. They are those of this year now, where the masks show it, and the last year goes on behind them; work
-- cards have no mask.
INSERT IGNORE INTO numdok (Rodzaj, Magazyn, Rok, Nr)
  SELECT n.Rodzaj, n.Magazyn, YEAR(CURRENT_DATE) - 1, n.Nr FROM numdok n JOIN operdoc k ON k.rodzaj = n.Rodzaj WHERE n.Rok = 0 AND LOCATE('%Y', k.mask);
UPDATE numdok n JOIN operdoc k ON k.rodzaj = n.Rodzaj SET n.Rok = YEAR(CURRENT_DATE) WHERE n.Rok = 0 AND LOCATE('%Y', k.mask);
INSERT IGNORE INTO numwewn (Rodzaj, Magazyn, Rok, Nr)
  SELECT n.Rodzaj, n.Magazyn, YEAR(CURRENT_DATE) - 1, n.Nr FROM numwewn n JOIN operdoc k ON k.rodzaj = n.Rodzaj
  WHERE n.Rok = 0 AND LOCATE('%Y', k.mask_wewn) AND n.Rodzaj <> 99;
UPDATE numwewn n JOIN operdoc k ON k.rodzaj = n.Rodzaj SET n.Rok = YEAR(CURRENT_DATE) WHERE n.Rok = 0 AND LOCATE('%Y', k.mask_wewn) AND n.Rodzaj <> 99;
