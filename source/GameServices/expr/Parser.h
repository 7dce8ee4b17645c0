#pragma once

#include "Foundation/Bytes.h"

namespace gs::expr {

// Compiles the text of an expression into a program for an ExpressionEvaluator. EngineParser.h has the language.
class Parser {
public:
    virtual ~Parser() = default;

    // A syntax error is an ExpressionError.
    virtual Bytes parse(std::string_view expression) = 0;
};

}
