/*
 * Turns the number of a level into the name of the asset that is played, for the main map and the
 * rainbow run. On the main map a tutorial's replacement comes first, then the portal's mapping,
 * the usual mapping and a default name; at last a suffix may pick a variant. A new configuration
 * is applied at once only while no level is cached. Otherwise it waits in cachedFromObj until
 * Apply is called without a value. The smaller roots for island bundles and the rainbow run have
 * no such delay.
 */
#include "Game/Configuration/LevelMappingConfig.h"

#include "Game/LiveEvents/NewMechanicsReveal/INewPiecesOpenPortalBehaviorController.h"
#include "Game/Player/ILevelProgression.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Assets/Bundles/AssetBundleSettings.h"
#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// Returns the level's name from `usual`, or null. While the portal to levels with new pieces is open, a name in
// `throughPortal` comes first.
static const std::string *FindLevelName(const std::string &level, const LevelMappingConfig::Mapping &usual,
                                        const LevelMappingConfig::Mapping &throughPortal) {
    const auto *portal = Services::Container().ResolveOpt<INewPiecesOpenPortalBehaviorController>();
    // The choice is made for each level: one that the portal's mapping doesn't list uses the usual
    // mapping even while the portal is open.
    const bool takesPortal = portal && portal->IsNewMechanicsActiveThroughPortal() && throughPortal.contains(level);
    const LevelMappingConfig::Mapping &mapping = takesPortal ? throughPortal : usual;
    const auto found = mapping.find(level);
    return found == mapping.end() ? nullptr : &found->second;
}

// Returns the name with the suffix if there is such a level, or else the name itself. A name with a hyphen is a variant
// already, and stays.
static std::string VariantOfLevel(const std::string &name, const std::string &suffix) {
    // The search starts at the second character, so a hyphen at the very start doesn't mark a
    // variant.
    if (suffix.empty() || name.find('-', 1) != std::string::npos)
        return name;
    const std::string variant = name + suffix;
    const auto assets = Services::Asset();
    // Either a valid asset or a bundle in the manifest is enough. Since the plain name is the
    // fallback, a suffix can be set without a variant for every level.
    return assets->IsValidAssetGuid(variant) || assets->DoesManifestKnowAboutBundle(variant) ? variant : name;
}

std::string LevelMappingConfig::GetLevelBundleMapping(int32_t worldType, const std::string &level) const {
    // The suffix is also tried on tutorial replacements and default names, since NameOnMainMap
    // returns those too.
    if (worldType == WorldType::DEFAULT)
        return VariantOfLevel(NameOnMainMap(level), DefautlProgressionLevelDefinitionSuffix);
    if (worldType == WorldType::RAINBOW_RUN) {
        // Unlike on the main map, an unlisted level gets no default name here and goes on to the
        // throw below.
        if (const auto *name = FindLevelName(level, RainbowRunProgression, RainbowRunNewMechanicsFromPortalProgression))
            return VariantOfLevel(*name, RainbowRunLevelDefinitionSuffix);
    }
    throw ArgumentError(
        Format("LevelMappingConfig unsupported LevelBundleMapping, world type {0}, level {1}", worldType, level));
}

int32_t LevelMappingConfig::PlaceInRainbowRun(int32_t level) const {
    const auto cycle = static_cast<int32_t>(RainbowRunProgression.size());
    // Levels count from 1, hence the shift before and after the remainder. With 50 levels in the
    // list, level 50 stays 50 and level 51 becomes 1. An empty list would mean a division by zero,
    // so the level is then returned unchanged.
    return cycle != 0 ? (level - 1) % cycle + 1 : level;
}

std::string LevelMappingConfig::NameOnMainMap(const std::string &level) const {
    const auto *tutorials = Services::Container().ResolveOpt<ITutorialManager>();
    if (std::string replacement = tutorials ? tutorials->GetLevelMapping(level) : ""; !replacement.empty())
        return replacement;
    const std::string *name = FindLevelName(level, DefaultProgression, NewMechanicsFromPortalDefaultProgression);
    // Only a level without a mapping is converted to a number, so a listed key needn't be one.
    return name ? *name : LevelBundleUtil::GetDefaultName(Convert<int32_t>(Value(level)));
}

