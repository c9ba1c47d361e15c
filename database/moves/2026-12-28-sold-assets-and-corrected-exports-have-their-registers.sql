-- New ones: those of declared months stay where they were declared.
UPDATE operdoc SET RV_Id = 2021 WHERE rodzaj = 92 AND RV_Id = 0;
UPDATE operdoc SET RV_Id = 2022 WHERE rodzaj = 90 AND RV_Id = 2023;
