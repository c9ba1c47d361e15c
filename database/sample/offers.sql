-- After: contracts, orders
-- Offers in three states: one that has just been asked for, one that lies with the client, and one that he has accepted,
-- so that it stands behind an order that waits. Their goods are those of such orders.
SET @offers = NOT EXISTS (SELECT 1 FROM crm_commisions WHERE GUID LIKE '{68000000-%') AND EXISTS (SELECT 1 FROM zmng WHERE GUID LIKE '{D3%');

CREATE OR REPLACE TEMPORARY TABLE offers AS
WITH offers (nr, subject, words, goods_of, firm, issued, valid, due, state, responsible) AS (VALUES
  (1, 'Wyposażenie magazynu części zamiennych', 'Regały i podesty do nowego magazynu. Klient prosi o dostawę w dwóch partiach.', 2, 2, -14, 16, 12, 3, 2),
  (2, 'Wiata na maszyny z bramą przesuwną', 'Jak wiata z zeszłego roku, ale ocynkowana. Decyzja ma zapaść do końca miesiąca.', 21, 10, -5, 25, 40, 2, 2),
  (3, 'Ogrodzenie placu budowy', 'Zapytanie telefoniczne, klient dośle wymiary placu.', 16, 1, -1, 29, 35, 1, 2)
)
SELECT o.*, CONCAT('{68000000-0000-4000-8000-', LPAD(o.nr, 12, '0'), '}') AS GUID, k.GUID AS kontrGUID, k.idn AS kontridn,
       -- The newest order of that customer that nothing has been delivered of
       (SELECT z.GUID FROM zmng z WHERE z.rodzaj = 27 AND z.GUID LIKE '{D3%' AND z.ilepozzreal = 0
          AND z.kontrGUID = CONCAT('{20000000-0000-4000-8000-', LPAD(o.goods_of, 12, '0'), '}') ORDER BY z.idn DESC LIMIT 1) AS source,
       REPLACE(REPLACE(d.mask, '%NNNNN', LPAD(o.nr, 5, '0')), '%YYYY', YEAR(CURRENT_DATE + INTERVAL o.issued DAY)) AS number
FROM offers o JOIN kontrah k ON k.GUID = CONCAT('{20000000-0000-4000-8000-', LPAD(o.firm, 12, '0'), '}')
  JOIN operdoc d ON d.rodzaj = 87
WHERE @offers;

INSERT INTO zmpo (GUID, idnNG, rodzaj, Lp, idntowr, towrsymb, towrnazwa, jednostka, usluga, ilosc, Ilosc_Pierwotna, MagTyp,
                  idnmagazyn, magazynwys, terminrealizacji, kontrguid, idn_kontrah, idncennik, kurs, cenanet, rabat,
                  CenaNetWalzRab, cenabrt, idnvat, ilewopakowaniu, WartnetWal, wartnet, wartvat, wartbrt, wartbrtWal)
  SELECT REPLACE(p.GUID, '{D4000000', CONCAT('{6900000', o.nr)), o.GUID, 87, p.Lp, p.idntowr, p.towrsymb, p.towrnazwa, p.jednostka,
         p.usluga, p.ilosc, p.ilosc, 3, p.idnmagazyn, p.magazynwys, CURRENT_DATE + INTERVAL o.due DAY, o.kontrGUID,
         o.kontridn, p.idncennik, p.kurs, p.cenanet, p.rabat, p.CenaNetWalzRab, p.cenabrt, p.idnvat, p.ilewopakowaniu,
         p.WartnetWal, p.wartnet, p.wartvat, p.wartbrt, p.wartbrtWal
  FROM offers o JOIN zmpo p ON p.idnNG = o.source;

INSERT INTO zmng_vat (idnNG, IdVat, netto, vat, brutto)
  SELECT o.GUID, v.IdVat, v.netto, v.vat, v.brutto FROM offers o JOIN zmng_vat v ON v.idnNG = o.source;

INSERT INTO zmng (GUID, rodzaj, `status`, grupaoper, nrzamw, datawystaw, datawplywu, terminrealizacji, idnuser, idnmagazyn, magazynwys,
                  KontrGUID, platnikGUID, akwizytorGUID, idn_kontrah, kontrsymbol, kontrnazwa, kontradres, kontrnip, klasacenowa,
                  sposobplatn, rodzaj2, ilepoz, netto, vat, brutto, nettowal, uwagi, info1, KatCol0, KatCol1, KatCol2, KatCol3,
                  KatCol4)
  SELECT o.GUID, 87, IF(o.state = 3, 2, 0), 7, o.number, CURRENT_DATE + INTERVAL o.issued DAY, CURRENT_DATE + INTERVAL o.issued DAY,
         CURRENT_DATE + INTERVAL o.due + 1 DAY - INTERVAL 1 SECOND, 'biuro', z.idnmagazyn, z.magazynwys, o.kontrGUID, o.kontrGUID,
         k.AkwizytorGUID, k.idn, k.Symbol, k.nazwa, CONCAT(k.ulica, ', ', k.zipcode, ' ', k.NazwaMiasta), k.nip, 1, k.sposplat, 1,
         z.ilepoz, z.netto, z.vat, z.brutto, z.nettowal, o.words, o.subject, -1, -1, -1, -1, -1
  FROM offers o JOIN zmng z ON z.GUID = o.source JOIN kontrah k ON k.GUID = o.kontrGUID;
