#include "TReportScript.h"

#include <QVariantList>

#include <condition_variable>
#include <thread>

#include "EReportError.h"
#include "ReportExpressions.h"
#include "ReportProperties.h"
#include "platform/data/Formats.h"

/// Waits on a thread of its own and interrupts the engine when a call takes too long.
class TReportScript::TWatchdog
{
public:
    explicit TWatchdog(QJSEngine &engine) : FEngine(engine), FThread([this] { Watch(); }) {}
    ~TWatchdog()
    {
        Change([this] { FEnded = true; });
        FThread.join();
    }

    void Begin(std::chrono::milliseconds longest)
    {
        FEngine.setInterrupted(false);
        Change([&] { FDeadline = std::chrono::steady_clock::now() + longest; });
    }
    void End()
    {
        Change([this] { FDeadline.reset(); });
    }

private:
    void Change(const std::function<void()> &change)
    {
        const std::lock_guard lock(FMutex);
        change();
        FChanged.notify_one();
    }

    void Watch()
    {
        std::unique_lock lock(FMutex);
        while (!FEnded) {
            if (!FDeadline) {
                FChanged.wait(lock);
            } else if (std::chrono::steady_clock::now() >= *FDeadline) {
                FEngine.setInterrupted(true);
                FDeadline.reset();
            } else {
                FChanged.wait_until(lock, *FDeadline);
            }
        }
    }

    QJSEngine &FEngine;
    std::mutex FMutex;
    std::condition_variable FChanged;
    std::optional<std::chrono::steady_clock::time_point> FDeadline;
    bool FEnded = false;
    std::thread FThread;
};

/// What a script gets of the program is functions, never the object itself. And the program enters a script through
/// these doors alone: behind them even reading a name or turning an object into a text may run code, or throw anything.
/// Promises would run when nobody watches.
static const char *const Surroundings = R"((function(host, names, global) {
    const { String, Number, Object, Date, ArrayBuffer } = global;
    const plain = value => Object(value) !== value || value instanceof Date || value instanceof ArrayBuffer
        ? value : String(value);
    const view = index => new Proxy({}, {
        get: (target, name) => host.Get(index, String(name)),
        set: (target, name, value) => { host.Set(index, String(name), plain(value)); return true; } });
    const tell = error => {
        try { host.Thrown(String(error), Number(error && error.lineNumber) || 0); } catch (e) { host.Thrown('?', 0); }
    };
    const door = work => (a, b) => { try { return plain(work(a, b)); } catch (error) { tell(error); } };

    delete global.Promise;
    global.report = Object.freeze({ Value: (name, field) => host.Value(name, field === undefined ? '' : field) });
    for (const name of names)
        global[name] = (...values) => host.CallProgram(name, values.map(plain));
    return {
        tell,
        has: door(name => typeof global[name] === 'function'),
        read: door(name => { const value = global[name]; return typeof value === 'function' ? undefined : value; }),
        call: door((name, values) => global[name](...values)),
        callWith: door((name, index) => { global[name](view(index)); }) };
}))";

TReportScript::TReportScript(IReportValues &values, const QStringList &functions, std::chrono::milliseconds longestCall)
    : FValues(values), FLongestCall(longestCall), FWatchdog(std::make_unique<TWatchdog>(FEngine))
{
    QJSEngine::setObjectOwnership(this, QJSEngine::CppOwnership);
    FDoors = FEngine.evaluate(QLatin1String(Surroundings))
                 .call({FEngine.newQObject(this), FEngine.toScriptValue(functions), FEngine.globalObject()});
}

TReportScript::~TReportScript()
{
    while (!FUnchanged.empty())
        Restore(FUnchanged.begin()->first);
}

void TReportScript::Start(const QString &source)
{
    Run([&] {
        QStringList thrownAt;
        const QJSValue result = FEngine.evaluate(source, {}, 1, &thrownAt);
        return result.isError() || !thrownAt.isEmpty() ? Enter("tell", {result}) : QJSValue();
    });
}

QJSValue TReportScript::Enter(const char *door, const QJSValueList &arguments) const
{
    return FDoors.property(QLatin1String(door)).call(arguments);
}

void TReportScript::Thrown(const QString &text, int line)
{
    FThrown = line > 0 ? QStringLiteral("Błąd w skrypcie szablonu wydruku, wiersz %1: %2").arg(line).arg(text)
                       : QStringLiteral("Błąd w skrypcie szablonu wydruku: %1").arg(text);
}

