/*
 * Binds a competition's model to the parts of its popup: progress bars, the piece to collect and
 * the offer panel. Setup hands each part the model. ProcessAnimations then plays what is new and
 * calls back once it is over. A progress bar moves one tweened value from the old progress to the
 * new one, and BuildString derives both text and fill from it. The binder that owns the bars tells
 * the model that the progress has been seen, both when the animation runs and when it is
 * cancelled.
 */
#include "Game/EventKit/Contests/PVPStateBinders.h"

#include "Game/EventKit/Pvp/BaseCollectionPVPModel.h"
#include "Game/EventKit/Utilities/WaitForContent.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/UI/Sprites/BlockSpriteUtility.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Controls/FillImages.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Math.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using namespace Norvex;

// --- Single progress bars ---

void PVPEventProgressBar::Setup(const BasicPVPModel &model) {
    totalProgress = model.EventProgressTotal();
    // Converts points to steps of the bar. With a total of 5 and a multiplier of 10, 3 points give
    // 30 steps, and 7 points are cut to 5 and give 50. The inner max keeps the upper bound from
    // falling below 0, which std::clamp doesn't allow.
    const auto stepsOf = [this](int32_t points) {
        return std::clamp(points, 0, std::max(0, totalProgress)) * gradientMultiplier;
    };
    lastProgress = stepsOf(model.LastEventProgress());
    currentProgress = stepsOf(model.EventProgress());
    progressValueModel = std::make_shared<TweenedValueModel>(0, animationDuration);
    // Puts the value at the old progress before the text is attached, so that the bar doesn't
    // start from 0.
    progressValueModel->SetUIValue(lastProgress);
    SetTarget(progressValueModel.get());
}

void PVPEventProgressBar::Animate(Action onComplete) {
    // An inactive bar, or one with nothing to gain, jumps to its final value. The callback then
    // runs before this method returns.
    if (!IsActiveAndEnabled() || lastProgress >= currentProgress) {
        progressValueModel->SetUIValue(currentProgress);
        return onComplete();
    }
    progressValueModel->AddUIValue(currentProgress - lastProgress);
    StartRoutine(CallWhenFilled(std::move(onComplete)));
}

Routine PVPEventProgressBar::CallWhenFilled(Action onComplete) {
    // Waits for the exact step count. Both members are read anew in each frame, so a Setup in the
    // meantime changes what is waited for.
    while (progressValueModel->GetUIValue() != currentProgress)
        co_await NextFrame();
    onComplete();
}

std::string PVPEventProgressBar::BuildString(Observable &observable) const {
    const int32_t shown = dynamic_cast<TweenedValueModel &>(observable).GetUIValue();
    const float all = float(totalProgress * gradientMultiplier);
    // A total or multiplier of 0 shows a full bar instead of dividing by zero. With a total of 5,
    // a multiplier of 10 and 25 steps shown, the fill is 0.5 and the text is "2/5", since the
    // integer division drops the unfinished point.
    if (progressBar)
        progressBar->SetFillAmount(all < 1 ? 1 : Math::Clamp01(float(shown) / all));
    return Format("{0}/{1}", gradientMultiplier == 0 ? 0 : shown / gradientMultiplier, totalProgress);
}

// --- All bars of a popup ---

void PVPEventProgressBarStateBinder::Setup(IEventModel *const &model) {
    PVPPopupComponent::Setup(model);
    SetupElements();
}

// Also runs from AnimationsComplete, so each bar must cope with being set up again. Empty slots in
// the list are skipped, and a model of another type leaves the bars as they are.
void PVPEventProgressBarStateBinder::SetupElements() const {
    const auto *competition = ModelAs<BasicPVPModel>();
    for (const Ref<PVPEventProgressBar> &bar : progressBars)
        if (bar && competition)
            bar->Setup(*competition);
}

Routine PVPEventProgressBarStateBinder::ProcessAnimations(Action onAnimComplete) {
    // Shared with the callbacks, so the counter stays alive for as long as a bar may still call
    // back, even if this routine is gone by then.
    const auto running = std::make_shared<size_t>(0);
    auto *competition = ModelAs<BasicPVPModel>();
    for (const Ref<PVPEventProgressBar> &bar : progressBars) {
        if (!bar || !competition)
            continue;
        // Counted before the call, because Animate may call back at once.
        ++*running;
        bar->Animate([running] { --*running; });
    }
    // The bars copied the old and new progress in Setup, so refreshing the model here doesn't cut
    // their running animation short.
    if (competition)
        competition->RefreshLastEventProgress();
    while (*running > 0)
        co_await NextFrame();
    onAnimComplete();
}

