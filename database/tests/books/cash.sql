-- A document of a cash desk or a bank account belongs to a report, and a report has one opening balance.
SELECT grupaoper, nrkasy, nrraportu FROM v_kasa_bank
GROUP BY grupaoper, nrkasy, nrraportu HAVING SUM(bilans) <> 1 OR nrraportu = '';

-- A report begins with what the one before it began with and its documents.
SELECT * FROM (
  SELECT grupaoper, nrkasy, nrraportu, SUM(wplata - wyplata) AS closing,
         LEAD(SUM(IF(bilans, wplata - wyplata, 0)))
           OVER (PARTITION BY grupaoper, nrkasy ORDER BY MIN(IF(bilans, idn, NULL))) AS next_opening
  FROM v_kasa_bank GROUP BY grupaoper, nrkasy, nrraportu) reports
WHERE closing <> next_opening;
