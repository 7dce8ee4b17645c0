#pragma once

#include "Foundation/Types.h"
#include "GameServices/expr/Engine.h"
#include "GameServices/expr/Lexer.h"
#include "GameServices/expr/Parser.h"

namespace gs::expr {

// The compiler of the language in which designers write conditions and values. From the loosest binding to the
// tightest:
//
//     for x in stats.levels: x.stars     a list with one result for each element
//     a ? b : c
//     a || b,  a && b                    both sides are always evaluated
//     !a                                 looser than a comparison: !a == b is !(a == b)
//     == !=,  < <= > >=,  + -,  * / %,  -a,  a ** b
//     a.b,  a["b"],  a[0]
//     12, 0x1F, 2.5, "text", true, null, name, ::globalName, sum(list), defined(a.b[0])
//
// EngineBuiltins.cpp lists the functions. A missing operand, as in "1 +", shows only when the program runs.
class EngineParser : public Parser {
public:
    static constexpr int MaxNesting = 200;

    Bytes parse(std::string_view expression) override;
    // Parses UTF-8 as it is, without addWhitespace. So a-1 is an error here; it must be a - 1.
    Bytes parse(Stream &stream);

    // Puts spaces around operators outside string literals, so that a-1 is a subtraction, not a name and a negative
    // number. A text with a number such as 1e-5 stays as it is.
    static std::string addWhitespace(std::string_view text);

    static void Describe(TypeDescription<EngineParser> type);

private:
    using Op = Engine::Op;
    using Rule = void (EngineParser::*)();
    struct BinaryOperator {
        std::string_view token;
        Op op;
    };

    Bytes compile(std::string_view text);

    void expr() { for_expr(); }
    void for_expr();
    void if_expr();
    void or_expr();
    void and_expr();
    void not_expr();
    void eq_expr();
    void comp_expr();
    void add_expr();
    void mult_expr();
    void unary_expr();
    void pow_expr();
    void atom_expr();
    void primary_expr();
    void call_expr(const std::string &name);
    void defined_expr();
    void trailer_expr();
    void identifier_path();
    int32_t arg_list();
    void subscript() { nested(&EngineParser::for_expr); }
    // Parses operands with any of the operators between them, folded from the left.
    void chain(Rule operand, std::initializer_list<BinaryOperator> operators);
    // Parses a rule that can contain itself, and limits the nesting.
    void nested(Rule rule);

    bool accept(std::string_view kind);
    void expect(std::string_view kind);
    std::string expectName();
    void failOnErrorToken() const;

    void emit(Op op);
    void emit(int32_t operand);
    void emit(Op op, int32_t operand);
    // Writes the operand of a jump, which emitJumpToHereAt fills in later. Returns the operand's position.
    size_t emitSkip();
    void emitJumpToHereAt(size_t position);
    void patch(size_t position, int32_t operand);

    Lexer input;
    Token token;
    Token acceptedToken;
    MemoryStream output;
    ProgramTables tables;
    int nesting = 0;
};

}
