#!/usr/bin/env python3
"""Two people at once: the shop floor's limits hold whatever their screens show."""

import unittest

from support import ServerTest, Workstation

FOREMEN = ("{10000000-0000-4000-8000-000000000003}", "{10000000-0000-4000-8000-000000000001}")
ORDER = "{60000000-0000-4000-8000-000000000003}"


class TwoAtOnce(ServerTest):
    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.load_sample()

    def people(self):
        for person in FOREMEN:
            client = Workstation(self.account)
            self.addCleanup(client.close)
            client.ask(f"SET @session.CurrOsobaGUID = '{person}'")
            yield client

    def test_the_last_hours_are_settled_once(self):
        (card, centre, left), = self.server.run(
            "SELECT C.GUID, C.areaGUID, C.Duration - C.Work_Duration FROM crm_commisions C JOIN erp_area_nodes g ON g.GUID = C.areaGUID"
            f" WHERE C.case_guid = '{ORDER}' AND C.PodRodzaj = 6 AND g.Symbol = 'SP1' AND C.Rodzaj = 14;", "verolan")
        booking = f"CALL pr_KartaPracy_Log_Insert('{card}', 0, {left}, '{centre}', 0, CURRENT_DATE)"
        resume = f"CALL pr_KartaPracy_Log_Resume('{card}', FALSE)"
        first, other = self.people()
        first.ask("START TRANSACTION")
        first.ask(booking)
        save = self.waiting(other.within, booking, resume)
        first.ask(resume)
        first.ask("COMMIT")
        self.assertIn("Karta pracy jest już zrealizowana", save())
        self.assertEqual(self.server.run(f"SELECT Duration - Work_Duration, `Status` FROM crm_commisions WHERE GUID = '{card}';", "verolan"),
                         [["0.000000", "3"]])

    def test_the_right_to_contracts_shows_sub_orders_of_others(self):
        supervisor, _ = self.people()
        lists = ("CALL ad_pr_Tool('GNIAZDA_Stan', '', '', '', '', 'P', ''); SELECT * FROM t_ad_pr_gniazda_zlec",
                 "CALL pr_KartyPracy_Wizard(0, 0, '', 0, '2020-01-01', '2040-01-01', '')", "CALL fr_pr_ZEST('Z41', '', '', '', '')",
                 "CALL pr_PokryciaAntykorozyjne(0, '', 0)",
                 "CALL pr_kr_Wizard('INIT_WIZARD', 'D', 0, '', '', '', ''); CALL pr_kr_Wizard('INIT_PODZLECENIA', '', 0, '2020-01-01', '2040-01-01', '', '')")
        supervisor.ask("START TRANSACTION")
        linked = [len(supervisor.ask(rows)) for rows in lists]
        supervisor.ask("DELETE FROM crm_usr_links")
        self.assertEqual([len(supervisor.ask(rows)) for rows in lists], linked)
        self.assertGreater(min(linked), 0)
        supervisor.ask("ROLLBACK")

    def test_an_operation_gets_one_card(self):
        self.server.run("START TRANSACTION; CALL pr_TOP_WSK_Create_MH_MR('{60000000-0000-4000-8000-000000000005}'); COMMIT;", "verolan")
        planners = list(self.people())
        for planner in planners:
            for step, key in ((0, "{60000000-0000-4000-8000-000000000005}"), (2, ""), (3, "W-3"), (4, "")):
                planner.ask(f"CALL pr_KartyPracy_Wizard({step}, 0, '{key}', 1, '', '', '')")
        issue = "CALL pr_KartyPracy_Wizard(6, 0, '', 0, '', '', '')"
        planners[0].ask("START TRANSACTION")
        planners[0].ask(issue)
        save = self.waiting(planners[1].within, issue)
        planners[0].ask("COMMIT")
        self.assertIn("trafiła tymczasem na inne karty", save())

    def test_painting_follows_the_areas(self):
        order = "{60000000-0000-4000-8000-000000000004}"
        planned = f"SELECT SUM(pr_ilosc_in) = pr_TOP_Coated_Area('{order}'), COUNT(*), COUNT(DISTINCT lp_int) FROM zmpo WHERE idnNG = '{order}' AND rcpoGUID = 'rcpo_MH_MR';"

        def change(values):
            self.server.run(f"START TRANSACTION; UPDATE pr_tob SET {values} WHERE Case_GUID = '{order}' AND Def_Obj = 2; CALL _TOB_Recalc('{order}'); COMMIT;", "verolan")

        self.server.run(f"START TRANSACTION; CALL pr_TOP_WSK_Create_MH_MR('{order}'); COMMIT;", "verolan")
        change("Ilosc = Ilosc + 1")
        self.assertEqual(self.server.run(planned, "verolan"), [["1", "1", "1"]])
        # What stands on a card stays; when there is more to paint, the rest gets an operation of its own.
        self.server.run(f"UPDATE zmpo SET Commision_GUID = '{{KARTA}}' WHERE idnNG = '{order}' AND rcpoGUID = 'rcpo_MH_MR';", "verolan")
        change("pow_pokr_proc = 0.5")
        self.assertEqual(self.server.run(planned, "verolan"), [["0", "1", "1"]])
        change("pow_pokr_proc = 1, Ilosc = Ilosc + 1")
        self.assertEqual(self.server.run(planned, "verolan"), [["1", "2", "1"]])


if __name__ == "__main__":
    unittest.main()
