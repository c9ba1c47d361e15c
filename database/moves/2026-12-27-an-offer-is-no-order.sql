-- What is shown beside a contractor took offers and production orders for his last order.
UPDATE olap_funkcje SET sql_text = REPLACE(sql_text, 'WHERE kontrGUID = ? AND Tymczasowa = 0 ORDER',
                                           'WHERE kontrGUID = ? AND rodzaj NOT IN (73, 87) AND Tymczasowa = 0 AND deleted = 0 ORDER')
WHERE ID = 'K_ZAMOWIENIE';
