/*
 * Loads a compiled program and runs it on a stack of values. evaluate sets up the data, the
 * strictness and the work budget, then runAt drives run, which reads one operation at a time and
 * takes its operands from the code behind it. Operations exchange values only through the stack,
 * and the program must leave exactly one. A loop calls runAt again for each element, sharing the
 * stack, the budget and PC with the code around it. Errors travel as exceptions to the innermost
 * runAt that has a try block of its own. load must come before evaluate.
 */
#include "GameServices/expr/Engine.h"

#include "Foundation/Text.h"
#include "GameServices/expr/ExpressionError.h"
#include "GameServices/expr/ValueText.h"

namespace gs::expr {

namespace {

using Op = Engine::Op;

// Runs a function when the scope is left, by return or by exception. The function must not throw,
// since it runs in a destructor.
template <typename Function>
class AtScopeEnd {
public:
    explicit AtScopeEnd(Function function) : function(function) {}
    AtScopeEnd(const AtScopeEnd &) = delete;
    ~AtScopeEnd() { function(); }

private:
    Function function;
};

int64_t IntegerOf(const Value &integer) {
    if (integer.Is<int32_t>())
        return integer.Get<int32_t>();
    return integer.Is<uint64_t>() ? int64_t(integer.Get<uint64_t>()) : Convert<int64_t>(integer);
}

// A divisor of 0 returns the left operand, so 7 % 0 is 7. The divisor -1 is handled apart because
// the smallest int64_t % -1 overflows, and the remainder is 0 for any left operand.
int64_t Remainder(int64_t left, int64_t right) { return right == 0 ? left : right == -1 ? 0 : left % right; }
double Remainder(double left, double right) { return std::fmod(left, right); }

template <typename T>
Value Calculate(Op op, T left, T right) {
    switch (op) {
    case Op::ADD:
        return left + right;
    case Op::SUB:
        return left - right;
    case Op::MUL:
        return left * right;
    case Op::MOD:
        return Remainder(left, right);
    case Op::POW:
        return std::pow(double(left), double(right));
    case Op::GT:
        return left > right;
    case Op::GTEQ:
        return left >= right;
    case Op::LT:
        return left < right;
    case Op::LTEQ:
        return left <= right;
    default:
        // Only DIV gets here. It divides as double even for integers, so 7 / 2 is 3.5, and a zero
        // divisor does not trap as an integer division could.
        return double(left) / double(right);
    }
}

struct OperationName {
    Op op;
    std::string_view name;
};
constexpr OperationName operationNames[] = {
    {Op::ADD, "+"},           {Op::SUB, "-"},
    {Op::MUL, "*"},           {Op::MOD, "%"},
    {Op::POW, "**"},          {Op::GT, ">"},
    {Op::GTEQ, ">="},         {Op::LT, "<"},
    {Op::LTEQ, "<="},         {Op::AND, "Bitwise-and"},
    {Op::NOT, "Bitwise-not"}, {Op::OR, "Bitwise-or"},
    {Op::XOR, "Bitwise-xor"}, {Op::SET, "Assignment"},
    {Op::SHL, "Shift-left"},  {Op::SHR, "Shift-right"},
};

// The operation must be in the table, since the result of find is dereferenced unchecked. DIV is
// not listed; numericBinaryOp exempts it from the check that asks for a name.
std::string_view NameOf(Op op) { return std::ranges::find(operationNames, op, &OperationName::op)->name; }

[[noreturn]] void Fail(std::string_view message) { throw ExpressionError(message); }

}

void Engine::load(ByteView bytes) {
    MemoryStream input(bytes.Copy());
    if (const int32_t version = input.Read<int32_t>(std::endian::little); version != Version)
        throw ExpressionError("Compiled version {0} not {1}", version, Version);
    const size_t tableOffset = input.Read<uint32_t>(std::endian::little);
    input.SetPosition(tableOffset);
    tables = ProgramTables::read(input);
    program = input.TakeContent();
    // Cuts off the tables but keeps the eight bytes of version and offset, so PC counts from the
    // start of the loaded bytes and the code begins at CodeStart.
    program.resize(tableOffset);
}

Value Engine::evaluate(const Dictionary &globals, const Dictionary &locals, bool isStrict) {
    // Clears the state after a failure, too, so the next evaluation starts with empty stacks and
    // the engine does not hold on to the caller's data.
    const AtScopeEnd letGo([this] {
        globalData = localData = nullptr;
        stack.clear();
        tryStack.clear();
    });
    globalData = globals;
    localData = locals;
    strictLevel = isStrict ? 1 : 0;
    workLeft = MaxWork;
    runAt(CodeStart);
    // Together with popStack, which fails on an empty stack, this makes sure that the program left
    // exactly one value.
    if (stack.size() > 1)
        Fail("Too many values!");
    return popStack();
}

// Null is false, and a list or dictionary is true even when empty. Text is false if it is empty,
// "no" or "false" in any case, so the text "0" is true.
bool Engine::toBoolean(const Value &value) {
    if (value.Is<bool>())
        return value.Get<bool>();
    if (value.IsNumber())
        return Convert<double>(value) != 0;
    if (!value.IsText())
        return value.IsList() || value.IsDictionary();
    const std::string_view text = value.AsText();
    return !text.empty() && !EqualsIgnoringCase(text, "no") && !EqualsIgnoringCase(text, "false");
}

bool Engine::equals(const Value &left, const Value &right) {
    // Integers are compared without going through double, which would make 9007199254740993 equal
    // to 9007199254740992.
    if (left.IsInteger() && right.IsInteger())
        return IntegerOf(left) == IntegerOf(right);
    if (left.IsNumber())
        return right.IsNumber() ? Convert<double>(left) == Convert<double>(right) : right.IsNull() && !toBoolean(left);
    if (left.IsList())
        return right.IsList() && left.AsList() == right.AsList();
    if (left.IsDictionary())
        return right.IsDictionary() && left.AsDictionary() == right.AsDictionary();
    return left == right;
}

void Engine::runAt(size_t position) {
    // Only errors in try blocks that begin within this call are handled here. A loop's body runs in a call of its own.
    const size_t outerTries = tryStack.size();
    for (PC = position;;) {
        try {
            return run();
        } catch (const Error &) {
            // An exhausted budget cannot be caught: workLeft stays negative, so the handler's
            // first operation would fail again, and the loop would never end.
            if (tryStack.size() <= outerTries || workLeft < 0)
                throw;
            // Drops the values that the failed block left behind. The minimum keeps the stack from
            // growing with nulls if the block had popped below its starting size.
            stack.resize(std::min(stack.size(), tryStack.back().stackSize));
            PC = tryStack.back().handler;
        }
    }
}

void Engine::run() {
    for (;;) {
        spend(1);
        // Also catches jumps that lead past the end, since jump targets are not checked when they
        // are computed.
        if (PC >= program.size())
            Fail("Ran off the end of the program");
        switch (const Op op = Op(program[PC++])) {
        case Op::END:
            return;
        case Op::NOOP:
            break;
        case Op::PUSH:
            stack.push_back(tables.constantAt(getInt32()));
            break;
        case Op::POP:
            popStack();
            break;
        case Op::VREF:
        case Op::GREF:
            pushStack(variableReference(getName(), op == Op::GREF));
            break;
        case Op::PREF:
            pushStack(property(popStack(), getName()));
            break;
        case Op::EREF:
            binaryOp([this](const Value &container, const Value &index) { return element(container, index); });
            break;
        case Op::ADD:
            add();
            break;
        case Op::SUB:
        case Op::MUL:
        case Op::DIV:
        case Op::MOD:
        case Op::POW:
        case Op::GT:
        case Op::GTEQ:
        case Op::LT:
        case Op::LTEQ:
            numericBinaryOp(op);
            break;
        case Op::NEG:
            pushStack(negate(popStack()));
            break;
        case Op::EQ:
        case Op::NE:
            binaryOp([op](const Value &left, const Value &right) { return equals(left, right) == (op == Op::EQ); });
            break;
        case Op::LOGAND:
            // Both operands have been evaluated by now, so nothing is skipped here, and the result
            // is a bool, not one of the operands.
            binaryOp([](const Value &left, const Value &right) { return toBoolean(left) && toBoolean(right); });
            break;
        case Op::LOGOR:
            binaryOp([](const Value &left, const Value &right) { return toBoolean(left) || toBoolean(right); });
            break;
        case Op::LOGNOT:
            pushStack(!toBoolean(popStack()));
            break;
        case Op::COND:
            // The target is read even if the condition holds, as this moves PC past the operand to
            // the next operation.
            if (const size_t target = getTarget(); !toBoolean(popStack()))
                PC = target;
            break;
        case Op::JUMP:
            PC = getTarget();
            break;
        case Op::FUNC:
            call();
            break;
        case Op::ITER:
            iterate();
            break;
        case Op::TRY:
            tryStack.push_back({getTarget(), stack.size()});
            break;
        case Op::CATCH:
            catchError();
            break;
        case Op::ENDTRY:
            popTryStack();
            break;
        case Op::STRICT:
            // A counter lets strict sections nest: an evaluation that began strict goes from 1 to
            // 2 and back to 1, and so remains strict after the section.
            ++strictLevel;
            break;
        case Op::NONSTRICT:
            --strictLevel;
            break;
        case Op::AND:
        case Op::NOT:
        case Op::OR:
        case Op::XOR:
        case Op::SET:
        case Op::SHL:
        case Op::SHR:
            throw ExpressionError("{0} not implemented yet", NameOf(op));
        default:
            throw ExpressionError("Unknown operation {0}", uint8_t(op));
        }
    }
}

void Engine::spend(size_t work) {
    if ((workLeft -= int64_t(work)) < 0)
        Fail("Too much work");
}

int32_t Engine::getInt32() {
    int32_t operand;
    if (PC + sizeof operand > program.size())
        Fail("Ran off the end of the program");
    // Copied bytewise because an operand follows a one-byte operation and may lie at an unaligned
    // address.
    std::memcpy(&operand, &program[PC], sizeof operand);
    PC += sizeof operand;
    return operand;
}

size_t Engine::getTarget() {
    const int32_t skip = getInt32();
    // The skip counts from behind the operand. With PC at 24 after reading, a skip of 10 leads to
    // 34, and -10 leads to 14, because the unsigned addition wraps around.
    return PC + size_t(skip);
}

Value Engine::popStack() {
    if (stack.empty())
        Fail("Stack underflow!");
    Value top = std::move(stack.back());
    stack.pop_back();
    return top;
}

void Engine::popTryStack() {
    if (tryStack.empty())
        Fail("Try-catch stack underflow");
    tryStack.pop_back();
}

template <typename... Arguments>
Value Engine::errorOrVal(std::string_view format, const Arguments &...arguments) const {
    if (strict())
        Fail(Format(format, arguments...));
    return nullptr;
}

template <typename Function>
void Engine::binaryOp(Function function) {
    if (stack.size() < 2)
        Fail("Stack underflow!");
    // This reference points into the stack, so the function must not push or pop. The result
    // overwrites the left operand before the right one is removed.
    Value &left = stack.end()[-2];
    left = function(left, stack.back());
    stack.pop_back();
}

void Engine::numericBinaryOp(Op op) {
    binaryOp([op](Value &left, Value &right) {
        // Null counts as 0 in arithmetic and comparisons, in strict evaluations as well.
        for (Value *operand : {&left, &right})
            if (operand->IsNull())
                *operand = 0;
        if (left.IsInteger() && right.IsInteger())
            return Calculate(op, IntegerOf(left), IntegerOf(right));
        // Division skips this check and leaves it to Convert to turn other operands, such as text,
        // into numbers.
        if (op != Op::DIV && !(left.IsNumber() && right.IsNumber()))
            throw ExpressionError("Cannot do {0} {1} {2}", TextOf(left), NameOf(op), TextOf(right));
        return Calculate(op, Convert<double>(left), Convert<double>(right));
    });
}

void Engine::add() {
    // The left operand alone decides. 1 + null is 1, and 1 + "a" fails, while "a" + 1 joins the
    // texts of both.
    if (stack.size() >= 2 && stack.end()[-2].IsNumber())
        return numericBinaryOp(Op::ADD);
    binaryOp([this](const Value &left, const Value &right) {
        const std::string joined = TextOf(left) + TextOf(right);
        // Charges the length of the result, because repeated joining can double a text with each
        // operation.
        spend(joined.size());
        return Value(joined);
    });
}

Value Engine::negate(const Value &value) const {
    if (value.IsInteger())
        return -IntegerOf(value);
    if (value.IsNumber())
        return -Convert<double>(value);
    if (value.IsNull())
        Fail("Cannot negate null");
    return errorOrVal("Cannot negate {0}", TextOf(value));
}

Value Engine::variableReference(const std::string &name, bool globalOnly) const {
    if (const Value *local = localData && !globalOnly ? localData.Find(name) : nullptr)
        return *local;
    if (!globalData)
        return errorOrVal("No global variable data defined");
    const Value *global = globalData.Find(name);
    return global ? *global : errorOrVal("Variable {0} not found", name);
}

Value Engine::property(const Value &object, std::string_view name) const {
    if (object.IsNull())
        return errorOrVal("Reference to {0} on null object", name);
    if (!object.IsDictionary())
        return errorOrVal("Reference to {0} on non-object ({1})", name, TextOf(object));
    const Value *found = object.AsDictionary().Find(name);
    return found ? *found : errorOrVal("Property {0} not found", name);
}

Value Engine::element(const Value &container, const Value &index) const {
    // Null fails here even when the evaluation is not strict, unlike the other mismatches below.
    if (container.IsNull() || index.IsNull())
        Fail(index.IsNull() ? "Index is null" : "Index of a null object");
    if (container.IsDictionary())
        return index.IsText() ? property(container, index.AsText())
                              : errorOrVal("Property name {0} not a string", TextOf(index));
    if (!container.IsList())
        return errorOrVal("Index {0} of a non-array {1}", TextOf(index), TextOf(container));
    if (!index.IsInteger())
        return errorOrVal("Array index {0} not an integer", TextOf(index));
    const List list = container.AsList();
    const int32_t position = Convert<int32_t>(index);
    // A negative position becomes a huge unsigned number, so this one comparison rejects -1 as
    // well as positions past the end.
    return size_t(position) < list.Count() ? list[size_t(position)]
                                           : errorOrVal("Array index {0} out of range", position);
}

// Runs the body once for each element and pushes a list of the results: over [1, 2, 3], the body x
// * 2 gives [2, 4, 6]. The body ends with its own END, which returns from the nested runAt.
void Engine::iterate() {
    const std::string &variable = getName();
    const size_t pastBody = getTarget();
    const size_t body = PC;
    if (!localData)
        localData = Dictionary();
    // Without this check, the loop would overwrite an existing entry and then remove it. It also
    // means that a nested loop needs a name of its own.
    if (localData.Has(variable))
        throw ExpressionError("For: Name {0} already exists", variable);

    if (const std::optional<std::vector<Value>> elements = elementsOf(popStack())) {
        // Removes the loop's variable even after a failure, as the local data may be saved with the player's state.
        const AtScopeEnd forget([&] { localData.Remove(variable); });
        const List results;
        for (const Value &element : *elements) {
            localData.Set(variable, element);
            runAt(body);
            results.Add(popStack());
        }
        pushStack(results);
    } else {
        pushStack(errorOrVal("Argument to for not an array, object, or number"));
    }
    // The nested runs have moved PC, and an empty container has left it at the body, so it is set
    // explicitly.
    PC = pastBody;
}

void Engine::catchError() {
    // Both operands are read before the check, so that PC then stands at the first operation
    // behind the CATCH.
    const int32_t typeIndex = getInt32();
    const int32_t offset = getInt32();
    if (typeIndex != AnyError)
        throw ExpressionError("Catch for specific types not implemented yet. index:{0} offset: {1}", typeIndex, offset);
}

// Returns copies, because the container may have been held only by the stack and can be gone
// before the loop's body runs.
std::optional<std::vector<Value>> Engine::elementsOf(const Value &value) {
    std::vector<Value> elements;
    if (value.IsList()) {
        const std::span<Value> items = value.AsList().Items();
        elements.assign(items.begin(), items.end());
    } else if (value.IsDictionary()) {
        for (const auto &[key, item] : value.AsDictionary())
            elements.push_back(item);
    } else if (value.IsNumber()) {
        elements.push_back(value);
    } else {
        return std::nullopt;
    }
    // Charges the elements in addition to the operations that the body will spend on them, so that
    // copying large containers also uses up the budget.
    spend(elements.size());
    return elements;
}

}
