-- The rows of the printouts of settlements, cash desks and banks.

DELIMITER //

-- What is open between the company and the payer of a document. p4: at the end of that day; empty for now.
CREATE OR REPLACE PROCEDURE fr_kelt_rozrach(p_action varchar(100), p_guid varchar(38), p_scenario varchar(100),
                                            p4 varchar(255),
                                            p5 varchar(255), p6 varchar(255), p7 varchar(255))
BEGIN
  DECLARE v_day date DEFAULT IFNULL(NULLIF(p4, ''), '9999-12-31');
  DECLARE v_since int DEFAULT GREATEST(DATEDIFF(CURRENT_DATE, v_day), 0);
  IF p_action <> 'OTWARTE' THEN
    CALL _Raise_Unknown_Action('fr_kelt_rozrach', p_action);
  END IF;
  SELECT K.nazwa,
         CONCAT_WS(', ', NULLIF(K.ulica, ''), NULLIF(_ConcatSTR(K.zipcode, K.NazwaMiasta, ' '), ''),
                   _Print_Country_Abroad(K.IsoCountryCode, K.lang_id),
                   IF(K.nip = '', NULL, CONCAT(_Word_Abroad('NIP', K.lang_id), ' ', K.nip))) AS adres,
         W.Symbol AS waluta, D.nazwa AS dokument,
         R.Numer AS numer, R.datawystaw, R.dataplatnosci, GREATEST(R.Dni - v_since, 0) AS dni, R.CKwotaWal AS kwota,
         R.CPozostaloWal + IFNULL(L.kwotawal, 0) AS pozostalo,
         IF(R.Dni > v_since AND R.CKwota > 0, R.CPozostaloWal + IFNULL(L.kwotawal, 0), 0) AS zalegle,
         K.GUID AS adresatGUID,
         R.rodzaj, N.rodzaj_typ, IF(N.KontrGUID = R.platnikGUID, '', N.kontrnazwa) AS nabywca,
         _Is_Advance(R.GUID) AS zaliczkowa, K.lang_id, R.Waluta_rozliczen AS idn_waluty
  FROM opng O JOIN v_rozrachunki R ON R.platnikGUID = O.platnikGUID AND R.deleted = 0 AND R.datawystaw <= v_day
    LEFT JOIN (SELECT idnoper, SUM(kwota) AS kwota, SUM(kwotawal) AS kwotawal FROM rozrach WHERE data > v_day
               GROUP BY idnoper) L ON L.idnoper = R.GUID
    JOIN opng N ON N.GUID = R.GUID JOIN operdoc D ON D.rodzaj = R.rodzaj JOIN kontrah K ON K.GUID = R.platnikGUID
    LEFT JOIN waluty W ON W.IDN = R.Waluta_rozliczen
  WHERE O.GUID = p_guid AND R.Tymczasowa = 0 AND R.CPozostalo + IFNULL(L.kwota, 0) <> 0
    AND (SELECT _Sees_Group(K.ugrpGUID)) AND (R.grupaoper NOT IN (1, 4) OR (SELECT _Sees_Costs()))
  ORDER BY R.Waluta_rozliczen, R.dataplatnosci, R.idn;
END //

-- The report that a cash or bank document belongs to, with the balance after each document; or that document alone.
CREATE OR REPLACE PROCEDURE fr_kelt_kasa(p_action varchar(100), p_guid varchar(38), p_scenario varchar(100),
                                         p4 varchar(255),
                                         p5 varchar(255), p6 varchar(255), p7 varchar(255))
BEGIN
  CASE p_action
  WHEN 'RAPORT' THEN
    SELECT IF(B.grupaoper = 6, 'Raport kasowy', 'Wyciąg bankowy') AS tytul, B.nrraportu,
           IF(B.grupaoper = 6, (SELECT nazwakasy FROM kasy WHERE idn = B.nrkasy),
              (SELECT CONCAT_WS(' ', NazwaKonta, Konto) FROM banki WHERE Idn = B.nrkasy)) AS konto,
           W.Symbol AS waluta, MIN(B.datawystaw) OVER () AS od, MAX(B.datawystaw) OVER () AS `do`,
           SUM(IF(B.bilans, B.wplata - B.wyplata, 0)) OVER () AS poczatek, SUM(B.wplata - B.wyplata) OVER () AS koniec,
           B.datawystaw, D.nazwa AS dokument, N.nrdokkas AS numer, N.kontrnazwa, LEFT(N.opis, 250) AS opis,
           IF(B.bilans, 0, B.wplata) AS wplata, IF(B.bilans, 0, B.wyplata) AS wyplata,
           SUM(B.wplata - B.wyplata) OVER (ORDER BY B.bilans DESC, B.datawystaw, B.idn) AS saldo
    FROM v_kasa_bank O JOIN v_kasa_bank B ON B.grupaoper = O.grupaoper AND B.nrkasy = O.nrkasy
      AND B.nrraportu = O.nrraportu
      JOIN opng N ON N.GUID = B.GUID JOIN operdoc D ON D.rodzaj = B.rodzaj LEFT JOIN waluty W ON W.IDN = N.Waluta
    WHERE O.GUID = p_guid ORDER BY B.bilans DESC, B.datawystaw, B.idn;
  WHEN 'KPKW' THEN
    SELECT CASE D.SettlementKind WHEN 5 THEN 'Dowód wpłaty' WHEN 6 THEN 'Dowód wypłaty' ELSE D.opis END AS rodzaj,
           IF(D.SettlementKind = 5, 'Wpłacający', 'Odbiorca') AS rola, O.nrdokkas AS numer, O.nrraportu, O.datawystaw,
           O.kontrnazwa, O.kontradres, O.kontrnip, LEFT(O.opis, 250) AS opis, O.zaplacono, W.Symbol AS waluta, O.idnuser
    FROM opng O JOIN operdoc D ON D.rodzaj = O.rodzaj LEFT JOIN waluty W ON W.IDN = O.Waluta
    WHERE O.GUID = p_guid AND O.grupaoper IN (6, 9);
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_kasa', p_action);
  END CASE;
END //

DELIMITER ;
