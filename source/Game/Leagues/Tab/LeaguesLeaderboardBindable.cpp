/*
 * Builds the standings of a season and keeps the player's own row in view. Setup takes one of
 * three ways: the end of the past season, a sync if the kept teams are of another season, or the
 * rows at once. SetupTeams ranks the teams, finds where the zones end, and adds rows and lines
 * from the top down under scrollContainer. Their objects are also listed in destroyOnHide, through
 * which CleanUp removes them. The teams belong to the model, so the rows can be built again after
 * a CleanUp; the methods that build them expect a model to exist.
 */
#include "Game/Leagues/Tab/LeaguesLeaderboardBindable.h"

#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/LeaguesSwitches.h"
#include "Game/Leagues/Popups/LeaguesPopupConfigs.h"
#include "Game/Leagues/Tab/LeaguesBindable.h"
#include "Game/Leagues/Tab/LeaguesDividerItem.h"
#include "Game/Leagues/Tab/LeaguesTeamItem.h"
#include "Game/Teams/Guides/TeamsLeaguesFTUEUiController.h"
#include "Game/UI/Motion/Tweens.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Instantiate.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::Services;

// How many rows the guide to the leagues highlights to explain promotion.
static constexpr int32_t rowsInGuide = 3;

LeaguesBindable *LeaguesLeaderboardBindable::Tab() const { return GetComponent<LeaguesBindable>(); }
// Null if the tab is not on this object or has no model yet.
LeaguesModel *LeaguesLeaderboardBindable::Model() const { return Tab() ? Tab()->LeaguesModel() : nullptr; }

// --- Setup ---

void LeaguesLeaderboardBindable::OnCreated() {
    AbstractBindableComponent::OnCreated();
    if (timer)
        timer->Setup(Model());
    // Works on a clone because MoveItem changes the start delay, which must not alter the
    // prototype.
    if (itemTweener)
        itemTween = itemTweener->TweenPrototype()->Clone();
}

void LeaguesLeaderboardBindable::Bind() {
    bound = true;
    if (!timer)
        return;
    // The model may have been missing in OnCreated. The timer then gets it here, before it is
    // bound.
    if (!timer->HasValidModel() && Model())
        timer->Setup(Model());
    timer->Bind();
}

void LeaguesLeaderboardBindable::Unbind() {
    if (timer)
        timer->Unbind();
    CleanUp();
    // The steps that exchange the rows test this flag, so a callback that comes after the tab was
    // left builds and moves nothing.
    bound = false;
}

// Removes all rows, even while they are moving in or out.
void LeaguesLeaderboardBindable::CleanUp() {
    // Tweens stop before their rows are destroyed, so that none goes on moving a row that is gone.
    if (itemTweener)
        itemTweener->KillAll();
    teamItems.clear();
    teamDividerItems.clear();
    // The list is emptied before the first Destroy, so a second CleanUp finds nothing left to
    // destroy.
    for (const Ref<SceneObject> &item : std::exchange(destroyOnHide, {}))
        Destroy(item);
    // An exchange of rows that was cut short may have left the viewport transparent, and the
    // scroll view and the layout disabled. All three are restored here and below.
    if (viewportCanvas)
        viewportCanvas->SetAlpha(1);
    scrollRect->SetEnabled(true);
    _verticalLayoutGroup->SetEnabled(true);
}

void LeaguesLeaderboardBindable::OnNextFrame(void (LeaguesLeaderboardBindable::*step)()) {
    Services::Async()->OnNextFrame(Delegate(this, step));
}

void LeaguesLeaderboardBindable::Setup(bool) {
    if (!Model()) {
        Services::GetLogger<LeaguesLeaderboardBindable>().Error("LeaguesModel invalid!");
        return;
    }
    // The flag stays set until the past standings have been shown, so a player who leaves too
    // early comes this way again. Without a previous season the flag has no effect.
    if (DetectedNewSeason && Model()->HasPreviousSeason())
        return PrepNewSeason();
    // The teams are still those of the past season if the player left the tab before the new ones came.
    const LeaguesTeams &teams = Model()->leaguesTeams;
    // The first team stands for the whole list. With ENABLE_FTUE_TEAMS the test is skipped, as
    // TeamsOnShow then replaces the kept teams anyway. An empty list also goes on, to be filled
    // from storage.
    if (!LeaguesSwitches::Get().ENABLE_FTUE_TEAMS && !teams.empty() &&
        teams.front()->SeasonId() != Model()->SeasonId()) {
        // The tier is shown at once, while the rows wait for the sync and then move in.
        SetupTier(Model()->LeaguesTier());
        return Model()->SyncRemoteToLocalData(Delegate(this, &LeaguesLeaderboardBindable::PrepForLeaderboardTweenIn));
    }
    OnSyncRemoteToLocalDataComplete();
    // Scrolling reads the position of a row that has only just been added, so it is left to the
    // next frame.
    OnNextFrame(&LeaguesLeaderboardBindable::ScrollToMyTeam);
}

