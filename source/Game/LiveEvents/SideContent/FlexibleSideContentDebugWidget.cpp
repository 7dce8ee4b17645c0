/*
 * Builds a debug page for the side content events that are ready, in progress or completed.
 * BindOrGenerateUI lists them, selects one by its Uuid and lays out rows that ask the model for
 * their values through callbacks. The buttons act on the real event: one takes a random level and
 * marks it as played, others reset the pool's history or terminate the event. The widget also
 * keeps its own list of the chosen levels, which is emptied on a reset and on a switch to another
 * instance.
 */
#include "Game/EventKit/Gem/TBGemModelManager.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentGemModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Text.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace Norvex;

// A tool for events with levels of their own. Shows what starts the event, chooses random levels in the same way as the
// event, and ends it.
class FlexibleSideContentDebugWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<FlexibleSideContentDebugWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"Gem/FlexibleSideContent"});
    }

private:
    using Event = FlexibleSideContentGemModel;

    std::vector<Event *> LoadAllModels() const;
    void OnGetRandomLevel(Event &event, const std::string &tierKey, const DebugRow &selectedLevel);

    // The Uuid of the selected event. It is kept instead of a pointer, so that the model is looked
    // up again for each use.
    std::string selectedModel;
    // The levels chosen since the game's start, oldest first.
    std::vector<std::string> playedLevelsHistory;
};
DESCRIBED_TYPE(FlexibleSideContentDebugWidget, "Tarrowby.FlexibleSideContentDebugWidget")

static std::string GetLevelPoolStatusText(const FlexibleSideContentGemModel &event) {
    // Adds up the tiers one by one, so a level that is in two tiers counts twice. With tiers of 5
    // and 3 levels, of which 2 and 3 are unplayed, the text is "Total Levels: 8 | Unplayed: 5".
    const std::vector<std::string> keys = event.GetAvailableTiers();
    if (keys.empty())
        return "No level pool configured";
    size_t total = 0;
    int32_t unplayed = 0;
    for (const std::string &key : keys) {
        total += event.GetLevelsInTier(key).size();
        unplayed += event.GetUnplayedCountInTier(key);
    }
    return Format("Total Levels: {0} | Unplayed: {1}", total, unplayed);
}

static std::string GetTiersListText(const FlexibleSideContentGemModel &event) {
    std::vector<std::string> lines;
    for (const std::string &key : event.GetAvailableTiers()) {
        std::vector<std::string> levels = event.GetLevelsInTier(key);
        // The full count is taken before the list is cut to three names, as the text needs both.
        // Five levels a to e in tier 1 give "Tier '1': 5 levels (a, b, c...)"; with exactly three
        // there are no dots. The std::min keeps resize from padding a shorter list with empty
        // names.
        const size_t count = levels.size();
        levels.resize(std::min<size_t>(count, 3));
        lines.push_back(
            Format("Tier '{0}': {1} levels ({2}{3})", key, count, Join(", ", levels), count > 3 ? "..." : ""));
    }
    return lines.empty() ? "No tiers available" : Join("\n", lines);
}

// Returns pointers that the caller does not own. Without the manager the list is empty, which the
// page shows in the same way as having no events.
std::vector<FlexibleSideContentGemModel *> FlexibleSideContentDebugWidget::LoadAllModels() const {
    std::vector<Event *> found;
    const ServiceRef<TBGemModelManager> events;
    if (!events) {
        Console::Log("TBGemModelManager not found!");
        return found;
    }
    using enum GemUserEventState;
    // The manager returns events of every kind in these states; the cast keeps those of this type.
    for (IGemModel *model : events->GetModelInstancesInStates({Ready, InProgress, Completed}))
        if (auto *sideContent = dynamic_cast<Event *>(model))
            found.push_back(sideContent);
    return found;
}

