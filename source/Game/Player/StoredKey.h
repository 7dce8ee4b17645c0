#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <vector>

// A key of the player's state is one line in the class that owns its dictionary: name, key, type, default, and what a
// read does when the key is missing.
//
//     STORED_KEY(Stars, "stars", int32_t, 0, WriteBack);      // int32_t Stars() const, void SetStars(int32_t) const
//     STORED_KEY(Name, "name", std::string, "", LeaveMissing);
//     STORED_GETTER(Count, "count", int32_t, 0, WriteBack);    // for a setter that does more, and is written out
//     STORED_OVERRIDE(Locale, "locale", std::string, "", WriteBack);   // an interface's pair: the setter isn't const
//     STORED_AND_SENT(Step, "step", int32_t, 0, WriteBack);   // the setter also tells the backend
//     STORED_DICTIONARY(Users, "users");                      // made where it is missing or something else
//
// - The class needs a StateData() that returns its dictionary. StateComponent and Norvex::IStateWrapper have one.
// - The types are bool, int32_t, int64_t, float, double, std::string, StoredText, and enumerations, which are stored as
//   their 32-bit number.
// - A key's WriteBack or LeaveMissing is part of the stored format.
// - A value of another type is converted. One that does not convert is logged once, reads as the default, and stays
//   until it is set. A null text reads as no text, any other null as the default.
// - For a key made at run time: ReadStored<int32_t>(dict, ToText(day), 0, IfMissing::WriteBack).
// - Nothing here saves anything: call ApplyChanges of the User after your changes.
#define STORED_KEY(Name, key, T, defaultValue, ifMissing)                                                              \
    void Set##Name(::Tarrowby::StoredArgument<T> value) const { ::Tarrowby::WriteStored<T>(StateData(), key, value); } \
    STORED_GETTER(Name, key, T, defaultValue, ifMissing)

#define STORED_OVERRIDE(Name, key, T, defaultValue, ifMissing)                                                         \
    void Set##Name(::Tarrowby::StoredArgument<T> value) override {                                                     \
        ::Tarrowby::WriteStored<T>(StateData(), key, value);                                                           \
    }                                                                                                                  \
    STORED_GETTER(Name, key, T, defaultValue, ifMissing, override)

#define STORED_AND_SENT(Name, key, T, defaultValue, ifMissing)                                                         \
    void Set##Name(::Tarrowby::StoredArgument<T> value) const {                                                        \
        ::Tarrowby::WriteStored<T>(StateData(), key, value);                                                           \
        ::Tarrowby::SendState();                                                                                       \
    }                                                                                                                  \
    STORED_GETTER(Name, key, T, defaultValue, ifMissing)

#define STORED_DICTIONARY(Name, key)                                                                                   \
    void Set##Name(const ::Foundation::Dictionary &value) const { StateData().Set(key, value); }                       \
    ::Foundation::Dictionary Name() const { return GetSubDictionary(key, true); }                                      \
    static_assert(true)

#define STORED_GETTER(Name, key, T, defaultValue, ifMissing, ...)                                                      \
    T Name() const __VA_ARGS__ {                                                                                       \
        return ::Tarrowby::ReadStored<T>(StateData(), key, defaultValue, ::Tarrowby::IfMissing::ifMissing);            \
    }                                                                                                                  \
    static_assert(true)

namespace Tarrowby {

enum class IfMissing : bool { LeaveMissing, WriteBack };

// A text that may be stored as null.
using StoredText = std::optional<std::string>;

template <typename T>
using StoredArgument = std::conditional_t<std::is_scalar_v<T>, T, const T &>;

// Without a dictionary, reads give the default and writes do nothing.
template <typename T>
    requires(!Enumeration<T>)
T ReadStored(const Dictionary &dictionary, std::string_view key, StoredArgument<T> defaultValue, IfMissing ifMissing);
template <typename T>
    requires(!Enumeration<T>)
void WriteStored(const Dictionary &dictionary, std::string_view key, StoredArgument<T> value);

// Returns a copy of the keys, so that a loop over them can remove entries.
std::vector<std::string> StoredKeysOf(const Dictionary &dictionary);
// Hands the changes to the client, which tells the backend, but doesn't write them to the device.
void SendState();

template <Enumeration E>
E ReadStored(const Dictionary &dictionary, std::string_view key, E defaultValue, IfMissing ifMissing) {
    return E(ReadStored<int32_t>(dictionary, key, int32_t(defaultValue), ifMissing));
}
template <Enumeration E>
void WriteStored(const Dictionary &dictionary, std::string_view key, E value) {
    WriteStored<int32_t>(dictionary, key, int32_t(value));
}

}
