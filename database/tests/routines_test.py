#!/usr/bin/env python3
"""Logging on, conditions and the log, asked for as the program asks."""

import re
import unittest
from concurrent.futures import ThreadPoolExecutor
from hashlib import md5, sha256

from support import DATABASE, ServerTest, Workstation

PASSWORD = "Przyklad-2026"
APPLICATION = "M.EXE.System nadzoru produkcji"


def digest(*texts):
    return md5("".join(texts).encode()).hexdigest()


class Program(Workstation):
    """A workstation that speaks the protocol of the log-on."""

    def __init__(self, server):
        super().__init__(server)
        (self.database_salt, _, version), = self.ask("CALL _system_select('INIT', '', '')")
        assert version == "2.15"

    def open_session(self):
        (self.session, self.ticket), = self.ask(
            "CALL _sessions_APP('NEW', '', '', '', '', '', '<select>&log_HOST=10.0.0.7&log_HOST_NAME=biuro-3"
            f"&log_MACADDRESS=&log_APPNAME=System nadzoru produkcji&log_APP_ID={APPLICATION}&log_APP_VER=1.0.0.0&')")
        self.salt = self.database_salt + self.ticket

    def resume(self, workstation):
        """Goes on at a new connection. Gives the statement that proved it."""
        (challenge,), = workstation.ask("CALL _sessions_APP('CHALLENGE', '', '', '', '', '', '')")
        answer = sha256((self.ticket + challenge).encode()).hexdigest()
        statement = f"CALL _sessions_APP('RESUME', '{self.session}', '{answer}', '', '', '', '')"
        workstation.ask(statement)
        return statement

    def authorize(self, action, values, session="'%s'"):
        """Verify_OK, Verify_Status, the tries left and the person."""
        (ok, status, self.message, _, _, tries, _, _, person), = self.ask(
            f"CALL _authorization('{action}', {session}, '{values}', '', '', '', '', '<select>')")
        return int(ok), status, int(tries), person

    def log_on(self, login, password=PASSWORD, application=APPLICATION):
        key = self.salt + self.session
        return self.authorize("LOG:#Login,#Pswd", f"&S.ID={self.session}&U.L#={digest(key, digest(login))}"
                              f"&U.P#={digest(key, digest(password))}&A.ID#={digest(key, application)}",
                              f"'{self.session}'")

    def log_on_after_change(self, person):
        key = self.salt + self.session
        return self.authorize("LOG:#UserGUID", f"&S.ID={self.session}&U.G#={digest(key, digest(person))}"
                              f"&A.ID#={digest(key, APPLICATION)}", f"'{self.session}'")

    def authenticate(self, login, password=PASSWORD):
        return self.authorize("AUTH:#Login,#Pswd", f"&U.L#={digest(self.salt, digest(login))}"
                              f"&U.P#={digest(self.salt, digest(password))}&", "NULL")

    def change_password(self, person, old, new):
        (fresh,), = self.ask(f"SELECT HEX(AES_ENCRYPT('{digest(new)}', UNHEX('{digest(self.salt)}')))")
        (changed, self.message), = self.ask(
            "CALL _user_accounts_sys_cfg('Change.pswd.check', 0, "
            f"'{person}', '{fresh}', '{digest(self.salt, digest(old))}', '', '', '', '')")
        return changed == "1"

    def who(self):
        (login,), = self.ask("SELECT @session.CurrLogin")
        return login


