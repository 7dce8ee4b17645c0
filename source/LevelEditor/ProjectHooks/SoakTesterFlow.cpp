/*
 * Steers the running game between soak test levels by polling its popups and flow states and
 * answering as it goes. WaitStartupReady brings the game to a state where a level can be chosen
 * and sets up the level there; GameStartFlow then confirms the popup before the level, and the
 * flow for a win or a loss clears what follows. These rely on WaitForAnyPopupsAndExec, which reads
 * the popup service afresh at each step. The waits between the steps give the game the frames it
 * needs to react.
 */
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/PageEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Map/Island/IslandDefault.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/UI/CanvasViewType.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Frames/FrameTime.h"
#include "LevelEditor/Board/Checks/HouseRules.h"
#include "LevelEditor/ProjectHooks/PexlarProjectHelpers_SoakTester.h"
#include "LevelEditor/ProjectHooks/WendalSoakTesterDefinition.h"
#include "LevelEditor/Workbench/RunningGame.h"
#include "MatchGame/Presentation/ILevelManager.h"

// Does what a person would do between levels, for levels that play themselves on the screen.
namespace LevelEditor {

using namespace Tarrowby;
using SoakHelpers = PexlarProjectHelpers_SoakTester;
using Norvex::ServiceRef;
using Norvex::Services;

// --- Popups ---

static constexpr int32_t noPopup = -1;

static int32_t CurrentPopupType() {
    const auto popups = Services::Popup();
    return popups && popups->CurrentPopup() ? popups->CurrentPopupConfig()->type : noPopup;
}

void SoakHelpers::PopupAction(bool affirmative) {
    const auto popups = Services::Popup();
    Norvex::AbstractPopup *const popup = popups ? popups->CurrentPopup() : nullptr;
    if (popup && affirmative)
        popup->Affirmative();
    else if (popup)
        popup->Close();
}

// The set is passed by value because a coroutine keeps its own copy of such a parameter. A
// reference to a caller's temporary would dangle after the first wait.
Routine SoakHelpers::WaitForAnyPopupsAndExec(std::set<int32_t> exceptions, float extraWait, float timeout,
                                             bool defaultNegative, int32_t finalPopupType) {
    static constexpr float pollInterval = 0.25F, pauseBeforeAnswer = 1, longestClosing = 2;
    // The budget counts only time without a popup. With a timeout of 1, four polls of 0.25 that
    // find nothing end the loop; a timeout of 0.01 allows a single poll.
    float budget = timeout;
    while (budget > 0) {
        int32_t shown = CurrentPopupType();
        if (shown == noPopup) {
            co_await WaitForSeconds(pollInterval);
            budget -= pollInterval;
            continue;
        }
        // A popup that stays open is answered again.
        do {
            co_await WaitForSeconds(pauseBeforeAnswer);
            // The popup may have closed or been replaced during the pause, so its type is read
            // again before the answer.
            if (CurrentPopupType() == noPopup)
                break;
            shown = CurrentPopupType();
            // Yes if the type is listed and the default is no, or if it isn't listed and the
            // default is yes.
            PopupAction(exceptions.contains(shown) == defaultNegative);
            for (float waited = 0; CurrentPopupType() != noPopup && waited <= longestClosing;
                 waited += FrameTime::Delta())
                co_await NextFrame();
        } while (CurrentPopupType() == shown);
        // Zero less the interval ends the loop after the final type. After another type nearly the
        // full timeout starts again, such as 0.75 for 1.
        budget = (shown == finalPopupType ? 0 : timeout) - pollInterval;
    }
    if (extraWait > 0)
        co_await WaitForSeconds(extraWait);
}

static Routine ClosePopups(float extraWait, float timeout, int32_t finalPopupType = noPopup) {
    return SoakHelpers::WaitForAnyPopupsAndExec({}, extraWait, timeout, true, finalPopupType);
}

// --- Reaching the map ---

static Routine WaitForState(const std::string &state, float extraWait, float timeout) {
    return PexlarUtils::WaitForGameState({state}, extraWait, timeout);
}

static bool IsInState(std::string_view state) {
    const ServiceRef<IGameController> flow;
    return flow && flow->IsInState(state);
}

// Sets the trigger only if the game is in this state. In any other state the trigger would stay set, and make the game
// skip a later step.
static void TriggerIn(std::string_view state, std::string_view trigger) {
    if (IsInState(state))
        PexlarUtils::SetStateTrigger(trigger);
}

static bool MayChooseLevel() {
    const HouseRules::Flow &states = HouseRules::Current().flow;
    return IsInState(states.map) || IsInState(states.preLevel) || IsInState(states.preLevelAgain);
}

// Closes popups, except for a few that are answered with yes.
static Routine AnswerPopupsOnTheWay() {
    return SoakHelpers::WaitForAnyPopupsAndExec({CanvasViewType::SWEET_RACE_PVP_LEADERBOARD,
                                                 CanvasViewType::TEAMWORK_TREASURE_PVP_LEADERBOARD,
                                                 CanvasViewType::SOCIAL_CONNECTION},
                                                1.5F, 1.5F, true);
}

Routine SoakHelpers::WaitStartupReady(LevelPlayer *levelPlayer) {
    const HouseRules::Flow &states = HouseRules::Current().flow;
    MakeMapPage guide;
    guide.PageId = "teams";
    Services::Event()->Dispatch(guide);
    Services::Event()->Dispatch<TeamsFTUEForceCompleteEvent>();
    // A board controller means that a level is still open, which has to be left before the map can
    // be reached.
    if (ServiceRef<MatchGame::ILevelManager>()->GetBoardController())
        co_await GameExitFlow(levelPlayer);
    // The game may have passed these two steps already, so TriggerIn checks the state again after
    // each wait.
    if (!MayChooseLevel()) {
        co_await WaitForState(states.launchPopups, 0.5F, 2);
        TriggerIn(states.launchPopups, GameControllerState::AFFIRMATIVE);
        co_await WaitForState(states.mapEntry, 0.5F, 2);
        TriggerIn(states.mapEntry, GameControllerState::POPUP_SEQUENCE_COMPLETE);
    }
    // Further popups may follow, so they are answered until a level can be chosen.
    do
        co_await AnswerPopupsOnTheWay();
    while (!MayChooseLevel());
    co_await WaitForSeconds(0.5F);
    // Input can still be blocked although the state is right, so popups are closed until the block
    // is gone. Neither this loop nor the one above has a time limit.
    while (Services::Blockade()->IsBlocked(Norvex::BlockadeType::Input))
        co_await ClosePopups(1.5F, 1);
    SetupLevelPayload(levelPlayer->Config()->levelDef, levelPlayer->Config());
}

// --- Into a level, and out of it ---

// Answers the popup before the level, until the game has gone on to the level.
Routine SoakHelpers::GameStartFlow(LevelPlayer *) {
    const HouseRules::Flow &states = HouseRules::Current().flow;
    // With no exceptions and a default of yes, the popup is confirmed. A PRE_LEVEL popup ends the
    // wait at once, and the state check repeats it if the game hasn't moved on.
    do
        co_await WaitForAnyPopupsAndExec({}, 0, 1, false, CanvasViewType::PRE_LEVEL);
    while (IsInState(states.preLevel) || IsInState(states.preLevelAgain));
}

static bool ShowsWinWithoutCard() {
    const auto config = Services::Config();
    const auto *const features = config ? config->Get<WendalSmallFeatureConfig>() : nullptr;
    return features && features->postFlowV2;
}

// Clicks the prompt, and renames it so that it can't be clicked twice.
static void TapToContinue() {
    SceneObject *const prompt = SceneObject::Find("TapToContinue");
    if (!prompt)
        return;
    if (auto *const button = prompt->GetComponent<Button>())
        button->Click();
    prompt->SetName("TapToContinue_Clicked");
}

Routine SoakHelpers::GameWonFlow(LevelPlayer *levelPlayer) {
    // The pointer form of any_cast gives null instead of throwing if the config holds something
    // else. The airship setting is applied just for a WendalSoakTesterDefinition on an
    // IslandDefault.
    const auto *const settings = std::any_cast<Ref<SoakTesterDefinition>>(&levelPlayer->Config()->data);
    const auto *const own = settings ? dynamic_cast<const WendalSoakTesterDefinition *>(settings->Get()) : nullptr;
    if (auto *const island = own ? dynamic_cast<IslandDefault *>(CurrentWorld::Get()) : nullptr)
        island->SetWantAirshipFlow(own->doAirshipFlow);
    if (!ShowsWinWithoutCard()) {
        // Up to 100 seconds may pass without a popup before this gives up; closing WIN_LEVEL ends
        // it sooner.
        co_await ClosePopups(5, 100, CanvasViewType::WIN_LEVEL);
        co_return;
    }
    // This branch doesn't look for WIN_LEVEL. It clicks the prompt and then closes whatever comes,
    // until five seconds pass without a popup.
    co_await WaitForState(HouseRules::Current().flow.winCelebration, 2, 1);
    TapToContinue();
    co_await ClosePopups(5, 5);
}

Routine SoakHelpers::GameLostFlow(LevelPlayer *) { return ClosePopups(1.5F, 2); }

Routine SoakHelpers::GameExitFlow(LevelPlayer *) {
    Services::Event()->Dispatch<MatchGame::QuickWinLevel>();
    co_await WaitForState(HouseRules::Current().flow.map, 0.5F, 1);
}

// --- Skipping tutorials ---

Routine SoakHelpers::BypassTutorials(LevelPlayerLite *levelPlayer) {
    const ServiceRef<Norvex::ITutorialManager> tutorials;
    if (!tutorials || !tutorials->IsRunning())
        co_return;
    const std::set<int32_t> wanted{CanvasViewType::PET_BOARD_FTUE};
    // The timeout is shorter than one poll, so a tutorial without a popup costs a single wait of
    // 0.25 seconds here. PET_BOARD_FTUE is confirmed, and other popups are closed.
    co_await WaitForAnyPopupsAndExec(wanted, 0, 0.01F, true);
    co_await NextFrame();
    const LevelPlayerLiteConfig *const config = levelPlayer->Config();
    // Without forced completion a call takes one step, so a longer tutorial needs further calls.
    if (config && config->ForceBypassTutorials) {
        tutorials->ForceCompleteRunningTutorials();
        co_return;
    }
    co_await NextFrame();
    Services::Event()->Dispatch<Norvex::NextTutorialStep>();
    co_await WaitForSeconds(1);
}

}
