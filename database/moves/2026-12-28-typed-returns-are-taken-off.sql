-- What came back on a typed -WZ or -PZ was worth more than nothing, and an invoice for both added it. Those that have one stay as they are.
START TRANSACTION;
CREATE OR REPLACE TEMPORARY TABLE t_came_back (PRIMARY KEY (GUID))
  SELECT p.idnoper AS GUID FROM oppo p JOIN opng n ON n.GUID = p.idnoper
  WHERE n.rodzaj IN (16, 17) AND n.KorektaGUID = '' GROUP BY p.idnoper HAVING MIN(p.ilosc) >= 0 AND MAX(p.ilosc) > 0 AND MAX(p.idnWZ) = '';
UPDATE t_came_back t JOIN opng n ON n.GUID = t.GUID
  SET n.brutto = -n.brutto, n.netto = -n.netto, n.vat = -n.vat, n.nettoWal = -n.nettoWal, n.BruttoWal = -n.BruttoWal,
      n.netto_bez_zaliczki = -n.netto_bez_zaliczki, n.ewidenc = -n.ewidenc, n.waga = -n.waga, n.tabwartnetto1 = -n.tabwartnetto1,
      n.tabwartvat1 = -n.tabwartvat1, n.tabwartbrutto1 = -n.tabwartbrutto1, n.tabwartnetto2 = -n.tabwartnetto2, n.tabwartvat2 = -n.tabwartvat2,
      n.tabwartbrutto2 = -n.tabwartbrutto2, n.tabwartnetto3 = -n.tabwartnetto3, n.tabwartvat3 = -n.tabwartvat3,
      n.tabwartbrutto3 = -n.tabwartbrutto3, n.tabwartnetto4 = -n.tabwartnetto4, n.tabwartvat4 = -n.tabwartvat4,
      n.tabwartbrutto4 = -n.tabwartbrutto4, n.tabwartnetto5 = -n.tabwartnetto5, n.tabwartbrutto5 = -n.tabwartbrutto5,
      n.tabwartnetto6 = -n.tabwartnetto6, n.tabwartbrutto6 = -n.tabwartbrutto6, n.tabwartnetto7 = -n.tabwartnetto7, n.tabwartvat7 = -n.tabwartvat7,
      n.tabwartbrutto7 = -n.tabwartbrutto7, n.tabwartnetto8 = -n.tabwartnetto8, n.tabwartvat8 = -n.tabwartvat8,
      n.tabwartbrutto8 = -n.tabwartbrutto8, n.tabwartnetto9 = -n.tabwartnetto9, n.tabwartvat9 = -n.tabwartvat9,
      n.tabwartbrutto9 = -n.tabwartbrutto9, n.tabwartnetto10 = -n.tabwartnetto10, n.tabwartvat10 = -n.tabwartvat10,
      n.tabwartbrutto10 = -n.tabwartbrutto10, n.tabwartnetto11 = -n.tabwartnetto11, n.tabwartvat11 = -n.tabwartvat11,
      n.tabwartbrutto11 = -n.tabwartbrutto11;
UPDATE t_came_back t JOIN opng_vat v ON v.idnoper = t.GUID
  SET v.netto = -v.netto, v.vat = -v.vat, v.brutto = -v.brutto, v.NettoWal = -v.NettoWal, v.VatWal = -v.VatWal, v.BruttoWal = -v.BruttoWal;
UPDATE t_came_back t JOIN oppo p ON p.idnoper = t.GUID
  SET p.ilosc = -p.ilosc, p.ilosczreal = -p.ilosczreal, p.wartnet = -p.wartnet, p.wartvat = -p.wartvat, p.wartbrt = -p.wartbrt,
      p.wartnetWal = -p.wartnetWal, p.wartbrtWal = -p.wartbrtWal, p.waga = -p.waga;
DROP TEMPORARY TABLE t_came_back;
COMMIT;
