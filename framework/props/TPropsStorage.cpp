#include "TPropsStorage.h"

#include "ObjectText.h"

static const QString StoredSection = QStringLiteral("StoredSection");

// A value that plain ini text would change (line breaks, blanks at its ends, a type to be remembered) stands as in an
// object's text; its key ends with this character.
static constexpr char Coded = '#';

static constexpr uint MaxItems = 10'000;

namespace {

/// Sections in the order they were begun; names are compared without regard to case.
class TIniText
{
public:
    TIniText() = default;
    explicit TIniText(const QString &text);

    void Write(const QString &section, const QString &key, const QString &value);
    std::optional<QString> Read(const QString &section, const QString &key) const;
    int ReadCount(const QString &section, const QString &key) const { return Read(section, key).value_or("0").toInt(); }
    QString Text() const;

private:
    struct TSection
    {
        QString Name;
        QStringList Lines;
    };
    std::vector<TSection> FSections;
    QHash<QString, QString> FValues;
};

TIniText::TIniText(const QString &text)
{
    QString section;
    for (const QString &line : text.split('\n')) {
        const QString trimmed = line.trimmed();
        if (trimmed.startsWith('[') && trimmed.endsWith(']'))
            section = trimmed.mid(1, trimmed.size() - 2);
        else if (const qsizetype end = trimmed.indexOf('='); end > 0)
            Write(section, trimmed.left(end).trimmed(), trimmed.mid(end + 1).trimmed());
    }
}

void TIniText::Write(const QString &section, const QString &key, const QString &value)
{
    const auto found =
        std::find_if(FSections.begin(), FSections.end(), [&](const TSection &known) { return known.Name == section; });
    TSection &owner = found == FSections.end() ? FSections.emplace_back(TSection{section, {}}) : *found;
    owner.Lines.append(key + '=' + value);
    FValues.insert((section + '\n' + key).toLower(), value);
}

std::optional<QString> TIniText::Read(const QString &section, const QString &key) const
{
    const auto found = FValues.find((section + '\n' + key).toLower());
    return found == FValues.end() ? std::nullopt : std::optional(*found);
}

QString TIniText::Text() const
{
    QString text;
    for (const TSection &section : FSections)
        text += '[' + section.Name + "]\r\n" + section.Lines.join("\r\n") + "\r\n\r\n";
    return text;
}

// ---- Properties in it

bool NeedsCode(const TPropNode &value)
{
    static const QRegularExpression lost("^\\s|\\s$|[\\x{0}-\\x{1f}\\x{85}\\x{2028}\\x{2029}]");
    return value.OfAnyType || value.Kind == pkBinary || value.Text == u"nil" || value.Text.contains(lost) ||
           !value.Text.isValidUtf16();
}

void Write(TIniText &ini, const TPropNode &value, const QString &section, const QString &prefix)
{
    const QString key = prefix + value.Name;
    const QString ownSection = section + '.' + key;
    switch (value.Kind) {
    case pkObject:
        for (const TPropNode &node : value.Nodes)
            Write(ini, node, section, key);
        break;
    case pkItems:
        ini.Write(section, key + ".Count", QString::number(value.Nodes.size()));
        for (size_t i = 0; i < value.Nodes.size(); ++i) {
            for (const TPropNode &node : value.Nodes[i].Nodes)
                Write(ini, node, ownSection, QStringLiteral("Item%1_").arg(i));
        }
        break;
    case pkLines:
        if (!value.Lines.isEmpty())
            ini.Write(ownSection, "Count", QString::number(value.Lines.size()));
        for (int i = 0; i < value.Lines.size(); ++i) {
            TPropNode line;
            line.Name = QStringLiteral("Item%1").arg(i);
            line.Kind = pkText;
            line.Text = value.Lines[i];
            Write(ini, line, ownSection, {});
        }
        break;
    case pkSet:
        ini.Write(section, key, '[' + value.Lines.join(',') + ']');
        break;
    default:
        if (NeedsCode(value))
            ini.Write(section, key + Coded, ValueToText(value));
        else
            ini.Write(section, key, value.Text);
    }
}

/// Fills the value, which holds what the property has now; false when the text has nothing for it.
bool Read(const TIniText &ini, TPropNode &value, const QString &section, const QString &prefix)
{
    const QString key = prefix + value.Name;
    const QString ownSection = section + '.' + key;
    const QString name = value.Name;
    switch (value.Kind) {
    case pkObject:
        std::erase_if(value.Nodes, [&](TPropNode &node) { return !Read(ini, node, section, key); });
        return !value.Nodes.empty();
    case pkItems: {
        const auto count = ini.Read(section, key + ".Count");
        value.Nodes.assign(qMin(count.value_or("0").toUInt(), MaxItems), DefaultProps(value.ItemClass));
        for (size_t i = 0; i < value.Nodes.size(); ++i) {
            std::erase_if(value.Nodes[i].Nodes, [&](TPropNode &node) {
                return !Read(ini, node, ownSection, QStringLiteral("Item%1_").arg(i));
            });
        }
        return count.has_value();
    }
    case pkLines:
        value.Lines.clear();
        for (int i = 0, count = ini.ReadCount(ownSection, "Count"); i < count; ++i) {
            TPropNode line;
            line.Name = QStringLiteral("Item%1").arg(i);
            Read(ini, line, ownSection, {});
            value.Lines.append(line.Text);
        }
        return !value.Lines.isEmpty();
    default:
        if (const auto coded = ini.Read(section, key + Coded)) {
            value = TextToValue(*coded);
        } else {
            const auto text = ini.Read(section, key);
            value = TPropNode();
            value.Text = text.value_or(QString());
            if (!text)
                return false;
        }
        value.Name = name;
        return true;
    }
}

} // namespace

void TPropsStorage::Add(QObject *component, const QString &property)
{
    const QMetaObject *const metaObject = component->metaObject();
    for (int i = metaObject->propertyCount() - 1; i >= 0; --i) {
        if (property.compare(QLatin1StringView(metaObject->property(i).name()), Qt::CaseInsensitive) == 0) {
            FStored.append({component, metaObject->property(i)});
            return;
        }
    }
}

static QString KeyPrefix(const QObject *component)
{
    return component->objectName() + '_';
}

QString TPropsStorage::Text() const
{
    TIniText ini;
    for (const TStored &stored : FStored) {
        if (!stored.Component || stored.Component->objectName().isEmpty())
            continue;
        if (const auto value = ReadProp(stored.Component.get(), stored.Property))
            Write(ini, *value, StoredSection, KeyPrefix(stored.Component));
    }
    return ini.Text();
}

void TPropsStorage::Load(const QString &text) const
{
    const TIniText ini(text);
    std::vector<std::pair<const TStored *, TPropNode>> found;
    for (const TStored &stored : FStored) {
        if (!stored.Component || stored.Component->objectName().isEmpty())
            continue;
        auto value = ReadProp(stored.Component.get(), stored.Property);
        if (value && Read(ini, *value, StoredSection, KeyPrefix(stored.Component)))
            found.emplace_back(&stored, std::move(*value));
    }
    QStringList failed;
    for (const auto &[stored, value] : found)
        failed += WriteProp(stored->Component.get(), stored->Property, value);
    if (!failed.isEmpty())
        ReportDamagedProps(StoredSection, failed.join(", "));
}
