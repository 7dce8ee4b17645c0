/*
 * Runs an event whose tiers are subquests, each placed on a level that lies a number of wins after
 * the event's start. The activation saves the levels beaten by then as startBeatenLevels, and
 * BaseLevel turns this into the level from which the tiers are counted, on the map or in a rainbow
 * run. Wins and level skips change levelWins, while a new user state shifts the start instead. The
 * display queries compare the resulting tier levels with the unlocked level.
 */
#include "Game/LiveEvents/Milestones/AbstractProgressionQuest.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Time.h"
#include "Foundation/TimeLeft.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using namespace Norvex;

// A tier of another type counts as needing no wins, which puts it on BaseLevel itself.
static int32_t RequiredWins(const BaseTBQuestModel &tier) {
    const auto *progression = dynamic_cast<const AbstractProgressionSubquest *>(&tier);
    return progression ? progression->RequiredLevelWins() : 0;
}

// --- Lifecycle ---

void AbstractProgressionQuest::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                          QuestModelManager &questModelManager) {
    BaseTBQuestModel::Initialize(id, questManager, questModelManager);
    expiredBeforeLevelLoad = false;
    RememberBeatenLevels();
    // ResetIfDue does nothing while the servers' time is unknown, so it runs again once the time
    // arrives. The direct call below covers a time that is known already.
    if (!ServersTime::IsKnown())
        ServersTime::BecameKnown().Add({this, [this](TimeSpan) { ResetIfDue(); }});
    ResetIfDue();
}
// Resets a recurring event once the player has seen its final popup.
void AbstractProgressionQuest::ResetIfDue() {
    // CanShowFinalPopup is also false if no tier was completed, so such an event doesn't wait for
    // a popup.
    if (ServersTime::IsKnown() && State() > QuestModelState::Completed && !CanShowFinalPopup() && TimeLeft() < 1 &&
        DictionaryAt(ConfigTree(), "recurrence"))
        questManager().ResetQuest(Id());
}
void AbstractProgressionQuest::Activate() {
    // The old data goes before the base class activates, and the popup is allowed last, so that
    // the removal can't undo it.
    StateObject().Remove(DATA_PATH);
    BaseTBQuestModel::Activate();
    SetCanShowFinalPopup(true);
}
void AbstractProgressionQuest::AddEventListeners() {
    using Self = AbstractProgressionQuest;
    BaseTBQuestModel::AddEventListeners();
    handlers.Add<MatchGame::LevelLoadComplete>(this, &Self::OnLevelLoad);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &Self::OnWinLevel);
    handlers.Add<DebugLevelChange>(this, &Self::OnLevelSkip);
}

void AbstractProgressionQuest::OnQuestModelActivated(QuestModelActivated &event) {
    BaseTBQuestModel::OnQuestModelActivated(event);
    const std::vector<BaseTBQuestModel *> tiers = SubQuests();
    // The event and its tiers are activated one by one. The start is saved only when all of them
    // run, so an earlier activation returns below.
    const bool isOurs = event.QuestModel == this || std::ranges::count(tiers, event.QuestModel);
    const auto runs = [](const BaseTBQuestModel *tier) { return tier->IsBaseActive(); };
    if (!isOurs || !IsBaseActive() || !std::ranges::all_of(tiers, runs))
        return;
    // An unknown world has the unlocked level 0, which would otherwise give -1 beaten levels.
    const int32_t rainbowLevels = std::max(0, UnlockedLevelOf(WorldType::RAINBOW_RUN) - 1);
    const int32_t mapLevel = UnlockedLevelOf(WorldType::DEFAULT);
    SetStateData("rainbowRunStartOffset", IsRainbowRun() ? 0 : rainbowLevels);
    // With map level 40 and rainbow level 6 unlocked, the start is 39 on the map and 40 + 5 = 45
    // in a rainbow run.
    SetStateData("startBeatenLevels", IsRainbowRun() ? mapLevel + rainbowLevels : mapLevel - 1);
    RememberBeatenLevels();
    Services::Event()->Dispatch<MapProgressionRefresh>();
}

// --- Won levels ---

