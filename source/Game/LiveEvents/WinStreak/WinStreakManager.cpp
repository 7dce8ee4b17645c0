/*
 * Answers questions about win streaks by asking the event models anew on each call, so that no
 * tier is stored here. GetActiveWinStreaks picks the running streaks, GetCurrentTier takes their
 * highest tier, and Leading finds the streak that has it, which then decides on levels and
 * boosters. Only the sprites that were requested are kept, in a map shared by all streaks.
 */
#include "Game/LiveEvents/WinStreak/WinStreakManager.h"

#include "Game/EventKit/EventLookup.h"

#include "Engine/Assets/AssetService.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

using namespace Norvex;

std::vector<IWinStreakEventModel *> WinStreakManager::GetActiveWinStreaks() const {
    std::vector<IWinStreakEventModel *> streaks = FindModels<IWinStreakEventModel, IQuestModelManager>();
    std::erase_if(streaks, [](const auto *streak) { return streak->State() != QuestModelState::InProgress; });
    return streaks;
}

// Gives 0 if no streak is active, which GetCurrentTierSprite takes as no tier.
int32_t WinStreakManager::GetCurrentTier() const {
    int32_t tier = 0;
    for (const IWinStreakEventModel *streak : GetActiveWinStreaks())
        tier = std::max(tier, streak->CurrentTier());
    return tier;
}

// The first active streak whose tier is the highest, or null.
IWinStreakEventModel *WinStreakManager::Leading() const {
    // On equal tiers the order of the list decides. Without active streaks the search finds
    // nothing, so callers must expect null.
    const std::vector<IWinStreakEventModel *> streaks = GetActiveWinStreaks();
    const auto found = std::ranges::find(streaks, GetCurrentTier(), &IWinStreakEventModel::CurrentTier);
    return found == streaks.end() ? nullptr : *found;
}
bool WinStreakManager::CanApplyOnLevel() const {
    const IWinStreakEventModel *streak = Leading();
    return streak && streak->CanApplyOnLevel();
}
std::vector<std::string> WinStreakManager::GetCurrentTierBoosters() const {
    std::vector<std::string> boosters;
    const IWinStreakEventModel *streak = Leading();
    // A null list, from a missing streak or from the model, gives no boosters. An entry that isn't
    // text becomes an empty string, so the number of boosters stays the same.
    if (const List selected = streak ? streak->SelectedBoosters() : List(nullptr))
        for (const Value &booster : selected)
            boosters.push_back(TryConvert<std::string>(booster).value_or(""));
    return boosters;
}

std::shared_ptr<Future<Ref<Sprite>>> WinStreakManager::GetCurrentTierSprite() {
    const int32_t tier = GetCurrentTier();
    // Also keeps the index below from wrapping around, as it subtracts 1 from an unsigned number.
    if (tier < 1)
        return nullptr;
    for (const IWinStreakEventModel *streak : GetActiveWinStreaks()) {
        const auto look = std::ranges::find_if(config.winStreakUIData, [streak](const WinStreakUIData &data) {
            return data.streakType == streak->StreakType() && !data.tierSprites.empty();
        });
        // A streak at the top tier but without sprites is passed over, so the sprite may come from
        // another streak of the same tier than the one Leading returns.
        if (streak->CurrentTier() != tier || look == config.winStreakUIData.end())
            continue;
        // Tiers count from 1: with three sprites, tier 2 takes index 1, and tier 5 takes index 2,
        // the last.
        const WeakReference &sprite = look->tierSprites[std::min(size_t(tier), look->tierSprites.size()) - 1];
        // A reference into the map, so the assignment below stores the future, and later calls
        // share it instead of loading again.
        auto &loaded = sprites[sprite.Identifier()];
        if (!loaded)
            loaded = ServiceRef<AssetService>()->Load<Sprite>(sprite);
        return loaded;
    }
    return nullptr;
}

void WinStreakManager::WinStreakUIData::Describe(TypeDescription<WinStreakUIData> type) {
    using Self = WinStreakUIData;
    type.Fields<&Self::streakType, &Self::infoPopupConfig, &Self::tierSprites,
                &Self::welcomeScreenEventBackgroundSpriteKey>();
}
void WinStreakManager::Config::Describe(TypeDescription<Config> type) { type.Fields<&Config::winStreakUIData>(); }
void WinStreakManager::Describe(TypeDescription<WinStreakManager> type) {
    type.Interface<IWinStreakManager>().Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
void WinStreakManagerInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<IWinStreakManager>(std::make_shared<WinStreakManager::Config>(config));
}
void WinStreakManagerInstaller::Describe(TypeDescription<WinStreakManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<IWinStreakManager, WinStreakManager>>()
        .Fields<&WinStreakManagerInstaller::config>();
}
DESCRIBED_TYPE(WinStreakManager, "Tarrowby.WinStreakManager")
DESCRIBED_TYPE(WinStreakManagerInstaller, "Tarrowby.WinStreakManagerInstaller")

}
