#pragma once

#include "Game/EventKit/Quests/LevelPoolQuestModels.h"
#include "Game/LiveEvents/TallCake/IBakingOptInSource.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"
#include "Game/Player/AtStake.h"
#include "Game/Store/Purchases/PurchaseContexts.h"

#include "Engine/LiveEvents/TimeboxEvents.h"

namespace MatchGame {
struct LevelPreWinEvent;
struct LevelWinEvent;
}
namespace Norvex {
struct QuestModelCreated;
}

namespace Tarrowby {

class TierChallengeOptInQuestModel;
class TierChallengePurchaseContext;

// A run of the Tall Cake, which the code calls the tier challenge. The player has to win some levels in a world of its
// own, one after the other and without a loss. Enough stars from all of them bring a bonus.
class TierChallengeQuestModel final : public BaseLevelPoolQuestModel, public ITierChallengeQuestModel {
public:
    // What the challenge's screen shows next.
    enum class ViewStateType : int32_t { Default, IsLevelingUp, IsLevelLost, IsCompleted };
    struct RunResult {
        static constexpr int32_t None = 0, Completed = 1, Lost = 2;
    };
    static constexpr int32_t MAX_COMPLETION_COUNT = 3;

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;
    bool CanMakeProgressOnLevelWin() const override;
    bool WillLoseProgressOnLoss() const override { return LevelAttempted() && CanMakeProgressOnLevelWin(); }
    int32_t RoundsSinceStart() const override { return AttemptCount(); }

    // --- Settings ---

    int32_t WorldId() const override { return ConfigData<int32_t>("worldId", 1); }
    int32_t LevelCount() const override { return ConfigData<int32_t>("levelCount", 5); }
    std::string GetLevelMapping(int32_t levelId) const override;
    int32_t BonusStarsTreshold1() const { return ConfigData<int32_t>("bonusStarsTreshold1", 12); }
    int32_t BonusStarsTreshold2() const { return ConfigData<int32_t>("bonusStarsTreshold2", 15); }
    Value BonusReward1() const { return ValueAt(ConfigTree(), "bonusReward1"); }
    Value BonusReward2() const { return ValueAt(ConfigTree(), "bonusReward2"); }
    // The time for which a run may be played, in seconds, even if the challenge ends earlier.
    int32_t GuaranteedTime() const { return ConfigData<int32_t>("guaranteedTime", 10800); }
    List DifficultyBadges() const { return ConfigData<List>("difficultyBadges", List(nullptr)); }
    // The difficulty that designers have set for the tier, else that of the level itself.
    int32_t GetTierDifficulty(int32_t tier) const;
    // In milliseconds.
    int64_t GetDurationTime() const;

    // --- Saved state. The setters leave the saving to the caller ---

    // The stars of each level, by its number as text.
    Dictionary Tiers() const { return GetStateData<Dictionary>("tiers", nullptr); }
    void SetTiers(const Dictionary &tiers) { Remember("tiers", tiers); }
    int32_t UnlockedLevel() const override { return GetStateData<int32_t>("unlockedLevel", -1); }
    void SetUnlockedLevel(int32_t value) override { Remember("unlockedLevel", value); }
    int32_t CurrentLevel() const override { return GetStateData<int32_t>("currentLevel", -1); }
    void SetCurrentLevel(int32_t value) override { Remember("currentLevel", value); }
    bool LevelAttempted() const { return AtStake::Get<bool>(*this, "levelAttempted", false); }
    void SetLevelAttempted(bool value) { Remember("levelAttempted", value); }
    int32_t AttemptCount() const override { return GetStateData<int32_t>("attemptCount", 0); }
    void SetAttemptCount(int32_t value) { Remember("attemptCount", value); }
    int32_t LastResult() const { return GetStateData<int32_t>("lastResult", RunResult::None); }
    void SetLastResult(int32_t value) { Remember("lastResult", value); }
    int32_t TutorialCompleted() const { return GetStateData<int32_t>("tutorialCompleted", 0); }
    void SetTutorialCompleted(int32_t value) { Remember("tutorialCompleted", value); }
    // Whether the last tier was won, and the bonus for its stars isn't paid yet.
    bool BonusOwed() const { return GetStateData<bool>("bonusOwed", false); }
    void SetBonusOwed(bool value) { Remember("bonusOwed", value); }
    Dictionary EventLevels() const { return GetStateData<Dictionary>("eventLevels", nullptr); }
    void SetEventLevels(const Dictionary &levels) { Remember("eventLevels", levels); }

    // --- Derived values ---

    int32_t TotalStars() const;
    int32_t MaxStars() const { return LevelCount() * 3; }
    int32_t CurrentTier() const;
    int32_t CompletedTier() const override;
    int32_t CompletedTierStars() const { return StarsOf(CompletedTier()); }
    int32_t StarsOf(int32_t level) const;
    bool HasBonus() const { return TotalStars() >= BonusStarsTreshold1() && !HasPerfect(); }
    bool HasPerfect() const { return TotalStars() >= BonusStarsTreshold2(); }
    // Whether the level that was won last has brought the stars for this bonus.
    bool HasReachedBonusInCompletedTier() const { return HasReachedInCompletedTier(BonusStarsTreshold1()); }
    bool HasReachedPerfectInCompletedTier() const { return HasReachedInCompletedTier(BonusStarsTreshold2()); }

