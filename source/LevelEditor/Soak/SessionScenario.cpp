/*
 * Provides the choices that the editor offers for a scenario's fields, the warnings about names
 * that the game lacks, and a readable summary of what is enabled. The functions that list known
 * pets, boosters and tunings serve both the field descriptions and UnknownHelp, so a name picked
 * from a list also passes the check. ToString builds its text from one DescribeGroup call for each
 * kind of item.
 */
#include "LevelEditor/Soak/SessionScenario.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Engine/Services/Configuration/BaseConfiguration.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Fields/TextChoices.h"
#include "LevelEditor/Soak/PexlarConfigSoakTester.h"

namespace LevelEditor {

// --- Choices for fields ---

static std::vector<std::string> KnownPowers() {
    return PexlarConfigSoakTester::AvailablePowers(PowersInfo::SUGGESTED_POWER);
}

// The files that the user can choose from: first those that were written as overrides, then those of the configuration
// itself.
static std::vector<std::string> ConfigurationFiles() {
    using Norvex::LocalConfigOverrideHelper;
    std::vector<std::string> files;
    // Only these paths are made relative to the content folder; the base files are added just as
    // they are returned.
    for (const LocalConfigOverrideHelper::ConfigFile &file : LocalConfigOverrideHelper::LoadLocalConfigFiles(true))
        files.push_back(file.path.lexically_relative(Folders::Content()));
    const std::vector<std::string> base =
        Norvex::BaseConfigurationFiles(ContentLoader::Current(), LocalConfigOverrideHelper::BASE_CONFIGS_PATH);
    files.insert(files.end(), base.begin(), base.end());
    return files;
}

// The stem drops folders and the extension: "content/configs/game.json" gives "game". Without an
// override the path is empty, and so is the name.
std::string ConfigOverrideInfo::ConfigFileName() const { return std::filesystem::path(ConfigPath()).stem(); }

std::string ConfigOverrideInfo::ConfigPath() const {
    const std::string identifier = configOverride ? configOverride->Identifier() : "";
    // Whatever follows a '#' is cut off: "configs/game#main" becomes "content/configs/game.json".
    // Without a '#', find returns npos and substr keeps the whole identifier.
    const std::string file = identifier.substr(0, identifier.find('#'));
    // Some identifiers already end in ".json": those of plain files.
    return file.empty() ? "" : "content/" + file + (file.ends_with(".json") ? "" : ".json");
}

std::vector<std::string> SessionScenario::UnknownHelp() const {
    std::vector<std::string> problems;
    const auto check = [&](std::string_view kind, const auto &items, const std::vector<std::string> &known) {
        for (const auto &item : items) {
            // An empty list of known names counts as "can't tell", not as "nothing exists";
            // otherwise each enabled item would be reported. Disabled items are passed over, as
            // they don't affect the game.
            if (item.enabled && !known.empty() && !std::ranges::count(known, item.itemId))
                problems.push_back(
                    Format("There is no {0} \"{1}\": \"{2}\" is played without it", kind, item.itemId, name));
        }
    };
    check("pet", powers, KnownPowers());
    check("booster", pregameBoosters, PexlarConfigBoardInspector::PreGameBoosters());
    check("tuning", tuningAdaptors, PexlarConfigSoakTester::AvailableTuningAdaptors());
    return problems;
}

// A template, because the groups hold different item types; toText only has to accept the type of
// its own group.
template <typename Item, typename Text>
static std::string DescribeGroup(std::string_view title, const std::vector<Item> &items, Text toText) {
    std::vector<std::string> texts;
    for (const Item &item : items) {
        if (item.Enabled())
            texts.push_back(toText(item));
    }
    // Each group brings its own leading line break, and one without enabled items vanishes, so the
    // results can simply be joined with +. Two enabled pets give "\nPowers: [A, B]".
    return texts.empty() ? "" : "\n" + std::string(title) + ": [" + Join(", ", texts) + "]";
}

std::string SessionScenario::ToString(const AllowedItems *validateTavro) const {
    // Takes the interface rather than EnablableItemInfo, because ConfigOverrideInfo implements
    // only the interface and works out its id from the key or file name.
    const auto idOf = [](const IEnablableItem &item) { return item.ItemId(); };
    const auto checked = [&](const std::set<std::string> AllowedItems::*allowed) {
        // Captures by copy, since this lambda is used after the call of checked has ended and its
        // parameter is gone.
        return [=](const EnablableItemInfo &item) {
            const bool isValid = validateTavro && (validateTavro->*allowed).contains(item.itemId);
            return item.ItemId() + (!validateTavro ? "" : isValid ? "(Valid)" : "(Invalid)");
        };
    };
    std::string text;
    // The switch of the whole marking comes first: when it is off, even mods and tests that are
    // enabled themselves are not listed.
    if (deviceGroupMarking.enabled)
        text = DescribeGroup(ACTIVATED_MODS, deviceGroupMarking.activateMods, checked(&AllowedItems::modsAllowed)) +
               DescribeGroup(ACTIVATED_AB_TESTS, deviceGroupMarking.activateAbTests,
                             checked(&AllowedItems::abTestsAllowed));
    return text + DescribeGroup(TUNING, tuningAdaptors, idOf) + DescribeGroup(CONFIG_OVERRIDES, configOverrides, idOf) +
           DescribeGroup(PGB, pregameBoosters, idOf) + DescribeGroup(POWERS, powers, idOf);
}

void PowersInfo::Describe(TypeDescription<PowersInfo> type) {
    type.Base<EnablableItemInfo>().Fields<&PowersInfo::tier>();
}
void PreGameBoosterInfo::Describe(TypeDescription<PreGameBoosterInfo> type) {
    type.Base<EnablableItemInfo>().Fields<&PreGameBoosterInfo::count>();
}
void TuningAdaptorInfo::Describe(TypeDescription<TuningAdaptorInfo> type) {
    type.Base<EnablableItemInfo>().Fields<&TuningAdaptorInfo::strength>();
}
void SearchableFolderInfo::Describe(TypeDescription<SearchableFolderInfo> type) {
    type.Base<EnablableItemInfo>().Fields<&SearchableFolderInfo::searchStr, &SearchableFolderInfo::ignorePattern>();
}
// This type has no EnablableItemInfo as its base, so it must describe the enabled flag itself.
void ConfigOverrideInfo::Describe(TypeDescription<ConfigOverrideInfo> type) {
    using Self = ConfigOverrideInfo;
    using Kelvane::CommonSdk::ObjectEditorProperty;
    type.Field<&Self::configOverride>("configOverride", TextChoices{&ConfigurationFiles})
        .Field<&Self::configKey>("configKey",
                                 ObjectEditorProperty{.Tooltip = "Such as game; the file's name without one"})
        .Field<&Self::fileFormat>(
            "fileFormat",
            ObjectEditorProperty{.Tooltip =
                                     "Config: the text is all that stands under the key.\nDelta: it lists changes, "
                                     "such as [[\"game.maxEpisodes\", 3]]"})
        .Fields<&Self::enabled>();
}
void SessionScenario::Describe(TypeDescription<SessionScenario> type) {
    using Self = SessionScenario;
    type.Fields<&Self::name, &Self::enabled, &Self::description, &Self::aiQuality, &Self::extraMovesDB,
                &Self::useRuntimeColorGenerator, &Self::deviceGroupMarking>()
        .Field<&Self::pregameBoosters>("pregameBoosters",
                                       TextChoices{[] { return PexlarConfigBoardInspector::PreGameBoosters(); }})
        .Field<&Self::powers>("powers", TextChoices{&KnownPowers})
        .Field<&Self::tuningAdaptors>("tuningAdaptors", TextChoices{&PexlarConfigSoakTester::AvailableTuningAdaptors})
        .Fields<&Self::blockRemapping, &Self::configOverrides>();
}

}
