/*
 * Tells for each world which level is current and unlocked, where its records are and which bundle
 * a level uses. The main map and the rainbow run keep their progress in User and RainbowRun. The
 * worlds of quests remember only a quest's id, which they choose when an island transition starts,
 * and pass each question on to that quest. The medal code works on whichever progression it was
 * given.
 */
#include "Game/Player/Worlds/WorldProgressions.h"

#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/GoldMedals/IGoldMedalQuestModel.h"
#include "Game/LiveEvents/IslandStroll/IBiscaneWalkQuestModel.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"
#include "Game/Player/AtStake.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/RainbowRun.h"
#include "Game/Player/SessionDataStorage.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Player/Worlds/RainbowRunLevelUtil.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/LiveEvents/Quests/AbstractQuestModel.h"
#include "Engine/LiveEvents/Quests/QuestEvents.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"

namespace Tarrowby {

using namespace Norvex;

// Gives null both without a quest manager and without an active quest of this type, so callers
// need just one test.
template <typename Quest>
static Quest *FirstActiveQuestOfWorld() {
    const auto *quests = Services::Container().ResolveOpt<IQuestModelManager>();
    return quests ? quests->GetFirstActiveQuest<Quest>() : nullptr;
}

// --- Medals ---

LevelData GoldMedalLevelProgressionData::RecordOf(std::optional<int32_t> levelId) const {
    // Without an id this is the record of the level that is current in this world at the time of
    // the call.
    return levelProgression.Levels()[levelId.value_or(levelProgression.CurrentLevel())];
}

GoldMedalStateEnum GoldMedalLevelProgressionData::GetCurrentGoldMedalState(std::optional<int32_t> levelId) const {
    return RecordOf(levelId).GoldMedalState();
}

void GoldMedalLevelProgressionData::ChangeState(GoldMedalStateEnum value, std::optional<int32_t> levelId) {
    StateRecord record(RecordOf(levelId).StateData());
    // Attempted holds only as long as the attempt, so it is put at stake like the attempt counters
    // and given up when the attempt ends. The other states are results and go straight into the
    // record.
    if (value == GoldMedalStateEnum::Attempted)
        AtStake::Put(record, LevelData::GOLD_MEDAL_STATE, int32_t(value));
    else
        RecordOf(levelId).ChangeGoldMedalState(value);
}

bool GoldMedalLevelProgressionData::HasGoldMedal(std::optional<int32_t> levelId) const {
    // A stored success counts only while a medal event is active. Afterwards the answer is false,
    // though the record remains.
    return IsGoldMedalActive() && GetCurrentGoldMedalState(levelId) == GoldMedalStateEnum::Success;
}

int32_t GoldMedalLevelProgressionData::GoldMedalCount() const {
    // Medals are counted per world type, so each world has its own total.
    return user.GetComponent<Stats>()->GetGoldMedalCount(levelProgression.Type());
}

void GoldMedalLevelProgressionData::SetGoldMedalCount(int32_t value) {
    user.GetComponent<Stats>()->SetGoldMedalCount(value, levelProgression.Type());
}

bool GoldMedalLevelProgressionData::IsGoldMedalActive() const {
    return FirstActiveQuestOfWorld<IGoldMedalQuestModel>() != nullptr;
}

// --- Main map ---

int32_t DefaultLevelProgression::CurrentLevel() const { return user.CurrentLevel; }
void DefaultLevelProgression::SetCurrentLevel(int32_t value) { user.CurrentLevel = value; }
int32_t DefaultLevelProgression::UnlockedLevel() const { return user.UnlockedLevel(); }
int32_t DefaultLevelProgression::UnlockedEpisode() const { return user.UnlockedEpisode(); }
int32_t DefaultLevelProgression::MaxLevel() const { return user.MaxLevel(); }
int32_t DefaultLevelProgression::MaxEpisode() const { return user.MaxEpisode(); }
ILevels &DefaultLevelProgression::Levels() const { return *user.GetComponent<Tarrowby::Levels>(); }

// Noted in the session, so that the player's own progress can be told from progress that the backend brings.
static void NoteProgress(std::string_view world, int32_t unlockedLevel) {
    ServiceRef<ISessionDataStorage>()->Set(world, unlockedLevel);
}

void DefaultLevelProgression::SetUnlockedLevel(int32_t value) {
    user.SetUnlockedLevel(value);
    // Reads the level back from the user, so the session gets the value that was really kept and
    // not just the one asked for.
    NoteProgress("unlockedLevel", user.UnlockedLevel());
}

int32_t DefaultLevelProgression::GetEpisodeFromLevel(int32_t level) const {
    return LevelUtil::GetEpisodeFromLevel(level);
}

std::pair<int32_t, int32_t> DefaultLevelProgression::GetEpisodeLevelRange(int32_t episode) const {
    return LevelUtil::GetEpisodeLevelRange(episode);
}

std::string DefaultLevelProgression::GetLevelBundleMapping(int32_t level) const {
    return Services::Config()->Get<LevelMappingConfig>()->GetLevelBundleMapping(Type(), ToText(level));
}

// --- Rainbow run ---

RainbowRunLevelProgression::RainbowRunLevelProgression(User &user)
    : run(*user.GetComponent<RainbowRun>()), medals(user, *this) {}

int32_t RainbowRunLevelProgression::CurrentLevel() const { return run.CurrentLevel; }
void RainbowRunLevelProgression::SetCurrentLevel(int32_t value) { run.CurrentLevel = value; }
// A level record needs the real level, which is the same for all runs: a current level of 7 still
// gives 1 here.
int32_t RainbowRunLevelProgression::LevelId() const { return RainbowRunLevelUtil::GetRealLevelId(CurrentLevel()); }
int32_t RainbowRunLevelProgression::UnlockedLevel() const { return run.UnlockedLevel(); }
void RainbowRunLevelProgression::SetUnlockedLevel(int32_t value) {
    run.SetUnlockedLevel(value);
    // Has a key of its own, so that it doesn't overwrite the note of the main map.
    NoteProgress("rainbowRun", run.UnlockedLevel());
}
ILevels &RainbowRunLevelProgression::Levels() const { return run.Levels(); }

std::string RainbowRunLevelProgression::GetLevelBundleMapping(int32_t level) const {
    const LevelMappingConfig &mapping = *Services::Config()->Get<LevelMappingConfig>();
    // The level is first turned into its place in the rainbow run, and only that place is looked
    // up in the mapping.
    return mapping.GetLevelBundleMapping(Type(), ToText(mapping.PlaceInRainbowRun(level)));
}

// --- Worlds of quests ---

QuestLevelProgression::QuestLevelProgression() {
    // Registered in the base class, so that each world of quests reacts to transitions through its
    // own ChooseQuest.
    Services::Event()->AddEventHandler<IslandTransitionStartEvent>(
        this, &QuestLevelProgression::OnIslandTransitionStartEvent);
}

void QuestLevelProgression::OnIslandTransitionStartEvent(IslandTransitionStartEvent &event) {
    if (event.NewWorldType == Type())
        ChooseQuest();
    else
        Choose(nullptr);
}

void QuestLevelProgression::Choose(const ISideWorldQuestModel *quest) {
    // Keeps the id and not the pointer, so nothing dangles when the manager drops the model.
    // Quest() looks it up again at each call.
    questId = quest ? std::optional(quest->Id()) : std::nullopt;
}

ISideWorldQuestModel *QuestLevelProgression::Quest() const {
    if (!questId)
        return nullptr;
    const auto quests = ServiceRef<IQuestModelManager>()->GetByType<ISideWorldQuestModel>();
    const auto found = std::ranges::find(quests, *questId, &ISideWorldQuestModel::Id);
    // The id may outlive its quest, so this can be null even after a choice. Callers must test it.
    return found != quests.end() ? *found : nullptr;
}

// With 20 levels, a quest that was completed before gives 20 as the current level and 21 as the
// unlocked one, whatever the quest itself stores.
int32_t QuestLevelProgression::CurrentLevel() const {
    const ISideWorldQuestModel *quest = Quest();
    if (!quest)
        return 1;
    return quest->PreviouslyCompleted() ? quest->LevelCount() : quest->CurrentLevel();
}

void QuestLevelProgression::SetCurrentLevel(int32_t value) {
    // Without a quest the value is dropped. Otherwise it is cut to MaxLevel, one past the last
    // level.
    if (ISideWorldQuestModel *quest = Quest())
        quest->SetCurrentLevel(std::min(value, MaxLevel()));
}

int32_t QuestLevelProgression::UnlockedLevel() const {
    const ISideWorldQuestModel *quest = Quest();
    // MaxLevel also serves a missing quest, for which it is 1.
    return quest && !quest->PreviouslyCompleted() ? quest->UnlockedLevel() : MaxLevel();
}

void QuestLevelProgression::SetUnlockedLevel(int32_t value) {
    if (ISideWorldQuestModel *quest = Quest())
        quest->SetUnlockedLevel(std::min(value, MaxLevel()));
}

// One more than the quest's levels, so that winning the last one can still raise the unlocked
// level. With 20 levels, 21 is accepted and 22 is cut to 21.
int32_t QuestLevelProgression::MaxLevel() const { return Quest() ? Quest()->LevelCount() + 1 : 1; }
int32_t QuestLevelProgression::MinEpisode() const { return Quest() ? Quest()->WorldId() : 1; }

std::string QuestLevelProgression::GetLevelBundleMapping(int32_t level) const {
    return Quest() ? Quest()->GetLevelMapping(level) : "";
}

void BiscaneWalkLevelProgression::ChooseQuest() {
    if (const auto *running = FirstActiveQuestOfWorld<IBiscaneWalkQuestModel>())
        return Choose(running);
    // Without an active quest, the one chosen earlier stays if its rewards were granted, so its
    // finished world can still be shown.
    if (Quest() && Quest()->State() == QuestModelState::RewardsGranted)
        return;
    // Neither a running nor a rewarded quest is left, so the world falls back to its values for a
    // missing quest.
    Choose(nullptr);
    Services::GetLogger<BiscaneWalkLevelProgression>().Warn(
        {"BiscaneWalkLevelProgression OnIslandTransitionStartEvent transitioning to biscane walk without valid "
         "model to play! Should be caught in OnMapReady",
         CallSite("OnIslandTransitionStartEvent", std::source_location::current())});
}

TierChallengeLevelProgression::TierChallengeLevelProgression() {
    // A challenge may become active without a transition, so activations are heard as well as the
    // base class's event.
    Services::Event()->AddEventHandler<QuestModelActivated>(this,
                                                            &TierChallengeLevelProgression::OnQuestModelActivated);
}

void TierChallengeLevelProgression::ChooseQuest() {
    // Without an active opt-in quest the earlier choice stays.
    if (const auto *optIn = FirstActiveQuestOfWorld<ITierChallengeOptInQuestModel>()) {
        const std::vector<IEventModel *> challenges = optIn->GetSubQuests();
        // Takes the first challenge. If it has another type, the cast gives null and Choose clears
        // the id.
        Choose(challenges.empty() ? nullptr : dynamic_cast<ITierChallengeQuestModel *>(challenges.front()));
    }
}

void TierChallengeLevelProgression::OnQuestModelActivated(QuestModelActivated &event) {
    // The cast only filters out other quests. The choice goes to the first active challenge, which
    // need not be the one in the event.
    if (dynamic_cast<ITierChallengeQuestModel *>(event.QuestModel))
        Choose(FirstActiveQuestOfWorld<ITierChallengeQuestModel>());
}

}
