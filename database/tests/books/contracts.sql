-- Every contract and order has its cost order: of the same kind and number, and deleted with it.
SELECT C.GUID, C.nrwewn FROM v_crm_cost_orders C LEFT JOIN zlec z ON z.GUID = C.GUID
WHERE C.template_osoba = ''
  AND NOT (z.Rodzaj, z.nr_zlecenia, z.deleted) <=> (C.Rodzaj = 0, C.nrwewn, C.deleted);

-- Every cost order has its event, and somebody who sees it.
SELECT GUID, nr_zlecenia FROM zlec
WHERE GUID NOT IN (SELECT GUID FROM crm_commisions) OR GUID NOT IN (SELECT commisionGUID FROM crm_usr_links);

-- An order belongs to the contract that it stands under, a sub-order to that of its order.
SELECT z.GUID, z.nr_zlecenia FROM zlec z JOIN crm_commisions C ON C.GUID = z.GUID JOIN zlec p ON p.GUID = C.ParentGUID
WHERE C.Rodzaj = 12 AND z.KontraktGUID <> IF(p.Rodzaj = 1, p.GUID, p.KontraktGUID);

-- A sub-order has the header that its technology hangs on.
SELECT GUID, nrwewn FROM v_crm_sub_orders
WHERE template_osoba = '' AND GUID NOT IN (SELECT GUID FROM zmng WHERE rodzaj = 73);
