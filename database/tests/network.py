#!/usr/bin/env python3
"""Options with which database/server listens on a free port of this computer: network.py FOLDER prints one a line.

Its certificate is for "localhost" and signed by FOLDER/authority.pem; FOLDER/stranger.pem has signed nothing."""

import socket
import subprocess
import sys
from pathlib import Path


def network_options(folder):
    def certificate(name, subject, *more):
        subprocess.run(["openssl", "req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:P-256", "-nodes",
                        "-subj", f"/CN={subject}", "-keyout", f"{name}.key", "-out", f"{name}.pem", *more],
                       cwd=folder, capture_output=True, check=True)

    certificate("authority", "authority")
    certificate("stranger", "stranger")
    certificate("server", "localhost", "-CA", "authority.pem", "-CAkey", "authority.key")
    with socket.create_server(("127.0.0.1", 0)) as free:
        port = free.getsockname()[1]
    return [f"--set={setting}" for setting in (f"port={port}", "skip-networking=0", "bind-address=127.0.0.1",
                                               f"ssl-cert={folder}/server.pem", f"ssl-key={folder}/server.key")]


if __name__ == "__main__":
    print(*network_options(Path(sys.argv[1])), sep="\n")
