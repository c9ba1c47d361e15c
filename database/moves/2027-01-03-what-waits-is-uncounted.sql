-- On the list of a stock-taking Iloscdo tells what is counted; it stood there from the beginning.
UPDATE oppo p JOIN opng n ON n.GUID = p.idnoper SET p.Iloscdo = 0, p.`localtime` = p.`localtime`
  WHERE n.rodzaj = 39 AND p.ilosc = 0;
UPDATE oppo_e p JOIN opng_e n ON n.GUID = p.idnoper SET p.Iloscdo = 0 WHERE n.rodzaj = 39 AND p.ilosc = 0;
