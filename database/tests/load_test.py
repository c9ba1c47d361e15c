#!/usr/bin/env python3
"""The loader as companies meet it: a first day, an update, a wrong server, a full disk."""

import json
import os
import pty
import re
import shutil
import subprocess
import time
import unittest

from books import broken_rules
from loader.account import write_connection
from network import network_options
from support import DATABASE, NAME, Account, Server, ServerTest, Workstation


class Loading(ServerTest):
    def databases(self):
        return {name for (name,) in self.server.run("SHOW DATABASES;")}

    def test_a_company_updates_its_database(self):
        self.assertIn("założona", self.load("--sample", "--database", "firma"))
        # The program's start waits for this; processor time tells the same on a busy machine.
        started = os.times().children_user
        self.assertIn("jest aktualna", self.load("--sample", "--database", "firma"))
        self.assertLess(os.times().children_user - started, 1)

        # A copy of which only the beginning has come back.
        self.server.run("DROP TABLE wersja;", "firma")
        self.assertIn("nie została wczytana do końca. Wczytaj ją jeszcze raz. Brakuje tabel: wersja.",
                      self.load("--sample", "--database", "firma"))

        # As it was some versions ago, with what the company has made of it since.
        self.server.run("""
            DELETE FROM _db_loaded WHERE name LIKE 'wersja.%';
            DROP VIEW userlist;
            DROP PROCEDURE SetGlobals;
            ALTER TABLE Jednostki DROP COLUMN precyzja, MODIFY Nazwa varchar(20) NULL, ADD COLUMN nasza int DEFAULT 5;
            ALTER TABLE operdoc MODIFY mask varchar(200) NOT NULL DEFAULT '?';
            ALTER TABLE kontrah DROP KEY nip, DROP KEY Symbol, ADD KEY Symbol (Symbol, nazwa);
            CREATE TABLE oppo2019 LIKE oppo;
            ALTER TABLE oppo2019 DROP COLUMN uwagi2;
            INSERT INTO Jednostki (idn, Nazwa) VALUES (77, 'wiązka'), (78, NULL);
            UPDATE operdoc SET opis = 'Nasza faktura', StockDir = 9 WHERE rodzaj = 1;
            DELETE FROM numdok WHERE Rodzaj = 83;
            UPDATE operdoc SET mask = '%NNNNNN/%YYYY' WHERE rodzaj = 83;
            DELETE FROM powody_korekty;
            DELETE FROM _db_loaded WHERE name LIKE 'powody_korekty %';
            UPDATE _db_globals SET `Value` = 'old' WHERE `Key` = 'SCHEMA.Digest';""", "firma")
        self.assertIn("doprowadzona do bieżącej postaci", self.load("--sample", "--database", "firma"))

        company = self.server.run("""
            SELECT Nazwa, precyzja, nasza FROM Jednostki WHERE idn IN (1, 77, 78) ORDER BY idn;
            SELECT opis, StockDir FROM operdoc WHERE rodzaj = 1;
            SELECT mask FROM operdoc WHERE rodzaj = 83;
            SELECT nazwa FROM powody_korekty WHERE idn = 1;
            SELECT COUNT(*) FROM userlist;""", "firma")
        self.assertEqual(company, [["szt", "3", "5"], ["wiązka", "3", "5"], ["", "3", "5"], ["Nasza faktura", "2"],
                                   ["%NNNNNN/%YYYY"], ["Inne"], ["8"]])
        self.assertEqual(self.server.run("""
            SELECT COLUMN_TYPE FROM information_schema.COLUMNS
              WHERE TABLE_SCHEMA = 'firma' AND (TABLE_NAME, COLUMN_NAME)
                IN (('jednostki', 'Nazwa'), ('operdoc', 'mask'), ('oppo2019', 'uwagi2')) ORDER BY TABLE_NAME;
            SELECT INDEX_NAME, COUNT(*) FROM information_schema.STATISTICS
              WHERE TABLE_SCHEMA = 'firma' AND TABLE_NAME = 'kontrah' AND INDEX_NAME IN ('nip', 'Symbol')
              GROUP BY INDEX_NAME;"""),
            [["varchar(255)"], ["varchar(200)"], ["text"], ["nip", "1"], ["Symbol", "1"]])

    def test_an_update_waits_until_nobody_works(self):
        self.load("--sample", "--database", "zajeta")
        # Made before there was an account for general work.
        self.server.run("""
            DELETE FROM crm_commisions WHERE nrwewn = 'OGÓLNE';
            DELETE FROM zlec WHERE nr_zlecenia = 'OGÓLNE';
            UPDATE crm_commisions SET AGG_StartTime = '2020-01-01' WHERE Temat = 'Zlecenia ogólne';
            DELETE FROM _db_loaded WHERE name LIKE 'crm_commisions %' OR name LIKE 'zlec %';
            UPDATE _db_globals SET `Value` = '' WHERE `Key` = 'SCHEMA.Digest';""", "zajeta")
        password = Account(self.server, self.folder / "settings").stored_password()
        clerk = Workstation(Server(self.server.place, NAME, password), "zajeta")
        self.assertIn("korzysta jeszcze program na stanowiskach: localhost", self.load("--sample", "--database", "zajeta"))
        clerk.close()
        self.assertIn("doprowadzona", self.load("--sample", "--database", "zajeta"))
        self.assertEqual(broken_rules(self.server, "zajeta"), {})

    def test_types_that_cannot_grow_stop_an_update(self):
        self.load("--sample", "--database", "obca_kolumna", "--no-account")
        self.server.run("ALTER TABLE logpo MODIFY idnng date;"
                        "UPDATE _db_globals SET `Value` = '' WHERE `Key` = 'SCHEMA.Digest';", "obca_kolumna")
        self.assertIn("logpo.idnng: date → bigint", self.load("--sample", "--database", "obca_kolumna", "--no-account"))

    def test_databases_that_are_not_ours_to_change(self):
        self.assertIn("Opcje opisuje", self.load("--port", "abc"))
        self.server.run("CREATE DATABASE sklep; CREATE TABLE sklep.towary (x int);")
        self.assertIn("nie jest bazą tego programu", self.load("--sample", "--database", "sklep"))
        self.load("--sample", "--database", "nowsza", "--no-account")
        self.server.run("UPDATE _db_globals SET `Value` = 99999999999 WHERE `Key` = 'SCHEMA.Version';"
                        "UPDATE _db_globals SET `Value` = '' WHERE `Key` = 'SCHEMA.Digest';", "nowsza")
        self.assertIn("jest nowsza niż ten program", self.load("--sample", "--database", "nowsza", "--no-account"))

    def test_the_programs_account(self):
        settings = self.folder / "settings"
        settings.mkdir(exist_ok=True)
        (settings / "dbxconnections.ini").write_text("[Inna firma]\nHostName=serwer\n\n[Konta]\nDatabase=stara\n")
        self.load("--sample", "--database", "konta", "--connection", "Konta")
        self.assertEqual((settings / "dbxconnections.ini").read_text(),
                         f"[Inna firma]\nHostName=serwer\n\n[Konta]\nSocket={self.socket}\nDatabase=konta\n")

        self.load("--sample", "--database", "konta", "--connection", "Nowa nazwa")
        self.assertNotIn("[Konta]", (settings / "dbxconnections.ini").read_text())

        def account():
            deciphered = subprocess.run(
                ["openssl", "enc", "-d", "-aes-256-cbc", "-pbkdf2", "-md", "sha256", "-base64", "-A", "-pass",
                 f"file:{settings / 'verolan.key'}", "-in", settings / "verolan.ekg"], capture_output=True, check=True)
            return json.loads(deciphered.stdout)

        first = account()
        for file in ("verolan.key", "verolan.ekg"):
            self.assertEqual((settings / file).stat().st_mode & 0o777, 0o600)
        program = type(self.server)(self.server.place, first["login"], first["password"])
        self.assertEqual(program.run("CALL SetGlobals(); SELECT @session.globals.Owner;", "konta"), [["ALL"]])
        self.assertNotIn(["mysql"], program.run("SHOW DATABASES;"))

        self.load("--sample", "--database", "konta", "--connection", "Konta")
        self.assertEqual(account(), first)
        # Another server doesn't know the account yet; the files serve both.
        self.server.run(f"DROP USER {first['login']}@localhost;")
        self.load("--sample", "--database", "konta", "--connection", "Konta")
        self.assertEqual(program.run("SELECT @@lower_case_table_names;", "konta"), [["1"]])
        self.assertEqual(account(), first)
        # Somebody else at this machine has no files: the account's users keep their password until he wants another one.
        (settings / "verolan.ekg").unlink()
        self.assertIn("--new-password", self.load("--sample", "--database", "konta", "--connection", "Konta"))
        self.assertEqual(program.run("SELECT @@lower_case_table_names;", "konta"), [["1"]])
        self.load("--sample", "--database", "konta", "--connection", "Konta", "--new-password")
        self.assertNotEqual(account(), first)

    def test_each_company_of_a_server_can_be_chosen(self):
        settings = self.folder / "many"
        for _ in range(2):
            for host in ("srv", "drugi", None):
                for database in ("verolan", "szkolenie"):
                    write_connection(settings, None, {"host": host} if host else {"socket": "/s"}, database, "Firma przykładowa")
        known = re.findall(r"^\[(.*)\]\nHostName=(.*)\nDatabase=(.*)$", (settings / "dbxconnections.ini").read_text(), re.M)
        self.assertEqual(known, [("Firma przykładowa", "srv", "verolan"),
                                 ("Firma przykładowa (szkolenie)", "srv", "szkolenie"),
                                 ("Firma przykładowa (drugi)", "drugi", "verolan"),
                                 ("Firma przykładowa (szkolenie) (drugi)", "drugi", "szkolenie")])

    def test_one_folder_for_two_servers_keeps_one_password(self):
        other, settings = self.start_server(self.folder / "other", "--fast"), self.folder / "settings"

        def load(connection, *options, socket=None):
            return self.load("--sample", "--database", "dwie", "--connection", connection, *options, socket=socket)

        load("Pierwsza")
        load("Druga", socket=other)
        self.assertIn("go nie zna", load("Pierwsza", "--new-password"))
        given = (settings / "verolan.ekg").read_text()
        self.assertNotIn("go nie zna", load("Druga", "--new-password", socket=other))
        self.assertEqual((settings / "verolan.ekg").read_text(), given)
        password = Account(self.server, settings).stored_password()
        for socket in (self.socket, other):
            self.assertEqual(Server({"socket": socket}, NAME, password).run("SELECT 1;"), [["1"]])

    def test_two_servers_of_one_machine_are_two(self):
        settings = self.folder / "ports"
        settings.mkdir()
        (settings / "dbxconnections.ini").write_text("[A]\nHostName=srv\nDatabase=a\n[B]\nHostName=srv\nPort=3306\nDatabase=b\n"
                                                     "[C]\nHostName=srv\nPort=3307\nDatabase=c\n")
        account = Account(self.server, settings)
        account.server = Server({"host": "srv", "port": 3306}, "szef")
        self.assertEqual(account.other_places(), [{"host": "srv", "port": "3307"}])

    def test_a_loader_that_died_leaves_nothing(self):
        loader = subprocess.Popen([DATABASE / "load", "--socket", self.socket, "--no-account", "--sample", "--database",
                                   "przerwana"], stdout=subprocess.DEVNULL)
        while "przerwana" not in self.databases():
            time.sleep(0.01)
        loader.kill()
        loader.wait()
        self.assertIn("założona", self.load("--no-account", "--sample", "--database", "przerwana"))

    def test_a_new_company_names_its_administrator(self):
        self.assertIn("potrzebuje pierwszego administratora", self.load("--no-account", "--database", "nowa"))
        answers = {"Nazwa firmy": "Zakład \\ 'Łoś'", "Imię": "Józef", "Nazwisko": "O'Żółć", "Login": "jozef",
                   "Hasło:": "krótkie", "znak specjalny": None, "Hasło: ": "Zażółć-gęślą-1", "Powtórz": "Zażółć-gęślą-1"}
        process, terminal = pty.fork()
        if process == 0:
            os.execv(DATABASE / "load", ["load", "--socket", self.socket, "--no-account", "--database", "nowa"])
        shown = ""
        for question, answer in answers.items():
            while question not in shown:
                shown += os.read(terminal, 4096).decode()
            shown = shown[shown.index(question) + len(question):]
            if answer:
                os.write(terminal, f"{answer}\n".encode())
        self.assertEqual(os.waitpid(process, 0)[1], 0)
        self.assertEqual(self.server.run("""
            SELECT o.Nazwisko, o.administrator, a.wymus_zmiane, a.haslo_md5 = MD5('Zażółć-gęślą-1'), COUNT(*)
            FROM osoby o JOIN _user_accounts a ON a.osobaGUID = o.GUID AND a.login = 'jozef'
              JOIN grupy_osob g ON g.osobaGUID = o.GUID;
            SELECT Nazwa FROM erp_area_nodes WHERE GUID = 'FIRMA';""", "nowa"),
            [["O'Żółć", "1", "1", "1", "2"], ["Zakład \\ 'Łoś'"]])
        self.assertEqual(broken_rules(self.server, "nowa"), {})
        self.assertIn("należy do firmy", self.load("--no-account", "--sample", "--database", "nowa"))


