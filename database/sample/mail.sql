-- The company's mailbox. Its server does not exist: to try mail, name a real one with "verolan-admin nadawca".

INSERT INTO servers (GUID, Nazwa, serverName, serverPort) VALUES
  ('{E0000000-0000-4000-8000-00000000A001}', 'Poczta firmowa', 'smtp.brzezina.example', 587)
ON DUPLICATE KEY UPDATE GUID = servers.GUID;

INSERT INTO user_account (GUID, RecType, osobaGUID, mail, ServerGUID) VALUES
  ('{E0000000-0000-4000-8000-00000000A001}', 10, 'ALL', 'biuro@brzezina.example', '{E0000000-0000-4000-8000-00000000A001}')
ON DUPLICATE KEY UPDATE GUID = user_account.GUID;
