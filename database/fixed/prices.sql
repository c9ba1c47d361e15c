-- Price classes: 0 is open to everybody, 1 the default of contractors.
INSERT INTO klasycen (idn, nazwa, czy_ceny_brt, ugrpGUID) VALUES
  (0, 'Domyślna', 0, 'ALL'),
  (1, 'Cena podstawowa', 0, 'ALL')
ON DUPLICATE KEY UPDATE idn = klasycen.idn;

-- Discount classes of contractors (K) and goods (T); every pair has its row.
INSERT INTO klasyrabatowe (idn, nazwa, typ) VALUES
  (1, 'Bez rabatu', 'K'),
  (2, 'Bez rabatu', 'T')
ON DUPLICATE KEY UPDATE idn = klasyrabatowe.idn;

INSERT INTO tabrabat (klasarabattowar, klasarabatkontrah, procent, cennik) VALUES
  (2, 1, 0, 1)
ON DUPLICATE KEY UPDATE klasarabattowar = tabrabat.klasarabattowar;
