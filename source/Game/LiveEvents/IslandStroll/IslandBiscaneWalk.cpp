/*
 * Runs the walk's island, from placing the player's icon to leaving once the event is over. Level
 * events don't animate anything themselves: they set wantPointerFlow, isLevelingUp and
 * showFlowResetPopup, and save WantFlowReset in the quest model. EnterFlow reads these and plays
 * the level-up, the walk back to the start or the popup that ends a round. Load has to find the
 * quest model first, and later steps check for it again because it can go away while the island is
 * open.
 */
#include "Game/LiveEvents/IslandStroll/IslandBiscaneWalk.h"

#include "Game/Events/LiveEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Flow/GameController.h"
#include "Game/Levels/Sources/IslandLevels.h"
#include "Game/LiveEvents/IslandStroll/BiscaneWalkPopupConfig.h"
#include "Game/Map/Objects/IslandPlayerIconComponent.h"
#include "Game/Map/Objects/LevelButton.h"
#include "Game/Player/User.h"
#include "Game/Player/Worlds/WorldProgressions.h"
#include "Game/UI/PopupConfigs.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Yielders.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace Norvex;

void IslandBiscaneWalk::OnCreated() {
    using Self = IslandBiscaneWalk;
    BaseLevelIsland::OnCreated();
    const auto events = Services::Event();
    events->AddEventHandler<LevelButtonClicked>(this, &Self::ShowFtueCheck);
    events->AddEventHandler<RequestAirShipFlow>(this, &Self::OnPointerFlow);
    events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &Self::OnPreWinLevel);
    events->AddEventHandler<MatchGame::LevelWinEvent>(this, &Self::OnWinLevel);
    events->AddEventHandler<MatchGame::LevelLoseEvent>(this, &Self::OnLevelLose);
    events->AddEventHandler<MatchGame::LevelQuitEvent>(this, &Self::OnLevelQuit);
    events->AddEventHandler<MapReady>(this, &Self::OnMapReady);
    // Comes from the model's Reset, not from its activation, which resets without an event.
    events->AddEventHandler<BiscaneWalkResetProgression>(this, &Self::OnBiscaneWalkResetProgression);
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &Self::OnLevelLoad);
    SecondTicker::Follow({this, &Self::OnSecond});

    // Created once and then reused: entering a level only hides the icon, and
    // AddUserDataToIslandObjects shows and places it again.
    localPlayerIcon = Instantiate(localPlayerIconTemplate, GetTransform());
    localPlayerIcon->Host()->SetName("LocalPlayerIcon");
    localPlayerIcon->SetActive(true);
    localPlayerIcon->SetupWithLocalPlayer();
}

// --- The island ---

Routine IslandBiscaneWalk::Load(int32_t theId) {
    // Both casts can give null: the current progression may belong to another world, or its quest
    // may be gone.
    if (const auto *walk = dynamic_cast<const BiscaneWalkLevelProgression *>(&LevelProgression().CurrentModel()))
        currentBiscaneWalkQuestModel =
            dynamic_cast<Tarrowby::BiscaneWalkQuestModel *>(walk->CurrentBiscaneWalkQuestModel());
    if (!currentBiscaneWalkQuestModel) {
        Services::GetLogger<IslandBiscaneWalk>().Warn(
            "IslandBiscaneWalk Load stopped because currentBiscaneWalkQuestModel is null. Should transition back to "
            "DEFAULT or RAINBOW_RUN in OnMapReady");
        // The base load is skipped, so OnMapReady finds no model and resets the progression to
        // leave this world.
        co_return;
    }
    // The round is lost if the app was closed during it, or before the icon had walked back.
    if (currentBiscaneWalkQuestModel->RoundInProgress() || currentBiscaneWalkQuestModel->WantFlowReset())
        OnLevelLose();
    // A loss left over from the last session is recorded before this, so that EnterFlow finds its
    // flags set when the island has loaded.
    co_await BaseLevelIsland::Load(theId);
}

// A level count of 5 gives the numbers 1 to 5. Without a model the list stays empty.
void IslandBiscaneWalk::PopulateLevelLists() {
    levelNumbers.clear();
    for (int32_t level = 1; currentBiscaneWalkQuestModel && level <= currentBiscaneWalkQuestModel->LevelCount();
         ++level)
        levelNumbers.push_back(level);
}

Routine IslandBiscaneWalk::LoadLevels() {
    // Loads just the unlocked level, and only if it lies on this island.
    if (LevelProgression().UnlockedEpisode() == Id())
        co_await islandLevels->LoadLevel(LevelProgression().UnlockedLevel());
}

