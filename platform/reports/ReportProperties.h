#pragma once

#include <QObject>
#include <QVariant>

// The properties of a template's objects as templates and scripts write them: lengths in millimetres, colours and named
// values as texts, and those of a text's look as if they were its own.

QVariant ReportProperty(const QObject *object, const QString &name);
/// False when there is no such property; a value that does not suit it raises EReportError.
bool SetReportProperty(QObject *object, const QString &name, const QVariant &value);

/// Sets a property of a record such as a look.
bool SetGadgetProperty(const QMetaObject &type, void *gadget, const QString &name, const QVariant &value);
/// The value in the property's own type.
QVariant ToPropertyType(const QMetaProperty &property, const QVariant &value);
