/*
 * Reads and writes single values of the player's state, converting between the stored Value and
 * the C++ type of the key. The STORED_ macros expand to calls of ReadStored and WriteStored. A
 * read can also write: with WriteBack it passes the default of a missing key to WriteStored.
 * Values of type int32_t go through AtStake in both directions, and enumerations with them,
 * because the header casts them to int32_t.
 */
#include "Game/Player/StoredKey.h"

#include "Game/Player/AtStake.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/ProcessState.h"
#include "GameServices/Client.h"

#include <set>

namespace Tarrowby {

namespace {

// Each unreadable key is reported once, because a screen may read it in every frame.
constinit ProcessWide<std::set<std::string>> reportedKeys;

// Logs the key without its value, which may be a text that the player has typed.
void ReportUnreadable(std::string_view key) {
    if (reportedKeys.Get().emplace(key).second)
        Kelvane::CommonSdk::LoggerManager::GetLogger("Tarrowby.StoredKey")
            .Warn("The stored value of \"{0}\" cannot be read, and counts as its default", key);
}

// A StoredText without text becomes a null Value, which ReadStored turns back into no text.
template <typename T>
Value ToStored(const T &value) {
    if constexpr (std::same_as<T, StoredText>)
        return value ? Value(*value) : Value();
    else
        return value;
}

}

template <typename T>
    requires(!Enumeration<T>)
T ReadStored(const Dictionary &dictionary, std::string_view key, StoredArgument<T> defaultValue, IfMissing ifMissing) {
    const Value *value = dictionary ? dictionary.Find(key) : nullptr;
    // What AtStake finds for a key that is present goes before the dictionary's own value. If it
    // doesn't convert, the default is returned without a log entry.
    if constexpr (std::same_as<T, int32_t>)
        if (const auto before = value ? AtStake::FindElsewhere(StateRecord(dictionary), key) : std::nullopt)
            return TryConvert<T>(*before).value_or(defaultValue);
    if (!value) {
        if (ifMissing == IfMissing::WriteBack)
            WriteStored<T>(dictionary, key, defaultValue);
        return defaultValue;
    }
    // A null text doesn't give the default: a null "currentAirship" reads as "", not as
    // "airship_default".
    if (value->IsNull())
        return std::is_scalar_v<T> ? defaultValue : T();
    if (std::optional<T> converted = TryConvert<T>(*value))
        return *std::move(converted);
    ReportUnreadable(key);
    return defaultValue;
}

template <typename T>
    requires(!Enumeration<T>)
void WriteStored(const Dictionary &dictionary, std::string_view key, StoredArgument<T> value) {
    if constexpr (std::same_as<T, int32_t>) {
        StateRecord record(dictionary);
        AtStake::Settle(record, key, value);
    } else if (dictionary) {
        dictionary.Set(key, ToStored(value));
    }
}

// The templates are defined only here, so a type without a line below fails to link.
#define STORED_TYPE(T)                                                                                                 \
    template T ReadStored<T>(const Dictionary &, std::string_view, StoredArgument<T>, IfMissing);                      \
    template void WriteStored<T>(const Dictionary &, std::string_view, StoredArgument<T>)
STORED_TYPE(bool);
STORED_TYPE(int32_t);
STORED_TYPE(int64_t);
STORED_TYPE(float);
STORED_TYPE(double);
STORED_TYPE(std::string);
STORED_TYPE(StoredText);
#undef STORED_TYPE

std::vector<std::string> StoredKeysOf(const Dictionary &dictionary) {
    std::vector<std::string> keys;
    for (const auto &[key, value] : dictionary)
        keys.emplace_back(key);
    return keys;
}

void SendState() { Norvex::Services::Client()->Update(); }

}
