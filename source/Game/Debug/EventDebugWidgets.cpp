/*
 * Builds three debug pages that show, and partly edit, the running live events: a stamp card,
 * daily tasks and a pair of offers. Each page looks up the first model of its type and shows only
 * a failure label if there is none. The values shown are read once, while the page is built. Edit
 * handlers don't keep that model: they look it up again, do nothing if it has gone, and otherwise
 * write to it directly. The marks at the end are what DebugMenuRoot uses to find these widgets and
 * sort them.
 */
#include "Game/Debug/EventDebugWidgets.h"

#include "Game/EventKit/Gem/TBGemModelManager.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"
#include "Game/LiveEvents/DualOffers/DualOffersGemModel.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Dropdown.h"
#include "Hostside/Canvas/TextField.h"

namespace Tarrowby {

using Norvex::ServiceRef;

// It is asked for anew at every edit, as events come and go below an open page.
template <typename Model>
static Model *FirstModel() {
    // Gives null both when the manager's service is missing and when it has no model of this type.
    // With several models, only the first can be seen and edited.
    const ServiceRef<TBGemModelManager> events;
    const std::vector<Model *> models = events ? events->GetAllModelsByType<Model>() : std::vector<Model *>();
    return models.empty() ? nullptr : models.front();
}

// --- The stamp card ---

static std::string RewardsOf(const StampCardEventGemModel &card) {
    std::vector<std::string> rewards;
    // Spot 3 with 100 of a reward whose key is "coins" gives "[3]coins(100)"; further entries
    // follow after a comma.
    for (const auto &[spot, reward] : card.RewardMap())
        rewards.push_back(Format("[{0}]{1}({2})", spot, reward.Key, reward.Quantity));
    return Join(", ", rewards);
}

void StampCardGemEventDebugWidget::BindOrGenerateUI(SceneObject &root) {
    // A plain function pointer, which the handlers below copy. The card found here is used only
    // while the page is built and must not be captured by them.
    const auto find = &FirstModel<StampCardEventGemModel>;
    const StampCardEventGemModel *card = find();
    if (!card) {
        AddLabel(root, "Failed to load StampCardEventGemModel");
        return;
    }
    // Indexed by the number of the state, so 0 shows "PreGame" and 2 shows "Complete". The names
    // must stay in the order of the enumeration, and a new state needs an entry here, as the index
    // isn't checked.
    const std::vector<std::string> states{"PreGame", "InGame", "Complete", "Default"};
    SceneObject &game = AddChildBox(root, "Stamp Card Game Stats");
    AddLabel(game, "Current State");
    AddDropdown(game, states, states[size_t(card->CurrentState())]);
    // The fields without a handler only display: typing in them doesn't reach the model.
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
    // The handlers are created before the result fields that they write to, as those stand lower
    // on the page. They share this struct, and its four pointers are filled in at the end of the
    // function, before the user can edit anything.
    const auto results = std::make_shared<Results>();
    SceneObject &layout = AddChildBox(root, "Stamp Card Layout Simulator");
    AddNumberField<float>(layout, "Cached AverageD7WinCount", card->CachedAverageD7Win(),
                          {this, [find, results](float wins) {
                               // The win average drives the number of spots, and the rewards are
                               // refreshed with it. Hearts and grand price depend on the other
                               // input, so their fields are left alone.
                               if (auto *model = find()) {
                                   model->DebugRecalculateSpotCount(wins);
                                   results->spots->SetText(ToText(model->StampSpotCount()));
                                   results->rewards->SetText(RewardsOf(*model));
                               }
                           }});
    AddNumberField<int32_t>(layout, "Cached TotalCentsSpentD30", card->CachedTotalCentsSpentD30(),
                            {this, [find, results](int32_t cents) {
                                 // Refreshes just the two values that this calculation produces,
                                 // the hearts and the grand price.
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

// --- The daily tasks ---

void DailySpecialsDebugWidget::BindOrGenerateUI(SceneObject &root) {
    const auto find = &FirstModel<DailySpecialGemModel>;
    const DailySpecialGemModel *model = find();
    if (!model) {
        AddLabel(root, "Failed to load DailySpecialGemModel");
        return;
    }
    SceneObject &status = AddChildBox(root, "Daily Special Status");
    AddField(status, "AverageD7WinCount", ToText(ServiceRef<StateSegmentationManager>()->AverageD7WinCount.Value()));
    AddField(status, "Bucket Index", ToText(model->CurrentBucketIndex));
    SceneObject &tasks = AddChildBox(root, "Daily Special Tasks");
    for (const DailySpecialTaskPtr &task : model->Tasks) {
        AddLabel(tasks, task->ScoreType + task->Difficulty);
        AddNumberField<int32_t>(tasks, Format("Goal: {0}  Progress: ", task->Goal), task->Progress,
                                {this, [find, task](int32_t progress) {
                                     // The page may outlive the list of tasks it was built from.
                                     // The edit is dropped unless the current model still holds
                                     // this very task; otherwise a progress would be written to a
                                     // task that no longer counts, and the save would not include
                                     // it.
                                     auto *owner = find();
                                     if (!owner || !std::ranges::count(owner->Tasks, task))
                                         return;
                                     // Has to be set before the save, which is called on the owner
                                     // and not given the new value.
                                     task->Progress = progress;
                                     owner->DebugSaveProgress();
                                 }});
    }
}

// --- The two offers ---

void DualOffersGemDebugWidget::BindOrGenerateUI(SceneObject &root) {
    const auto find = &FirstModel<DualOffersGemModel>;
    const DualOffersGemModel *model = find();
    if (!model) {
        AddLabel(root, "Failed to load DualOffersGemModel");
        return;
    }
    // If the model offers no keys, the dropdown is built with an empty list.
    const auto themes = model->GetAvailableThemeKeys().value_or(std::vector<std::string>());
    AddLabel(root, "Current Theme");
    // The handler keeps its own copy of the list that filled the dropdown, so a chosen index still
    // means the same row if the model's themes change later. With the keys "a" and "b", choosing
    // row 1 sets "b".
    AddDropdown(root, themes, model->CurrentThemeKey()).ValueChanged.Add({this, [find, themes](int chosen) {
                                                                              if (auto *sale = find())
                                                                                  sale->SetCurrentThemeKey(
                                                                                      themes.at(size_t(chosen)));
                                                                          }});
}

// --- Descriptions ---

void StampCardGemEventDebugWidget::Describe(TypeDescription<StampCardGemEventDebugWidget> type) {
    // The text becomes the widget's Section, by which DebugMenuRoot sorts regardless of letter
    // case: "DailySpecials" comes first, then "DualOffers", then "Gem/StampCardEvent".
    type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"Gem/StampCardEvent"});
}
void DailySpecialsDebugWidget::Describe(TypeDescription<DailySpecialsDebugWidget> type) {
    type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"DailySpecials"});
}
void DualOffersGemDebugWidget::Describe(TypeDescription<DualOffersGemDebugWidget> type) {
    type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"DualOffers"});
}
DESCRIBED_TYPE(StampCardGemEventDebugWidget, "Tarrowby.StampCardGemEventDebugWidget")
DESCRIBED_TYPE(DailySpecialsDebugWidget, "Tarrowby.DailySpecialsDebugWidget")
DESCRIBED_TYPE(DualOffersGemDebugWidget, "Tarrowby.DualOffersGemDebugWidget")

}