class Releases(ServerTest):
    """A copy of the sources goes through some releases, and one company with it."""

    def release(self, day, files):
        for name, text in files.items():
            (self.sources / name).parent.mkdir(exist_ok=True)
            (self.sources / name).write_text(text)
        self.git("add", "-A")
        self.git("commit", "-m", "x", GIT_COMMITTER_DATE=f"2030-01-{day:02}T12:00:00")
        return self.update()

    def git(self, *arguments, **variables):
        subprocess.run(["git", "-C", self.sources, "-c", "user.name=x", "-c", "user.email=x@example.com", *arguments],
                       env={**os.environ, **variables}, capture_output=True, check=True)

    def update(self, *options):
        return self.load("--sample", *options, sources=self.sources)

    def test_a_company_follows_them(self):
        self.sources = shutil.copytree(DATABASE, self.folder / "checkout")
        self.git("init")
        trigger = "CREATE OR REPLACE TRIGGER {} BEFORE INSERT ON farby FOR EACH ROW SET NEW.ile = NEW.ile + 1;"
        paints = "INSERT INTO farby (idn, {}) VALUES {}\nON DUPLICATE KEY UPDATE idn = farby.idn;"
        self.assertIn("założona", self.release(1, {
            "tables/paints/paints.sql": "CREATE TABLE farby (\n  idn int,\n  kolor char(9),\n  ile int DEFAULT 0,\n"
                                        "  opis text,\n  PRIMARY KEY (idn),\n  UNIQUE KEY kolor (kolor)\n);",
            "routines/paints/count.sql": trigger.format("farby_old"),
            "views/a_paints.sql": "-- After: z\nCREATE OR REPLACE VIEW v_a AS SELECT * FROM v_z;",
            "views/z/paints.sql": "CREATE OR REPLACE VIEW v_z AS SELECT idn FROM farby;",
            "fixed/paints.sql": paints.format("kolor", "(1, 'biel;'), (2, 'czerń')"),
            "moves/2030-01-01-not-for-new-databases.sql": "DELETE FROM farby;"}))
        self.server.run("""
            DELETE FROM farby WHERE idn = 2;
            DELETE FROM lang_translations WHERE to_lang = 'de';
            UPDATE farby SET opis = 'mat';
            ALTER TABLE farby ADD KEY nasz (ile);
            CREATE PROCEDURE nasza() SELECT 1;""", "verolan")

        self.assertIn("doprowadzona", self.release(2, {
            "tables/paints/paints.sql": "CREATE TABLE farby (\n  idn int,\n  barwa char(9),\n  ile int DEFAULT 0,\n"
                                        "  uwagi text,\n  PRIMARY KEY (idn),\n  CONSTRAINT ile CHECK (ile >= 0)\n);",
            "routines/paints/count.sql": trigger.format("farby_new"),
            "fixed/paints.sql": paints.format("barwa", "(1, 'biel;'), (2, 'czarna'), (3, 'biel;')"),
            "moves/2030-01-02-colours.before.sql": "ALTER TABLE farby RENAME COLUMN IF EXISTS kolor TO barwa;",
            "moves/2030-01-02-remarks.sql": "UPDATE farby SET uwagi = opis;\nALTER TABLE farby DROP COLUMN opis;"}))
        (_, table), *rows = self.server.run("SHOW CREATE TABLE farby; SELECT * FROM farby; CALL nasza();"
                                            "SELECT COUNT(*) FROM lang_translations WHERE to_lang = 'de';", "verolan")
        self.assertEqual(re.findall(r"PRIMARY KEY|(?:KEY|CONSTRAINT) `\w+`", table),
                         ["PRIMARY KEY", "KEY `nasz`", "CONSTRAINT `ile`"])
        self.assertEqual(rows, [["1", "biel;", "1", "mat"], ["3", "biel;", "1", "NULL"], ["1"], ["0"]])

        self.assertIn("doprowadzona", self.release(3, {"routines/paints/count.sql": trigger.format("farby_newest")}))
        self.git("checkout", "HEAD~1")
        self.assertIn("jest nowsza", self.update())
        self.assertIn("doprowadzona", self.update("--older"))


