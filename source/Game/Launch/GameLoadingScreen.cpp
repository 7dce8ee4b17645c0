/*
 * Covers the game while it loads, with either the stock container or a custom screen for the type
 * of loading. Show puts the cover up; RequestHide waits until no blockade holds it, and AsyncHide
 * then takes it down. The flags isShowing and isHiding keep repeated events from starting either
 * one twice, and pendingCustomLoad tells the current load from an outdated one.
 * LoadingScreenContainer creates the screen from an asset, or sends the events others wait for
 * when there is no such asset.
 */
#include "Game/Launch/GameLoadingScreen.h"

#include "Game/Events/WorldEvents.h"
#include "Game/Launch/LoadingScreens.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Map/Worlds/IWorld.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/User.h"
#include "Game/UI/IEventCanvasViewContext.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// A bit mask: either kind alone is enough to keep the screen up.
static constexpr int kindsThatHoldLoadingScreen = int(BlockadeType::Loading) | int(BlockadeType::FirstSessionFTUE);

bool GameLoadingScreen::EnableNewGameplay() { return LevelUtil::IsInLevelNewGameplay(); }
bool GameLoadingScreen::IsHideBlocked() { return Blockade().IsBlocked(kindsThatHoldLoadingScreen); }

void GameLoadingScreen::Initialize() {
    const auto events = Services::Event();
    events->AddEventHandler<GameEventLoadingStarted>(this, &GameLoadingScreen::Show);
    events->AddEventHandler<GameEventFinishedLoading>(this, &GameLoadingScreen::OnFinishLoadingGame);
    events->AddEventHandler<IslandTransitionInProgressEvent>(this, &GameLoadingScreen::OnFinishLoadingGame);
    events->AddEventHandler<HideLoadingTooltip>(this, &GameLoadingScreen::OnHideLoadingTooltip);
    events->AddEventHandler<EnterFirstSeesionFTUE>(this, &GameLoadingScreen::OnEnterFirstSessionFTUE);
    events->AddEventHandler<ExitFirstSeesionFTUE>(this, &GameLoadingScreen::OnExitFirstSessionFTUE);
    container->SetActive(false);
    // Sent last, because the launch answers it with GameEventLoadingStarted, and Show must be
    // subscribed by then.
    events->Dispatch<GameLoadingScreenInitialized>();
}

// --- Showing ---

void GameLoadingScreen::Show(GameEventLoadingStarted &event) {
    // A second start while the screen is up changes nothing, even if its type differs, so the
    // first style stays.
    if (std::exchange(isShowing, true))
        return;
    Style(event.Type);
    // A fade left over from the last hide would go on lowering the alpha and then switch off the
    // container shown here.
    fade.Stop();
    if (auto *group = container->GetComponent<CanvasGroup>()) {
        group->SetAlpha(1);
        group->SetBlocksRaycasts(true);
    }
    container->SetActive(true);
    // Held until AsyncHide removes it.
    Blockade().Add(blockadeToken);

    const WeakReference *custom =
        loadingScreenConfig ? loadingScreenConfig->GetTemplateForLoadingType(event.Type) : nullptr;
    // The stock container stays visible while the custom screen loads. The minimum time and the
    // displayed event below apply to the stock screen only.
    if (custom && !custom->IsEmpty())
        return BeginLoadCustomLoadingScreen(*custom, event.EventId);
    // While this blockade lasts, RequestHide has to wait, so the screen stays for at least
    // minimumTimeToWait even when loading ends sooner.
    Block(BlockadeType::Loading);
    Services::Async()->AfterDelay(minimumTimeToWait, Action(this, [this] { Unblock(BlockadeType::Loading); }));
    Services::Async()->OnNextFrame(Action(this, [] { Services::Event()->Dispatch<GameEventLoadingDisplayed>(); }));
}

// A key without a text leaves the label as it is.
static void TranslateInto(Label &label, const std::string &key) {
    if (const std::string text = Services::Translation()->Translate(key); text != key)
        label.SetText(text);
}