void IslandBiscaneWalk::OnBiscaneWalkResetProgression() {
    // The island may be closing already.
    if (Host()->IsActiveInHierarchy())
        StartRoutine(LoadLevels());
}

int32_t IslandBiscaneWalk::UnlockedLevel() const {
    // After a win the result is the level just won, until the icon has moved on from there.
    const bool isStillToGo = wantPointerFlow && (isLevelingUp || showFlowResetPopup);
    // If level 2 was won and level 3 is now unlocked, this gives 2, so the icon is placed on 2 and
    // LevelUp can move it to 3. A loss sets neither of the two flags.
    return LevelProgression().UnlockedLevel() - (isStillToGo ? 1 : 0);
}

// The offset object serves as a template: its position is the shift and its scale the icon's size,
// both relative to the button. A button at x 10 with scale 2, a template scale of 0.5 and a shift
// of 3 give 10 + 2 * 0.5 * 3 = 13. The icon keeps its own z.
Vector3 IslandBiscaneWalk::IconPlaceAt(const LevelButton &button) const {
    const Vector3 offset = localPlayerIconOffset->LocalPosition(), size = localPlayerIconOffset->LocalScale();
    return {button.Position().x + button.Scale().x * size.x * offset.x,
            button.Position().y + button.Scale().y * size.y * offset.y, localPlayerIcon->Position().z};
}

Routine IslandBiscaneWalk::AddUserDataToIslandObjects() {
    co_await BaseLevelIsland::AddUserDataToIslandObjects();
    // If no button has this level, the icon stays as it was.
    if (const LevelButton *button = FindButton(UnlockedLevel())) {
        const Vector3 size = localPlayerIconOffset->LocalScale();
        const Vector3 scale(button->Scale().x * size.x, button->Scale().y * size.y, localPlayerIcon->Scale().z);
        localPlayerIcon->SetActive(true);
        localPlayerIcon->SetVisible(true);
        localPlayerIcon->SetIslandObjectData(0, IconPlaceAt(*button), scale, 0);
    }
    co_await Yielders::YieldNull();
}

void IslandBiscaneWalk::OnEnteringLevel() {
    Clean();
    SetBlurOn(0.03f, Color::White);
    // OnMapReady brings back the scenery but not the icon, which returns with
    // AddUserDataToIslandObjects.
    localPlayerIcon->SetActive(false);
    if (scenery)
        scenery->SetActive(false);
}

void IslandBiscaneWalk::OnMapReady() {
    SetBlurOff();
    if (scenery)
        scenery->SetActive(true);
    SetBackgroundScale();
    OnOrientationChange();
    // Comes last because it may leave this world, for example when the event ran out during a
    // level.
    ExitOnQuestModelInactive();
}

// --- The attempt, which is saved so that closing the app doesn't avoid a loss ---

void IslandBiscaneWalk::SetRoundInProgress(bool isInProgress) {
    if (!currentBiscaneWalkQuestModel)
        return;
    // Load reads this flag at the next start and counts a round still in progress as lost, so each
    // way of ending a level has to clear it.
    currentBiscaneWalkQuestModel->SetRoundInProgress(isInProgress);
    ServiceRef<User>()->ApplyChanges();
}

void IslandBiscaneWalk::OnLevelLoad() { SetRoundInProgress(true); }

void IslandBiscaneWalk::OnPreWinLevel(MatchGame::LevelPreWinEvent &event) {
    wantPointerFlow = true;
    isLevelingUp = event.isLevelingUp;
    // The score is filed under the model's current level.
    if (currentBiscaneWalkQuestModel)
        currentBiscaneWalkQuestModel->SaveScore(event.currentScore);
    SetRoundInProgress(false);
    // With level 3 unlocked and 5 as the last level, the handler ends here and EnterFlow plays the
    // level-up. What follows is for the end of a round.
    if (LevelProgression().UnlockedLevel() != LevelProgression().MaxLevel())
        return;
    if (currentBiscaneWalkQuestModel)
        currentBiscaneWalkQuestModel->IncreaseCompletionCount();
    // After the last level there is no next button to move to, so the popup takes the place of the
    // level-up.
    isLevelingUp = false;
    showFlowResetPopup = true;
}

void IslandBiscaneWalk::OnWinLevel(MatchGame::LevelWinEvent &event) {
    // Offers the final score as well; the model keeps it only if it beats the one saved before the
    // win.
    if (currentBiscaneWalkQuestModel)
        currentBiscaneWalkQuestModel->SaveScore(event.score);
    SetRoundInProgress(false);
}

