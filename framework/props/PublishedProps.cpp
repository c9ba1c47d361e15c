#include "PublishedProps.h"

#include "TCollection.h"

#include "platform/data/Formats.h"
#include "platform/data/TDecimal.h"
#include "platform/data/TField.h"

static const QDate FirstDay(1899, 12, 30);
static constexpr int DayLength = 24 * 60 * 60 * 1000;

TPublished::TPublished(QObject *object) : FObject(object), FClass(object->metaObject()) {}

QString TPublished::ClassName() const
{
    const int stored = FClass->indexOfClassInfo("StoredAs");
    return QString::fromLatin1(stored < 0 ? FClass->className() : FClass->classInfo(stored).value());
}

static int FirstOwnProperty(const QMetaObject *metaObject)
{
    while (metaObject && metaObject->className()[0] != 'Q')
        metaObject = metaObject->superClass();
    return metaObject ? metaObject->propertyCount() : 0;
}

QList<QMetaProperty> TPublished::Properties() const
{
    QList<QMetaProperty> result;
    for (int i = FirstOwnProperty(FClass); i < FClass->propertyCount(); ++i) {
        if (FClass->property(i).isStored())
            result.append(FClass->property(i));
    }
    return result;
}

QObjectList TPublished::Children() const
{
    QObjectList result;
    for (QObject *const child : FObject ? FObject->children() : QObjectList()) {
        if (!child->objectName().isEmpty() && !TPublished(child).Properties().isEmpty())
            result.append(child);
    }
    return result;
}

QVariant TPublished::Read(const QMetaProperty &property) const
{
    return FObject ? property.read(FObject) : property.readOnGadget(FGadget);
}

bool TPublished::Write(const QMetaProperty &property, const QVariant &value) const
{
    return FObject ? property.write(FObject, value) : property.writeOnGadget(FGadget, value);
}

// ---- Enumerations

using TMembers = QList<std::pair<const char *, int>>;

/// Known from the start: other files publish their enumerations while the program's constants are still being made.
static constexpr TMembers::value_type FieldTypes[] = {
    {"ftUnknown", ftUnknown},
    {"ftString", ftString},
    {"ftSmallint", ftSmallint},
    {"ftInteger", ftInteger},
    {"ftLargeint", ftLargeint},
    {"ftBoolean", ftBoolean},
    {"ftFloat", ftFloat},
    {"ftCurrency", ftCurrency},
    {"ftFMTBcd", ftFMTBcd},
    {"ftDate", ftDate},
    {"ftTime", ftTime},
    {"ftDateTime", ftDateTime},
    {"ftTimeStamp", ftTimeStamp},
    {"ftMemo", ftMemo},
    {"ftBlob", ftBlob},
    // As older definitions of lists and queries have them.
    {"ftWideString", ftString},
    {"ftFixedChar", ftString},
    {"ftGuid", ftString},
    {"ftWord", ftInteger},
    {"ftAutoInc", ftInteger},
    {"ftBCD", ftCurrency},
    {"ftFmtMemo", ftMemo},
    {"ftGraphic", ftBlob},
};

static QHash<int, TMembers> &PublishedEnums()
{
    static QHash<int, TMembers> enums{
        {QMetaType::fromType<TFieldType>().id(), TMembers(std::begin(FieldTypes), std::end(FieldTypes))}};
    return enums;
}

void PublishEnum(QMetaType type, const TMembers &members)
{
    PublishedEnums().insert(type.id(), members);
}

static TMembers MembersOf(const QMetaProperty &property)
{
    if (!property.isEnumType())
        return PublishedEnums().value(property.typeId());
    TMembers members;
    for (int i = 0; i < property.enumerator().keyCount(); ++i)
        members.append({property.enumerator().key(i), property.enumerator().value(i)});
    return members;
}

// ---- Parts

/// The object behind a property that is a part of its owner. The variant keeps a part held by value.
static std::optional<TPublished> PartOf(const QMetaProperty &property, QVariant &value)
{
    const QMetaType type = value.metaType();
    if (type.flags() & QMetaType::PointerToQObject) {
        QObject *const object = value.value<QObject *>();
        if (object && !property.isWritable())
            return TPublished(object);
    } else if (type.flags() & QMetaType::PointerToGadget) {
        if (void *const gadget = *static_cast<void **>(value.data()))
            return TPublished(gadget, type.metaObject());
    } else if (type.flags() & QMetaType::IsGadget) {
        // Qt's own values (QLocale, QColorSpace ...) are gadgets without properties worth a part.
        if (type.metaObject()->className()[0] != 'Q')
            return TPublished(value.data(), type.metaObject());
    }
    return std::nullopt;
}

