/*
 * Builds a debug page that inspects and drives one FlexibleSideContentGemModel at a time. The
 * event is remembered by its unique id and looked up at each use, so a handler that needs an event
 * which has gone returns early. BindOrGenerateUI gathers the ids, selects the first and creates
 * the widgets that the other methods write to; RefreshUI empties the page and runs it again.
 * Levels are drawn from and marked in the model, while the history on the page is the widget's own
 * record.
 */
#include "Game/EventKit/Gem/TBGemModelManager.h"
#include "Game/LiveEvents/FlexibleSideContent/FlexibleSideContentGemModel.h"
#include "Game/UI/AbstractDebugMenuWidget.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Dropdown.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Text/Label.h"

#include <map>

namespace Tarrowby {

using namespace Norvex;

// Shows what brings an event with levels of its own on, draws from its levels as it does itself, and ends it.
class FlexibleSideContentDebugWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(SceneObject &root) override;

    static void Describe(TypeDescription<FlexibleSideContentDebugWidget> type);

private:
    // The labels of one tier: the first changes on a draw or a reset, the second on each status
    // refresh.
    struct TierRow {
        Ref<Label> selectedLevel;
        Ref<Label> unplayed;
    };

    void LoadAllModels();
    // None once it is gone.
    FlexibleSideContentGemModel *SelectedModel() const;
    std::string GetLevelPoolStatusText() const;
    std::string GetTiersListText() const;

    void OnInstanceChanged(int instance);
    void RefreshUI();
    void OnGetRandomLevel(const std::string &tierKey);
    void OnResetLevelPool();
    void RefreshStatusFields();
    void OnTerminateEvent();
    void UpdatePlayedHistoryField();

    // Their unique ids.
    std::vector<std::string> allModels;
    // The event that the buttons act on; empty if none was found.
    std::string selectedModel;
    // Draws made on this page for the selected event, oldest first. Switching events or resetting
    // the pool empties it.
    std::vector<std::string> playedLevelsHistory;

    Ref<SceneObject> rootElement;
    Ref<TextField> winStreakField;
    Ref<TextField> loseStreakField;
    Ref<TextField> triggeredByField;
    Ref<Toggle> triggerMetField;
    Ref<Label> levelPoolStatusLabel;
    Ref<Label> tiersList;
    Ref<Label> playedHistory;
    // By tier key, filled anew each time the page is built.
    std::map<std::string, TierRow> tiers;
};

// Errors go to the log at their own level, the rest as debug output.
static void LogOfSideContent(std::string_view line, bool isError = false) {
    auto &log = Services::GetLogger<FlexibleSideContentDebugWidget>();
    log.Log(isError ? LogLevel::Error : LogLevel::Debug, line);
}

// --- Which one ---

void FlexibleSideContentDebugWidget::LoadAllModels() {
    const ServiceRef<TBGemModelManager> events;
    if (!events)
        return LogOfSideContent("TBGemModelManager not found!", true);
    // Cleared only after the service was found; without it the former ids stay.
    allModels.clear();
    using enum GemUserEventState;
    // Events in other states aren't listed, nor are models of another kind. The order matters, as
    // the dropdown's index is used on this list.
    for (IGemModel *model : events->GetModelInstancesInStates({Ready, InProgress, Completed}))
        if (const auto *sideContent = dynamic_cast<const FlexibleSideContentGemModel *>(model))
            allModels.push_back(sideContent->Uuid());
}

// Apart from SelectedModel, the page uses this to name each listed event, selected or not.
static FlexibleSideContentGemModel *ModelOf(const std::string &uuid) {
    const ServiceRef<TBGemModelManager> events;
    return events ? events->GetById<FlexibleSideContentGemModel>(uuid) : nullptr;
}
FlexibleSideContentGemModel *FlexibleSideContentDebugWidget::SelectedModel() const { return ModelOf(selectedModel); }

// The index counts in allModels, from which the dropdown was filled in the same order; one outside
// it, such as -1, is ignored. The history goes, as it belongs to the event shown before.
void FlexibleSideContentDebugWidget::OnInstanceChanged(int instance) {
    if (instance < 0 || size_t(instance) >= allModels.size())
        return;
    selectedModel = allModels[size_t(instance)];
    playedLevelsHistory.clear();
    UpdatePlayedHistoryField();
    RefreshStatusFields();
}

// --- The page ---

