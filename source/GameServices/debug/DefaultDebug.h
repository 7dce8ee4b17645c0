#pragma once

#include "Foundation/Types.h"
#include "GameServices/debug/Debug.h"

#include <memory>

namespace gs::environment {
class Environment;
}

namespace gs::debug {

// Starts with a copy of the flags that were set for the whole process.
class DefaultDebug : public Debug, public std::enable_shared_from_this<DefaultDebug> {
public:
    // Reading this flag returns the object itself, boxed as a std::shared_ptr, so that a new client can copy its flags.
    static constexpr std::string_view SELF = "__self";

    explicit DefaultDebug(const environment::Environment *env);
    static void Describe(TypeDescription<DefaultDebug> type);

    Value GetDebug(std::string_view flag) const override;
    Value SetDebug(std::string_view flag, const Value &value) override;

private:
    Dictionary flags;
};

}
