-- Kinds of objects in the construction tree.
INSERT INTO pr_techn_def_obj (IDN, Nazwa, Kind, Parent_Obj, UnVisible, Symbol, Img_Idx) VALUES
  (-4, 'Odstępstwo', 'OD', 8, 1, '', 6),
  (-3, 'Podzespoły', 'PZ', 1, 1, '', 5),
  (-2, 'Seria', 'SE', 1, 1, '', 4),
  (1, 'Rysunek', 'R', 8, 0, 'R', 1),
  (2, 'Element', 'E', 1, 0, 'E', 2),
  (3, 'Detal', 'D', 2, 0, 'D', 3),
  (8, 'Obiekt/zlecenie', 'M', 0, 0, 'O', 0)
ON DUPLICATE KEY UPDATE Nazwa = VALUES(Nazwa), Symbol = VALUES(Symbol), Kind = VALUES(Kind), Parent_Obj = VALUES(Parent_Obj), UnVisible = VALUES(UnVisible),
  Img_Idx = VALUES(Img_Idx);
