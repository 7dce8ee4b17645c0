#pragma once

#include "Game/Achievements/BaseAchievementModel.h"
#include "Game/Achievements/ICollectionModel.h"
#include "Game/Achievements/ITimedAchievementModel.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/Jars/JarDefinition.h"

#include "Foundation/Time.h"

namespace MatchGame {
struct LevelLoseEvent;
struct LevelPreWinEvent;
struct LevelQuitEvent;
}

namespace Tarrowby {

// The jar event. The player may opt in for a while after each start time, and then has some hours to fill jars with
// what he collects in levels. Each open jar takes one kind of piece; the event's popup replaces full ones by the next
// in the queue. A certain number of full jars makes a shelf, which pays rewards at once. When the time is up, the
// result can be seen for a while, and the best number of jars is kept.
//
// The event looks at the clock only at its start, at each arrival on the map, and before its popup.
class ZivozirJarPombleModel final : public BaseAchievementModel,
                                    public virtual ITimedAchievementModel,
                                    public IFeaturedEvent,
                                    public IProgressModel,
                                    public ICanProgressOnLoss,
                                    public ICollectionModel {
public:
    enum class ModelState : int32_t { INACTIVE, OPTIN, ACTIVE, RESULTS };
    using Jar = std::shared_ptr<JarDefinition>;
    using Jars = std::vector<Jar>;

    // The source of a full shelf's rewards.
    class ShelfRewardContext final : public Norvex::IRewardSource {
    public:
        ShelfRewardContext(const ZivozirJarPombleModel &model, int32_t shelf);
        std::optional<std::string> Id() const override { return id; }
        std::optional<std::string> DisplayName() const override { return displayName; }
        std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }
        static void Describe(TypeDescription<ShelfRewardContext> type);

    private:
        const std::string id;
        const std::string displayName;
    };

    void Initialize(std::string id, Entry config, StateData state) override;

    // --- Achievement and event interface ---

    std::string Id() const override { return BaseAchievementModel::Id(); }
    // Whether the player has opted in and has time left.
    bool IsActive() const override { return IsBaseActive() && CurrentState() == ModelState::ACTIVE; }
    bool CanShowComponents() const override { return IsBaseActive() && CurrentState() != ModelState::INACTIVE; }
    FeaturedEventType IsFeatured() const override;
    Norvex::IRewardSource *RewardSource() override;
    int64_t TimeLeft() const override { return StateTimeRemaining() * 1000; }

    // --- Settings: those of the configuration, else the designers' ---

    List StartTimes() const { return ConfigData<List>("startTimesSeconds", List()); }
    int64_t Duration() const { return ConfigData<int64_t>("durationSeconds", defaults->durationSeconds); }
    bool CanProgressOnLoss() const override { return ConfigData<bool>("progressOnLoss", defaults->progressOnLoss); }
    int64_t OptInSeconds() const { return ConfigData<int64_t>("optInSeconds", defaults->optInSeconds); }
    int64_t ViewResultsSeconds() const {
        return ConfigData<int64_t>("viewResultsSeconds", defaults->viewResultsSeconds);
    }
    int32_t MinLevel() const { return ConfigData<int32_t>("minLevel", defaults->minLevel); }
    // Null if the designers' defaults apply.
    List JarQueue() const { return ConfigData<List>("jarQueue", nullptr); }
    List RewardsInfo() const { return ConfigData<List>("rewards", nullptr); }
    int32_t ActiveJarsCount() const { return ConfigData<int32_t>("activeJarCount", defaults->activeJars); }
    int32_t ShelvesPerCabinet() const { return ConfigData<int32_t>("shelvesPerCabinet", defaults->shelvesPerCabinet); }
    int32_t JarsPerShelf() const { return ConfigData<int32_t>("jarsPerShelf", defaults->jarsPerShelf); }
    int32_t JarsPerCabinet() const { return JarsPerShelf() * ShelvesPerCabinet(); }
    int32_t NumJarRepeatFromEnd() const {
        return ConfigData<int32_t>("numJarsRepeatFromEnd", defaults->numJarRepeatFromEnd);
    }
    int32_t NumRewardsToLoopThroughFromEnd() const {
        return ConfigData<int32_t>("numRewardsToLoopThroughFromEnd", defaults->numRewardsToLoopThroughFromEnd);
    }

    // --- What is stored ---

    ModelState CurrentState() const { return ModelState(GetStateData<int32_t>("currentState", 0)); }
    int64_t OptInTime() const { return GetStateData<int64_t>("optInTime", 0); }
    // The start time of the run that the player has joined last. This run may still go on when the next one starts.
    int64_t JoinedRun() const { return GetStateData<int64_t>("joinedRun", 0); }
    int64_t ResultsTime() const { return GetStateData<int64_t>("resultsTime", 0); }
    int32_t JarsCompleted() const { return GetStateData<int32_t>("jarsCompleted", 0); }
    int32_t JarsCompletedHighScore() const { return GetStateData<int32_t>("jarsCompletedHighScore", 0); }
    int32_t NextJarIndex() const { return GetStateData<int32_t>("nextJarIndex", 0); }
    List ActiveJarsInfo() const { return GetStateData<List>("activeJarsInfo", List()); }
    List CollectedJarsList() const { return GetStateData<List>("collectedJarsList", List()); }

