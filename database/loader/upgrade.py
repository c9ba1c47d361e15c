"""What an older table needs to become as it should be now, without losing a row.

Both sides are texts of SHOW CREATE TABLE. Columns, keys and checks are added or changed, types only grow, and what a
company added of its own stays."""

import re

# Types that can hold all values of those before them.
LADDERS = (
    ("tinyint", "smallint", "mediumint", "int", "bigint", "decimal"),
    ("char", "varchar", "tinytext", "text", "mediumtext", "longtext"),
    ("binary", "varbinary", "tinyblob", "blob", "mediumblob", "longblob"),
    ("date", "datetime"),
    ("float", "double"),
)


class CannotGrow(Exception):
    """No type holds the values of both sides."""


def parts(create):
    """Columns of a table and its keys and checks, each with its definition; the latter are named as after DROP."""
    columns, keys = {}, {}
    for line in create.split("\n")[1:-1]:
        line = line.strip().removesuffix(",")
        if line.startswith("`"):
            name, definition = re.match(r"`((?:[^`]|``)+)` (.*)", line, re.S).groups()
            columns[name] = definition
        elif name := re.match(r"PRIMARY KEY|(?:[A-Z]+ )?((?:KEY|CONSTRAINT) `(?:[^`]|``)+`)", line):
            keys[name.group(1) or name.group()] = line
    return columns, keys


def split_type(definition):
    """'decimal(18,4) NOT NULL' as ('decimal', [18, 4], 'NOT NULL')."""
    kind, sizes, rest = re.match(r"(\w+)(?:\(([\d,]+)\))?(.*)", definition, re.S).groups()
    return kind, [int(size) for size in sizes.split(",")] if sizes else [], rest


def grown(have, want):
    """The wanted definition, with the type of the old one where that holds more."""
    (old, old_size, _), (new, new_size, rest) = split_type(have), split_type(want)
    if old == new == "decimal":
        scale = max(old_size[1], new_size[1])
        whole = max(old_size[0] - old_size[1], new_size[0] - new_size[1])
        return f"decimal({whole + scale},{scale}){rest}"
    if old == new:
        size = max(old_size, new_size)
    else:
        ladder = next((steps for steps in LADDERS if old in steps and new in steps), None)
        if not ladder:
            raise CannotGrow(f"{old} → {new}")
        if {old, new} == {"char", "varchar"}:
            new, size = "varchar", max(old_size, new_size)
        elif ladder.index(old) > ladder.index(new):
            new, size = old, old_size
        else:
            size = new_size
    return new + (f"({','.join(map(str, size))})" if size else "") + rest


def changes(table, have, want, ours):
    """The statements that bring a table up to date; none when it is. Of the keys that are not wanted, those go that are
    among ours, as "table.KEY `name`"."""
    have_columns, have_keys = parts(have)
    want_columns, want_keys = parts(want)
    fills, steps, place = [], [], "FIRST"
    for name, definition in want_columns.items():
        if name not in have_columns:
            steps.append(f"ADD COLUMN `{name}` {definition} {place}")
        else:
            old = have_columns[name]
            try:
                definition = grown(old, definition)
            except CannotGrow as reason:
                raise CannotGrow(f"{table}.{name}: {reason}") from None
            if definition != old:
                steps.append(f"MODIFY COLUMN `{name}` {definition}")
                default = re.search(r"NOT NULL DEFAULT ('(?:[^']|\'\')*'|\S+)", definition)
                if default and "NOT NULL" not in old:
                    fills.append(f"UPDATE `{table}` SET `{name}` = {default.group(1)} WHERE `{name}` IS NULL;")
        place = f"AFTER `{name}`"
    steps += [f"DROP {name}" for name, key in have_keys.items()
              if want_keys.get(name) != key and (name in want_keys or f"{table}.{name}" in ours)]
    steps += [f"ADD {key}" for name, key in want_keys.items() if have_keys.get(name) != key]
    return fills + ([f"ALTER TABLE `{table}`\n  " + ",\n  ".join(steps) + ";"] if steps else [])
