// Somebody fills in the tables of every card, or with FIELDS its fields, with real keys and the pauses of a person: he
// clicks a cell or goes on where Enter, Tab or an arrow has led him. What he types stands there then, or he was told
// why not, and no other row has changed. What looks otherwise fails, with all that he has done there: somebody has
// to judge it, because an empty row may go, and no goods have a name that nobody knows. It takes minutes and isn't run
// with the others. Other numbers tell other stories:
//
//     HANDS=7 PLACE=Kartoteka build/release/tests/test_app app/CellHands_test.cpp
//
// With BESIDE he also clicks between the fields, and with SAVES he saves: stderr tells what has become of it.

#include "TWalk.h"

#include <QComboBox>
#include <QCompleter>
#include <QLineEdit>
#include <QMenuBar>
#include <QRandomGenerator>
#include <QScrollBar>
#include <QSplitter>
#include <QTabBar>

#include "platform/data/Formats.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormView.h"
#include "shell/places/AppCenter.h"
#include "support/TTestHands.h"

namespace {

class TFiller : public TWalker
{
public:
    TFiller()
    {
        TApplication::ShowError = [this](const std::exception &error) { FTold += QString::fromUtf8(error.what()); };
    }

    int Typed = 0;

    void LookAt(QWidget &window) override
    {
        if (!qobject_cast<TEData *>(&window) || FDepth > 2)
            return;
        const QScopedValueRollback deeper(FDepth, FDepth + 1);
        const QPointer<QWidget> open = &window;
        TTestUser::TurnTo(window);
        std::ignore = QTest::qWaitFor([&] { return !open || open->isActiveWindow(); }, 5000);
        TWalker::OnPage = [this](QWidget &page) {
            if (FTypesFields)
                return FillFields(page);
            for (const QPointer<TDBGridMT> table : page.findChildren<TDBGridMT *>())
                if (table && table->isVisible() && !table->ReadOnly() && table->Options().testFlag(dgEditing) &&
                    !FSeen.contains(table))
                    FSeen += table, Fill(*table);
        };
        TWalker::LookAt(window);
        if (open && open->isVisible() && FDepth == 1)
            TTestUser::Key(window, Qt::Key_F12); // the positions of a document
        QTest::qWait(50);
    }

protected:
    void Heard(const QString &text, TMessageKind) override { FTold += text; }
    bool AskYesNo(const QString &text, bool) override
    {
        FTold += text;
        return true;
    }
    void Measure(QWidget &) override {}

private:
    using TSheet = QMap<QString, QStringList>; // its rows by their bookmarks

    int Any(int below) { return int(FDice.bounded(below)); }

    static TSheet Read(const TDBGridMT &table)
    {
        TSheet sheet;
        const TDataSetModel &model = *table.Model();
        for (int row = 0; row < model.rowCount(); ++row)
            if (const QModelIndex first = model.index(row, 0); !model.IsHeading(first) && !model.IsFooter(first)) {
                QStringList &texts = sheet[table.DataSet()->BookmarkAt(model.PlaceOf(first))];
                for (int column = 0; column < model.columnCount(); ++column)
                    texts += model.index(row, column).data().toString();
            }
        return sheet;
    }

    QString Sample(const TField &field)
    {
        if (field.IsText())
            return QString("Z%1").arg(Any(90) + 10);
        if (field.DataType() == ftTime)
            return QString("8:%1").arg(10 + Any(40));
        return field.IsDateOrTime() ? QString("%1.02.2026").arg(1 + Any(27)) : QString::number(2 + Any(7));
    }

    static bool Agree(const QString &shown, const QString &typed)
    {
        const auto number = ParseNumber(typed), found = ParseNumber(shown);
        return shown.contains(typed) || (number && found && *number == *found);
    }

    static QString Told(const TDBGridMT &table, const QModelIndex &cell)
    {
        return QString("%1:%2")
            .arg(cell.row())
            .arg(table.model()->headerData(cell.column(), Qt::Horizontal).toString());
    }

    QModelIndex AnyCell(const TDBGridMT &table)
    {
        QModelIndexList cells;
        for (int row = 0; row < std::min(table.model()->rowCount(), 8); ++row)
            for (int column = 0; column < table.model()->columnCount(); ++column)
                if (const QModelIndex cell = table.model()->index(row, column);
                    IsTyped(table, cell) && table.viewport()->rect().contains(table.visualRect(cell).center()))
                    cells += cell;
        return cells.isEmpty() ? QModelIndex() : cells[Any(int(cells.size()))];
    }

    static bool IsTyped(const TDBGridMT &table, const QModelIndex &cell)
    {
        const TDataSetModel &model = *table.Model();
        return cell.isValid() && cell.flags().testFlag(Qt::ItemIsEditable) && !model.IsCheck(cell.column()) &&
               model.FieldAt(cell.column()) && model.Column(cell.column()).SideButtons.empty() &&
               !table.isColumnHidden(cell.column());
    }

