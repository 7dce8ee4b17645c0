/*
 * Builds a page of the debug menu for the first stamp card event it finds. One box shows the
 * progress of the game, where the round is the number that can be edited. The other feeds invented
 * wins or spending into the card's own calculations and shows the size and rewards that result.
 */
#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Foundation/Text.h"

namespace Tarrowby {

DESCRIBED_ENUM(StampCardEventState, "Tarrowby.StampCardEventState", {"PreGame", StampCardEventState::PreGame},
               {"InGame", StampCardEventState::InGame}, {"Complete", StampCardEventState::Complete},
               {"Default", StampCardEventState::Default})

static std::string GetRewardsStrings(const StampCardEventGemModel &card) {
    std::vector<std::string> rewards;
    // A reward with the key "Coins" and quantity 50 on spot 3 reads "[3]Coins(50)". Entries are
    // joined with commas.
    for (const auto &[spot, reward] : card.RewardMap())
        rewards.push_back(Format("[{0}]{1}({2})", spot, reward.Key, reward.Quantity));
    return Join(", ", rewards);
}

// Shows the card that is being played. Its layout is recalculated when a tester enters other wins or spending.
MENU_TOOL(StampCardGemEventDebugWidget, "Gem/StampCardEvent") {
    using Card = StampCardEventGemModel;
    // The text is the message for when there is no such event.
    const auto card = page.First<Card>("Failed to load StampCardEventGemModel");
    const auto game = card.AddChildBox("Stamp Card Game Stats");
    game.Choice("Current State", &Card::CurrentState, nullptr);
    game.Number("Current Lose Streak", &Card::CurrentLoseStreak, {.name = "currentLoseStreak"});
    game.Number("Current Round", &Card::CurrentRound, &Card::SetCurrentRound, {.name = "currentRound"});
    game.Number("Current Win Count", &Card::CurrentWinCount, {.name = "currentWinCount"});
    game.Number("Current Hearts Left", &Card::CurrentHeartsLeft, {.name = "currentHeartsLeftCount"});

    const auto layout = card.AddChildBox("Stamp Card Layout Simulator");
    // The names under refreshes must match the names of the fields below. A new average of wins
    // changes the number of spots and the rewards, so both are read again.
    layout.Number("Cached AverageD7WinCount", &Card::CachedAverageD7Win, &Card::DebugRecalculateSpotCount,
                  {.name = "CachedAverageD7Win", .refreshes = {"stampSpotsCount", "rewards"}});
    // Spending affects the hearts and the grand prize, but not the number of spots.
    layout.Number("Cached TotalCentsSpentD30", &Card::CachedTotalCentsSpentD30,
                  &Card::DebugCalculateHeartCountAndGrandPrice,
                  {.name = "CachedTotalCentsSpentD30", .refreshes = {"heartsCount", "grandPrice"}});
    layout.Number("Stamp Spots Count", &Card::StampSpotCount, {.name = "stampSpotsCount"});
    layout.Number("Hearts Count", &Card::HeartCount, {.name = "heartsCount"});
    layout.Number("Grand Price", &Card::GrandPrice, {.name = "grandPrice"});
    layout.Field("Rewards", &GetRewardsStrings, {.name = "rewards"});
}

}
