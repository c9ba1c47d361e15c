// Somebody who looks at his paper and not at the screen makes a new record in every list, types into whatever has the
// keyboard and saves. The server's log of rows tells what has become of that. The lists are shared out:
// Processes: 4

#include "TWalk.h"

#include <QLineEdit>

#include "documents/buffer/D_OpngE.h"
#include "documents/engine/C_KindRules.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/values/C_RowChanges.h"
#include "finance/cash/D_KasaBank.h"
#include "finance/settlements/D_Rozrachunki.h"
#include "framework/editors/TEWizardPersist.h"
#include "shell/places/AppCenter.h"
#include "shell/window/TFTesmarSubMain.h"
#include "support/TTestBooks.h"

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
        QStringList New;     // as the log has them, behind the table's name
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
        TRows rows;
        for (auto found = statement.globalMatch(log); found.hasNext();) {
            const QRegularExpressionMatch one = found.next();
            const QString table = one.captured(2);
            const QStringList images = one.captured(3).split(part, Qt::SkipEmptyParts);
            const bool isNew = one.captured(1).startsWith("INSERT") || rows.New.removeOne(table + images.first());
            if (!isNew)
                rows.Changed += Changes(table, images.first(), images.value(1));
            else if (!one.captured(1).startsWith("DELETE"))
                rows.New += table + images.last();
        }
        return rows;
    }

    /// Each field of new rows with a value that no row of its kind had before. Texts and days are there or not, amounts
    /// above or below zero.
    QStringList Strange(const QStringList &rows)
    {
        for (const QString &row : rows)
            FMade[row.section('#', 0, 0)] += Key(row);
        QStringList strange;
        for (const QString &row : rows)
            strange += Strange(row.section('#', 0, 0), Key(row));
        strange.removeDuplicates();
        return strange;
    }

