-- There were no pictures yet.
UPDATE waluty
SET Flaga = FIELD(Symbol, 'PLN', 'EUR', 'USD', 'GBP', 'CHF', 'CZK', 'DKK', 'SEK', 'NOK', 'HUF', 'UAH', 'RON', 'JPY', 'CNY', 'CAD', 'AUD', 'TRY')
WHERE Flaga = 0;
