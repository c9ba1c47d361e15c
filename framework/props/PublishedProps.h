#pragma once

#include <QObject>
#include <QStringList>

#include <optional>
#include <vector>

// The published properties of an object (its Q_PROPERTYs) as a tree of plain texts: what every stored text is written
// from and read into.
//
// Stored are texts, lines, numbers, exact decimals, dates, bytes, yes and no, enumerations, anything Qt turns into a
// text and back, and the object's parts: a TCollection, a Q_GADGET, or a QObject behind a property that cannot be
// written. References to other objects are not. STORED false keeps a property out of stored texts in both directions.
// What Qt's own classes publish (a widget's font, style and so on) is nobody's setting.

enum TPropKind {
    pkPlain,  // a text that only the property understands; the same text as Lines for one that holds lines
    pkNumber, // with "." as the point
    pkMoney,  // an exact decimal
    pkDate,   // days since 30.12.1899, the time as a fraction
    pkWord,   // True, False, a member of an enumeration, nil
    pkSet,    // members, in Lines
    pkText,
    pkLines,
    pkBinary, // hexadecimal, in Text
    pkObject, // its properties are Nodes
    pkItems   // a collection: its items are Nodes
};

/// A published property, or an object with all of its own.
struct TPropNode
{
    QString Name;
    TPropKind Kind = pkPlain;
    bool OfAnyType = false; // the property takes values of every type: the text must tell which
    QString Text;
    QStringList Lines;
    QString ClassName;
    const QMetaObject *ItemClass = nullptr; // of a collection read from an object
    std::vector<TPropNode> Nodes;
    std::vector<TPropNode> Children; // components it owns

    bool operator==(const TPropNode &) const = default;
};

/// An object with published properties: a QObject, or a Q_GADGET by its address.
class TPublished
{
public:
    TPublished(QObject *object);
    template <class T>
    requires(!std::is_base_of_v<QObject, T>) TPublished(T *gadget) : TPublished(gadget, &T::staticMetaObject) {}
    TPublished(void *gadget, const QMetaObject *metaObject) : FGadget(gadget), FClass(metaObject) {}

    QString Name() const { return FObject ? FObject->objectName() : QString(); }
    /// What stored texts call the class; one that they know by another name says so: Q_CLASSINFO("StoredAs", "...").
    QString ClassName() const;
    const QMetaObject *Class() const { return FClass; }
    /// The components it owns that have a name and properties of their own.
    QObjectList Children() const;

    /// The properties that can be stored, in the order they are declared.
    QList<QMetaProperty> Properties() const;
    QVariant Read(const QMetaProperty &property) const;
    bool Write(const QMetaProperty &property, const QVariant &value) const;

private:
    QObject *FObject = nullptr;
    void *FGadget = nullptr;
    const QMetaObject *FClass;
};

/// Lets an enumeration that no class declares (Q_ENUM) be stored by the names of its members. A member may have
/// several, the first one is written.
void PublishEnum(QMetaType type, const QList<std::pair<const char *, int>> &members);

/// One property; nothing when its type cannot be stored.
std::optional<TPropNode> ReadProp(const TPublished &object, const QMetaProperty &property);
/// Sets it; names what made no sense.
QStringList WriteProp(const TPublished &object, const QMetaProperty &property, const TPropNode &node);

/// All published properties; the items of collections as ReadProps has them.
TPropNode ReadAllProps(const TPublished &object);
/// The properties that differ from a newly made object's. (A QObject class tells that when its constructor is
/// Q_INVOKABLE; without, all are taken.)
TPropNode ReadProps(const TPublished &object);
/// Sets what the node holds. Properties that are not there any more are passed over; those whose value makes no sense
/// keep theirs and are named in the answer.
QStringList WriteProps(const TPublished &object, const TPropNode &props);

/// What the properties of a newly made object of the class hold; no nodes when none can be made.
const TPropNode &DefaultProps(const QMetaObject *metaObject);
/// Adds what ReadProps had left out because it was as in a new object.
void AddDefaults(TPropNode &object, const TPropNode &defaults);

/// A text of a property that takes every type, as stored: "12C" alone would be a number, "$T12C" is the text.
QString ToTypedText(const QString &text);

/// Writes into the log, once for each text, that stored settings were damaged and are left out.
void ReportDamagedProps(const QString &whose, const QString &what);
