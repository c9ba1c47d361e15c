-- What a position asks of the server while it is typed.

DELIMITER //

CREATE OR REPLACE PROCEDURE kelt_po_tools(p_action varchar(100), p_towr_guid varchar(38), p_date varchar(30),
                                          p4 varchar(255), p5 varchar(255), p6 varchar(255), p7 varchar(255),
                                          p8 varchar(255))
BEGIN
  CASE p_action
  WHEN 'select.po.IdnTowrChange' THEN
    -- Until the end of 2010 the rates of 23 % and 8 % were 22 % and 7 %.
    SELECT Symbol, Nazwa,
           IF(NULLIF(p_date, '') < '2011-01-01', CASE vat WHEN 15 THEN 0 WHEN 16 THEN 1 ELSE vat END, vat) AS Vat,
           _Position_Type(usluga, Symbol) AS Usluga,
           Jednostka, ilewopakowaniu,
           _Auxiliary_Unit(jednostka_pom, przelicznik_l, przelicznik_m) AS przelicznik_jedn_pom,
           katcol0, katcol1, katcol2, katcol3, katcol4, cena_minimalna, pkwiu,
           Narzut_min, cenazkpnet, stawkacla, oplata_produktowa, dni_waznosci, opakowanie_zwrotne, info, info2, info3,
           info4, (SELECT kg FROM v_towr_kg WHERE GUID = p_towr_guid) AS waga, CzasOczekiwania, min_ord_quant,
           uwagi_dla_sprzedajacego, wyroznik, kod_kreskowy,
           CONCAT(lokalizacja1, ' ', lokalizacja2, ' ', lokalizacja3, ' ', lokalizacja4) AS lokalizacja
    FROM TowrNg
    WHERE GUID = p_towr_guid;
  ELSE
    CALL _Raise_Unknown_Action('kelt_po_tools', p_action);
  END CASE;
END //

DELIMITER ;
