-- The group of everybody: owner of unrestricted records and root of the tree of persons.
INSERT INTO osoby (GUID, rodzaj, user_type, idnuser, Nazwisko, uGrpGUID) VALUES
  ('ALL', 0, 1, 'ALL', 'Wszyscy', 'ALL')
ON DUPLICATE KEY UPDATE GUID = osoby.GUID;

INSERT INTO grupy_osob (grupaGUID, osobaGUID) VALUES ('ALL', 'ALL')
ON DUPLICATE KEY UPDATE grupaGUID = grupy_osob.grupaGUID;
