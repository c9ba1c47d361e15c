-- The duty that a delivery note bears stood in the tax of its positions once a supplier's invoice had taken them over.
UPDATE oppo p JOIN opng n ON n.GUID = p.idnWZ JOIN v_erp_vat v ON v.ID = p.IdnVat
  SET p.wartvat = ROUND((p.wartnet - p.koszt_nabycia - p.WartClo) * v.`value`, 2), p.`localtime` = p.`localtime`
  WHERE p.idnoper <> p.idnWZ AND p.WartClo <> 0 AND p.Rodzaj_Przeliczenia IN (0, 1, 2)
    AND NOT EXISTS (SELECT 1 FROM v_korekty_pozycji k WHERE k.guidkorpo = p.GUID);
-- The server takes all values of one UPDATE of joined tables from the row as it was.
UPDATE oppo p JOIN opng n ON n.GUID = p.idnWZ
  SET p.wartbrt = p.wartnet + p.wartvat, p.koszt_nabycia = p.koszt_nabycia + p.WartClo, p.WartClo = 0,
      p.`localtime` = p.`localtime`
  WHERE p.idnoper <> p.idnWZ AND p.WartClo <> 0;
