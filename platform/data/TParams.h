#pragma once

#include <QVariant>

#include "TField.h"

/// A statement's parameter, written ":name" in its text.
struct TParam
{
    QString Name;
    QVariant Value;
    TFieldType DataType = ftUnknown;
};

/// The parameters of a statement, in order. Names are compared without regard to case.
class TParams
{
public:
    TParams() = default;
    TParams(std::initializer_list<TParam> params) : FParams(params) {}

    /// The parameters a text names, each once, with the values that the given ones hold already.
    static TParams Parsed(const QString &sql, const TParams &known = {});

    int Count() const { return int(FParams.size()); }
    TParam &operator[](int index) { return FParams[index]; }
    const TParam &operator[](int index) const { return FParams[index]; }
    TParam *Find(const QString &name);
    const TParam *Find(const QString &name) const;
    /// Sets the value; a parameter not there yet is added.
    void Set(const QString &name, const QVariant &value);
    void Clear() { FParams.clear(); }

    auto begin() { return FParams.begin(); }
    auto end() { return FParams.end(); }
    auto begin() const { return FParams.begin(); }
    auto end() const { return FParams.end(); }

private:
    QList<TParam> FParams;
};
