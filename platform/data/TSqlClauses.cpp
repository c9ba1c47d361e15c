#include "TSqlClauses.h"

#include "TSqlScanner.h"

namespace {

struct TKeyword
{
    const char *First, *Second; // "GROUP BY" only with both words
    TSqlClause Clause;
};
const TKeyword Keywords[] = {
    {"SELECT", nullptr, scSelect},   {"FROM", nullptr, scFrom},     {"WHERE", nullptr, scWhere},
    {"GROUP", "BY", scGroupBy},      {"HAVING", nullptr, scHaving}, {"UNION", nullptr, scUnion},
    {"INTERSECT", nullptr, scUnion}, {"EXCEPT", nullptr, scUnion},  {"ORDER", "BY", scOrderBy},
    {"LIMIT", nullptr, scLimit},     {"FOR", "UPDATE", scTail},     {"LOCK", "IN", scTail},
    {"ON", "DUPLICATE", scTail},
};

/// The word a clause is written with when the statement had none.
QString KeywordOf(TSqlClause clause)
{
    for (const TKeyword &keyword : Keywords)
        if (keyword.Clause == clause)
            return QStringLiteral("\n%1%2 ").arg(QLatin1String(keyword.First),
                                                 keyword.Second ? u' ' + QLatin1String(keyword.Second) : QString());
    return {};
}

/// A comment up to the end of the line would swallow whatever is written behind it.
TSqlText Closed(const TSqlText &piece)
{
    TSqlScanner scanner(piece.Text());
    TSqlToken last{}, token = scanner.Next();
    for (; token.Kind != TSqlToken::End; token = scanner.Next())
        last = token;
    const bool open = last.Kind == TSqlToken::Comment && !last.Text.endsWith(u'\n') && !last.Text.endsWith(u"*/");
    const TSqlText trimmed = piece.WithText(piece.Text().trimmed());
    return open ? trimmed + "\n" : trimmed;
}

bool IsBlank(const TSqlText &piece)
{
    return TSqlScanner(piece.Text()).NextThatMatters().Kind == TSqlToken::End;
}

} // namespace

/// Walks over the statement and closes a part at every keyword outside brackets.
class TSqlClauses::TCutter
{
public:
    TCutter(const TSqlText &sql, std::vector<TPart> &parts) : FSql(sql), FText(sql.Text()), FParts(parts) {}

    void Cut()
    {
        FParts.push_back({scPrefix, {}, {}});
        TSqlScanner scanner(FText);
        QStringView before; // the piece in front: a word after "." or AS is a name
        int depth = 0;
        for (TSqlToken token = scanner.NextThatMatters(); token.Kind != TSqlToken::End;
             token = scanner.NextThatMatters()) {
            if (token.IsSymbol('('))
                ++depth;
            else if (token.IsSymbol(')'))
                --depth;
            else if (depth == 0 && token.IsSymbol(';'))
                EndStatement(token, scanner);
            else if (depth == 0 && token.Kind == TSqlToken::Word && before != u"." &&
                     before.compare(u"FOR", Qt::CaseInsensitive) != 0)
                TakeWord(token, scanner);
            before = token.Text;
        }
        Close(FText.size());
    }

private:
    void TakeWord(const TSqlToken &token, TSqlScanner scanner)
    {
        for (const TKeyword &keyword : Keywords) {
            if (!token.IsWord(keyword.First) || !MayFollow(keyword.Clause))
                continue;
            const TSqlToken next = keyword.Second ? scanner.NextThatMatters() : token;
            if (keyword.Second && !next.IsWord(keyword.Second))
                continue;
            // A union's and a tail's words belong to what they begin.
            const bool own = keyword.Clause == scUnion || keyword.Clause == scTail;
            Begin(keyword.Clause, token.Start, own ? token.Start : next.Stop());
            return;
        }
    }

    /// Behind a union further SELECTs bring their own clauses; only the order and the limit are those of the whole.
    bool MayFollow(TSqlClause clause) const { return clause > FParts.back().Clause; }

