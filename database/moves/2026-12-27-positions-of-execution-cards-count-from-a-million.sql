-- A number that is typed or scanned is that of a card or of a position, never of both.
ALTER TABLE pr_krpo AUTO_INCREMENT = 1000001;
