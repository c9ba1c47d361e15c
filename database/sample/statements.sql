-- The work centres by the names that they have here.
UPDATE IReg SET ValueA = 'CNC' WHERE idkey = 'Gniazda_rozkroju' AND ValueA = 'CA,CP';
UPDATE IReg SET ValueA = 'SP1,SP2,LEA' WHERE idkey = 'Gniazda_spawania' AND ValueA = 'LST1,LST2,LEA';
