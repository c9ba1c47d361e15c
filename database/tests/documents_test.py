#!/usr/bin/env python3
"""A document and its corrections belong together, whoever is at work on them at the same time."""

import threading
import time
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

    def within(self, *statements):
        for statement in ("START TRANSACTION", *statements, "COMMIT"):
            self.ask(statement)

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
        clerk.begin(key, 1, self.customer)
        clerk.change(key, "INSERT INTO oppo_e (GUID, idnoper, idnoperfin, rodzaj, LP, idntowr, ilosc, FullEditing, kurs)"
                          f" SELECT CONCAT('{key}', ROW_NUMBER() OVER (ORDER BY idn)), '{key}', '{key}', 1, idn, GUID, 1, 1, 1"
                          " FROM TowrNg WHERE usluga = 1 AND vat = 15 ORDER BY idn LIMIT 2")
        clerk.change(key, f"UPDATE oppo_e SET cenanet = 10.02, rabat = 0 WHERE idnoper = '{key}'")
        clerk.within(f"CALL opng_E_Let('Apply', '{key}', '', '')")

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

    def test_of_two_corrections_the_second_knows_the_first(self):
        first, second = self.clerk("PIERWSZY"), self.clerk("DRUGI")
        self.invoice(first, "FA")
        self.correction(first, "KFA1", "FA", 1, 8.01)
        self.correction(second, "KFA2", "FA", 2, 7.99)
        first.ask("START TRANSACTION")
        first.apply("KFA1")
        outcome = []

        def follow():
            try:
                outcome.append(second.within("CALL opng_E_Let('Apply', 'KFA2', '', '')"))
            except RuntimeError as error:
                outcome.append(str(error))

        waiting = threading.Thread(target=follow)
        waiting.start()
        time.sleep(0.5)
        self.assertEqual(outcome, [])  # it waits for the first
        first.ask("COMMIT")
        waiting.join()
        self.assertIn("Zacznij korektę od nowa", str(outcome[0]))

    def test_whoever_has_lost_his_buffer_is_told_so(self):
        first = self.clerk("PIERWSZY")
        self.invoice(first, "FZ")
        self.server.run("CALL _Buffer_Clear('FZ');", "verolan")  # as an invoice for this note does
        with self.assertRaisesRegex(RuntimeError, "nie jest już otwarty do edycji"):
            first.within("CALL opng_E_Let('CheckBeforeApply', 'FZ', 'PozycjeZerowe', '1')")


if __name__ == "__main__":
    unittest.main()
