#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"
#include "Hostside/Drawing/Material.h"

// The themes for a sale of two offers. The event's "theme_key" chooses one.
namespace Tarrowby {

// The look of one offer.
struct DualOffersBundleTheme {
    static void Describe(TypeDescription<DualOffersBundleTheme> type);

    // The sprite behind the offer's rewards.
    WeakReference themeBackground;
    Color titleBannerColor, borderColor;
    // A translation key.
    std::string titleKey;
    Color valueLabelColor;
    Ref<Material> valueLabelTextMaterial;
};

// A DualOffersBundleTheme as an asset of its own.
class ScriptableDualOffersBundleTheme final : public DataAsset {
public:
    static void Describe(TypeDescription<ScriptableDualOffersBundleTheme> type);

    WeakReference themeBackground;
    Color titleBannerColor, borderColor;
    std::string titleKey;
    Color valueLabelColor;
    Ref<Material> valueLabelTextColor;
};

class ScriptableDualOffersTheme final : public DataAsset {
public:
    static void Describe(TypeDescription<ScriptableDualOffersTheme> type);

    DualOffersBundleTheme offerLeft, offerRight;
    std::string descriptionKey;
    Color vsTextColor;
};

struct DualOffersThemeTemplate {
    static void Describe(TypeDescription<DualOffersThemeTemplate> type);

    std::string key;
    Ref<ScriptableDualOffersTheme> theme;
};

// The component of the sale's model that holds its themes.
class DualOffersThemeInstaller final : public DataAsset {
public:
    // Null for an unknown key.
    ScriptableDualOffersTheme *GetScriptableDualOffersTheme(std::string_view key) const;
    std::vector<std::string> GetAvailableThemeKeys() const;

    static void Describe(TypeDescription<DualOffersThemeInstaller> type);

private:
    std::vector<DualOffersThemeTemplate> themes;
};

// What one offer sells.
struct DualOffersGemSaleBundle {
    Norvex::RewardModels Rewards;
    std::string Title;
    std::string Sku;
};

}
