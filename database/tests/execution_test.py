#!/usr/bin/env python3
"""Work-execution cards: who settles, issues or takes away at the same time as somebody else."""

import subprocess
import unittest

from support import DATABASE, ServerTest, Workstation

FOREMAN = "{10000000-0000-4000-8000-000000000003}"
COLUMNS, GIRDERS = "{60000000-0000-4000-8000-000000000003}", "{60000000-0000-4000-8000-000000000004}"
PURLINS, SAWING = "{60000000-0000-4000-8000-000000000005}", "{75000000-0000-4000-8000-000000000001}"


class Foreman(Workstation):
    def __init__(self, server):
        super().__init__(server)
        self.ask("SET SESSION TRANSACTION ISOLATION LEVEL READ COMMITTED")
        self.ask(f"SET @session.CurrOsobaGUID = '{FOREMAN}'")

    def prepare(self, key, sign="-", level="Po"):
        self.ask(f"CALL pr_kr_Wizard('ROZLICZ_krpo_INIT', '{key}', 0, '*', '', '{sign}', '{level}')")

    def enter(self, values, rows="TRUE"):
        self.ask(f"UPDATE t_edit_pr_krpo_r SET ModifyStatus = 1, {values} WHERE {rows}")

    def save(self, *statements):
        """All or nothing; the refusal, if there was one."""
        try:
            for statement in ("START TRANSACTION", *statements, "COMMIT"):
                answer = self.ask(statement)
            return answer
        except RuntimeError as refusal:
            return str(refusal)

    def choose_work(self, kind, order, department):
        for action, key in (("INIT_WIZARD", kind), ("INIT_PODZLECENIA", "L"), ("CHECK_ZLECENIE", order), ("SELECT_ETAPY", ""),
                            ("SELECT_WYDZIALY", ""), ("CHECK_WYDZIALY", department), ("SELECT_INFO", "")):
            self.ask(f"CALL pr_kr_Wizard('{action}', '{key}', 1, CURRENT_DATE - INTERVAL 1 MONTH, CURRENT_DATE + INTERVAL 1 MONTH, 'P-101/1/', '')")

    def book(self):
        return self.save("CALL pr_kr_Wizard('ROZLICZ_krpo_Apply', '', 0, '', '', '', '')")


