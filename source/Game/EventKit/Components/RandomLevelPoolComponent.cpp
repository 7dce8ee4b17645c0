/*
 * Draws random levels from named tiers and remembers in the event's state which ones were played.
 * Initialize copies the pool and reads the history; until then drawing, marking and resetting just
 * log an error. A draw changes nothing by itself: MarkLevelAsPlayed adds the name to one set
 * shared by all tiers and saves it, and the next draw filters its tier by that set.
 */
#include "Game/EventKit/Components/RandomLevelPoolComponent.h"

#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Foundation/Text.h"

namespace Tarrowby {

static void LogPoolError(const std::string &problem) {
    Norvex::Services::GetLogger<RandomLevelPoolComponent>().Error("[RandomLevelPoolComponent] {0}", problem);
}
static void LogPoolWarning(const std::string &problem) {
    Norvex::Services::GetLogger<RandomLevelPoolComponent>().Warn("[RandomLevelPoolComponent] {0}", problem);
}

void LevelPoolEntry::FromObject(const Value &value) {
    Norvex::ConfigReader(value)
        .Read("stageKey", Key, Norvex::As::ConvertedText)
        .Read("levels", Levels, Norvex::As::ConvertedText);
}

void RandomLevelPoolComponent::Initialize(const std::vector<LevelPoolEntry> &entries) {
    // An empty pool is turned away before isInitialized is set, so a later call with entries can
    // still succeed.
    if (entries.empty())
        return LogPoolError("Initialize called with null or empty level pool");
    if (isInitialized)
        return LogPoolWarning("Already initialized. Skipping re-initialization.");
    levelPool = entries;
    // Reads the state only here. Without a stateDataHolder at this moment, the history starts
    // empty.
    LoadHistory();
    isInitialized = true;
}

// --- Random choice ---

const LevelPoolEntry *RandomLevelPoolComponent::FindTier(std::string_view tierKey) const {
    const auto tier = std::ranges::find(levelPool, tierKey, &LevelPoolEntry::Key);
    return tier == levelPool.end() ? nullptr : &*tier;
}

// Keeps the tier's order and its duplicates, so a level listed twice keeps its double chance, and
// GetUnplayedCountInTier counts it twice.
std::vector<std::string> RandomLevelPoolComponent::UnplayedLevels(const LevelPoolEntry &tier) const {
    std::vector<std::string> unplayed;
    std::ranges::copy_if(tier.Levels, std::back_inserter(unplayed),
                         [this](const std::string &level) { return !HasLevelBeenPlayed(level); });
    return unplayed;
}

std::string RandomLevelPoolComponent::GetRandomLevelFromTier(std::string_view tierKey) {
    const LevelPoolEntry *tier = FindTier(tierKey);
    if (!isInitialized)
        LogPoolError("GetRandomLevelFromTier called before initialization");
    else if (!tier)
        LogPoolError("Tier '" + std::string(tierKey) + "' not found in level pool");
    else if (tier->Levels.empty())
        LogPoolError("Tier '" + std::string(tierKey) + "' has no levels");
    else {
        const std::vector<std::string> unplayed = UnplayedLevels(*tier);
        // Once all levels of the tier are played, the whole tier is open again. The history isn't
        // cleared, so draws then ignore it until ResetHistory. For levels a, b and c with a
        // played, the candidates are b and c, at indices 0 and 1.
        const std::vector<std::string> &candidates = unplayed.empty() ? tier->Levels : unplayed;
        return candidates[SharedRandom().NextInt(0, int32_t(candidates.size()))];
    }
    return {};
}

// --- Played levels ---

void RandomLevelPoolComponent::MarkLevelAsPlayed(const std::string &levelName) {
    if (levelName.empty())
        return LogPoolWarning("MarkLevelAsPlayed called with null or empty level name");
    if (!isInitialized)
        return LogPoolError("MarkLevelAsPlayed called before initialization");
    // The name isn't checked against the pool, and marking a level again leaves the set as it was.
    playedLevels.insert(levelName);
    SaveHistory();
}

void RandomLevelPoolComponent::ResetHistory() {
    if (!isInitialized)
        return LogPoolError("ResetHistory called before initialization");
    playedLevels.clear();
    SaveHistory();
}

void RandomLevelPoolComponent::LoadHistory() {
    playedLevels.clear();
    const std::string history =
        stateDataHolder ? stateDataHolder->GetStateData<std::string>(LEVEL_HISTORY_KEY, "") : std::string();
    // An empty text means nothing was played; it must not become a played level with an empty
    // name.
    if (!history.empty())
        for (std::string &level : Split(history, ','))
            playedLevels.insert(std::move(level));
}

void RandomLevelPoolComponent::SaveHistory() {
    // The set is sorted, so the text doesn't tell the order of play: 014 played before 012 is
    // still saved as "levels/012,levels/014".
    if (stateDataHolder)
        stateDataHolder->SetStateData(LEVEL_HISTORY_KEY, Join(",", playedLevels));
}

// --- Queries ---

std::vector<std::string> RandomLevelPoolComponent::GetTierKeys() const {
    std::vector<std::string> keys;
    std::ranges::transform(levelPool, std::back_inserter(keys), &LevelPoolEntry::Key);
    return keys;
}

std::vector<std::string> RandomLevelPoolComponent::GetLevelsInTier(std::string_view tierKey) const {
    const LevelPoolEntry *tier = FindTier(tierKey);
    return tier ? tier->Levels : std::vector<std::string>();
}

int32_t RandomLevelPoolComponent::GetUnplayedCountInTier(std::string_view tierKey) const {
    const LevelPoolEntry *tier = FindTier(tierKey);
    // 0 can mean that all levels were played, that the tier is empty or that there is no such
    // tier.
    return tier ? int32_t(UnplayedLevels(*tier).size()) : 0;
}

int32_t RandomLevelPoolComponent::GetTotalLevelCount() const {
    size_t count = 0;
    // Counts list entries, while GetPlayedLevelCount counts distinct names. A level in two tiers
    // adds 2 here but only 1 there.
    for (const LevelPoolEntry &tier : levelPool)
        count += tier.Levels.size();
    return int32_t(count);
}

void RandomLevelPoolComponent::Describe(TypeDescription<RandomLevelPoolComponent> type) {
    type.Base<DataAsset>().Interface<Norvex::IEventModelHolder>();
}
DESCRIBED_TYPE(RandomLevelPoolComponent, "Tarrowby.RandomLevelPoolComponent")

}
