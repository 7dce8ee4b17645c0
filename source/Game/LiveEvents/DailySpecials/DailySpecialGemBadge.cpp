/*
 * Draws the map badge of the day's tasks according to the event's state, and follows that state
 * once the time is over. UpdateProgress stores the state, and SetupView and UpdateTimer draw by
 * the stored value, not the current one. When the time runs out, UpdateTimer removes the timer and
 * asks the servers; the answer stores a new state and draws again or, without a connection, brings
 * the timer back and bars further requests until the next UpdateProgress. A slider announces new
 * tasks until the model notes that it has been played.
 */
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"
#include "Game/Map/Badges/BadgeWithNotices.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"
#include "Game/UI/RegisteredUIComponent.h"

#include "Engine/Analytics/AppItemShowedEvent.h"
#include "Engine/Rewards/RewardSetData.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The badge of the daily tasks. It shows how many of them can be claimed, and tells once that there are new ones. When
// their time is over, it asks the servers for the event's state.
class DailySpecialGemBadge final : public WithSlider<StandardEventModelBadge<DailySpecialGemModel>>,
                                   public IDailySpecialGemBadge {
public:
    static constexpr std::string_view NEW_GOALS_SLIDER = "dailySpecialsNewGoals";

    // The presentation of the rewards that are claimed at the day's end.
    std::shared_ptr<Norvex::RewardSetData> RewardSetData() const override { return rewardSetData; }

    void Deactivate() override;
    void DispatchShowedTrackingEvent() override;

    std::vector<std::string> SliderIds() const override { return {std::string(NEW_GOALS_SLIDER)}; }
    bool IsSliderPlayable(std::string_view sliderId) const override;
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override;

    static void Describe(TypeDescription<DailySpecialGemBadge> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    void UpdateProgress() override;
    void UpdateTimer(int64_t timeLeft) override;
    float GetAnimationTimeInternal() const override { return 0; }

private:
    void SetupView();
    void ShowTimeLeft(int64_t timeLeft);
    void ShowBanner(std::string_view textKey, const Color &color);
    void OnGetUserEventSuccess(IGemModel &gemModel);
    // Static, so that the failure callback in UpdateTimer can log without using the badge.
    static void Warn(std::string_view trouble);
    static UIComponentRegistry &Registry() { return ServiceRef<IUserInterfaceService>()->ComponentRegistry(); }

    Ref<StandardBadgeView> view;
    // The banner's colours.
    Color startBottomContainerColor, progressBottomContainerColor, progressBottomContainerColorOnLowTime,
        claimBottomContainerColor, endBottomContainerColor;
    std::shared_ptr<Norvex::RewardSetData> rewardSetData;

    // The state as of the last UpdateProgress or the last answer from the servers. The timer's
    // ticks go by it, so text and layout change over together in SetupView.
    PlayerFacingStates cachedPlayerFacingState = PlayerFacingStates::START;
    // Despite the name: whether to ask the servers for the event's state when its time is over. False after a failure
    // without a connection, until the badge is refreshed.
    bool canShowConnectionTooltip = false;
    bool connectionTooltipShown = false;
};

// --- Registration ---

void DailySpecialGemBadge::OnCreated() {
    StandardEventModelBadge::OnCreated();
    // Whatever badge holds the key makes way for this one. When the older badge is destroyed
    // later, its OnDestroyed finds another badge under the key and leaves it there.
    Registry().Unregister(ScreenOrientation::Portrait, UIComponentRegistryKey::DailySpecialBadge);
    Registry().Register(*this, ScreenOrientation::Portrait, UIComponentRegistryKey::DailySpecialBadge);
}

void DailySpecialGemBadge::OnDestroyed() {
    // A newer badge may have replaced this one in the registry, and then stays there.
    if (Registry().Get(ScreenOrientation::Portrait, UIComponentRegistryKey::DailySpecialBadge) == this)
        Registry().Unregister(ScreenOrientation::Portrait, UIComponentRegistryKey::DailySpecialBadge);
    StandardEventModelBadge::OnDestroyed();
}

// --- Display ---

void DailySpecialGemBadge::Warn(std::string_view trouble) {
    Services::GetLogger<DailySpecialGemBadge>().Warn("DailySpecialGemBadge {0}", trouble);
}

// Takes a fresh state and also lifts the bar that an answer without a connection has put on asking
// the servers.
void DailySpecialGemBadge::UpdateProgress() {
    cachedPlayerFacingState = State();
    canShowConnectionTooltip = true;
    connectionTooltipShown = false;
    SetupView();
}

// Draws everything for the stored state, which the callers have to set first. Without a model the
// badge keeps its present look.
void DailySpecialGemBadge::SetupView() {
    DailySpecialGemModel *model;
    if (!TryGetEventModel(model))
        return Warn("SetupView TryGetEventModel failed");
    const int32_t claimable = model->GetClaimableTaskCount();
    const int64_t timeLeft = GetEventTimeLeftToBeDisplayed();
    switch (cachedPlayerFacingState) {
    case PlayerFacingStates::START:
        // The pip stays until PlaySlideOut has marked the start as seen and the badge is set up
        // again.
        view->SetLayout({.HasPip = !model->SeenMapBadgeStartedAnim()});
        return ShowTimeLeft(timeLeft);
    case PlayerFacingStates::PROGRESS:
        view->SetLayout({});
        view->SetBottomContainerImageTint(IsOnLowTime() ? progressBottomContainerColorOnLowTime
                                                        : progressBottomContainerColor);
        return ShowTimeLeft(timeLeft);
    case PlayerFacingStates::CLAIM:
    case PlayerFacingStates::END:
        // Both states use the same layout and differ only in the banner. With two tasks left to
        // claim, the pip shows 2 in either state; with none, there is no pip.
        view->SetLayout({.HasRewardPip = claimable >= 1});
        cachedPlayerFacingState == PlayerFacingStates::CLAIM ? ShowBanner(CLAIM_KEY, claimBottomContainerColor)
                                                             : ShowBanner(END_KEY, endBottomContainerColor);
        return view->SetRewardPipCount(claimable);
    case PlayerFacingStates::LOCKED: {
        const ServiceRef<IConnectionService> connection;
        // A locked badge gets a pip only if the event hasn't been started yet and the connection
        // service reports that there is no connection. If that service is absent, there is no pip.
        view->SetLayout({.HasPip = model->PrerequisiteComplete() && connection && !connection->Connected()});
        view->SetBottomContainerImageTint(startBottomContainerColor);
        view->SetMainIconTextText("");
        return ShowTimeLeft(timeLeft);
    }
    }
}

// The text set here stays, since UpdateTimer returns early in the two states that have a banner.
void DailySpecialGemBadge::ShowBanner(std::string_view textKey, const Color &color) {
    view->SetBottomContainerImageTint(color);
    view->SetBottomContainerText(Services::Translation()->Translate(textKey));
}

// In the CLAIM state the container holds the banner's text, which a time would overwrite. The END
// state needs no test here, because neither caller gets this far in it.
void DailySpecialGemBadge::ShowTimeLeft(int64_t timeLeft) {
    if (cachedPlayerFacingState != PlayerFacingStates::CLAIM)
        view->SetBottomContainerText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(timeLeft));
}