void GameLoadingScreen::Style(LoadingType type) {
    const bool isPopup = type == LoadingType::Popup;
    // ShowAnyTip also picks and sets the tip, and the && lets it run for a map only. The loading
    // text stands in when it finds no tip.
    const bool showsText = isPopup || (type == LoadingType::Map && !ShowAnyTip());
    Label &text = isPopup ? *textMeshGray : *textMesh;
    (isPopup ? textMesh : textMeshGray)->SetEnabled(false);
    text.SetEnabled(showsText);
    TranslateInto(text, type == LoadingType::Map ? "map_loading" : "generic_loading");
    hourGlass->SetEnabled(showsText);
    SetTipEnabled(!showsText);
    background->SetColor(isPopup ? Color::Black : Color::White);
}

bool GameLoadingScreen::ShowAnyTip() {
    constexpr int32_t forEverybody = 3;
    const std::vector<Ref<Sprite>> &tips = EnableNewGameplay() ? newGameTips : gameTips;
    if (!gameTipImage || tips.empty())
        return false;
    const ServiceRef<User> user;
    const int32_t levelsWon = user ? user->UnlockedLevel() - 1 : 0;
    // The list is ordered by when tips unlock: the first three are for everybody, and each level
    // won adds one. With level 3 unlocked, 2 are won and 5 tips can be drawn, if the list has that
    // many.
    const int32_t count = std::min(forEverybody + levelsWon, int32_t(tips.size()));
    const int32_t drawn = SharedRandom().NextInt(0, count);
    const bool wasLast = tips[drawn] == gameTipImage->Sprite();
    // Avoids the same tip twice in a row by taking the next one, wrapping around: of 3 tips, a
    // repeated index 2 becomes 0. With a single tip, it repeats.
    Sprite *tip = tips[wasLast ? (drawn + 1) % count : drawn].Get();
    if (!tip)
        return false;
    gameTipImage->SetSprite(tip);
    if (gameTipText)
        TranslateInto(*gameTipText, "loading_tip_" + tip->Name());
    return true;
}

void GameLoadingScreen::SetTipEnabled(bool isEnabled) {
    if (gameTipImage)
        gameTipImage->SetEnabled(isEnabled);
    if (gameTipText)
        gameTipText->SetEnabled(isEnabled);
}

void GameLoadingScreen::OnHideLoadingTooltip() {
    Services::Async()->OnNextFrame(Action(this, [this] { SetTipEnabled(false); }));
}

void GameLoadingScreen::BeginLoadCustomLoadingScreen(const WeakReference &screenTemplate, const std::string &eventId) {
    pendingCustomLoad = Services::Asset()->Load<SceneObject>(screenTemplate);
    // The captured pointer only serves to identify this load. A newer load or a hide changes
    // pendingCustomLoad, so a result that comes too late is dropped. The member must therefore be
    // assigned before this line.
    const auto onLoaded = [this, eventId, load = pendingCustomLoad.get()](const Ref<SceneObject> &model) {
        if (load == pendingCustomLoad.get() && isShowing && model)
            ShowCustomLoadingScreen(model, eventId);
    };
    pendingCustomLoad->WithValue({this, onLoaded});
}

void GameLoadingScreen::ShowCustomLoadingScreen(const Ref<SceneObject> &model, const std::string &eventId) {
    pendingCustomLoad = nullptr;
    container->SetActive(false);
    // Placed beside the container, not inside it, as the container has just been switched off.
    activeCustomLoadingScreen = Instantiate(model, container->GetTransform()->Parent());
    // Registered before the screen is switched on, so that the context knows the event by then.
    if (const ServiceRef<IEventCanvasViewContext> context; context && !eventId.empty())
        context->RegisterEvent(eventId);
    activeCustomLoadingScreen->SetActive(true);
}

// --- Hiding ---

void GameLoadingScreen::OnExitFirstSessionFTUE() {
    Unblock(BlockadeType::FirstSessionFTUE);
    RequestHide();
}

void GameLoadingScreen::RequestHide() {
    if (IsHideBlocked()) {
        // Tries again when a blockade ends, instead of dropping the request.
        handlers.Add<StopBlockadeEvent>(this, &GameLoadingScreen::OnStopBlockade);
        return;
    }
    handlers.Remove();
    Hide();
}

void GameLoadingScreen::OnStopBlockade(StopBlockadeEvent &event) {
    // RequestHide checks again, since the other kind may still hold: the minimum time can be over
    // while the first session's FTUE goes on.
    if (event.Mask & kindsThatHoldLoadingScreen)
        RequestHide();
}

