/*
 * Connects the leagues' tab with its model, its standings and the clubs' screen around it. On
 * creation it registers itself with the model, or does so later when an achievement event brings
 * one. Opening the tab checks the level, triggers the animator and sets up the standings anew,
 * while a season update does the same for an open tab and otherwise sets the notification pip.
 * CreateTierInfo turns the config of a tier into the names, colours and rewards that the benefits
 * list shows. Messages are passed on to the clubs' screen, and are dropped if there is none.
 */
#include "Game/Leagues/Tab/LeaguesBindable.h"

#include "Game/Achievements/AchievementEvents.h"
#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/LeaguesSwitches.h"
#include "Game/Leagues/Tab/LeaguesLeaderboardBindable.h"
#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/ClubsServiceWrapper.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// The name of the tab's parent object. Analytics get it as the place of each click in the tab.
static constinit ProcessWide<std::string> leaguesRootTemplateName;

// --- The model and other components ---

LeaguesModel *LeaguesBindable::LeaguesModel() const {
    // The search is repeated on each call until a model is found, since the tab can exist before
    // it.
    if (!leaguesModel)
        leaguesModel = FindFirstAchievement<Tarrowby::LeaguesModel>();
    return leaguesModel.Get();
}

LeaguesLeaderboardBindable *LeaguesBindable::LeaguesLeaderboardBindable() const {
    return GetComponent<Tarrowby::LeaguesLeaderboardBindable>();
}

ClubsBindable *LeaguesBindable::ClubsBindable() const {
    return clubsComponents ? clubsComponents->GetComponent<Tarrowby::ClubsBindable>() : nullptr;
}

// Follows the model, which may be created later or replaced.
void LeaguesBindable::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // An object without a parent reports its own name instead.
    const Transform *parent = GetTransform()->Parent();
    leaguesRootTemplateName.Get() = parent ? parent->Name() : Name();
    if (Tarrowby::LeaguesModel *model = LeaguesModel())
        model->SetLeaguesBindable(this);
    const auto events = Services::Event();
    events->AddEventHandler<AchievementCreatedEvent>(this, &LeaguesBindable::OnAchievementEvent);
    events->AddEventHandler<AchievementUpdatedEvent>(this, &LeaguesBindable::OnAchievementEvent);
}

void LeaguesBindable::OnAchievementEvent(AbstractAchievementEvent &event) {
    const auto model = dynamic_cast<Tarrowby::LeaguesModel *>(event.Model.get());
    // A model that already has a tab keeps it, so repeated update events change nothing.
    if (model && !model->LeaguesBindable())
        model->SetLeaguesBindable(this);
}

void LeaguesBindable::Bind() {
    ShowPip(LeaguesModel() && LeaguesModel()->HasNews());
    // Removes the handler first, so that it is registered once even if Bind runs twice in a row.
    Unbind();
    LeaguesServiceWrapper()->OnSeasonUpdated.Add(Delegate(this, &LeaguesBindable::OnSeasonsUpdated));
}

void LeaguesBindable::Unbind() {
    LeaguesServiceWrapper()->OnSeasonUpdated.Remove(Delegate(this, &LeaguesBindable::OnSeasonsUpdated));
}

void LeaguesBindable::ShowPip(bool show) {
    if (tabNotificationPip)
        tabNotificationPip->SetActive(show);
}

// --- Opening the tab ---

void LeaguesBindable::OnShowLeaguesTabClicked(bool showPostJoinTabs) {
    Tarrowby::ClubsBindable *hub = ClubsBindable();
    // The clubs' screen hears of this before the checks, so also when the tab then stays closed.
    if (hub)
        hub->RaiseAboutToShowLeagues();
    Tarrowby::LeaguesModel *model = LeaguesModel();
    if (!model)
        return;
    // Below the minimum level the click ends with a message that names this level. Neither the
    // animator nor the pip has been touched by then.
    if (!model->CanEnter())
        return ShowMessage(Services::Translation()->Translate(minLevelLocalizationKey, model->MinLevel()), 3);

    if (hub)
        hub->ShowPostJoinTabs(showPostJoinTabs);
    SetAnimatorTrigger("League_Show");
    if (Tarrowby::LeaguesLeaderboardBindable *standings = LeaguesLeaderboardBindable()) {
        // While the guide shows its example teams, the end of the past season isn't shown yet.
        standings->DetectedNewSeason = model->CheckForNewSeason() && !LeaguesSwitches::Get().ENABLE_FTUE_TEAMS;
        // The flag must be set before Setup runs. CleanUp comes first so that the standings are
        // set up anew even if they were shown before.
        standings->CleanUp();
        standings->Setup(false);
    }
    // Opening the tab counts as having seen the news.
    ShowPip(false);
    ServiceRef<ClubsServiceWrapper>()->UpdateNotificationPip();
    if (hub)
        hub->OnShowLeaguesTabClicked();
}

void LeaguesBindable::OnSeasonsUpdated() {
    const bool isNew = LeaguesModel() && LeaguesModel()->CheckForNewSeason();
    Tarrowby::LeaguesLeaderboardBindable *standings = LeaguesLeaderboardBindable();
    // An open tab shows the new season directly and needs no pip.
    if (standings && isNew && IsOnLeagueTab() && !LeaguesSwitches::Get().ENABLE_FTUE_TEAMS) {
        standings->DetectedNewSeason = true;
        standings->CleanUp();
        return standings->Setup(false);
    }
    // If isNew is true there is a model, so the second call can't give null. A season that isn't
    // new turns the pip off, and so does a level that is too low.
    ShowPip(isNew && LeaguesModel()->CanEnter());
    ServiceRef<ClubsServiceWrapper>()->UpdateNotificationPip();
}

