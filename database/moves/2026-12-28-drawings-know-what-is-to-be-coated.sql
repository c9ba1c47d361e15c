-- Drawings and whole objects are printed with what is to be coated of their elements, which a save of the tree sums up.
DELIMITER //
FOR c IN (SELECT DISTINCT Case_GUID FROM pr_tob) DO
  CALL _TOB_Sum_Coated(c.Case_GUID);
END FOR //
DELIMITER ;
