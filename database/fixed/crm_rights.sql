-- After: users_groups
INSERT INTO uprawnienia_dict (miejsce, rodzaj, opis, ValueList)
  SELECT 'crm|poziom', 0, 'Zdarzenia CRM', ValueList FROM uprawnienia_dict d WHERE d.miejsce = 'kontrah|poziom'
ON DUPLICATE KEY UPDATE miejsce = uprawnienia_dict.miejsce;

-- Everybody has tasks; whose they are, the links say.
INSERT INTO uprawnienia (osobaguid, miejsce, poziom) VALUES
  ('BIURO', 'crm|poziom', 4), ('TECHNOLOGIA', 'crm|poziom', 4), ('PRODUKCJA', 'crm|poziom', 4), ('PODGLAD', 'crm|poziom', 1)
ON DUPLICATE KEY UPDATE miejsce = uprawnienia.miejsce;
