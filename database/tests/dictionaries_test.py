#!/usr/bin/env python3
"""Places of the company and features of records, as their windows edit them."""

import unittest

from support import ServerTest, Workstation


class Dictionaries(ServerTest):
    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.load_sample()

    def setUp(self):
        self.client = self.workstation()

    def workstation(self):
        client = Workstation(self.account)
        self.addCleanup(client.close)
        return client

    def column(self, statement):
        return [row[0] for row in self.client.ask(statement)]

    def test_bonuses_of_a_year(self):
        tool = "CALL erp_area_nodes_ext_tools('area_nodes_ext.{}', '{}', '{}', '', '', '')"
        self.client.ask(tool.format("add", "W-X", 2031))
        self.client.ask("INSERT INTO erp_area_nodes (GUID, Symbol, Nazwa) VALUES ('W-X', 'WX', 'Prasy')")
        for _ in range(2):
            self.client.ask(tool.format("add", "W-X", 2031))
        other = self.workstation()
        for client in (self.client, other):
            client.ask(tool.format("select", "", 2031))
        change = "UPDATE erp_area_nodes_extRtoC SET msc_proc{} = {}, modified = 1"
        self.client.ask(change.format(3, 12.5))
        self.client.ask(tool.format("update", "", ""))
        self.client.ask(change.format(12, 7))
        self.client.ask(tool.format("update", "", ""))
        saved = "SELECT miesiac, proc_premii + 0.0 FROM erp_area_nodes_ext WHERE areaGUID = 'W-X' AND proc_premii <> 0"
        self.assertEqual(self.client.ask(saved), [["3", "12.5000"], ["12", "7.0000"]])

        other.ask(change.format(4, 1))
        with self.assertRaisesRegex(Exception, 'Premie miejsca "Prasy" zmienił w tym czasie ktoś inny'):
            other.ask(tool.format("update", "", ""))
        self.client.ask(tool.format("delete", "W-X", 2031))
        self.assertEqual(self.client.ask(saved), [])

    def test_of_two_missing_units_the_one_that_nobody_uses_is_refused(self):
        """The other has been missing for long, and came along with a copied card."""
        self.client.ask("INSERT INTO TowrNg (GUID, symbol, jednostka) VALUES ('T-901', 'T-901', 901)")
        self.addCleanup(self.server.run, "DELETE FROM TowrNg WHERE GUID = 'T-901';", "verolan")
        check = """CALL _Check_Named('[["TowrNg", "jednostka", "901"], ["TowrNg", "jednostka_pom", "{}"]]')"""
        self.client.ask(check.format(901))
        with self.assertRaisesRegex(RuntimeError, "„jednostki miary” ktoś usunął"):
            self.client.ask(check.format(902))

    def test_a_country_is_called_in_the_language_of_the_paper(self):
        """As in English, where nobody has translated it; a name may be the same in two languages."""
        self.assertEqual(self.client.ask("SELECT _Name_Of_Country('DE', ''), _Name_Of_Country('CA', 'de'), "
                                         "_Name_Of_Country('NO', 'fr')"), [["Niemcy", "Kanada", "Norway"]])

    def test_numbers_of_a_house_and_a_flat_are_typed_behind_their_street(self):
        contractor = self.column("SELECT objGUID FROM geo_int_adr_link WHERE objTable = 'kontrah' AND AdrTyp = ';F;'")[0]
        for typed, parts in {"ul. 3 Maja 7": "ul. 3 Maja|7|", "os. Piastów 4 m. 8": "os. Piastów|4|8",
                             "ul. Długa 5 lok. 3": "ul. Długa|5|3", "ul. Krótka 7 / 9": "ul. Krótka|7|9",
                             "al. Jana Pawła II 12 B": "al. Jana Pawła II|12B|", "ul. Polna 5A m 2": "ul. Polna|5A|2",
                             "Rynek": "Rynek||"}.items():
            self.client.ask(f"UPDATE kontrah SET ulica = '{typed}' WHERE GUID = '{contractor}'")
            self.assertEqual(self.client.ask(
                "SELECT k.ulica, CONCAT_WS('|', IFNULL(u.DisplayValue, a.ulica_not_GUS), a.NrPos, a.NrLoc) "
                "FROM kontrah k JOIN geo_int_adr_link a ON a.objGUID = k.GUID LEFT JOIN geo_int_adresy u "
                f"ON u.ID = a.geo_int_adresy_ID WHERE k.GUID = '{contractor}' AND a.AdrTyp = ';F;'"), [[typed, parts]])

    def test_a_warehouse_with_racks(self):
        build = "CALL erp_area_nodes_Magazyny_Regaly('create.{}', 'MX', '{}', '{}', '{}', '', '', {}, {}, {}, '', '')"
        self.client.ask("INSERT INTO erp_area_nodes (GUID, Symbol, Dzial) VALUES ('HALA', 'H', 'W-1')")
        self.client.ask(build.format("Magazyn", "HALA", "M1", "M1", 0, 0, 0))
        self.client.ask(build.format("Regaly", "MX", "", "", 2, 1, 2))
        self.client.ask(build.format("Regaly", "MX", "", "", 1, 0, 5))
        places = self.client.ask("SELECT n.Type, n.Symbol, a.Symbol FROM erp_area_nodes n JOIN erp_area_nodes a "
                                 "ON a.GUID = n.ParentGUID WHERE n.Dzial = 'W-1' AND n.Type IN ('MAG', 'REG', 'SEK', 'POL') "
                                 "ORDER BY n.Symbol")
        self.assertEqual(places, [
            ["MAG", "M1", "H"], ["REG", "R1", "M1"], ["SEK", "R1-S1", "R1"], ["POL", "R1-S1-P1", "R1-S1"],
            ["POL", "R1-S1-P2", "R1-S1"], ["REG", "R2", "M1"], ["SEK", "R2-S1", "R2"], ["POL", "R2-S1-P1", "R2-S1"],
            ["POL", "R2-S1-P2", "R2-S1"], ["REG", "R3", "M1"]])
        for racks, sections, floors, reason in ((-1, 1, 1, "ujemne"), (100, 100, 1, "10 000")):
            with self.assertRaisesRegex(Exception, reason):
                self.workstation().ask(build.format("Regaly", "MX", "", "", racks, sections, floors))

    def test_features_of_a_record(self):
        def do(action, name="", context="X1"):
            return self.client.ask(f"CALL erp_cechy_links_do('{action}', '{context}', '{name}', '', '', '1')")

        def on_buffer(action):
            return do(f"edycja.{action}.t_e_erp_cechy_links", "TowrNg")

        (colour,), = do("CREATE", "Kolor", "TowrNg;")
        (marks,), = do("CREATE", "Oznaczenia", "kontrah;TowrNg;")
        (foreign,), = do("CREATE", "Inne", "towrng_instancje;")
        self.client.ask(f"UPDATE erp_cechy_def SET radio_button = 1 WHERE idn = {colour}")
        self.client.ask("INSERT INTO erp_cechy (idn, IdnCechyDef, opis, wymagane) VALUES "
                        f"(901, {colour}, 'biały', 0), (902, {colour}, 'czarny', 0), (903, {colour}, 'szary', 0), "
                        f"(904, {marks}, 'CE', 1), (905, {marks}, 'RoHS', 0), (906, {foreign}, 'obcy', 0)")
        chosen = f"SELECT Cecha_IDN FROM t_e_erp_cechy_links WHERE Checked <> 0 AND IdnCechyDef IN ({colour}, {marks})"
        on_buffer("prepare")
        self.assertEqual(self.column("SELECT Cecha_IDN FROM t_e_erp_cechy_links WHERE Cecha_IDN > 900"),
                         ["901", "902", "903", "904", "905"])
        on_buffer("post")
        self.assertEqual(self.column(chosen), ["904"])
        self.assertEqual(on_buffer("postcheck"), [["2"]])

        for option in (902, 901, 903):
            self.client.ask(f"UPDATE t_e_erp_cechy_links SET Checked = 2, modified = 1 WHERE Cecha_IDN = {option}")
            on_buffer("post")
            self.assertEqual(self.column(chosen), [str(option), "904"])
        self.assertEqual(self.column("SELECT ImgChecked FROM t_e_erp_cechy_links WHERE Cecha_IDN > 900"),
                         ["2", "2", "3", "1", "0"])
        self.client.ask("UPDATE t_e_erp_cechy_links SET DataOd = '2026-05-04', modified = 1 WHERE Cecha_IDN = 904")
        with self.assertRaisesRegex(Exception, "częścią zapisu"):
            self.workstation().ask("CALL erp_cechy_links_do('edycja.apply.t_e_erp_cechy_links', 'X1', '', '', '', '')")
        self.client.ask("START TRANSACTION")
        on_buffer("apply")
        on_buffer("prepare")
        self.client.ask("UPDATE t_e_erp_cechy_links SET Checked = 0, modified = 1 WHERE Cecha_IDN = 903")
        on_buffer("apply")
        self.client.ask("COMMIT")
        self.assertEqual(self.client.ask("SELECT Cecha_IDN, objTable, DataOd FROM erp_cechy_links WHERE objGUID = 'X1'"),
                         [["904", "TowrNg", "2026-05-04"]])

    def test_offers_with_their_features(self):
        self.client.ask("INSERT INTO erp_cechy_def (idn, nazwa, kontekst_tabel, priorytet) "
                        "VALUES (91, 'Warunki', 'oferty;', 9)")
        self.client.ask("INSERT INTO erp_cechy (idn, IdnCechyDef, opis) "
                        "VALUES (911, 91, 'z transportem'), (912, 91, 'kolor')")
        self.client.ask("INSERT INTO oferty (GUID, kontrGUID, symbol, nazwa, cena) "
                        "VALUES ('F1', 'K1', 'A', 'Rura', 2), ('F2', 'K1', 'B', 'Pręt', 3), ('F3', 'K2', 'C', 'Drut', 4)")
        self.client.ask("INSERT INTO erp_cechy_links (objGUID, objTable, Cecha_IDN, `Value`) "
                        "VALUES ('F1', 'oferty', 911, ''), ('F1', 'oferty', 912, 'biały')")
        self.assertEqual([row[:3] + row[-2:] for row in self.workstation().ask(
            "CALL erp_cechy_links_do('select.cechy.ofert.kontrahenta', 'K1', '', '', '', '')")],
            [["F1", "Rura", "A", "Tak", "biały"], ["F2", "Pręt", "B", "", ""]])


if __name__ == "__main__":
    unittest.main()
