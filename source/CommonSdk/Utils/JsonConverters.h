#pragma once

#include "CommonSdk/Utils/StringCase.h"
#include "Foundation/Conversion.h"
#include "Foundation/Time.h"
#include "Foundation/Types.h"

namespace Kelvane::CommonSdk {

// A member of a record that stands in JSON in a form of its own:
//
//     Converted<TimeSpanConverter> httpTimeout = TimeSpan::FromSeconds(10);
//
// Elsewhere it is used as what it holds.
template <typename Converter>
class Converted {
public:
    using Content = decltype(Converter::Read(Value()));

    Converted() = default;
    Converted(Content content) : content(std::move(content)) {}

    operator const Content &() const { return content; }
    const Content &operator*() const { return content; }
    const Content *operator->() const { return &content; }

    Value ToValue() const { return Converter::Write(content); }
    static Converted FromValue(const Value &value) { return Converter::Read(value); }

private:
    Content content{};
};

// Milliseconds since the Unix epoch.
struct DateTimeConverter {
    static Value Write(const DateTime &time) { return time.UnixMilliseconds(); }
    static DateTime Read(const Value &value) { return DateTime::FromUnixMilliseconds(value.Get<int64_t>()); }
};

// Seconds since the Unix epoch.
struct DateTime32Converter {
    static Value Write(const DateTime &time) { return time.UnixSeconds(); }
    static DateTime Read(const Value &value) { return DateTime::FromUnixSeconds(value.Get<int64_t>()); }
};

// Whole milliseconds.
struct TimeSpanConverter {
    static Value Write(TimeSpan span) { return span.Ticks() / TimeSpan::TicksPerMillisecond; }
    static TimeSpan Read(const Value &value) { return TimeSpan::FromMilliseconds(value.Get<int64_t>()); }
};

// Texts, of which a single one may stand there without a list.
struct StringOrArrayConverter {
    static Value Write(const std::vector<std::string> &texts) {
        List list;
        for (const std::string &text : texts)
            list.Add(text);
        return list;
    }
    static std::vector<std::string> Read(const Value &value) {
        if (!value.IsList())
            return {Convert<std::string>(value)};
        std::vector<std::string> texts;
        for (const Value &item : value.AsList())
            texts.push_back(Convert<std::string>(item));
        return texts;
    }
};

// The member's name, whatever the settings say.
template <Enumeration E>
struct StringEnumConverter {
    static Value Write(E member) { return NameOf(member); }
    static E Read(const Value &value) {
        if (value.IsInteger())
            return E(Convert<int32_t>(value));
        if (const std::optional<E> member = value.IsText() ? ParseEnum<E>(value.AsText()) : std::nullopt)
            return *member;
        throw FormatError("Unknown member of " + EnumType::Of<E>().FullName());
    }
};

// The same, with a member that stands for all names and values that are not known here.
template <auto defVal>
struct DefaultingStringEnumConverter {
    using E = decltype(defVal);

    static Value Write(E member) { return NameOf(member); }
    static E Read(const Value &value) {
        try {
            return StringEnumConverter<E>::Read(value);
        } catch (const Error &) {
            return defVal;
        }
    }
};

// The member's name in another letter case: MaxLevel as "max_level". A strict one reads no other case.
template <Enumeration E, StringCase stringCase, bool strict = false>
struct StringCaseEnumConverter {
    static Value Write(E member) { return ToCase(NameOf(member), stringCase); }
    static E Read(const Value &value) {
        if (!value.IsText())
            throw FormatError("Unexpected token when parsing enum.");
        const std::string text(value.AsText());
        if (strict && ToCase(text, stringCase) != text)
            throw FormatError(text + " is not " + NameOf(stringCase) + " format");
        return StringEnumConverter<E>::Read(ToCase(text, StringCase::UpperCamelCase));
    }
};

}
