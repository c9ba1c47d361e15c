-- The company's own rule for which positions of a correction are printed.
UPDATE IReg SET ValueX = REPLACE(ValueX, 'towrnazwa_jest<>towrnazwa_bylo', 'towrnazwa_jest<>towrnazwa_bylo or Jednostka<>Jednostka_bylo')
  WHERE idpath = 'Wydruki' AND idkey = 'Having_pozycji_wydruku_korekty' AND ValueX NOT LIKE '%Jednostka\_bylo%';
