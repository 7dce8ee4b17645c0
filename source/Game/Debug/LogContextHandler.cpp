/*
 * Gathers text that tells what the game was doing and offers it in two ways: a detailed, cached
 * context for log lines, and a short one that is built anew at each request. Setup has two stages:
 * the handler is bound at start, but the cached context stays empty until the app has been
 * initialized. From then on GetFullContext rebuilds it when game time has moved on, while state
 * events and routine waits feed the fields that the next rebuild reads.
 */
#include "Game/Debug/LogContextHandler.h"

#include "Game/Events/GameControllerEvents.h"
#include "Game/Flow/StateWatchers.h"
#include "Game/Levels/LevelManager.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Executor.h"

#include "CommonSdk/Platform/NetworkState.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

void LogContextHandler::OnStart() {
    // SetLastRoutineInfo must not allocate, so it cuts longer names.
    lastRoutineMethodName.reserve(256);
    Services::Blockade()->WhenNotBlocked(BlockadeType::AppInitialized, Action(this, &LogContextHandler::Init));
    // Bound without waiting for Init, so it can be asked early; GetFullContext then returns an
    // empty text.
    Services::Container().BindInstance<ILogContextHandler>(this);
}

void LogContextHandler::Init() {
    Services::Event()->AddEventHandler<EnterGameControllerState>(this, &LogContextHandler::OnEnterState);
    // Has to be set before BuildContext, which returns at once while it is false.
    initialized = true;
    BuildContext();
}

void LogContextHandler::SetLastRoutineInfo(std::string_view methodName, int32_t sourceLine) {
    // Assigning no more than the capacity reuses the buffer. With the 256 characters reserved in
    // OnStart, a name of 40 is kept whole, and one beyond the capacity loses its end.
    lastRoutineMethodName.assign(methodName.substr(0, lastRoutineMethodName.capacity()));
    lastRoutineLineNumber = sourceLine;
}

void LogContextHandler::OnEnterState(EnterGameControllerState &event) {
    constexpr size_t maxSize = 10;
    // The eleventh state makes the size 11, so the oldest goes and ten remain.
    states.push_back(event.StateName);
    if (states.size() > maxSize)
        states.pop_front();
}

// --- Context for the log ---

// Whether a new frame has begun since the last call: the game's time stands still within a frame.
bool LogContextHandler::IsDistinctLog() {
    constexpr float minTimeDelta = 0.001f;
    const float now = FrameTime::SinceStart();
    // Stores the time even when the answer is false. Zero means there was no request yet: requests
    // at 5.000, 5.000 and 5.016 give false, false and true.
    const float last = std::exchange(timestamp, now);
    return last > 0 && now - last > minTimeDelta;
}

std::string LogContextHandler::GetFullContext() {
    if (IsDistinctLog())
        BuildContext();
    return currentContext;
}

// Runs while a line is being logged, which must be written whatever happens here, so errors are ignored. What is logged
// meanwhile gets the old text.
void LogContextHandler::BuildContext() {
    // The order matters: before Init the test stops at its first half, and isBuilding stays false.
    // Were it set then, nothing would clear it, and no later build would run.
    if (!initialized || std::exchange(isBuilding, true))
        return;
    try {
        // Assigned only once Gather has returned, so an error leaves the previous text whole.
        currentContext = Gather();
    } catch (...) {
    }
    isBuilding = false;
}

static std::string ViewStackText() {
    std::vector<std::string> views;
    // A view without a config gets type 0, so a stack may read Home:3, Shop:0.
    if (const ServiceRef<IUserInterfaceService> screens; screens)
        for (const Ref<CanvasView> &view : screens->CurrentViewStack())
            if (view)
                views.push_back(
                    Format("{0}:{1}", view->Host()->Name(), view->ViewConfig() ? view->ViewConfig()->type : 0));
    return Join(", ", views);
}

