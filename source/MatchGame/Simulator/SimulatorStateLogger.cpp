/*
 * Turns the recorded state of a simulator into a short text report. SetInputState gathers the
 * input texts, GetSnapshot copies the whole state under a new owner, and BuildReport writes one
 * line per topic, leaving out empty ones.
 */
#include "MatchGame/Simulator/SimulatorStateLogger.h"

#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Simulator/Input.h"

namespace MatchGame {

namespace {

// For example "Spawner.OnBreakBlock()".
std::string TextOf(const SimulatorStateLogger::Event &event) {
    // MechanicEvent::Raise sets a null observer before it calls the subscribers from outside.
    const std::string_view observer = event.observer ? Type::OfObject(*event.observer).Name() : "Subscribers";
    return std::string(observer) + "." + event.name + "()";
}

// Reads the stack from back to front and puts the title before the first entry only. Entries A, B
// with the title "Evt: " give "Evt: B,A".
template <typename Stack, typename Text>
std::string Line(std::string_view title, const Stack &stack, Text text) {
    std::string line;
    for (auto entry = stack.rbegin(); entry != stack.rend(); ++entry)
        line += (line.empty() ? std::string(title) : ",") + text(*entry);
    return line.empty() ? line : line + "\n";
}

}

void SimulatorStateLogger::SetInputState(const std::vector<std::unique_ptr<Input>> &inputs) {
    InputState.clear();
    for (const std::unique_ptr<Input> &input : inputs) {
        const std::string state = input->GetState();
        if (!state.empty())
            InputState += (InputState.empty() ? "" : ",") + state;
    }
}

void SimulatorStateLogger::GetSnapshot(SimulatorStateLogger &snapshot, std::string owner) const {
    snapshot = *this;
    // Line reads backwards, so reversing the copy makes its report list entries front to back. The
    // logger itself keeps its order.
    std::reverse(snapshot.mechanics.begin(), snapshot.mechanics.end());
    std::reverse(snapshot.events.begin(), snapshot.events.end());
    snapshot.Owner = std::move(owner);
}

std::string SimulatorStateLogger::BuildReport() const {
    std::string report = "Cmd: " + Owner + "," + Context + ",Mv: " + std::to_string(CurrentMoveCount) + "/" +
                         std::to_string(InitialMoveCount) + "\n";
    if (!InputState.empty())
        report += "Ipt: " + InputState + "\n";
    report += Line("Mech: ", mechanics, [](const Mechanic *mechanic) { return mechanic->Name().Text(); });
    report += Line("Evt: ", events, TextOf);
    return report;
}

}
