#include "Game/Themes/UIDifficultySkinConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/NumberedMembers.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

std::optional<Color> UIDifficultyColorOptions::TryGetColor(ColorUI element) const {
    const auto found = std::ranges::find(imageColors, element, &ImageColor::ColorUI);
    return found == imageColors.end() ? std::nullopt : std::optional(found->Color);
}

void UIDifficultySkinConfig::InitializeWorldTypeDifficultyColors(
    const std::vector<WorldTypeUIDifficultyColors> &worlds) {
    for (const WorldTypeUIDifficultyColors &world : worlds) {
        Skins &skins = worldTypeSkinsDict[world.WorldType];
        for (const Ref<UIDifficultyColorOptions> &options : world.UIDifficultyColorOptionsArray)
            skins[Require(options, "skin").DifficultyIndicatorInt()] = options;
    }
}

UIDifficultyColorOptions *UIDifficultySkinConfig::GetColorOptions(int32_t worldType,
                                                                  int32_t difficultyIndicator) const {
    ILogProvider *log = Services::GetLogger<UIDifficultySkinConfig>().Info();
    const Skins *skins = worldTypeSkinsDict.Find(worldType);
    if (!skins) {
        if (log)
            log->Log(Format("LevelCanvasColorsConfig TryGetColorOptions does not contain world type {0}", worldType));
        return nullptr;
    }
    if (log && !skins->contains(difficultyIndicator))
        log->Log(Format("LevelCanvasColorsConfig TryGetColorOptions does not contain difficulty {0} returning closest "
                        "difficulty...",
                        difficultyIndicator));
    const auto distance = [&](const auto &skin) { return std::abs(int64_t(skin.first) - difficultyIndicator); };
    return skins->empty() ? nullptr : std::ranges::min_element(*skins, {}, distance)->second.Get();
}

void UIDifficultySkinConfig::FromObject(const Value &value) {
    ForEachNumberedMember(ConfigReader(value).Find("worldTypeColors"), [&](int32_t world, const Value &difficulties) {
        if (!worldTypeSkinsDict.contains(world))
            return;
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
        type.Base<ConfigRootHandler<UIDifficultySkinConfig>>().Field<&UIDifficultySkinConfigHandler::worldTypeColors>(
            "worldTypeColors");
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
    type.Field<&ImageColor::Color>("Color").Field<&ImageColor::ColorUI>("ColorUI");
}
void UIDifficultyColorOptions::GradientColors::Describe(TypeDescription<GradientColors> type) {
    type.Field<&GradientColors::Color1>("Color1").Field<&GradientColors::Color2>("Color2");
}
void UIDifficultyColorOptions::Describe(TypeDescription<UIDifficultyColorOptions> type) {
    type.Base<DataAsset>()
        .Field<&UIDifficultyColorOptions::difficultyIndicator>("difficultyIndicator")
        .Field<&UIDifficultyColorOptions::imageColors>("imageColors")
        .Field<&UIDifficultyColorOptions::defaultGradientColors>("defaultGradientColors")
        .Field<&UIDifficultyColorOptions::flagTextMaterial>("flagTextMaterial")
        .Field<&UIDifficultyColorOptions::titleMaterial>("titleMaterial")
        .Field<&UIDifficultyColorOptions::playButtonFrameGradientColors>("playButtonFrameGradientColors")
        .Field<&UIDifficultyColorOptions::playButtonFrameMaterial>("playButtonFrameMaterial")
        .Field<&UIDifficultyColorOptions::playButtonFrameSprite>("playButtonFrameSprite")
        .Field<&UIDifficultyColorOptions::playButtonCenterGradientColors>("playButtonCenterGradientColors")
        .Field<&UIDifficultyColorOptions::playButtonCenterMaterial>("playButtonCenterMaterial")
        .Field<&UIDifficultyColorOptions::playButtonCenterSprite>("playButtonCenterSprite");
}
void WorldTypeUIDifficultyColors::Describe(TypeDescription<WorldTypeUIDifficultyColors> type) {
    type.Field<&WorldTypeUIDifficultyColors::WorldType>("WorldType")
        .Field<&WorldTypeUIDifficultyColors::UIDifficultyColorOptionsArray>("UIDifficultyColorOptionsArray");
}
void UIDifficultySkinConfig::Describe(TypeDescription<UIDifficultySkinConfig> type) {
    type.Mark(ConfigRootAttribute{"uiDifficultySkin"});
}
DESCRIBED_TYPE(UIDifficultyColorOptions, "Tarrowby.UIDifficultyColorOptions")
DESCRIBED_TYPE(UIDifficultySkinConfig, "Tarrowby.UIDifficultySkinConfig")
DESCRIBED_TYPE(UIDifficultySkinConfigHandler, "Tarrowby.UIDifficultySkinConfigHandler")

}
