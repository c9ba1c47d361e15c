-- A cost order: itself with its sums, what was issued to it, hours by person, costs by account. It costs what its card says.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_zest_zlec(p_set varchar(20), p_order_guid varchar(38), p_option varchar(255),
                                              p4 varchar(255), p5 varchar(255), p6 varchar(255), p7 varchar(255),
                                              p8 varchar(255), p9 varchar(255), p10 varchar(255), p11 varchar(255),
                                              p_scenario varchar(100))
BEGIN
  IF p_set = 'ZLEC.SET1' THEN
    SELECT z.GUID, z.nr_zlecenia, z.nazwa, z.opis, z.data_rozpocz, z.data_zamkniecia, z.stawka_godz,
      k.nazwa AS kontrahent, IFNULL(d.netto, 0) AS dokumenty, IFNULL(h.godziny, 0) AS godziny,
      IFNULL(h.platne, 0) * z.stawka_godz AS robocizna
    FROM zlec z
      LEFT JOIN kontrah k ON k.GUID = z.kontrguid
      LEFT JOIN (SELECT SUM(koszt) AS netto FROM v_wydane_na_zlecenia WHERE zlecenieGUID = p_order_guid) d ON TRUE
      LEFT JOIN (SELECT SUM(Minuty) / 60 AS godziny, SUM(Platne) / 60 AS platne FROM v_pr_reported WHERE PodzlecGUID = p_order_guid) h ON TRUE
    WHERE z.GUID = p_order_guid;
  ELSEIF p_set = 'ZLEC.SET2' THEN
    SELECT o.nrdokmag AS nrwewn, o.datawystaw, r.opis AS rodzaj, k.nazwa AS kontrahent, SUM(w.koszt) AS netto
    FROM v_wydane_na_zlecenia w JOIN opng o ON o.GUID = w.idnoper
      LEFT JOIN operdoc r ON r.rodzaj = o.rodzaj
      LEFT JOIN kontrah k ON k.GUID = o.kontrGUID
    WHERE w.zlecenieGUID = p_order_guid
    GROUP BY o.GUID ORDER BY o.datawystaw, nrwewn;
  ELSEIF p_set = 'ZLEC.SET3' THEN
    SELECT _ConcatSTR(os.Nazwisko, os.Imiona, ' ') AS osoba, SUM(r.Minuty - r.Nocne - r.Nadliczbowe) / 60 AS godz, SUM(r.Nocne) / 60 AS nocne,
      SUM(r.Nadliczbowe) / 60 AS nadgodziny, SUM(r.Platne) / 60 * z.stawka_godz AS koszt
    FROM v_pr_reported r JOIN zlec z ON z.GUID = r.PodzlecGUID LEFT JOIN osoby os ON os.GUID = r.PracGUID
    WHERE r.PodzlecGUID = p_order_guid
    GROUP BY r.PracGUID ORDER BY osoba;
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
