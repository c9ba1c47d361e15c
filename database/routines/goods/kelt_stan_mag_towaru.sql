-- The stock of one card of goods day by day. The caller makes the table, then for each warehouse has the days worked
-- out ('0') and added to it, and reads t_stany_magazyny.

DELIMITER //

CREATE OR REPLACE PROCEDURE kelt_stan_mag_towaru(p_action varchar(100), p_towr_guid varchar(38), p_magazyn int,
                                                 p_date_from varchar(30), p_date_to varchar(30), p_kontr varchar(38),
                                                 p_akwizytor varchar(38), p_rodzaj varchar(20), p9 varchar(255),
                                                 p10 varchar(255))
  CASE p_action
  WHEN 'CREATE_TABLE_FOR_MAGAZYNY' THEN
    CREATE OR REPLACE TEMPORARY TABLE t_stany_magazyny (
      magazyn int, magazyn_opis varchar(255), data date, przychod decimal(18,6), rozchod decimal(18,6),
      stan decimal(18,6) COMMENT 'at the end of the day');
  WHEN '0' THEN
    CALL _Stock_Of_Days(p_towr_guid, p_magazyn, NULLIF(p_date_from, ''), NULLIF(p_date_to, ''), p_kontr, p_akwizytor,
                        p_rodzaj);
  WHEN 'PRZEPISZ_REKORDY' THEN
    INSERT INTO t_stany_magazyny SELECT * FROM t_stock_of_days ORDER BY magazyn, data;
  ELSE
    CALL _Raise_Unknown_Action('kelt_stan_mag_towaru', p_action);
  END CASE //

-- Warehouse 0 is all of them. Contractor, representative and kind choose the movements that are shown; the stock is
-- always the whole one, counted back from today's.
CREATE OR REPLACE PROCEDURE _Stock_Of_Days(p_goods varchar(38), p_warehouse int, p_from date, p_to date,
                                           p_contractor varchar(38), p_agent varchar(38), p_kind varchar(20))
  CREATE OR REPLACE TEMPORARY TABLE t_stock_of_days AS
  WITH moves AS (
    SELECT V.magazyn, DATE(V.datawplywu) AS data, V.ilosc,
           p_contractor IN ('', N.kontrGUID) AND p_agent IN ('', N.akwizytorGUID)
             AND p_kind IN ('', CONCAT(N.rodzaj)) AS shown
    FROM oppo_mag V JOIN opng N ON N.GUID = V.IdnOper
    WHERE V.idntowr = p_goods AND p_warehouse IN (0, V.magazyn) AND (p_from IS NULL OR V.datawplywu >= p_from)),
  days AS (
    SELECT magazyn, data, MAX(shown) AS shown, SUM(shown * GREATEST(ilosc, 0)) AS przychod,
           SUM(shown * GREATEST(-ilosc, 0)) AS rozchod,
           SUM(SUM(ilosc)) OVER (PARTITION BY magazyn ORDER BY data DESC) - SUM(ilosc) AS moved_since
    FROM moves GROUP BY magazyn, data)
  SELECT D.magazyn, M.Opis AS magazyn_opis, D.data, D.przychod, D.rozchod, IFNULL(P.ilosc, 0) - D.moved_since AS stan
  FROM days D
    LEFT JOIN TowrPo P ON P.idntowr = p_goods AND P.magazyn = D.magazyn
    LEFT JOIN Magazyny M ON M.IdnMagazynu = D.magazyn
  WHERE D.shown AND (p_to IS NULL OR D.data <= p_to) //

DELIMITER ;