private:
    /// A condition for one row of the log.
    QString Key(const QString &row) const
    {
        QString key =
            FServer
                .Administer({"SELECT GROUP_CONCAT(column_name, ' = @', ordinal_position, '=' SEPARATOR ' AND ') "
                             "FROM information_schema.columns WHERE table_name = ? AND column_key = 'PRI'",
                             row.section('#', 0, 0)})
                .toString();
        static const QRegularExpression value("@\\d+=('[^']*'|-?\\d+)");
        for (auto found = value.globalMatch(row); found.hasNext();) {
            const QRegularExpressionMatch one = found.next();
            key.replace(one.captured().section('=', 0, 0) + '=', one.captured(1));
        }
        return key;
    }

    QStringList Strange(const QString &table, const QString &key) const
    {
        static const QStringList kinds{"rodzaj", "usluga", "przychod", "istop", "def_obj"};
        static const char *const howCompared =
            "SELECT GROUP_CONCAT(column_name, ' ', CASE WHEN data_type RLIKE 'char|text|blob' THEN 'X <> \"\"' "
            "WHEN data_type RLIKE 'date|time' THEN 'X IS NULL' WHEN data_type RLIKE 'decimal|double' THEN 'SIGN(X)' "
            "WHEN column_name RLIKE 'idn|klasa' THEN 'X <> 0' ELSE 'X' END ORDER BY ordinal_position SEPARATOR '\n') "
            "FROM information_schema.columns WHERE table_name = ? AND extra = ''";
        const QString columns = FServer.Administer({howCompared, table}).toString();
        QString kind = "1";
        QStringList compared;
        for (const QString &column : columns.split('\n')) {
            const QString name = column.section(' ', 0, 0);
            const auto of = [&](const QString &row) {
                return "(" + column.section(' ', 1).replace("X", row + ".`" + name + "`") + ")";
            };
            const QString same = of("made") + " <=> " + of("sample");
            if (kinds.contains(name.toLower()))
                kind += " AND " + same;
            compared += "IF(SUM(" + same + "), NULL, CONCAT('" + name + " = ', IFNULL(made.`" + name + "`, 'NULL')))";
        }
        const QString found =
            FServer
                .Administer(
                    TSqlText("SELECT IF(COUNT(*) = 0, '', IF(COUNT(there) = 0, 'no such row', " // a save may fail
                             "CONCAT_WS('\n', " +
                             compared.join(", ") + "))) FROM (SELECT * FROM `" + table + "` WHERE " + key +
                             ") made LEFT JOIN (SELECT *, 1 AS there FROM `" + table + "` WHERE NOT (" +
                             FMade[table].join(" OR ") + ")) sample ON " + kind))
                .toString();
        QStringList strange = found.split('\n', Qt::SkipEmptyParts);
        for (QString &value : strange)
            value.prepend(table + '.');
        return strange;
    }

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
    QHash<QString, QStringList> FMade; // conditions for the new rows of each table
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
        SavesAtOnce,  // typing only what he is asked for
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
        if (Mood == GivesUp || Mood == ThinksBetter) {
            if (IsOpen(open))
                TTestUser::Key(*open, Qt::Key_Escape);
            return;
        }
        window.activateWindow();
        std::ignore = QTest::qWaitFor([&] { return !open || open->isActiveWindow() || !open->isVisible(); }, 5000);
        if (Mood == Saves)
            TypeEverywhere(open);
        const bool isCard = qobject_cast<TEData *>(open);
        const bool savesByKey = isCard || (Mood == SavesAtOnce && qobject_cast<TEWizardPersist *>(open));
        QHash<const QWidget *, int> tries;
        while (IsOpen(open)) {
            const QStringList typed = TypedIn(*open);
            TTestUser::Key(*open, savesByKey ? Qt::Key_F10 : Qt::Key_Return,
                           savesByKey ? Qt::ControlModifier : Qt::NoModifier);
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
    bool TypeOtherwise(QWidget &window, int turn) const
    {
        QStringList words{"97", "1.1.2027", "12:00"};
        if (Mood == SavesAtOnce)
            words += "HUTHURT"; // a contractor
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
protected:
    void InEachList(const std::function<void()> &work)
    {
        const QList<TAppNode> nodes = AppCenter->Nodes();
        for (int place = GetParam(); place < nodes.size(); place += TypingParts) {
            if (!nodes[place].NewWindow)
                continue;
            SCOPED_TRACE(nodes[place].Caption.toStdString());
            Step("opening", [&] { FTesmarSubMain->OpenSysId(nodes[place].SysId); });
            Take();
            TTestUser::TurnTo(*FTesmarSubMain);
            Walker.Windows = 0;
            work();
        }
    }
};

TEST_P(TClumsyHands, ANewRecordChangesNoOther)
{
    // The server's own books, what a window looks like, the counters of numbers, the mark that makes a person or goods
    // a resource, and what says that an operation is on a card.
    static const QRegularExpression usual("^_db_|^profile\\.|localtime:|^(osoby|towrng)\\.isRes:|"
                                          "^(zmpo.pr_krpo_GUID|pr_tob.Numery_Kart|auto_num.nr|numdok.nr):",
                                          QRegularExpression::CaseInsensitiveOption);
    InEachList([&] {
        // The second time the card looks as he has left it.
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
            EXPECT_FALSE(rows.New.filter(text, Qt::CaseInsensitive).isEmpty())
                << qPrintable(text) << " is not in the new rows";
    });
    EXPECT_GT(Walker.Saved, 0);
}

/// What a window writes beside what must be typed is what companies have. Rows that somebody has filled in with care
/// hide the faults of the code that reads them.
TEST_P(TClumsyHands, TheSampleCompanyHasWhatWindowsWrite)
{
    static const QRegularExpression ofRecords("^(?!_db_|log(po)?#|profile#|numdok#|crm_money_changes#)");
    static const QRegularExpression lacking(
        // orders, plans, parcels and drawings with nothing in them, and plans for customers, of which it has none
        "^zmng.(ilepoz|netto(wal)?|vat|brutto|magazynwys|uwagi|KatCol\\d) |"
        "^planprod(ng.(\\w+magazynu|Wydzial) |po(_zam)?.(no|kontrGUID|lp) )|"
        "^pr_kolie_ng.(Ilosc|masa_\\w+|opis) |"
        "^pr_tob.(Ilosc_\\w+|Pow_Pokr\\w*|Masa_Komas|Param[AB]|Uwagi|uwagi_techn|Numery_Kart|Img_Idx) |"
        // events that nobody has worked on, which begin and end now, and offers of nothing yet
        "^crm_commisions.((AGG_|Work_)?Duration|Work_\\w+Time|DeadLine|Priorytet|PodRodzaj|view_type|"
        "www_tag_text|Kwota|kwota_zysk|nrwewn|waluta) |"
        // what a contractor brings along
        "^opng.(KatCol\\d|AkwizytorGUID|sposobplatn|tabela_kursow) |"
        "^rcpo.opis|^opng.nrdok|^kasyfiskalne.Klasa_Cenowa|^kontrah.data_aktualizacji_stat",
        QRegularExpression::CaseInsensitiveOption);
    Walker.Mood = TTypist::SavesAtOnce;
    InEachList([&] {
        Step("new record", [&] { TTestUser::Key(*FTesmarSubMain, Qt::Key_N, Qt::ControlModifier); });
        for (const QString &value : Strange(Take().New.filter(ofRecords)))
            EXPECT_TRUE(value.contains(lacking)) << qPrintable(value);
    });
    EXPECT_GT(Walker.Saved, 0);
    ExpectBooksInOrder();
}

/// Money needs an amount and a contractor, which he would not find: these are written as their windows begin them.
class TDocumentsAtOnce : protected TRowLog, public TWalk<TTypist>
{
};

TEST_F(TDocumentsAtOnce, TheSampleCompanyHasWhatWindowsWrite)
{
    // What follows from a contractor is that of one who has such a document.
    const auto partner = [](int kind) {
        return SqlWork->GetStringValue(
            {"SELECT KontrGUID FROM opng WHERE rodzaj = ? AND nierozliczony = 2 ORDER BY idn LIMIT 1", kind});
    };
    const auto save = [](TINgPoCOMKwota &document) {
        document.Set(document.AmountField(), 97);
        return document.ApplyChanges();
    };
    Take();
    for (const int kind : {dkKP, dkKW, dkWplataDoBanku, dkWyplataZBanku}) {
        TINgPoCOMKasaBank payment(DKasaBank->OpenRaport({KindGroup(kind), 1}));
        const bool comes = kind == dkKP || kind == dkWplataDoBanku;
        ASSERT_TRUE(payment.NewPayment(comes, partner(kind), QDate::currentDate()) && save(payment));
    }
    for (const int kind : {43, 44, 55, 56}) {
        TINgPoCOMRozrachunki entry;
        entry.NewDoc = {.Kind = kind, .KontrGUID = partner(kind)};
        ASSERT_TRUE(entry.ActivateByState(omNew) && save(entry));
    }
    const QStringList strange = Strange(Take().New.filter(QRegularExpression("^opng#")));
    EXPECT_EQ(strange.filter(QRegularExpression("^(?!opng.opis)")).join('\n'), ""); // all of the sample say what for
}

/// Their lists propose one kind: here is one of each, for whom the company had the last one, and of the same goods.
TEST_F(TDocumentsAtOnce, TheSampleCompanyHasSuchOfEachKind)
{
    static const QRegularExpression ofRecords("^(op|zm)(ng|po)#|^opng_vat#"),
        // what they bring along who buy or sell, and the goods; what has happened since
        varies(
            "\\.(kat(col)?\\d|AkwizytorGUID|lang_id|sposobplatn|spedycja|rodzaj2|idncennik|cena_minimalna|IloscJednPom|"
            "IleOpakowan|(tabwart)?(netto|vat|brutto)\\d*|ilepoz|grp_\\w+|CRozliczone(Wal)?|nierozliczony|"
            "datarozliczenia|opis|Fixed|Calc_Ver|lp_ks_podawcza|info1|uwagi|magazynwys|rcpoGUID) ",
            QRegularExpression::CaseInsensitiveOption);
    // A count, an opening balance and what a delivery lacked begin otherwise.
    const auto kinds = SqlWork->OpenClientDataSet(
        "SELECT rodzaj, KontrGUID, Waluta, zmagazynu, domagazynu, (SELECT MIN(idntowr) FROM oppo WHERE idnoper = "
        "n.GUID) AS towar FROM opng n WHERE idn IN (SELECT MAX(idn) FROM opng WHERE grupaoper <= 5 AND rodzaj NOT IN "
        "(39, 51, 64) AND KorektaGUID = '' AND deleted = 0 AND FVRUdoWZ = 0 GROUP BY rodzaj) UNION ALL "
        "SELECT rodzaj, kontrGUID, waluta, magazynwys, idnmagazyn, (SELECT MIN(idntowr) FROM zmpo WHERE "
        "idnNG = n.GUID) FROM zmng n WHERE idn IN (SELECT MAX(idn) FROM zmng WHERE deleted = 0 GROUP BY rodzaj)");
    const auto write = [](auto &document, const TDataSet &row) {
        ASSERT_TRUE(document.NewDocument({.Kind = row["rodzaj"]->AsInteger(),
                                          .KontrGUID = row["KontrGUID"]->AsString(),
                                          .Currency = row["Waluta"]->AsInteger(),
                                          .SourceWarehouse = row["zmagazynu"]->AsInteger(),
                                          .TargetWarehouse = row["domagazynu"]->AsInteger()}));
        if (const QString goods = row["towar"]->AsString(); !goods.isEmpty())
            document.AddPosition(goods, 1, 97);
    };
    const auto typeAmount = [](auto &table) {
        table.OfferAllRates(true);
        ASSERT_TRUE(table.LocateKey(15));
        PutValue(*table.GetDataSet(), "Netto", 97);
    };
    Take();
    for (const TDataSet &row = *kinds; !kinds->Eof(); kinds->Next()) {
        const TDocKindRec &kind = DocKinds(row["rodzaj"]->AsInteger());
        SCOPED_TRACE(kind.Kind);
        if (kind.Group == dgOrders) {
            TDZamowienia order;
            write(order, row);
            EXPECT_TRUE(order.GetDocObject().ApplyChanges());
        } else if (EditsInBuffer(kind.Kind)) {
            TDOpngE document;
            write(document, row);
            if (row["towar"]->AsString().isEmpty()) {
                document.VatRows.Load();
                typeAmount(document.VatRows);
                ASSERT_TRUE(document.VatRows.ApplyTyped());
            }
            if (IsPurchase(kind))
                document.Header.Set("nrdokfin", "97/2026");
            EXPECT_TRUE(document.ApplyChanges());
        } else {
            TDSprzedaz document;
            write(document, row);
            if (row["towar"]->AsString().isEmpty())
                typeAmount(document.GetDocObject().VatTable);
            if (IsPurchase(kind))
                document.GetDocObject().Set("nrdokfin", "98/2026");
            EXPECT_TRUE(document.GetDocObject().ApplyChanges());
        }
        for (const QString &value : Strange(Take().New.filter(ofRecords)))
            EXPECT_TRUE(value.contains(varies)) << qPrintable(value);
    }
    ExpectBooksInOrder();
}

/// He also types into the record that is there, into its sorted tables and among the rows of the list, and then sees
/// that it was the wrong one.
TEST_P(TClumsyHands, WhatIsGivenUpLeavesNoTrace)
{
    // A daily report without entries goes when it is closed, and an event that was opened has been read.
    // Some fields propose what was last typed in them.
    static const QRegularExpression usual(
        "^_db_|^profile\\.|^historia\\.history:|^akord_drp_ng\\.|^crm_usr_links\\.stan:|localtime:",
        QRegularExpression::CaseInsensitiveOption);
    Walker.Mood = TTypist::GivesUp;
    InEachList([&] {
        Step("copying and pasting", [&] {
            for (const Qt::Key key : {Qt::Key_C, Qt::Key_V})
                TTestUser::Key(*FTesmarSubMain, key, Qt::ControlModifier);
        });
        Step("the current record", [&] { TTestUser::Key(*FTesmarSubMain, Qt::Key_Return); });
        const TRows rows = Take();
        for (const QString &change : rows.Changed)
            EXPECT_TRUE(change.contains(usual)) << qPrintable(change);
        EXPECT_EQ(rows.New.filter(QRegularExpression("^(?!historia#)(?s:.*)'Zq\\d")).join('\n'), "");
    });
}

INSTANTIATE_TEST_SUITE_P(Lists, TClumsyHands, testing::Range(0, TypingParts));

} // namespace