std::vector<std::string> LevelMappingConfig::LevelNames() const {
    std::vector<std::string> names;
    // The portal's mappings and the suffixes are left out, so a name that is really played may be
    // missing from the result.
    for (const Mapping *mapping : {&DefaultProgression, &RainbowRunProgression}) {
        std::vector<std::pair<std::string, std::string>> levels(mapping->begin(), mapping->end());
        // The map orders its keys as text: "1", "10", "2". A stable sort by length makes that "1",
        // "2", "10", the order of the numbers as long as they have no leading zeros.
        std::ranges::stable_sort(levels, {}, [](const auto &entry) { return entry.first.size(); });
        for (const auto &[level, name] : levels) {
            if (std::ranges::find(names, name) == names.end())
                names.push_back(name);
        }
    }
    return names;
}

// Looks only at an existing level manager: resolving it would build one, which needs the configuration.
bool LevelMappingConfig::IsLevelChosen() {
    return std::ranges::any_of(Services::Container().IterateServices<MatchGame::ILevelManager>(),
                               &MatchGame::ILevelManager::AnyLevelsCached);
}

void LevelMappingConfig::FromObject(const Value &value) {
    const bool isLevelChosen = IsLevelChosen();
    // Of several changes that arrive during a level, only the last one is kept. When a value is
    // applied at once, an older waiting one is dropped, so that a later Apply can't bring it back.
    cachedFromObj = isLevelChosen ? value : Value();
    if (!isLevelChosen)
        Apply(value);
}

void LevelMappingConfig::Apply(const Value &value) {
    // Taking the waiting value out also empties the cache, so the same change isn't applied a
    // second time.
    ConfigReader(value.IsNull() ? std::exchange(cachedFromObj, Value()) : value)
        .ReadAnew("dp", DefaultProgression)
        .ReadAnew("nm", NewMechanicsFromPortalDefaultProgression)
        .ReadAnew("rr", RainbowRunProgression)
        .ReadAnew("rrnm", RainbowRunNewMechanicsFromPortalProgression)
        .ReadAnew("dpSuffix", DefautlProgressionLevelDefinitionSuffix, As::TextOnly)
        .ReadAnew("rrSuffix", RainbowRunLevelDefinitionSuffix, As::TextOnly);
}

void IslandMappingConfig::FromObject(const Value &value) {
    ConfigReader(value).ReadAnew("mapping", mapBundleNameMapping);
}

void RainbowRunConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("Seed", Seed)
        .Read("MinLevelOffset", MinLevelOffset)
        .Read("MaxLevelOffset", MaxLevelOffset);
}

void LevelMappingConfig::Describe(TypeDescription<LevelMappingConfig> type) {
    type.Mark(ConfigRootAttribute{"levelMapping"});
}
void IslandMappingConfig::Describe(TypeDescription<IslandMappingConfig> type) {
    type.Mark(ConfigRootAttribute{"islandMapping"});
}
void RainbowRunConfig::Describe(TypeDescription<RainbowRunConfig> type) {
    type.Mark(ConfigRootAttribute{"rainbowRun"});
}
DESCRIBED_TYPE(LevelMappingConfig, "Tarrowby.LevelMappingConfig")
DESCRIBED_TYPE(IslandMappingConfig, "Tarrowby.IslandMappingConfig")
DESCRIBED_TYPE(RainbowRunConfig, "Tarrowby.RainbowRunConfig")
DESCRIBED_TYPE(ConfigRootHandler<LevelMappingConfig>, "Tarrowby.LevelMappingConfigHandler")
DESCRIBED_TYPE(ConfigRootHandler<IslandMappingConfig>, "Tarrowby.IslandMappingConfigHandler")
DESCRIBED_TYPE(ConfigRootHandler<RainbowRunConfig>, "Tarrowby.RainbowRunConfigHandler")

}
