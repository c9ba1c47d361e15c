-- Counters went on from year to year. They are those of this year now, where the masks show it; work cards have no mask.
UPDATE numdok n JOIN operdoc k ON k.rodzaj = n.Rodzaj SET n.Rok = YEAR(CURRENT_DATE) WHERE n.Rok = 0 AND LOCATE('%Y', k.mask);
UPDATE numwewn n JOIN operdoc k ON k.rodzaj = n.Rodzaj SET n.Rok = YEAR(CURRENT_DATE) WHERE n.Rok = 0 AND LOCATE('%Y', k.mask_wewn) AND n.Rodzaj <> 99;
