#include "GameServices/zip/IBM437.h"

#include "Foundation/Text.h"

namespace gs::zip {

// The characters for the bytes from 1 on, and for those from 128 on. The others are ASCII.
static constexpr std::u32string_view symbols = U"☺☻♥♦♣♠•◘○◙♂♀♪♫☼►◄↕‼¶§▬↨↑↓→←∟↔▲▼";
static constexpr std::u32string_view upperHalf =
    U"ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜ¢£¥₧ƒáíóúñÑªº¿⌐¬½¼¡«»░▒▓│┤╡╢╖╕╣║╗╝╜╛┐"
    U"└┴┬├─┼╞╟╚╔╩╦╠═╬╧╨╤╥╙╘╒╓╫╪┘┌█▄▌▐▀αßΓπΣσµτΦΘΩδ∞φε∩≡±≥≤⌠⌡÷≈°∙·√ⁿ²■\u00A0";
static_assert(symbols.size() == 31 && upperHalf.size() == 128);

std::string IBM437::GetString(ByteView bytes) {
    std::string text;
    for (const uint8_t byte : bytes)
        AppendCharacter(text, byte >= 128 ? upperHalf[byte - 128] : byte > 0 && byte < 32 ? symbols[byte - 1] : byte);
    return text;
}

Bytes IBM437::GetBytes(std::string_view text) {
    Bytes bytes;
    for (const char32_t character : ToUtf32(text)) {
        if (character < 128)
            bytes.push_back(uint8_t(character));
        else if (const size_t upper = upperHalf.find(character); upper != upperHalf.npos)
            bytes.push_back(uint8_t(128 + upper));
        else if (const size_t symbol = symbols.find(character); symbol != symbols.npos)
            bytes.push_back(uint8_t(1 + symbol));
    }
    return bytes;
}

}
