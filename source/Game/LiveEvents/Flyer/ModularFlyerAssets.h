#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"
#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Drawing/Material.h"
#include "Hostside/Drawing/Sprite.h"

#include <map>

namespace Tarrowby {

// The picture of a flyer's popup, and the token on the popup: a small picture with a text.
struct PopupImageMapping {
    struct PopupImageData {
        static void Describe(TypeDescription<PopupImageData> type);

        Ref<Sprite> popupSprite;
        Vector2 popupTokenPosition;
        Ref<Sprite> popupTokenSprite;
        float popupTokenFontSize = 0;
        Ref<AnimationClip> popupTokenAnimationClip;
        Ref<Material> popupTitleTextMaterialOverride;
        bool hideBell = false;
    };
    static void Describe(TypeDescription<PopupImageMapping> type);

    std::string imageKey;
    PopupImageData popupImageData;
};

// Maps a key in a flyer's settings to the look of its badge.
struct BadgeIconMapping {
    struct BadgeIconData {
        static void Describe(TypeDescription<BadgeIconData> type);

        Ref<Sprite> badgeSprite;
        Vector2 badgeTokenPosition;
        Ref<Sprite> badgeTokenSprite;
        float badgeTokenFontSize = 0;
        Ref<AnimationClip> badgeTokenAnimationClip;
        Ref<Sprite> badgeBackgroundOverride, badgeTextBorderOverride;
        bool hideBell = false;
        bool hidePip = false;
        bool showLock = false;
    };
    static void Describe(TypeDescription<BadgeIconMapping> type);

    std::string iconKey;
    BadgeIconData badgeIconData;
};

struct BadgeAnimationMapping {
    static void Describe(TypeDescription<BadgeAnimationMapping> type);

    std::string animationKey;
    Ref<AnimationClip> animationClip;
};

struct ColorMapping {
    static void Describe(TypeDescription<ColorMapping> type);

    std::string colorKey;
    Foundation::Color color;
};

// The pictures, clips and colours that the settings of flyers name by keys. If a key has two entries, the first one
// counts.
class ModularFlyerAssets final : public DataAsset {
public:
    // Null if there is no such entry.
    const PopupImageMapping::PopupImageData *TryGetPopupImageData(std::string_view key) const;
    const BadgeIconMapping::BadgeIconData *TryGetBadgeIconData(std::string_view key) const;
    AnimationClip *TryGetBadgeAnimation(std::string_view key) const;
    // A key without an entry may be a colour itself, such as "#FF0000" or "red".
    std::optional<Foundation::Color> TryGetColor(std::string_view key) const;

    static void Describe(TypeDescription<ModularFlyerAssets> type);

protected:
    void OnLoaded() override;

private:
    template <typename T>
    using Entries = std::map<std::string, T, std::less<>>;

    std::vector<PopupImageMapping> popupImageMappingList;
    std::vector<BadgeIconMapping> badgeIconMappingList;
    std::vector<BadgeAnimationMapping> badgeAnimationMappingList;
    std::vector<ColorMapping> colorMappingList;

    // The entries of the lists above, by their keys.
    Entries<PopupImageMapping::PopupImageData> popupImageDataDict;
    Entries<BadgeIconMapping::BadgeIconData> badgeIconDataDict;
    Entries<Ref<AnimationClip>> badgeAnimationDict;
    Entries<Foundation::Color> colorDict;
};

}