class Execution(ServerTest):
    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.load_sample()

    def foreman(self):
        client = Foreman(self.account)
        self.addCleanup(client.close)
        return client

    def tearDown(self):
        books = subprocess.run([DATABASE / "tests/books.py", self.socket], capture_output=True, text=True)
        self.assertEqual(books.returncode, 0, books.stdout + books.stderr)

    def value(self, sql):
        (row,) = self.server.run(sql + ";", "verolan")
        return row

    def position(self, condition):
        """Of the sample company: its number, pieces to do, hours and card."""
        return self.value("SELECT P.IDN, ROUND(P.Seria - P.SeriaDone), P.TimeCaps, K.NrWewn, K.GUID FROM pr_krpo P"
                          f" JOIN pr_krng K ON K.GUID = P.krngGUID WHERE {condition} ORDER BY P.IDN LIMIT 1")

    def state(self, number):
        return self.value(f"SELECT `Status`, SeriaDone = Seria, TimeDone = TimeCaps FROM pr_krpo WHERE IDN = {number}")

    def test_of_two_foremen_one_books_the_last_piece(self):
        number, left, *_ = self.position("P.`Status` = 1 AND P.SeriaDone > 0 AND P.Seria - P.SeriaDone > 1")
        foremen = [self.foreman(), self.foreman()]
        for foreman in foremen:
            foreman.prepare(number)
            foreman.enter(f"New_SeriaDone = {left}, New_TimeDone = TimeToDoRest")
        # The second one waits for the first one's save.
        foremen[0].ask("START TRANSACTION")
        foremen[0].ask("CALL pr_kr_Wizard('ROZLICZ_krpo_Apply', '', 0, '', '', '', '')")
        book = self.waiting(foremen[1].book)
        foremen[0].ask("COMMIT")
        self.assertRegex(book(), f"do wykonania zostało 0 szt., a nie {left}")
        self.assertEqual(self.state(number), ["2", "1", "1"])

    def test_three_thirds_make_a_whole(self):
        number, *_ = self.position("P.`Status` = 0")
        self.server.run(f"UPDATE pr_krpo SET Seria = 3 WHERE IDN = {number};", "verolan")
        foreman = self.foreman()
        for _ in range(3):
            foreman.prepare(number)
            foreman.enter("New_SeriaDone = 1, New_TimeDone = ROUND(kp_TimeCaps / 3, 2)")
            self.assertEqual(foreman.book(), [])
        self.assertEqual(self.state(number), ["2", "1", "1"])
        foreman.prepare(number)
        foreman.enter("New_SeriaDone = -3")
        self.assertEqual(foreman.book(), [])
        self.assertEqual(self.value(f"SELECT `Status`, TimeDone FROM pr_krpo WHERE IDN = {number}"), ["0", "0.000000"])

    def test_the_whole_number_of_an_order_finds_it_before_it_begins(self):
        foreman = self.foreman()
        foreman.ask("CALL pr_kr_Wizard('INIT_WIZARD', 'D', 0, '', '', '', '')")
        offer = "CALL pr_kr_Wizard('INIT_PODZLECENIA', '', 0, '{}', '{}', '{}', '')".format
        number = foreman.ask(offer("2020-01-01", "2040-01-01", ""))[0][1]
        for typed, found in ((number, [number]), (number[:-1], [])):
            with self.subTest(typed):
                self.assertEqual([row[1] for row in foreman.ask(offer("2020-01-01", "2020-01-31", typed))], found)

    def test_refusals(self):
        number, left, hours, card, guid = self.position("P.`Status` = 0 AND P.Seria > 3")
        foreman = self.foreman()
        cases = [("New_SeriaDone = -1", "wykonano 0 szt., nie można wycofać 1"),
                 (f"New_SeriaDone = {left} + 0.5", f"zostało {left} szt., a nie {left},5"),
                 ("New_TimeDone = kp_TimeCaps + 1", "w puli zostało"),
                 ("New_TimeCaps = -kp_TimeCaps - 1", "nie można odjąć więcej"),
                 ("New_SeriaDone = 1, DateDone = NULL", "podaj datę realizacji"),
                 ("New_SeriaDone = 1, DateDone = CURRENT_DATE + INTERVAL 1 MONTH", "późniejsza niż dzisiejsza")]
        for values, refusal in cases:
            with self.subTest(values):
                foreman = self.foreman()
                foreman.prepare(number)
                foreman.enter(values)
                self.assertRegex(foreman.book(), refusal)

        self.server.run(f"UPDATE pr_krpo SET Status_Lock = 1 WHERE IDN = {number};", "verolan")
        foreman = self.foreman()
        foreman.prepare(number)
        foreman.enter("New_SeriaDone = 1")
        self.assertRegex(foreman.book(), "zablokowana")
        self.server.run(f"UPDATE pr_krpo SET Status_Lock = 0 WHERE IDN = {number};"
                        f"UPDATE crm_div_links SET `Status` = 1, Date_close = CURRENT_DATE - INTERVAL 1 DAY"
                        f" WHERE commisionGUID = '{COLUMNS}' AND divGUID = 'W-1';", "verolan")
        foreman = self.foreman()
        foreman.prepare(number)
        foreman.enter("New_SeriaDone = 1")
        self.assertRegex(foreman.book(), "Wydział W-1 zamknął zlecenie P-101/1/1")
        self.server.run(f"UPDATE crm_div_links SET `Status` = 0, Date_close = NULL WHERE commisionGUID = '{COLUMNS}';", "verolan")

    def test_hours_of_a_whole_card(self):
        _, _, _, card, guid = self.position("P.`Status` = 0")
        total = f"SELECT SUM(TimeCaps) FROM pr_krpo WHERE krngGUID = '{guid}'"
        before = float(self.value(total)[0])
        foreman = self.foreman()
        for change in (7, -3.5):
            foreman.prepare(card, "+", "Ng")
            foreman.enter(f"New_TimeCaps = {change}")
            self.assertEqual(foreman.book(), [])
        self.assertAlmostEqual(float(self.value(total)[0]), before + 3.5, 5)
        foreman.prepare(card, "+", "Ng")
        foreman.enter("New_TimeCaps = -1000")
        self.assertRegex(foreman.book(), "można odjąć najwyżej")

    def test_cards_are_issued_once_and_given_back(self):
        planners = [self.foreman(), self.foreman()]
        for planner in planners:
            planner.choose_work("D", GIRDERS, "W-1")
        create = "CALL pr_kr_Wizard('CREATE_KRNG', '', 0, '', '', '', '')"
        self.assertEqual(planners[0].save(create), [])
        self.assertRegex(planners[1].save(create), "trafiła tymczasem na inne karty")
        cards = self.server.run(f"SELECT GUID, NrWewn FROM pr_krng WHERE PodZlecGUID = '{GIRDERS}' ORDER BY idn;", "verolan")
        self.assertEqual(len(cards), 2)
        free = f"SELECT COUNT(*) FROM v_pr_krz_labour WHERE PodzlecGUID = '{GIRDERS}' AND TypKarty = 'D' AND IsFree"
        self.assertEqual(self.value(free), ["0"])

        # One is deleted; the other one has a piece done, so that it can only be cancelled, without its begun position.
        planner = planners[0]
        planner.ask("START TRANSACTION")
        (deleted,) = planner.ask(f"CALL pr_kr_Tool('DELETE_krng', '{cards[0][0]}', '', 0, '', '', '', '')")
        planner.ask("COMMIT")
        self.assertEqual(deleted[:2], ["1", "0"])
        planner.prepare(cards[1][1])
        planner.enter("New_SeriaDone = 1", "ID = 1")
        self.assertEqual(planner.book(), [])
        planner.ask("START TRANSACTION")
        (kept,) = planner.ask(f"CALL pr_kr_Tool('DELETE_krng', '{cards[1][0]}', '', 0, '', '', '', '')")
        planner.ask("COMMIT")
        self.assertEqual(kept, ["0", "1", "0", "0"])
        cancel = f"CALL pr_kr_Tool('CANCEL_krng', '{cards[1][0]}', '', 0, '', '', '', '')"
        self.assertRegex(self.foreman().save(cancel), "część pracy jest rozpoczęta")
        planner.prepare(cards[1][1])
        planner.enter("New_SeriaDone = SeriaToDo", "ID = 1")
        self.assertEqual(planner.book(), [])
        self.assertEqual(planner.save(cancel), [])
        self.assertEqual(self.value(f"SELECT `Status` FROM pr_krng WHERE GUID = '{cards[1][0]}'"), ["4"])
        self.assertNotEqual(self.value(free), ["0"])

    def test_a_card_that_is_issued_again_has_the_pieces_that_came_later(self):
        planner = self.foreman()
        positions = (f"SELECT COUNT(*), SUM(P.Seria = t.Ilosc_Seria), SUM(P.TimeCaps) FROM pr_krpo P JOIN pr_tob t ON t.GUID = P.TobGUID"
                     f" WHERE P.PodzlecGUID = '{GIRDERS}'")
        free = f"SELECT COUNT(*), SUM(Godziny) FROM v_pr_krz_labour WHERE PodzlecGUID = '{GIRDERS}' AND TypKarty = 'D' AND IsFree"

        def issue():
            planner.choose_work("D", GIRDERS, "W-1")
            self.assertEqual(planner.save("CALL pr_kr_Wizard('CREATE_KRNG', '', 0, '', '', '', '')"), [])
            return self.value(positions)

        def take_back():
            for guid, in self.server.run(f"SELECT GUID FROM pr_krng WHERE PodZlecGUID = '{GIRDERS}';", "verolan"):
                planner.save(f"CALL pr_kr_Tool('DELETE_krng', '{guid}', '', 0, '', '', '', '')")

        operations = self.value(free)
        count, whole, _ = issue()
        self.assertEqual(count, whole)
        self.server.run(f"START TRANSACTION; UPDATE pr_tob SET Ilosc = Ilosc + 2 WHERE Case_GUID = '{GIRDERS}' AND Def_Obj = 1;"
                        f"CALL _TOB_Recalc('{GIRDERS}'); COMMIT;", "verolan")
        take_back()
        self.assertEqual(self.value(free)[0], operations[0])  # each is one again
        self.assertEqual(issue()[:2], [count, count])

        # A norm that was changed meanwhile keeps the later pieces apart. The position has both.
        self.server.run(f"START TRANSACTION; UPDATE pr_tob SET Ilosc = Ilosc + 1 WHERE Case_GUID = '{GIRDERS}' AND Def_Obj = 1;"
                        f"CALL _TOB_Recalc('{GIRDERS}'); CALL pr_TOP_SetTPZForTOB('{GIRDERS}', '', '{SAWING}', 9); COMMIT;", "verolan")
        take_back()
        self.assertGreater(int(self.value(free)[0]), int(operations[0]))
        self.assertEqual(issue()[:2], [count, count])
        take_back()
        self.server.run(f"START TRANSACTION; UPDATE pr_tob SET Ilosc = Ilosc - 3 WHERE Case_GUID = '{GIRDERS}' AND Def_Obj = 1;"
                        f"CALL _TOB_Recalc('{GIRDERS}'); COMMIT;", "verolan")

    def test_marking_asks_for_the_pieces_that_are_marked(self):
        self.server.run(f"START TRANSACTION; UPDATE pr_tob SET Ilosc_do_cechowania = 2 WHERE Case_GUID = '{PURLINS}' AND Symbol = 'P-1';"
                        f"CALL pr_TOP_WSK_Create_RC('{PURLINS}'); COMMIT;", "verolan")
        planner = self.foreman()
        planner.choose_work("E", PURLINS, "W-2")
        self.assertEqual(planner.save("CALL pr_kr_Wizard('CREATE_KRNG', '', 0, '', '', '', '')"), [])
        self.assertEqual(self.value(f"SELECT ROUND(Seria) FROM pr_krpo WHERE PodzlecGUID = '{PURLINS}'"), ["2"])

    def test_the_work_of_a_deviation_follows_the_closing(self):
        footbridge = "{60000000-0000-4000-8000-000000000010}"
        self.server.run("START TRANSACTION; CALL _TOP_New_Operations(); INSERT INTO t_top_new (TobGUID, rcpoGUID, input)"
                        f" SELECT GUID, '{{75000000-0000-4000-8000-000000000007}}', 2 FROM pr_tob WHERE Case_GUID = '{footbridge}' AND Def_Obj = -4;"
                        "CALL _TOP_Add_Operations(); COMMIT;", "verolan")
        foreman = self.foreman()
        foreman.choose_work("O", footbridge, "W-2")
        self.assertEqual(foreman.save("CALL pr_kr_Wizard('CREATE_KRNG', '', 0, '', '', '', '')"), [])
        card, shut = self.value(f"SELECT NrWewn, Div_CurrDayIsNotValid FROM v_pr_krng WHERE PodZlecGUID = '{footbridge}' AND TypKarty = 'O' AND Div_Status = 1")
        self.assertEqual(shut, "0")
        foreman.prepare(card)
        foreman.enter("New_SeriaDone = SeriaToDo")
        self.assertEqual(foreman.book(), [])

    def test_every_paper_has_its_rows(self):
        card = self.position("P.`Status` = 2")[4]
        client = self.foreman()
        for form in ("D", "E", "O", "P", "Z", "W1", "W2E", "W2D", "W3", "W4", "W5E", "W5D", "W6E", "W6D", "STAN_REALIZACJI"):
            for part in ("", "_2"):
                self.assertTrue(client.ask(f"CALL fr_pr_KRZ('{form}{part}', '{card}', '', '', '', '')"), form + part)


if __name__ == "__main__":
    unittest.main()
