/*
 * Provides fakes that implement many feature interfaces at once and answer from one shared table
 * of facts. A test sets the table with a line of text, and getters made by the macros look up
 * their own name in it at every call. ProvideFakeFeatures binds an achievement, a service and an
 * event to the container, so game code that asks for any of these interfaces reaches a fake. Since
 * the answers are read when asked for, the facts can change after the fakes have been provided.
 */
#pragma once

#include "Game/Achievements/FakeAchievements.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Gem/FakeGemModel.h"

#include "Game/ChefOfTheIsland/IChefOfTheIslandManager.h"
#include "Game/LiveEvents/AirshipVault/IAirshipVaultHelper.h"
#include "Game/LiveEvents/BattlePass/IBattlePassMainQuestModel.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"
#include "Game/LiveEvents/BiscaneWalk/IBiscaneWalkQuestModel.h"
#include "Game/LiveEvents/ColorScramble/IColorScrambleGemModel.h"
#include "Game/LiveEvents/DadavUvori/IDadavUvoriQuestModel.h"
#include "Game/LiveEvents/DailySpecials/IDailySpecialsModels.h"
#include "Game/LiveEvents/Keno/IKenoGemModel.h"
#include "Game/LiveEvents/ModularFlyer/IModularFlyerGemModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/SurfStreak/ISurfStreakQuestModel.h"
#include "Game/LiveEvents/TierChallenge/ITierChallengeModels.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"
#include "Game/LiveEvents/VazedUrerad/IVazedUreradV2QuestModel.h"
#include "Game/Profile/IPlayerProfile.h"
#include "Game/RainbowRun/IRainbowRunManager.h"
#include "Game/RainbowRun/IRainbowRunTrackerModel.h"
#include "Game/Retention/IIncentivizedUpdateService.h"
#include "Game/Retention/IRetentionModels.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/RewardSetData.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

