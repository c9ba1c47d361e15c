-- After: documents, orders
-- What came of those documents: two corrections of one invoice, an invoice that collects two delivery notes, and a
-- stock-taking. They are written once, and only while the company has none. A copy of a row begins each of them.
SET @made = EXISTS (SELECT 1 FROM opng WHERE GUID LIKE '{D0%') AND NOT EXISTS (SELECT 1 FROM opng WHERE GUID LIKE '{D6%');
SELECT MAX(datawplywu), YEAR(MAX(datawplywu)) INTO @day, @year FROM opng WHERE GUID LIKE '{D0%';

-- One piece came back, and the rest got cheaper.
SET @sold = NULL;
SELECT p.GUID, p.idnoper, p.zmagazynu, p.idntowr INTO @sold, @invoice, @shop, @goods
FROM oppo p JOIN opng n ON n.GUID = p.idnoper
WHERE @made AND n.rodzaj = 1 AND n.datawystaw > CURRENT_DATE - INTERVAL 130 DAY AND n.nierozliczony = 2 AND n.Waluta = 0 AND p.ilosc >= 2 AND p.rabat = 0 AND p.IdnVat = 15 AND p.usluga = 0
ORDER BY n.datawystaw, p.idn LIMIT 1;

CREATE OR REPLACE TEMPORARY TABLE corrections AS
  SELECT s.seq AS nr, CONCAT('{D6000000-0000-4000-8000-00000000000', s.seq, '}') AS GUID,
         IF(s.seq = 1, -1, 0) AS quantity, IF(s.seq = 1, p.cenanet, ROUND(p.cenanet * 0.95, 2)) AS price,
         IF(s.seq = 1, -p.cenanet, (ROUND(p.cenanet * 0.95, 2) - p.cenanet) * (p.ilosc - 1)) AS net,
         p.wartnet - IF(s.seq = 1, 0, p.cenanet) AS net_before
  FROM oppo p JOIN seq_1_to_2 s WHERE p.GUID = @sold;

CREATE OR REPLACE TEMPORARY TABLE copied SELECT n.*, c.nr FROM opng n JOIN corrections c WHERE n.GUID = @invoice;
ALTER TABLE copied MODIFY idn int NULL;
UPDATE copied n JOIN corrections c ON c.nr = n.nr
SET n.idn = NULL, n.GUID = c.GUID, n.KorektaGUID = @invoice, n.korektanrdokfin = n.nrdokfin, n.korektadata = n.datawystaw,
    n.akorektaIdn = (SELECT o.idn FROM opng o WHERE o.GUID = @invoice),
    n.dotyczy = CONCAT('korekta dokumentu: ST FV z dnia: ', DATE_FORMAT(n.datawystaw, '%d.%m.%Y'), ', Nr ', n.nrdokfin),
    n.rodzaj = 3, n.nrdokfin = CONCAT('FK/0000', c.nr, '/', @year), n.nrdokmag = CONCAT('-WZ/0000', c.nr, '/', @year),
    n.domagazynu = n.zmagazynu, n.zmagazynu = 0, n.`status` = 0, n.ilepoz = 1, n.split_payment = 0, n.opis = '',
    n.datawystaw = @day, n.datawplywu = @day, n.data_vat = @day, n.dataplatnosci = @day + INTERVAL 14 DAY,
    n.dataplatnosci_oczekiwana = @day + INTERVAL 14 DAY, n.Create_At = @day + INTERVAL 12 HOUR,
    n.netto = c.net, n.vat = ROUND(c.net * 0.23, 2), n.brutto = c.net + ROUND(c.net * 0.23, 2), n.nettoWal = c.net,
    n.BruttoWal = c.net + ROUND(c.net * 0.23, 2), n.netto_bez_zaliczki = c.net, n.tabwartnetto10 = c.net,
    n.tabwartvat10 = ROUND(c.net * 0.23, 2), n.tabwartbrutto10 = c.net + ROUND(c.net * 0.23, 2), n.tabwartnetto11 = 0,
    n.tabwartvat11 = 0, n.tabwartbrutto11 = 0, n.gruparozrach = 2, n.CKwota = c.net + ROUND(c.net * 0.23, 2),
    n.CKwotaWal = c.net + ROUND(c.net * 0.23, 2);
