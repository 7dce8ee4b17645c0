#pragma once

#include "Game/Achievements/BaseTBAchievementModel.h"
#include "Game/Achievements/IFtueModPieceGameplayModel.h"
#include "Game/Achievements/ITimedAchievementModel.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/Player/FtueModPieceData.h"

namespace MatchGame {
class IBoardStatsCollector;
struct LevelPreWinEvent;
}

namespace Tarrowby {

// Decides which special piece the tutorial explains next: at first each in turn, later those that the player doesn't
// tap.
class FtueModPieceGameplayModel final : public BaseTBAchievementModel,
                                        public IFtueModPieceGameplayModel,
                                        public virtual ITimedAchievementModel,
                                        public IFeaturedEvent {
public:
    // The phases of the guide, as they are stored.
    struct Mode {
        static constexpr std::string_view None = "None";
        static constexpr std::string_view InitialSurfacing = "InitialSurfacing";
        static constexpr std::string_view ReSurfacing = "ReSurfacing";
        static constexpr std::string_view End = "End";
        static constexpr std::string_view Done = "Done";
    };

    std::string Id() const override { return BaseTBAchievementModel::Id(); }
    bool IsActive() const override { return BaseTBAchievementModel::IsActive(); }
    Norvex::IRewardSource *RewardSource() override { return BaseTBAchievementModel::RewardSource(); }
    // Always 0, as the guide has no end.
    int64_t TimeLeft() const override { return 0; }
    // Returns the places where the guide is featured: always all that there are.
    FeaturedEventType IsFeatured() const override;
    bool CanShowComponents() const override { return IsActive() && FeatureServiceReady(); }

    // --- Settings ---

    std::vector<Value> SurfacingOrderConfig() const override;
    std::string TutorialId() const { return ConfigData<std::string>("tutorialId", "FTUE_LEVEL_MOD_PIECE_GAMEPLAY"); }
    // How many times a piece may be explained again.
    int32_t ResurfaceMax() const { return ConfigData<int32_t>("resurfacefMax", 5); }
    int32_t LevelAttemptsTillResurface() const { return ConfigData<int32_t>("levelAttemptsTillResurface", 5); }
    // Whether the popups at the start and the end of the guide are left out.
    bool NewBehavior() const { return ConfigData<bool>("newBehavior", false); }

    // --- Progress ---

    std::string FtueMode() const { return GetStateData<std::string>("ftueMode", std::string(Mode::None)); }
    void SetFtueMode(std::string_view mode) { SetStateData("ftueMode", mode); }
    // What is explained next: a piece, or the start or the end of the guide.
    std::string NextFtue() const { return GetStateData<std::string>("nextFtue", ""); }
    void SetNextFtue(std::string_view next) { SetStateData("nextFtue", next); }
    // The pieces explained in this level, as "MODE.PIECE".
    const std::vector<std::string> &TutorialsShown() const override { return tutorialsShown; }
    // Starts the guide from the beginning. The counters stay.
    void Reset();

    // --- For the guide's UI ---

    bool ShouldShowComponent() const override;
    bool CanShowPreLevelPopupDecorator() const override;
    bool CanShowFtuePopup() const override { return FtueMode() != Mode::None; }
    std::string GetNextFtueForSurfacing() const override { return NextFtue(); }
    void SetTutorialsShown(const std::string &piece) override;
    void ResetTappableLevelAttempt(const std::string &piece) override;
    void CheckResurfacing(const std::string &piece) override;
    void CheckInitialSurfacing() override;
    void CheckAdvanceToNextFtueMode() override;

    static void Describe(TypeDescription<FtueModPieceGameplayModel> type);

protected:
    void InitializeComponents() override;
    void InitializeServices() override;
    void AddEventListeners() override;
    void RemoveEventListeners() override;

private:
    struct Piece;

    void OnLevelLoadComplete();
    void OnLevelPreWin();
    void OnLevelLoseOrQuit();
    void OnFeatureStateChange();

    // Whether the guide is ready, and specials can be tapped in the newest level that the player has unlocked.
    bool IsAtWork() const;
    void BeginLevelWithNewBehavior(std::string_view mode, bool isAtWork);
    void BeginLevelWithBookends(std::string_view mode, bool isAtWork);
    void GoOnSurfacing();
    bool IsValidSurfacing(std::string_view next) const;
    std::string FirstSurfacing() const;
    // The piece that follows the current one; empty after the last piece.
    std::string OnNextSurfacing() const;

    // SetPending makes the tutorial due, Silence takes that back.
    void SetPending();
    void Silence();
    void ShowNext(std::string_view next);
    void ShowEndBookend();
    void SetFtueAsDone();

    // At the end of a level, counts the untapped pieces of each kind. If any of a kind was tapped, its count goes back
    // to 0.
    void CheckProgress();
    void CountNeglected(const Piece &piece, const List &blockNames);
    bool CheckReSurface(const Piece &piece);
    void CheckReSurfacing();

    Dictionary Counters() const { return GetStateData<Dictionary>("data", Dictionary()); }
    WendalFtueModPieceLevelAttemptData LevelAttempts() const { return WendalFtueModPieceLevelAttemptData(Counters()); }
    WendalFtueModPieceNoTapData NoTaps() const { return WendalFtueModPieceNoTapData(Counters()); }
    int32_t Resurfaced(const Piece &piece) const;

    std::vector<std::string> tutorialsShown;
    std::vector<const Piece *> resurfacingOrder;
    MatchGame::IBoardStatsCollector *boardStatsCollector = nullptr;
};

}