    // --- Phases ---

    // The start of the current run, in Unix seconds; 0 before the first run.
    int64_t StartTime() const { return startTime; }
    // Moves the event on by at most one phase if it is time, and loads the jars if they are needed.
    void Populate();
    void OptIn();
    // The seconds until the phase ends; negative once it is over.
    int64_t StateTimeRemaining() const;

    // Whether the event's popup should open by itself: once in each phase, and after that only when there is news.
    bool WantsToBeShown() const;
    void MarkShown();

    // --- Jars ---

    // Null for an empty place.
    Jar ActiveJar(int32_t jarIndex) const;
    const Jars &CollectedJars() const { return collectedJars; }
    bool IsJarComplete(int32_t i) const;
    int32_t NewJarsComplete() const;
    // The index of the first full jar, or -1.
    int32_t CompletedJarIndex() const;
    // Replaces the first full jar, or all of them, with the next jars of the queue. False if none is full.
    bool ReplaceCompletedJar();
    bool ReplaceCompletedJars();

    int32_t CurrentTier() const;
    // The rewards of a shelf in the current cabinet; index is counted from 0.
    Norvex::RewardModels GetRewardBundle(int32_t index) const;
    // The cabinet that is shown, from 0. When it is full, the next one appears only after ReplaceCompletedJar.
    int32_t Cabinet() const;
    // Whether this run has filled more jars than any before. False if no earlier run has filled one.
    bool NewHighScore() const { return JarsCompletedHighScore() > 0 && JarsCompletedHighScore() < JarsCompleted(); }
    bool NewHighScoreJustReached = false;

    // --- Progress in the last level ---

    bool CanMakeProgressOnLevelWin() const override { return true; }
    bool HasProgressed() const override;
    bool HasJarProgressed(int32_t i) const;
    // The number of pieces for this jar that the player has collected in the last level.
    int32_t CurrentJarProgress(int32_t i) const;
    int32_t JarProgressCount() const;
    // Goes round the jars with progress, from the last to the first: each call returns the index of the next one. With
    // forceAll, a new round includes all jars. Returns 0 if there is none.
    int32_t NextProgressJarIndex(bool forceAll);

    // Whether there is progress that the map and the popup should show.
    bool ProgressToShow() const { return progressToShow && CurrentState() != ModelState::INACTIVE; }
    void SetProgressToShow(bool value) { progressToShow = value; }

    std::vector<MatchGame::QuestGoal> CollectionGoals() const override;

    // For testers: adds a piece to the jar with this index.
    void DebugFakeProgress(int32_t i);

    static void Describe(TypeDescription<ZivozirJarPombleModel> type);

protected:
    void InitializeComponents() override;
    void AddEventListeners() override;
    void OnAchievementUpdated(AchievementUpdatedEvent &event) override;

    virtual void TrackHighScore();
    virtual void TrackResults();

private:
    void SetCurrentState(ModelState state) { SetStateData("currentState", int32_t(state)); }

    // Calls Populate, but only logs its errors, so that other listeners of the event are still called.
    void TryPopulate();
    void OnTimeKnown(TimeSpan ahead);
    void SelectStartTime();
    void UpdateModelState();
    void AwaitFreshState();
    void PopulateJars();
    void PopulateRewards();
    void OnStart();
    void OnResults();
    void OnEnd();

    // Null for an index outside of the queue, which is logged as an error.
    Jar QueuedJar(int32_t index) const;
    bool AddActiveJar(size_t activeIndex);
    int32_t JarQueueBounded(int32_t index) const;
    static bool ListContainsJar(const Jars &list, const JarDefinition &jar);
    bool Replace(int32_t i);

    void OnRefresh(AchievementRefreshEvent &event);
    void OnLevelLoad();
    void OnLevelPreWin(MatchGame::LevelPreWinEvent &) { OnLevelEnd(true); }
    void OnLevelLost(MatchGame::LevelLoseEvent &) { OnLevelEnd(false); }
    void OnLevelQuit(MatchGame::LevelQuitEvent &) { OnLevelEnd(false); }
    void OnLevelEnd(bool isWon);
    void OnProgress();
    void FillJars();
    void CollectAndReward(const Jar &jar);
    void PayShelf(int32_t shelf);
    // Null for an unknown bundle, which is logged as an error.
    const Norvex::RewardModels *BundleAt(int32_t index) const;

    void Save();
    void SaveActiveJars();
    void SaveCollectedJars();
    static List JarListToInfo(const Jars &jars);

    // True if the player has opted in before the servers' time was known in this run of the game.
    bool hasOptedInEarly = false;
    bool isAwaitingState = false;
    // The designers' defaults: a component of the model, or ownDefaults if the template has none.
    const ZivozirJarPombleDefaultConfig *defaults = nullptr;
    Owned<ZivozirJarPombleDefaultConfig> ownDefaults;

    int64_t startTime = 0;
    Jars jarQueue;
    // The open jars by index; some may be null.
    Jars activeJars;
    Jars collectedJars;
    std::vector<Norvex::RewardModels> rewards;
    std::vector<int32_t> progressJarIndexQueue;
    std::shared_ptr<ShelfRewardContext> rewardContext;
    bool populated = false;
    bool progressToShow = false;
    int32_t debugFakeProgress = -1;
};

}
