-- An object of the construction stands below one of its own sub-order, in the construction and in the technology.
SELECT t.GUID FROM pr_tob t
  LEFT JOIN pr_tob p ON p.GUID = t.ParentGUID AND p.Case_GUID = t.Case_GUID
  LEFT JOIN pr_tob q ON q.GUID = t.ParentGUID_tech AND q.Case_GUID = t.Case_GUID
WHERE t.ParentGUID <> '' AND t.Def_Obj <> -4 AND (p.GUID IS NULL OR q.GUID IS NULL);

-- An object has its parent's pieces times its quantity, and knows its drawing.
SELECT t.GUID FROM pr_tob t LEFT JOIN pr_tob p ON p.GUID = t.ParentGUID
WHERE t.Def_Obj NOT IN (-2, -4)
  AND (t.Ilosc_Seria <> ROUND(IFNULL(p.Ilosc_Seria, 1) * t.Ilosc, 6)
       OR t.Rysunek_GUID <> IF(t.Def_Obj = 1, t.GUID, IFNULL(p.Rysunek_GUID, '')));

-- A series has the pieces of its details together.
SELECT s.GUID FROM pr_tob s
WHERE s.Def_Obj = -2 AND s.Ilosc_Seria <> (SELECT IFNULL(SUM(Ilosc_Seria), 0) FROM pr_tob WHERE GUID_serii = s.GUID);

-- The series that a detail names is there.
SELECT d.GUID FROM pr_tob d LEFT JOIN pr_tob s ON s.GUID = d.GUID_serii AND s.Def_Obj = -2
WHERE d.GUID_serii <> '' AND s.GUID IS NULL;

-- Mass and coated area are pieces times those of one piece.
SELECT GUID FROM pr_tob
WHERE Def_Obj <> -4 AND (Ilosc_C <> ROUND(Ilosc * Ilosc_J, 6) OR ilosc_C_total <> ROUND(Ilosc_Seria * Ilosc_J, 6)
                         OR pow_pokr_C <> ROUND(Ilosc_Seria * pow_pokr_J, 6));

-- What is to be coated of a drawing, and of the whole object, is that of its elements.
SELECT t.GUID FROM v_pr_tob t LEFT JOIN v_pr_tob e ON e.Case_GUID = t.Case_GUID AND e.Def_Obj = 2
  AND (t.Def_Obj = 8 OR e.Rysunek_GUID = t.GUID)
WHERE t.Def_Obj IN (1, 8) GROUP BY t.GUID
HAVING ABS(MIN(t.Ilosc_Seria * t.DoPokrycia_J) - IFNULL(SUM(e.Ilosc_Seria * e.DoPokrycia_J), 0)) > 0.0001 *
  MIN(t.Ilosc_Seria);

-- The computed mass of an element, a drawing or a whole object is that of what one piece of it holds.
SELECT t.GUID FROM pr_tob t
WHERE t.Def_Obj > 0 AND t.Def_Obj <> 3
  AND t.Ilosc_C_Agg <> (SELECT IFNULL(SUM(Ilosc_C), 0) FROM pr_tob WHERE ParentGUID = t.GUID AND Def_Obj > 0);

-- A sub-order with a construction has the header that its operations hang on.
SELECT DISTINCT Case_GUID FROM pr_tob WHERE Case_GUID NOT IN (SELECT GUID FROM zmng WHERE rodzaj = 73);

-- An operation's object is there.
SELECT o.GUID FROM zmpo o LEFT JOIN pr_tob t ON t.GUID = o.TobGUID
WHERE o.rodzaj = 73 AND o.TobGUID <> '' AND t.GUID IS NULL;
