/*
 * Drives the map badge that counts the running timed rewards and shows the time left of the one
 * that ends first. EndsOfRunning computes the ends anew from the timeboxes, and UpdateBadge turns
 * them into texts and a signal when the badge changes between some and none. UpdateBadge is called
 * by the ticker, by timebox events and on activation. A click opens a popup, framed by two
 * triggers on the game controller's state animator.
 */
#include "Game/UnlimitedBoosters/UnlimitedBoostersButton.h"

#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Flow/IGameController.h"
#include "Game/Rewards/UnseenRewards.h"
#include "Game/UnlimitedBoosters/UnlimitedBoostersPopup.h"

#include "Engine/Analytics/AppItemShowedEvent.h"
#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The ids of the rewards' timeboxes.
static constexpr std::string_view trackedTimedRewards[] = {"UnlimitedBomb",
                                                           "UnlimitedRainbow",
                                                           "UnlimitedSuperRainbow",
                                                           "UnlimitedCross",
                                                           "UnlimitedColumn",
                                                           "UnlimitedRow",
                                                           "UnlimitedPlus5Moves",
                                                           "UnlimitedPlus4Moves",
                                                           "UnlimitedPlus3Moves",
                                                           "UnlimitedPlus2Moves",
                                                           "UnlimitedPlus1Move",
                                                           "UnlimitedBees",
                                                           "UnlimitedNewMechanicColumn",
                                                           "UnlimitedNewMechanicRow",
                                                           "UnlimitedNewMechanicBomb",
                                                           "UnlimitedLives",
                                                           "DailyDouble"};

// The ends of the running rewards, in Unix time. Leaves out what the player hasn't been shown yet.
static std::vector<int64_t> EndsOfRunning() {
    std::vector<int64_t> ends;
    for (const std::string_view key : trackedTimedRewards) {
        // The unseen amount counts in minutes, and the ends in seconds. With 30 unseen minutes, a
        // timebox that ends in 5400 seconds is treated as ending in 3600, and one that ends in
        // 1200 is left out.
        const int64_t secret = 60 * int64_t(UnseenRewards::SecretAmount(key));
        const int64_t end = ServiceRef<ITimeboxService>()->GetEvent(key)->EndTime() - secret;
        if (end > DateTimeUtil::GetUnixTime())
            ends.push_back(end);
    }
    return ends;
}

// Asks the timeboxes directly instead of reading the field hasActiveBoosters, so the answer can be
// newer than the last signal.
bool UnlimitedBoostersButton::HasActiveBoosters() const { return !EndsOfRunning().empty(); }

bool UnlimitedBoostersButton::IsDisabled() const {
    return Services::Config()->Get<SmallFeatureConfig>()->disableUnlimitedRewardBadge;
}

void UnlimitedBoostersButton::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Remembered before any press shrinks the badge, as OnPointerDown calculates from it.
    defaultScale = GetTransform()->LocalScale();
    EventService &events = *Services::Event();
    events.AddEventHandler<TimeboxEventStartedEvent>(this, &UnlimitedBoostersButton::OnTimeAdded);
    events.AddEventHandler<TimeboxEventUpdatedEvent>(this, &UnlimitedBoostersButton::OnTimeAdded);
    // A finished timebox updates the badge at once, unlike a started or updated one, which goes
    // through OnTimeAdded.
    events.AddEventHandler<TimeboxEventFinishedEvent>(this, &UnlimitedBoostersButton::UpdateBadge);
    // The badge starts out hidden, and Activate shows it.
    Deactivate();
}

// Updates the texts right away too, so that they aren't out of date until the first tick.
void UnlimitedBoostersButton::Bind() {
    SecondTicker::Follow({this, &UnlimitedBoostersButton::UpdateBadge});
    UpdateBadge();
}

// Names the same object and method as Bind, whose subscription it ends. Change the two together.
void UnlimitedBoostersButton::Unbind() { SecondTicker::Leave({this, &UnlimitedBoostersButton::UpdateBadge}); }

void UnlimitedBoostersButton::Activate() {
    Host()->SetActive(true);
    // The badges' manager activates the badge for a running reward. If that has ended meanwhile, UpdateBadge makes the
    // manager hide the badge again.
    hasActiveBoosters = true;
    UpdateBadge();
    // Sent on each activation, even if UpdateBadge has just found that no reward is running.
    AppItemShowedEvent event;
    event.itemID = Name();
    event.category = "badge";
    event.state = "not_standardized";
    Services::Event()->Dispatch(event);
}

// Waits until the end of the frame. Only then is it known whether a popup will show the added time before the badge
// does.
void UnlimitedBoostersButton::OnTimeAdded() {
    Services::Async()->AtEndOfFrame(Delegate(this, &UnlimitedBoostersButton::UpdateBadge));
}

// Safe to call at any time and repeatedly: the texts are rewritten, but the signal is raised only
// on a change.
void UnlimitedBoostersButton::UpdateBadge() {
    const std::vector<int64_t> ends = EndsOfRunning();
    const bool isAny = !ends.empty();
    countText->SetText(std::to_string(ends.size()));
    // With ends in 300 and 900 seconds, the count is 2 and the timer shows 300 seconds. Without
    // any end, the old text stays, since there is no minimum of an empty list.
    if (isAny)
        timerText->SetText(TimeFormat::SecondsToHumanReadable(std::ranges::min(ends) - DateTimeUtil::GetUnixTime()));
    // Going from 0 to 2 rewards raises true, from 2 to 1 raises nothing, and from 1 to 0 raises
    // false. The field is changed before the signal is raised, so a handler that leads back here
    // doesn't raise it again.
    if (std::exchange(hasActiveBoosters, isAny) != isAny)
        RaiseHasActiveBoostersChanged(isAny);
}

void UnlimitedBoostersButton::OnPointerDown(PointerEvent &) {
    // Starts from the default scale, not the current one, so repeated presses don't add up. A
    // scale of 1 becomes 0.95 on each axis.
    if (!Services::Blockade()->IsBlocked(BlockadeType::Input))
        GetTransform()->SetLocalScale(defaultScale - Vector3::One * 0.05f);
}

void UnlimitedBoostersButton::OnPointerClick(PointerEvent &) {
    if (Services::Blockade()->IsBlocked(BlockadeType::Input))
        return;
    // From here on, OnPopupGone has to follow on both paths, since it sets the trigger that
    // completes this one.
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::MAP_EVENT_BADGE);
    const auto config = std::make_shared<UnlimitedBoostersPopupConfig>();
    // The callback is set up before the popup is displayed, so that even an early end reaches it.
    // Its argument makes no difference here.
    popup.Begin(config, {this, [this](bool) { OnPopupGone(); }});
    // A popup that wasn't displayed can't be relied on to report its end, so the cleanup is called
    // directly.
    if (!Services::Popup()->DisplayImmediate(config))
        OnPopupGone();
}

void UnlimitedBoostersButton::OnPopupGone() {
    popup.Cancel();
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::MAP_EVENT_BADGE_COMPLETE);
}

void UnlimitedBoostersButton::Describe(TypeDescription<UnlimitedBoostersButton> type) {
    type.Base<AbstractBindableComponent>()
        .Interface<IUnlimitedBoostersBadge>()
        .Fields<&UnlimitedBoostersButton::timerText, &UnlimitedBoostersButton::countText>();
}
DESCRIBED_TYPE(UnlimitedBoostersButton, "Tarrowby.UnlimitedBoostersButton")

}
