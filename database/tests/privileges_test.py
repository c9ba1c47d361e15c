#!/usr/bin/env python3
"""What somebody can do who has taken the two files from a workstation's settings folder."""

import unittest
from hashlib import md5

from support import ServerTest

ME, ADMIN, OFFICE = (f"(SELECT GUID FROM osoby WHERE idnuser = '{name}' AND rodzaj = {kind})"
                     for name, kind in (("gosc", 1), ("admin", 1), ("BIURO", 0)))
DENIED, GUARDED = "denied", "tylko administrator serwera"


class Thief(ServerTest):
    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.load_sample()

    def attempt(self, statement):
        return self.account.run(f"SET @me = {ME}, @admin = {ADMIN}, @office = {OFFICE}; {statement};", "verolan")

    def refused(self, reason, *statements):
        for statement in statements:
            with self.subTest(statement), self.assertRaisesRegex(Exception, reason):
                self.attempt(statement)

    def test_nothing_readable_holds_a_digest(self):
        columns = self.attempt(
            "SELECT TABLE_NAME, GROUP_CONCAT('`', COLUMN_NAME, '`') FROM information_schema.COLUMNS WHERE TABLE_SCHEMA = "
            "'verolan' AND PRIVILEGES LIKE '%select%' AND DATA_TYPE REGEXP 'char|text' GROUP BY TABLE_NAME")
        self.assertGreater(len(columns), 200)
        digest = md5(b"Przyklad-2026").hexdigest()
        self.assertEqual(self.attempt(";".join(
            f"SELECT '{table}' FROM `{table}` WHERE LOCATE('{digest}', CONCAT_WS('', {names})) LIMIT 1"
            for table, names in columns)), [])

    def test_what_the_server_denies(self):
        self.refused(DENIED, "SELECT * FROM _user_accounts", "SELECT 1 FROM _user_accounts WHERE haslo_raz_md5 > '8'",
                     "SELECT ticket FROM _db_logons", "SELECT haslo FROM user_account", "SELECT 1 FROM com_mailer_queue",
                     "UPDATE _user_accounts SET osobaGUID = @admin", "UPDATE _db_logons SET state = 1",
                     "UPDATE userlist SET osobaGUID = @admin", "UPDATE _db_globals SET `Value` = ''",
                     "INSERT INTO uprawnienia (osobaguid, miejsce) VALUES (@me, 'x')", "DELETE FROM uprawnienia_dict",
                     "CALL _Session_Log_On('', @admin)", "CALL _Resource_Keep('', 1, '', '', '')", "DO _Own_Session()",
                     "CREATE TRIGGER t BEFORE INSERT ON log FOR EACH ROW SET @x = 1", "DROP TRIGGER osoby_guard_update",
                     "CREATE EVENT e ON SCHEDULE EVERY 1 DAY DO SET @x = 1", "TRUNCATE grupy_osob")

    def test_no_side_door_to_a_secret(self):
        self.refused(DENIED, *(f"HANDLER {table} OPEN; HANDLER {table} READ FIRST"
                               for table in ("_user_accounts", "_db_logons", "user_account", "com_mailer_queue")),
                     "SELECT login FROM _user_accounts JOIN (SELECT MD5('guess') AS haslo_md5) g USING (haslo_md5)")

    def test_a_temporary_table_steers_no_routine(self):
        self.assertEqual(self.attempt("""
            CREATE TEMPORARY TABLE _db_references SELECT 'osoby' AS table_name, 'GUID' AS column_name,
              'osoby' AS parent_table, 'GUID' AS parent_column, 'steered' AS caption;
            CALL _Record_Uses('osoby', CONCAT('GUID = ', QUOTE(@admin)), '')""").count(["steered"]), 0)

    def test_nobody_gains_rights(self):
        self.refused(GUARDED, "UPDATE osoby SET idnuser = 'X' WHERE GUID = @office",
                     "UPDATE osoby SET deleted = 1 WHERE GUID = @office")
        self.refused(GUARDED, "UPDATE osoby SET administrator = 1 WHERE GUID = @me",
                     "INSERT INTO osoby (GUID, administrator) VALUES ('X', 1)", "REPLACE INTO osoby (GUID) VALUES (@office)",
                     "UPDATE osoby SET GUID = 'X' WHERE GUID = @admin", "UPDATE osoby SET user_type = 0 WHERE GUID = @office",
                     "INSERT IGNORE INTO grupy_osob (grupaGUID, osobaGUID) VALUES (@office, @me)",
                     "INSERT INTO grupy_osob (grupaGUID, osobaGUID) VALUES (@admin, @me)",
                     "UPDATE grupy_osob SET osobaGUID = @me WHERE grupaGUID = @office",
                     "DELETE FROM grupy_osob WHERE osobaGUID = @me",
                     "UPDATE IGNORE grupy_osob SET osobaGUID = NULL WHERE grupaGUID = 'ALL' AND osobaGUID = @me",
                     "UPDATE IGNORE osoby SET administrator = NULL WHERE GUID = @admin")
        self.refused("doesn't exist|" + GUARDED,
                     "CREATE TEMPORARY TABLE osoby (GUID text, user_type int); CREATE TEMPORARY TABLE uprawnienia "
                     "(osobaguid text); INSERT INTO grupy_osob (grupaGUID, osobaGUID) VALUES (@office, @me)")

    def test_persons_and_teams_are_ordinary_work(self):
        self.attempt("""
            INSERT INTO osoby (GUID, rodzaj, group_type) VALUES ('P', 1, 0), ('T', 0, 2);
            INSERT IGNORE INTO grupy_osob (grupaGUID, osobaGUID)
              VALUES ('ALL', 'P'), ('P', 'P'), ('T', 'T'), ('T', 'P'), ('T', @admin), ('ALL', @admin);
            UPDATE osoby SET Nazwisko = 'Inna', administrator = administrator WHERE GUID IN ('P', @admin);
            DELETE FROM grupy_osob WHERE grupaGUID = 'T' OR osobaGUID = 'P';
            DELETE FROM osoby WHERE GUID IN ('P', 'T')""")

    def test_one_administrator_stays(self):
        self.refused("jedyny administrator", "UPDATE osoby SET deleted = 1 WHERE GUID = @admin",
                     "UPDATE osoby SET nieaktywny = 1 WHERE GUID = @admin")
        self.server.run("UPDATE osoby SET administrator = 1 WHERE idnuser = 'zcwik';", "verolan")
        self.refused("jedyny administrator", "UPDATE osoby SET deleted = 1 WHERE administrator = 1")
        self.attempt("UPDATE osoby SET deleted = 1 WHERE idnuser = 'zcwik'")
        self.refused(GUARDED, "UPDATE osoby SET deleted = 0 WHERE idnuser = 'zcwik'",
                     "UPDATE IGNORE osoby SET deleted = NULL WHERE idnuser = 'zcwik'")

    def test_business_routines_reach_no_secret_either(self):
        self.assertEqual(self.server.run(
            "SELECT DISTINCT JSON_VALUE(p.Priv, '$.account_locked'), p.User FROM mysql.proc r "
            "LEFT JOIN mysql.global_priv p ON CONCAT(p.User, '@', p.Host) = r.definer WHERE r.db = 'verolan' ORDER BY 2;"),
            [["1", "verolan_accounts"], ["1", "verolan_routines"]])
        self.server.run("CREATE DEFINER = verolan_routines@localhost PROCEDURE careless(p text) EXECUTE IMMEDIATE p;"
                        "GRANT EXECUTE ON PROCEDURE careless TO verolan@localhost, verolan_routines@localhost;", "verolan")
        self.attempt("CALL careless('SELECT login FROM user_logins')")
        self.refused(DENIED, "CALL careless('SELECT haslo_md5 FROM _user_accounts')",
                     "CALL careless('CALL _Session_Log_On(1, 2)')", "CALL careless('DELETE FROM uprawnienia')",
                     "CALL careless('UPDATE com_mailer_queue SET adres = 1')", "CALL careless('DELETE FROM _db_globals')",
                     "CALL careless('DELETE FROM _db_loaded')", "CALL careless('UPDATE user_logins SET login = 1')")

    def test_every_load_sets_privileges_right(self):
        self.server.run("GRANT ALL ON verolan.* TO verolan@localhost; GRANT SELECT ON _user_accounts TO verolan@localhost;"
                        "GRANT SELECT (GUID) ON _db_logons TO verolan@localhost;"
                        "REVOKE ALL ON kontrah FROM verolan@localhost;", "verolan")
        self.assertIn("jest aktualna", self.load("--sample"))
        self.attempt("SELECT 1 FROM kontrah; SELECT login FROM user_logins")
        self.refused(DENIED, "SELECT haslo_md5 FROM _user_accounts", "SELECT GUID FROM _db_logons")
        grants = "SHOW GLOBAL STATUS WHERE Variable_name IN ('Com_grant', 'Com_revoke');"
        before = self.server.run(grants)
        self.load("--sample")
        self.assertEqual(self.server.run(grants), before)


if __name__ == "__main__":
    unittest.main()
