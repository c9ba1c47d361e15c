#!/usr/bin/env python3
"""A document and its corrections belong together, whoever is at work on them at the same time."""

import unittest

from books import broken_rules
from support import ServerTest, Workstation

CLERK = "{10000000-0000-4000-8000-000000000001}"


class Clerk(Workstation):
    """Edits documents in the buffer, at a workstation of his own."""

    def __init__(self, server, name):
        super().__init__(server)
        self.ask("SET SESSION TRANSACTION ISOLATION LEVEL READ COMMITTED")
        self.ask(f"SET @session.CurrOsobaGUID = '{CLERK}', @SYSTEM.Client.Session.GUID = '{name}'")

    def begin(self, document, kind, customer, corrected=""):
        self.within(f"CALL Opng_E_init('NEW', '{document}', '',"
                    f" '&rodzaj={kind}&zmagazynu=1&domagazynu=0&KontrGUID={customer}', '{corrected}')")

    def change(self, document, *statements):
        self.within(*statements, f"CALL opng_E_Let('PO.AfterPost', '{document}', '', '')")

    def apply(self, document):
        self.ask(f"CALL opng_E_Let('Apply', '{document}', '', '')")


class Corrections(ServerTest):
    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.load_sample()
        cls.customer = cls.server.run("SELECT GUID FROM kontrah WHERE Symbol = 'WIELBUD';", "verolan")[0][0]

    def tearDown(self):
        self.assertEqual(broken_rules(self.server), {})

    def clerk(self, name):
        clerk = Clerk(self.account, name)
        self.addCleanup(clerk.close)
        return clerk

    def invoice(self, clerk, key):
        """Of two services, whose VAT is rounded together. It stays open."""
        self.begin_invoice(clerk, key, self.customer)
        clerk.within(f"CALL opng_E_Let('Apply', '{key}', '', '')")

    def begin_invoice(self, clerk, key, customer, first_service=0):
        clerk.begin(key, 1, customer)
        clerk.change(key, "INSERT INTO oppo_e (GUID, idnoper, idnoperfin, rodzaj, LP, idntowr, ilosc, FullEditing, kurs)"
                          f" SELECT CONCAT('{key}', ROW_NUMBER() OVER (ORDER BY idn)), '{key}', '{key}', 1, idn, GUID, 1, 1, 1"
                          " FROM TowrNg WHERE usluga = 1 AND vat = 15 AND symbol <> 'Zaliczka' ORDER BY idn"
                          f" LIMIT {first_service}, 2")
        clerk.change(key, f"UPDATE oppo_e SET cenanet = 10.02, rabat = 0 WHERE idnoper = '{key}'")

    def correction(self, clerk, key, invoice, position, price):
        """Which names nothing else of the invoice."""
        clerk.begin(key, 3, self.customer, invoice)
        clerk.change(key, f"UPDATE oppo_corr_e SET j_cenanet = {price}"
                          f" WHERE IdnOper_corr = '{key}' AND GUID_orig = '{invoice}{position}'")
        clerk.within(f"CALL opng_E_Let('DeletePozycjeNiekorygowane', '{key}', '', '')")

    def test_the_invoice_stays_as_its_correction_found_it(self):
        first, second = self.clerk("PIERWSZY"), self.clerk("DRUGI")
        self.invoice(first, "FV")
        self.correction(second, "KFV", "FV", 1, 8.01)
        second.within("CALL opng_E_Let('Apply', 'KFV', '', '')")
        first.change("FV", "UPDATE oppo_e SET cenanet = 12.09 WHERE GUID = 'FV2'")
        with self.assertRaisesRegex(RuntimeError, "są skorygowane"):
            first.within("CALL opng_E_Let('Apply', 'FV', '', '')")

    def test_a_corrected_invoice_is_no_draft_any_more(self):
        clerk = self.clerk("PIERWSZY")
        self.invoice(clerk, "FT")
        self.correction(clerk, "KFT", "FT", 1, 8.01)
        clerk.within("CALL opng_E_Let('Apply', 'KFT', '', '')")
        clerk.change("FT", "UPDATE opng_e SET Tymczasowa = 1 WHERE GUID = 'FT'")
        with self.assertRaisesRegex(RuntimeError, "nie może już być tymczasowy"):
            clerk.within("CALL opng_E_Let('Apply', 'FT', '', '')")

    def test_a_settled_invoice_is_no_draft_any_more(self):
        clerk = self.clerk("PIERWSZY")
        self.invoice(clerk, "FR")
        clerk.within("INSERT INTO opng (GUID, rodzaj, grupaoper, KontrGUID, platnikGUID, rozrachunek, CKwota, CKwotaWal, nierozliczony)"
                     f" VALUES ('RO', 55, 11, '{self.customer}', '{self.customer}', 1, 10, 10, 2)")
        settle = "CALL kelt_rozrach_tools('SETTLE', 'FR', '[[\"RO\", 10]]', '', '', '')"
        clerk.within("UPDATE opng SET Tymczasowa = 1 WHERE GUID = 'RO'")
        with self.assertRaisesRegex(RuntimeError, "tymczasowych się nie rozlicza"):
            self.clerk("DRUGI").within(settle)
        clerk.within("UPDATE opng SET Tymczasowa = 0 WHERE GUID = 'RO'", settle)
        clerk.change("FR", "UPDATE opng_e SET Tymczasowa = 1 WHERE GUID = 'FR'")
        with self.assertRaisesRegex(RuntimeError, "jest rozliczony i nie może już być tymczasowy"):
            clerk.within("CALL opng_E_Let('Apply', 'FR', '', '')")

    def test_a_foreign_supplier_gives_back_no_vat(self):
        clerk = self.clerk("PIERWSZY")
        for key, kind, corrected, net in (("UE", 82, "", 100), ("KUE", 25, "UE", -10)):
            clerk.begin(key, kind, self.customer, corrected)
            clerk.within(f"UPDATE opng_vat_e SET Netto = {net}, Vat = {net} * 0.23, Brutto = {net} * 1.23, Fixed = 1"
                         f" WHERE IdnOper = '{key}' AND IdVat = 15",
                         f"CALL _ng_E_LetPost('vat.to.ng', '', '{key}', '', '')",
                         f"CALL opng_E_Let('Apply', '{key}', '', '')")
        owed = "SELECT CPozostalo, CPozostaloWal FROM v_rozrachunki WHERE GUID IN ('UE', 'KUE') ORDER BY idn;"
        self.assertEqual(self.server.run(owed, "verolan"), [["-100.0000"] * 2, ["10.0000"] * 2])

    def test_an_advance_is_taken_off_goods_of_its_rate(self):
        clerk = self.clerk("PIERWSZY")
        goods = self.server.run("SELECT GUID FROM TowrNg WHERE usluga = 1 AND vat = 15 AND symbol <> 'Zaliczka' LIMIT 1;", "verolan")[0][0]
        self.server.run("INSERT INTO zmng (GUID, rodzaj, nrzamw, kontrGUID) VALUES ('ZO', 27, 'ZO/1', '{}');"
                        .format(self.customer), "verolan")
        for rate in (15, 16):
            self.server.run("INSERT INTO zmpo (GUID, idnNG, rodzaj, idntowr, usluga, ilosc, MagTyp, idnvat)"
                            f" VALUES ('ZO{rate}', 'ZO', 27, '{goods}', 1, 1, 2, {rate});", "verolan")
        self.addCleanup(self.server.run, "DELETE FROM zmpo WHERE idnNG = 'ZO'; DELETE FROM zmng WHERE GUID = 'ZO';", "verolan")

        def sale(key, what, price, rate, ordered=""):
            clerk.begin(key, 1, self.customer)
            clerk.change(key, "UPDATE opng_e SET dotyczy = 'ZO/1' WHERE GUID = '{0}'".format(key),
                         "INSERT INTO oppo_e (GUID, idnoper, idnoperfin, rodzaj, LP, idntowr, ilosc, FullEditing, kurs, GUIDzm)"
                         f" VALUES ('{key}1', '{key}', '{key}', 1, 1, '{what}', 1, 1, 1, '{ordered}')")
            clerk.change(key, f"UPDATE oppo_e SET cenanet = {price}, rabat = 0, IdnVat = {rate} WHERE GUID = '{key}1'")
            clerk.within(f"CALL opng_E_Let('OdliczZaliczki', '{key}', '', '')")
            clerk.within(f"CALL opng_E_Let('Apply', '{key}', '', '')")
            return self.server.run(f"SELECT idVat, netto FROM opng_vat WHERE idnoper = '{key}' ORDER BY idVat;", "verolan")

        sale("ZAL", "Zaliczka", 30, 15)
        self.assertEqual(sale("FO1", goods, 100, 16, "ZO16"), [["16", "100.0000"]])
        self.assertEqual(sale("FO2", goods, 100, 15, "ZO15"), [["15", "70.0000"]])

    def test_of_two_who_take_an_advance_off_the_second_hears_of_the_first(self):
        first, second = self.clerk("PIERWSZY"), self.clerk("DRUGI")
        first.within("INSERT INTO kontrah (GUID, Symbol, nazwa) VALUES ('WPLACA', 'WPLACA', 'W')")

        def begin(clerk, key, quantity):
            self.begin_invoice(clerk, key, "WPLACA")
            clerk.change(key, "INSERT INTO oppo_e (GUID, idnoper, idnoperfin, rodzaj, LP, idntowr, ilosc, FullEditing, kurs)"
                              f" VALUES ('{key}Z', '{key}', '{key}', 1, 9, 'Zaliczka', {quantity}, 1, 1)")
            clerk.change(key, f"UPDATE oppo_e SET cenanet = 10, rabat = 0 WHERE GUID = '{key}Z'")

        begin(first, "ZAP", 1)
        first.within("CALL opng_E_Let('Apply', 'ZAP', '', '')")
        begin(first, "FP1", -1)
        begin(second, "FP2", -1)
        first.within("CALL opng_E_Let('Apply', 'FP1', '', '')")
        with self.assertRaisesRegex(RuntimeError, "odlicza 10,00 netto zaliczek"):
            second.within("CALL opng_E_Let('Apply', 'FP2', '', '')")

    def test_a_fixed_asset_comes_back_to_no_warehouse(self):
        clerk = self.clerk("PIERWSZY")
        stock = "SELECT idntowr, SUM(ilosc), SUM(wartosc) FROM TowrPo GROUP BY idntowr;"
        before = self.server.run(stock, "verolan")
        clerk.begin("SST", 92, self.customer)
        clerk.change("SST", "INSERT INTO oppo_e (GUID, idnoper, idnoperfin, rodzaj, LP, idntowr, ilosc, FullEditing, kurs)"
                            " SELECT 'SST1', 'SST', 'SST', 92, 1, GUID, 1, 1, 1 FROM TowrNg WHERE symbol = 'FPU-0001'")
        clerk.change("SST", "UPDATE oppo_e SET cenanet = 5000, rabat = 0 WHERE GUID = 'SST1'")
        clerk.within("CALL opng_E_Let('Apply', 'SST', '', '')")
        clerk.within(f"CALL Opng_E_init('NEW', 'KSST', '', '&rodzaj=3&zmagazynu=0&domagazynu=1&KontrGUID={self.customer}', 'SST')")
        clerk.change("KSST", "UPDATE oppo_corr_e SET j_ilosc = 0 WHERE IdnOper_corr = 'KSST'")
        clerk.within("CALL opng_E_Let('Apply', 'KSST', '', '')")
        self.assertEqual(self.server.run(stock, "verolan"), before)

    def test_what_follows_from_cards_in_the_bin_is_saved(self):
        clerk = self.clerk("PIERWSZY")
        self.invoice(clerk, "FB")
        bin_them = "UPDATE {} SET deleted = {} WHERE symbol = '{}';"
        for table, symbol in (("kontrah", "WIELBUD"), ("TowrNg", "FPU-0001")):
            self.server.run(bin_them.format(table, 1, symbol), "verolan")
            self.addCleanup(self.server.run, bin_them.format(table, 0, symbol), "verolan")
        self.correction(clerk, "KFB", "FB", 1, 8.01)
        clerk.within("CALL opng_E_Let('Apply', 'KFB', '', '')")
        # FPU-0001 has been there, and is on the list.
        clerk.within("CALL Opng_E_init('NEW', 'INW', '', '&rodzaj=39&zmagazynu=2&domagazynu=2', '')",
                     "CALL opng_E_LetInsertInwentaryzacja('Inwentaryzacja', 'INW', CURRENT_DATE, 2, 0, '', '', '', 'TRUE')",
                     "CALL opng_E_Let('Apply', 'INW', '', '')")
        clerk.begin("FG", 1, self.customer)
        with self.assertRaisesRegex(RuntimeError, "„WIELBUD” ktoś usunął"):
            clerk.within("CALL opng_E_Let('Apply', 'FG', '', '')")

    def test_of_a_save_and_a_merge_the_second_waits(self):
        clerk, other, merging = (self.clerk(name) for name in ("PIERWSZY", "DRUGI", "TRZECI"))
        clerk.within("INSERT INTO kontrah (GUID, Symbol, nazwa) VALUES ('ODCHODZI', 'ODCHODZI', 'A'), ('ZOSTAJE', 'ZOSTAJE', 'B')")
        self.begin_invoice(clerk, "FM", "ODCHODZI")
        other.ask("START TRANSACTION")
        other.ask("SELECT COUNT(*) FROM TowrNg g JOIN oppo_e e ON e.idntowr = g.GUID WHERE e.GUID = 'FM1' FOR UPDATE")
        saves = [self.waiting(clerk.within, "CALL opng_E_Let('Apply', 'FM', '', '')"),
                 self.waiting(merging.within, "CALL kelt_kontrah_tools('SCAL.guid', 'ODCHODZI', 'ZOSTAJE', '', '', '', '')")]
        other.ask("COMMIT")
        self.assertEqual([save() for save in saves], [[], []])
        self.assertEqual(self.server.run("SELECT KontrGUID FROM opng WHERE GUID = 'FM';", "verolan"), [["ZOSTAJE"]])

    def test_a_new_document_does_not_pass_to_another_with_the_name_of_the_former(self):
        clerk, merging = self.clerk("PIERWSZY"), self.clerk("DRUGI")
        clerk.within("INSERT INTO kontrah (GUID, Symbol, nazwa) VALUES ('ZNIKA', 'ZNIKA', 'A'), ('JEST', 'JEST', 'B')")
        self.begin_invoice(clerk, "FN", "ZNIKA")
        merging.within("CALL kelt_kontrah_tools('SCAL.guid', 'ZNIKA', 'JEST', '', '', '', '')")
        with self.assertRaisesRegex(RuntimeError, "„ZNIKA” ktoś usunął albo scalił"):
            clerk.within("CALL opng_E_Let('Apply', 'FN', '', '')")

    def test_of_two_corrections_the_second_knows_the_first(self):
        first, second = self.clerk("PIERWSZY"), self.clerk("DRUGI")
        self.invoice(first, "FA")
        self.correction(first, "KFA1", "FA", 1, 8.01)
        self.correction(second, "KFA2", "FA", 2, 7.99)
        first.ask("START TRANSACTION")
        first.apply("KFA1")
        save = self.waiting(second.within, "CALL opng_E_Let('Apply', 'KFA2', '', '')")
        first.ask("COMMIT")
        self.assertIn("Zacznij korektę od nowa", save())

    def test_the_first_numbers_of_a_year_are_drawn_at_once(self):
        clerks = [self.clerk(name) for name in ("PIERWSZY", "DRUGI", "TRZECI")]
        for number, clerk in enumerate(clerks):
            self.begin_invoice(clerk, f"FS{number}", self.customer, 2 * number)
            clerk.within(f"UPDATE opng_e SET datawystaw = MAKEDATE(YEAR(CURRENT_DATE) + 1, 2) WHERE GUID = 'FS{number}'")
        clerks[0].ask("START TRANSACTION")
        clerks[0].apply("FS0")
        saves = [self.waiting(clerks[number].within, f"CALL opng_E_Let('Apply', 'FS{number}', '', '')") for number in (1, 2)]
        clerks[0].ask("ROLLBACK")
        self.assertEqual([save() for save in saves], [[], []])
        numbers = self.server.run("SELECT LEFT(nrdokfin, 8) FROM opng WHERE GUID IN ('FS1', 'FS2') ORDER BY nrdokfin;", "verolan")
        self.assertEqual(numbers, [["FV/00001"], ["FV/00002"]])

    def test_the_first_numbers_of_a_counter_are_drawn_at_once(self):
        clerks = [self.clerk(name) for name in ("PIERWSZY", "DRUGI", "TRZECI")]
        draw = "CALL auto_num_tools('INC_NUM_TEXT', 'NRFVWEWN', 0, '', '', '', '', 2031, 1, '', '', '', '', '', '', '', @number, @text)"
        clerks[0].ask("START TRANSACTION")
        clerks[0].ask(draw)
        others = [self.waiting(clerk.within, draw, "SELECT @number") for clerk in clerks[1:]]
        clerks[0].ask("ROLLBACK")
        self.assertEqual(sorted(draw() for draw in others), [[["1"]], [["2"]]])

    def test_whoever_has_lost_his_buffer_is_told_so(self):
        first = self.clerk("PIERWSZY")
        self.invoice(first, "FZ")
        self.server.run("CALL _Buffer_Clear('FZ');", "verolan")  # as an invoice for this note does
        with self.assertRaisesRegex(RuntimeError, "nie jest już otwarty do edycji"):
            first.within("CALL opng_E_Let('CheckBeforeApply', 'FZ', 'PozycjeZerowe', '1')")


if __name__ == "__main__":
    unittest.main()
