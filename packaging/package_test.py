#!/usr/bin/env python3
"""The package, unpacked where there is no checkout, founds a company, and a clerk logs in there: package_test.py BUILD_FOLDER."""

import os
import subprocess
import sys
import tempfile
import time
import unittest
from pathlib import Path

SAID = {"stdout": subprocess.PIPE, "stderr": subprocess.STDOUT, "text": True}


class Package(unittest.TestCase):
    def setUp(self):
        folder = tempfile.TemporaryDirectory()
        self.addCleanup(folder.cleanup)
        self.folder, self.root = Path(folder.name), Path(folder.name) / "root"
        self.environment = {name: os.environ[name] for name in ("PATH", "LANG") if name in os.environ} | {
            "HOME": folder.name, "XDG_RUNTIME_DIR": folder.name, "LC_ALL": "C.UTF-8"}

    def run_one(self, *command):
        ended = subprocess.run(command, cwd=self.folder, env=self.environment, stdin=subprocess.DEVNULL, **SAID)
        self.assertEqual(ended.returncode, 0, ended.stdout)
        return ended.stdout

    def start(self, *command):
        process = subprocess.Popen(command, cwd=self.folder, env=self.environment, stdin=subprocess.DEVNULL, **SAID)
        self.addCleanup(process.communicate)
        self.addCleanup(process.terminate)
        return process

    def test_a_clerk_logs_in(self):
        # What takes long is not what is tried here.
        self.run_one("cpack", "--config", BUILD / "package" / "CPackConfig.cmake", "-B", self.folder,
                     "-D", "CPACK_DEBIAN_PACKAGE_SHLIBDEPS=OFF", "-D", "CPACK_DEBIAN_COMPRESSION_TYPE=gzip")
        package, = self.folder.glob("*.deb")
        self.run_one("dpkg-deb", "--extract", package, self.root)

        server = self.root / "usr/lib/verolan/database/server"
        socket = self.run_one(server, "--fast", "start", self.folder / "data").strip()
        self.addCleanup(self.run_one, server, "stop", self.folder / "data")
        self.assertIn("założona", self.run_one(self.root / "usr/bin/verolan-load", "--socket", socket, "--sample"))
        administer = self.root / "usr/bin/verolan-admin", "--socket", socket
        self.assertIn("Brzezina", self.run_one(*administer, "firma"))

        screen = self.start("Xvfb", "-displayfd", "1", "-nolisten", "tcp", "-noreset")
        # It first complains of the numbers that others have taken.
        self.environment["DISPLAY"] = ":" + next(line.strip() for line in screen.stdout if line.strip().isdigit())
        self.start("openbox")
        program = self.start(self.root / "usr/bin/verolan")
        # It waits for somebody once it asks the server nothing more.
        self.wait(program, socket, "SELECT 1 FROM information_schema.PROCESSLIST WHERE USER = 'verolan' AND COMMAND = 'Sleep' AND TIME > 0")
        self.run_one("xdotool", "key", "ctrl+a", "type", "biuro")
        self.run_one("xdotool", "key", "Tab", "type", "Przyklad-2026")
        self.run_one("xdotool", "key", "Return")
        self.wait(program, socket, "SELECT 1 FROM _db_logons WHERE log_USER = 'biuro' AND state = 1")

        # The database knows both versions: whose it is, and who works with it.
        version = self.run_one("dpkg-deb", "--field", package, "Version")
        self.assertEqual(self.ask(socket, "SELECT log_APP_VER FROM _db_logons UNION SELECT `Value` FROM _db_globals "
                                          "WHERE `Key` = 'SCHEMA.Release'"), version)
        self.assertNotEqual(self.ask(socket, "SELECT `Value` FROM _db_globals WHERE `Key` = 'SCHEMA.Version'"), "0\n")

    def ask(self, socket, question):
        return self.run_one("mariadb", "--no-defaults", "--socket", socket, "verolan", "-Ne", question)

    def wait(self, program, socket, condition):
        until = time.monotonic() + 60
        while not self.ask(socket, condition):
            self.assertIsNone(program.poll(), program.poll() and program.stdout.read())
            self.assertLess(time.monotonic(), until, condition)
            time.sleep(0.1)


if __name__ == "__main__":
    BUILD = Path(sys.argv.pop()).resolve()
    unittest.main()
