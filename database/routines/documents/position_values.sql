-- The figures of positions, step by step as the program works them out (documents/values/C_PositionValues.cpp). The
-- same table of cases holds for both: database/tests/cases/position_values.txt.

DELIMITER //

-- What a position says of its goods, by their card. Packages, products and parts are stock like any goods; an advance
-- payment is a service without profit, and known by its symbol.
CREATE OR REPLACE FUNCTION _Position_Type(p_card_type int, p_symbol varchar(100)) RETURNS int DETERMINISTIC NO SQL
  RETURN CASE WHEN p_card_type IN (4, 8, 9) THEN 0 WHEN p_card_type = 1
    AND p_symbol REGEXP '^Zal(iczk|[^[:alpha:]]|$)' THEN 8 ELSE p_card_type END //

-- Halves go away from zero, and the first digit dropped decides alone: what lies six places further is the noise of a
-- division.
CREATE OR REPLACE FUNCTION _Round_To(p_value decimal(40,18), p_places int) RETURNS decimal(30,8) DETERMINISTIC NO SQL
  RETURN ROUND(ROUND(p_value, p_places + 6), p_places) //

-- A result on its way to another: four places, halves to the even one.
CREATE OR REPLACE FUNCTION _As_Money(p_value decimal(40,18)) RETURNS decimal(30,4) DETERMINISTIC NO SQL
  RETURN IF(ABS(p_value - TRUNCATE(p_value, 4)) = 0.00005, ROUND(p_value / 2, 4) * 2, ROUND(p_value, 4)) //

CREATE OR REPLACE FUNCTION _Quotient(p_dividend decimal(40,18), p_divisor decimal(40,18)) RETURNS decimal(40,14)
  DETERMINISTIC NO SQL
  RETURN ROUND(p_dividend / p_divisor, 14) //

-- The position is counted from its gross price or value, so that its gross value is what the customer was told.
CREATE OR REPLACE FUNCTION _Counts_From_Gross(p_mode int) RETURNS boolean DETERMINISTIC NO SQL
  RETURN p_mode IN (3, 4, 5, 7) //

-- The caller fills t_values with positions, runs _Values_Run and takes the answers.
CREATE OR REPLACE PROCEDURE _Values_Begin()
  CREATE OR REPLACE TEMPORARY TABLE t_values (
    GUID char(38) PRIMARY KEY, tryb int, korekta tinyint, obca tinyint, miejsca int, stawka decimal(18,6),
    ilosc decimal(30,8), wspolplatnosc decimal(30,8), kurs decimal(30,8), koszt_nabycia decimal(30,8),
    wartclo decimal(30,8),
    oplata_produktowa decimal(30,8), rabat decimal(30,8), cenanet decimal(30,8), cenabrt decimal(30,8),
    wartnetWal decimal(30,8), wartvat decimal(30,8), wartbrt decimal(30,8),
    wartnet decimal(30,8), wartbrtWal decimal(30,8), CenaNetWalzRab decimal(30,8),
    CcenanetPL decimal(30,8)) ENGINE = MEMORY //

-- Each assignment sees those before it.
CREATE OR REPLACE PROCEDURE _Values_From_Net()
BEGIN
  DECLARE v_charges_fee boolean DEFAULT _Company_Number('OPNGINFOPATH', 'naliczanie_oplaty_produktowej', 0);
  UPDATE t_values
    SET wartnetWal = _Round_To(CenaNetWalzRab * ilosc, 2)
    WHERE tryb = 0 OR tryb IN (1, 2, 6) AND ilosc = 0;
  UPDATE t_values
    SET CenaNetWalzRab = _Round_To(_Quotient(wartnetWal, ilosc), miejsca),
        rabat = IF(tryb <> 2, rabat, IF(cenanet > 0, _As_Money(100 - _Quotient(CenaNetWalzRab * 100, cenanet)), 0)),
        cenanet = CASE WHEN tryb = 2 THEN cenanet
                       WHEN rabat > 0 AND rabat < 100
                         THEN _Round_To(_Quotient(CenaNetWalzRab * 100, 100 - rabat), miejsca)
                       ELSE CenaNetWalzRab END
    WHERE tryb IN (1, 2, 6) AND ilosc <> 0;
  UPDATE t_values
    SET wartnet = _Round_To(_Round_To(wartnetWal * kurs, 2) + wartclo + koszt_nabycia, 2)
                  + IF(v_charges_fee, _Round_To(oplata_produktowa * ilosc, 2), 0),
        wartvat = IF(tryb = 6, wartvat, _Round_To((wartnet - koszt_nabycia) * stawka, 2)),
        wartbrtWal = IF(tryb = 6, wartbrtWal, _Round_To(wartnetWal * (1 + stawka), 2)),
        wartbrt = _Round_To(wartnet + wartvat, 2),
        cenabrt = _Round_To(CenaNetWalzRab * (1 + stawka), 2)
    WHERE tryb IN (0, 1, 2, 6);
