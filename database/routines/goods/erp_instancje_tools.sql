-- Numbered pieces of goods: their remarks, the wizard that makes new ones, and the lists that documents choose them
-- from.

DELIMITER //

CREATE OR REPLACE PROCEDURE erp_instancje_tools(p_action varchar(100), p_guid varchar(38), p3 varchar(255),
                                                p4 varchar(255), p5 varchar(255), p6 varchar(255))
  CASE p_action
  WHEN 'descr.select.msgs' THEN
    SELECT * FROM v_instance_remarks WHERE guid_instancji = p_guid ORDER BY idn;
  WHEN 'descr.select.msgs.terminal' THEN
    SELECT * FROM v_instance_remarks
    WHERE kod_kreskowy <> '' AND kod_kreskowy IN (SELECT kod_kreskowy FROM temp_terminal)
    ORDER BY towrnazwa, idn;
  WHEN 'WIZ.create.egzemplarz.init' THEN DELETE FROM WIZ_new_egzemplarze WHERE ID_Session = @SYSTEM.Client.Session.GUID;
  WHEN 'WIZ.create.egzemplarz.select.karta' THEN
    SELECT GUID, symbol AS Symbol, Nazwa, usluga AS Usluga FROM TowrNg
      WHERE deleted = 0 AND usluga <> 1 AND _Sees_Group(ugrpGUID) OR GUID = p_guid ORDER BY symbol;
  WHEN 'WIZ.create.egzemplarz.clone.karta' THEN CALL _Goods_Clone_Card(p3, p_guid);
  WHEN 'WIZ.create.egzemplarz.create.karta' THEN
    INSERT INTO TowrNg (GUID, symbol, Nazwa, jednostka, vat, ugrpGUID) SELECT p_guid, p3, p4, MIN(idn), 15, 'ALL'
      FROM Jednostki;
  WHEN 'WIZ.create.egzemplarz.after.apply.1' THEN CALL _Pieces_Complete();
  WHEN 'WIZ.create.egzemplarz.create.wstaw.do.op_instancje.z.WIZ_new_egzemplarze'
    THEN CALL _Pieces_Create(p_guid, p3, p5);
  ELSE
    CALL _Raise_Unknown_Action('erp_instancje_tools', p_action);
  END CASE //

-- No code stands for two pieces or goods.
CREATE OR REPLACE PROCEDURE _Pieces_Complete()
BEGIN
  DECLARE v_twin varchar(100);
  SELECT MAX(w.kod_kreskowy) INTO v_twin FROM WIZ_new_egzemplarze w
    WHERE w.ID_Session = @SYSTEM.Client.Session.GUID AND w.kod_kreskowy <> ''
      AND (EXISTS (SELECT 1 FROM towrng_instancje i WHERE i.kod_kreskowy = w.kod_kreskowy)
           OR EXISTS (SELECT 1 FROM TowrNg t
                      WHERE t.deleted = 0 AND w.kod_kreskowy IN (t.Kod_kreskowy, t.kod_kreskowy1, t.Kod_kreskowy2))
           OR EXISTS (SELECT 1 FROM WIZ_new_egzemplarze o WHERE o.ID_Session = w.ID_Session AND o.guid <> w.guid
                      AND o.kod_kreskowy = w.kod_kreskowy));
  IF v_twin IS NOT NULL THEN
    CALL _Raise(CONCAT('Kod kreskowy "', v_twin, '" jest już używany.'));
  END IF;
END //

-- The session's new pieces exist from now on, and belong to the document: to its position of these goods when somebody
-- is editing it, otherwise to one that is begun here. One without a code gets its number.
CREATE OR REPLACE PROCEDURE _Pieces_Create(p_document varchar(38), p_kind int, p_place varchar(255))
BEGIN
  CALL _Require_Transaction();
  CALL _Pieces_Complete();
  IF p_kind > 0 THEN
    CALL _Buffer_New(p_document, CONCAT('&rodzaj=', p_kind), '');
    UPDATE _ng_e_rec SET handle_FROM = 'INSTANCJE' WHERE GUID = p_document;
  END IF;
  CALL _ng_e_rec_do('Need.Update', p_document, '', '');
  INSERT INTO towrng_instancje (GUID, idntowr, opis, kod_kreskowy, nr_seryjny, uwagi, areaGUID, serwis_data,
                                serwis_cykl_dni, nrinwentarz,
                                nrinwentarzobcy, datagwarancji, datawystaw)
    SELECT guid, idntowr, Opis, kod_kreskowy, nr_seryjny, uwagi,
           IF(p_place = '', 'narz01', p_place), serwis_data, serwis_cykl_dni, nrinwentarz, nrinwentarzobcy,
           datagwarancji, CURRENT_DATE
    FROM WIZ_new_egzemplarze WHERE ID_Session = @SYSTEM.Client.Session.GUID;
  UPDATE WIZ_new_egzemplarze w STRAIGHT_JOIN towrng_instancje i FORCE INDEX (GUID) ON i.GUID = w.guid
    SET i.kod_kreskowy = CONCAT(LPAD(i.idn, 9, '0'), '0')
      WHERE w.ID_Session = @SYSTEM.Client.Session.GUID AND i.kod_kreskowy = '';
  INSERT INTO oppo_e (GUID, idnoper, idnoperfin, LP, idntowr, FullEditing, Grupuj)
    SELECT _New_GUID(), p_document, p_document, 1 + (SELECT IFNULL(MAX(LP), 0) FROM oppo_e WHERE idnoper = p_document),
           w.idntowr, 1, 1
    FROM (SELECT DISTINCT idntowr FROM WIZ_new_egzemplarze WHERE ID_Session = @SYSTEM.Client.Session.GUID) w
    WHERE NOT EXISTS (SELECT 1 FROM oppo_e p WHERE p.idnoper = p_document AND p.idntowr = w.idntowr);
  INSERT INTO oppo_instancje_e (GUID, guid_oppo, guid_instancji, ilosc, areaGUID, rodzaj, idnoper, dataoper, ID_Session)
    SELECT _New_GUID(), (SELECT MIN(p.GUID) FROM oppo_e p WHERE p.idnoper = p_document AND p.idntowr = w.idntowr),
           w.guid, 1,
           IF(p_place = '', 'narz01', p_place), (SELECT rodzaj FROM opng_e WHERE GUID = p_document), p_document, NOW(),
           w.ID_Session
    FROM WIZ_new_egzemplarze w WHERE w.ID_Session = @SYSTEM.Client.Session.GUID;
  DELETE w FROM WIZ_new_egzemplarze w FORCE INDEX (ID_Session) WHERE ID_Session = @SYSTEM.Client.Session.GUID;
  CALL _Buffer_Count_Pieces(p_document);
