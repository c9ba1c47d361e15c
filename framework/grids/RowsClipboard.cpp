#include "RowsClipboard.h"

#include "framework/data/IColumnsOnDemand.h"
#include "framework/data/JDB.h"
#include "framework/data/SeenFields.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/props/Values.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"

namespace {

const QString RowsFormat = QStringLiteral("application/x-cf_ovra");
/// Beside it, the names of the columns in their order.
const QString NamesFormat = QStringLiteral("application/x-cf_ovra-names");

/// Tabs and line breaks stand between values and rows; inside a value they are written as \t, \n and \r.
const std::pair<QChar, QChar> Escapes[] = {{u'\\', u'\\'}, {u'\t', u't'}, {u'\n', u'n'}, {u'\r', u'r'}};

QString Escaped(const QString &value)
{
    if (std::ranges::none_of(value, [](QChar c) { return c == u'\\' || c < u' '; }))
        return value;
    QString text;
    for (const QChar c : value) {
        const auto escape = std::find_if(std::begin(Escapes), std::end(Escapes), [c](auto &e) { return e.first == c; });
        if (escape != std::end(Escapes))
            text += u'\\';
        text += escape != std::end(Escapes) ? escape->second : c;
    }
    return text;
}

QString Unescaped(const QString &value)
{
    QString text;
    for (qsizetype i = 0; i < value.size(); ++i) {
        const auto escape = std::find_if(std::begin(Escapes), std::end(Escapes),
                                         [&](auto &e) { return i + 1 < value.size() && e.second == value[i + 1]; });
        const bool isEscape = value[i] == u'\\' && escape != std::end(Escapes);
        text += isEscape ? escape->first : value[i];
        i += isEscape;
    }
    return text;
}

QString Blank(QString text)
{
    for (const QChar c : {u'\t', u'\n', u'\r'})
        text.replace(c, u' ');
    return text;
}

TShellHooks *ShellOf(const TDataSet &dataSet)
{
    const auto *const rows = qobject_cast<const TJClientDataSet *>(&dataSet);
    return rows ? rows->Shell() : nullptr;
}

/// What names a record is given anew to each, unless people do so.
bool IsKey(const TDataSet &dataSet, const TField &field)
{
    const auto is = [&field](const QString &name) { return !field.FieldName().compare(name, Qt::CaseInsensitive); };
    const auto *const rows = qobject_cast<const TClientDataSet *>(&dataSet);
    const auto *const details = dynamic_cast<const TPersistentDataSetBrowseShell *>(ShellOf(dataSet));
    return (field.ProviderFlags().testFlag(pfInKey) && !(field.Required() && MayBeSeen(field))) ||
           field.AutoIncrement() || is(QStringLiteral("GUID")) ||
           (rows && rows->TempKeys() && is(rows->KeyFieldName())) || (details && is(details->MasterLinkField));
}

/// Whether people could have typed it there, or chosen it: what the table's description names. All else follows by the
/// rules of the record.
bool IsTyped(const TDataSet &dataSet, const TField &field)
{
    const auto *const rows = qobject_cast<const TJClientDataSet *>(&dataSet);
    const TFieldDefsItem *const column = rows ? rows->FieldDefs.FindFieldDef(field.FieldName()) : nullptr;
    const bool isNamed =
        column ? !column->NotCopied && !column->IsForbidden() : !rows || !rows->FieldDefs.HidesOthers();
    return isNamed && field.CanModify() && !IsKey(dataSet, field);
}

/// False when all of it stands there already.
bool Type(TDataSet &dataSet, const QVariantMap &copied)
{
    QList<TField *> typed = dataSet.Fields();
    typed.removeIf([&](const TField *field) { return !IsTyped(dataSet, *field); });
    // First the keys of what was chosen, which bring the rest.
    std::ranges::stable_partition(typed, [](const TField *field) { return !MayBeSeen(*field); });
    bool isChanged = false;
    for (TField *const field : std::as_const(typed)) {
        QVariant value = copied.value(field->FieldName().toLower());
        if (value.toString().isEmpty() ||
            (ConvertValue(value, field->DataType()) && CompareValues(value, field->Value()) == 0))
            continue;
        if (!dataSet.IsEditing())
            dataSet.Edit();
        field->SetValue(value);
        isChanged = true;
    }
    return isChanged;
}

} // namespace