ALTER TABLE copied DROP nr;
INSERT INTO opng SELECT * FROM copied ORDER BY GUID;
INSERT INTO opng_vat (idnoper, idVat, idOrder, netto, vat, brutto, NettoWal, VatWal, BruttoWal)
  SELECT GUID, 15, (SELECT IdOrder FROM v_erp_vat WHERE ID = 15), netto, vat, brutto, netto, vat, brutto FROM copied;

CREATE OR REPLACE TEMPORARY TABLE copied SELECT p.*, c.nr FROM oppo p JOIN corrections c WHERE p.GUID = @sold ORDER BY c.nr;
ALTER TABLE copied MODIFY idn int NULL;
UPDATE copied p JOIN corrections c ON c.nr = p.nr
SET p.idn = NULL, p.guidkorpo = p.GUID, p.GUID = REPLACE(c.GUID, '{D6', '{D7'), p.idnoper = c.GUID, p.idnoperfin = c.GUID, p.rodzaj = 3,
    p.domagazynu = p.zmagazynu, p.zmagazynu = 0, p.LP = 1, p.GUIDzm = '', p.GUID_ZmPo_MM = '',
    p.datawystaw = @day, p.datawplywu = @day, p.wartvat = ROUND((c.net_before + c.net) * 0.23, 2) - ROUND(c.net_before * 0.23, 2),
    p.ilosc = c.quantity, p.cenanet = c.price, p.CenaNetWalzRab = c.price, p.CcenanetPL = c.price,
    p.cenabrt = ROUND(c.price * 1.23, 2), p.wartnet = c.net, p.wartnetWal = c.net, p.wartbrt = c.net + ROUND((c.net_before + c.net) * 0.23, 2) - ROUND(c.net_before * 0.23, 2),
    p.wartbrtWal = c.net + ROUND((c.net_before + c.net) * 0.23, 2) - ROUND(c.net_before * 0.23, 2), p.waga = p.waga_jedn * c.quantity,
    p.wartmag = 0, p.cenamag = 0;
ALTER TABLE copied DROP nr;
INSERT INTO oppo SELECT * FROM copied ORDER BY GUID;
UPDATE TowrPo SET ilosc = ilosc + 1 WHERE @sold IS NOT NULL AND idntowr = @goods AND magazyn = @shop;

-- The customer of the oldest delivery note without an invoice took the same once more, and got one invoice for both.
SET @note = NULL;
SELECT n.GUID INTO @note FROM opng n WHERE @made AND n.rodzaj = 10 AND n.GUID LIKE '{D0%' ORDER BY n.datawplywu, n.idn LIMIT 1;
SET @second = '{D6000000-0000-4000-8000-000000000003}', @collected = '{D6000000-0000-4000-8000-000000000004}';
SELECT 1 + MAX(Nr) INTO @wz FROM numdok WHERE Rodzaj = 10;
SELECT 1 + MAX(Nr) INTO @fv FROM numdok WHERE Rodzaj = 1;

CREATE OR REPLACE TEMPORARY TABLE copied SELECT * FROM opng WHERE GUID = @note;
ALTER TABLE copied MODIFY idn int NULL;
UPDATE copied SET idn = NULL, GUID = @second, nrdokmag = CONCAT('WZ/', LPAD(@wz, 5, '0'), '/', @year), datawystaw = @day,
                  datasprzed = @day, datawplywu = @day, Create_At = @day + INTERVAL 11 HOUR;