void FlexibleSideContentDebugWidget::BindOrGenerateUI(SceneObject &root) {
    // Kept so that RefreshUI can empty and refill the same object.
    rootElement = &root;
    // Rows from an earlier build refer to that build's labels.
    tiers.clear();
    LoadAllModels();
    // A rebuild returns to the first event, whichever was selected before, and the dropdown starts
    // on its first entry to match.
    selectedModel = allModels.empty() ? "" : allModels.front();
    const FlexibleSideContentGemModel *model = SelectedModel();
    if (!model) {
        AddLabel(root, "No FlexibleSideContentGemModel instances found");
        return;
    }
    std::vector<std::string> instances;
    for (const std::string &uuid : allModels) {
        const auto &event = *ModelOf(uuid)->GemUserEvent();
        // The list is still empty for the first event, so that becomes "Instance 1". Each entry
        // keeps the position its id has in allModels.
        instances.push_back(Format("Instance {0}: {1} ({2})", instances.size() + 1, event.Id, NameOf(event.State)));
    }
    SceneObject &selector = AddChildBox(root, "Instance Selector");
    AddLabel(selector, "Select Instance");
    AddDropdown(selector, instances, instances.front())
        .ValueChanged.Add(Delegate(this, &FlexibleSideContentDebugWidget::OnInstanceChanged));
    AddButton(selector, "Refresh", Delegate(this, &FlexibleSideContentDebugWidget::RefreshUI));

    SceneObject &trigger = AddChildBox(root, "Streak Trigger Status");
    winStreakField = &AddField(trigger, "Current Win Streak", "");
    loseStreakField = &AddField(trigger, "Current Lose Streak", "");
    triggerMetField = &AddToggle(trigger, "Trigger Condition Met", false);
    // For display only: it shows the model's condition and can't set it.
    triggerMetField->SetInteractable(false);
    triggeredByField = &AddField(trigger, "Triggered By Type", "");

    SceneObject &pool = AddChildBox(root, "Random Level Pool");
    levelPoolStatusLabel = &AddLabel(pool, "");
    AddLabel(pool, "Available Tiers");
    tiersList = &AddLabel(pool, "");
    for (const std::string &key : model->GetAvailableTiers()) {
        AddLabel(pool, "Tier '" + key + "':");
        // The key is captured by value, since the loop's variable is gone when the button is
        // pressed.
        AddButton(pool, "Random", {this, [this, key] { OnGetRandomLevel(key); }});
        TierRow &row = tiers[key];
        row.selectedLevel = &AddLabel(pool, "");
        row.unplayed = &AddLabel(pool, "");
    }
    AddButton(pool, "Reset Level Pool History", Delegate(this, &FlexibleSideContentDebugWidget::OnResetLevelPool));
    AddLabel(pool, "Played History");
    playedHistory = &AddLabel(pool, "");

    SceneObject &actions = AddChildBox(root, "Actions");
    AddButton(actions, "Refresh Status", Delegate(this, &FlexibleSideContentDebugWidget::RefreshStatusFields));
    AddButton(actions, "Terminate Event", Delegate(this, &FlexibleSideContentDebugWidget::OnTerminateEvent));
    // Comes last because it writes to the fields and labels created above, several of them still
    // empty.
    RefreshStatusFields();
}

// Does nothing until the page has been built once, as there is no root before that.
void FlexibleSideContentDebugWidget::RefreshUI() {
    if (!rootElement)
        return;
    Transform &root = *rootElement->GetTransform();
    // Goes from the last child to the first, so removing one doesn't shift those still to be
    // visited.
    for (int child = root.ChildCount(); child-- > 0;)
        Destroy(root.Child(child)->Host());
    BindOrGenerateUI(*rootElement);
}

std::string FlexibleSideContentDebugWidget::GetLevelPoolStatusText() const {
    const FlexibleSideContentGemModel *model = SelectedModel();
    if (!model)
        return "No model selected";
    const std::vector<std::string> keys = model->GetAvailableTiers();
    if (keys.empty())
        return "No level pool configured";
    size_t total = 0;
    int32_t unplayed = 0;
    for (const std::string &key : keys) {
        // Sums over the tiers: with 10 and 5 levels, of which 8 and 5 are unplayed, the text gives
        // 15 and 13. A level listed in two tiers counts twice.
        total += model->GetLevelsInTier(key).size();
        unplayed += model->GetUnplayedCountInTier(key);
    }
    return Format("Total Levels: {0} | Unplayed: {1}", total, unplayed);
}

