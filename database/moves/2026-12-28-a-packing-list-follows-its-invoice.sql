-- It was printed in place of the invoice, as an original.
UPDATE rep_sekcje
SET PrintWithPrev = 1, ShowDialog = 0, Opis = 'Specyfikacja do faktury',
    Params = 'NoStopka=1\nV_NoOriginal=1\nNaglowekFaktury=Specyfikacja do faktury'
WHERE scenario = 'STZTMGZM_FV_SPEC' AND lp = 1 AND file = 'R_FVSpec.fr3' AND Params = 'NoStopka=1';