class LogOn(ServerTest):
    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.load_sample()

    def setUp(self):
        self.people = dict(self.server.run("SELECT login, osobaGUID FROM _user_accounts;", "verolan"))

    def program(self):
        program = Program(self.account)
        self.addCleanup(program.close)
        program.open_session()
        return program

    def test_a_day_at_work(self):
        program = self.program()
        self.assertEqual(program.who(), "NULL")
        self.assertEqual(program.log_on("biuro", "pomyłka"), (0, "ERR.Login", 2, ""))
        self.assertEqual(program.log_on("biuro", application="M.EXE.Inny"), (0, "ERR.Login", 0, ""))
        self.assertEqual(program.log_on("biuro"), (1, "OK", 2, self.people["biuro"]))
        (info,) = program.ask(f"CALL _sys_db_logons_Tools('INFO', '{program.session}', 0, '', '', '', '', '', '', '')")
        self.assertEqual(info[4:9] + info[10:], ["Małgorzata Zielińska", "Zielińska", "Małgorzata", "Ewa",
                                                 "Małgorzata Ewa", "1", "0", "Biuro", "Biuro"])

        # The network fails; the session goes on at a new connection.
        again = Workstation(self.account)
        self.addCleanup(again.close)
        program.resume(again)
        again.ask(f"CALL _sessions_APP('Check.and.SET.Client.Session', '{program.session}', '', '', '', '', '')")
        self.assertEqual(again.ask("SELECT @session.CurrOsobaGUID, @session.globals.OPER.DELTA.Ver"),
                         [[self.people["biuro"], "2022"]])
        (active,) = again.ask("CALL _sys_connection_Tool('tool/Select active connections', '', '', 'SELECT', '', '', '',"
                              " '', '')")
        self.assertEqual(active[:4], ["Zielińska Małgorzata", "1", "System nadzoru produkcji", "biuro"])

        again.ask(f"CALL _sys_db_logons_Tools('LOG OFF', '{program.session}', 0, '', '', '', '', '', '', '')")
        self.assertEqual(again.ask("SELECT @session.CurrOsobaGUID"), [["NULL"]])
        again.ask(f"CALL _sys_db_logons_Tools('CHECK.stability', '{program.session}', 0, 'select', '', '', '', '', '', '')")
        self.assertEqual(again.ask("SELECT @session.CurrOsobaGUID"), [["NULL"]])

    def test_refusals_look_alike(self):
        program = self.program()
        answers = [(program.log_on(login, password), program.message)
                   for login, password in (("nikt", PASSWORD), ("zablokowana", PASSWORD), ("mistrz", "pomyłka"))]
        self.assertEqual([answer[0][2] for answer in answers], [2, 1, 0])
        self.assertEqual(len({(answer[0][:2], answer[1]) for answer in answers}), 1)
        self.assertEqual(program.log_on("mistrz"), (0, "ERR.Login", 0, ""))

    def test_guessing_locks_the_account(self):
        for guess in "123":
            self.program().log_on("zcwik", guess)
        for clock in ("timestamp = DEFAULT", "timestamp = UNIX_TIMESTAMP() + 3600", "time_zone = '+13:00'"):
            program = self.program()
            program.ask(f"SET {clock}")
            self.assertEqual(program.log_on("zcwik")[0], 0, clock)
        self.server.run("UPDATE _user_accounts SET blokada_do = NOW() WHERE login = 'zcwik';", "verolan")
        self.assertEqual(self.program().log_on("zcwik", "4")[0], 0)
        self.assertEqual(self.program().log_on("zcwik")[0], 1)

    def test_a_morning(self):
        """Everybody begins at once, some of them with one account, and many have been here before."""
        self.server.run("INSERT INTO _db_logons (GUID, Con_ID, state) SELECT UUID(), seq + 100000, 9 FROM seq_1_to_2000;",
                        "verolan")

        def begin(login):
            return [self.program().log_on(login)[1] for _ in range(10)]

        with ThreadPoolExecutor() as people:
            answers = list(people.map(begin, ["biuro"] * 6 + ["admin"] * 2))
        self.assertEqual(answers, [["OK"] * 10] * 8)

    def test_failures_cannot_be_rolled_back(self):
        for opening in ("START TRANSACTION", "SET autocommit = 0"):
            program = self.program()
            program.ask(opening)
            with self.assertRaisesRegex(Exception, "w trakcie zapisu"):
                program.log_on("admin", "zgaduję")

    def test_a_try_that_cannot_be_counted_tells_nothing(self):
        def failure(password):
            """The server's notes name the routine and the line."""
            guesser = Program(self.account)
            guesser.open_session()
            values = f"&U.L#={digest(guesser.salt, digest('admin'))}&U.P#={digest(guesser.salt, digest(password))}&"
            with guesser.client as client:
                notes, _ = client.communicate(
                    "SET innodb_lock_wait_timeout = 0;\nwarnings\n"
                    f"CALL _authorization('AUTH:#Login,#Pswd', NULL, '{values}', '', '', '', '', '');")
            self.assertIn("_account_verify", notes.lower())
            return notes

        holder = self.program()
        holder.ask("START TRANSACTION; SELECT * FROM user_logins FOR UPDATE")
        self.assertEqual(failure(PASSWORD), failure("zgaduję"))

    def test_no_way_in_without_the_password(self):
        victim, thief, admin = self.program(), self.program(), self.people["admin"]
        victim.log_on("admin")
        for action in ("Check.and.SET.Client.Session", "SET.VAR", "rec.Do_Info", "RESUME"):
            for session in (victim.session, thief.session):
                thief.ask(f"CALL _sessions_APP('{action}', '{session}', '', '', '', '', '')")
                self.assertEqual(thief.who(), "NULL")
        # Temporary tables stand before real ones, for routines too.
        thief.ask(f"CREATE TEMPORARY TABLE _user_accounts SELECT 1 idn, 'admin' login, '{admin}' osobaGUID, "
                  "MD5('moje') haslo_md5, CURRENT_DATE haslo_data, 0 wymus_zmiane, 0 proby, 0 nieaktywne, "
                  "NOW() blokada_do, '' haslo_raz_md5, NOW() haslo_raz_do")
        self.assertEqual(thief.log_on("admin", "moje")[1], "ERR.Login")
        thief.ask(f"CALL _sys_db_logons_Tools('LOG OFF', '{victim.session}', 0, '', '', '', '', '', '', '')")
        info = f"CALL _sys_db_logons_Tools('INFO', '{victim.session}', 0, '', '', '', '', '', '', '')"
        self.assertEqual((len(thief.ask(info)), len(victim.ask(info))), (0, 1))

    def test_what_a_colleague_sees_of_the_statements_lets_nobody_in(self):
        """The list of processes shows them to everybody with the same account, who may also end connections."""
        victim, thief = self.program(), self.program()
        victim.log_on("admin")
        again = Workstation(self.account)
        self.addCleanup(again.close)
        proof = victim.resume(again)
        ping = "CALL _sessions_APP('Check.and.SET.Client.Session', '{}', '', '', '', '', '')".format(victim.session)
        again.ask(ping)
        self.assertEqual(again.ask("SELECT @session.CurrLogin"), [["admin"]])
        own_proof = thief.resume(thief).replace(thief.session, victim.session)
        for seen in (proof, own_proof):
            thief.ask("CALL _sessions_APP('CHALLENGE', '', '', '', '', '', '')")
            for statement in (seen, ping):
                thief.ask(statement)
                self.assertEqual(thief.who(), "NULL")
        # An unlocking that he has seen, told to the server again.
        unlocking = f"&U.L#={digest(victim.salt, digest('admin'))}&U.P#={digest(victim.salt, digest(PASSWORD))}&"
        self.assertEqual(thief.authorize("AUTH:#Login,#Pswd", unlocking, "NULL")[0], 0)
        thief.ask(f"CALL _sessions_APP('rec.Do_Info', '{thief.session}', 'DO.WAKE.UP', '', '', '', '')")
        self.assertEqual(thief.who(), "NULL")
        # Not even one's own former connection has a session any more.
        self.assertEqual(victim.authenticate("admin")[0], 0)

    def test_a_password_that_must_be_changed(self):
        program, person = self.program(), self.people["nowy"]
        self.assertEqual(program.log_on("nowy"), (0, "ERR.RODO.Need.Change.PSWD", 3, person))
        self.assertEqual(program.log_on_after_change(person)[0], 0)
        self.assertFalse(program.change_password(person, "", "Nowe-haslo-1"))
        self.assertFalse(program.change_password(person, PASSWORD, PASSWORD))
        self.assertFalse(program.change_password(self.people["admin"], PASSWORD, "Nowe-haslo-1"))
        self.assertTrue(program.change_password(person, PASSWORD, "Nowe-haslo-1"))
        self.assertEqual(program.log_on_after_change(self.people["admin"])[0], 0)
        self.assertEqual(program.log_on_after_change(person)[0], 1)
        self.assertEqual(program.who(), "nowy")
        self.assertEqual(self.program().log_on("nowy", "Nowe-haslo-1")[0], 1)

    def test_two_people_at_one_workstation(self):
        program = self.program()
        program.log_on("admin")
        self.assertEqual(program.authenticate("gosc", "pomyłka")[0], 0)
        wake_up = f"CALL _sessions_APP('rec.Do_Info', '{program.session}', 'DO.WAKE.UP', '', '', '', '')"
        program.ask(wake_up)
        self.assertEqual(program.who(), "admin")
        self.assertEqual(program.authenticate("gosc")[:2], (1, "OK"))
        program.ask(wake_up)
        self.assertEqual(program.who(), "gosc")

    def test_two_people_of_whom_one_must_change_his_password(self):
        program, person = self.program(), self.people["nowy"]
        program.log_on("admin")
        old, new = "Stare-haslo-1", "Nowe-haslo-3"
        self.server.run(f"UPDATE _user_accounts SET haslo_md5 = '{digest(old)}', wymus_zmiane = 1 WHERE login = 'nowy';",
                        "verolan")
        self.assertFalse(program.change_password(person, old, new), "he has not come yet")
        self.assertEqual(program.authenticate("nowy", old)[1], "ERR.RODO.Need.Change.PSWD")
        program.ask(f"CALL _sessions_APP('rec.Do_Info', '{program.session}', 'DO.WAKE.UP', '', '', '', '')")
        self.assertEqual(program.who(), "admin")
        self.assertFalse(program.change_password(self.people["gosc"], PASSWORD, new))
        self.assertTrue(program.change_password(person, old, new))
        self.assertFalse(program.change_password(person, new, "Nowe-haslo-4"), "once is enough")
        self.assertEqual(program.authenticate("nowy", new)[:2], (1, "OK"))
        self.assertEqual(program.authenticate("admin")[:2], (1, "OK"), "his own is as it was")

    def test_a_forgotten_password(self):
        program = self.program()
        remind = "CALL _user_accounts_sys_cfg('accounts.2.0.sent.zapomnialem', 0, '{}', '', '', '', '', '', '<select>')"
        program.ask(f"UPDATE kontakty SET adres = 'zlodziej@example.com' WHERE osobaGUID = '{self.people['gosc']}'")
        program.ask("CREATE TEMPORARY TABLE com_mailer_queue (akcja text, objTable text, objGUID text, osobaGUID text, "
                    "adres text, opis text, tresc text)")
        self.assertEqual(program.ask(remind.format("gosc")), program.ask(remind.format("nikt")))
        (mail, address), = self.server.run("SELECT tresc, adres FROM com_mailer_queue;", "verolan")
        self.assertNotIn("zlodziej", address)
        once = mail.split("\n")[0].rpartition(" ")[2]
        self.assertEqual(program.log_on("gosc", once)[1], "ERR.RODO.Need.Change.PSWD")
        self.assertTrue(program.change_password(self.people["gosc"], once, "Nowe-haslo-2"))
        self.assertEqual(program.log_on("gosc", once)[1], "ERR.Login")
        self.server.run(f"UPDATE _user_accounts SET haslo_md5 = '{digest(PASSWORD)}' WHERE login = 'gosc';", "verolan")


