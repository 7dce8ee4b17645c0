#include "CommonSdk/Utils/JsonConverters.h"

#include "Foundation/Culture.h"

#include <algorithm>
#include <arpa/inet.h>

namespace Kelvane::CommonSdk {

int32_t Detail::MemberAt(const EnumType &type, size_t position) {
    std::vector<uint32_t> numbers;
    for (const EnumType::Item &item : type.Items())
        numbers.push_back(uint32_t(item.number));
    if (position >= numbers.size())
        throw OutOfRangeError(type.FullName() + " has too few members for its default");
    std::ranges::sort(numbers);
    return int32_t(numbers[position]);
}

std::string Detail::TokenNameOf(const Value &value) {
    switch (value.Kind()) {
    case ValueKind::Null:
        return "Null";
    case ValueKind::Bool:
        return "Boolean";
    case ValueKind::List:
        return "StartArray";
    case ValueKind::Dictionary:
        return "StartObject";
    default:
        return value.IsInteger() ? "Integer" : value.IsNumber() ? "Float" : "String";
    }
}

std::optional<std::string> CultureInfoConverter::Read(const Value &value) {
    if (value.IsNull())
        return std::nullopt;
    const std::string name(value.AsText());
    if (!IsKnownCulture(name))
        throw FormatError("Unknown culture " + name);
    return name;
}

std::optional<std::string> IpAddressConverter::Read(const Value &value) {
    if (value.IsNull())
        return std::nullopt;
    const std::string text(value.AsText());
    const int family = text.find(':') == text.npos ? AF_INET : AF_INET6;
    in6_addr address{};
    char shortest[INET6_ADDRSTRLEN];
    if (inet_pton(family, text.c_str(), &address) != 1 || !inet_ntop(family, &address, shortest, sizeof shortest))
        throw FormatError("Not an IP address: " + text);
    return shortest;
}

}
