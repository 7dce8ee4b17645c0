/*
 * Spreads a window of levels, with the newest one in its middle, over a fixed ring of buttons, and
 * runs the island's own flows. A win arrives in OnPreWinLevel, which keeps the event's flags and
 * works out the levels again. AddUserDataToIslandObjects reads these flags to choose the button
 * that can be tapped, and EnterFlow plays the level-up, greets a new player and clears the flags.
 * The flags must therefore last until EnterFlow is through with them.
 */
#include "Game/RainbowRun/IslandRainbowRun.h"

#include "Game/Events/MapEvents.h"
#include "Game/Map/Objects/IslandAirship.h"
#include "Game/Map/Objects/LevelButton.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Yielders.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using namespace Norvex;

void IslandRainbowRun::OnCreated() {
    IslandDefault::OnCreated();
    deltaPosLimit = 2.5f;
}

std::string IslandRainbowRun::DisplayName() const { return Services::Translation()->Translate("rainbow_run_title"); }

// --- Levels and buttons ---

void IslandRainbowRun::PopulateLevelLists() {
    levelNumbers.clear();
    const auto count = int32_t(islandData->levelButtons.size());
    if (count == 0)
        return;
    const int32_t unlocked = LevelProgression().UnlockedLevel();
    const int32_t first = unlocked - count / 2;
    // Level L lands on button (L - 1) % count, whatever the newest level is. With 10 buttons and
    // level 23 unlocked, first is 18 and shift is 7: button 7 gets 18, button 2 gets 23 and button
    // 6 gets 27. At level 24 only button 7 changes, from 18 to 28.
    const int32_t shift = (first - 1) % count;
    // Early in the run some buttons have no level yet.
    for (int32_t i = 0; i < count; ++i) {
        // With 10 buttons and level 2 unlocked, first is -3, and buttons 0 to 5 get levels 1 to 6.
        // The buttons without a level are the last ones, so an index in levelNumbers still matches
        // its button.
        if (const int32_t level = GetRotationIndex(count, i - shift, -first); level >= 1)
            levelNumbers.push_back(level);
    }
}

void IslandRainbowRun::PlaceIslandObjects() {
    Services::Event()->Dispatch<IslandLayoutLoadEvent>();
    SetBlurOff();
    PlaceOverlay();
    if (Airship())
        Airship()->SetAirshipHeight(displayConfig.airshipAltitude);
    islandPath.clear();
    PlaceLandingPad();
    PlaceButtons();
    PlaceProgressionRewards();
    PlaceNextPetBox(false, false);
    BindComponents();
    PlaceThemeParticleEffects();
    SortIslandPathByYPosition();
}

Routine IslandRainbowRun::AddUserDataToIslandObjects() {
    // While a level-up with the airship is pending, the level after UnlockedLevel() is the one to
    // tap.
    const int32_t target = UnlockedLevel() + (isLevelingUp && wantAirshipFlow ? 1 : 0);
    for (const Ref<LevelButton> &button : buttonList)
        button->Interactable = button->LevelNum() == target;
    co_await IslandDefault::AddUserDataToIslandObjects();
}

// --- Flows ---

void IslandRainbowRun::OnPreWinLevel(MatchGame::LevelPreWinEvent &event) {
    isLevelingUp = event.isLevelingUp;
    isUnlockingIsland = event.isUnlockingIsland;
    // PopulateLevelLists reads islandData without a check of its own.
    if (islandData)
        PopulateLevelLists();
}

Routine IslandRainbowRun::EnterFlow() {
    if (isLevelingUp && !isUnlockingIsland) {
        co_await LevelUp(LevelProgression().UnlockedLevel() - 1);
        co_await Yielders::YieldNull();
    }
    ShowIntroPopup();
    // Cleared so that entering again without a win doesn't repeat the level-up.
    wantAirshipFlow = isLevelingUp = isUnlockingIsland = false;
    co_await Yielders::YieldNull();
}

void IslandRainbowRun::ShowIntroPopup() const {
    const ServiceRef<User> user;
    if (user->Tutorials().HasCompleted(introTutorialName))
        return;
    // Saved before the popup is displayed, so that the next entry already returns above.
    user->Tutorials().MarkCompleted(introTutorialName);
    user->ApplyChanges();
    const auto popup = std::make_shared<GenericPopupConfig>();
    popup->type = CanvasViewType::RAINBOW_RUN_INTRO;
    popup->title = "rainbow_run_title";
    popup->mainText = "rainbow_run_intro_popup";
    popup->affirmativeText = "play";
    Services::Popup()->DisplayImmediate(popup);
}

Routine IslandRainbowRun::IslandZoomToPosition(Vector3 zoomLocation, float zoomScale, TimeSpan duration) {
    if (!islandData) {
        Console::Error("IslandZoomToPosition islandData is null");
        co_return;
    }
    const Vector3 startPosition = islandTargetPosition;
    const float startScale = islandTargetScale;
    const float finalScale = zoomScale * worldCamera->OrthographicSize();
    const auto moveTo = [&](float part) {
        islandTargetScale = Math::Lerp(startScale, finalScale, part);
        islandTargetPosition = Math::Lerp(startPosition, zoomLocation, part);
        RepositionIsland(false, false, 1);
    };
    const auto seconds = float(duration.TotalSeconds());
    float elapsed = 0;
    do {
        // A duration of 0 goes straight to part 1 and never divides by zero. The loop still waits
        // for one frame.
        moveTo(elapsed < seconds ? elapsed / seconds : 1);
        co_await Yielders::YieldNull();
        elapsed += FrameTime::UnscaledDelta();
    } while (elapsed < seconds);
    // The last frame may have stopped just before the end.
    moveTo(1);
}

void IslandRainbowRun::Describe(TypeDescription<IslandRainbowRun> type) {
    type.Base<IslandDefault>().Fields<&IslandRainbowRun::introTutorialName>();
}
DESCRIBED_TYPE(IslandRainbowRun, "Tarrowby.IslandRainbowRun")

}
