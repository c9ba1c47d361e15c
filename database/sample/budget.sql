-- What the hall in Gorzów was planned to cost.
-- After: contracts, organisation
INSERT INTO katcols (typ, colnr, klucz, valuex) VALUES
  (6, 5, 1, 'Materiały'),
  (6, 5, 2, 'Robocizna'),
  (6, 5, 3, 'Transport i dźwigi'),
  (6, 5, 4, 'Usługi obce')
ON DUPLICATE KEY UPDATE typ = katcols.typ;

INSERT INTO oppo_budzet (idn, idnoper, katcol9, netto, nettozreal, uwagi) VALUES
  (1, '{60000000-0000-4000-8000-000000000001}', 1, 412000, 186400, 'Profile i blachy na słupy już kupione'),
  (2, '{60000000-0000-4000-8000-000000000001}', 2, 238000, 41200, ''),
  (3, '{60000000-0000-4000-8000-000000000001}', 3, 36500, 0, 'Dwa dźwigi przez cztery dni'),
  (4, '{60000000-0000-4000-8000-000000000001}', 4, 58000, 0, 'Cynkowanie i fundamenty stóp')
ON DUPLICATE KEY UPDATE idn = oppo_budzet.idn;