static TPropNode ReadItems(const TCollection &items)
{
    TPropNode node;
    node.Kind = pkItems;
    node.ItemClass = items.ItemClass();
    for (int i = 0; i < items.Count(); ++i)
        node.Nodes.push_back(ReadProps(TPublished(items.ItemAt(i), items.ItemClass())));
    return node;
}

// ---- Values

static QString DaysText(QDate date, QTime time, bool withTime)
{
    const double days = FirstDay.daysTo(date) + (time.isValid() ? double(time.msecsSinceStartOfDay()) / DayLength : 0);
    const QString text = QString::number(days, 'g', 15);
    // The point alone tells midnight from a day without a time.
    return withTime && !text.contains('.') ? text + ".0" : text;
}

static QVariant FromDays(const QString &text)
{
    const double days = text.toDouble();
    const qint64 msecs = qRound64(days * DayLength);
    qint64 day = msecs / DayLength, rest = msecs % DayLength;
    if (rest < 0) {
        --day;
        rest += DayLength;
    }
    const QTime time = QTime::fromMSecsSinceStartOfDay(int(rest));
    if (days >= 0 && days < 1)
        return time;
    return text.contains('.') ? QVariant(QDateTime(FirstDay.addDays(day), time)) : QVariant(FirstDay.addDays(day));
}

static bool IsDecimal(QMetaType type)
{
    return type == QMetaType::fromType<TDecimal>() || type == QMetaType::fromType<TCurrency>();
}

static TPropNode Leaf(TPropKind kind, const QString &text)
{
    TPropNode node;
    node.Kind = kind;
    node.Text = text;
    return node;
}

static TPropNode EnumLeaf(const QMetaProperty &property, const TMembers &members, int value)
{
    if (property.isFlagType()) {
        TPropNode node = Leaf(pkSet, {});
        node.Lines = QString::fromLatin1(property.enumerator().valueToKeys(value)).split('|', Qt::SkipEmptyParts);
        return node;
    }
    for (const auto &[name, number] : members) {
        if (number == value)
            return Leaf(pkWord, QString::fromLatin1(name));
    }
    return Leaf(pkNumber, QString::number(value));
}

static TPropNode NumberLeaf(double value, bool ofAnyType)
{
    const QString text = QString::number(value, 'g', QLocale::FloatingPointShortest);
    // Where the property does not say so, the point alone tells the number from an integer.
    const bool looksWhole = !text.contains('.') && !text.contains('e') && std::isfinite(value);
    return Leaf(pkNumber, ofAnyType && looksWhole ? text + ".0" : text);
}

static TPropNode DateLeaf(const QVariant &value)
{
    const QDateTime moment = value.toDateTime();
    if (value.typeId() == QMetaType::QTime && value.toTime().isValid())
        return Leaf(pkDate, DaysText(FirstDay, value.toTime(), false));
    if (!moment.isValid())
        return Leaf(pkWord, "nil");
    return Leaf(pkDate, DaysText(moment.date(), moment.time(), value.typeId() == QMetaType::QDateTime));
}

static std::optional<TPropNode> LeafOf(const QVariant &value, bool ofAnyType)
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
        return Leaf(pkWord, "nil");
    case QMetaType::Bool:
        return Leaf(pkWord, value.toBool() ? "True" : "False");
    case QMetaType::Double:
    case QMetaType::Float:
        return NumberLeaf(value.toDouble(), ofAnyType);
    case QMetaType::QString:
        return Leaf(pkText, value.toString());
    case QMetaType::QByteArray:
        return Leaf(pkBinary, QString::fromLatin1(value.toByteArray().toHex().toUpper()));
    case QMetaType::QDate:
    case QMetaType::QTime:
    case QMetaType::QDateTime:
        return DateLeaf(value);
    case QMetaType::QStringList: {
        TPropNode node = Leaf(pkLines, {});
        node.Lines = value.toStringList();
        return node;
    }
    case QMetaType::QColor: // Qt writes "no colour" as black
        if (!value.value<QColor>().isValid())
            return Leaf(pkWord, "nil");
        break;
    }
    if (IsDecimal(value.metaType()))
        return Leaf(pkMoney, value.value<TDecimal>().ToString());
    bool isNumber = false;
    const qint64 number = value.toLongLong(&isNumber);
    if (isNumber)
        return Leaf(pkNumber, QString::number(number));
    if (value.canConvert<QString>())
        return Leaf(pkText, value.toString());
    return std::nullopt;
}

static std::optional<TPropNode> NodeOf(const TPublished &object, const QMetaProperty &property)
{
    QVariant value = object.Read(property);
    if (value.metaType() == QMetaType::fromType<TCollection *>())
        return ReadItems(*value.value<TCollection *>());
    if (const auto part = PartOf(property, value))
        return ReadAllProps(*part);
    if (value.metaType().flags() & QMetaType::PointerToQObject)
        return std::nullopt;
    if (const TMembers members = MembersOf(property); !members.isEmpty())
        return EnumLeaf(property, members, value.toInt());
    const bool ofAnyType = property.typeId() == QMetaType::QVariant;
    auto node = LeafOf(value, ofAnyType);
    if (node)
        node->OfAnyType = ofAnyType;
    return node;
}

