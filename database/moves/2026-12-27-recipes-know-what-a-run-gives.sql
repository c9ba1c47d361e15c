-- It was typed by hand, and unit prices were divided by it.
UPDATE rcng SET ilosc_produktu_ng = _Recipe_Yield(GUID), `localtime` = `localtime` WHERE Top_oper_def_type = '';
