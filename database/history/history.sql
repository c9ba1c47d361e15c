-- The years behind the sample company. A finished contract with its construction, cards and shipment is repeated ten times a
-- week, and what the office and the brigades have done every fourth time, each as many weeks earlier. It goes as far back as
-- the old documents: @sample_scale tells how far, ten years for 200,000 goods.
CREATE OR REPLACE TEMPORARY TABLE past (PRIMARY KEY (nr)) AS
  SELECT seq AS nr, LPAD(seq, 4, '0') AS mark, HEX(0x8000 + seq) AS key_mark, 7 * (seq DIV 10) AS days, seq % 4 = 0 AS office
  FROM seq_1_to_5200 WHERE seq <= @sample_scale * 13 DIV 500;

SET @contract = '{60000000-0000-4000-8000-000000000008}', @order = '{60000000-0000-4000-8000-000000000009}',
    @suborder = '{60000000-0000-4000-8000-000000000010}';

-- The keys of all that is repeated, and whether it is the office's.
CREATE OR REPLACE TEMPORARY TABLE repeated (PRIMARY KEY (GUID)) AS
  SELECT GUID, FALSE AS office FROM crm_commisions
  WHERE GUID IN (@contract, @order, @suborder) OR case_guid IN (@order, @suborder)
  UNION ALL SELECT GUID, TRUE FROM crm_commisions WHERE (GUID LIKE '{6A000000-%' OR GUID LIKE '{68000000-%') AND template_osoba = ''
  UNION ALL SELECT GUID, TRUE FROM akord_drp_ng;

