#include "TGridFilterRow.h"

#include "TAutoFieldFilter.h"
#include "TGridList.h"
#include "framework/data/JSql.h"
#include "framework/filters/TFilterCollection.h"
#include "platform/data/Formats.h"
#include "platform/data/HiddenRows.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TLineControl.h"
#include "platform/forms/TTitleHeader.h"
#include "platform/forms/ViewColours.h"

// ---- What a typed text asks for

namespace {

/// The values that people read as a text with this in it.
TSqlText AmongChoices(const TSqlText &name, const TChoices &choices, const QString &typed)
{
    QVariantList values;
    for (const TChoice &choice : choices)
        if (choice.Text.contains(typed, Qt::CaseInsensitive))
            values += choice.Value;
    return name + TSqlText(" IN (?)", values);
}

TChoices ChoicesIn(const TLookupList &list)
{
    TChoices choices;
    if (!list.DataSet || !list.DataSet->Active())
        return choices;
    const TField *const key = list.DataSet->FieldByName(list.Key);
    const TField *const shown = list.DataSet->FieldByName(list.Shown.section(u';', 0, 0));
    for (int row = 0; row < list.DataSet->RecordCount(); ++row)
        choices += {list.DataSet->ValueAt(row, key), list.DataSet->DisplayTextAt(row, shown)};
    return choices;
}

/// "tak" or "nie", as far as they are typed. An empty box says no.
std::optional<TSqlText> YesOrNo(const TSqlText &name, const TElementProps &column, const QString &typed)
{
    const TSqlText yes = column.Checked.isEmpty()
                             ? name + " <> 0"
                             : name + TSqlText(" IN (?)", QVariant(column.Checked.split(u';')).toList());
    if (QString("tak").startsWith(typed, Qt::CaseInsensitive))
        return yes;
    if (QString("nie").startsWith(typed, Qt::CaseInsensitive))
        return "(" + name + " IS NULL OR NOT (" + yes + "))";
    return std::nullopt;
}

/// A day stands for all its moments.
std::optional<TSqlText> Compared(const TField &field, const QString &comparison, const QString &typed)
{
    const TSqlText name = TSqlText::Name(field.FieldName());
    if (typed.trimmed().isEmpty())
        return std::nullopt;
    const bool hasTime = field.DataType() == ftDateTime || field.DataType() == ftTimeStamp;
    if (const std::optional<QDate> day = hasTime && !typed.contains(u':') ? ParseDate(typed) : std::nullopt) {
        const TSqlText before = BuildSQLComparison(name, day->startOfDay(), "<");
        const TSqlText upTo = BuildSQLComparison(name, day->addDays(1).startOfDay(), "<");
        const QHash<QString, TSqlText> conditions{{"<", before},
                                                  {"<=", upTo},
                                                  {">", "NOT (" + upTo + ")"},
                                                  {">=", "NOT (" + before + ")"},
                                                  {"=", upTo + " AND NOT (" + before + ")"},
                                                  {"<>", "(" + before + " OR NOT (" + upTo + "))"}};
        return conditions[comparison];
    }
    QVariant value = typed.trimmed();
    if (field.IsNumeric()) {
        const std::optional<TDecimal> number = ParseNumber(typed);
        value = number ? QVariant::fromValue(*number) : QVariant();
    } else if (!ConvertValue(value, field.DataType())) {
        value.clear();
    }
    if (!value.isValid())
        return std::nullopt;
    return BuildSQLComparison(name, value, qPrintable(comparison));
}

/// What is no number and no day may be a part of what people read there: "Tak", "pon 2026-03", "2 godz.". A number is
/// also looked for as they read it: 12,35 for 12,3456.
std::optional<TSqlText> AmongTexts(const TDataSetModel &model, int column, const QString &typed)
{
    const TField &field = *model.FieldAt(column);
    const std::optional<TDecimal> number = field.IsNumeric() ? ParseNumber(typed) : std::nullopt;
    QList<int> places(model.DataSet()->RecordCount());
    std::iota(places.begin(), places.end(), 0);
    QVariantList values;
    for (const TChoice &shown : ShownValues(model, column, places + HiddenRows(*model.DataSet())))
        if (number ? ParseNumber(shown.Text) == number : shown.Text.contains(typed, Qt::CaseInsensitive))
            values += shown.Value.toList();
    return values.isEmpty() ? std::nullopt : std::optional(HoldsOneOf(field.FieldName(), values));
}

std::optional<TSqlText> ComparedWith(const TField &field, const QString &typed)
{
    if (const QStringList bounds = typed.split(".."); bounds.size() == 2) {
        const auto from = Compared(field, ">=", bounds[0]), to = Compared(field, "<=", bounds[1]);
        return from && to ? std::optional(*from + " AND " + *to) : std::nullopt;
    }
    for (const QString comparison : {"<=", ">=", "<>", "<", ">", "="})
        if (typed.startsWith(comparison))
            return Compared(field, comparison, typed.mid(comparison.size()));
    return Compared(field, "=", typed);
}

/// Nothing when the text is no condition for such a column.
std::optional<TSqlText> TypedCondition(const TDataSetModel &model, int column, const QString &typed)
{
    const TField &field = *model.FieldAt(column);
    const TElementProps &props = model.Column(column);
    const TSqlText name = TSqlText::Name(field.FieldName());
    if (model.IsCheck(column))
        return YesOrNo(name, props, typed);
    if (field.FieldKind() == fkLookup) {
        const TField::TLookup &lookup = field.Lookup();
        return AmongChoices(TSqlText::Name(lookup.KeyFields),
                            ChoicesIn({lookup.DataSet, lookup.LookupKeyFields, lookup.ResultField}), typed);
    }
    if (props.Edit == ekLookup && !props.AnyText)
        return AmongChoices(name, ChoicesIn(props.List), typed);
    if (props.Edit != ekCombo && !props.Choices.isEmpty())
        return AmongChoices(name, props.Choices, typed);
    if (field.IsText())
        return ContainsTyped(name, typed);
    const std::optional<TSqlText> compared = ComparedWith(field, typed);
    if (compared && !(field.IsNumeric() && ParseNumber(typed)))
        return compared;
    const std::optional<TSqlText> read = AmongTexts(model, column, typed);
    return compared && read ? "(" + *compared + " OR " + *read + ")" : compared ? compared : read;
}

const QColor UnreadableColour(0xda, 0x44, 0x53);

} // namespace