void DailySpecialGemBadge::UpdateTimer(int64_t timeLeft) {
    if (cachedPlayerFacingState == PlayerFacingStates::CLAIM || cachedPlayerFacingState == PlayerFacingStates::END)
        return;
    ShowTimeLeft(timeLeft);
    // SetupView doesn't run at each tick, so the change to the low-time colour has to be made here
    // too. It applies to the START and LOCKED states as well as to PROGRESS.
    if (IsOnLowTime())
        view->SetBottomContainerImageTint(progressBottomContainerColorOnLowTime);
    // The time is in milliseconds, so 1 still counts as time left, and 0 or less as over. A locked
    // badge doesn't ask the servers.
    if (timeLeft >= 1 || cachedPlayerFacingState == PlayerFacingStates::LOCKED || !canShowConnectionTooltip)
        return;
    // The timer goes before the request is sent, since the next tick would find the time still
    // over and send another one.
    RemoveUpdateQuestBadgeTimer();
    DailySpecialGemModel *model;
    if (!TryGetEventModel(model))
        return Warn("UpdateTimer TryGetEventModel failed");
    ServiceRef<GemServiceWrapper>()->GetUserEvent(*model, Delegate(this, &DailySpecialGemBadge::OnGetUserEventSuccess),
                                                  {this, [] { Warn("OnGetUserEventFail failed"); }});
}

