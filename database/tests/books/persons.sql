-- Every person belongs to everybody's group and to himself, every group to itself.
SELECT GUID, Nazwisko FROM osoby
WHERE (GUID, GUID) NOT IN (SELECT grupaGUID, osobaGUID FROM grupy_osob)
   OR rodzaj = 1 AND GUID NOT IN (SELECT osobaGUID FROM grupy_osob WHERE grupaGUID = 'ALL');

-- A contact belongs to a person or a contractor that exists.
SELECT GUID, adres FROM kontakty
WHERE osobaGUID <> '' AND osobaGUID NOT IN (SELECT GUID FROM osoby)
   OR kontrGUID <> '' AND kontrGUID NOT IN (SELECT GUID FROM kontrah);
