/*
 * Fills the popup that introduces the teams, notes that it was shown, and leads on when it closes.
 * XClose and Continue each put their own action in the configuration and close the popup; both
 * actions end in TellThatTeamsPromptClosed, which says whether to scroll to the teams.
 */
#include "Game/Teams/TeamsFTUEPopup.h"

#include "Game/Events/MapEvents.h"
#include "Game/Events/PageEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/User.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/EventService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

bool TeamsFTUEPopup::Setup() {
    LabelTextUtility::SetKeyOrTemplate(bannerText, Config().title);
    LabelTextUtility::SetKeyOrTemplate(mainText, Config().mainText);
    LabelTextUtility::SetKeyOrTemplate(affirmativeText, Config().affirmativeText);
    // The time and the count are what TeamsFtueSequencedPopupValidator reads to space out and
    // limit the showings. Without the record the popup still opens, uncounted.
    if (const Teams *teams = Norvex::ServiceRef<User>()->GetComponent<Teams>()) {
        teams->SetFTUELastShownTs(Norvex::DateTimeUtil::GetUnixTimeInMilliseconds());
        teams->SetFTUESurfaceCount(teams->FTUESurfaceCount() + 1);
    }
    // Uses the page id that is asked for on closing, so loading can begin while the popup is still
    // open.
    MakeMapPage::LoadAhead("teams");
    return true;
}

void TeamsFTUEPopup::XClose() {
    // Has to be set before Close, and replaces the close actions given earlier.
    Config().closeActions = {Action(&TeamsFTUEPopup::DispatchFtueCloseEvent)};
    Close();
}

void TeamsFTUEPopup::Continue() {
    Config().closeActions = {Action(&TeamsFTUEPopup::ScrollToTeamsPage)};
    Close();
}

// Has the teams' page created, if there is none yet, and tells its guide that the popup has closed.
static void TellThatTeamsPromptClosed(bool shouldScroll) {
    MakeMapPage guide;
    guide.PageId = "teams";
    // Dispatched before the close event, so that a page made for it is there to hear that event.
    Services::Event()->Dispatch(guide);
    TeamsFTUEPopupCloseEvent event;
    event.ShouldScrollToTeams = shouldScroll;
    Services::Event()->Dispatch(event);
}

void TeamsFTUEPopup::ScrollToTeamsPage() {
    Services::Event()->Dispatch<CancelRequestPreLevelPopup>();
    RequestIslandCanvasScrollToPage request;
    request.PageId = "teams";
    Services::Event()->Dispatch(request);
    TellThatTeamsPromptClosed(true);
}

void TeamsFTUEPopup::DispatchFtueCloseEvent() { TellThatTeamsPromptClosed(false); }

void TeamsFTUEPopupConfig::Describe(TypeDescription<TeamsFTUEPopupConfig> type) {
    type.Base<Norvex::GenericPopupConfig>();
}
void TeamsFTUEPopup::Describe(TypeDescription<TeamsFTUEPopup> type) {
    type.Base<BasePopup>()
        .Fields<&TeamsFTUEPopup::bannerText, &TeamsFTUEPopup::mainText, &TeamsFTUEPopup::affirmativeText>()
        .Methods<&TeamsFTUEPopup::XClose, &TeamsFTUEPopup::Continue>();
}
DESCRIBED_TYPE(TeamsFTUEPopupConfig, "Tarrowby.TeamsFTUEPopupConfig")
DESCRIBED_TYPE(TeamsFTUEPopup, "Tarrowby.TeamsFTUEPopup")

}
