-- Every person belongs to everybody's group and to himself, every group to itself.
SELECT GUID, Nazwisko FROM osoby
WHERE (GUID, GUID) NOT IN (SELECT grupaGUID, osobaGUID FROM grupy_osob)
   OR rodzaj = 1 AND GUID NOT IN (SELECT osobaGUID FROM grupy_osob WHERE grupaGUID = 'ALL');

-- A contact belongs to a person or a contractor that exists.
SELECT GUID, adres FROM kontakty
WHERE osobaGUID <> '' AND osobaGUID NOT IN (SELECT GUID FROM osoby)
   OR kontrGUID <> '' AND kontrGUID NOT IN (SELECT GUID FROM kontrah);

-- Skills and measures are somebody's, and of a feature that exists.
SELECT idn, Opis FROM umiejetnosci
WHERE GUID_Pracownika NOT IN (SELECT GUID FROM osoby) OR IdnDetalu NOT IN (SELECT idn FROM osoby_cechy);

-- A leave is somebody's, and does not end before it begins.
SELECT idn FROM plan_urlopow WHERE GUID_Pracownika NOT IN (SELECT GUID FROM osoby) OR UrlopDo < UrlopOd;