END //

-- An operation begun for new pieces is booked. A document that somebody edits he saves himself.
CREATE OR REPLACE PROCEDURE op_instancje_tools(p_action varchar(100), p_doc_guid varchar(38), p_kontr_guid varchar(38),
                                               p_magazyn int, p5 varchar(255),
                                               p6 varchar(255), p7 varchar(255), p8 varchar(255))
  IF p_action <> 'OPER.APPLY' THEN
    CALL _Raise_Unknown_Action('op_instancje_tools', p_action);
  ELSEIF EXISTS (SELECT 1 FROM _ng_e_rec WHERE GUID = p_doc_guid AND handle_FROM = 'INSTANCJE') THEN
    UPDATE opng_e n JOIN operdoc d ON d.rodzaj = n.rodzaj LEFT JOIN kontrah k ON k.GUID = p_kontr_guid
      SET n.domagazynu = p_magazyn, n.KontrGUID = IFNULL(k.GUID, ''),
          n.platnikGUID = IFNULL(IF(k.platnikGUID = '', k.GUID, k.platnikGUID), ''),
          n.kontridn = IFNULL(k.idn, 0), n.kontrsymbol = IFNULL(k.Symbol, ''), n.kontrnazwa = IFNULL(k.Nazwa, ''),
          n.kontrnip = IFNULL(k.NIP, '')
      WHERE n.GUID = p_doc_guid;
    UPDATE oppo_e p FORCE INDEX (idnoper) STRAIGHT_JOIN opng_e n ON n.GUID = p.idnoper
      SET p.iloscjest = p.ilosc WHERE p.idnoper = p_doc_guid AND n.rodzaj = 39;
    CALL _Buffer_Apply(p_doc_guid, '');
    CALL _Buffer_Close(p_doc_guid, TRUE);
  END IF //

-- Pieces of the goods that lie in the warehouse (0: in any), or of their substitutes.
CREATE OR REPLACE PROCEDURE towrng_instancje_serwis(p_action varchar(100), p_towr_guid varchar(38),
                                                    p_kontr_guid varchar(38), p4 varchar(20),
                                                    p_magazyn varchar(20), p6 varchar(20), p7 varchar(20),
                                                    p8 varchar(255), p9 varchar(255))
BEGIN
  IF p_action NOT IN ('Choice.Instancja.For.Towar', 'Choice.Zamiennik.For.Towar') THEN
    CALL _Raise_Unknown_Action('towrng_instancje_serwis', p_action);
  END IF;
  SELECT i.GUID AS guid, i.idntowr, IFNULL(NULLIF(i.opis, ''), t.Nazwa) AS opis, i.kod_kreskowy, i.`status`, i.magazyn,
         m.Opis AS status_info, i.uwagi, i.nr_seryjny,
         TRIM(CONCAT(IFNULL(o.Nazwisko, ''), ' ', IFNULL(o.Imie1, ''))) AS NazwiskoImiona, IFNULL(t.info, '') AS info1,
         IFNULL(o.nazwa_dzialu, '') AS nazwa_dzialu,
         IFNULL(t.info2, '') AS info2, i.areaGUID, i.osobaGUID_przypisana, '' AS kontrNazwa, '' AS kontrSymbol,
         i.lastOplustGUID, i.datawystaw, i.show_alert
  FROM towrng_instancje i JOIN TowrNg t ON t.GUID = i.idntowr LEFT JOIN Magazyny m ON m.IdnMagazynu = i.magazyn
    LEFT JOIN osoby o ON o.GUID = NULLIF(i.osobaGUID_przypisana, '')
  WHERE i.`status` IN (0, 4) AND i.weryfikuj = 0 AND IFNULL(NULLIF(p_magazyn, ''), 0) IN (0, i.magazyn)
    AND IF(p_action = 'Choice.Instancja.For.Towar', i.idntowr = p_towr_guid, i.idntowr IN (
          SELECT IF(z.idntowr = p_towr_guid, z.idntowr2, z.idntowr) FROM zamienniki z
          WHERE p_towr_guid IN (z.idntowr, z.idntowr2) AND z.typ = 'ZAMIENNIK'))
  ORDER BY t.symbol, i.kod_kreskowy;
END //

DELIMITER ;
