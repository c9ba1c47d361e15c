// Somebody who looks at his paper and not at the screen makes a new record in every list, types into whatever has the
// keyboard and saves. The server's log of rows tells what has become of that. The lists are shared out:
// Processes: 4

#include "TWalk.h"

#include <QLineEdit>

#include "shell/places/AppCenter.h"
#include "shell/window/TFTesmarSubMain.h"

namespace {

/// What the server writes, row by row.
class TRowLog
{
public:
    TRowLog() : FServer(TTestServer::Instance())
    {
        FServer.Stop();
        FServer.Start({"--set", "log-bin=rows", "--set", "binlog-format=ROW"});
    }

    struct TRows
    {
        QString New;         // as the log has them
        QStringList Changed; // each field of a row that was there before
    };
    /// Since the last time. What happens to new rows afterwards is part of their making.
    TRows Take()
    {
        const QString file = FServer.Administer("SHOW MASTER STATUS").toString();
        FServer.Administer("FLUSH BINARY LOGS");
        QProcess reader;
        reader.start("mariadb-binlog", {"--verbose", "--base64-output=DECODE-ROWS",
                                        FServer.Administer("SELECT @@datadir").toString() + file});
        reader.waitForFinished(-1);
        const QString log = QString::fromUtf8(reader.readAllStandardOutput());

        static const QRegularExpression statement(
            "^### (INSERT INTO|UPDATE|DELETE FROM) `\\w+`\\.`(\\w+)`\n((?:###   .*\n|### (?:WHERE|SET)\n)+)",
            QRegularExpression::MultilineOption);
        static const QRegularExpression part("### (WHERE|SET)\n");
        QStringList made;
        TRows rows;
        for (auto found = statement.globalMatch(log); found.hasNext();) {
            const QRegularExpressionMatch one = found.next();
            const QString table = one.captured(2);
            const QStringList images = one.captured(3).split(part, Qt::SkipEmptyParts);
            const bool isNew = one.captured(1).startsWith("INSERT") || made.removeOne(table + images.first());
            if (!isNew)
                rows.Changed += Changes(table, images.first(), images.value(1));
            else if (!one.captured(1).startsWith("DELETE"))
                made += table + images.last();
        }
        rows.New = made.join('\n');
        return rows;
    }

private:
    QStringList Changes(const QString &table, const QString &before, const QString &after) const
    {
        const QStringList from = before.split('\n'), to = after.split('\n');
        QStringList changes;
        for (int column = 0; column < from.size(); ++column)
            if (const QString value = to.value(column); value != from[column]) {
                const QString name = FServer
                                         .Administer({"SELECT column_name FROM information_schema.columns WHERE "
                                                      "table_name = ? AND ordinal_position = ?",
                                                      table, column + 1})
                                         .toString();
                changes += QString("%1.%2: %3 -> %4").arg(table, name, from[column], value);
            }
        return changes;
    }

    TTestServer &FServer;
};

class TTypist : public TWalker
{
public:
    TTypist()
    {
        TApplication::ShowError = [](const std::exception &) {}; // he goes on
    }

    enum TMood {
        Saves,
        GivesUp,      // after he has typed
        ThinksBetter, // before
    };
    int Windows = 0, Saved = 0;
    TMood Mood = Saves;
    QStringList Typed; // what stood in the fields of the card that he has saved

    void LookAt(QWidget &window) override
    {
        // Some fields offer a list for what they do not know, again and again.
        constexpr int patience = 12;
        if (++Windows > patience)
            return;
        const QPointer<QWidget> open = &window;
        if (Mood == GivesUp)
            TypeEverywhere(open);
        if (Mood != Saves) {
            if (IsOpen(open))
                TTestUser::Key(*open, Qt::Key_Escape);
            return;
        }
        window.activateWindow();
        std::ignore = QTest::qWaitFor([&] { return !open || open->isActiveWindow() || !open->isVisible(); }, 5000);
        TypeEverywhere(open);
        const bool isCard = qobject_cast<TEData *>(open);
        QHash<const QWidget *, int> tries;
        while (IsOpen(open)) {
            const QStringList typed = TypedIn(*open);
            TTestUser::Key(*open, isCard ? Qt::Key_F10 : Qt::Key_Return, isCard ? Qt::ControlModifier : Qt::NoModifier);
            QCoreApplication::processEvents();
            if (isCard && !IsOpen(open)) {
                ++Saved;
                Typed = typed;
            }
            if (IsOpen(open) && !TypeOtherwise(*open, tries[open->focusWidget()]++))
                return;
        }
    }

protected:
    void Heard(const QString &, TMessageKind) override {}
    void Measure(QWidget &) override {}

private:
    static bool IsOpen(const QPointer<QWidget> &window) { return window && window->isVisible(); }

