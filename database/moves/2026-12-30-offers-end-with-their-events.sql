-- Offers that had been accepted or given up as events stood as open ones among the orders.
UPDATE zmng n JOIN crm_commisions c ON c.GUID = n.GUID AND c.template_osoba = ''
  SET n.`status` = IF(c.`Status` = 8, 4, 2)
  WHERE n.rodzaj = 87 AND n.`status` NOT IN (2, 4) AND c.`Status` IN (3, 4, 8, 11);
