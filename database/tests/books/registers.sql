-- A cash register has at most one reading of which nobody knows yet whether its counters were zeroed after it.
SELECT kasa FROM kasyfiskalne_sprzedaz WHERE stan < 2 GROUP BY kasa HAVING COUNT(DISTINCT odczyt) > 1;

-- All sales of a reading have gone equally far.
SELECT odczyt FROM kasyfiskalne_sprzedaz GROUP BY odczyt HAVING COUNT(DISTINCT kasa, stan, czas) > 1;
