-- A stored document has its content, and a link has none.
SELECT GUID, Nazwa FROM dokumenty WHERE (Link = 0) <> (dokument IS NULL);

-- The persons of a document go with it.
SELECT commisionGUID FROM crm_usr_links WHERE typ = 1001 AND commisionGUID NOT IN (SELECT GUID FROM dokumenty);
