-- Server-wide settings as variables of this connection. Names of variables cannot be computed, so each has its line.

DELIMITER //

CREATE OR REPLACE PROCEDURE SetGlobals()
BEGIN
  SELECT MAX(IF(`Key` = 'Owner', `Value`, NULL)), MAX(IF(`Key` = 'OPER.DELTA.Ver', `Value`, NULL)),
         MAX(IF(`Key` = 'DOC_with_AdrLink', `Value`, NULL)), MAX(IF(`Key` = 'DOC_with_AdrLink_Odbior', `Value`, NULL)),
         MAX(IF(`Key` = 'LOGON.user_accounts_Mode', `Value`, NULL))
    INTO @session.globals.Owner, @session.globals.OPER.DELTA.Ver,
         @session.globals.DOC_with_AdrLink, @session.globals.DOC_with_AdrLink_Odbior,
         @session.globals.LOGON.user_accounts_Mode
    FROM _db_globals;
  -- The groups responsible for construction and technology.
  SELECT MAX(IF(idnuser = 'TOB', GUID, NULL)), MAX(IF(idnuser = 'TOP', GUID, NULL)) INTO @GR_TOB, @GR_TOP
    FROM osoby WHERE idnuser IN ('TOB', 'TOP') AND rodzaj = 0;
END //

DELIMITER ;