END //

-- Costs are no part of what is counted from gross: they raise it afterwards, and are in a gross value that is given.
CREATE OR REPLACE PROCEDURE _Values_From_Gross()
BEGIN
  UPDATE t_values SET wartbrt = wartbrt - koszt_nabycia - wartclo WHERE tryb = 4;
  UPDATE t_values
    SET cenabrt = IF(ilosc = 0, 0, _Round_To(CenaNetWalzRab * (1 + stawka), 2)),
        wartbrtWal = _Round_To(cenabrt * ilosc, 2), wartbrt = _Round_To(wartbrtWal * kurs, 2)
    WHERE tryb = 3;
  UPDATE t_values
    SET cenabrt = _Round_To(_Quotient(wartbrt, IF(ilosc <> 0, kurs * ilosc, kurs)), 2),
        wartbrtWal = _Round_To(_Quotient(wartbrt, kurs), 2)
    WHERE tryb = 4;
  UPDATE t_values
    SET wartbrtWal =
      _Round_To(IF(tryb = 7, _Round_To(cenabrt * (100 - rabat) * 0.01, 2), cenabrt * (100 - rabat) * 0.01) * ilosc, 2),
        wartbrt = _Round_To(wartbrtWal * kurs, 2)
    WHERE tryb IN (5, 7);
  UPDATE t_values
    SET wartnet = _Round_To(_Quotient(wartbrt, 1 + stawka), 2), wartnetWal = _Round_To(_Quotient(wartnet, kurs), 2),
        wartvat = _Round_To(wartbrt - wartnet, 2)
    WHERE tryb IN (3, 4, 5, 7);
  UPDATE t_values
    SET CenaNetWalzRab = IF(ilosc <> 0, _Round_To(_Quotient(wartnetWal, ilosc), 2), IF(korekta, CenaNetWalzRab, 0)),
        cenanet = IF(rabat = 100, CenaNetWalzRab, _Round_To(_Quotient(CenaNetWalzRab * 100, 100 - rabat), miejsca))
    WHERE tryb IN (4, 5, 7);
  UPDATE t_values SET wartnet = wartnet + koszt_nabycia + wartclo, wartbrt = wartbrt + koszt_nabycia + wartclo
    WHERE tryb IN (3, 4, 5, 7);
END //

CREATE OR REPLACE PROCEDURE _Values_Run()
BEGIN
  DECLARE v_home int DEFAULT _Company_Number('OPNGINFOPATH', 'CenyPrecision', 2);
  DECLARE v_foreign int DEFAULT _Company_Number('OPNGINFOPATH', 'CenyPrecisionWalutowe', 4);
  IF EXISTS (SELECT 1 FROM t_values WHERE stawka IS NULL) THEN
    CALL _Raise('Pozycja ma nieznaną stawkę VAT.');
  END IF;
  UPDATE t_values
    SET kurs = IF(kurs = 0, 1, kurs), rabat = _Round_To(rabat, 2), miejsca = IF(obca OR kurs <> 1, v_foreign, v_home),
        CenaNetWalzRab = CASE
          WHEN tryb NOT BETWEEN 0 AND 7 THEN CenaNetWalzRab
          WHEN wspolplatnosc = 0 THEN cenanet
          ELSE _Round_To(cenanet * (100 - wspolplatnosc) * 0.01, miejsca) END,
        CenaNetWalzRab = IF(rabat = 0 OR tryb NOT BETWEEN 0 AND 7, CenaNetWalzRab,
                            _Round_To(CenaNetWalzRab * (100 - rabat) * 0.01, miejsca));
  CALL _Values_From_Net();
  CALL _Values_From_Gross();
  UPDATE t_values SET CcenanetPL = IF(kurs = 1, cenanet, _As_Money(cenanet * kurs));
END //

DELIMITER ;
