/*
 * Holds the colours and pictures that screens use for a level, and finds them by world type and
 * difficulty. The handler passes the designers' skins to InitializeWorldTypeDifficultyColors,
 * which files them in worldTypeSkinsDict. FromObject adds the difficulties that the live
 * configuration names, and GetColorOptions answers lookups from the same map. FromObject leaves
 * out worlds that the map doesn't have, so the designers' skins have to be in place before it can
 * add anything. The rest describes the fields and enum values by name.
 */
#include "Game/Themes/UIDifficultySkinConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/NumberedMembers.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

std::optional<Color> UIDifficultyColorOptions::TryGetColor(ColorUI element) const {
    // If an element is listed twice, its first entry wins. A missing element gives nullopt rather
    // than the entry for Default, so the caller has to choose what to fall back on.
    const auto found = std::ranges::find(imageColors, element, &ImageColor::ColorUI);
    return found == imageColors.end() ? std::nullopt : std::optional(found->Color);
}

void UIDifficultySkinConfig::InitializeWorldTypeDifficultyColors(
    const std::vector<WorldTypeUIDifficultyColors> &worlds) {
    for (const WorldTypeUIDifficultyColors &world : worlds) {
        // This makes an entry for the world even if its array is empty. GetColorOptions then knows
        // the world but has no skin to give. If two skins of a world have the same difficulty, the
        // later one replaces the earlier.
        Skins &skins = worldTypeSkinsDict[world.WorldType];
        for (const Ref<UIDifficultyColorOptions> &options : world.UIDifficultyColorOptionsArray)
            skins[Require(options, "skin").DifficultyIndicatorInt()] = options;
    }
}

UIDifficultyColorOptions *UIDifficultySkinConfig::GetColorOptions(int32_t worldType,
                                                                  int32_t difficultyIndicator) const {
    TypedLogger &logger = Services::GetLogger<UIDifficultySkinConfig>();
    const Skins *skins = worldTypeSkinsDict.Find(worldType);
    if (!skins) {
        logger.Info("LevelCanvasColorsConfig TryGetColorOptions does not contain world type {0}", worldType);
        return nullptr;
    }
    // A missing difficulty is only logged. The search below serves exact matches and near ones
    // alike.
    if (!skins->contains(difficultyIndicator))
        logger.Info("LevelCanvasColorsConfig TryGetColorOptions does not contain difficulty {0} returning closest "
                    "difficulty...",
                    difficultyIndicator);
    // Worked out in 64 bits, since the difference of two int32_t values can overflow. An exact
    // match has distance 0 and so wins. With skins for 0 and 3, a request for 2 has the distances
    // 2 and 1 and gets the skin of 3.
    const auto distance = [&](const auto &skin) { return std::abs(int64_t(skin.first) - difficultyIndicator); };
    // For an empty map min_element returns the end, which must not be dereferenced.
    return skins->empty() ? nullptr : std::ranges::min_element(*skins, {}, distance)->second.Get();
}

void UIDifficultySkinConfig::FromObject(const Value &value) {
    ForEachNumberedMember(ConfigReader(value).Find("worldTypeColors"), [&](int32_t world, const Value &difficulties) {
        if (!worldTypeSkinsDict.contains(world))
            return;
        // Only the numbers of the members count; their values are ignored. A difficulty that
        // already has a skin finds itself at distance 0 and keeps it. One added here is a
        // candidate for those read after it.
        ForEachNumberedMember(&difficulties, [&](int32_t difficulty, const Value &) {
            if (UIDifficultyColorOptions *options = GetColorOptions(world, difficulty))
                worldTypeSkinsDict[world][difficulty] = options;
        });
    });
}

class UIDifficultySkinConfigHandler final : public ConfigRootHandler<UIDifficultySkinConfig> {
public:
    void Initialize(const Dictionary &config) override {
        ConfigRootHandler::Initialize(config);
        Data()->InitializeWorldTypeDifficultyColors(worldTypeColors);
    }

    static void Describe(TypeDescription<UIDifficultySkinConfigHandler> type) {
        type.Base<ConfigRootHandler<UIDifficultySkinConfig>>()
            .Fields<&UIDifficultySkinConfigHandler::worldTypeColors>();
    }

private:
    std::vector<WorldTypeUIDifficultyColors> worldTypeColors;
};

using SkinDifficulty = UIDifficultyColorOptions::DifficultyIndicator;
using SkinElement = UIDifficultyColorOptions::ColorUI;
DESCRIBED_ENUM(SkinDifficulty, "Tarrowby.UIDifficultyColorOptions.DifficultyIndicator",
               {"Normal", SkinDifficulty::Normal}, {"Hard", SkinDifficulty::Hard}, {"Extreme", SkinDifficulty::Extreme},
               {"Ultra", SkinDifficulty::Ultra})
DESCRIBED_ENUM(SkinElement, "Tarrowby.UIDifficultyColorOptions.ColorUI", {"Default", SkinElement::Default},
               {"LevelBg", SkinElement::LevelBg}, {"BoosterBg", SkinElement::BoosterBg},
               {"BoosterNavBar", SkinElement::BoosterNavBar}, {"Counter", SkinElement::Counter},
               {"DifficultyHeaderFrame", SkinElement::DifficultyHeaderFrame},
               {"DifficultyHeaderText", SkinElement::DifficultyHeaderText}, {"LevelTopBg", SkinElement::LevelTopBg})

void UIDifficultyColorOptions::ImageColor::Describe(TypeDescription<ImageColor> type) {
    type.Fields<&ImageColor::Color, &ImageColor::ColorUI>();
}
void UIDifficultyColorOptions::GradientColors::Describe(TypeDescription<GradientColors> type) {
    type.Fields<&GradientColors::Color1, &GradientColors::Color2>();
}
void UIDifficultyColorOptions::Describe(TypeDescription<UIDifficultyColorOptions> type) {
    using Self = UIDifficultyColorOptions;
    type.Base<DataAsset>()
        .Fields<&Self::difficultyIndicator, &Self::imageColors, &Self::defaultGradientColors, &Self::flagTextMaterial,
                &Self::titleMaterial, &Self::playButtonFrameGradientColors, &Self::playButtonFrameMaterial,
                &Self::playButtonFrameSprite, &Self::playButtonCenterGradientColors, &Self::playButtonCenterMaterial,
                &Self::playButtonCenterSprite>();
}
void WorldTypeUIDifficultyColors::Describe(TypeDescription<WorldTypeUIDifficultyColors> type) {
    type.Fields<&WorldTypeUIDifficultyColors::WorldType, &WorldTypeUIDifficultyColors::UIDifficultyColorOptionsArray>();
}
void UIDifficultySkinConfig::Describe(TypeDescription<UIDifficultySkinConfig> type) {
    type.Mark(ConfigRootAttribute{"uiDifficultySkin"});
}
DESCRIBED_TYPE(UIDifficultyColorOptions, "Tarrowby.UIDifficultyColorOptions")
DESCRIBED_TYPE(UIDifficultySkinConfig, "Tarrowby.UIDifficultySkinConfig")
DESCRIBED_TYPE(UIDifficultySkinConfigHandler, "Tarrowby.UIDifficultySkinConfigHandler")

}
