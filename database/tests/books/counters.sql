-- A counter belongs to a known kind of documents and never stands below zero.
SELECT * FROM (SELECT 'numdok' AS counters, Rodzaj, Magazyn, Nr FROM numdok
               UNION ALL SELECT 'numwewn', Rodzaj, Magazyn, Nr FROM numwewn) counters
WHERE Nr < 0 OR Rodzaj NOT IN (SELECT rodzaj FROM operdoc);

-- A kind is numbered, corrected and accompanied by known kinds.
SELECT rodzaj FROM operdoc
WHERE rodzaj_op_numeracji NOT IN (SELECT rodzaj FROM operdoc)
   OR CorrectionKind >= 0 AND CorrectionKind NOT IN (SELECT rodzaj FROM operdoc)
   OR LinkedKind >= 0 AND LinkedKind NOT IN (SELECT rodzaj FROM operdoc);

-- Whatever moves goods counts on a side of turnover.
SELECT rodzaj, nazwa FROM operdoc WHERE StockDir <= 2 AND Side > 2;
