/*
 * Runs the word puzzle: winning a level at the first attempt uncovers one more letter, and the
 * last letter has the quest's state checked. Activate sets up the word, its reward and a shuffled
 * order of letters. OnLevelLoaded notes whether an attempt is the first and listens for its
 * outcome, and OnWin moves the letter count on. Count and order together decide which letters are
 * visible. The main event remembers which word has been announced, and the tracking class reports
 * the puzzle's progress.
 */
#include "Game/LiveEvents/IcingLetters/ZozivAdUvuvireQuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Quests/QuestEvents.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "GameServices/quest/QuestManager.h"

#include <numeric>

namespace Tarrowby {

using namespace Norvex;

static TypedLogger &WordLogger() { return Services::GetLogger<ZozivAdUvuvireSubQuestModel>(); }

// --- The word ---

void ZozivAdUvuvireSubQuestModel::Activate() {
    BaseTBQuestModel::Activate();
    if (const auto *guide = GetComponent<QuestFtue>())
        guide->ResetState(*this);
    if (const auto *warning = GetComponent<QuestExpirationWarning>())
        warning->ResetState(this);
    const size_t index = size_t(std::max(0, WordIndex()));
    // Null past the end of the list, which leaves the word empty and the stored reward untouched.
    // Words and rewards are matched by position: at index 2 the third reward goes with the third
    // word.
    const auto at = [index](const List &list) { return list && index < list.Count() ? list[index] : Value(); };
    SetWord(TryConvert<std::string>(at(Words())).value_or(""));
    WordLogger().Debug("[ZaU] Word: {0}", Word());
    if (const Value reward = at(ConfigData<List>("rewards", List())); !reward.IsNull())
        SetStateData("rewards", reward.Clone());
    // Draws the order in which wins uncover the letters, and stores it so that it holds until the
    // next activation. For "honey" the places 0 to 4 may become 3, 0, 4, 1, 2, and the first win
    // then uncovers the e.
    std::vector<int32_t> places(ToUtf32(Word()).size());
    std::iota(places.begin(), places.end(), 0);
    Randomizer(Randomizer::RandomSeed()).ShuffleList(places);
    const List order;
    for (const int32_t place : places)
        order.Add(place);
    SetRewardOrder(order);
    SetRevealCharacterIndex(-1);
}

// Drops the cached count of days, which may not include the one that has just begun.
void ZozivAdUvuvireSubQuestModel::OnReset(QuestStateReset &event) {
    if (event.Key == Id())
        questManager().RemoveRecurrenceCacheEntry(Id());
}

RewardInfo ZozivAdUvuvireSubQuestModel::RewardInfo() const {
    Norvex::RewardInfo info = BaseTBQuestModel::RewardInfo();
    std::vector<RewardInfoData> rewards = info.Rewards();
    const auto place = std::ranges::find(rewards, "", &RewardInfoData::Key);
    const Dictionary own = GetStateData<Dictionary>("rewards", nullptr);
    // The entry that the search has found is overwritten with the reward that Activate stored. If
    // either is missing, the base class's rewards are returned as they are.
    if (place != rewards.end() && own) {
        place->FromObject(own);
        info.SetRewards(std::move(rewards));
    }
    return info;
}

// A solved word still counts as active while the words aren't all collected and the feature
// service is ready. Code that mustn't take wins for a solved word asks the base class instead, as
// IsPlayed does.
bool ZozivAdUvuvireSubQuestModel::IsActive() const {
    const bool isSolved = State() == QuestModelState::Completed || State() == QuestModelState::RewardsGranted;
    return BaseTBQuestModel::IsActive() || (isSolved && !AllWordsCollected() && FeatureServiceReady());
}

bool ZozivAdUvuvireSubQuestModel::AllWordsCollected() const {
    return WordIndex() >= int32_t(Words().Count()) &&
           (State() == QuestModelState::RewardsGranted || State() == QuestModelState::Expired);
}

// Letters placed at CharacterCount or later in the order are hidden. With the order 3, 0, 4, 1, 2
// and a count of 2, the indices 4, 1 and 2 are hidden, 3 and 0 visible. Without a stored order
// nothing is visible.
bool ZozivAdUvuvireSubQuestModel::IsCharacterVisible(int32_t characterIndex) const {
    const List order = RewardOrder();
    for (int32_t hidden = CharacterCount(); order && hidden < int32_t(order.Count()); ++hidden)
        if (TryConvert<int32_t>(order[size_t(hidden)]) == characterIndex)
            return false;
    return bool(order);
}

bool ZozivAdUvuvireSubQuestModel::ShouldShowPopup() {
    const auto *guide = GetComponent<QuestFtue>();
    const auto *warning = GetComponent<QuestExpirationWarning>();
    return (guide && guide->ShouldShow(this, false)) ||
           (State() == QuestModelState::InProgress && warning && warning->ShouldShowWarningPopup(*this, false));
}

void ZozivAdUvuvireSubQuestModel::RefreshLastProgress() {
    displayOnFinalWin = false;
    BaseTBQuestModel::RefreshLastProgress();
}

// --- Levels ---

void ZozivAdUvuvireSubQuestModel::AddEventListeners() {
    BaseTBQuestModel::AddEventListeners();
    handlers.Add<QuestStateReset>(this, &ZozivAdUvuvireSubQuestModel::OnReset);
    handlers.Add<LevelLoadedPreAttemptIncrement>(this, &ZozivAdUvuvireSubQuestModel::OnLevelLoaded);
}
void ZozivAdUvuvireSubQuestModel::RemoveEventListeners() {
    BaseTBQuestModel::RemoveEventListeners();
    // The attempt's listeners are kept apart in attemptHandlers, so they have to be removed here
    // too.
    EndAttempt();
}

bool ZozivAdUvuvireSubQuestModel::IsPlayed() const {
    return BaseTBQuestModel::IsActive() && !levelProgressionManager->IsSideContentActive();
}
bool ZozivAdUvuvireSubQuestModel::IsFirstAttempt() const {
    const int32_t level = levelDataPayload->CurrentLevel();
    // OnLevelLoaded saw no failed attempts, but the running one may have been counted since, so 1
    // still passes.
    return attemptingLevel == level && levelProgressionManager->Levels()[level].FailedAttemptsToWin() <= 1;
}
bool ZozivAdUvuvireSubQuestModel::IsBeforeFirstAttempt() const {
    const int32_t level = levelDataPayload->CurrentLevel();
    // Covers the time before the level is loaded, when attemptingLevel is still 0 and
    // IsFirstAttempt says no.
    return IsPlayed() && attemptingLevel == 0 && levelProgressionManager->Levels()[level].FailedAttemptsToWin() == 0;
}

bool ZozivAdUvuvireSubQuestModel::CanMakeProgressOnLevelWin() const {
    return IsActive() && !levelProgressionManager->IsSideContentActive() &&
           (IsFirstAttempt() || IsBeforeFirstAttempt()) &&
           levelProgressionManager->Levels()[levelDataPayload->CurrentLevel()].Score() < 1;
}

void ZozivAdUvuvireSubQuestModel::OnLevelLoaded() {
    const int32_t level = levelDataPayload->CurrentLevel();
    const LevelData record = levelProgressionManager->Levels()[level];
    if (!IsPlayed() || record.Score() > 0)
        return;
    // 0 marks an attempt that can't uncover a letter: level 12 gives 12 without failures, and 0
    // after two. The listeners are added either way, because OnWin also has to notice a late win.
    attemptingLevel = record.FailedAttemptsToWin() == 0 ? level : 0;
    moveConsumed = false;
    // Drops listeners left by an earlier loading, which would otherwise be called beside the new
    // ones.
    attemptHandlers.Remove();
    using Self = ZozivAdUvuvireSubQuestModel;
    attemptHandlers.Add<MatchGame::LevelPreWinEvent>(this, &Self::OnWin);
    attemptHandlers.Add<MatchGame::LevelLoseEvent>(this, &Self::OnLoss);
    attemptHandlers.Add<MatchGame::LevelQuitEvent>(this, &Self::OnLoss);
    attemptHandlers.Add<MatchGame::LevelMoveConsume>(this, &Self::OnMove);
}

void ZozivAdUvuvireSubQuestModel::OnMove() {
    // Only the first move of a first attempt is logged; moveConsumed keeps later moves quiet until
    // the attempt ends or a level is loaded.
    if (moveConsumed || !IsActive() || levelProgressionManager->IsSideContentActive() || !IsFirstAttempt())
        return;
    moveConsumed = true;
    WordLogger().Debug("[ZaU]: attemptingLevel: {0}", attemptingLevel);
}

void ZozivAdUvuvireSubQuestModel::EndAttempt() {
    attemptingLevel = 0;
    moveConsumed = false;
    attemptHandlers.Remove();
}
void ZozivAdUvuvireSubQuestModel::OnLoss() { EndAttempt(); }

void ZozivAdUvuvireSubQuestModel::OnWin() {
    if (!IsPlayed())
        return;
    const int32_t level = levelDataPayload->CurrentLevel();
    const auto *warning = GetComponent<QuestExpirationWarning>();
    // Only a win at the first attempt uncovers a letter. After failures, if time is left and a
    // warning is due, displayOnFinalWin makes the popup open with that warning.
    if (attemptingLevel == level) {
        RevealLetter();
        EndAttempt();
    } else if (warning && TimeLeft() > 0 && levelProgressionManager->Levels()[level].FailedAttemptsToWin() > 0 &&
               warning->ShouldShowWarning(*this)) {
        displayOnFinalWin = true;
    }
}

void ZozivAdUvuvireSubQuestModel::RevealLetter() {
    const List order = RewardOrder();
    const int32_t count = CharacterCount(), length = int32_t(ToUtf32(Word()).size());
    // Has to read the order before the count is raised: with 3, 0, 4, 1, 2 and a count of 2 it
    // stores index 4, and the count becomes 3. With all letters uncovered it stores -1.
    SetRevealCharacterIndex(
        order && count < int32_t(order.Count()) ? TryConvert<int32_t>(order[size_t(count)]).value_or(-1) : -1);
    if (count >= length)
        return;
    SetCharacterCount(count + 1);
    if (count + 1 < length)
        return;
    // Reached when the last letter is uncovered, as when 4 becomes 5 for five letters. The full
    // count is stored by then, so the check can find it.
    ServiceRef<QuestStateController>()->Check();
    // Takes the tickets out of the reward popup, as the puzzle's own popup shows them.
    const ServiceRef<IRewardFlowManager> shown;
    if (!shown)
        return;
    // Asks for this puzzle's own rewards, so tickets from other sources stay in the reward popup.
    const IRewardFlowManager::RewardList rewards = shown->GetRewards({RewardSource()});
    for (const auto &reward : rewards)
        if (reward->Reward && reward->Reward->Key == ZAU_TICKETS)
            shown->RemoveReward(*reward);
}

// --- Telling of a new word ---

const ZozivAdUvuvireSubQuestModel *ZozivAdUvuvireQuestModel::Puzzle() const {
    for (const auto &[id, quest] : GetSubQuests<IQuestModel>())
        if (const auto *puzzle = dynamic_cast<const ZozivAdUvuvireSubQuestModel *>(quest))
            return puzzle;
    return nullptr;
}
bool ZozivAdUvuvireQuestModel::ShouldShowWatchPopup() const {
    const ZozivAdUvuvireSubQuestModel *puzzle = Puzzle();
    const std::string told = GetStateData<std::string>("watch_popup_word", "");
    // The announced word serves as the fallback, so a puzzle without a stored word counts as
    // announced. After "honey" a puzzle with "sugar" gives true, until WatchPopupShown stores the
    // new word.
    return puzzle && puzzle->GetStateData<std::string>("word", told) != told;
}
void ZozivAdUvuvireQuestModel::WatchPopupShown() {
    const ZozivAdUvuvireSubQuestModel *puzzle = Puzzle();
    SetStateData("watch_popup_word", puzzle ? puzzle->Word() : "");
}

void ZozivAdUvuvireSubQuestModel::Describe(TypeDescription<ZozivAdUvuvireSubQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(
        EventSettings().Has<List>("rewards", "words").Has<std::string>("termsDisclosureURL"));
}
void ZozivAdUvuvireQuestModel::Describe(TypeDescription<ZozivAdUvuvireQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings());
}
void ZozivAdUvuvireWatchQuestModel::Describe(TypeDescription<ZozivAdUvuvireWatchQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings());
}
DESCRIBED_TYPE(ZozivAdUvuvireSubQuestModel, "Tarrowby.ZozivAdUvuvireSubQuestModel")
DESCRIBED_TYPE(ZozivAdUvuvireQuestModel, "Tarrowby.ZozivAdUvuvireQuestModel")
DESCRIBED_TYPE(ZozivAdUvuvireWatchQuestModel, "Tarrowby.ZozivAdUvuvireWatchQuestModel")