INSERT INTO opng SELECT * FROM copied;
UPDATE copied SET netto = 2 * netto, vat = ROUND(netto * 0.23, 2), brutto = netto + vat;
UPDATE copied n JOIN operdoc o ON o.rodzaj = 1
SET n.GUID = @collected, n.rodzaj = 1, n.grupaoper = o.grupa, n.RV_Id = o.RV_Id, n.kolumnaKPR = o.KPR, n.FVRUdoWZ = 1, n.nrdokmag = '',
    n.nrdokfin = CONCAT('FV/', LPAD(@fv, 5, '0'), '/', @year), n.data_vat = @day, n.dataplatnosci = @day + INTERVAL 14 DAY,
    n.dataplatnosci_oczekiwana = @day + INTERVAL 14 DAY, n.ilepoz = 2 * n.ilepoz, n.nettoWal = n.netto, n.BruttoWal = n.brutto,
    n.netto_bez_zaliczki = n.netto, n.tabwartnetto10 = n.netto, n.tabwartvat10 = n.vat, n.tabwartbrutto10 = n.brutto,
    n.rozrachunek = 1, n.gruparozrach = 1, n.CWN = 1, n.CKwota = n.brutto, n.CKwotaWal = n.brutto, n.nierozliczony = 2;
INSERT INTO opng SELECT * FROM copied;
INSERT INTO opng_vat (idnoper, idVat, idOrder, netto, vat, brutto, NettoWal, VatWal, BruttoWal)
  SELECT @second, idVat, idOrder, netto, vat, brutto, NettoWal, VatWal, BruttoWal FROM opng_vat WHERE idnoper = @note
  UNION ALL SELECT GUID, 15, (SELECT IdOrder FROM v_erp_vat WHERE ID = 15), netto, vat, brutto, netto, vat, brutto FROM copied;
CREATE OR REPLACE TEMPORARY TABLE copied SELECT * FROM oppo WHERE idnoper = @note;
ALTER TABLE copied MODIFY idn int NULL;
UPDATE copied SET idn = NULL, GUID = REPLACE(GUID, '{D1', '{D7'), idnoper = @second, datawystaw = @day, datasprzed = @day,
                  datawplywu = @day, GUIDzm = '', GUID_ZmPo_MM = '';
INSERT INTO oppo SELECT * FROM copied ORDER BY LP;
UPDATE TowrPo s JOIN copied p ON p.idntowr = s.idntowr AND p.zmagazynu = s.magazyn SET s.ilosc = s.ilosc - p.ilosc;
UPDATE oppo SET idnWZ = @collected, idnoperfin = @collected WHERE @note IS NOT NULL AND idnoper IN (@note, @second);

-- The counter was counted the day before: one piece is missing.
SELECT MAX(datawplywu) INTO @count FROM opng WHERE GUID LIKE '{D0%' AND datawplywu < @day;
CREATE OR REPLACE TEMPORARY TABLE counted AS
  SELECT ROW_NUMBER() OVER (ORDER BY t.symbol) AS lp, t.GUID, t.symbol, t.Nazwa, t.jednostka, t.cenazkpnet, s.ilosc
  FROM TowrPo s JOIN TowrNg t ON t.GUID = s.idntowr WHERE @made AND s.magazyn = 1 AND s.ilosc > 1 AND t.usluga = 0 ORDER BY t.symbol LIMIT 12;
SET @taking = '{D6000000-0000-4000-8000-000000000005}';
SELECT -cenazkpnet, -ROUND(cenazkpnet * 0.23, 2) INTO @net, @vat FROM counted WHERE lp = 1;
INSERT INTO oppo (GUID, idnoper, idnoperfin, LP, rodzaj, zmagazynu, domagazynu, datawystaw, datasprzed, datawplywu,
                  idntowr, towrsymb, towrnazwa, Jednostka, ilosc, iloscbylo, iloscjest, iloscdo, cenanet, CenaNetWalzRab, CcenanetPL,
                  IdnVat, wartnet, wartnetWal, wartvat, wartbrt, wartbrtWal)
  SELECT CONCAT('{D7000000-0000-4000-9000-0000000000', LPAD(lp, 2, '0'), '}'), @taking, @taking, lp, IF(lp = 1, 68, 67),
         lp = 1, lp > 1, @count, @count, @count, GUID, symbol, Nazwa, jednostka, IF(lp = 1, -1, 0), ilosc, ilosc - (lp = 1), ilosc,
         cenazkpnet, cenazkpnet, cenazkpnet, 15, IF(lp = 1, @net, 0), IF(lp = 1, @net, 0), IF(lp = 1, @vat, 0),
         IF(lp = 1, @net + @vat, 0), IF(lp = 1, @net + @vat, 0)
  FROM counted;