INSERT INTO numdok (Rodzaj, Magazyn, Rok, Nr) SELECT 87, 1, YEAR(CURRENT_DATE), MAX(nr) FROM offers HAVING MAX(nr) > 0
ON DUPLICATE KEY UPDATE Nr = GREATEST(numdok.Nr, VALUES(Nr));

INSERT INTO crm_commisions (GUID, Rodzaj, PodRodzaj, nrwewn, Temat, Opis, Data, StartTime, EndTime, Duration, Work_StartTime,
                            DeadLine, `Status`, Progress)
  SELECT GUID, 11, 1, number, subject, words, CURRENT_DATE + INTERVAL issued DAY + INTERVAL 9 HOUR,
         CURRENT_DATE + INTERVAL issued DAY + INTERVAL 9 HOUR, CURRENT_DATE + INTERVAL valid DAY + INTERVAL 9 HOUR,
         24 * (valid - issued), CURRENT_DATE + INTERVAL issued DAY + INTERVAL 9 HOUR,
         CURRENT_DATE + INTERVAL due + 1 DAY - INTERVAL 1 SECOND, state, IF(state = 3, 100, 0)
  FROM offers;

-- Tied to the event are its own order document and, once accepted, the order that was made from it.
INSERT INTO crm_obj_links (commisionGUID, Tabela, pole_klucz, Klucz)
  SELECT GUID, 'zmng', 'GUID', GUID FROM offers UNION ALL SELECT GUID, 'zmng', 'GUID', source FROM offers WHERE state = 3;

INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, KontrGUID, Stawka_h, stan)
  SELECT l.GUID, o.GUID, l.poziom, o.kontrGUID, o.stawka_h, o.rodzaj
  FROM (SELECT GUID, '{10000000-0000-4000-8000-000000000002}' AS osoba, 0 AS poziom FROM offers
        UNION ALL SELECT GUID, CONCAT('{10000000-0000-4000-8000-', LPAD(responsible, 12, '0'), '}'), 1 FROM offers
        UNION ALL SELECT GUID, CONCAT('{10000000-0000-4000-8000-', LPAD(responsible, 12, '0'), '}'), 2 FROM offers
        UNION ALL SELECT f.GUID, MIN(o.GUID), 4 FROM offers f JOIN osoby o ON o.kontrGUID = f.kontrGUID GROUP BY f.GUID) l
    JOIN osoby o ON o.GUID = l.osoba;

INSERT INTO crm_log (guid, commissionguid, modify_date, osobaguid, zmiana_dotyczy, bylo, jest)
  SELECT REPLACE(GUID, '{68', '{6A'), GUID, CURRENT_DATE + INTERVAL issued DAY + INTERVAL 9 HOUR,
         '{10000000-0000-4000-8000-000000000002}', 'CREATE', '', subject FROM offers;

-- What was agreed for those that have gone out, for a contract and for one of its orders.
INSERT INTO xml_form_values (GUID, Model, Ver, Parent_GUID, Pak_FieldName, Pak_DataType, Pak_FieldType, ftString, ftBlob, ftInteger)
  WITH agreed (field, type, name, words) AS (VALUES
    ('TerminRealizacji', 1, 'ftString', '6 tygodni od zamówienia'), ('Typ_Dostawy', 3, 'ftInteger', '2'),
    ('Gwarancja', 3, 'ftInteger', '1'), ('GwarancjaExt', 1, 'ftString', 'od dnia odbioru'),
    ('Platnosc', 1, 'ftString', 'Przelew 14 dni'), ('Wystawil', 1, 'ftString', 'Małgorzata Zielińska'),
    ('Dodatkowe', 16, 'ftMemo', 'Rozładunek po stronie zamawiającego.')
  ), jobs (nr, GUID) AS (
    SELECT nr, GUID FROM offers WHERE state > 1
    UNION ALL SELECT 3 + ROW_NUMBER() OVER (ORDER BY GUID), GUID FROM zlec WHERE @offers AND nr_zlecenia IN ('K-101', 'Z-101/1')
  )
  SELECT CONCAT('{6B000000-0000-4000-8000-', LPAD(100 * j.nr + ROW_NUMBER() OVER (PARTITION BY j.nr ORDER BY a.field), 12, '0'), '}'),
         'ZLEC_VARNIKOL', '1', j.GUID, a.field, a.type, a.name, a.words, IF(a.type = 16, a.words, NULL), IF(a.type = 3, a.words, 0)
  FROM jobs j JOIN agreed a;

DROP TEMPORARY TABLE offers;
CALL _Events_Sum_Subtree('{68000000-0000-4000-8000-000000000001}');
CALL _Events_Sum_Subtree('{68000000-0000-4000-8000-000000000002}');
CALL _Events_Sum_Subtree('{68000000-0000-4000-8000-000000000003}');

-- What was ordered or offered weighs what its goods do.
UPDATE zmng N JOIN zmpo P ON P.idnNG = N.GUID JOIN v_towr_kg K ON K.GUID = P.idntowr
  SET P.waga_jedn = K.kg, P.waga = K.kg * P.ilosc WHERE P.waga_jedn = 0 AND K.kg <> 0;
UPDATE zmng N SET N.waga = IFNULL((SELECT SUM(waga) FROM zmpo WHERE idnNG = N.GUID AND wersja = N.wersja), 0) WHERE N.waga = 0;
