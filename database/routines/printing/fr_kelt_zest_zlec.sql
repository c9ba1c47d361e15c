-- A cost order: itself with its sums, what was issued to it, hours by person, costs by account. It costs what its card
-- says.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_zest_zlec(p_set varchar(20), p_order_guid varchar(38), p_option varchar(255),
                                              p4 varchar(255), p5 varchar(255), p6 varchar(255), p7 varchar(255),
                                              p8 varchar(255), p9 varchar(255), p10 varchar(255), p11 varchar(255),
                                              p_scenario varchar(100))
BEGIN
  DECLARE v_reported, v_booked decimal(18,4);
  CALL _Events_Follow_Money();
  CALL _Order_Labour(p_order_guid, v_reported, v_booked);
  IF p_set = 'ZLEC.SET1' THEN
    SELECT z.GUID, z.nr_zlecenia, z.nazwa, z.opis, z.data_rozpocz, z.data_zamkniecia, z.stawka_godz,
           k.nazwa AS kontrahent,
           (SELECT IFNULL(SUM(koszt), 0) FROM v_kwoty_zdarzen WHERE zlecenieGUID = p_order_guid) AS dokumenty,
           IFNULL(IF(v_booked > v_reported,
                     (SELECT SUM(Godziny) FROM v_pr_booked_work WHERE PodzlecGUID = p_order_guid),
                     (SELECT SUM(Minuty) / 60 FROM v_pr_reported WHERE PodzlecGUID = p_order_guid)), 0) AS godziny,
           GREATEST(v_reported, v_booked) AS robocizna
    FROM zlec z
      LEFT JOIN kontrah k ON k.GUID = z.kontrguid
    WHERE z.GUID = p_order_guid;
  ELSEIF p_set = 'ZLEC.SET2' THEN
    SELECT COALESCE(NULLIF(o.nrdokfin, ''), o.nrdokmag) AS nrwewn, o.datawystaw, r.opis AS rodzaj,
           k.nazwa AS kontrahent, SUM(w.koszt) AS netto
    FROM v_kwoty_zdarzen w JOIN opng o ON o.GUID = w.idnoper
      LEFT JOIN operdoc r ON r.rodzaj = o.rodzaj
      LEFT JOIN kontrah k ON k.GUID = o.kontrGUID
    WHERE w.zlecenieGUID = p_order_guid
    GROUP BY o.GUID HAVING netto <> 0 ORDER BY o.datawystaw, nrwewn;
  ELSEIF p_set = 'ZLEC.SET3' THEN
    -- Shared out by paid hours: whoever may see what an order costs need not know what each of them earns.
    SELECT _ConcatSTR(os.Nazwisko, os.Imiona, ' ') AS osoba, SUM(r.Minuty - r.Nocne - r.Nadliczbowe) / 60 AS godz,
           SUM(r.Nocne) / 60 AS nocne, SUM(r.Nadliczbowe) / 60 AS nadgodziny,
           v_reported * SUM(r.Platne) / SUM(SUM(r.Platne)) OVER () AS koszt
    FROM v_pr_reported r LEFT JOIN osoby os ON os.GUID = r.PracGUID
    WHERE r.PodzlecGUID = p_order_guid
    GROUP BY r.PracGUID
    UNION ALL SELECT 'Karty pracy ponad raporty brygad', 0, 0, 0, v_booked - v_reported FROM DUAL
      WHERE v_booked > v_reported
    ORDER BY koszt = v_booked - v_reported, osoba;
  ELSEIF p_set = 'ZLEC.SET4' THEN
    SELECT IFNULL(k.symbol_fmt, z.konto) AS konto, IFNULL(k.nazwa, '') AS nazwa,
           SUM(IF(z.stronawn <> 0, z.kwota, 0)) AS wn, SUM(IF(z.stronawn = 0, z.kwota, 0)) AS ma
    FROM zapisy z
      JOIN opng o ON o.GUID = z.idnoper
      LEFT JOIN plankont k ON k.symbol = z.konto AND k.Rok = z.rok
    WHERE o.zlecenieGUID = p_order_guid
    GROUP BY z.konto ORDER BY z.konto;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_zest_zlec', p_set);
  END IF;
END //

DELIMITER ;
