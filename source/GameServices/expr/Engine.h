#pragma once

#include "Foundation/Format.h"
#include "GameServices/expr/ProgramTables.h"

namespace gs::system {
class TimeService;
}

namespace gs::expr {

// The stack machine that runs what EngineParser compiles. A program is its version, the offset of its tables, the code
// and the tables; the code is one byte for each operation, followed by that operation's 32-bit operands.
//
// Every failure is thrown: the game goes through ExpressionEvaluator, which catches them.
class Engine {
public:
    static constexpr int32_t Version = 1;
    // The type index of a CATCH that takes every error.
    static constexpr int32_t AnyError = -1;
    // What one evaluation may do, counted in operations, elements and joined characters. Loops within loops would
    // otherwise hold the game up, or fill its memory, with a line of text.
    static constexpr int64_t MaxWork = 10'000'000;

    enum class Op : uint8_t {
        END,
        ADD,
        AND,
        FUNC,
        COND,
        DIV,
        EQ,
        EREF,
        GREF,
        GT,
        GTEQ,
        ITER,
        JUMP,
        LOGAND,
        LOGNOT,
        LOGOR,
        LT,
        LTEQ,
        MOD,
        MUL,
        NE,
        NEG,
        NOOP,
        NOT,
        OR,
        POP,
        POW,
        PREF,
        PUSH,
        SET,
        SHL,
        SHR,
        SUB,
        VREF,
        XOR,
        TRY,
        CATCH,
        ENDTRY,
        STRICT,
        NONSTRICT,
        Count
    };

    // The time service must outlive the engine.
    explicit Engine(const system::TimeService &timeService) : timeService(timeService) {}

    void load(ByteView program);
    // Plain names are looked up in the local data first; either may be none. What is missing or of the wrong kind fails
    // a strict evaluation, and is null in any other.
    Value evaluate(const Dictionary &globalData, const Dictionary &localData, bool strict);

    // Truth and equality inside an expression. 0 equals null, but null does not equal 0.
    static bool toBoolean(const Value &value);
    static bool equals(const Value &left, const Value &right);

private:
    class Builtins;

    struct TryStackItem {
        size_t handler;
        size_t stackSize;
    };

    static constexpr size_t CodeStart = 8;

    // Up to the next END.
    void runAt(size_t position);
    void run();
    void spend(size_t work);
    int32_t getInt32();
    // Reads a skip operand, and answers with where it leads.
    size_t getTarget();
    const std::string &getName() { return tables.stringAt(getInt32()); }

    void pushStack(Value value) { stack.push_back(std::move(value)); }
    Value popStack();
    void popTryStack();
    bool strict() const { return strictLevel > 0; }
    // Fails a strict evaluation, and gives any other null.
    template <typename... Arguments>
    Value errorOrVal(std::string_view format, const Arguments &...arguments) const;

    // Replaces the two values on top by what the function makes of them.
    template <typename Function>
    void binaryOp(Function function);
    void numericBinaryOp(Op op);
    void add();
    Value negate(const Value &value) const;
    Value variableReference(const std::string &name, bool globalOnly) const;
    Value property(const Value &object, std::string_view name) const;
    Value element(const Value &container, const Value &index) const;
    void call();
    void iterate();
    void catchError();
    // The items of a list, the values of a dictionary, or a number by itself; none for anything else.
    std::optional<std::vector<Value>> elementsOf(const Value &value);

    const system::TimeService &timeService;
    Bytes program;
    ProgramTables tables;

    Dictionary globalData = nullptr;
    Dictionary localData = nullptr;
    size_t PC = 0;
    std::vector<Value> stack;
    std::vector<TryStackItem> tryStack;
    int strictLevel = 0;
    int64_t workLeft = 0;
};

}
