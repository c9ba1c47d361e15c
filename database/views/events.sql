-- Who sees which event: those linked to it, and the members of groups that are. A pair may stand here several times.
CREATE OR REPLACE VIEW v_crm_visible AS
  SELECT l.commisionGUID, g.osobaGUID, l.osoba, l.poziom, l.stan, l.w_terminarzu
  FROM crm_usr_links l JOIN grupy_osob g ON g.grupaGUID = l.osoba;

-- The events that count: no templates, and none that is deleted.
CREATE OR REPLACE VIEW v_crm_live AS
  SELECT *
  FROM crm_commisions
  WHERE template_osoba = '' AND deleted = 0;
