/*
 * Plays the celebrations after a won level and decides when each is complete. In the two chef
 * celebrations, Play prepares the banner and the prompt, starts the jump and listens to the events
 * of the animation. Those events reveal the prompt or end the fall, and OnAnimComplete then dims
 * the screen and sets processComplete. The usual celebration first waits for its theme and takes a
 * tap on the overlay, while the rainbow run makes the prompt itself interactable. The baking
 * challenge has none of these steps and just picks a trigger by tier.
 */
#include "Game/Hud/WinCelebrationEffects.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"
#include "Game/Player/IGoldMedalProgression.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/LevelThemeData.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/UI/Views/AnimatorView.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

using Norvex::Services;

static NameHash JumpTrigger(bool hasGoldFlag) { return hasGoldFlag ? NameHash("JumpUpGF") : NameHash("JumpUp"); }

// --- The chef's celebrations ---

bool ChefCelebrationEffect::ShouldUsePostFlowV2() const {
    return Services::Config()->Get<WendalSmallFeatureConfig>()->postFlowV2;
}

bool ChefCelebrationEffect::HasGoldFlag() {
    const auto *progression = Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    // The cast gives null for a world without gold medals, which then has no gold flag.
    auto *world = dynamic_cast<IGoldMedalProgression *>(&progression->CurrentModel());
    const IGoldMedalData *medals = world ? &world->GoldMedalData() : nullptr;
    return medals && medals->IsGoldMedalActive() && medals->ShowGoldMedalCelebration &&
           medals->GetCurrentGoldMedalState() == GoldMedalStateEnum::Success;
}

void ChefCelebrationEffect::DimScreen() {
    Norvex::ServiceRef<Norvex::CanvasOverlay>()->ShowOverlay(std::make_shared<Norvex::GenericPopupConfig>());
}

void ChefCelebrationEffect::PrepareBannerAndPrompt() {
    // The call is virtual, so the usual celebration also takes its mode into account. Without
    // waiting, the texts are left as they are, the prompt and banner are hidden, and the process
    // counts as complete from the start.
    const bool waits = ShouldUsePostFlowV2();
    const auto write = [waits](const Ref<Label> &label, const std::string &key, const auto &...arguments) {
        if (waits && label)
            label->SetText(Services::Translation() ? Services::Translation()->Translate(key, arguments...) : "");
    };
    write(bannerText, levelBannerKey, Norvex::ServiceRef<ILevelDataPayload>()->CurrentLevel());
    write(tapToContinueText, tapToKey);
    write(gfLabel, gfKey);

    processComplete = !waits;
    if (tapToContinue) {
        tapToContinue->Host()->SetActive(waits);
        // The prompt's object may be active already, but its text stays hidden and it takes no
        // taps until the animation sends its event.
        tapToContinue->SetInteractable(false);
    }
    if (tapToContinueText)
        tapToContinueText->SetEnabled(false);
    if (bannerText)
        bannerText->Host()->SetActive(waits);
    if (stampCardManager)
        stampCardManager->RefreshObjectLayout();
}

void ChefCelebrationEffect::ListenTo(AnimationEventHelper *clips) {
    if (clips)
        clips->AnimationEvent.Add(Delegate(this, &ChefCelebrationEffect::OnAnimationEvent));
}

// The names must match those sent by the animation clips. Other events are ignored. The handlers
// are virtual, so each celebration can answer in its own way.
void ChefCelebrationEffect::OnAnimationEvent(const std::string &evt) {
    if (evt == "TapToContinue")
        TapToContinueAnimEvent();
    else if (evt == "OnFallComplete")
        OnFallCompleteAnimEvent();
}

void ChefCelebrationEffect::TapToContinueAnimEvent() {
    if (tapToContinue)
        tapToContinue->Host()->SetActive(ShouldUsePostFlowV2());
    if (tapToContinueText)
        tapToContinueText->SetEnabled(true);
}

void ChefCelebrationEffect::OnAnimComplete() {
    // Once Play has run to its end, a late tap or event must not dim the screen again.
    if (isOver)
        return;
    GetOrAddComponent<ClipPlayer>()->Stop();
    DimScreen();
    processComplete = true;
}

