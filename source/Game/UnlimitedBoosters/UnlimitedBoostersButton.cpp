#include "Game/UnlimitedBoosters/UnlimitedBoostersButton.h"

#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Flow/IGameController.h"
#include "Game/UnlimitedBoosters/UnlimitedBoostersPopup.h"

#include "Engine/Analytics/AppItemShowedEvent.h"
#include "Engine/LiveEvents/TimeboxEvents.h"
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

// The ids of their timeboxes.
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

bool UnlimitedBoostersButton::IsDisabled() const {
    return Services::Config()->Get<SmallFeatureConfig>()->disableUnlimitedRewardBadge;
}

void UnlimitedBoostersButton::OnCreated() {
    AbstractBindableComponent::OnCreated();
    defaultScale = GetTransform()->LocalScale();
    EventService &events = *Services::Event();
    events.AddEventHandler<TimeboxEventStartedEvent>(this, &UnlimitedBoostersButton::UpdateBadge);
    events.AddEventHandler<TimeboxEventUpdatedEvent>(this, &UnlimitedBoostersButton::UpdateBadge);
    events.AddEventHandler<TimeboxEventFinishedEvent>(this, &UnlimitedBoostersButton::UpdateBadge);
    Deactivate();
}

void UnlimitedBoostersButton::Bind() {
    isBound = true;
    UpdateBadge();
}

void UnlimitedBoostersButton::Unbind() {
    isBound = false;
    FollowSeconds(false);
}

void UnlimitedBoostersButton::Activate() {
    Host()->SetActive(true);
    AppItemShowedEvent event;
    event.itemID = Name();
    event.category = "badge";
    event.state = "not_standardized";
    Services::Event()->Dispatch(event);
}

void UnlimitedBoostersButton::UpdateBadge() {
    currentEvent = nullptr;
    int count = 0;
    for (const std::string_view key : trackedTimedRewards) {
        const ITimeboxService::Timebox timebox = ServiceRef<ITimeboxService>()->GetEvent(key);
        if (!timebox->IsActive())
            continue;
        ++count;
        if (!currentEvent || timebox->EndTime() < currentEvent->EndTime())
            currentEvent = timebox;
    }
    countText->SetText(std::to_string(count));
    ShowTimeLeft();
    FollowSeconds(isBound && count > 0);
    if (std::exchange(hasActiveBoosters, count > 0) != (count > 0))
        RaiseHasActiveBoostersChanged(hasActiveBoosters);
}

void UnlimitedBoostersButton::FollowSeconds(bool follows) {
    ServiceRef<SecondTicker>()->Follow(Delegate(this, &UnlimitedBoostersButton::ShowTimeLeft), follows);
}

void UnlimitedBoostersButton::ShowTimeLeft() {
    if (currentEvent)
        timerText->SetText(TimeFormat::SecondsToHumanReadable(currentEvent->EndTime() - DateTimeUtil::GetUnixTime()));
}

void UnlimitedBoostersButton::OnPointerDown(PointerEvent &) {
    if (!Services::Blockade()->IsBlocked(BlockadeType::Input))
        GetTransform()->SetLocalScale(defaultScale - Vector3::One * 0.05f);
}

void UnlimitedBoostersButton::OnPointerClick(PointerEvent &) {
    if (Services::Blockade()->IsBlocked(BlockadeType::Input))
        return;
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::MAP_EVENT_BADGE);
    const auto config = std::make_shared<UnlimitedBoostersPopupConfig>();
    popup.Begin(config, {this, [this](bool) { OnPopupGone(); }});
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
