-- It was looked up by the name of their town.
UPDATE kontrah k
SET IsoCountryCode = COALESCE((SELECT NULLIF(IDCountry, '') FROM geo_int_adr_link WHERE GUID = _Main_Address_Of(k.GUID)),
                              (SELECT MIN(IDNKraju) FROM Miasta WHERE NazwaMiasta = k.NazwaMiasta), 'PL')
WHERE IsoCountryCode = '';