void AbstractProgressionQuest::SetLevelWins(int32_t wins) {
    SetStateData("levelWins", wins);
    // OnFinishUserStateChangeEvent compares with the remembered count, so a change made here must
    // be remembered or it would shift the start.
    RememberBeatenLevels();
}
void AbstractProgressionQuest::OnWinLevel(MatchGame::LevelPreWinEvent &event) {
    // Only wins that level the player up count, and none in side content.
    if (IsActive() && !levelProgressionManager->IsSideContentActive() && event.isLevelingUp)
        SetLevelWins(LevelWins() + 1);
}
void AbstractProgressionQuest::OnLevelSkip(DebugLevelChange &event) {
    if (!IsActive() || levelProgressionManager->IsSideContentActive())
        return;
    const int32_t onMap = IsRainbowRun() ? UnlockedLevelOf(WorldType::DEFAULT) : 0;
    // The inverse of the start's formula. A skip to map level 45 after a start of 39 gives 5 wins,
    // for levels 40 to 44. In a rainbow run with map level 40 and a start of 45, a skip to level 8
    // gives 8 + 40 - 45 - 1 = 2.
    SetLevelWins(event.level + onMap - StartBeatenLevels() - 1);
}
// Corrects the number of levels won before the event, since the new state may come from another device.
void AbstractProgressionQuest::OnFinishUserStateChangeEvent() {
    const int32_t known = GetStateData<int32_t>("lastKnownBeatenLevels", 0);
    if (BeatenLevels() != known) {
        // If 50 levels were known and there are now 53, a start of 39 becomes 42, and each tier
        // moves up by 3 levels.
        SetStateData("startBeatenLevels", StartBeatenLevels() + BeatenLevels() - known);
        RememberBeatenLevels();
    }
    BaseTBQuestModel::OnFinishUserStateChangeEvent();
}
void AbstractProgressionQuest::OnLevelLoad() {
    // Brings the quest states up to date before State is read below. The flag then holds until the
    // next level load, so an event that ends during the level doesn't set it.
    questManager().RunChecks();
    // An event without an expiration has no time left either, but never expires.
    expiredBeforeLevelLoad =
        State() > QuestModelState::Available && TimeLeft() < 1 && DictionaryAt(ConfigTree(), "expiration");
}

// --- Tiers ---

std::vector<BaseTBQuestModel *> AbstractProgressionQuest::SubQuests() const {
    // Tiers are numbered by their place in this list. An id without a loaded quest is skipped, and
    // the later tiers move up.
    std::vector<BaseTBQuestModel *> tiers;
    for (const std::string &id : SubQuestIds())
        if (auto *tier = dynamic_cast<BaseTBQuestModel *>(questModelManager().GetById(id)))
            tiers.push_back(tier);
    return tiers;
}
int32_t AbstractProgressionQuest::GetLastCompletedTier() const {
    const std::vector<BaseTBQuestModel *> tiers = SubQuests();
    // Searches from the end, so a completed tier counts even if an earlier one isn't completed.
    for (int32_t index = int32_t(tiers.size()) - 1; index >= 0; --index)
        if (const QuestModelState state = tiers[size_t(index)]->State();
            state == QuestModelState::Completed || state == QuestModelState::RewardsGranted)
            return index;
    return -1;
}
int32_t AbstractProgressionQuest::OffMapTier() const {
    const int32_t last = int32_t(SubQuests().size()) - 1;
    // Of three tiers, this gives 0 when none is completed and stays at 2 when all are. Without
    // tiers it is -1.
    return ShowAllIcons() ? last : std::min(last, GetLastCompletedTier() + 1);
}
const BaseTBQuestModel *AbstractProgressionQuest::OffMapSubquest() const {
    const std::vector<BaseTBQuestModel *> tiers = SubQuests();
    if (tiers.empty()) {
        Services::GetLogger<AbstractProgressionQuest>().Error("Failed to fetch subquests during OffMapSubquest");
        return nullptr;
    }
    if (ShowAllIcons())
        return tiers.back();
    // Relies on the order of the states: everything up to InProgress is still open. Unlike
    // OffMapTier, this ends with null once no tier is open.
    const auto open = std::ranges::find_if(
        tiers, [](const BaseTBQuestModel *tier) { return tier->State() <= QuestModelState::InProgress; });
    return open == tiers.end() ? nullptr : *open;
}

bool AbstractProgressionQuest::IsRainbowRun() const {
    return levelProgressionManager->Type() == WorldType::RAINBOW_RUN;
}
int32_t AbstractProgressionQuest::UnlockedLevelOf(int32_t world) const {
    const ILevelProgression *progression = levelProgressionManager->GetModel(world);
    return progression ? progression->UnlockedLevel() : 0;
}
// The level of a tier that needs no wins. A map start of 39 gives 40. A rainbow start of 45 with
// map level 40 gives 46 + 0 - 40 = 6, the rainbow level that was unlocked at the start.
int32_t AbstractProgressionQuest::BaseLevel() const {
    const int32_t onMap = StartBeatenLevels() + 1;
    return IsRainbowRun()
               ? onMap + GetStateData<int32_t>("rainbowRunStartOffset", 0) - UnlockedLevelOf(WorldType::DEFAULT)
               : onMap;
}
int32_t AbstractProgressionQuest::TierForLevel(int32_t level) const {
    const std::vector<BaseTBQuestModel *> tiers = SubQuests();
    // From a base level of 40, a tier of 3 wins sits on level 43, which is unlocked by winning 40
    // to 42. If two tiers share a level, the first is found.
    const auto found = std::ranges::find_if(
        tiers, [&](const BaseTBQuestModel *tier) { return BaseLevel() + RequiredWins(*tier) == level; });
    return found == tiers.end() ? -1 : int32_t(found - tiers.begin());
}
int32_t AbstractProgressionQuest::NextRewardLevel() const {
    const int32_t unlocked = UnlockedLevelOf(IsRainbowRun() ? WorldType::RAINBOW_RUN : WorldType::DEFAULT);
    // Takes the first match in tier order, so the tiers must be sorted by their wins for this to
    // be the nearest reward. 0 means that none lies ahead.
    for (const BaseTBQuestModel *tier : SubQuests())
        if (const int32_t level = BaseLevel() + RequiredWins(*tier); level > unlocked)
            return level;
    return 0;
}