void PVPEventProgressBarStateBinder::CancelAnimations() {
    // Must come before AnimationsComplete, which sets the bars up again from the model's last
    // progress.
    if (auto *competition = ModelAs<BasicPVPModel>())
        competition->RefreshLastEventProgress();
    AnimationsComplete();
}

// --- The collected piece ---

void PVPInfoStateBinder::Setup(IEventModel *const &model) {
    PVPPopupComponent::Setup(model);
    const auto *collection = ModelAs<BaseCollectionPVPModel>();
    if (goalImage && collection)
        BlockSpriteUtility::GetSpriteByBlock(ServiceRef<ILevelDataPayload>()->DefaultBoardDefinition(),
                                             collection->ObjectType(), collection->Variant(),
                                             {this, [this](Sprite *sprite) { goalImage->SetSprite(sprite); }});
}

// --- The offer ---

void PVPOffersStateBinder::SetShown(bool isShown) {
    shown = isShown;
    // OnLeaderboardScroll needs both flags. As they are opposites here, scrolling does nothing
    // right after this call, whichever value was passed.
    showing = !isShown;
    if (!animator)
        return;
    animator->SetBool("Shown", shown);
    animator->SetTrigger("Entry");
}

void PVPOffersStateBinder::Setup(IEventModel *const &model) {
    PVPPopupComponent::Setup(model);
    SetShown(false);
}

void PVPOffersStateBinder::Bind() {
    // Repeats the entry with the flag as it stands, so binding again doesn't forget that the panel
    // was presented.
    SetShown(shown);
    if (buttonText && titleText)
        buttonText->SetText(titleText->Text());
}

Routine PVPOffersStateBinder::ProcessAnimations(Action onAnimComplete) {
    if (Host()->IsActiveInHierarchy() && animator) {
        showing = true;
        animator->SetTrigger("Show");
        // Whether the panel has slid in, or the popup was closed before that.
        const Delegate<bool()> isThere(
            this, [this] { return animator->CurrentState().Is("IdleOn") || !Host()->IsActiveInHierarchy(); });
        co_await WaitForContent(isThere, "the state IdleOn of a competition's offer");
    }
    // Reached even without an animator or with an inactive host. The slide is then skipped, but
    // the callback still waits for the next frame.
    shown = true;
    if (animator)
        animator->SetBool("Shown", true);
    co_await NextFrame();
    onAnimComplete();
}

void PVPOffersStateBinder::Slide(std::string_view trigger, std::string_view opposite) {
    if (!animator)
        return;
    showing = trigger == "Show";
    // Clears the other trigger first, so that a quick change of direction doesn't leave both set.
    animator->ResetTrigger(opposite);
    animator->SetTrigger(trigger);
}

// Ignores scrolling until the panel has slid in: before that, the list moves by itself.
void PVPOffersStateBinder::OnLeaderboardScroll() {
    if (showing && shown)
        Slide("Hide", "Show");
}
void PVPOffersStateBinder::OnOffersButton() {
    // Reacts only when the panel rests outside, so presses during a slide are ignored.
    if (animator && animator->CurrentState().Is("IdleOff"))
        Slide("Show", "Hide");
}

void PVPEventProgressBar::Describe(TypeDescription<PVPEventProgressBar> type) {
    type.Base<LabelTextUpdater>()
        .Fields<&PVPEventProgressBar::progressBar, &PVPEventProgressBar::animationDuration,
                &PVPEventProgressBar::gradientMultiplier>();
}
void PVPEventProgressBarStateBinder::Describe(TypeDescription<PVPEventProgressBarStateBinder> type) {
    type.Base<PVPPopupComponent>()
        .Fields<&PVPEventProgressBarStateBinder::progressBars, &PVPEventProgressBarStateBinder::animationPriority>();
}
void PVPInfoStateBinder::Describe(TypeDescription<PVPInfoStateBinder> type) {
    type.Base<PVPPopupComponent>().Fields<&PVPInfoStateBinder::goalImage>();
}
void PVPOffersStateBinder::Describe(TypeDescription<PVPOffersStateBinder> type) {
    using Self = PVPOffersStateBinder;
    type.Base<PVPPopupComponent>()
        .Fields<&Self::animationPriority, &Self::animator, &Self::buttonText, &Self::titleText>()
        .Methods<&Self::OnLeaderboardScroll, &Self::OnBuyButton, &Self::OnOffersButton>();
}
DESCRIBED_TYPE(PVPEventProgressBar, "Tarrowby.PVPEventProgressBar")
DESCRIBED_TYPE(PVPEventProgressBarStateBinder, "Tarrowby.PVPEventProgressBarStateBinder")
DESCRIBED_TYPE(PVPInfoStateBinder, "Tarrowby.PVPInfoStateBinder")
DESCRIBED_TYPE(PVPOffersStateBinder, "Tarrowby.PVPOffersStateBinder")

}
