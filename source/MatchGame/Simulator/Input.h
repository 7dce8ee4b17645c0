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

// A value that reaches the mechanics from outside of a turn: a swap, a tap, a booster, the end of the level. The caller
// sets the value and resolves a turn; the mechanic that uses the value clears it.
class Input {
public:
    virtual ~Input() = default;

    // The caller who set the value, for reports.
    std::string context;

    virtual bool HasValue() const = 0;
    virtual void Clear() = 0;
    // The value as a text for reports; empty if there is nothing worth mentioning.
    virtual std::string GetState() const = 0;
    // Whether the touched cells are a valid value for this input.
    virtual bool IsValid(const std::vector<Vector2Int> &cells, const BoardModel &board) const { return true; }
    // The source must be of the same class.
    virtual void CopyFrom(const Input &source) = 0;
};

template <typename T>
class InputOf : public Input {
public:
    bool HasValue() const override { return hasValue; }
    // Throws an InvalidOperationError if there is no value.
    const T &Value() const {
        if (!hasValue)
            throw InvalidOperationError("Input has no value");
        return value;
    }
    // Also clears the context, which belonged to the old value.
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

// The base of mechanics that receive an input. The input is null if the board has none of this kind.
template <typename T>
class IInputHandler {
public:
    InputOf<T> *input = nullptr;

    const T *InputValue() const { return input && input->HasValue() ? &input->Value() : nullptr; }

protected:
    ~IInputHandler() = default;
};

// The asset of a board's input, with the mechanics that receive it.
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
