-- After: users_groups
INSERT INTO uprawnienia_dict (miejsce, rodzaj, opis, ValueList)
  SELECT 'Zalaczniki', 0, 'Załączniki i ich lista', ValueList FROM uprawnienia_dict d WHERE d.miejsce = 'kontrah|poziom'
ON DUPLICATE KEY UPDATE miejsce = uprawnienia_dict.miejsce;

INSERT INTO uprawnienia (osobaguid, miejsce, poziom) VALUES
  ('BIURO', 'Zalaczniki', 4), ('TECHNOLOGIA', 'Zalaczniki', 4), ('PRODUKCJA', 'Zalaczniki', 3), ('PODGLAD', 'Zalaczniki', 1)
ON DUPLICATE KEY UPDATE miejsce = uprawnienia.miejsce;
