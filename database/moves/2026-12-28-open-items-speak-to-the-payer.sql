-- They have a presenter of their own, which knows his language and where he pays.
UPDATE rep_scenariusze SET Prezenter = 'ROZRACH' WHERE GUID = 'ROZRACH_OTWARTE' AND Prezenter = 'CALL';
