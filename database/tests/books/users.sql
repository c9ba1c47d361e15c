-- A login belongs to a person who is marked as a user.
SELECT login FROM _user_accounts WHERE osobaGUID NOT IN (SELECT GUID FROM osoby WHERE rodzaj = 1 AND user_type = 1);

-- The company has an administrator who can log on.
SELECT 'nobody' FROM DUAL
WHERE NOT EXISTS (SELECT 1 FROM osoby o JOIN _user_accounts a ON a.osobaGUID = o.GUID AND a.nieaktywne = 0
                  WHERE o.administrator <> 0 AND o.deleted = 0 AND o.nieaktywny = 0);
