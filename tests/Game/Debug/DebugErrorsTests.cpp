/*
 * Checks what the game writes down when something goes wrong: the context for each frame's log,
 * the snapshot of a walk and the console of warnings. States are entered by sending events, and
 * Step moves the frame on, which matters because the full context is made once per frame. The last
 * fixture has no running game, to show that the context copes with missing services.
 */
#include "Game/Debug/IDebugService.h"
#include "Game/Debug/LogContextHandler.h"
#include "Game/Debug/ScriptErrorConsole.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/GameFixture.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/BlockadeService.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;

struct DebugErrorsInGameTest : GameTest {
    static void EnterStates(int first, int last) {
        // Both ends are included. Each event stands for one state that the game enters.
        for (int number = first; number <= last; ++number) {
            EnterGameControllerState event;
            event.StateName = Format("Oven {0}", number);
            Services::Event()->Dispatch(event);
        }
    }
    // Gives the texts of the labels below the object of this name, or none if it isn't there.
    static std::vector<std::string> Texts(std::string_view object) {
        std::vector<std::string> texts;
        if (const SceneObject *found = SceneObject::Find(object))
            for (const Label *label : found->GetComponentsInChildren<Label>())
                texts.push_back(label->Text());
        return texts;
    }
};

TEST_F(DebugErrorsInGameTest, EachFramesLogTellsWhatTheGameWasDoing) {
    ILogContextHandler &context = *ServiceRef<ILogContextHandler>();
    EnterStates(1, 12);
    // The first call fixes the text for this frame. Only after the Step can another call show the
    // routine set below.
    context.GetFullContext();
    Step();
    context.SetLastRoutineInfo("Bake", 7);
    const std::string text = context.GetFullContext();
    EXPECT_THAT(text, HasSubstr(R"(LPM:{"lType":0,"cLvl":)"));
    EXPECT_THAT(text, HasSubstr("\ncoM: Bake\ncoL: 7\nnet: "));
    EXPECT_THAT(text, HasSubstr("\npState: Oven 11\ncState: Oven 12\n"));
    // Twelve states were entered but only the last ten are listed, so it begins with 3.
    EXPECT_THAT(text, EndsWith(R"(states: ["Oven 3","Oven 4","Oven 5","Oven 6","Oven 7","Oven 8","Oven 9","Oven 10",)"
                               R"("Oven 11","Oven 12"])"
                               "\n"))
        << "No level is loaded";
    // The full text keeps to its frame and doesn't know the new state until the next Step, while
    // GetContext tells it at once.
    EnterStates(13, 13);
    EXPECT_EQ(context.GetFullContext(), text) << "in the same frame";
    EXPECT_THAT(context.GetContext(), testing::StartsWith("PreviousState: Oven 12\nCurrentState: Oven 13\n"));
    Step();
    EXPECT_THAT(context.GetFullContext(), HasSubstr("cState: Oven 13\n"));
}

TEST_F(DebugErrorsInGameTest, AWalkThatEndsBeforeItsTimerIsLoggedOnce) {
    ServersTime::Hear(DateTime::UtcNow());
    ServiceRef<ITimeboxService>()->AddEvent({.Id = "BiscaneWalkTimer", .Duration = 90, .Data = {{"Id", "walk"}}});
    // The walk still has 90 seconds left on its timer but no quest, which is worth an error. The
    // second snapshot finds the same and must not log it again.
    for (int state = 0; state < 2; ++state)
        ServiceRef<IBiscaneWalkDebugLogger>()->LogSnapshot();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("BWTBid:walk, BWTBleft:90, BWQM:null, ID:walk, QMCFG:N, CFG:N")));
}

TEST_F(DebugErrorsInGameTest, TheConsoleKeepsTheLastFiftyWarnings) {
    // This comes before the console is listening, so it is not counted below.
    Console::Warning("Before the gate is open");
    ServiceRef<IDebugService>()->SetEnabled(true);
    ServiceRef<IDebugService>()->LoadMainDebugCanvas();
    Step(3);
    EXPECT_THAT(Texts("Errors/Count"), IsEmpty());
    // The count goes on to 51, but the console holds 50 entries, so "Warning 1" has dropped out
    // and the list begins with 2.
    for (int number = 1; number <= 51; ++number)
        Console::Warning(Format("Warning {0}", number));
    Step(2);
    EXPECT_THAT(Texts("Errors/Count"), ElementsAre("51"));
    ScriptErrorDebugGUI::ShowDebugWidget();
    Step(2);
    const std::vector<std::string> entries = Texts("Errors/Log Console/Layer/Page/Page");
    ASSERT_EQ(entries.size(), 50u);
    EXPECT_EQ(entries.front(), "Warning 2");
}

struct LogContextTest : StageTest {};

TEST_F(LogContextTest, WhatFailsInItDoesNotStopTheLog) {
    // Only these two services are bound. What else the handler asks for is missing, and it has to
    // answer with an empty text or a note, not with an exception.
    Services::Container().BindInstance(std::make_shared<BlockadeService>());
    Services::Container().BindInstance(std::make_shared<EventService>());
    auto *context = SceneObject::New("Log")->AddComponent<LogContextHandler>();
    Step(2);
    EXPECT_EQ(context->GetFullContext(), "");
    Step();
    EXPECT_EQ(context->GetFullContext(), "") << "There is no player and no client";
    EXPECT_THAT(context->GetContext(), HasSubstr("GetContext threw. "));
}

}
}
