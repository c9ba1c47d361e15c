CREATE OR REPLACE VIEW oppo_mag AS
  SELECT p.idntowr, IF(z.znak = 1, p.domagazynu, p.zmagazynu) AS magazyn, z.znak * ABS(p.ilosc) AS ilosc,
         p.datawplywu, p.idnoper AS IdnOper
  FROM oppo p
    JOIN mag_kierunek z
    LEFT JOIN opng n ON n.GUID = p.idnoper
  WHERE p.Tymczasowa = 0
    AND p.usluga <= 0
    AND IFNULL(n.deleted, 0) = 0
    AND IF(z.znak = 1, p.domagazynu, p.zmagazynu) <> 0;

CREATE OR REPLACE VIEW v_wazenia_po AS
  SELECT w.IDN, w.GUID, w.ugrpguid, w.State, w.opngGUID, w.wyjazdGUID, w.Nr_rej, w.kierowca, w.kontrGUID,
         k.Symbol AS KontrSymbol, k.nazwa AS KontrNazwa, w.idntowr, t.symbol AS TowrSymb, t.Nazwa AS TowrNazwa,
         w.waga_brutto, w.waga_tara, w.waga_netto, w.uwagi, w.Created_At, w.Last_At
  FROM wazenia_po w
    LEFT JOIN kontrah k ON k.GUID = w.kontrGUID
    LEFT JOIN TowrNg t ON t.GUID = w.idntowr;
