/*
 * Drives the map's daily page and the tab that leads to it. The page shows its badges and offers
 * while DailyReach is good, and otherwise a message about the connection or the clock. The time in
 * outOfReachSince marks this trouble: it is set when trouble is shown, checked every second while
 * the page is in view, and cleared when content returns. The tab shows a pip when something can be
 * claimed, and sometimes a reminder, whose count and last visit are kept in the user's sessions.
 */
#include "Game/Daily/DailyPage.h"

#include "Game/Daily/DailyReach.h"
#include "Game/Daily/DailyRewardConfig.h"
#include "Game/Daily/IDailyRewardService.h"
#include "Game/DailySpinner/IDailySpinnerManager.h"
#include "Game/DailySpinner/IDailySpinnerV2Manager.h"
#include "Game/Player/User.h"

#include "Engine/Analytics/AppItemShowedEvent.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

// --- The page ---

static std::string NoDailyContentText() {
    const DailyRewardConfig &treats = *Services::Config()->Get<DailyRewardConfig>();
    const ServiceRef<IDailySpinnerV2Manager> wheel;
    const bool hasWheel = wheel && wheel->ConfigEnabled();
    // Past this return, at least one of the two is enabled. The level below relies on it: the
    // wheel may be null, but is only asked when the treats are off.
    if (!hasWheel && !treats.Enabled)
        return Services::Translation()->Translate("daily_no_content_message");
    // With both enabled, the text is the wheel's, but the level is that of the treats.
    return Services::Translation()->Translate(hasWheel ? "daily_no_content_message_3" : "daily_no_content_message_2",
                                              treats.Enabled ? treats.MinimumLevel : wheel->UnlockLevel());
}

void IslandCanvasV2DailyPage::ShowView() {
    RefreshBadgesDisplay();
    CanvasView::ShowView();
}

void IslandCanvasV2DailyPage::ScrollIntoView(const NavigationContext &) {
    RefreshBadgesDisplay();
    // Badges that are hidden now are set up too, since a later refresh may show them.
    for (const Ref<AbstractDailyPageBadge> &badge : dailyPageBadges)
        badge->Setup();
    SecondTicker::Follow({this, &IslandCanvasV2DailyPage::OnSecond});
}

// When the connection is back, shows the page as if the player had just opened it.
void IslandCanvasV2DailyPage::OnSecond() {
    // Without trouble there is nothing to watch for, and the tick costs next to nothing.
    if (!outOfReachSince)
        return;
    if (!DailyReach::Current().IsGood())
        return SayTrouble();
    // Undoes the first ScrollIntoView before the second one, so that the badges' components aren't
    // bound twice and the ticker isn't followed twice.
    ScrolledOutOfView();
    ScrollIntoView({});
}

void IslandCanvasV2DailyPage::ScrolledOutOfView() {
    SecondTicker::Leave({this, &IslandCanvasV2DailyPage::OnSecond});
    for (const Ref<AbstractDailyPageBadge> &badge : dailyPageBadges)
        badge->Cleanup();
    if (offerContainerComponent)
        offerContainerComponent->Cleanup();
}

// Hides the scene if there is little room between the badges and the edge of the page, as it would be tiny there.
void IslandCanvasV2DailyPage::OnLateUpdate() {
    constexpr float leastHeight = 300;
    // Hides the scene's first child and not the scene itself: an inactive scene would fail the
    // test above and never come back when there is room again. A height of 299 hides it, 300 shows
    // it.
    if (scene && scene->IsActiveInHierarchy())
        scene->GetTransform()->Child(0)->Host()->SetActive(scene->GetComponent<RectTransform>()->Size().y >=
                                                           leastHeight);
}

void IslandCanvasV2DailyPage::RefreshBadgesDisplay() {
    if (DailyReach::Current().IsGood())
        ShowContent();
    else
        ShowTrouble();
}

void IslandCanvasV2DailyPage::ShowContent() {
    // Ends the trouble, so that OnSecond rests again.
    outOfReachSince.reset();
    bool hasContent = false;
    for (const Ref<AbstractDailyPageBadge> &badge : dailyPageBadges) {
        const bool isActive = badge->ShouldActivate();
        badge->Host()->SetActive(isActive);
        hasContent |= isActive;
    }
    if (offerContainerComponent) {
        // The container must be initialized before it is asked whether it shows anything.
        offerContainerComponent->Initialize({}, {});
        hasContent |= offerContainerComponent->IsShowing();
    }
    noContentMessage->SetActive(!hasContent);
    if (scene)
        scene->SetActive(hasContent);
    noContentMessageText->SetText(NoDailyContentText());
    noConnectionMessage->SetActive(false);
}

void IslandCanvasV2DailyPage::ShowTrouble() {
    // Set only once per trouble, as a refresh must not restart the wait in SayTrouble. Leaving the
    // page doesn't clear it either.
    if (!outOfReachSince)
        outOfReachSince = Clock::Current().Monotonic();
    for (const Ref<AbstractDailyPageBadge> &badge : dailyPageBadges)
        badge->Host()->SetActive(false);
    if (offerContainerComponent)
        offerContainerComponent->Cleanup();
    if (scene)
        scene->SetActive(false);
    noContentMessage->SetActive(false);
    SayTrouble();
}