// --- Messages and animator ---

void LeaguesBindable::ShowMessage(std::string_view message, float duration) {
    if (Tarrowby::ClubsBindable *hub = ClubsBindable())
        hub->ShowMessage(message, duration, false);
}
void LeaguesBindable::ShowOverlayMessage(std::string_view message, float duration) {
    if (Tarrowby::ClubsBindable *hub = ClubsBindable())
        hub->ShowOverlayMessage(message, duration);
}
void LeaguesBindable::CancelMessage() {
    if (Tarrowby::ClubsBindable *hub = ClubsBindable())
        hub->CancelMessage();
}

bool LeaguesBindable::IsAnimatorStateName(std::string_view name) const {
    return animator && animator->CurrentState().name == name;
}
bool LeaguesBindable::IsOpen() const {
    // The trigger may be set while the animator hasn't acted on it yet. Counting it makes the tab
    // open from the moment OnShowLeaguesTabClicked sets it.
    return IsOnLeagueTab() || (animator && std::ranges::count(animator->PendingTriggers(), "League_Show") > 0);
}
void LeaguesBindable::SetAnimatorTrigger(std::string_view trigger) {
    if (animator)
        animator->SetTrigger(trigger);
}
void LeaguesBindable::AnimatorReset() {
    if (animator)
        animator->Rebind();
}

// --- Tiers ---

std::optional<LeaguesBindable::TierInfo> LeaguesBindable::CreateTierInfo(int32_t tier) const {
    // The config is keyed by the tier's number as text, so tier 3 is found under "3". Without a
    // model, or if the entry is no dictionary, there is no info, and Build skips the tier.
    const Value *found = LeaguesModel() ? LeaguesModel()->LeaguesTiersConfigData().Find(ToText(tier)) : nullptr;
    if (!found || !found->IsDictionary())
        return std::nullopt;
    const Dictionary entry = found->AsDictionary();
    TierInfo info;
    // The two lists may differ in length. A tier beyond the colours keeps the default colour and
    // material, and one beyond the materials gets just its colour.
    if (tier >= 0 && tier < std::ssize(tierColors)) {
        info.tierColor = tierColors[tier];
        if (tier < std::ssize(tierFontMaterials))
            info.tierFontMaterial = tierFontMaterials[tier];
    }
    // A missing rank reads as 0 and leaves the text empty, as does any rank below 1.
    if (const int32_t rank = Norvex::UntypedDictionaryHelper::Get<int32_t>(entry, "r", 0); rank >= 1)
        info.tierRank = ToText(rank);
    // Needs the rank from the step before. A short name of Gold with rank 2 gives "Gold 2" and
    // "LEAGUE_GOLD2", and without a rank "Gold" and "LEAGUE_GOLD".
    if (const Value *key = entry.Find("n")) {
        info.tierShortName = Services::Translation()->Translate(key->IsText() ? key->AsText() : "");
        info.tierName = info.tierShortName + (info.tierRank.empty() ? "" : " " + info.tierRank);
        info.tierRewardSource = ToUpper("league_" + info.tierShortName + info.tierRank);
    }
    if (const Value *rewards = entry.Find("rw"); rewards && rewards->IsDictionary())
        for (const auto &[number, reward] : rewards->AsDictionary()) {
            // An entry that is no dictionary becomes an empty one, so it fails the check below and
            // is skipped like a reward that lacks its name or amount.
            const Dictionary values = reward.IsDictionary() ? reward.AsDictionary() : Dictionary();
            if (values.Has("n") && values.Has("v"))
                info.tierRewards.push_back({Norvex::UntypedDictionaryHelper::Get<std::string>(values, "n", ""),
                                            int32_t(Norvex::UntypedDictionaryHelper::Get<int64_t>(values, "v", 0))});
        }
    return info;
}

LeaguesTeams LeaguesBindable::AttemptLoadTeamsFromStorage() {
    Tarrowby::LeaguesLeaderboardBindable *standings = LeaguesLeaderboardBindable();
    // Without standings the result is an empty set of teams, so callers need no check for null.
    return standings ? standings->AttemptLoadTeamsFromStorage() : LeaguesTeams();
}

void LeaguesBindable::OnAdHocButtonClickedForTracking(const Button &button) {
    Norvex::AppItemClickedEvent event;
    // OnCreated stores this name. It is shared by the whole process, so the tab created last
    // determines it.
    event.itemID = leaguesRootTemplateName.Get();
    event.Identifier = Norvex::ClickIdentifierOf(button);
    Services::Event()->Dispatch(event);
}

void LeaguesBindable::Describe(TypeDescription<LeaguesBindable> type) {
    // The model is not among the fields, because LeaguesModel() looks it up when it is first
    // needed.
    type.Base<AbstractBindableComponent>()
        .Fields<&LeaguesBindable::animator, &LeaguesBindable::clubsComponents, &LeaguesBindable::tierColors,
                &LeaguesBindable::tierFontMaterials, &LeaguesBindable::minLevelLocalizationKey,
                &LeaguesBindable::tabNotificationPip>()
        .Methods<&LeaguesBindable::StartClubsWithLeaguesTab, &LeaguesBindable::OnShowLeaguesTabClicked>();
}
DESCRIBED_TYPE(LeaguesBindable, "Tarrowby.LeaguesBindable")

}
