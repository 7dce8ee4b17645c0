#pragma once

#include "Foundation/Bytes.h"

namespace gs::expr {

// Compiles the text of an expression into a program for an ExpressionEvaluator. EngineParser.h describes the language.
class Parser {
public:
    virtual ~Parser() = default;

    // Throws an ExpressionError for a syntax error.
    virtual Bytes parse(std::string_view expression) = 0;
};

}
