-- What the shop floor has booked on its cards, of both systems: the time sheets of work cards and the log of work-execution
-- cards. Pula is what an entry added to the technical hours. Statements and analyses take the worked hours from here alone.
CREATE OR REPLACE VIEW v_pr_booked_work AS
  SELECT C.GUID AS KartaGUID, 0 AS IsKRz, C.case_guid AS PodzlecGUID, IF(L.areaGUID = '', C.areaGUID, L.areaGUID) AS AreaGUID,
         C.PodRodzaj = 7 AS IsOBUN, DATE(IFNULL(L.time_sheet_when, L.modify_date)) AS Dzien, L.Time_Sheet AS Godziny,
         L.time_duration AS Pula, L.osobaguid AS OsobaGUID
  FROM crm_commisions C JOIN crm_log L ON L.commissionguid = C.GUID AND L.zmiana_dotyczy = 'TIME_SHEET'
  WHERE C.Rodzaj = 14 AND C.PodRodzaj IN (6, 7) AND C.deleted = 0
  UNION ALL
  SELECT K.GUID, 1, K.PodZlecGUID, IF(R.AreaGUID = '', K.AreaGUID, R.AreaGUID), IFNULL(P.IsOBUN, 0), DATE(R.DateDone),
         R.TimeDone, R.TimeCaps, R.OsobaGUID
  FROM pr_krng K JOIN pr_krpo_r R ON R.krngGUID = K.GUID AND R.logtype <> 'PRINT'
    LEFT JOIN pr_krpo P ON P.GUID = R.krpoGUID;
