#include "RowsClipboard.h"

#include "framework/data/IColumnsOnDemand.h"
#include "framework/data/IOwnColumns.h"
#include "framework/data/JDB.h"
#include "framework/data/SeenFields.h"
#include "framework/data/TPersistentDataSetBrowseShell.h"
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

/// What the rows hold of one of them alone, and whose details they are.
QStringList OwnColumnsOf(const TDataSet &dataSet)
{
    const auto *const rows = qobject_cast<const TJClientDataSet *>(&dataSet);
    const TShellHooks *const shell = rows ? rows->Shell() : nullptr;
    QString names;
    if (const auto *const own = dynamic_cast<const IOwnColumns *>(shell))
        names = own->OwnColumns() + u';';
    if (const auto *const details = dynamic_cast<const TPersistentDataSetBrowseShell *>(shell))
        names += details->MasterLinkField;
    return names.split(u';', Qt::SkipEmptyParts);
}

/// What names a record is given anew to each.
bool IsCopied(const TDataSet &dataSet, const TField &field)
{
    const auto *const rows = qobject_cast<const TClientDataSet *>(&dataSet);
    const bool isKey =
        field.ProviderFlags().testFlag(pfInKey) || field.AutoIncrement() ||
        field.FieldName().compare(u"GUID", Qt::CaseInsensitive) == 0 ||
        (rows && rows->TempKeys() && !rows->KeyFieldName().compare(field.FieldName(), Qt::CaseInsensitive));
    return !isKey && field.CanModify();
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
    QString own, plain;
    {
        const TDataSetPosition position(dataSet);
        for (const QString &row : bookmarks) {
            dataSet->GotoBookmark(row);
            for (const TField *field : dataSet->Fields()) {
                own += (IsNeverVisible(*field) ? QString() : Escaped(PlainText(field->Value()))) + u'\t';
                if (MayBeSeen(*field))
                    plain += Blank(field->Text()) + u'\t';
            }
            own += QStringLiteral("\r\n");
            plain += QStringLiteral("\r\n");
        }
    }
    auto *const rows = new QMimeData;
    rows->setData(RowsFormat, own.toUtf8());
    rows->setData(NamesFormat, all.join(u'\t').toUtf8());
    rows->setText(plain);
    QGuiApplication::clipboard()->setMimeData(rows);
}

void PasteRowsFromClipboard(TDataSet *dataSet)
{
    const QMimeData *const clipboard = QGuiApplication::clipboard()->mimeData();
    if (!dataSet || !dataSet->Active() || !clipboard || !clipboard->hasFormat(NamesFormat))
        return;
    const QString text = QString::fromUtf8(clipboard->data(RowsFormat));
    const QStringList names = QString::fromUtf8(clipboard->data(NamesFormat)).toLower().split(u'\t');
    const QStringList own = OwnColumnsOf(*dataSet);
    for (const QString &row : text.split(QStringLiteral("\r\n"), Qt::SkipEmptyParts)) {
        const QStringList values = row.split(u'\t');
        dataSet->Append();
        try {
            // What follows from one value may have replaced another: the second time it comes back.
            for (TField *const field : dataSet->Fields() + dataSet->Fields())
                if (const QString value = Unescaped(values.value(names.indexOf(field->FieldName().toLower())));
                    !value.isEmpty() && value != PlainText(field->Value()) && IsCopied(*dataSet, *field) &&
                    !own.contains(field->FieldName(), Qt::CaseInsensitive))
                    field->SetValue(value);
            if (TField *const key = dataSet->FindField(QStringLiteral("GUID")); key && key->IsText() && key->IsNull())
                key->SetValue(NewGUIDString());
            dataSet->Post();
        } catch (...) {
            dataSet->Cancel();
            throw;
        }
    }
}