    /// He clicks a field or goes on where the last key has led him.
    void FillFields(QWidget &window)
    {
        const QPointer<QWidget> open = &window;
        const auto *const card = qobject_cast<TEData *>(&window);
        const TDataSet *const record = card && card->Shell() ? card->Shell()->GetDataSet() : nullptr;
        QString story;
        QMap<QString, QString> taken;
        for (int turn = 0; record && open && open->isVisible() && turn < 12; ++turn) {
            QHash<QWidget *, const TField *> fields;
            for (TFormView *const form : window.findChildren<TFormView *>())
                for (const TField *const field : record->Fields())
                    if (auto *const line = qobject_cast<QLineEdit *>(form->ControlOf(field->FieldName()));
                        line && line->isVisible() && line->isEnabled() && !line->isReadOnly() &&
                        !field->ProviderFlags().testFlag(pfInKey) && !line->completer())
                        fields[line] = field;
            if (fields.isEmpty())
                return;
            QWidget *line = window.focusWidget();
            TTestHands hands(QList{20, 100, 250}[Any(3)]);
            if (turn == 0 || Any(3) == 0 || !fields.contains(line)) {
                QList<QWidget *> lines = fields.keys();
                std::ranges::sort(lines, {}, [&](QWidget *one) { return fields[one]->FieldName(); });
                line = lines[Any(int(lines.size()))];
                if (!line->visibleRegion().contains(line->rect().center()))
                    continue;
                hands.Click(*line);
                story += '*';
            }
            const TField &field = *fields[line];
            const QString name = field.FieldName(), text = Sample(field), key = QStringList{"Return", "Tab"}[Any(2)];
            story += " " + name + " " + text + " " + key;
            FTold.clear();
            const QPointer<QWidget> typed = line;
            hands.Type(text).Key(key).Go();
            ++Typed;
            if (!open || !open->isVisible() || !typed)
                return;
            if (!FTold.isEmpty())
                story += " {" + FTold.join("; ").left(60).simplified() + "}";
            else if (const QString shown = typed->property("text").toString(); !Agree(shown, text))
                ADD_FAILURE() << "not taken: " << qPrintable(window.windowTitle() + ": " + shown + story);
            else
                taken[name] = text;
        }
        if (open && open->isVisible() && record && FSaves)
            ExpectSaved(*qobject_cast<TEData *>(&window), taken, story);
    }

    /// False when the card refuses, or has gone.
    bool Save(TEData &card, const QString &story)
    {
        const QPointer<TEData> open = &card;
        FTold.clear();
        TTestHands(100).Key("ctrl+F9").Wait(300).Go();
        if (!open || !open->isVisible())
            return false;
        if (card.HasChanges())
            std::cerr << "REFUSED "
                      << qPrintable(card.windowTitle() + ": " + FTold.join("; ").simplified().left(150) + story)
                      << "\n";
        return !card.HasChanges();
    }

    /// What was typed stands there after a save, too.
    void ExpectSaved(TEData &card, const QMap<QString, QString> &taken, const QString &story)
    {
        const QString title = card.windowTitle();
        if (!Save(card, story))
            return;
        for (TFormView *const form : card.findChildren<TFormView *>())
            for (const auto &[name, text] : taken.asKeyValueRange())
                if (const QWidget *const line = form->ControlOf(name);
                    line && !Agree(line->property("text").toString(), text))
                    std::cerr << "NOT STORED "
                              << qPrintable(title + ": " + name + " " + line->property("text").toString() + story)
                              << "\n";
    }

    /// On a text or between the fields: what is typed next is for where the keyboard was.
    void ClickBeside(const QWidget &field)
    {
        const QPointer<QWidget> window = field.window(), former = window->focusWidget();
        const QPoint place(Any(window->width()), Any(window->height()));
        const QWidget *const there = window->childAt(place);
        const auto isAny = [&](const auto *...kinds) { return (... || qobject_cast<decltype(kinds)>(there)); };
        if (!there || there->property("dead").toBool() || !there->isEnabled() ||
            (there->parentWidget() && qobject_cast<const QAbstractItemView *>(there->parentWidget())) ||
            isAny(static_cast<const QAbstractButton *>(nullptr), static_cast<const QLineEdit *>(nullptr),
                  static_cast<const QComboBox *>(nullptr), static_cast<const QTabBar *>(nullptr),
                  static_cast<const QMenuBar *>(nullptr), static_cast<const QScrollBar *>(nullptr),
                  static_cast<const QAbstractSpinBox *>(nullptr), static_cast<const QSplitterHandle *>(nullptr)))
            return;
        const QString name = there->metaObject()->className() + QString(" ") + there->objectName() + " in " +
                             there->parentWidget()->metaObject()->className();
        TTestHands(20).Click(*there, there->mapFrom(window, place)).Go();
        if (window && former && window->isVisible() && window->focusWidget() != former)
            std::cerr << "KEYBOARD " << qPrintable(window->windowTitle() + ": " + name) << " from "
                      << former->metaObject()->className() << " to "
                      << (window->focusWidget() ? window->focusWidget()->metaObject()->className() : "none") << '\n';
    }

