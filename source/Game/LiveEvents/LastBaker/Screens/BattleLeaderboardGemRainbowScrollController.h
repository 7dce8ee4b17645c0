#pragma once

#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemLeaderboardPageProvider.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPerspectiveScroll.h"

namespace Hostside {
class Animator;
}

namespace Tarrowby {

class BattleLeaderboardGemPlayerIconOverlayContainer;

// The rainbow on which the players stand, the higher the more points they have. It shows one page of the ranking at a
// time, with a line at the elimination threshold. At the end of a step the part below that line crumbles, and at the
// end of the event the whole rainbow does.
//
// The content's pivot is its middle. All that stands on the rainbow is a child of the content.
class BattleLeaderboardGemRainbowScrollController final : public Component {
public:
    using LeaderboardPageProvider = BattleLeaderboardGemLeaderboardPageProvider;
    using LeaderboardEntry = LeaderboardPageProvider::LeaderboardEntry;
    using Loaded = Kelvane::CommonSdk::FuturePtr<bool>;

    // Raised when a page has been loaded, with its id.
    Signal<BattleLeaderboardGemRainbowScrollController, const std::string &> ActivePageUpdated;

    void Initialize(IBattleLeaderboardGemModel &model);
    void Cleanup();
    const LeaderboardPageProvider &PageProvider() const { return pageProvider; }
    const std::string &ActivePageId() const { return activePageId; }

    // --- Pages. If a page can't be loaded, the player is shown alone, and the future fails ---

    Loaded ShowTopPage();
    // Shows the ranks around the player.
    Loaded ShowCurrentPage();
    // Shows the ranks around the elimination threshold of the current step.
    Loaded ShowCurrentBottomPage();
    // Shows the ranks around the elimination threshold of a step that has ended.
    Loaded ShowPastBottomPage(int32_t eliminationThresholdRank);

    // --- Crumbling. Showing another page restores the rainbow ---

    void DoCrumbleHalfEliminationZoneAnimation(Action onComplete);
    // Lets the whole rainbow crumble, while the winner jumps onto the podium.
    void DoCrumbleFullAnimation(Action onComplete);

    static void Describe(TypeDescription<BattleLeaderboardGemRainbowScrollController> type);

protected:
    void OnCreated() override;

private:
    using Icon = BattleLeaderboardGemPlayerIconController;
    // The worst ranks that survive the current step and the previous one.
    struct Thresholds {
        int32_t current = -1;
        int32_t max = -1;
    };
    struct ScoreRange {
        int64_t min = 0;
        int64_t max = 0;
    };

    template <typename Request>
    Loaded ShowPage(std::string_view pageId, Request request);
    Loaded LoadStoreAndRefreshView(const IBattleLeaderboardGemOrchestrator::Page &request, std::string pageId,
                                   const Thresholds &thresholds);
    void ShowLoadedPage(const std::string &pageId, std::vector<LeaderboardEntry> entries, const Thresholds &thresholds);
    void LoadFallbackView();
    void SetActivePage(std::string pageId);
    void SetLoading(bool isLoading) const;
    void ToggleOverlayAndScrollInput(bool isOn) const;

    void RefreshScrollableView(const Thresholds &thresholds);
    void RefreshPlayerIconControllers(const Thresholds &thresholds);
    float CalculateRainbowContentHeight(const ScoreRange &scores) const;
    float CalculatePositionX(const LeaderboardEntry &entry) const;
    float CalculatePositionY(const LeaderboardEntry &entry, const ScoreRange &scores, int32_t threshold) const;
    void RefreshEliminationZone(const Thresholds &thresholds) const;
    void ShowEliminationZone(const Vector3 &localPosition, int32_t threshold) const;
    void RefreshSparklePfx(const Thresholds &thresholds) const;
    void PlaceSparkles(float height, float spacing) const;
    void ClearSparkles() const;
    void RefreshVerticalNormalizedPosition() const;
    void CenterRectInViewport(const RectTransform &target) const;

    float ContentHeight() const { return rainbowContentRect->Height(); }
    void SetContentHeight(float height) const { rainbowContentRect->SetSize(RectTransform::Axis::Vertical, height); }

    void ResetAnimator() const;
    void StartCrumble(const Routine &crumble);
    Routine CrumbleHalf(Action onComplete);
    Routine CrumbleFull(Action onComplete);
    Routine PlayAnimatorStateAndWait(std::string_view trigger, std::string_view state);

    Ref<ScrollView> rainbowScrollRect;
    Ref<CanvasGroup> rainbowContentCanvasGroup;
    Ref<RectTransform> rainbowContentRect;
    Ref<BattleLeaderboardGemPerspectiveScroll> perspectiveScroll;
    Ref<BattleLeaderboardGemPlayerIconOverlayContainer> overlayContainer;
    Ref<RectTransform> eliminationZoneRect;
    Ref<Label> eliminationZoneTitleText, eliminationZoneLabel;
    Ref<RectTransform> playerContainerRect;
    Ref<Icon> playerIconControllerTemplate;
    // How far the other players may stand to the left or right of the middle, as a fraction of the width.
    float randomXScalar = 0.1f;
    float minRainbowScoreHeight = 100;
    float maxRainbowScoreHeightNew = 3000;
    float scoreDeltaForMaxRainbowHeight = 1000;
    // The number of ranks that are requested for a page.
    uint32_t pageRankRange = 25;
    // For developers; it may be missing.
    Ref<Label> debugActivePageIdLabel;
    Ref<SceneObject> loadingIcon;
    // Tells that the other players are missing because there is no connection.
    Ref<SceneObject> offlineNotice;
    Ref<Animator> rainbowAnimator;
    Ref<RectTransform> firstPlayerTargetRect;
    // Either may be missing.
    Ref<RectTransform> sparklePfxParent, sparklePfxTemplate;

    Ref<IBattleLeaderboardGemModel> battleLeaderboardGemModel;
    std::string activePageId;
    LeaderboardPageProvider pageProvider;
    std::optional<BattleLeaderboardGemPlayerIconPool> playerIconPool;
    Routine crumbleRoutine;
};

}