std::optional<TPropNode> ReadProp(const TPublished &object, const QMetaProperty &property)
{
    auto node = NodeOf(object, property);
    if (node)
        node->Name = QString::fromLatin1(property.name());
    return node;
}

TPropNode ReadAllProps(const TPublished &object)
{
    TPropNode node;
    node.Kind = pkObject;
    node.Name = object.Name();
    node.ClassName = object.ClassName();
    for (const QMetaProperty &property : object.Properties()) {
        if (auto value = ReadProp(object, property))
            node.Nodes.push_back(std::move(*value));
    }
    return node;
}

// ---- Differences from a new object

static TPropNode ReadNewObject(const QMetaObject *metaObject)
{
    if (metaObject->inherits(&QObject::staticMetaObject)) {
        const std::unique_ptr<QObject> object(metaObject->newInstance());
        return object ? ReadAllProps(object.get()) : TPropNode();
    }
    const QMetaType type = metaObject->metaType();
    void *const gadget = type.create();
    const TPropNode props = gadget ? ReadAllProps(TPublished(gadget, metaObject)) : TPropNode();
    type.destroy(gadget);
    return props;
}

const TPropNode &DefaultProps(const QMetaObject *metaObject)
{
    static std::unordered_map<const QMetaObject *, TPropNode> known;
    auto found = known.find(metaObject);
    if (found == known.end())
        found = known.emplace(metaObject, ReadNewObject(metaObject)).first;
    return found->second;
}

template <class TNode>
static auto *FindNode(TNode &object, const QString &name)
{
    const auto found = std::find_if(object.Nodes.begin(), object.Nodes.end(), [&](const TPropNode &node) {
        return node.Name.compare(name, Qt::CaseInsensitive) == 0;
    });
    return found == object.Nodes.end() ? nullptr : &*found;
}

static void RemoveDefaults(TPropNode &object, const TPropNode &defaults)
{
    std::erase_if(object.Nodes, [&](TPropNode &node) {
        const TPropNode *const standard = FindNode(defaults, node.Name);
        if (!standard)
            return false;
        if (node.Kind != pkObject)
            return node == *standard;
        RemoveDefaults(node, *standard);
        return node.Nodes.empty();
    });
}

TPropNode ReadProps(const TPublished &object)
{
    TPropNode props = ReadAllProps(object);
    RemoveDefaults(props, DefaultProps(object.Class()));
    return props;
}

void AddDefaults(TPropNode &object, const TPropNode &defaults)
{
    std::vector<TPropNode> missing;
    for (const TPropNode &standard : defaults.Nodes) {
        TPropNode *const node = FindNode(object, standard.Name);
        if (!node)
            missing.push_back(standard);
        else if (node->Kind == pkObject)
            AddDefaults(*node, standard);
    }
    object.Nodes.insert(object.Nodes.begin(), missing.begin(), missing.end());
}

// ---- From texts back to values

static bool IsNil(const TPropNode &node)
{
    return node.Kind == pkWord && (node.Text == u"nil" || node.Text == u"Null");
}

static QVariant ExactNumber(const QString &text)
{
    if (const auto number = TDecimal::Parse(text))
        return QVariant::fromValue(*number);
    bool isNumber = false;
    const double number = text.toDouble(&isNumber);
    return isNumber ? QVariant(number) : QVariant();
}

static const QString TextMark = QStringLiteral("$T");

/// Where a text alone must say what it is, "12.5C" is a number and "45000D" a date.
static QVariant FromTypedText(const QString &text)
{
    if (text.startsWith(TextMark))
        return text.mid(TextMark.size());
    const QString number = text.chopped(qMin<qsizetype>(1, text.size()));
    if (text.endsWith('C') && ExactNumber(number).isValid())
        return ExactNumber(number);
    if (text.endsWith('D') && ExactNumber(number).isValid())
        return FromDays(number);
    return text;
}

QString ToTypedText(const QString &text)
{
    const bool mistaken = text.startsWith(TextMark) || FromTypedText(text).typeId() != QMetaType::QString;
    return mistaken ? TextMark + text : text;
}

