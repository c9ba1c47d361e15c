UPDATE rep_sekcje SET Params = REPLACE(Params, 'CALL1=SELECT nazwa, ulica, zipcode, NazwaMiasta, nip, regon FROM kontrah WHERE GUID = ''%s''',
  'CALL1=SELECT K.*, IF(K.IsoCountryCode = ''PL'', '''', UPPER(C.NAZWA)) AS kraj FROM kontrah K LEFT JOIN Kraje C ON C.idn_kraju = K.IsoCountryCode WHERE K.GUID = ''%s''')
WHERE scenario = 'KONTRAH_SERYJNY';
