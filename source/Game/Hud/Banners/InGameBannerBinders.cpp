/*
 * Plays banner animations through a SequencedTweener and hands it the callback for their end. The
 * drop-down variant first points the tweens at two anchor objects beside the banner, then plays
 * them through its base class.
 */
#include "Game/Hud/Banners/InGameBannerBinders.h"

#include "Game/UI/Motion/SequencedTweener.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void InGameBannerSequencedTweenerBinder::Animate(const Action &onAnimComplete) {
    tweener->onComplete = onAnimComplete;
    tweener->Play();
}

// With three tweens this jumps to index 2. The cast comes before the subtraction, so an empty list
// gives -1 and not a huge unsigned number.
void InGameBannerSequencedTweenerBinder::SkipToEnd() { tweener->JumpToTween(int32_t(tweener->tweens.size()) - 1); }

void InGameBannerSequencedTweenerBinder::StopAnim() { tweener->KillAll(); }

void DropDownInGameBannerBinder::Animate(const Action &onAnimComplete) {
    canClick = true;
    AimAtAnchors();
    InGameBannerSequencedTweenerBinder::Animate(Action(this, [this, onAnimComplete] {
        onAnimComplete();
        canClick = true;
    }));
}

// Looks the anchors up by name below the banner's parent, so each parent can have its own pair.
// The first tween runs from start to end, the second back again. If an anchor or one of the two
// tweens is missing, the tweens keep the transforms they have.
void DropDownInGameBannerBinder::AimAtAnchors() const {
    const Transform *parent = GetTransform()->Parent();
    Transform *start = parent ? parent->Find(startPositionName) : nullptr;
    Transform *end = parent ? parent->Find(endPositionName) : nullptr;
    std::vector<PlaneTweenData> &steps = tweener->tweens;
    if (!start || !end || steps.size() < 2)
        return;
    steps[0].startTransform = steps[1].endTransform = start;
    steps[0].endTransform = steps[1].startTransform = end;
}

void DropDownInGameBannerBinder::OnPointerDown(PointerEvent &) {
    // The exchange lets just one tap through, as another would jump to the last tween again.
    if (std::exchange(canClick, false))
        SkipToEnd();
}

void AbstractInGameBannerBinder::Describe(TypeDescription<AbstractInGameBannerBinder> type) { type.Base<Component>(); }
void InGameBannerSequencedTweenerBinder::Describe(TypeDescription<InGameBannerSequencedTweenerBinder> type) {
    type.Base<AbstractInGameBannerBinder>().Fields<&InGameBannerSequencedTweenerBinder::tweener>();
}
void DropDownInGameBannerBinder::Describe(TypeDescription<DropDownInGameBannerBinder> type) {
    type.Base<InGameBannerSequencedTweenerBinder>()
        .Fields<&DropDownInGameBannerBinder::startPositionName, &DropDownInGameBannerBinder::endPositionName>();
}
DESCRIBED_TYPE(InGameBannerSequencedTweenerBinder, "Tarrowby.UI.Components.InGameBannerSequencedTweenerBinder")
DESCRIBED_TYPE(DropDownInGameBannerBinder, "Tarrowby.UI.Components.DropDownInGameBannerBinder")

}