void IslandBiscaneWalk::OnLevelLose() {
    wantPointerFlow = true;
    isLevelingUp = false;
    // A walk back is needed only beyond the first level: with a minimum of 1, losing level 1 gives
    // false and losing level 3 gives true.
    if (currentBiscaneWalkQuestModel)
        currentBiscaneWalkQuestModel->SetWantFlowReset(LevelProgression().MinLevel() <
                                                       LevelProgression().CurrentLevel());
    // Also applies the WantFlowReset change made just above, so it has to come after it.
    SetRoundInProgress(false);
}

// Leaving a level before the first move is no loss.
void IslandBiscaneWalk::OnLevelQuit() { SetRoundInProgress(false); }

// Only these two states and a missing model count as inactive. A walk whose rewards are granted,
// for instance, doesn't.
bool IslandBiscaneWalk::IsQuestModelInactive() const {
    return !currentBiscaneWalkQuestModel || currentBiscaneWalkQuestModel->State() == QuestModelState::Expired ||
           currentBiscaneWalkQuestModel->State() == QuestModelState::Locked;
}

void IslandBiscaneWalk::ExitOnQuestModelInactive() {
    // This resets the level progression, which leaves the walk's world. The quest model's own
    // Reset is another thing: it restarts the walk.
    if (IsQuestModelInactive())
        LevelProgression().Reset();
}

void IslandBiscaneWalk::OnSecond() {
    if (LevelProgression().Type() != Type())
        return;
    AbstractPopup *const popup = Services::Popup()->CurrentPopup();
    // Checked before the input blockade, so that a level of a vanished walk can't be started from
    // an open popup. The next tick deals with leaving.
    if (!currentBiscaneWalkQuestModel && popup && popup->Config()->type == CanvasViewType::PRE_LEVEL)
        return popup->Close();
    // Waits for a quiet moment, so that the end of the event doesn't cut into a level or into
    // FlowReset, which blocks input while the icon walks.
    if (Services::Blockade()->IsBlocked(BlockadeType::Input) ||
        !ServiceRef<GameController>()->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE))
        return;
    if (!currentBiscaneWalkQuestModel)
        return LevelProgression().Reset();
    if (currentBiscaneWalkQuestModel->TimeLeft() > 0)
        return;
    const auto message = std::make_shared<BasicMessagePopupConfig>();
    message->title = "piewalk_quest_reward_title";
    message->mainText = "piewalk_quest_over_text";
    message->affirmativeText = "continue";
    // Button and close share one action, so both ways out of the message leave the world.
    message->affirmativeActions = message->closeActions = {Action(this, [this] { LevelProgression().Reset(); })};
    Services::Popup()->DisplayImmediate(message);
}

// --- Flows ---

Routine IslandBiscaneWalk::EnterFlow() {
    if (!currentBiscaneWalkQuestModel || !wantPointerFlow)
        co_return;
    if (isLevelingUp)
        co_await LevelUp(LevelProgression().CurrentLevel());
    // The model is checked again because it may have gone while LevelUp was waiting.
    if (currentBiscaneWalkQuestModel && currentBiscaneWalkQuestModel->WantFlowReset())
        co_await FlowReset(LevelProgression().CurrentLevel());
    if (showFlowResetPopup)
        co_await ShowResetPopup();
    // Cleared only after the flows above, since UnlockedLevel() uses these flags to tell where the
    // icon still stands.
    wantPointerFlow = isLevelingUp = showFlowResetPopup = false;
    co_await Yielders::YieldNull();
}

Routine IslandBiscaneWalk::LevelUp(int32_t completedLevel) {
    const Ref<LevelButton> completed = FindButton(completedLevel), next = FindButton(completedLevel + 1);
    // If either button is missing, the icon doesn't move and the next level isn't started.
    if (!completed || !next) {
        Console::Log("Did not find unlocked/completed level buttons");
        co_return;
    }
    co_await completed->CompleteLevel();
    // With skip set the duration has no effect: the icon jumps straight to the next button.
    co_await TweenLocalPlayerIcon(completed, next, TimeSpan::FromSeconds(0.1), true);
    co_await next->UnlockButton();
    ServiceRef<GameController>()->PlayLevel(completedLevel + 1);
    // From here on UnlockedLevel() need not step back for this win, as the icon has arrived.
    isLevelingUp = false;
    co_await Yielders::YieldNull();
}

