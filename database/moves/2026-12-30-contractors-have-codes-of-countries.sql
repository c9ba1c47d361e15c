-- The card wrote the country's name.
UPDATE kontrah K JOIN Kraje C ON C.NAZWA = K.IsoCountryCode SET K.IsoCountryCode = C.idn_kraju;