UPDATE TowrPo s JOIN counted c ON c.GUID = s.idntowr AND c.lp = 1 SET s.ilosc = s.ilosc - 1 WHERE s.magazyn = 1;
INSERT INTO opng (GUID, rodzaj, grupaoper, zmagazynu, datawystaw, datasprzed, datawplywu, datawaluty, nrdokmag, idnuser, CreatorGUID,
                  Create_At, opis, ilepoz, netto, vat, brutto, nettoWal, BruttoWal, netto_bez_zaliczki, tabwartnetto10, tabwartvat10,
                  tabwartbrutto10)
  SELECT @taking, 39, 2, 1, @count, @count, @count, @count, CONCAT('IN/00001/', @year), u.idnuser, u.GUID, @count + INTERVAL 14 HOUR,
         'Spis przy ladzie', (SELECT COUNT(*) FROM counted), @net, @vat, @net + @vat, @net, @net + @vat, @net, @net, @vat, @net + @vat
  FROM osoby u WHERE u.rodzaj = 1 AND u.idnuser = 'biuro' AND EXISTS (SELECT 1 FROM counted);
INSERT INTO opng_vat (idnoper, idVat, idOrder, netto, vat, brutto, NettoWal, VatWal, BruttoWal)
  SELECT @taking, 15, (SELECT IdOrder FROM v_erp_vat WHERE ID = 15), @net, @vat, @net + @vat, @net, @vat, @net + @vat FROM counted WHERE lp = 1;

-- Lorries with steel are weighed; the last one still stands on the scales.
INSERT INTO wazenia_po (GUID, State, opngGUID, Nr_rej, kierowca, kontrGUID, idntowr, waga_brutto, waga_tara, waga_netto, Created_At, Last_At)
  SELECT REPLACE(n.GUID, '{D0', '{D8'), IF(n.nr = 1, 'NEW', 'END'), n.GUID, CONCAT('PGN 4', 1000 + 37 * n.nr), 'Marek Dudek', n.KontrGUID,
         (SELECT p.idntowr FROM oppo p WHERE p.idnoper = n.GUID ORDER BY p.LP LIMIT 1), 21.4 + n.nr, IF(n.nr = 1, 0, 14.2),
         IF(n.nr = 1, 0, 7.2 + n.nr), n.datawplywu + INTERVAL 8 HOUR, IF(n.nr = 2, CURRENT_TIMESTAMP, n.datawplywu + INTERVAL 9 HOUR)
  FROM (SELECT GUID, KontrGUID, datawplywu, ROW_NUMBER() OVER (ORDER BY idn DESC) AS nr FROM opng WHERE @made AND rodzaj = 5) n WHERE n.nr <= 4;

INSERT INTO numdok (Rodzaj, Magazyn, Rok, Nr)
  SELECT * FROM (WITH used (kind, number) AS (VALUES (3, 2), (16, 2), (39, 1)) SELECT kind, 1, YEAR(CURRENT_DATE), number FROM used) u WHERE @made
  UNION ALL SELECT 10, 1, YEAR(CURRENT_DATE), @wz FROM DUAL WHERE @note IS NOT NULL UNION ALL SELECT 1, 1, YEAR(CURRENT_DATE), @fv FROM DUAL WHERE @note IS NOT NULL
ON DUPLICATE KEY UPDATE Nr = GREATEST(numdok.Nr, VALUES(Nr));
DROP TEMPORARY TABLE copied, corrections, counted;
