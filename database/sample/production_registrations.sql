-- The time clock of the cutting shop, as the last import from the outside ERP has brought it: two men on the columns' cards, and
-- one who has just begun.
-- After: production_execution, persons

DELIMITER //
BEGIN NOT ATOMIC
  IF NOT EXISTS (SELECT 1 FROM in_rejestracje) THEN
    START TRANSACTION;
    INSERT IGNORE INTO QP (REFERENCE, NR_EWID) VALUES ('P14', '0014'), ('P15', '0015');
    INSERT IGNORE INTO QZL (REFERENCE, NUMER) VALUES ('Z1', 'P-101/1/1');
    INSERT IGNORE INTO QUD_SKL (REFERENCE, SYMBOL) VALUES ('W1', 'W-1');
    INSERT IGNORE INTO QUSERS (REFERENCE, NAZWA) VALUES ('K1', 'Kiosk hala A');
    INSERT IGNORE INTO QREJH (REFERENCE, `DATA`, QWYDZIAL, ZL, KIOSK, P, KARTA, CZAS_OD, CZAS_DO, RODZAJ, ZAPISANO)
    WITH shifts (nr, person, card, ago, begins, ends, kind) AS (VALUES
      (1, 'P14', 1, 11, '06:00', '14:00', 'CP'), (2, 'P15', 2, 11, '06:00', '14:00', 'CP'), (3, 'P15', 2, 11, '14:00', '15:30', 'N50'),
      (4, 'P14', 1, 8, '06:00', '13:40', 'CP'), (5, 'P15', 2, 8, '06:05', '14:00', 'CP'), (6, 'P14', 1, 0, '06:00', NULL, 'CP')
    )
    SELECT s.nr, s.day, 'W1', 'Z1', 'K1', s.person, K.NrWewn, TIMESTAMP(s.day, s.begins), TIMESTAMP(s.day, s.ends), s.kind,
           TIMESTAMP(s.day, IFNULL(s.ends, s.begins))
    FROM (SELECT *, CURRENT_DATE - INTERVAL ago DAY - INTERVAL GREATEST(0, WEEKDAY(CURRENT_DATE - INTERVAL ago DAY) - 4) DAY AS day
          FROM shifts) s
      JOIN (SELECT NrWewn, ROW_NUMBER() OVER (ORDER BY NrWewn) AS nr FROM pr_krng
            WHERE PodZlecGUID = '{60000000-0000-4000-8000-000000000003}') K ON K.nr = s.card;
    CALL _Xpertis_Take_Registrations('');
    CALL _Xpertis_Write_Work();
    COMMIT;
  END IF;
END //
DELIMITER ;
