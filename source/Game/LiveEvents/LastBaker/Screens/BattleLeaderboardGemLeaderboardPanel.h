#pragma once

#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"
#include "Game/UI/Lists/ListView.h"

#include "LeaderboardsSdk/Leaderboard.h"

namespace Hostside {
class Animator;
}

namespace Tarrowby {

class BattleLeaderboardGemRainbowScrollController;
class GenericRewardTooltip;
class StandardizedMultiplierProgressionBarView;

// Slides open to show a page of the leaderboard, with a line at the elimination threshold. Also shows the win streak's
// progress bar or, if the player is out, a notice.
class BattleLeaderboardGemLeaderboardPanel final : public Component {
public:
    using LeaderboardEntry = Kelvane::LeaderboardsSdk::LeaderboardEntry;

    void Initialize(IBattleLeaderboardGemModel &model);
    void Cleanup();

    void ShowLeaderboard() const;
    void HideLeaderboard() const;

    static void Describe(TypeDescription<BattleLeaderboardGemLeaderboardPanel> type);

protected:
    void OnCreated() override { SetButtonStates(true); }

private:
    void OnActivePageUpdated(const std::string &pageId);
    // The index at which the line for the elimination threshold goes among the rows; nullopt for no line.
    std::optional<size_t> PlaceOfLine(const std::string &pageId, const std::vector<LeaderboardEntry> &entries,
                                      int32_t maxThreshold) const;
    void ScrollToIndex(int32_t index);

    // Shows the open button if the panel is closed, else the close button.
    void SetButtonStates(bool isClosed) const;
    // Called by the panel's clips.
    void OnShowComplete() const { SetButtonStates(false); }
    void OnHideComplete() const { SetButtonStates(true); }
    void SetScrollRectEnabled(bool isEnabled) const;

    Ref<ListView> rows;
    Ref<GenericRewardTooltip> genericRewardTooltip;
    Ref<SceneObject> scrollRectBg;
    Ref<SceneObject> buttonOpen, buttonClose;
    Ref<Animator> animator;
    Ref<SceneObject> progressionBarViewContainer;
    Ref<StandardizedMultiplierProgressionBarView> progressBarView;
    Ref<SceneObject> spectatorViewContainer;
    Ref<BattleLeaderboardGemRainbowScrollController> rainbowScrollController;

    Ref<IBattleLeaderboardGemModel> battleLeaderboardGemModel;
    Routine scrollRoutine;
};

}
