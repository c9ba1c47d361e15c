-- The papers of work cards. Each department has its own; all are made of the card (first set) and its operations
-- (second).

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_pr_KP(p_card_guid varchar(38), p_part varchar(20), p_case_guid varchar(38),
                                     p4 varchar(255))
  CASE
    WHEN p_part IN ('W1_1', 'W2_1', 'W3_1', 'W4_LAP_1', 'W5_1', 'W6_1') THEN CALL _Work_Card_Paper(p_card_guid);
    WHEN p_part IN ('W1_2', 'W2_2', 'W3_2', 'W4_LAP_2', 'W5_2', 'W6_2')
      THEN CALL _Work_Card_Paper_Operations(p_card_guid);
    ELSE CALL _Raise_Unknown_Action('fr_pr_KP', p_part);
  END CASE //

-- "kod" is what scanners read: the number by which the settlement window finds the card.
CREATE OR REPLACE PROCEDURE _Work_Card_Paper(p_card_guid varchar(38))
  SELECT C.idn, CAST(C.idn AS char) AS kod, C.nrwewn, C.Temat, C.Data, C.DeadLine, C.Duration, C.Work_Duration,
         C.Duration - C.Work_Duration AS pozostalo, C.pr_ilosc, C.PodRodzaj = 7 AS IsOBUN,
         C.pr_nr_zmiany AS nr_odstepstwa,
         z.nrwewn AS podzlecenie, z.Temat AS podzlecenie_temat, IFNULL(n.nrwewn, '') AS zlecenie,
         IFNULL(n.Temat, '') AS zlecenie_temat,
         g.Symbol AS gniazdo, g.Nazwa AS gniazdo_nazwa, g.Wydzial AS wydzial, g.NazwaWydzialu AS wydzial_nazwa,
         s.sevName AS priorytet
  FROM v_pr_work_cards C
    LEFT JOIN crm_commisions z ON z.GUID = C.case_guid
    LEFT JOIN crm_commisions n ON n.GUID = z.ParentGUID AND z.ParentGUID <> ''
    LEFT JOIN v_pr_centre g ON g.GUID = C.areaGUID
    LEFT JOIN severity s ON s.sevID = C.Priorytet
  WHERE C.GUID = p_card_guid //

CREATE OR REPLACE PROCEDURE _Work_Card_Paper_Operations(p_card_guid varchar(38))
  SELECT TRIM(CONCAT(t.Rysunek_Symbol, ' ', t.Rysunek_Nazwa)) AS rysunek, t.Def_Obj, t.Def_ObjNazwa,
         CASE t.Def_Obj WHEN 3 THEN CONCAT(t.Element_Symbol, ' / ', t.Nr_Poz) WHEN -2 THEN CONCAT('poz. ', t.Nr_Poz)
                        WHEN 8 THEN 'Całe zlecenie' WHEN -4 THEN t.nr_zmiany ELSE t.Symbol END AS symbol,
         IF(t.Def_Obj = 8, '', t.Nazwa) AS Nazwa,
         CONCAT_WS(', ', NULLIF(t.Asortyment_Nazwa, ''), NULLIF(t.ParamA_Str, '')) AS material,
         CONCAT_WS(', ciąć ', NULLIF(t.Wymiar_XYZ, ''), NULLIF(_Size_To_Cut(t.GUID), '')) AS wymiar, o.lp_vc AS lp, o.towrsymb AS operacja, o.towrnazwa AS opis,
         o.pr_ilosc_seria AS sztuk,
         o.pr_ilosc_mul * o.pr_ilosc_in AS czas_jedn, o.pr_ilosc_add AS tpz, o.ilosc AS czas_laczny,
         t.Ilosc_J AS masa_jedn,
         t.ilosc_C_total AS masa, t.Ilosc_Seria * t.DoPokrycia_J AS powierzchnia, t.Warstw AS warstw,
         IFNULL(o.uwagi, '') AS uwagi
  FROM v_pr_operations o JOIN v_pr_tob t ON t.GUID = o.TobGUID
  WHERE o.Commision_GUID = p_card_guid
  ORDER BY t.Rysunek_Symbol, LPAD(t.Nr_Poz, 20, ' '), NATURAL_SORT_KEY(t.Symbol), t.GUID, o.lp_int //

DELIMITER ;
