/*
 * Connects a quest to the player's data, loads its UI templates once the feature's content is
 * ready, and tells when the quest runs. Initialize and Activate both lead to
 * LoadComponentResources, which either loads at once or leaves a handler that loads after a later
 * feature event. Times come from the quest's own variables first and otherwise from its main
 * quest, through AskMainQuest.
 */
#include "Game/EventKit/Quests/BaseTBQuestModel.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/WendalInventory.h"
#include "Game/UI/Templates/UITemplateComponent.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/Extensions.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using FeatureStateChange = FeatureService::FeatureStateChangeEvent;

BaseTBQuestModel::~BaseTBQuestModel() = default;

void BaseTBQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                  QuestModelManager &questModelManager) {
    // The player's components are fetched before the base class's Initialize, so whatever that
    // calls on this object finds them set.
    user = ServiceRef<User>().Get();
    inventory = user->GetComponent<Inventory>();
    stats = user->GetComponent<Stats>();
    levelProgressionManager = user->GetComponent<ILevelProgressionManager>();
    featureServiceHelper = GetComponent<FeatureServiceHelper>();
    BaseQuestModel::Initialize(id, questManager, questModelManager);
    // IsBaseActive is asked instead of IsActive, which stays false until the feature is ready.
    // Waiting for that is the job of LoadComponentResources, so it has to be called earlier.
    if (IsBaseActive())
        LoadComponentResources();
}

void BaseTBQuestModel::InitializeServices() {
    BaseQuestModel::InitializeServices();
    levelDataPayload = ServiceRef<ILevelDataPayload>().Get();
}

void BaseTBQuestModel::Activate() {
    BaseQuestModel::Activate();
    // Each activation overwrites the stored count, so RoundsSinceStart begins at 0 again.
    // Activated at 120 rounds, the quest reports 5 once the player has 125.
    SetRoundsAtStart(stats->TotalRoundsPlayed());
    LoadComponentResources();
}

// --- UI templates ---

bool BaseTBQuestModel::FeatureServiceReady() const {
    return !featureServiceHelper || featureServiceHelper->FeatureServiceReady();
}

void BaseTBQuestModel::LoadComponentResources() {
    // Only template components that aren't loaded yet count. Without one, neither a load nor a
    // handler is needed.
    const bool waits = std::ranges::any_of(Components(), [](const Owned<DataAsset> &component) {
        const auto part = dynamic_cast<const UITemplateComponent *>(component.get());
        return part && part->State() == UITemplateComponent::AssetState::NotLoaded;
    });
    if (!waits)
        return;
    if (FeatureServiceReady())
        UITemplateComponent::LoadUITemplateComponentAssets(*this);
    else
        featureHandlers.Add<FeatureStateChange>(this, &BaseTBQuestModel::OnFeatureStateChange);
}

void BaseTBQuestModel::OnFeatureStateChange() {
    // A state change may leave this feature still unready. The handler then stays registered and
    // waits for the next one.
    if (!FeatureServiceReady())
        return;
    // Removed before loading, so further state changes don't start the load again.
    featureHandlers.Remove();
    UITemplateComponent::LoadUITemplateComponentAssets(*this);
}

void BaseTBQuestModel::RemoveEventListeners() {
    BaseQuestModel::RemoveEventListeners();
    // The handler may still be waiting for content that never became ready.
    featureHandlers.Remove();
}

// --- Levels ---

bool BaseTBQuestModel::CanMakeProgressOnLevelWin() const {
    return IsActive() && levelDataPayload->CurrentLevel() == levelDataPayload->UnlockedLevel() &&
           !levelProgressionManager->IsSideContentActive();
}

bool BaseTBQuestModel::FirstAttemptWinOnLevel() const {
    return levelProgressionManager->Levels()[levelDataPayload->CurrentLevel()].FailedAttemptsToWin() == 0;
}

int32_t BaseTBQuestModel::RoundsSinceStart() const { return stats->TotalRoundsPlayed() - RoundsAtStart(); }

// --- Times ---

int64_t BaseTBQuestModel::AskMainQuest(int64_t (BaseTBQuestModel::*time)() const) const {
    // The time is asked through a member pointer to a virtual method, so an override in the main
    // quest's class is used. A main quest that is missing or of another class gives 0.
    const std::string mainQuest = MainQuestId();
    const auto *main =
        mainQuest.empty() ? nullptr : dynamic_cast<const BaseTBQuestModel *>(questModelManager().GetById(mainQuest));
    if (!main)
        return 0;
    // The flag breaks circles. If A and B name each other, A asks B, B asks A, and A finds its
    // flag set and answers 0 instead of recursing without end. The error is logged once per quest
    // object, since times may be asked for often.
    if (isAskingMainQuest) {
        if (!std::exchange(hasReportedCircle, true))
            Services::GetLogger<BaseTBQuestModel>().Error("The quests {0} and {1} are main quests of each other", Id(),
                                                          mainQuest);
        return 0;
    }
    isAskingMainQuest = true;
    const int64_t answer = (main->*time)();
    isAskingMainQuest = false;
    return answer;
}

int64_t BaseTBQuestModel::StartTime() const {
    // A value of 0 counts as not set, so the search goes on to "recurrenceStart" and then to the
    // main quest.
    for (const std::string_view name : {std::string_view(startTimeId), std::string_view("recurrenceStart")})
        if (const auto start = GetVarsData<int64_t>(name, defaultStartTime))
            return start;
    return AskMainQuest(&BaseTBQuestModel::StartTime);
}

int64_t BaseTBQuestModel::EndTime() const {
    const auto end = GetVarsData<int64_t>("expiresAt", defaultEndTime);
    return end ? end : AskMainQuest(&BaseTBQuestModel::EndTime);
}

std::string BaseTBQuestModel::MillisecondsToDateString(int64_t ms) {
    // The integer division drops the milliseconds: 1999 becomes 1. A time of 0 is formatted like
    // any other, so callers that want to show "no date" must check the time first.
    return ToText(DateTimeUtil::GetDateTimeOf(ms / 1000), "yyyy-MM-dd");
}

int32_t BaseTBQuestModel::RewardSeed(std::initializer_list<std::string_view> parameters) const {
    // For a player without a social id, only the quest's id and the parameters vary the seed.
    return Extensions::RewardSeed(Id(), user->SocialId().value_or(""), parameters);
}

void BaseTBQuestModel::Describe(TypeDescription<BaseTBQuestModel> type) { type.Base<BaseQuestModel>().Abstract(); }
DESCRIBED_TYPE(BaseTBQuestModel, "Tarrowby.BaseTBQuestModel")

}
