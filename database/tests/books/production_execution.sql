-- An operation stands on one card at most, of either system.
SELECT GUID FROM zmpo WHERE pr_krpo_GUID <> '' AND IFNULL(Commision_GUID, '') <> '';

-- The position of a card that an operation stands on is there, at its own work centre.
SELECT o.GUID FROM zmpo o LEFT JOIN pr_krpo P ON P.GUID = o.pr_krpo_GUID
WHERE o.pr_krpo_GUID <> '' AND (P.GUID IS NULL OR P.AreaGUID <> o.areaGUID OR P.`Status` = 4);

-- The hours of a live position are those of its operations and what was added since.
SELECT P.IDN FROM pr_krpo P
WHERE P.`Status` < 4
  AND P.TimeCaps <> (SELECT IFNULL(SUM(ilosc), 0) FROM zmpo WHERE pr_krpo_GUID = P.GUID)
                    + (SELECT IFNULL(SUM(TimeCaps), 0) FROM pr_krpo_r WHERE krpoGUID = P.GUID);

-- Pieces and hours done are the sums of the log, and no more than there are.
SELECT P.IDN FROM pr_krpo P LEFT JOIN pr_krpo_r r ON r.krpoGUID = P.GUID GROUP BY P.IDN
HAVING MAX(P.SeriaDone) <> IFNULL(SUM(r.SeriaDone), 0) OR MAX(P.TimeDone) <> IFNULL(SUM(r.TimeDone), 0)
    OR MAX(P.SeriaDone) < 0 OR MAX(P.SeriaDone) > MAX(P.Seria) OR MAX(P.TimeDone) < 0
      OR MAX(P.TimeDone) > MAX(P.TimeCaps);

-- A finished position has made all its pieces in exactly its hours.
SELECT IDN FROM pr_krpo WHERE `Status` IN (2, 3) AND (SeriaDone <> Seria OR TimeDone <> TimeCaps);

-- A card is finished when all its positions are.
SELECT K.NrWewn FROM pr_krng K JOIN pr_krpo P ON P.krngGUID = K.GUID AND P.`Status` < 4
WHERE K.`Status` < 4 GROUP BY K.NrWewn HAVING (MAX(K.`Status`) >= 2) <> (MIN(P.`Status`) >= 2);

-- A number names one card.
SELECT NrWewn FROM pr_krng GROUP BY NrWewn HAVING COUNT(*) > 1;
