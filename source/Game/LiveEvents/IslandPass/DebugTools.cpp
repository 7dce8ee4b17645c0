/*
 * Adds a debug page for the pass that can set the progress, claim or unclaim the tiers, and switch
 * the paid track on or off. The controls are usable only while a pass is found, and the button
 * actions also check that its quest is valid. Changes to progress and claims end with a badge
 * refresh.
 */
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Services/Services.h"
#include "GameServices/Client.h"
#include "GameServices/quest/DefaultQuestManager.h"

namespace Tarrowby {

using SeasonPass = BattlePassMainQuestModel;

static void ClaimAllUnlockedTiers(SeasonPass &pass) {
    if (!pass.IsQuestValid())
        return;
    // Tier 0 is included, so with tier 3 reached, four tiers are marked on both tracks.
    const int32_t current = pass.GetCurrentTier(true).tier;
    for (int32_t tier = 0; tier <= current; ++tier) {
        pass.MarkClaimReward(SeasonPass::REGULAR_TRACK_INDEX, tier);
        pass.MarkClaimReward(SeasonPass::DELUXE_TRACK_INDEX, tier);
    }
    pass.DoRefreshBadge();
}

static void UnClaimAllUnlockedTiers(SeasonPass &pass) {
    if (!pass.IsQuestValid())
        return;
    // The claims are cleared whichever quest manager is in use; the run is counted only if it is a
    // DefaultQuestManager.
    pass.ClearAllClaimedReward();
    // Lets the tiers pay again when they are claimed again.
    if (auto *quests = dynamic_cast<gs::quest::DefaultQuestManager *>(&Norvex::Services::Client()->QuestManager()))
        quests->CountRun(pass.Id());
    pass.DoRefreshBadge();
}

static void TogglePremium(SeasonPass &pass) {
    if (pass.IsQuestValid())
        pass.SetSeasonalPassToken(pass.PassUnlocked() ? 0 : 1);
}

CANVAS_TOOL(BattlePassDebugWidget) {
    const auto hasPass = [] { return FindFeature<SeasonPass>() != nullptr; };
    const auto pass = page.First<SeasonPass>();
    page.Text([=] { return hasPass() ? "" : "Quest inactive"; });
    page.Number(
        "Progress",
        [] {
            // Looked up afresh on each call, so no pointer to an earlier pass is kept; -1 stands
            // for no pass.
            const SeasonPass *found = FindFeature<SeasonPass>();
            return found ? found->SafeProgress() : -1;
        },
        [](int32_t progress) {
            SeasonPass *found = FindFeature<SeasonPass>();
            // The limit itself is allowed: with a maximum of 100, 100 is set and 101 is refused.
            if (!found || progress > found->MaxProgress())
                return false;
            found->SetSeasonalQuestItems(progress);
            found->DoRefreshBadge();
            return true;
        },
        {.from = 0, .usable = hasPass});
    const auto claims = pass.Row();
    claims.Button("Claim All Tiers", &ClaimAllUnlockedTiers, {.usable = hasPass});
    claims.Button("Unclaim All Tiers", &UnClaimAllUnlockedTiers, {.usable = hasPass});
    pass.Button("Toggle Premium", &TogglePremium,
                {.usable = hasPass, .then = AfterEdit::Refresh, .caption = [pass] {
                     return pass.Get() && pass.Get()->PassUnlocked() ? "Revert to Free" : "Unlock Premium";
                 }});
}

}
