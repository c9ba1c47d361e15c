-- The book of revenue and expenses. A document stands in the column that it names; cars have costs of their own.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_zest(p_action varchar(100), p_option varchar(20), p3 varchar(255), p4 varchar(255),
                                         p5 varchar(255),
                                         p_date_from varchar(30), p_date_to varchar(30), p8 varchar(255),
                                         p9 varchar(255),
                                         p10 varchar(255), p11 varchar(255), p12 varchar(255))
  CASE p_action
  WHEN 'KPIR' THEN
    IF p_option = 'NARAST' THEN
      CREATE OR REPLACE TEMPORARY TABLE t_kpir_narast
        SELECT IFNULL(SUM(col7), 0) AS col7, IFNULL(SUM(col8), 0) AS col8, IFNULL(SUM(col9), 0) AS col9,
               IFNULL(SUM(col10), 0) AS col10,
               IFNULL(SUM(col11), 0) AS col11, IFNULL(SUM(col12), 0) AS col12, IFNULL(SUM(col13), 0) AS col13,
               IFNULL(SUM(col14), 0) AS col14
        FROM v_print_kpir WHERE datawplywu BETWEEN MAKEDATE(YEAR(p_date_from), 1) AND DATE(p_date_to);
    END IF;
    SELECT * FROM v_print_kpir WHERE datawplywu BETWEEN DATE(p_date_from) AND DATE(p_date_to) ORDER BY datawplywu, idn;
  WHEN 'KR' THEN -- by day
    SELECT datawplywu, COUNT(*) AS dokumentow, SUM(col7) AS col7, SUM(col8) AS col8, SUM(col9) AS col9,
           SUM(col10) AS col10,
           SUM(col11) AS col11, SUM(col14) AS col14
    FROM v_print_kpir WHERE datawplywu BETWEEN DATE(p_date_from) AND DATE(p_date_to)
    GROUP BY datawplywu ORDER BY datawplywu;
  WHEN 'KPIR_ROCZNE' THEN -- each month with those before it, from the first to the last; later ones repeat the last
    SELECT ELT(m.seq, 'Styczeń', 'Luty', 'Marzec', 'Kwiecień', 'Maj', 'Czerwiec', 'Lipiec', 'Sierpień', 'Wrzesień',
               'Październik',
               'Listopad', 'Grudzień') AS Miesiac,
           IFNULL(SUM(k.col9), 0) AS col9, IFNULL(SUM(k.col10), 0) AS col10, IFNULL(SUM(k.col11), 0) AS col11,
           IFNULL(SUM(k.col14), 0) AS col15, IFNULL(SUM(k.col9 - k.col10 - k.col11 - k.col14), 0) AS Dochod
    FROM seq_1_to_12 m
      LEFT JOIN v_print_kpir k ON k.datawplywu >= DATE(p_date_from)
        AND k.datawplywu < LEAST(MAKEDATE(YEAR(p_date_to), 1) + INTERVAL m.seq MONTH,
                                 LAST_DAY(p_date_to) + INTERVAL 1 DAY)
    WHERE m.seq >= MONTH(p_date_from) GROUP BY m.seq ORDER BY m.seq;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_zest', p_action);
  END CASE //

DELIMITER ;
