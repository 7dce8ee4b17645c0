/*
 * Shows the teams' page beside the map and keeps the pip of its tab up to date. A drag makes the
 * content visible through ScrollTowardView; ScrollIntoView then marks the page as chosen and binds
 * teamsDriver, and ScrolledOutOfView undoes both. OnScrollEnd hides the content again if the page
 * wasn't the one chosen. The tab works apart from the page: between Bind and Unbind it listens to
 * the clubs service and works out its pip anew on each notice.
 */
#include "Game/Teams/TeamsPage.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Events/MapEvents.h"
#include "Game/Leagues/ILeaguesModel.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/User.h"
#include "Game/Teams/ClubsServiceWrapper.h"
#include "Game/Teams/IClubsService.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- The page ---

void IslandCanvasV2TeamsPage::OnCreated() {
    NavigationPageCanvasView::OnCreated();
    const auto scroller = GetComponentInParent<PaginatedNavigationScroller>(true);
    // Without a scroller there is no end of a scroll to wait for, so the content is left as it is.
    if (!scroller || !views)
        return;
    views->SetActive(false);
    scroller->OnScrollEnd.Add(Delegate(this, &IslandCanvasV2TeamsPage::OnScrollEnd));
}

void IslandCanvasV2TeamsPage::OnScrollEnd(int, int) { views->SetActive(isChosen); }

void IslandCanvasV2TeamsPage::ScrollIntoView(const NavigationContext &) {
    // Requests for the club user usually wait until the map has been entered. A newcomer can come here before that, so
    // they are allowed now.
    if (const ServiceRef<ClubsServiceWrapper> teams; teams)
        teams->ErrorGetUserTooEarly = false;
    // Counts as a drag already reported: a following ScrollTowardView(3) dispatches nothing, while
    // ScrollTowardView(2) sends an event with Context 2.
    previousScrollTowardContext = TeamsContext;
    isChosen = true;
    if (views)
        views->SetActive(true);
    if (teamsDriver)
        teamsDriver->Bind();
}

void IslandCanvasV2TeamsPage::ScrolledOutOfView() {
    isChosen = false;
    if (teamsDriver)
        teamsDriver->Unbind();
    // Forgets the last drag, so that the next one is reported even if it goes the same way.
    previousScrollTowardContext = -1;
}

void IslandCanvasV2TeamsPage::ScrollTowardView(int index) {
    if (views)
        views->SetActive(true);
    // Stores the new index and compares the old one, so a drag that calls this repeatedly sends
    // one event until its target changes.
    if (std::exchange(previousScrollTowardContext, index) == index)
        return;
    MapHudNavDragTowardContext event;
    event.Context = index;
    Services::Event()->Dispatch(event);
}

// --- The tab ---

static bool IsMemberOfATeam() {
    const ClubsConfig &config = *Services::Config()->Get<ClubsConfig>();
    const ServiceRef<User> user;
    // A missing club id counts like an empty one. While the feature is off or coming soon, or
    // below minLevel, even a player with a club id isn't treated as a member.
    return config.Enabled() && !config.comingSoon && user->UnlockedLevel() >= config.minLevel &&
           !user->GetComponent<Teams>()->ClubId().value_or("").empty();
}

static bool HasTeamNews() {
    const auto leagues = FindFirstAchievement<ILeaguesModel>();
    const ServiceRef<IClubsService> clubs;
    return (leagues && leagues->HasNews()) || (clubs && clubs->ChatNotifications() > 0);
}

void IslandCanvasV2TeamsButton::Bind() {
    // Takes away an earlier registration first, so that binding twice doesn't add the handler
    // twice.
    Unbind();
    Services::Event()->Dispatch<MapHudNavButtonTeamsBindEvent>();
    IslandCanvasV2NavigatorButton::Bind();
    if (const ServiceRef<IClubsService> clubs; clubs)
        clubs->OnNotificationPipUpdate.Add(Delegate(this, &IslandCanvasV2TeamsButton::RefreshNotificationPipState));
}

void IslandCanvasV2TeamsButton::Unbind() {
    if (const ServiceRef<IClubsService> clubs; clubs)
        clubs->OnNotificationPipUpdate.Remove(Delegate(this, &IslandCanvasV2TeamsButton::RefreshNotificationPipState));
}

void IslandCanvasV2TeamsButton::RefreshNotificationPipState() {
    notificationPip->SetActive(IsMemberOfATeam() && HasTeamNews());
}

void IslandCanvasV2TeamsPage::Describe(TypeDescription<IslandCanvasV2TeamsPage> type) {
    type.Base<NavigationPageCanvasView>()
        .Fields<&IslandCanvasV2TeamsPage::teamsDriver, &IslandCanvasV2TeamsPage::views>();
}
void TeamsComponentBinder::Describe(TypeDescription<TeamsComponentBinder> type) {
    type.Base<AbstractComponentBinder>();
}
void IslandCanvasV2TeamsButton::Describe(TypeDescription<IslandCanvasV2TeamsButton> type) {
    type.Base<IslandCanvasV2NavigatorButton>();
}
DESCRIBED_TYPE(IslandCanvasV2TeamsPage, "Tarrowby.IslandCanvasV2TeamsPage")
DESCRIBED_TYPE(TeamsComponentBinder, "Tarrowby.TeamsComponentBinder")
DESCRIBED_TYPE(IslandCanvasV2TeamsButton, "Tarrowby.IslandCanvasV2TeamsButton")

}
