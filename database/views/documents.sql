CREATE OR REPLACE VIEW oppo_mag AS
  SELECT p.idntowr, IF(z.znak = 1, p.domagazynu, p.zmagazynu) AS magazyn, z.znak * ABS(p.ilosc) AS ilosc,
         z.znak * p.wartmag AS wartosc, p.datawplywu, p.idnoper AS IdnOper, p.idn
  FROM oppo p
    JOIN mag_kierunek z
    LEFT JOIN opng n ON n.GUID = p.idnoper
  WHERE p.Tymczasowa = 0
    AND p.usluga <= 0
    AND IFNULL(n.deleted, 0) = 0
    AND IF(z.znak = 1, p.domagazynu, p.zmagazynu) <> 0;

-- What has corrected other positions, to be asked by these (guidkorpo). Goods that came back and a supplier's shortages
-- name them as well, but correct nothing that stands on paper.
CREATE OR REPLACE VIEW v_korekty_pozycji AS
  SELECT p.* FROM oppo p FORCE INDEX (guidkorpo) JOIN operdoc d ON d.rodzaj = p.rodzaj WHERE d.Corrects;

CREATE OR REPLACE VIEW v_wazenia_po AS
  SELECT w.IDN, w.GUID, w.ugrpguid, w.State, w.opngGUID, w.wyjazdGUID, w.Nr_rej, w.kierowca, w.kontrGUID,
         k.Symbol AS KontrSymbol, k.nazwa AS KontrNazwa, w.idntowr, t.symbol AS TowrSymb, t.Nazwa AS TowrNazwa,
         w.waga_brutto, w.waga_tara, w.waga_netto, w.uwagi, w.Created_At, w.Last_At
  FROM wazenia_po w
    LEFT JOIN kontrah k ON k.GUID = w.kontrGUID
    LEFT JOIN TowrNg t ON t.GUID = w.idntowr;

-- What an editor must know of a document in the buffer: its kind's rules and who it is. LabelInfo1 to LabelInfo5 are
-- read by people.
CREATE OR REPLACE VIEW v_ng_e_rec AS
  SELECT r.GUID, k.grupa AS OpTyp,
         k.Positions = 1
           OR k.Positions = 2
             AND EXISTS (SELECT 1 FROM IReg WHERE idpath = 'Ovra\\SYSTEM\\VEROLAN\\OPNGINFOPATH'
                         AND idkey = 'Zakup pozostaly ma pozycje'
                                        AND Rok IN (0, YEAR(CURRENT_DATE)) AND ValueB <> 0) AS IsPozycjeVisible,
         CASE WHEN k.SubType = 1 OR n.KorektaGUID <> '' THEN 1 WHEN k.grupa = 0 THEN -2 ELSE 0 END AS IsKorekta,
         k.grupa IN (1, 4) OR k.grupa IN (3, 5) AND k.Positions = 0 AS IsTabelkaVatEditable,
         r.handle_oper, r.handle_FROM, r.Need_Update, r.ReadOnly, r.CC_OP,
         k.Partner > 0 AS MA_Kontrahenta,
         CONCAT_WS(' ', k.opis, NULLIF(IF(k.grupa = 2, n.nrdokmag, n.nrdokfin), ''),
                   IF(r.handle_oper = 'INSERT', '(nowy dokument)', NULL)) AS LabelInfo1,
         CONCAT_WS(' -> ', IF(n.zmagazynu = 0, NULL, CONCAT(n.zmagazynu, ' ', IFNULL(z.Opis, ''))),
                   IF(n.domagazynu = 0, NULL, CONCAT(n.domagazynu, ' ', IFNULL(d.Opis, '')))) AS LabelInfo2,
         CONCAT('Id: ', IF(n.idn = 0, '?', n.idn)) AS LabelInfo3,
         CONCAT_WS(', ', NULLIF(n.kontrnazwa, ''), NULLIF(n.kontradres, '')) AS LabelInfo4,
         IF(n.Waluta = 0, '',
            CONCAT(w.Symbol, ' (kurs: ', REPLACE(TRIM(TRAILING '.' FROM TRIM(TRAILING '0' FROM n.kurs)), '.', ','),
                   ')')) AS LabelInfo5,
         n.rodzaj, n.rodzaj_typ AS RodzajTyp, k.StockDir AS TwTyp,
         k.Taxed AS IsPodlegaVat, k.grupa IN (0, 1, 2) AS IsWaluta,
         k.StockDir = 0 AS Instancje_Kreowanie, k.grupa IN (0, 1, 2) AND k.SubType <> 2 AS ZezwalajNaGrupowaniePozycji,
         IF(k.StockDir = 0, n.domagazynu, n.zmagazynu) AS IdnMagazynuByTwTyp, r.osobaGUID AS OsobaGUID,
         n.areaGUID AS AreaGUID
  FROM _ng_e_rec r
    JOIN opng_e n ON n.GUID = r.GUID
    JOIN operdoc k ON k.rodzaj = n.rodzaj
    LEFT JOIN Magazyny z ON z.IdnMagazynu = n.zmagazynu
    LEFT JOIN Magazyny d ON d.IdnMagazynu = n.domagazynu
    LEFT JOIN waluty w ON w.IDN = n.Waluta;
