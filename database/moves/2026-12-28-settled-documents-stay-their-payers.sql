-- A contractor's card may name another payer later.
UPDATE rozrach r JOIN opng n ON n.GUID = r.idnoper SET r.platnikGUID = n.platnikGUID WHERE r.platnikGUID = '';
