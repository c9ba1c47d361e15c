// Somebody types into every field of a record that has a line of text, and into every cell of its tables, saves, and
// opens it again: he reads what he has left there. A new card is visited as soon as its place is registered. The places
// are shared out:
// Processes: 4

#include "TWalk.h"

#include <QLineEdit>

#include "framework/data/IDBPlacesPersistant.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormView.h"
#include "shell/places/AppCenter.h"

namespace {

class TCorrector : public TWalker
{
public:
    TCorrector()
    {
        TApplication::ShowError = [](const std::exception &) {}; // some values may not be changed
    }

    bool OnlyReads = false, Saved = false;
    QSet<QString> Kept;          // fields that he leaves alone, because the record was refused with theirs
    QMap<QString, QString> Read; // what he has read last, by fields and columns

    void LookAt(QWidget &window) override
    {
        auto *const card = qobject_cast<TEData *>(&window);
        if (!card || card->Mode() != emEdit)
            return;
        const QPointer<QWidget> open = card;
        card->activateWindow();
        std::ignore = QTest::qWaitFor([&] { return !open || open->isActiveWindow(); }, 5000);
        if (!OnlyReads) {
            Read.clear();
            TypeInFields(*card);
            if (open)
                TypeInCells(*card);
        }
        if (!open)
            return;
        ReadAgain(*card);
        if (OnlyReads)
            return;
        TTestUser::TurnTo(*card); // a list that has closed was in front
        TTestUser::Key(*card, Qt::Key_F10, Qt::ControlModifier);
        QCoreApplication::processEvents();
        Saved = !open || !open->isVisible();
        if (!Saved)
            Kept += NameOf(*card, card->focusWidget());
    }

protected:
    void Heard(const QString &, TMessageKind) override {}
    void Measure(QWidget &) override {}

private:
    static QString Sample(const TField &field, int turn)
    {
        if (field.IsText())
            return QString("Z%1").arg(turn % 100);
        if (field.DataType() == ftTime)
            return QString("8:%1").arg(10 + turn % 40);
        return field.IsDateOrTime() ? QString("%1.02.2026").arg(1 + turn % 27) : QString::number(2 + turn % 7);
    }

    void ForEachField(TEData &card, const std::function<void(TFormView &form, const TField &field)> &work)
    {
        const QPointer<QWidget> open = &card;
        for (const QPointer<TFormView> form : card.findChildren<TFormView *>())
            for (const TField *const field : card.Shell()->GetDataSet()->Fields())
                if (open && form && form->ControlOf(field->FieldName()))
                    work(*form, *field);
    }

    QString NameOf(TEData &card, const QWidget *focus)
    {
        QString found;
        ForEachField(card, [&](TFormView &form, const TField &field) {
            const QWidget *const control = form.ControlOf(field.FieldName());
            if (focus && (control == focus || control->isAncestorOf(focus)))
                found = field.FieldName();
        });
        return found;
    }

    void TypeInFields(TEData &card)
    {
        const QPointer<QWidget> open = &card;
        ForEachField(card, [&](TFormView &form, const TField &field) {
            const QString name = field.FieldName();
            if (Kept.contains(name) || field.ProviderFlags().testFlag(pfInKey))
                return;
            form.GoTo(name);
            QCoreApplication::processEvents();
            const auto *const line = qobject_cast<const QLineEdit *>(card.focusWidget());
            if (!line || line->isReadOnly() || NameOf(card, line) != name)
                return;
            TTestUser::Key(card, Qt::Key_A, Qt::ControlModifier);
            TTestUser::Type(card, Sample(field, ++FValues));
            if (open)
                TTestUser::Key(card, Qt::Key_Tab);
            QCoreApplication::processEvents();
            if (QWidget *const list = QApplication::activePopupWidget())
                list->hide();
            if (open && !form.GiveUpTyping()) // it was taken
                Read[name];
        });
    }

    void TypeInCells(TEData &card)
    {
        const QPointer<QWidget> open = &card;
        for (const QPointer<TDBGridMT> table : card.findChildren<TDBGridMT *>())
            for (int column = 0; open && table && column < table->model()->columnCount(); ++column)
                TypeInCell(card, *table, column);
    }