    /// Statements in front of the SELECT are its prefix, what follows it is the tail.
    void EndStatement(const TSqlToken &semicolon, TSqlScanner scanner)
    {
        const bool selects = scanner.NextThatMatters().IsWord("SELECT");
        if (selects && std::none_of(FParts.begin(), FParts.end(), [](auto &part) { return part.Clause == scSelect; })) {
            FParts.assign(1, {scPrefix, {}, {}});
            FBodyStart = 0;
        } else if (MayFollow(scTail)) {
            Begin(scTail, semicolon.Start, semicolon.Start);
        }
    }

    void Begin(TSqlClause clause, qsizetype start, qsizetype bodyStart)
    {
        Close(start);
        FParts.push_back({clause, FText.mid(start, bodyStart - start).toString(), {}});
        FBodyStart = bodyStart;
    }

    void Close(qsizetype end)
    {
        FParts.back().Body = FSql.WithText(FText.mid(FBodyStart, end - FBodyStart).toString());
    }

    const TSqlText &FSql;
    const QStringView FText;
    std::vector<TPart> &FParts;
    qsizetype FBodyStart = 0;
};

TSqlClauses::TSqlClauses(const TSqlText &sql)
{
    TCutter(sql, FParts).Cut();
    const TSqlToken first = TSqlScanner(FParts.front().Body.Text()).NextThatMatters();
    FIsSelect = Has(scSelect) && (first.Kind == TSqlToken::End || first.IsWord("WITH"));
}

const TSqlClauses::TPart *TSqlClauses::Find(TSqlClause clause) const
{
    const auto found =
        std::find_if(FParts.begin(), FParts.end(), [&](const TPart &part) { return part.Clause == clause; });
    return found == FParts.end() ? nullptr : &*found;
}

TSqlText TSqlClauses::Body(TSqlClause clause) const
{
    const TPart *const part = Find(clause);
    return part ? part->Body : TSqlText();
}

void TSqlClauses::SetBody(TSqlClause clause, const TSqlText &body)
{
    const auto place =
        std::find_if(FParts.begin(), FParts.end(), [&](const TPart &part) { return part.Clause >= clause; });
    const bool there = place != FParts.end() && place->Clause == clause;
    if (IsBlank(body)) {
        if (there)
            FParts.erase(place);
    } else if (there) {
        place->Body = TSqlText(" ") + Closed(body) + " ";
    } else {
        FParts.insert(place, {clause, KeywordOf(clause), Closed(body) + " "});
    }
}

void TSqlClauses::AddCondition(TSqlClause clause, const TSqlText &condition, const char *connector)
{
    if (IsBlank(condition))
        return;
    const TSqlText old = Body(clause);
    SetBody(clause,
            IsBlank(old) ? condition : TSqlText("(") + Closed(old) + ")" + connector + "(" + Closed(condition) + ")");
}

void TSqlClauses::AddTerm(TSqlClause clause, const TSqlText &term)
{
    if (IsBlank(term))
        return;
    const TSqlText old = Body(clause);
    SetBody(clause, IsBlank(old) ? term : Closed(old) + ", " + term);
}

TSqlText TSqlClauses::Joined() const
{
    TSqlText result;
    for (const TPart &part : FParts)
        result += TSqlText(part.Keyword) + part.Body;
    return result;
}

TSqlClauses::TTable TSqlClauses::MainTable() const
{
    const TSqlText from = Body(scFrom);
    TSqlScanner scanner(from.Text());
    const auto isName = [](const TSqlToken &token) {
        return token.Kind == TSqlToken::Word || token.Kind == TSqlToken::Name;
    };
    const auto plain = [](const TSqlToken &token) { return token.Text.toString().remove(u'`'); };
    TSqlToken token = scanner.NextThatMatters();
    if (!isName(token))
        return {};
    TTable table{plain(token), plain(token)};
    token = scanner.NextThatMatters();
    if (token.IsSymbol('.')) {
        table.Alias = plain(scanner.NextThatMatters());
        table.Name += u'.' + table.Alias;
        token = scanner.NextThatMatters();
    }
    if (token.IsWord("AS"))
        token = scanner.NextThatMatters();
    static const QSet<QString> afterTable = {"JOIN",  "LEFT",          "RIGHT", "INNER", "CROSS",  "NATURAL",  "ON",
                                             "USING", "STRAIGHT_JOIN", "FORCE", "USE",   "IGNORE", "PARTITION"};
    if (isName(token) && !afterTable.contains(token.Text.toString().toUpper()))
        table.Alias = plain(token);
    return table;
}
