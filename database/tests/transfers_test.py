#!/usr/bin/env python3
"""Pieces leave a department, go into parcels and onto the lorry once, whoever is at work at the same time."""

import unittest

from books import broken_rules
from support import ServerTest, Workstation

ADMIN, FOREMAN, STOREMAN = (f"{{10000000-0000-4000-8000-00000000000{nr}}}" for nr in (1, 3, 5))
ORDER, COLUMNS = "{60000000-0000-4000-8000-000000000002}", "{60000000-0000-4000-8000-000000000003}"


class Transfers(ServerTest):
    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.load_sample()

    def tearDown(self):
        self.assertEqual(broken_rules(self.server), {})

    def workstation(self, person=FOREMAN):
        client = Workstation(self.account)
        self.addCleanup(client.close)
        client.ask(f"SET @session.CurrOsobaGUID = '{person}'")
        return client

    @staticmethod
    def choose(client, symbol, pieces, source="W-2", target="W-3"):
        client.ask(f"CALL pr_PMW_Kreowanie_PrepareTemp('{COLUMNS}', 2, '{source}', '{target}', 1, '', '', '')")
        client.ask(f"UPDATE t_pr_przesunieciaMW SET Ilosc_Wykonaj = {pieces} WHERE TobSymbol = '{symbol}'")

    def hand_over(self, client, key, symbol, pieces, source="W-2", target="W-3"):
        self.choose(client, symbol, pieces, source, target)
        client.within(f"CALL pr_PMW_Kreowanie_Create_Przez_From_Temp('{key}', '{key}', '')")

    def refused(self, words, *statements, client=None):
        """The client ends with an error, and so does what it had begun."""
        with self.assertRaisesRegex(RuntimeError, words):
            (client or self.workstation()).within(*statements)

    def number(self, query):
        return float(self.server.run(f"{query};", "verolan")[0][0])

    def test_two_foremen_hand_on_the_last_pieces(self):
        first, second = self.workstation(), self.workstation(STOREMAN)
        for client in (first, second):
            self.choose(client, "S-4", 4)
        first.ask("START TRANSACTION")
        first.ask("CALL pr_PMW_Kreowanie_Create_Przez_From_Temp('{PIERWSZY}', '1', '')")
        save = self.waiting(second.within, "CALL pr_PMW_Kreowanie_Create_Przez_From_Temp('{DRUGI}', '2', '')")
        first.ask("COMMIT")
        self.assertIn("„S-4”: z wydziału W-2 można przekazać najwyżej 0 szt.", save())

    def test_a_line_changes_within_what_is_there_and_what_is_settled(self):
        client = self.workstation()
        self.hand_over(client, "{ZMIANA}", "SS-4", 2)
        ((line,),) = client.ask("SELECT GUID FROM pr_przesuniecie_mw WHERE GUID_Ng = '{ZMIANA}'")
        client.within(f"CALL pr_PMW_Change_Line('{line}', 2, 0, '')")
        self.refused("najwyżej 4 szt", f"CALL pr_PMW_Change_Line('{line}', 1, 0, '')")
        self.server.run(f"UPDATE zmpo SET zrealizowano = 3 WHERE GUID = '{line}';", "verolan")
        self.refused("cofnąć", f"CALL pr_PMW_Change_Line('{line}', -2, 0, '')")
        self.refused("rozliczany", "CALL pr_PMW_Tool('DELETE', '{ZMIANA}')")
        client.within("CALL pr_PMW_Tool('CONFIRM', '{ZMIANA}')")
        self.assertEqual(client.ask("SELECT Progress, pr_ilosc = pr_ilosc_work FROM crm_commisions WHERE GUID = '{ZMIANA}'"),
                         [["100.000000", "1"]])
        self.refused("zatwierdzony", "CALL pr_PMW_Tool('DELETE', '{ZMIANA}')")
        self.refused("zatwierdzony", f"CALL pr_PMW_Change_Line('{line}', -1, 0, '')")

    def test_papers_tell_what_is_cut_and_what_was_packed(self):
        client = self.workstation()
        client.ask("START TRANSACTION")
        ((card, detail),) = client.ask("SELECT P.krngGUID, P.TobGUID FROM pr_krpo P JOIN pr_tob t ON t.GUID = P.TobGUID"
                                       " WHERE t.Def_Obj = -2 AND t.Wymiar_X = 0.16 AND P.`Status` < 4 LIMIT 1")
        client.ask(f"UPDATE pr_tob SET naddatek_minX = 0.002, naddatek_maxX = 0.003 WHERE GUID_serii = '{detail}'")
        self.assertTrue(any("ciąć 163" in cell for row in client.ask(f"CALL fr_pr_KRZ('D', '{card}', '', '', '', '')") for cell in row))

        ((shipment,),) = client.ask("SELECT k.GUID_WZ FROM pr_kolie_ng k JOIN pr_kolie_po p ON p.GUID_Ng = k.GUID"
                                    " WHERE k.GUID_WZ <> '' AND p.TobGUID <> '' LIMIT 1")
        client.ask("UPDATE pr_tob SET Ilosc_J = Ilosc_J * 1.1")
        for row in client.ask(f"CALL fr_pr_SPED('WZM', '{shipment}', 1, '')"):
            pieces, of_one, mass = (float(cell) for cell in row[-4:-1])
            self.assertAlmostEqual(pieces * of_one, mass, 2)
        client.ask("ROLLBACK")

    def test_a_department_sees_what_has_come_to_it(self):
        client = self.workstation()
        self.hand_over(client, "{DOTARLO}", "SS-1", 1, "W-2", "W-4")  # where nothing of it was planned
        steps = client.ask(f"CALL pr_przesunieciaMW_Create_Temp_Zestawienie(1, '{COLUMNS}', 'E', '')")
        ((moved, pieces, left),) = [row[4:7] for row in steps if row[0].startswith("SS-1 ") and row[2] == "W-4"]
        self.assertEqual((float(moved), float(left)), (0, float(pieces)))

    def test_details_and_their_elements_are_the_same_pieces(self):
        client = self.workstation()
        self.choose(client, "S-3", 1, "W-1")  # its details have gone
        self.refused("„S-3”: z wydziału W-1 można przekazać najwyżej 0 szt",
                     "CALL pr_PMW_Kreowanie_Create_Przez_From_Temp('{PODWOJNY}', '', '')", client=client)
        client = self.workstation()
        self.hand_over(client, "{ZESPAWANE}", "S-3", 2, "W-2", "W-1")
        self.hand_over(client, "{DALEJ}", "S-3", 2, "W-1")

        self.hand_over(client, "{CALE}", "TR-1", 15, "W-1", "W-2")  # of 20, each with two of the position 21
        client.ask(f"CALL pr_PMW_Kreowanie_PrepareTemp('{COLUMNS}', 3, 'W-1', 'W-2', 0, '', '', '')")
        self.assertEqual(client.ask("SELECT ROUND(Ilosc_Wykonana), ROUND(Ilosc_DoWykonania) FROM t_pr_przesunieciaMW"
                                    " WHERE Element_Symbol = 'TR-1' AND TobSymbol = '21'"), [["30", "10"]])
        client.ask("UPDATE t_pr_przesunieciaMW SET Ilosc_Wykonaj = 1 WHERE Element_Symbol = 'TR-1' AND TobSymbol = '21'")
        client.within("CALL pr_PMW_Kreowanie_Create_Przez_From_Temp('{DETAL}', '', '')")
        client.ask(f"CALL pr_PMW_Kreowanie_PrepareTemp('{COLUMNS}', 2, 'W-1', 'W-2', 0, '', '', '')")
        self.assertEqual(client.ask("SELECT ROUND(Ilosc_DoWykonania) FROM t_pr_przesunieciaMW WHERE TobSymbol = 'TR-1'"), [["4"]])

    def test_a_deleted_transfer_gives_its_pieces_back(self):
        client = self.workstation()
        self.hand_over(client, "{BLAD}", "ST-3", 4)
        client.within("CALL pr_PMW_Tool('DELETE', '{BLAD}')")
        self.hand_over(client, "{DOBRY}", "ST-3", 3)
        self.refused("najwyżej 1 szt", "CALL pr_PMW_Tool('RESTORE', '{BLAD}')")

    def test_negative_and_empty_transfers_are_refused(self):
        for pieces, words in ((-1, "dodatnią"), (0, "Nie wybrano")):
            client = self.workstation()
            self.choose(client, "S-3", pieces)
            self.refused(words, "CALL pr_PMW_Kreowanie_Create_Przez_From_Temp('{X}', '', '')", client=client)

    def test_the_store_hands_back_what_has_come_in(self):
        client = self.workstation()
        self.choose(client, "SS-2", 1, "MWG", "W-3")
        self.refused("najwyżej 0 szt", "CALL pr_PMW_Kreowanie_Create_Przez_From_Temp('{ZWROT}', '', '')", client=client)
        client = self.workstation()
        self.hand_over(client, "{PRZYSZLY}", "SS-2", 2, "W-3", "MWG")
        self.hand_over(client, "{ZWROT}", "SS-2", 1, "MWG", "W-3")

    def test_what_came_back_for_repair_is_handed_on_again(self):
        client = self.workstation()
        made = (f"SELECT SUM(m.ilosc) FROM v_pr_made m JOIN pr_tob t ON t.GUID = m.tobGUID WHERE t.Case_GUID = '{COLUMNS}'"
                " AND t.Symbol = 'ST-2' AND m.divGUID = '%s'")
        self.hand_over(client, "{NAPRZOD}", "ST-2", 8)
        self.choose(client, "ST-2", 9, "W-3", "W-2")
        self.refused("najwyżej 8 szt", "CALL pr_PMW_Kreowanie_Create_Przez_From_Temp('{ZA_DUZO}', '', '')", client=client)
        client = self.workstation()
        self.hand_over(client, "{NAPRAWA}", "ST-2", 2, "W-3", "W-2")
        self.assertEqual(self.number(made % "W-2"), 6)
        self.hand_over(client, "{PONOWNIE}", "ST-2", 2)
        self.assertEqual(self.number(made % "W-2"), 8)
        self.refused("już dalej", "CALL pr_PMW_Tool('DELETE', '{NAPRAWA}')")
        self.hand_over(client, "{GOTOWE}", "ST-2", 8, "W-3", "MWG")

    def test_a_correction_takes_no_more_than_there_is(self):
        for mass, day, words in ((-9999999, "", "więcej, niż wykonano"), (-1, "9999-01-01", "późniejsza niż dzisiejsza")):
            client = self.workstation()
            client.ask(f"CALL pr_PMW_Kreowanie_PrepareTemp('{COLUMNS}', 8, 'MWG', '', 1, '', '', '')")
            client.ask(f"UPDATE t_pr_przesunieciaMW SET Ilosc_Wykonaj = {mass}")
            self.refused(words, f"CALL pr_PMW_Kreowanie_Create_Przez_From_Temp('{{KOREKTA}}', 'K', '{day}')", client=client)

    def test_a_correction_is_stored_once_whatever_is_noted_beside_the_object(self):
        client = self.workstation()
        client.within(f"INSERT INTO pr_tob (GUID, Case_GUID, Def_Obj, Symbol, Ilosc) VALUES ('{{NOTATKA}}', '{COLUMNS}', 8, 'ZAP-1', 5)",
                      f"CALL pr_Recalc_TOB_After_Edit('{COLUMNS}', '')")
        client.ask(f"CALL pr_PMW_Kreowanie_PrepareTemp('{COLUMNS}', 8, 'MWG', '', 1, '', '', '')")
        client.ask("UPDATE t_pr_przesunieciaMW SET Ilosc_Wykonaj = 10")
        client.within("CALL pr_PMW_Kreowanie_Create_Przez_From_Temp('{WAGA}', 'W', '')")
        self.assertEqual(self.number("SELECT SUM(masa) FROM pr_przesuniecie_mw WHERE GUID_Ng = '{WAGA}'"), 10)

    def test_an_approved_month_keeps_what_was_made_in_it(self):
        office, client = self.workstation(ADMIN), self.workstation()

        def settle(*steps):
            office.within(*(f"CALL pr_agregator_tools('SET_STATUS', {step}, 2020, 1, '', '1', '4806', '', '')" for step in steps))

        settle(1, 2, 3)
        create = "CALL pr_PMW_Kreowanie_Create_Przez_From_Temp('{%s}', '', '2020-01-15')"
        self.choose(client, "ST-1", 1)
        client.within(create % "STYCZEN")
        settle(4)
        ((line, mass),) = client.ask("SELECT GUID, masa FROM pr_przesuniecie_mw WHERE GUID_Ng = '{STYCZEN}'")
        self.assertEqual(self.number("SELECT SUM(masa) FROM pr_agregator_godz WHERE rok = 2020"), float(mass))
        late = self.workstation()
        self.choose(late, "ST-1", 1)
        for client, change in ((late, create % "PO_CZASIE"), (None, f"CALL pr_PMW_Change_Line('{line}', 1, 0, '')"),
                               (None, "CALL pr_PMW_Tool('DELETE', '{STYCZEN}')")):
            self.refused("Styczeń 2020 jest zatwierdzony", change, client=client)

    def test_a_shipment_takes_its_parcels_out_of_the_store_once(self):
        client = self.workstation()
        pack = ("INSERT INTO pr_kolie_po (GUID, GUID_Ng, TobGUID, Ile_Tob, masa_nominalna) SELECT '{P%s}', '{K}', GUID, %s, %s * Ilosc_J"
                f" FROM pr_tob WHERE Case_GUID = '{COLUMNS}' AND Symbol = '%s'")
        count = f"CALL pr_Kolie_NaliczAgg_z_pozycji('{ORDER}')"
        client.within(f"INSERT INTO pr_kolie_ng (GUID, Nr_kolii, case_GUID) VALUES ('{{K}}', '7', '{ORDER}')",
                      pack % (1, 3, 3, "S-1"), pack % (2, 2, 2, "SS-3"), count)
        self.refused("S-1”: sztuk 7, w koliach 8", "UPDATE pr_kolie_po SET Ile_Tob = 4 WHERE GUID = '{P1}'", count)

        client.within(f"DO crm_Create_Commision('{{S}}', 13, 3, '', '', 0, '', '', '{ORDER}', '', '', '', '')",
                      "UPDATE pr_kolie_ng SET GUID_WZ = '{S}' WHERE GUID = '{K}'",
                      "CALL pr_przesunieciaMW_Rebuild_Przekazy_z_Sped(0, '{S}')")
        moved = "SELECT COUNT(DISTINCT GUID_Ng) * 100 + SUM(ilosc) FROM v_pr_moved WHERE GUID_WZ = '{S}'"
        # Six of the seven S-1 are in the store; no SS-3 ever came in, and those come from W-2.
        self.assertEqual(self.number(moved), 207)
        client.within(f"CALL pr_przesunieciaMW_Rebuild_Przekazy_z_Sped(1, '{ORDER}')",
                      "CALL pr_przesunieciaMW_Rebuild_Przekazy_z_Sped(0, '{S}')")
        self.assertEqual(self.number(moved), 207)
        self.refused("podpięta", "CALL pr_Kolie_Delete('{K}')")

        client.within("UPDATE pr_kolie_ng SET GUID_WZ = '' WHERE GUID = '{K}'",
                      "CALL pr_przesunieciaMW_Rebuild_Przekazy_z_Sped(0, '{S}')", "CALL pr_Kolie_Delete('{K}')")
        self.assertEqual(self.number("SELECT COUNT(*) FROM v_pr_moved WHERE GUID_WZ = '{S}'"), 0)
        self.assertEqual(self.number("SELECT COUNT(*) FROM pr_kolie_po WHERE GUID_Ng = '{K}'"), 0)

    def test_a_shipment_takes_pieces_from_where_they_stand(self):
        client = self.workstation()
        self.hand_over(client, "{WSZYSTKIE}", "TR-2", 4, "W-1", "W-2")
        self.hand_over(client, "{JEDEN}", "TR-2", 1, "W-2", "W-3")
        client.within(f"INSERT INTO pr_kolie_ng (GUID, Nr_kolii, case_GUID) VALUES ('{{KS}}', '8', '{ORDER}')",
                      "INSERT INTO pr_kolie_po (GUID, GUID_Ng, TobGUID, Ile_Tob, masa_nominalna) SELECT '{KS1}', '{KS}', GUID, 4, 4 * Ilosc_J"
                      f" FROM pr_tob WHERE Case_GUID = '{COLUMNS}' AND Symbol = 'TR-2'",
                      f"CALL pr_Kolie_NaliczAgg_z_pozycji('{ORDER}')",
                      f"DO crm_Create_Commision('{{SS}}', 13, 3, '', '', 0, '', '', '{ORDER}', '', '', '', '')",
                      "UPDATE pr_kolie_ng SET GUID_WZ = '{SS}' WHERE GUID = '{KS}'",
                      "CALL pr_przesunieciaMW_Rebuild_Przekazy_z_Sped(0, '{SS}')")
        self.assertEqual(self.server.run("SELECT DivisionGUIDFrom, ROUND(SUM(ilosc)) FROM v_pr_moved WHERE GUID_WZ = '{SS}' AND "
                                         "DivisionGUIDTo = 'MWG' GROUP BY 1 ORDER BY 1;", "verolan"), [["W-2", "3"], ["W-3", "1"]])

    def test_parcels_are_handed_over_to_the_store(self):
        client = self.workstation()

        def step(action, *arguments):
            values = "', '".join((*arguments, *[""] * (7 - len(arguments))))
            return client.ask(f"CALL pr_przesunieciaMW_Wizard('{action}', '{values}')")

        client.within(f"INSERT INTO pr_kolie_ng (GUID, Nr_kolii, case_GUID) VALUES ('{{KP}}', '9', '{ORDER}')",
                      "INSERT INTO pr_kolie_po (GUID, GUID_Ng, TobGUID, Ile_Tob, masa_nominalna) SELECT '{KP1}', '{KP}', GUID, 5, 5 * Ilosc_J"
                      f" FROM pr_tob WHERE Case_GUID = '{COLUMNS}' AND Symbol = 'S-2'",
                      f"CALL pr_Kolie_NaliczAgg_z_pozycji('{ORDER}')")
        for _ in range(2):  # what a session did before does not matter
            step("FROM_MULTI_KOLIE_INIT", ORDER)
            step("FROM_MULTI_KOLIE_CHECK", ORDER, "{KP}", "1")
            step("FROM_MULTI_KOLIE_BUILD", ORDER)
        ((transfer, pieces, place),) = client.ask("SELECT GUID_PMW, New_Ile_Przekazac, DivisionGUIDFrom FROM t_elementy_kolii")
        self.assertEqual((float(pieces), place), (5, "W-3"))
        client.within(f"CALL pr_przesunieciaMW_Wizard('FROM_MULTI_KOLIE_DONE', '{ORDER}', '{transfer}', '', 'K/9', '', '', '')")
        again = self.workstation()
        again.ask(f"CALL pr_przesunieciaMW_Wizard('FROM_MULTI_KOLIE_INIT', '{ORDER}', '', '', '', '', '', '')")
        again.ask("CALL pr_przesunieciaMW_Wizard('FROM_MULTI_KOLIE_CHECK', '', '{KP}', '1', '', '', '', '')")
        again.ask("CALL pr_przesunieciaMW_Wizard('FROM_MULTI_KOLIE_BUILD', '', '', '', '', '', '', '')")
        self.assertEqual(again.ask("SELECT SUM(New_Ile_Przekazac) FROM t_elementy_kolii"), [["0.000000"]])


if __name__ == "__main__":
    unittest.main()
