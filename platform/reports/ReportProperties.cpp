#include "ReportProperties.h"

#include "EReportError.h"
#include "TReportObjects.h"
#include "platform/data/Formats.h"

namespace {

constexpr double LongestLength = 5000; // millimetres or points

QMetaProperty Find(const QMetaObject &type, const QString &name)
{
    return type.property(type.indexOfProperty(name.toLatin1().constData()));
}

/// Places of bands and views; pages and looks keep their lengths as they are written.
bool IsLength(const QObject *object, const QMetaProperty &property)
{
    return property.typeId() == QMetaType::Double && qobject_cast<const TReportObject *>(object) &&
           qstrcmp(property.name(), "LineWidth") != 0;
}

template <class T>
auto *LookOf(T *object)
{
    using TMemo = std::conditional_t<std::is_const_v<T>, const TMemoView, TMemoView>;
    auto *memo = qobject_cast<TMemo *>(object);
    return memo ? &memo->Look : nullptr;
}

} // namespace

QVariant ToPropertyType(const QMetaProperty &property, const QVariant &value)
{
    const QString text = value.toString().trimmed();
    QVariant result = value;
    bool good = true;
    if (property.isEnumType()) {
        const QMetaEnum keys = property.enumerator();
        const QByteArray key = QString(text).replace(u' ', u'|').toLatin1();
        const int number = keys.isFlag() ? keys.keysToValue(key, &good) : keys.keyToValue(key, &good);
        if (!good && value.typeId() != QMetaType::QString)
            return value;
        result = number;
    } else if (property.typeId() == QMetaType::Bool && value.typeId() == QMetaType::QString) {
        good = text == QLatin1String("yes") || text == QLatin1String("no");
        result = text == QLatin1String("yes");
    } else if (property.typeId() == QMetaType::QColor && value.typeId() != QMetaType::QColor) {
        const QColor color(text);
        good = color.isValid() || text.isEmpty();
        result = color;
    } else {
        good = result.convert(property.metaType()) &&
               (property.typeId() != QMetaType::Double || std::abs(result.toDouble()) <= LongestLength); // nor "nan"
    }
    if (!good)
        throw EReportError(QStringLiteral("Właściwość %1 nie może mieć wartości „%2”.").arg(property.name(), text));
    return result;
}

bool SetGadgetProperty(const QMetaObject &type, void *gadget, const QString &name, const QVariant &value)
{
    const QMetaProperty property = Find(type, name);
    return property.isValid() && property.writeOnGadget(gadget, ToPropertyType(property, value));
}

QVariant ReportProperty(const QObject *object, const QString &name)
{
    const QMetaProperty property = Find(*object->metaObject(), name);
    if (property.isValid() && name != QLatin1String("objectName")) {
        const QVariant value = property.read(object);
        return IsLength(object, property) ? value.toDouble() / ReportMm : value;
    }
    const TTextLook *look = LookOf(object);
    const QMetaProperty ofLook = look ? Find(TTextLook::staticMetaObject, name) : QMetaProperty();
    return ofLook.isValid() ? ofLook.readOnGadget(look) : QVariant();
}

bool SetReportProperty(QObject *object, const QString &name, const QVariant &value)
{
    const QMetaProperty property = Find(*object->metaObject(), name);
    if (property.isValid() && name != QLatin1String("objectName")) {
        const QVariant own = ToPropertyType(property, value);
        return property.write(object, IsLength(object, property) ? QVariant(own.toDouble() * ReportMm) : own);
    }
    TTextLook *look = LookOf(object);
    return look && SetGadgetProperty(TTextLook::staticMetaObject, look, name, value);
}
