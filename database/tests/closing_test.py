#!/usr/bin/env python3
"""Departments close their share in a sub-order."""

import unittest

from support import ServerTest, Workstation

ORDER = "{60000000-0000-4000-8000-000000000005}"
WELDING = "{40000000-0000-4000-8000-000000000022}"
FOREMAN = "{10000000-0000-4000-8000-000000000005}"


class Closing(ServerTest):
    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.load_sample()

    def workstation(self):
        client = Workstation(self.account)
        self.addCleanup(client.close)
        client.ask(f"SET @session.CurrOsobaGUID = '{FOREMAN}'")
        return client

    def within(self, *statements):
        """A save of several statements."""
        self.workstation().within(*statements)

    def close(self, day, order=ORDER):
        self.within(f"CALL pr_div_links_Tool('CLOSE', '{order}', 'W-2', '{day}', '', '', '')")

    def state(self):
        return self.server.run(f"SELECT `Status`, Date_close FROM crm_div_links WHERE commisionGUID = '{ORDER}';", "verolan")

    def booking(self, day, department="W-2", person=FOREMAN):
        """Only other routines call the check."""
        self.server.run(f"SET @session.CurrOsobaGUID = '{person}';"
                        f"CALL _div_links_Check_Open('{ORDER}', '{department}', {day});", "verolan")

    def card(self, of_deviation):
        self.server.run(f"SET @session.CurrOsobaGUID = '{FOREMAN}'; CALL _div_links_Ensure('{ORDER}', 'W-2', {of_deviation});", "verolan")

    def test_after_its_closing_day_a_department_books_nothing(self):
        self.server.run(
            f"CALL _div_links_Ensure('{ORDER}', 'W-2', FALSE); CALL _div_links_Ensure('{ORDER}', 'W-2', FALSE);"
            f"INSERT INTO crm_commisions (GUID, Rodzaj, PodRodzaj, case_guid, areaGUID) VALUES ('KP', 14, 6, '{ORDER}', '{WELDING}');"
            "INSERT INTO crm_log (guid, commissionguid, modify_date, time_sheet_when, zmiana_dotyczy, Time_Sheet)"
            " VALUES ('KP1', 'KP', NOW(), '2026-06-17', 'TIME_SHEET', 3);", "verolan")
        self.assertEqual(self.state(), [["0", "NULL"]])
        self.booking("CURRENT_DATE")

        for day in ("2026-06-16", "2026-05-01", ""):
            with self.assertRaisesRegex(Exception, "17.06.2026" if day else "dzień zamknięcia"):
                self.close(day)
        self.assertEqual(self.state(), [["0", "NULL"]])

        # The month's first day stands for the month.
        self.close("2026-06-01")
        self.assertEqual(self.state(), [["1", "2026-06-17"]])
        self.booking("'2026-06-17'")
        for day in ("'2026-06-18'", "NULL"):
            with self.assertRaisesRegex(Exception, "Wydział W-2 zamknął zlecenie P-101/1/3 z dniem 17.06.2026"):
                self.booking(day)
        with self.assertRaisesRegex(Exception, "Wydział W-2 zamknął"):
            self.booking("NULL", "W-2/3")  # a bay of it
        with self.assertRaisesRegex(Exception, "Wydział W-2 zamknął"):
            self.card("FALSE")
        self.card("TRUE")
        self.booking("NULL", "W-1")
        self.booking("NULL", "")
        self.booking("NULL", person="{10000000-0000-4000-8000-000000000001}")

        self.within(f"CALL pr_div_links_Tool('REOPEN', '{ORDER}', 'W-2', '', '', '', '')")
        self.booking("CURRENT_DATE")

    def test_the_work_of_a_deviation_leaves_the_closing_as_it_was(self):
        order = "{60000000-0000-4000-8000-000000000010}"
        (closed, rework), = self.server.run(
            "SELECT l.Date_close, MAX(w.Dzien) FROM crm_div_links l JOIN v_pr_booked_work w ON w.PodzlecGUID = l.commisionGUID"
            f" WHERE l.commisionGUID = '{order}' AND l.divGUID = 'W-2';", "verolan")
        self.assertGreater(rework, closed)
        client = self.workstation()
        client.ask(f"CALL pr_KartyPracy_Lista_Zlecen_Czynnych(2, 'W-2', '{rework}', '{rework}')")
        self.assertEqual(client.ask(f"SELECT GPrac_Przepr_Okres FROM t_PodZelcOkres WHERE PodzlecGUID = '{order}'"), [["3.5000"]])
        self.within(f"CALL pr_div_links_Tool('REOPEN', '{order}', 'W-2', '', '', '', '')")
        self.close(closed, order)

    def test_in_bulk_by_transfers(self):
        order = "{60000000-0000-4000-8000-000000000007}"
        self.server.run(
            f"CALL _div_links_Ensure('{order}', 'W-1', FALSE); CALL _div_links_Ensure('{order}', 'W-3', FALSE);"
            f"INSERT INTO crm_commisions (GUID, Rodzaj, PodRodzaj, `Status`) VALUES ('MW1', 14, 4, 3), ('MW3', 14, 4, 1);"
            "INSERT INTO pr_przesuniecie_mw (GUID, GUID_Ng, caseguid, DivisionGUIDFrom, DivisionGUIDTo)"
            f" VALUES ('L1', 'MW1', '{order}', 'W-1', 'W-2'), ('L3', 'MW3', '{order}', 'W-3', 'MWG');", "verolan")
        client = self.workstation()

        def tool(action):
            client.ask(f"CALL crm_div_links_CloseOpen_tool('{action}', '', '', '', '', '', '')")

        def candidates(state):
            tool(f"SELECT.{state}.na.podstawie.zrealizowanych.przekazow")
            client.ask("UPDATE t_crm_div_links_kandydaci_do_close_open SET checked = 1")
            return client.ask("SELECT Wydzial_Symbol FROM t_crm_div_links_kandydaci_do_close_open"
                              f" WHERE PodzlecGUID = '{order}' ORDER BY 1")

        self.assertEqual(candidates("Opened"), [["W-1"]])
        client.ask("START TRANSACTION")
        tool("APPLY.Close")
        client.ask("COMMIT")
        self.assertEqual(candidates("Opened"), [])
        self.assertEqual(candidates("Closed"), [])
        self.server.run("UPDATE crm_commisions SET `Status` = 9 WHERE GUID = 'MW1';", "verolan")
        self.assertEqual(candidates("Closed"), [["W-1"]])
        tool("APPLY.Open")
        self.assertEqual(candidates("Closed"), [])


if __name__ == "__main__":
    unittest.main()
