#pragma once

#include "CommonSdk/Utils/JsonExtensions.h"
#include "CommonSdk/Utils/StringCase.h"
#include "Foundation/Conversion.h"
#include "Foundation/Time.h"
#include "Foundation/Types.h"

namespace Kelvane::CommonSdk {

namespace Detail {
int32_t MemberAt(const EnumType &type, size_t position);
std::string TokenNameOf(const Value &value);
}

// A member of a record that has a special form in JSON:
//
//     Converted<TimeSpanConverter> httpTimeout = TimeSpan::FromSeconds(10);
//
// In code it is used like the value it holds.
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

// Written as milliseconds since the Unix epoch.
struct DateTimeConverter {
    static Value Write(const DateTime &time) { return time.UnixMilliseconds(); }
    static DateTime Read(const Value &value) { return DateTime::FromUnixMilliseconds(value.Get<int64_t>()); }
};

// Written as seconds since the Unix epoch.
struct DateTime32Converter {
    static Value Write(const DateTime &time) { return time.UnixSeconds(); }
    static DateTime Read(const Value &value) { return DateTime::FromUnixSeconds(value.Get<int64_t>()); }
};

// Written as whole milliseconds.
struct TimeSpanConverter {
    static Value Write(TimeSpan span) { return span.Ticks() / TimeSpan::TicksPerMillisecond; }
    static TimeSpan Read(const Value &value) { return TimeSpan::FromMilliseconds(value.Get<int64_t>()); }
};

// The name of a culture, such as "en-US", or null. An unknown name is a FormatError.
struct CultureInfoConverter {
    static Value Write(const std::optional<std::string> &name) { return name ? Value(*name) : Value(); }
    static std::optional<std::string> Read(const Value &value);
};

// An IPv4 or IPv6 address in its shortest form, or null. Anything else is a FormatError.
struct IpAddressConverter {
    static Value Write(const std::optional<std::string> &address) { return address ? Value(*address) : Value(); }
    static std::optional<std::string> Read(const Value &value);
};

// A member that is declared as an interface, but always holds null or a record of one class.
template <typename Interface, std::derived_from<Interface> Implementation>
struct ConcreteTypeConverter {
    static Value Write(const std::shared_ptr<Interface> &object) {
        if (!object)
            return {};
        return Detail::WriteRecord(FieldType::Of<Implementation>(), &dynamic_cast<const Implementation &>(*object), {});
    }
    static std::shared_ptr<Interface> Read(const Value &value) {
        if (value.IsNull())
            return nullptr;
        const auto record = std::make_shared<Implementation>();
        PopulateFromTree(value, *record);
        return record;
    }
};

// A weak reference to a record that has another owner. It is written as null if the record no longer exists.
template <typename T>
struct WeakReferenceConverter {
    struct Reference {
        std::weak_ptr<T> target;
        // A record that was read has no owner yet, so it is kept here until somebody takes it.
        std::shared_ptr<T> unclaimed;
    };

    static Value Write(const Reference &reference) {
        return ConcreteTypeConverter<T, T>::Write(reference.target.lock());
    }
    static Reference Read(const Value &value) {
        const std::shared_ptr<T> record = ConcreteTypeConverter<T, T>::Read(value);
        return {record, record};
    }
};

// A list of texts. A single text that isn't in a list can be read, too.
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

// Writes an enumerator by name, even if JsonSettings::namesEnums is false.
template <Enumeration E>
struct StringEnumConverter {
    static Value Write(E member) { return NameOf(member); }
    static E Read(const Value &value) {
        if (const auto number = value.IsInteger() || value.IsText() ? TryConvert<int32_t>(value) : std::nullopt)
            return E(*number);
        if (const std::optional<E> member = value.IsText() ? ParseEnum<E>(value.AsText()) : std::nullopt)
            return *member;
        throw FormatError("Unknown member of " + EnumType::Of<E>().FullName());
    }
};

// Like StringEnumConverter, but unknown names and values are read as defVal.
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

// Like DefaultingStringEnumConverter, but defIdx picks the default from the members, which are sorted by number, with
// negative ones last.
template <Enumeration E, size_t defIdx>
struct DefaultingStringEnumConverterInt {
    static Value Write(E member) { return NameOf(member); }
    static E Read(const Value &value) {
        try {
            return StringEnumConverter<E>::Read(value);
        } catch (const Error &) {
            return E(Detail::MemberAt(EnumType::Of<E>(), defIdx));
        }
    }
};

// Writes the member's name in another letter case: MaxLevel as "max_level". With strict, no other case is read.
template <Enumeration E, StringCase stringCase, bool strict = false>
struct StringCaseEnumConverter {
    static Value Write(E member) { return ToCase(NameOf(member), stringCase); }
    static E Read(const Value &value) {
        if (!value.IsText())
            throw FormatError("Unexpected token " + Detail::TokenNameOf(value) + " when parsing enum.");
        const std::string text(value.AsText());
        if (strict && ToCase(text, stringCase) != text)
            throw FormatError(text + " is not " + NameOf(stringCase) + " format");
        return StringEnumConverter<E>::Read(ToCase(text, StringCase::UpperCamelCase));
    }
};

}
