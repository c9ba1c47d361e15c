-- A place of the company stands under one that exists.
SELECT GUID, Nazwa FROM erp_area_nodes WHERE ParentGUID <> '' AND ParentGUID NOT IN (SELECT GUID FROM erp_area_nodes);
