#!/usr/bin/env python3
"""The private server as people meet it: started, crashed, started again, in folders of every kind."""

import os
import signal
import stat
import subprocess
import tempfile
import unittest
from pathlib import Path

SERVER = Path(__file__).resolve().parents[1] / "server"


def server(action, folder):
    return subprocess.run([SERVER, "--fast", action, folder], capture_output=True, text=True)


class PrivateServer(unittest.TestCase):
    def setUp(self):
        parent = tempfile.TemporaryDirectory()
        self.addCleanup(parent.cleanup)
        self.folder = Path(parent.name, "moje dane")
        self.addCleanup(lambda: server("stop", self.folder))

    def start(self):
        started = server("start", self.folder)
        self.assertEqual((started.returncode, started.stderr), (0, ""))
        return started.stdout.strip()

    def ask(self, socket, statement):
        return subprocess.run(["mariadb", "--no-defaults", "-NS", socket, "-e", statement],
                              capture_output=True, text=True, check=True).stdout.strip()

    def test_rows_outlive_a_crash(self):
        socket = self.start()
        self.ask(socket, "CREATE DATABASE d; CREATE TABLE d.t (x INT); INSERT INTO d.t VALUES (7)")
        self.assertEqual(self.start(), socket)
        os.kill(int((self.folder / "server.pid").read_text()), signal.SIGKILL)
        self.assertEqual(self.ask(self.start(), "SELECT x FROM d.t"), "7")
        self.assertEqual(server("status", self.folder).returncode, 0)
        server("stop", self.folder)
        self.assertEqual(server("status", self.folder).stderr, "Serwer nie działa.\n")

    def test_nobody_else_gets_in(self):
        # The name is too long for a socket, which then stands elsewhere.
        self.folder = self.folder / ("długa nazwa " * 10)
        socket = self.start()
        self.assertEqual(self.ask(socket, "SELECT @@skip_networking"), "1")
        for folder in self.folder, Path(socket).parent:
            self.assertEqual(stat.S_IMODE(folder.stat().st_mode), 0o700)
        server("stop", self.folder)
        self.assertFalse(Path(socket).parent.exists())

    def test_failures_are_explained(self):
        self.folder.mkdir(mode=0o700)
        (self.folder / "data").mkdir()
        (self.folder / "data" / "ibdata1").write_text("to nie są dane serwera")
        started = server("start", self.folder)
        self.assertNotEqual(started.returncode, 0)
        self.assertIn("Serwer bazy danych nie wystartował.\n", started.stderr)

    @unittest.skipUnless(os.getuid() == 0, "only root can give folders away")
    def test_the_folder_of_somebody_else(self):
        self.folder.mkdir()
        os.chown(self.folder, 65534, 65534)
        self.assertIn("należy do innego użytkownika", server("start", self.folder).stderr)


if __name__ == "__main__":
    unittest.main()
