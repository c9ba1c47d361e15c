#!/usr/bin/env python3
"""A company sets itself up as the handbook tells it to, and comes back from its copy."""

import os
import pty
import re
import shlex
import subprocess
import sys
import unittest

from routines_test import Program
from support import DATABASE, NAME, Account, Server, ServerTest

HANDBOOK = (DATABASE.parent / "docs/administration.md").read_text()
FIRST_COMMANDS = re.search(r"let people in:\n\n((?: +.+\n)+)", HANDBOOK)[1]
OWN_PASSWORD = "Moje-własne-7"


class NewCompany(ServerTest):
    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.found_company(cls.socket)

    @classmethod
    def found_company(cls, socket):
        answers = {"Nazwa firmy": "Stalmet", "Imię": "Józef", "Nazwisko": "Bąk", "Login": "jozef",
                   "Hasło: ": OWN_PASSWORD, "Powtórz": OWN_PASSWORD}
        process, terminal = pty.fork()
        if process == 0:
            os.execv(DATABASE / "load", ["load", "--socket", socket, "--settings", cls.folder / "settings"])
        for question, answer in answers.items():
            shown = b""
            while question.encode() not in shown:
                shown += os.read(terminal, 4096)
            os.write(terminal, f"{answer}\n".encode())
        assert os.waitpid(process, 0)[1] == 0

    def admin(self, *words, status=0, typed=""):
        ended = subprocess.run([sys.executable, DATABASE / "admin", "--socket", self.socket, "--settings",
                                self.folder / "settings", *words], text=True, capture_output=True, input=typed)
        self.assertEqual(ended.returncode, status, ended)
        self.assertNotIn("Traceback", ended.stderr)
        return re.sub(" +", " ", ended.stdout + ended.stderr)

    def follow_handbook(self, beginning, socket=None):
        """Runs its lines that begin so, with a socket in the place of the network; gives what each says."""
        lines = re.findall(rf"^ +({beginning} --host SERVER .*)$", HANDBOOK, re.M)
        self.assertTrue(lines)
        said = []
        for line in lines:
            line = re.sub(r"--host SERVER --user ADMINISTRATOR( -p)?", f"--socket {socket or self.socket}", line)
            said.append(subprocess.run(line.replace("verolan-load", shlex.quote(f"{DATABASE}/load")), shell=True, check=True,
                                       text=True, cwd=self.folder, stdout=subprocess.PIPE,
                                       env={**os.environ, "VEROLAN_CONFIG": str(self.folder / "settings")}).stdout)
        return said

    def workstation(self, server=None):
        password = Account(self.server, self.folder / "settings").stored_password()
        program = Program(Server((server or self.server).place, NAME, password))
        self.addCleanup(program.close)
        program.open_session()
        return program

    def status(self, login, password, server=None):
        return self.workstation(server).log_on(login, password)[1]

    def first_day(self, login, told):
        """Logs in with the one-time password that the command has told, and chooses another."""
        once = re.search(r"Hasło jednorazowe: (\S+)", told).group(1)
        program = self.workstation()
        _, status, _, person = program.log_on(login, once)
        self.assertEqual(status, "ERR.RODO.Need.Change.PSWD")
        self.assertTrue(program.change_password(person, once, OWN_PASSWORD), program.message)
        program.log_on_after_change(person)
        self.assertEqual(program.who(), login)
        self.assertEqual(self.status(login, once), "ERR.Login")
        self.assertEqual(self.server.run(f"SELECT idn FROM log WHERE LOCATE('{once}', info);", "verolan"), [])
        return program

    def test_from_the_first_administrator_to_a_copy_on_another_server(self):
        ewa, jan = re.findall("Hasło jednorazowe: .*", self.admin(typed=FIRST_COMMANDS))
        self.first_day("ewa", ewa)
        self.first_day("jan", jan)
        self.assertIn("kontrah|poziom 4 Edycja BIURO", self.admin("prawa", "ewa"))
        self.assertIn("kontrah|poziom 1 Tylko oglądanie PRODUKCJA", self.admin("prawa", "jan"))
        self.assertIn("towrng|poziom 4 Edycja własne", self.admin("prawa", "jan"))
        self.assertIn("Miasto Gniezno", self.admin("firma"))

        self.follow_handbook("mariadb-dump")
        self.admin("zablokuj", "ewa")
        self.assertEqual(self.status("ewa", OWN_PASSWORD), "ERR.Login")
        self.follow_handbook("mariadb")
        self.assertEqual(self.status("ewa", OWN_PASSWORD), "OK")

        other = Server({"socket": self.start_server(self.folder / "other", "--fast")}, self.server.user)
        self.found_company(other.place["socket"])
        self.follow_handbook("mariadb", other.place["socket"])
        self.assertEqual(self.status("jan", OWN_PASSWORD, other), "OK")
        contents = """SELECT COUNT(*) FROM information_schema.ROUTINES WHERE ROUTINE_SCHEMA = 'verolan';
                      SELECT COUNT(*) FROM information_schema.TRIGGERS WHERE TRIGGER_SCHEMA = 'verolan';
                      SELECT * FROM userlist ORDER BY loginname; CHECKSUM TABLE IReg, uprawnienia, Miasta, Kraje;"""
        self.assertEqual(other.run(contents, "verolan"), self.server.run(contents, "verolan"))

        # In an emergency nobody prepares the new server first.
        bare = self.start_server(self.folder / "bare", "--fast")
        with self.assertRaises(subprocess.CalledProcessError):
            self.follow_handbook("mariadb", bare)
        self.assertIn("Wczytaj ją jeszcze raz.", self.load(socket=bare))
        self.follow_handbook("mariadb", bare)
        self.assertEqual(self.status("jan", OWN_PASSWORD, Server({"socket": bare}, self.server.user)), "OK")

    def test_a_login_from_its_first_day_to_its_last(self):
        program = self.first_day("o.zak", self.admin("dodaj", "o.zak", "Ola", "O'Żak?"))
        self.assertEqual(self.admin("prawa", "o.zak").splitlines()[1:], ["* 0 Nieaktywna ALL Wszystko, czego nie wymieniono"])
        self.admin("nowa-grupa", "KASA", "Kasjerzy")
        self.admin("prawo", "kasa", "OPNG|rodzaj|KS", "2")
        self.admin("dopisz", "o.zak", "KASA")
        self.admin("dopisz", "o.zak", "podgląd")
        self.assertIn("O'Żak? Ola o.zak", self.admin("grupy", "KASA"))
        self.admin("prawo", "o.zak", "opng|rodzaj|KS", "0")
        self.assertIn("opng|rodzaj|KS 0 Nieaktywna własne", self.admin("prawa", "o.zak"))
        self.admin("prawo", "o.zak", "opng|rodzaj|KS", "cofnij")
        self.assertIn("opng|rodzaj|KS 2 Wprowadzanie KASA", self.admin("prawa", "o.zak"))
        self.admin("wypisz", "o.zak", "KASA")
        self.assertIn("opng|rodzaj|KS 1 Tylko oglądanie PODGLAD", self.admin("prawa", "o.zak"))

        told = self.admin("haslo", "o.zak")
        for password in (OWN_PASSWORD, ""):
            self.assertEqual(self.status("o.zak", password), "ERR.Login")
        self.assertIn("Jest ważne 72 godziny", told)
        program = self.first_day("o.zak", told)

        self.admin("zablokuj", "o.zak")
        with self.assertRaises((RuntimeError, OSError), msg="the connection of a blocked person has ended"):
            program.ask("SELECT 1;")
        self.server.run("UPDATE osoby SET nieaktywny = 1, deleted = 1 WHERE idnuser = 'o.zak';", "verolan")
        self.admin("odblokuj", "o.zak")
        self.assertEqual(self.status("o.zak", OWN_PASSWORD), "OK")
        self.assertNotIn("zablokowany", self.admin("haslo", "o.zak"))
        self.admin("zablokuj", "o.zak")
        self.assertIn("nadal jest zablokowany", self.admin("haslo", "o.zak"))

    def test_two_administrators_at_once(self):
        def both(*commands):
            running = [subprocess.Popen([sys.executable, DATABASE / "admin", "--socket", self.socket, "--settings",
                                         self.folder / "settings", *command], text=True, stdout=subprocess.PIPE,
                                        stderr=subprocess.STDOUT) for command in commands]
            return "".join(process.communicate()[0] for process in running)

        self.assertIn("Login albo grupa „drugi” już istnieje.", both(*2 * [("dodaj", "drugi", "Jan", "Drugi")]))
        self.admin("administrator", "drugi", "tak")
        self.assertIn("to jedyny administrator programu",
                      both(("administrator", "jozef", "nie"), ("administrator", "drugi", "nie")))
        self.admin("administrator", "jozef", "tak")
        self.admin("administrator", "drugi", "nie")

    def test_a_person_of_the_register_gets_a_login_and_nothing_else(self):
        self.server.run("INSERT INTO osoby (GUID, Imie1, Nazwisko, administrator) VALUES ('ida', 'Ida', 'Sowa', 1);"
                        "INSERT INTO grupy_osob (grupaGUID, osobaGUID) VALUES ('BIURO', 'ida'), ('KIEROWCY', 'ida'), "
                        "('ida', 'lurker');", "verolan")
        self.assertIn("osoba z ewidencji", self.admin("dodaj", "ida", "Ida", "Sowa"))
        self.assertEqual(self.server.run("SELECT osobaGUID FROM grupy_osob WHERE grupaGUID = 'ida';", "verolan"), [["ida"]],
                         "nobody shares her rights")
        self.assertIn("ida Ida Sowa czynny KIEROWCY\n", self.admin("loginy"))

    def test_a_team_named_like_a_group_does_not_get_its_rights(self):
        self.server.run("INSERT INTO osoby (GUID, rodzaj, idnuser) VALUES ('team', 0, 'technologia');", "verolan")
        self.admin("prawo", "technologia", "SL_KRAJE", "5")
        self.assertEqual(self.server.run("SELECT osobaguid FROM uprawnienia WHERE miejsce = 'SL_KRAJE' AND poziom = 5;",
                                         "verolan"), [["TECHNOLOGIA"]])

    def test_changes_are_made_and_logged(self):
        for words, listing, shown in (
                (("ustaw", "crm/crm_status_przy_alt_f9", "-3"), "ustawienia", "Alt_F9 liczba całkowita -3"),
                (("ustaw", "AlarmMailComs", "tak"), "ustawienia", "AlarmMailComs tak/nie tak"),
                (("ustaw", "Controlling/Controlling_stawka_RBH", "82,5"), "ustawienia", "RBH liczba 82,5"),
                (("ustaw", "OPNGINFOPATH/DataZabrOper", "31.12.2025"), "ustawienia", "DataZabrOper data 2025-12-31"),
                (("firma", "Konta", "a\\'\nb"), "firma", "Konta a\\' b"),
                (("firma", "wojewodztwo", "Lodzkie"), "firma", "Wojewodztwo łódzkie"),
                (("firma", "Numer_konta", "44 9990 0256 0001 2345 0000 6789"), "firma", "Numer_konta 44 9990"),
                (("nowa-stawka", "6.5"), "vat", "6,5 % Stawka 6,5% tak"),
                (("stawka", "8%", "domyślna", "tak"), "vat", "Litera\n8 % Stawka 8% tak tak B"),
                (("stawka", "5", "uzywana", "nie"), "vat", "5 % Stawka 5% nie C"),
                (("email", "jozef", "jb@stalmet.example"), "loginy", "tak jb@stalmet.example"),
                (("dokument", "st ru", "nie"), "dokumenty", "2 ST RU nie"),
                (("numer", "ST FV", "maska", "F/%NNN/%YY"), "numeracja", "1 ST FV F/%NNN/%YY ST FV nie"),
                (("numer", "ST FV", "ostatni", "417"), "numeracja", "1 ST FV F/%NNN/%YY ST FV nie 417"),
                (("numer", "0", "licznik", "ST FV"), "numeracja", "0 ST ZS PAR/%NNNNN/%YYYY ST FV nie 417"),
                (("numer", "MG WZ", "magazyny", "tak"), "numeracja", "10 MG WZ WZ/%NNNNN/%YYYY MG WZ tak"),
                (("numer", "MG WZ", "ostatni", "2:31"), "numeracja", "10 MG WZ WZ/%NNNNN/%YYYY MG WZ tak 2:31"),
                (("numer-wewnetrzny", "ZT FV", "sam", "tak"), "numeracja-wewnetrzna", "5 ZT FV tak %NNNNNN/%YYYY ZT FV nie"),
                (("numer-wewnetrzny", "ZT FV", "maska", "Z/%NN"), "numeracja-wewnetrzna", "5 ZT FV tak Z/%NN ZT FV nie"),
                (("numer-wewnetrzny", "ZT FV", "ostatni", "12"), "numeracja-wewnetrzna", "5 ZT FV tak Z/%NN ZT FV nie 12")):
            with self.subTest(words):
                report = self.admin(*words)
                self.assertIn(shown, self.admin(listing))
                (logged,), = self.server.run("SELECT info FROM log ORDER BY idn DESC LIMIT 1;", "verolan")
                self.assertEqual(logged.split(), report.split())
        self.assertIn("domyślna zamiast tej", self.admin("stawka", "8", "uzywana", "nie", status=1))
        self.assertEqual(self.server.run("SELECT COUNT(*) FROM log WHERE info LIKE '%„FV/\\%NNNNN/\\%YYYY” → „F/\\%NNN/\\%YY”.';",
                                         "verolan"), [["1"]])

    def test_closing_a_month_names_what_has_no_invoice(self):
        self.server.run("INSERT INTO opng (GUID, rodzaj, grupaoper, nrdokmag, datawplywu) VALUES ('WZ', 10, 2, 'WZ/7', '2025-12-30');"
                        "INSERT INTO oppo (GUID, idnoper, rodzaj, idnWZ) VALUES ('P', 'WZ', 10, '');", "verolan")
        for until, named in (("2025-11-30", False), ("2025-12-31", True)):
            self.assertEqual("WZ/7" in self.admin("ustaw", "OPNGINFOPATH/DataZabrOperSprzedaz", until), named)

    def test_two_kinds_never_get_the_same_number(self):
        for words, refused in (
                (("SI FV", "licznik", "SI RU"), ""),
                (("SI FV", "maska", "[usługi]RI/%NNNN/%YYYY"), ""),
                (("SI FV", "licznik", "29"), "ma już SI RU"),
                (("SI-FV", "maska", "[korekty]RIK/%NNN/%YYYY"), "ma już SI-RU"),
                (("ZT DD", "maska", "RIK/%NNNNN/%YYYY"), "ma już SI-RU"),
                (("ZT FV", "maska", "RIK/%NNNNN/%YYYY"), "")):
            with self.subTest(words):
                self.assertIn(refused, self.admin("numer", *words, status=bool(refused)))
        self.admin("dokument", "SI-RU", "nie")
        self.assertIn("ma już SI-RU", self.admin("numer", "SI-FV", "maska", "RIK/%N/%YYYY", status=1))

    def test_only_counters_in_use_are_listed(self):
        self.admin("numer", "MG RW", "ostatni", "500")
        self.admin("numer", "MG RW", "magazyny", "tak")
        self.admin("numer", "MG RW", "ostatni", "2:150")
        self.admin("numer", "MG RW", "magazyny", "nie")
        self.assertIn("11 MG RW RW/%NNNNN/%YYYY MG RW nie 500\n", self.admin("numeracja"))
        self.admin("numer", "MG RW", "maska", "RW/%NNNNN")
        self.assertIn("11 MG RW RW/%NNNNN MG RW nie\n", self.admin("numeracja"))
        self.admin("numer", "ST-RU", "licznik", "ST-FE")
        self.assertIn("4 ST-RU RUK/%NNNNN/%YYYY ST-UE nie", self.admin("numeracja"))

    def test_a_common_value_reaches_the_years_to_come(self):
        self.server.run("INSERT INTO IReg (GUID, idpath, idkey, Rok, IdVal, ValueI) SELECT CONCAT('g', y.seq), "
                        "'Ovra\\\\SYSTEM\\\\VEROLAN', 'Skala', y.seq, 3, 5 FROM seq_0_to_9999 y "
                        "WHERE y.seq = 0 OR y.seq BETWEEN YEAR(CURRENT_DATE) - 1 AND YEAR(CURRENT_DATE);", "verolan")
        self.admin("ustaw", "Skala", "7")
        self.assertEqual(self.server.run("SELECT ValueI FROM IReg WHERE idkey = 'Skala' ORDER BY Rok;", "verolan"),
                         [["7"], ["5"], ["7"]])

    def test_what_is_refused_changes_nothing(self):
        state = "CHECKSUM TABLE log, IReg, osoby, _user_accounts, grupy_osob, uprawnienia, erp_vat, operdoc;"
        self.server.run("INSERT INTO osoby (GUID, idnuser, Imie1, Nazwisko) VALUES ('sowa', 'isowa', 'Iga', 'Sowa');", "verolan")
        before = self.server.run(state, "verolan")
        for words, reason in (
                (("nowa-grupa", "isowa", "Test"), "już istnieje"),
                (("logins",), "Najbliższe: loginy"),
                (("haslo", "josef"), "Najbliższe: jozef"),
                (("haslo", "jozef", "Tajne-1"), "Użycie: haslo LOGIN"),
                (("--password=Tajne-1", "loginy"), "pyta sam"),
                (("--database", "mysql", "loginy"), "nie ma bazy programu"),
                (("dodaj", "Józef", "Józef", "Drugi"), "„jozef” już istnieje"),
                (("dodaj", "ala", "Ala", "Kot", "BIUR"), "Najbliższe: BIURO"),
                (("dodaj", "ala", "Ala Kot", "biuro"), "podaj osobno"),
                (("zablokuj", "jozef"), "jedyny administrator"),
                (("administrator", "jozef", "nie"), "jedyny administrator"),
                (("wypisz", "jozef", "ALL"), "należy każdy"),
                (("dopisz", "jozef", "ALL"), "należy każdy"),
                (("prawo", "BIURO", "kontrah", "4"), "kontrah|poziom"),
                (("prawo", "BIURO", "kontrah|poziom", "6"), "5 Usuwanie"),
                (("prawo", "BIURO", "opng|EditStatus", "4"), "0 Nie, 1 Tak"),
                (("prawo", "ALL", "*", "cofnij"), "każdy mógłby wszystko"),
                (("ustaw", "CRM_Status_przy_Alt_F9", "1"), "Najbliższe: CRM/CRM_Status_przy_Alt_F9"),
                (("ustaw", "CRM/CRM_Status_przy_Alt_F9", "1,5"), "liczbą całkowitą"),
                (("ustaw", "AlarmMailComs", "może"), "„tak” albo „nie”"),
                (("ustaw", "Date", "2026-02-30"), "nie jest datą"),
                (("ustaw", "DaneFirmy/NIP", "7841122338"), "numerem NIP"),
                (("firma", "REGON", "301122330"), "numerem REGON"),
                (("firma", "Numer_konta", "4499900256000123450000678"), "numerem rachunku"),
                (("firma", "Kraj", "Polsk"), "Najbliższe: Polska"),
                (("nowa-stawka", "23"), "już jest"),
                (("stawka", "0", "litera", "A"), "ma stawka 23 %"),
                (("dokument", "ST SP", "nie"), "69, 92"),
                (("numer", "ST-FV", "maska", "FV/%YYYY"), "miejsce na kolejny numer"),
                (("numer", "ST-FV", "maska", "WDT/%NNNNN/%YYYY"), "ma już ST UE"),
                (("numer", "ST-FV", "ostatni", "2:31"), "podaj sam numer"),
                (("numer", "ST-FV", "ostatni", "-1"), "ujemny")):
            with self.subTest(words):
                said = self.admin(*words, status=1)
                self.assertIn(reason, said)
                self.assertNotIn("Tajne", said)
        self.assertEqual(self.server.run(state, "verolan"), before)

    def test_a_file_of_commands_ends_at_the_first_mistake(self):
        told = self.admin(typed="firma Miasto 'Nowy Sącz'\n\nfirma Miasto 'Stary\nfirma Miasto Gniezno\n", status=1)
        self.assertIn("cudzysłowu", told)
        self.assertIn("Miasto Nowy Sącz", self.admin("firma"))

    def test_a_mailbox_keeps_its_password_for_those_who_send_from_it(self):
        self.admin("nadawca", "biuro@stalmet.pl", "firma", "smtp.stalmet.pl:port", status=1)
        self.admin("nadawca", "biuro@stalmet.pl", "firma", "smtp.stalmet.pl", typed="Tajne 'ż'\n")
        self.assertIn("biuro@stalmet.pl firma smtp.stalmet.pl:587", self.admin("poczta"))
        (stored,), = self.server.run("SELECT haslo FROM user_account;", "verolan")
        self.assertNotIn("Tajne", stored + str(self.server.run("SELECT info FROM log;", "verolan")))
        self.assertEqual(Account(self.server, self.folder / "settings").openssl("-d", stored), "Tajne 'ż'")
        self.admin("usun-nadawce", "biuro@stalmet.pl")
        self.assertNotIn("stalmet.pl", self.admin("poczta"))

    def test_the_ready_groups_hold_only_known_rights_and_one_of_them_only_looks(self):
        self.assertEqual(self.server.run("""
            SELECT * FROM uprawnienia WHERE miejsce NOT IN (SELECT miejsce FROM uprawnienia_dict)
                                         OR osobaguid = 'PODGLAD' AND poziom > 1;""", "verolan"), [])


if __name__ == "__main__":
    unittest.main()
