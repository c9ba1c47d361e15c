-- The figures on a contractor's card that the server works out every night.

DELIMITER //

-- A period of 90 days is today and the 89 before it. Turnover and profit are net, of the sales documents by their day
-- of issue. Visits count once they have begun. The delay is that of the payments of the period, weighted by their
-- amounts; one made in time is no delay.
CREATE OR REPLACE PROCEDURE _Contractor_Figures()
BEGIN
  DECLARE v_quarter date DEFAULT CURRENT_DATE - INTERVAL 89 DAY;
  DECLARE v_year date DEFAULT CURRENT_DATE - INTERVAL 364 DAY;
  DECLARE v_new_year date DEFAULT MAKEDATE(YEAR(CURRENT_DATE), 1);
  -- Gathered first, so that the cards are held for a moment only.
  CREATE OR REPLACE TEMPORARY TABLE t_figures_sales (PRIMARY KEY (KontrGUID)) AS
    SELECT KontrGUID, SUM(netto * (datawystaw >= v_year)) AS obrot_365,
           SUM(netto * (datawystaw >= v_quarter)) AS obrot_90,
           SUM(zysk * (datawystaw >= v_year)) AS zysk_365, SUM(zysk * (datawystaw >= v_quarter)) AS zysk_90,
           SUM(netto * (datawystaw >= v_new_year)) AS obrot_roku
    FROM v_sprzedaz_kontrah WHERE datawystaw BETWEEN LEAST(v_year, v_new_year) AND CURRENT_DATE GROUP BY KontrGUID;
  CREATE OR REPLACE TEMPORARY TABLE t_figures_visits (PRIMARY KEY (KontrGUID)) AS
    SELECT l.KontrGUID, COUNT(DISTINCT c.GUID) AS wizyty_365,
           COUNT(DISTINCT IF(c.StartTime >= v_quarter, c.GUID, NULL)) AS wizyty_90
    FROM crm_commisions c JOIN v_crm_clients l ON l.commisionGUID = c.GUID
    WHERE c.Rodzaj = 5 AND c.deleted = 0 AND c.template_osoba = '' AND c.StartTime BETWEEN v_year AND NOW()
    GROUP BY l.KontrGUID;
  CREATE OR REPLACE TEMPORARY TABLE t_figures_delays (PRIMARY KEY (KontrGUID)) AS
    SELECT KontrGUID, ROUND(SUM(paid * days) / SUM(paid), 4) AS dni_365,
           ROUND(SUM(paid * days * recent) / NULLIF(SUM(paid * recent), 0), 4) AS dni_90
    FROM (SELECT s.KontrGUID, ABS(r.kwota) AS paid, GREATEST(DATEDIFF(r.data, s.dataplatnosci), 0) AS days,
                 r.data >= v_quarter AS recent
          FROM rozrach r JOIN v_sprzedaz_kontrah s ON s.GUID = r.idnoper
          WHERE r.data BETWEEN v_year AND CURRENT_DATE AND r.kwota <> 0 AND s.do_zaplaty > 0
            AND s.dataplatnosci IS NOT NULL) payments
    GROUP BY KontrGUID;
  UPDATE kontrah k
    LEFT JOIN t_figures_sales s ON s.KontrGUID = k.GUID
    LEFT JOIN t_figures_visits v ON v.KontrGUID = k.GUID
    LEFT JOIN t_figures_delays d ON d.KontrGUID = k.GUID
  SET k.obrot_365 = IFNULL(s.obrot_365, 0), k.obrot_90 = IFNULL(s.obrot_90, 0),
      k.obrot_ost_365 = IFNULL(s.obrot_roku, 0),
      k.zysk_365 = IFNULL(s.zysk_365, 0), k.zysk_90 = IFNULL(s.zysk_90, 0),
      k.liczba_wizyt_365 = IFNULL(v.wizyty_365, 0), k.liczba_wizyt_90 = IFNULL(v.wizyty_90, 0),
      k.opozn_sr365 = IFNULL(d.dni_365, 0), k.opozn_sr90 = IFNULL(d.dni_90, 0),
      k.data_aktualizacji_stat = NOW();
  DROP TEMPORARY TABLE t_figures_sales, t_figures_visits, t_figures_delays;
END //

-- Workstations: call
CREATE OR REPLACE PROCEDURE _Contractor_Statistics()
BEGIN
  CALL _Contractor_Figures();
  FOR customer IN (SELECT DISTINCT kontrGUID FROM zmng WHERE kontrGUID <> '') DO
    CALL _Contractor_Order_Rhythm(customer.kontrGUID);
  END FOR;
END //

-- At two o'clock; a server that is off at night makes up for it in the first hour of its day.
CREATE OR REPLACE EVENT nightly_statistics ON SCHEDULE EVERY 1 HOUR STARTS CURRENT_DATE + INTERVAL 26 HOUR
  DO IF NOT EXISTS (SELECT 1 FROM kontrah
                    WHERE data_aktualizacji_stat >= DATE(NOW() - INTERVAL 2 HOUR) + INTERVAL 2 HOUR) THEN
    CALL _Contractor_Statistics();
  END IF //

DELIMITER ;
