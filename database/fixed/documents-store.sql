INSERT INTO rodzaje_doc (idn, Opis) VALUES
  (1, 'Dokument')
ON DUPLICATE KEY UPDATE idn = rodzaje_doc.idn;

-- Types of files; stored printouts use number 26.
INSERT INTO typy_bloba (Idn, Ext, Opis) VALUES
  (26, '.pdf', 'Dokument PDF'),
  (1, '.html', 'Strona WWW'),
  (2, '.htm', 'Strona WWW'),
  (3, '.txt', 'Dokument tekstowy'),
  (4, '.rtf', 'Dokument tekstowy'),
  (5, '.doc', 'Dokument edytora tekstu'),
  (6, '.docx', 'Dokument edytora tekstu'),
  (7, '.odt', 'Dokument edytora tekstu'),
  (8, '.xls', 'Arkusz kalkulacyjny'),
  (9, '.xlsx', 'Arkusz kalkulacyjny'),
  (10, '.xml', 'Dokument XML'),
  (11, '.eml', 'Wiadomość e-mail'),
  (12, '.vcf', 'Wizytówka'),
  (13, '.bmp', 'Obraz'),
  (14, '.gif', 'Obraz'),
  (15, '.jpg', 'Obraz'),
  (16, '.jpeg', 'Obraz'),
  (17, '.png', 'Obraz')
ON DUPLICATE KEY UPDATE Idn = typy_bloba.Idn;