class Network(ServerTest):
    def test_a_server_that_demands_tls(self):
        options = network_options(self.folder)
        socket = self.start_server(self.folder / "remote", "--fast", "--set=require-secure-transport=ON", *options)
        type(self.server)({"socket": socket}, self.server.user).run(
            "CREATE USER szef@localhost; GRANT ALL ON *.* TO szef@localhost WITH GRANT OPTION;")
        port, settings = options[0].rpartition("=")[2], self.folder / "settings"

        def run(command, *more):
            ended = subprocess.run([DATABASE / command, "--host", "localhost", "--port", port, "--user", "szef",
                                    "--settings", settings, *more], capture_output=True, text=True)
            return ended.stdout + ended.stderr

        def load(*more):
            return run("load", "--sample", *more)

        for refused in (load(), run("admin", "loginy")):
            self.assertIn("wymaga szyfrowanego połączenia", refused)
        self.assertIn("certyfikat nie pasuje", load("--ssl-ca", self.folder / "stranger.pem"))
        self.assertIn("założona", load("--ssl-ca", self.folder / "authority.pem"))
        self.assertEqual((settings / "ca-localhost.pem").read_text(), (self.folder / "authority.pem").read_text())
        self.assertIn("jest aktualna", load())
        type(self.server)({"socket": socket}, self.server.user).run("SET GLOBAL require_secure_transport = OFF;")
        self.assertIn("jest aktualna", load())
        self.assertIn("\nSSLCA=ca-localhost.pem\n", (settings / "dbxconnections.ini").read_text())
        # A copy that is tried on another server doesn't take the company's place.
        self.assertIn("prowadzi do innego serwera", load("--host", "127.0.0.1"))
        self.assertIn("HostName=localhost\n", (settings / "dbxconnections.ini").read_text())
        # Run on the server itself, it leaves the account as it is, and makes no other.
        ended = subprocess.run([DATABASE / "load", "--socket", socket, "--sample", "--settings", settings], capture_output=True, text=True)
        self.assertIn("jest aktualna", ended.stdout + ended.stderr)
        self.assertIn("HostName=localhost\n", (settings / "dbxconnections.ini").read_text())
        self.assertEqual(type(self.server)({"socket": socket}, self.server.user).run(
            f"SELECT Host FROM mysql.user WHERE User = '{NAME}';"), [["%"]])
        (settings / "ca-localhost.pem").write_text((self.folder / "stranger.pem").read_text())
        self.assertIn("certyfikat nie pasuje", load())


