#pragma once

#include "Engine/Services/Logging/ILogContextHandler.h"
#include "Hostside/Scene/Component.h"

#include <deque>

namespace Tarrowby {

struct EnterGameControllerState;

// Tells with every line of the log what the game was doing: the level, the screens, the states of the flow. It is there
// from the launch on, whether there are tools for testers or not.
class LogContextHandler final : public Component, public Norvex::ILogContextHandler {
public:
    static constexpr std::string_view CONTEXT_FORMAT = "PreviousState: {0}\nCurrentState: {1}\nCurrentViewStack: [{2}]";

    // Nothing is allocated here: each wait of a routine calls it.
    void SetLastRoutineInfo(std::string_view methodName, int32_t sourceLine) override;
    // Returns the context for a line of the log; empty before Init. The first call returns what Init has built, later
    // ones rebuild it at most once in a frame.
    std::string GetFullContext() override;
    std::string GetContext() const override;

    static void Describe(TypeDescription<LogContextHandler> type);

protected:
    void OnStart() override;
    void OnDestroyed() override { initialized = false; }

private:
    void Init();
    void OnEnterState(EnterGameControllerState &event);
    bool IsDistinctLog();
    void BuildContext();
    std::string Gather() const;

    std::string currentContext;
    bool initialized = false;
    bool isBuilding = false;
    // When the context was last requested, in seconds of game time.
    float timestamp = 0;
    std::string lastRoutineMethodName;
    int32_t lastRoutineLineNumber = 0;
    // The states of the flow that were entered last, oldest first.
    std::deque<std::string> states;
};

}
