-- The codes that workers pick when they begin and end their work on a task card. A company may have others.
INSERT INTO slowniki_pierwotne_def (GUID, Nazwa) VALUES
  ('K_ZAD_START', 'Karty zadaniowe - kody rozpoczęcia'),
  ('K_ZAD_KONIEC', 'Karty zadaniowe - kody końca')
ON DUPLICATE KEY UPDATE GUID = slowniki_pierwotne_def.GUID;

INSERT INTO slowniki_pierwotne (Slownik_GUID, `Value`, DisplayValue, lp) VALUES
  ('K_ZAD_START', 'START', 'Początek pracy', '01'),
  ('K_ZAD_START', 'WZNOWIENIE', 'Powrót po przerwie', '02'),
  ('K_ZAD_KONIEC', 'KONIEC', 'Praca wykonana', '01'),
  ('K_ZAD_KONIEC', 'PRZERWA', 'Przerwa w pracy', '02'),
  ('K_ZAD_KONIEC', 'POSTOJ', 'Brak materiału lub awaria', '03')
ON DUPLICATE KEY UPDATE Slownik_GUID = slowniki_pierwotne.Slownik_GUID;
