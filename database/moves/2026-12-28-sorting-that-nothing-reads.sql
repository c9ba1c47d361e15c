-- Only documents with positions have an order to keep.
DELETE FROM IReg
WHERE idpath LIKE '%OPNGINFOPATH'
  AND idkey IN ('Sortowanie - (brak)', 'Sortowanie - Dowód Wewnętrzny', 'Sortowanie - Kalkulacja', 'Sortowanie - Kasa',
                'Sortowanie - Kosztorysy', 'Sortowanie - Operacja Bankowa', 'Sortowanie - Operacje rozrachunkowe',
                'Sortowanie - Produkcja', 'Sortowanie - Umowy', 'Sortowanie - Zamówienie', 'Sortowanie - Zgłoszenia',
                'Sortowanie - Środki trwałe');
