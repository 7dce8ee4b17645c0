#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Hostside/Drawing/Material.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

// The colours and pictures of the screens for levels of one difficulty.
class UIDifficultyColorOptions final : public DataAsset, public Norvex::IFromObject {
public:
    enum class DifficultyIndicator : int32_t { Normal, Hard, Extreme, Ultra };
    enum class ColorUI : int32_t {
        Default,
        LevelBg,
        BoosterBg,
        BoosterNavBar,
        Counter,
        DifficultyHeaderFrame,
        DifficultyHeaderText,
        LevelTopBg
    };

    struct ImageColor {
        Foundation::Color Color;
        UIDifficultyColorOptions::ColorUI ColorUI{};

        static void Describe(TypeDescription<ImageColor> type);
    };
    struct GradientColors {
        Color Color1, Color2;

        static void Describe(TypeDescription<GradientColors> type);
    };

    DifficultyIndicator difficultyIndicator = DifficultyIndicator::Normal;
    std::vector<ImageColor> imageColors;
    GradientColors defaultGradientColors;
    Ref<Material> flagTextMaterial;
    Ref<Material> titleMaterial;
    GradientColors playButtonFrameGradientColors;
    Ref<Material> playButtonFrameMaterial;
    Ref<Sprite> playButtonFrameSprite;
    GradientColors playButtonCenterGradientColors;
    Ref<Material> playButtonCenterMaterial;
    Ref<Sprite> playButtonCenterSprite;

    int32_t DifficultyIndicatorInt() const { return int32_t(difficultyIndicator); }
    // Nullopt if the element has no colour of its own.
    std::optional<Color> TryGetColor(ColorUI element) const;
    // Only designers set a skin: the configuration changes nothing in it.
    void FromObject(const Value &) override {}

    static void Describe(TypeDescription<UIDifficultyColorOptions> type);
};

struct WorldTypeUIDifficultyColors {
    int32_t WorldType = 0;
    std::vector<Ref<UIDifficultyColorOptions>> UIDifficultyColorOptionsArray;

    static void Describe(TypeDescription<WorldTypeUIDifficultyColors> type);
};

// The skins of levels, by world and difficulty. Designers set them in UIDifficultySkinConfigHandler; the live
// configuration can only add difficulties, which get the skin of the nearest one.
class UIDifficultySkinConfig final : public Norvex::AbstractConfigRoot {
public:
    void InitializeWorldTypeDifficultyColors(const std::vector<WorldTypeUIDifficultyColors> &worlds);
    // The skin of the nearest difficulty, and of two equally near ones the first. Null for a world without skins.
    UIDifficultyColorOptions *GetColorOptions(int32_t worldType, int32_t difficultyIndicator) const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<UIDifficultySkinConfig> type);

private:
    using Skins = Norvex::ConfigMap<Ref<UIDifficultyColorOptions>, int32_t>;

    Norvex::ConfigMap<Skins, int32_t> worldTypeSkinsDict;
};

}
