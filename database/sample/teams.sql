-- A team and a mailing list.
-- After: persons
INSERT INTO osoby (GUID, rodzaj, group_type, idnuser, Nazwisko) VALUES
  ('{10000000-0000-4000-8000-000000000151}', 0, 2, 'NARADA', 'Narada produkcyjna'),
  ('{10000000-0000-4000-8000-000000000152}', 0, 2, 'NOWOŚCI', 'Nowości dla budów')
ON DUPLICATE KEY UPDATE GUID = osoby.GUID;

INSERT INTO grupy_osob (grupaGUID, osobaGUID)
WITH members (team, person) AS (VALUES
  (151, 151), (151, 3), (151, 13), (151, 14), (151, 20),
  (152, 152), (152, 21), (152, 22), (152, 23), (152, 24)
)
SELECT CONCAT('{10000000-0000-4000-8000-', LPAD(team, 12, '0'), '}'),
       CONCAT('{10000000-0000-4000-8000-', LPAD(person, 12, '0'), '}')
FROM members
ON DUPLICATE KEY UPDATE grupaGUID = grupy_osob.grupaGUID;