Routine IslandBiscaneWalk::TweenLocalPlayerIcon(Ref<LevelButton> startTarget, Ref<LevelButton> endTarget, TimeSpan time,
                                                bool skip) {
    const Vector3 start = IconPlaceAt(*startTarget), end = IconPlaceAt(*endTarget);
    // A third of the given time is used, so the 2 seconds from FlowReset become about 0.67 seconds
    // for one step. With skip it is 0 and the loop below doesn't run.
    const double seconds = skip ? 0 : time.TotalSeconds() / 3;
    const TimeSpan begun = Clock::Current().Monotonic();
    for (double elapsed = 0; elapsed < seconds;) {
        if (!Host()->IsActiveInHierarchy())
            co_return;
        localPlayerIcon->GetTransform()->SetLocalPosition(Math::Lerp(start, end, float(elapsed / seconds)));
        co_await Yielders::YieldNull();
        // Measured by the clock rather than by counting frames, so the speed doesn't depend on the
        // frame rate.
        elapsed = (Clock::Current().Monotonic() - begun).TotalSeconds();
    }
    // The loop stops without having drawn the full distance, so the end is set exactly here.
    localPlayerIcon->GetTransform()->SetLocalPosition(end);
    co_await Yielders::YieldNull();
    if (skip)
        co_await Yielders::YieldNull();
}

// Walks the icon back from currentLevel to the first level, locking the buttons it leaves, and
// then starts the walk again. The level comes as a parameter because the model's Reset puts its
// own current level back to 1 before the animation begins.
Routine IslandBiscaneWalk::FlowReset(int32_t currentLevel) {
    TypedBlockadeToken<BlockadeType> inputBlockade(this, BlockadeType::Input);
    Services::Blockade()->Add(inputBlockade);
    // Reset comes before the animation, so closing the app halfway leaves a walk that already
    // starts at level 1.
    if (currentBiscaneWalkQuestModel)
        currentBiscaneWalkQuestModel->Reset();
    // A copy, because the loop waits between steps and buttonList could change meanwhile, which
    // would invalidate the iterators.
    const std::vector<Ref<LevelButton>> buttons = buttonList;
    Ref<LevelButton> previous;
    // Goes from the last button to the first and relies on ascending order. With five buttons and
    // currentLevel 3, buttons 5, 4 and 3 are only remembered as previous. At 2 the icon moves from
    // 3 to 2 and 3 is locked; at 1 it moves from 2 to 1, 2 is locked and 1 becomes available.
    for (auto button = buttons.rbegin(); button != buttons.rend(); ++button) {
        if (!Host()->IsActiveInHierarchy())
            co_return;
        if ((*button)->LevelNum() < currentLevel) {
            // The last button is already below currentLevel, so there is no button to start from.
            if (!previous)
                break;
            previous->ChangeState(LevelButton::LevelButtonState::Locked, false);
            co_await TweenLocalPlayerIcon(previous, *button, TimeSpan::FromSeconds(2), false);
        }
        if ((*button)->LevelNum() == LevelProgression().MinLevel())
            (*button)->ChangeState(LevelButton::LevelButtonState::Available, false);
        previous = *button;
        co_await Yielders::YieldNull();
    }
    // The island may have been closed during the last wait, and then no level may start.
    if (!Host()->IsActiveInHierarchy())
        co_return;
    // The event may have ended during the animation.
    if (currentBiscaneWalkQuestModel && IsQuestModelInactive()) {
        ExitOnQuestModelInactive();
        co_return;
    }
    ServiceRef<GameController>()->PlayLevel(currentBiscaneWalkQuestModel ? currentBiscaneWalkQuestModel->CurrentLevel()
                                                                         : -1);
    co_await Yielders::YieldNull();
}

// --- Popups ---

static std::shared_ptr<BiscaneWalkPopupConfig> NewWalkPopup(const BiscaneWalkQuestModel *walk, std::string title,
                                                            std::string description, std::string affirmative) {
    // Actions are left to the caller, since the popups built from this differ in what their
    // buttons do.
    auto config = std::make_shared<BiscaneWalkPopupConfig>();
    config->title = std::move(title);
    config->descriptionKey = std::move(description);
    config->affirmativeKey = std::move(affirmative);
    config->ID = walk ? walk->Id() : "";
    config->showTimer = true;
    return config;
}

