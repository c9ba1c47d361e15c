"""The database as the files beside the loader describe it: how it is made, and how an older one becomes it."""

import atexit
import contextlib
import re
import sys
import time

from . import sources
from .administrator import first_administrator
from .client import DEADLOCK, LoadError, ServerError, quoted
from .fixed_rows import given_once
from .privileges import OURS, YEAR, Privileges, definer
from .sources import definitions, files, text
from .upgrade import CannotGrow, changes, parts

# A database that carries this remark was never finished and holds nobody's work.
UNFINISHED = "w trakcie zakładania"
# Rows that are written together; 0 is a real key among them, not a wish for the next number.
BEGIN = "SET SESSION sql_mode = CONCAT(@@sql_mode, ',NO_AUTO_VALUE_ON_ZERO'); START TRANSACTION;"


def show_tables(names):
    return "".join(f"SHOW CREATE TABLE `{name}`;\n" for name in names)


def plain(create):
    return create.replace("CREATE TEMPORARY TABLE", "CREATE TABLE", 1) + ";"


def noted(kind, names):
    """Writes down what has been brought into the database."""
    rows = ", ".join(f"('{kind}', {quoted(name)})" for name in names)
    return f"INSERT IGNORE INTO _db_loaded (kind, name) VALUES {rows};" if rows else ""


def noted_keys(tables):
    keys = (f"{table}.{key}" for table, create in tables.items() for key in parts(create)[1])
    return "DELETE FROM _db_loaded WHERE kind = 'key';" + noted("key", keys)


def move_name(file):
    """One may get another turn without running again."""
    return file.stem.removesuffix(".before")


def with_definers(file):
    """Routines, triggers and views belong to the program, not to whoever runs the loader."""
    def owned(head):
        owner = definer(definitions()[head.group(2), head.group(3).lower()])
        return head.group().replace(f" {head.group(2)} ", f" DEFINER = {owner} {head.group(2)} ", 1)
    return sources.CREATE.sub(owned, text(file))