// ---- The line

TGridFilterRow::TGridFilterRow(TGridList &list)
    : QWidget(list.horizontalHeader()), FList(list), FTitles(*static_cast<TTitleHeader *>(list.horizontalHeader())),
      FLine(new TEditLine(this))
{
    constexpr int pause = 250; // milliseconds: more will be typed
    setCursor(Qt::IBeamCursor);
    setToolTip(QString("Część tekstu, a dla liczb i dat: 10, >10, <=10, <>10 albo 10..20 (%1)")
                   .arg(QKeySequence(Qt::ALT | Qt::Key_Up).toString(QKeySequence::NativeText)));
    FLine->hide();
    FLine->installEventFilter(this);
    FDelay.setInterval(pause);
    FDelay.callOnTimeout(this, &TGridFilterRow::Apply);
    connect(FLine, &QLineEdit::textEdited, this, [this](const QString &text) {
        if (text.trimmed().isEmpty())
            FTexts.remove(FEdited);
        else
            FTexts[FEdited] = text.trimmed();
        FDelay.start();
    });
    connect(&FTitles, &QHeaderView::sectionResized, this, &TGridFilterRow::PlaceLine);
    connect(&FTitles, &QHeaderView::sectionMoved, this, &TGridFilterRow::PlaceLine);
    connect(list.horizontalScrollBar(), &QScrollBar::valueChanged, this, &TGridFilterRow::PlaceLine);
    // The condition of a column that has gone would hide rows without a word.
    connect(&Model(), &QAbstractItemModel::modelReset, &FDelay, qOverload<>(&QTimer::start));
    connect(&Model(), &TDataSetModel::Notified, this, [this](int note) {
        if (note == RowsMerged)
            FDelay.start();
    });
}

TDataSetModel &TGridFilterRow::Model() const
{
    return *FList.Model();
}

QSize TGridFilterRow::sizeHint() const
{
    return {0, fontMetrics().height() * 3 / 2};
}

/// What is calculated row by row is not known to filters.
bool TGridFilterRow::CanFilter(int column) const
{
    const TField *const field = Model().FieldAt(column);
    return field && !FTitles.isSectionHidden(column) && field->FieldKind() != fkCalculated &&
           field->DataType() != ftBlob;
}

QRect TGridFilterRow::CellRect(int column) const
{
    return {FTitles.LeftOf(column), 0, FTitles.sectionSize(column), height()};
}

int TGridFilterRow::ColumnFrom(int place, int step) const
{
    for (; place >= 0 && place < FTitles.count(); place += step)
        if (CanFilter(FTitles.logicalIndex(place)))
            return FTitles.logicalIndex(place);
    return -1;
}

void TGridFilterRow::PlaceLine()
{
    if (const int column = Model().ColumnOf(FEdited); column >= 0)
        FLine->setGeometry(CellRect(column));
    update();
}

void TGridFilterRow::Edit(int column)
{
    column = ColumnFrom(qMax(0, FTitles.visualIndex(column)), 1);
    if (column < 0)
        return;
    FEdited = Model().Column(column).Name;
    const QRect cell = CellRect(column);
    if (QScrollBar *const bar = FList.horizontalScrollBar(); !FTitles.IsFrozen(column))
        bar->setValue(bar->value() + qMin(cell.left() - FTitles.FrozenWidth(), qMax(0, cell.right() + 1 - width())));
    FLine->setText(FTexts.value(FEdited));
    PlaceLine();
    FLine->show();
    FLine->setFocus();
    SelectText(FLine);
}