-- The rows of each table that belong to such a key.
CREATE OR REPLACE TEMPORARY TABLE copied (PRIMARY KEY (nr)) AS
WITH copied (nr, name, owner, chosen) AS (VALUES
  (1, 'crm_commisions', 'GUID', 'TRUE'), (2, 'crm_commision_link', 'Link_From', 'TRUE'), (3, 'crm_usr_links', 'commisionGUID', 'TRUE'),
  (4, 'crm_log', 'commissionguid', 'TRUE'), (5, 'crm_div_links', 'commisionGUID', 'TRUE'),
  (6, 'crm_obj_links', 'commisionGUID', 't.Klucz = t.commisionGUID'), (7, 'zmng', 'GUID', 'TRUE'), (8, 'zmng_vat', 'idnNG', 'TRUE'),
  (9, 'zlec', 'GUID', 'TRUE'), (10, 'pr_tob', 'Case_GUID', 'TRUE'), (11, 'pr_krng', 'PodZlecGUID', 'TRUE'),
  (12, 'pr_krpo', 'PodzlecGUID', 'TRUE'), (13, 'pr_krpo_r', 'krngGUID', 'TRUE'), (14, 'pr_przesuniecie_mw', 'caseguid', 'TRUE'),
  (15, 'zmpo', 'idnNG', 'TRUE'), (16, 'zmpo', 'Commision_GUID', 't.idnNG = '''''), (17, 'pr_kolie_ng', 'case_GUID', 'TRUE'),
  (18, 'pr_kolie_po', 'GUID_Ng', 'TRUE'), (19, 'akord_drp_ng', 'GUID', 'TRUE'), (20, 'akord_drp_po', 'GUID_ng', 'TRUE'))
SELECT * FROM copied;

-- What differs in the copies p of the rows m. What was more than seven weeks ago is finished and read, and reminds nobody.
CREATE OR REPLACE TEMPORARY TABLE differing (PRIMARY KEY (name, field)) AS
WITH differing (name, field, value) AS (VALUES
  ('crm_commisions', 'Status', 'IF(p.days > 49 AND m.Rodzaj < 13, 3, m.`Status`)'),
  ('crm_commisions', 'Progress', 'IF(p.days > 49 AND m.Rodzaj < 13, 100, m.Progress)'),
  ('crm_commisions', 'AGG_Progress', 'IF(p.days > 49, 100, m.AGG_Progress)'),
  ('crm_commisions', 'Duration_ToDo', 'IF(p.days > 49, 0, m.Duration_ToDo)'),
  ('crm_usr_links', 'stan', 'IF(p.days > 49 AND m.osoba <> ''ALL'', 1, m.stan)'),
  ('crm_usr_links', 'Alert', '0'), ('crm_usr_links', 'AlertAt', 'NULL'),
  ('zlec', 'data_zamkniecia', 'IF(p.days > 49, CURRENT_DATE - INTERVAL p.days - 20 DAY, NULL)'),
  ('akord_drp_ng', 'zamkniety', 'p.days > 0 OR m.zamkniety'))
SELECT * FROM differing;

DELIMITER //
BEGIN NOT ATOMIC
  DECLARE v_fields, v_values text;
  FOR t IN (SELECT * FROM copied ORDER BY nr) DO
    EXECUTE IMMEDIATE CONCAT('CREATE OR REPLACE TEMPORARY TABLE m', t.nr, ' AS SELECT t.*, r.office AS of_office FROM ', t.name,
                             ' t JOIN repeated r ON r.GUID = t.', t.owner, ' WHERE ', t.chosen);
    IF EXISTS (SELECT 1 FROM information_schema.COLUMNS
               WHERE TABLE_SCHEMA = DATABASE() AND TABLE_NAME = t.name AND COLUMN_NAME = 'GUID') THEN
      EXECUTE IMMEDIATE CONCAT('INSERT IGNORE INTO repeated SELECT GUID, of_office FROM m', t.nr);
    END IF;
  END FOR;

  -- The contract has one sub-order, which is finished; the brigades report on it, and on many at a time.
  FOR above IN (SELECT 1 AS nr, @order AS GUID UNION ALL SELECT 2, @contract ORDER BY 1) DO
    UPDATE m1 e
      JOIN (SELECT MIN(AGG_StartTime) AS begins, MAX(AGG_EndTime) AS ends, SUM(AGG_Duration) AS hours, SUM(koszt_calkowity) AS cost
            FROM m1 WHERE ParentGUID = above.GUID) below
      SET e.`Status` = 3, e.Progress = 100, e.AGG_Progress = 100, e.Duration_ToDo = 0, e.AGG_StartTime = below.begins,
          e.AGG_EndTime = below.ends, e.AGG_Duration = e.Duration + below.hours, e.koszt_calkowity = below.cost,
          e.koszt_calkowity_progress = below.cost, e.kwota_zysk = e.sprzedaz_calkowita - below.cost
      WHERE e.GUID = above.GUID;
  END FOR;
  UPDATE m19 SET podzlecGUID = @suborder, konto_zlecenia = 'P-102/1/1' WHERE konto_zlecenia LIKE 'P-%';
  UPDATE m20 SET godz = godz DIV 20, GodzNocne = GodzNocne DIV 20, godz150 = godz150 DIV 20, godz200 = godz200 DIV 20;

  -- Keys and numbers of the copies have that of the repetition in them. In keys it stands where no other has an 8 or a 9,
  -- those included that the server makes of the time.
  FOR t IN (SELECT * FROM copied ORDER BY nr) DO
    FOR c IN (SELECT COLUMN_NAME AS name, CHARACTER_MAXIMUM_LENGTH AS size FROM information_schema.COLUMNS
              WHERE TABLE_SCHEMA = DATABASE() AND TABLE_NAME = t.name AND DATA_TYPE IN ('char', 'varchar', 'text')) DO
      IF c.size IN (38, 64) THEN
        EXECUTE IMMEDIATE CONCAT('UPDATE m', t.nr, ' m JOIN repeated r ON r.GUID = m.`', c.name, '` SET m.`', c.name,
                                 '` = INSERT(m.`', c.name, '`, 16, 4, ''####'')');
      END IF;
      IF c.size <> 38 THEN
        EXECUTE IMMEDIATE CONCAT('UPDATE m', t.nr, ' SET `', c.name, '` = REGEXP_REPLACE(`', c.name,
                                 '`, ''\\\\b(?:([KPZ]-)(?=102)|(KR|OF/)0000)'', ''\\\\1\\\\2****'')');
      END IF;
    END FOR;
    SELECT GROUP_CONCAT('`', c.COLUMN_NAME, '`' ORDER BY c.ORDINAL_POSITION),
           GROUP_CONCAT(CASE WHEN d.value IS NOT NULL THEN d.value
                             WHEN c.DATA_TYPE IN ('date', 'datetime') THEN CONCAT('m.`', c.COLUMN_NAME, '` - INTERVAL p.days DAY')
                             WHEN c.DATA_TYPE IN ('char', 'varchar', 'text')
                               THEN CONCAT('REPLACE(REPLACE(m.`', c.COLUMN_NAME, '`, ''****'', p.mark), ''####'', p.key_mark)')
                             ELSE CONCAT('m.`', c.COLUMN_NAME, '`') END ORDER BY c.ORDINAL_POSITION)
      INTO v_fields, v_values
      FROM information_schema.COLUMNS c LEFT JOIN differing d ON d.name = t.name AND d.field = c.COLUMN_NAME
      WHERE c.TABLE_SCHEMA = DATABASE() AND c.TABLE_NAME = t.name AND c.DATA_TYPE <> 'timestamp' AND c.EXTRA NOT LIKE '%auto_increment%';
    EXECUTE IMMEDIATE CONCAT('INSERT INTO ', t.name, ' (', v_fields, ') SELECT ', v_values, ' FROM m', t.nr,
                             ' m JOIN past p ON p.office >= m.of_office');
  END FOR;
END //
DELIMITER ;

-- A letter or a note hangs on most of what the office did, and a drawing on each part of a construction.
CREATE OR REPLACE TEMPORARY TABLE papers AS
  SELECT CONCAT('{E', MID(e.GUID, 3)) AS GUID, 'crm_commisions' AS owner, e.GUID AS owner_key, e.Data AS day, CONCAT(e.Temat, '.txt') AS name,
         5 AS kind, IFNULL(e.Opis, e.Temat) AS content
  FROM crm_commisions e
  WHERE e.GUID RLIKE '^{6[8A]000000-0000-[89]' AND e.Rodzaj IN (2, 4, 5, 6, 7, 8, 11)
  UNION ALL
  SELECT CONCAT('{E', MID(t.GUID, 3)), 'pr_tob', t.GUID, e.Data, CONCAT(t.Symbol, ' ', t.Nazwa, '.txt'), 3, t.Nazwa
  FROM pr_tob t JOIN crm_commisions e ON e.GUID = t.Case_GUID
  WHERE t.GUID RLIKE '^{74000000-0000-[89]' AND t.Def_Obj IN (1, 2, 3);
INSERT INTO dokumenty (GUID, Tabela, poleklucz, Klucz, Nazwa, URL, Link, TypBloba, Rodzaj, Wersja, `user`, OsobaGUID, dokument, aLocalTime)
  SELECT p.GUID, p.owner, 'GUID', p.owner_key, p.name, p.name, 1, t.Idn, p.kind, 1, u.idnuser, u.GUID, p.content, p.day
  FROM papers p JOIN typy_bloba t ON t.Ext = '.txt' JOIN osoby u ON u.idnuser = 'biuro' AND u.rodzaj = 1 ORDER BY p.day;
INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, typ)
  SELECT d.GUID, IF(l.seq = 3, 'ALL', d.OsobaGUID), l.seq, 1001 FROM papers p JOIN dokumenty d ON d.GUID = p.GUID JOIN seq_0_to_3 l ON l.seq <> 2;
INSERT INTO crm_log (guid, commissionguid, modify_date, osobaguid, zmiana_dotyczy, jest)
  SELECT p.GUID, p.owner_key, p.day, d.OsobaGUID, 'ADD_DOC', p.name FROM papers p JOIN dokumenty d ON d.GUID = p.GUID WHERE p.owner = 'crm_commisions';

-- Numbers go on after those of the copies.
UPDATE numdok SET Nr = 10 * (SELECT MAX(nr) FROM past) + 9 WHERE Rodzaj = 87;
UPDATE auto_num SET nr = 10 * (SELECT MAX(nr) FROM past) + 9 WHERE nazwa = 'pr_krng';

-- The months of the last year are settled, the one before this anew; what the brigades' hours cost is reckoned once.
DELIMITER //
BEGIN NOT ATOMIC
  SET @session.CurrOsobaGUID = (SELECT GUID FROM osoby WHERE idnuser = 'admin' AND rodzaj = 1);
  START TRANSACTION;
  FOR m IN (SELECT DISTINCT YEAR(data_wykonania) AS rok, MONTH(data_wykonania) AS mc FROM akord_drp_ng
            WHERE data_wykonania < CURRENT_DATE - INTERVAL DAY(CURRENT_DATE) - 1 DAY
              AND data_wykonania >= CURRENT_DATE - INTERVAL DAY(CURRENT_DATE) - 1 DAY - INTERVAL 12 MONTH) DO
    IF EXISTS (SELECT 1 FROM pr_agregator WHERE rok = m.rok AND mc = m.mc) THEN
      CALL pr_agregator_tools('AGREGATOR_EXECUTE', 0, m.rok, m.mc, '', '', '', '', '');
    ELSE
      FOR o IN (SELECT seq FROM seq_1_to_3) DO
        CALL pr_agregator_tools('SET_STATUS', o.seq, m.rok, m.mc, '', '1', '4806.00', '', '');
      END FOR;
    END IF;
  END FOR;
  CALL _Events_Reckon_Changed();
  COMMIT;
  SET @session.CurrOsobaGUID = NULL;
END //
DELIMITER ;
