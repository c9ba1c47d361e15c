-- It stood in no register. Documents that are stored keep theirs: their month may have been declared.
UPDATE operdoc SET RV_Id = 2021 WHERE rodzaj = 92 AND RV_Id = 0;
