-- Nothing had ever put a document into the book of revenue and expenses.
UPDATE operdoc SET KPR = CASE WHEN rodzaj IN (64, 65, 66, 75, 78, 83, 84) THEN 0 WHEN rodzaj = 92 THEN 8
                              WHEN grupa IN (0, 3) THEN 7 WHEN grupa = 1 THEN 10 WHEN grupa = 4 THEN 13 ELSE 0 END
  WHERE KPR = 0;
UPDATE opng n JOIN operdoc k ON k.rodzaj = n.rodzaj SET n.kolumnaKPR = k.KPR, n.`localtime` = n.`localtime`
  WHERE n.kolumnaKPR = 0 AND k.KPR <> 0;
