#pragma once

#include "Foundation/Describe.h"

#include <span>
#include <string_view>
#include <vector>

namespace LevelEditor {

// A function that configuration calls by its name.
struct Hook {
    std::string_view name;
    size_t parameterCount;
    Value (*call)(std::span<const Value> arguments);
};

// The mark of a class with hooks: functions that the workbench knows only by their names in its configuration.
//
//     void LevelHooks::Describe(TypeDescription<LevelHooks> type) {
//         type.Mark(Hooks<&LevelHooks::PreSave, &LevelHooks::Validate>());
//     }
//     DESCRIBED_TYPE(LevelHooks, "LevelEditor.LevelHooks")
//
// Hooks are static. They take and return whatever a Value can hold, and may return a routine. What a hook has to fill
// in is passed as a std::shared_ptr.
struct HookList {
    std::vector<Hook> hooks;

    const Hook *Find(std::string_view name) const;
};

namespace Detail {

std::string_view HookNameIn(std::string_view signature);

template <typename T>
Value ResultOfHook(T &&result) {
    using Plain = std::remove_cvref_t<T>;
    if constexpr (std::is_constructible_v<Value, T>)
        return Value(std::forward<T>(result));
    else if constexpr (std::is_copy_constructible_v<Plain>)
        return Value::Box(std::forward<T>(result));
    else
        return Value::Box(std::make_shared<Plain>(std::forward<T>(result)));
}

template <typename T>
struct HookOf;
template <typename R, typename... Parameters>
struct HookOf<R (*)(Parameters...)> {
    static constexpr size_t parameterCount = sizeof...(Parameters);

    template <auto function>
    static Value Call(std::span<const Value> arguments) {
        return [&]<size_t... indices>(std::index_sequence<indices...>) -> Value {
            if constexpr (std::is_void_v<R>) {
                function(Convert<std::remove_cvref_t<Parameters>>(arguments[indices])...);
                return {};
            } else
                return ResultOfHook(function(Convert<std::remove_cvref_t<Parameters>>(arguments[indices])...));
        }(std::index_sequence_for<Parameters...>());
    }
};

}

template <auto... functions>
HookList Hooks() {
    return {{Hook{Detail::HookNameIn(Foundation::Detail::SignatureOver<functions>()),
                  Detail::HookOf<decltype(functions)>::parameterCount,
                  &Detail::HookOf<decltype(functions)>::template Call<functions>}...}};
}

}