// --- The usual celebration ---

bool WinCelebrationEffect::ShouldUsePostFlowV2() const {
    // The mode is checked first, so the feature configuration matters only to celebrations that
    // can be tapped away.
    return celebrationMode == MODE_CAN_TAP_TO_CONTINUE && ChefCelebrationEffect::ShouldUsePostFlowV2();
}

Routine WinCelebrationEffect::Play(Action onEffectComplete, int32_t loopTimes) {
    if (overlay)
        overlay->SetActive(false);
    co_await NextFrame();
    DimScreen();
    PrepareBannerAndPrompt();
    // The theme may arrive in a later frame, so SetUpRulo is a callback and the loop below waits
    // for its flag. Without a theme service it is called directly with null, or that loop would
    // never end.
    if (const Norvex::ServiceRef<IThemeService> themes; themes)
        themes->LoadThemeDataContainer(Delegate(this, &WinCelebrationEffect::SetUpRulo));
    else
        SetUpRulo(nullptr);
    while (!ruloSetUpDone)
        co_await NextFrame();
    co_await CanvasEffect::Play(onEffectComplete, loopTimes);
    isOver = true;
}

void WinCelebrationEffect::SetUpRulo(WinCelebrationThemeData *theme) {
    // The sprites stay as they are if the theme has no library or overrideThemedRulo is set.
    if (theme && theme->DefaultThemeSpriteLibrary && spriteLibrary && !overrideThemedRulo)
        spriteLibrary->SetAsset(theme->DefaultThemeSpriteLibrary.Get());
    const bool hasGoldFlag = ShouldUsePostFlowV2() && HasGoldFlag();
    if (hasGoldFlag && gFText)
        gFText->SetActive(true);
    rulo->GetComponent<Norvex::AnimatorView>()->Animator()->SetTrigger(JumpTrigger(hasGoldFlag));
    ListenTo(rulo->GetComponentInChildren<AnimationEventHelper>());
    // Set last, so that Play goes on, and OnAnimComplete is heeded, only after the jump is
    // triggered and the events are listened to.
    ruloSetUpDone = true;
}

void WinCelebrationEffect::TapToContinueAnimEvent() {
    ChefCelebrationEffect::TapToContinueAnimEvent();
    const Action onTap(this, &WinCelebrationEffect::OnTapToContinue);
    // The tap is taken from the whole overlay, not from the prompt. The check keeps a repeated
    // animation event from adding the handler twice, which would leave one behind after the first
    // tap.
    auto &taps = Norvex::ServiceRef<Norvex::CanvasOverlay>()->OnClick;
    if (tapToContinue && !taps.Has(onTap))
        taps.Add(onTap);
}

void WinCelebrationEffect::OnTapToContinue() {
    // Removed first, so one tap ends the celebration and later taps on the shared overlay don't
    // come here. An equal Action made anew is enough to find it.
    Norvex::ServiceRef<Norvex::CanvasOverlay>()->OnClick.Remove(Action(this, &WinCelebrationEffect::OnTapToContinue));
    OnAnimComplete();
}

void WinCelebrationEffect::OnAnimComplete() {
    if (ruloSetUpDone)
        ChefCelebrationEffect::OnAnimComplete();
}

// --- The rainbow run ---

Routine RainbowRunWinCelebrationEffect::Play(Action onEffectComplete, int32_t) {
    co_await NextFrame();
    // Listening starts before the clip and the jump, so none of their events is missed.
    ListenTo(animationEffectHelper.Get());
    PrepareBannerAndPrompt();
    if (rainbowRunAnimEnter)
        GetOrAddComponent<ClipPlayer>()->Play(rainbowRunAnimEnter->Name());
    // Unlike in the usual celebration, the gold flag doesn't depend on ShouldUsePostFlowV2 here.
    if (ruloAnimator)
        ruloAnimator->SetTrigger(JumpTrigger(HasGoldFlag()));
    ShowGoldFlag(HasGoldFlag());
    co_await PlayToEnd(onEffectComplete);
    isOver = true;
}

