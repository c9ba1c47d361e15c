#include "FR_WizardRows.h"

#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/props/JClasses.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/forms/Later.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFieldNote.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TViewSearch.h"
#include "platform/forms/TypedWork.h"
#include "production/construction/D_TOB.h"

QString OperationsWithoutDepartment(const QVariantList &orders)
{
    const QString operations =
        SqlWork->GetStringValue({"SELECT GROUP_CONCAT(DISTINCT Operacja ORDER BY Operacja SEPARATOR ', ') "
                                 "FROM v_pr_labour WHERE PodzlecGUID IN (?) AND IsFree AND IFNULL(divGUID, '') = ''",
                                 orders});
    return operations.isEmpty() ? operations
                                : "Na żadną kartę nie trafią operacje bez miejsca albo bez działu: " + operations +
                                      ".\nMiejsce podaje się w definicji operacji, a dział w \"Edycji miejsc\".";
}

bool AskPieces(int &pieces, const TDecimal &left, const QString &caption, const QString &symbol, const QString &name)
{
    while (DBScreenApp->EditInteger(pieces, caption, symbol + " – " + name)) {
        if (pieces <= left)
            return true;
        DBScreenApp->ShowWarning(QString("%1: można przekazać %2 szt., a nie %3.")
                                     .arg(symbol, FormatNumber(QuantityFormat, left), QString::number(pieces)));
        pieces = int(left.ToInt64());
    }
    return false;
}

TFRWizardRows::TFRWizardRows(const QString &storedId, const QString &keyField, const TFieldDefsCollection &columns,
                             TChoosing choosing)
    : TFRGridView(storedId)
{
    Rows.SetupShell(kmList, {}, keyField);
    Rows.FieldDefs() = columns;
    Rows.Permissions = spEdit;
    SetShell(&Rows);
    SetCheckMarks(FIsTicked = choosing == TickedRows);
    GL()->SetEmptyText("<Brak danych>");
    setMinimumSize(fontMetrics().averageCharWidth() * 92, fontMetrics().height() * 8);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    // The texts beside it tell of its row.
    connect(Rows.DS(), &TDataSource::DataChange, this, [this] {
        for (QWidget *around = parentWidget(); around && isVisible(); around = around->parentWidget())
            if (auto *const form = qobject_cast<TFormView *>(around))
                return form->Refresh();
    });
    OnGetCellParams = [](TCellParams &cell) {
        const TField *const kind = cell.Field->DataSet()->FindField("Def_Obj");
        if (kind && cell.Field->FieldName().startsWith("symbol", Qt::CaseInsensitive))
            cell.Icon = M_Tesmar().KindIcon(kind->AsInteger());
    };
}

QSize TFRWizardRows::sizeHint() const
{
    return QSize(50, 20) * fontMetrics().height();
}

void TFRWizardRows::Read(const TSqlText &rows, const std::function<void()> &propose)
{
    const QString current = Key();
    Rows.PostIfEditing();
    const TKept typed = Kept(), before = FAsRead;
    Rows.Close();
    Rows.DefaultSQL = rows;
    Rows.Reopen();
    propose();
    FAsRead = Kept();
    TypeAgain(typed, before);
    Rows.LocateKey(current);
}

void TFRWizardRows::Keep(const QString &typed, const QString &knownBy)
{
    FKept = typed;
    FKnownBy = knownBy.isEmpty() ? Rows.KeyFieldName : knownBy;
}

static QVariantList ValuesOf(const TDataSet &rows, const QString &fields)
{
    QVariantList values;
    for (const TField *const field : rows.FieldList(fields))
        values += field->Value();
    return values;
}

TFRWizardRows::TKept TFRWizardRows::Kept() const
{
    TKept kept;
    if (Rows.IsActive() && !FKept.isEmpty())
        ReadEachRow(*Rows.GetDataSet(), [&] { kept[NameOfRow()] = ValuesOf(*Rows.GetDataSet(), FKept); });
    return kept;
}