// Features that say what a table of cases wants of them.
namespace Tarrowby {

// "HasWon State=2": the answers by the names of their questions. A name alone is 1, what is not named 0, and of two
// the later counts.
struct Facts {
    // Replaces the whole table, so facts and call counts from an earlier case do not carry over.
    // "HasWon State=2" stores 1 for HasWon and 2 for State. References obtained from Of before
    // this call are no longer valid.
    static void Are(std::string_view text) {
        values.clear();
        for (const auto &fact : Split(text, ' ')) {
            const size_t sign = fact.find('=');
            // Without a sign the whole word is the name and the value is 1. A value must begin
            // with a whole number, as std::stoll throws otherwise.
            values[std::string(fact.substr(0, sign))] =
                sign == fact.npos ? 1 : std::stoll(std::string(fact.substr(sign + 1)));
        }
    }
    // Looking up an unknown name adds it with the value 0. Returning a reference lets the call
    // counters raise the value in place, and a test can read such a count by the name of the
    // method.
    static int64_t &Of(std::string_view name) { return values[std::string(name)]; }

private:
    // There is one table for the whole process, so facts last from test to test until Are is
    // called again.
    static inline std::map<std::string, int64_t> values;
};

// The name of the getter is the key, so getters of the same name in different fakes share a fact:
// IsOnLowTime answers for both the event and the service. Values are whole numbers, so
// "Progress=0.5" is read as 0 and a float getter can return only whole steps.
#define FACT(Type, Name)                                                                                               \
    Type Name() const override { return static_cast<Type>(Facts::Of(#Name)); }
// For methods that are not const. Their arguments are ignored, so the answer is the same for all
// callers.
#define QUESTION(Name, ...)                                                                                            \
    bool Name(__VA_ARGS__) override { return Facts::Of(#Name) != 0; }
// Counts its calls.
#define DEED(Name, ...)                                                                                                \
    void Name(__VA_ARGS__) override { ++Facts::Of(#Name); }

struct FakeRewardSource : Norvex::IRewardSource {
    std::optional<std::string> Id() const override { return "fake"; }
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string Context() const override { return {}; }
};

// One object behind all the event interfaces, so a cast from the event model to any of them
// succeeds. Where several bases declare the same getter, the one override here answers for all of
// them. TimeLeft has no fact and stays the field of FakeEventModel, 1000 unless a test sets it.
struct EventOfAllFamilies : FakeEventModel,
                            FakeGemModel,
                            Norvex::IStandardizedEventLayer,
                            IComingSoon,
                            IBattlePassMainQuestModel,
                            IBingoV2GemModel,
                            IBiscaneWalkQuestModel,
                            IColorScrambleGemModel,
                            IDadavUvoriQuestModel,
                            IDailySpecialGemModel,
                            IDailySpecialsQuestModel,
                            IKenoGemModel,
                            IModularFlyerGemModel,
                            INewMechanicsRevealQuestModel,
                            ISurfStreakQuestModel,
                            ITierChallengeOptInQuestModel,
                            ITreasureHuntGEMModel,
                            ITreasureHuntV2GemModel,
                            IVazedUreradV2QuestModel {
    static void Describe(TypeDescription<EventOfAllFamilies>) {}
    // The fact is the opposite of the getter, so that an event is active when the text says
    // nothing. This also replaces the field theIsActive, which has no effect here.
    bool IsActive() const override { return !Facts::Of("Inactive"); }
    Norvex::IRewardSource *RewardSource() override { return &source; }
    Dictionary ConfigTree() const override { return nullptr; }
    Dictionary Config() const override { return {}; }
    Dictionary StateObject() const override { return {}; }
    Dictionary Scores() const override { return {}; }
    int32_t TotalScore() const override { return 0; }
    std::string GetLevelMapping(int32_t) const override { return {}; }
    // Setters do nothing. CurrentLevel and UnlockedLevel keep returning their facts, whatever is
    // passed in.
    void SetCurrentLevel(int32_t) override {}
    void SetUnlockedLevel(int32_t) override {}
    const MultiTimedEventBonusComponent *TimedBonuses() const override { return nullptr; }
    const NewMechanicsAssets &Assets() const override { return assets; }
    std::string OpenPortalBehaviorKey() const override { return {}; }
    std::vector<IEventModel *> GetSubQuests() const override { return subQuests; }
    // Tasks and chests are numbered alike, so an index comes back unchanged.
    int32_t ChestIndexFromTaskIndex(int32_t taskIndex) const override { return taskIndex; }
    std::string TaskTimerText() const override { return "1m"; }
    bool OptedIn() const override { return Facts::Of("OptedIn"); }
    // Copies the fact into the user event at each call, so a change of UserEventState shows once
    // the getter has been called again.
    const UserEvent &GemUserEvent() const override {
        userEvent->State = GemUserEventState(Facts::Of("UserEventState"));
        return userEvent;
    }
    // These ids are fixed and independent of subQuests, which is empty until a test fills it.
    std::vector<std::string> SubQuestIds() const override { return {"a", "b"}; }

    FACT(Norvex::PlayerFacingStates, CurrentState)
    FACT(Norvex::QuestModelState, State)
    FACT(EventTaskState, TaskState)
    FACT(float, Progress)
    FACT(int64_t, GetTimeLeftInGoalWindow)
    FACT(int32_t, SafeProgress)
    FACT(int32_t, CurrentTaskIndex)
    FACT(int32_t, LevelsLeft)
    FACT(int64_t, GoalWindowTimeLeft)
    FACT(bool, IsGoalCompletable)
    FACT(bool, CanCompleteGoalInLevelAfterExpiration)
    FACT(bool, InLevelTimerEnabled)
    FACT(int32_t, InLevelTimerMaxLevelsLeft)
    FACT(int32_t, InLevelTimerMinTier)
    FACT(int64_t, InLevelTimerMaxTimeLeftMs)
    FACT(bool, DbBannerEnabled)
    FACT(int32_t, CoinPayout)
    FACT(int32_t, GetClaimableTaskCount)
    FACT(int32_t, MaxAutoPopup)
    FACT(int32_t, NumAutoPopup)
    FACT(int32_t, PreviousAutoPopupSession)
    FACT(int32_t, CooldownSessions)
    FACT(int32_t, CurrentTier)
    FACT(int32_t, WorldId)
    FACT(int32_t, LevelCount)
    FACT(int32_t, CurrentLevel)
    FACT(int32_t, UnlockedLevel)
    FACT(bool, MustPopOnActivate)
    FACT(bool, IsOnLowTime)
    FACT(bool, HasTerminationBlockers)
    void StartEvent() override {}
    // Raises no notification, unlike FakeStandardizedEvent, and changes no fact.
    void TerminateEvent() override {}
    FACT(bool, MustPopOnDeactivate)
    FACT(bool, PreviouslyCompleted)
    FACT(bool, PreviouslyExpired)
    FACT(bool, CanShowComingSoon)
    FACT(bool, FeatureServiceReady)
    FACT(bool, HasQuestConfig)
    FACT(bool, EndAutoPopDisabled)
    FACT(bool, HasInteractions)
    FACT(bool, TaskStarted)
    FACT(int32_t, TaskIndex)
    FACT(bool, DonutDuelEnabled)
    void BindThemeData(const Delegate<void(DadavUvoriThemeData *)> &) override {}
    FACT(bool, Started)
    FACT(bool, TimeValid)
    FACT(bool, ReadyForDrawing)
    FACT(bool, SkipToRewards)
    FACT(bool, IsPortalOpen)
    FACT(bool, IsPortalVisuallyOpen)
    FACT(bool, PortalWasOpenOnBeginningOfTheLastLevelPlayed)
    FACT(bool, CanAutoPopProgressPopup)
    FACT(bool, EventProgressUIFlowsEnabled)
    FACT(bool, CanLoseProgress)
    FACT(bool, WillLoseProgressOnLoss)
    FACT(bool, IsPreWarmed)
    FACT(bool, AllowInSideContent)
    FACT(bool, SkipSlider)
    FACT(bool, HasWon)
    FACT(bool, AutoPopupOnWin)
    FACT(bool, ShowClaimPopup)
    FACT(bool, EventWasStarted)
    FACT(bool, ShowUnlockPopup)
    FACT(bool, ShowFullRaceEndAnimation)
    FACT(bool, IsTaskSequenceCompleted)
    QUESTION(ShouldShowPremiumPurchasePopup)
    QUESTION(CanShowIntroPopup)
    QUESTION(CanSurfaceStartPopupInMapIdle)
    QUESTION(TryClaimAllTaskRewards)
    DEED(ResetQuest)

    FakeRewardSource source;
    // Held as a member because Assets returns a reference to it.
    NewMechanicsAssets assets;
    // Plain pointers that are not owned here. Whoever adds a quest must keep it alive as long as
    // the event may list it.
    std::vector<IEventModel *> subQuests;
};

// One achievement behind the lapsed player and Rainbow Run interfaces, read from the same facts as
// the event.
struct AchievementOfAllKinds : FakeAchievement,
                               ILapsedUserAchievementModel,
                               ILapsedPlayerV2AchievementModel,
                               IRainbowRunTrackerModel {
    // The result always holds a value. Without the fact it is 0 bonus moves, which is not the same
    // as no answer.
    std::optional<int32_t> TryGetBonusMoves(int32_t, int32_t) const override { return Facts::Of("BonusMoves"); }
    std::string Id() const override { return "achievement"; }
    // Shares its fact with the event, so "Inactive" turns off both of them.
    bool IsActive() const override { return !Facts::Of("Inactive"); }
    // The fact is not used up, so each call grants again while it is set. The grant points to the
    // source inside this object, which must outlive it, and carries a new, empty set of rewards.
    std::optional<Grant> TryGrantReward(RewardContainerProvider *) override {
        if (!Facts::Of("TryGrantReward"))
            return std::nullopt;
        return Grant{&source, std::make_shared<Norvex::RewardSetData>()};
    }

    FACT(int32_t, CurrentScore)
    FACT(int32_t, CurrentHighScore)
    FACT(int32_t, WeeksForHighScore)
    FACT(int32_t, NotifThreshold)
    void SetCurrentScore(int32_t) override {}
    // Like the setter above, this leaves the facts alone, so CurrentHighScore changes only through
    // Facts::Are.
    void SetAllTimeHighScore(int32_t) override {}
    void CSForceWeeklyHighScore(int32_t) override {}
    void OnEnd() override {}
    FACT(bool, IsBaseActive)
    FACT(bool, CanShowComponents)
    FACT(bool, SuppressPopup)
    FACT(bool, SuppressBadge)
    FACT(int64_t, EventTimeLeft)
    FACT(bool, IsTimeValid)
    FACT(bool, RewardEarnedToday)
    FACT(bool, ReadyForReward)
    FACT(int64_t, TimeUntilNextGiftSeconds)
    FACT(int64_t, TimeUntilNextSequenceEligibleSeconds)
    FACT(bool, ConfigIsActive)
    QUESTION(ShouldShowTimeInvalidPopup)

    FakeRewardSource source;
};

// One service behind five interfaces. Its IsActive is an ordinary fact named "IsActive", so it is
// inactive by default, whereas the event and the achievement are active unless "Inactive" is
// given.
struct ServiceOfAllFeatures : IAirshipVaultHelper,
                              IChefOfTheIslandManager,
                              IIncentivizedUpdateService,
                              IRainbowRunManager,
                              IUserIcon {
    std::string AirshipKey() const override { return ""; }
    // The callback is never called, so code that waits for the outcome of a purchase does not go
    // on.
    void Purchase(const Delegate<void(bool)> &) override {}
    FACT(int32_t, GetFinalCostInCoins)
    FACT(int64_t, TimeLeft)
    FACT(bool, IsOnLowTime)
    FACT(int32_t, MaxPopupShown)
    FACT(int32_t, NumShown)
    FACT(int32_t, StartingEpisode)
    FACT(int64_t, WelcomeLastSeenTimestamp)
    FACT(bool, DoesUserOwnVaultAirship)
    FACT(bool, IsAirshipAvailable)
    FACT(bool, IsRequired)
    FACT(bool, IsOptional)
    FACT(bool, IsUpdated)
    FACT(bool, IsActive)
    FACT(bool, TransitionToDefault)
    FACT(bool, UnlockedNewIsland)
    FACT(bool, TransitionToRainbowRun)
    void CheckForEndState() override {}
    // Reports no version, so callers must cope with an empty optional.
    std::optional<StoreVersion> Version() const override { return std::nullopt; }
    std::string UpdateUrl() const override { return ""; }
    Norvex::RewardModels Rewards() const override { return {}; }
    void ShowPopup() override {}
    // Stays false even after ShowPopup, which does nothing.
    bool IsShowing() const override { return false; }
    FACT(bool, HasEditedProfile)
    FACT(bool, HasSeenFTUE)
    QUESTION(CanShowReachedFirst)
    QUESTION(CanShowPassedAFriend)
    DEED(GrantRewards)
};

#undef FACT
#undef QUESTION
#undef DEED

// Adds a fixed map of models to a manager interface. Manager must have no other pure virtual
// method than Models, or the fake could not be created.
template <typename Manager>
struct FakeModels : Manager {
    const Norvex::IModelManager::ModelMap &Models() const override { return models; }
    Norvex::IModelManager::ModelMap models;
};

template <typename Manager>
void ProvideModel(const std::shared_ptr<Norvex::IEventModel> &model) {
    const auto manager = std::make_shared<FakeModels<Manager>>();
    // The id is read here once and becomes the key, so it must be set before the model is
    // provided. Changing it later does not move the entry.
    manager->models = {{model->Id(), model}};
    Norvex::Services::Container().BindInstance<Manager>(manager);
}

// Binds the same object under each listed interface, so all of them share one instance.
template <typename... Service>
void ProvideAs(const std::shared_ptr<ServiceOfAllFeatures> &fake) {
    (Norvex::Services::Container().BindInstance<Service>(fake), ...);
}

// With one event, "event", which all the managers know.
inline FakeEventModelManager &ProvideFakeFeatures() {
    // ProvideAchievement also needs a type that can be created without arguments, as the facts
    // supply its answers later.
    ProvideAchievement<AchievementOfAllKinds>();
    ProvideAs<IAirshipVaultHelper, IChefOfTheIslandManager, IIncentivizedUpdateService, IRainbowRunManager, IUserIcon>(
        std::make_shared<ServiceOfAllFeatures>());
    const auto events = std::make_shared<FakeEventModelManager>();
    // The event must be added before the next two calls, which take it from models[0]. Both
    // managers and the event manager then share the one instance, so a change to it is seen
    // through any of them.
    events->Add<EventOfAllFamilies>("event");
    ProvideModel<Norvex::IQuestModelManager>(events->models[0]);
    ProvideModel<IGemModelManager>(events->models[0]);
    Norvex::Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    // Lets a test add more events or reach the first one. Only the event manager lists later
    // additions, since the quest and gem managers got a map with the first event alone. The
    // reference relies on the container's binding to keep the manager alive, as the local pointer
    // ends here.
    return *events;
}

}
