#pragma once

#include "CommonSdk/Executor/Future.h"
#include "Foundation/Target.h"

namespace Kelvane::GemSdk {

// Wraps a continuation that uses its owner: after the owner's end, it fails instead of running.
template <typename F>
auto WhileAlive(const Target *owner, F continuation) {
    return [owner = Ref<const Target>(owner), continuation = std::move(continuation)](const auto &value) {
        if (!owner)
            throw CommonSdk::FutureCancelledException();
        return continuation(value);
    };
}

}