    void TypeInCell(TEData &card, TDBGridMT &grid, int column)
    {
        const QPointer<TDBGridMT> table = &grid;
        const TDataSet *const rows = table->DataSet();
        const QModelIndex cell = table->model()->index(0, column);
        if (!rows || !rows->Active() || !table->isVisible() || table->isColumnHidden(column) || table->ReadOnly() ||
            !table->Options().testFlag(dgEditing) || !(cell.flags() & Qt::ItemIsEditable))
            return;
        table->setFocus();
        table->setCurrentIndex(cell);
        const TField *const field = rows->FindField(table->GetCurrentFieldName());
        if (!field || field->ProviderFlags().testFlag(pfInKey))
            return;
        TTestUser::Type(card, Sample(*field, ++FValues));
        if (table)
            TTestUser::Key(card, Qt::Key_Tab);
        QCoreApplication::processEvents();
        if (table && table->FinishCell())
            Read[ColumnName(*table, column)] = table->model()->index(0, column).data().toString();
        else if (table)
            table->GiveUpTyping();
    }

    static QString ColumnName(const TDBGridMT &table, int column)
    {
        return QString("%1 %2").arg(table.objectName(), table.model()->headerData(column, Qt::Horizontal).toString());
    }

    /// Rows may stand in another order now.
    void FindCells(const TDBGridMT &table)
    {
        for (int column = 0; column < table.model()->columnCount(); ++column) {
            const QString name = ColumnName(table, column);
            QStringList texts;
            for (int row = 0; Read.contains(name) && row < table.model()->rowCount(); ++row)
                texts += table.model()->index(row, column).data().toString();
            if (Read.contains(name) && !texts.contains(Read[name]))
                Read[name] = texts.join(" | ");
        }
    }

    void ReadAgain(TEData &card)
    {
        for (const TDBGridMT *const table : card.findChildren<TDBGridMT *>())
            if (OnlyReads)
                FindCells(*table);
        ForEachField(card, [&](TFormView &form, const TField &field) {
            if (const QString name = field.FieldName(); Read.contains(name)) {
                form.GoTo(name);
                QCoreApplication::processEvents(); // lists are read when their page is seen
                Read[name] = form.ControlOf(name)->property("text").toString();
            }
        });
    }

    int FValues = 0;
};

constexpr int RetypingParts = 4;

class TRetyping : public TWalk<TCorrector>, public testing::WithParamInterface<int>
{
};

TEST_P(TRetyping, WhatIsReadIsWhatWasLeft)
{
    int cards = 0;
    const auto places = TPlaces::All();
    for (int number = GetParam(); number < places.size(); number += RetypingParts) {
        IDBPlacesPersistant *const place = places[number];
        SCOPED_TRACE(AppCenter->GetCaption(place->GetSysId()).toStdString());
        TClientDataSetBrowseShell *const list = place->HasCard() ? place->GetShell() : nullptr;
        if (!list)
            continue;
        Step("list", [&] { list->OpenIfClosed(); });
        Walker.Kept.clear();
        Walker.Saved = false;
        constexpr int patience = 8;
        QVariant key;
        for (int turn = 0; list->HasRecords() && turn < patience && !Walker.Saved; ++turn) {
            key = list->KeyValue();
            const qsizetype kept = Walker.Kept.size();
            Walker.OnlyReads = false;
            Step("typing", [&] { place->ModifyItem(key, omEdit); });
            if (!Walker.Saved && Walker.Kept.size() == kept)
                list->Next();
        }
        if (!Walker.Saved)
            continue;
        ++cards;
        const auto left = Walker.Read;
        Walker.OnlyReads = true;
        Step("again", [&] { place->ModifyItem(key, omEdit); });
        for (auto text = left.begin(); text != left.end(); ++text)
            EXPECT_EQ(Walker.Read[text.key()], text.value()) << qPrintable(text.key());
    }
    EXPECT_GT(cards, 0);
}

INSTANTIATE_TEST_SUITE_P(Places, TRetyping, testing::Range(0, RetypingParts));

} // namespace
