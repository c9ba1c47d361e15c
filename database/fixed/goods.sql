INSERT INTO erp_asort_types (GUID, ParentGUID, IS_Folder, Symbol, Nazwa) VALUES
  ('*', 'ALL', 1, '*', 'Asortyment')
ON DUPLICATE KEY UPDATE GUID = erp_asort_types.GUID;

-- Services that documents of their own kinds use.
INSERT INTO TowrNg (GUID, symbol, Nazwa, usluga, vat, jednostka) VALUES
  ('WIERZ.DODA', 'WIERZ.DODA', 'Dopłata do wierzytelności', 1, 3, 1),
  ('WIERZYT.DY', 'WIERZYT.DY', 'Dyskonto wierzytelności', 1, 3, 1),
  ('Zaliczka', 'Zaliczka', 'Zaliczka', 1, 15, 1)
ON DUPLICATE KEY UPDATE GUID = TowrNg.GUID;

INSERT INTO st_klasyfikacja_strw (GUID, symbol, nazwa) VALUES
  ('ST_GRP', 'KŚT', 'Klasyfikacja środków trwałych')
ON DUPLICATE KEY UPDATE GUID = st_klasyfikacja_strw.GUID;
