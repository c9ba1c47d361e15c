"""The files that describe the database: their order, what they define, and how one state of them is told from another."""

import functools
import hashlib
import re
import subprocess
from dataclasses import dataclass
from pathlib import Path

from .client import LoadError

HERE = Path(__file__).resolve().parent.parent
SCHEMA = ("tables", "fixed", "routines", "views", "moves")
# Git writes the time of the commit here when it packs an archive, and the build that of the schema when it makes a package.
ARCHIVED = "$Format:%ct$"


@functools.cache
def text(file):
    return file.read_text(encoding="utf-8")


@functools.cache
def files(folder):
    """By name, except that a file which says '-- After: goods, persons' waits for those files or folders."""
    waiting = {file.relative_to(HERE / folder).with_suffix("").as_posix(): file
               for file in sorted((HERE / folder).rglob("*.sql"))}
    needs = {name: needed(file, waiting.keys() - {name}) for name, file in waiting.items()}
    ordered = []
    while waiting:
        ready = next((name for name in waiting if not needs[name] & waiting.keys()), None)
        if not ready:
            raise LoadError(f"Pliki w {folder} czekają na siebie nawzajem: {', '.join(waiting)}.")
        ordered.append(waiting.pop(ready))
    return ordered


def needed(file, others):
    found = set()
    for name in " ".join(re.findall(r"^-- After:(.*)", text(file), re.M)).replace(",", " ").split():
        meant = {other for other in others if f"{other}/".startswith(f"{name}/")}
        if not meant:
            raise LoadError(f"Plik {file} czeka na plik, którego nie ma: {name}.")
        found |= meant
    return found


@dataclass
class Definition:
    """A table, view, routine, trigger or event."""

    kind: str
    name: str
    file: Path
    # What the line "-- Workstations: ..." above it says, if there is one.
    workstations: str
    # Up to the next definition.
    text: str

    @property
    def of_accounts(self):
        """Whether it belongs to the area of logins and rights."""
        return Path(self.file.relative_to(HERE).parts[1]).stem == "users"

    @property
    def holds_secret(self):
        return "COMMENT 'secret:" in self.text


CREATE = re.compile(r"^(?:-- Workstations: (\w+).*\n)?"
                    r"CREATE (?:OR REPLACE )?(TABLE|VIEW|PROCEDURE|FUNCTION|TRIGGER|EVENT) `?(\w+)", re.M)


@functools.cache
def definitions():
    """By kind and name in small letters."""
    found = {}
    for file in files("tables") + files("routines") + files("views"):
        heads = list(CREATE.finditer(text(file)))
        for head, end in zip(heads, [head.start() for head in heads[1:]] + [None]):
            workstations, kind, name = head.groups("")
            definition = Definition(kind, name, file, workstations, text(file)[head.start():end])
            first = found.setdefault((kind, name.lower()), definition)
            if first is not definition:
                raise LoadError(f"{name} stoi w dwóch miejscach: {first.file} i {file}.")
    return found


def digest(folders, *more):
    """Changes with every change of the files."""
    contents = hashlib.sha256(repr(more).encode())
    for folder in folders:
        for file in files(folder):
            contents.update(f"{file.relative_to(HERE)}\0{text(file)}\0".encode())
    return contents.hexdigest()


def release():
    """The newest one that the changelog tells of, which also names the program and its package; '' without it."""
    try:
        return re.search(r"^## (\S+)", text(HERE.parent / "CHANGELOG.md"), re.M).group(1)
    except OSError:
        return ""


def version():
    """When the schema last changed, in seconds; 0 for a copy that does not know its history."""
    if ARCHIVED.isdigit():
        return int(ARCHIVED)
    # The server's administrator often runs a checkout that belongs to another account.
    command = ["git", "-c", f"safe.directory={HERE.parent}", "log", "-1", "--no-show-signature", "--format=%ct", "--",
               *SCHEMA]
    try:
        return int(subprocess.run(command, cwd=HERE, capture_output=True, text=True).stdout)
    except (OSError, ValueError):
        return 0
