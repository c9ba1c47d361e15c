"""A private server for the tests of the loader and the routines, and conversations with it."""

import os
import pwd
import subprocess
import sys
import tempfile
import threading
import time
import unittest
from pathlib import Path

DATABASE = Path(__file__).resolve().parents[1]
sys.dont_write_bytecode = True
sys.path.insert(0, str(DATABASE))
from loader.account import NAME, Account  # noqa: E402
from loader.client import Server, unescaped  # noqa: E402


class ServerTest(unittest.TestCase):
    """Tests of one class share a server."""

    @classmethod
    def setUpClass(cls):
        parent = tempfile.TemporaryDirectory()
        cls.addClassCleanup(parent.cleanup)
        cls.folder = Path(parent.name)
        cls.socket = cls.start_server(cls.folder / "server", "--fast")
        cls.server = Server({"socket": cls.socket}, pwd.getpwuid(os.getuid()).pw_name)

    @classmethod
    def start_server(cls, folder, *options):
        program = DATABASE / "server"
        cls.addClassCleanup(subprocess.run, [program, "stop", folder])
        started = subprocess.run([program, *options, "start", folder], capture_output=True, text=True, check=True)
        return started.stdout.strip()

    @classmethod
    def load_sample(cls):
        """The sample company; cls.account is then the server as workstations know it."""
        cls().load("--sample")
        cls.account = Server(cls.server.place, NAME, Account(cls.server, cls.folder / "settings").stored_password())

    def load(self, *options, socket=None, sources=DATABASE):
        """Runs the loader; gives what it says, or what it complains of."""
        command = [sources / "load", "--socket", socket or self.socket, "--settings", self.folder / "settings", *options]
        ended = subprocess.run(command, capture_output=True, text=True, stdin=subprocess.DEVNULL)
        self.assertEqual(ended.returncode == 0, ended.stderr == "", ended)
        return ended.stdout + ended.stderr

    def waiting(self, work, *arguments):
        """Somebody begins this and has to wait for others. The result gives what he hears when he may go on."""
        locked = "SELECT COUNT(*) FROM information_schema.INNODB_TRX WHERE trx_state = 'LOCK WAIT';"
        heard = []

        def run():
            try:
                heard.append(work(*arguments))
            except RuntimeError as refusal:
                heard.append(str(refusal))

        before = self.server.run(locked)
        thread = threading.Thread(target=run)
        thread.start()
        while self.server.run(locked) == before:
            self.assertTrue(thread.is_alive(), heard)
            time.sleep(0.15)  # who asks again within 0.1 s is told the same as before

        def end():
            thread.join()
            return heard[0]
        return end


class Workstation:
    """One connection that stays open, as that of a running program."""

    END = "--end--"

    def __init__(self, server, database="verolan"):
        self.client = server.client(database)
        self.ask("SET NAMES utf8mb4 COLLATE utf8mb4_polish_ci")

    def ask(self, statement):
        """The rows that the statement answers with."""
        self.client.stdin.write(f"{statement};\nSELECT '{self.END}';\n")
        self.client.stdin.flush()
        rows = []
        for line in iter(self.client.stdout.readline, self.END + "\n"):
            if not line:
                raise RuntimeError(self.client.stderr.read())
            rows.append([unescaped(cell) for cell in line[:-1].split("\t")])
        return rows

    def within(self, *statements):
        """One transaction; gives the last answer."""
        for statement in ("START TRANSACTION", *statements):
            answer = self.ask(statement)
        self.ask("COMMIT")
        return answer

    def close(self):
        self.client.communicate()