    ViewStateType ViewState() const { return viewState; }
    void SetViewState(ViewStateType state) { viewState = state; }
    // The tier that was current when a level was last loaded or unloaded.
    int32_t TrackingTierId() const { return trackingTierId; }

    // --- Actions ---

    // Resets the run, so that it can be entered again.
    void Reset();
    // With resetAfterCompleted the stars stay, so that they can still be seen until the next run.
    void ResetProgression(bool resetAfterCompleted);
    void AcknowledgeQuestCompletion();
    void Complete() { IncreaseCompletionCount(); }

    static void Describe(TypeDescription<TierChallengeQuestModel> type);

protected:
    void AddEventListeners() override;
    void RemoveEventListeners() override;
    void OnQuestModelComplete(Norvex::QuestModelCompleted &event) override;
    void OnFinishUserStateChangeEvent() override;

private:
    TierChallengeOptInQuestModel *Entry() const;
    bool HasReachedInCompletedTier(int32_t stars) const;
    // Whether the player has gone on with another device since the level was loaded here.
    bool HasGoneOnElsewhere() const;
    // Whether the player is in the run's levels. Stays true if the run has ended meanwhile.
    bool IsPlayed() const;
    void EndEntryIfExpired();

    void OnEntryCreated(Norvex::QuestModelCreated &event);
    void Forfeit();
    void OnLevelLoaded();
    void OnLevelUnloaded();
    void OnLevelPreWin(MatchGame::LevelPreWinEvent &event);
    void OnLevelWin(MatchGame::LevelWinEvent &event);
    void OnLevelLost();
    void SaveTier(int32_t stars);
    void PayBonus();

    ViewStateType viewState = ViewStateType::Default;
    int32_t trackingTierId = 0;
    // The number of the run whose level is being played.
    int32_t playedRun = 0;
    // Whether the game was closed during a level, which ends the run.
    bool isForfeited = false;
    Norvex::BusHandlers levelHandlers;
};

// The quest through which the player enters the challenge: now and then for free, and otherwise for coins.
class TierChallengeOptInQuestModel final : public BaseTBQuestModel,
                                           public ITierChallengeOptInQuestModel,
                                           public IBakingOptInSource {
public:
    static constexpr std::string_view TIMEBOX = "BakingChallengeFreeOptIn";

    std::string Context() const override { return context; }
    void Activate() override;

    // In coins; FreeEntryTimer is in seconds.
    int32_t Cost() const { return ConfigData<int32_t>("CostPerEntry", 20); }
    int32_t FreeEntryTimer() const { return ConfigData<int32_t>("FreeEntry_timer", 480); }
    Value FreeEntryReward() const { return ValueAt(ConfigTree(), "FreeEntryReward"); }

    bool OptedIn() const override { return GetStateData<bool>("OptedIn", false); }
    void SetOptedIn(bool value) { SetStateData("OptedIn", value); }
    bool FreeEntryOpened() const { return GetStateData<bool>("FreeEntryOpened", false); }
    void SetFreeEntryOpened(bool value) { SetStateData("FreeEntryOpened", value); }
    int64_t LastFreeEntryGivenTimestamp() const { return GetStateData<int64_t>("lastFreeEntryGivenTimestamp", 0); }
    void SetLastFreeEntryGivenTimestamp(int64_t value) { SetStateData("lastFreeEntryGivenTimestamp", value); }
    bool StartNotificationSent() const override { return GetStateData<bool>("startNotificationSent", false); }
    void SetStartNotificationSent(bool value) override { SetStateData("startNotificationSent", value); }

    Tarrowby::TierChallengeQuestModel *TierChallengeQuestModel() const;
    std::vector<Norvex::IEventModel *> GetSubQuests() const override;

    // Only takes the payment. The caller must let the player in once the entry has been paid.
    void Buy(const std::string &productId);
    // Always null, since Buy needs only the product's id.
    std::shared_ptr<Norvex::IPurchasableItem> BuyInStoreItem() const { return nullptr; }
    void OptInComplete(bool isFree);

    static void Describe(TypeDescription<TierChallengeOptInQuestModel> type);

protected:
    void AddEventListeners() override;

private:
    void OnTimeboxFinished(Norvex::TimeboxEventFinishedEvent &event);

    std::string context{Norvex::RewardConstants::Context::FREE};
    std::shared_ptr<TierChallengePurchaseContext> purchase;
};

// The purchase of an entry, at the price that the event sets.
class TierChallengePurchaseContext final : public StoredPurchaseContext {
public:
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;

    int32_t cost = 0;
};

}
