// How a form leads who types the same fields in one record after the other.

#include "TFormView.h"

#include <QPlainTextEdit>

#include "Mnemonics.h"
#include "Signs.h"
#include "TDBGridMT.h"
#include "TFormEntry.h"
#include "TLineControl.h"
#include "TypedRow.h"

void TFormView::StayInRecord()
{
    RefuseMore(NoRowFollows());
}

void TFormView::StayBehindNext(bool alsoNew)
{
    StayInRecord();
    FRefusal.HoldAll(true);
    if (auto *const table = qobject_cast<TDBGridMT *>(window()->focusWidget());
        table && table->editTriggers() && (alsoNew || !IsNewAndEmpty(table->DataSet())))
        table->HoldTyping(NoRowFollows());
}

void TFormView::RefuseMore(const QString &why)
{
    for (const auto &entry : FEntries) {
        const auto *const memo = qobject_cast<const QPlainTextEdit *>(entry->Control->Widget());
        // A space still ticks, and nobody replaces a note that isn't there.
        if (HasKeyboard(entry->Control->Widget()) && !(memo && memo->toPlainText().isEmpty()) &&
            !qobject_cast<const QAbstractButton *>(entry->Control->Widget()))
            FRefusal.Begin(*entry->Control->Widget(), why);
    }
    auto *const table = qobject_cast<TDBGridMT *>(window()->focusWidget());
    if (table && table->currentIndex().flags().testFlag(Qt::ItemIsEditable) && !IsNewAndEmpty(table->DataSet()))
        table->Refuse();
}

bool NamesItsPage(const QObject &place, const QKeyEvent &key)
{
    for (const auto *widget = qobject_cast<const QWidget *>(&place); widget; widget = widget->parentWidget())
        if (const auto *const pages = qobject_cast<const QTabWidget *>(widget);
            pages && QKeySequence::mnemonic(pages->tabText(pages->currentIndex())) == key.keyCombination())
            return true;
    return false;
}

/// Some fields have nothing but a caption, and tables only their place.
QString TFormView::NameOf(const QObject &place) const
{
    for (const auto &entry : FEntries)
        if (entry->Control->Widget() == &place)
            return entry->Field.Name + entry->Field.Caption;
    const qsizetype table = findChildren<TDBGridMT *>().indexOf(&place);
    return table < 0 ? QString() : QString::number(table);
}

/// In the last card its letter has led him to another field, on the page where that one lay. He may mean it again.
bool TFormView::IsLetterOfLast(const QWidget &field)
{
    const QStringList typed = property(Signs::TypedBefore).toStringList();
    const QKeySequence letter = LetterOf(field);
    if (typed.contains(NameOf(field)) || letter.isEmpty())
        return false;
    const bool isOfLast = std::ranges::any_of(FEntries, [&](const auto &entry) {
        const QWidget *const other = entry->Control->Widget();
        return !other->isVisible() && typed.contains(NameOf(*other)) && LetterOf(*other) == letter;
    });
    if (isOfLast)
        setProperty(Signs::TypedBefore, typed + QStringList{NameOf(field)}); // who insists means this one
    return isOfLast;
}

bool TFormView::IsPageUnclear(const QObject &place) const
{
    if (!property(Signs::PageIsKept).toBool())
        return false;
    const QString name = NameOf(place);
    const bool hasTwoLists = place.property(Signs::ListsBy).isValid(); // he may have typed in the second one
    return hasTwoLists || name.isEmpty() || !property(Signs::TypedBefore).toStringList().contains(name);
}

bool TFormView::NoteTyping(QWidget *place, const QString &column)
{
    const QString record = Record ? Record() : QString();
    const bool hasCome = std::exchange(FSeries.Record, record) != record; // by no key that leads to the next one
    FSeries.IsSaved = false;
    if (hasCome)
        FSeries.Typed.clear();
    const TPlace typed{place, column};
    // Whichever field of a list he mends, or begins one of its records with, says nothing of the next ones.
    const bool isFirst = hasCome || !FSeries.Places.contains(record),
               isOther = isFirst && column.isEmpty() && !hasCome && !FSeries.Places.isEmpty() && !FSeries.IsLed &&
                         typed != FSeries.First,
               isAgain = isOther && typed == FSeries.Turned; // so that he means it for the others, too
    // Enter has led him on from there: he may pass over it in the others, too, or know where he has typed.
    const QWidget *const pointed = std::exchange(FSeries.Pointed, nullptr);
    const bool hasPassed = isFirst && column.isEmpty() && pointed && pointed != place && !IsTicked(*pointed);
    if (isFirst) {
        FSeries.IsUnclear = hasPassed || (isOther && !isAgain);
        FSeries.Turned = isOther ? typed : TPlace();
    }
    const bool isTurned =
        isAgain || (!isOther && FSeries.Typed.isEmpty() && !FSeries.IsLed && !FSeries.Fields.contains(typed));
    if (hasCome || isTurned) {
        FSeries.First = typed;
        FSeries.Fields.clear();
        FSeries.HasMore = false;
    }
    // He means this one, also where he comes back.
    if (!hasCome && (isTurned || (place->property(Signs::Chosen).toBool() && FSeries.Typed.isEmpty()))) {
        FSeries.Places.clear();
        FSeries.Passed.clear();
    }
    place->setProperty("isOther", false);
    place->setProperty(Signs::Chosen, false);
    if (!FSeries.Fields.contains(typed)) {
        FSeries.Added = isFirst ? TPlace() : typed;
        FSeries.Fields += typed;
    }
    FSeries.Typed += typed;
    FSeries.HasMore |= FSeries.Typed.size() > 1;
    FSeries.Places[record].removeOne(typed);
    FSeries.Places[record] += typed;
    return isFirst;
}

