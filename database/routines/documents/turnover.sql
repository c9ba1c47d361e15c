-- What the positions of a year add up to (oppo_roczne). It follows each change of a position in the same transaction,
-- whoever makes it. Whoever changes positions has locked their goods, so nobody else adds to the same rows.

DELIMITER //

-- Counts a position as it stands, or with -1 takes it off again.
CREATE OR REPLACE PROCEDURE _Turnover_Count(p_position int, p_times int)
  INSERT INTO oppo_roczne
    SELECT towar, rok, rodzaj, usluga, zmagazynu, domagazynu, koryguje, znak_ilosci, znak_wagi, Partner, zwrot,
           rozchod_z, przychod_do, znak, p_times, p_times * ilosc, p_times * waga, p_times * wartmag, p_times * wartnet
    FROM v_oppo_roczne WHERE idn = p_position
  ON DUPLICATE KEY UPDATE pozycje = oppo_roczne.pozycje + VALUES(pozycje), ilosc = oppo_roczne.ilosc + VALUES(ilosc),
    waga = oppo_roczne.waga + VALUES(waga), wartmag = oppo_roczne.wartmag + VALUES(wartmag),
    wartnet = oppo_roczne.wartnet + VALUES(wartnet) //

-- All from nothing: for a company that is older than these sums, when a kind of document changes sides, or when an
-- import has brought positions before their goods.
CREATE OR REPLACE PROCEDURE _Turnover_Count_All()
BEGIN
  DELETE FROM oppo_roczne;
  INSERT INTO oppo_roczne
    SELECT towar, rok, rodzaj, usluga, zmagazynu, domagazynu, koryguje, znak_ilosci, znak_wagi, Partner, zwrot,
           rozchod_z, przychod_do, znak, COUNT(*), SUM(ilosc), SUM(waga), SUM(wartmag), SUM(wartnet)
    FROM v_oppo_roczne
    GROUP BY towar, rok, rodzaj, usluga, zmagazynu, domagazynu, koryguje, znak_ilosci, znak_wagi;
END //

CREATE OR REPLACE TRIGGER oppo_turnover_after_insert AFTER INSERT ON oppo FOR EACH ROW
  CALL _Turnover_Count(NEW.idn, 1) //

CREATE OR REPLACE TRIGGER oppo_turnover_before_delete BEFORE DELETE ON oppo FOR EACH ROW
  CALL _Turnover_Count(OLD.idn, -1) //

CREATE OR REPLACE TRIGGER oppo_turnover_before_update BEFORE UPDATE ON oppo FOR EACH ROW
BEGIN
  SET @turnover.moves = NOT
    (NEW.idntowr, NEW.datawplywu, NEW.rodzaj, NEW.usluga, NEW.Tymczasowa, NEW.zmagazynu, NEW.domagazynu, NEW.guidkorpo,
     NEW.ilosc, NEW.waga, NEW.wartnet) <=>
    (OLD.idntowr, OLD.datawplywu, OLD.rodzaj, OLD.usluga, OLD.Tymczasowa, OLD.zmagazynu, OLD.domagazynu, OLD.guidkorpo,
     OLD.ilosc, OLD.waga, OLD.wartnet);
  IF @turnover.moves THEN
    CALL _Turnover_Count(OLD.idn, -1);
  END IF;
END //

-- A valuation changes nothing but the values of thousands of positions.
CREATE OR REPLACE TRIGGER oppo_turnover_after_update AFTER UPDATE ON oppo FOR EACH ROW
  IF @turnover.moves THEN
    CALL _Turnover_Count(NEW.idn, 1);
  ELSEIF NEW.wartmag <> OLD.wartmag AND NEW.Tymczasowa = 0 THEN
    UPDATE oppo_roczne SET wartmag = wartmag + NEW.wartmag - OLD.wartmag
      WHERE towar = (SELECT idn FROM TowrNg WHERE GUID = NEW.idntowr) AND rok = IFNULL(YEAR(NEW.datawplywu), 0)
        AND rodzaj = NEW.rodzaj AND usluga = NEW.usluga AND zmagazynu = NEW.zmagazynu AND domagazynu = NEW.domagazynu
        AND koryguje = (NEW.guidkorpo <> '') AND znak_ilosci = SIGN(NEW.ilosc) AND znak_wagi = SIGN(NEW.waga);
  END IF //

DELIMITER ;