void LeaguesLeaderboardBindable::OnSyncRemoteToLocalDataComplete() {
    SetupTier(Model()->LeaguesTier());
    SetupTeams();
}

void LeaguesLeaderboardBindable::SetupTier(int32_t tier) {
    const std::optional<LeaguesBindable::TierInfo> info = Tab()->CreateTierInfo(tier);
    // A tier that is not configured leaves the name, rank and colours as they were.
    if (!info)
        return Console::Log("LeaguesLeaderboardBindable.Setup invalid tier: " + ToText(tier));
    for (const auto &[label, text] : {std::pair(tierName, info->tierName), std::pair(tierRank, info->tierRank)}) {
        if (!label)
            continue;
        label->SetText(text);
        label->SetSharedMaterial(info->tierFontMaterial.Get());
    }
    for (const Ref<Image> &image : {tierIcon, tierBacking})
        if (image)
            image->SetColor(info->tierColor);
}

// --- The rows ---

LeaguesTeams LeaguesLeaderboardBindable::AttemptLoadTeamsFromStorage() {
    LeaguesModel *model = Model();
    if (!model)
        return {};
    const std::string season = model->SeasonId();
    // Storage is read only while the model has no teams and the season is known. The caller gets a
    // copy of the list, but the teams in it are shared with the model.
    if (!model->leaguesTeams.empty() || season.empty())
        return model->leaguesTeams;
    std::vector<std::string> stored;
    if (const Dictionary teams =
            Norvex::UntypedDictionaryHelper::GetSubDictionary(model->LeaguesSeasonsDataDict(), season, false))
        for (const auto &[id, record] : teams)
            if (record.IsDictionary())
                stored.emplace_back(id);
    // The ids were gathered first, so that the dictionary is not being walked while teams are
    // created and read from storage.
    for (const std::string &id : stored) {
        const auto team = model->CreateLeaguesTeam(season, id, Dictionary());
        team->UpdateLocalDataFromStorage();
        model->leaguesTeams.push_back(team);
    }
    // Names and icons may be missing if the game was closed, or the model replaced, before they came.
    model->FetchMissingIdentities();
    return model->leaguesTeams;
}

// Returns the teams with their ranks, the best first. Equal scores share a rank, and no rank is left out.
LeaguesTeams LeaguesLeaderboardBindable::TeamsOnShow() {
    LeaguesModel &model = *Model();
    LeaguesTeams teams = AttemptLoadTeamsFromStorage();
    model.ClearSeasonFromStorage("ftue");
    if (LeaguesSwitches::Get().ENABLE_FTUE_TEAMS) {
        // Empties only the copy; the model's own list stays.
        teams.clear();
        model.GenerateFtueTeams(teams);
    } else {
        model.GenerateSimulatedTeams(teams);
    }
    LeaguesModel::SortByScore(teams);
    // Ranks rise by one at each change of score: 90, 70, 70 and 50 give 1, 2, 2 and 3. This needs
    // the sorted order.
    int32_t rank = 1;
    for (size_t i = 0; i < teams.size(); ++i) {
        if (i > 0 && teams[i]->Score() != teams[i - 1]->Score())
            ++rank;
        teams[i]->SetRank(ToText(rank));
    }
    return teams;
}

// In a middle tier with a lastRank of 10, 3 promoted and 2 demoted, promoteAfter is 3 and
// demoteAfter is max(3, 8) = 8, so ranks 9 and 10 are demoted.
LeaguesLeaderboardBindable::Limits LeaguesLeaderboardBindable::FindLimits(int32_t lastRank) const {
    const LeaguesModel &model = *Model();
    // The guide may run before the service has told how many teams are promoted. It then uses a number of its own.
    const bool isExample = LeaguesSwitches::Get().ENABLE_FTUE_TEAMS && model.PromoteSize() < 0;
    const int32_t promoted = isExample ? rowsInGuide : std::max(model.PromoteSize(), 0);
    const int32_t demoted = model.DemoteSize();
    Limits limits;
    // The highest configured tier has no promotion and tier 0 no demotion; the limit then stays
    // -1.
    if (model.LeaguesTier() + 1 < int32_t(model.LeaguesTiersConfigData().Count()))
        limits.promoteAfter = promoted;
    // The larger number keeps the zones from overlapping in a small group: with a lastRank of 4, 3
    // promoted and 2 demoted, max(3, 2) leaves only rank 4 to be demoted.
    if (model.LeaguesTier() != 0)
        limits.demoteAfter = std::max(promoted, demoted < 0 ? 0 : lastRank - demoted);
    return limits;
}

