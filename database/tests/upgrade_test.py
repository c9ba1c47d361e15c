#!/usr/bin/env python3
"""What a new company begins with reaches the older ones, too."""

import io
import re
import subprocess
import tarfile
import unittest

from support import DATABASE, ServerTest

# The first version with ready groups of rights.
FIRST = "2e67f65d"
# Keys and times that every company draws for itself.
OWN = ("guid", "alocaltime", "localetime", "localtime")


class Upgrade(ServerTest):
    def test_an_old_company_has_what_a_new_one_has(self):
        packed = subprocess.run(["git", "archive", FIRST, "database"], cwd=DATABASE.parent, capture_output=True)
        if packed.returncode:
            self.skipTest("this copy does not know its history")
        tarfile.open(fileobj=io.BytesIO(packed.stdout)).extractall(self.folder / "old")
        # Some releases of the server give these texts another collation than everything else has.
        for name in ("fixed/references.sql", "sample/addresses.sql"):
            script = self.folder / "old" / "database" / name
            script.write_text(re.sub(r"(varchar\(\d+\)) PATH", r"\1 COLLATE utf8mb4_polish_ci PATH", script.read_text()))
        self.load("--sample", "--no-account", "--database", "stara", sources=self.folder / "old" / "database")
        # It has gone on numbering by the common mask, but has never issued some kinds.
        self.server.run("DELETE FROM numdok WHERE Rodzaj NOT IN (1, 10);", "stara")
        # Whoever holds the workstations' account has thought of a right that no group may get.
        self.server.run("INSERT INTO uprawnienia_dict (miejsce) VALUES ('Obroty_tajne');", "stara")
        self.load("--sample", "--no-account", "--database", "stara")
        self.load("--sample", "--no-account", "--database", "nowa")
        for table, condition in (("operdoc", "TRUE"), ("operdoc_typy", "TRUE"), ("status", "TRUE"), ("crm_rodzaje", "TRUE"),
                                 ("sys_menu", "TRUE"), ("rep_obj_links", "TRUE"), ("rep_scenariusze", "TRUE"),
                                 ("uprawnienia_dict", "miejsce <> 'Obroty_tajne'"),
                                 ("uprawnienia", "osobaguid IN ('ALL', 'BIURO', 'TECHNOLOGIA', 'PRODUKCJA', 'PODGLAD')")):
            columns = ", ".join(f"`{name}`" for name, in self.server.run(
                f"SELECT COLUMN_NAME FROM information_schema.COLUMNS WHERE TABLE_SCHEMA = 'nowa' AND TABLE_NAME = '{table}' "
                f"AND COLUMN_NAME NOT IN {OWN} AND EXTRA NOT LIKE '%auto_increment%' ORDER BY ORDINAL_POSITION;"))
            rows = [sorted(self.server.run(f"SELECT {columns} FROM {table} WHERE {condition};", database))
                    for database in ("stara", "nowa")]
            with self.subTest(table):
                self.assertEqual(*rows)


if __name__ == "__main__":
    unittest.main()
