-- The printout of open items asks the list for its day.
UPDATE rep_sekcje SET Params = REPLACE(Params, '''[Scenario]'', '''', '''', '''', '''')', '''[Scenario]'', ''#DZIEN#'', '''', '''', '''')')
  WHERE scenario = 'ROZRACH_OTWARTE' AND Params LIKE '%fr\_kelt\_rozrach%';
