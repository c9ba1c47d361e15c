-- States of events.
INSERT INTO `status` (statusID, statusName, isHidden, Img_Idx) VALUES
  (1, 'Zgłoszone', 'N', 0),
  (2, 'W realizacji', 'N', 1),
  (3, 'Zrealizowane', 'N', 3),
  (4, 'Zakończone', 'N', 5),
  (5, 'W realizacji - wstrzymane', 'N', 2),
  (6, 'Zarezerwowane', 'Y', 5),
  (7, 'Do sprawdzenia', 'N', 6),
  (8, 'Odrzucone', 'N', 4),
  (9, 'Przekazane', 'N', 5),
  (10, 'Zgłoszone ponownie', 'N', 0),
  (11, 'Zakończone - rozliczone', 'N', 0),
  (12, 'W realizacji - u klienta', 'N', 0),
  (13, 'Do sprawdzenia - kontrakt', 'N', 6)
ON DUPLICATE KEY UPDATE Img_Idx = VALUES(Img_Idx);

-- Kinds of events and their sub-kinds; durations in hours. A company may rename them; one that it deletes comes back.
INSERT INTO crm_rodzaje (Rodzaj, PodRodzaj, Nazwa, Opis, Komentarz, IsKontrah, Color, Duration, Predefiniowane) VALUES
  (0, 0, 'Plan, projekt', 'Plany, projekty, przdsięwzięcia', 'Plany, projekty, przdsięwzięcia', 1, 255, 168, 1),
  (0, 1, 'Kontrakt', 'Plany, projekty, przdsięwzięcia', 'Plany, projekty, przdsięwzięcia', 1, 255, 168, 1),
  (1, 0, 'Etap projektu', 'Etap projektu', 'Etap projektu', 1, 12615680, 168, 1),
  (2, 0, 'Zgłoszenie, zlecenie', 'Zgłoszenie, zlecenie', 'Zgłoszenie, zlecenie', 1, 16776960, 0.5, 1),
  (3, 0, 'Wniosek, ustalenia', 'Wnioski i ustalenia do zgłoszeń, po spotkaniach lub wizytach', 'Wnioski i ustalenia do zgłoszeń, po spotkaniach lub wizytach', 1, 65280, 0.5, 1),
  (4, 0, 'Spotkanie, narada', 'Spotkania, narady, obrady', 'Spotkania, narady, obrady', 1, 48059, 1, 1),
  (5, 0, 'Wizyta, szkolenie, wdrożenie u klienta, wyjazd', 'Wizyty, szkolenia, wdrożenia u klienta, wyjazdy', 'Wizyty, szkolenia, wdrożenia u klienta, wyjazdy', 1, 61680, 1, 1),
  (6, 0, 'Notatka', 'Notatki', 'Notatki', 1, 0, 0.166666, 1),
  (7, 0, 'Pisma wchodzące', 'Przesyłki i korespondencja', 'Przesyłki i korespondencja', 1, 0, 0.166666, 1),
  (7, 1, 'Pisma wychodzące', 'Przesyłki i korespondencja', 'Przesyłki i korespondencja', 1, 0, 0.166666, 1),
  (7, 2, 'Przysłany telefax', 'Przesyłki i korespondencja', 'Przesyłki i korespondencja', 1, 0, 0.166666, 1),
  (7, 3, 'Wysyłanie telefaxu', 'Przesyłki i korespondencja', 'Przesyłki i korespondencja', 1, 0, 0.166666, 1),
  (7, 4, 'Odebrana przesyłka', 'Przesyłki i korespondencja', 'Przesyłki i korespondencja', 1, 0, 0.166666, 1),
  (7, 5, 'Wysłanie przesyłki', 'Przesyłki i korespondencja', 'Przesyłki i korespondencja', 1, 0, 0.166666, 1),
  (7, 6, 'e-mail otrzymany', 'Przesyłki i korespondencja', 'Przesyłki i korespondencja', 1, 0, 0.166666, 1),
  (7, 7, 'Wysłanie e-mail ', 'Przesyłki i korespondencja', 'Przesyłki i korespondencja', 1, 0, 0.166666, 1),
  (8, 0, 'Zadanie', 'Zadanie do wykonania', 'Zadanie do wykonania', 0, 8454143, 0.5, 1),
  (9, 0, 'Czas pracy', 'Czas pracy', 'Czas pracy', 0, 32768, 1, 1),
  (10, 0, 'Termin', 'Termin w kalendarzu', 'Termin w kalendarzu', 0, 16711680, 1, 1),
  (10, 1, 'Rocznica', 'Termin w kalendarzu', 'Termin w kalendarzu', 0, 16711680, 1, 1),
  (10, 2, 'Zebranie', 'Termin w kalendarzu', 'Termin w kalendarzu', 0, 16711680, 1, 1),
  (10, 3, 'Egzamin', 'Termin w kalendarzu', 'Termin w kalendarzu', 0, 16711680, 1, 1),
  (10, 4, 'Trening', 'Termin w kalendarzu', 'Termin w kalendarzu', 0, 16711680, 1, 1),
  (10, 5, 'Bieżące sprawy', 'Termin w kalendarzu', 'Termin w kalendarzu', 0, 16711680, 1, 1),
  (10, 6, 'Rozrywka', 'Termin w kalendarzu', 'Termin w kalendarzu', 0, 16711680, 1, 1),
  (10, 7, 'Wypoczynek', 'Termin w kalendarzu', 'Termin w kalendarzu', 0, 16711680, 1, 1),
  (11, 0, 'Umowa', 'Oferta,umowa ...', 'Oferta,umowa ...', 1, 8388608, 168, 1),
  (11, 1, 'Oferta', 'Oferta,umowa ...', 'Oferta,umowa ...', 1, 8388608, 168, 1),
  (11, 2, 'Certyfikat', 'Oferta,umowa ...', 'Oferta,umowa ...', 1, 8388608, 168, 1),
  (12, 0, 'Zlecenie od odbiorcy', 'Zlecenie, podzlecenie ...', 'Zlecenie, podzlecenie ...', 1, 8388608, 168, 1),
  (13, 0, 'Zdarzenie inne ...', 'Zdarzenie inne ...', 'Zdarzenie inne ...', 1, 8454143, 0.5, 1),
  (13, 4, 'Zdarzenie numerowane', 'Zdarzenie inne ...', '', 1, 8454143, 0.5, 1),
  (15, 0, 'Korespondencja CRM', 'Zlecenie, podzlecenie ...', 'Zlecenie, podzlecenie ...', 1, 0, 0.166666, 1)