class Routines(ServerTest):
    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.load_sample()
        cls.client = Workstation(cls.account)
        cls.addClassCleanup(cls.client.close)

    def value(self, expression):
        (value,), = self.client.ask(f"SELECT {expression}")
        return value

    def check(self, condition):
        quoted = condition.replace("\\", "\\\\").replace("'", "''")
        return self.server.run(f"SELECT _Check_Condition('{quoted}');", "verolan")[0][0]

    def test_conditions(self):
        self.assertEqual(self.check("  "), "1")
        for condition in ("Nazwa LIKE '%; DROP--#/*%' AND (x = 1 OR `ile (szt)` IN (1, 2))", "a = 'it''s' OR b = 'c\\'; d'",
                          'Opis = "INTO \'" AND `select` > 0', f"GUID IN ({', '.join(['1'] * 20000)})"):
            self.assertEqual(self.check(condition), f"({condition})")
        for condition in ("a = 1; DROP TABLE osoby", "a = 1 -- b", "a = 1 # b", "a /* b */ = 1", "a = 'b", "a = `b",
                          "1 = 1) OR (2 = 2", "(a = 1", "a IN (SELECT 1 INTO OUTFILE 'x')", "load_file('/etc/passwd') = ''",
                          "`sleep`(9) = 0", "benchmark(9, 9)", "`'` = 1 ; x = '", "(@session.CurrOsobaGUID := 'x') > ''",
                          "EXISTS (SELECT 1 FROM verolan.`_User_Accounts`)", "(SELECT 1 FROM _db_logons LIMIT 1)"):
            with self.subTest(condition), self.assertRaisesRegex(Exception, "Warunek zawiera niedozwolony fragment"):
                self.check(condition)

    def test_numbers_and_texts(self):
        for expression, result in {
            "_Rnd2(2.675)": "2.68", "_Rnd2(-1.005)": "-1.01", "_varDOUBLE('-12.5 zł')": "-12.5", "_varDOUBLE('zł')": "0",
            "_varINT(NULL)": "NULL", "_varINT('2.5')": "3", "_varINT_NOTNULL(NULL)": "0", "_Time_From('SECOND', 3661)":
            "01:01:01", "_ConcatSTR('a', '', ', ')": "a", "_ConcatSTR(NULL, NULL, ', ')": "",
            "_ConcatSTR_NotEqu('a', 'a', ', ')": "a", "ifnullempty('', 'b')": "b",
            "_ExtFlags('GET.Content', '<Err>a</Err><War>b</War>', 'War', '', '')": "b"}.items():
            with self.subTest(expression):
                self.assertEqual(self.value(expression), result)

    def test_changed_fields_in_the_log(self):
        self.client.ask("""INSERT INTO log (info) VALUES ('<?xml version="1.0" standalone="yes"?>  <DATAPACKET Version="2.0">
            <METADATA><FIELDS><FIELD attrname="Nazwa" fieldtype="string" DisplayLabel="Nazwa towaru"/>
            <FIELD fieldname="Cena netto" attrname="Cena_netto" fieldtype="fixed"/></FIELDS><PARAMS/></METADATA><ROWDATA>
            <ROW RowState="8" Nazwa="Śruba &quot;M8&quot; &amp;amp;" Cena_netto="1.50"><ORIGINAL Nazwa="Śruba"
            Cena_netto="1.50"/></ROW><ROW Nazwa="bez zmian"/><ROW RowState="4" Cena_netto="7"/></ROWDATA></DATAPACKET>')""")
        self.client.ask("CALL log_XML_convert('XML2logpo.idn', last_insert_id(), '', '', '', '', '', '')")
        (log,), = self.client.ask("SELECT MAX(idn) FROM log")
        changed = self.client.ask(f"CALL _logpo_tools('select', '{log}', '', '')")
        self.assertEqual([row[2:6] for row in changed], [["Nazwa", "Nazwa towaru", "Śruba", 'Śruba "M8" &amp;'],
                                                        ["Cena netto", "Cena netto", "", "7"]])

    def test_reports_of_errors_hold_no_credentials(self):
        for statement in ("SELECT 1::2", "CALL _authorization(''LOG'', ''x'')"):
            self.client.ask(f"CALL _Report_Error('1.0 wersja z dnia:: 1', 'db', '{statement}', '', '')")
        self.assertEqual(self.client.ask("SELECT wersja, tresc FROM _db_errors"), [["1.0 wersja z dnia: 1", "SELECT 1:2"]])

    def test_versions_of_forms(self):
        self.client.ask("INSERT INTO xml_form_values (GUID, Model, Parent_GUID, Ver, Pak_FieldName, ftString) "
                        "VALUES ('a', 'M', 'P', 'A9', 'pole', 'x')")
        clone = "CALL xml_form_values_tools('CLONE_VER', 'M', 'P', 'A9', 'A10', '')"
        self.client.ask(clone)
        self.client.ask("UPDATE xml_form_values SET ftString = 'y' WHERE Ver = 'A10'")
        self.client.ask(clone)
        values = self.client.ask("CALL xml_form_values_tools('SELECT_VALUES', 'M', 'P', '', '', '')")
        self.assertEqual([row[:4] for row in values], [["pole", "", "A10", "y"]])

    def test_resources_follow_their_records(self):
        kept = "SELECT ShortName, Deleted FROM erp_resources WHERE GUID = 'R1'"
        self.client.ask("INSERT INTO erp_area_nodes (GUID, Symbol, Nazwa, isRes) VALUES ('R1', 'PR', 'Prasa', 1)")
        self.assertEqual(self.client.ask(kept), [["PR Prasa", "0"]])
        self.client.ask("UPDATE erp_area_nodes SET Nazwa = 'Prasa nowa' WHERE GUID = 'R1'")
        self.assertEqual(self.client.ask(kept), [["PR Prasa nowa", "0"]])
        self.client.ask("UPDATE erp_resources SET ShortName = 'Duża prasa' WHERE GUID = 'R1'")
        self.client.ask("UPDATE erp_area_nodes SET Nazwa = 'Prasa' WHERE GUID = 'R1'")
        self.assertEqual(self.client.ask(kept), [["Duża prasa", "0"]])
        self.client.ask("UPDATE erp_area_nodes SET isRes = 0 WHERE GUID = 'R1'")
        self.assertEqual(self.client.ask(kept), [["Duża prasa", "1"]])

    def test_addresses_are_found_while_they_are_typed(self):
        def found(call, column):
            return [row[column] for row in self.client.ask(f"CALL {call}")]
        self.assertEqual(found("Search_Miejsca('', 'bia', '', '', '', '', '', '')", 1), ["Biała Podlaska", "Białystok"])
        self.assertEqual(found("Search_Miejsca('', '%', '', '', '', '', '', '')", 1), [])
        self.assertEqual(found("geo_GetLookups('POW', '', '', 'wschodni', '')", 1), ["łódzki wschodni"])
        self.assertEqual(found("Search_Ulice('search', 'kol', 'M3003011', '', '', '')", 3),
                         ["ul. Kolejowa", "ul. Szkolna"])
        self.assertEqual(found("Search_ZipCode('', '62-2 witk', '', '')", 0), ["62-230 Witkowo"])

    def test_rows_in_use(self):
        self.assertEqual(self.client.ask("CALL _Record_Uses('Kraje', \"idn_kraju = 'DE'\", '')"), [["kontrahenci"], ["miasta"]])
        self.assertEqual(self.client.ask("CALL _Record_Uses('Kraje', \"idn_kraju = 'AQ'\", '')"), [])

    def test_a_key_is_compared_with_one_answer(self):
        """Any other function is asked for each row of the table, which is read from end to end."""
        routines = "\n".join(path.read_text() for path in DATABASE.glob("[rvf]*/**/*.sql"))
        asked = set(re.findall(r"\b(?:WHERE|AND|ON)\s+[\w.]+ = (\w+)\(", routines))
        answers = dict(re.findall(r"FUNCTION (\w+)\([^;]*?\)\s+RETURNS ([^;]*?)\s(?:RETURN|BEGIN)\s", routines))
        self.assertEqual({name: answers[name] for name in asked & answers.keys()
                          if "DETERMINISTIC" not in answers[name]}, {})


if __name__ == "__main__":
    unittest.main()
