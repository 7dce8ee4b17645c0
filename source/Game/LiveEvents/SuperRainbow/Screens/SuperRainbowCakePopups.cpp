/*
 * Runs the popups of the super rainbow cake: the explanation, the news that the portal has opened,
 * and the portal's animation, which closes by itself. The first two share a base that fills the
 * description, the free cake text and the timer, and unbinds the timer once the popup is hidden.
 * Initialize prepares texts and triggers, Display tells the model that the unlock or portal popup
 * was shown, and Close starts the motions for leaving before it calls the base.
 */
#include "Game/LiveEvents/SuperRainbow/Screens/SuperRainbowCakePopups.h"

#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Tutorials.h"
#include "Game/Player/User.h"
#include "Game/UI/Motion/Tweens.h"
#include "Game/UI/Timers/TimeLeftDisplays.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// Without an id the first quest of this type is taken, so a popup can be opened without naming
// one. A quest of another type gives null, as does a missing quest manager, so callers that may
// run without a quest test EventModel.
template <std::derived_from<EventPopupConfig> TConfig>
Norvex::IEventModel *SuperRainbowCakePopup<TConfig>::GetEventById(const std::string &id) const {
    if (!id.empty())
        return dynamic_cast<SuperRainbowCakeQuestModel *>(BaseEventPopup<TConfig>::GetEventById(id));
    const ServiceRef<Norvex::IQuestModelManager> quests;
    return quests ? quests->GetFirstQuest<SuperRainbowCakeQuestModel>() : nullptr;
}

template <std::derived_from<EventPopupConfig> TConfig>
void SuperRainbowCakeBasePopup<TConfig>::Initialize() {
    SuperRainbowCakeQuestModel &cake = *this->EventModel();
    descriptionText->Host()->SetActive(cake.IsPortalActive());
    descriptionText->SetText(
        Services::Translation()->Translate(cake.IsTimed() ? DESCRIPTION_TIMED_KEY : DESCRIPTION_EVERGREEN_KEY));
    // An evergreen quest has no end to count down to, so its timer is hidden and never bound.
    timerView->Host()->SetActive(cake.IsTimed());
    freeCakeText->SetActive(cake.FreeCakeEnabled());
    if (cake.IsTimed()) {
        timerView->Setup(&cake);
        timerView->Bind();
    }
}

template <std::derived_from<EventPopupConfig> TConfig>
void SuperRainbowCakeBasePopup<TConfig>::OnHideComplete() {
    // Runs for evergreen quests too, so Unbind has to cope with a timer that was not bound.
    timerView->Unbind();
    SuperRainbowCakePopup<TConfig>::OnHideComplete();
}

// --- The explanation ---

void SuperRainbowCakeInfoPopup::PlayClip(const Ref<AnimationClip> &clip) const {
    if (infoAnim && clip)
        infoAnim->Play(clip->Name());
}

void SuperRainbowCakeInfoPopup::Initialize() {
    PlayClip(infoAnimClipLoop);
    SuperRainbowCakeBasePopup::Initialize();
    const int32_t wins = EventModel()->RequiredWins();
    levelsText->SetText(Services::Translation()->Translate(WIN_LEVELS_KEY, wins));
    // A sample and not the player's progress: if 5 wins are required, the bar always reads "4/5".
    progressBarText->SetText(Format("{0}/{1}", wins - 1, wins));
}

void SuperRainbowCakeInfoPopup::OnShowComplete() {
    SuperRainbowCakeBasePopup::OnShowComplete();
    // Waits until the popup is fully shown, so one that doesn't get that far isn't counted as
    // seen.
    ServiceRef<User>()->GetComponent<Tutorials>()->MarkCompleted(std::string(SuperRainbowCakeQuestModel::FTUE));
}

void SuperRainbowCakeInfoPopup::Close() {
    // The loop has to end before the closing clip starts.
    if (infoAnim)
        infoAnim->Stop();
    PlayClip(infoAnimClipOff);
    SuperRainbowCakeBasePopup::Close();
}

std::string SuperRainbowCakeInfoPopup::GetPopupCd(std::string_view) const {
    const SuperRainbowCakeQuestModel *const cake = EventModel();
    // An evergreen quest with free cake gives "SRC_MEP_Evergreen_Cakedrop", a timed one without it
    // "SRC_MEP_Timed".
    return !cake ? ""
                 : Format("SRC_MEP_{0}{1}", cake->IsEvergreen() ? "Evergreen" : "Timed",
                          cake->FreeCakeEnabled() ? "_Cakedrop" : "");
}

// --- The portal has opened ---