void DailySpecialGemBadge::OnGetUserEventSuccess(IGemModel &gemModel) {
    // An answer can arrive as a success and still be marked as offline. The timer then runs again,
    // but canShowConnectionTooltip keeps its ticks from repeating the request until UpdateProgress
    // sets it again.
    if (gemModel.GemUserEvent()->Offline) {
        AddUpdateQuestBadgeTimer();
        canShowConnectionTooltip = false;
        connectionTooltipShown = true;
        return;
    }
    DailySpecialGemModel *model = EventModel();
    auto *received = dynamic_cast<DailySpecialGemModel *>(&gemModel);
    // The received model counts only if it belongs to the same event as the badge's own, by Uuid,
    // or if the badge has none. Otherwise the state is read from the badge's own model.
    if (received && (!model || received->GemUserEvent()->Uuid == model->GemUserEvent()->Uuid))
        model = received;
    if (!model)
        return Warn("OnGetUserEventSuccess TryGetEventModel failed");
    const IStandardizedEventLayer *layer = IStandardizedEventLayer::GetLayerFromModel(model);
    if (!layer)
        return Warn("OnGetUserEventSuccess DailySpecialGemStandardizedEventLayer failed");
    // Only the state comes from the model chosen above. SetupView fetches the badge's model
    // itself, and takes the number of claimable tasks from there.
    cachedPlayerFacingState = layer->CurrentState();
    SetupView();
}

void DailySpecialGemBadge::Deactivate() {
    StandardEventModelBadge::Deactivate();
    // The slider, the timer and the handlers are taken down here so that none of them calls into a
    // badge that is no longer active.
    sliderController->Cleanup();
    RemoveUpdateHandlers();
    RemoveUpdateQuestBadgeTimer();
    RemoveStandardizedEventLayerOnStateChanged();
    RemoveStandardizedEventLayerOnTerminated();
}

void DailySpecialGemBadge::DispatchShowedTrackingEvent() {
    if (!IsInitialized())
        return;
    AppItemShowedEvent event;
    event.itemID = GetAnalyticsItemID();
    event.category = "badge";
    // Without a layer the event is still sent, only with no state set here.
    if (const auto layer = IStandardizedEventLayer::GetLayerFromModel(Event()))
        event.state = NameOf(layer->CurrentState());
    event.data = GetAnalyticsData();
    Services::Event()->Dispatch(event);
}

// --- Notices ---

bool DailySpecialGemBadge::IsSliderPlayable(std::string_view sliderId) const {
    // The slider can play until the model is marked as seen, which PlaySlideOut does. An unknown
    // id or a missing model gives false.
    const DailySpecialGemModel *model = EventModel();
    return sliderId == NEW_GOALS_SLIDER && model && !model->SeenMapBadgeStartedAnim();
}

void DailySpecialGemBadge::PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) {
    // An unknown id marks nothing as seen and slides out with an empty text, but onComplete is
    // handed on all the same. For the known id the mark is set before the slide starts, so a slide
    // that is cut short isn't offered again.
    const bool isKnown = sliderId == NEW_GOALS_SLIDER;
    if (DailySpecialGemModel *model = EventModel(); model && isKnown)
        model->SetSeenMapBadgeStartedAnim(true);
    sliderController->SlideOut(isKnown ? Services::Translation()->Translate("dailyspecials_tooltipstart") : "",
                               BadgeSliderSkin::PURPLE, hudArea == HudArea::RIGHT, std::move(onComplete));
}

void DailySpecialGemBadge::Describe(TypeDescription<DailySpecialGemBadge> type) {
    using Self = DailySpecialGemBadge;
    // sliderController isn't declared in this class, but is listed here with its own fields.
    type.Base<StandardEventModelBadge>()
        .Fields<&Self::view, &Self::sliderController, &Self::startBottomContainerColor,
                &Self::progressBottomContainerColor, &Self::progressBottomContainerColorOnLowTime,
                &Self::claimBottomContainerColor, &Self::endBottomContainerColor, &Self::rewardSetData>();
}
DESCRIBED_TYPE(DailySpecialGemBadge, "Tarrowby.DailySpecialGemBadge")

}
