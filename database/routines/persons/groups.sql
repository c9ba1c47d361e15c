-- Groups of persons. Who is to join one is gathered in three lists of keys, which belong to the connection.

DELIMITER //

-- Contractors whose persons are offered
CREATE OR REPLACE PROCEDURE crm_hr_GrupyHrKontrah_Init()
  CREATE OR REPLACE TEMPORARY TABLE temp_grupy_hr_kontrahenci (KontrGUID char(38) PRIMARY KEY) //

CREATE OR REPLACE PROCEDURE crm_hr_GrupyHrKontrah_InsertToTemp(p_kontr_guid varchar(38))
  INSERT IGNORE INTO temp_grupy_hr_kontrahenci VALUES (p_kontr_guid) //

-- Persons who are offered
CREATE OR REPLACE PROCEDURE crm_hr_GrupyHrOsoby_Init()
  CREATE OR REPLACE TEMPORARY TABLE temp_grupy_hr_osoby (OsobaGUID char(38) PRIMARY KEY) //

CREATE OR REPLACE PROCEDURE crm_hr_GrupyHrOsoby_InsertToTemp(p_person_guid varchar(38))
  INSERT IGNORE INTO temp_grupy_hr_osoby VALUES (p_person_guid) //

-- Persons who join
CREATE OR REPLACE PROCEDURE crm_hr_GrupyHr_Init()
  CREATE OR REPLACE TEMPORARY TABLE temp_grupy_hr_dodaj (OsobaGUID char(38) PRIMARY KEY) //

CREATE OR REPLACE PROCEDURE crm_hr_GrupyHr_InsertToTemp(p_person_guid varchar(38))
  INSERT IGNORE INTO temp_grupy_hr_dodaj VALUES (p_person_guid) //

-- The persons of temp_grupy_hr_pokaz, with what the user may know of them.
CREATE OR REPLACE PROCEDURE _Group_Show_Persons()
BEGIN
  DECLARE v_hidden boolean DEFAULT _Sees_Hidden_Persons();
  DECLARE v_personal boolean DEFAULT _Holds_Right('HR_SECURE_DATA_ACCESS');
  SELECT o.GUID, '1' AS Checked, TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona)) AS NazwiskoImiona, o.idnuser,
         o.Nazwisko AS nazwisko, o.Imiona, k.Symbol AS Kontrahent_Symbol, d.opis AS dzial, k.nazwa AS Kontrahent_Nazwa,
         IF(v_personal, o.NrPesel, '') AS NrPesel, IF(v_personal, o.NrNIP, '') AS NrNIP, o.korespondencja, o.priorytet,
         o.nazwa_dzialu, o.kontrGUID AS KontrGUID
  FROM temp_grupy_hr_pokaz t
    JOIN osoby o ON o.GUID = t.OsobaGUID
    LEFT JOIN dzialy d ON d.idn = o.dzial
    LEFT JOIN kontrah k ON k.GUID = o.kontrGUID AND (SELECT _Sees_Group(k.ugrpGUID))
  WHERE o.deleted = 0 AND (v_hidden OR o.niewidoczna_w_HR = 0)
  ORDER BY o.Nazwisko, o.Imiona;
END //

CREATE OR REPLACE PROCEDURE crm_hr_GrupyHr_Get_Osoby_Kontrahenta()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE temp_grupy_hr_pokaz AS
    SELECT o.GUID AS OsobaGUID
    FROM temp_grupy_hr_kontrahenci t JOIN kontrah k ON k.GUID = t.KontrGUID JOIN osoby o ON o.kontrGUID = k.GUID
    WHERE o.rodzaj = 1 AND o.nieaktywny = 0 AND (SELECT _Sees_Group(k.ugrpGUID));
  CALL _Group_Show_Persons();
END //

CREATE OR REPLACE PROCEDURE crm_hr_GrupyHr_Get_Osoby()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE temp_grupy_hr_pokaz AS SELECT OsobaGUID FROM temp_grupy_hr_osoby;
  CALL _Group_Show_Persons();
END //

-- One person, or without a key all who join.
CREATE OR REPLACE PROCEDURE hr_GetOsobaInfo_For_Lookup(p_person_guid varchar(38))
BEGIN
  IF p_person_guid = '' THEN
    CREATE OR REPLACE TEMPORARY TABLE temp_grupy_hr_pokaz AS SELECT OsobaGUID FROM temp_grupy_hr_dodaj;
  ELSE
    CREATE OR REPLACE TEMPORARY TABLE temp_grupy_hr_pokaz AS SELECT p_person_guid AS OsobaGUID;
  END IF;
  CALL _Group_Show_Persons();
END //

-- For the circulation of documents. Everybody's group makes nobody a colleague.
CREATE OR REPLACE PROCEDURE webdoc_tools(p_action varchar(100), p2 varchar(255), p_person_guid varchar(38),
                                         p4 varchar(255), p5 varchar(255), p6 varchar(255), p7 varchar(255),
                                         p8 varchar(255), p9 varchar(255))
  CASE p_action
  WHEN 'GET_GRUPY' THEN
    SELECT idnuser AS loginname, LEFT(Nazwisko, 50) AS user_name, GUID FROM osoby WHERE rodzaj = 0 AND deleted = 0
    ORDER BY Nazwisko;
  WHEN 'GET_OSOBY_Z_GRUPY' THEN
    SELECT o.GUID, LEFT(TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona)), 120) AS nazwisko FROM osoby o
    WHERE o.rodzaj = 1 AND o.deleted = 0 AND o.nieaktywny = 0
      AND o.GUID IN (SELECT theirs.osobaGUID FROM grupy_osob his
                       JOIN osoby g ON g.GUID = his.grupaGUID AND g.deleted = 0
                       JOIN grupy_osob theirs ON theirs.grupaGUID = his.grupaGUID
                     WHERE his.osobaGUID = p_person_guid AND his.grupaGUID <> 'ALL')
    ORDER BY o.Nazwisko, o.Imiona;
  ELSE
    CALL _Raise_Unknown_Action('webdoc_tools', p_action);
  END CASE //

DELIMITER ;
