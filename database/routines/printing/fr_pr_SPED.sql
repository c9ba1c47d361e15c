-- Papers of shipments and parcels.

DELIMITER //

-- WZM: the goods of a shipment, by element (grouped 1) or by parcel (0); WZM3 its parcels alone. KOL: which parcels
-- hold the elements of an order; the condition is SQL over the parcel "k".
CREATE OR REPLACE PROCEDURE fr_pr_SPED(p_kind varchar(10), p_guid varchar(38), p_grouped int, p_condition longtext)
  CASE p_kind
    WHEN 'WZM' THEN CALL _Print_Shipment(p_guid, IF(p_grouped = 1, 'E', 'K'));
    WHEN 'WZM3' THEN CALL _Print_Shipment(p_guid, 'N');
    WHEN 'KOL' THEN CALL _Print_Parcels(p_guid, _Check_Condition(p_condition));
    ELSE CALL _Raise_Unknown_Action('fr_pr_SPED', p_kind);
  END CASE //

-- A row for each element (E), each content of a parcel (K) or each parcel (N), beside what stands in the head of the
-- paper.
CREATE OR REPLACE PROCEDURE _Print_Shipment(p_guid varchar(38), p_rows char(1))
  SELECT S.nrwewn, S.idn, S.Temat, DATE(S.StartTime) AS Data, DATE(S.DeadLine) AS Termin,
         IF(S.typ = 1, 'Depozyt', 'Wysyłka') AS Rodzaj,
         x.nr_wz, x.nr_kontraktu_kontrah, x.nr_tr, x.osoba_odbiorca, x.uwagi, x.komisja_A, x.komisja_B, x.komisja_C,
         x.przekladki,
         x.opakow, x.osoba_wystawil, x.adresat_nazwa,
         IF(x.adresat_adres = '' AND x.adresat_nazwa IN (n.nazwa, n.symbol),
            CONCAT_WS(', ', NULLIF(n.ulica, ''), NULLIF(CONCAT_WS(' ', n.zipcode, n.NazwaMiasta), ''),
                   _Print_Country_Abroad(n.IsoCountryCode, 'pl')),
            x.adresat_adres) AS adresat_adres,
         Z.nrwewn AS NrZlec, Z.Temat AS Zlecenie,
         IFNULL(n.nazwa, '') AS Nabywca,
         CONCAT_WS(', ', NULLIF(n.ulica, ''), NULLIF(CONCAT_WS(' ', n.zipcode, n.NazwaMiasta), ''),
                   _Print_Country_Abroad(n.IsoCountryCode, 'pl')) AS Nabywca_Adres,
         IFNULL(n.nip, '') AS Nabywca_NIP, (SELECT COUNT(*) FROM pr_kolie_ng WHERE GUID_WZ = S.GUID) AS Ile_Kolii,
         (SELECT IFNULL(SUM(masa_realna), 0) FROM pr_kolie_ng WHERE GUID_WZ = S.GUID) AS Masa_Kolii, r.*
  FROM v_crm_shipments S
    LEFT JOIN spedycje x ON x.GUID = S.GUID
    LEFT JOIN crm_commisions Z ON Z.GUID = S.case_guid
    LEFT JOIN zlec zk ON zk.GUID = S.case_guid
    LEFT JOIN kontrah n ON n.GUID = zk.kontrguid
    LEFT JOIN (SELECT k.GUID_WZ, IF(p_rows = 'E', '', k.Nr_kolii) AS Nr_kolii,
                      IF(p_rows = 'E', '', k.opis) AS Nazwa_kolii,
                      IF(p_rows = 'N', '', COALESCE(C.nrwewn, p.kolia_dodatkowa_zlec, '')) AS NrPodzlec,
                      IF(p_rows = 'N', '', COALESCE(t.Rysunek_Symbol, p.kolia_dodatkowa_rys, '')) AS Rysunek,
                      IF(p_rows = 'N', '', IFNULL(t.Symbol, '')) AS Symbol,
                      IF(p_rows = 'N', k.opis, COALESCE(t.Nazwa, p.uwagi, k.opis)) AS Nazwa,
                      IF(p_rows = 'N', MAX(k.Ilosc), IFNULL(SUM(p.Ile_Tob), 0)) AS ilosc,
                      -- as it was packed, whatever the drawing says since then
                      IF(t.GUID IS NULL, 0, IFNULL(SUM(p.masa_nominalna) / SUM(p.Ile_Tob), 0)) AS Ilosc_J,
                      IF(p_rows = 'N', MAX(k.masa_realna), IFNULL(SUM(p.masa_nominalna), 0)) AS masa,
                      IF(p_rows = 'N', (SELECT MAX(pr_GetWymiarMax(e.Wymiar_X, e.Wymiar_Y, e.Wymiar_Z))
                                        FROM pr_kolie_po q
                           JOIN pr_tob e ON e.GUID = q.TobGUID OR e.ParentGUID = q.TobGUID
                                        WHERE q.GUID_Ng = k.GUID), 0) AS dlugosc
               FROM pr_kolie_ng k LEFT JOIN pr_kolie_po p ON p.GUID_Ng = k.GUID
                 LEFT JOIN v_pr_tob t ON t.GUID = p.TobGUID
                 LEFT JOIN crm_commisions C ON C.GUID = t.Case_GUID
               WHERE k.GUID_WZ = p_guid AND p_guid <> ''
               GROUP BY IF(p_rows = 'E', '', k.GUID),
                 IF(p_rows = 'N', '', IFNULL(t.GUID, p.GUID))) r ON r.GUID_WZ = S.GUID
  WHERE S.GUID = p_guid
  ORDER BY NATURAL_SORT_KEY(r.Nr_kolii), r.NrPodzlec, r.Rysunek, NATURAL_SORT_KEY(r.Symbol) //

CREATE OR REPLACE PROCEDURE _Print_Parcels(p_guid varchar(38), p_condition longtext)
  EXECUTE IMMEDIATE CONCAT("
    SELECT C.nrwewn AS NrPodzlec, t.Rysunek_Symbol AS Rysunek, t.Symbol, t.Nazwa, t.Ilosc_Seria, pr_Ilosc_w_Koliach(t.GUID) AS W_Koliach,
           k.Nr_kolii, DATE(k.data_utworzenia) AS data_utworzenia, SUM(p.Ile_Tob) AS ilosc, SUM(p.masa_nominalna) AS masa,
           IFNULL(S.nrwewn, '') AS Nr_sped, IFNULL(x.nr_tr, '') AS nr_tr, IFNULL(x.nr_wz, '') AS nr_wz, C.Temat AS Zlecenie, IFNULL(n.nazwa, '') AS Nabywca
    FROM pr_kolie_ng k JOIN pr_kolie_po p ON p.GUID_Ng = k.GUID JOIN v_pr_tob t ON t.GUID = p.TobGUID
      JOIN crm_commisions C ON C.GUID = t.Case_GUID
      LEFT JOIN crm_commisions S ON S.GUID = k.GUID_WZ LEFT JOIN spedycje x ON x.GUID = k.GUID_WZ
      LEFT JOIN zlec zk ON zk.GUID = C.GUID LEFT JOIN kontrah n ON n.GUID = zk.kontrguid
    WHERE ", QUOTE(p_guid), " IN (k.case_GUID, k.GUID_WZ) AND ", p_condition, "
    GROUP BY t.GUID, k.GUID ORDER BY C.nrwewn, t.Rysunek_Symbol, NATURAL_SORT_KEY(t.Symbol), NATURAL_SORT_KEY(k.Nr_kolii)") //

DELIMITER ;
