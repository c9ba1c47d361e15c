-- After: goods
-- Neighbours in a family of materials stand in for each other, and sections come in bars of six metres.

INSERT INTO zamienniki (idntowr, idntowr2, opis, priorytet)
SELECT GUID, neighbour, 'Po uzgodnieniu z technologiem', 1
FROM (SELECT idn, GUID, LEAD(GUID) OVER (PARTITION BY LEFT(symbol, 3) ORDER BY symbol) AS neighbour
      FROM TowrNg WHERE TreeNode LIKE '%Materiały|Blachy%' AND idn <= 300) sheets
WHERE neighbour IS NOT NULL;

INSERT INTO przeliczniki (GUID, idntowr, jedn_wej, jedn_wyj, licz_L, licz_M, opis, domyslna)
SELECT CONCAT('{', UPPER(UUID()), '}'), GUID, 1, jednostka, 6, 1, 'sztanga 6 m', 1
FROM TowrNg WHERE jednostka = 14 AND LEFT(symbol, 3) IN ('KTR', 'KTN', 'CEO') AND idn <= 300;
