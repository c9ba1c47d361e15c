-- To find them, all plans were read.
DELETE Z FROM planprodpo_zam Z LEFT JOIN planprodpo P ON P.GUID = Z.planpoGUID WHERE P.GUID IS NULL;
UPDATE planprodpo_zam Z JOIN planprodpo P ON P.GUID = Z.planpoGUID SET Z.idnNG = P.idnNG;