// The flag isHiding is tested last, so it is set only when the routine really starts. Set earlier,
// it could stay true with no AsyncHide to clear it, and later hides would do nothing.
void GameLoadingScreen::Hide() {
    // This is also called when the program ends, as its blockades end then. No routine runs any more at that time.
    if (const auto async = Services::Async(); async && async->Dispatcher() && !std::exchange(isHiding, true))
        async->StartRoutine(AsyncHide());
}

Routine GameLoadingScreen::AsyncHide() {
    // Waits two frames so that the last screen's objects can be freed, except in a tier challenge.
    const ServiceRef<IIslandManager> islands;
    const AbstractWorld *world = islands ? islands->CurrentIsland() : nullptr;
    // Without a current island, there is no wait either.
    if (world && world->Type() != WorldType::TIER_CHALLENGE) {
        co_await NextFrame();
        co_await NextFrame();
    }
    // The fade runs on its own, so the steps below don't wait for it, and Show can stop it through
    // the handle.
    if (std::exchange(isShowing, false))
        fade = StartRoutine(FadeOut());
    Blockade().Remove(blockadeToken);
    pendingCustomLoad = nullptr;
    Destroy(std::exchange(activeCustomLoadingScreen, nullptr));
    Services::Event()->Dispatch<RemoveTitleScreen>();
    isHiding = false;
}

Routine GameLoadingScreen::FadeOut() {
    if (auto *group = container->GetComponent<CanvasGroup>()) {
        // Lets taps through from the start of the fade.
        group->SetBlocksRaycasts(false);
        // With a fadeTime of 0 the loop is skipped, so nothing is divided by zero and the
        // container goes at once. With 0.5 and frames of 0.1, the alpha runs 1, 0.8, 0.6 and so
        // on.
        for (float left = fadeTime; left > 0; left -= FrameTime::Delta()) {
            group->SetAlpha(left / fadeTime);
            co_await NextFrame();
        }
    }
    container->SetActive(false);
}

// --- The container ---

void LoadingScreenContainer::OnCreated() {
    if (const auto assets = Services::Asset())
        assets->Load<SceneObject>(gameLoadingScreen)->WithValue(Delegate(this, &LoadingScreenContainer::OnLoaded));
}

void LoadingScreenContainer::OnLoaded(const Ref<SceneObject> &model) {
    if (model)
        Instantiate(model, GetTransform());
    else
        RootProjectContext::OnAppInitialized().Add(Delegate(this, &LoadingScreenContainer::DoWithout));
}

// Sends the events that a loading screen would send, since the launch and the title wait for them.
void LoadingScreenContainer::DoWithout() {
    // Subscribed before the event below is sent, since that one lets the launch go on and loading
    // begin.
    Services::Event()->OnNextDispatch<GameEventFinishedLoading>(
        [] { Services::Event()->Dispatch<RemoveTitleScreen>(); });
    Services::Async()->OnNextFrame([] { Services::Event()->Dispatch<GameLoadingScreenInitialized>(); });
}

// On Android, a content path within base.apk means that the content comes from the main package,
// not from a separate expansion file.
bool ObbChecker::IsObbAvailable() { return !Contains(Folders::Content().string(), "base.apk"); }

// --- Descriptions ---

void GameLoadingScreen::Describe(TypeDescription<GameLoadingScreen> type) {
    using Self = GameLoadingScreen;
    // State that changes at run time, such as isShowing and pendingCustomLoad, is left out of the
    // description.
    type.Base<Component>()
        .Fields<&Self::container, &Self::textMesh, &Self::textMeshGray, &Self::background, &Self::hourGlass,
                &Self::minimumTimeToWait, &Self::fadeTime, &Self::gameTipImage, &Self::gameTipText, &Self::gameTips,
                &Self::newGameTips, &Self::loadingScreenConfig>();
}
void LoadingScreenContainer::Describe(TypeDescription<LoadingScreenContainer> type) {
    type.Base<Component>().Fields<&LoadingScreenContainer::gameLoadingScreen>();
}
DESCRIBED_TYPE(GameLoadingScreen, "Tarrowby.GameLoadingScreen")
DESCRIBED_TYPE(LoadingScreenContainer, "Tarrowby.LoadingScreenContainer")

}