void RainbowRunWinCelebrationEffect::ShowGoldFlag(bool shows) const {
    // Either object may be unset. They are also switched off explicitly, so a flag left active in
    // the scene doesn't show without a medal.
    for (const Ref<SceneObject> &object : {goldFlag, gFText}) {
        if (object)
            object->SetActive(shows);
    }
}

void RainbowRunWinCelebrationEffect::TapToContinueAnimEvent() {
    ChefCelebrationEffect::TapToContinueAnimEvent();
    if (tapToContinue)
        tapToContinue->SetInteractable(true);
}

void RainbowRunWinCelebrationEffect::OnFallCompleteAnimEvent() {
    // The end of the fall completes this celebration even without a tap.
    ShowGoldFlag(false);
    OnAnimComplete();
}

void RainbowRunWinCelebrationEffect::OnAnimComplete() {
    ChefCelebrationEffect::OnAnimComplete();
    // This runs even when the base method returned early, so the stamp cards are hidden in either
    // case.
    if (stampCardManager)
        stampCardManager->HideObjectLayout();
}

// --- The baking challenge ---

Routine BakingChallengeWinCelebrationEffect::Play(Action onEffectComplete, int32_t loopTimes) {
    const Norvex::ServiceRef<Norvex::IEventModelManager> events;
    const auto *challenge = events ? events->GetFirstEventByType<ITierChallengeQuestModel>() : nullptr;
    // A completed tier of 3 gives the trigger "tier_03". Without the event or the animator no
    // trigger is set, but the effect still plays.
    if (challenge && animator)
        animator->SetTrigger(Format("tier_0{0}", challenge->CompletedTier()));
    // This isn't a coroutine itself but hands on the routine of CanvasEffect, so the trigger is
    // set as soon as Play is called.
    return CanvasEffect::Play(onEffectComplete, loopTimes);
}

// --- Descriptions ---

void ChefCelebrationEffect::Describe(TypeDescription<ChefCelebrationEffect> type) {
    using Self = ChefCelebrationEffect;
    type.Base<CanvasEffect>()
        .Abstract()
        .Fields<&Self::tapToContinue, &Self::tapToContinueText, &Self::bannerText, &Self::gfLabel, &Self::gFText,
                &Self::stampCardManager, &Self::levelBannerKey, &Self::tapToKey, &Self::gfKey>()
        .Methods<&Self::OnTapToContinue, &Self::OnAnimComplete>();
}
// The flags for progress, such as ruloSetUpDone, aren't described, as they belong to a running
// celebration.
void WinCelebrationEffect::Describe(TypeDescription<WinCelebrationEffect> type) {
    type.Base<ChefCelebrationEffect>()
        .Fields<&WinCelebrationEffect::celebrationMode, &WinCelebrationEffect::rulo,
                &WinCelebrationEffect::spriteLibrary, &WinCelebrationEffect::overrideThemedRulo,
                &WinCelebrationEffect::overlay>();
}
void RainbowRunWinCelebrationEffect::Describe(TypeDescription<RainbowRunWinCelebrationEffect> type) {
    using Self = RainbowRunWinCelebrationEffect;
    type.Base<ChefCelebrationEffect>()
        .Fields<&Self::animationEffectHelper, &Self::rainbowRunAnimEnter, &Self::ruloAnimator, &Self::goldFlag>();
}
void BakingChallengeWinCelebrationEffect::Describe(TypeDescription<BakingChallengeWinCelebrationEffect> type) {
    type.Base<CanvasEffect>().Fields<&BakingChallengeWinCelebrationEffect::animator>();
}
DESCRIBED_TYPE(ChefCelebrationEffect, "Tarrowby.ChefCelebrationEffect")
DESCRIBED_TYPE(WinCelebrationEffect, "Tarrowby.WinCelebrationEffect")
DESCRIBED_TYPE(RainbowRunWinCelebrationEffect, "Tarrowby.RainbowRunWinCelebrationEffect")
DESCRIBED_TYPE(BakingChallengeWinCelebrationEffect, "Tarrowby.BakingChallengeWinCelebrationEffect")

}
