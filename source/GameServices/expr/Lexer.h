#pragma once

#include "Foundation/Value.h"

#include <string>

namespace gs::expr {

struct Token {
    // "end", "error", "identifier", "keyword", "for", "integer", "float", "string", or an operator as it is written.
    std::string type;
    // The value of a literal or keyword, the name of an identifier, or the message of an error.
    Value value = {};
    // A number or keyword as it is written.
    std::string text = {};
};

// Cuts the text of an expression into tokens. It never throws: what it cannot read becomes an error token.
class Lexer {
public:
    explicit Lexer(std::string_view text = {});

    Token nextToken();

private:
    enum class NumberPart { Integer, Fraction, Exponent };

    // Returns 0 at the end. A NUL in the text also counts as the end.
    char16_t peek() const { return input[position]; }
    bool take(std::u16string_view oneOf);
    std::string since(size_t start) const;

    Token recognizeOperator(size_t start);
    Token recognizeWord(size_t start);
    Token recognizeNumber(size_t start);
    Token recognizeHexNumber(size_t start);
    Token recognizeString();
    std::string takeHexDigits(size_t most);

    // In UTF-16, as the escapes in strings stand for UTF-16 units.
    std::u16string input;
    size_t position = 0;
};

}
