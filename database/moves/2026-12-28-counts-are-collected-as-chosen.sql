-- Those of several days on one paper, when they are ticked.
UPDATE ips_ng
SET init_sql = REPLACE(REPLACE(REPLACE(init_sql, 'datawystaw = (SELECT', 'datawystaw IN (SELECT'), 'd.GUID = #GUID#', 'd.GUID IN (#ZAZNACZONE#)'),
                       '<= d.datawystaw)', '<= d.datawystaw GROUP BY d.GUID)'),
    data_sql = REPLACE(REPLACE(REPLACE(data_sql, 'datawystaw = (SELECT', 'datawystaw IN (SELECT'), 'd.GUID = #GUID#', 'd.GUID IN (#ZAZNACZONE#)'),
                       '<= d.datawystaw)', '<= d.datawystaw GROUP BY d.GUID)')
WHERE guid = '{C0000000-0000-4000-8000-000000000024}';
