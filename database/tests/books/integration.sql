-- The outside ERP gets the hours of the log: each entry once, on its day.
SELECT o.ID FROM out_krz_wyst o LEFT JOIN v_pr_booked_work w ON w.IsKRz = 1 AND w.Wpis = o.krpo_rIDN
WHERE w.Wpis IS NULL OR w.Godziny <> o.Liczba_Godzin_zreal OR w.Dzien <> o.`Data` OR w.PodzlecGUID <> o.podzlecGUID;

-- A position's hours go after its plan.
SELECT ID FROM out_krz_wyst WHERE stan IN (1, 2) AND stan_planu <> 2;

-- What stands beside a card as registered is one registration, with its time.
SELECT r.REFERENCE FROM in_rejestracje r LEFT JOIN pr_krwork w ON w.RCP = r.REFERENCE GROUP BY r.REFERENCE
HAVING COUNT(w.GUID) <> MAX(r.przeniesiony) OR MAX(r.przeniesiony AND (w.wSec, w.PracGUID) <> (r.wSec, r.PracGUID));

-- The card and the registration that stand beside each other are both there.
SELECT w.GUID FROM pr_krwork w LEFT JOIN in_rejestracje r ON r.REFERENCE = w.RCP
  LEFT JOIN pr_krng K ON K.GUID = w.kngGUID
WHERE K.GUID IS NULL OR w.RCP <> '' AND r.REFERENCE IS NULL;
