/*
 * Describes the converters and implements those inputs that the header only declares. An event
 * calls `Input`, which raises the component's own event with the result before it returns, so
 * converters can be chained. The Describe methods make the wiring possible: the fields hold the
 * outgoing events, and the Handlers marks let EventCall::Bind find the inputs by name.
 */
#include "SecondEngine/Events/Converters.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "SecondEngine/Core/Block.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

// Describes a converter, which has one input and one event.
template <typename T>
static void DescribeConverter(TypeDescription<T> type) {
    // The member's type picks the EventField, so this serves ActiveEvent and OrderedEvent alike.
    type.template Base<Component>().template Fields<&T::onChanged>().Mark(Handlers<&T::Input>());
}

void Fix64ToFloat::Describe(TypeDescription<Fix64ToFloat> type) { DescribeConverter(type); }
DESCRIBED_TYPE(Fix64ToFloat, "PuzzleGame.Fix64ToFloat")
void IntToString::Describe(TypeDescription<IntToString> type) { DescribeConverter(type); }
DESCRIBED_TYPE(IntToString, "PuzzleGame.IntToString")
void LongToString::Describe(TypeDescription<LongToString> type) { DescribeConverter(type); }
DESCRIBED_TYPE(LongToString, "PuzzleGame.LongToString")
void StringToInt::Describe(TypeDescription<StringToInt> type) { DescribeConverter(type); }
DESCRIBED_TYPE(StringToInt, "PuzzleGame.StringToInt")
void TickToString::Describe(TypeDescription<TickToString> type) { DescribeConverter(type); }
DESCRIBED_TYPE(TickToString, "PuzzleGame.TickToString")
void DualVector2IntToString::Describe(TypeDescription<DualVector2IntToString> type) { DescribeConverter(type); }
DESCRIBED_TYPE(DualVector2IntToString, "PuzzleGame.DualVector2IntToString")
void Vector3IntToString::Describe(TypeDescription<Vector3IntToString> type) { DescribeConverter(type); }
DESCRIBED_TYPE(Vector3IntToString, "PuzzleGame.Vector3IntToString")
void BlockToCell::Describe(TypeDescription<BlockToCell> type) { DescribeConverter(type); }
DESCRIBED_TYPE(BlockToCell, "PuzzleGame.BlockToCell")
void ComboToPosition::Describe(TypeDescription<ComboToPosition> type) { DescribeConverter(type); }
DESCRIBED_TYPE(ComboToPosition, "PuzzleGame.ComboToPosition")
void Vector3IntToScalars::Describe(TypeDescription<Vector3IntToScalars> type) {
    type.Base<Component>().Fields<&Vector3IntToScalars::x, &Vector3IntToScalars::y, &Vector3IntToScalars::z>().Mark(
        Handlers<&Vector3IntToScalars::Input>());
}
DESCRIBED_TYPE(Vector3IntToScalars, "PuzzleGame.Vector3IntToScalars")
void Integer::Describe(TypeDescription<Integer> type) {
    // `value` is described as the bare member, so reading it from a file doesn't raise onChanged
    // as SetValue does.
    type.Base<Component>().Fields<&Integer::value, &Integer::onChanged>().Mark(
        Handlers<&Integer::SetValue, &Integer::Increment>());
}
DESCRIBED_TYPE(Integer, "PuzzleGame.Integer")
void Long::Describe(TypeDescription<Long> type) {
    // Parameter types must match the event's exactly: an event with an int64_t can pass it to
    // SetValue, but not to Increment, which takes an int32_t.
    type.Base<Component>().Fields<&Long::value, &Long::onChanged>().Mark(Handlers<&Long::SetValue, &Long::Increment>());
}
DESCRIBED_TYPE(Long, "PuzzleGame.Long")
void DebugAdaptor::Describe(TypeDescription<DebugAdaptor> type) {
    // These take a text, so an event with a number needs a converter such as IntToString in
    // between.
    type.Base<DataAsset>().Mark(Handlers<&DebugAdaptor::Log, &DebugAdaptor::LogWarning, &DebugAdaptor::LogError>());
}
DESCRIBED_TYPE(DebugAdaptor, "PuzzleGame.DebugAdaptor")

void Vector3IntToString::Input(const Vector3Int &cell) {
    onChanged.Invoke(Format("({0}, {1}, {2})", cell.x, cell.y, cell.z));
}

void Vector3IntToScalars::Input(const Vector3Int &cell) {
    // A method wired to x could change the object that `cell` refers to. The copy makes sure that
    // y and z still belong to the same cell.
    const Vector3Int kept = cell;
    x.Invoke(kept.x);
    y.Invoke(kept.y);
    z.Invoke(kept.z);
}

void ComboToPosition::Input(const Block::Combo &combo) {
    // The sum is halved as floats to keep the middle between neighbours: cells (2, 3, 0) and (3,
    // 3, 0) add up to (5, 6, 0) and give (2.5, 3, 0).
    const Vector3Int sum = combo.block0.Cell() + combo.block1.Cell();
    onChanged.Invoke({float(sum.x) / 2, float(sum.y) / 2, float(sum.z) / 2});
}

void DebugAdaptor::Log(const std::string &text) { Console::Log(text); }
void DebugAdaptor::LogWarning(const std::string &text) { Console::Warning(text); }
void DebugAdaptor::LogError(const std::string &text) { Console::Error(text); }

}
