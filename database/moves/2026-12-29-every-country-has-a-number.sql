-- Those that a company has added had none, so no person could live there.
UPDATE Kraje K
  JOIN (SELECT idn_kraju, ROW_NUMBER() OVER (ORDER BY idn_kraju) + (SELECT MAX(Idn) FROM Kraje) AS number FROM Kraje WHERE Idn = 0) N
    ON N.idn_kraju = K.idn_kraju
SET K.Idn = N.number;
