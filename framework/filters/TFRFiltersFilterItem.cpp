#include "TFRFiltersFilterItem.h"

#include "TEFilters.h"
#include "TFilterConteners.h"
#include "TFilterLookUp.h"
#include "framework/forms/EDateRange.h"
#include "framework/props/Dates.h"
#include "platform/data/Formats.h"
#include "platform/forms/Mnemonics.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TypedWork.h"

static const QString ActiveField = QStringLiteral("Active"), FlagField = QStringLiteral("Flag"),
                     ValueField = QStringLiteral("ValueDown"), UpperField = QStringLiteral("ValueUp"),
                     MonthField = QStringLiteral("Month"), KeyField = QStringLiteral("Key"),
                     SeveralField = QStringLiteral("ValueArrayIN");

static constexpr int WholeYear = 13; // behind the months

TFRFiltersFilterItem::TFRFiltersFilterItem(QWidget *owner) : QWidget(owner)
{
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

/// One size for every condition: the window stays as it is when the user goes from one to the next.
QSize TFRFiltersFilterItem::sizeHint() const
{
    constexpr int characters = 105, lines = 20;
    return {fontMetrics().averageCharWidth() * characters, fontMetrics().lineSpacing() * lines};
}

TFRFiltersFilterItem::~TFRFiltersFilterItem()
{
    delete FView; // before the list it shows
}

void TFRFiltersFilterItem::SetItem(TFilterItem *item)
{
    if (item == FItem)
        return;
    delete std::exchange(FView, nullptr);
    FLookUp.reset();
    FItem = item;
    if (!item)
        return;
    if (item->GetEditorKind() == vkLookUp && !item->HasNestedFilters()) {
        FLookUp = std::make_unique<TFilterLookUp>(*item);
        connect(FLookUp.get(), &TFilterLookUp::Changed, this, &TFRFiltersFilterItem::Touch);
    }
    FView = new TFormView(Describe(), this);
    connect(FView, &TFormView::Changed, this, &TFRFiltersFilterItem::Touch);
    // With the first letter: were it ticked on leaving the field, a click on the tick would take it away again.
    for (const QLineEdit *const line : FView->findChildren<QLineEdit *>())
        connect(line, &QLineEdit::textEdited, this, [this] {
            if (!FItem->Active)
                Touch();
        });
    // What sets days at once has letters: Tab goes from value to value.
    for (QPushButton *const button : FView->findChildren<QPushButton *>())
        button->setFocusPolicy(Qt::ClickFocus);
    if (QWidget *const month = FView->ControlOf(MonthField))
        month->setFocusPolicy(Qt::ClickFocus);
    layout()->addWidget(FView);
    FView->show(); // now: the keyboard may go there next
    Refresh();
    AssignMnemonics(window());
}

void TFRFiltersFilterItem::Refresh()
{
    if (!FView)
        return;
    if (FLookUp && ChoosesFromList())
        FLookUp->Refresh();
    FView->Refresh();
    if (QWidget *const flag = FView->ControlOf(FlagField))
        flag->setToolTip(QString::fromUtf8(TextsOf(FItem->Flag).Hint).arg(FItem->GetDisplayLabel()));
}

bool TFRFiltersFilterItem::TakeOver()
{
    return !FView || (FView->TakeOver() && EndSearches(*FView));
}

/// Who sets a condition wants it, unless it is its switch that he has set.
void TFRFiltersFilterItem::Touch()
{
    if (!std::exchange(FSwitched, false))
        FItem->Active = true;
    FItem->MarkChanged();
    Refresh();
    Q_EMIT Changed();
}

bool TFRFiltersFilterItem::ChoosesFromList() const
{
    return FLookUp && (FItem->Flag == ffEqu || FItem->Flag == ffIN || FItem->Flag == ffAND);
}

// ---- The sentence

/// A value that is read and written by functions.
static TFormElement Value(const QString &name, const QString &caption, std::function<QVariant()> get,
                          std::function<void(const QVariant &value)> set)
{
    TFormElement field = Field(name, caption);
    field.P.Get = std::move(get);
    field.P.Set = std::move(set);
    return field;
}

TFormElement TFRFiltersFilterItem::Describe()
{
    const QString title = QStringLiteral("Ustawienia dotyczą pola \"%1\" aktywny?").arg(FItem->GetDisplayLabel());
    if (FItem->HasNestedFilters())
        return Form{Group{title, Button("Edytuj składowe pozycje filtra", [this] { EditNested(); })}};

    std::vector<TFormElement> parts{Column{Sentence()}};
    if (FItem->GetEditorKind() == vkDate && FItem->FieldType() != ftTime)
        parts.push_back(Column{DateButtons()});
    if (FLookUp)
        parts.push_back(Control(FLookUp->MakeWidget()).Visible([this] { return ChoosesFromList(); }));
    if (FItem->GetEditorKind() == vkText)
        parts.push_back(Input(FItem->CaseSensitive, "Uwzględniaj wielkość liter"));
    if (FItem->OnCustomSettings)
        parts.push_back(Button("&Ustawienia szczegółowe", [this] { CustomSettings(); }));
    parts.push_back(Input(FItem->Neg, "Neguj logicznie powyższy warunek"));

    TFormElement box = Group{title};
    box.Children = std::move(parts);
    const auto active = Value(
        ActiveField, QStringLiteral("Filtr aktywny?"), [this] { return FItem->Active; },
        [this](const QVariant &value) {
            FItem->Active = value.toBool();
            FSwitched = true;
        });
    return Form{TFormElement(active).As(ekCheck), box};
}

TFormElement TFRFiltersFilterItem::Sentence()
{
    TChoices flags;
    for (const TFilterFlag flag : std::as_const(FItem->AvaibleFlags))
        flags += {int(flag), QString::fromUtf8(TextsOf(flag).Caption), {}};
    const QString label = FItem->GetDisplayLabel();
    const auto flag = Value(
                          FlagField, QStringLiteral("Pole \"%1\"").arg(label), [this] { return int(FItem->Flag); },
                          [this](const QVariant &value) { SetFlag(TFilterFlag(value.toInt())); })
                          .Choices(flags);
    Row row{flag, Bound(false), Bound(true)};
    if (FLookUp)
        row.Children.insert(row.Children.end(), {Bound(false, true), Bound(true, true)});
    else if (FItem->AvaibleFlags.contains(ffIN))
        row.Children.push_back(Several());
    return row;
}

static TFormElement Typed(TFormElement field, TFieldType type)
{
    switch (type) {
    case ftBoolean:
        return field.Choices({{1, QStringLiteral("Tak"), {}}, {0, QStringLiteral("Nie"), {}}});
    case ftSmallint:
    case ftInteger:
        return field.As(ekInteger);
    case ftLargeint:
    case ftFloat:
    case ftCurrency:
    case ftFMTBcd:
        return field.As(ekNumber);
    case ftDate:
    case ftDateTime:
    case ftTimeStamp:
        return field.As(ekDate);
    case ftTime:
        return field.As(ekTime);
    default:
        return field.As(ekText).Wide();
    }
}

/// The only value, or one end of a range; typed, or found in the list it belongs to.
TFormElement TFRFiltersFilterItem::Bound(bool upper, bool isKey)
{
    const auto get = [this, upper]() -> QVariant {
        const QVariant value = upper ? FItem->ValueUp : FItem->ValueDown;
        return FItem->GetEditorKind() == vkDate ? FItem->Typed(value) : value;
    };
    const auto set = [this, upper](const QVariant &value) {
        (upper ? FItem->ValueUp : FItem->ValueDown) = value;
        if (FLookUp)
            FItem->RefreshLookupTexts(FLookUp->List().DataSet);
    };
    const TFormElement field = Value((upper ? UpperField : ValueField) + (isKey ? KeyField : QString()),
                                     upper ? QStringLiteral("Do") : QString(), get, set)
                                   .Visible([this, upper, isKey] {
                                       return FItem->GetEditorKind() != vkLogic && !ChoosesFromList() &&
                                              isKey == ComparesKeys() && FItem->Flag != ffIN &&
                                              (!upper || FItem->Flag == ffBetween);
                                   });
    if (!isKey)
        return Typed(field, FLookUp ? ftString : FItem->FieldType());
    TFormElement lookUp = field;
    lookUp.P.List = FLookUp->List();
    return lookUp.As(ekLookup);
}

/// Values without a list to choose them from, with ";" between.
TFormElement TFRFiltersFilterItem::Several()
{
    const auto set = [this](const QVariant &value) {
        FItem->ValueArrayIN.Clear();
        FItem->ValueArrayIN.AddFromText(value.toString(), QStringLiteral(";"));
    };
    const auto get = [this] { return FItem->ValueArrayIN.Count() ? FItem->GetValueDownText() : QString(); };
    return Value(SeveralField, {}, get, set).Wide().Visible([this] { return FItem->Flag == ffIN; });
}

/// Texts are looked for in the field itself, anything else among the keys it holds.
bool TFRFiltersFilterItem::ComparesKeys() const
{
    return FLookUp && FItem->Flag != ffLike && FItem->Flag != ffLikeBegin;
}

void TFRFiltersFilterItem::SetFlag(TFilterFlag flag)
{
    FItem->Flag = flag;
    if (FLookUp)
        FItem->RefreshLookupTexts(FLookUp->List().DataSet);
}

// ---- Days

TFormElement TFRFiltersFilterItem::DateButtons()
{
    const QDate today = QDate::currentDate();
    const auto rangeOf = [today](int month) {
        return month == WholeYear ? YearRange(today.year())
                                  : MonthRange(month, today.year() - (month > today.month() ? 1 : 0));
    };
    TChoices months;
    for (int month = 1; month <= 12; ++month)
        months +=
            {month,
             QLocale().standaloneMonthName(month) + QStringLiteral(" - ") + QString::number(rangeOf(month).From.year()),
             {}};
    months += {WholeYear, QStringLiteral("Cały rok %1 (sty - gru)").arg(today.year()), {}};

    auto month = Value(
        MonthField, QStringLiteral("Inny miesiąc"),
        [this, rangeOf]() -> QVariant {
            const TDateRange now{FItem->Typed(FItem->ValueDown).toDate(), FItem->Typed(FItem->ValueUp).toDate()};
            for (int month = 1; FItem->Flag == ffBetween && month <= WholeYear; ++month)
                if (rangeOf(month) == now)
                    return month;
            return {};
        },
        [this, rangeOf](const QVariant &value) {
            const TDateRange range = rangeOf(value.toInt());
            SetDates(range.From, range.To);
        });
    const auto setMonth = [this](const QDate &day) {
        const TDateRange range = MonthRange(day.month(), day.year());
        SetDates(range.From, range.To);
        Touch();
    };
    Row row{
        Button("&Dzisiaj",
               [this, today] {
                   SetDates(today, today);
                   Touch();
               }),
        Button("A&ktualny miesiąc", [setMonth, today] { setMonth(today); }),
        Button("Pop&rzedni miesiąc", [setMonth, today] { setMonth(today.addMonths(-1)); }),
        month.Choices(months),
        Button("Ed&ytuj zakres dat ...", [this] { AskDates(); }),
    };
    return row.Caption(QStringLiteral("Ustaw zakres ..."));
}

/// More than a day is a range, whatever was compared before.
void TFRFiltersFilterItem::SetDates(const QDate &from, const QDate &to)
{
    FItem->ValueDown = from;
    FItem->ValueUp = to;
    if (from != to && FItem->AvaibleFlags.contains(ffBetween))
        FItem->Flag = ffBetween;
}

void TFRFiltersFilterItem::AskDates()
{
    int kind = 0;
    QDate from = FItem->Typed(FItem->ValueDown).toDate(), to = FItem->Typed(FItem->ValueUp).toDate();
    if (!EDateRangeExecute(FItem->GetDisplayLabel(), kind, from, to))
        return;
    SetDates(from, to);
    Touch();
}

// ---- Windows of their own

void TFRFiltersFilterItem::CustomSettings()
{
    FItem->OnCustomSettings(*FItem);
    if (FLookUp)
        FLookUp->GoToValue();
    Touch();
}

void TFRFiltersFilterItem::EditNested()
{
    TFilterConteners nested;
    nested.Filters = FItem->NestedFilters;
    nested.HideProfileActions = true;
    if (!TCustomFiltersEditor().Edit(nested))
        return;
    FItem->NestedFilters.TakeState(nested.Filters);
    Touch();
}

// ---- Keyboard

QWidget *TFRFiltersFilterItem::ValueControl() const
{
    for (const QString &name : {ValueField, ValueField + KeyField, SeveralField}) {
        QWidget *const control = FView ? FView->ControlOf(name) : nullptr;
        if (control && control->isVisibleTo(FView))
            return control;
    }
    return nullptr;
}

void TFRFiltersFilterItem::TypeIntoEditor(const QString &text)
{
    if (!FItem || FItem->HasNestedFilters() || FItem->GetEditorKind() == vkLogic)
        return;
    if (!FItem->Active)
        Touch();
    if (ChoosesFromList())
        return FLookUp->Search(text);
    QWidget *const control = ValueControl();
    if (control)
        control->setFocus();
    if (auto *const line = qobject_cast<QLineEdit *>(control)) {
        line->selectAll();
        QKeyEvent press(QEvent::KeyPress, Qt::Key_unknown, Qt::NoModifier, text);
        QCoreApplication::sendEvent(line, &press);
    }
}

void TFRFiltersFilterItem::keyPressEvent(QKeyEvent *event)
{
    for (const QString &key : {QString(), KeyField}) {
        const QWidget *const lower = FView ? FView->ControlOf(ValueField + key) : nullptr;
        QWidget *const upper = FView ? FView->ControlOf(UpperField + key) : nullptr;
        if (IsPlainEnter(*event) && lower && lower->property(Signs::Typed).toBool() && upper && upper->isVisible() &&
            lower->isAncestorOf(window()->focusWidget())) {
            FView->GoTo(upper);
            return SelectText(upper);
        }
    }
    QWidget::keyPressEvent(event);
}

void TFRFiltersFilterItem::FocusFlag()
{
    if (QWidget *const control = FView ? FView->ControlOf(FlagField) : nullptr)
        control->setFocus();
}

void TFRFiltersFilterItem::FocusValue()
{
    if (FLookUp && ChoosesFromList())
        FLookUp->Focus();
    else if (QWidget *const control = ValueControl())
        control->setFocus();
}
