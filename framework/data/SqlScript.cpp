#include "SqlScript.h"

#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TParams.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlScanner.h"

namespace {

/// A script in which marks stand for its placeholders: to the server "#" begins a comment, and so it does to a scanner.
class TMarkedScript
{
public:
    explicit TMarkedScript(const QString &script)
    {
        static const QRegularExpression placeholder(QStringLiteral("#([^\\s#'\"`;]+)#"));
        qsizetype start = 0;
        for (auto found = placeholder.globalMatch(script); found.hasNext();) {
            const auto match = found.next();
            Text += QStringView(script).mid(start, match.capturedStart() - start);
            SqlMark::Append(Text, int(Names.size()));
            Names += match.captured(1);
            start = match.capturedEnd();
        }
        Text += QStringView(script).mid(start);
    }

    const QString &NameAt(QStringView text, qsizetype place) const { return Names.at(SqlMark::Number(text, place)); }

    /// A piece of the text, with something else for every mark.
    template <class F>
    QString Filled(QStringView piece, F replacement) const
    {
        QString result;
        for (qsizetype i = 0; i < piece.size(); ++i) {
            if (SqlMark::At(piece, i))
                result += replacement(NameAt(piece, i++));
            else
                result += piece[i];
        }
        return result;
    }
    QString Restored(QStringView piece) const
    {
        return Filled(piece, [](const QString &name) { return u'#' + name + u'#'; });
    }

    QString Text;
    QStringList Names;
};

/// What a quoted text of SQL says.
QString Unquoted(QStringView quoted)
{
    static const QHash<QChar, QChar> escaped{{u'n', u'\n'}, {u'r', u'\r'}, {u't', u'\t'}, {u'0', u'\0'}};
    const QStringView text = quoted.mid(1, quoted.size() - 2);
    QString result;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const bool escapes = text[i] == u'\\';
        if (escapes || text[i] == quoted.front()) // a quote is written twice
            ++i;
        const QChar c = text[std::min(i, text.size() - 1)];
        result += escapes ? escaped.value(c, c) : c;
    }
    return result;
}

} // namespace

TSQLNames NamesInScript(const QString &script)
{
    const TMarkedScript marked(script);
    TSQLNames names;
    for (const TParam &param : TParams::Parsed(marked.Text))
        names.Params += param.Name;
    TSqlScanner scanner(marked.Text);
    for (TSqlToken token = scanner.Next(); token.Kind != TSqlToken::End; token = scanner.Next()) {
        for (qsizetype i = 0; i < token.Text.size() && token.Kind != TSqlToken::Comment; ++i) {
            if (!SqlMark::At(token.Text, i))
                continue;
            const QString name = marked.NameAt(token.Text, i++);
            if (!names.Placeholders.contains(name, Qt::CaseInsensitive))
                names.Placeholders += name;
        }
    }
    return names;
}

TSqlText SubstituteSQLParams(const QString &sql, const TBxParams &params)
{
    const TMarkedScript script(sql);
    const auto find = [&](const QString &name) {
        const auto found = std::find_if(params.begin(), params.end(), [&](const TBxParamPersist *param) {
            return param->Name.compare(name, Qt::CaseInsensitive) == 0;
        });
        if (found == params.end())
            throw EError(QStringLiteral("Zapytanie nie ma parametru \"%1\".").arg(name));
        return *found;
    };
    TSqlText result;
    TSqlScanner scanner(script.Text);
    for (TSqlToken token = scanner.Next(); token.Kind != TSqlToken::End; token = scanner.Next()) {
        const bool marked = script.Restored(token.Text) != token.Text;
        const bool alone = marked && token.Kind == TSqlToken::Quoted && token.Text.size() == 4;
        if (!marked)
            result += TSqlText(token.Text.toString());
        else if (token.Kind == TSqlToken::Value || alone)
            result += find(script.NameAt(token.Text, alone))->ValueSQL();
        else if (token.Kind == TSqlToken::Quoted)
            result += TSqlText::Value(script.Filled(
                Unquoted(token.Text), [&](const QString &name) { return PlainText(find(name)->ValueEditor()); }));
        else if (token.Kind != TSqlToken::Comment)
            throw EError(
                QStringLiteral("Parametr zapytania stoi w niedozwolonym miejscu: %1").arg(script.Restored(token.Text)));
    }
    return result;
}

TSQLTextItem::TJSQLType TSQLTextItem::TypeOf(const QString &sql)
{
    const QString text = TMarkedScript(sql).Text;
    TSqlScanner scanner(text);
    TSqlToken first = scanner.NextThatMatters();
    while (first.IsSymbol('('))
        first = scanner.NextThatMatters();
    if (first.Kind == TSqlToken::End)
        return sqlUnknown;
    if (first.IsWord("SELECT") || first.IsWord("WITH") || first.IsWord("VALUES"))
        return sqlQuery;
    const bool tells =
        first.IsWord("SHOW") || first.IsWord("DESC") || first.IsWord("DESCRIBE") || first.IsWord("EXPLAIN");
    return tells ? sqlMetaQuery : sqlExecute;
}

void TSQLTextCollection::SplitScript(const QString &script)
{
    const TMarkedScript marked(script);
    TSqlScanner scanner(marked.Text);
    qsizetype start = 0;
    bool matters = false;
    for (TSqlToken token = scanner.Next();; token = scanner.Next()) {
        const bool ends = token.Kind == TSqlToken::End;
        if (!ends && !token.IsSymbol(';')) {
            matters |= token.Matters();
            continue;
        }
        if (std::exchange(matters, false))
            AddStatement(marked.Restored(QStringView(marked.Text).mid(start, token.Start - start)).trimmed());
        start = token.Stop();
        if (ends)
            return;
    }
}

void TSQLTextCollection::AddStatement(const QString &sql)
{
    TSQLTextItem *const item = Add();
    item->Sql = sql.split(u'\n');
    item->SQLType = TSQLTextItem::TypeOf(sql);
}

qint64 ExecuteSQLScript(TSQLConnection &connection, const QString &script, const TBxParams &placeholders,
                        const TParams &params)
{
    TSQLTextCollection statements;
    statements.SplitScript(script);
    qint64 rows = -1;
    for (const auto &statement : statements)
        if (statement->SQLType != TSQLTextItem::sqlQuery)
            rows = connection.Execute(SubstituteSQLParams(statement->Text(), placeholders).Bound(params));
    return rows;
}
