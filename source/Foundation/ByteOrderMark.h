#pragma once

#include <string_view>

namespace Foundation {

// Some programs put this before a text in UTF-8.
inline constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";

constexpr std::string_view WithoutByteOrderMark(std::string_view text) {
    return text.substr(text.starts_with(ByteOrderMark) ? ByteOrderMark.size() : 0);
}

}

using namespace Foundation;
