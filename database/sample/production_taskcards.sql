-- What the readers in the hall have told of the week: two stretches of work a day, with the break between. The cutting shop's
-- task cards are those of its work-execution cards.
-- After: personnel, production_execution
INSERT INTO pr_k_zad_time_events (idn, osobaguid, StartTime, EndTime, K_ZAD_code, krngGUID, Pick_Code_Start, Pick_Code_End,
                                  event_source, event_type)
WITH workers (nr, login, centre, card) AS (VALUES
  (1, 'lsliwa', 'SP2', 'KZ-SP2'), (2, 'piskra', 'SP1', 'KZ-SP1'), (3, 'rkowal', 'PIŁ', ''), (4, 'swrona', 'MAL', 'KZ-MAL'),
  (5, 'mjablonski', 'CNC', '')),
stretches (part, begins, ends, first_code, last_code) AS (VALUES
  (1, '06:00', '10:00', 'START', 'PRZERWA'), (2, '10:20', '14:00', 'WZNOWIENIE', 'KONIEC'))
SELECT d.seq * 10 + 2 * w.nr + s.part - 2, o.GUID, CURRENT_DATE - INTERVAL d.seq DAY + INTERVAL TIME_TO_SEC(s.begins) + 60 * w.nr SECOND,
       CURRENT_DATE - INTERVAL d.seq DAY + INTERVAL TIME_TO_SEC(s.ends) - 45 * w.nr SECOND, IFNULL(K.NrWewn, w.card),
       IFNULL(K.GUID, ''), s.first_code, s.last_code, 'RCP', 'PRACA'
FROM workers w JOIN osoby o ON o.idnuser = w.login AND o.rodzaj = 1 JOIN stretches s JOIN seq_0_to_6 d
  LEFT JOIN erp_area_nodes g ON g.Symbol = w.centre AND w.card = ''
  LEFT JOIN pr_krng K ON K.idn = (SELECT MIN(idn) FROM pr_krng WHERE AreaGUID = g.GUID)
WHERE d.seq > 0 OR s.ends < CURRENT_TIME
ON DUPLICATE KEY UPDATE idn = pr_k_zad_time_events.idn;
