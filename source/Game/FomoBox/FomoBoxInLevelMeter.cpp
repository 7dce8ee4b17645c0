#include "Game/Events/DailyEvents.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Flow/IGameController.h"
#include "Game/FomoBox/FomoBoxInLevelTray.h"
#include "Game/FomoBox/IFomoBoxService.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"
#include "Game/UI/Binding/ScreenOrientedModelBindableObject.h"
#include "Game/UI/Guides/FtueBuilder.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "Game/UI/Tooltips/GenericTooltip.h"
#include "MatchGame/Presentation/Input/InputController.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// The meter beside the board, which fills while a move breaks pieces. If it gets full, the player wins its box;
// otherwise it runs empty again. Animation clips call OnFull and OnHideComplete.
class FomoBoxInLevelMeter final : public ScreenOrientedModelBindableObject<IFomoBoxService> {
public:
    static constexpr std::string_view REVERSE_FILL_ANIMATOR_NAME = "Reverse Fill";

    void Activate() override;
    void Deactivate() override;

    void StartFillRoutine();
    void OnFull() { SpawnAndSlideTray(); }
    void OnHideComplete();
    void OnSliderComplete();
    void OnFtueCompleted();
    void MeterButtonClicked();

    // Hides the level's timers, since the player's boxes slide in at their place.
    void HideTimerManager() const;
    void UnHideTimerManager() const;
    void TryRemove();

    static void Describe(TypeDescription<FomoBoxInLevelMeter> type);

protected:
    void OnCreated() override { fillDuration = fillAnim->Length(); }

private:
    static ServiceRef<IFomoBoxService> Boxes() { return {}; }
    static Norvex::UIComponentRegistry &Registry() {
        return ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry();
    }

    void SetTarget(int32_t score) { targetScore = std::min(score, Boxes()->PotentialBoxMinBrokenPieces()); }
    void OnFomoBoxEarnAttemptProgress(const FomoBoxEarnAttemptProgress &event);
    void OnFomoBoxEarnAttemptComplete(const FomoBoxEarnAttemptComplete &event);
    void OnUpdate() override;
    void SpawnAndSlideTray();
    Routine Explain();

    Ref<Animator> animator;
    // The length of this clip is the time in which the meter fills.
    Ref<AnimationClip> fillAnim;
    Ref<Image> fillImage;
    Ref<SceneObject> mysteryBox;
    Ref<RectTransform> boxTweenStart;
    Ref<SimpleFtueBuilder> ftueBuilder;
    Ref<GenericTooltip> tooltip;
    Ref<FomoBoxInLevelTray> portraitTray, landscapeTray;
    Ref<RectTransform> portraitTrayTransform, landscapeTrayTransform;

    // Whether the meter is filling. OnUpdate does that, not a routine, which would cost time while a cascade runs.
    bool playingFill = false;
    float fillTime = 0;
    bool attemptComplete = false;
    bool earnSuccess = false;
    // In seconds.
    float fillDuration = 0;
    int32_t targetScore = 0;
    bool hideComplete = false;
    bool sliderComplete = false;
    Routine explanation;
    // Set during the explanation. The level's tutorials wait for its end.
    std::unique_ptr<Norvex::BlockadeToken> explanationToken;
    Norvex::BusHandlers handlers;
};

static constexpr std::string_view FILL_TRIGGER = "Fill";
static constexpr std::string_view FILL_PROGRESS = "FillProgress";
static constexpr std::string_view COMPLETE_TRIGGER = "Complete";

void FomoBoxInLevelMeter::Activate() {
    ScreenOrientedModelBindableObject::Activate();
    hideComplete = sliderComplete = playingFill = attemptComplete = earnSuccess = false;
    targetScore = 0;
    animator->Rebind();
    mysteryBox->SetActive(true);
    ftueBuilder->ResetFtue();
    explanation.Stop();
    explanation = StartRoutine(Explain());
    handlers.Add<FomoBoxEarnAttemptProgress>(this, &FomoBoxInLevelMeter::OnFomoBoxEarnAttemptProgress);
    handlers.Add<FomoBoxEarnAttemptComplete>(this, &FomoBoxInLevelMeter::OnFomoBoxEarnAttemptComplete);
}