    void Fill(TDBGridMT &grid)
    {
        const QPointer<TDBGridMT> table = &grid;
        QString story;
        for (int turn = 0; table && table->isVisible() && turn < 14; ++turn) {
            QModelIndex cell = table->currentIndex();
            TTestHands hands(QList{20, 100, 250}[Any(3)]);
            if (turn == 0 || Any(3) == 0 || !IsTyped(*table, cell) || !table->hasFocus()) {
                cell = AnyCell(*table);
                if (!cell.isValid())
                    return;
                story += " [" + Told(*table, cell) + "]";
                hands.Click(*table->viewport(), table->visualRect(cell).center());
            } else
                story += " " + Told(*table, cell);
            const TField &field = *table->Model()->FieldAt(cell.column());
            const QString text = Sample(field), key = QStringList{"Return", "Return", "Tab", "Down", "Return"}[Any(5)];
            const QString row = table->DataSet()->BookmarkAt(table->Model()->PlaceOf(cell));
            const int column = cell.column();
            const TSheet before = Read(*table);
            story += " " + text + " " + key;
            FTold.clear();
            hands.Type(text).Key(key).Go();
            ++Typed;
            if (!table || !table->isVisible())
                return;
            if (FClicksBeside)
                ClickBeside(*table);
            if (!FTold.isEmpty()) {
                story += " {" + FTold.join("; ").left(60).simplified() + "}";
                TTestHands(20).Key("Escape").Go();
                continue;
            }
            const TSheet after = Read(*table);
            QStringList windows;
            for (const QWidget *window : QApplication::topLevelWidgets())
                if (window->isVisible() && !window->windowTitle().isEmpty())
                    windows += window->windowTitle();
            const QString title = windows.join(" / ");
            if (after.contains(row) && !Agree(after[row][column], text))
                ADD_FAILURE() << "not taken: " << qPrintable(title + ": " + after[row][column] + story);
            for (const QString &other : before.keys())
                if (other != row && after.value(other) != before[other])
                    std::cerr << "OTHER ROW "
                              << qPrintable(title + ": " + before[other].join('|') + " -> " +
                                            after.value(other).join('|') + story)
                              << "\n";
            if (after.contains(row) && !Agree(after[row][column], text)) {
                TTestHands(20).Key("Escape").Go();
                story += " Esc";
            }
        }
        if (auto *const card = table ? qobject_cast<TEData *>(table->window()) : nullptr; card && FSaves)
            ExpectSaved(*card, *table, story);
    }

    /// The rows say after a save what they said before.
    void ExpectSaved(TEData &card, const TDBGridMT &grid, const QString &story)
    {
        const QPointer<const TDBGridMT> table = &grid;
        const auto texts = [&] {
            QStringList rows;
            for (const QStringList &row : Read(*table))
                rows += row.join('|');
            rows.sort();
            return rows;
        };
        const QString title = card.windowTitle();
        TTestHands(100).Key("Tab").Wait(200).Go();
        const QStringList before = table ? texts() : QStringList();
        if (!Save(card, story) || !table)
            return;
        const QStringList after = texts();
        for (const QString &row : before)
            if (!after.contains(row))
                std::cerr << "NOT STORED "
                          << qPrintable(title + ": " + row + " / " + after.join(" / ").left(600) + story) << "\n";
    }

    QRandomGenerator FDice{quint32(qEnvironmentVariableIntValue("HANDS"))};
    QSet<QWidget *> FSeen;
    QStringList FTold; // why the last value may not stand there
    int FDepth = 0;
    const bool FTypesFields = qEnvironmentVariableIsSet("FIELDS"), FClicksBeside = qEnvironmentVariableIsSet("BESIDE"),
               FSaves = qEnvironmentVariableIsSet("SAVES");
};

class TFillers : public TWalk<TFiller>
{
};

TEST_F(TFillers, WhatIsTypedStandsWhereItWasTyped)
{
    if (!qEnvironmentVariableIsSet("HANDS"))
        GTEST_SKIP();
    const QString only = qEnvironmentVariable("PLACE");
    for (IDBPlacesPersistant *const place : TPlaces::All()) {
        const QString name = AppCenter->GetCaption(place->GetSysId());
        TClientDataSetBrowseShell *const list = place->HasCard() && name.startsWith(only) ? place->GetShell() : nullptr;
        if (!list)
            continue;
        Step(name, [&] { list->OpenIfClosed(); });
        if (list->HasRecords())
            Step(name, [&] { place->ModifyItem(list->KeyValue(), omEdit); });
    }
    EXPECT_GT(Walker.Typed, 0);
}

} // namespace
