-- They only tell the tax. What somebody has already paid for one stays as it was settled.
UPDATE opng SET rozrachunek = 0 WHERE rodzaj IN (83, 84) AND CRozliczone = 0;