QStringList TFRWizardRows::NameOfRow() const
{
    QStringList name;
    for (const QVariant &value : ValuesOf(*Rows.GetDataSet(), FKnownBy))
        name += PlainText(value);
    return name;
}

void TFRWizardRows::TypeAgain(const TKept &typed, const TKept &before)
{
    TClientDataSet &rows = *Rows.GetDataSet();
    const TDataSetPosition position(&rows);
    for (int row = 1; !typed.isEmpty() && row <= rows.RecordCount(); ++row) {
        rows.SetRecNo(row);
        const QVariantList values = typed.value(NameOfRow());
        const QStringList fields = FKept.split(';');
        for (qsizetype i = 0; values != before.value(NameOfRow()) && i < values.size(); ++i)
            rows.MarkRow(fields[i], values[i]);
    }
}

void TFRWizardRows::OnTake(const std::function<void()> &take)
{
    FTake = [this, take] {
        take();
        GL()->findChild<TViewSearch *>()->End();
    };
    connect(GL(), &QAbstractItemView::doubleClicked, this, [this] { TApplication::Safely(FTake); });
    GL()->installEventFilter(this);
    GL()->viewport()->installEventFilter(this);
}

void TFRWizardRows::showEvent(QShowEvent *event)
{
    TFRGridView::showEvent(event);
    if (!FTake || event->spontaneous())
        return;
    GL()->setFocus();
    Later(this, [this] { // a window that opens here begins with its first table, unless a new record begins elsewhere
        if (GL()->isVisible())
            GL()->setFocus();
    });
}

bool TFRWizardRows::eventFilter(QObject *watched, QEvent *event)
{
    const auto *const key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
    if (FTake && watched == GL() && key && IsPlainEnter(*key) && std::exchange(FIsMeant, false)) {
        TApplication::Safely(FTake);
        return true;
    }
    FIsMeant |= (key && !IsPlainEnter(*key) && UseOf(*key) != kuModifier) || event->type() == QEvent::MouseButtonPress;
    return TFRGridView::eventFilter(watched, event);
}

void TFRWizardRows::NotSought(const QStringList &columns)
{
    for (const QString &column : columns)
        Rows.FieldDefs()[column].ExtOptions.IncSearch = false;
}

void TFRWizardRows::TickIn(const QString &field)
{
    Rows.CheckFieldName = field;
    SetCheckMarks(FIsTicked = !field.isEmpty());
    if (!field.isEmpty() && FKept.isEmpty()) {
        Keep(field);
        FAsRead = Kept();
    }
}

bool TFRWizardRows::IsRowMeant() const
{
    if (TRefusal::HasLost())
        throw EError(
            "To, co wpisano na końcu, nie trafiło do żadnego pola.\nWskaż właściwy wiersz i powtórz polecenie.");
    return EndSearches(*this) && Rows.HasRecords();
}

bool TFRWizardRows::IsRowMeant(TFRWizardRows &other)
{
    if (const QString typed = other.GL()->Search().Typed(); !typed.isEmpty()) {
        other.GL()->Search().End();
        GL()->setFocus();
        GL()->Search().Type(typed);
    }
    return IsRowMeant();
}

/// Nothing was refused there: what is typed next is his answer.
static bool HoldsOrWarns(bool holds, const QString &otherwise, TDBGridMT &table)
{
    if (!holds) {
        DBScreenApp->ShowWarning(otherwise);
        table.HoldTyping({});
    }
    return holds;
}

bool TFRWizardRows::HasChoice(const QString &otherwise) const
{
    return HoldsOrWarns(FIsTicked || !GL()->Model()->IsHeading(GL()->currentIndex()),
                        "Zaznaczono nagłówek grupy. Wybierz w niej wiersz.", *GL()) &&
           HoldsOrWarns(Rows.HasRecords(), otherwise, *GL());
}

bool TFRWizardRows::HasTicks(const QString &otherwise) const
{
    return HoldsOrWarns(!Rows.CheckedRows().isEmpty(), otherwise, *GL());
}