class WrongServer(ServerTest):
    def test_each_wrong_setting_is_named(self):
        self.server.run("SET GLOBAL sql_mode = 'ANSI_QUOTES', GLOBAL wait_timeout = 60, GLOBAL event_scheduler = OFF,"
                        "GLOBAL max_allowed_packet = 1024 * 1024 * 1024;")
        complaint = self.load("--sample")
        self.assertEqual(re.findall(r"^  (\w+): ma być (\S+), jest (\S+)$", complaint, re.M),
                         [("sql_mode", "STRICT_TRANS_TABLES,NO_ZERO_DATE,NO_ZERO_IN_DATE,NO_ENGINE_SUBSTITUTION",
                           "ANSI_QUOTES"), ("wait_timeout", "86400", "60"), ("event_scheduler", "ON", "OFF")])
        self.assertNotIn(["verolan"], self.server.run("SHOW DATABASES;"))

    def test_a_server_that_is_not_there(self):
        self.assertIn("Serwer bazy danych nie odpowiada.", self.load("--sample", socket="/nowhere"))

    def test_a_full_disk_leaves_nothing(self):
        small = self.folder / "small"
        small.mkdir()
        if subprocess.run(["mount", "-t", "tmpfs", "-o", "size=150M", "tmpfs", small], capture_output=True).returncode:
            self.skipTest("only root can make a small disk")
        self.addClassCleanup(subprocess.run, ["umount", "-l", small])
        socket = self.start_server(small)
        self.assertIn("zabrakło miejsca", self.load("--sample", socket=socket))
        server = type(self.server)({"socket": socket}, "root")
        self.assertNotIn(["verolan"], server.run("SHOW DATABASES;"))


if __name__ == "__main__":
    unittest.main()
