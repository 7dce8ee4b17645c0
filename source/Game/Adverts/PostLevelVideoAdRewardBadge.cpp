/*
 * Turns the data of a timebox event into badges that pop in, bounce and count up their amounts.
 * CanShow looks the event up and puts it in a process-wide slot, from which Initialize reads it,
 * so CanShow has to run first. Initialize gives the first reward to this badge and the others to
 * copies of it, then removes the event. Each badge waits for its animator; after that the handlers
 * for the start and end of each animation switch the images, start the count and set the finished
 * flag.
 */
#include "Game/Adverts/PostLevelVideoAdRewardBadge.h"

#include "Game/Adverts/PlacementHandlers.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

// Holds a share of the event, so the model stays alive here even after the service has removed it,
// until CanShow stores another result.
static constinit ProcessWide<std::shared_ptr<ITimeboxEventModel>> currentRewardTimebox;

PostLevelVideoAdRewardBadge::Timebox &PostLevelVideoAdRewardBadge::CurrentTimedEvent() {
    return currentRewardTimebox.Get();
}

// A call for another context returns before the lookup and leaves the slot as it was.
bool PostLevelVideoAdRewardBadge::CanShow(IEventModel &, int32_t shownIn) {
    if (shownIn != ProgressBadgeContext::ACHIEVEMENTS)
        return false;
    // Stored before it is tested, so a lookup that finds nothing also clears an older event out of
    // the slot.
    CurrentTimedEvent() = ServiceRef<ITimeboxService>()->GetEvent(WINPlacementHandler::TIMEBOX);
    return CurrentTimedEvent() && CurrentTimedEvent()->IsActive();
}

static void Switch(const Ref<Image> &image, bool isOn) {
    if (image)
        image->SetEnabled(isOn);
}

void PostLevelVideoAdRewardBadge::Initialize(IEventModel &newModel, int32_t shownIn) {
    BaseEventProgressBadge::Initialize(newModel, shownIn);
    Switch(bounceAnimImage, false);
    Switch(adImage, false);
    // With its own share, the event outlives the removal below even if the slot changes meanwhile.
    const Timebox timebox = CurrentTimedEvent();
    if (!timebox)
        return;
    // Bad data is logged and goes no further, so the removal below still runs. Badges made before
    // the bad entry stay.
    try {
        const Dictionary data = timebox->Data();
        if (const Value *rewards = data ? data.Find("rewards") : nullptr)
            ShowRewards(*rewards);
    } catch (...) {
        CaughtExceptionLogger::Error<PostLevelVideoAdRewardBadge>();
    }
    // Taken out by its id, so that a later CanShow does not find the same rewards again.
    ServiceRef<ITimeboxService>()->RemoveEvent(timebox->Id());
}

// Three entries, for example, fill this badge and two copies, in the order of the list.
void PostLevelVideoAdRewardBadge::ShowRewards(const Value &rewards) {
    bool isFirst = true;
    for (const Value &entry : rewards.AsList()) {
        PostLevelVideoAdRewardBadge *badge = this;
        if (!std::exchange(isFirst, false)) {
            // The copy becomes a sibling of this badge, not a child, so this badge has to remember
            // it and destroy it itself.
            badge = Instantiate(this, GetTransform()->Parent());
            additionalBadges.emplace_back(badge->Host());
        }
        const Dictionary record = entry.AsDictionary();
        badge->rewardKey = Convert<std::string>(Require(record.Find("rewardKey"), "rewardKey"));
        // The amount may be missing, while the key is required.
        const Value *increase = record.Find("amount");
        badge->SetReward(badge->rewardKey, increase ? Convert<std::string>(*increase) : "");
    }
}

