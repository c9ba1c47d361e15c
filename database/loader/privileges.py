"""Who may do what in a company's database. It follows from the files; "Privileges" in README.md tells how."""

import re
from collections import defaultdict

from .client import LoadError, quoted
from .sources import definitions

WORKSTATIONS = "verolan"
# Nobody can log in as these two. Business routines put conditions of workstations into their statements, so they run
# as one that cannot reach a secret either.
ROUTINES, ACCOUNTS = "'verolan_routines'@'localhost'", "'verolan_accounts'@'localhost'"
OURS = (WORKSTATIONS, "verolan_routines", "verolan_accounts")

LEVELS = {"none": set(), "indirect": set(), "read": {"SELECT"}, "add": {"SELECT", "INSERT"},
          "write": {"SELECT", "INSERT", "UPDATE", "DELETE"}, "call": {"EXECUTE"}}
TEMPORARY = {"CREATE TEMPORARY TABLES"}
EVERYTHING = LEVELS["write"] | TEMPORARY | {"EXECUTE", "TRIGGER", "EVENT"}
SCHEMA = ("SCHEMA", "")
# Positions of closed years stand in copies of the table of open ones.
YEAR = re.compile(r"oppo\d{4}")


def definer(definition):
    return ROUTINES if definition.kind in ("PROCEDURE", "FUNCTION") and not definition.of_accounts else ACCOUNTS


def for_workstations(definition):
    # Privileges for single columns would not do: HANDLER ... READ and JOIN ... USING pass them by.
    if definition.holds_secret:
        return LEVELS["none"]
    if definition.kind in ("TABLE", "VIEW"):
        usual = "write" if definition.kind == "TABLE" and not definition.of_accounts else "read"
    else:
        internal = definition.of_accounts or definition.kind == "PROCEDURE" and definition.name.startswith("_")
        usual = "none" if internal else "call"
    if (definition.workstations or usual) not in LEVELS:
        raise LoadError(f"{definition.file}: po \"Workstations:\" może stać tylko {', '.join(LEVELS)}.")
    return LEVELS[definition.workstations or usual]


def for_routines(definition):
    if definition.kind in ("PROCEDURE", "FUNCTION") and not definition.of_accounts:
        return LEVELS["call"]
    return LEVELS["write"] if definition.workstations == "indirect" else for_workstations(definition)


class Privileges:
    """Compares what the three accounts hold with what they should, as sets of privileges by account and object."""

    def __init__(self, server, database, workstations):
        self.server, self.database, self.workstations = server, database.lower(), workstations
        self.pattern = self.database.replace("_", "\\_")

    def make_definers(self):
        """Enough for views to be made; everything else can be granted only when it is there."""
        self.server.run("".join(f"CREATE USER IF NOT EXISTS {name} ACCOUNT LOCK;" for name in (ROUTINES, ACCOUNTS))
                        + f"GRANT {', '.join(EVERYTHING)} ON {self.sql(SCHEMA)} TO {ACCOUNTS};"
                        # To see who keeps whom waiting.
                        + f"GRANT PROCESS ON *.* TO {ACCOUNTS};")

    def set(self):
        held = self.held()
        # Also those of other hosts, to whom an earlier run has given the database.
        workstations = {account for account, _ in held if account.startswith(f"'{WORKSTATIONS}'@")}
        wanted = self.wanted(workstations | {self.workstations} - {None})
        revokes, grants = [], defaultdict(list)
        for (account, target), privileges in held.items():
            # Tables and routines that the company has added are its own matter.
            if (account, target) in wanted and privileges - wanted[account, target]:
                revokes.append(f"REVOKE ALL ON {self.sql(target)} FROM {account};")
                privileges.clear()
        for (account, target), privileges in wanted.items():
            if privileges - held.get((account, target), set()):
                grants[f"GRANT {', '.join(sorted(privileges))} ON {self.sql(target)}"].append(account)
        if revokes or grants:
            self.make_definers()
            # An account that is not there is not made, as it would have no password.
            self.server.run("SET sql_mode = CONCAT(@@sql_mode, ',NO_AUTO_CREATE_USER');\n"
                            + "\n".join(revokes + [f"{grant} TO {', '.join(to)};" for grant, to in grants.items()]))

    def sql(self, target):
        kind, name = target
        return f"`{self.pattern}`.*" if target == SCHEMA else f"{kind} `{self.database}`.`{name}`"

    def held(self):
        who, here = "CONCAT(QUOTE(User), '@', QUOTE(Host))", f"Db = {quoted(self.database)} AND User IN {OURS}"
        held = defaultdict(set)
        for account, kind, name, privileges in self.server.run(f"""
                SELECT GRANTEE, 'SCHEMA', '', PRIVILEGE_TYPE FROM information_schema.SCHEMA_PRIVILEGES
                  WHERE TABLE_SCHEMA = {quoted(self.pattern)};
                SELECT {who}, 'TABLE', Table_name, Table_priv FROM mysql.tables_priv WHERE {here};
                SELECT {who}, 'TABLE', Table_name, CONCAT(Column_priv, ' (`', Column_name, '`)')
                  FROM mysql.columns_priv WHERE {here};
                SELECT {who}, Routine_type, Routine_name, 'EXECUTE' FROM mysql.procs_priv WHERE {here};"""):
            held[account, (kind, name.lower())] |= set(privileges.upper().split(",")) - {""}
        return held

    def wanted(self, workstations):
        wanted = {(account, SCHEMA): TEMPORARY for account in (*workstations, ROUTINES)}
        wanted[ACCOUNTS, SCHEMA] = EVERYTHING
        for kind, name in self.objects():
            definition = definitions().get((kind, "oppo" if YEAR.fullmatch(name) else name))
            if not definition:
                continue
            target = ("TABLE" if kind == "VIEW" else kind, name)
            wanted[ROUTINES, target] = for_routines(definition)
            wanted.update({(account, target): for_workstations(definition) for account in workstations})
        # The server's tables of consecutive numbers want a privilege like any other.
        wanted.update({(account, ("TABLE", "seq_1_to_1000000")): LEVELS["read"] for account in workstations})
        for definition in definitions().values():
            for name in re.findall(r"seq_\d+_to_\d+\w*", definition.text):
                wanted[ROUTINES, ("TABLE", name)] = LEVELS["read"]
        return wanted

    def objects(self):
        here = quoted(self.database)
        return self.server.run(f"""
            SELECT IF(TABLE_TYPE = 'VIEW', 'VIEW', 'TABLE'), TABLE_NAME FROM information_schema.TABLES
              WHERE TABLE_SCHEMA = {here};
            SELECT type, LOWER(name) FROM mysql.proc WHERE db = {here};""")