QVariant TReportScript::Run(const std::function<QJSValue()> &call)
{
    // A script may reach another function through the report's values: the time is that of the outermost call.
    if (FCalls++ == 0)
        FWatchdog->Begin(FLongestCall);
    const QVariant result = FromScript(call());
    if (--FCalls == 0)
        FWatchdog->End();
    const std::exception_ptr failure = std::exchange(FFailure, nullptr);
    const std::optional<QString> thrown = std::exchange(FThrown, {});
    if (FEngine.isInterrupted())
        throw EReportError(QStringLiteral("Skrypt szablonu wydruku nie skończył pracy w ciągu %1 sekund i został "
                                          "przerwany.")
                               .arg(double(FLongestCall.count()) / 1000));
    if (!thrown)
        return result;
    if (failure)
        std::rethrow_exception(failure);
    throw EReportError(*thrown);
}

bool TReportScript::HasFunction(const QString &name)
{
    return Run([&] { return Enter("has", {name}); }).toBool();
}

QVariant TReportScript::Call(const QString &name, const QVariantList &arguments)
{
    return Run([&] {
        QJSValue values = FEngine.newArray();
        for (qsizetype i = 0; i < arguments.size(); ++i)
            values.setProperty(quint32(i), ToScript(arguments[i]));
        return Enter("call", {name, values});
    });
}

void TReportScript::CallWith(const QString &name, QObject *object)
{
    if (!HasFunction(name))
        throw EReportError(
            QStringLiteral("Szablon wydruku wywołuje funkcję %1, której nie ma w jego skrypcie.").arg(name));
    if (!FObjects.contains(object))
        FObjects += object;
    const int index = int(FObjects.indexOf(object));
    Restore(index);
    Run([&] { return Enter("callWith", {name, index}); });
}

QVariant TReportScript::Value(const QString &name)
{
    return Run([&] { return Enter("read", {name}); });
}

/// An error of the program must not pass through the engine: it waits until the script has ended.
template <class F>
QJSValue TReportScript::Guarded(F &&call)
{
    try {
        return call();
    } catch (const std::exception &error) {
        FFailure = std::current_exception();
        FEngine.throwError(QString::fromUtf8(error.what()));
        return {};
    }
}

QJSValue TReportScript::Value(const QString &name, const QString &field)
{
    return Guarded([&] {
        QVariant value;
        if (field.isEmpty())
            FValues.NamedValue(name, value);
        else
            value = FValues.FieldValue(name, field);
        return ToScript(value);
    });
}

QJSValue TReportScript::CallProgram(const QString &function, const QJSValue &arguments)
{
    return Guarded([&] {
        QVariantList values;
        for (int i = 0; i < arguments.property("length").toInt(); ++i)
            values += FromScript(arguments.property(quint32(i)));
        TExpression::TFunction found;
        return FValues.FindFunction(function, found) ? ToScript(found(values)) : QJSValue();
    });
}

QJSValue TReportScript::Get(int object, const QString &property)
{
    return Guarded([&] { return ToScript(ReportProperty(FObjects[object], property)); });
}

void TReportScript::Restore(int object)
{
    const auto changed = FUnchanged.extract(object);
    if (!changed)
        return;
    for (const auto &[property, value] : changed.mapped().Properties)
        SetReportProperty(FObjects[object], property, value);
    if (auto *const memo = qobject_cast<TMemoView *>(FObjects[object]))
        memo->Look = *changed.mapped().Look;
}

void TReportScript::Set(int object, const QString &property, const QJSValue &value)
{
    Guarded([&]() -> QJSValue {
        TUnchanged &before = FUnchanged[object];
        const auto *const memo = qobject_cast<TMemoView *>(FObjects[object]);
        if (memo && !before.Look)
            before.Look = memo->Look;
        const bool isKept = std::any_of(before.Properties.cbegin(), before.Properties.cend(),
                                        [&](const auto &kept) { return kept.first == property; });
        if (!isKept)
            before.Properties += {property, ReportProperty(FObjects[object], property)};
        if (!SetReportProperty(FObjects[object], property, value.toVariant()))
            throw EReportError(
                QStringLiteral("Obiekt %1 nie ma właściwości %2.").arg(FObjects[object]->objectName(), property));
        return {};
    });
}

QJSValue TReportScript::ToScript(const QVariant &value)
{
    if (!value.isValid())
        return QJSValue(QJSValue::NullValue);
    if (value.typeId() == QMetaType::QDate)
        return FEngine.toScriptValue(value.toDate().startOfDay());
    if (const auto number = value.typeId() == QMetaType::Bool ? std::nullopt : ToDecimal(value))
        return QJSValue(number->ToDouble());
    if (value.typeId() == QMetaType::QColor)
        return QJSValue(value.value<QColor>().name());
    return FEngine.toScriptValue(value);
}

QVariant TReportScript::FromScript(const QJSValue &value)
{
    if (value.isUndefined() || value.isNull())
        return {};
    if (value.isNumber()) {
        const auto number = ToDecimal(value.toNumber());
        return number ? QVariant::fromValue(*number) : QVariant();
    }
    return value.toVariant();
}