void PostLevelVideoAdRewardBadge::SetReward(const std::string &key, const std::string &increase) {
    quantityIncrease = increase;
    IRewardStrategy *strategy = ServiceRef<IRewardService>()->GetReward(key);
    // The callback sets the icon on all three images without a check, so the load starts only if
    // each of them is there.
    if (strategy && reward && smallReward && bounceAnimImage)
        Services::Asset()->Load<Sprite>(strategy->GetAsset("icon"))->WithValue({this, [this](const Ref<Sprite> &icon) {
                                                                                    for (const Ref<Image> &image :
                                                                                         {bounceAnimImage, smallReward,
                                                                                          reward})
                                                                                        image->SetSprite(icon.Get());
                                                                                }});
    // The count starts from here; TweenUIValue replaces the text once the badge has popped in.
    amount->SetText("0");
    StartRoutine(TriggerAnimation());
}

// Text that does not convert to a whole number counts as 0, for which TweenUIValue leaves the
// label as it is.
int32_t PostLevelVideoAdRewardBadge::GetQuantityIncrease() const {
    return TryConvert<int32_t>(Value(quantityIncrease)).value_or(0);
}

// --- Animation ---

Routine PostLevelVideoAdRewardBadge::TriggerAnimation() {
    // The badge can be set up before its animator is active, so this looks again each frame and
    // sets the trigger only then.
    while (!animator->IsActiveAndEnabled())
        co_await NextFrame();
    animator->SetTrigger("Popping");
    hasFinishedAnimating = false;
}

void PostLevelVideoAdRewardBadge::OnPopInAnimStart() {
    Switch(bounceAnimImage, false);
    Switch(adImage, true);
}

// The bounce and the count run side by side. The amount is read only now, so a text given to
// SetQuantityIncreaseText before this point is the one that counts.
void PostLevelVideoAdRewardBadge::OnPopInAnimComplete() {
    animator->SetTrigger("Bounce");
    StartRoutine(TweenUIValue(GetQuantityIncrease()));
}

void PostLevelVideoAdRewardBadge::OnBounceAnimStart() { Switch(bounceAnimImage, true); }

// The finished flag follows the bounce alone; it does not wait for the count.
void PostLevelVideoAdRewardBadge::OnBounceAnimComplete() {
    Switch(bounceAnimImage, false);
    hasFinishedAnimating = true;
}

// Shows the share of the target that matches the time passed. With a target of 20 and a time of 1
// second, 0.25 seconds give 5 and 0.5 give 10. The time is a divisor, so it has to be above 0.
Routine PostLevelVideoAdRewardBadge::TweenUIValue(int32_t target) {
    float timer = 0;
    for (int32_t shown = 0; shown != target;) {
        timer += FrameTime::Delta();
        const bool isLate = timer > maxTimeTweenTime;
        const auto reached = int32_t(std::nearbyint(timer / maxTimeTweenTime * float(target)));
        // A negative target counts downwards, so the test for having gone too far turns round with
        // its sign.
        const bool isBeyond = target > 0 ? reached > target : reached < target;
        shown = isLate || isBeyond ? target : reached;
        amount->SetText(ToText(shown));
        if (isLate)
            animator->SetBool("Finish_Bounce", true);
        if (isLate || isBeyond)
            co_return;
        co_await NextFrame();
    }
}

// The copies hang under the parent and would outlive this badge. The list is emptied before the
// first of them is destroyed.
void PostLevelVideoAdRewardBadge::OnDestroyed() {
    BaseEventProgressBadge::OnDestroyed();
    for (const Ref<SceneObject> &badge : std::exchange(additionalBadges, {}))
        Destroy(badge.Get());
}

void PostLevelVideoAdRewardBadge::Describe(TypeDescription<PostLevelVideoAdRewardBadge> type) {
    using Self = PostLevelVideoAdRewardBadge;
    type.Base<BaseEventProgressBadge>()
        .Fields<&Self::maxTimeTweenTime, &Self::reward, &Self::smallReward, &Self::bounceAnimImage, &Self::adImage,
                &Self::amount>()
        .Methods<&Self::OnPopInAnimStart, &Self::OnPopInAnimComplete, &Self::OnBounceAnimStart,
                 &Self::OnBounceAnimComplete>();
}
DESCRIBED_TYPE(PostLevelVideoAdRewardBadge, "Tarrowby.PostLevelVideoAdRewardBadge")

}
