#pragma once

#include "../../cmake/pch.h"

#include <gtest/gtest.h>

// A failed comparison shows Qt's texts and values as people read them.
inline void PrintTo(const QString &text, std::ostream *out)
{
    *out << '"' << text.toStdString() << '"';
}
inline void PrintTo(const QVariant &value, std::ostream *out)
{
    QString text;
    QDebug(&text).noquote() << value;
    *out << text.toStdString();
}