static std::string ProgressText(const MatchGame::AbstractLevelDefinition *definition) {
    // Without a user or his progress the line is still written, with empty braces.
    const ServiceRef<User> user;
    const auto *progress = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
    if (!progress)
        return "LPM:{}\n";
    return "LPM:" +
           Json::Stringify(Dictionary{{"lType", progress->Type()},
                                      {"cLvl", progress->CurrentLevel()},
                                      {"uLvl", progress->UnlockedLevel()},
                                      {"uEp", progress->UnlockedEpisode()},
                                      {"lBdl", definition ? definition->Name() : ""}}) +
           "\n";
}

static std::string LevelText(MatchGame::ILevelManager &level, const MatchGame::AbstractLevelDefinition *definition) {
    const auto *state = level.GetModule<LevelStateManager>();
    if (!state || !state->IsLevelLoaded())
        return {};
    std::string text;
    if (definition) {
        if (const auto board = definition->ActiveBoardState())
            text += Format("lvlRtCl: {0}\n", board->runtimeColorInfo.ToString());
        // These colours come from the simulator of the current board, the ones above from the
        // level's definition. Either line is left out when its source is missing.
        MatchGame::IBoardController *boards = level.GetBoardController();
        const MatchGame::BoardController *board = boards ? boards->CurrentBoard() : nullptr;
        if (const auto *colors = board ? board->GetSimulator().GetRuntimeColorInfo() : nullptr)
            text += Format("simRtCl: {0}\n", colors->ToString());
    }
    text += Format("lvlState: {0}\n", int32_t(state->State));
    // The seed is read from LevelManager; another kind of ILevelManager is logged with 0.
    auto *own = dynamic_cast<LevelManager *>(&level);
    text += Format("lvlSeed: {0}\n", own ? own->CurrentLevelSeed().Value : 0);
    if (const auto *command = MatchGame::Executor::CurrentDebuggableCommand())
        text += command->BuildReport() + "\n";
    return text;
}

std::string LogContextHandler::Gather() const {
    auto *level = Services::Container().ResolveOpt<MatchGame::ILevelManager>();
    const MatchGame::AbstractLevelDefinition *definition = level ? level->GetLevelDefinition() : nullptr;
    std::string text = ProgressText(definition);
    text += Format("cfg: {0}\n", Services::Client()->ConfigFingerprint());
    if (!lastRoutineMethodName.empty())
        text += Format("coM: {0}\ncoL: {1}\n", lastRoutineMethodName, lastRoutineLineNumber);
    text += Format("net: {0}\n", Kelvane::CommonSdk::NetworkState::IsReachable());
    text += "UI: " + ViewStackText() + "\n";
    if (const ServiceRef<GameControllerStateWatcher> flow; flow) {
        if (!flow->PreviousStateName().empty())
            text += "pState: " + flow->PreviousStateName() + "\n";
        if (!flow->CurrentStateName().empty())
            text += "cState: " + flow->CurrentStateName() + "\n";
    }
    List names;
    for (const std::string &state : states)
        names.Add(state);
    text += "states: " + Json::Stringify(names) + "\n";
    // The level's lines come last and are left out when there is no level; the player's progress
    // is logged either way.
    return level ? text + LevelText(*level, definition) : text;
}

// --- Context for crash reports ---

std::string LogContextHandler::GetContext() const {
    try {
        const ServiceRef<GameControllerStateWatcher> flow;
        // Built on the spot: neither the cached text nor Init plays a part.
        return Format(CONTEXT_FORMAT, flow->PreviousStateName(), flow->CurrentStateName(), ViewStackText());
    } catch (const Error &error) {
        // This catch stands before the general one, so that the error's stack text gets into the
        // result.
        return Format("GetContext threw. {0}: + {1}", error.what(), error.StackText());
    } catch (const std::exception &error) {
        return Format("GetContext threw. {0}: + ", error.what());
    }
}

void LogContextHandler::Describe(TypeDescription<LogContextHandler> type) { type.Base<Component>(); }
DESCRIBED_TYPE(LogContextHandler, "Tarrowby.LogContextHandler")

}