ON DUPLICATE KEY UPDATE Predefiniowane = VALUES(Predefiniowane);

-- Nobody chooses this: a complaint is one by its document.
INSERT INTO crm_rodzaje (Rodzaj, PodRodzaj, Nazwa, Opis, Komentarz, IsKontrah, Color, Duration, Predefiniowane, Deleted) VALUES
  (2, 2, 'Reklamacja', 'Zgłoszenie, zlecenie', '', 1, 16776960, 0.5, 1, 1)
ON DUPLICATE KEY UPDATE Predefiniowane = VALUES(Predefiniowane);

-- Nor these: stages come from the positions of an order, a quick note from its command, and the others are records of production's own.
INSERT INTO crm_rodzaje (Rodzaj, PodRodzaj, Nazwa, Opis, Komentarz, IsKontrah, Color, Duration, Predefiniowane, Deleted) VALUES
  (1, 2, 'Etap projektu', 'Etap projektu', 'Etap projektu', 1, 12615680, 168, 1, 1),
  (6, 1, 'Notatka podręczna', 'Notatki', 'Notatki', 1, 0, 0.166666, 1, 1),
  (12, 1, 'Zlecenie do dostawcy ', 'Zlecenie, podzlecenie ...', 'Zlecenie, podzlecenie ...', 1, 8388608, 168, 1, 1),
  (13, 3, 'Spedycja', 'Zdarzenie inne ...', '', 1, 8454143, 0.5, 1, 1),
  (13, 5, 'Wyjazd', 'Wyjazd z dostawą', 'Wyjazd z dostawą', 1, 0, 8, 1, 1),
  (14, 0, 'Karty pracy', 'Karty pracy', 'Karty pracy', 0, 8388608, 168, 1, 1),
  (14, 4, 'Przekaz detali', 'Karty pracy', '', 0, 8388608, 168, 1, 1),
  (14, 6, 'Karta pracy', 'Karty pracy', '', 0, 8388608, 168, 1, 1),
  (14, 7, 'Karta pracy - odstępstwo', 'Karty pracy', '', 0, 8388608, 168, 1, 1),
  (14, 8, 'Przekaz elementów', 'Karty pracy', '', 0, 8388608, 168, 1, 1),
  (14, 9, 'Korekta mas', 'Karty pracy', '', 0, 8388608, 168, 1, 1)
