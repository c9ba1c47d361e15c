UPDATE olap_funkcje SET sql_text = REPLACE(REPLACE(REPLACE(sql_text, 'SUM(CKwota - CRozliczone)', 'SUM(CPozostalo)'),
                                                   'JOIN opng o ON', 'JOIN v_rozrachunki_otwarte o ON'),
                                           'WHERE rozrachunek = 1 AND CWN = 1 AND deleted = 0 AND CKwota <> CRozliczone', 'WHERE CWN = 1')
WHERE ID = 'K_NALEZNOSCI';
