#!/usr/bin/env python3
"""The sample company keeps the rules of the books."""

import unittest

from books import broken_rules
from support import ServerTest


class Books(ServerTest):
    def test_the_sample_company(self):
        self.load("--sample", "--no-account")
        self.assertEqual(broken_rules(self.server), {})
        self.server.run("UPDATE TowrPo SET ilosc = ilosc + 1 LIMIT 2;", "verolan")
        self.assertEqual({rule: len(rows) for rule, rows in broken_rules(self.server).items()},
                         {"Stock equals its movements.": 2,
                          "Stock is what is left of its deliveries or what its issues lack, never both, "
                          "in quantity and in value.": 2})

    def test_the_scaled_one(self):
        self.assertIn("założona", self.load("--scale", "2000", "--no-account", "--database", "duza"))
        self.assertEqual(broken_rules(self.server, "duza"), {})


if __name__ == "__main__":
    unittest.main()
