#pragma once

#include <QStringView>

#include <vector>

/// A pattern of LIKE, read once: "%" any characters, "_" one, "\" before either the sign itself.
class TLikePattern
{
public:
    explicit TLikePattern(QStringView pattern, Qt::CaseSensitivity sensitivity = Qt::CaseInsensitive);
    bool Matches(QStringView text) const;

private:
    struct TSign
    {
        enum TKind { Exact, One, Run } Kind;
        char16_t Code; // of an exact one
    };
    char16_t Folded(QChar c) const;

    const Qt::CaseSensitivity FSensitivity;
    std::vector<TSign> FSigns;
};
