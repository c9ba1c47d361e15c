#pragma once
#include <QtCore>
// Local stand-in, not committed.
class TTestServer
{
public:
    QString Socket() const { return "/tmp/conn-db/s.sock"; }
    void Kill() { system("kill -9 $(cat /tmp/conn-db/pid); sleep 0.3"); }
    void Start()
    {
        system("cd /tmp/conn-db; rm -f s.sock; (setsid mariadbd --defaults-file=my.cnf --user=root >>log 2>&1 &); for i in $(seq "
               "100); do mariadb-admin -uroot -S s.sock ping >/dev/null 2>&1 && exit; sleep 0.1; done");
    }
    void Stop() { system("mariadb-admin -uroot -S /tmp/conn-db/s.sock shutdown; sleep 1"); }
};
