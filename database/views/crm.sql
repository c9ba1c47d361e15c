-- After: events
CREATE OR REPLACE VIEW kontrakty AS
  SELECT GUID, nr_zlecenia AS nr_kontraktu, nazwa, kontrguid, deleted
  FROM zlec
  WHERE Rodzaj = 1;

CREATE OR REPLACE VIEW v_crm_kontrakty_zlecenia_simple AS
  SELECT C.GUID, C.ParentGUID, C.nrwewn AS NrWewn, C.nrwewn AS nr,
         SUBSTRING(IF(C.Temat <> '', C.Temat, cr.Nazwa), 1, 255) AS Temat, IFNULL(S.nrwewn, '') AS Nr_Sprawy,
         C.Opis AS CRM_Opis, IFNULL(D.ile, 0) AS IleDoc, C.StartTime, C.EndTime, C.Priorytet,
         IF(C.DeadLine IS NULL OR C.DeadLine > CURRENT_DATE, '0',
            IF(DATEDIFF(CURRENT_DATE, C.DeadLine) <= 7, CONCAT(DATEDIFF(CURRENT_DATE, C.DeadLine), 'd'),
               CONCAT(DATEDIFF(CURRENT_DATE, C.DeadLine) DIV 7, 't'))) AS Przeterminowany,
         C.Rodzaj, C.PodRodzaj, CONCAT(C.Rodzaj, '-', C.PodRodzaj) AS SuperRodzaj, C.Duration, C.Status,
         C.Progress, K.Symbol AS KontrSymbol, K.nazwa AS KontrNazwa, IFNULL(CL.stan, 0) AS Odczytany, cr.Img_Idx,
         cr.Img_Id, C.deleted AS Deleted, C.case_guid AS case_GUID, C.alocaltime, z.kraj, z.nr_zlecenia,
         z.opis AS Zlec_Opis, z.rodzaj_kosztu AS Rodzaj_Kosztu, z.kontrguid, z.KontraktGUID, z.konto_zlecenia,
         z.konto_przeciw, z.konto_zus_zlecenia, z.konto_zus_przeciw, z.analityka, z.typ, z.kontrakt, z.wzordekrRW,
         z.wzordekrPW, z.wzordekrZW, z.stawka_godz, z.data_zamkniecia
  FROM v_crm_cost_orders C
    LEFT JOIN crm_commisions S ON S.GUID = C.case_guid
    LEFT JOIN crm_rodzaje cr ON cr.Rodzaj = C.Rodzaj AND cr.PodRodzaj = C.PodRodzaj
    LEFT JOIN zlec zo ON zo.GUID = C.GUID
    LEFT JOIN zlec z ON z.GUID = IF(zo.GUID IS NULL, C.case_guid, C.GUID)
    LEFT JOIN kontrah K ON K.GUID = z.kontrguid
    LEFT JOIN (SELECT Klucz, COUNT(*) AS ile FROM dokumenty WHERE Tabela = 'crm_commisions' GROUP BY Klucz) D
      ON D.Klucz = C.GUID
    LEFT JOIN (SELECT commisionGUID, MIN(stan) AS stan FROM crm_usr_links WHERE poziom IN (1, 2)
               GROUP BY commisionGUID) CL ON CL.commisionGUID = C.GUID
  WHERE C.template_osoba = '' AND C.PodRodzaj IN (0, 1);

CREATE OR REPLACE VIEW v_crm_kontrakty_simple AS
  SELECT *
  FROM v_crm_kontrakty_zlecenia_simple
  WHERE Rodzaj = 0;

CREATE OR REPLACE VIEW v_crm_zlecenia_simple AS
  SELECT *
  FROM v_crm_kontrakty_zlecenia_simple
  WHERE Rodzaj = 12 AND PodRodzaj = 0;

CREATE OR REPLACE VIEW v_crm_podzlecenia_simple AS
  SELECT *
  FROM v_crm_kontrakty_zlecenia_simple
  WHERE Rodzaj = 12 AND PodRodzaj = 1;

CREATE OR REPLACE VIEW v_crm_kontrakty_zlecenia AS
  SELECT *
  FROM v_crm_kontrakty_zlecenia_simple
  WHERE PodRodzaj = IF(Rodzaj = 0, 1, 0);

CREATE OR REPLACE VIEW v_crm_zlecenia_open AS
  SELECT *
  FROM v_crm_zlecenia_simple
  WHERE Deleted = 0 AND Status IN (1, 2, 5, 6, 7, 10, 13);

CREATE OR REPLACE VIEW v_crm_podzlecenia_open AS
  SELECT *
  FROM v_crm_podzlecenia_simple
  WHERE Deleted = 0 AND Status IN (1, 2, 5, 6, 7, 10, 13);

CREATE OR REPLACE VIEW v_crm_spedycje AS
  SELECT C.GUID, C.Rodzaj, C.PodRodzaj, C.case_guid AS case_GUID, C.Start_GUID, C.CzasWy, C.Data, C.StartTime,
         C.EndTime, C.Temat, C.nrwewn, C.Status, C.Veh_GUID, C.Veh_GUID_2,
         (SELECT l.osoba FROM crm_usr_links l WHERE l.commisionGUID = C.GUID AND l.poziom = 2 ORDER BY l.idn LIMIT 1)
           AS KierowcaGUID,
         C.liczba_glowna, C.liczba_glowna_postep, C.pr_ilosc, C.deleted, C.alocaltime
  FROM crm_commisions C
  WHERE C.Rodzaj = 13 AND C.PodRodzaj IN (3, 5) AND C.template_osoba = '';

CREATE OR REPLACE VIEW v_crm_spedycje_E AS
  SELECT GUID AS commisionGUID, Start_GUID, CzasWy, Data, StartTime, EndTime, Temat, nrwewn, Veh_GUID, Veh_GUID_2,
         liczba_glowna, liczba_glowna_postep, pr_ilosc, Status
  FROM crm_commisions
  WHERE Rodzaj = 13;

CREATE OR REPLACE VIEW v_crm_spedycje_N AS
  SELECT GUID, Data, Temat, CzasWy, Update_Status
  FROM crm_commisions;
