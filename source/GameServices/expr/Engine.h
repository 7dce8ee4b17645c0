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
    // The limit for one evaluation, which counts operations, elements and joined characters. Otherwise one line of text
    // with nested loops could block the game, or fill its memory.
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
    // Runs the loaded program. A plain name is looked up in the local data first, then in the global; each may be null.
    // A missing value, or one of the wrong type, fails a strict evaluation, and is null in any other.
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

    // Runs the code up to the next END.
    void runAt(size_t position);
    void run();
    void spend(size_t work);
    int32_t getInt32();
    // Reads the operand of a jump, and returns the position to which it leads.
    size_t getTarget();
    const std::string &getName() { return tables.stringAt(getInt32()); }

    void pushStack(Value value) { stack.push_back(std::move(value)); }
    Value popStack();
    void popTryStack();
    bool strict() const { return strictLevel > 0; }
    // Throws in a strict evaluation, and returns null in any other.
    template <typename... Arguments>
    Value errorOrVal(std::string_view format, const Arguments &...arguments) const;

    // Replaces the two topmost values of the stack by the function's result.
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
    // Returns the items of a list, the values of a dictionary, or a number as the only element. Returns nullopt for
    // anything else.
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