class Loader:
    """Brings one database of one server to the state that the files beside this program describe."""

    def __init__(self, server, options, workstations):
        self.server, self.options, self.name = server, options, options.database
        self.privileges = Privileges(server, self.name, workstations)
        self.schema_digest = sources.digest(sources.SCHEMA)
        self.sample_digest = sources.digest(["sample", "history"], options.scale)

    def load(self):
        if self.is_current(self.state()):
            # A database that has come back from a backup is current, but nobody may use it yet.
            self.privileges.set()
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
                self.privileges.set()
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
        self.refuse_half_a_copy(dict(rows).get("SCHEMA.Digest"))
        return dict(rows)

    def refuse_half_a_copy(self, digest):
        """A dump brings the digest and the notes of what there was with its first tables, and what views are at its end; until
        then they are stand-ins that read no table."""
        here = f"TABLE_SCHEMA = {quoted(self.name)}"
        last = max(name for kind, name in definitions() if kind == "VIEW")
        there = {name for (name,) in self.server.run(
            f"SELECT TABLE_NAME FROM information_schema.TABLES WHERE {here};"
            f"SELECT 'stand-in' FROM information_schema.VIEWS WHERE {here} AND TABLE_NAME = '{last}' "
            "AND VIEW_DEFINITION NOT LIKE '% from %';")}
        ours = {name for kind, name in definitions() if kind == "TABLE"}
        known = ours if digest == self.schema_digest else {key.partition(".")[0] for key in self.noted("key")} \
            if "_db_loaded" in there else set()
        missing = sorted(ours & known - there)
        if missing or "stand-in" in there:
            # Without them a new server reads no copy to its end.
            self.privileges.make_definers()
            raise LoadError(f"Kopia bazy {self.name} nie została wczytana do końca. Wczytaj ją jeszcze raz."
                            + (f" Brakuje tabel: {', '.join(missing)}." if missing else ""))

    def is_current(self, state):
        return (state is not None and state["SCHEMA.Digest"] == self.schema_digest
                and (not self.options.sample or state.get("SAMPLE.Digest") == self.sample_digest))

    def create(self):
        """A new database, whole or not at all."""
        owner = "" if self.options.sample else first_administrator()
        drop = f"DROP DATABASE IF EXISTS {self.name};"
        try:
            self.server.run(f"{drop} CREATE DATABASE {self.name} CHARACTER SET utf8mb4 COLLATE utf8mb4_polish_ci "
                            f"COMMENT {quoted(UNFINISHED)};")
            self.run([(file, self.light(file)) for file in files("tables")])
            self.define_routines()
            self.write_fixed()
            self.write_state(owner + noted("move", map(move_name, files("moves"))))
            if self.options.scale:
                self.change_tables()
            else:
                self.server.run(noted_keys(self.tables()), self.name)
            self.value()
            if self.options.scale:
                self.run([(None, f"SET @sample_scale = {self.options.scale};"), *((file, text(file)) for file in files("history"))])
            self.server.run(f"ALTER DATABASE {self.name} COMMENT '';")
        except BaseException:
            with contextlib.suppress(ServerError):
                self.server.run(drop)
            raise

    def upgrade(self, state):
        """The digest is written last, so the next run takes up an upgrade that was broken off."""
        version = sources.version()
        if int(state["SCHEMA.Version"]) > version and not self.options.older:
            raise LoadError(f"Baza {self.name} jest nowsza niż ten program. Zainstaluj nowszy program albo, jeśli baza "
                            "ma wrócić do jego starszych procedur, dodaj --older.")
        if self.options.sample and "SAMPLE.Digest" not in state:
            raise LoadError(f"Baza {self.name} należy do firmy; firmy przykładowej do niej nie dodam.")
        self.close_to_people(state)
        atexit.register(self.tell_closed)  # after whatever else is said of the end
        notes = definitions()["TABLE", "_db_loaded"].text
        self.server.run(notes.replace("CREATE TABLE", "CREATE TABLE IF NOT EXISTS", 1), self.name)
        self.carry_unsaved("stan = @buffer.state", "'update'")
        self.move_data(before=True)
        self.change_tables()
        self.drop_retired()
        self.define_routines()
        self.carry_unsaved("stan = 'update'", "@buffer.state")
        self.write_fixed()
        self.move_data(before=False)
        self.write_state()
        self.value()
        atexit.unregister(self.tell_closed)
        self.tell_twins()

    def tell_closed(self):
        print(f"Baza {self.name} jest w trakcie zmiany i nikt nie może w niej pracować. Uruchom verolan-load ponownie.",
              file=sys.stderr)

    def tell_twins(self):
        """Kinds that had drawn numbers by one mask before each got its own keep it."""
        twins = self.server.run("""
            SELECT GROUP_CONCAT(nazwa ORDER BY rodzaj SEPARATOR ', ') FROM operdoc WHERE valid AND _Number_Column(rodzaj) <> ''
              AND mask <> '' AND rodzaj_op_numeracji IN (SELECT Rodzaj FROM numdok)
            GROUP BY _Number_Column(rodzaj), mask HAVING COUNT(DISTINCT rodzaj_op_numeracji) > 1;""", self.name)
        for names, in twins:
            print(f"Ten sam numer mogą dostać dokumenty: {names}. Maski zmienia polecenie „verolan-admin numer”.")

    def close_to_people(self, state):
        """Without a digest no program starts or comes back, until the new one is written."""
        digest = "UPDATE _db_globals SET `Value` = {} WHERE `Key` = 'SCHEMA.Digest';"
        self.server.run(digest.format("''"), self.name)
        try:
            self.wait_for_people()
        except BaseException:
            self.server.run(digest.format(quoted(state["SCHEMA.Digest"])), self.name)
            raise

    def wait_for_people(self):
        """Running programs know the old tables, and their saves and ours would undo each other. The server lists somebody
        who is in the middle of a save under the account of the routine that runs for him."""
        for _ in range(50):  # one that has just been closed
            hosts = self.server.run(f"""
                SELECT DISTINCT SUBSTRING_INDEX(HOST, ':', 1) FROM information_schema.PROCESSLIST
                  WHERE USER IN {OURS} AND DB = {quoted(self.name)} ORDER BY 1;""")
            if not hosts:
                return
            time.sleep(0.1)
        raise LoadError(f"Z bazy {self.name} korzysta jeszcze program na stanowiskach: {', '.join(host for host, in hosts)}. "
                        "Zamknij go wszędzie i spróbuj ponownie.")

    def run_whole(self, pieces):
        """A transaction that the server has undone, because somebody has begun to work meanwhile, is sent again."""
        for last in (False, False, True):
            try:
                return self.run(pieces)
            except ServerError as error:
                if error.code != DEADLOCK or last:
                    raise

    def run(self, pieces):
        """Sends files at once, each as its path and text; a mistake is named by its file and line."""
        starts, line = [], 1
        for file, sql in pieces:
            starts.append((line, file))
            line += sql.count("\n") + 1
        try:
            self.server.run("SET lock_wait_timeout = 60; " + "\n".join(sql for _, sql in pieces), self.name)
        except ServerError as error:
            line = int((re.search(r"at line (\d+)", str(error)) or [0, 0])[1])
            # A server that has gone away is noticed at the first line, before any file.
            start, file = max((start for start in starts if start[0] < line), default=(0, None), key=lambda start: start[0])
            if file:
                error.args = (f"{error}\n({file}, wiersz {line - start})",)
            raise

    def noted(self, kind):
        return {name for (name,) in self.server.run(f"SELECT name FROM _db_loaded WHERE kind = '{kind}';", self.name)}

    def light(self, file):
        """The file; tables that get rows by the hundred thousand get their plain indexes afterwards: much faster."""
        heavy = self.options.scale and file.stem in ("goods", "prices")
        return re.sub(r",\n  KEY .*?(?=,?\n)", "", text(file)) if heavy else text(file)

    def tables(self):
        names = self.server.run("SELECT TABLE_NAME FROM information_schema.TABLES WHERE TABLE_TYPE = 'BASE TABLE' "
                                f"AND TABLE_SCHEMA = {quoted(self.name)};")
        return dict(self.server.run(show_tables(name for (name,) in names), self.name))

    def change_tables(self):
        """Compares the tables with what the files make of them, as temporary tables that cost the server little."""
        wanted = re.sub(r"^CREATE TABLE", "CREATE TEMPORARY TABLE", "\n".join(map(text, files("tables"))), flags=re.M)
        names = [name for kind, name in definitions() if kind == "TABLE"]
        want, have = dict(self.server.run(wanted + show_tables(names), self.name)), self.tables()
        want.update({name: want["oppo"] for name in have if YEAR.fullmatch(name)})
        ours = self.noted("key")
        try:
            statements = [statement for name, create in want.items()
                          for statement in (changes(name, have[name], create, ours) if name in have else [plain(create)])]
        except CannotGrow as reason:
            raise LoadError(f"Kolumny nie da się zmienić bez utraty danych: {reason}") from None
        self.run([(None, "\n".join(statements) + noted_keys(want))])

    def drop_retired(self):
        """Routines, triggers, views and events of the program that its files no longer know."""
        here = f"= {quoted(self.name)} AND SUBSTRING_INDEX(DEFINER, '@', 1) IN {OURS}"
        found = self.server.run(f"""
            SELECT ROUTINE_TYPE, ROUTINE_NAME FROM information_schema.ROUTINES WHERE ROUTINE_SCHEMA {here};
            SELECT 'TRIGGER', TRIGGER_NAME FROM information_schema.TRIGGERS WHERE TRIGGER_SCHEMA {here};
            SELECT 'VIEW', TABLE_NAME FROM information_schema.VIEWS WHERE TABLE_SCHEMA {here};
            SELECT 'EVENT', EVENT_NAME FROM information_schema.EVENTS WHERE EVENT_SCHEMA {here};""")
        # Names of triggers alone tell capitals from small letters.
        triggers = {trigger.name for trigger in definitions().values() if trigger.kind == "TRIGGER"}
        self.run([(None, f"DROP {kind} `{name.replace('`', '``')}`;") for kind, name in found
                  if (name not in triggers if kind == "TRIGGER" else (kind, name.lower()) not in definitions())])

    def define_routines(self):
        self.privileges.make_definers()
        self.run([(file, with_definers(file)) for file in files("routines") + files("views")])
        self.privileges.set()

    def carry_unsaved(self, condition, state):
        """What was left unsaved in a document can be saved as long as the stored one is the same. The digest that tells so
        changes with its columns, so it is taken anew for those where it was right."""
        if self.server.run("SELECT 1 FROM information_schema.ROUTINES WHERE ROUTINE_NAME = '_Document_State' "
                           f"AND ROUTINE_SCHEMA = {quoted(self.name)};"):
            self.server.run(f"""
                DELIMITER //
                FOR d IN (SELECT GUID FROM _ng_e_rec WHERE stan <> '') DO
                  CALL _Document_State(d.GUID);
                  UPDATE _ng_e_rec SET stan = {state} WHERE GUID = d.GUID AND {condition};
                END FOR //""", self.name)

    def move_data(self, before):
        """Each move runs once in a database, before its tables change or when its routines and fixed rows are new."""
        done = self.noted("move")
        self.run([(file, f"START TRANSACTION; {text(file)}\n{noted('move', [move_name(file)])} COMMIT;")
                  for file in files("moves") if move_name(file) not in done and file.stem.endswith(".before") == before])

    def write_fixed(self):
        self.run_whole([(None, BEGIN), *((file, given_once(text(file))) for file in files("fixed")), (None, "COMMIT;")])

    def write_state(self, more=""):
        """The sample company and the state that the next run and the program read: all or nothing."""
        pieces = [(None, BEGIN)]
        stored = {"SCHEMA.Version": str(sources.version()), "SCHEMA.Release": sources.release(),
                  "SCHEMA.Digest": self.schema_digest}
        if self.options.sample:
            stored["SAMPLE.Digest"] = self.sample_digest
            pieces += [(None, f"SET @sample_scale = {self.options.scale};")]
            pieces += [(file, text(file)) for file in files("sample")]
        values = ", ".join(f"({quoted(key)}, {quoted(value)})" for key, value in stored.items())
        self.run_whole(pieces + [(None, f"{more}\nREPLACE INTO _db_globals (`Key`, `Value`) VALUES {values}; COMMIT;")])

    def value(self):
        """What the sample has brought in is valued as in any company, by a routine that needs the indexes. The money of events
        follows, once for all that has changed."""
        steps = ["START TRANSACTION;", "CALL _Events_Reckon_Changed();", "COMMIT;"]
        if self.options.sample and not (self.options.scale and self.state()):  # that one stays as it was made
            steps.insert(1, "CALL _All_Event_Money_Changed();")
            steps.append("CALL _Contractor_Statistics();")
            if self.server.run("SELECT idn FROM v_oppo_wycena EXCEPT SELECT idn FROM oppo_wycena LIMIT 1;", self.name):
                steps.insert(1, "CALL kelt_ng_tools('VALUE.ALL', '', '', '', '', '', '');")
        self.run_whole([(None, "\n".join(steps))])


class Turn:
    """Lets one loader or administrator at a time work on a database."""

    def __init__(self, server, name, patience=600):
        self.server, self.name, self.patience = server, name, patience

    def __enter__(self):
        self.client = self.server.client()
        with contextlib.suppress(BrokenPipeError):
            self.client.stdin.write(f"SELECT GET_LOCK({quoted('load ' + self.name)}, {self.patience});\n")
            self.client.stdin.flush()
        answer = self.client.stdout.readline().strip()
        if not answer:
            raise ServerError(self.client.stderr.read())
        if answer != "1":
            raise LoadError(f"Bazę {self.name} zmienia właśnie inny program.")

    def __exit__(self, *_):
        self.client.communicate()
