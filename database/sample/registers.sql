-- The shop at the gate.
INSERT INTO kasyfiskalne (idn, nazwa, nr_com, nr_tem, Klasa_Cenowa, typ_interfejsu) VALUES
  (1, 'Sklep przy bramie', 1, 1, 3, 0)
ON DUPLICATE KEY UPDATE idn = kasyfiskalne.idn;

-- Its register knows goods by their barcodes.
UPDATE IReg SET ValueB = 0 WHERE idkey = 'KasaFiskalnaSymbToKodKres';
