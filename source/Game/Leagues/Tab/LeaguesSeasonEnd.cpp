/*
 * Leads from the past season to the new one in a chain of steps, many of them started by a
 * callback. The past standings are synced and shown, rewards are claimed, the model starts the new
 * season, and a popup tells the tier. Then the old rows drop out of view, the new teams are
 * synced, and their rows rise into place. The player may leave during each wait, so steps check
 * the model or the bound flag again. CheckForNewSeason on the model lets the middle of the chain
 * run once.
 */
#include "Game/Leagues/Tab/LeaguesLeaderboardBindable.h"

#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/Popups/LeaguesPopupConfigs.h"
#include "Game/Leagues/Tab/LeaguesBindable.h"

#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/AddOnce.h"

// What the leagues' tab shows between two seasons: the rewards, the new tier, and how the rows are replaced.
namespace Tarrowby {

using Norvex::Services;

void LeaguesLeaderboardBindable::PrepNewSeason() {
    if (!DetectedNewSeason)
        return;
    Model()->SyncPreviousSeason(Delegate(this, &LeaguesLeaderboardBindable::OnSyncPrevSeasonComplete));
    SetupTier(Model()->LeaguesTier());
}

// Shows the end of the past season. If the player has left the tab, that waits for his next visit.
void LeaguesLeaderboardBindable::OnSyncPrevSeasonComplete() {
    // Leaving here keeps DetectedNewSeason set, which is what makes the next Setup begin again.
    if (!bound || !Tab()->IsOpen() || !Model())
        return;
    CleanUp();
    OnSyncRemoteToLocalDataComplete();
    // Has to run before the flag is cleared, because it does nothing without it.
    CheckNewSeason();
    DetectedNewSeason = false;
}

void LeaguesLeaderboardBindable::CheckNewSeason() {
    if (!DetectedNewSeason)
        return;
    if (!Model()->CanClaimRewards())
        return OnRewardFlowComplete();
    const Delegate onClaimed(this, &LeaguesLeaderboardBindable::CliamRewardsComplete);
    // Removing first keeps the callback from being registered twice when the tab is opened again
    // during a claim. The listener is in place before the check, so an immediate answer is not
    // missed.
    Model()->RemoveListenerRewardsClaim(onClaimed);
    Model()->AddListenerRewardsClaim(onClaimed);
    Model()->CheckForRewards();
}

void LeaguesLeaderboardBindable::CliamRewardsComplete() {
    if (!Model())
        return;
    Model()->RemoveListenerRewardsClaim(Delegate(this, &LeaguesLeaderboardBindable::CliamRewardsComplete));
    // If no rewards are shown, there is no closing to wait for, and the chain goes on directly.
    if (!ShowUnifiedRewards(Delegate(this, &LeaguesLeaderboardBindable::OnRewardFlowComplete)))
        OnRewardFlowComplete();
}

bool LeaguesLeaderboardBindable::ShowUnifiedRewards(Action onComplete) {
    return Model() && Model()->ShowUnifiedRewards(std::move(onComplete));
}

// Takes the new tier minus the previous one: 3 - 2 = 1 is a promotion, 2 - 3 = -1 a demotion, 0
// neither. A move of several tiers gets the same popup as a move of one.
static std::shared_ptr<LeaguesTierBasePopupConfig> PopupForMotion(int32_t tiers) {
    if (tiers >= 1)
        return std::make_shared<LeaguesTierPromotePopupConfig>();
    if (tiers < 0)
        return std::make_shared<LeaguesTierDemotePopupConfig>();
    return std::make_shared<LeaguesTierMaintainPopupConfig>();
}

void LeaguesLeaderboardBindable::OnRewardFlowComplete() {
    LeaguesModel *model = Model();
    // Continues only once for each season, as the tab may have been opened again while the rewards were shown.
    if (!model || !model->CheckForNewSeason())
        return;
    model->RefreshLives();
    // Fetched before the new season starts, because the popup tells the rank of the past one. The
    // shared pointer keeps the team alive even if the model lets go of it.
    const std::shared_ptr<LeaguesTeam> team = model->GetMyLeaguesTeam();
    model->StartNewSeason();
    // Without a team there is no result to tell, so the popup is left out.
    if (!team)
        return NewSeasonPopupClosed();

    const int32_t tier = model->LeaguesTier();
    const auto config = PopupForMotion(tier - model->PreviousTier());
    config->ID = model->Id();
    // A rank that is not a number becomes 0.
    config->rank = TryParse<int32_t>(team->Rank()).value_or(0);
    config->tier = tier;
    config->teamName = team->Name();
    if (const auto info = Tab()->CreateTierInfo(tier))
        config->tierName = info->tierName;
    AddOnce(model->EndCyclePopupClosed, {this, &LeaguesLeaderboardBindable::NewSeasonPopupClosed});
    // A popup that was shown reports through EndCyclePopupClosed. Only a skipped one continues
    // from here, so the next step does not run twice.
    const auto onEnd = [this](bool wasShown) {
        if (!wasShown)
            NewSeasonPopupClosed();
    };
    tierPopupWatch.Begin(config, {this, onEnd});
    Services::Popup()->SetNextPopup(config);
}

void LeaguesLeaderboardBindable::NewSeasonPopupClosed() {
    LeaguesModel *model = Model();
    if (!model)
        return;
    // After a skipped popup the listener is still registered, and would otherwise run this step
    // again at a later signal.
    model->EndCyclePopupClosed.Remove(Delegate(this, &LeaguesLeaderboardBindable::NewSeasonPopupClosed));
    model->ClearPrevSeasonFromStorage();
    SetupTier(model->LeaguesTier());
    OnNextFrame(&LeaguesLeaderboardBindable::TriggerLeaderboardTweenOut);
}

// --- The rows leave, and others arrive ---

int32_t LeaguesLeaderboardBindable::GetBottomVisibleItemIndex() const {
    // With rows of 100, a spacing of 10 and a view of 300, the sums are 110, 220 and 330, so the
    // result is 2, the row that is cut off. If all rows fit, it is the number of children, one
    // past the last index.
    float height = 0;
    for (int32_t i = 0; i < scrollContainer->ChildCount(); ++i) {
        height += static_cast<RectTransform *>(scrollContainer->Child(i))->Height() + _verticalLayoutGroup->Spacing();
        if (height > ViewHeight())
            return i;
    }
    return scrollContainer->ChildCount();
}

void LeaguesLeaderboardBindable::MoveItem(Transform &item, bool isLeaving, bool isSeen, Action onEnd) {
    const Vector3 place = item.LocalPosition();
    const Vector3 below = place - Vector3(0, ViewHeight(), 0);
    // Puts a new row out of sight, where it waits for its turn.
    if (!isLeaving)
        item.SetLocalPosition(below);
    Norvex::TweenEvents events{.onComplete = std::move(onEnd)};
    const Ref<Norvex::SoundDefinition> sound = isLeaving ? teamTweenOutSound : teamTweenInSound;
    if (isSeen && sound)
        events.onStart = [sound] { Services::Sound()->PlaySound(sound.Get(), 0.5f); };
    itemTweener->Activate(*itemTween, item, isLeaving ? place : below, isLeaving ? below : place, events);
    // Rows out of sight do not lengthen the wait. With a delay of 0.1, three visible rows start at
    // 0, 0.1 and 0.2.
    if (isSeen)
        itemTween->startDelay += itemAnimDelay;
}

void LeaguesLeaderboardBindable::TriggerLeaderboardTweenOut() {
    if (!bound)
        return;
    // Without rows no tween would report its end, so the next step is called directly.
    if (scrollContainer->ChildCount() == 0)
        return OnLeaderboardTweenOutComplete();
    scrollRect->SetEnabled(false);
    // An active layout group would compete with the tweens for the positions of the rows.
    _verticalLayoutGroup->SetEnabled(false);
    const int32_t bottom = GetBottomVisibleItemIndex();
    itemTween->startDelay = 0;
    // Goes from the bottom up, so the top row has the longest delay and its end stands for the end
    // of all.
    for (int32_t i = scrollContainer->ChildCount() - 1; i >= 0; --i)
        MoveItem(*scrollContainer->Child(i), true, i <= bottom,
                 i == 0 ? Delegate(this, &LeaguesLeaderboardBindable::OnLeaderboardTweenOutComplete) : Action());
}

void LeaguesLeaderboardBindable::OnLeaderboardTweenOutComplete() {
    CleanUp();
    if (Model())
        Model()->SyncRemoteToLocalData(Delegate(this, &LeaguesLeaderboardBindable::PrepForLeaderboardTweenIn));
}

void LeaguesLeaderboardBindable::PrepForLeaderboardTweenIn() {
    if (!bound || !Model())
        return;
    // Rows may have been added while the sync was running.
    CleanUp();
    SetupTeams();
    // Hides the new rows for the frame in which they stand in their final places, before they are
    // moved below the view.
    if (viewportCanvas)
        viewportCanvas->SetAlpha(0);
    OnNextFrame(&LeaguesLeaderboardBindable::TriggerLeaderboardTweenIn);
}

void LeaguesLeaderboardBindable::TriggerLeaderboardTweenIn() {
    // Comes before the return, so that an empty list does not leave the viewport transparent.
    if (viewportCanvas)
        viewportCanvas->SetAlpha(1);
    const int32_t count = scrollContainer->ChildCount();
    if (!bound || count == 0)
        return;
    scrollRect->SetEnabled(false);
    _verticalLayoutGroup->SetEnabled(false);
    const int32_t bottom = GetBottomVisibleItemIndex();
    itemTween->startDelay = 0;
    // Rows from bottom on share the last delay: with 5 rows and bottom 2, the delays are 0, 0.1,
    // 0.2, 0.2 and 0.2. The last row is thus among the last to arrive, and reports the end.
    for (int32_t i = 0; i < count; ++i)
        MoveItem(*scrollContainer->Child(i), false, i < bottom,
                 i == count - 1 ? Delegate(this, &LeaguesLeaderboardBindable::OnLeaderboardTweenInComplete) : Action());
}

void LeaguesLeaderboardBindable::OnLeaderboardTweenInComplete() {
    // Layout and scrolling return only when the rows are in place; the player's row is then looked
    // up a frame later.
    scrollRect->SetEnabled(true);
    _verticalLayoutGroup->SetEnabled(true);
    OnNextFrame(&LeaguesLeaderboardBindable::ScrollToMyTeam);
}

}
