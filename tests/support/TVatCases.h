#pragma once

#include <QCoreApplication>
#include <QFile>
#include <QRegularExpression>

#include <gtest/gtest.h>

/// A case of database/tests/cases/vat_tables.txt. Values are written "netto=100 vat=23".
struct TVatCase
{
    QString Name, Header;
    QStringList Positions;
    QString Totals;
};

inline QList<TVatCase> ReadVatCases()
{
    QFile file(QCoreApplication::applicationDirPath() + "/database/tests/cases/vat_tables.txt");
    EXPECT_TRUE(file.open(QIODevice::ReadOnly));
    const QString text = QString::fromUtf8(file.readAll());
    QList<TVatCase> cases;
    for (const auto &found : QRegularExpression("(.+)\n  (rodzaj.+)\n((?:  \\d.+\n)+)  -> (.+)").globalMatch(text)) {
        TVatCase one{found.captured(1), found.captured(2), {}, found.captured(4)};
        for (const QString &line : found.captured(3).split('\n', Qt::SkipEmptyParts)) {
            QString position = line.section(" x ", 1);
            for (const QString name : {"wartnet", "wartbrt"}) {
                const auto value = QRegularExpression("\\b" + name + "=(\\S+)").match(position);
                if (value.hasMatch() && !position.contains(name + "Wal="))
                    position += QString(" %1Wal=%2").arg(name, value.captured(1));
            }
            one.Positions.resize(one.Positions.size() + line.section(" x ", 0, 0).toInt(), position);
        }
        cases += one;
    }
    EXPECT_EQ(cases.size(), text.count("\n  ->"));
    return cases;
}
