#pragma once

#include "Foundation/Numbers.h"
#include "SecondEngine/Core/Block.h"
#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Core/Tick.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// Components that convert an event's value, such as a tick to a text for a label. Designers let the event call `Input`,
// which raises the component's own event with the result.

class Fix64ToFloat final : public Component {
public:
    ActiveEvent<float> onChanged;
    void Input(Fix64 value) { onChanged.Invoke(value.ToFloat()); }
    static void Describe(TypeDescription<Fix64ToFloat> type);
};

class IntToString final : public Component {
public:
    ActiveEvent<std::string> onChanged;
    void Input(int32_t value) { onChanged.Invoke(ToText(value)); }
    static void Describe(TypeDescription<IntToString> type);
};

class LongToString final : public Component {
public:
    ActiveEvent<std::string> onChanged;
    void Input(int64_t value) { onChanged.Invoke(ToText(value)); }
    static void Describe(TypeDescription<LongToString> type);
};

// Throws if the text is no whole number.
class StringToInt final : public Component {
public:
    ActiveEvent<int32_t> onChanged;
    void Input(const std::string &text) { onChanged.Invoke(Parse<int32_t>(text)); }
    static void Describe(TypeDescription<StringToInt> type);
};

// Passes on the tick's number as a text.
class TickToString final : public Component {
public:
    ActiveEvent<std::string> onChanged;
    void Input(const Tick &tick) { onChanged.Invoke(ToText(tick.tickNumber)); }
    static void Describe(TypeDescription<TickToString> type);
};

class DualVector2IntToString final : public Component {
public:
    ActiveEvent<std::string> onChanged;
    void Input(const DualVector2Int &pair) { onChanged.Invoke(ToText(pair)); }
    static void Describe(TypeDescription<DualVector2IntToString> type);
};

class Vector3IntToString final : public Component {
public:
    OrderedEvent<std::string> onChanged;
    void Input(const Vector3Int &cell);
    static void Describe(TypeDescription<Vector3IntToString> type);
};

class Vector3IntToScalars final : public Component {
public:
    OrderedEvent<int32_t> x, y, z;
    void Input(const Vector3Int &cell);
    static void Describe(TypeDescription<Vector3IntToScalars> type);
};

class BlockToCell final : public Component {
public:
    ActiveEvent<Vector3Int> onChanged;
    void Input(const Block &block) { onChanged.Invoke(block.Cell()); }
    static void Describe(TypeDescription<BlockToCell> type);
};

// Passes on the middle between the two blocks of a combo.
class ComboToPosition final : public Component {
public:
    ActiveEvent<Vector3> onChanged;
    void Input(const Block::Combo &combo);
    static void Describe(TypeDescription<ComboToPosition> type);
};

// Numbers that raise an event whenever they are set, even to the same value.

class Integer final : public Component {
public:
    ActiveEvent<int32_t> onChanged;
    int32_t Value() const { return value; }
    void SetValue(int32_t newValue) { onChanged.Invoke(value = newValue); }
    void Increment(int32_t amount) { SetValue(value + amount); }
    static void Describe(TypeDescription<Integer> type);

private:
    int32_t value = 0;
};

class Long final : public Component {
public:
    ActiveEvent<int64_t> onChanged;
    int64_t Value() const { return value; }
    void SetValue(int64_t newValue) { onChanged.Invoke(value = newValue); }
    void Increment(int32_t amount) { SetValue(value + amount); }
    static void Describe(TypeDescription<Long> type);

private:
    int64_t value = 0;
};

// Writes the arguments of events on the console.
class DebugAdaptor final : public DataAsset {
public:
    void Log(const std::string &text);
    void LogWarning(const std::string &text);
    void LogError(const std::string &text);
    static void Describe(TypeDescription<DebugAdaptor> type);
};

}
