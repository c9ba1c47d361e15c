#pragma once

#include <QSettings>

/// Settings that belong to this workstation's user rather than to the company, under a path such as "Reports\PrintRec".
/// Some have long stood under the name of another program. Keys and paths are compared without regard to case. A key
/// that is not there yet is added by its first reader.
class TOvraReg
{
public:
    explicit TOvraReg(const QString &path, const QString &program = "Ovra");

    QString ReadString(const QString &key, const QString &value = {}) { return Read(key, value).toString(); }
    int ReadInteger(const QString &key, int value = 0) { return Read(key, value).toInt(); }
    bool ReadBool(const QString &key, bool value = false) { return Read(key, value).toBool(); }

    void WriteString(const QString &key, const QString &value) { Write(key, value); }
    void WriteInteger(const QString &key, int value) { Write(key, value); }
    void WriteBool(const QString &key, bool value) { Write(key, value); }

private:
    QVariant Read(const QString &key, const QVariant &value);
    void Write(const QString &key, const QVariant &value);

    QSettings FSettings;
};
