#pragma once

#include <memory>

#include "platform/data/EError.h"

/// Guards what there is only one of, such as a table of the session's own or the object that documents are edited in.
/// Who comes while somebody else is inside is refused with a message.
///
///     TSingleEntry Editing{"Inny dokument jest już otwarty. Zamknij go najpierw."};
///     const auto document = Editing.Enter(Document);
class TSingleEntry
{
public:
    explicit TSingleEntry(const char *refusal) : FRefusal(refusal) {}

    /// The object is the caller's until he lets go of the answer.
    template <class T>
    [[nodiscard]] std::shared_ptr<T> Enter(T &object)
    {
        if (!FHolder.expired())
            throw EError(QString::fromUtf8(FRefusal));
        const std::shared_ptr<T> held(&object, [](T *) {});
        FHolder = held;
        return held;
    }

private:
    const char *const FRefusal;
    std::weak_ptr<void> FHolder;
};
