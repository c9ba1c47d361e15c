-- VAT registers; the numbers are fixed.
INSERT INTO rejestry_vat (idn, nazwa, symbol) VALUES
  (2020, 'Rejestr VAT zakupów', 'ZAK'),
  (2021, 'Rejestr dostaw towarów i świadczenia usług', 'SPR'),
  (2022, 'Rejestr eksportu towarów', 'EXP'),
  (2023, 'Rejestr dostaw wewnątrzwspólnotowych', 'WDT'),
  (2024, 'Rejestr nabyć wewnątrzwspólnotowych', 'WNT'),
  (2025, 'Rejestr importu', 'IMP'),
  (2026, 'Rejestr wewnątrzwspólnotowych transakcji trójstronnych', 'TRO'),
  (2027, 'Rejestr czynności szczególnych, dla których zastosujemy stawkę 0', 'SZC'),
  (2028, 'Rejestr VAT zakupów 5%', 'ZA5'),
  (2029, 'Rejestr faktur wewnętrznych', 'WEW')
ON DUPLICATE KEY UPDATE idn = rejestry_vat.idn;

INSERT INTO kasy (idn, nazwakasy, waluta, symbol) VALUES
  (1, 'Kasa główna', 0, 'KG')
ON DUPLICATE KEY UPDATE idn = kasy.idn;

INSERT INTO banki (Idn, NazwaKonta, Waluta, drukowac) VALUES
  (1, 'Rachunek podstawowy', 0, 1)
ON DUPLICATE KEY UPDATE Idn = banki.Idn;

INSERT INTO plankont (guid, symbol, nazwa) VALUES
  ('*', '*', 'Plan kont')
ON DUPLICATE KEY UPDATE guid = plankont.guid;
