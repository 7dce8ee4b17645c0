#include "Game/EventKit/Gem/TBGemModelManager.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"
#include "Game/UI/AbstractDebugMenuWidget.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/TextField.h"

namespace Tarrowby {

// Shows the card that is being played, and what it would be for another player. The card is asked for anew at every
// edit, as events come and go below an open page.
class StampCardGemEventDebugWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(SceneObject &root) override;

    static void Describe(TypeDescription<StampCardGemEventDebugWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"Gem/StampCardEvent"});
    }
};
DESCRIBED_TYPE(StampCardGemEventDebugWidget, "Tarrowby.StampCardGemEventDebugWidget")

static std::string RewardsOf(const StampCardEventGemModel &card) {
    std::vector<std::string> rewards;
    for (const auto &[spot, reward] : card.RewardMap())
        rewards.push_back(Format("[{0}]{1}({2})", spot, reward.Key, reward.Quantity));
    return Join(", ", rewards);
}

void StampCardGemEventDebugWidget::BindOrGenerateUI(SceneObject &root) {
    const auto find = &FindFirstGemModel<StampCardEventGemModel>;
    const StampCardEventGemModel *card = find();
    if (!card) {
        AddLabel(root, "Failed to load StampCardEventGemModel");
        return;
    }
    const std::vector<std::string> states{"PreGame", "InGame", "Complete", "Default"};
    SceneObject &game = AddChildBox(root, "Stamp Card Game Stats");
    AddLabel(game, "Current State");
    AddDropdown(game, states, states[size_t(card->CurrentState())]);
    AddField(game, "Current Lose Streak", ToText(card->CurrentLoseStreak()));
    AddNumberField<int32_t>(game, "Current Round", card->CurrentRound(), {this, [find](int32_t round) {
                                                                              if (auto *model = find())
                                                                                  model->SetCurrentRound(round);
                                                                          }});
    AddField(game, "Current Win Count", ToText(card->CurrentWinCount()));
    AddField(game, "Current Hearts Left", ToText(card->CurrentHeartsLeft()));

    struct Results {
        TextField *spots, *hearts, *prize, *rewards;
    };
    const auto results = std::make_shared<Results>();
    SceneObject &layout = AddChildBox(root, "Stamp Card Layout Simulator");
    AddNumberField<float>(layout, "Cached AverageD7WinCount", card->CachedAverageD7Win(),
                          {this, [find, results](float wins) {
                               if (auto *model = find()) {
                                   model->DebugRecalculateSpotCount(wins);
                                   results->spots->SetText(ToText(model->StampSpotCount()));
                                   results->rewards->SetText(RewardsOf(*model));
                               }
                           }});
    AddNumberField<int32_t>(layout, "Cached TotalCentsSpentD30", card->CachedTotalCentsSpentD30(),
                            {this, [find, results](int32_t cents) {
                                 if (auto *model = find()) {
                                     model->DebugCalculateHeartCountAndGrandPrice(cents);
                                     results->hearts->SetText(ToText(model->HeartCount()));
                                     results->prize->SetText(ToText(model->GrandPrice()));
                                 }
                             }});
    results->spots = &AddField(layout, "Stamp Spots Count", ToText(card->StampSpotCount()));
    results->hearts = &AddField(layout, "Hearts Count", ToText(card->HeartCount()));
    results->prize = &AddField(layout, "Grand Price", ToText(card->GrandPrice()));
    results->rewards = &AddField(layout, "Rewards", RewardsOf(*card));
}

}
