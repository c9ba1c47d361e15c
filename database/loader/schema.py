"""The database as the files beside the loader describe it: how it is made, and how an older one becomes it."""

import contextlib
import hashlib
import re
import time
from pathlib import Path

from .administrator import first_administrator
from .client import LoadError, ServerError, quoted
from .upgrade import CannotGrow, changes

HERE = Path(__file__).resolve().parent.parent
VERSION = int((HERE / "version").read_text())
# A database that carries this remark was never finished and holds nobody's work.
UNFINISHED = "w trakcie zakładania"


def files(*folders):
    return [file for folder in folders for file in sorted((HERE / folder).rglob("*.sql"))]


def read(*folders):
    return "\n".join(file.read_text() for file in files(*folders))


def show_tables(names):
    return "".join(f"SHOW CREATE TABLE `{name}`;\n" for name in names)


def plain(create):
    return create.replace("CREATE TEMPORARY TABLE", "CREATE TABLE", 1) + ";"


def transaction(rows):
    """Rows that are written together; 0 is a real key among them, not a wish for the next number."""
    return ("SET @mode = @@sql_mode, SESSION sql_mode = CONCAT(@@sql_mode, ',NO_AUTO_VALUE_ON_ZERO'); START TRANSACTION;"
            f" {rows}COMMIT; SET SESSION sql_mode = @mode;\n")


def digest(paths, *more):
    """Changes with every change of the files."""
    contents = hashlib.sha256(repr(more).encode())
    for path in paths:
        contents.update(path.name.encode() + b"\0" + path.read_bytes())
    return contents.hexdigest()