// --- What the player is shown ---

bool AbstractProgressionQuest::CanShowForLevel(int32_t level, bool isLevelingUp) const {
    // An expired event still shows while its final popup is due, unless it had already expired
    // when the level was loaded.
    if (!FeatureServiceReady() || (!IsActive() && State() < QuestModelState::Completed) ||
        (State() == QuestModelState::Expired && !CanShowFinalPopup()) || expiredBeforeLevelLoad)
        return false;
    const int32_t unlocked = UnlockedLevelOf(IsRainbowRun() ? WorldType::RAINBOW_RUN : WorldType::DEFAULT);
    // The unlocked level itself shows its tier only while the player is just reaching it.
    return TierForLevel(level) >= 0 && (level > unlocked || (level == unlocked && isLevelingUp));
}
bool AbstractProgressionQuest::CanShowForIsland(int32_t island) const {
    const BaseTBQuestModel *tier = IsActive() && !IsRainbowRun() ? OffMapSubquest() : nullptr;
    if (!tier)
        return false;
    const int32_t target = StartBeatenLevels() + RequiredWins(*tier) + 1;
    const int32_t last = levelProgressionManager->MaxLevel();
    const int32_t episode = levelProgressionManager->GetEpisodeFromLevel(std::min(target, last));
    // A target in episode 5 belongs to island 4. Past the last level, the episode is that of the
    // last level and the island has the same number, so 20 goes with 20 instead of 19.
    return (target > last ? island : island + 1) == episode;
}
bool AbstractProgressionQuest::IsFinalIsland() const {
    return !IsRainbowRun() && levelProgressionManager->GetEpisodeFromLevel(levelProgressionManager->UnlockedLevel()) ==
                                  levelProgressionManager->GetEpisodeFromLevel(levelProgressionManager->MaxLevel());
}

bool AbstractProgressionQuest::HasShownFTUE() const {
    const int64_t shown = GetStateData<int64_t>("lastFTUETimestamp", 0);
    // Asking has an effect: once the cooldown is over, the first call returns false and saves the
    // time, so calls during the new cooldown return true. Ask once for each showing and keep the
    // answer.
    if (TimeSince(shown, TimeFormat::NowCached()) < int64_t(FTUECooldownHours()) * 3600)
        return true;
    const_cast<AbstractProgressionQuest *>(this)->SetHasShownFTUE(true);
    return false;
}
void AbstractProgressionQuest::SetHasShownFTUE(bool has) {
    // A time of 0 lies so far back that the cooldown counts as over.
    SetStateData("lastFTUETimestamp", has ? TimeFormat::NowCached() : 0);
}

bool AbstractProgressionQuest::CanShowComingSoon() const {
    const int32_t level = user->UnlockedLevel();
    const int64_t now = TimeFormat::NowCached();
    const int32_t past = level - PreUnlockLevel();
    const int32_t period = PreUnlockLevelPeriod();
    // With a first level of 20 and a period of 5, this passes at 20, 25, 30 and so on, below the
    // displayed unlock level. A period of 0 allows level 20 alone. A start or end of 0 sets no
    // limit.
    if (!FeatureServiceReady() || GetStateData<int32_t>("lastComingSoonLevel", 0) == level ||
        level >= UnlockLevelDisplay() || (PreUnlockStart() && now < PreUnlockStart()) ||
        (PreUnlockEnd() && now > PreUnlockEnd()) || past < 0 || (period ? past % period : past) != 0)
        return false;
    // Asking uses up the level, so a second call on the same level returns false.
    const_cast<AbstractProgressionQuest *>(this)->SetStateData("lastComingSoonLevel", level);
    return true;
}
bool AbstractProgressionQuest::CanShowFinalPopup() const {
    // A player who has completed no tier gets no final popup.
    return !GetStateData<bool>("finalPopupSeen", false) && FeatureServiceReady() &&
           State() >= QuestModelState::AbleToComplete && GetLastCompletedTier() >= 0;
}

void AbstractProgressionQuest::Describe(TypeDescription<AbstractProgressionQuest> type) {
    type.Base<BaseTBQuestModel>().Abstract().Mark(
        EventSettings()
            .Has<int32_t>("unlockLevel", "preUnlockMinLevel", "preUnlockPeriod", "FTUECooldownHours")
            .Has<int64_t>("preUnlockStartSeconds", "preUnlockEndSeconds")
            .Has<bool>("showAllIcons", "nextMapShine", "usingUnlockLevelForProgress")
            .Has<Dictionary>("recurrence"));
}
void AbstractProgressionSubquest::Describe(TypeDescription<AbstractProgressionSubquest> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings().Has<int32_t>("trackingTierNum"));
}
DESCRIBED_TYPE(AbstractProgressionQuest, "Tarrowby.AbstractProgressionQuest")
DESCRIBED_TYPE(AbstractProgressionSubquest, "Tarrowby.AbstractProgressionSubquest")

}
