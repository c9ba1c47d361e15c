-- The rows of the contractors' printouts.

DELIMITER //

-- The card of trade terms.
CREATE OR REPLACE PROCEDURE kelt_pr_kuwh(p_action varchar(100), p_kontr_guid varchar(38), p3 varchar(255),
                                         p4 varchar(255),
                                         p5 varchar(255), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'GET_KONTRAH' THEN
    SELECT K.*, c.nazwa AS KlasaCenowaNazwa,
           IF(LOCATE('%d', p.nazwa) > 0, REPLACE(p.nazwa, '%d', p.dni),
              IF(p.dni > 0, CONCAT(p.nazwa, ' ', p.dni, ' dni'), p.nazwa)) AS SposobPlatnosci
    FROM kontrah K LEFT JOIN klasycen c ON c.idn = K.klasacenowa LEFT JOIN platnosc p ON p.idn = K.sposplat
    WHERE K.GUID = p_kontr_guid;
  WHEN 'GET_OSOBY' THEN
    SELECT o.GUID, TRIM(CONCAT(o.Imiona, ' ', o.Nazwisko)) AS osoba, o.stanowisko,
           GROUP_CONCAT(IF(k.typ_medium IN (0, 2), PIM_PhoneNumber('FMT1', k.adres, k.typ_medium), NULL)
                        ORDER BY k.priorytet DESC SEPARATOR ', ') AS tel,
           GROUP_CONCAT(IF(k.typ_medium = 3, k.adres, NULL) ORDER BY k.priorytet DESC SEPARATOR ', ') AS email
    FROM osoby o LEFT JOIN kontakty k ON k.osobaGUID = o.GUID AND k.kontrGUID = o.kontrGUID AND k.nieaktywny = 0
    WHERE o.kontrGUID = p_kontr_guid AND o.rodzaj = 1 AND o.deleted = 0 AND o.nieaktywny = 0 AND o.niewidoczna_w_HR = 0
    GROUP BY o.GUID ORDER BY o.priorytet DESC, o.Nazwisko, o.Imiona;
  ELSE
    CALL _Raise_Unknown_Action('kelt_pr_kuwh', p_action);
  END CASE;
END //

-- Labels of the cages in which goods go to the contractors of t_kontraguid, along their routes.
CREATE OR REPLACE PROCEDURE kelt_pr_klatki(p_scenario varchar(100), p2 varchar(255), p3 varchar(255), p4 varchar(255),
                                           p5 varchar(255), p6 varchar(255))
  SELECT K.idn, K.GUID, K.Symbol, K.nazwa, K.extraA, IFNULL(a.Nazwa, '') AS trasa, K.numer_na_trasie,
         IF(K.W_ulica = '', K.ulica, K.W_ulica) AS ulica,
         IF(K.W_ulica = '', CONCAT(K.zipcode, ' ', K.NazwaMiasta), CONCAT(K.W_ZipCode, ' ', K.W_NazwaMiasta)) AS miasto
  FROM t_kontraguid t JOIN kontrah K ON K.GUID = t.GUID LEFT JOIN erp_area_nodes a ON a.GUID = K.areaGUID
  ORDER BY trasa, K.numer_na_trasie, K.Symbol //

CREATE OR REPLACE PROCEDURE fr_kelt_kontrah(p_action varchar(100), p_kontr_guid varchar(38), p_scenario varchar(100),
                                            p4 varchar(255), p5 varchar(255), p6 varchar(255), p7 varchar(255))
BEGIN
  IF p_action <> 'OSW_SAMOFAKTUROWANIE' THEN
    CALL _Raise_Unknown_Action('fr_kelt_kontrah', p_action);
  END IF;
  SELECT GUID, Symbol, nazwa, ulica, zipcode, NazwaMiasta, nip, pesel, regon, vat, reprezentant, nr_umowy,
         data_waznosci_umowy, data_waznosci_umowy_do
  FROM kontrah WHERE GUID = p_kontr_guid;
END //

-- Objects are the contractors that the company serves: one's card, or the year's sales to all of them.
CREATE OR REPLACE PROCEDURE fr_pl_obiekty(p_action varchar(100), p_guid varchar(38), p_year varchar(10),
                                          p4 varchar(255),
                                          p_option varchar(255), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'PLACE_WydrukKartyObiektu' THEN
    SELECT K.GUID, K.Symbol, K.nazwa, K.nip, K.ulica, K.zipcode, K.NazwaMiasta, NULLIF(K.nr_umowy, '.') AS nr_umowy,
           K.data_waznosci_umowy,
           K.data_waznosci_umowy_do, K.kwota_ryczaltu, K.okr_rozlicz, K.godz_nadzor_zdalny, K.godz_serwis,
           K.godz_modyfikacje, K.serwis_koment, A.nazwa AS handlowiec,
           IFNULL((SELECT MIN(user_name) FROM userlist WHERE loginname = K.odpowiada AND loginname <> ''), K.odpowiada)
             AS kierownik
    FROM kontrah K LEFT JOIN kontrah A ON A.GUID = K.AkwizytorGUID WHERE K.GUID = p_guid;
  WHEN 'PLACE_ObiektyWgKierownikow' THEN
    SELECT IF(K.odpowiada = '', '(bez kierownika)',
              IFNULL((SELECT MIN(user_name) FROM userlist WHERE loginname = K.odpowiada), K.odpowiada)) AS osoba,
           p_year AS rok, K.Symbol, K.nazwa, K.NazwaMiasta, IFNULL(SUM(s.netto), 0) AS netto
    FROM kontrah K LEFT JOIN v_sprzedaz_kontrah s ON s.KontrGUID = K.GUID AND YEAR(s.datawystaw) = p_year
    WHERE K.deleted = 0 AND K.`status` = 0 AND K.odbiorca <> 0 AND (SELECT _Sees_Group(K.ugrpGUID))
    GROUP BY K.GUID ORDER BY osoba, IF(p_option = 'nazwa', K.nazwa, K.Symbol);
  WHEN 'PLACE_ObiektyProwizjeHandl' THEN
    SELECT A.nazwa AS osoba, p_year AS rok, K.Symbol, K.nazwa, K.NazwaMiasta, SUM(s.netto) AS netto
    FROM v_sprzedaz_kontrah s JOIN kontrah K ON K.GUID = s.KontrGUID JOIN kontrah A ON A.GUID = s.AkwizytorGUID
    WHERE YEAR(s.datawystaw) = p_year AND (SELECT _Sees_Group(K.ugrpGUID))
    GROUP BY A.GUID, K.GUID ORDER BY osoba, IF(p_option = 'nazwa', K.nazwa, K.Symbol);
  ELSE
    CALL _Raise_Unknown_Action('fr_pl_obiekty', p_action);
  END CASE;
END //

DELIMITER ;