void TGridFilterRow::Clear()
{
    FTexts.clear();
    FLine->clear();
    Apply();
}

bool TGridFilterRow::IsFiltering(const QString &fieldName) const
{
    return FTexts.contains(fieldName) && !FUnreadable.contains(fieldName);
}

QString TGridFilterRow::InfoText() const
{
    QStringList texts;
    for (int column = 0; column < Model().columnCount(); ++column)
        if (const QString &name = Model().Column(column).Name; IsFiltering(name))
            texts += Model().Caption(column).replace(u'|', u' ') + ": " + FTexts[name];
    return texts.join(", ");
}

void TGridFilterRow::Apply()
{
    FDelay.stop();
    if (!Model().DataSet() && !FTexts.isEmpty())
        return;
    TApplication::Safely([this] {
        for (const QString &name : FTexts.keys())
            if (!Model().FieldAt(Model().ColumnOf(name)))
                FTexts.remove(name);
        QList<TSqlText> conditions;
        FUnreadable.clear();
        for (const auto &[name, text] : FTexts.asKeyValueRange())
            if (const std::optional<TSqlText> condition = TypedCondition(Model(), Model().ColumnOf(name), text))
                conditions += *condition;
            else
                FUnreadable += name;
        const TSqlText all = TSqlText::Joined(conditions, " AND ");
        if (std::exchange(FCondition, all) != all)
            Q_EMIT Changed(all);
    });
    QPalette colours;
    if (FUnreadable.contains(FEdited))
        colours.setColor(QPalette::Text, UnreadableColour);
    FLine->setPalette(colours);
    FLine->setProperty(Signs::Lost, FUnreadable.contains(FEdited));
    update();
}

void TGridFilterRow::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    const int margin = MarginOf(this);
    painter.fillRect(rect(), Mixed(palette(), QPalette::Base, QPalette::Highlight, 0.06));
    painter.fillRect(0, height() - 1, width(), 1, LineColour(palette()));
    if (FTexts.isEmpty() && FLine->isHidden()) {
        painter.setPen(Mixed(palette(), QPalette::Base, QPalette::Text, 0.6));
        painter.drawText(rect().adjusted(margin, 0, 0, 0), Qt::AlignVCenter, "Kliknij tu by zdefiniować filtr");
        return;
    }
    for (int column = 0; column < FTitles.count(); ++column) {
        if (FTitles.isSectionHidden(column))
            continue;
        const QRect cell = CellRect(column);
        const QString &name = Model().Column(column).Name;
        painter.setClipRect(rect().adjusted(FTitles.IsFrozen(column) ? 0 : FTitles.FrozenWidth(), 0, 0, 0));
        painter.fillRect(cell.right(), 0, 1, height(), LineColour(palette()));
        painter.setPen(FUnreadable.contains(name) ? UnreadableColour : palette().color(QPalette::Text));
        painter.drawText(cell.adjusted(margin, 0, -margin, 0), Qt::AlignVCenter | Qt::TextSingleLine,
                         FTexts.value(name));
    }
}

void TGridFilterRow::mousePressEvent(QMouseEvent *event)
{
    Edit(FTitles.SectionAt(int(event->position().x())));
    QMouseEvent inLine(event->type(), FLine->mapFromGlobal(event->globalPosition()), event->globalPosition(),
                       event->button(), event->buttons(), event->modifiers());
    QCoreApplication::sendEvent(FLine, &inLine); // the next press sets the cursor
}

/// Tab goes from column to column, Enter and Down back to the rows; Esc takes every condition away.
bool TGridFilterRow::Pressed(const QKeyEvent &event)
{
    switch (event.key()) {
    case Qt::Key_Tab:
    case Qt::Key_Backtab: {
        const int step = event.key() == Qt::Key_Tab ? 1 : -1;
        if (const int next = ColumnFrom(FTitles.visualIndex(Model().ColumnOf(FEdited)) + step, step); next >= 0)
            Edit(next);
        Apply();
        return true;
    }
    case Qt::Key_Escape:
        Clear();
        [[fallthrough]];
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Down:
        FList.setFocus();
        return true;
    default:
        return false;
    }
}

bool TGridFilterRow::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::KeyPress) {
        // Nothing that is typed here reaches the titles and the rows.
        if (!Pressed(*static_cast<QKeyEvent *>(event)))
            FLine->event(event);
        event->accept();
        return true;
    }
    if (event->type() == QEvent::ShortcutOverride) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        if (key == Qt::Key_Escape || key == Qt::Key_Return || key == Qt::Key_Enter)
            event->accept();
    }
    if (event->type() == QEvent::FocusOut && !QApplication::activePopupWidget() &&
        static_cast<QFocusEvent *>(event)->reason() != Qt::ActiveWindowFocusReason && !FLine->isHidden()) {
        FLine->hide();
        Apply();
    }
    return QWidget::eventFilter(watched, event);
}
