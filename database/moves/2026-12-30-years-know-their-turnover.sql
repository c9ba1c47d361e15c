-- The turnover of all goods is reckoned from what the positions of each year add up to.
CALL _Turnover_Count_All();