ON DUPLICATE KEY UPDATE Predefiniowane = VALUES(Predefiniowane), Deleted = VALUES(Deleted);

-- Once, for new rows. Notes and letters are born done, which says nothing of how far their parent is.
UPDATE crm_rodzaje
  SET no_participate_in_calc_parent = no_participate_in_calc_parent OR Rodzaj IN (6, 7),
      Img_Id = CONCAT('CRdzC_', ELT(Rodzaj + 1, 'Prj', 'Etap', 'Commison', 'Conclude', 'Meeting', 'Visit', 'Memo', 'Doc',
                                    'Task', 'Job', 'Termin', 'Umowy', 'Zlecenie', 'Zdarzenie_inne', 'Karty_Pracy',
                                    'Korespondencja_CRM'))
  WHERE Img_Id = '' AND Rodzaj BETWEEN 0 AND 15;

-- Priorities of events; a new one gets 4.
INSERT INTO severity (sevID, sevName) VALUES
  (1, 'Krytyczny'),
  (2, 'Wysoki'),
  (3, 'Podwyższony'),
  (4, 'Normalny'),
  (5, 'Niski')
ON DUPLICATE KEY UPDATE sevID = severity.sevID;

-- Orders under this case are the accounts of general work.
INSERT INTO crm_commisions (GUID, Rodzaj, PodRodzaj, Temat, AGG_StartTime, `Status`) VALUES
  ('{FF4736A9-94B5-492B-BF8E-6690A9D05FCE}', 0, 0, 'Zlecenia ogólne', CURRENT_DATE, 1)
ON DUPLICATE KEY UPDATE GUID = crm_commisions.GUID;

-- The first of these accounts: upkeep, cleaning and idle hours are reported on it.
INSERT INTO crm_commisions (GUID, ParentGUID, Rodzaj, PodRodzaj, nrwewn, Temat, Data, StartTime, AGG_StartTime, `Status`)
VALUES
  ('{8C1E4B2A-6D0F-4E55-9A57-3B2F0C7D1E91}', '{FF4736A9-94B5-492B-BF8E-6690A9D05FCE}', 12, 0, 'OGÓLNE', 'Prace ogólne',
   CURRENT_DATE, CURRENT_DATE, CURRENT_DATE, 2)
ON DUPLICATE KEY UPDATE GUID = crm_commisions.GUID;

INSERT INTO zlec (GUID, Rodzaj, nr_zlecenia, nazwa, opis, case_GUID) VALUES
  ('{8C1E4B2A-6D0F-4E55-9A57-3B2F0C7D1E91}', 0, 'OGÓLNE', 'Prace ogólne', 'Prace ogólne',
   '{FF4736A9-94B5-492B-BF8E-6690A9D05FCE}')
ON DUPLICATE KEY UPDATE GUID = zlec.GUID;

INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, stan) VALUES
  ('{8C1E4B2A-6D0F-4E55-9A57-3B2F0C7D1E91}', 'ALL', 3, 0)
ON DUPLICATE KEY UPDATE poziom = crm_usr_links.poziom;

-- An older company may have had the case for years.
CALL crm_UpdateAggTermsParentGUID('{8C1E4B2A-6D0F-4E55-9A57-3B2F0C7D1E91}', FALSE);
