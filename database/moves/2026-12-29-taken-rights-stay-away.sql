-- An update of the day before gave the ready groups rights that an administrator had taken away. The log knows what he chose last, and several rights
-- of one time have not been changed by him since.
UPDATE uprawnienia u JOIN (
  SELECT osobaguid, miejsce, COUNT(*) OVER (PARTITION BY alocaltime) AS at_once,
         (SELECT NULLIF(REGEXP_SUBSTR(l.info, '→ \\K[0-9]+'), '') + 0 FROM log l
          WHERE l.guidlink = r.osobaguid AND LOCATE(CONCAT(', prawo ', r.miejsce, ': '), l.info) ORDER BY l.idn DESC LIMIT 1) AS chosen
  FROM uprawnienia r WHERE osobaguid IN ('BIURO', 'TECHNOLOGIA', 'PRODUKCJA', 'PODGLAD')) c USING (osobaguid, miejsce)
SET u.poziom = c.chosen WHERE c.chosen < u.poziom AND c.at_once > 1;
