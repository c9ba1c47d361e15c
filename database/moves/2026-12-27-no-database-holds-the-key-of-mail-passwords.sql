-- What was enciphered with it must be given again: the program says so.
DROP TABLE IF EXISTS user_account_key;
