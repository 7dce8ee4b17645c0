/*
 * Splits an expression into tokens, one for each call of nextToken, which chooses a recognizer by
 * the first character. The recognizers share a position that only moves forward, and test and
 * consume characters with peek and take. Text that cannot be read becomes an error token with a
 * message, which the parser turns into an exception.
 */
#include "GameServices/expr/Lexer.h"

#include "Foundation/Numbers.h"
#include "Foundation/Text.h"

#include <charconv>

namespace gs::expr {

namespace {

struct OperatorStart {
    char16_t first;
    // The possible second characters; empty if there are none.
    std::u16string_view followers;
};
// The second character is optional and there is never a third. Some tokens listed here, such as
// +=, match no grammar rule, so the parser rejects them.
constexpr OperatorStart operatorStarts[] = {
    {'(', u""},  {')', u""},  {',', u""},   {'?', u""},  {'[', u""},   {']', u""},   {'~', u""},
    {'.', u""},  {'!', u"="}, {'%', u"="},  {'&', u"&"}, {'*', u"*="}, {'+', u"+="}, {'-', u"-="},
    {'/', u"="}, {':', u":"}, {'<', u"<="}, {'=', u"="}, {'>', u">="}, {'|', u"|"},
};

Token ErrorToken(const std::string &message) { return {"error", message}; }

// The range test comes first because std::isxdigit is undefined for values beyond an unsigned
// char.
bool isHexDigit(char16_t unit) { return unit < 128 && std::isxdigit(unit); }

std::optional<uint64_t> ReadHex(std::string_view digits) {
    uint64_t number = 0;
    // 16 digits fill 64 bits. No digits at all, as in "0x", is an error from std::from_chars.
    if (digits.size() > 16 || std::from_chars(digits.begin(), digits.end(), number, 16).ec != std::errc())
        return std::nullopt;
    return number;
}

char16_t Unescaped(char16_t letter) {
    constexpr std::u16string_view letters = u"bfnrt", meanings = u"\b\f\n\r\t";
    const size_t index = letters.find(letter);
    // Other letters stand for themselves, which covers an escaped quote or backslash.
    return index == letters.npos ? letter : meanings[index];
}

}

Lexer::Lexer(std::string_view text) : input(ToUtf16(text)) {}

Token Lexer::nextToken() {
    while (take(u" \t\n")) {
    }
    const size_t start = position;
    const char16_t first = peek();
    // The position stays put, so further calls give "end" again.
    if (first == 0)
        return {"end"};
    ++position;
    if (first == '"')
        return recognizeString();
    if (IsLetter(first) || first == '_')
        return recognizeWord(start);
    // A sign right before a digit belongs to the number, so a -1 is a name and a number, with no
    // operator between them.
    if (IsDigit(first) || ((first == '.' || first == '+' || first == '-') && IsDigit(peek())))
        return recognizeNumber(start);
    return recognizeOperator(start);
}

bool Lexer::take(std::u16string_view oneOf) {
    // At the end peek gives 0, which is in none of the sets, so loops over take stop there.
    if (oneOf.find(peek()) == oneOf.npos)
        return false;
    ++position;
    return true;
}

std::string Lexer::since(size_t start) const {
    return ToUtf8(std::u16string_view(input).substr(start, position - start));
}

Token Lexer::recognizeOperator(size_t start) {
    for (const OperatorStart &known : operatorStarts) {
        if (known.first == input[start]) {
            take(known.followers);
            return {since(start)};
        }
    }
    return ErrorToken("Unexpected " + since(start));
}

Token Lexer::recognizeWord(size_t start) {
    while (IsLetter(peek()) || IsDigit(peek()) || peek() == '_')
        ++position;
    const std::string word = since(start);
    if (word == "for")
        return {word};
    if (word == "true" || word == "True")
        return {"keyword", true, word};
    if (word == "false" || word == "False")
        return {"keyword", false, word};
    if (word == "null" || word == "Null")
        return {"keyword", nullptr, word};
    // Becomes the text "undefined", which evaluateBoolean counts as false.
    if (word == "undefined" || word == "Undefined")
        return {"keyword", "undefined", word};
    return {"identifier", word};
}

Token Lexer::recognizeNumber(size_t start) {
    // The part only moves forward, from integer to fraction to exponent, so 1.2.3 is cut into 1.2
    // and .3.
    NumberPart part = input[start] == '.' ? NumberPart::Fraction : NumberPart::Integer;
    for (;;) {
        if (IsDigit(peek())) {
            ++position;
        } else if (part == NumberPart::Integer && take(u".")) {
            part = NumberPart::Fraction;
        } else if (part != NumberPart::Exponent && take(u"eE")) {
            take(u"+-");
            part = NumberPart::Exponent;
        } else {
            break;
        }
    }
    const std::string text = since(start);
    if ((text == "0" || text == "-0") && take(u"xX"))
        return recognizeHexNumber(start);
    // The suffix is tried first so that it is consumed after 2.5 as well. It isn't in text, which
    // was cut before it.
    if (take(u"f") || part != NumberPart::Integer) {
        const std::optional<double> number = TryParse<double>(text);
        return number ? Token{"float", *number, text} : ErrorToken("Cannot parse float: " + text);
    }
    const std::optional<int64_t> number = TryParse<int64_t>(text);
    return number ? Token{"integer", *number, text} : ErrorToken("Cannot parse integer: " + text);
}

Token Lexer::recognizeHexNumber(size_t start) {
    const std::optional<uint64_t> bits = ReadHex(takeHexDigits(input.size()));
    if (!bits)
        return ErrorToken("Cannot parse hex: " + since(start));
    // Negated as unsigned, where overflow wraps around: -0x1 sets all 64 bits, which is -1 as
    // int64_t.
    return {"integer", int64_t(input[start] == '-' ? 0 - *bits : *bits), since(start)};
}

Token Lexer::recognizeString() {
    std::u16string text;
    while (!take(u"\"")) {
        const size_t start = position;
        const bool isEscape = take(u"\\");
        if (peek() == 0)
            return ErrorToken("Unexpected end of string");
        if (isEscape && take(u"ux")) {
            const std::optional<uint64_t> code = ReadHex(takeHexDigits(4));
            if (!code)
                return ErrorToken("Cannot parse hex: " + since(start));
            text += char16_t(*code);
        } else {
            text += isEscape ? Unescaped(peek()) : peek();
            ++position;
        }
    }
    // Converted only now, so that two escapes that form a surrogate pair become one character.
    return {"string", ToUtf8(text)};
}

std::string Lexer::takeHexDigits(size_t most) {
    const size_t start = position;
    while (position - start < most && isHexDigit(peek()))
        ++position;
    return since(start);
}

}
