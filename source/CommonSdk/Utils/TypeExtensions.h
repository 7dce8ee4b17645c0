#pragma once

#include <optional>

namespace Kelvane::CommonSdk {

template <typename T>
inline constexpr bool IsNullable = false;
template <typename T>
inline constexpr bool IsNullable<std::optional<T>> = true;

namespace Detail {
template <template <typename...> class Generic, typename... Arguments>
void AcceptGeneric(const Generic<Arguments...> *);
}

// Whether T is an instance of the class template or derives from one.
template <typename T, template <typename...> class Generic>
concept IsSubclassOfRawGeneric = requires(const T *object) { Detail::AcceptGeneric<Generic>(object); };

}
