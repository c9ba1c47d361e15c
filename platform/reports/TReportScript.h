#pragma once

#include <QJSEngine>
#include <QVariantList>

#include <chrono>
#include <exception>
#include <memory>
#include <unordered_map>

#include "TReportObjects.h"

class IReportValues;

/// The functions a template brings along, written in JavaScript. They reach the report's values and objects and nothing
/// else: no files, programs or network. One that does not end is interrupted.
class TReportScript : public QObject
{
    Q_OBJECT
public:
    /// Functions of the program, given by name, can be called from the script.
    TReportScript(IReportValues &values, const QStringList &functions, std::chrono::milliseconds longestCall);
    ~TReportScript() override;

    /// Runs what stands outside of functions.
    void Start(const QString &source);
    bool HasFunction(const QString &name);
    QVariant Call(const QString &name, const QVariantList &arguments);
    /// For events: the function gets the object, whose properties it may read and write. Each call finds them as the
    /// template has them, whatever it did to them before.
    void CallWith(const QString &name, QObject *object);
    /// The value of a variable of the script; invalid without one.
    QVariant Value(const QString &name);

    // What a script sees of the program, as "report".
    Q_INVOKABLE QJSValue Value(const QString &name, const QString &field);
    Q_INVOKABLE QJSValue CallProgram(const QString &function, const QJSValue &arguments);
    Q_INVOKABLE QJSValue Get(int object, const QString &property);
    Q_INVOKABLE void Set(int object, const QString &property, const QJSValue &value);
    Q_INVOKABLE void Thrown(const QString &text, int line);

private:
    class TWatchdog;
    /// An object as it was before the script changed it.
    struct TUnchanged
    {
        QList<std::pair<QString, QVariant>> Properties;
        std::optional<TTextLook> Look;
    };

    void Restore(int object);

    QJSValue ToScript(const QVariant &value);
    static QVariant FromScript(const QJSValue &value);
    QVariant Run(const std::function<QJSValue()> &call);
    QJSValue Enter(const char *door, const QJSValueList &arguments) const;
    template <class F>
    QJSValue Guarded(F &&call);

    IReportValues &FValues;
    const std::chrono::milliseconds FLongestCall;
    QJSEngine FEngine;
    std::unique_ptr<TWatchdog> FWatchdog; // ends before the engine does
    QJSValue FDoors;
    QList<QObject *> FObjects;
    std::unordered_map<int, TUnchanged> FUnchanged; // by object
    std::exception_ptr FFailure;                    // of the program, behind the error that the script sees
    std::optional<QString> FThrown;                 // the message for what the script has not caught
    int FCalls = 0;
};
