/*
 * Compiles an expression to a program for a stack machine in a single pass, without a syntax tree.
 * Each grammar rule calls the next tighter one, looks one token ahead, and writes its operands
 * before their operator. Jumps forward are written with an empty operand that is patched once the
 * target is known. Names and constants go into tables that follow the code, and the head of the
 * program says where they start. The parse state is in members that compile resets, so a parser
 * can be used again, even after an error.
 */
#include "GameServices/expr/EngineParser.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "GameServices/expr/ExpressionError.h"

namespace gs::expr {

namespace {

constexpr std::u32string_view OperatorClass = U"-+/*><!=&|?:%";

bool IsOperatorCharacter(char32_t character) { return OperatorClass.find(character) != OperatorClass.npos; }

// Whether the text has a digit or point, "e", perhaps a sign, and a digit.
bool HasExponent(const std::u32string &text) {
    // The search starts at 1 so that there is a character before the "e". Reading one past the
    // last character is fine, as a std::u32string gives a null character there.
    for (size_t at = text.find('e', 1); at != text.npos; at = text.find('e', at + 1)) {
        const bool isSigned = text[at + 1] == '+' || text[at + 1] == '-';
        if ((IsDigit(text[at - 1]) || text[at - 1] == '.') && IsDigit(text[at + 1 + isSigned]))
            return true;
    }
    return false;
}

}

void EngineParser::Describe(TypeDescription<EngineParser> type) { type.Constructor<>(); }
DESCRIBED_TYPE(EngineParser, "gs.expr.EngineParser")

Bytes EngineParser::parse(std::string_view expression) { return compile(addWhitespace(expression)); }

Bytes EngineParser::parse(Stream &stream) { return compile(ByteView(stream.ReadToEnd()).Text()); }

std::string EngineParser::addWhitespace(std::string_view text) {
    const std::u32string characters = ToUtf32(text);
    // Spacing would cut 1e-5 into 1e - 5, so one such number leaves the whole text as it is.
    if (HasExponent(characters))
        return std::string(text);
    std::string spaced;
    char32_t previous = ' ';
    bool inString = false, isEscaped = false;
    for (const char32_t character : characters) {
        // A space goes only where an operator character meets another kind, so >= and && stay
        // whole: a>=-1 becomes a >=- 1, which the lexer still reads as >=, - and 1.
        if (!inString && !IsWhiteSpace(previous) && !IsWhiteSpace(character) &&
            IsOperatorCharacter(previous) != IsOperatorCharacter(character))
            spaced += ' ';
        AppendCharacter(spaced, character);
        inString ^= character == '"' && !isEscaped;
        // Must follow the line above, which needs the state from the previous character. An
        // escaped backslash does not escape what follows, so the quote after two backslashes ends
        // the string.
        isEscaped = inString && character == '\\' && !isEscaped;
        previous = character;
    }
    return spaced;
}

Bytes EngineParser::compile(std::string_view text) {
    input = Lexer(text);
    output = MemoryStream();
    tables = ProgramTables();
    nesting = 0;

    emit(Engine::Version);
    const size_t tableOffset = emitSkip();
    token = input.nextToken();
    expr();
    // Comes before the general check so that the lexer's own message is reported.
    failOnErrorToken();
    if (token.type != "end")
        throw ExpressionError("token=" + token.type);
    emit(Op::END);
    // Unlike a jump, this is a position from the start of the program: that of the tables, written
    // next.
    patch(tableOffset, int32_t(output.Length()));
    tables.emitTables(output);
    return output.TakeContent();
}

void EngineParser::for_expr() {
    if (!accept("for"))
        return if_expr();
    const std::string variable = expectName();
    if (expectName() != "in")
        throw ExpressionError("Unexpected {0} (expected 'in')", token.type);
    if_expr();
    expect(":");
    emit(Op::ITER, tables.addString(variable));
    const size_t pastBody = emitSkip();
    if_expr();
    emit(Op::END);
    // Patched after the END, so the skip covers the body together with its END.
    emitJumpToHereAt(pastBody);
}

void EngineParser::if_expr() {
    or_expr();
    if (!accept("?"))
        return;
    emit(Op::COND);
    // The skip of COND leads to the else branch, behind the JUMP, and the JUMP at the end of the
    // first branch leads past the else branch. The else branch can be another conditional, so a ?
    // b : c ? d : e needs no parentheses; one in the middle does.
    const size_t toElse = emitSkip();
    or_expr();
    expect(":");
    emit(Op::JUMP);
    const size_t pastElse = emitSkip();
    emitJumpToHereAt(toElse);
    nested(&EngineParser::for_expr);
    emitJumpToHereAt(pastElse);
}

void EngineParser::or_expr() { chain(&EngineParser::and_expr, {{"||", Op::LOGOR}}); }

void EngineParser::and_expr() { chain(&EngineParser::not_expr, {{"&&", Op::LOGAND}}); }

void EngineParser::not_expr() {
    if (!accept("!"))
        return eq_expr();
    // Allows !!a. As tighter rules don't know "!", a == !b is an error and must be a == (!b).
    nested(&EngineParser::not_expr);
    emit(Op::LOGNOT);
}

void EngineParser::eq_expr() { chain(&EngineParser::comp_expr, {{"==", Op::EQ}, {"!=", Op::NE}}); }

void EngineParser::comp_expr() {
    chain(&EngineParser::add_expr, {{">", Op::GT}, {">=", Op::GTEQ}, {"<", Op::LT}, {"<=", Op::LTEQ}});
}

void EngineParser::add_expr() { chain(&EngineParser::mult_expr, {{"+", Op::ADD}, {"-", Op::SUB}}); }

void EngineParser::mult_expr() { chain(&EngineParser::unary_expr, {{"*", Op::MUL}, {"/", Op::DIV}, {"%", Op::MOD}}); }

void EngineParser::unary_expr() {
    if (!accept("+") && !accept("-") && !accept("~"))
        return pow_expr();
    // Read now, because parsing the operand replaces acceptedToken.
    const char sign = acceptedToken.type[0];
    nested(&EngineParser::unary_expr);
    if (sign != '+')
        emit(sign == '-' ? Op::NEG : Op::NOT);
}

void EngineParser::pow_expr() {
    atom_expr();
    if (!accept("**"))
        return;
    // The right side goes back to unary_expr, which allows a ** -b and groups from the right: 2 **
    // 3 ** 2 is 2 ** 9 = 512. As the left side is only an atom, -a ** 2 is -(a ** 2).
    nested(&EngineParser::unary_expr);
    emit(Op::POW);
}

void EngineParser::atom_expr() {
    primary_expr();
    trailer_expr();
}

void EngineParser::primary_expr() {
    if (accept("(")) {
        nested(&EngineParser::for_expr);
        expect(")");
    } else if (accept("keyword") || accept("integer") || accept("float") || accept("string")) {
        emit(Op::PUSH, tables.addConstant(acceptedToken.value));
    } else if (accept("::")) {
        emit(Op::GREF, tables.addString(expectName()));
    } else if (token.type == "identifier") {
        const std::string name = expectName();
        if (accept("("))
            call_expr(name);
        else
            emit(Op::VREF, tables.addString(name));
    }
}

void EngineParser::call_expr(const std::string &name) {
    const bool hasArguments = token.type != ")";
    if (hasArguments && name == "defined")
        return defined_expr();
    const int32_t count = hasArguments ? arg_list() : 0;
    expect(")");
    // Engine::call reads the name and then the count, so this order is part of the program format.
    emit(Op::FUNC, tables.addString(name));
    emit(count);
}

// Compiles defined(path): looks the path up strictly, and turns a failure into false.
void EngineParser::defined_expr() {
    emit(Op::STRICT);
    emit(Op::TRY);
    const size_t toHandler = emitSkip();
    identifier_path();
    // Only the success of the lookup matters. Its value is dropped, so that both outcomes leave
    // just one value, true or false.
    emit(Op::POP);
    emit(Op::PUSH, tables.addConstant(true));
    emit(Op::JUMP);
    const size_t pastHandler = emitSkip();
    expect(")");
    emitJumpToHereAt(toHandler);
    emit(Op::CATCH, Engine::AnyError);
    emit(0);
    emit(Op::PUSH, tables.addConstant(false));
    // The jump after a success lands here, so that both outcomes pass through ENDTRY and
    // NONSTRICT.
    emitJumpToHereAt(pastHandler);
    emit(Op::ENDTRY);
    emit(Op::NONSTRICT);
}

void EngineParser::trailer_expr() {
    for (;;) {
        if (accept("[")) {
            subscript();
            expect("]");
            emit(Op::EREF);
        } else if (accept(".")) {
            emit(Op::PREF, tables.addString(expectName()));
        } else {
            return;
        }
    }
}

void EngineParser::identifier_path() {
    emit(Op::VREF, tables.addString(expectName()));
    trailer_expr();
}

int32_t EngineParser::arg_list() {
    int32_t count = 0;
    do {
        // Each argument can be a whole "for", as in sum(for x in list: x.stars).
        nested(&EngineParser::for_expr);
        ++count;
    } while (accept(","));
    return count;
}

void EngineParser::chain(Rule operand, std::initializer_list<BinaryOperator> operators) {
    (this->*operand)();
    for (;;) {
        const auto found = std::ranges::find(operators, token.type, &BinaryOperator::token);
        if (found == operators.end())
            return;
        accept(found->token);
        (this->*operand)();
        // Written right after the second operand, which groups from the left: 8 - 3 - 2 becomes 8
        // 3 SUB 2 SUB, or 3.
        emit(found->op);
    }
}

void EngineParser::nested(Rule rule) {
    // Keeps a deeply nested text from exhausting the call stack. The count isn't restored after a
    // throw; compile sets it back to 0.
    if (++nesting > MaxNesting)
        throw ExpressionError("Nested too deep");
    (this->*rule)();
    --nesting;
}

bool EngineParser::accept(std::string_view kind) {
    if (token.type != kind)
        return false;
    acceptedToken = std::exchange(token, input.nextToken());
    return true;
}

void EngineParser::expect(std::string_view kind) {
    if (accept(kind))
        return;
    failOnErrorToken();
    throw ExpressionError("Unexpected {0} (expected {1})", token.type, kind);
}

std::string EngineParser::expectName() {
    expect("identifier");
    return std::string(acceptedToken.value.AsText());
}

void EngineParser::failOnErrorToken() const {
    if (token.type == "error")
        throw ExpressionError(token.value.AsText());
}

void EngineParser::emit(Op op) { output.Write(uint8_t(op), std::endian::little); }

void EngineParser::emit(int32_t operand) { output.Write(operand, std::endian::little); }

void EngineParser::emit(Op op, int32_t operand) {
    emit(op);
    emit(operand);
}

size_t EngineParser::emitSkip() {
    const size_t position = output.Length();
    emit(0);
    return position;
}

void EngineParser::emitJumpToHereAt(size_t position) {
    // Jumps count from the byte after their operand: with the operand at 10 and the output 30
    // bytes long, it is 30 - 10 - 4 = 16.
    patch(position, int32_t(output.Length() - position - sizeof(int32_t)));
}

void EngineParser::patch(size_t position, int32_t operand) {
    output.SetPosition(position);
    emit(operand);
    // Back to the end, or the next instruction would overwrite code.
    output.SetPosition(output.Length());
}

}