void FomoBoxInLevelMeter::Deactivate() {
    portraitTray->Deactivate();
    landscapeTray->Deactivate();
    ScreenOrientedModelBindableObject::Deactivate();
    targetScore = 0;
    explanation.Stop();
    ftueBuilder->Cleanup();
    // The screen has been turned during the explanation: the meter of the other layout begins it again.
    if (std::exchange(explanationToken, nullptr))
        Boxes()->OnInLevelFTUEQuit();
    handlers.Remove();
}

// --- Filling ---

void FomoBoxInLevelMeter::OnFomoBoxEarnAttemptProgress(const FomoBoxEarnAttemptProgress &event) {
    // The player has swapped pieces through the dimmed screen. He may not have read the explanation, so the next level
    // shows it again.
    if (explanationToken) {
        ftueBuilder->ResetFtue();
        tooltip->Hide();
        explanationToken = nullptr;
        Boxes()->OnInLevelFTUEQuit();
    }
    if (earnSuccess)
        return;
    SetTarget(event.CurrentScore);
    if (playingFill && !attemptComplete)
        return;
    attemptComplete = false;
    StartFillRoutine();
}

void FomoBoxInLevelMeter::OnFomoBoxEarnAttemptComplete(const FomoBoxEarnAttemptComplete &event) {
    if (earnSuccess)
        return;
    earnSuccess = event.EarnSuccess;
    attemptComplete = true;
    SetTarget(event.FinalScore);
    if (!playingFill)
        StartFillRoutine();
}

void FomoBoxInLevelMeter::StartFillRoutine() {
    playingFill = true;
    animator->ResetTrigger(COMPLETE_TRIGGER);
    animator->SetTrigger(FILL_TRIGGER);
    fillTime = 0;
    animator->SetFloat(FILL_PROGRESS, 0);
}

// Fills at the speed of its clip, up to what the move has reached so far, and waits there for more.
void FomoBoxInLevelMeter::OnUpdate() {
    if (!playingFill)
        return;
    const float target = float(targetScore) / float(std::max(1, Boxes()->PotentialBoxMinBrokenPieces()));
    if (fillTime < fillDuration * target)
        fillTime += FrameTime::Delta();
    const float fill = fillDuration > 0 ? std::clamp(fillTime / fillDuration, 0.f, target) : target;
    animator->SetFloat(FILL_PROGRESS, fill);
    if (fillImage)
        fillImage->SetFillAmount(fill);
    if (!attemptComplete || fillTime < fillDuration * target)
        return;
    playingFill = false;
    if (earnSuccess)
        animator->SetTrigger(COMPLETE_TRIGGER);
    else
        animator->Play(REVERSE_FILL_ANIMATOR_NAME, 0, 1 - fill);
}

// --- The tray ---

void FomoBoxInLevelMeter::SpawnAndSlideTray() {
    const bool isPortrait = orientation == ScreenOrientation::Portrait;
    FomoBoxInLevelTray &tray = isPortrait ? *portraitTray : *landscapeTray;
    (isPortrait ? *landscapeTray : *portraitTray).Deactivate();
    const auto *place = dynamic_cast<RectTransform *>(
        Registry().Get(orientation, UIComponentRegistryKey::InLevelTimerManagerTransform));
    if (!place) {
        Services::GetLogger<FomoBoxInLevelMeter>().Error("No FomoBoxMeter box transform found for orientation: {0}",
                                                         isPortrait ? "portrait" : "landscape");
        return tray.Deactivate();
    }
    RectTransform &rect = isPortrait ? *portraitTrayTransform : *landscapeTrayTransform;
    rect.SetPosition({place->Position().x, place->Position().y, rect.Position().z});
    rect.SetRotation(place->Rotation());
    rect.SetLocalScale(place->LocalScale());
    rect.SetSizeDelta(place->SizeDelta());
    HideTimerManager();
    tray.ActivateAndSlideIn(Delegate(this, &FomoBoxInLevelMeter::OnSliderComplete));
}