class Loader:
    """Brings one database of one server to the state that the files beside this program describe."""

    def __init__(self, server, options, definer):
        self.server, self.options, self.name, self.definer = server, options, options.database, definer
        self.schema_digest = digest(files("tables", "fixed", "routines", "views"), VERSION, self.definer)
        self.sample_digest = digest(files("sample"), options.scale)

    def load(self):
        state = self.state()
        if self.is_current(state):
            print(f"Baza {self.name} jest aktualna.")
            return
        started = time.monotonic()
        with Turn(self.server, self.name):
            state = self.state()
            if state is None:
                self.create()
                done = "założona"
            elif not self.is_current(state):
                self.upgrade(state)
                done = "doprowadzona do bieżącej postaci"
            else:
                done = "aktualna"
        print(f"Baza {self.name} {done} ({time.monotonic() - started:.1f} s).".replace(".", ",", 1))

    def state(self):
        """The stored digests and version; None when there is no database yet, or only a half-made one."""
        name = quoted(self.name)
        (remark,), (tables,), (ours,) = self.server.run(
            f"SELECT IFNULL(MAX(SCHEMA_COMMENT), '') FROM information_schema.SCHEMATA WHERE SCHEMA_NAME = {name};"
            f"SELECT COUNT(*) FROM information_schema.TABLES WHERE TABLE_SCHEMA = {name};"
            f"SELECT COUNT(*) FROM information_schema.TABLES WHERE TABLE_SCHEMA = {name} AND TABLE_NAME = '_db_globals';")
        if tables == "0" or remark == UNFINISHED:
            return None
        rows = ours != "0" and self.server.run(
            "SELECT `Key`, `Value` FROM _db_globals WHERE `Key` LIKE 'SCHEMA.%' OR `Key` LIKE 'SAMPLE.%';", self.name)
        if not rows:
            raise LoadError(f"Baza {self.name} nie jest bazą tego programu. Podaj inną nazwę (--database).")
        return dict(rows)

    def is_current(self, state):
        return (state is not None and state["SCHEMA.Digest"] == self.schema_digest
                and (not self.options.sample or state.get("SAMPLE.Digest") == self.sample_digest))

    def create(self):
        """A new database, whole or not at all."""
        owner = "" if self.options.sample else transaction(first_administrator())
        drop = f"DROP DATABASE IF EXISTS {self.name};"
        try:
            self.server.run(f"{drop} CREATE DATABASE {self.name} CHARACTER SET utf8mb4 COLLATE utf8mb4_polish_ci "
                            f"COMMENT {quoted(UNFINISHED)};")
            self.run_files(("tables", "fixed", "routines", "views"), self.rows() + owner)
            if self.options.scale:
                self.server.run("\n".join(self.table_changes()), self.name)
            self.server.run(f"ALTER DATABASE {self.name} COMMENT '';")
        except BaseException:
            with contextlib.suppress(ServerError):
                self.server.run(drop)
            raise

    def upgrade(self, state):
        if int(state["SCHEMA.Version"]) > VERSION:
            raise LoadError(f"Baza {self.name} jest nowsza niż ten program. Zainstaluj nowszy program.")
        if self.options.sample and "SAMPLE.Digest" not in state:
            raise LoadError(f"Baza {self.name} należy do firmy; firmy przykładowej do niej nie dodam.")
        self.server.run("SET lock_wait_timeout = 60;\n" + "\n".join(self.table_changes()), self.name)
        self.run_files(("fixed", "routines", "views"), self.rows())

    def table_changes(self):
        """Compares the tables with what the files make of them, as temporary tables that cost the server little."""
        wanted = re.sub(r"^CREATE TABLE", "CREATE TEMPORARY TABLE", read("tables"), flags=re.M)
        names = re.findall(r"^CREATE TEMPORARY TABLE `?(\w+)", wanted.lower(), re.M | re.I)
        want = dict(self.server.run(wanted + show_tables(names), self.name))
        names = self.server.run("SELECT TABLE_NAME FROM information_schema.TABLES WHERE TABLE_TYPE = 'BASE TABLE' "
                                f"AND TABLE_SCHEMA = {quoted(self.name)};")
        have = dict(self.server.run(show_tables(name for (name,) in names), self.name))
        # Positions of closed years stand in copies of the table of open ones.
        years = {name: want["oppo"] for name in have if re.fullmatch(r"oppo\d{4}", name)}
        try:
            return [statement for name, create in {**want, **years}.items()
                    for statement in (changes(name, have[name], create) if name in have else [plain(create)])]
        except CannotGrow as reason:
            raise LoadError(f"Kolumny nie da się zmienić bez utraty danych: {reason}") from None

    def rows(self):
        """What is written last: the sample company and the state that the next run and the program read."""
        stored = {"SCHEMA.Version": str(VERSION), "SCHEMA.Digest": self.schema_digest}
        company = ""
        if self.options.sample:
            stored["SAMPLE.Digest"] = self.sample_digest
            company = f"SET @sample_scale = {self.options.scale};\n" + read("sample")
        values = ", ".join(f"({quoted(key)}, {quoted(value)})" for key, value in stored.items())
        return transaction(f"{company}\nREPLACE INTO _db_globals (`Key`, `Value`) VALUES {values};\n")

    def run_files(self, folders, last):
        """Sends whole folders at once, and some rows after them; a mistake is named by its file and line."""
        script, starts = "", []
        for folder in folders:
            part = ""
            for file in files(folder):
                starts.append((script.count("\n") + part.count("\n") + 1, file))
                part += self.defined(self.light(file)) + "\n"
            script += transaction(part) if folder == "fixed" else part
        starts.append((script.count("\n") + 1, "firma przykładowa"))
        try:
            self.server.run(script + last, self.name)
        except ServerError as error:
            line = re.search(r"at line (\d+)", str(error))
            if line:
                start, file = max(start for start in starts if start[0] < int(line.group(1)))
                error.args = (f"{error}\n({file}, wiersz {int(line.group(1)) - start})",)
            raise

    def light(self, file):
        """The file; tables that get rows by the hundred thousand get their indexes afterwards, which is much faster."""
        heavy = self.options.scale and file.parent.name == "tables" and file.stem in ("goods", "prices")
        return re.sub(r",\n  (UNIQUE )?KEY .*?(?=,?\n)", "", file.read_text()) if heavy else file.read_text()

    def defined(self, sql):
        """Routines, triggers and views belong to the program's account, not to whoever runs this program."""
        if not self.definer:
            return sql
        return re.sub(r"^CREATE OR REPLACE (?=PROCEDURE|FUNCTION|TRIGGER|VIEW|EVENT)",
                      f"CREATE OR REPLACE DEFINER = {self.definer} ", sql, flags=re.M)


class Turn:
    """Lets one loader at a time work on a database."""

    def __init__(self, server, name):
        self.server, self.name = server, name

    def __enter__(self):
        self.client = self.server.client()
        self.client.stdin.write(f"SELECT GET_LOCK({quoted('load ' + self.name)}, 600);\n")
        self.client.stdin.flush()
        if self.client.stdout.readline().strip() != "1":
            raise LoadError(f"Bazę {self.name} zmienia właśnie inny program.")

    def __exit__(self, *_):
        self.client.communicate()