void CopyRowsToClipboard(TDataSet *dataSet, const QStringList &bookmarks)
{
    if (!dataSet || bookmarks.isEmpty())
        return;
    QStringList names, all;
    for (const TField *const field : dataSet->Fields()) {
        all += field->FieldName();
        if (MayBeSeen(*field))
            names += field->FieldName();
    }
    ReadColumns(dataSet, names, bookmarks);
    struct TColumn // asked once: there may be 200,000 rows
    {
        const TField *Field;
        bool IsSeen, IsCopied;
    };
    QList<TColumn> columns;
    for (const TField *const field : dataSet->Fields())
        columns += {field, MayBeSeen(*field), !IsNeverVisible(*field)};
    QByteArray own;
    QString plain;
    {
        const TDataSetPosition position(dataSet);
        for (const QString &row : bookmarks) {
            dataSet->GotoBookmark(row);
            for (const auto &[field, isSeen, isCopied] : std::as_const(columns)) {
                if (isCopied)
                    own += Escaped(PlainText(field->Value())).toUtf8();
                own += '\t';
                if (isSeen)
                    plain += Blank(field->Text()) + u'\t';
            }
            own += "\r\n";
            plain += QStringLiteral("\r\n");
        }
    }
    auto *const rows = new QMimeData;
    rows->setData(RowsFormat, own);
    rows->setData(NamesFormat, all.join(u'\t').toUtf8());
    rows->setText(plain);
    QGuiApplication::clipboard()->setMimeData(rows);
}

bool HoldsRows(const QMimeData *clipboard)
{
    return clipboard && clipboard->hasFormat(NamesFormat);
}

void PasteRowsFromClipboard(TDataSet *dataSet)
{
    const QMimeData *const clipboard = QGuiApplication::clipboard()->mimeData();
    if (!dataSet || !dataSet->Active() || !HoldsRows(clipboard))
        return;
    const QString text = QString::fromUtf8(clipboard->data(RowsFormat));
    const QStringList names = QString::fromUtf8(clipboard->data(NamesFormat)).toLower().split(u'\t');
    TShellHooks *const shell = ShellOf(*dataSet);
    auto *const card = dynamic_cast<TDBAppShellModify *>(shell);
    bool isAsked = false; // what was copied holds the answers
    const QScopedValueRollback quietly(card ? card->Interactive : isAsked, false);
    for (const QString &line : text.split(QStringLiteral("\r\n"), Qt::SkipEmptyParts)) {
        const QStringList values = line.split(u'\t');
        QVariantMap copied;
        for (qsizetype column = 0; column < names.size(); ++column)
            copied[names[column]] = Unescaped(values.value(column));
        dataSet->Append();
        const QString row = dataSet->Bookmark();
        try {
            if (shell)
                shell->BeforePasteHook(copied);
            // What follows from one value may have replaced another: the second time it comes back.
            Type(*dataSet, copied);
            Type(*dataSet, copied);
            if (TField *const key = dataSet->FindField(QStringLiteral("GUID")); key && key->IsText() && key->IsNull())
                key->SetValue(NewGUIDString());
            dataSet->Post();
            // So may the answer of a server that works on what is posted.
            if (dataSet->Bookmark() == row && Type(*dataSet, copied))
                dataSet->Post();
        } catch (...) {
            dataSet->Cancel();
            if (dataSet->Bookmark() == row)
                dataSet->Delete();
            throw;
        }
    }
}