void LeaguesLeaderboardBindable::SetupTeams() {
    const LeaguesTeams teams = TeamsOnShow();
    if (listLooks)
        listLooks->Show(teams.empty() ? "empty" : "filled");
    // Only the references are dropped. The objects of earlier rows remain until CleanUp, which has
    // to run before a list on show is built again.
    teamItems.clear();
    teamDividerItems.clear();
    // The teams are sorted, so the last one has the greatest rank. An empty list has no rank to
    // parse and counts as 1.
    const auto [promoteAfter, demoteAfter] = FindLimits(teams.empty() ? 1 : Parse<int32_t>(teams.back()->Rank()));
    // The zone only moves forward, from promotion to maintaining to demotion. Each change adds its
    // line before the first row of the next zone.
    int32_t zone = promoteAfter > 0 ? LeaguesTeam::ZONE_PROMOTE : LeaguesTeam::ZONE_MAINTAIN;
    const auto leavePromotion = [&] {
        CreatePromoteDivider();
        zone = LeaguesTeam::ZONE_MAINTAIN;
    };
    const auto enterDemotion = [&] {
        CreateDemoteDivider();
        zone = LeaguesTeam::ZONE_DEMOTE;
    };
    const auto add = [&](const std::shared_ptr<LeaguesTeam> &team) {
        team->MotionZone = zone;
        AddRow(*team);
    };

    // Teams without points are demoted, whatever their rank.
    const auto firstIdle = std::ranges::find(teams, 0, [](const auto &team) { return team->Score(); });
    // Limits count ranks and not teams: with promoteAfter 3, the ranks 1, 2, 2, 3 are four
    // promoted teams. If both limits are 3, rank 4 passes both tests and gets both lines above it.
    for (auto team = teams.begin(); team != firstIdle; ++team) {
        const int32_t rank = Parse<int32_t>((*team)->Rank());
        if (zone == LeaguesTeam::ZONE_PROMOTE && rank > promoteAfter)
            leavePromotion();
        if (zone == LeaguesTeam::ZONE_MAINTAIN && demoteAfter >= 1 && rank > demoteAfter)
            enterDemotion();
        add(*team);
    }
    // If every team with points is promoted, the loop never reached the end of the zone, so its
    // line is added here.
    if (zone == LeaguesTeam::ZONE_PROMOTE && firstIdle != teams.begin())
        leavePromotion();
    // Where there is no demotion, teams without points get no line and stay in the zone reached so
    // far.
    if (firstIdle != teams.end() && zone != LeaguesTeam::ZONE_DEMOTE && demoteAfter >= 1)
        enterDemotion();
    std::for_each(firstIdle, teams.end(), add);
    // The guide points at rows and lines, so they must exist by now.
    if (LeaguesSwitches::Get().ENABLE_FTUE_TEAMS)
        RegisterGuideImages();
}

// Registers what the guide points at: the ribbon of the first row, the rows that are promoted with the line below them,
// and the tier.
void LeaguesLeaderboardBindable::RegisterGuideImages() {
    using Guide = TeamsLeaguesFTUEUiController;
    const ClubsBindable *hub = Tab()->ClubsBindable();
    Guide *guide = hub ? hub->GetComponent<Guide>() : nullptr;
    if (!guide)
        return;
    if (!teamItems.empty())
        guide->AddFtueCutoutImage(Guide::IMG_RIBBON, teamItems.front()->RibbonBgImg());
    for (size_t i = 0; i < std::min<size_t>(teamItems.size(), rowsInGuide); ++i)
        guide->AddFtueCutoutImage(Guide::IMG_ADVANCEMENT, teamItems[i]->TeamBgImg());
    // Zones are added from the top, so the promotion line is the first one whenever it exists.
    if (!teamDividerItems.empty())
        guide->AddFtueCutoutImage(Guide::IMG_ADVANCEMENT, teamDividerItems.front()->ImageBacking());
    guide->AddFtueCutoutImage(Guide::IMG_BENEFIT, tierBacking.Get());
}

void LeaguesLeaderboardBindable::AddRow(const LeaguesTeam &team) {
    LeaguesTeamItem *item = Instantiate(teamTemplate, scrollContainer.Get());
    item->Initialize(LeaguesBindable::LeaguesServiceWrapper()->TeamId(), Model()->LeaguesTier(), &team, Tab(),
                     rewardToolTipContainer.Get(), genericRewardTooltip.Get());
    // One list is for finding a team's row, the other for destroying its object. A row missing
    // from the second would outlive CleanUp.
    teamItems.emplace_back(item);
    destroyOnHide.emplace_back(item->Host());
}

void LeaguesLeaderboardBindable::ShowIdentity(const LeaguesTeam &team) const {
    for (const Ref<LeaguesTeamItem> &item : teamItems)
        if (item && item->ClubID() == team.ID())
            item->ShowIdentity(team);
}