void FomoBoxInLevelMeter::OnHideComplete() {
    Boxes()->OnInLevelFillShown();
    hideComplete = true;
    TryRemove();
}

void FomoBoxInLevelMeter::OnSliderComplete() {
    sliderComplete = true;
    TryRemove();
}

void FomoBoxInLevelMeter::TryRemove() {
    if (!hideComplete || !sliderComplete)
        return;
    UnHideTimerManager();
    RequestLayoutUpdate();
}

void FomoBoxInLevelMeter::HideTimerManager() const {
    if (auto *timers =
            Registry().Get<ModelBindableObjectManager>(orientation, UIComponentRegistryKey::InLevelTimerManager))
        timers->HideObjectLayout();
}

void FomoBoxInLevelMeter::UnHideTimerManager() const {
    if (auto *timers =
            Registry().Get<ModelBindableObjectManager>(orientation, UIComponentRegistryKey::InLevelTimerManager))
        timers->RefreshObjectLayout();
}

// --- The explanation ---

// False also while a booster or a pet waits for its target: the tap that ends the explanation would choose one.
static bool IsBoardFree() {
    const ServiceRef<IGameController> game;
    const ServiceRef<Norvex::ITutorialManager> tutorials;
    const ServiceRef<MatchGame::IInputControllerService> input;
    return game && game->IsInState(GameControllerState::PLAY_GAME_STATE) && input &&
           input->InputController().InputState() == MatchGame::InputState::SWAP &&
           !game->StateAnimator().GetBool(GameControllerState::PAUSED) && !Services::Popup()->Showing() &&
           !(tutorials && tutorials->IsRunning()) &&
           !Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::BannerInput));
}

// Explains the meter to a new player. Waits before that until nothing is open over the board: the level's own tutorials
// and banners may begin a little later than the game.
Routine FomoBoxInLevelMeter::Explain() {
    for (float free = 0; free < 0.2f; free = IsBoardFree() ? free + FrameTime::Delta() : 0)
        co_await NextFrame();
    if (!Boxes()->CanShowInLevelFTUE())
        co_return;
    tooltip->KeepArrowDirection(GenericTooltip::ArrowDirection::Bottom);
    // false keeps the tooltip open until the explanation ends, even if a key opens the menu above it.
    tooltip->Show(false);
    explanationToken = std::make_unique<Norvex::TypedBlockadeToken<GameSpecificBlockadeType>>(
        this, GameSpecificBlockadeType::BannerInput);
    Services::Blockade()->Add(*explanationToken);
    Boxes()->OnInLevelFTUEStarted();
    ftueBuilder->PlayFtue(Delegate(this, &FomoBoxInLevelMeter::OnFtueCompleted));
}

void FomoBoxInLevelMeter::OnFtueCompleted() {
    tooltip->Hide();
    explanationToken = nullptr;
    Boxes()->OnInLevelFTUECompleted();
}

void FomoBoxInLevelMeter::MeterButtonClicked() {
    tooltip->Host()->SetActive(true);
    tooltip->Show();
}

void FomoBoxInLevelMeter::Describe(TypeDescription<FomoBoxInLevelMeter> type) {
    using Self = FomoBoxInLevelMeter;
    type.Base<Norvex::AbstractModelBindableObject<>>()
        .Fields<&Self::animator, &Self::fillAnim, &Self::fillImage, &Self::mysteryBox, &Self::boxTweenStart,
                &Self::ftueBuilder, &Self::tooltip, &Self::portraitTray, &Self::landscapeTray,
                &Self::portraitTrayTransform, &Self::landscapeTrayTransform>()
        .Methods<&Self::OnFull, &Self::OnHideComplete, &Self::MeterButtonClicked>();
}
DESCRIBED_TYPE(FomoBoxInLevelMeter, "Tarrowby.FomoBoxInLevelMeter")

}