void SuperRainbowCakeUnlockPopup::Initialize() {
    SuperRainbowCakeBasePopup::Initialize();
    // In the tier challenge the popup hides with the trigger that has no tween.
    const bool isInTiers = ServiceRef<ILevelProgressionManager>()->Type() == WorldType::TIER_CHALLENGE;
    hideTriggerHash = isInTiers ? NO_TWEEN_TRIGGER : TWEEN_TRIGGER;
    descriptionText2->SetText(
        Services::Translation()->Translate(DESCRIPTION_FREE_CAKE_KEY, EventModel()->FreeCakeCount()));
}

void SuperRainbowCakeUnlockPopup::Display() {
    // FlyOff leaves the target at its end, so a popup that is shown again first puts it back where
    // Close found it. Before the first flight home is empty and the target stays.
    if (tweenTarget && home)
        tweenTarget->SetLocalPosition(*home);
    SuperRainbowCakeBasePopup::Display();
    if (EventModel())
        EventModel()->OnUnlockPopupShown();
    if (vfxCanvasGroup)
        vfxCanvasGroup->SetAlpha(1);
}

void SuperRainbowCakeUnlockPopup::Close() {
    // A second call during hiding would store a place in mid-flight as home and start another
    // flight.
    if (!IsOpen() || Hiding())
        return;
    if (tweenTarget && tweenEndTarget) {
        home = tweenTarget->LocalPosition();
        StartRoutine(FlyOff());
    }
    if (vfxCanvasGroup)
        StartRoutine(Tweens::DoAlpha(*vfxCanvasGroup, 0, tweenDuration));
    SuperRainbowCakeBasePopup::Close();
}

// Moves the target in world space and reads the end anew in each frame, so an end that moves is
// followed. The time is capped: with a duration of 0.5 s and frames of 0.2 s it runs 0.2, 0.4,
// 0.5, which gives the parts 0.4, 0.8 and 1. A duration of 0 skips the loop and with it the
// division.
Routine SuperRainbowCakeUnlockPopup::FlyOff() {
    const Vector3 from = tweenTarget->Position();
    for (float time = 0; time < tweenDuration;) {
        co_await NextFrame();
        time = std::min(time + FrameTime::Delta(), tweenDuration);
        tweenTarget->SetPosition(Math::Lerp(from, tweenEndTarget->Position(), Tweens::EaseIn(time / tweenDuration)));
    }
}

// --- The portal's animation ---

void SuperRainbowCakePortalPopup::Initialize() {
    const bool closes = Config().PortalMotion() == SuperRainbowCakePortalPopupConfig::PortalType::Close;
    showTriggerHash = closes ? PORTAL_CLOSE_TRIGGER : PORTAL_OPEN_TRIGGER;
}

void SuperRainbowCakePortalPopup::Display() {
    SuperRainbowCakePopup::Display();
    if (EventModel())
        EventModel()->OnPortalClosePopupShown();
}

void SuperRainbowCakePortalPopup::OnShowComplete() {
    SuperRainbowCakePopup::OnShowComplete();
    // Needs no tap: the popup leaves as soon as its show animation is over.
    Close();
}

// --- Descriptions ---

template <std::derived_from<EventPopupConfig> TConfig>
void SuperRainbowCakeBasePopup<TConfig>::Describe(TypeDescription<SuperRainbowCakeBasePopup> type) {
    type.template Base<SuperRainbowCakePopup<TConfig>>()
        .template Field<&SuperRainbowCakeBasePopup::descriptionText>("descriptionText")
        .template Field<&SuperRainbowCakeBasePopup::freeCakeText>("freeCakeText")
        .template Field<&SuperRainbowCakeBasePopup::timerView>("timerView");
}

void SuperRainbowCakeInfoPopup::Describe(TypeDescription<SuperRainbowCakeInfoPopup> type) {
    using Self = SuperRainbowCakeInfoPopup;
    type.Base<SuperRainbowCakeBasePopup>()
        .Fields<&Self::levelsText, &Self::progressBarText, &Self::infoAnim, &Self::infoAnimClipLoop,
                &Self::infoAnimClipOff>();
}
void SuperRainbowCakeUnlockPopup::Describe(TypeDescription<SuperRainbowCakeUnlockPopup> type) {
    using Self = SuperRainbowCakeUnlockPopup;
    type.Base<SuperRainbowCakeBasePopup>()
        .Fields<&Self::descriptionText2, &Self::tweenTarget, &Self::tweenEndTarget, &Self::vfxCanvasGroup,
                &Self::tweenDuration>();
}
void SuperRainbowCakePortalPopup::Describe(TypeDescription<SuperRainbowCakePortalPopup> type) {
    type.Base<SuperRainbowCakePopup>();
}
DESCRIBED_TYPE(SuperRainbowCakeInfoPopup, "Tarrowby.SuperRainbowCakeInfoPopup")
DESCRIBED_TYPE(SuperRainbowCakeUnlockPopup, "Tarrowby.SuperRainbowCakeUnlockPopup")
DESCRIBED_TYPE(SuperRainbowCakePortalPopup, "Tarrowby.SuperRainbowCakePortalPopup")

}