std::string FlexibleSideContentDebugWidget::GetTiersListText() const {
    const FlexibleSideContentGemModel *model = SelectedModel();
    if (!model)
        return "";
    std::vector<std::string> lines;
    for (const std::string &key : model->GetAvailableTiers()) {
        std::vector<std::string> levels = model->GetLevelsInTier(key);
        const size_t count = levels.size();
        // Names at most three levels, while count, taken before the cut, still tells the full
        // number. The minimum keeps resize from padding a shorter list with empty names: 2 levels
        // stay 2, and 5 become 3 followed by "...".
        levels.resize(std::min<size_t>(count, 3));
        lines.push_back(
            Format("Tier '{0}': {1} levels ({2}{3})", key, count, Join(", ", levels), count > 3 ? "..." : ""));
    }
    return lines.empty() ? "No tiers available" : Join("\n", lines);
}

void FlexibleSideContentDebugWidget::RefreshStatusFields() {
    const FlexibleSideContentGemModel *model = SelectedModel();
    // One label stands for all the widgets here, as they are created in the same pass of
    // BindOrGenerateUI.
    if (!model || !levelPoolStatusLabel)
        return;
    winStreakField->SetText(ToText(model->GetCurrentWinStreak()));
    loseStreakField->SetText(ToText(model->GetCurrentLoseStreak()));
    // Set without notifying, since showing the model's state is no input from the user.
    triggerMetField->SetOnWithoutNotify(model->IsTriggerConditionMet());
    const std::string type = model->GetTriggeredByType();
    triggeredByField->SetText(type.empty() ? "None" : type);
    levelPoolStatusLabel->SetText(GetLevelPoolStatusText());
    tiersList->SetText(GetTiersListText());
    // The selected level is left alone, so the last draw stays visible after a refresh.
    for (const auto &[key, row] : tiers)
        row.unplayed->SetText(Format("Unplayed: {0}", model->GetUnplayedCountInTier(key)));
    LogOfSideContent("FlexibleSideContent status refreshed");
}

// --- Its levels ---

void FlexibleSideContentDebugWidget::UpdatePlayedHistoryField() {
    if (!playedHistory)
        return;
    // Draws are appended at the end, so the list is reversed for display.
    const std::vector<std::string> newestFirst(playedLevelsHistory.rbegin(), playedLevelsHistory.rend());
    playedHistory->SetText(newestFirst.empty() ? "No levels played yet" : Join("\n", newestFirst));
}

void FlexibleSideContentDebugWidget::OnGetRandomLevel(const std::string &tierKey) {
    FlexibleSideContentGemModel *model = SelectedModel();
    if (!model)
        return;
    const std::string level = model->GetRandomLevelFromTier(tierKey);
    // An empty name means that the draw failed. Nothing is then added to the history or marked as
    // played.
    if (level.empty()) {
        LogOfSideContent("Failed to get random level from tier '" + tierKey + "'", true);
        return tiers[tierKey].selectedLevel->SetText("Error: No level available");
    }
    LogOfSideContent("Random level from tier '" + tierKey + "': " + level);
    playedLevelsHistory.push_back("[Tier " + tierKey + "] " + level);
    UpdatePlayedHistoryField();
    tiers[tierKey].selectedLevel->SetText("Selected: " + level);
    // Marked before the refresh, so that the counts shown already take this draw into account.
    model->MarkLevelAsPlayed(level);
    RefreshStatusFields();
}

void FlexibleSideContentDebugWidget::OnResetLevelPool() {
    FlexibleSideContentGemModel *model = SelectedModel();
    if (!model)
        return;
    // The model's history and the page's own record are cleared together, or the page would list
    // draws that the pool no longer knows of.
    model->ResetLevelPoolHistory();
    playedLevelsHistory.clear();
    UpdatePlayedHistoryField();
    for (const auto &[key, row] : tiers)
        row.selectedLevel->SetText("");
    RefreshStatusFields();
    LogOfSideContent("Level pool history reset");
}

void FlexibleSideContentDebugWidget::OnTerminateEvent() {
    FlexibleSideContentGemModel *model = SelectedModel();
    if (!model)
        return;
    // Copied before the event ends, since the log line below needs it afterwards.
    const std::string id = model->GemUserEvent()->Id;
    model->TerminateEvent();
    LogOfSideContent("Event " + id + " terminated");
}

void FlexibleSideContentDebugWidget::Describe(TypeDescription<FlexibleSideContentDebugWidget> type) {
    type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"Gem/FlexibleSideContent"});
}
DESCRIBED_TYPE(FlexibleSideContentDebugWidget, "Tarrowby.FlexibleSideContentDebugWidget")

}