static QVariant OfAnyType(const TPropNode &node)
{
    switch (node.Kind) {
    case pkPlain:
        return FromTypedText(node.Text);
    case pkNumber: {
        bool isWhole = false;
        const qint64 whole = node.Text.toLongLong(&isWhole);
        if (!isWhole)
            return node.Text.toDouble();
        return whole == int(whole) ? QVariant(int(whole)) : QVariant(whole);
    }
    case pkMoney:
        return ExactNumber(node.Text);
    case pkDate:
        return FromDays(node.Text);
    case pkWord:
        if (node.Text == u"True" || node.Text == u"False")
            return node.Text == u"True";
        return IsNil(node) ? QVariant() : QVariant(node.Text);
    case pkBinary:
        return QByteArray::fromHex(node.Text.toLatin1());
    case pkLines:
    case pkSet:
        return node.Lines;
    default:
        return node.Text;
    }
}

static std::optional<int> MemberOf(const TMembers &members, const QString &name)
{
    for (const auto &[known, value] : members) {
        if (name.compare(QLatin1StringView(known), Qt::CaseInsensitive) == 0)
            return value;
    }
    return std::nullopt;
}

static std::optional<int> ToEnum(const TPropNode &node, const TMembers &members, bool isFlags)
{
    if (!isFlags)
        return MemberOf(members, node.Text);
    static const QRegularExpression separators("[\\s,\\[\\]]+");
    int value = 0;
    for (const QString &name : node.Kind == pkSet ? node.Lines : node.Text.split(separators))
        value |= MemberOf(members, name).value_or(0);
    return value;
}

static QVariant ToDate(const TPropNode &node)
{
    bool isNumber = false;
    node.Text.toDouble(&isNumber);
    if (isNumber)
        return FromDays(node.Text);
    const auto moment = ParseDateTime(node.Text);
    return moment ? QVariant(*moment) : QVariant();
}

static QVariant ToBool(const QString &text)
{
    for (const char *const name : {"False", "True"}) {
        if (text.compare(QLatin1StringView(name), Qt::CaseInsensitive) == 0)
            return name[0] == 'T';
    }
    return QVariant();
}

/// The value for a property of that type; an invalid one when the node makes no sense for it.
static QVariant ToType(const TPropNode &node, QMetaType type)
{
    if (IsNil(node))
        return QVariant(type);
    if (IsDecimal(type))
        return ExactNumber(node.Text);
    switch (type.id()) {
    case QMetaType::Bool:
        return ToBool(node.Text);
    case QMetaType::Int: {
        bool isNumber = false;
        const int number = node.Text.toInt(&isNumber);
        return isNumber ? QVariant(number) : QVariant();
    }
    case QMetaType::QStringList:
        return node.Lines;
    case QMetaType::QByteArray:
        return QByteArray::fromHex(node.Text.toLatin1());
    case QMetaType::QDate:
    case QMetaType::QTime:
    case QMetaType::QDateTime:
        return ToDate(node);
    default:
        return node.Text;
    }
}

static bool WriteValue(const TPublished &object, const QMetaProperty &property, const TPropNode &node)
{
    if (const TMembers members = MembersOf(property); !members.isEmpty()) {
        const auto value = ToEnum(node, members, property.isFlagType());
        return value && object.Write(property, *value);
    }
    if (property.typeId() == QMetaType::QVariant)
        return object.Write(property, OfAnyType(node));
    QVariant value = ToType(node, property.metaType());
    return value.isValid() && value.convert(property.metaType()) && object.Write(property, value);
}

static QStringList WriteItems(TCollection &items, const TPropNode &node)
{
    QStringList failed;
    items.Clear();
    for (const TPropNode &item : node.Nodes)
        failed += WriteProps(TPublished(items.AddItem(), items.ItemClass()), item);
    return failed;
}

QStringList WriteProp(const TPublished &object, const QMetaProperty &property, const TPropNode &node)
{
    QVariant value = object.Read(property);
    if (value.metaType() == QMetaType::fromType<TCollection *>())
        return WriteItems(*value.value<TCollection *>(), node);
    if (const auto part = PartOf(property, value)) {
        const QStringList failed = WriteProps(*part, node);
        if (value.metaType().flags() & QMetaType::IsGadget)
            object.Write(property, value);
        return failed;
    }
    return WriteValue(object, property, node) ? QStringList() : QStringList(node.Name);
}

QStringList WriteProps(const TPublished &object, const TPropNode &props)
{
    const QList<QMetaProperty> properties = object.Properties();
    QStringList failed;
    for (const TPropNode &node : props.Nodes) {
        const auto property = std::find_if(properties.begin(), properties.end(), [&](const QMetaProperty &candidate) {
            return node.Name.compare(QLatin1StringView(candidate.name()), Qt::CaseInsensitive) == 0;
        });
        if (property != properties.end())
            failed += WriteProp(object, *property, node);
    }
    return failed;
}

void ReportDamagedProps(const QString &whose, const QString &what)
{
    static QSet<std::pair<QString, QString>> reported;
    const std::pair report(whose, what);
    if (!reported.contains(report)) {
        reported.insert(report);
        qWarning().noquote() << "Uszkodzone ustawienia pominięto:" << whose << what;
    }
}