void TFormView::TurnTo(QWidget &field)
{
    setProperty(Signs::PageIsKept, false);
    FSeries.Pointed = &field;
    FSeries.IsLed = !FSeries.First.Field || FSeries.IsSaved; // then his first record begins here
    if (!FSeries.IsLed)
        return;
    FSeries.Record = Record ? Record() : QString();
    FSeries.First = {&field, {}};
}

void TFormView::BeginWith(const QString &name)
{
    GoTo(name);
    if (QWidget *const control = ControlOf(name))
        TurnTo(*control);
}

const QWidget *TFormView::LastTyped() const
{
    const QList<TPlace> there = FSeries.Places.value(FSeries.Record);
    return there.isEmpty() ? nullptr : there.last().Field.get();
}

QStringList TFormView::TypedFields() const
{
    QStringList names;
    for (const TPlace &place : FSeries.Places.value(FSeries.Record))
        if (place.Field)
            names += NameOf(*place.Field);
    names.removeAll(QString());
    return names;
}

void TFormView::NoteLeft()
{
    const QString record = Record ? Record() : QString();
    TPlace now;
    bool isInNewRow = false;
    for (const auto &entry : FEntries)
        if (QWidget *const control = entry->Control->Widget(); HasKeyboard(control))
            now = {control, {}};
    for (TDBGridMT *const table : findChildren<TDBGridMT *>())
        if (HasKeyboard(table)) {
            now = {table, table->GetCurrentFieldName()};
            isInNewRow = table->IsHalfTyped() && !IsNewAndEmpty(table->DataSet());
        }
    // Enter leads on to the next field behind the last value, too: he only means one that others have got.
    const bool isMeant = !FSeries.Typed.isEmpty() && FSeries.Record == record && FSeries.Fields.contains(now) &&
                         !FSeries.Places.value(record).contains(now);
    if (isInNewRow || isMeant)
        FLeft = {record, now};
}

const QWidget *TFormView::LeftHere() const
{
    return Record && FLeft.first == Record() ? FLeft.second.Field.get() : nullptr;
}

/// A number or a day
static bool IsFigure(const QWidget &field)
{
    const auto *const line = dynamic_cast<const TEditLine *>(&field);
    return line && !line->IsSentence;
}

void TFormView::BeginAlike()
{
    FSeries.IsSaved = false;
    const QList<TPlace> typed = std::exchange(FSeries.Typed, {});
    const QString left = std::exchange(FSeries.Record, Record ? Record() : QString());
    const bool wasAgain = std::exchange(FIsAgain, FSeries.Places.contains(FSeries.Record));
    if (!FIsAgain && !FSeries.Passed.contains(FSeries.Record)) { // he goes on, and doesn't come back to it
        FSeries.Added = {};
        if (typed.isEmpty() && !FSeries.Places.contains(left))
            FSeries.Passed += left;
    }
    const QList<TPlace> known = FSeries.Places.value(FSeries.Record);
    TPlace next = FIsAgain ? known.last() : FSeries.Added.Field ? FSeries.Added : FSeries.First;
    // He takes a new value back through them; else he mends the last one, unless he has turned to another one.
    if (FIsAgain) {
        if (FSeries.Added.Field && !known.contains(FSeries.Added))
            next = FSeries.Added;
        else if (!typed.isEmpty() && (wasAgain || typed != QList{FSeries.Begun}))
            next = typed.value(typed.lastIndexOf(next) + 1, next);
        else if (typed.isEmpty() && FSeries.IsRound)
            next = FSeries.Begun;
    }
    const bool mendsOther = FIsAgain && next != known.last(); // in those before it, too
    const bool comesBack = LeftHere();
    if (comesBack)
        next = std::exchange(FLeft, {}).second;
    if (!typed.isEmpty())
        FSeries.IsRound = wasAgain || mendsOther;
    FSeries.IsRound &= FIsAgain || FSeries.Passed.contains(FSeries.Record); // a new one ends it
    FSeries.Begun = next;
    const auto [field, column] = next;
    const bool isReading = typed.isEmpty() && !FSeries.IsLed; // on a page to which he has turned, in one after another
    FSeries.IsLed = field && (field->isVisible() || !isReading);
    // This record has no such field: what he types next is for none of the others. Or he has begun the last one
    // elsewhere, and only he knows whether that was for all that follow.
    const bool isUnclear = FSeries.IsUnclear && !FIsAgain;
    FSeries.IsLed &= !isUnclear;
    QWidget *const focus = window()->focusWidget();
    if (field && (isUnclear || !IsOffered(field))) {
        HoldTyping(true);
        // Where the others begin with a figure, a text is for the field in which he stands.
        const bool takesTexts = isUnclear && !typed.isEmpty() && typed.last().Field == focus && !IsFigure(*focus) &&
                                IsFigure(*FSeries.First.Field);
        setProperty("takesTexts", takesTexts);
        if (auto *const line = qobject_cast<QLineEdit *>(focus); line && !takesTexts)
            line->deselect(); // what is marked is replaced
        return;
    }
    const bool isAtButton = qobject_cast<const QAbstractButton *>(focus); // behind the last field
    if (!FSeries.IsLed || !field->isEnabled() || (!isAtButton && !isAncestorOf(focus)))
        return;
    GoTo(field);
    if (auto *const table = qobject_cast<TDBGridMT *>(field.get())) {
        table->FocusFieldColumn(column);
        if (comesBack)
            return table->TypeOn();
        table->PassSubject();
        table->GoOnDown();
    } else {
        SelectText(field);
    }
}
