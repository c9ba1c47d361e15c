-- Papers of work-execution cards. Each has two sets of rows: its own with what stands on it, and "_2" with more about
-- that.
-- A card is printed for the shop floor by its kind (D, E, O, P, Z) or by the department that works with it (W1 to W6,
-- of elements or details); the state of realisation tells what was settled.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_pr_KRZ(p_kind varchar(30), p_card_guid varchar(38), p3 varchar(255), p4 varchar(255),
                                      p5 varchar(255), p6 varchar(255))
BEGIN
  DECLARE v_form varchar(30) DEFAULT REGEXP_REPLACE(p_kind, '_2$', '');
  CASE
  WHEN v_form NOT IN ('D', 'E', 'O', 'P', 'Z', 'W1', 'W2E', 'W2D', 'W3', 'W4', 'W5E', 'W5D', 'W6E', 'W6D',
                      'STAN_REALIZACJI') THEN
    CALL _Raise_Unknown_Action('fr_pr_KRZ', p_kind);
  WHEN p_kind = 'STAN_REALIZACJI_2' THEN
    SELECT r.IDN, r.DateDone, _KRz_Log_Name(r.logtype) AS typ, CONCAT_WS(' ', o.Nazwisko, o.Imiona) AS osoba,
           IFNULL(p.TobSymbolNazwa, '') AS pozycja, IFNULL(p.Elem_SymbolNazwa, '') AS element,
           p.Rys_SymbolNazwa AS rysunek, r.SeriaDone, r.TimeDone, r.TimeCaps, IFNULL(g.Symbol, '') AS gniazdo,
           IFNULL(b.Nazwa, '') AS brygada
    FROM pr_krpo_r r LEFT JOIN osoby o ON o.GUID = r.OsobaGUID LEFT JOIN v_pr_krpo p ON p.GUID = r.krpoGUID
      LEFT JOIN erp_area_nodes g ON g.GUID = r.AreaGUID LEFT JOIN erp_workgroups b ON b.GUID = r.WorkgroupGUID
    WHERE r.krngGUID = p_card_guid AND r.logtype <> 'PRINT' ORDER BY r.DateDone, r.IDN;
  WHEN p_kind LIKE '%\_2' THEN
    -- The operations of each position, in the order of the work.
    SELECT o.pr_krpo_GUID AS krpoGUID, o.lp_int AS lp, o.towrsymb AS operacja, o.towrnazwa AS opis, t.Symbol AS obiekt,
           o.pr_ilosc_seria AS sztuk, o.pr_ilosc_mul * o.pr_ilosc_in AS czas_jedn, o.pr_ilosc_add AS tpz,
           o.ilosc AS czas,
           IFNULL(o.uwagi, '') AS uwagi
    FROM pr_krpo P JOIN zmpo o ON o.pr_krpo_GUID = P.GUID JOIN pr_tob t ON t.GUID = o.TobGUID
    WHERE P.krngGUID = p_card_guid ORDER BY P.lp_int, t.Symbol, o.lp_int;
  ELSE
    SELECT K.NrWewn, K.idn AS Id_karty, K.NrPodZlec, K.NazwaPodZlec, K.DataWyst, K.Opis, K.Gniazdo, K.Brygada,
           K.Wydzial, K.StatusStr,
           K.TypKarty, C.DeadLine AS Termin, P.GUID, P.IDN, P.lp_vc, P.Tob_Def_Obj_Nazwa AS rodzaj,
           P.TobSymbolNazwa AS pozycja,
           P.tob_symbol, P.tob_nazwa, P.Rys_SymbolNazwa AS rysunek, P.Elem_SymbolNazwa AS element, P.Seria, P.SeriaDone,
           P.Seria - P.SeriaDone AS SeriaToDo, P.TimeCaps, P.TimeDone, 100 * P.Progress AS progress100, P.Marszruta_G,
           P.AsortymentNazwa, P.Gat_Stali, P.Atest,
           CONCAT_WS(', ciąć ', NULLIF(P.Wymiary, ''), NULLIF(_Size_To_Cut(P.TobGUID), '')) AS Wymiary,
           P.Masa_J, P.Waga, P.Powierzchnia,
           P.StatusStr AS status_pozycji
    FROM v_pr_krng K JOIN crm_commisions C ON C.GUID = K.PodZlecGUID JOIN v_pr_krpo P ON P.krngGUID = K.GUID
    WHERE K.GUID = p_card_guid AND (P.`Status` < 4 OR K.`Status` = 4)
    ORDER BY P.lp_int;
  END CASE;
END //

DELIMITER ;
