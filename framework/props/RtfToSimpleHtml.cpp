#include "Texts.h"

#include <QStack>
#include <QStringDecoder>

namespace {

class TRtfReader
{
public:
    explicit TRtfReader(const QString &rtf) : FRtf(rtf) {}

    QString Read()
    {
        while (FAt < FRtf.size())
            ReadNext();
        EndParagraph();
        return FHtml;
    }

private:
    /// What ends with the group it is set in.
    struct TState
    {
        bool Bold = false, Underlined = false;
        bool Skipped = false; // fonts, colours, pictures and what else is no text
    };

    void ReadNext()
    {
        static const QRegularExpression word(QStringLiteral(R"(\\([a-zA-Z]+)(-?\d+)? ?)"));
        const QChar c = FRtf[FAt];
        if (c == u'{')
            FGroups.push(FState);
        else if (c == u'}')
            FState = FGroups.isEmpty() ? TState() : FGroups.pop();
        else if (c != u'\\') {
            if (c != u'\r' && c != u'\n')
                Write(c);
        } else if (const auto found = word.match(FRtf, FAt, QRegularExpression::NormalMatch,
                                                 QRegularExpression::AnchorAtOffsetMatchOption);
                   found.hasMatch()) {
            FAt = found.capturedEnd();
            Apply(found.captured(1), found.capturedView(2));
            return;
        } else {
            ReadSymbol(FRtf.mid(FAt + 1, 1));
            return;
        }
        ++FAt;
    }

    /// "\" before a sign: an 8-bit character by its code, a special meaning, or the sign itself.
    void ReadSymbol(const QString &sign)
    {
        FAt += 2;
        if (sign == u"'") {
            static const char *const codePage = "windows-1250";
            Write(QStringDecoder(codePage)(QByteArray::fromHex(FRtf.mid(FAt, 2).toLatin1())));
            FAt += 2;
        } else if (sign == u"*")
            FState.Skipped = true;
        else if (sign == u"~")
            Write(QChar(QChar::Nbsp));
        else if (sign != u"-")
            Write(sign);
    }

    void Apply(const QString &word, QStringView argument)
    {
        static const QSet<QString> noText{"fonttbl", "colortbl", "stylesheet", "info", "pict", "header", "footer"};
        static const QHash<QString, QString> characters{{"tab", " "},       {"endash", "–"},   {"emdash", "—"},
                                                        {"bullet", "•"},    {"lquote", "‘"},   {"rquote", "’"},
                                                        {"ldblquote", "“"}, {"rdblquote", "”"}};
        const bool on = argument != u"0";
        if (word == u"b")
            FState.Bold = on;
        else if (word == u"ul")
            FState.Underlined = on;
        else if (word == u"ulnone")
            FState.Underlined = false;
        else if (word == u"plain")
            FState.Bold = FState.Underlined = false;
        else if (word == u"par" || word == u"line")
            EndParagraph();
        else if (word == u"pntext")
            FBullet = FState.Skipped = true; // the bullet as older readers would show it
        else if (word == u"u") {
            Write(QChar(char16_t(argument.toInt())));
            FAt += FAt < FRtf.size() && FRtf[FAt] != u'\\' ? 1 : 4; // the same for readers without Unicode: "?" or \'3f
        } else if (noText.contains(word))
            FState.Skipped = true;
        else
            Write(characters.value(word));
    }

    void Write(const QString &text)
    {
        if (FState.Skipped || text.isEmpty())
            return;
        if (FBold != FState.Bold || FUnderlined != FState.Underlined)
            SetTags(FState.Bold, FState.Underlined);
        FParagraph += text.toHtmlEscaped();
    }

    void SetTags(bool bold, bool underlined)
    {
        if (FUnderlined)
            FParagraph += "</U>";
        if (FBold)
            FParagraph += "</B>";
        if (bold)
            FParagraph += "<B>";
        if (underlined)
            FParagraph += "<U>";
        FBold = bold;
        FUnderlined = underlined;
    }

    /// Empty paragraphs are left out.
    void EndParagraph()
    {
        SetTags(false, false);
        if (!FParagraph.trimmed().isEmpty())
            FHtml += FBullet ? "<li>" + FParagraph + "</li>" : FParagraph + "<BR>";
        FParagraph.clear();
        FBullet = false;
    }

    const QString FRtf;
    qsizetype FAt = 0;
    QStack<TState> FGroups;
    TState FState;
    QString FHtml, FParagraph;
    bool FBold = false, FUnderlined = false; // tags open in the paragraph
    bool FBullet = false;
};

} // namespace

QString RtfToSimpleHtml(const QString &rtf)
{
    if (rtf.contains(u"\\viewkind") || rtf.startsWith(u"{\\rtf"))
        return TRtfReader(rtf).Read();
    return rtf.toHtmlEscaped().replace(u'\n', QStringLiteral("<BR>"));
}
