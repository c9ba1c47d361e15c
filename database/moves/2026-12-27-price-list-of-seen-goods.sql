-- The printed price list left out no goods of other access groups.
UPDATE ips_ng SET data_sql = REPLACE(data_sql, 'WHERE t.deleted = 0 AND ', 'WHERE t.deleted = 0 AND _Sees_Group(t.ugrpGUID) AND ')
WHERE guid = '{C0000000-0000-4000-8000-000000000001}' AND LOCATE('_Sees_Group', data_sql) = 0;
