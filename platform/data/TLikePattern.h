#pragma once

#include <QStringView>

#include <vector>

/// A pattern of LIKE, read once: "%" any characters, "_" one, "\" before either the sign itself. Case does not matter.
class TLikePattern
{
public:
    explicit TLikePattern(QStringView pattern);
    bool Matches(QStringView text) const;

private:
    struct TSign
    {
        enum TKind { Exact, One, Run } Kind;
        char16_t Code; // of an exact one, in small letters
    };
    std::vector<TSign> FSigns;
};
