#pragma once

#include <algorithm>
#include <exception>

/// Calls back for each listener of a list that may change meanwhile. An error of one does not keep the others from
/// being told; the first is raised afterwards.
template <class TList, class TTell>
void TellAll(const TList &listeners, TTell tell)
{
    if (listeners.empty())
        return;
    std::exception_ptr error;
    for (auto *const listener : TList(listeners)) {
        if (std::find(listeners.begin(), listeners.end(), listener) == listeners.end())
            continue;
        try {
            tell(listener);
        } catch (...) {
            if (!error)
                error = std::current_exception();
        }
    }
    if (error)
        std::rethrow_exception(error);
}
