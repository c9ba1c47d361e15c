"""Fixed rows reach a company once: those that it has deleted stay away."""

import re

from .sources import definitions

# Texts, names and remarks may hold semicolons.
STATEMENT = re.compile(r"""(?:[^;'"`-]++|'(?:[^'\\]++|\\.)*+'|"(?:[^"\\]++|\\.)*+"|`[^`]*+`|--\s[^\n]*+|-)*+;""", re.S)
INSERT = re.compile(r"^INSERT (?:IGNORE )?INTO `?(\w+)`?\s*\(([^)]*)\)", re.M)


def given_once(sql):
    """The file with each INSERT of the company's rows between statements that note which rows it brought and take back
    those that it has brought before. Lines keep their numbers."""
    def guarded(found):
        statement = found.group()
        insert = INSERT.search(statement)
        table = insert and definitions().get(("TABLE", insert.group(1).lower()))
        if not table or programs_own(statement, table.name, sql):
            return statement
        name = f"`{table.name}`"
        columns = ", ".join(f"{name}.`{column}`" for column in identity(table, names(insert.group(2)), statement))
        mark = f"CONCAT('{table.name.lower()} ', MD5(CONCAT_WS('|', {columns}))) COLLATE utf8mb4_bin"
        brought = f"{mark} NOT IN (SELECT mark FROM rows_before)"
        return (f"CREATE OR REPLACE TEMPORARY TABLE rows_before (KEY (mark)) SELECT {mark} AS mark FROM {name}; "
                f"{statement} "
                f"DELETE FROM {name} WHERE {brought} AND {mark} IN (SELECT name FROM _db_loaded WHERE kind = 'row'); "
                f"INSERT IGNORE INTO _db_loaded (kind, name) SELECT 'row', {mark} FROM {name} WHERE {brought};")

    result, start = "", 0
    while found := STATEMENT.match(sql, start):
        result, start = result + guarded(found), found.end()
    return result + sql[start:]


def programs_own(statement, table, sql):
    """Rows whose columns follow the file, and tables that the file fills anew, are not the company's to delete."""
    return re.search(r"ON DUPLICATE KEY UPDATE.*VALUES\(", statement, re.S) or f"DELETE FROM {table};" in sql


def names(columns):
    return re.findall(r"[a-z_]\w*", columns.lower())


def identity(table, given, statement):
    """The columns by which a row is known again: a unique key that the statement gives, or else all that it gives."""
    if re.search(r"UUID\(\)|_New_GUID\(\)", statement):
        given = [column for column in given if column != "guid"]
    keys = map(names, re.findall(r"(?:PRIMARY|UNIQUE) KEY [\w`]* ?\((.*)\)", table.text))
    return next((key for key in keys if set(key) <= set(given)), given)