// Only the servers know whether the device's clock is wrong, so the message waits a few seconds for their answer.
void IslandCanvasV2DailyPage::SayTrouble() {
    // Needs outOfReachSince, which both callers make sure of. A lost connection is reported at
    // once, and so is a wrong clock if the servers' time is known. If it isn't known, the message
    // stays hidden at 3 seconds, and from 5 seconds on it blames the connection. OnSecond calls
    // this again each second, which is what makes the late message appear.
    constexpr double patience = 5;
    const bool isClockAsked = DailyReach::Current().HasOnlyClockTrouble();
    // Measured with the monotonic clock, since the device's date may be what is wrong.
    const bool isAnswerDue = (Clock::Current().Monotonic() - *outOfReachSince).TotalSeconds() < patience;
    noConnectionMessage->SetActive(!isClockAsked || ServersTime::IsKnown() || !isAnswerDue);
    noConnectionMessageText->SetText(Services::Translation()->Translate(
        isClockAsked && ServersTime::IsKnown() ? "daily_rewards_device_clock_issue" : "daily_rewards_no_internet"));
}

// --- The tab ---

static constexpr int32_t mostDailyReminders = 6;
// Three days, or 259200 seconds. The comparison is strict, so the reminder needs at least a second
// more.
static constexpr int64_t secondsBeforeDailyReminder = 3 * 86400;

// Works for events with an itemID and a categoryID; here, those for showing and for clicking the
// reminder.
template <typename Event>
static void ReportDailyReminder(const std::string &button) {
    Event event;
    event.itemID = button;
    event.categoryID = "DailyPageReminderTooltip";
    Services::Event()->Dispatch(event);
}

void IslandCanvasV2DailyButton::Bind() {
    IslandCanvasV2NavigatorButton::Bind();
    SecondTicker::Follow({this, &IslandCanvasV2DailyButton::OnSecond});
}

void IslandCanvasV2DailyButton::Unbind() {
    // The effect would otherwise go on after the button has stopped following the ticker.
    Sparkle(false);
    SecondTicker::Leave({this, &IslandCanvasV2DailyButton::OnSecond});
}

void IslandCanvasV2DailyButton::RefreshNotificationPipState() {
    const ServiceRef<IDailySpinnerManager> spinner;
    const ServiceRef<IDailySpinnerV2Manager> wheel;
    const ServiceRef<IDailyRewardService> calendar;
    // Each of the three services may be missing and then counts as having nothing to claim.
    const bool hasSpins = spinner && spinner->SpinnerEnabled() && spinner->IsValid() && spinner->DailySpins() > 0;
    const bool hasReward = calendar && calendar->IsEnabledForUser() && calendar->CanClaimReward();
    const bool hasFreeSpin = wheel && wheel->Enabled() && wheel->FreeSpinAvailable();
    // Without a connection, nothing of this can be claimed.
    const bool isDue = DailyReach::Current().IsGood() && (hasSpins || hasReward || hasFreeSpin);
    notificationPip->SetActive(isDue);
    ShowReminder(isDue);
    Sparkle(hasFreeSpin);
}

void IslandCanvasV2DailyButton::ShowReminder(bool isDue) {
    Sessions &sessions = ServiceRef<User>()->Sessions();
    // Read before SetActive changes it. A reminder that is already up is neither counted nor
    // reported again on the next refresh.
    const bool wasShown = reminderTooltipObject->IsActiveSelf();
    const bool reminds =
        isDue && sessions.TimesDailyPageReminderSeen() < mostDailyReminders &&
        TimeSince(sessions.LastDailyPageSeenDate(), DateTimeUtil::GetUnixTime()) > secondsBeforeDailyReminder;
    reminderTooltipObject->SetActive(reminds);
    if (!reminds || wasShown)
        return;
    sessions.SetTimesDailyPageReminderSeen(sessions.TimesDailyPageReminderSeen() + 1);
    ReportDailyReminder<AppItemShowedEvent>(Name());
}

void IslandCanvasV2DailyButton::Sparkle(bool does) const {
    // Acts only on a change, so that repeated refreshes don't call Play on a running effect.
    if (sparklePfx && does != sparklePfx->IsEmitting())
        does ? sparklePfx->Play() : sparklePfx->Stop();
}

void IslandCanvasV2DailyButton::SetNavButtonSelected(bool selected, bool animate) {
    IslandCanvasV2NavigatorButton::SetNavButtonSelected(selected, animate);
    if (!selected)
        return;
    // Must be asked before the tooltip is hidden below. A tap on the tab counts as a click on the
    // reminder only while the reminder is up.
    if (reminderTooltipObject->IsActiveSelf())
        ReportDailyReminder<AppItemClickedEvent>(Name());
    reminderTooltipObject->SetActive(false);
    // Starts the three days anew, during which ShowReminder stays quiet.
    ServiceRef<User>()->Sessions().SetLastDailyPageSeenDate(DateTimeUtil::GetUnixTime());
}

void IslandCanvasV2DailyPage::Describe(TypeDescription<IslandCanvasV2DailyPage> type) {
    using Self = IslandCanvasV2DailyPage;
    type.Base<NavigationPageCanvasView>()
        .Fields<&Self::dailyPageBadges, &Self::noContentMessage, &Self::noContentMessageText,
                &Self::noConnectionMessage, &Self::noConnectionMessageText, &Self::offerContainerComponent,
                &Self::scene>();
}
void IslandCanvasV2DailyButton::Describe(TypeDescription<IslandCanvasV2DailyButton> type) {
    using Self = IslandCanvasV2DailyButton;
    type.Base<IslandCanvasV2NavigatorButton>()
        .Fields<&Self::reminderTooltipObject, &Self::topUIContainer, &Self::sparklePfx>()
        .Methods<&Self::SetTopUIEnabled>();
}
DESCRIBED_TYPE(IslandCanvasV2DailyPage, "Tarrowby.IslandCanvasV2DailyPage")
DESCRIBED_TYPE(IslandCanvasV2DailyButton, "Tarrowby.IslandCanvasV2DailyButton")

}
