-- After: construction
-- The work centres by the names that they have here.
UPDATE IReg SET ValueA = 'CNC' WHERE idkey = 'Gniazda_rozkroju' AND ValueA = 'CA,CP';
UPDATE IReg SET ValueA = 'SP1,SP2,LEA' WHERE idkey = 'Gniazda_spawania' AND ValueA = 'LST1,LST2,LEA';

-- What the work on the columns may cost.
UPDATE pr_tob SET budzet = 36000 WHERE Case_GUID = '{60000000-0000-4000-8000-000000000003}' AND Def_Obj = 8 AND budzet = 0;