// --- Analytics ---

class ZozivAdUvuvireQuestTracking final : public BaseQuestTracking {
public:
    static constexpr std::string_view EVENT_ID = "Zau_Sweeps";

    std::string GetEventId(IEventModel &) const override { return std::string(EVENT_ID); }
    std::string GetSubEventId(IEventModel &model) const override {
        const auto *puzzle = Puzzle(model);
        return puzzle ? "ZAU_DailyPuzzle_" + puzzle->Word() : "";
    }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const auto *puzzle = Puzzle(model);
        // Counts characters as RevealLetter does, not bytes, so a solved word reports equal
        // current and required quantities.
        return puzzle ? int32_t(ToUtf32(puzzle->Word()).size()) : 0;
    }
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        const auto *puzzle = Puzzle(model);
        return puzzle ? std::optional(puzzle->CharacterCount()) : std::nullopt;
    }
    static void Describe(TypeDescription<ZozivAdUvuvireQuestTracking> type) { type.Base<BaseQuestTracking>(); }

private:
    // Null for a model of another class; the callers then answer with an empty id, 0 or no
    // quantity. For the word "honey" the id is ZAU_DailyPuzzle_honey.
    static const ZozivAdUvuvireSubQuestModel *Puzzle(IEventModel &model) {
        return dynamic_cast<const ZozivAdUvuvireSubQuestModel *>(&model);
    }
};
DESCRIBED_TYPE(ZozivAdUvuvireQuestTracking, "Tarrowby.ZozivAdUvuvireQuestTracking")

}
