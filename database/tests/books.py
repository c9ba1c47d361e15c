#!/usr/bin/env python3
"""Checks the rules of the books: books.py SOCKET [DATABASE].

A rule is a remark that states it and a SELECT that answers the rows which break it; an empty line parts two rules."""

import os
import pwd
import re
import sys
from pathlib import Path

sys.dont_write_bytecode = True
sys.path.insert(0, str(Path(__file__).resolve().parents[1]))
from loader.client import Server, quoted  # noqa: E402

RULE = "--rule--"


def broken_rules(server, database="verolan"):
    """The rows that break a rule, by the rule's words."""
    script = ""
    for file in sorted(Path(__file__).resolve().with_name("books").rglob("*.sql")):
        for rule in re.split(r"\n\n+(?=--)", file.read_text(encoding="utf-8")):
            words = " ".join(re.findall(r"^-- (.*)", rule, re.M))
            script += f"SELECT '{RULE}', {quoted(words)};\n{rule}\n"
    broken = {}
    for row in server.run(script, database):
        if row[0] == RULE:
            words = row[1]
        else:
            broken.setdefault(words, []).append(row)
    return broken


if __name__ == "__main__":
    found = broken_rules(Server({"socket": sys.argv[1]}, pwd.getpwuid(os.getuid()).pw_name), *sys.argv[2:])
    for rule, rows in found.items():
        print(f"{rule} Broken by {len(rows)}:", *("  " + " | ".join(row) for row in rows[:10]), sep="\n")
    sys.exit(bool(found))
