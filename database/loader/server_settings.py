"""Whether a server is set as the program needs it."""

import re
from pathlib import Path

from .client import LoadError

SETTINGS = Path(__file__).resolve().parent.parent / "server.cnf"


def wanted_settings():
    """The settings of server.cnf by name."""
    lines = (SETTINGS).read_text().splitlines()
    return dict(re.split(r"\s*=\s*", line) for line in lines if re.match(r"\w+\s*=", line))


def check_settings(server):
    """Names every setting of the server with which the program would not work."""
    wanted = wanted_settings()
    found = server.run("".join(f"SELECT @@global.{name};" for name in wanted))
    wrong = [f"  {name}: ma być {want}, jest {have or '(puste)'}"
             for (name, want), (have,) in zip(wanted.items(), found) if not setting_serves(name, want, have)]
    if wrong:
        raise LoadError("Serwer bazy danych ma ustawienia, z którymi program nie będzie działał:\n" + "\n".join(wrong)
                        + f"\nPopraw je według pliku {SETTINGS} i uruchom serwer ponownie.")
    # It would be missed only after the tables have been changed. Roles bring privileges that are not listed here.
    own = "GRANTEE = CONCAT('\\'', REPLACE(CURRENT_USER(), '@', '\\'@\\''), '\\'')"
    if server.run("SELECT CURRENT_ROLE() IS NULL AND NOT EXISTS (SELECT 1 FROM information_schema.USER_PRIVILEGES "
                  f"WHERE {own} AND IS_GRANTABLE = 'YES');") == [["1"]]:
        raise LoadError(f"Konto {server.user} nie może nadawać uprawnień na tym serwerze. Daje mu to GRANT ALL ON *.* TO … "
                        "WITH GRANT OPTION.")


def setting_serves(name, want, have):
    if name == "sql_mode":
        return set(want.split(",")) == set(have.split(","))
    size = re.fullmatch(r"(\d+)([KMG]?)", want)
    if not size:
        return want.lower() == {"1": "on", "0": "off"}.get(have, have).lower()
    least = int(size.group(1)) << {"": 0, "K": 10, "M": 20, "G": 30}[size.group(2)]
    return int(have) == least if least < 10 else int(have) >= least