// Doesn't wait for the player's answer: it returns a frame after asking for the popup, and
// EnterFlow then clears its flags. The actions therefore can't rely on those flags.
Routine IslandBiscaneWalk::ShowResetPopup() {
    const auto config = NewWalkPopup(currentBiscaneWalkQuestModel.Get(), "piewalk_quest_level_win_title",
                                     "piewalk_quest_replay_with_rewards_popup_text", "play");
    config->showVwIslandBg = true;
    config->affirmativeActions = {Delegate(this, &IslandBiscaneWalk::OnResetPopupConfirmed)};
    // Closing declines another round: the player leaves the world, and the walk is reset so that
    // it starts from level 1 next time.
    config->closeActions = {Action(this, [this] { LevelProgression().Reset(); }), Action(this, [this] {
                                if (currentBiscaneWalkQuestModel)
                                    currentBiscaneWalkQuestModel->Reset();
                            })};
    Services::Popup()->DisplayImmediate(config);
    co_await Yielders::YieldNull();
}

// Accepting uses the same walk back as a loss. The current level is read here, before FlowReset
// resets it.
void IslandBiscaneWalk::OnResetPopupConfirmed() { StartRoutine(FlowReset(LevelProgression().CurrentLevel())); }

void IslandBiscaneWalk::ShowFtueCheck(LevelButtonClicked &event) {
    if (!currentBiscaneWalkQuestModel || currentBiscaneWalkQuestModel->TutorialCompleted())
        return;
    // Set before the popup is shown, so the explanation doesn't come again even if the player
    // closes it without going on.
    currentBiscaneWalkQuestModel->SetTutorialCompleted(1);
    ShowFTUEPopup(event.levelId);
}

void IslandBiscaneWalk::ShowFTUEPopup(int32_t levelNum) {
    const auto config = NewWalkPopup(currentBiscaneWalkQuestModel.Get(), "piewalk_quest_reward_title",
                                     "piewalk_quest_available_description_text", "continue");
    // The level number is captured by value, as the action runs after the click event has been
    // handled.
    config->affirmativeActions = {Action(this, [levelNum] { ServiceRef<GameController>()->PlayLevel(levelNum); })};
    Services::Popup()->SetNextPopup(config);
}

// --- Scale ---

void IslandBiscaneWalk::SetBackgroundScale() {
    const auto *picture = GetComponent<SpriteRenderer>();
    // Without a picture or a camera the scales keep their earlier values, which FillScreen then
    // uses.
    if (!picture || !picture->Sprite() || !worldCamera)
        return;
    const Vector2 size = picture->Sprite()->Area().Size();
    // The orthographic size is half the height of the view, hence the doubling.
    const float viewHeight = 2 * worldCamera->OrthographicSize();
    // Only the scale for the present orientation is updated. At an orthographic size of 5 the view
    // is 10 high; on a 2000 by 1000 screen it is 20 wide, so a picture 25 wide gets 0.8. In
    // portrait the height decides: a picture 12.5 high gets 10 / 12.5 = 0.8.
    if (ServiceRef<IUserInterfaceService>()->ScreenManager().IsLandscape())
        fixedScaleLandscape = viewHeight / float(ScreenManager::Height()) * float(ScreenManager::Width()) / size.x;
    else
        fixedScalePortrait = viewHeight / size.y;
}

void IslandBiscaneWalk::FillScreen() {
    SetBackgroundScale();
    const bool isUpright = ServiceRef<IUserInterfaceService>()->ScreenManager().IsPortrait();
    const float scale = isUpright ? fixedScalePortrait : fixedScaleLandscape;
    // Minimum and maximum are the same, which leaves the island a single scale that fits the
    // screen.
    SetMinIslandScale(scale);
    SetMaxIslandScale(scale);
    islandTargetScale = scale;
}

void IslandBiscaneWalk::OnOrientationChange() {
    // Runs before the base handler, so that it already works with the new scale.
    FillScreen();
    BaseLevelIsland::OnOrientationChange();
}

void IslandBiscaneWalk::OnResolutionChange() {
    // The landscape scale depends on the screen's width and height, so it is worked out anew
    // before the island is repositioned.
    FillScreen();
    RepositionIsland(false, false, 1);
}

void IslandBiscaneWalk::Describe(TypeDescription<IslandBiscaneWalk> type) {
    using Self = IslandBiscaneWalk;
    type.Base<BaseLevelIsland>()
        .Fields<&Self::localPlayerIconTemplate, &Self::localPlayerIconOffset, &Self::scenery, &Self::fixedScalePortrait,
                &Self::fixedScaleLandscape>();
}
DESCRIBED_TYPE(IslandBiscaneWalk, "Tarrowby.IslandBiscaneWalk")

}
