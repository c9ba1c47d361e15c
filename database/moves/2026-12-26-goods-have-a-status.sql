-- Cards were made without a status, which counted as active.
UPDATE TowrNg SET promocja_status = 1
WHERE promocja_status = 0 AND NOT EXISTS (SELECT 1 FROM status_zapisu WHERE rodzaj = 0 AND idn = 0);
