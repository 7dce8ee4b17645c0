#pragma once

#include "Game/UI/AbstractDebugMenuWidget.h"

#include <map>

namespace Tarrowby {

class FlexibleSideContentGemModel;

// Shows what brings an event with levels of its own on, draws from its levels as it does itself, and ends it.
class FlexibleSideContentDebugWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(SceneObject &root) override;

    static void Describe(TypeDescription<FlexibleSideContentDebugWidget> type);

private:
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
    std::string selectedModel;
    std::vector<std::string> playedLevelsHistory;

    Ref<SceneObject> rootElement;
    Ref<TextField> winStreakField;
    Ref<TextField> loseStreakField;
    Ref<TextField> triggeredByField;
    Ref<Toggle> triggerMetField;
    Ref<Label> levelPoolStatusLabel;
    Ref<Label> tiersList;
    Ref<Label> playedHistory;
    std::map<std::string, TierRow> tiers;
};

}
