#pragma once

#include "MatchGame/Board/NameId.h"
#include "MatchGame/Simulator/InputValues.h"

#include <memory>
#include <string>
#include <vector>

namespace MatchGame {

class BoardModel;
class MechanicDefinition;
class MechanicMap;

// A slot through which something from outside a turn reaches the rules: a swap, a tap, a booster, the end of the level.
// Whoever has something to say sets a value and resolves a turn; the mechanic that uses the value clears it.
class Input {
public:
    virtual ~Input() = default;

    // Who set the value, for reports.
    std::string context;

    virtual bool HasValue() const = 0;
    virtual void Clear() = 0;
    // The state as a text, where there is one worth mentioning: an empty text otherwise.
    virtual std::string GetState() const = 0;
    // Whether the touched cells are a value that this input takes.
    virtual bool IsValid(const std::vector<Vector2Int> &cells, const BoardModel &board) const { return true; }
    // The source is of the same class.
    virtual void CopyFrom(const Input &source) = 0;
};

template <typename T>
class InputOf : public Input {
public:
    bool HasValue() const override { return hasValue; }
    // Without a value it throws an InvalidOperationError.
    const T &Value() const {
        if (!hasValue)
            throw InvalidOperationError("Input has no value");
        return value;
    }
    // Forgets who set the old one.
    void SetValue(T newValue) {
        value = std::move(newValue);
        hasValue = true;
        context.clear();
    }
    void Clear() override {
        value = {};
        hasValue = false;
        context.clear();
    }
    std::string GetState() const override {
        if (!hasValue)
            return {};
        if constexpr (std::is_same_v<T, bool>)
            if (!value)
                return {};
        return DescribeState(InputText(value));
    }
    void CopyFrom(const Input &source) override { *this = static_cast<const InputOf &>(source); }

private:
    std::string DescribeState(const std::string &text) const {
        return std::string(Type::OfObject(static_cast<const Input &>(*this)).Name()) + ":True," + text +
               (context.empty() ? "" : "," + context);
    }

    T value{};
    bool hasValue = false;
};

// What a mechanic derives from to receive an input. It has none where the board has no such input.
template <typename T>
class IInputHandler {
public:
    InputOf<T> *input = nullptr;

    // The input's value, none without one.
    const T *InputValue() const { return input && input->HasValue() ? &input->Value() : nullptr; }

protected:
    ~IInputHandler() = default;
};

// Authors an input of a board, and names the mechanics that receive it.
class InputDefinition : public NamedAsset {
public:
    std::vector<Ref<MechanicDefinition>> subscribers;

    virtual std::unique_ptr<Input> CreateInput(const MechanicMap &mechanics) const = 0;
    virtual const Type &InputType() const = 0;
    static void Describe(TypeDescription<InputDefinition> type);
};

// The asset of an input class that derives from InputOf<T>:
//
//     class ShuffleInput : public InputOf<bool> {};
//     DESCRIBED_TYPE(InputDefinitionOf<ShuffleInput>, "MatchGame.ShuffleInputDefinition")
template <typename I>
class InputDefinitionOf;

// The inputs that every game has.
class ConsumeMovesInput : public InputOf<int32_t> {};
class DoubleTapInput : public InputOf<Vector2Int> {};
class GameEntranceInput : public InputOf<bool> {};
class LevelEndInput : public InputOf<bool> {};
class ReEnterGameInput : public InputOf<bool> {};
class ShuffleInput : public InputOf<bool> {};
class SingleTapInput : public InputOf<Vector2Int> {};
class SwapInput : public InputOf<DualVector2> {};

}