void FlexibleSideContentDebugWidget::BindOrGenerateUI(DebugForm &page) {
    std::vector<std::string> uuids, instances;
    for (Event *model : LoadAllModels()) {
        const auto &event = *model->GemUserEvent();
        uuids.push_back(model->Uuid());
        // The Uuid has already been added, so the size serves as a number that counts from 1.
        instances.push_back(Format("Instance {0}: {1} ({2})", uuids.size(), event.Id, NameOf(event.State)));
    }
    // Has to come before front(), which is undefined on an empty vector.
    if (uuids.empty()) {
        page.Text("No FlexibleSideContentGemModel instances found");
        return;
    }
    // Each build of the page selects the first instance again, whatever was selected before.
    selectedModel = uuids.front();
    const auto event = page.Of<Event>([this]() -> Event * {
        const ServiceRef<TBGemModelManager> events;
        return events ? events->GetById<Event>(selectedModel) : nullptr;
    });

    const auto selector = page.AddChildBox("Instance Selector");
    selector.Choice(
        "Select Instance", instances,
        [this, uuids] { return int(std::ranges::find(uuids, selectedModel) - uuids.begin()); },
        [this, uuids](int chosen) {
            selectedModel = uuids.at(size_t(chosen));
            // The list holds the picks for one event, so it starts anew with another instance.
            playedLevelsHistory.clear();
        },
        {.then = AfterEdit::Refresh});
    selector.Button("Refresh", {.then = AfterEdit::Rebuild});

    const auto trigger = event.AddChildBox("Streak Trigger Status");
    trigger.Number("Current Win Streak", &Event::GetCurrentWinStreak);
    trigger.Number("Current Lose Streak", &Event::GetCurrentLoseStreak);
    trigger.Switch("Trigger Condition Met", &Event::IsTriggerConditionMet);
    trigger.Field("Triggered By Type", [](const Event &model) {
        const std::string type = model.GetTriggeredByType();
        return type.empty() ? "None" : type;
    });

    const auto pool = event.AddChildBox("Random Level Pool");
    pool.Text(&GetLevelPoolStatusText);
    pool.Field("Available Tiers", &GetTiersListText, {.height = 60});
    std::vector<DebugRow> selectedLevels;
    for (const std::string &key : event.Get()->GetAvailableTiers()) {
        const auto tier = pool.Flow();
        tier.Text("Tier '" + key + "':");
        // The button is created before the text row that it writes to. Its callback therefore
        // shares this holder, which is filled below, before a click can read it.
        const auto selectedLevel = std::make_shared<DebugRow>();
        tier.Button("Random",
                    [this, key, selectedLevel](Event &model) { OnGetRandomLevel(model, key, *selectedLevel); },
                    {.then = AfterEdit::Refresh});
        *selectedLevel = tier.Text("", {.name = "selected_level_tier_" + key});
        // Copies the row, so it must follow the assignment above. The reset button is created
        // after the loop and captures the rows of all tiers.
        selectedLevels.push_back(*selectedLevel);
        tier.Text("Unplayed: {0}", [key](const Event &model) { return model.GetUnplayedCountInTier(key); },
                  {.name = "unplayed_tier_" + key});
    }
    pool.Button("Reset Level Pool History",
                [this, selectedLevels](Event &model) {
                    model.ResetLevelPoolHistory();
                    playedLevelsHistory.clear();
                    for (const DebugRow &row : selectedLevels)
                        row.Show("");
                    Console::Log("Level pool history reset");
                },
                {.then = AfterEdit::Refresh});
    pool.Field("Played History",
               [this] {
                   // Picks are appended at the end, so copying from the back puts the latest on
                   // top: A then B is shown as B, A.
                   const std::vector<std::string> newestFirst(playedLevelsHistory.rbegin(), playedLevelsHistory.rend());
                   return newestFirst.empty() ? "No levels played yet" : Join("\n", newestFirst);
               },
               {.height = 80});

    const auto actions = event.AddChildBox("Actions");
    actions.Button("Refresh Status", [] { Console::Log("FlexibleSideContent status refreshed"); },
                   {.then = AfterEdit::Refresh});
    actions.Button("Terminate Event", [](Event &model) {
        // The Id is copied first, so that the message does not depend on what the model still
        // holds after TerminateEvent.
        const std::string id = model.GemUserEvent()->Id;
        model.TerminateEvent();
        Console::Log("Event " + id + " terminated");
    });
}

void FlexibleSideContentDebugWidget::OnGetRandomLevel(Event &event, const std::string &tierKey,
                                                      const DebugRow &selectedLevel) {
    // An empty name means that the tier gave no level. The method then shows an error and returns,
    // leaving both the widget's list and the model's history untouched.
    const std::string level = event.GetRandomLevelFromTier(tierKey);
    if (level.empty()) {
        Services::GetLogger<FlexibleSideContentDebugWidget>().Error("Failed to get random level from tier '{0}'",
                                                                    tierKey);
        return selectedLevel.Show("Error: No level available");
    }
    Console::Log("Random level from tier '" + tierKey + "': " + level);
    playedLevelsHistory.push_back("[Tier " + tierKey + "] " + level);
    selectedLevel.Show("Selected: " + level);
    // Tells the event itself about the pick, so trying the button changes the event's record of
    // played levels and is not just a preview.
    event.MarkLevelAsPlayed(level);
}

}
