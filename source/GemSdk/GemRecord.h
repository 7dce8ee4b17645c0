#pragma once

#include "CommonSdk/Collections/RecordParts.h"
#include "Foundation/Time.h"

#include <optional>

// What the records of the live events are made of.
namespace Kelvane::GemSdk {

// A time in UTC, which may be missing. In JSON it is in whole milliseconds since the Unix epoch.
class GemTime : public std::optional<DateTime> {
public:
    using optional::optional;
    using optional::operator=;

    // The current time in whole milliseconds, so that JSON keeps it exactly.
    static GemTime Now() { return DateTime::FromUnixMilliseconds(ServersTime::Now().UnixMilliseconds()); }

    Value ToValue() const;
    static GemTime FromValue(const Value &value);
};

// A length of time, which may be missing. In JSON it is in whole milliseconds.
class GemDuration : public std::optional<TimeSpan> {
public:
    using optional::optional;
    using optional::operator=;

    Value ToValue() const;
    static GemDuration FromValue(const Value &value);
};

using CommonSdk::OrderedMap;
using CommonSdk::Shared;

}
