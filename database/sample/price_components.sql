-- After: prices
-- What is added to the purchase price of steel and fasteners that are resold.
INSERT INTO skladniki_dict (idn, nazwa, typ) VALUES (1, 'Marża handlowa', 1), (2, 'Koszty zakupu', 0), (3, 'Cięcie i pakowanie', 2)
ON DUPLICATE KEY UPDATE idn = skladniki_dict.idn;

INSERT INTO skladniki_cen (idn, treenode, klasa, skladnik, wartosc) VALUES
  (1, '*|Materiały', 1, 1, 22), (2, '*|Materiały', 1, 2, 3), (3, '*|Materiały|Rury i profile', 1, 3, 0.4),
  (4, '*|Materiały', 2, 1, 14), (5, '*|Materiały', 2, 2, 3), (6, '*|Złącza', 1, 1, 35), (7, '*|Złącza', 2, 1, 25)
ON DUPLICATE KEY UPDATE idn = skladniki_cen.idn;