    /// From field to field until he is where he has been. A table gets a few cells, whose editors come and go.
    void TypeEverywhere(const QPointer<QWidget> &open)
    {
        QHash<const QWidget *, int> visits;
        const auto isNew = [&](const QWidget *focus) {
            const QWidget *table = focus;
            while (table && !qobject_cast<const QAbstractItemView *>(table))
                table = table->parentWidget();
            return ++visits[table ? table : focus] <= (table ? 5 : 1);
        };
        while (IsOpen(open) && isNew(open->focusWidget())) {
            TTestUser::Type(*open, QString("Zq%1").arg(++FWords));
            if (IsOpen(open))
                TTestUser::Key(*open, Qt::Key_Tab);
            QCoreApplication::processEvents();
        }
    }

    static QStringList TypedIn(const QWidget &window)
    {
        static const QRegularExpression word("^Zq\\d+$");
        QStringList texts;
        for (const QLineEdit *const line : window.findChildren<QLineEdit *>())
            if (line->isVisible())
                texts += line->text();
        return texts.filter(word);
    }

    /// What a field has refused. False when he knows nothing more.
    static bool TypeOtherwise(QWidget &window, int turn)
    {
        const QStringList words{"97", "1.1.2027", "12:00"};
        if (turn > words.size())
            return false;
        TTestUser::Key(window, Qt::Key_A, Qt::ControlModifier);
        if (turn < words.size())
            TTestUser::Type(window, words[turn]);
        else
            for (const Qt::Key key : {Qt::Key_Delete, Qt::Key_F4, Qt::Key_Down, Qt::Key_Return})
                TTestUser::Key(window, key);
        return true;
    }

    int FWords = 0;
};

constexpr int TypingParts = 4;

class TClumsyHands : protected TRowLog, public TWalk<TTypist>, public testing::WithParamInterface<int>
{
};

TEST_P(TClumsyHands, ANewRecordChangesNoOther)
{
    // The server's own books, what a window looks like, and the mark that makes a person a resource.
    static const QRegularExpression usual("^_db_|^profile\\.|localtime:|^osoby\\.isRes:",
                                          QRegularExpression::CaseInsensitiveOption);
    const QList<TAppNode> nodes = AppCenter->Nodes();
    for (int place = GetParam(); place < nodes.size(); place += TypingParts) {
        if (!nodes[place].NewWindow)
            continue;
        SCOPED_TRACE(nodes[place].Caption.toStdString());
        Step("opening", [&] { FTesmarSubMain->OpenSysId(nodes[place].SysId); });
        // The second time the card looks as he has left it.
        Take();
        for (const auto mood : {TTypist::ThinksBetter, TTypist::Saves}) {
            TTestUser::TurnTo(*FTesmarSubMain);
            Walker.Windows = 0;
            Walker.Typed.clear();
            Walker.Mood = mood;
            Step("new record", [&] { TTestUser::Key(*FTesmarSubMain, Qt::Key_N, Qt::ControlModifier); });
        }
        const TRows rows = Take();
        for (const QString &change : rows.Changed)
            EXPECT_TRUE(change.contains(usual)) << qPrintable(change);
        for (const QString &text : std::as_const(Walker.Typed))
            EXPECT_TRUE(rows.New.contains(text, Qt::CaseInsensitive)) << qPrintable(text) << " is not in the new rows";
    }
    EXPECT_GT(Walker.Saved, 0);
}

/// He also types into the record that is there, into its sorted tables and among the rows of the list, and then sees that
/// it was the wrong one.
TEST_P(TClumsyHands, WhatIsGivenUpLeavesNoTrace)
{
    // A daily report without entries goes when it is closed.
    static const QRegularExpression usual("^_db_|^profile\\.|^akord_drp_ng\\.|localtime:",
                                          QRegularExpression::CaseInsensitiveOption);
    const QList<TAppNode> nodes = AppCenter->Nodes();
    Walker.Mood = TTypist::GivesUp;
    for (int place = GetParam(); place < nodes.size(); place += TypingParts) {
        if (!nodes[place].NewWindow)
            continue;
        SCOPED_TRACE(nodes[place].Caption.toStdString());
        Step("opening", [&] { FTesmarSubMain->OpenSysId(nodes[place].SysId); });
        Take();
        TTestUser::TurnTo(*FTesmarSubMain);
        Walker.Windows = 0;
        Step("copying and pasting", [&] {
            for (const Qt::Key key : {Qt::Key_C, Qt::Key_V})
                TTestUser::Key(*FTesmarSubMain, key, Qt::ControlModifier);
        });
        Step("the current record", [&] { TTestUser::Key(*FTesmarSubMain, Qt::Key_Return); });
        const TRows rows = Take();
        for (const QString &change : rows.Changed)
            EXPECT_TRUE(change.contains(usual)) << qPrintable(change);
        EXPECT_FALSE(rows.New.contains(QRegularExpression("'Zq\\d"))) << qPrintable(rows.New);
    }
}

INSTANTIATE_TEST_SUITE_P(Lists, TClumsyHands, testing::Range(0, TypingParts));

} // namespace
