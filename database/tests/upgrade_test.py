#!/usr/bin/env python3
"""Companies that earlier versions founded are updated: they get what a new one begins with, and lose nothing of their own."""

import io
import re
import subprocess
import tarfile
import unittest

from books import broken_rules
from support import DATABASE, ServerTest, Workstation

# The first version with ready groups of rights.
FIRST = "2e67f65d"
# Before production orders stopped reserving what they bring, with the rights that the groups had then.
EARLIER = ("a1db26d3", "50c0ea14", "f99ea397")
INVOICE = "{D0000000-0000-4000-8000-000000000021}"
# Keys and times that every company draws for itself.
OWN = ("guid", "alocaltime", "localetime", "localtime")


class Upgrade(ServerTest):
    def found(self, version, database):
        """The sample company as that version had it."""
        packed = subprocess.run(["git", "archive", version, "database"], cwd=DATABASE.parent, capture_output=True)
        if packed.returncode:
            self.skipTest("this copy does not know its history")
        sources = self.folder / version / "database"
        tarfile.open(fileobj=io.BytesIO(packed.stdout)).extractall(sources.parent)
        # Some releases of the server give these texts another collation than everything else has.
        for name in ("fixed/references.sql", "sample/addresses.sql"):
            script = sources / name
            script.write_text(re.sub(r"(varchar\(\d+\)) PATH", r"\1 COLLATE utf8mb4_polish_ci PATH", script.read_text()))
        self.load("--sample", "--no-account", "--database", database, sources=sources)

    def test_an_old_company_has_what_a_new_one_has(self):
        self.found(FIRST, "stara")
        # It has gone on numbering by the common mask, but has never issued some kinds.
        self.server.run("DELETE FROM numdok WHERE Rodzaj NOT IN (1, 10);", "stara")
        # Whoever holds the workstations' account has thought of a right that no group may get.
        self.server.run("INSERT INTO uprawnienia_dict (miejsce) VALUES ('Obroty_tajne');", "stara")
        self.load("--sample", "--no-account", "--database", "stara")
        self.load("--sample", "--no-account", "--database", "nowa")
        for table, condition in (("operdoc", "TRUE"), ("operdoc_typy", "TRUE"), ("status", "TRUE"), ("crm_rodzaje", "TRUE"),
                                 ("sys_menu", "TRUE"), ("rep_obj_links", "TRUE"), ("rep_scenariusze", "TRUE"),
                                 ("uprawnienia_dict", "miejsce <> 'Obroty_tajne'"),
                                 # What a group could once see stays: an update takes no right away.
                                 ("uprawnienia", "osobaguid IN ('ALL', 'BIURO', 'TECHNOLOGIA', 'PRODUKCJA', 'PODGLAD') "
                                                 "AND miejsce <> 'PR_ZEST_Z05'")):
            columns = ", ".join(f"`{name}`" for name, in self.server.run(
                f"SELECT COLUMN_NAME FROM information_schema.COLUMNS WHERE TABLE_SCHEMA = 'nowa' AND TABLE_NAME = '{table}' "
                f"AND COLUMN_NAME NOT IN {OWN} AND EXTRA NOT LIKE '%auto_increment%' ORDER BY ORDINAL_POSITION;"))
            rows = [sorted(self.server.run(f"SELECT {columns} FROM {table} WHERE {condition};", database))
                    for database in ("stara", "nowa")]
            with self.subTest(table):
                self.assertEqual(*rows)

    def work(self, company):
        """What its people have done until the update."""
        self.server.run(f"""
            -- The sample had given a payment the key of an order.
            UPDATE rozrach SET idnoper = '{{1}}' WHERE idnoper IN (SELECT GUID FROM zmng);
            UPDATE rozrach SET idnoper2 = '{{1}}' WHERE idnoper2 IN (SELECT GUID FROM zmng);
            UPDATE opng SET GUID = '{{1}}' WHERE GUID IN (SELECT GUID FROM zmng);
            -- 12 pieces are going to be made.
            INSERT INTO zmpo (GUID, idnNG, wersja, rodzaj, MagTyp, reserve, idntowr, idnmagazyn, ilosc)
              SELECT '{{2}}', n.GUID, n.wersja, 73, 0, 1, s.idntowr, s.magazyn, 12
              FROM zmng n JOIN TowrPo s ON s.ilosc > 0 WHERE n.rodzaj = 73 AND n.deleted = 0 LIMIT 1;
            UPDATE TowrPo s JOIN zmpo p ON p.idntowr = s.idntowr AND p.idnmagazyn = s.magazyn
              SET s.zamowiono = s.zamowiono + p.ilosc, s.zarezerwowano = s.zarezerwowano + p.ilosc WHERE p.GUID = '{{2}}';
            -- A supplier has invoiced a delivery whose goods bear duty.
            CREATE TEMPORARY TABLE t_invoice SELECT * FROM opng WHERE rodzaj = 12 AND deleted = 0 LIMIT 1;
            CREATE TEMPORARY TABLE t_vat SELECT v.* FROM opng_vat v JOIN t_invoice t ON t.GUID = v.idnoper;
            UPDATE opng n JOIN t_invoice t USING (GUID) SET n.blokada_przeliczenia_tab_vat = 1;
            UPDATE oppo p JOIN t_invoice t ON t.GUID = p.idnoper SET p.idnWZ = '{{3}}', p.idnoperfin = '{{3}}', p.WartClo = 1;
            UPDATE t_invoice SET idn = 0, GUID = '{{3}}', rodzaj = 5, grupaoper = 1, FVRUdoWZ = 1, blokada_przeliczenia_tab_vat = 1;
            UPDATE t_vat SET idnoper = '{{3}}';
            INSERT INTO opng SELECT * FROM t_invoice;
            INSERT INTO opng_vat SELECT * FROM t_vat;
            """, company)
        self.server.run(f"UPDATE opng SET Calc_Ver = 3, kolumnaKPR = 7 WHERE GUID = '{INVOICE}';", company)  # as its editor does now
        # An administrator allows less than the groups had.
        for group, right, level in (("BIURO", "Tesmar_Spedycja_NDE", "4"), ("PRODUKCJA", "zmng|poziom", "1")):
            subprocess.run([self.folder / company / "database" / "admin", "--socket", self.socket, "--settings", self.folder / "settings",
                            "--database", company, "prawo", group, right, level], check=True, capture_output=True)
        # Somebody's program ends in the middle of an invoice.
        clerk = self.clerk(company)
        clerk.ask(f"CALL Opng_E_init('EDIT', '{INVOICE}', '', '', '')")
        clerk.ask(f"CALL _ng_e_rec_do('Need.Update', '{INVOICE}', '', '')")
        clerk.ask(f"UPDATE opng_e SET uwagi = 'przed aktualizacją' WHERE GUID = '{INVOICE}'")
        clerk.close()

    def go_on(self, company):
        """The clerk saves the invoice that was left open, though the company has got a column of its own."""
        self.server.run("ALTER TABLE opng ADD nasza int DEFAULT 5; ALTER TABLE oppo ADD nasza int DEFAULT 5;", company)
        clerk = self.clerk(company)
        clerk.ask(f"CALL Opng_E_init('Check.before.handle', '{INVOICE}', '', '', '')")
        (question, *_), = clerk.ask(f"CALL _ng_e_rec_msg_select('', '{INVOICE}', 'handle.init', '')")
        self.assertIn("Czy zapisać je teraz?", question)
        clerk.ask(f"CALL Opng_E_init('EDIT', '{INVOICE}', '', '', '')")
        for statement in ("START TRANSACTION", f"CALL opng_E_Let('Apply', '{INVOICE}', '', '')", "COMMIT"):
            clerk.ask(statement)
        self.assertEqual(clerk.ask(f"SELECT uwagi, nasza FROM opng WHERE GUID = '{INVOICE}'"), [["przed aktualizacją", "5"]])
        clerk.close()

    def clerk(self, company):
        clerk = Workstation(self.server, company)
        self.addCleanup(clerk.close)
        clerk.ask("SET @session.CurrOsobaGUID = '{10000000-0000-4000-8000-000000000002}', @SYSTEM.Client.Session.GUID = UUID()")
        return clerk

    def possessions(self, company):
        """Rows, prices and rights."""
        return self.server.run("""
            SELECT 'price', GUID, cenaewid, cenazkpnet, cena_minimalna FROM TowrNg;
            SELECT 'price', c.* FROM cennik c;
            SELECT 'right', osobaguid, miejsce, poziom FROM uprawnienia
              WHERE (osobaguid, miejsce) IN (('BIURO', 'Tesmar_Spedycja_NDE'), ('PRODUKCJA', 'zmng|poziom'));
            SELECT 'rows', (SELECT COUNT(*) FROM opng), (SELECT COUNT(*) FROM oppo), (SELECT COUNT(*) FROM rozrach),
                   (SELECT COUNT(*) FROM zmng), (SELECT COUNT(*) FROM kontrah), (SELECT COUNT(*) FROM pr_tob);
            """, company)

    def test_a_company_loses_nothing(self):
        for version in EARLIER:
            with self.subTest(version):
                self.found(version, version)
                self.work(version)
                before = self.possessions(version)
                rules = self.folder / version / "database" / "tests" / "books.py"
                self.assertEqual(subprocess.run([rules, self.socket, version], capture_output=True, text=True).stdout, "")
                # The update of one day gave both rights back.
                self.server.run("""
                    UPDATE uprawnienia SET poziom = IF(poziom = 4, 5, 4)
                    WHERE (osobaguid, miejsce) IN (('BIURO', 'Tesmar_Spedycja_NDE'), ('PRODUKCJA', 'zmng|poziom'))
                      AND EXISTS (SELECT 1 FROM _db_loaded WHERE name = '2026-12-28-older-companies-have-what-new-ones-begin-with');
                    """, version)
                self.load("--no-account", "--database", version)
                self.assertEqual(self.possessions(version), before)
                self.assertEqual(broken_rules(self.server, version), {})
                taxed = ("SELECT DISTINCT koszt_nabycia, WartClo, wartvat - ROUND((wartnet - 1) * 0.23, 2), wartbrt - wartnet - wartvat"
                         " FROM oppo WHERE idnWZ = '{3}';")
                self.assertEqual(self.server.run(taxed, version), [["1.0000", "0.0000", "0.0000", "0.0000"]])
                self.go_on(version)


if __name__ == "__main__":
    unittest.main()