void LeaguesLeaderboardBindable::AddDivider(const Ref<LeaguesDividerItem> &from) {
    LeaguesDividerItem *divider = Instantiate(from, scrollContainer.Get());
    divider->Initialize("");
    teamDividerItems.emplace_back(divider);
    destroyOnHide.emplace_back(divider->Host());
}
void LeaguesLeaderboardBindable::CreatePromoteDivider() { AddDivider(promotionTemplate); }
void LeaguesLeaderboardBindable::CreateDemoteDivider() { AddDivider(demotionTemplate); }

float LeaguesLeaderboardBindable::ViewHeight() const { return scrollRect->Viewport()->Height(); }

// Scrolls the team's row to the middle of the view, if the row is below the middle.
void LeaguesLeaderboardBindable::ScrollToMyTeam() {
    const std::string own = LeaguesBindable::LeaguesServiceWrapper()->TeamId();
    // Rows lie at negative y, so the negated value is the distance from the top. Without a row of
    // the player's team it stays 0, and the list is not scrolled.
    float depth = 0;
    for (const Ref<LeaguesTeamItem> &item : teamItems)
        if (item && item->ClubID() == own)
            depth = -item->GetTransform()->LocalPosition().y;
    const float middle = ViewHeight() * 0.5f;
    if (depth < middle)
        return;
    // Stops at the end of the list, or at 0 if the list is shorter than the view. With a view of
    // 600, a list of 1500 and a bottom padding of 20, furthest is 880; a row at depth 900 then
    // scrolls to 900 - 300 = 600.
    const float furthest =
        std::max(scrollContainer->Height() - ViewHeight() - float(_verticalLayoutGroup->Padding().bottom), 0.f);
    // Ends an earlier scroll, so that two routines do not pull the list to different places.
    scrolling.Stop();
    scrolling = StartRoutine(
        Tweens::EaseOutScrollToVertical(*scrollRect, std::min(depth - middle, furthest), teamScrollDuration));
}

void LeaguesLeaderboardBindable::OnLateUpdate() {
    // The new height is stored even when no scroll follows. A change during the exchange of rows
    // is therefore not noticed again here, but the scroll at the end of the exchange covers it.
    const float height = ViewHeight();
    // Keeps the player's team in view when the height changes. While the rows are exchanged, the scroll view is
    // disabled.
    if (std::exchange(lastHeight, height) != height && !teamItems.empty() && scrollRect->IsEnabled())
        ScrollToMyTeam();
}

// --- Buttons ---

void LeaguesLeaderboardBindable::TriggerEndMessagePromoteMessage() {
    // Once the season's time is up there are no days left to tell, so no message appears.
    if (!Model() || Model()->TimeLeft() <= 0)
        return;
    const std::string days = Norvex::TimeFormat::MillisecondsToJustDays(Model()->TimeLeft());
    Tab()->ShowMessage(Services::Translation()->Translate(endTimerPromoteMsgKey, days), promoteMsgDuration);
}

void LeaguesLeaderboardBindable::TriggerBenefitPopupShow() {
    if (!Model())
        return;
    const auto config = std::make_shared<LeaguesTierBenefitsPopupConfig>();
    config->ID = Model()->Id();
    Services::Popup()->SetNextPopup(config);
}

Transform *LeaguesLeaderboardBindable::GetTierIconTweenDestination() const {
    return tierIcon ? tierIcon->GetTransform() : nullptr;
}

void LeaguesLeaderboardBindable::Describe(TypeDescription<LeaguesLeaderboardBindable> type) {
    using Self = LeaguesLeaderboardBindable;
    // Holds the fields set from outside and the handlers of the two buttons. Running state such as
    // the rows and the cloned tween is left out, as it is made anew at run time.
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::tierName, &Self::tierRank, &Self::tierIcon, &Self::tierBacking, &Self::teamTemplate,
                &Self::promotionTemplate, &Self::demotionTemplate, &Self::viewportCanvas, &Self::scrollContainer,
                &Self::scrollRect, &Self::listLooks, &Self::_verticalLayoutGroup, &Self::itemTweener,
                &Self::itemAnimDelay, &Self::teamScrollDuration, &Self::teamTweenOutSound, &Self::teamTweenInSound,
                &Self::timer, &Self::endTimerPromoteMsgKey, &Self::promoteMsgDuration, &Self::rewardToolTipContainer,
                &Self::genericRewardTooltip, &Self::tierContainerAnimComponent>()
        .Methods<&Self::TriggerEndMessagePromoteMessage, &Self::TriggerBenefitPopupShow>();
}
DESCRIBED_TYPE(LeaguesLeaderboardBindable, "Tarrowby.LeaguesLeaderboardBindable")

}
