-- The short one is that of operations.
UPDATE rcpo SET opislong = opis, `localtime` = `localtime` WHERE IsTop = 0 AND IFNULL(opislong, '') = '' AND opis <> '';
